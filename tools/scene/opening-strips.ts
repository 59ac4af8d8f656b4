import { mkdirSync } from 'node:fs';
import { parseArgs } from 'node:util';
import { writeSheet } from './contact-sheet.ts';
import { openGame } from './game-page.ts';
import { ScriptedPlayer } from './scripted-player.ts';

/**
 * `opening-strips.ts OUT [--query "autostart=5v5&side=red"] [--size 844x390] [--shots cloud_pierce,counter_arc]`,
 * after a build: takes pictures of a match's opening second by second, from the meteors to the walk to the
 * lane. Each shot gets its own sheet.
 */
const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    query: { type: 'string', default: 'autostart=5v5&quality=high' },
    size: { type: 'string', default: '1280x720' },
    shots: { type: 'string', default: 'cloud_pierce' },
    moments: { type: 'string', default: '0.3,1,1.6,2.4,3.2,4,4.8,5.6,6.1,6.6,7.4,7.75,8.2,9,9.9' },
    /** Match times of the pictures after the landing. */
    later: { type: 'string', default: '11,24,25.5,27,30' },
  },
});
const [out = '.cache/opening'] = positionals;
const [width, height] = values.size.split('x').map(Number);
const INTRO = 'battle.mapScene.openingMeteorIntro';
const numbers = (list: string) => list.split(',').filter(Boolean).map(Number);

mkdirSync(out, { recursive: true });
const { page, errors, close } = await openGame({
  path: `?noworker&seed=7&${values.query}`,
  width,
  height,
  isPhone: height! < 500,
});
try {
  const player = new ScriptedPlayer(page);
  await player.takeTheClock({ seesArrival: true });
  const pictures: string[] = [];
  const take = async (name: string) => {
    await player.draw();
    const path = `${out}/${name}.png`;
    await page.screenshot({ path, timeout: 120_000 });
    pictures.push(path);
  };
  for (const shot of values.shots.split(',')) {
    const isFirst = await player.read<boolean>(
      `${INTRO}?.isActive() && battle.session.getMatchTimeSec() < 5`,
    );
    // Heroes arrive only at the beginning of a match, so its clock is stopped there.
    if (!isFirst)
      await player.read('void (battle.session.getMatchTimeSec = () => 1, battle.replayOpeningCinematics())');
    await player.read(`void ${INTRO}.restart('${shot}')`);
    for (const moment of numbers(values.moments)) {
      await page.evaluate(
        `while (${INTRO}.isActive() && ${INTRO}.getElapsedSec() < ${moment}) battle.stepFrame(1 / 30)`,
      );
      await take(`${shot}-${moment.toFixed(2)}`);
    }
    await player.read('void delete battle.session.getMatchTimeSec');
    await writeSheet(pictures.splice(0), `${out}/${shot}.jpg`);
  }
  for (const time of numbers(values.later)) {
    await player.playUntil(`battle.session.getMatchTimeSec() >= ${time}`, 60);
    await take(`match-${time}`);
  }
  await writeSheet(pictures, `${out}/after.jpg`);
} finally {
  await close();
  for (const error of errors) console.log(`[page] ${error}`);
}
