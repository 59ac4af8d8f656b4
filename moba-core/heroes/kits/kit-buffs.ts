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

// Buffs given by hero kits. Each has a key; giving it again refreshes it and may add stacks.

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
  /** A refresh sets the new expiry time even when it is earlier. */
  replaceExpire?: boolean;
  setStacks?: number;
  addStacks?: number;
  maxStacks?: number;
  /** Multiplied by the stacks; `modifiersPerStack` converts a total bonus. */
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

/** The fields that differ between buffs; the source and the time are filled in. */
export type GivenBuff = Omit<KitBuffSpec, 'sourceId' | 'now'>;

/** Gives a buff from the hero to itself, or to the given unit. */
export function giveBuff(world: World, hero: Unit, buff: GivenBuff, receiver = hero): BuffEntry {
  return upsertKitBuff(receiver, { ...buff, sourceId: hero.id, now: world.timeSec });
}

/** Starts the cooldown of a passive; returns false while it is still running. */
export function startRecharge(world: World, hero: Unit, key: string, duration: number): boolean {
  if (findBuffByKey(hero, key)) return false;
  giveBuff(world, hero, { key, duration });
  return true;
}

/**
 * Adds a stack and returns true when `goal` is reached; the count then starts again. Stacks are lost when
 * no other follows within `duration` seconds.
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

/** Removes every buff with the key; returns whether there was one. */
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

/** Offset that keeps the ids of kit buffs apart from those created elsewhere. */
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
    // Copied, because the world's buff step updates counters inside these records.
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

/** Fields that a refresh replaces; source, creation time and `persistThroughDeath` are kept. */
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

/** A refresh changes the amounts but never delays the next tick. */
function keepEarlierTick<T extends { nextTickAt: number }>(given: T, old: T | undefined): T {
  return { ...given, nextTickAt: Math.min(given.nextTickAt, old?.nextTickAt ?? given.nextTickAt) };
}
