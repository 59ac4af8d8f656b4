/*
 * Runs a bot's part in the fight for an epic monster. contestObjective takes the turn if the
 * intent fits and picks one course in a fixed order: zoning, pulling off, turning on enemies,
 * fighting the monster, or approaching the pit. Fighting the monster can itself turn into waiting
 * for the team or into taking a better position before the attack. Distances are mostly measured
 * from the assigned anchor, but the monster is sought around the pit's centre. Smite has its own
 * entry point, smiteEpicMonster, which works without an assignment.
 */
import { botMemory } from '#core/bots/awareness/bot-memory';
import { countWithin, findNearest } from '#core/bots/awareness/enemies/heroes-around';
import { fightHero } from '#core/bots/fight/fight-steps';
import { findNearestMonster } from '#core/bots/jungle/camp-queries';
import { hasVisibleCampNear } from '#core/bots/jungle/jungle-camps';
import { runJungleRoutine } from '#core/bots/jungle/jungle-routine';
import { canTakeEpicMonster } from '#core/bots/jungle/monster-odds';
import { smiteIfDue } from '#core/bots/jungle/smite';
import { type LoopPace, loopPeriod, loopPoint, loopStep, takeStep } from '#core/bots/movement/idle-loops';
import { holdFire } from '#core/bots/movement/standing';
import { tryCombo } from '#core/bots/skills/combo';
import { alwaysHappens, combatContextOf } from '#core/bots/turn/bot-contexts';
import { type BrainTurn, isWindingUp } from '#core/bots/turn/brain-turn';
import { moveWithAntiFacecheck } from '#core/bots/vision/facecheck';
import { findBuffByKey } from '#core/combat/unit-loadout';
import { hasSmite } from '#core/content/items/shop';
import { getEpicMonsterStatus } from '#core/jungle/epic/epic-monster';
import { cos, sin } from '#core/kernel/deterministic-math';
import { dist, distSq, isWithin, pointTowards } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

const SMITE_RADIUS_SQ = 1400 * 1400;

/** Checked first, because the right moment for Smite is short. */
export function smiteEpicMonster({ context }: BrainTurn): boolean {
  const { hero, tactical } = context;
  if (!hasSmite(hero)) return false;
  // A cheap distance check that keeps smiteIfDue from running far from any living epic monster.
  const isNear = tactical.epicMonsters.some(
    ({ alive, x, y }) => alive && distSq(hero.x, hero.y, x, y) <= SMITE_RADIUS_SQ,
  );
  return isNear && smiteIfDue(context);
}

const PIT_RADIUS = 900;
const MONSTER_RADIUS = 920;

/** Fights for an epic monster: gathers, attacks it, keeps enemies away or retreats. */
export function contestObjective(turn: BrainTurn): boolean {
  const { seat, context, assignment, plan, canMove } = turn;
  if (seat.currentIntent !== 'OBJECTIVE_CONTEST' || !assignment) return false;
  const { world, hero, tier, moveTo } = context;
  const { anchor } = assignment;
  // Zoners with too little skill go on below and fight like the others.
  if (assignment.isZoner && tier.objectiveSetupSkill >= ZONING_SKILL) {
    keepZone(turn, anchor);
    return true;
  }
  const distance = dist(hero.x, hero.y, anchor.x, anchor.y);
  if (plan.bossPullOff && canMove && distance <= PULL_OFF) {
    const { x, y } = pullOffPoint(turn, anchor);
    moveTo(x, y, true);
    return true;
  }
  // Measured from the centre, because the monster may be drawn out of reach of a post on the other side.
  const pit = world.map.pits.find(({ center }) => isWithin(center, anchor, PIT_RADIUS))?.center ?? anchor;
  // Either distance is enough, so a hero at a post on the rim and one deep in the pit both count
  // as present.
  const isAtPit = distance <= PIT_RADIUS || isWithin(hero, pit, PIT_RADIUS);
  const monster = isAtPit
    ? findNearestMonster(world, pit.x, pit.y, MONSTER_RADIUS, true, turn.visibleIds)
    : undefined;
  // Enemies come before the monster, and the monster is passed along because a nearly finished one
  // takes precedence over them.
  if (isAtPit && turnOnEnemies(turn, anchor, monster)) return true;
  if (monster) fightMonster(turn, anchor, monster);
  else approach(turn, anchor, distance);
  // True even if no order was given, for example while the hero waits, so the objective still
  // claims the turn.
  return true;
}

/**
 * Both the distance within which heroes pull off and the distance of the point to which they go.
 */
const PULL_OFF = 1150;

