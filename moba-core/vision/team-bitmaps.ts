import { distSq, pointInPolygon, pointPolygonEdgeDistSq } from '#core/kernel/geometry';
import { getFountainRadius } from '#core/map/fountain';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { MapBush } from '#core/model/map-layout';
import type { Unit } from '#core/model/unit';
import type { FogBitmap, TeamVisionState, TempVisionZone, VisionScanner } from '#core/model/vision-records';
import { lightFromCell } from '#core/vision/cell-sight';
import { hasNearbyObserverWithWallLos } from '#core/vision/line-of-sight';
import { isStaticObserver, sightRadiusOf } from '#core/vision/observers';
import { castSight, effectiveSightLayer, fillSight, type SightCast } from '#core/vision/shadowcast';
import {
  BUSH_CLOSE_REVEAL,
  CONTROL_WARD_RADIUS,
  FOUNTAIN_VISION_RADIUS,
  STRUCTURE_VISION_RADIUS,
} from '#core/vision/vision-config';
import type { UnitLookup, VisionSystem } from '#core/vision/vision-system';

export interface VisionMoment {
  units: readonly Unit[];
  timeSec: number;
  getUnit: UnitLookup;
}

const HIGH_GROUND = 2;
/** Masks reach this far; maps hold fewer bushes. */
const MASKED_BUSHES = 64;

/**
 * Recomputes the cells that a team sees and those under its true sight. The sight of what stands still is cast
 * only when that set changes, the sight from a cell only when the bushes around it change.
 */
export function updateTeamBitmap(vision: VisionSystem, team: PlayTeam, moment: VisionMoment): void {
  const state = vision.teams[team];
  const { units, timeSec, getUnit } = moment;
  state.prevBitmap.set(state.visibleBitmap);
  state.litBushes.clear();
  refreshStaticSight(vision, team, moment);
  for (const bush of state.cachedStaticLitBushes) state.litBushes.add(bush);
  for (const unit of units) {
    if (
      unit.alive &&
      unit.team === team &&
      unit.bushId > 0 &&
      unit.visionRadius > 0 &&
      !isStaticObserver(unit)
    ) {
      state.litBushes.add(unit.bushId);
    }
  }
  for (const zone of vision.tempZones) {
    const point = zone.team === team && !zone.isCrabShrine ? zonePoint(zone, getUnit) : undefined;
    if (point) lightBushesOfZone(vision, state, point, zone.radius);
  }
  const cast = prepareCast(vision, state);
  state.visibleBitmap.set(state.cachedStaticVisible);
  state.trueSightBitmap.set(state.cachedStaticTrueSight);
  for (const unit of units) {
    if (unit.team !== team || !unit.alive || isStaticObserver(unit)) continue;
    const radius = sightRadiusOf(unit, timeSec);
    if (radius > 0) addMovingSight(vision, cast, unit, radius);
  }
  for (const zone of vision.tempZones) {
    const point = zone.team === team ? zonePoint(zone, getUnit) : undefined;
    if (point) addZoneSight(vision, cast, zone, point);
  }
  for (const scanner of vision.scanners) {
    const owner = scanner.team === team ? getUnit(scanner.ownerId) : undefined;
    if (owner?.alive) addScannerSight(vision, cast, scanner, owner);
  }
  for (const unit of units) {
    if (unit.alive && unit.team !== team && unit.team !== 'neutral' && timeSec < unit.bushAttackRevealUntil) {
      addAttackReveal(vision, cast, { team, unit, moment });
    }
  }
  state.lastDiffByteSize = 6 * countChangedWords(state.visibleBitmap, state.prevBitmap);
}

/** One reused record per call of the update: nothing here runs inside another cast. */
const scratchCast: SightCast = {
  grids: undefined as never,
  bitmap: undefined as never,
  col: 0,
  row: 0,
  radius: 0,
  layer: 1,
  bushId: 0,
  ignoreWalls: false,
  litLo: 0,
  litHi: 0,
  litBushes: undefined,
};

