/*
 * Decides whether a fleeing hero can go straight to its destination or needs an intermediate point
 * first. The threats in range are collected, a recent answer is reused if still valid, and
 * otherwise the path to the goal is probed against the threats. If that path is bad, points around
 * the hero are scored by distance from the threats, progress towards home and cover from walls.
 * The chosen point is kept in the bot memory together with its time and the position of the main
 * threat, which keeps the hero from changing direction on each call.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { isPointUnderUnsafeEnemyTurret } from '#core/bots/turrets/turret-cover';
import { atan2, cos, sin } from '#core/kernel/deterministic-math';
import { dist, distSq, normalize } from '#core/kernel/geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const SIGHT = 1550;
const URGENT_SIGHT = 2000;
const THREAT_SIGHT = 1650;
const SAME_THREAT_SQ = 160 * 160;
const CHECKED_WAY = 1350;
const URGENT_CHECKED_WAY = 1900;

/** A retreating hero and its threats. */
interface Flight {
  world: World;
  hero: Unit;
  team: PlayTeam;
  urgent: boolean;
  threats: readonly Vec2[];
  /** The main threat. */
  threat: Vec2;
}

/**
 * Returns the destination itself if the way is safe, otherwise an intermediate point, if possible behind a
 * wall.
 */
export function resolveWallSafeRetreatPoint(
  world: World,
  hero: Unit,
  team: PlayTeam,
  goal: Vec2,
  threat: Vec2 | undefined,
  visibleEnemies: readonly Unit[],
  urgent: boolean,
): Vec2 {
  // Without threats in range the goal is returned untouched, and the memory is neither read nor
  // written.
  const threats = listThreats(hero, threat, visibleEnemies, urgent);
  const [first] = threats;
  if (!first) return goal;
  const flight: Flight = { world, hero, team, urgent, threats, threat: threat ?? first };
  // An urgent flight is judged afresh each time, although an intermediate point found for it is
  // still remembered.
  const known = urgent ? undefined : recentPoint(flight);
  if (known) return known;
  if (isWaySafe(flight, hero, goal, urgent ? URGENT_CHECKED_WAY : CHECKED_WAY)) {
    if (!urgent) remember(flight, goal);
    return goal;
  }
  const point = findPointAside(flight);
  // If no point around the hero qualifies, it heads for the goal despite the bad way. This is not
  // remembered, so the next call searches again.
  if (!point) return goal;
  remember(flight, point);
  return point;
}

function listThreats(
  hero: Unit,
  threat: Vec2 | undefined,
  visibleEnemies: readonly Unit[],
  urgent: boolean,
): Vec2[] {
  const sight = urgent ? URGENT_SIGHT : SIGHT;
  const threats: Vec2[] = [];
  for (const { alive, x, y } of visibleEnemies) {
    if (alive && distSq(hero.x, hero.y, x, y) <= sight * sight) threats.push({ x, y });
  }
  if (!threat) return threats;
  // A threat that is not among the visible enemies still counts within 1650, or at any distance if
  // the flight is urgent.
  const matters = urgent || distSq(hero.x, hero.y, threat.x, threat.y) <= THREAT_SIGHT * THREAT_SIGHT;
  // The threat is often one of the visible enemies, so a position within 160 of a listed one is
  // not added twice.
  const isKnown = threats.some(({ x, y }) => distSq(threat.x, threat.y, x, y) <= SAME_THREAT_SQ);
  if (matters && !isKnown) threats.push(threat);
  return threats;
}

// ---------------------------------------------------------------- reusing the previous result

const ARRIVED_SQ = 95 * 95;
const SAME_PLACE_SQ = 320 * 320;

/**
 * Also true for a hero without waypoints. The remembered point is then given up, since returning
 * it again would leave the hero standing at an intermediate stop.
 */
function hasStopped({ x, y, moveWaypoints }: Unit, point: Vec2): boolean {
  return moveWaypoints.length === 0 || distSq(x, y, point.x, point.y) <= ARRIVED_SQ;
}

const MEMORY_SEC = 0.35;

/** The previous result, as long as the threat has hardly moved. */
function recentPoint({ world, hero, threat }: Flight): Vec2 | undefined {
  const { _wallRetreatPt: point, _wallRetreatAt: at, _wallRetreatThreat: last } = botMemory(hero);
  if (!point || !last || world.timeSec - at >= MEMORY_SEC || hasStopped(hero, point)) return undefined;
  // The answer survives while the threat has moved less than 320: a shift of 300 keeps it, one of
  // 350 forces a new search.
  return distSq(threat.x, threat.y, last.x, last.y) < SAME_PLACE_SQ ? point : undefined;
}

