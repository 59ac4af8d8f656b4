/*
 * Checks what the client draws and plays in answer to a staged battle. Some tests let the battle
 * run with `play`, so that its own rules bring about the events; others hand over a single event
 * with `tell` to pin down one case. The outcome is read from spies on effects and sounds or from
 * the meshes in the scene. Spies are set after connecting, so that they do not count what came
 * before.
 */
import { expect, test, vi } from 'vitest';
import { takeNotice } from '#battle/client/session-start';
import { ALLY_DEATH_HEX } from '#client/effects/system/life-moments';
import { normalizeSfxCue } from '#client/sound/sound-cues';
import { drawnMeshes } from '#client/testing/drawn-meshes';
import { StagedBattle } from '#client/testing/staged-battle';
import { ITEM_RULES } from '#core/bots/spells/item-use';
import { SPELL_RULES } from '#core/bots/spells/tactical-spells';
import { ITEM_CATALOG } from '#core/catalogs/item-catalog';
import { SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { castIdFromWire, castWireId } from '#shared/wire/id-tables';
import {
  CastTargetKind,
  DamageFlags,
  MissileHitReason,
  WireCommandType,
  WireDamageType,
  WireEventType,
} from '#shared/wire/wire-enums';

/**
 * The heroes stand 200 apart along x at the same y. Tests spread this object to change single
 * fields.
 */
const DUEL = { modeId: 'royale', hero: { x: 7400, y: 7400 }, enemy: { x: 7600, y: 7400 } };
const drawn = ({ client }: StagedBattle, name?: string) => drawnMeshes(client.vfx.stage.root, name);

test('a turret shoots an intruder with a projectile that hits, and a seek leaves nothing in the air', async () => {
  const battle = await new StagedBattle().connect();
  const turret = battle.client.latestUnits.find(({ kind, team }) => kind === 'turret' && team === 'red')!;
  // Moves the hero directly to 500 beside the red turret, so the test need not wait for him to
  // walk there.
  Object.assign(battle.hero, { x: turret.x - 500, y: turret.y });
  const impact = vi.spyOn(battle.client.units.buffParticles, 'emitTurretVfx');
  // Plays at most 120 steps of 0.05 s, which is 6 s. The check after the loop turns a condition
  // that is not met into a failure instead of an endless wait.
  const playUntil = (holds: () => boolean) => {
    for (let step = 0; step < 120 && !holds(); step += 1) battle.play(0.05);
    expect(holds()).toBe(true);
  };
  playUntil(() => impact.mock.calls.some(([kind]) => kind === 'impact'));
  // As a set, the kinds are compared without regard to how often each occurred, while a missing or
  // unexpected kind still fails.
  expect(new Set(impact.mock.calls.map(([kind]) => kind))).toEqual(new Set(['cast', 'trail', 'impact']));
  // Waits until a projectile is in the air again, and the next line adds a collapse, so that the
  // reset really has something to remove.
  playUntil(() => drawn(battle, 'Comet').length > 0);
  battle.client.vfx.spawnTowerCollapseVfx(turret.x, turret.y, 'red', 'turret');
  takeNotice(battle.client.session, 'replay_timeline_reset', undefined);
  // Particles are counted separately from the meshes, so both must be empty.
  expect([drawn(battle), battle.client.units.buffParticles.getActiveParticleCount()]).toEqual([[], 0]);
});

test('a skill shot that strikes within one frame of its launch shows its impact', async () => {
  const battle = await new StagedBattle({ ...DUEL, hero: { ...DUEL.hero, heroId: 'kazar' } }).connect();
  const { x, y } = battle.enemy;
  // Shared by both events, so that launch and hit name the same missile at the same point.
  const shot = { missileId: 9, ownerId: battle.hero.id, x, y };
  // Removes what connecting may have drawn; a mesh found at the end then comes from the two
  // events.
  battle.client.vfx.clear();
  battle.tell({
    type: WireEventType.MissileSpawn,
    ...shot,
    angle: 0,
    speed: 1600,
    maxRange: 900,
    targetId: 0,
    vfxId: 0,
  });
  // Nothing is played between the two events, so no frame passes in which the missile could be
  // picked up from the scene.
  battle.tell({
    type: WireEventType.MissileHit,
    ...shot,
    targetId: battle.enemy.id,
    reason: MissileHitReason.Hit,
  });
  expect(drawn(battle)).not.toEqual([]);
});

test("a melee hero's real attack swings and flashes", async () => {
  const battle = await new StagedBattle({ ...DUEL, hero: { ...DUEL.hero, heroId: 'orik' } }).connect();
  const { client, enemy } = battle;
  const swing = vi.spyOn(client.vfx, 'spawnAttackSlash');
  const flash = vi.spyOn(client.vfx, 'spawnHitImpact');
  client.sendCommand({ type: WireCommandType.AttackUnit, targetId: enemy.id, flags: 0 });
  // Leaves time for the attack to be carried out, since the order alone must not produce the swing
  // and the flash.
  battle.play(1.5);
  expect(swing).toHaveBeenCalledWith(expect.objectContaining({ heroId: 'orik', unitId: battle.hero.id }));
  expect(flash).toHaveBeenCalled();
});

test('a flash shows where it began and where it ended', async () => {
  const battle = await new StagedBattle(DUEL).connect();
  const lights = vi.spyOn(battle.client.vfx, 'spawnSummonerSpellVfx');
  // Slot 5 of the cast below is the second summoner spell, hence index 1.
  battle.hero.spells![1]!.spellId = 's_flash';
  // An angle of a quarter turn points along y, so the jump shows as a growing y.
  const target = { kind: CastTargetKind.Direction, angle: Math.PI / 2 };
  battle.client.sendCommand({ type: WireCommandType.Cast, slot: 5, flags: 0, target });
  battle.play(0.5);
  const { x, y } = battle.hero;
  expect(y - DUEL.hero.y).toBeGreaterThan(300);
  // Comparing the whole list of calls also proves that the effect appears only once. The end is
  // rounded to match the whole numbers in which it is reported.
  expect(lights.mock.calls).toEqual([['s_flash', Math.round(x), Math.round(y), DUEL.hero.x, DUEL.hero.y]]);
});

// Each row holds the flags, the effect, the sound and sometimes a buff. Burning over time is
// silent while a single burning hit is heard, and the same EXECUTE flag gives another effect once
// the attacker has `buff_elder`.
test.each([
  [DamageFlags.SPELL_BLOCK, 'spawnSpellBlockBurst', 'spell_block'],
  [DamageFlags.INVULNERABLE, 'spawnInvulnClang', 'invuln_clang'],
  [DamageFlags.SHIELD_HIT | DamageFlags.SHIELD_ABSORB, 'spawnShieldHitSpark', 'shield_hit'],
  [DamageFlags.DOT | DamageFlags.BURN, 'spawnBurnTickSparks', undefined],
  [DamageFlags.DOT | DamageFlags.POISON, 'spawnPoisonTickSparks', undefined],
  [DamageFlags.DOT, 'spawnHitImpact', 'hit_arcane'],
  [DamageFlags.EXECUTE, 'spawnHitImpact', 'hit_arcane'],
  [DamageFlags.EXECUTE, 'spawnElderExecuteVfx', 'hit_arcane', 'buff_elder'],
  [DamageFlags.BURN, 'spawnBurnTickSparks', 'hit_arcane'],
  [0, 'spawnHitImpact', 'hit_arcane'],
] as const)('a hit with the flags %i shows as %s', async (flags, spawn, cue, buff?: string) => {
  const battle = await new StagedBattle(DUEL).connect();
  // The buff goes on the enemy because he is the source of the hit. The short play after it lets
  // the client learn of the buff before the spies are set.
  if (buff) applyBuff(battle.enemy, { key: buff, sourceId: 0, now: 0 });
  battle.play(0.1);
  const shown = vi.spyOn(battle.client.vfx, spawn);
  const sound = vi.spyOn(battle.client.audio, 'playSfx');
  const hit = {
    targetId: battle.hero.id,
    sourceId: battle.enemy.id,
    amount: 9,
    damageType: WireDamageType.Magic,
  };
  battle.tell({ type: WireEventType.Damage, ...hit, flags });
  expect(shown).toHaveBeenCalledOnce();
  // The whole list is compared, so an extra sound fails too, and a row without a cue demands
  // silence.
  expect(sound.mock.calls.map(([name]) => name)).toEqual(cue ? [cue] : []);
});

test.each([
  ['blue', 0xdc2626],
  ['red', ALLY_DEATH_HEX],
] as const)('seen by %s, a red hero falls in the colour of his side', async (viewer, colorHex) => {
  const battle = await new StagedBattle(DUEL).connect();
  battle.client.vfx.setViewerTeam(viewer);
  const fall = vi.spyOn(battle.client.vfx, 'spawnDeathBurst');
  // The victim is the red hero: an enemy to the blue viewer and a friend to the red one.
  const deed = { victimId: battle.enemy.id, killerId: battle.hero.id, multiKill: 1, streak: 1, flags: 0 };
  battle.tell({ type: WireEventType.Kill, ...deed, ...DUEL.enemy });
  expect(fall).toHaveBeenCalledWith(DUEL.enemy.x, DUEL.enemy.y, colorHex);
});

test('the fountain burns an intruder with its laser', async () => {
  const battle = await new StagedBattle().connect();
  Object.assign(battle.hero, battle.host.world.map.fountain.red);
  const laser = vi.spyOn(battle.client.vfx, 'spawnFountainLaserVfx');
  battle.play(1.5);
  // If no laser was shown the value is undefined, which is not false, so the test fails in that
  // case as well.
  expect(laser.mock.lastCall?.[4]).toBe(false);
});

test('every spell and every active of an item has its number, its sound, and bots that use it', async () => {
  const battle = await new StagedBattle(DUEL).connect();
  const { hero, client } = battle;
  const cast = { type: WireEventType.Cast, casterId: hero.id, slot: 4, ...DUEL.enemy, angle: 0 } as const;
  // Returns messages instead of a yes or no, so a failure lists each id with what it lacks.
  const missing = (id: string) => {
    // The number must exist and lead back to the same id; two ids sharing one number would fail
    // here.
    const skillId = castWireId(id);
    // Ids such as `c_hp` or `s_flash` need no entry in the rule tables, but their number and sound
    // are still required.
    const hasOwnStep = /^(c_(hp|mp|el_\w+)|s_(flash|smite|tp))$/.test(id);
    return [
      !(skillId && castIdFromWire(skillId) === id) && `${id}: number in id-tables`,
      !normalizeSfxCue(id) && `${id}: sound in sound-cues`,
      !(hasOwnStep || ITEM_RULES.has(id) || SPELL_RULES.has(id)) && `${id}: rule in bots/spells`,
    ].filter(Boolean);
  };
  // Wards and trinkets are reported as what they place.
  const items = ITEM_CATALOG.filter(({ active }) => active && !/ward|trinket/.test(active.id));
  expect([...SUMMONER_SPELLS.keys(), ...items.map(({ id }) => id)].flatMap(missing)).toEqual([]);
  const sound = vi.spyOn(client.audio, 'playSfx');
  // A ward's cast must stay silent, or its sound would be added to that of the placed ward.
  battle.tell({ ...cast, slot: 12, skillId: castWireId('t_yellow') });
  expect(sound).not.toHaveBeenCalled();
});
