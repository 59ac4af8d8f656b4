import { botMemory } from '#core/bots/awareness/bot-memory';
import { pickSafestPoint } from '#core/bots/movement/safe-points';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { distSq } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/**
 * Shared by all kinds of dodging: which threats have been decided, where to move, and whom to
 * counter-attack.
 */

const MOST_REMEMBERED = 48;

type RolledThreats = '_dodgeRolledMissiles' | '_dodgeRolledAreas' | '_dodgeRolledCasts';

/** Ids of threats about which the bot has already decided; the list is cleared when it gets long. */
export function rolledThreats(hero: Unit, kind: RolledThreats): Set<number> {
  const memory = botMemory(hero);
  memory[kind] ??= new Set();
  const rolled = memory[kind];
  if (rolled.size > MOST_REMEMBERED) rolled.clear();
  return rolled;
}

const LOW_HEALTH = 0.45;

/** A healthy hero finishes an attack in progress, unless the threat is a powerful one. */
export function isBusyAttacking({ autoAttack, hp, stats }: Unit): boolean {
  return autoAttack.phase === 'windup' && hp >= LOW_HEALTH * stats.maxHp;
}

// ---------------------------------------------------------------- choosing a side

interface Direction {
  dirX: number;
  dirY: number;
}

/** The path of a threat, and the hero's distance to the left of it. */
export interface ThreatLine extends Direction {
  /** Negative to the right. */
  offset: number;
  attackerId: number;
}

const OFF_CENTRE = 8;
const SIDE_MEMORY_SEC = 8;

/** The nearer side. If the hero is in the middle, the opposite of the last choice. */
export function chooseSide(
  { world, hero, lastDodgeAt }: BotActionContext,
  { offset, attackerId }: ThreatLine,
): 1 | -1 {
  if (Math.abs(offset) >= OFF_CENTRE) return offset >= 0 ? 1 : -1;
  const { _lastDodgePerpSign: last, _lastDodgeAttackerId: lastAttackerId } = botMemory(hero);
  const isSameDuel = lastAttackerId === attackerId && world.timeSec - lastDodgeAt < SIDE_MEMORY_SEC;
  return isSameDuel && last === 1 ? -1 : 1;
}

/**
 * Points at this distance to the left of the hero: straight sideways, and diagonally away from the threat.
 */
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

// ---------------------------------------------------------------- choosing a position

const LEAST_STEP_SQ = 65 * 65;

/** The safest of the points. */
export function pickStep(context: BotActionContext, points: readonly Vec2[]): Vec2 | undefined {
  const { world, team, tactical } = context;
  return pickSafestPoint(world, team, tactical, points);
}

/** The safest step of this distance to either side. A negative distance prefers the right side. */
export function pickStepAside(context: BotActionContext, line: ThreatLine, left: number): Vec2 | undefined {
  const { hero } = context;
  return pickStep(context, [...pointsBeside(hero, line, left), ...pointsBeside(hero, line, -left)]);
}

/** For a hero next to a wall: moves the points onto walkable ground and uses those that still help. */
export function pickStepAlongWall(context: BotActionContext, points: readonly Vec2[]): Vec2 | undefined {
  const { world, hero, team } = context;
  const moved = points.map(({ x, y }) => world.navGrid.clampToWalkable(x, y, team));
  return pickStep(
    context,
    moved.filter(({ x, y }) => distSq(hero.x, hero.y, x, y) >= LEAST_STEP_SQ),
  );
}

// ---------------------------------------------------------------- the step

export interface Sidestep {
  to: Vec2;
  seconds: number;
  /** The threat being avoided; undefined if the skill has not been released yet. */
  threat?: { kind: 'missile' | 'area'; id: number };
}

/** Starts the step; the bot continues it on its next turns. */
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

/** An enemy that has just used a skill is vulnerable for a moment; fights take that into account. */
export function planCounterAttack(
  { world, hero, visibleEnemies }: BotActionContext,
  attackerId: number,
  seconds: number,
): void {
  if (!visibleEnemies.some(({ id }) => id === attackerId)) return;
  const memory = botMemory(hero);
  memory._punishEnemyId = attackerId;
  memory._punishEnemyUntil = world.timeSec + seconds;
}
