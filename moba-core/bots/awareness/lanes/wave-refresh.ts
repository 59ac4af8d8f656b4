/*
 * Rebuilds a team's picture of its lanes from the current minions, turrets, heroes and enemy
 * sightings. One pass finds the leading minions and outermost turrets; then, lane by lane, the
 * front is placed, the minions around it are counted, and the trend and the threat to a turret are
 * judged from the result. Enemy sightings are assigned to lanes last. The results go into the
 * map's wave records, whose threat fields from the previous update are read before they are
 * overwritten. Depths run from -1 at the own base to 1 at the enemy's.
 */
import type { EnemySighting } from '#core/bots/awareness/enemies/enemy-sightings';
import { computeLaneProgress } from '#core/bots/awareness/lanes/lane-progress';
import { LANES, type LaneWaveState, type WaveTrend } from '#core/bots/awareness/lanes/lane-waves';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { hasSmite } from '#core/content/items/shop';
import { clamp, distSq } from '#core/kernel/geometry';
import { createLaneProjection, projectOntoLane } from '#core/lanes/lane-geometry';
import { turretAttackRange } from '#core/lanes/structures/turret-reach';
import type { LaneId } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The leading minions of both teams count as fighting within this distance. */
const MEETING_RANGE = 900;
/** Minions this close to the front belong to the fighting wave. */
const FRONT_RANGE = 2000;
const LANER_RANGE = 1600;
const LANER_MEMORY_SEC = 4;
/**
 * Distance from the centre line within which a hero counts as being in the lane, and where the enemy's base
 * begins.
 */
const LANE_WIDTH = 1200;
const ENEMY_BASE = 0.9;

/**
 * Distances at which a wave starts to threaten a turret and a hero counts as defending it. The second,
 * larger distances apply once that is the case, so that the state does not flip back and forth.
 */
const THREAT = { range: 1800, keepRange: 2400, minions: 3, majority: 2 };
/**
 * A hero 1200 from the turret keeps an existing guard going but does not start one.
 */
const GUARD = { range: 1000, keepRange: 1500 };
const CRASH_SLACK = 150;
const CRASHING_WAVE = 2;
const LONE_WAVE = 3;
const LONE_WAVE_DEPTH = -0.12;
/** This many more minions decide which wave advances. */
const CLEAR_MAJORITY = 2;

/** Data collected for a lane by one update. */
interface LaneScan {
  /**
   * The own minion with the highest progress and the enemy minion with the lowest, each being the
   * one deepest in the other side's half.
   */
  ownLead: Unit | undefined;
  enemyLead: Unit | undefined;
  /** Positions of both leading minions along the lane. */
  ownProgress: number;
  enemyProgress: number;
  /** The outermost intact turrets. */
  ownTurret: Unit | undefined;
  enemyTurret: Unit | undefined;
}

/**
 * Shared by all teams and overwritten by each update, so nothing may hold on to a scan after
 * refreshLaneWaves returns.
 */
const scans: Readonly<Record<LaneId, LaneScan>> = { top: emptyScan(), mid: emptyScan(), bot: emptyScan() };
const projection = createLaneProjection();

/** Updates the team's three lanes from current minions, turrets and heroes. */
export function refreshLaneWaves(map: TacticalMap, world: World): void {
  scanLanes(map, world);
  for (const lane of LANES) {
    // A lane without points has no front to place, so its wave record is left untouched.
    if (world.map.lanes[lane].length === 0) continue;
    const wave = map.getWave(lane);
    const scan = scans[lane];
    // The order matters: the counts need the new front, the trend needs the new counts, and the
    // threat needs both.
    placeFront(wave, scan, map, world);
    countMinions(wave, map);
    judgeWave(wave, scan, map);
    judgeThreat(wave, scan, map, world);
    // Emptied in place, so the same array serves every update. All lanes are cleared before the
    // loop below fills them from the sightings.
    wave.enemyLanerIds.length = 0;
    wave.enemyLanerId = null;
    wave.enemyLanerPushDepth = 0;
  }
  for (const sighting of map.sightings) noteEnemyLaner(sighting, map, world);
}

function emptyScan(): LaneScan {
  return {
    ownLead: undefined,
    enemyLead: undefined,
    ownProgress: -1,
    enemyProgress: 1,
    ownTurret: undefined,
    enemyTurret: undefined,
  };
}

function scanLanes(map: TacticalMap, world: World): void {
  // Without this reset, a lane whose minions or turrets are gone would keep those of the previous
  // update, or of the other team's.
  for (const lane of LANES) Object.assign(scans[lane], NOTHING_FOUND);
  const { team, minions } = map;
  for (const minion of minions) {
    const { lane } = minion.minionData!;
    const scan = scans[lane];
    const progress = computeLaneProgress(world, team, lane, minion.x, minion.y);
    if (minion.team === team) {
      if (scan.ownLead && progress <= scan.ownProgress) continue;
      scan.ownLead = minion;
      scan.ownProgress = progress;
    } else if (!scan.enemyLead || progress < scan.enemyProgress) {
      scan.enemyLead = minion;
      scan.enemyProgress = progress;
    }
  }
  for (const structure of world.allStructures) {
    const lane = structure.turretData?.lane;
    if (!structure.alive || !lane || lane === 'nexus') continue;
    const scan = scans[lane];
    if (structure.team === team) scan.ownTurret = outermost(scan.ownTurret, structure);
    else scan.enemyTurret = outermost(scan.enemyTurret, structure);
  }
}

