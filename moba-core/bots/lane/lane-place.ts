import { botMemory } from '#core/bots/awareness/bot-memory';
import { findNearest } from '#core/bots/awareness/enemies/heroes-around';
import { estimateLaneGankDirection } from '#core/bots/awareness/enemies/jungler-tracking';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import { minionAttackDamage } from '#core/bots/fight/attack-damage';
import type { LastHits } from '#core/bots/lane/last-hit-choice';
import { isUnderEnemyTurret, type WaveView } from '#core/bots/lane/wave-view';
import { holdFire, standStill } from '#core/bots/movement/standing';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import { dist, distSq, isWithin } from '#core/kernel/geometry';
import { turretReachWithMargin } from '#core/lanes/structures/turret-reach';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** Where a laner stands: behind its own wave, ready for the next last hit, with small movements. */

// ---------------------------------------------------------------- under attack

const STEP = 240;
/** Share of maximum health per second that a laner accepts as damage from minions. */
const BEARABLE = 0.025;
const NEEDLESS = 0.008;
const OUT_OF_REACH = 30;

/**
 * Minions are dangerous early in the match: a laner attacked by them moves out of their range until they
 * stop.
 */
export function stepOutOfMinions(context: BotActionContext, view: WaveView): boolean {
  const { hero } = context;
  let damage = 0;
  for (const minion of view.enemies) {
    if (minion.autoAttack.targetId === hero.id && isInReachOf(minion, hero, OUT_OF_REACH)) {
      damage += minionAttackDamage(minion, hero) * minion.stats.as;
    }
  }
  // With allied minions nearby, enemy minions change their target as soon as the hero leaves.
  if (damage < (view.cover > 0 ? NEEDLESS : BEARABLE) * hero.hp) return false;
  stepBack(context, view);
  return true;
}

const SIGHT = 260;

/**
 * Without allied minions in front or a turret behind, the enemy wave would attack the hero. It moves back
 * until its own wave arrives.
 */
export function giveWay(context: BotActionContext, view: WaveView): boolean {
  if (view.cover > 0 || view.turret) return false;
  const { hero } = context;
  let damage = 0;
  for (const minion of view.enemies) {
    if (isInReachOf(minion, hero, SIGHT)) damage += minionAttackDamage(minion, hero) * minion.stats.as;
  }
  if (damage < BEARABLE * hero.hp) return false;
  stepBack(context, view);
  return true;
}

const BRAWL = { margin: 180, hitSec: 1.5 };

/** A ranged laner attacked by a melee opponent first moves away before it fights back. */
export function stepOutOfBrawl(context: BotActionContext, view: WaveView): boolean {
  const { world, hero, visibleEnemies } = context;
  if (hero.stats.rangeType !== 'ranged' || world.timeSec - hero.lastHeroDamageTakenAt > BRAWL.hitSec)
    return false;
  const enemy = findNearest(visibleEnemies, hero);
  if (enemy?.stats.rangeType !== 'melee' || !isWithin(hero, enemy, enemy.stats.range + BRAWL.margin))
    return false;
  stepBack(context, view);
  return true;
}

const STEP_SEC = 0.55;

function stepBack({ world, hero, moveTo }: BotActionContext, { backX, backY }: WaveView): void {
  botMemory(hero)._stepBackUntil = world.timeSec + STEP_SEC;
  moveTo(hero.x + backX * STEP, hero.y + backY * STEP, true);
}

/** Whether a step back is still in progress; it is always completed. */
export function isSteppingBack({ world, hero }: BotActionContext): boolean {
  return world.timeSec < botMemory(hero)._stepBackUntil && hero.moveWaypoints.length > 0;
}

function isInReachOf(minion: Unit, hero: Unit, margin: number): boolean {
  const reach = minion.stats.range + minion.radius + hero.radius + margin;
  return distSq(minion.x, minion.y, hero.x, hero.y) <= reach * reach;
}

// ---------------------------------------------------------------- the place

/** Minions that can be killed within this time are worth approaching. */
const MELEE_LOOKAHEAD_SEC = 1.1;
const RANGED_LOOKAHEAD_SEC = 2.5;
const POISED_SEC = 0.7;
const INSIDE_REACH = 50;
const AT_PLACE = 70;
/** A laner with nothing to do soon may be as far from its place as its idle steps lead. */
const AROUND_PLACE = 130;
const BEFORE_TURRET = 120;
const BEFORE_BULLY = { melee: 680, ranged: 880 };
const FAR_SIDE = 110;

export function takePlace(context: BotActionContext, view: WaveView, { next }: LastHits): void {
  const { hero, moveTo } = context;
  const lookaheadSec = hero.stats.rangeType === 'melee' ? MELEE_LOOKAHEAD_SEC : RANGED_LOOKAHEAD_SEC;
  const isSoon = next !== undefined && next.ripeSec - next.walkSec <= lookaheadSec;
  if (isSoon && next.walkSec === 0 && next.ripeSec <= next.landSec + POISED_SEC) {
    // Moving now could cost the last hit.
    standStill(context);
    return;
  }
  if (isSoon) placeBefore(hero, view, next.minion, reachOn(hero, next.minion));
  else placeInWaiting(context, view);
  const { x, y } = place;
  if (!isWithin(hero, place, isSoon ? AT_PLACE : AROUND_PLACE) || (isSoon && next.walkSec > 0)) {
    if (isOnWay(hero, x, y)) return;
    if (hasJustSteppedBack(context) && (x - hero.x) * view.backX + (y - hero.y) * view.backY < 0) return;
    moveTo(x, y, true);
  } else {
    holdFire(context);
    paceLaneIdle(context, view.front.x, view.front.y);
  }
}

