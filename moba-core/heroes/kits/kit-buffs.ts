import { addBuffEntry, findBuffByKey } from '#core/combat/unit-loadout';
import type { PlayTeam } from '#core/model/basics';
import type {
  BuffData,
  BuffEntry,
  BuffRangeOverride,
  BuffReviveProtection,
  DamageOverTime,
  HealOverTime,
} from '#core/model/buffs';
import type { Unit } from '#core/model/unit';
import type { StatModifiers } from '#core/model/unit-stats';
import type { World } from '#core/model/world-api';

// Buffs of hero kits: keyed, stacking, refreshed in place.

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
  return addBuffEntry(unit, createKitBuff(KIT_BUFF_ID_OFFSET + unit.ids.nextRecordId++, spec, expireAt));
}

/** What a kit says of a buff; giver and time are plain. */
export type GivenBuff = Omit<KitBuffSpec, 'sourceId' | 'now'>;

/** A buff that the hero gives itself, or the unit named. */
export function giveBuff(world: World, hero: Unit, buff: GivenBuff, receiver = hero): BuffEntry {
  return upsertKitBuff(receiver, { ...buff, sourceId: hero.id, now: world.timeSec });
}

/** Starts the time that a passive needs between two uses; false while it still runs. */
export function startRecharge(world: World, hero: Unit, key: string, duration: number): boolean {
  if (findBuffByKey(hero, key)) return false;
  giveBuff(world, hero, { key, duration });
  return true;
}

/**
 * Counts one more step on the way to `goal`; true when it is reached, and the next count starts anew. Each
 * step leaves `duration` seconds for the one after it.
 */
export function countTowards(
  world: World,
  hero: Unit,
  { key, goal, duration }: { key: string; goal: number; duration: number },
  counted = hero,
): boolean {
  const steps = stacksOf(counted, key) + 1;
  if (steps >= goal) {
    removeBuffByKey(counted, key);
    return true;
  }
  giveBuff(world, hero, { key, duration, setStacks: steps, maxStacks: goal, replaceExpire: true }, counted);
  return false;
}

/** Stacks of the buff with the key, 0 without one. */
export function stacksOf(unit: Unit, key: string): number {
  return findBuffByKey(unit, key)?.stacks ?? 0;
}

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

// ---------------------------------------------------------------- buff entries

/** Kit buffs count from here so that their ids stay apart from those of other writers. */
const KIT_BUFF_ID_OFFSET = 700000;

function createKitBuff(id: number, spec: KitBuffSpec, expireAt: number): BuffEntry {
  const { now, duration, replaceExpire, setStacks, addStacks, maxStacks, ...carried } = spec;
  return {
    ...carried,
    id,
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