/** Towards the own base. For one team, that is behind the pit's back wall, so it uses the path around. */
function pullOffPoint({ context: { world, team } }: BrainTurn, anchor: Vec2): Vec2 {
  const home = world.map.fountain[team];
  const point = pointTowards(anchor, home, PULL_OFF);
  // If a wall lies between the anchor and the point, the fountain itself becomes the goal, which
  // leaves the route to the pathfinding.
  return world.navGrid.raycastWall(anchor.x, anchor.y, point.x, point.y, team, 'none', 0).hit ? home : point;
}

// ---------------------------------------------------------------- keeping enemies away

const ZONING_SKILL = 0.3;
const ZONE_CONTACT = 1150;
const AT_ANCHOR = 165;
const ZONE_PACE: LoopPace = { period: 2.6, perHero: 0.2, rhythms: 7, idFactor: 13, offset: 5 };
const ZONE_STEP = 76;
const LEAST_STEP = 38;

function keepZone(turn: BrainTurn, anchor: Vec2): void {
  const { context, focusTarget, canMove, now } = turn;
  const { hero, telemetry } = context;
  // Contact is checked before the distance to the anchor, so a zoner also fights on its way there.
  if (focusTarget && dist(hero.x, hero.y, focusTarget.x, focusTarget.y) <= ZONE_CONTACT) {
    fightHero(turn, focusTarget);
    return;
  }
  if (dist(hero.x, hero.y, anchor.x, anchor.y) > AT_ANCHOR) {
    if (canMove) moveWithAntiFacecheck(context, anchor.x, anchor.y, false, false);
    return;
  }
  holdFire(turn.context);
  const memory = botMemory(hero);
  // A new step needs an idle hero and a due time. The next time is stored before the step is
  // taken, so there is at most one step in each period.
  if (canMove && hero.moveWaypoints.length === 0 && now >= memory._zonePatrolAt) {
    memory._zonePatrolAt = now + loopPeriod(ZONE_PACE, hero.id);
    takeStep(turn, loopPoint(turn, anchor, loopStep(ZONE_PACE, hero.id, now), ZONE_STEP), LEAST_STEP);
  }
  telemetry.incHero(hero.id, 'visionHoldTicks');
}

const SMITE_HEALTH = 0.28;
const SMITE_SOON_SEC = 1;
const TURN_RADIUS = 1050;
const TURN_PIT_RADIUS = 1350;

/**
 * The team prefers to kill the enemies first, but does not leave a monster that can soon be finished with
 * Smite.
 */
function turnOnEnemies(turn: BrainTurn, anchor: Vec2, monster: Unit | undefined): boolean {
  const { context, plan, focusTarget } = turn;
  const { hero } = context;
  // Without a visible monster, no Smite can be pending and the team is free to turn.
  if (!plan.bossTurnOnEnemy || !focusTarget || (monster && isSmitePending(turn, monster))) return false;
  if (dist(hero.x, hero.y, focusTarget.x, focusTarget.y) > TURN_RADIUS) return false;
  // The first radius limits the hero's own way to the enemy. This one keeps the enemy from luring
  // heroes away from the pit.
  if (dist(anchor.x, anchor.y, focusTarget.x, focusTarget.y) > TURN_PIT_RADIUS) return false;
  fightHero(turn, focusTarget);
  return true;
}

function isSmitePending({ context: { hero, role } }: BrainTurn, { hp, stats }: Unit): boolean {
  // With 10000 maximum health, the monster must be at 2800 or less.
  if (role !== 'jungle' || hp > SMITE_HEALTH * stats.maxHp) return false;
  // A Smite that is ready within a second counts as well. A hero without a spell list has none
  // pending.
  return (
    hero.spells?.some(
      ({ spellId, cooldownRemaining }) => spellId === 's_smite' && cooldownRemaining <= SMITE_SOON_SEC,
    ) ?? false
  );
}

// ---------------------------------------------------------------- the monster

const TOUCHING = 40;

function fightMonster(turn: BrainTurn, anchor: Vec2, monster: Unit): void {
  const { context, canMove } = turn;
  const { world, hero, team, moveTo, attackUnit } = context;
  const wall = world.navGrid.raycastWall(
    hero.x,
    hero.y,
    monster.x,
    monster.y,
    team,
    'none',
    hero.terrainRadius,
  );
  // For a monster close to the pit's wall, this check fails even for heroes next to it.
  if (wall.hit && !isWithin(hero, monster, hero.radius + monster.radius + TOUCHING)) {
    // Attacking through the wall is ruled out, so the hero walks around it first.
    if (canMove) moveTo(monster.x, monster.y, true);
    return;
  }
  // Measured at the anchor, not at the hero. The list of allies contains the hero too, so a lone
  // hero at the pit gives 1.
  const gathered = countWithin(context.allies, anchor, GATHER_RADIUS);
  if (isTooSoon(turn, anchor, monster, gathered)) {
    waitForTeam(turn, anchor);
    return;
  }
  // During a wind-up the hero keeps its place and goes straight on to the attack.
  const place = canMove && !isWindingUp(turn) ? pickPlace(turn, anchor, monster, gathered) : undefined;
  if (place) {
    moveTo(place.x, place.y, true);
    return;
  }
  // The result is not used: the attack order follows whether or not a skill was cast.
  tryCombo({ ...combatContextOf(context, monster, alwaysHappens), humanAllyIds: undefined });
  attackUnit(monster.id);
}

