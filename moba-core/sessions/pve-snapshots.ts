/*
 * Copies the state of a fight into plain data and writes it back into the same session. Restoring
 * changes the existing world, hero and units instead of replacing them, so references held by the
 * caller stay valid. Values are copied in both directions, which keeps later play from altering a
 * snapshot. Movement, casts, attacks and missiles in progress are not captured but cleared, so the
 * fight resumes with the hero and the restored units at rest. The two lists of field names drive
 * both directions: a simple field added there is captured and restored without further code.
 */
import { createAutoAttackState } from '#core/combat/auto-attacks';
import { copyInventorySlots } from '#core/content/items/shop-undo';
import type { Mulberry32Random, Xoshiro128Random } from '#core/kernel/random-streams';
import { SKILL_KEYS, type SkillKey, type Team } from '#core/model/basics';
import { rebuildCcMask } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { UnitBaseStats } from '#core/model/unit-stats';
import type { PveCombatSession } from '#core/sessions/pve-combat-session';
import type { MatchWorld } from '#core/world/match-world';

type StreamState = ReturnType<Xoshiro128Random['getState']>;
type Charges = { charges: number; maxCharges: number; chargeTimer: number };

/** The state of a fight as independent plain data. */
export interface PveSessionSnapshot {
  tick: number;
  timeSec: number;
  rngCrit: StreamState;
  rngJungle: StreamState;
  rngAi: StreamState;
  rngMisc: StreamState;
  hero: PveHeroSnapshot;
  pveUnits: PveUnitSnapshot[];
  inShopZone: boolean;
  /**
   * If absent, restoring sets it to false.
   */
  allowAnywhereShop?: boolean;
}

/**
 * `hp` and `mp` are not listed, because they can be set only after the maxima have been
 * recalculated. `as const` keeps the literal names from which the type of the snapshot is made,
 * and `satisfies` checks that each is a field of Unit.
 */
const HERO_VALUES = [
  'x',
  'y',
  'facing',
  'alive',
  'respawnAt',
  'level',
  'xp',
  'skillPoints',
  'gold',
  'totalGoldEarned',
  'gaCooldown',
  'spellbladeCooldown',
  'lifelineCooldown',
  'ludenCooldown',
  'spellbladeReadyUntil',
  'spellShieldCooldown',
  'gloryStacks',
  'tearManaStacks',
  'energizeStacks',
  'soldQuestItemLocked',
  'lastHealSpellAt',
  'doublecastWindowUntil',
  'runeState',
] as const satisfies readonly (keyof Unit)[];

/** Fields about earlier events that passives, runes and items read from a unit. */
const FIGHT_TRACES = [
  'lastCombatAt',
  'lastDamagedAt',
  'lastHeroDamageTakenAt',
  'lastHeroDamageDealtAt',
  'recentDamageCredits',
  'frostStacks',
  'frostExpireAt',
  'frostImmuneUntil',
] as const satisfies readonly (keyof Unit)[];

type FightTraces = Pick<Unit, (typeof FIGHT_TRACES)[number]>;

export interface PveHeroSnapshot extends Pick<Unit, (typeof HERO_VALUES)[number] | 'hp' | 'mp'>, FightTraces {
  skillRanks: Record<SkillKey, number>;
  skillCooldowns: Record<SkillKey, number>;
  skillCharges: Record<SkillKey, Charges>;
  spells: NonNullable<Unit['spells']>;
  inventory: Unit['inventory'];
  trinket: Unit['trinket'];
  buffs: Unit['buffs'];
  ccs: Unit['ccs'];
  shields: Unit['shields'];
  /**
   * The counter and the generator below belong together: with only one of them restored, critical
   * hits would fall differently in a replay.
   */
  prdMissStreak: number;
  prdRngState: ReturnType<Mulberry32Random['getState']>;
  customState: Unit['customState'];
}

/**
 * Holds no buffs, crowd control or shields, unlike the hero's record: units lose theirs when they
 * are restored.
 */
export interface PveUnitSnapshot
  extends Pick<Unit, 'id' | 'name' | 'x' | 'y' | 'facing' | 'hp' | 'mp' | 'alive' | 'level'>,
    FightTraces {
  /**
   * For readers of the snapshot. Restoring does not write tag, team or name back, since the unit
   * itself still exists.
   */
  tag: string;
  team: Team;
  baseStats: UnitBaseStats;
  customState: Unit['customState'];
}

