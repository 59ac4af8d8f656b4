/*
 * Decides which two camps or river crabs a jungler should head for next. Camp order, objective
 * side and the camp already begun are worked out once, then own camps and, from level 2, crabs
 * become candidates or are dropped. Both kinds share one shape, so a single comparison can sort
 * them together. The adjusted distance settles what engagement, closeness and route leave
 * undecided, and that is where the objective and crab bonuses take effect.
 */
import { laneSideOfPoint } from '#core/bots/awareness/places/map-queries';
import { staysInRing } from '#core/bots/awareness/places/ring-sense';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { findFoughtMonster, isPlayersCamp } from '#core/bots/jungle/camp-queries';
import { isCampKnownAlive, JungleCampOrders, wayToCamp } from '#core/bots/jungle/jungle-camps';
import { trackCrab } from '#core/bots/jungle/river-crab';
import { findPitCamp } from '#core/bots/objectives/objective-timers';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist, isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { MapCampSite, MapCrabSite } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';

/** A camp or river crab that a jungler could clear next. */
export interface JungleCampCandidate extends Vec2 {
  campId: string;
  /** Its position on the hero's planned route. */
  routeIdx: number;
  actualDist: number;
  /** Adjusted distance used to compare camps. */
  sortDist: number;
  isCrab: boolean;
  /** Whether it is being attacked, or visible and close. */
  crabEngaged: boolean;
  spottedCrab: Unit | undefined;
}

/** The next camp and the one after it, if known. */
export function findNextCamps(context: BotActionContext): JungleCampCandidate[] {
  const { world, hero, team } = context;
  const order = pickCampOrder(context);
  const objectiveSide = findObjectiveSide(context);
  // A camp whose monster already targets the hero stays a candidate even if a player joins in.
  const begunCampId = findFoughtMonster(world, hero)?.monsterData?.campId;
  const candidates: JungleCampCandidate[] = [];
  for (const camp of world.map.camps) {
    const isLeftToPlayer =
      camp.id !== begunCampId && !isWithin(hero, camp.pos, AT_CAMP) && isPlayersCamp(world, team, camp.id);
    const way = camp.team === team && !isLeftToPlayer ? wayToCamp(world, hero, camp) : undefined;
    if (way !== undefined) candidates.push(weighCamp(hero, camp, { way, order, objectiveSide }));
  }
  if (hero.level >= LEAST_CRAB_LEVEL) {
    for (const site of world.map.crabs) {
      const crab = isCampKnownAlive(world, team, site.id) ? weighCrab(context, site, order) : undefined;
      if (crab) candidates.push(crab);
    }
  }
  const isOnRoute = followsRoute(context);
  return candidates.sort((a, b) => compareCamps(a, b, isOnRoute)).slice(0, 2);
}

/** A player who strikes first at a camp where the jungler already stands is helping. */
const AT_CAMP = 400;
type CampOrder = (typeof JungleCampOrders)['fast3']['red'];

function pickCampOrder({ hero, tactical }: BotActionContext): CampOrder {
  const { jungleRoute } = getBotHeroProfile(hero.heroId ?? '');
  return JungleCampOrders[jungleRoute][tactical.blackboard.jgStartBuff === 'blue' ? 'blue' : 'red'];
}

/**
 * The planned route counts only early on: before 205 s, under 14 creeps, and for bots with enough
 * gankSkill. Once one of these fails, the adjusted distance decides instead.
 */
const ROUTE = { untilSec: 205, creeps: 14, gankSkill: 0.45 };

function followsRoute({ world, hero, tier }: BotActionContext): boolean {
  return world.timeSec < ROUTE.untilSec && hero.cs < ROUTE.creeps && tier.gankSkill >= ROUTE.gankSkill;
}

const AT_HAND = 950;

/** Order: a visible crab, camps nearby, the planned route, then the others by distance. */
function compareCamps(a: JungleCampCandidate, b: JungleCampCandidate, isOnRoute: boolean): number {
  // A difference of 0 falls through to the next test. A camp at 900 therefore beats one at 1000
  // even if the latter comes earlier on the route, since only the first is within 950.
  return (
    Number(b.crabEngaged) - Number(a.crabEngaged) ||
    Number(b.actualDist <= AT_HAND) - Number(a.actualDist <= AT_HAND) ||
    (isOnRoute ? a.routeIdx - b.routeIdx : 0) ||
    a.sortDist - b.sortDist
  );
}

// ---------------------------------------------------------------- camps

const OFF_ROUTE = 99;
/**
 * Taken off the distance of camps on the objective side, but never below 0: 1500 becomes 350 and
 * 900 becomes 0. Favoured camps that both reach 0 tie and keep their map order, because the sort
 * is stable.
 */
const OBJECTIVE_BONUS = 1150;

interface CampOutlook {
  way: number;
  order: CampOrder;
  objectiveSide: 'top' | 'bot' | undefined;
}