function remember({ world, hero, threat }: Flight, { x, y }: Vec2): void {
  const memory = botMemory(hero);
  memory._wallRetreatPt = { x, y };
  memory._wallRetreatAt = world.timeSec;
  // The coordinates are copied because the threat can be a living unit. A reference would move
  // along with it, and the comparison in recentPoint would see no movement.
  memory._wallRetreatThreat = { x: threat.x, y: threat.y };
}

// ---------------------------------------------------------------- checking a path

const OWN_PLACE_SQ = 40 * 40;
/** Longer sections are also checked at their middle. */
const LONG_LEG = 260;

/** Whether the checked part of the path avoids the threats and their sight. */
function isWaySafe(flight: Flight, from: Vec2, to: Vec2, checkedWay: number): boolean {
  const { world, team, threats } = flight;
  const path = world.navGrid.findPath(from.x, from.y, to.x, to.y, team);
  const [start] = path;
  // An empty path offers nothing to check and counts as safe.
  if (!start) return true;
  // Computed once from the starting point, so that each probe can tell whether the hero would
  // leave existing cover.
  const hidden = threats.map((threat) => isWallBetween(flight, from, threat));
  // The first path point is skipped if it is the starting place itself, as a probe there would say
  // nothing about the direction of travel.
  const isAtStart = path.length > 1 && distSq(start.x, start.y, from.x, from.y) <= OWN_PLACE_SQ;
  let previous = from;
  let walked = 0;
  let isFirst = true;
  for (let i = isAtStart ? 1 : 0; i < path.length; i++) {
    const next = path[i]!;
    const leg = dist(previous.x, previous.y, next.x, next.y);
    // A leg of 600 is probed at 300 and at 600, so a threat beside its middle is noticed.
    if (leg > LONG_LEG) {
      const middle = { x: (previous.x + next.x) / 2, y: (previous.y + next.y) / 2 };
      if (!isProbeSafe(flight, from, middle, hidden, isFirst)) return false;
      isFirst = false;
    }
    if (!isProbeSafe(flight, from, next, hidden, isFirst)) return false;
    isFirst = false;
    walked += leg;
    // The rest of the way is left open, because threats will have moved by then. With legs of 700
    // and a limit of 1350, checking stops after the second.
    if (walked >= checkedWay) return true;
    previous = next;
  }
  return true;
}

const SEEN_AT = 1020;
const TOO_CLOSE = 640;
const CLOSE = 720;
const URGENT_CLOSE = 860;
const TOWARDS_COS = 0.24;

function isProbeSafe(
  flight: Flight,
  from: Vec2,
  probe: Vec2,
  hidden: readonly boolean[],
  isFirst: boolean,
): boolean {
  for (let i = 0; i < flight.threats.length; i++) {
    const threat = flight.threats[i]!;
    const distance = dist(probe.x, probe.y, threat.x, threat.y);
    const before = dist(from.x, from.y, threat.x, threat.y);
    // Coming out of cover within 1020 of a threat makes the way unsafe, even if the distance
    // itself would be acceptable.
    if (hidden[i] && distance < SEEN_AT && !isWallBetween(flight, probe, threat)) return false;
    // The limit adapts to a hero that is already close. Starting 500 from the threat, it is 560,
    // so a probe at 550 fails and one at 570 passes. Starting at 900, it is 720, and a probe at
    // 700 fails because it is more than 35 closer than the start.
    const close = Math.min(flight.urgent ? URGENT_CLOSE : CLOSE, before + 60);
    if (distance < close && (distance < before - 35 || distance < TOO_CLOSE)) return false;
    // The direction is judged on the first probe alone, and not if that probe is already at least
    // 140 farther from the threat.
    if (!isFirst || distance >= before + 140) continue;
    const step = normalize(probe.x - from.x, probe.y - from.y);
    const toThreat = normalize(threat.x - from.x, threat.y - from.y);
    // A cosine of 0.24 is about 76 degrees: a first step within that angle of the threat is
    // refused.
    if (step.x * toThreat.x + step.y * toThreat.y > TOWARDS_COS) return false;
  }
  return true;
}

/**
 * The same ray answers two questions: whether a threat's view is blocked, and whether the hero can
 * walk straight to a point.
 */
function isWallBetween({ world, hero, team }: Flight, a: Vec2, b: Vec2): boolean {
  return world.navGrid.raycastWall(a.x, a.y, b.x, b.y, team, 'none', hero.terrainRadius).hit;
}

