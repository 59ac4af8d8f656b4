/*
 * Turns simulation events into numbers for display, deciding which single label a hit gets when
 * several apply. Hits go through damageEventToWireEvents, which combines the outcome with the
 * flags from hitTraits. Heals, shield gains and shield breaks share one event type and differ only
 * in their flags.
 */
import type { DamageType } from '#core/model/basics';
import type { ShieldType } from '#core/model/damage';
import type { DamageEvent, HealEvent, ShieldBreakEvent, ShieldGainEvent } from '#core/model/match-events';
import type { WireEventOf, WireHealEvent } from '#shared/wire/event-record';
import { wholeAmount } from '#shared/wire/quantizers';
import { DamageFlags, HealFlags, WireDamageType, WireEventType } from '#shared/wire/wire-enums';

/** Converts damage, heals and shields into the events from which clients display numbers. */

export type WireHitEvent = WireEventOf<typeof WireEventType.Damage> | WireEventOf<typeof WireEventType.Crit>;

/** One or two events: first the part absorbed by shields, then the damage itself. */
export function damageEventToWireEvents(hit: DamageEvent): WireHitEvent[] {
  const { targetId, sourceId, isExecute } = hit;
  const damageType = damageTypeToWire(hit.damageType);
  const amount = wholeAmount(hit.amount);
  const absorbed = wholeAmount(hit.shieldAbsorbed);
  const traits = hitTraits(hit);
  const damage = (amount: number, flags: number, type: number = damageType): WireHitEvent => {
    return { type: WireEventType.Damage, targetId, sourceId, amount, damageType: type, flags };
  };

  // Blocked hits end here, with amount 0 and one reason. The reasons must not be combined: their
  // values are 3, 2 and 1, so a miss joined with a spell block would read as invulnerable.
  if (hit.isInvulnerableBlocked) return [damage(0, DamageFlags.INVULNERABLE | traits)];
  if (hit.isBlockedBySpellShield) return [damage(0, DamageFlags.SPELL_BLOCK | traits)];
  if (hit.isMiss) return [damage(0, DamageFlags.MISS | traits)];

  const absorbFlags = DamageFlags.SHIELD_HIT | DamageFlags.SHIELD_ABSORB;
  // A fully absorbed hit is one event, so it carries the traits itself. This comes before the
  // check for critical hits, which means that such a hit is sent as ordinary damage.
  if (absorbed > 0 && amount === 0) return [damage(absorbed, absorbFlags | traits)];
  const events: WireHitEvent[] = [];
  // The damage event that follows tells the traits; this one only says whether it is damage over
  // time. With 120 absorbed and 180 left, clients get 120 first and then 180.
  if (absorbed > 0) events.push(damage(absorbed, absorbFlags | (hit.isDoT ? DamageFlags.DOT : 0)));
  const shieldHit = absorbed > 0 ? DamageFlags.SHIELD_HIT : 0;
  // An execution counts as true damage whatever the hit's own type, and takes precedence over a
  // critical hit. One of these branches always runs, so a hit with no amount at all still yields
  // an event with 0.
  if (isExecute) events.push(damage(amount, DamageFlags.EXECUTE | shieldHit, WireDamageType.True));
  else if (hit.isCrit) events.push({ type: WireEventType.Crit, targetId, sourceId, amount, damageType });
  else events.push(damage(amount, traits | shieldHit));
  return events;
}

/**
 * Execution excludes all other traits, and damage over time excludes the auto-attack flag. A
 * burning tick that is also marked as an auto-attack thus has only the flags for its duration and
 * its kind.
 */
function hitTraits({ isExecute, isDoT, dotKind, isAutoAttack }: DamageEvent): number {
  if (isExecute) return DamageFlags.EXECUTE;
  const kind = dotKind === 'burn' ? DamageFlags.BURN : dotKind === 'poison' ? DamageFlags.POISON : 0;
  if (isDoT) return DamageFlags.DOT | kind;
  return isAutoAttack ? DamageFlags.AUTO_ATTACK | kind : kind;
}

export function damageTypeToWire(damageType: DamageType): WireDamageType {
  if (damageType === 'magical') return WireDamageType.Magic;
  return damageType === 'true' ? WireDamageType.True : WireDamageType.Physical;
}

export function healEventToWire(heal: HealEvent): WireHealEvent {
  const flags =
    (heal.isVamp ? HealFlags.VAMP : 0) |
    (heal.isMana ? HealFlags.MANA : 0) |
    (heal.grievousReduced ? HealFlags.GRIEVOUS_REDUCED : 0);
  // Even a heal that rounds to 0 is shown as 1.
  return healEvent(heal.targetId, heal.sourceId, Math.max(1, Math.round(heal.amount)), flags);
}

export function shieldGainEventToWire(gain: ShieldGainEvent): WireHealEvent {
  const flags = HealFlags.SHIELD_GAIN | shieldKindBit(gain.shieldType);
  return healEvent(gain.targetId, gain.sourceId, Math.max(1, Math.round(gain.amount)), flags);
}

export function shieldBreakEventToWire({ unitId, shieldType }: ShieldBreakEvent): WireHealEvent {
  return healEvent(unitId, unitId, 0, HealFlags.SHIELD_BREAK | shieldKindBit(shieldType));
}

/**
 * Shields against other or all kinds of damage set no bit.
 */
function shieldKindBit(shieldType: ShieldType): number {
  if (shieldType === 'magic') return HealFlags.SHIELD_MAGIC;
  return shieldType === 'physical' ? HealFlags.SHIELD_PHYSICAL : 0;
}

function healEvent(targetId: number, sourceId: number, amount: number, flags: number): WireHealEvent {
  return { type: WireEventType.Heal, targetId, sourceId, amount, flags };
}
