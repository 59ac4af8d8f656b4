import { dist, normalize } from '#core/kernel/geometry';
import { turretThreatRadius } from '#core/lanes/structures/turret-reach';
import { enemyTeam, type PlayTeam, type Vec2 } from '#core/model/basics';
import type { World } from '#core/model/world-api';

export interface FlankBushChoice {
  /** 0 if there is no suitable bush. */
  bushId: number;
  pos: Vec2;
}

const AHEAD = 360;
const AHEAD_WITHOUT_BUSH = 220;
const NEAREST = 320;
const FARTHEST = 2100;
const HERO_RADIUS = 75;
const TURRET_MARGIN = 45;
const AHEAD_WEIGHT = 0.72;
const WAY_WEIGHT = 0.32;

/** A bush behind the point as seen from the hero, on the path by which an enemy there would retreat. */
export function pickSiegeFlankBush(
  world: World,
  fromX: number,
  fromY: number,
  x: number,
  y: number,
  team: PlayTeam,
): FlankBushChoice {
  const enemyHome = world.map.nexus[enemyTeam(team)];
  const home = normalize(enemyHome.x - x, enemyHome.y - y);
  let best: FlankBushChoice = {
    bushId: 0,
    pos: { x: x + AHEAD_WITHOUT_BUSH * home.x, y: y + AHEAD_WITHOUT_BUSH * home.y },
  };
  let least = Number.POSITIVE_INFINITY;
  for (const { bushId, center } of world.map.bushes) {
    const distance = dist(center.x, center.y, x, y);
    if (distance > FARTHEST || distance < NEAREST) continue;
    const side = ((center.x - x) * home.x + (center.y - y) * home.y) / distance;
    const cost =
      AHEAD_WEIGHT * dist(center.x, center.y, x + AHEAD * home.x, y + AHEAD * home.y) +
      WAY_WEIGHT * dist(center.x, center.y, fromX, fromY) +
      sideCost(side);
    if (cost >= least || isGuardedByTurret(world, team, center)) continue;
    best = { bushId, pos: { x: center.x, y: center.y } };
    least = cost;
  }
  return best;
}

/** Depends on the angle between the bush's direction and the enemy's way home (given as its cosine). */
function sideCost(side: number): number {
  if (side >= 0.15) return -220;
  return side >= -0.35 ? -90 : 120;
}

function isGuardedByTurret({ allStructures }: World, team: PlayTeam, { x, y }: Vec2): boolean {
  return allStructures.some(
    (turret) =>
      turret.kind === 'turret' &&
      turret.alive &&
      turret.team !== team &&
      dist(turret.x, turret.y, x, y) <= turretThreatRadius(turret, HERO_RADIUS, TURRET_MARGIN),
  );
}