function prepareCast(vision: VisionSystem, state: TeamVisionState): SightCast {
  const cast = scratchCast;
  cast.grids = vision.grids;
  cast.litLo = 0;
  cast.litHi = 0;
  cast.litBushes = undefined;
  for (const bush of state.litBushes) {
    if (bush <= 32) cast.litLo |= 1 << (bush - 1);
    else if (bush <= MASKED_BUSHES) cast.litHi |= 1 << (bush - 33);
    else cast.litBushes = state.litBushes;
  }
  return cast;
}

function aim(
  vision: VisionSystem,
  cast: SightCast,
  point: Vec2,
  view: { radius: number; layer: number; bushId: number; ignoreWalls?: boolean },
): void {
  cast.col = vision.worldToCellX(point.x);
  cast.row = vision.worldToCellY(point.y);
  cast.radius = view.radius / vision.cellSize;
  cast.layer = effectiveSightLayer(view.layer);
  cast.bushId = view.bushId;
  cast.ignoreWalls = view.ignoreWalls ?? false;
}

// ---------------------------------------------------------------- what stands still

function refreshStaticSight(vision: VisionSystem, team: PlayTeam, moment: VisionMoment): void {
  const { units, timeSec } = moment;
  const state = vision.teams[team];
  let hash = 2166136261 | 0;
  let count = 0;
  for (const unit of units) {
    if (unit.team !== team || !isStaticObserver(unit)) continue;
    const radius = sightRadiusOf(unit, timeSec);
    if (radius <= 0) continue;
    count++;
    hash = Math.imul(hash ^ unit.id, 16777619);
    hash = Math.imul(hash ^ Math.trunc(radius), 16777619);
    hash = Math.imul(hash ^ unit.bushId, 16777619);
  }
  if (hash === state.cachedStaticHash && count === state.cachedStaticCount) return;
  state.cachedStaticHash = hash;
  state.cachedStaticCount = count;
  state.cachedStaticVisible.fill(0);
  state.cachedStaticTrueSight.fill(0);
  state.cachedStaticLitBushes.length = 0;
  const cast = scratchCast;
  cast.grids = vision.grids;
  cast.litLo = 0;
  cast.litHi = 0;
  cast.litBushes = undefined;
  const fountain = vision.map.fountain[team];
  aim(vision, cast, fountain, { radius: FOUNTAIN_VISION_RADIUS, layer: HIGH_GROUND, bushId: 0 });
  cast.bitmap = state.cachedStaticVisible;
  fillSight(cast);
  cast.radius = getFountainRadius(vision.map) / vision.cellSize;
  cast.bitmap = state.cachedStaticTrueSight;
  fillSight(cast);
  for (const unit of units) {
    if (unit.team !== team || !isStaticObserver(unit)) continue;
    const radius = sightRadiusOf(unit, timeSec);
    if (radius <= 0) continue;
    if (unit.bushId > 0) state.cachedStaticLitBushes.push(unit.bushId);
    const ignoreWalls = unit.kind === 'turret';
    aim(vision, cast, unit, { radius, layer: unit.visionLayer, bushId: unit.bushId, ignoreWalls });
    cast.bitmap = state.cachedStaticVisible;
    castSight(cast);
    const trueSight = trueSightRadiusOf(unit);
    if (trueSight === 0) continue;
    cast.radius = trueSight / vision.cellSize;
    cast.bitmap = state.cachedStaticTrueSight;
    castSight(cast);
  }
}

function trueSightRadiusOf(unit: Unit): number {
  if (unit.kind === 'turret') return STRUCTURE_VISION_RADIUS;
  return unit.wardData?.kind === 'control' ? CONTROL_WARD_RADIUS : 0;
}

// ---------------------------------------------------------------- what moves

function addMovingSight(vision: VisionSystem, cast: SightCast, unit: Unit, radius: number): void {
  aim(vision, cast, unit, { radius, layer: unit.visionLayer, bushId: unit.bushId });
  cast.bitmap = vision.teams[unit.team as PlayTeam].visibleBitmap;
  lightFromCell(cast, unit.team === 'blue' ? 0 : 1);
}

