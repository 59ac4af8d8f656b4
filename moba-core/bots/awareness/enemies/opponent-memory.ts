/*
 * Compares the hero's death and kill totals with those the seat kept from the previous call, and
 * shifts the danger bias of opponents accordingly. A rise counts once per call, however large it
 * is.
 */
import type { BotSeat } from '#core/bots/agent/bot-seat';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { distSq } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Changes of the estimated danger: each death increases it, each kill reduces it. */
const LEARNT_BY_DEATH = 0.12;
/**
 * Less than the step for a death: one of each leaves 0.12 - 0.08 = 0.04.
 */
const FORGOTTEN_BY_KILL = 0.08;
const MOST_BIAS = 0.5;
const SEEN_SEC = 4;
const KILLER_RADIUS_SQ = 1200 * 1200;

/** Remembers how dangerous each opponent has been to the bot. */
export function rememberOpponents({ timeSec }: World, seat: BotSeat, hero: Unit): void {
  const { matchupDangerBias, fogMemory } = seat;
  if (hero.deaths > seat.lastTrackedDeaths) {
    for (const { unitId, x, y, seenAt } of fogMemory.values()) {
      // Blames each enemy the bot itself noticed recently and nearby, not just the killer.
      if (timeSec - seenAt > SEEN_SEC || distSq(hero.x, hero.y, x, y) > KILLER_RADIUS_SQ) continue;
      const bias = (matchupDangerBias.get(unitId) ?? 0) + LEARNT_BY_DEATH;
      matchupDangerBias.set(unitId, Math.min(MOST_BIAS, bias));
    }
  }
  if (hero.kills > seat.lastTrackedKills) {
    // The last focus target is taken to be the victim.
    const victim = botMemory(hero)._lastFocusTargetId;
    const bias = matchupDangerBias.get(victim);
    if (bias !== undefined) matchupDangerBias.set(victim, Math.max(0, bias - FORGOTTEN_BY_KILL));
  }
  seat.lastTrackedDeaths = hero.deaths;
  seat.lastTrackedKills = hero.kills;
}