const GATHER_RADIUS = 1250;
const UNTOUCHED = 0.96;
const PARTY = { big: 3, small: 2 };
const ENEMY_RADIUS = 1300;
const LONE_JUNGLER = { level: 4, watchedLevel: 5, health: 0.58 };
const LONE_HERO = { level: 7, health: 0.72 };

/** An untouched monster waits for the team, unless the hero can begin alone. */
function isTooSoon(turn: BrainTurn, anchor: Vec2, monster: Unit, gathered: number): boolean {
  const isBig = isBigMonster(monster);
  // A small team must not wait for heroes it does not have: with two allies in the list, two are
  // enough even for a big monster.
  const needed = Math.min(isBig ? PARTY.big : PARTY.small, turn.context.allies.length);
  // Below 96% of its health the fight has begun, and everyone joins in regardless of numbers.
  if (monster.hp < UNTOUCHED * monster.stats.maxHp || gathered >= needed) return false;
  // Big monsters are never begun alone, whatever the hero's level.
  return isBig || !beginsAlone(turn, anchor, monster);
}

function beginsAlone({ context, health }: BrainTurn, anchor: Vec2, monster: Unit): boolean {
  const { hero, role, visibleEnemies } = context;
  if (role === 'jungle') {
    // Any visible enemy within 1300 of the anchor raises the required level from 4 to 5. The
    // required health stays at 58%.
    const isWatched = countWithin(visibleEnemies, anchor, ENEMY_RADIUS) > 0;
    const { level, watchedLevel } = LONE_JUNGLER;
    return hero.level >= (isWatched ? watchedLevel : level) && health >= LONE_JUNGLER.health;
  }
  // Most others would die at it, whatever their level.
  return hero.level >= LONE_HERO.level && health >= LONE_HERO.health && canTakeEpicMonster(monster, [hero]);
}

function isBigMonster({ monsterData }: Unit): boolean {
  return monsterData?.monsterType === 'baron' || monsterData?.monsterType === 'elder_dragon';
}

const WAIT_CONTACT = 750;
const CAMP_RADIUS = 1850;
const AT_PIT = 420;

function waitForTeam(turn: BrainTurn, anchor: Vec2): void {
  const { context, focusTarget, canMove } = turn;
  const { world, hero, role, team, moveTo } = context;
  // An enemy in direct contact comes before one who fights an ally further away.
  const isMet = focusTarget && dist(hero.x, hero.y, focusTarget.x, focusTarget.y) <= WAIT_CONTACT;
  const enemy = isMet ? focusTarget : findAttackerOfTeam(turn);
  if (enemy) {
    fightHero(turn, enemy);
    return;
  }
  const hasCamp = role === 'jungle' && hasVisibleCampNear(world, team, hero.x, hero.y, CAMP_RADIUS);
  // A jungler uses the waiting time for a nearby camp. If the routine finds nothing to do, he goes
  // to the anchor like the others.
  if (hasCamp && runJungleRoutine(context)) return;
  // Within 420 no new move order is given, so that waiting heroes do not crowd onto the same spot.
  if (canMove && dist(hero.x, hero.y, anchor.x, anchor.y) > AT_PIT) moveTo(anchor.x, anchor.y);
}

const HELP = { range: 1500, sec: 2.5 };

/** An enemy who fights an ally nearby. Without help, the team may never arrive. */
function findAttackerOfTeam({ context, now }: BrainTurn): Unit | undefined {
  const { hero, allies, visibleEnemies } = context;
  // The first match in the list decides. If the enemy nearest to that ally is too far from the
  // hero, no other ally is tried.
  const ally = allies.find(
    (ally) =>
      ally !== hero && now - ally.lastHeroDamageTakenAt <= HELP.sec && isWithin(ally, hero, HELP.range),
  );
  const enemy = ally && findNearest(visibleEnemies, ally);
  return enemy && isWithin(enemy, hero, HELP.range) ? enemy : undefined;
}

// ---------------------------------------------------------------- position at the monster

const PLACING_SKILL = 0.55;
const BARON_PLACING_SKILL = 0.65;
const AT_CENTRE = 0.0001;
const LEAST_COOLDOWN = 0.15;
const BEHIND_PIONEER = 85;
const NEAR_PIT = 680;

/**
 * Behind the pioneer when its weak spot is exposed, and outside the area that the baron attacks; undefined
 * if the current position is good.
 */