// ---------------------------------------------------------------- zones, sweeps and reveals

/** Where a zone lies now; nothing while the unit that it follows is gone. */
export function zonePoint(zone: TempVisionZone, getUnit: UnitLookup): Vec2 | undefined {
  if (zone.targetUnitId === undefined) return zone;
  const target = getUnit(zone.targetUnitId);
  return target?.alive ? target : undefined;
}

function lightBushesOfZone(vision: VisionSystem, state: TeamVisionState, point: Vec2, radius: number): void {
  const under = vision.getBushIdAt(point.x, point.y);
  if (under > 0) state.litBushes.add(under);
  for (const bush of vision.grids.bushList)
    if (isBushInReach(bush, point, radius)) state.litBushes.add(bush.bushId);
}

function isBushInReach(bush: MapBush, point: Vec2, radius: number): boolean {
  const reach = radius + bush.radius;
  if (distSq(point.x, point.y, bush.center.x, bush.center.y) > reach * reach) return false;
  return (
    bush.polygon.length < 3 ||
    pointInPolygon(point.x, point.y, bush.polygon) ||
    pointPolygonEdgeDistSq(point.x, point.y, bush.polygon) <= radius * radius
  );
}

function addZoneSight(vision: VisionSystem, cast: SightCast, zone: TempVisionZone, point: Vec2): void {
  const state = vision.teams[zone.team];
  if (zone.isCrabShrine) {
    aim(vision, cast, point, {
      radius: zone.radius,
      layer: vision.getVisionLayerAt(point.x, point.y),
      bushId: 0,
    });
    cast.bitmap = state.visibleBitmap;
    castSight(cast);
    return;
  }
  const bushId = vision.getBushIdAt(point.x, point.y);
  aim(vision, cast, point, { radius: zone.radius, layer: HIGH_GROUND, bushId });
  cast.bitmap = state.visibleBitmap;
  fillSight(cast);
  if (!zone.isTrueSight) return;
  cast.bitmap = state.trueSightBitmap;
  fillSight(cast);
}

function addScannerSight(vision: VisionSystem, cast: SightCast, scanner: VisionScanner, owner: Unit): void {
  const state = vision.teams[scanner.team];
  aim(vision, cast, owner, { radius: scanner.radius, layer: owner.visionLayer, bushId: owner.bushId });
  cast.bitmap = state.trueSightBitmap;
  castSight(cast);
  const ownerLayer = effectiveSightLayer(owner.visionLayer);
  for (const bush of vision.grids.bushList) {
    const { x, y } = bush.center;
    if (!isBushInReach(bush, owner, scanner.radius)) continue;
    if (effectiveSightLayer(vision.getVisionLayerAt(x, y)) > ownerLayer) continue;
    if (vision.segmentHitsStaticWall(owner.x, owner.y, x, y)) continue;
    state.litBushes.add(bush.bushId);
    for (const cell of vision.grids.bushCells.get(bush.bushId) ?? [])
      vision.setBit(state.trueSightBitmap, cell);
  }
}

/** A unit that attacked out of a bush shows the ground around that spot. */
function addAttackReveal(
  vision: VisionSystem,
  cast: SightCast,
  reveal: { team: PlayTeam; unit: Unit; moment: VisionMoment },
): void {
  const { team, unit, moment } = reveal;
  const at = unit.bushAttackRevealPos;
  const here = { x: unit.x, y: unit.y, layer: unit.visionLayer };
  if (!at || !hasNearbyObserverWithWallLos(vision, team, here, moment)) return;
  aim(vision, cast, at, {
    radius: BUSH_CLOSE_REVEAL,
    layer: unit.visionLayer,
    bushId: vision.getBushIdAt(at.x, at.y),
  });
  cast.bitmap = vision.teams[team].visibleBitmap;
  castSight(cast);
}

function countChangedWords(a: FogBitmap, b: FogBitmap): number {
  let changed = 0;
  for (let i = 0; i < a.length; i++) if (a[i] !== b[i]) changed++;
  return changed;
}
