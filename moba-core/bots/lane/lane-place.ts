import { botMemory } from '#core/bots/awareness/bot-memory';
import { findNearest } from '#core/bots/awareness/heroes-around';
import { estimateLaneGankDirection } from '#core/bots/awareness/jungler-tracking';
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

/** Where a laner stands: behind its own wave, ready for the next creep, and never quite still. */

// ---------------------------------------------------------------- under attack

const STEP = 240;
/** Share of its health that a laner lets minions take in a second. */
const BEARABLE = 0.025;
const NEEDLESS = 0.008;
const OUT_OF_REACH = 30;

/** Minions hurt early on: a laner whom they have turned on walks out of their reach until they let go. */
export function stepOutOfMinions(context: BotActionContext, view: WaveView): boolean {
  const { hero } = context;
  let damage = 0;
  for (const minion of view.enemies) {
    if (minion.autoAttack.targetId === hero.id && isInReachOf(minion, hero, OUT_OF_REACH)) {
      damage += minionAttackDamage(minion, hero) * minion.stats.as;
    }
  }
  // Own minions take the blows over as soon as the hero is gone.
  if (damage < (view.cover > 0 ? NEEDLESS : BEARABLE) * hero.hp) return false;
  stepBack(context, view);
  return true;
}

const SIGHT = 260;

/**
 * Without own minions before it or a turret over it, a laner is what the wave would attack: it lets the wave come, and
 * its own one catch up.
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

/** A ranged laner whom a melee opponent has got at takes its distance before it does anything about it. */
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

/** A step that is begun is finished. */
export function isSteppingBack({ world, hero }: BotActionContext): boolean {
  return world.timeSec < botMemory(hero)._stepBackUntil && hero.moveWaypoints.length > 0;
}

function isInReachOf(minion: Unit, hero: Unit, margin: number): boolean {
  const reach = minion.stats.range + minion.radius + hero.radius + margin;
  return distSq(minion.x, minion.y, hero.x, hero.y) <= reach * reach;
}

// ---------------------------------------------------------------- the place

/** Creeps that fall within this time are worth going for. */
const MELEE_LOOKAHEAD_SEC = 1.1;
const RANGED_LOOKAHEAD_SEC = 2.5;
const POISED_SEC = 0.7;
const INSIDE_REACH = 50;
const AT_PLACE = 70;
const BEFORE_TURRET = 120;
const BEFORE_BULLY = { melee: 680, ranged: 880 };
const FAR_SIDE = 110;

export function takePlace(context: BotActionContext, view: WaveView, { next }: LastHits): void {
  const { hero, moveTo } = context;
  const lookaheadSec = hero.stats.rangeType === 'melee' ? MELEE_LOOKAHEAD_SEC : RANGED_LOOKAHEAD_SEC;
  const isSoon = next !== undefined && next.ripeSec - next.walkSec <= lookaheadSec;
  if (isSoon && next.walkSec === 0 && next.ripeSec <= next.landSec + POISED_SEC) {
    // A step now could cost the creep.
    standStill(context);
    return;
  }
  if (isSoon) placeBefore(hero, view, next.minion, reachOn(hero, next.minion));
  else placeInWaiting(context, view);
  const { x, y } = place;
  if (!isWithin(hero, place, AT_PLACE) || (isSoon && next.walkSec > 0)) {
    if (!isOnWay(hero, x, y)) moveTo(x, y, true);
  } else {
    holdFire(context);
    paceLaneIdle(context, view.front.x, view.front.y);
  }
}

/** Where the laner wants to stand; reused by every call. */
const place: Vec2 = { x: 0, y: 0 };

function reachOn({ stats, radius }: Unit, minion: Unit): number {
  return stats.range + radius + minion.radius - INSIDE_REACH;
}

/** Half straight back from the unit, half the way from which the hero comes. */
function placeBefore(hero: Unit, { backX, backY }: WaveView, unit: Unit, distance: number): void {
  const gap = Math.max(1, dist(hero.x, hero.y, unit.x, unit.y));
  const dx = backX + (hero.x - unit.x) / gap;
  const dy = backY + (hero.y - unit.y) / gap;
  const length = Math.max(0.001, Math.sqrt(dx * dx + dy * dy));
  place.x = unit.x + (dx / length) * distance;
  place.y = unit.y + (dy / length) * distance;
}

/** Behind the wave, on the side away from a gank, and out of the reach of a turret or a stronger opponent. */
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

/** A hurt laner waits for its creeps farther back, as long as a healthier enemy is about. */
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
/** Without own minions before it a laner keeps out of the enemy's sight. */
const WITHOUT_WAVE = 720;
const SHARE_OF_REACH = 0.7;

/** Close enough behind the own minions to step up for any creep of the wave. */
function idleDistance({ cover, turret }: WaveView, reach: number): number {
  // The turret takes the archers in the back as quickly as the front.
  if (turret) return BEHIND_COVER;
  if (cover >= COVER) return Math.max(BEHIND_COVER, SHARE_OF_REACH * reach);
  return Math.max(cover > 0 ? BEHIND_FRONT : WITHOUT_WAVE, reach);
}

const SAME_PLACE = 60;

/** The minions are always on the move: their laner does not take a new way for every step of theirs. */
function isOnWay({ moveWaypoints, autoAttack }: Unit, x: number, y: number): boolean {
  const goal = moveWaypoints[moveWaypoints.length - 1];
  return (
    goal !== undefined &&
    autoAttack.targetId === null &&
    distSq(goal.x, goal.y, x, y) <= SAME_PLACE * SAME_PLACE
  );
}

// ---------------------------------------------------------------- while it waits there

const LEAST_PAUSE_SEC = 1.05;
/** Laners do not dance in step. */
const PAUSE_PER_RHYTHM_SEC = 0.08;
const RHYTHMS = 5;

const ACROSS = 115;
const BACK = 15;
const LEAST_STEP = 48;

/** Lets an idle laner sidestep across the lane at a steady rhythm; the anchor's way home tells what is across. */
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
