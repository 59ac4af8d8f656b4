import {
  canHaveReached,
  type EnemySighting,
  isMissing,
  ROAMING_SPEED,
} from '#core/bots/awareness/enemies/enemy-sightings';
import { LANES } from '#core/bots/awareness/lanes/lane-waves';
import { getObjectivePitCenter } from '#core/bots/awareness/places/map-queries';
import { createGrid, GRID_SIZE, gridStart } from '#core/bots/awareness/team/influence-grid';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { clamp, distSq } from '#core/kernel/geometry';
import { MAP_EXTENT } from '#core/map/layout-geometry';
import type { LaneId, Vec2 } from '#core/model/basics';
import type { World } from '#core/model/world-api';
import type { VisionGrids } from '#core/vision/vision-grids';
import type { VisionSystem } from '#core/vision/vision-system';

/*
 * A team's estimate of danger in areas it cannot see. Every missing enemy could be anywhere within walking
 * distance; the longer it is missing, the less likely any single place becomes.
 */

/** Recalculates the danger from hidden areas, where missing enemies may be and what they may do. */
export function refreshFogBelief(map: TacticalMap, world: World): void {
  paintFogRisk(map, world);
  predictEnemies(map, world);
  const { fogBelief } = map.blackboard;
  for (const lane of LANES) fogBelief.laneGankRisk[lane] = laneGankRisk(map, world, lane);
  fogBelief.pDragonSneak = sneakChance(map, world, 'dragon', 1);
  fogBelief.pBaronSneak = sneakChance(map, world, 'baron', 3);
}

// ---------------------------------------------------------------- places

const FRESH_RISK = 0.95;
const STALE_RISK = 0.3;
const STALE_AFTER_SEC = 30;
/** Enemies that can reach the next cell count as being in this one. */
const CELL_REACH = 350;
/** Share of the danger that spreads to neighbouring cells. */
const SPILL = 0.85;

const hidden = createGrid();
const ownHidden = createGrid();

function paintFogRisk(map: TacticalMap, world: World): void {
  const { fogRisk, sightings } = map;
  const now = world.timeSec;
  const farthest = world.map.width + world.map.height;
  fogRisk.fill(0);
  let everywhere = 0;
  let isAnyMissing = false;
  for (const sighting of sightings) {
    if (!isMissing(sighting, now)) continue;
    isAnyMissing = true;
    const reach = (now - sighting.seenAt) * ROAMING_SPEED + CELL_REACH;
    if (reach >= farthest) everywhere += riskOf(sighting, now);
    else paintReach(map, sighting, reach, riskOf(sighting, now));
  }
  if (!isAnyMissing) return;
  markHiddenCells(map, world);
  for (let cell = 0; cell < fogRisk.length; cell++) {
    fogRisk[cell] = (fogRisk[cell]! + everywhere) * hidden[cell]!;
  }
}

function paintReach(map: TacticalMap, { x, y }: Vec2, reach: number, risk: number): void {
  const { fogRisk, cellWidth, cellHeight, startX, startY } = map;
  for (let row = map.gy(y - reach); row <= map.gy(y + reach); row++) {
    const dy = startY + (row + 0.5) * cellHeight - y;
    const restSq = reach * reach - dy * dy;
    for (let column = map.gx(x - reach); column <= map.gx(x + reach); column++) {
      const dx = startX + (column + 0.5) * cellWidth - x;
      if (dx * dx > restSq) continue;
      const cell = row * GRID_SIZE + column;
      fogRisk[cell] = fogRisk[cell]! + risk;
    }
  }
}

function riskOf({ seenAt }: EnemySighting, now: number): number {
  const age = clamp((now - seenAt) / STALE_AFTER_SEC, 0, 1);
  return FRESH_RISK + (STALE_RISK - FRESH_RISK) * age;
}

/** The share of open ground in each cell that the team cannot see, including neighbouring cells. */
function markHiddenCells({ team }: TacticalMap, { vision }: World): void {
  ownHidden.fill(0);
  if (!vision.disableFogOfWar) {
    const seen = vision.getTeamBitmap(team);
    const { visionCells, gridCells } = samplesOf(vision);
    for (let i = 0; i < visionCells.length; i++) {
      const index = visionCells[i]!;
      const isHidden = (~seen[index >>> 5]! >>> (index & 31)) & 1;
      ownHidden[gridCells[i]!]! += isHidden * SAMPLE_SHARE;
    }
  }
  spreadDarkness();
}

/** Four points per grid cell, given as cells of the vision bitmaps; points inside walls are omitted. */
interface FogSamples {
  visionCells: Int32Array;
  gridCells: Int32Array;
}

const SAMPLE_SHARE = 0.25;
const SAMPLED_AT = [0.25, 0.75];
const samplesOfGrids = new WeakMap<VisionGrids, FogSamples>();

function samplesOf(vision: VisionSystem): FogSamples {
  let samples = samplesOfGrids.get(vision.grids);
  if (!samples) {
    samples = chooseSamples(vision);
    samplesOfGrids.set(vision.grids, samples);
  }
  return samples;
}

function chooseSamples(vision: VisionSystem): FogSamples {
  const visionCells: number[] = [];
  const gridCells: number[] = [];
  const size = MAP_EXTENT / GRID_SIZE;
  for (let cell = 0; cell < ownHidden.length; cell++) {
    for (const shareX of SAMPLED_AT) {
      for (const shareY of SAMPLED_AT) {
        const x = gridStart(vision.width) + ((cell % GRID_SIZE) + shareX) * size;
        const y = gridStart(vision.height) + (Math.floor(cell / GRID_SIZE) + shareY) * size;
        if (x < 0 || y < 0 || x >= vision.width || y >= vision.height) continue;
        const index = vision.cellIndexAt(x, y);
        if (vision.grids.wallGrid[index]) continue;
        visionCells.push(index);
        gridCells.push(cell);
      }
    }
  }
  return { visionCells: Int32Array.from(visionCells), gridCells: Int32Array.from(gridCells) };
}