export function capturePveSnapshot(session: PveCombatSession): PveSessionSnapshot {
  const { world, hero } = session;
  // All four streams are saved at their current position, or the same orders would meet different
  // random numbers after a restore.
  const { crit, jungle, ai, misc } = world.rng;
  return {
    tick: world.tick,
    timeSec: world.timeSec,
    rngCrit: crit.getState(),
    rngJungle: jungle.getState(),
    rngAi: ai.getState(),
    rngMisc: misc.getState(),
    hero: captureHero(hero),
    pveUnits: [...session._pveUnitIds].flatMap((id) => {
      // An id can outlast its unit if the world dropped the unit without `removeSceneUnit`; such
      // ids are skipped.
      const unit = world.getUnit(id);
      return unit ? [captureUnit(unit)] : [];
    }),
    inShopZone: session._inShopZone,
    allowAnywhereShop: session._allowAnywhereShop,
  };
}

function captureHero(hero: Unit): PveHeroSnapshot {
  const { skills } = hero;
  // Builds the record for all four keys, so a hero without skills yields zeros instead of gaps.
  const perSkill = <T>(read: (key: SkillKey) => T): Record<SkillKey, T> => ({
    Q: read('Q'),
    W: read('W'),
    E: read('E'),
    R: read('R'),
  });
  return {
    ...copyFields(hero, HERO_VALUES),
    ...copyFields(hero, FIGHT_TRACES),
    hp: hero.hp,
    mp: hero.mp,
    skillRanks: perSkill((key) => skills?.[key].rank ?? 0),
    skillCooldowns: perSkill((key) => skills?.[key].cooldownRemaining ?? 0),
    skillCharges: perSkill((key) => ({
      charges: skills?.[key].charges ?? 0,
      maxCharges: skills?.[key].maxCharges ?? 0,
      chargeTimer: skills?.[key].chargeTimer ?? 0,
    })),
    spells: (hero.spells ?? []).map((slot) => ({ ...slot })),
    inventory: copyInventorySlots(hero.inventory),
    trinket: hero.trinket && { ...hero.trinket },
    buffs: copyValue(hero.buffs),
    ccs: hero.ccs.map((entry) => ({ ...entry })),
    shields: hero.shields.map((entry) => ({ ...entry })),
    prdMissStreak: hero.prdCrit.missStreak,
    prdRngState: hero.prdCrit.rng.getState(),
    customState: copyValue(hero.customState),
  };
}

function captureUnit(unit: Unit): PveUnitSnapshot {
  const { id, name, team, x, y, facing, hp, mp, alive, level, customState } = unit;
  return {
    ...copyFields(unit, FIGHT_TRACES),
    id,
    tag: customState.pveTag ?? 'monster',
    team,
    name,
    x,
    y,
    facing,
    hp,
    mp,
    alive,
    level,
    baseStats: { ...unit.baseStats },
    customState: copyValue(customState),
  };
}

/** Restores the fight and removes all missiles, areas and orders created since. */
export function restorePveSnapshot(session: PveCombatSession, snapshot: PveSessionSnapshot): void {
  const { world, hero } = session;
  const { crit, jungle, ai, misc } = world.rng;
  world.tick = snapshot.tick;
  world.timeSec = snapshot.timeSec;
  crit.setState(snapshot.rngCrit);
  jungle.setState(snapshot.rngJungle);
  ai.setState(snapshot.rngAi);
  misc.setState(snapshot.rngMisc);
  clearEffects(world);
  clearOrders(hero);
  restoreHero(world, hero, snapshot.hero);
  session._inShopZone = snapshot.inShopZone;
  session._allowAnywhereShop = snapshot.allowAnywhereShop ?? false;
  // The hero's attack begins afresh, so the remembered phase has to as well. A leftover 'windup'
  // would make the next tick report a cancellation that never happened in the restored fight.
  session._prevAaPhase = 'idle';
  session._prevAaTargetId = null;
  restoreUnits(session, snapshot.pveUnits);
  // Comes last, so that neither events of the abandoned course nor any raised by restoring show up
  // in the next tick.
  world.drainEvents();
}

function clearEffects({ primitives, navGrid }: MatchWorld): void {
  // Setting the length empties the same array, so other holders of it see the change too.
  primitives.missiles.length = 0;
  primitives.areas.length = 0;
  primitives.barriers.length = 0;
  // A wall also blocks the navigation grid. Its obstacle has to go while the list still knows the
  // id, or an invisible wall would remain.
  for (const { navObstacleId } of primitives.terrainWalls) navGrid.removeDynamicObstacle(navObstacleId);
  primitives.terrainWalls.length = 0;
}

/** Also ends forced movement: dashes, displacements, fear. */
function clearOrders(unit: Unit): void {
  unit.vx = 0;
  unit.vy = 0;
  unit.moveWaypoints.length = 0;
  unit.moveQueue.length = 0;
  unit.analogDir = null;
  unit.activeDash = null;
  unit.activeDisplace = null;
  unit.castState = null;
  unit.pendingCast = null;
  unit.channelState = null;
  unit.bufferedCmd = null;
  unit.bufferedCmds.length = 0;
  // The undo entries belong to purchases of the abandoned course and would no longer fit the
  // restored inventory.
  unit.undoStack.length = 0;
  // Read before the reset and assigned after it, since later sources win in Object.assign; these
  // four values are all that survives of the old attack state.
  const { attackSeq, asAtCommit, totalAttackPeriod, windupDuration } = unit.autoAttack;
  Object.assign(unit.autoAttack, createAutoAttackState(), {
    attackSeq,
    asAtCommit,
    totalAttackPeriod,
    windupDuration,
  });
}

