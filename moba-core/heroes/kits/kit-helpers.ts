import { noteAllySupport, recordDamageCredit } from '#core/combat/combat-credits';
import { applyCc } from '#core/combat/crowd-control-effects';
import { statAtLevel } from '#core/combat/stat-growth';
import { findBuffByKey } from '#core/combat/unit-loadout';
import type { PlayTeam } from '#core/model/basics';
import type {
  BuffData,
  BuffEntry,
  BuffRangeOverride,
  BuffReviveProtection,
  DamageOverTime,
  HealOverTime,
} from '#core/model/buffs';
import {
  CC_FLAGS,
  type CcEntry,
  type CcRequest,
  type CcType,
  rebuildCcMask,
} from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { StatModifiers } from '#core/model/unit-stats';
import type { World } from '#core/model/world-api';

// The chores that every kit repeats: keyed buffs, crowd control with its credit, valid targets.

export { valueAtRank } from '#core/combat/casts';
export { modifiersPerStack } from '#core/content/buffs/apply-buff';
export { findBuffByKey };

export interface KitBuffSpec {
  key: string;
  sourceId: number;
  /** Absent for neutral sources. */
  sourceTeam?: PlayTeam | undefined;
  now: number;
  /** Seconds; a value that is not finite never expires. */
  duration: number;
  /** A refresh takes the new expiry even when it is earlier. */
  replaceExpire?: boolean;
  setStacks?: number;
  addStacks?: number;
  maxStacks?: number;
  /** Counted once per stack; `modifiersPerStack` converts bonuses stated as a whole. */
  modifiers?: StatModifiers;
  grievousWounds?: number;
  slowImmunity?: boolean;
  crippleImmunity?: boolean;
  ghosted?: boolean;
  unstoppable?: boolean;
  formBound?: string;
  rangeOverride?: BuffRangeOverride;
  reviveProtection?: BuffReviveProtection;
  dot?: DamageOverTime;
  hot?: HealOverTime;
  cleansableSpellDebuff?: boolean;
  data?: BuffData;
  persistThroughDeath?: boolean;
}

/** Adds a buff, or refreshes the unit's first buff with the same key. */
export function upsertKitBuff(unit: Unit, spec: KitBuffSpec): BuffEntry {
  const expireAt = Number.isFinite(spec.duration) ? spec.now + spec.duration : Number.POSITIVE_INFINITY;
  unit.dirtyStats = true;
  const existing = findBuffByKey(unit, spec.key);
  if (existing) {
    refreshKitBuff(existing, spec, expireAt);
    return existing;
  }
  const entry = createKitBuff(spec, expireAt);
  unit.buffs.push(entry);
  return entry;
}

/** Crowd control by a hero's skill; between enemy heroes it counts as harm and earns credit. */
export function applyKitCc(
  world: World,
  caster: Unit,
  target: Unit,
  request: CcRequest,
): CcEntry | undefined {
  const applied = applyCc(
    target,
    { ...request, sourceId: caster.id, sourceTeam: playTeamOf(caster) },
    world.timeSec,
  );
  if (!applied) return undefined;
  const harms = caster.kind === 'hero' && target.kind === 'hero' && caster.team !== target.team;
  if (harms && !HARMLESS_CC.has(request.type)) {
    recordDamageCredit(target, caster, 0, world.timeSec);
    world.notifyHeroHarmHero(caster, target);
  }
  return applied;
}

/** States that protect or reveal; putting one on an enemy does not count as harm. */
const HARMLESS_CC: ReadonlySet<CcType> = new Set<CcType>([
  'invulnerable',
  'untargetable',
  'stasis',
  'spell_shield',
  'stealth',
  'true_sight',
]);

// ---------------------------------------------------------------- targets

/** Whether the caster may aim at the unit as an enemy; neutral monsters are everyone's enemies. */
export function isHostileTargetable(caster: Unit, unit: Unit): boolean {
  return (
    unit.alive &&
    unit.selectable &&
    unit.id !== caster.id &&
    unit.team !== caster.team &&
    unit.kind !== 'ward' &&
    unit.kind !== 'flag' &&
    !isOutOfReach(unit)
  );
}

export function isValidEnemyHeroTarget(caster: Unit, unit: Unit): boolean {
  return unit.kind === 'hero' && isHostileTargetable(caster, unit);
}

export function isValidSkillTarget(caster: Unit, unit: Unit, allowStructures = false): boolean {
  if (!isHostileTargetable(caster, unit)) return false;
  switch (unit.kind) {
    case 'turret':
    case 'inhibitor':
    case 'nexus':
      return allowStructures;
    case 'hero':
    case 'minion':
    case 'monster':
    case 'summon':
      return true;
    default:
      return false;
  }
}

export function isValidAllyHero(caster: Unit, unit: Unit, includeSelf = true): boolean {
  return (
    unit.alive &&
    unit.kind === 'hero' &&
    unit.team === caster.team &&
    (includeSelf || unit.id !== caster.id) &&
    !isOutOfReach(unit)
  );
}

