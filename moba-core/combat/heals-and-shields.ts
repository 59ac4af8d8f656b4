import { SPELL_PARAMS } from '#core/catalogs/spell-catalog';
import { isHelpingAlly, recordHelpCredit } from '#core/combat/combat-credits';
import { levelScaledValue } from '#core/combat/stat-growth';
import { addBuffEntry, hasMinorRune, holdsItem } from '#core/combat/unit-loadout';
import type { DamageType } from '#core/model/basics';
import type {
  HealOptions,
  ShieldAbsorbDetail,
  ShieldAbsorption,
  ShieldEntry,
  ShieldReport,
  ShieldType,
} from '#core/model/damage';
import type { Unit } from '#core/model/unit';
import type { DamageCtx } from '#core/model/world-contexts';

/** Smaller changes are not reported. */
const MIN_REPORTED_SHIELD = 15;
const MIN_REPORTED_HEAL = 8;
const MIN_REPORTED_VAMP = 12;

const OVERHEAL_KEY = 'i_bt_overheal';
const CENSER_KEY = 'i_censer_buff';
const CENSER_SEC = 6;
const CENSER_ID_OFFSET = 580000;

/** Rounding may leave this much of an exhausted shield. */
const SHIELD_EPSILON = 1e-9;

/**
 * Gives a shield, or refreshes the target's shield with the same key; a refresh never makes it smaller or
 * shorter. Returns null when the target is dead or the amount is not positive.
 */
export function addShield(
  source: Unit | null | undefined,
  target: Unit,
  type: ShieldType,
  amount: number,
  durationSec: number,
  timeSec: number,
  key?: string | null,
  ctx?: ShieldReport | null,
): ShieldEntry | null {
  if (!target.alive || !(amount > 0)) return null;
  const value = amount * (1 + healPower(source, target)) * (1 + (target.stats.shieldReceivedBonus ?? 0));
  const expireAt = Number.isFinite(durationSec) ? timeSec + durationSec : Number.POSITIVE_INFINITY;
  target.dirtyStats = true;

  const held = key ? findShield(target, key) : undefined;
  if (held !== undefined) {
    const gain = value - held.amount;
    held.amount = Math.max(held.amount, value);
    held.maxAmount = Math.max(held.maxAmount, value);
    held.expireAt = Math.max(held.expireAt, expireAt);
    reportShield(source, target, gain, held.type, timeSec, ctx);
    return held;
  }
  const shield: ShieldEntry = {
    id: target.ids.nextRecordId++,
    sourceId: source?.id ?? target.id,
    ...(key ? { key } : undefined),
    type,
    amount: value,
    maxAmount: value,
    createdAt: timeSec,
    expireAt,
  };
  target.shields.push(shield);
  reportShield(source, target, value, type, timeSec, ctx);
  if (source && isHelpingAlly(source, target)) {
    recordHelpCredit(target, source.id, timeSec);
    applyCenserBuff(source, target, timeSec);
  }
  return shield;
}

/** Restores health and returns the amount. Use it only for heals; a respawn sets health directly. */
export function applyHeal(
  source: Unit | null | undefined,
  target: Unit,
  amount: number,
  timeSec: number,
  options?: HealOptions | null,
): number {
  if (!target.alive || !(amount > 0)) return 0;
  const isVamp = options?.isVamp === true;
  const isHealSpell = options?.isHealSpell === true;
  const isRepeated = isHealSpell && timeSec - target.lastHealSpellAt < SPELL_PARAMS.s_heal.repeatSec;
  const grievous = options?.ignoreGrievous ? 0 : target.stats.grievousWounds;
  const value =
    (isRepeated ? amount / 2 : amount) *
    (1 + healPower(source, target)) *
    (1 + target.stats.healReceivedBonus) *
    (1 - grievous);
  const restored = Math.min(value, Math.max(0, target.stats.maxHp - target.hp));
  target.hp += restored;
  const overhealCap = options?.allowOverhealShieldCap ?? 0;
  if (value > restored && overhealCap > 0) growOverhealShield(target, value - restored, overhealCap, timeSec);
  if (isHealSpell) target.lastHealSpellAt = timeSec;
  if (source && isHelpingAlly(source, target)) {
    recordHelpCredit(target, source.id, timeSec);
    if (!isVamp && restored > 0) applyCenserBuff(source, target, timeSec);
  }
  if (options?.events && restored >= (isVamp ? MIN_REPORTED_VAMP : MIN_REPORTED_HEAL)) {
    options.events.emit({
      type: 'Heal',
      tick: options.tick ?? 0,
      timeSec,
      sourceId: source?.id ?? target.id,
      targetId: target.id,
      amount: Math.round(restored),
      ...(isVamp ? { isVamp } : undefined),
      ...(grievous > 0 ? { grievousReduced: true } : undefined),
    });
  }
  return restored;
}

