/*
 * Drives the built game in a browser page and collects the names of shader programs linked in the
 * middle of a draw call. The Node side sends scripts as text; in the page they append to
 * `window.late`, which is read back when a route has been played. `window.moment` is both label
 * and switch: while it is empty, nothing is noted. So the renderer is wrapped first, preparations
 * run with an empty moment, and a label is set just before the action that it names.
 */
import { parseArgs } from 'node:util';
import { campaignStages } from '#adventure/stage/catalog/campaign-stages';
import { buildStartLoadout } from '#adventure/stage/run/stage-loadout';
import { worldActivities } from '#adventure/world/catalog/activities';
import { REGION_IDS } from '#adventure/world/catalog/region-records';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { JUNGLE_CONFIG } from '#core/jungle/jungle-config';
import { MODE_IDS } from '#core/map/mode-rules';
import { SKILL_KEYS } from '#core/model/basics';
import { ScriptedPlayer, withoutDriver } from '../scene/scripted-player.ts';
import { print } from '../terminal/report-text.ts';
import { ArenaPlayer } from '../tour/arena-player.ts';
import type { Visitor } from '../tour/visitor.ts';
import { walkTour } from '../tour/walk.ts';
import { enterOffline } from '../tour/ways-in.ts';
import { WorldPlayer } from '../tour/world-player.ts';

/*
 * Lists the shader programs that a running game only builds in the frame that needs them, and what needed
 * them. A player feels each as a short halt; there should be none.
 *
 *   npx vite build && npx tsx tools/bench/late-programs.ts [classic_5v5 aram trials world ...] [--minutes 1] [--quality high]
 *
 * In each mode, bots play the first minutes. Then all heroes meet, cast everything, place wards, visit every
 * camp and epic monster, and bring down buildings. In trials and in the open world, each hero fights a boss.
 * Every frame is drawn, but without the driver, so that it takes no longer than the game itself.
 */

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { minutes: { type: 'string', default: '1' }, quality: { type: 'string', default: 'high' } },
});
const HERO_IDS = [...HERO_DATA_TABLE.keys()];
/**
 * The first minutes are played in whole chunks, so the time is rounded up: `--minutes 0.5` asks
 * for 30 s and plays 40 s.
 */
const CHUNK_SEC = 20;
const EPIC_SEC = 5;

/* What follows runs in the page, hence as text. */

/** Otherwise the game would prepare only what the first frame shows. */
const HAS_GRAPHICS_CARD = `(() => {
  const { prototype } = WebGL2RenderingContext;
  const { getParameter } = prototype;
  const UNMASKED_RENDERER_WEBGL = 0x9246;
  prototype.getParameter = function (name) {
    return name === UNMASKED_RENDERER_WEBGL ? 'graphics card' : getParameter.call(this, name);
  };
})()`;

/** Only notes what is built at a named moment. Whatever the first frame needs must be built before. */
const watch = (renderer: string) => `(() => {
  const view = ${renderer};
  const gl = view.getContext();
  const [link, draw] = [gl.linkProgram.bind(gl), view.renderBufferDirect];
  let drawn;
  window.moment = '';
  window.late ??= [];
  view.renderBufferDirect = (...details) => {
    drawn = details;
    draw(...details);
    drawn = undefined;
  };
  gl.linkProgram = (program) => {
    link(program);
    if (!drawn || !moment) return;
    const [, , , material, object] = drawn;
    const names = [];
    for (let at = object; at; at = at.parent) if (at.name) names.push(at.name);
    late.push(moment + ': ' + (material.name || material.type) + ' of ' + names.slice(0, 3).join(' in '));
  };
})()`;

/** From now on, an adventure draws whenever it advances, but see `withoutDriver`. */
const drawEachStep = (game: string) => `(() => {
  ${game}.draw();
  ${withoutDriver(`${game}.view.renderer.renderer`)};
  ${watch(`${game}.view.renderer.renderer`)};
  const advance = ${game}.advance.bind(${game});
  ${game}.advance = (sec) => {
    advance(sec);
    ${game}.draw();
  };
})()`;

