import { botMemory } from '#core/bots/awareness/bot-memory';
import { countWithin } from '#core/bots/awareness/enemies/heroes-around';
import { hasVisibleEnemyMinionNear } from '#core/bots/awareness/lanes/lane-queries';
import { isLaningPhase } from '#core/bots/awareness/lanes/laning-phase';
import { getLaneAnchor } from '#core/bots/command/lane-anchors';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import { runLaneWaveRoutine } from '#core/bots/lane/lane-routine';
import { hover } from '#core/bots/movement/idle-loops';
import { standStill } from '#core/bots/movement/standing';
import { type BrainTurn, isWindingUp } from '#core/bots/turn/brain-turn';
import { computeAdvanceGoal } from '#core/bots/turrets/advance-goal';
import { moveWithAntiFacecheck } from '#core/bots/vision/facecheck';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist, isWithin, pointTowards } from '#core/kernel/geometry';
import { lanesOf } from '#core/map/map-layouts';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const MINION_RADIUS = 760;
/**
 * A hero that just stepped back from a nearby wave does not walk on, because that would lead back into the
 * wave.
 */
const WORKED_WAVE = { radius: 1100, sec: 1.5 };
const CARRY_RADIUS = 950;

/** Attacks minions in range, whatever the intent is. Supports leave them to allies who are there. */
export function workNearbyWave(turn: BrainTurn): boolean {
  const { context, order, focusTarget, visibleIds } = turn;
  if (focusTarget || isWindingUp(turn)) return false;
  switch (order) {
    case 'DEFEND_BASE':
    case 'CONTEST_BARON':
    case 'CONTEST_DRAGON':
    case 'CONTEST_HERALD':
    case 'JOIN_SKIRMISH':
      return false;
    default:
  }
  const { world, hero, team, role, allies } = context;
  if (role === 'support' && allies.some((ally) => ally !== hero && isCarryNear(ally, hero))) return false;
  const memory = botMemory(hero);
  const radius = turn.now - memory._waveOnWayAt < WORKED_WAVE.sec ? WORKED_WAVE.radius : MINION_RADIUS;
  if (!hasVisibleEnemyMinionNear(world, team, hero.x, hero.y, radius, visibleIds)) return false;
  memory._waveOnWayAt = turn.now;
  return runLaneWaveRoutine(context);
}

function isCarryNear(ally: Unit, hero: Unit): boolean {
  const { archetype } = getBotHeroProfile(ally.heroId ?? '');
  return ally.alive && archetype !== 'support' && isWithin(ally, hero, CARRY_RADIUS);
}

/** Ends the turn if the hero cannot move, because all later steps are movement. */
export function waitWithoutMovement(turn: BrainTurn): boolean {
  return !turn.canMove || isWindingUp(turn);
}

/** Walks to the position given by the commander, and waits there if others should join. */
export function advance(turn: BrainTurn): boolean {
  const { context, order } = turn;
  if (recoversInRing(turn)) {
    const { hero } = context;
    const goal = hero.moveWaypoints.at(-1);
    if (goal && !isWithin(hero, goal, SMALL_STEP)) standStill(context);
    else hover(turn, hero);
    return true;
  }
  const goal = findGoal(turn);
  if (waitsOutOfReach(turn, goal)) return true;
  if (order === 'GROUP_FIGHT' && stageGroupFight(turn, goal)) return true;
  if (hover(turn, goal)) return true;
  moveWithAntiFacecheck(context, goal.x, goal.y, order === 'JOIN_SKIRMISH', mayWardOnWay(turn));
  return true;
}

const RECOVERY = { sec: 15, radius: 1250 };
/** Whoever recovers makes small steps on the spot, and breaks off a longer walk. */
const SMALL_STEP = 125;

/**
 * In the closing ring everybody's goal is its centre. A hero who has just retreated from there would go back
 * to the same enemies at once, and retreat again.
 */
function recoversInRing({ context: { world, hero, visibleEnemies }, now, stance }: BrainTurn): boolean {
  if (!world.royaleZone || stance === 'press') return false;
  if (now - botMemory(hero)._regroupUntil >= RECOVERY.sec) return false;
  return countWithin(visibleEnemies, hero, RECOVERY.radius) > 0;
}

