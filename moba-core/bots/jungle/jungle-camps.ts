import { staysInRing } from '#core/bots/awareness/places/ring-sense';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist, distSq } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { CampType, MapCampSite } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

type RouteStop = CampType | 'crab';

/** The order in which a jungler clears its camps, depending on its route and first buff. */
export const JungleCampOrders: Readonly<
  Record<'fast3' | 'full_clear', Readonly<Record<'red' | 'blue', readonly RouteStop[]>>>
> = {
  fast3: {
    red: ['red', 'wolf', 'blue', 'crab', 'gromp', 'bird', 'golem'],
    blue: ['blue', 'gromp', 'red', 'crab', 'wolf', 'bird', 'golem'],
  },
  full_clear: {
    red: ['red', 'golem', 'bird', 'wolf', 'blue', 'gromp', 'crab'],
    blue: ['blue', 'gromp', 'wolf', 'bird', 'red', 'golem', 'crab'],
  },
};

const FREE_FROM_SEC = 185;

/** Whether a jungler has cleared enough camps to attack a laner. */
export function isReadyToLeaveJungle(
  { timeSec }: World,
  jungler: Unit,
  targetHealth: number,
  targetProgress: number,
  distance: number,
): boolean {
  if (jungler.level >= 3 || timeSec >= FREE_FROM_SEC) return true;
  const isFast = getBotHeroProfile(jungler.heroId ?? '').jungleRoute === 'fast3';
  const isEasyPrey = targetHealth < 0.48 || targetProgress < -0.22;
  return isFast && jungler.level === 2 && distance <= 2000 && isEasyPrey;
}

/** Whether the team believes the camp, crab or epic monster to be alive. It may have died unseen. */
export function isCampKnownAlive({ vision, jungle }: World, team: PlayTeam, campId: string): boolean {
  const known = vision.teams[team].knownCampAlive.get(campId);
  return known ?? jungle.getCampAliveMap().get(campId)?.alive ?? false;
}

const CLEAR_SEC = 30;

/** Distance to an own camp; undefined if it is dead, as far as the team knows, or about to burn. */
export function wayToCamp(world: World, hero: Unit, { id, team, pos }: MapCampSite): number | undefined {
  const { x, y } = pos;
  if (!isCampKnownAlive(world, team, id) || !staysInRing(world, x, y, CLEAR_SEC)) return undefined;
  return dist(hero.x, hero.y, x, y);
}

/** Distance to the nearest own camp worth walking to; infinite if there is none. */
export function wayToNextCamp(world: World, hero: Unit): number {
  let least = Number.POSITIVE_INFINITY;
  for (const camp of world.map.camps) {
    if (camp.team === hero.team) least = Math.min(least, wayToCamp(world, hero, camp) ?? least);
  }
  return least;
}

/** Whether there is an own camp or river crab near a point, as far as the team knows. */
export function hasVisibleCampNear(
  world: World,
  team: PlayTeam,
  x: number,
  y: number,
  radius: number,
): boolean {
  const { camps, crabs } = world.map;
  const radiusSq = radius * radius;
  for (const { id, pos, team: side } of camps) {
    if (side !== team || distSq(pos.x, pos.y, x, y) > radiusSq) continue;
    if (isCampKnownAlive(world, team, id)) return true;
  }
  for (const { id, pos } of crabs) {
    if (distSq(pos.x, pos.y, x, y) <= radiusSq && isCampKnownAlive(world, team, id)) return true;
  }
  return false;
}

const FIRST_CLEAR_UNTIL_SEC = 245;
const FIRST_CLEAR_LAST_LEVEL = 3;
const FIRST_CLEAR_LEAST_CAMPS = 2;

/** The jungler's first round of camps, which it interrupts only for an easy kill. */
export function isInOpeningClear(world: World, { level }: Unit, team: PlayTeam): boolean {
  if (world.timeSec >= FIRST_CLEAR_UNTIL_SEC || level > FIRST_CLEAR_LAST_LEVEL) return false;
  const { camps } = world.map;
  let alive = 0;
  for (let i = 0; i < camps.length; i++) {
    const { id, team: side } = camps[i]!;
    if (side === team && isCampKnownAlive(world, team, id)) alive++;
  }
  return alive >= FIRST_CLEAR_LEAST_CAMPS;
}
