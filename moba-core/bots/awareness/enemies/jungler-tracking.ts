import { getObjectivePitCenter, laneSideOfPoint } from '#core/bots/awareness/places/map-queries';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { hasSmite } from '#core/content/items/shop';
import { distSq, normalize } from '#core/kernel/geometry';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The side of the river where a mid laner without a wave is most useful. */
export interface JunglerSideEstimate {
  /** Null if the evidence is inconclusive. */
  side: 'top' | 'bot' | null;
  /** Unit vector from the middle of the map to that side's pit; (0, 0) if there is no side. */
  dx: number;
  dy: number;
}

/** Direction of the pits from the middle, for maps without them. */
const BARON_SIDE: Vec2 = { x: -2400, y: 2800 };
const DRAGON_SIDE: Vec2 = { x: 2300, y: -2900 };

const WARD_RADIUS_SQ = 3600 * 3600;
const WARD_OFFSET = 220;
const JUNGLER_RADIUS_SQ = 4800 * 4800;
const SIGHTING_SEC = 24;
const WARD_WEIGHT = 1.6;
const OWN_JUNGLER_WEIGHT = 1.4;
const ENEMY_JUNGLER_WEIGHT = 1.8;
const TIE = 0.3;
const STRONG_SIDE_WEIGHT = 0.5;
const CLEAR_LEAD = 0.45;

/** Chooses the side with the team's vision and jungler, away from the enemy jungler. */
export function inferEnemyJunglerSide(
  world: World,
  hero: Unit,
  team: PlayTeam,
  allies: readonly Unit[],
  tactical: TacticalMap,
): JunglerSideEstimate {
  const x = world.map.width / 2;
  const y = world.map.height / 2;
  const baron = getObjectivePitCenter(world, 'baron');
  const dragon = getObjectivePitCenter(world, 'dragon');
  const toBaron = baron ? normalize(baron.x - x, baron.y - y) : normalize(BARON_SIDE.x, BARON_SIDE.y);
  const toDragon = dragon ? normalize(dragon.x - x, dragon.y - y) : normalize(DRAGON_SIDE.x, DRAGON_SIDE.y);
  let top = 0;
  let bot = 0;

  for (const ward of world.units) {
    if (ward.kind !== 'ward' || !ward.alive || ward.team !== team) continue;
    if (distSq(ward.x, ward.y, x, y) > WARD_RADIUS_SQ) continue;
    const baronwards = (ward.x - x) * toBaron.x + (ward.y - y) * toBaron.y;
    const dragonwards = (ward.x - x) * toDragon.x + (ward.y - y) * toDragon.y;
    if (baronwards > WARD_OFFSET && baronwards > dragonwards) top += WARD_WEIGHT;
    else if (dragonwards > WARD_OFFSET && dragonwards > baronwards) bot += WARD_WEIGHT;
  }
  for (const ally of allies) {
    if (!ally.alive || ally === hero || !hasSmite(ally)) continue;
    if (distSq(ally.x, ally.y, x, y) > JUNGLER_RADIUS_SQ) continue;
    const side = laneSideOfPoint(ally.x, ally.y, 0);
    if (side === 'top') top += OWN_JUNGLER_WEIGHT;
    else if (side === 'bot') bot += OWN_JUNGLER_WEIGHT;
  }
  const { enemyJunglerSighting: sighting, strongSide } = tactical.blackboard;
  if (sighting && world.timeSec - sighting.seenAt <= SIGHTING_SEC) {
    if (sighting.side === 'top') bot += ENEMY_JUNGLER_WEIGHT;
    else if (sighting.side === 'bot') top += ENEMY_JUNGLER_WEIGHT;
  }
  if (Math.abs(top - bot) < TIE) {
    if (strongSide === 'top') top += STRONG_SIDE_WEIGHT;
    else bot += STRONG_SIDE_WEIGHT;
  }

  if (top >= bot + CLEAR_LEAD) return { side: 'top', dx: toBaron.x, dy: toBaron.y };
  if (bot >= top + CLEAR_LEAD) return { side: 'bot', dx: toDragon.x, dy: toDragon.y };
  return { side: null, dx: 0, dy: 0 };
}

const FRESH_SIGHTING_SEC = 20;
const WATCH_RADIUS_SQ = 2500 * 2500;
const WATCH_AHEAD = 350;
/** The river runs diagonally from corner to corner. */
const RIVER_STEP = Math.SQRT1_2;

/** The direction from which an unseen enemy could attack a side lane; null if none is expected. */
export function estimateLaneGankDirection(
  world: World,
  hero: Unit,
  team: PlayTeam,
  lane: LaneId,
  tactical: TacticalMap,
): { dx: number; dy: number } | null {
  if (lane === 'mid') return null;
  const { enemyJunglerSighting: sighting, missingEnemyCount } = tactical.blackboard;
  const isElsewhere = sighting !== null && sighting.side !== lane;
  if (isElsewhere && world.timeSec - sighting.seenAt <= FRESH_SIGHTING_SEC) return null;
  if (missingEnemyCount < 1 && (!sighting || isElsewhere)) return null;
  if (isApproachWatched(world, hero, team)) return null;
  return lane === 'top' ? { dx: -RIVER_STEP, dy: RIVER_STEP } : { dx: RIVER_STEP, dy: -RIVER_STEP };
}

/** Whether one of the team's wards is between the hero and the middle of the map. */
function isApproachWatched({ map, units }: World, hero: Unit, team: PlayTeam): boolean {
  const ahead = normalize(map.width / 2 - hero.x, map.height / 2 - hero.y);
  return units.some(
    ({ kind, alive, team: owner, x, y }) =>
      kind === 'ward' &&
      alive &&
      owner === team &&
      distSq(x, y, hero.x, hero.y) <= WATCH_RADIUS_SQ &&
      (x - hero.x) * ahead.x + (y - hero.y) * ahead.y > WATCH_AHEAD,
  );
}
