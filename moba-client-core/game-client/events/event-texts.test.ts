/*
 * Checks both event-text functions against a table of events that refer to one staged unit. Each
 * row gives the expected kind of text, or undefined where none may appear.
 */
import { expect, it } from 'vitest';
import { textOfEvent, textTargetOf } from '#client/game-client/events/event-texts';
import { stagedUnit } from '#client/testing/staged-units';
import type { WireEvent } from '#shared/wire/event-record';
import { DamageFlags, HealFlags, WireDamageType, WireEventType } from '#shared/wire/wire-enums';

const unit = stagedUnit();
const to = { targetId: unit.id, sourceId: 9 };
const hit = (flags: number, amount = 50, damageType: number = WireDamageType.Magic): WireEvent => {
  return { type: WireEventType.Damage, ...to, amount, damageType, flags };
};
const heal = (flags: number): WireEvent => ({ type: WireEventType.Heal, ...to, amount: 50, flags });

// Several rows combine flags to pin down which one wins, such as invulnerable over burn. The
// shield row expects no text, which holds only while the staged unit is a hero.
it.each<[string | undefined, WireEvent]>([
  ['magical', hit(DamageFlags.AUTO_ATTACK | DamageFlags.SHIELD_HIT)],
  ['miss', hit(DamageFlags.MISS | DamageFlags.AUTO_ATTACK, 0)],
  ['invulnerable', hit(DamageFlags.INVULNERABLE | DamageFlags.BURN, 0)],
  ['shield_absorb', hit(DamageFlags.SHIELD_ABSORB | DamageFlags.SHIELD_HIT)],
  ['burn', hit(DamageFlags.DOT | DamageFlags.BURN)],
  ['execute', hit(DamageFlags.EXECUTE, 50, WireDamageType.True)],
  [undefined, hit(0, 0)],
  ['magic_crit', { type: WireEventType.Crit, ...to, amount: 90, damageType: WireDamageType.Magic }],
  ['heal', heal(0)],
  ['vamp', heal(HealFlags.VAMP)],
  [undefined, heal(HealFlags.SHIELD_GAIN | HealFlags.SHIELD_MAGIC)],
  [undefined, { type: WireEventType.Emote, senderId: 1, emoteId: 1 }],
])('shows %s', (kind, event) => {
  // The optional access turns a null text into undefined, which the rows without a text expect.
  expect(textOfEvent(event, unit)?.kind).toBe(kind);
  expect(textTargetOf(event)).toBe(event.type === WireEventType.Emote ? 0 : unit.id);
});
