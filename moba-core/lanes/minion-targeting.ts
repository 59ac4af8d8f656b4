/*
 * Decides whom a lane minion attacks and records the decision on the minion. A pick first settles
 * whether the minion must go back to its lane, then whether a call for help still holds, and only
 * then scores the units around it. Scoring keeps the best unit of each rank in arrays shared by
 * all picks, and the first filled rank wins. The chase data on the minion links one pick to the
 * next: it tells how far the minion has drifted and when it last reached its hero.
 */
import type { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import { createLaneProjection, isNearLaneSegment, projectOntoLane } from '#core/lanes/lane-geometry';
import {
  BACK_ON_LANE,
  CHASING,
  driftOf,
  dropEverything,
  edgeDistance,
  endReturnToLane,
  forgetChase,
  ignoreHero,
  isNearEnemyNexus,
  logMinion,
  OFF_LANE,
  OUT_OF_REACH_SEC,
  REACH_SLACK,
  startReturnToLane,
} from '#core/lanes/minion-leash';
import { isTargetable } from '#core/model/crowd-control';
import type { MapLayout } from '#core/model/map-layout';
import type { MinionData } from '#core/model/minions';
import type { TeamVisibilityTest, TelemetrySink, UnitLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/**
 * Measured between the edges of the two bodies, like the other ranges here.
 */
const ACQUIRE_RANGE = 525;
/** Near the enemy nexus, minions notice structures from farther away. */
const NEXUS_ACQUIRE_RANGE = 720;
/** Extra search radius, so that units with large bodies are found. */
const SEARCH_MARGIN = 320;

/**
 * A minion drops the hero it was called to attack beyond this distance, or this far from where the chase
 * began.
 */
export const CALL_REACH = 950;
/**
 * Limits the drift of a chase. It also applies to heroes the minion chose by itself, not just to
 * called ones.
 */
const CALL_LEASH = 820;
const CALL_OUT_OF_REACH = 16;

/**
 * Bonuses are subtracted from the distance, and the lowest score wins. A kept ranged minion at 200
 * scores 135, so a new ranged one must be nearer than 135 to replace it.
 */
const KEPT_TARGET_BONUS = 65;
const FRONT_LINE_BONUS = 35;
const VANGUARD_BONUS = 53;
const BUSY_TURRET_BONUS = 120;

/** Kinds of targets in order of preference; the best candidate of each is remembered. */
enum Rank {
  /**
   * The numeric order is the preference, since `bestOfRanks` scans upwards from here.
   * `NearestHero` is a fallback handled apart from that scan, and `Count` just sizes the arrays.
   */
  Defender,
  MinionFight,
  Minion,
  Structure,
  Aggressor,
  Hero,
  NearestHero,
  Count,
}

/**
 * Shared by all picks and reset at the start of each ranking. A pick started from within a
 * visibility or lookup callback would overwrite the results of the one in progress.
 */
const bestTarget: (Unit | null)[] = new Array(Rank.Count).fill(null);
const bestScore = new Float64Array(Rank.Count);
const onLane = createLaneProjection();
/**
 * Filled by the grid query. Read it only up to the returned count, not up to its own length.
 */
const nearby: Unit[] = [];

/**
 * Chooses the attack target of a lane minion. In this order: the hero it was called to attack, attackers of
 * its heroes, minions, structures, heroes. Allocates nothing.
 */
export function pickMinionTarget(
  minion: Unit,
  units: readonly Unit[],
  now: number,
  isTargetVisible: TeamVisibilityTest,
  getUnit: UnitLookup,
  telemetry?: TelemetrySink,
  spatialHash?: SpatialHashGrid,
  map?: MapLayout,
): Unit | null {
  const data = minion.minionData;
  if (!data) return null;
  const isAtNexus = map !== undefined && isNearEnemyNexus(minion, map);
  // Near the enemy nexus the lane no longer binds the minion, and a return already under way is
  // cancelled.
  if (isAtNexus) data.returningToLane = false;
  else if (map && isKeptToLane(minion, data, map, now, telemetry)) return null;

  // A valid call ends the pick here, so no other unit is scored against the called hero.
  const called =
    data.aggroHeroId === null ? null : answerCall(minion, data, now, isTargetVisible, getUnit, telemetry);
  if (called) return called;

  const structureRange = isAtNexus ? NEXUS_ACQUIRE_RANGE : ACQUIRE_RANGE;
  let candidates = units;
  let count = units.length;
  if (spatialHash) {
    // The query is wider than the real range; `rankCandidates` checks the exact edge distance
    // later. A minion of radius 48 searches 525 + 48 + 320 = 893.
    const radius = structureRange + minion.radius + SEARCH_MARGIN;
    count = spatialHash.queryRadius(minion.x, minion.y, radius, nearby);
    candidates = nearby;
  }
  const isBeyondLeash = driftOf(minion, data) > CALL_LEASH;
  // Once the time is over this becomes undefined, which matches no unit, so the hero may be chosen
  // again.
  const ignoredId = now < (data.leashIgnoreUntil ?? 0) ? data.leashIgnoreHeroId : undefined;
  rankCandidates(
    minion,
    candidates,
    count,
    structureRange,
    isBeyondLeash,
    ignoredId,
    isTargetVisible,
    getUnit,
  );
  const choice = bestOfRanks(ignoredId);
  takeTarget(minion, data, choice, now, isBeyondLeash, getUnit, telemetry);
  return choice;
}

// ---------------------------------------------------------------- the lane

/** Whether the minion must return to its lane before it may fight. */
function isKeptToLane(
  minion: Unit,
  data: MinionData,
  map: MapLayout,
  now: number,
  telemetry: TelemetrySink | undefined,
): boolean {
  const lane = map.lanes[data.lane];
  // A lane with fewer than two points has no segment to stay near, so it sets no bounds.
  if (!lane || lane.length < 2) return false;
  const { team } = minion;
  // Handles the common case without projecting onto the lane. A minion already returning skips
  // this shortcut, because it has to meet the `BACK_ON_LANE` limit instead.
  if (!data.returningToLane && isNearLaneSegment(minion, lane, team, data.waypointIndex, OFF_LANE))
    return false;
  // Writes into the shared `onLane`, which the steps below read.
  projectOntoLane(minion.x, minion.y, lane, team, onLane);
  if (data.returningToLane) {
    if (onLane.lateralDist <= BACK_ON_LANE) {
      endReturnToLane(data, onLane);
      return false;
    }
    dropEverything(minion, data);
    return true;
  }
  // The minion may be away from the segment for its waypoint and still be close to the lane as a
  // whole; then it may fight.
  if (onLane.lateralDist <= OFF_LANE) return false;
  startReturnToLane(minion, data, onLane);
  telemetry?.incEnv('minionLeashReturns');
  if (telemetry?.enabled) {
    const lateralDist = Math.round(onLane.lateralDist);
    const message = `Off-lane deviation (${lateralDist}u); returning to ${data.lane} lane`;
    logMinion(telemetry, now, minion, message, { lane: data.lane, lateralDist });
  }
  return true;
}

// ---------------------------------------------------------------- the called hero

/** The hero that the minion was called to attack, while that is still a valid target. */
function answerCall(
  minion: Unit,
  data: MinionData,
  now: number,
  isTargetVisible: TeamVisibilityTest,
  getUnit: UnitLookup,
  telemetry: TelemetrySink | undefined,
): Unit | null {
  // Expiry leaves the chase data in place. If the ranking picks a hero next, drift still counts
  // from the old start; with any other result `takeTarget` clears it.
  if (now >= data.aggroHeroUntil) {
    data.aggroHeroId = null;
    return null;
  }
  const hero = getUnit(data.aggroHeroId!);
  if (!hero || !isEnemyInPlay(minion, hero)) return endCall(data);

  const distance = edgeDistance(minion, hero);
  const { range } = minion.stats;
  // Each pick within reach restarts the clock that the out-of-reach test below reads.
  if (distance <= range + REACH_SLACK) data.aggroLastAttackAt = now;
  if (distance > CALL_REACH) return endCall(data);
  if (!isTargetVisible(minion.team, hero)) {
    telemetry?.incEnv('minionBushBreaks');
    if (telemetry?.enabled) {
      logMinion(telemetry, now, minion, 'P1 hero aggro broken by bush/fog', { heroId: hero.id });
    }
    return endCall(data);
  }
  // Without a record the elapsed time is zero, so a fresh chase isn't ended at once. With a range
  // of 100, a gap above 116 ends the call after `OUT_OF_REACH_SEC` without contact.
  const lastReached = data.aggroLastAttackAt ?? now;
  if (distance > range + CALL_OUT_OF_REACH && now - lastReached >= OUT_OF_REACH_SEC) {
    telemetry?.incEnv('minionLeashReturns');
    return endCall(data);
  }
  const drifted = driftOf(minion, data);
  // Drift alone doesn't end the call: a hero still close enough to hit may be fought past the
  // leash. Otherwise the hero is also ignored for a while, or the ranking that follows could
  // choose it again.
  if (distance > range + CHASING && drifted > CALL_LEASH) {
    ignoreHero(data, hero.id, now);
    telemetry?.incEnv('minionLeashReturns');
    if (telemetry?.enabled) {
      const facts = { heroId: hero.id, drifted: Math.round(drifted) };
      logMinion(telemetry, now, minion, 'P1 chase exceeded 820u leash', facts);
    }
    return endCall(data);
  }
  // Set once per chase, so that drift is measured from where it began and not from the last pick.
  data.aggroOriginX ??= minion.x;
  data.aggroOriginY ??= minion.y;
  data.aggroLastAttackAt ??= now;
  minion.autoAttack.targetId = hero.id;
  return hero;
}

/**
 * Returns null so that `answerCall` can end the call and leave in one statement.
 */
function endCall(data: MinionData): null {
  data.aggroHeroId = null;
  forgetChase(data);
  return null;
}

function isEnemyInPlay(minion: Unit, unit: Unit): boolean {
  return isTargetable(unit) && unit.team !== minion.team && unit.team !== 'neutral';
}

// ---------------------------------------------------------------- everybody else

function rankCandidates(
  minion: Unit,
  candidates: readonly Unit[],
  count: number,
  structureRange: number,
  isBeyondLeash: boolean,
  ignoredId: number | undefined,
  isTargetVisible: TeamVisibilityTest,
  getUnit: UnitLookup,
): void {
  bestTarget.fill(null);
  // Starting from infinity lets the first candidate of a rank take its place, whatever its
  // distance.
  bestScore.fill(Number.POSITIVE_INFINITY);
  const { x, y, radius, team } = minion;
  const keptId = minion.autoAttack.targetId;
  const reached = minion.stats.range + CHASING;
  for (let i = 0; i < count; i++) {
    const unit = candidates[i]!;
    if (unit.team === team || !isEnemyInPlay(minion, unit)) continue;
    const { kind } = unit;
    if (kind === 'ward' || kind === 'flag') continue;
    const isStructure = kind === 'turret' || kind === 'inhibitor' || kind === 'nexus';
    const dx = unit.x - x;
    const dy = unit.y - y;
    // Overlapping bodies count as distance zero. Scores can still go below that: a kept melee
    // minion in contact scores 0 - 65 - 35 = -100.
    const distance = Math.max(0, Math.sqrt(dx * dx + dy * dy) - radius - unit.radius);
    if (distance > (isStructure ? structureRange : ACQUIRE_RANGE)) continue;
    if (!isTargetVisible(team, unit)) continue;

    if (isStructure) {
      offer(Rank.Structure, unit, distance - (kind === 'turret' ? turretBonus(unit, team, getUnit) : 0));
      continue;
    }
    const { targetId } = unit.autoAttack;
    const foe = targetId === null ? undefined : getUnit(targetId);
    // What the enemy is attacking, provided that its target is alive and on this minion's team;
    // otherwise the enemy counts as idle.
    const fought = foe?.alive && foe.team === team ? foe.kind : undefined;
    if (kind === 'minion') {
      const rank = fought === 'hero' ? Rank.Defender : fought === 'minion' ? Rank.MinionFight : Rank.Minion;
      offer(rank, unit, distance - minionBonus(unit, rank, keptId));
    } else if (kind === 'hero') {
      // Offered before the leash and ignore tests, so a hero they reject can still serve as the
      // fallback in `bestOfRanks`.
      offer(Rank.NearestHero, unit, distance);
      if (unit.id === ignoredId || (isBeyondLeash && distance > reached)) continue;
      offer(fought === 'minion' ? Rank.Aggressor : Rank.Hero, unit, distance);
    } else if (kind === 'summon') {
      // A summon that attacks a hero ranks with the defenders even beyond the leash. A hero doing
      // the same gets no such rank; calls for help deal with that case.
      if (fought === 'hero') offer(Rank.Defender, unit, distance);
      else if (!isBeyondLeash || distance <= reached) {
        offer(fought === 'minion' ? Rank.Aggressor : Rank.Hero, unit, distance);
      }
    }
  }
}

function offer(rank: Rank, unit: Unit, score: number): void {
  // On equal scores the earlier candidate stays.
  if (score >= bestScore[rank]!) return;
  bestScore[rank] = score;
  bestTarget[rank] = unit;
}

/**
 * A turret busy with a friendly minion seems 120 nearer: at 300 it scores 180 and is preferred to
 * an idle one at 200.
 */
function turretBonus(turret: Unit, team: string, getUnit: UnitLookup): number {
  const targetId = turret.turretData?.currentTargetId ?? null;
  const target = targetId === null ? undefined : getUnit(targetId);
  return target?.alive && target.kind === 'minion' && target.team === team ? BUSY_TURRET_BONUS : 0;
}

/** Minions prefer their current target, then the front line. */
function minionBonus(unit: Unit, rank: Rank, keptId: number | null): number {
  // Among attackers of heroes distance alone decides, so even the current target gets no
  // advantage.
  if (rank === Rank.Defender) return 0;
  const kept = unit.id === keptId ? KEPT_TARGET_BONUS : 0;
  switch (unit.minionData?.minionType) {
    case 'vanguard':
      return kept + VANGUARD_BONUS;
    case 'melee':
    case 'super':
    case 'cannon':
      return kept + FRONT_LINE_BONUS;
    case 'warlord':
      return rank === Rank.MinionFight ? kept + FRONT_LINE_BONUS : kept;
    default:
      return kept;
  }
}

function bestOfRanks(ignoredId: number | undefined): Unit | null {
  for (let rank = 0; rank < Rank.NearestHero; rank++) {
    const target = bestTarget[rank];
    if (target) return target;
  }
  const nearestHero = bestTarget[Rank.NearestHero] ?? null;
  // The fallback serves a minion beyond its leash with nothing else to attack. If the nearest hero
  // is the ignored one, no other hero is tried in its place.
  return nearestHero?.id === ignoredId ? null : nearestHero;
}

function takeTarget(
  minion: Unit,
  data: MinionData,
  choice: Unit | null,
  now: number,
  isBeyondLeash: boolean,
  getUnit: UnitLookup,
  telemetry: TelemetrySink | undefined,
): void {
  // Read before it is overwritten, because the leash test below needs to know whom the minion was
  // chasing.
  const previousId = minion.autoAttack.targetId;
  minion.autoAttack.targetId = choice === null ? null : choice.id;
  if (choice && (choice.kind === 'hero' || choice.kind === 'summon')) {
    data.aggroOriginX ??= minion.x;
    data.aggroOriginY ??= minion.y;
    const isReached = edgeDistance(minion, choice) <= minion.stats.range + REACH_SLACK;
    // The first pick starts the clock even if the target is out of reach; later picks must reach
    // it to restart the clock.
    if (isReached || data.aggroLastAttackAt === undefined) data.aggroLastAttackAt = now;
    return;
  }
  // A chase that ends beyond the leash without a new hero or summon counts as a return. A hero
  // left behind is ignored for a while, a summon is not.
  if (isBeyondLeash && previousId !== null) {
    const previous = getUnit(previousId);
    if (previous?.kind === 'hero' || previous?.kind === 'summon') {
      if (previous.kind === 'hero') ignoreHero(data, previous.id, now);
      telemetry?.incEnv('minionLeashReturns');
    }
  }
  forgetChase(data);
}
