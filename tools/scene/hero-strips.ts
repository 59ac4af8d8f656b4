/*
 * Plays a scripted match in a browser page for each hero and quality, and pastes the captured
 * frames into one PNG. Each film loads a new match, then goes through the rows and, within a row,
 * through the basic attack and the skills. An action puts the hero and a new dummy in place, gives
 * the order, steps the battle and calls back at its two moments, where a frame is read from the
 * canvas. All films use the same page, so they run one after another.
 */
import { mkdirSync } from 'node:fs';
import sharp, { type OverlayOptions } from 'sharp';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { SKILL_KEYS } from '#core/model/basics';
import { CastTargetKind, WireCommandType } from '#shared/wire/wire-enums';
import { openGame } from './game-page.ts';
import { ScriptedPlayer } from './scripted-player.ts';

/**
 * `hero-strips.ts OUT [low|high] [water|stone|grass] [friend|foe] [hero ...]`, after a build: in the training
 * ground, each hero attacks a dummy and casts all four skills with real orders. A sheet has two columns for
 * each action, just before the end of the windup and at the hit, and a row for each ground and for each
 * team's view.
 */
const [out = '.cache/strips', ...named] = process.argv.slice(2);
/**
 * The size of the browser window and also of one cell on the sheet.
 */
const [width, height] = [320, 220];
/** Only this part of the view, around the hero and its target, is drawn. */
const PART_OF_VIEW = [555, 380, 155, 90, width, height];
const GROUNDS = { water: [6750, 8050], stone: [7950, 7950], grass: [5750, 7400] } as const;
/**
 * Names of the shader programs compiled so far, evaluated inside the page.
 */
const PROGRAMS = 'battle.renderer.renderer.info.programs.map(({ name }) => name)';
/**
 * Text, not a value: the page evaluates it anew each time, so it finds the dummy that is there at
 * that moment. It needs a variable "hero" in its scope.
 */
const DUMMY = 'battle.latestUnits.find((unit) => unit.kind === "hero" && unit.team !== hero.team)';

function chosen<Name extends string>(all: readonly Name[]): readonly Name[] {
  // Arguments may come in any order, as each group picks out its own names. A group with none
  // named is used in full: "low foe" still films all grounds and heroes.
  const some = all.filter((name) => named.includes(name));
  return some.length > 0 ? some : all;
}

const qualities = chosen(['low', 'high']);
const rows = chosen(['water', 'stone', 'grass']).flatMap((ground) =>
  chosen(['friend', 'foe']).map((side) => ({ ground, side })),
);
const heroIds = chosen([...HERO_DATA_TABLE.keys()]);

mkdirSync(out, { recursive: true });
/**
 * Opens a small file first, because film needs just the server's address from this page before it
 * loads a match.
 */
const { page, errors, close } = await openGame({ path: 'assets/manifest.json', width, height });
const player = new ScriptedPlayer(page);
const train = (kind: string) =>
  player.read(`battle.session.transport.sendTrainingAction({ kind: '${kind}' })`);
const order = (fields: string) => player.read(`battle.session.sendCommand({ flags: 0, ${fields} })`);
/**
 * Rounds up to whole steps of 1/30 s: 0.04 s takes two steps, and 0 takes none.
 */
const play = (seconds: number) =>
  page.evaluate(`for (let left = ${seconds}; left > 0; left -= 1 / 30) battle.stepFrame(1 / 30)`);

for (const heroId of heroIds) for (const quality of qualities) await film(heroId, quality);
await close();