const NOTHING_FOUND = emptyScan();

/** Tiers are numbered from the outside in. */
function outermost(known: Unit | undefined, turret: Unit): Unit {
  // Tiers are compared as strings, so "T1" sorts before "T2" and the outer turret wins. On a tie
  // the one found first stays.
  return known && known.turretData!.tier <= turret.turretData!.tier ? known : turret;
}

/**
 * The front is where the waves fight. If they have not met, it is at the wave that has passed the middle of
 * the lane, otherwise where they will meet.
 */
function placeFront(wave: LaneWaveState, scan: LaneScan, { team }: TacticalMap, world: World): void {
  const { ownLead, enemyLead, ownProgress, enemyProgress } = scan;
  let depth = 0;
  if (ownLead && enemyLead) {
    const areMeeting =
      distSq(ownLead.x, ownLead.y, enemyLead.x, enemyLead.y) <= MEETING_RANGE * MEETING_RANGE;
    // A wave is ahead when it has passed the middle, and by more than the other has. Own at -0.5
    // and enemy at -0.3 puts the front at -0.3; own at -0.6 and enemy at 0.2 means neither has
    // passed it, so the front is the midpoint, -0.2.
    const isEnemyAhead = enemyProgress < 0 && -enemyProgress > ownProgress;
    const isOwnAhead = ownProgress > 0 && ownProgress > -enemyProgress;
    depth = (ownProgress + enemyProgress) / 2;
    if (!areMeeting && isEnemyAhead) depth = enemyProgress;
    else if (!areMeeting && isOwnAhead) depth = ownProgress;
  } else if (ownLead) {
    depth = ownProgress;
  } else if (enemyLead) {
    depth = enemyProgress;
  }
  wave.pushDepth = depth;

  const points = world.map.lanes[wave.lane];
  // Undoes the scaling of computeLaneProgress, with the lane's points running from blue's end. A
  // depth of -0.25 for blue is a share of 0.375; with five points that is position 1.5, halfway
  // between the second and third. At the very end there is no next point, and the last one is used
  // twice.
  const share = (team === 'blue' ? depth : -depth) * 0.5 + 0.5;
  const at = clamp(share, 0, 1) * (points.length - 1);
  const from = points[Math.floor(at)]!;
  const to = points[Math.floor(at) + 1] ?? from;
  wave.frontlineX = from.x + (to.x - from.x) * (at - Math.floor(at));
  wave.frontlineY = from.y + (to.y - from.y) * (at - Math.floor(at));
}

function countMinions(wave: LaneWaveState, { team, minions }: TacticalMap): void {
  wave.allyMinions = 0;
  wave.enemyMinions = 0;
  wave.allyRanged = 0;
  wave.enemyRanged = 0;
  wave.allyCannons = 0;
  wave.enemyCannons = 0;
  wave.allyTotalHp = 0;
  wave.enemyTotalHp = 0;
  for (const minion of minions) {
    const { lane, minionType } = minion.minionData!;
    if (lane !== wave.lane || !isWithin(minion, wave.frontlineX, wave.frontlineY, FRONT_RANGE)) continue;
    const ranged = minion.stats.rangeType === 'ranged' ? 1 : 0;
    const cannon = minionType === 'cannon' ? 1 : 0;
    if (minion.team === team) {
      wave.allyMinions++;
      wave.allyRanged += ranged;
      wave.allyCannons += cannon;
      wave.allyTotalHp += minion.hp;
    } else {
      wave.enemyMinions++;
      wave.enemyRanged += ranged;
      wave.enemyCannons += cannon;
      wave.enemyTotalHp += minion.hp;
    }
  }
}

function judgeWave(
  wave: LaneWaveState,
  { ownTurret, enemyTurret }: LaneScan,
  { minions }: TacticalMap,
): void {
  // Once the outer turret has fallen, the outermost one left is of another tier and the count is
  // 0.
  wave.enemyT1PlatesLeft =
    enemyTurret?.turretData?.tier === 'T1' ? enemyTurret.turretData.platesRemaining : 0;
  wave.waveState = trendOf(wave, minions, ownTurret, enemyTurret);
}

function trendOf(
  { lane, allyMinions, enemyMinions }: LaneWaveState,
  minions: readonly Unit[],
  ownTurret: Unit | undefined,
  enemyTurret: Unit | undefined,
): WaveTrend {
  const lead = allyMinions - enemyMinions;
  // A crash takes precedence over the plain majority, but only for a side that is not outnumbered
  // at the front. With equal numbers both turrets are tested, the enemy's first.
  if (lead >= 0 && enemyTurret && isCrashing(minions, lane, enemyTurret)) return 'crashing_enemy_tower';
  if (lead <= 0 && ownTurret && isCrashing(minions, lane, ownTurret)) return 'crashing_ally_tower';
  if (lead >= CLEAR_MAJORITY) return 'pushing_to_enemy';
  return lead <= -CLEAR_MAJORITY ? 'pushing_to_us' : 'even';
}