// ---------------------------------------------------------------- finding an intermediate point

const TURNS = [
  0,
  0.28,
  -0.28,
  0.56,
  -0.56,
  0.88,
  -0.88,
  1.22,
  -1.22,
  1.57,
  -1.57,
  1.92,
  -1.92,
  2.28,
  -2.28,
  Math.PI,
];
/**
 * Together with the 16 turns, which are in radians and alternate between both sides, this gives 32
 * candidates.
 */
const STEPS = [540, 880];
const BORDER = 120;
const BEHIND_WALL = 320;
const BAD_WAY_ON = 340;
const CHECKED_WAY_ON = 1200;

/**
 * A point away from the threats and towards home, reachable in a straight line and outside the range of
 * turrets.
 */
function findPointAside(flight: Flight): Vec2 | undefined {
  const { world, hero, team, threat } = flight;
  const { width, height, fountain } = world.map;
  const home = fountain[team];
  const away = normalize(hero.x - threat.x, hero.y - threat.y);
  const homeward = normalize(home.x - hero.x, home.y - hero.y);
  // Fleeing weighs more than going home. If home lies at a right angle to the way out, the base
  // direction turns about 23 degrees towards it.
  const base = atan2(0.7 * away.y + 0.3 * homeward.y, 0.7 * away.x + 0.3 * homeward.x);

  let best: Vec2 | undefined;
  let bestTotal = Number.NEGATIVE_INFINITY;
  let second: Vec2 | undefined;
  let secondTotal = Number.NEGATIVE_INFINITY;
  for (const step of STEPS) {
    for (const turn of TURNS) {
      const x = hero.x + step * cos(base + turn);
      const y = hero.y + step * sin(base + turn);
      if (x < BORDER || y < BORDER || x > width - BORDER || y > height - BORDER) continue;
      const point = { x, y };
      const score = scorePoint(flight, point, home);
      // Even with the bonus for a wall, such a point could not enter the best two, so the costlier
      // map checks are skipped.
      if (score + BEHIND_WALL <= secondTotal) continue;
      if (!world.navGrid.isWalkable(x, y, team)) continue;
      if (isPointUnderUnsafeEnemyTurret(world, team, x, y, hero.radius)) continue;
      if (isWallBetween(flight, hero, point)) continue;
      const total = isWallBetween(flight, point, threat) ? score + BEHIND_WALL : score;
      // On equal totals the earlier candidate stays, which favours the shorter step and the
      // smaller turn.
      if (total > bestTotal) {
        second = best;
        secondTotal = bestTotal;
        best = point;
        bestTotal = total;
      } else if (total > secondTotal) {
        second = point;
        secondTotal = total;
      }
    }
  }
  // A lead of 340 or more cannot be overturned by the penalty for a bad way home, so both path
  // searches are saved.
  if (!best || !second || bestTotal - BAD_WAY_ON >= secondTotal) return best;

  // Of two similarly good points, the one with a safe way home is chosen.
  const bestLoss = isWaySafe(flight, best, home, CHECKED_WAY_ON) ? 0 : BAD_WAY_ON;
  if (bestTotal - bestLoss >= secondTotal) return best;
  const secondLoss = isWaySafe(flight, second, home, CHECKED_WAY_ON) ? 0 : BAD_WAY_ON;
  // With totals of 2000 and 1700, a bad way home lowers the first to 1660 and the second wins if
  // its own way is safe. If both ways are bad, the first stays ahead.
  return secondTotal - secondLoss > bestTotal - bestLoss ? second : best;
}

/**
 * Higher is better. A point 900 from the nearest threat that gains 400 on the main one and 200
 * towards home scores 1395 + 380 + 70 = 1845. The list of threats must not be empty, or the
 * nearest distance would be infinite; resolveWallSafeRetreatPoint ensures this.
 */
function scorePoint({ hero, threats, threat }: Flight, point: Vec2, home: Vec2): number {
  let nearest = Number.POSITIVE_INFINITY;
  for (const { x, y } of threats) nearest = Math.min(nearest, dist(point.x, point.y, x, y));
  const gained = dist(point.x, point.y, threat.x, threat.y) - dist(hero.x, hero.y, threat.x, threat.y);
  const homeward = dist(hero.x, hero.y, home.x, home.y) - dist(point.x, point.y, home.x, home.y);
  return 1.55 * nearest + 0.95 * gained + 0.35 * homeward;
}