/** A hero with the censer item speeds up itself and every ally it heals or shields. */
export function applyCenserBuff(giver: Unit | null | undefined, ally: Unit, timeSec: number): void {
  if (!giver || !isHelpingAlly(giver, ally) || !holdsItem(giver, 'i_censer')) return;
  quickenByCenser(ally, giver, timeSec);
  quickenByCenser(giver, giver, timeSec);
}

/**
 * Absorbs damage with the unit's shields: shields against one damage type first, then the one that expires
 * first, then the oldest. The returned record is reused by the next call.
 */
export function absorbDamageWithShields(
  unit: Unit,
  amount: number,
  damageType: DamageType,
  ctx: Pick<DamageCtx, 'events' | 'tick' | 'timeSec'>,
  details?: ShieldAbsorbDetail[] | null,
  fromLifeline = false,
): Readonly<ShieldAbsorption> {
  let remaining = amount;
  let absorbed = 0;
  let hasBroken = false;
  // A used-up shield no longer matches, and a shield with something left has absorbed everything. So the
  // loop can search for the next best shield each time without building a list.
  while (remaining > 0) {
    const shield = nextShield(unit.shields, damageType, ctx.timeSec);
    if (shield === null) break;
    const before = shield.amount;
    const taken = Math.min(before, remaining);
    remaining -= taken;
    absorbed += taken;
    const isBroken = before - taken <= SHIELD_EPSILON;
    shield.amount = isBroken ? 0 : before - taken;
    hasBroken ||= isBroken;
    if (details) {
      details.push({
        shieldId: shield.id,
        ...(shield.key !== undefined ? { key: shield.key } : undefined),
        shieldType: shield.type,
        beforeAmount: before,
        absorbed: taken,
        afterAmount: shield.amount,
        broken: isBroken,
        ...(fromLifeline ? { fromLifeline: true } : undefined),
      });
    }
  }
  if (hasBroken) removeBrokenShields(unit, ctx);
  ABSORPTION.remaining = remaining;
  ABSORPTION.absorbed = absorbed;
  return ABSORPTION;
}

/**
 * Sum of the unit's active shields. Without a time, shields that have expired but are not yet removed count
 * too.
 */
export function getShieldTotal(unit: Unit, timeSec = Number.NEGATIVE_INFINITY): number {
  let total = 0;
  for (let i = 0; i < unit.shields.length; i++) {
    const shield = unit.shields[i]!;
    if (shield.amount > 0 && shield.expireAt > timeSec) total += shield.amount;
  }
  return total;
}

/** Once per tick: drops shields whose time is up. */
export function stepUnitShields(unit: Unit, timeSec: number, _dt: number): void {
  const { shields } = unit;
  let kept = 0;
  for (let i = 0; i < shields.length; i++) {
    const shield = shields[i]!;
    if (shield.expireAt > timeSec) shields[kept++] = shield;
  }
  if (kept === shields.length) return;
  shields.length = kept;
  unit.dirtyStats = true;
}

/** How large a shield the unit's life steal may fill with excess healing; 0 without the item for it. */
export function getOverhealShieldCap(unit: Unit): number {
  return holdsItem(unit, 'i_bt') ? levelScaledValue(50, 350, unit.level) : 0;
}

const ABSORPTION: ShieldAbsorption = { remaining: 0, absorbed: 0 };

