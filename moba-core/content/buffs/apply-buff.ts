import { addBuffEntry, findBuffByKey } from '#core/combat/unit-loadout';
import { pow } from '#core/kernel/deterministic-math';
import type { BuffEntry, BuffRequest } from '#core/model/buffs';
import { isAliveOutsideStasis } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { StatModifierKey, StatModifiers } from '#core/model/unit-stats';

/**
 * Gives the unit a buff, or refreshes the one with the same key. A refresh never shortens a buff or delays
 * its next tick, and keeps the original source. A hit that kills or revives its victim leaves no damage over
 * time.
 */
export function applyBuff(unit: Unit, request: BuffRequest): void {
  if (request.dot && !isAliveOutsideStasis(unit)) return;
  const duration = request.duration ?? Number.POSITIVE_INFINITY;
  const expireAt = Number.isFinite(duration) ? request.now + duration : Number.POSITIVE_INFINITY;
  const entry = findBuffByKey(unit, request.key);
  if (entry) {
    if (refreshBuff(entry, request, expireAt)) unit.dirtyStats = true;
    return;
  }
  addBuffEntry(unit, {
    id: unit.ids.nextRecordId++,
    key: request.key,
    sourceId: request.sourceId,
    appliedAt: request.now,
    expireAt,
    stacks: request.addStacks ?? 1,
    maxStacks: request.maxStacks ?? 1,
    modifiers: request.modifiers,
    // Copied, because the world's buff step updates counters inside these records.
    hot: request.hot && { ...request.hot },
    dot: request.dot && { ...request.dot },
    grievousWounds: request.grievousWounds,
    slowImmunity: request.slowImmunity,
    ghosted: request.ghosted,
    unstoppable: request.unstoppable,
    cleansableSpellDebuff: request.cleansableSpellDebuff,
  });
  unit.dirtyStats = true;
}

/**
 * Converts a total effect into modifiers per stack, because a buff's modifiers are multiplied by its
 * stacks.
 */
export function modifiersPerStack(effective: StatModifiers, stacks: number): StatModifiers {
  const perStack: StatModifiers = { ...effective };
  if (stacks <= 1) return perStack;
  for (const key of Object.keys(perStack) as StatModifierKey[]) {
    const value = perStack[key];
    if (value === undefined || COUNTED_ONCE.has(key)) continue;
    perStack[key] = key === 'msMult' ? pow(value, 1 / stacks) : value / stacks;
  }
  return perStack;
}

/** Modifiers that a buff applies once, regardless of its stacks. */
const COUNTED_ONCE: ReadonlySet<StatModifierKey> = new Set([
  'outgoingDamageMult',
  'critDamageTakenMult',
  'aaDamageTakenMult',
]);

/** Returns whether something changed that affects stats. */
function refreshBuff(entry: BuffEntry, request: BuffRequest, expireAt: number): boolean {
  let changed = false;
  entry.expireAt = Math.max(entry.expireAt, expireAt);
  if (request.addStacks) {
    const stacks = Math.min(request.maxStacks ?? entry.maxStacks, entry.stacks + request.addStacks);
    if (stacks !== entry.stacks) {
      entry.stacks = stacks;
      changed = true;
    }
  }
  if (request.modifiers && !sameModifiers(entry.modifiers, request.modifiers)) {
    entry.modifiers = request.modifiers;
    changed = true;
  }
  if (request.hot) entry.hot = withEarlierTick(request.hot, entry.hot);
  if (request.dot) entry.dot = withEarlierTick(request.dot, entry.dot);
  if (request.grievousWounds !== undefined && request.grievousWounds > (entry.grievousWounds ?? 0)) {
    entry.grievousWounds = request.grievousWounds;
    changed = true;
  }
  for (const flag of STAT_FLAGS) {
    if (request[flag] === undefined || request[flag] === entry[flag]) continue;
    entry[flag] = request[flag];
    changed = true;
  }
  if (request.cleansableSpellDebuff !== undefined) {
    entry.cleansableSpellDebuff = request.cleansableSpellDebuff;
  }
  return changed;
}

const STAT_FLAGS = ['slowImmunity', 'ghosted', 'unstoppable'] as const;

function withEarlierTick<T extends { nextTickAt: number }>(fresh: T, running: T | undefined): T {
  const nextTickAt = running ? Math.min(running.nextTickAt, fresh.nextTickAt) : fresh.nextTickAt;
  return { ...fresh, nextTickAt };
}

/** Runs on every refresh of a stacking buff, so it compares without allocating. */
function sameModifiers(a: StatModifiers | undefined, b: StatModifiers): boolean {
  if (a === b) return true;
  if (!a) return false;
  for (const key in a) if (a[key as StatModifierKey] !== b[key as StatModifierKey]) return false;
  for (const key in b) if (a[key as StatModifierKey] !== b[key as StatModifierKey]) return false;
  return true;
}