const WAVES_MEET_SEC = 30;
const OUT_OF_REACH = { margin: 60, step: 300 };

/**
 * Before the first waves meet, nobody begins a fight in the lanes. Whoever waits there stays out of the
 * opponents' reach instead of standing among them, unless they attack.
 */
function waitsOutOfReach(turn: BrainTurn, goal: Vec2): boolean {
  const { context, now, order } = turn;
  const { world, hero, role, team, visibleEnemies, moveTo } = context;
  const { firstWaveSec } = world.mode;
  if (order !== 'LANING' || role === 'jungle' || !Number.isFinite(firstWaveSec)) return false;
  if (now >= firstWaveSec + WAVES_MEET_SEC) return false;
  let isGoalTaken = false;
  for (const enemy of visibleEnemies) {
    if (enemy.autoAttack.targetId === hero.id) return false;
    const reach = enemy.stats.range + enemy.radius + hero.radius + OUT_OF_REACH.margin;
    if (isWithin(hero, enemy, reach)) {
      const { x, y } = pointTowards(hero, world.map.fountain[team], OUT_OF_REACH.step);
      moveTo(x, y);
      return true;
    }
    isGoalTaken ||= isWithin(goal, enemy, reach);
  }
  if (isGoalTaken) hover(turn, hero);
  return isGoalTaken;
}

function findGoal({ seat, context, assignment }: BrainTurn): Vec2 {
  const { world, hero, team, tactical } = context;
  const anchor = assignment?.anchor ?? { x: world.map.width / 2, y: world.map.height / 2 };
  const goal = computeAdvanceGoal(world, seat, hero, anchor, assignment?.targetStructureId);
  const fetchesWave = assignment?.fetchesWave && goal === anchor && needsWave(world, assignment);
  return fetchesWave ? getLaneAnchor(world, team, assignment.lane, tactical) : goal;
}

/** Before a turret without a wave, a team would stand idle while the waves meet elsewhere. */
function needsWave(world: World, { targetStructureId = 0 }: MemberAssignment): boolean {
  const target = world.getUnit(targetStructureId);
  const isTurret = target?.kind === 'turret' && target.alive;
  return isTurret && !isLaningPhase(world) && lanesOf(world.map).length > 1;
}

function mayWardOnWay({ order }: BrainTurn): boolean {
  switch (order) {
    case 'DEFEND_BASE':
    case 'BACKDOOR':
    case 'JOIN_SKIRMISH':
    case 'CONTEST_DRAGON':
    case 'CONTEST_BARON':
    case 'CONTEST_HERALD':
      return false;
    default:
      return true;
  }
}

// ---------------------------------------------------------------- before a group fight

const STAGING_SKILL = 0.3;
const STAGING_FROM = 750;
const STAGING_TO = 1950;
const ENEMY_RADIUS = 1550;
const ESCORT_RADIUS = 1250;
const ARRIVAL_RADIUS = 3400;
const STAGING_DISTANCE = 1180;
const AT_STAGING = 160;

/** Waits outside the enemies' range until enough allies have arrived. */
function stageGroupFight({ context, now }: BrainTurn, goal: Vec2): boolean {
  const { world, hero, team, tier, allies, visibleEnemies, moveTo } = context;
  if (tier.teamfightSkill < STAGING_SKILL || world.jungle.hasBaronBuff(hero, now)) return false;
  const distance = dist(hero.x, hero.y, goal.x, goal.y);
  if (distance < STAGING_FROM || distance > STAGING_TO) return false;
  if (countWithin(visibleEnemies, goal, ENEMY_RADIUS) < 2) return false;
  const needed = Math.max(1, Math.min(2, allies.length - 2));
  // The hero itself is included in both counts.
  if (countWithin(allies, hero, ESCORT_RADIUS) - 1 >= needed) return false;
  if (countWithin(allies, goal, ARRIVAL_RADIUS) - 1 < needed) return false;
  const staging = pointTowards(goal, world.map.fountain[team], STAGING_DISTANCE);
  const { x, y } = world.navGrid.clampToWalkable(staging.x, staging.y, team);
  if (dist(hero.x, hero.y, x, y) > AT_STAGING) moveTo(x, y);
  else if (hero.moveWaypoints.length > 0) world.applyUnitCommand(hero, { type: 'Stop' });
  return true;
}
