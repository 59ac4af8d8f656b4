import { mkdirSync } from 'node:fs';
import sharp from 'sharp';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { SKILL_KEYS } from '#core/model/basics';
import { CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';
import { openGame } from './game-page.ts';
import { ScriptedPlayer } from './scripted-player.ts';

/**
 * `hero-strips.ts OUT [hero ...]`, after a build: each hero attacks a dummy and casts its four skills in the training
 * ground, by real orders. A picture has a column for each, and a row for each moment after the windup.
 */
const [out = '.cache/strips', ...named] = process.argv.slice(2);
const [width, height] = [400, 260];
const MOMENTS_SEC = [0.14, 0.42];
const PROGRAMS = 'battle.renderer.renderer.info.programs.length';
const DUMMY = 'battle.latestUnits.find((unit) => unit.kind === "hero" && unit.team !== hero.team)';

mkdirSync(out, { recursive: true });
const { page, errors, close } = await openGame({ path: 'assets/manifest.json', width, height });
const player = new ScriptedPlayer(page);
const train = (kind: string) =>
  player.read(`battle.session.transport.sendTrainingAction({ kind: '${kind}' })`);
const order = (fields: string) => player.read(`battle.session.sendCommand({ flags: 0, ${fields} })`);
const play = (seconds: number) =>
  page.evaluate(`for (let left = ${seconds}; left > 0; left -= 1 / 30) battle.stepFrame(1 / 30)`);

for (const hero of HERO_DATA_TABLE.values()) {
  if (named.length > 0 && !named.includes(hero.id)) continue;
  await page.goto(
    new URL(`/?autostart=training&noworker&quality=low&seed=7&hero=${hero.id}`, page.url()).href,
  );
  await player.takeTheClock();
  const programs = await player.read<number>(PROGRAMS);
  await train('max_level');
  await train('toggle_minions');
  const cells = [];
  for (const slot of [-1, ...SKILL_KEYS.keys()]) {
    const skill = hero.skills[SKILL_KEYS[slot] ?? 'Q'];
    await order(`type: ${WireCommandType.Stop}`);
    for (const kind of ['clear_dummies', 'teleport_mid', 'full_restore', 'spawn_dummy']) await train(kind);
    await player.play(0.6);
    if (slot < 0) {
      await order(`type: ${WireCommandType.AttackUnit}, targetId: ${DUMMY}.id`);
      await player
        .playUntil(`battle.session.getProjectiles().length || ${DUMMY}.hp < ${DUMMY}.maxHp`, 4)
        .catch(() => {});
    } else {
      const isOnUnit = skill.behavior === 'targeted';
      const target = isOnUnit
        ? `kind: ${CastTargetKind.Unit}, targetId: ${DUMMY}.id`
        : skill.range && skill.behavior !== 'buff_heal'
          ? `kind: ${CastTargetKind.Point}, x: ${DUMMY}.x, y: ${DUMMY}.y`
          : `kind: ${CastTargetKind.Self}`;
      await order(`type: ${WireCommandType.Cast}, slot: ${slot}, target: { ${target} }`);
      await play((skill.castTime ?? 0) + 0.05);
    }
    for (const [row, moment] of MOMENTS_SEC.entries()) {
      const waitSec = row === 0 ? moment : moment - MOMENTS_SEC[row - 1]! + (skill.delay ?? 0);
      await play(slot < 0 ? 0.06 : waitSec);
      const url = await player.read<string>(
        '(drawScene(battle.camera.camera, 1 / 60), battle.renderer.renderer.domElement.toDataURL())',
      );
      const input = await sharp(Buffer.from(url.split(',')[1]!, 'base64'))
        .resize(width, height)
        .toBuffer();
      cells.push({ input, left: (slot + 1) * width, top: row * height });
    }
    await player.play(slot === 1 || slot === 2 ? 4 : 1);
  }
  const sheet = {
    width: 5 * width,
    height: MOMENTS_SEC.length * height,
    channels: 3,
    background: 'black',
  } as const;
  await sharp({ create: sheet }).composite(cells).toFile(`${out}/${hero.id}.png`);
  console.log(hero.id, `new programs: ${(await player.read<number>(PROGRAMS)) - programs}`, errors.splice(0));
}
await close();
