/*
 * Takes each relic through a cycle of waiting, lying ready and being taken. A step checks the
 * timer before it looks for a hero in reach, so a relic can be taken in the tick in which it
 * appears. Taking it restarts the timer and leaves a delayed area behind, whose expiry triggers
 * the second heal.
 */
import { applyHeal } from '#core/combat/heals-and-shields';
import { distSq } from '#core/kernel/geometry';
import type { MapLayout } from '#core/model/map-layout';
import { RELIC_PULSE_KEY } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import type { PrimCtx } from '#core/model/world-contexts';
import type { MatchWorld } from '#core/world/match-world';

const FIRST_SPAWN_SEC = 105;
const RESPAWN_SEC = 90;
export const PICKUP_RADIUS = 110;
const PULSE = { delaySec: 3, radius: 450, missingShare: 0.16 };

export interface HealthRelicState {
  id: string;
  x: number;
  y: number;
  /**
   * Match time in seconds; it is read only while the relic is not available.
   */
  nextSpawnAt: number;
  available: boolean;
}

/**
 * Builds new objects, so that the changing state stays out of the map, which several worlds can
 * share.
 */
export function createHealthRelicStates(map: MapLayout): HealthRelicState[] {
  return map.healthRelics.map(({ id, pos }) => ({
    id,
    x: pos.x,
    y: pos.y,
    nextSpawnAt: FIRST_SPAWN_SEC,
    available: false,
  }));
}

/**
 * Health relics on the single-lane map: heal the hero who collects one, and soon after every hero nearby, enemies
 * included.
 */
export function stepHealthRelics(world: MatchWorld, primCtx: PrimCtx): void {
  for (const relic of world.healthRelicStates) {
    if (!relic.available) {
      if (world.timeSec < relic.nextSpawnAt) continue;
      relic.available = true;
    }
    const hero = firstHeroAt(world, relic);
    if (hero) takeRelic(world, primCtx, relic, hero);
  }
}

/**
 * Goes by list order, not distance: of two heroes in reach in the same tick, the earlier in the
 * list gets the relic.
 */
function firstHeroAt(world: MatchWorld, relic: HealthRelicState): Unit | undefined {
  for (const hero of world.heroes) {
    if (hero.team !== 'neutral' && isNear(hero, relic, PICKUP_RADIUS)) return hero;
  }
  return undefined;
}

function takeRelic(world: MatchWorld, primCtx: PrimCtx, relic: HealthRelicState, hero: Unit): void {
  relic.available = false;
  // The wait counts from the pickup: a relic taken at second 120 is back at second 210.
  relic.nextSpawnAt = world.timeSec + RESPAWN_SEC;
  heal(world, hero, hero, 60 + 8 * hero.level);
  world.primitives.spawnArea(primCtx, {
    key: `${RELIC_PULSE_KEY}_${relic.id}_${world.tick}`,
    ownerId: hero.id,
    team: hero.team,
    shape: 'circle',
    x: relic.x,
    y: relic.y,
    radius: PULSE.radius,
    delaySec: PULSE.delaySec,
    durationSec: 0,
    tickIntervalSec: 1,
    targetFilter: 'all',
    // The area has no duration of its own, so it expires once the delay is over, and this callback
    // does the healing.
    onExpire: () => pulse(world, relic),
  });
}

/**
 * Positions are checked now, not at the pickup: whoever has walked in since is healed, and a taker
 * who has left or died is not.
 */
function pulse(world: MatchWorld, relic: HealthRelicState): void {
  for (const hero of world.heroes) {
    if (!isNear(hero, relic, PULSE.radius)) continue;
    const { maxHp, maxMp } = hero.stats;
    // A hero with 100 of 1000 health gains 144, one with full health nothing.
    heal(world, null, hero, (maxHp - hero.hp) * PULSE.missingShare);
    if (hero.resourceType === 'mana') {
      hero.mp = Math.min(maxMp, hero.mp + (maxMp - hero.mp) * PULSE.missingShare);
    }
  }
}

function heal(world: MatchWorld, source: Unit | null, target: Unit, amount: number): void {
  applyHeal(source, target, amount, world.timeSec, { events: world.events, tick: world.tick });
}

function isNear(hero: Unit, relic: HealthRelicState, radius: number): boolean {
  // The hero's own radius counts too, so touching the circle with the body's edge is enough.
  const reach = radius + hero.radius;
  return hero.alive && distSq(hero.x, hero.y, relic.x, relic.y) <= reach * reach;
}