function spreadDarkness(): void {
  for (let row = 0, cell = 0; row < GRID_SIZE; row++) {
    for (let column = 0; column < GRID_SIZE; column++, cell++) {
      let near = 0;
      if (row > 0) near = ownHidden[cell - GRID_SIZE]!;
      if (row < GRID_SIZE - 1) near = Math.max(near, ownHidden[cell + GRID_SIZE]!);
      if (column > 0) near = Math.max(near, ownHidden[cell - 1]!);
      if (column < GRID_SIZE - 1) near = Math.max(near, ownHidden[cell + 1]!);
      hidden[cell] = Math.max(ownHidden[cell]!, near * SPILL);
    }
  }
}

const PREDICTION_SEC = 6;
/** Heroes are not expected to continue in the same direction for longer than this. */
const STRAIGHT_SEC = 2.5;
const FORGOTTEN_SEC = 8;

function predictEnemies({ blackboard, sightings }: TacticalMap, { map, timeSec }: World): void {
  const { predictedEnemies } = blackboard.fogBelief;
  let count = 0;
  for (const { hero, isVisible, seenAt, x, y, vx, vy } of sightings) {
    const age = timeSec - seenAt;
    if (!hero.alive || isVisible || age < 0 || age > PREDICTION_SEC) continue;
    const ahead = Math.min(age, STRAIGHT_SEC);
    predictedEnemies[count] ??= { x: 0, y: 0, confidence: 0 };
    const prediction = predictedEnemies[count++]!;
    prediction.x = clamp(x + vx * ahead, 0, map.width);
    prediction.y = clamp(y + vy * ahead, 0, map.height);
    prediction.confidence = 1 - age / FORGOTTEN_SEC;
  }
  predictedEnemies.length = count;
}

// ---------------------------------------------------------------- possible enemy plans

/** Distance from which an enemy on its way can attack. */
const STRIKE_RANGE = 1000;
const FRESH_GANK_SEC = 14;
const FRESH_GANK_RANGE = 4500;
/** A hero last seen this close to the lane is assumed to be its regular opponent, not a visitor. */
const LANER_RANGE = 1500;

/**
 * Danger of a gank on a lane: higher if enemies disappeared near it, and if the team's wave is far forward.
 */
function laneGankRisk(map: TacticalMap, world: World, lane: LaneId): number {
  if (world.map.lanes[lane].length === 0) return 0;
  const { frontlineX, frontlineY, pushDepth } = map.getWave(lane);
  const now = world.timeSec;
  let safety = 1;
  for (const sighting of map.sightings) {
    if (!isMissing(sighting, now) || !canHaveReached(sighting, frontlineX, frontlineY, STRIKE_RANGE, now))
      continue;
    const away = distSq(sighting.x, sighting.y, frontlineX, frontlineY);
    if (!sighting.isJungler && away < LANER_RANGE * LANER_RANGE) continue;
    const isFresh = now - sighting.seenAt <= FRESH_GANK_SEC && away <= FRESH_GANK_RANGE * FRESH_GANK_RANGE;
    safety *= 1 - gankWeight(sighting.isJungler, isFresh);
  }
  return clamp((1 - safety) * clamp(0.8 + pushDepth, 0.4, 1.15), 0, 1);
}

function gankWeight(isJungler: boolean, isFresh: boolean): number {
  if (isJungler) return isFresh ? 0.7 : 0.3;
  return isFresh ? 0.45 : 0.12;
}

const PIT_RANGE = 900;
const SNEAK = { perEnemy: 0.12, smite: 0.15, near: 0.15, most: 0.95 };
/** Enemies that disappeared this recently and this close to the pit may be there. */
const SUSPECT = { range: 3500, sec: 20 };
/** Minimum time in which a team could kill an epic monster. */
const SNEAK_SEC = 15;

/** The probability that enemies are attacking a living epic monster that the team cannot see. */
function sneakChance(map: TacticalMap, world: World, pit: 'dragon' | 'baron', fewest: number): number {
  const centre = getObjectivePitCenter(world, pit);
  const now = world.timeSec;
  if (!centre) return 0;
  if (world.vision.isPointVisibleToTeam(map.team, centre.x, centre.y)) map.pitSeenAt[pit] = now;
  const unseenShare = clamp((now - map.pitSeenAt[pit]) / SNEAK_SEC, 0, 1);
  if (unseenShare === 0) return 0;

  let count = 0;
  let chance = 0;
  for (const sighting of map.sightings) {
    if (!isMissing(sighting, now) || !canHaveReached(sighting, centre.x, centre.y, PIT_RANGE, now)) continue;
    const awaySq = distSq(sighting.x, sighting.y, centre.x, centre.y);
    const isSuspect = now - sighting.seenAt <= SUSPECT.sec && awaySq <= SUSPECT.range * SUSPECT.range;
    count++;
    chance += SNEAK.perEnemy + (sighting.isJungler ? SNEAK.smite : 0) + (isSuspect ? SNEAK.near : 0);
  }
  if (count < fewest || !world.jungle.getCampAliveMap().get(`pit_${pit}`)?.alive) return 0;
  return Math.min(SNEAK.most, chance) * unseenShare;
}