/** Directions for all heroes of a match, who are at full strength at each meeting. */
const STAGE = `
  const far = (a, b) => Math.hypot(a.x - b.x, a.y - b.y);
  window.heroes = () => world.units.filter(({ kind, alive, skills }) => kind === 'hero' && alive && skills);
  window.gather = ({ x, y }) => {
    for (const [place, unit] of heroes().entries()) {
      const away = 120 + 40 * place;
      world.setUnitPosition(unit.id, x + away * Math.cos(2.4 * place), y + away * Math.sin(2.4 * place));
      for (const slot of [...Object.values(unit.skills), ...(unit.spells ?? [])]) {
        Object.assign(slot, { cooldownRemaining: 0, charges: slot.maxCharges });
        if (slot.def) slot.rank = slot.def.maxRank;
      }
      unit.customState.trainingInvincible = true;
      unit.level = 18;
      world.recalcUnitStats(unit);
      Object.assign(unit, { hp: unit.stats.maxHp, mp: unit.stats.maxMp, ccs: [], ccMask: 0 });
    }
  };
  window.cast = (slot) => {
    for (const unit of heroes()) {
      const others = world.units.filter(({ alive, kind, team }) => alive && team !== unit.team && (kind === 'hero' || kind === 'monster'));
      others.sort((a, b) => far(a, unit) - far(b, unit));
      const aims = others.slice(0, 8).map(({ id }) => ({ targetKind: 'unit', targetId: id }));
      [...aims, { targetKind: 'none', selfCast: true }].some((aim) => world.applyUnitCommand(unit, { type: 'Cast', slot, ...aim }).ok);
    }
  };
  window.slay = (target) => {
    const source = heroes().find(({ team }) => team !== target.team);
    if (source) world.dealDamage({ source, target, amount: 1e6, damageType: 'true', ignoresReduction: true });
  };
  window.visit = (campId, jungle) => {
    const camp = world.jungle.camps.get(campId);
    if (!camp) return;
    for (const unit of world.units) if (camp.aliveIds.has(unit.id)) slay(unit);
    Object.assign(world.jungle, jungle);
    camp.respawnAt = 0;
    gather(camp);
  };`;

const GAMES = new Map<string, (visitor: Visitor) => Promise<void>>([
  ...MODE_IDS.map((modeId) => [modeId, (visitor: Visitor) => playBattle(visitor, modeId)] as const),
  ['trials', playTrials],
  ['world', playWorld],
]);
/**
 * Without names, all games are played. A name that is not in the map selects nothing.
 */
const routes = [...GAMES]
  .filter(([name]) => positionals.length === 0 || positionals.includes(name))
  .map(([name, play]) => ({
    name: `late-programs-${name}`,
    async walk(visitor: Visitor) {
      // Has to be registered before `play` opens the page, since an init script only takes effect
      // in documents loaded after it.
      await visitor.page.addInitScript(HAS_GRAPHICS_CARD);
      await play(visitor);
      const late = await visitor.page.evaluate<string[]>('late');
      print(`${name}: ${late.length} programs were built in the frame that needed them`);
      for (const line of late) print(`  ${line}`);
    },
  }));
const faults = await walkTour(routes, ['desktop-zh']);
for (const fault of faults) print(`FAULT ${fault}`);
// Late programs are only reported; the exit code depends on the faults of the walk alone.
process.exit(faults.length > 0 ? 1 : 0);

