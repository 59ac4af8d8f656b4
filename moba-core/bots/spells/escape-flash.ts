/*
 * Carries out an escape with Flash in a fixed order: choose a landing, cast, mark the hero as
 * fleeing, then replace its orders with a move on the way home. Nothing is committed if no landing
 * is found or the cast is refused. The choice scores several directions around the flight angle by
 * enemies, way home, walls and turrets.
 */
import type { BotWorld } from '#core/bots/agent/bot-world';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { findNearest } from '#core/bots/awareness/enemies/heroes-around';
import { isAtBorder } from '#core/bots/movement/safe-points';
import { resolveWallSafeRetreatPoint } from '#core/bots/retreat/wall-safe-retreat';
import { castFlash, FLASH_RANGE, flightAngle } from '#core/bots/spells/flash';
import { isPointUnderUnsafeEnemyTurret } from '#core/bots/turrets/turret-cover';
import { cos, sin } from '#core/kernel/deterministic-math';
import { dist } from '#core/kernel/geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import { canFlash } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const FLIGHT_SEC = 7;

/** Uses Flash to reach the safest position and continues the retreat; returns whether it was used. */
export function castSmartEscapeFlash(
  world: BotWorld,
  hero: Unit,
  flashSlot: number,
  threat: Unit | undefined,
  visibleEnemies: readonly Unit[],
): boolean {
  const { team } = hero;
  if (team === 'neutral' || !canFlash(hero)) return false;
  const point = pickLanding(world, hero, team, threat, visibleEnemies);
  if (!point || !castFlash(world, hero, flashSlot, point)) return false;
  commitToFlight(world, hero, threat ?? hero);
  world.applyUnitCommand(hero, { type: 'Stop' });
  // Has to be read after commitToFlight, which stores this position.
  const { _escapeFlashThreatPos } = botMemory(hero);
  const home = world.map.fountain[team];
  const goal = resolveWallSafeRetreatPoint(
    world,
    hero,
    team,
    home,
    _escapeFlashThreatPos,
    visibleEnemies,
    true,
  );
  world.applyUnitCommand(hero, { type: 'Move', x: goal.x, y: goal.y });
  return true;
}

function commitToFlight(world: BotWorld, hero: Unit, { x, y }: Vec2): void {
  const memory = botMemory(hero);
  memory._escapeFlashUntil = world.timeSec + FLIGHT_SEC;
  memory._retreatCommitUntil = world.timeSec + FLIGHT_SEC;
  // Copies the coordinates, so the remembered position stays put when the threat moves on.
  memory._escapeFlashThreatPos = { x, y };
  const seat = world.ai.getSeatOfHero(hero);
  if (!seat) return;
  seat.retreating = true;
  seat.retreatReason = 'escape_flash';
  seat.currentIntent = 'RETREAT';
}

// ---------------------------------------------------------------- choosing a position

const TURNS = [0, 0.42, -0.42, 0.85, -0.85, 1.3, -1.3, 1.72, -1.72, 2.1, -2.1];
const LEAST_WAY = 190;
const WALL_BONUS = 185;
const TURRET_PENALTY = 950;

function pickLanding(
  world: World,
  hero: Unit,
  team: PlayTeam,
  threat: Unit | undefined,
  visibleEnemies: readonly Unit[],
): Vec2 | undefined {
  const { map, navGrid } = world;
  const home = map.fountain[team];
  const homeDistance = dist(hero.x, hero.y, home.x, home.y);
  const angle = flightAngle(hero, home, threat);
  let best: Vec2 | undefined;
  let bestScore = Number.NEGATIVE_INFINITY;
  // Starts with the flight angle itself and fans out to both sides, up to 2.1 radians or about 120
  // degrees.
  for (const turn of TURNS) {
    const x = hero.x + FLASH_RANGE * cos(angle + turn);
    const y = hero.y + FLASH_RANGE * sin(angle + turn);
    if (isAtBorder(world, { x, y })) continue;
    // A Flash aimed at a thick wall ends in front of it.
    const landing = navGrid.resolveBlinkPoint(hero.x, hero.y, x, y, FLASH_RANGE, hero.terrainRadius, team);
    // Walls can shorten the jump, and one below 190 would gain too little for the spell.
    if (dist(hero.x, hero.y, landing.x, landing.y) < LEAST_WAY) continue;
    const isBehindWall = navGrid.raycastWall(
      hero.x,
      hero.y,
      landing.x,
      landing.y,
      team,
      'none',
      hero.terrainRadius,
    ).hit;
    const isUnsafe = isPointUnderUnsafeEnemyTurret(world, team, landing.x, landing.y);
    // A landing 700 from the nearest enemy, 400 closer to home and across a wall scores 700 + 200
    // + 185 = 1085. Under a dangerous enemy turret it drops to 135, so it wins only if the others
    // are worse still.
    const score =
      distanceToEnemies(landing, visibleEnemies) +
      0.5 * (homeDistance - dist(landing.x, landing.y, home.x, home.y)) +
      (isBehindWall ? WALL_BONUS : 0) -
      (isUnsafe ? TURRET_PENALTY : 0);
    // On a tie the earlier turn stays, so a sharper turn must score strictly better.
    if (score <= bestScore) continue;
    // The aim point is kept, although the score belongs to the landing.
    best = { x, y };
    bestScore = score;
  }
  return best;
}

/**
 * Beyond this distance more room adds nothing, so the other parts of the score decide.
 */
const FAR_ENOUGH = 1200;
/**
 * With no visible enemy all directions get this same value, and it cancels out.
 */
const UNKNOWN = 600;

function distanceToEnemies(point: Vec2, visibleEnemies: readonly Unit[]): number {
  const nearest = findNearest(visibleEnemies, point);
  return nearest ? Math.min(FAR_ENOUGH, dist(point.x, point.y, nearest.x, nearest.y)) : UNKNOWN;
}