/** The desired position; reused by every call. */
const place: Vec2 = { x: 0, y: 0 };

function reachOn({ stats, radius }: Unit, minion: Unit): number {
  return stats.range + radius + minion.radius - INSIDE_REACH;
}

/** A point between the direction back along the lane and the direction from which the hero comes. */
function placeBefore(hero: Unit, { backX, backY }: WaveView, unit: Unit, distance: number): void {
  const gap = Math.max(1, dist(hero.x, hero.y, unit.x, unit.y));
  const dx = backX + (hero.x - unit.x) / gap;
  const dy = backY + (hero.y - unit.y) / gap;
  const length = Math.max(0.001, Math.sqrt(dx * dx + dy * dy));
  place.x = unit.x + (dx / length) * distance;
  place.y = unit.y + (dy / length) * distance;
}

/**
 * A position behind the wave, away from a possible gank and out of range of turrets and stronger opponents.
 */
function placeInWaiting(context: BotActionContext, view: WaveView): void {
  const { world, hero, team, lane, tactical } = context;
  const { front, enemyTurret, bully } = view;
  const reach = hero.stats.rangeType === 'melee' ? 0 : reachOn(hero, front);
  placeBefore(hero, view, front, idleDistance(view, reach) + waryDistance(context));
  const gank = estimateLaneGankDirection(world, hero, team, lane, tactical);
  if (gank) {
    place.x += gank.dx * FAR_SIDE;
    place.y += gank.dy * FAR_SIDE;
  }
  if (bully) {
    const respect = BEFORE_BULLY[bully.stats.rangeType];
    if (isWithin(bully, place, respect)) placeBefore(hero, view, bully, respect);
  }
  if (enemyTurret && isUnderEnemyTurret(view, hero, place.x, place.y)) {
    placeBefore(hero, view, enemyTurret, turretReachWithMargin(enemyTurret, hero.radius, BEFORE_TURRET));
  }
}

const WARY_HEALTH = 0.75;
const WARY_DISTANCE = 1200;
const WARY_RADIUS = 1500;

/** An injured laner waits farther back while a healthier enemy is nearby. */
function waryDistance({ hero, tier, visibleEnemies }: BotActionContext): number {
  const health = healthRatio(hero);
  for (const enemy of visibleEnemies) {
    if (healthRatio(enemy) <= health || !isWithin(hero, enemy, WARY_RADIUS)) continue;
    return Math.max(0, WARY_HEALTH - health) * WARY_DISTANCE * tier.retreatCaution;
  }
  return 0;
}

const COVER = 3;
const BEHIND_COVER = 260;
const BEHIND_FRONT = 380;
/** Distance kept from enemies while there are no allied minions in front. */
const WITHOUT_WAVE = 720;
const SHARE_OF_REACH = 0.7;

/** Close enough to the allied minions to reach every enemy minion of the wave. */
function idleDistance({ cover, turret }: WaveView, reach: number): number {
  // Under an own turret, minions at the back die as quickly as those in front.
  if (turret) return BEHIND_COVER;
  if (cover >= COVER) return Math.max(BEHIND_COVER, SHARE_OF_REACH * reach);
  return Math.max(cover > 0 ? BEHIND_FRONT : WITHOUT_WAVE, reach);
}

const SAME_PLACE = 60;

/** Minions move constantly, so the path is not changed for every small step of theirs. */
function isOnWay({ moveWaypoints, autoAttack }: Unit, x: number, y: number): boolean {
  const goal = moveWaypoints[moveWaypoints.length - 1];
  return (
    goal !== undefined &&
    autoAttack.targetId === null &&
    distSq(goal.x, goal.y, x, y) <= SAME_PLACE * SAME_PLACE
  );
}

const LET_GO_SEC = 0.7;

/** Minions need a moment to let go of a hero who has left them. Going back at once would draw them again. */
function hasJustSteppedBack({ world, hero }: BotActionContext): boolean {
  return world.timeSec < botMemory(hero)._stepBackUntil + LET_GO_SEC;
}

// ---------------------------------------------------------------- movement while waiting

const LEAST_PAUSE_SEC = 1.05;
/** Different pauses, so that laners do not move in unison. */
const PAUSE_PER_RHYTHM_SEC = 0.08;
const RHYTHMS = 5;

const ACROSS = 115;
const BACK = 15;
const LEAST_STEP = 48;

/**
 * Moves an idle laner sideways at regular intervals; the direction home determines which way is sideways.
 */
function paceLaneIdle(context: BotActionContext, anchorX: number, anchorY: number): void {
  const { world, hero, team, moveTo } = context;
  const memory = botMemory(hero);
  if (hero.autoAttack.phase !== 'idle' || hero.moveWaypoints.length > 0 || hero.channelState) return;
  if (world.timeSec < memory._wavePaceAt) return;
  memory._wavePaceAt = world.timeSec + LEAST_PAUSE_SEC + PAUSE_PER_RHYTHM_SEC * ((hero.id * 13) % RHYTHMS);
  const side = memory._wavePaceSide >= 0 ? -1 : 1;
  memory._wavePaceSide = side;

  const home = world.map.fountain[team];
  const dx = home.x - anchorX;
  const dy = home.y - anchorY;
  const length = Math.max(1, Math.sqrt(dx * dx + dy * dy));
  const backX = dx / length;
  const backY = dy / length;
  const { x, y } = world.navGrid.clampToWalkable(
    hero.x - side * backY * ACROSS + backX * BACK,
    hero.y + side * backX * ACROSS + backY * BACK,
    team,
  );
  if (distSq(hero.x, hero.y, x, y) < LEAST_STEP * LEAST_STEP) return;
  if (!context.isUnsafeUnderEnemyTurret(x, y)) moveTo(x, y, true);
}