/** Whether enemy minions have reached the turret. */
function isCrashing(minions: readonly Unit[], lane: LaneId, turret: Unit): boolean {
  const range = turretAttackRange(turret) + CRASH_SLACK;
  let count = 0;
  for (const minion of minions) {
    // "Enemy" is meant from the turret's side, so the same test serves both teams' turrets. It
    // looks at all minions of the lane, not just those at the front.
    if (minion.team === turret.team || minion.minionData!.lane !== lane) continue;
    if (isWithin(minion, turret.x, turret.y, range)) count++;
  }
  return count >= CRASHING_WAVE;
}

function judgeThreat(wave: LaneWaveState, { ownTurret }: LaneScan, map: TacticalMap, world: World): void {
  // Read before the record is overwritten below: what held at the last update decides which
  // distances apply now.
  const wasThreatened = wave.threatenedTowerPos !== null;
  const isThreatened = ownTurret !== undefined && threatens(wave, ownTurret, wasThreatened);
  const isGuarded = wasThreatened && !wave.unattendedTowerThreat;
  const guardRange = isGuarded ? GUARD.keepRange : GUARD.range;
  const { frontlineX: x, frontlineY: y } = wave;
  let hasGuard = false;
  wave.hasAllyLanerNear = false;
  for (const hero of world.heroes) {
    if (!hero.alive || hero.team !== map.team) continue;
    if (isWithin(hero, x, y, LANER_RANGE) && !hasSmite(hero)) wave.hasAllyLanerNear = true;
    if (!ownTurret || !isThreatened) continue;
    // Standing at the front or at the turret both count as guarding, and here a hero with smite
    // counts too.
    if (isWithin(hero, x, y, guardRange) || isWithin(hero, ownTurret.x, ownTurret.y, guardRange))
      hasGuard = true;
  }
  wave.threatenedTowerPos = isThreatened ? { x: ownTurret.x, y: ownTurret.y } : null;
  wave.unattendedTowerThreat = isThreatened && !hasGuard;
  // This does not depend on a threatened turret: three enemy minions at the front and a depth of
  // -0.12 or lower are enough when no laner is near.
  wave.needsJunglerCover =
    !wave.hasAllyLanerNear && wave.enemyMinions >= LONE_WAVE && wave.pushDepth <= LONE_WAVE_DEPTH;
}

function threatens(wave: LaneWaveState, turret: Unit, isKnown: boolean): boolean {
  const { enemyMinions, allyMinions, frontlineX, frontlineY } = wave;
  // Four enemy minions against three keep a known threat alive (4 >= 3 + 1) but do not raise a new
  // one (4 < 3 + 2).
  const isStronger = enemyMinions >= allyMinions + (isKnown ? 1 : THREAT.majority);
  const range = isKnown ? THREAT.keepRange : THREAT.range;
  return enemyMinions >= THREAT.minions && isStronger && isWithin(turret, frontlineX, frontlineY, range);
}

/**
 * Enemies count for the lane they are in or were recently in. The one closest to the team's base counts as
 * the lane's opponent.
 */
function noteEnemyLaner(sighting: EnemySighting, map: TacticalMap, world: World): void {
  const { hero, isJungler, isVisible, seenAt, x, y } = sighting;
  // A hero out of sight still counts for four seconds after it was last seen, at the position of
  // that sighting.
  if (!hero.alive || isJungler || (!isVisible && world.timeSec - seenAt > LANER_MEMORY_SEC)) return;
  let nearest = LANE_WIDTH;
  let lane: LaneId | undefined;
  for (const candidate of LANES) {
    const points = world.map.lanes[candidate];
    if (points.length === 0) continue;
    const { lateralDist } = projectOntoLane(x, y, points, map.team, projection);
    // The search starts at the lane width, so a hero that far from every centre line belongs to no
    // lane. Between equally near lanes, the earlier in LANES wins.
    if (lateralDist >= nearest) continue;
    nearest = lateralDist;
    lane = candidate;
  }
  if (!lane) return;
  const depth = computeLaneProgress(world, map.team, lane, x, y);
  // An enemy this deep in its own base is not laning, even if it stands on the lane's line.
  if (depth > ENEMY_BASE) return;
  const wave = map.getWave(lane);
  wave.enemyLanerIds.push(hero.id);
  // Every enemy in the lane is listed above, but only the lowest depth makes the opponent: 0.1
  // replaces 0.3, and an equal depth changes nothing.
  if (wave.enemyLanerId !== null && wave.enemyLanerPushDepth <= depth) return;
  wave.enemyLanerId = hero.id;
  wave.enemyLanerPushDepth = depth;
}

function isWithin(unit: Unit, x: number, y: number, range: number): boolean {
  return distSq(unit.x, unit.y, x, y) <= range * range;
}