function weighCamp(
  hero: Unit,
  { id, campType, pos: { x, y } }: MapCampSite,
  { way, order, objectiveSide }: CampOutlook,
): JungleCampCandidate {
  // indexOf gives -1 for a type missing from the order, which would sort first; OFF_ROUTE puts it
  // behind the planned ones.
  const place = order.indexOf(campType);
  const isFavoured = objectiveSide !== undefined && laneSideOfPoint(x, y, 0) === objectiveSide;
  return {
    campId: id,
    x,
    y,
    routeIdx: place < 0 ? OFF_ROUTE : place,
    actualDist: dist(hero.x, hero.y, x, y),
    sortDist: isFavoured ? Math.max(0, way - OBJECTIVE_BONUS) : way,
    isCrab: false,
    crabEngaged: false,
    spottedCrab: undefined,
  };
}

const OBJECTIVE = { fromSec: 240, tempoSkill: 0.45, aheadSec: 75 };

/** The side where the jungler should be soon because an epic monster is there or about to spawn. */
function findObjectiveSide({ world, tier, tactical }: BotActionContext): 'top' | 'bot' | undefined {
  if (world.timeSec < OBJECTIVE.fromSec || tier.macroTempoSkill < OBJECTIVE.tempoSkill) return undefined;
  const isDragonComing = isPitDue(world, 'pit_dragon');
  const isBaronComing = isPitDue(world, 'pit_baron');
  // With both pits due, or neither, the epic monsters point to no side, so the strong side
  // decides. If that is undefined, no camp is favoured.
  if (isDragonComing === isBaronComing) return tactical.blackboard.strongSide;
  return isBaronComing ? 'top' : 'bot';
}

function isPitDue(world: BotActionContext['world'], pitId: string): boolean {
  const pit = findPitCamp(world, pitId);
  if (!pit || pit.alive) return pit !== undefined;
  // Without a respawn time the wait is infinite and the pit is not due. At 300 s, a respawn at 360
  // gives 60 and counts, while one at 380 gives 80 and exceeds the limit of 75.
  const wait = (pit.respawnAt ?? Number.POSITIVE_INFINITY) - world.timeSec;
  return wait >= 0 && wait <= OBJECTIVE.aheadSec;
}

// ---------------------------------------------------------------- river crabs

const LEAST_CRAB_LEVEL = 2;
const CRAB_NEAR = 1350;
/**
 * Highest danger accepted at the crab's position. An engaged crab gets the top limit whatever the
 * hero's health; otherwise the limit drops from 2.15 to 1.45 below 55% health.
 */
const CRAB_DANGER = { engaged: 2.45, healthy: 2.15, hurt: 1.45 };
const HEALTHY = 0.55;
const TIMID = { gankSkill: 0.2, range: 1100 };
const CRAB_ROUTE = { near: -1, closeBy: 2, closeByRange: 2400 };
/**
 * Camps never score below 0, so a crab closer than its bonus goes negative and wins on adjusted
 * distance: a far one at 2000 scores -600.
 */
const CRAB_BONUS = { near: 5000, far: 2600 };

/** Undefined if the crab is dead, too dangerous or too far away. */
function weighCrab(
  context: BotActionContext,
  site: MapCrabSite,
  order: CampOrder,
): JungleCampCandidate | undefined {
  const { world, hero, tier, tactical } = context;
  const trail = trackCrab(context, site);
  if (!staysInRing(world, trail.x, trail.y)) return undefined;
  const { x, y, crab, isEngaged } = trail;
  const mostDanger = healthRatio(hero) >= HEALTHY ? CRAB_DANGER.healthy : CRAB_DANGER.hurt;
  if (tactical.sampleDanger(x, y) > (isEngaged ? CRAB_DANGER.engaged : mostDanger)) return undefined;
  const distance = dist(hero.x, hero.y, x, y);
  // An engaged crab is near at any distance, another one only if seen within 1350. Near crabs are
  // reported as crabEngaged, which puts them ahead of the camps.
  const isNear = isEngaged || (crab !== undefined && distance <= CRAB_NEAR);
  if (!isNear && tier.gankSkill < TIMID.gankSkill && distance > TIMID.range) return undefined;
  // Within 2400 the crab takes index 2, level with the third stop on the route, so sortDist
  // decides between the two.
  const farRouteIdx = distance <= CRAB_ROUTE.closeByRange ? CRAB_ROUTE.closeBy : order.indexOf('crab');
  return {
    campId: site.id,
    x,
    y,
    routeIdx: isNear ? CRAB_ROUTE.near : farRouteIdx,
    actualDist: distance,
    sortDist: distance - (isNear ? CRAB_BONUS.near : CRAB_BONUS.far),
    isCrab: true,
    crabEngaged: isNear,
    spottedCrab: crab,
  };
}
