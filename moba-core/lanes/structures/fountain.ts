/*
 * Computes fountain healing and the fountain laser, both driven from outside by match time.
 * Healing is stateless and gives a fixed portion per call, so the caller must keep the interval.
 * The laser keeps a state per team: each tick it refreshes the entry times of intruders, keeps or
 * replaces its target, and hits when its pause is over. One validity test serves both the intruder
 * list and the target choice, so the two agree on who is inside.
 */
import { applyDamage } from '#core/combat/damage/apply-damage';
import { applyHeal } from '#core/combat/heals-and-shields';
import type { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import { LANE_CONFIG } from '#core/lanes/lane-config';
import { getFountainRadius } from '#core/map/fountain';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import { PLAY_TEAMS, TIME_SLACK } from '#core/model/basics';
import { isTargetable } from '#core/model/crowd-control';
import type { MapLayout } from '#core/model/map-layout';
import type { UnitLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { DamageCtx } from '#core/model/world-contexts';

/**
 * A team's fountain heals its heroes, and its laser damages intruders, starting with the one who has been
 * there longest.
 */

export const FOUNTAIN_HEAL_SEC = 0.25;
const { range: HEAL_RADIUS, healPctPerSec, manaPctPerSec, laserDps, laserTickSec } = LANE_CONFIG.fountain;
/**
 * Damage of one hit. Because it is derived from the interval, changing `laserTickSec` leaves the
 * damage per second as it is.
 */
const LASER_DAMAGE = laserDps * laserTickSec;
/**
 * Widens the grid query, since a unit counts as inside when its edge, not its centre, reaches the
 * range.
 */
const LASER_SEARCH_MARGIN = 220;
/**
 * Far enough in the past that the first intruder is hit without a pause, even at time 0.
 */
const LONG_AGO = -999;

export interface FountainObeliskState {
  currentTargetId: number | null;
  lastAttackTime: number;
  /** Time at which each intruder entered the fountain. */
  inRangeSince: Map<number, number>;
}

export function createFountainObelisk(): FountainObeliskState {
  return { currentTargetId: null, lastAttackTime: LONG_AGO, inRangeSince: new Map() };
}

/** Applies one round of healing to heroes at their own fountain. */
export function healAtFountains(map: MapLayout, timeSec: number, units: readonly Unit[]): void {
  for (const team of PLAY_TEAMS) {
    const { x, y } = map.fountain[team];
    for (let i = 0; i < units.length; i++) {
      const hero = units[i]!;
      if (hero.kind !== 'hero' || !hero.alive || hero.team !== team) continue;
      const dx = hero.x - x;
      const dy = hero.y - y;
      // Measured to the hero's centre, unlike the laser, which adds the unit's radius.
      if (dx * dx + dy * dy > HEAL_RADIUS * HEAL_RADIUS) continue;
      const { maxHp, maxMp } = hero.stats;
      applyHeal(null, hero, healPctPerSec * FOUNTAIN_HEAL_SEC * maxHp, timeSec, IGNORING_WOUNDS);
      // Heroes with another resource get health only.
      if (hero.resourceType === 'mana') {
        hero.mp = Math.min(maxMp, hero.mp + manaPctPerSec * FOUNTAIN_HEAL_SEC * maxMp);
      }
    }
  }
}

/**
 * One shared object, so that healing need not create one for each hero.
 */
const IGNORING_WOUNDS = { ignoreGrievous: true };

/** Whether a fountain's laser may burn the unit. */
export function isValidFountainTarget(
  team: PlayTeam,
  fountain: Vec2,
  range: number,
  unit: Unit | null | undefined,
): unit is Unit {
  if (!unit || !isTargetable(unit) || unit.team === team || unit.team === 'neutral') return false;
  if (unit.kind !== 'hero' && unit.kind !== 'minion' && unit.kind !== 'summon') return false;
  if (unit.summonData?.isTrap || unit.customState.isTrainingDummy) return false;
  const dx = unit.x - fountain.x;
  const dy = unit.y - fountain.y;
  // With a range of 1000 and a radius of 65, a centre up to 1065 away is inside, the edge
  // included.
  const reach = range + unit.radius;
  return dx * dx + dy * dy <= reach * reach;
}

/** Lists reused every tick. */
export interface FountainScratch {
  found: Unit[];
  seenIds: Set<number>;
}

/** One tick of one fountain's laser. */
export function stepFountainLaser(
  team: PlayTeam,
  state: FountainObeliskState,
  map: MapLayout,
  timeSec: number,
  units: readonly Unit[],
  damageCtx: DamageCtx,
  getUnit: UnitLookup,
  scratch: FountainScratch,
  spatialHash?: SpatialHashGrid,
): void {
  const fountain = map.fountain[team];
  const range = getFountainRadius(map);
  // Must come first: the choice of a target below reads the entry times and would otherwise miss
  // those who arrived this tick.
  noteIntruders(team, state, fountain, range, timeSec, units, scratch, spatialHash);
  let target = state.currentTargetId === null ? undefined : getUnit(state.currentTargetId);
  // A valid target is kept; the list is consulted again just when it has died, left or become
  // untargetable.
  if (!isValidFountainTarget(team, fountain, range, target)) {
    target = state.inRangeSince.size > 0 ? longestIntruder(team, state, fountain, range, getUnit) : undefined;
    state.currentTargetId = target?.id ?? null;
  }
  // The pause belongs to the fountain, not to the target, so a change of target brings no extra
  // hit. The slack absorbs rounding in the summed time.
  if (!target || timeSec - state.lastAttackTime < laserTickSec - TIME_SLACK) return;
  state.lastAttackTime = timeSec;
  applyDamage(damageCtx, {
    source: null,
    target,
    amount: LASER_DAMAGE,
    damageType: 'true',
    ignoresShield: true,
    ignoresReduction: true,
    isFountainLaser: true,
    canCrit: false,
    sourceKey: 'fountain_laser',
    rawFormula: damageCtx.onDamageTrace ? `泉水激光固定纯粹伤害 = ${LASER_DAMAGE}` : undefined,
  });
  // A killed target is forgotten at once, so it would start with a new entry time if it came back.
  // The next one is chosen on the following tick.
  if (target.alive) return;
  state.inRangeSince.delete(target.id);
  state.currentTargetId = null;
}

/** Updates the list of intruders: adds new ones with the time and removes those who left. */
function noteIntruders(
  team: PlayTeam,
  { inRangeSince }: FountainObeliskState,
  fountain: Vec2,
  range: number,
  timeSec: number,
  units: readonly Unit[],
  { found, seenIds }: FountainScratch,
  spatialHash: SpatialHashGrid | undefined,
): void {
  const candidates = spatialHash ? found : units;
  // The reused list may hold older entries, so the loop reads just the first `count`.
  const count = spatialHash
    ? spatialHash.queryRadius(fountain.x, fountain.y, range + LASER_SEARCH_MARGIN, found)
    : units.length;
  // Both fountains may share this set, so it has to be emptied before each use.
  if (seenIds.size > 0) seenIds.clear();
  for (let i = 0; i < count; i++) {
    const unit = candidates[i]!;
    if (unit.team === team || !isValidFountainTarget(team, fountain, range, unit)) continue;
    seenIds.add(unit.id);
    if (!inRangeSince.has(unit.id)) inRangeSince.set(unit.id, timeSec);
  }
  // Each seen id is also in the map by now, so equal sizes mean that nobody has left.
  if (inRangeSince.size === seenIds.size) return;
  for (const id of inRangeSince.keys()) if (!seenIds.has(id)) inRangeSince.delete(id);
}

/** In a tie, the one nearest to the fountain. */
function longestIntruder(
  team: PlayTeam,
  state: FountainObeliskState,
  fountain: Vec2,
  range: number,
  getUnit: UnitLookup,
): Unit | undefined {
  let best: Unit | undefined;
  let bestSince = Infinity;
  let bestDistance = Infinity;
  for (const [id, since] of state.inRangeSince) {
    const unit = getUnit(id);
    if (!isValidFountainTarget(team, fountain, range, unit) || since > bestSince + TIME_SLACK) continue;
    const dx = unit.x - fountain.x;
    const dy = unit.y - fountain.y;
    const distance = Math.sqrt(dx * dx + dy * dy) - unit.radius;
    // Among equal entry times the smaller distance wins. Units that entered at 10 with distances
    // 500 and 300 yield the second; one that entered at 12 was already skipped above.
    if (since >= bestSince - TIME_SLACK && distance >= bestDistance) continue;
    best = unit;
    bestSince = since;
    bestDistance = distance;
  }
  return best;
}