async function film(heroId: string, quality: string): Promise<void> {
  await page.goto(
    new URL(`/?autostart=training&noworker&quality=${quality}&seed=7&hero=${heroId}`, page.url()).href,
  );
  await player.takeTheClock();
  const programs = await player.read<string[]>(PROGRAMS);
  await train('max_level');
  await train('toggle_minions');
  const cells: OverlayOptions[] = [];
  const shoot = async (column: number, row: number) => {
    // The last part of the comma expression is the result. The canvas is read in the same
    // expression as the drawing, because a WebGL canvas may lose its picture once the browser has
    // shown it.
    const url = await player.read<string>(`(battle.camera.camera.setViewOffset(${PART_OF_VIEW}),
      drawScene(battle.camera.camera, 1 / 60),
      battle.camera.camera.clearViewOffset(),
      battle.renderer.renderer.domElement.toDataURL())`);
    const input = await sharp(Buffer.from(url.split(',')[1]!, 'base64'))
      .resize(width, height)
      .toBuffer();
    cells.push({ input, left: column * width, top: row * height });
  };
  for (const [row, { ground, side }] of rows.entries()) {
    await player.read(`battle.vfx.setViewerTeam('${side === 'foe' ? 'red' : 'blue'}')`);
    for (const slot of [-1, ...SKILL_KEYS.keys()])
      await act(heroId, slot, GROUNDS[ground], (late) => shoot(2 * slot + 2 + late, row));
  }
  const sheet = {
    width: 10 * width,
    height: rows.length * height,
    channels: 3,
    background: 'black',
  } as const;
  await sharp({ create: sheet }).composite(cells).toFile(`${out}/${heroId}-${quality}.png`);
  // Skips as many names as there were at the start, leaving the programs that were compiled during
  // the match.
  const late = (await player.read<string[]>(PROGRAMS)).slice(programs.length);
  // Empties the shared list of errors, so the next film reports just its own.
  console.log(heroId, quality, 'late programs:', late, errors.splice(0));
}

/** Slot -1 is the basic attack. */
async function act(
  heroId: string,
  slot: number,
  [x, y]: readonly [number, number],
  shoot: (column: 0 | 1) => Promise<void>,
): Promise<void> {
  // Slot -1 has no key, so the skill of Q stands in. The attack branch does not use it.
  const skill = HERO_DATA_TABLE.get(heroId)!.skills[SKILL_KEYS[slot] ?? 'Q'];
  await order(`type: ${WireCommandType.Stop}`);
  // Old dummies go before the hero is moved, and a new one comes after, so DUMMY does not find one
  // from the action before.
  await train('clear_dummies');
  await player.read(
    `void Object.assign(battle.session.transport.host.world.getUnit(hero.id), { x: ${x}, y: ${y}, facing: 0 })`,
  );
  for (const kind of ['full_restore', 'spawn_dummy']) await train(kind);
  await player.play(0.9);
  if (slot < 0) {
    await order(`type: ${WireCommandType.AttackUnit}, targetId: ${DUMMY}.id`);
    // Stops at the first projectile or loss of health, after at most 90 steps or 3 s. The loop
    // declares "hero" itself, because the DUMMY expression refers to it.
    await page.evaluate(`for (let step = 0, hero = battle.getLocalHeroRenderState(); step < 90; step += 1) {
      battle.stepFrame(1 / 30);
      if (battle.session.getProjectiles().length || ${DUMMY}.hp < ${DUMMY}.maxHp) break;
    }`);
    await play(0.04);
    await shoot(0);
    await play(0.1);
    await shoot(1);
    return;
  }
  const isOnUnit = skill.behavior === 'targeted';
  // Targeted skills aim at the dummy, and skills with a range at its position. Those without a
  // range, and healing or strengthening ones, go to the hero.
  const target = isOnUnit
    ? `kind: ${CastTargetKind.Unit}, targetId: ${DUMMY}.id`
    : skill.range && skill.behavior !== 'buff_heal'
      ? `kind: ${CastTargetKind.Point}, x: ${DUMMY}.x, y: ${DUMMY}.y`
      : `kind: ${CastTargetKind.Self}`;
  await order(`type: ${WireCommandType.Cast}, slot: ${slot}, target: { ${target} }`);
  const windupSec = (skill.castTime ?? 0) + (skill.delay ?? 0);
  // The view lags behind the match. Without this, a short windup would not have begun yet, or would be over.
  await page.evaluate(`for (let step = 0; step < 12; step += 1) {
    battle.stepFrame(1 / 30);
    if (battle.getLocalHeroRenderState().castSkillId === ${slot + 1}) break;
  }`);
  // With a windup of 0.8 s the first picture comes after 0.6 s and the second 0.3 s later. A dash
  // gets another 0.25 s to arrive.
  await play(0.75 * windupSec);
  await shoot(0);
  await play(0.25 * windupSec + 0.1 + (skill.behavior === 'dash' ? 0.25 : 0));
  await shoot(1);
  // Lets the action run on before the next one resets the scene.
  await player.play(0.8);
}