async function playBattle(visitor: Visitor, modeId: string): Promise<void> {
  const { page } = visitor;
  await visitor.open(`?autostart=${modeId}&noworker&seed=15&quality=${values.quality}`);
  const player = new ScriptedPlayer(page);
  await player.takeTheClock();
  await player.drawWithoutDriver();
  await player.play(1);
  // Comes after the first second, so what the opening frames build is not noted. It wraps the draw
  // function that is in place now, hence after `drawWithoutDriver`.
  await page.evaluate(watch('battle.renderer.renderer'));
  // Sets the label and does the deed in one go, then plays on so that the consequences are drawn
  // under that label. The braces keep a `const` of one deed from clashing with the next. Moments
  // are put between single quotes, so they can't contain one.
  const act = async (moment: string, deed: string, seconds = 2) => {
    await player.read(`{ window.moment = '${moment}'; ${deed} }`);
    await player.play(seconds);
  };
  // The helpers are put on `window` here, so this has to run before any deed that calls `gather`,
  // `cast`, `slay` or `visit`.
  await act('first minutes', STAGE);
  for (let sec = 0; sec < 60 * Number(values.minutes); sec += CHUNK_SEC) await player.play(CHUNK_SEC);

  const meet = 'gather({ x: world.map.width / 2, y: world.map.height / 2 });';
  // Each skill is seen twice under the same label: first while its key is held and released, then
  // when all heroes cast it. Gathering first gives everyone full mana and no cooldowns.
  for (const [slot, key] of SKILL_KEYS.entries()) {
    await act(key, meet, 0.2);
    await page.keyboard.down(`Key${key}`);
    await player.play(0.2);
    await page.keyboard.up(`Key${key}`);
    await act(key, `cast(${slot})`);
  }
  for (const kind of ['control', 'farsight', 'stealth'])
    await act(
      `${kind} ward`,
      `${meet} for (const { x, y } of heroes()) world.placeWard(heroes()[0], '${kind}', x, y, 9)`,
    );
  for (const spell of SUMMONER_SPELLS.keys()) {
    // `visit` kills what lives in the camp, lets it respawn at once and moves the heroes there, so
    // that spells find monsters as well as heroes to aim at. Without such a camp the heroes stay
    // in the middle of the map.
    await act(spell, `${meet} visit('camp_blue')`, 0.2);
    // Overwrites the first spell of every hero, so that one match can show all spells through the
    // same slot.
    await act(spell, `for (const { spells } of heroes()) spells[0].spellId = '${spell}'; cast(4)`);
  }
  const camps = await player.read<string[]>('[...world.jungle.camps.keys()]');
  for (const camp of camps) await act(camp, `visit('${camp}')`);
  // `visit` copies these fields to the jungle before it makes the pit respawn, so the next dragon
  // can take the element from them. In a mode without the pit it returns at once, and only the
  // seconds are played.
  for (const element of JUNGLE_CONFIG.dragons.elements)
    await act(
      element,
      `visit('pit_dragon', { elderModeActive: false, lockedSoulElement: '${element}' })`,
      EPIC_SEC,
    );
  await act('elder', `visit('pit_dragon', { elderModeActive: true })`, EPIC_SEC);
  // The match is only some minutes old, so the time of the first baron is brought forward before
  // the pit is visited.
  await act('baron', `world.jungle.mode.baronFirstSpawnSec = 0; visit('pit_baron')`, EPIC_SEC);
  // The nexus comes last, because its fall decides the match. A kind of which none is standing is
  // skipped.
  for (const kind of ['turret', 'inhibitor', 'nexus'])
    await act(
      kind,
      `const target = world.allStructures.find((unit) => unit.alive && unit.kind === '${kind}');
      if (target) { gather(target); target.ccMask = 0; slay(target); }`,
    );
}