function isOutOfReach(unit: Unit): boolean {
  return (unit.ccMask & (CC_FLAGS.untargetable | CC_FLAGS.stasis)) !== 0;
}

// ---------------------------------------------------------------- buffs

/** Removes every buff with the key and tells whether there was one. */
export function removeBuffByKey(unit: Unit, key: string): boolean {
  let removed = false;
  for (let i = unit.buffs.length - 1; i >= 0; i--) {
    if (unit.buffs[i]?.key !== key) continue;
    unit.buffs.splice(i, 1);
    removed = true;
  }
  if (removed) unit.dirtyStats = true;
  return removed;
}

// ---------------------------------------------------------------- slows

/** Takes away the slows that others put on the unit; it keeps the price of its own skills. */
export function cleanseNonSelfSlows(unit: Unit): void {
  removeSlows(unit, false);
}

export function removeAllSlows(unit: Unit): void {
  removeSlows(unit, true);
}

function removeSlows(unit: Unit, selfSlowsToo: boolean): void {
  let removed = false;
  for (let i = unit.ccs.length - 1; i >= 0; i--) {
    const entry = unit.ccs[i];
    if (entry?.type !== 'slow' || (entry.isSelfSlow && !selfSlowsToo)) continue;
    unit.ccs.splice(i, 1);
    removed = true;
  }
  if (!removed) return;
  rebuildCcMask(unit);
  unit.dirtyStats = true;
}

// ---------------------------------------------------------------- questions

/** Credits a hero for supporting another hero of its team; it then shares in that hero's kills. */
export function creditAllySupport(supporter: Unit, ally: Unit, timeSec: number): void {
  noteAllySupport(supporter, ally, timeSec);
}

/** The red side of a doom mode has longer ranges and larger areas. */
export function isDoomRedSide(world: World, unit: Unit): boolean {
  return world.mode.isDoomMode === true && unit.team === 'red';
}

/** Health that items, runes and buffs add to the hero's own growth. */
export function computeBonusMaxHp(unit: Unit): number {
  const { hp, hpGrowth = 0, growthCurve } = unit.baseStats;
  const own = statAtLevel(hp, hpGrowth, Math.max(1, unit.level), growthCurve);
  return Math.max(0, unit.stats.maxHp - own);
}

// ---------------------------------------------------------------- buff entries

/** Kit buffs count from here so that their ids stay apart from those of other writers. */
let nextKitBuffId = 700000;

function createKitBuff(spec: KitBuffSpec, expireAt: number): BuffEntry {
  const { now, duration, replaceExpire, setStacks, addStacks, maxStacks, ...carried } = spec;
  return {
    ...carried,
    id: nextKitBuffId++,
    appliedAt: now,
    expireAt,
    stacks: setStacks ?? addStacks ?? 1,
    maxStacks: maxStacks ?? 1,
    // The world's buff step counts in these records, so they are the entry's own.
    dot: spec.dot && { ...spec.dot },
    hot: spec.hot && { ...spec.hot },
  };
}

function refreshKitBuff(entry: BuffEntry, spec: KitBuffSpec, expireAt: number): void {
  entry.expireAt = spec.replaceExpire ? expireAt : Math.max(entry.expireAt, expireAt);
  const cap = spec.maxStacks ?? entry.maxStacks;
  if (spec.setStacks !== undefined) entry.stacks = Math.min(cap, spec.setStacks);
  else if (spec.addStacks !== undefined) {
    entry.stacks = Math.min(cap, entry.stacks + spec.addStacks);
  }
  entry.maxStacks = cap;
  if (spec.grievousWounds !== undefined) {
    entry.grievousWounds = Math.max(entry.grievousWounds ?? 0, spec.grievousWounds);
  }
  if (spec.dot) entry.dot = keepEarlierTick(spec.dot, entry.dot);
  if (spec.hot) entry.hot = keepEarlierTick(spec.hot, entry.hot);
  for (const field of REPLACED_ON_REFRESH) replaceField(entry, spec, field);
}

/** Source, time of creation and `persistThroughDeath` stay as they were. */
const REPLACED_ON_REFRESH = [
  'modifiers',
  'slowImmunity',
  'crippleImmunity',
  'ghosted',
  'unstoppable',
  'formBound',
  'rangeOverride',
  'reviveProtection',
  'cleansableSpellDebuff',
  'data',
] as const satisfies (keyof KitBuffSpec & keyof BuffEntry)[];

function replaceField<K extends (typeof REPLACED_ON_REFRESH)[number]>(
  entry: BuffEntry,
  spec: Pick<BuffEntry, K>,
  field: K,
): void {
  if (spec[field] !== undefined) entry[field] = spec[field];
}

/** A refresh brings new amounts but never delays the next tick. */
function keepEarlierTick<T extends { nextTickAt: number }>(given: T, old: T | undefined): T {
  return { ...given, nextTickAt: Math.min(given.nextTickAt, old?.nextTickAt ?? given.nextTickAt) };
}

function playTeamOf(unit: Unit): PlayTeam | undefined {
  return unit.team === 'neutral' ? undefined : unit.team;
}
