import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { BotView } from '#core/bots/turn/bot-contexts';
import { distSq } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { hasCc } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';
import { NEARSIGHT_RADIUS } from '#core/vision/vision-config';

/** The heroes that a bot is aware of, in the world's order. */
export interface PerceivedHeroes {
  /** Living heroes of the team, including the bot's own. */
  allies: Unit[];
  enemies: Unit[];
}

/** An enemy out of sight for longer than this must be noticed again. */
const SIGHTING_GAP_SEC = 1.5;
const TICK_SLACK_SEC = 0.000001;

/** A visible enemy is only noticed after the bot's reaction time. The seat remembers its last position. */
export function perceiveHeroes(
  world: World,
  seat: BotSeat,
  hero: Unit,
  { reactionMs }: BotDifficultyProfile,
): PerceivedHeroes {
  const now = world.timeSec;
  const { enemyFirstSeenAt, enemyLastSeenAt, fogMemory } = seat;
  const perceived: PerceivedHeroes = { allies: [], enemies: [] };
  for (const other of world.heroes) {
    const { id } = other;
    if (other.team === seat.team) {
      if (other.alive) perceived.allies.push(other);
      continue;
    }
    if (!other.alive || !world.isUnitVisibleToViewer(hero, other)) {
      enemyFirstSeenAt.delete(id);
      enemyLastSeenAt.delete(id);
      continue;
    }
    if (now - (enemyLastSeenAt.get(id) ?? -99) > SIGHTING_GAP_SEC) enemyFirstSeenAt.set(id, now);
    enemyLastSeenAt.set(id, now);
    if (now - enemyFirstSeenAt.get(id)! + TICK_SLACK_SEC < reactionMs / 1000) continue;
    perceived.enemies.push(other);
    const { x, y, vx, vy, hp } = other;
    fogMemory.set(id, { unitId: id, x, y, vx, vy, hp, seenAt: now });
  }
  return perceived;
}

// ---------------------------------------------------------------- points, missiles and areas

// These functions run for every missile and area near a bot, so they must not allocate.

/** Uses the team's vision, or only its own for a hero with reduced vision. */
export function canHeroSeePoint({ vision }: World, hero: Unit, point: Vec2): boolean {
  if (hero.team === 'neutral') return false;
  if (!hasCc(hero, 'nearsight')) return vision.isPointVisibleToTeam(hero.team, point.x, point.y);
  if (distSq(hero.x, hero.y, point.x, point.y) > NEARSIGHT_RADIUS * NEARSIGHT_RADIUS) return false;
  return !vision.segmentHitsStaticWall(hero.x, hero.y, point.x, point.y);
}

/**
 * Whether the object has been visible for at least the bot's reaction time. The map, provided by the
 * caller, stores when it was first seen.
 */
export function perceivesAfterReaction(
  world: World,
  hero: Unit,
  observed: Vec2,
  firstSeenAt: WeakMap<object, number>,
  { reactionMs }: BotDifficultyProfile,
): boolean {
  if (!canHeroSeePoint(world, hero, observed)) {
    firstSeenAt.delete(observed);
    return false;
  }
  let seenAt = firstSeenAt.get(observed);
  if (seenAt === undefined) {
    seenAt = world.timeSec;
    firstSeenAt.set(observed, seenAt);
  }
  return world.timeSec - seenAt + TICK_SLACK_SEC >= reactionMs / 1000;
}

export function perceivesThreat({ world, hero, tier, threatSeenAt }: BotView, observed: Vec2): boolean {
  if (!threatSeenAt) return canHeroSeePoint(world, hero, observed);
  return perceivesAfterReaction(world, hero, observed, threatSeenAt, tier);
}
