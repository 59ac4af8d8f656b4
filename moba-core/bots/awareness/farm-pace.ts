import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** Until then a laner lives on its lane. */
export const LANING_UNTIL_SEC = 600;

/** What the waves of one lane bring, and how long the first one takes to come. */
const CREEPS_PER_SEC = 0.21;
const MARCH_SEC = 40;
/** The first waves tell nothing. */
const LEAST_EXPECTED = 10;

/**
 * The creeps of a laner as a share of what it expects of itself by now. Who is ahead can afford to leave the lane or to
 * risk its health there; who is behind had better farm.
 */
export function farmPace(
  { timeSec, mode }: World,
  { cs }: Unit,
  { lastHitRate }: BotDifficultyProfile,
): number {
  const expected = lastHitRate * CREEPS_PER_SEC * (timeSec - mode.firstWaveSec - MARCH_SEC);
  return timeSec >= LANING_UNTIL_SEC || expected < LEAST_EXPECTED ? 1 : cs / expected;
}

/** Such a laner keeps its mind on the minions and leaves the rest to others. */
export function isBehindInFarm({
  world,
  hero,
  tier,
}: {
  world: World;
  hero: Unit;
  tier: BotDifficultyProfile;
}): boolean {
  return farmPace(world, hero, tier) < 1;
}

/** What a jungler that keeps to its route has of its camps, from their first appearance on. */
const CAMP_PACE = { creepsPerSec: 0.08, fromSec: 90 };

/** Such a jungler leaves its camps for nothing that is not sure. */
export function isBehindInCamps({ timeSec }: World, { cs }: Unit): boolean {
  return timeSec < LANING_UNTIL_SEC && cs < CAMP_PACE.creepsPerSec * (timeSec - CAMP_PACE.fromSec);
}
