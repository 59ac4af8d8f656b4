import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { BotView } from '#core/bots/turn/bot-contexts';
import { distSq } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { hasCc } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';
import { NEARSIGHT_RADIUS } from '#core/vision/vision-config';

/** The heroes of a match as one bot perceives them, in the world's order. */
export interface PerceivedHeroes {
  /** Living heroes of the team, the bot's own among them. */
  allies: Unit[];
  enemies: Unit[];
}

/** An enemy whom the bot has not looked at for longer comes into sight anew. */
const SIGHTING_GAP_SEC = 1.5;
const TICK_SLACK_SEC = 0.000001;

/** An enemy counts once it has been in sight for the bot's reaction time; the seat remembers where it was last. */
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

// These run for every missile and area near a bot: no allocation.

/** The team's eyes, and only its own for a nearsighted hero. */
export function canHeroSeePoint({ vision }: World, hero: Unit, point: Vec2): boolean {
  if (hero.team === 'neutral') return false;
  if (!hasCc(hero, 'nearsight')) return vision.isPointVisibleToTeam(hero.team, point.x, point.y);
  if (distSq(hero.x, hero.y, point.x, point.y) > NEARSIGHT_RADIUS * NEARSIGHT_RADIUS) return false;
  return !vision.segmentHitsStaticWall(hero.x, hero.y, point.x, point.y);
}

/**
 * Whether the thing has been in sight for the bot's reaction time. The map, which belongs to the caller, keeps when
 * it came into sight.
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