function healPower(source: Unit | null | undefined, target: Unit): number {
  if (!source) return 0;
  const isTargetLow = target.hp < 0.4 * target.stats.maxHp;
  return source.stats.healPowerBonus + (isTargetLow && hasMinorRune(source, 'r_m_revive') ? 0.05 : 0);
}

function findShield(unit: Unit, key: string): ShieldEntry | undefined {
  for (let i = 0; i < unit.shields.length; i++) if (unit.shields[i]!.key === key) return unit.shields[i];
  return undefined;
}

function reportShield(
  source: Unit | null | undefined,
  target: Unit,
  gain: number,
  shieldType: ShieldType,
  timeSec: number,
  ctx: ShieldReport | null | undefined,
): void {
  if (!ctx?.events || gain < MIN_REPORTED_SHIELD) return;
  ctx.events.emit({
    type: 'ShieldGain',
    tick: ctx.tick ?? 0,
    timeSec,
    sourceId: source?.id ?? target.id,
    targetId: target.id,
    amount: Math.round(gain),
    shieldType,
  });
}

function growOverhealShield(unit: Unit, overheal: number, cap: number, timeSec: number): void {
  const held = findShield(unit, OVERHEAL_KEY);
  if (held !== undefined) {
    held.amount = Math.min(cap, held.amount + overheal);
    held.maxAmount = cap;
    return;
  }
  unit.shields.push({
    id: unit.ids.nextRecordId++,
    sourceId: unit.id,
    key: OVERHEAL_KEY,
    type: 'universal',
    amount: Math.min(cap, overheal),
    maxAmount: cap,
    createdAt: timeSec,
    expireAt: Number.POSITIVE_INFINITY,
  });
}

function quickenByCenser(unit: Unit, giver: Unit, timeSec: number): void {
  unit.dirtyStats = true;
  for (const buff of unit.buffs) {
    if (buff.key !== CENSER_KEY) continue;
    buff.expireAt = Math.max(buff.expireAt, timeSec + CENSER_SEC);
    buff.sourceId = giver.id;
    return;
  }
  addBuffEntry(unit, {
    id: CENSER_ID_OFFSET + unit.ids.nextRecordId++,
    key: CENSER_KEY,
    sourceId: giver.id,
    appliedAt: timeSec,
    expireAt: timeSec + CENSER_SEC,
    stacks: 1,
    maxStacks: 1,
    modifiers: { as: 0.25 },
  });
}

function nextShield(
  shields: readonly ShieldEntry[],
  damageType: DamageType,
  now: number,
): ShieldEntry | null {
  const typed = damageType === 'physical' ? 'physical' : damageType === 'magical' ? 'magic' : 'universal';
  let best: ShieldEntry | null = null;
  for (let i = 0; i < shields.length; i++) {
    const shield = shields[i]!;
    if (!(shield.amount > 0) || shield.expireAt <= now) continue;
    if (shield.type !== typed && shield.type !== 'universal') continue;
    if (best === null || isUsedBefore(shield, best)) best = shield;
  }
  return best;
}

function isUsedBefore(a: ShieldEntry, b: ShieldEntry): boolean {
  if ((a.type === 'universal') !== (b.type === 'universal')) return b.type === 'universal';
  if (a.expireAt !== b.expireAt) return a.expireAt < b.expireAt;
  return a.createdAt < b.createdAt;
}

function removeBrokenShields(unit: Unit, ctx: Pick<DamageCtx, 'events' | 'tick' | 'timeSec'>): void {
  unit.dirtyStats = true;
  for (let i = unit.shields.length - 1; i >= 0; i--) {
    const shield = unit.shields[i]!;
    if (shield.amount > 0) continue;
    unit.shields.splice(i, 1);
    ctx.events.emit({
      type: 'ShieldBreak',
      tick: ctx.tick,
      timeSec: ctx.timeSec,
      unitId: unit.id,
      shieldId: shield.id,
      shieldType: shield.type,
    });
  }
}

/** Returns the amount gained. Does nothing for heroes that use energy. */
export function restoreMana(unit: Unit, amount: number): number {
  if (unit.resourceType !== 'mana' || !(amount > 0)) return 0;
  const restored = Math.max(0, Math.min(amount, unit.stats.maxMp - unit.mp));
  unit.mp += restored;
  return restored;
}