/** Each hero fights the boss of another stage. */
async function playTrials(visitor: Visitor): Promise<void> {
  const { page } = visitor;
  await enterOffline(visitor);
  await visitor.press('渡劫闯关', 'Trials');
  await visitor.pressOn(page.locator('article footer button:visible').first());
  await ArenaPlayer.enter(visitor);
  const stages = campaignStages.filter(({ isBossStage }) => isBossStage);
  for (const [index, heroId] of HERO_IDS.entries()) {
    // Starts over when there are more heroes than boss stages: with three stages, the fifth hero
    // gets the second.
    const { id: stageId } = stages[index % stages.length]!;
    const build = buildStartLoadout(stageId, heroId);
    // Goes into the page as JSON, so it can only hold plain data. The new arena takes its class
    // and its other settings from the running one.
    const ticket = { kind: 'campaign', floor: 0, seed: 1, stageId, heroId, build };
    // A graphics context that has been given back can't be used again.
    await page.evaluate(`(() => {
      const { view, setup, constructor } = arena;
      const canvases = {};
      for (const name in view.canvases) {
        canvases[name] = view.canvases[name].cloneNode();
        view.canvases[name].replaceWith(canvases[name]);
      }
      arena.dispose();
      const settings = { ...setup.settings, quality: '${values.quality}' };
      window.arena = new constructor(canvases, { ...setup, settings, ticket: ${JSON.stringify(ticket)}, onFinish() {} });
    })()`);
    const player = await ArenaPlayer.enter(visitor);
    // A new arena has a new renderer, so it is wrapped again for each hero. This also empties
    // `moment` but keeps the list in `late`, and the first draw happens before the wrapping, so it
    // is not noted.
    await page.evaluate(`${drawEachStep('arena')};
      moment = '${heroId} in ${stageId}';
      arena.run.combat.hero.customState.trainingInvincible = true;`);
    await player.fight('arena.run.timeSec > 6');
    // Skips to the last wave: of five waves, four count as spawned, and the living enemies are
    // removed. The hero then has until 36 s to fight.
    await page.evaluate(`arena.run.spawnedWaves = arena.run.stage.waves.length - 1;
      for (const enemy of arena.run.enemies) enemy.alive = false;`);
    await player.fight('arena.run.timeSec > 36');
  }
}

/** Each hero fights the boss of a region, and takes part in an activity. */
async function playWorld(visitor: Visitor): Promise<void> {
  const player = await WorldPlayer.enterOffline(visitor);
  // Done once, because all heroes share this world and its renderer. Wrapping `advance` again for
  // each hero would draw several times per step.
  await player.ask(`openWorld.view.setQuality('${values.quality}'), ${drawEachStep('openWorld')}`);
  for (const [index, heroId] of HERO_IDS.entries()) {
    const region = REGION_IDS[index % REGION_IDS.length]!;
    const activity = worldActivities[index % worldActivities.length]!.id;
    // The moment stays empty while hero and region change, so programs built by the change itself
    // are not noted. Experience is granted before the loop that levels each skill until it is
    // refused.
    await player.ask(`(() => {
      const { world, scene } = openWorld;
      moment = '';
      world.switchHero('${heroId}');
      scene.player.swapAppearance('hero_${heroId}', '${heroId}');
      world.grantExp(1e6);
      for (const slot of 'QWER') while (world.levelUpSkill(slot));
      if (world.player.region !== '${region}') world.enterRegion('${region}');
      openWorld.enterNewRegion();
    })()`);
    await player.arrive();
    // Draws the new scene and readies the skills while nothing is noted yet; the label follows in
    // the next step.
    await player.ask('openWorld.scene.draw(), openWorld.scene.readySkills()');
    await player.ask(`(() => {
      const { world } = openWorld;
      moment = '${heroId} in ${region}';
      const boss = world.mobs.find(({ isWorldBoss }) => isWorldBoss);
      world.teleportTo(world.player.region, boss.x + 1, boss.z + 7);
    })()`);
    // Both limits count from here: at 100 s, the boss fight lasts until 120 s and the activity
    // until 130 s, which leaves it ten seconds.
    const now = await player.ask<number>('openWorld.scene.clock.timeSec');
    await player.fightUntil(`openWorld.scene.clock.timeSec > ${now + 20}`);
    await player.ask(`moment = '${activity}', openWorld.world.startActivity('${activity}')`);
    await player.fightUntil(`openWorld.scene.clock.timeSec > ${now + 30}`);
  }
}
