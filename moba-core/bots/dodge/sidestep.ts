import { botMemory } from '#core/bots/awareness/bot-memory';
import { perceivesThreat } from '#core/bots/awareness/perception';
import { isInsideThreatZone, pickSafestPoint } from '#core/bots/movement/safe-points';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { isPointUnderEnemyTurretUnsafe } from '#core/bots/turrets/turret-cover';
import { distSq } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** What all sidesteps have in common: which threats were rolled, where to step, and whom to make pay for it. */

const MOST_REMEMBERED = 48;

type RolledThreats = '_dodgeRolledMissiles' | '_dodgeRolledAreas' | '_dodgeRolledCasts';

/** Ids of the threats that the bot has decided about; a long list is forgotten. */
export function rolledThreats(hero: Unit, kind: RolledThreats): Set<number> {
  const memory = botMemory(hero);
  memory[kind] ??= new Set();
  const rolled = memory[kind];
  if (rolled.size > MOST_REMEMBERED) rolled.clear();
  return rolled;
}

const LOW_HEALTH = 0.45;

/** A hero in good health finishes the attack that it has begun, unless the threat is a great one. */
export function isBusyAttacking({ autoAttack, hp, stats }: Unit): boolean {
  return autoAttack.phase === 'windup' && hp >= LOW_HEALTH * stats.maxHp;
}

/** Whoever has somebody to hit goes on with that rather than step out too late. */
export function isFighting({ autoAttack }: Unit): boolean {
  return autoAttack.targetId !== null;
}

// ---------------------------------------------------------------- which side

interface Direction {
  dirX: number;
  dirY: number;
}

/** A line that something flies along, and how far to its left the hero stands. */
export interface ThreatLine extends Direction {
  /** Negative to the right. */
  offset: number;
  attackerId: number;
}

const OFF_CENTRE = 8;
const SIDE_MEMORY_SEC = 8;

/** The near side, or, for a shot at the hero's middle, the other one than last time. */
export function chooseSide(
  { world, hero, lastDodgeAt }: BotActionContext,
  { offset, attackerId }: ThreatLine,
): 1 | -1 {
  if (Math.abs(offset) >= OFF_CENTRE) return offset >= 0 ? 1 : -1;
  const { _lastDodgePerpSign: last, _lastDodgeAttackerId: lastAttackerId } = botMemory(hero);
  const isSameDuel = lastAttackerId === attackerId && world.timeSec - lastDodgeAt < SIDE_MEMORY_SEC;
  return isSameDuel && last === 1 ? -1 : 1;
}

/** So far to the left of where the hero stands: straight, and giving way a little. */
export function pointsBeside(from: Vec2, line: ThreatLine, left: number): Vec2[] {
  const back = 0.34 * Math.abs(left);
  const aside = leftOf(from, line, 0.94 * left);
  return [leftOf(from, line, left), { x: aside.x + back * line.dirX, y: aside.y + back * line.dirY }];
}

export function leftOf({ x, y }: Vec2, { dirX, dirY }: Direction, distance: number): Vec2 {
  return { x: x - dirY * distance, y: y + dirX * distance };
}

export function rememberSide(hero: Unit, { dirX, dirY, attackerId }: ThreatLine, { x, y }: Vec2): void {
  const memory = botMemory(hero);
  memory._lastDodgePerpSign = (y - hero.y) * dirX - (x - hero.x) * dirY >= 0 ? 1 : -1;
  memory._lastDodgeAttackerId = attackerId;
}

// ---------------------------------------------------------------- where to

const LEAST_STEP_SQ = 65 * 65;

/** The safest of the points that the hero reaches straight and that do not lead from one danger into another. */
export function pickStep(context: BotActionContext, points: readonly Vec2[]): Vec2 | undefined {
  const { world, team, tactical } = context;
  const open = points.filter((point) => isOpen(context, point));
  return pickSafestPoint(world, team, tactical, open);
}

/** A step so far to the left, else as far to the right: across the line is the longer way. */
export function pickStepAside(context: BotActionContext, line: ThreatLine, left: number): Vec2 | undefined {
  const { hero } = context;
  return (
    pickStep(context, pointsBeside(hero, line, left)) ?? pickStep(context, pointsBeside(hero, line, -left))
  );
}

/** For a hero at a wall: what is left of the points once they are moved onto walkable ground. */
export function pickStepAlongWall(context: BotActionContext, points: readonly Vec2[]): Vec2 | undefined {
  const { world, hero, team } = context;
  const moved = points.map(({ x, y }) => world.navGrid.clampToWalkable(x, y, team));
  return pickStep(
    context,
    moved.filter(({ x, y }) => distSq(hero.x, hero.y, x, y) >= LEAST_STEP_SQ),
  );
}

function isOpen(context: BotActionContext, { x, y }: Vec2): boolean {
  const { world, hero, team } = context;
  if (!world.navGrid.gridLineOfSight(hero.x, hero.y, x, y, team)) return false;
  if (isUnderTurret(context, x, y) && !isUnderTurret(context, hero.x, hero.y)) return false;
  const there = { x, y, radius: hero.radius };
  return !world.primitives.areas.some(
    (area) =>
      area.alive &&
      area.team !== team &&
      area.targetFilter !== 'ally' &&
      isInsideThreatZone(there, area) &&
      !isInsideThreatZone(hero, area) &&
      perceivesThreat(context, area),
  );
}

function isUnderTurret({ world, hero, team }: BotActionContext, x: number, y: number): boolean {
  return isPointUnderEnemyTurretUnsafe(world, team, x, y, hero.radius);
}

// ---------------------------------------------------------------- the step

export interface Sidestep {
  to: Vec2;
  seconds: number;
  /** What it is a way out of; nothing for a cast that has not gone off yet. */
  threat?: { kind: 'missile' | 'area'; id: number };
}

/** The next turns of the bot keep to the step. */
export function startSidestep({ world, hero, moveTo }: BotActionContext, step: Sidestep): void {
  const { to, seconds, threat } = step;
  const memory = botMemory(hero);
  memory._dodgeMoveUntil = world.timeSec + seconds;
  memory._dodgeDestX = to.x;
  memory._dodgeDestY = to.y;
  memory._dodgeThreatKind = threat?.kind;
  memory._dodgeThreatId = threat?.id;
  moveTo(to.x, to.y, true);
}

/** Whoever has just fired is open for a moment; fights and trades look for that. */
export function plotRevenge(
  { world, hero, visibleEnemies }: BotActionContext,
  attackerId: number,
  seconds: number,
): void {
  if (!visibleEnemies.some(({ id }) => id === attackerId)) return;
  const memory = botMemory(hero);
  memory._punishEnemyId = attackerId;
  memory._punishEnemyUntil = world.timeSec + seconds;
}
