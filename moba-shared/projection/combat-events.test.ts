/*
 * Pins down how hits, heals and shields become wire events, with event types and flags written as
 * plain numbers. A changed enum value therefore fails here, even if the conversion and the enum
 * still agree with each other.
 */
import { expect, it } from 'vitest';
import type { DamageEvent, HealEvent } from '#core/model/match-events';
import {
  damageEventToWireEvents,
  healEventToWire,
  shieldBreakEventToWire,
  shieldGainEventToWire,
} from '#shared/projection/combat-events';

const at = { tick: 1, timeSec: 0 };
/**
 * A plain physical hit without shield or traits; each row of the table overrides only what it is
 * about.
 */
const hit: DamageEvent = {
  ...at,
  type: 'Damage',
  sourceId: 1,
  targetId: 2,
  amount: 180,
  rawAmount: 200,
  shieldAbsorbed: 0,
  damageType: 'physical',
  isCrit: false,
};

/** Rows of event type, amount, damage type and flags; a critical hit has no flags. */
it.each<[Partial<DamageEvent>, (number | undefined)[][]]>([
  [{ isAutoAttack: true }, [[0, 180, 0, 128]]],
  [{ damageType: 'magical', isDoT: true, isAutoAttack: true, dotKind: 'burn' }, [[0, 180, 1, 48]]],
  [
    { isCrit: true, shieldAbsorbed: 120, isAutoAttack: true },
    [
      [0, 120, 0, 12],
      [1, 180, 0, undefined],
    ],
  ],
  [{ amount: 0, shieldAbsorbed: 50, isAutoAttack: true }, [[0, 50, 0, 140]]],
  [{ isExecute: true, isCrit: true, damageType: 'magical' }, [[0, 180, 2, 96]]],
  [{ isMiss: true, isAutoAttack: true }, [[0, 0, 0, 129]]],
  [{ isBlockedBySpellShield: true, isMiss: true }, [[0, 0, 0, 2]]],
  [{ isInvulnerableBlocked: true, isBlockedBySpellShield: true }, [[0, 0, 0, 3]]],
])('a hit with %o', (changes, rows) => {
  // The rows also fix which trait wins: an execution beats a critical hit, damage over time drops
  // the auto-attack flag, and a spell shield beats a miss.
  const events = damageEventToWireEvents({ ...hit, ...changes });
  expect(
    events.map((event) => [
      event.type,
      event.amount,
      event.damageType,
      'flags' in event ? event.flags : undefined,
    ]),
  ).toEqual(rows);
});

it('turns heals and shields into one kind of event', () => {
  // An amount of 0.2 would round to 0, but a heal shows at least 1.
  const heal: HealEvent = { ...at, type: 'Heal', sourceId: 1, targetId: 2, amount: 0.2, isVamp: true };
  const event = { type: 16, targetId: 2, sourceId: 1 };
  expect(healEventToWire(heal)).toEqual({ ...event, amount: 1, flags: 1 });
  const gain = {
    ...at,
    type: 'ShieldGain',
    sourceId: 1,
    targetId: 2,
    amount: 80,
    shieldType: 'magic',
  } as const;
  expect(shieldGainEventToWire(gain)).toEqual({ ...event, amount: 80, flags: 6 });
  const fall = { ...at, type: 'ShieldBreak', unitId: 2, shieldId: 5, shieldType: 'physical' } as const;
  // A broken shield names its bearer as both target and source, and its amount stays 0.
  expect(shieldBreakEventToWire(fall)).toEqual({ ...event, sourceId: 2, amount: 0, flags: 24 });
});