function restoreHero(world: MatchWorld, hero: Unit, saved: PveHeroSnapshot): void {
  // Copied again on the way back; otherwise the hero would go on to modify the snapshot, and a
  // second restore would differ.
  Object.assign(hero, copyFields(saved, HERO_VALUES), copyFields(saved, FIGHT_TRACES));
  hero.respawnAt = saved.respawnAt || 0;
  hero.inventory = copyInventorySlots(saved.inventory);
  hero.trinket = saved.trinket && { ...saved.trinket };
  hero.buffs = copyValue(saved.buffs);
  hero.ccs = saved.ccs.map((entry) => ({ ...entry }));
  hero.shields = saved.shields.map((entry) => ({ ...entry }));
  // The mask is derived from the list of crowd control, so it must follow whenever that list is
  // replaced.
  rebuildCcMask(hero);
  hero.prdCrit.missStreak = saved.prdMissStreak;
  hero.prdCrit.rng.setState(saved.prdRngState);
  hero.customState = copyValue(saved.customState);
  if (hero.skills) {
    for (const key of SKILL_KEYS) {
      const { skillRanks, skillCooldowns, skillCharges } = saved;
      Object.assign(hero.skills[key], {
        rank: skillRanks[key],
        cooldownRemaining: skillCooldowns[key],
        ...skillCharges[key],
      });
    }
  }
  // Any number of saved spells other than two leaves the hero's current ones in place.
  if (hero.spells && saved.spells.length === 2) hero.spells = saved.spells.map((slot) => ({ ...slot }));
  // Must stay at the end: the stats are recalculated here and have to see the restored level,
  // items and buffs.
  settleHealth(world, hero, saved);
}

function restoreUnits(session: PveCombatSession, saved: readonly PveUnitSnapshot[]): void {
  const { world } = session;
  const savedIds = new Set(saved.map(({ id }) => id));
  // Units added since the capture go first. The loop runs over a copy because `removeSceneUnit`
  // deletes from the set.
  for (const id of [...session._pveUnitIds]) if (!savedIds.has(id)) session.removeSceneUnit(id);
  for (const record of saved) {
    const unit = world.getUnit(record.id);
    // A unit that has left the world is not created again, even though its record exists.
    if (!unit) continue;
    const { x, y, facing, alive, level, baseStats, customState } = record;
    clearOrders(unit);
    // The base stats are copied so that later changes to the unit do not reach the snapshot.
    Object.assign(unit, { x, y, facing, alive, level, baseStats: { ...baseStats } });
    Object.assign(unit, copyFields(record, FIGHT_TRACES));
    unit.ccs.length = 0;
    // Zero matches the list just emptied, so no rebuild is needed.
    unit.ccMask = 0;
    unit.buffs.length = 0;
    unit.shields.length = 0;
    unit.customState = copyValue(customState);
    // Needs the level and base stats assigned above.
    settleHealth(world, unit, record);
  }
}

function settleHealth(world: MatchWorld, unit: Unit, { hp, mp }: { hp: number; mp: number }): void {
  world.recalcUnitStats(unit);
  // The maximum may be lower than at the capture, for instance because a unit has lost its buffs:
  // 900 saved health at a maximum of 800 becomes 800.
  unit.hp = Math.min(unit.stats.maxHp, hp);
  unit.mp = Math.min(unit.stats.maxMp, mp);
}

function copyFields<From, Key extends keyof From>(from: From, keys: readonly Key[]): Pick<From, Key> {
  return Object.fromEntries(keys.map((key) => [key, copyValue(from[key])])) as Pick<From, Key>;
}

/** A deep copy of plain data; functions and class instances are shared. */
function copyValue<T>(value: T): T {
  if (Array.isArray(value)) return value.map(copyValue) as T;
  // Values are copied deeply, whereas keys are shared.
  if (value instanceof Map) return new Map([...value].map(([key, entry]) => [key, copyValue(entry)])) as T;
  // Copies one level only: objects in a set remain shared with the original.
  if (value instanceof Set) return new Set(value) as T;
  // Only objects made directly from Object are copied further; everything else is returned as it
  // is. The data must not contain cycles, since the recursion keeps no record of what it has
  // visited.
  if (typeof value !== 'object' || value === null || Object.getPrototypeOf(value) !== Object.prototype)
    return value;
  return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, copyValue(entry)])) as T;
}
