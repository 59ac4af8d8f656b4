import { parseArgs } from 'node:util';
import type { CDPSession } from 'playwright-core';
import { PLAY_TEAMS, type PlayTeam, TICKS_PER_SECOND } from '#core/model/basics';
import { MatchWorld } from '#core/world/match-world';
import { MatchRecording } from '../matches/match-recording.ts';
import { seatBots } from '../matches/match-seats.ts';
import { openGame } from '../scene/game-page.ts';
import { ScriptedPlayer } from '../scene/scripted-player.ts';
import { print } from '../terminal/report-text.ts';

/*
 * The cost of a frame while somebody watches a teamfight: draw calls, and the processor time for view and
 * drawing.
 *
 *   npx vite build && npx tsx tools/bench/teamfight.ts [--quality high|low] [--against FOLDER]
 *
 * The fight is a replay, so that an older build, in another checkout, shows exactly the same one. The builds
 * take turns, and the ratio is that of the medians.
 */

const SEED = 15;
/** By then heroes have all their skills, and the lanes are full of soldiers. */
const FIGHT_AT_SEC = 330;
const MIDDLE = { x: 7435, y: 7435 };
const FIGHT_SEC = 5;
const FRAMES = 60 * FIGHT_SEC;
const ROUNDS = 7;
const CAMERA_M = 17;

interface Fight {
  startMs: number;
  replay: Buffer;
}

interface Build {
  name: string;
  player: ScriptedPlayer;
  inspector: CDPSession;
  frameMs: number[];
  close(): Promise<void>;
}

const { quality, against } = parseArgs({
  options: { quality: { type: 'string', default: 'high' }, against: { type: 'string' } },
}).values;
const fight = playFight();
const builds: Build[] = [];
try {
  builds.push(await openBuild('this build'));
  if (against) builds.push(await openBuild('the other', against));
  for (let round = 0; round <= ROUNDS; round++) for (const build of builds) await watch(build, round > 0);
  for (const { name, player, frameMs } of builds) {
    const calls = await player.read('mostCalls');
    print(`${name}: ${median(frameMs).toFixed(2)} ms a frame, at most ${calls} draw calls`);
  }
  const [now, before] = builds.map(({ frameMs }) => median(frameMs));
  if (before) print(`ratio ${(now! / before).toFixed(2)}`);
} finally {
  for (const build of builds) await build.close();
}

/** Four heroes of each side meet in the middle, as soon as so many are alive. */
function playFight(): Fight {
  const world = new MatchWorld({ modeId: 'classic_5v5', seed: SEED });
  const players = seatBots(world, { tiers: { blue: 'hard', red: 'hard' }, heroIds: { blue: [], red: [] } });
  const livingOf = (side: PlayTeam) =>
    players.flatMap(({ hero }) => (hero.team === side && hero.alive ? [hero] : [])).slice(0, 4);
  while (world.timeSec < FIGHT_AT_SEC || PLAY_TEAMS.some((side) => livingOf(side).length < 4)) {
    world.stepTick();
    world.drainEvents();
  }
  for (const [side, aside] of [
    ['blue', -220],
    ['red', 220],
  ] as const)
    for (const [place, hero] of livingOf(side).entries()) {
      const across = 130 * (place - 1.5);
      hero.x = MIDDLE.x + aside + across;
      hero.y = MIDDLE.y + aside - across;
      hero.hp = hero.stats.maxHp;
      hero.mp = hero.stats.maxMp;
    }
  const startMs = 1000 * world.timeSec;
  const recording = new MatchRecording(world, players);
  for (let tick = 0; tick < (FIGHT_SEC + 2) * TICKS_PER_SECOND; tick++) {
    world.stepTick();
    recording.capture();
  }
  return { startMs: startMs + 1000, replay: Buffer.from(recording.toBytes()) };
}

async function openBuild(name: string, root?: string): Promise<Build> {
  const settings = JSON.stringify({ quality, mobilePerfMigratedV1: true });
  const { page, close } = await openGame({
    root,
    locale: 'en-US',
    beforeScripts: `localStorage.vantor_rift_client_settings_v1 = '${settings}'`,
  });
  await page.getByRole('button', { name: 'Play offline' }).click();
  await page.getByRole('button', { name: /^Watch/ }).click();
  await page.getByRole('dialog').getByText('Replays', { exact: true }).click();
  const file = { name: 'fight.vrreplay', mimeType: '', buffer: fight.replay };
  await page.locator('input[type=file]').setInputFiles(file);
  const player = new ScriptedPlayer(page);
  await player.takeTheClock();
  await player.drawWithoutDriver();
  await page.evaluate('battle.director.setEnabled(false); window.mostCalls = 0;');
  const inspector = await page.context().newCDPSession(page);
  await inspector.send('Performance.enable');
  return { name, player, inspector, frameMs: [], close };
}

async function watch({ player, inspector, frameMs }: Build, counts: boolean): Promise<void> {
  const processorSec = async () => {
    const { metrics } = await inspector.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'ThreadTime')!.value;
  };
  await player.read(`(() => {
    battle.session.transport.seek(${fight.startMs});
    battle.camera.jumpToCore(${MIDDLE.x}, ${MIDDLE.y});
    battle.camera.setDistanceMeters(${CAMERA_M});
    battle.stepFrame(1 / 60);
  })()`);
  const start = await processorSec();
  await player.read(`(() => {
    for (let frame = 0; frame < ${FRAMES}; frame++) {
      battle.stepFrame(1 / 60);
      mostCalls = Math.max(mostCalls, battle.renderer.getPerfMetrics().drawCalls);
    }
  })()`);
  if (counts) frameMs.push((1000 * ((await processorSec()) - start)) / FRAMES);
}

function median(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[values.length >> 1]!;
}