function pickPlace(turn: BrainTurn, anchor: Vec2, monster: Unit, gathered: number): Vec2 | undefined {
  const { context, now, health } = turn;
  const { world, hero, team, tier } = context;
  if (tier.objectiveSetupSkill < PLACING_SKILL) return undefined;
  const status = getEpicMonsterStatus(monster, now);
  const distance = dist(hero.x, hero.y, monster.x, monster.y);
  const aheadX = cos(monster.facing);
  const aheadY = sin(monster.facing);
  const isAtCentre = distance < AT_CENTRE;
  // Cosine of the angle between the monster's view and the hero: 1 in front, 0 beside it, -1
  // behind. At the centre there is no angle, and 0 avoids a division by zero.
  const facing = isAtCentre ? 0 : ((hero.x - monster.x) * aheadX + (hero.y - monster.y) * aheadY) / distance;

  if (status?.monsterType === 'pioneer' && status.eyeOpen) {
    // Already far enough behind the monster, so moving would only cost attacks.
    if (!isAtCentre && facing < -0.35) return undefined;
    // With no ally at the pit, an attack that is ready or nearly ready comes before the walk.
    if (gathered < 2 && hero.autoAttack.cooldownRemaining <= LEAST_COOLDOWN) return undefined;
    const behind = monster.radius + hero.radius + BEHIND_PIONEER;
    const x = monster.x - aheadX * behind;
    const y = monster.y - aheadY * behind;
    // The monster can face so that its back points out of the pit. The hero does not follow that
    // far from the anchor.
    if (distSq(x, y, anchor.x, anchor.y) > NEAR_PIT * NEAR_PIT) return undefined;
    // The place must be walkable and have a clear line to the monster, or the next turn would send
    // the hero around the wall.
    const isFree =
      world.navGrid.isWalkable(x, y, team) &&
      !world.navGrid.raycastWall(x, y, monster.x, monster.y, team, 'none', hero.terrainRadius).hit;
    return isFree ? { x, y } : undefined;
  }

  // From here on only the baron matters, and it needs more skill than the pioneer.
  if (status?.monsterType !== 'baron' || tier.objectiveSetupSkill < BARON_PLACING_SKILL) return undefined;
  if (facing < -0.3 && distance <= 500) {
    // Away from its tail.
    const x = monster.x + 320 * aheadX - 180 * aheadY;
    // Ahead of the baron and to one side. If it faces along the x axis, the goal is 320 further in
    // x and 180 in y. There the facing value is about 0.87, so the rule does not apply again.
    const y = monster.y + 320 * aheadY + 180 * aheadX;
    if (world.navGrid.isWalkable(x, y, team)) return { x, y };
  }
  const gaze = findBuffByKey(hero, 'baron_gaze');
  // The hero steps out only if all conditions hold: at least three stacks, the baron's attention,
  // another ally at the pit and health below 65%.
  const mustStepOut =
    (gaze?.stacks ?? 0) >= 3 && status.aggroTargetId === hero.id && gathered >= 2 && health < 0.65;
  // Keeps the hero's side of the baron and sets the distance to 640, so the way out does not lead
  // past it.
  return mustStepOut ? pointTowards(monster, hero, 640) : undefined;
}

// ---------------------------------------------------------------- approaching the monster

const STAGING_FROM = 900;
const STAGING_TO = 1650;
const STAGING_ENEMY_RADIUS = 1350;
const ESCORT_RADIUS = 1050;
const ARRIVAL_RADIUS = 3600;
const STAGING_DISTANCE = 1250;

/** Does not walk into the enemy team alone while allies are on their way. */
function approach(turn: BrainTurn, anchor: Vec2, distance: number): void {
  const { context, canMove } = turn;
  if (!canMove || isWindingUp(turn)) return;
  const { world, hero, team, allies, visibleEnemies, moveTo } = context;
  // The hero itself is in the count of its escort, so at most 1 means that nobody is with it.
  // Closer than 900 it no longer turns back, and beyond 1650 it is not yet near enough to need to
  // wait.
  const mustWait =
    distance >= STAGING_FROM &&
    distance <= STAGING_TO &&
    countWithin(visibleEnemies, anchor, STAGING_ENEMY_RADIUS) >= 2 &&
    countWithin(allies, hero, ESCORT_RADIUS) <= 1 &&
    countWithin(allies, anchor, ARRIVAL_RADIUS) >= 3;
  if (mustWait) {
    // The staging point is 1250 from the anchor, inside the band from 900 to 1650, so a hero who
    // has arrived there keeps waiting as long as the other conditions hold.
    const { x, y } = pointTowards(anchor, world.map.fountain[team], STAGING_DISTANCE);
    moveTo(x, y);
  } else {
    moveWithAntiFacecheck(context, anchor.x, anchor.y, false, false);
  }
}
