/*
 * Lets damage code run against a plain object that the test can read back: lookups go to the given
 * array, events collect in the context's own bus, and passTime moves the clock in place of match
 * ticks.
 */
import { EventBus } from '#core/kernel/event-bus';
import type { MatchEvent, MatchEventOf, MatchEventType } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import type { DamageCtx } from '#core/model/world-contexts';

/**
 * A damage context without a world, for tests of hits, heals and deaths. Its callbacks do nothing unless
 * given.
 */
export function makeDamageCtx(units: Unit[], set: Partial<DamageCtx> = {}): DamageCtx {
  const ctx: DamageCtx = {
    tick: 3000,
    timeSec: 100,
    events: new EventBus(),
    units,
    getUnit: (id) => units.find((unit) => unit.id === id),
    firstBloodTaken: true,
    // Writes to the returned object itself, so a test that starts with firstBloodTaken false can
    // see it change.
    markFirstBlood: () => {
      ctx.firstBloodTaken = true;
    },
    goldMult: 1,
    xpMult: 1,
    maxRespawnSec: 90,
    maxRespawnMult: 1.6,
    hasElderDragonBuff: () => false,
    getTeamDragonTotal: () => 0,
    onHeroHarmHero: () => {},
    onPostDamageHooks: () => {},
    onUnitDeath: () => {},
    ...set,
  };
  return ctx;
}

/** Advances the context's clock by seconds. */
export function passTime(ctx: DamageCtx, seconds: number): void {
  // Rounds to whole ticks and derives the time from them, so both agree: 0.5 s turns 3000 into
  // 3015 and 100 into 100.5, while 0.01 s adds nothing.
  ctx.tick += Math.round(seconds * 30);
  ctx.timeSec = ctx.tick / 30;
}

export function eventsOf<Type extends MatchEventType>(
  events: readonly MatchEvent[],
  type: Type,
): MatchEventOf<Type>[] {
  return events.filter((event): event is MatchEventOf<Type> => event.type === type);
}
