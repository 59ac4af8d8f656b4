/*
 * Keeps a record of the living heroes in sight and derives from it who deserves a shot and where a
 * hero is heading. watchHeroes writes the shared director state and the other functions read it,
 * so it has to run before them in a frame. The filters build on each other: first alive and
 * visible, then away from a quiet home fountain, then not in an undisturbed recall.
 */
import { type DirectorState, SCENE_REACH } from '#client/director/director-state';
import { easeToward } from '#client/platform/easing';
import { clamp01, distanceBetween, isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { WireCcFlags } from '#shared/wire/wire-enums';

const FOUNTAIN_THREAT = 3000;
const RECALL_THREAT = 1400;
/** A longer step is a blink and does not count as movement. */
const LONGEST_STEP = 300;
const MOTION_RATE = 5;
const FORGOTTEN_SEC = 2;

/** Called every frame: tracks the visible living heroes and their movement. Allocates nothing. */
export function watchHeroes(state: DirectorState, units: readonly InterpolatedUnit[], dtSec: number): void {
  const { lastAliveHeroes, fallenHeroIds, heroMotion, lastSeenHeroSec, playheadSec } = state;
  lastAliveHeroes.length = 0;
  for (const unit of units) {
    if (unit.kind !== 'hero') continue;
    const { id, x, y } = unit;
    if (unit.alive) fallenHeroIds.delete(id);
    else if (!fallenHeroIds.has(id)) {
      // The set makes a death count once, however many frames the dead hero stays in the list.
      // Coming back to life removes the id, so the next death counts again.
      fallenHeroIds.add(id);
      state.lastFall = { x, y, timeSec: playheadSec };
    }
    if (!unit.alive || !unit.visible) continue;
    const motion = heroMotion.get(id);
    if (!motion || playheadSec - lastSeenHeroSec.get(id)! > FORGOTTEN_SEC)
      heroMotion.set(id, { x, y, vx: 0, vy: 0 });
    else if (dtSec > 0) {
      // A blink leaves the old velocity alone, but the position below is updated anyway, so the
      // next step is measured from the landing point.
      if (isWithin(motion, unit, LONGEST_STEP)) {
        motion.vx = easeToward(motion.vx, (x - motion.x) / dtSec, MOTION_RATE, dtSec);
        motion.vy = easeToward(motion.vy, (y - motion.y) / dtSec, MOTION_RATE, dtSec);
      }
      motion.x = x;
      motion.y = y;
    }
    lastSeenHeroSec.set(id, playheadSec);
    lastAliveHeroes.push(unit);
  }
}

export function isSafeInOwnFountain(state: DirectorState, hero: InterpolatedUnit): boolean {
  const fountain = state.map.fountain[hero.team === 'blue' ? 'blue' : 'red'];
  return isWithin(hero, fountain, SCENE_REACH) && !hasEnemyNear(state, hero, fountain, FOUNTAIN_THREAT);
}

function isQuietRecall(state: DirectorState, hero: InterpolatedUnit): boolean {
  const isRecalling = hero.channelKind === 'recall' || (hero.ccFlags & WireCcFlags.RECALLING) !== 0;
  return isRecalling && !hasEnemyNear(state, hero, hero, RECALL_THREAT);
}

function hasEnemyNear(state: DirectorState, { team }: InterpolatedUnit, place: Vec2, reach: number): boolean {
  // The list holds visible heroes only, so an enemy in the fog does not count as near.
  return state.lastAliveHeroes.some((other) => other.team !== team && isWithin(other, place, reach));
}

export function heroesInPlay(state: DirectorState): InterpolatedUnit[] {
  return state.lastAliveHeroes.filter((hero) => !isSafeInOwnFountain(state, hero));
}

/** Heroes who are alive and not recalling. */
export function heroesWorthWatching(state: DirectorState): InterpolatedUnit[] {
  // A recalling hero stays in the list while a visible enemy is within RECALL_THREAT.
  return heroesInPlay(state).filter((hero) => !isQuietRecall(state, hero));
}

/** The preferred hero if close enough and worth showing, or else the nearest one that is. */
export function findLocalHeroNear(
  state: DirectorState,
  place: Vec2,
  radius: number,
  preferredId: number | null = null,
): InterpolatedUnit | undefined {
  let nearest: InterpolatedUnit | undefined;
  for (const hero of heroesWorthWatching(state)) {
    if (!isWithin(hero, place, radius)) continue;
    if (hero.id === preferredId) return hero;
    if (!nearest || distanceBetween(hero, place) <= distanceBetween(nearest, place)) nearest = hero;
  }
  return nearest;
}

export function velocityOf(state: DirectorState, heroId: number | null): { vx: number; vy: number } {
  return state.heroMotion.get(heroId ?? 0) ?? STANDING;
}

/**
 * One object shared by all callers whose hero has no record, so they must not write to it.
 */
const STANDING = { vx: 0, vy: 0 };

/** The position of a hero in a moment. Small steps do not count. */
export function aheadOf(
  state: DirectorState,
  hero: InterpolatedUnit,
  lead: { sec: number; most: number },
): Vec2 {
  const { vx, vy } = velocityOf(state, hero.id);
  const speed = Math.hypot(vx, vy);
  const length = speed * lead.sec;
  // At speed 100 and 0.22 s the length is 22, of which 12/50 counts: 5.28 units. At 300 it is 66
  // and counts in full. Lengths up to 10 give 0, which also avoids dividing by a speed of zero.
  const scale = length <= 10 ? 0 : Math.min(lead.most, length * clamp01((length - 10) / 50)) / speed;
  return { x: hero.x + vx * scale, y: hero.y + vy * scale };
}
