/*
 * Builds for a team the bitmap of seen cells, the bitmap of true sight and the set of bushes it
 * can see into. The cached sight of immobile units is copied in first; moving units, zones, sweeps
 * and attack reveals then add bits through one shared cast record. The team's observer list must
 * be filled beforehand, and bushes must be lit before the record is prepared, because its masks
 * are taken from that set.
 */
import { distSq, pointInPolygon, pointPolygonEdgeDistSq } from '#core/kernel/geometry';
import { getFountainRadius } from '#core/map/fountain';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { MapBush } from '#core/model/map-layout';
import type { UnitLookup } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type {
  FogBitmap,
  TeamVisionState,
  TempVisionZone,
  VisionObserver,
  VisionScanner,
} from '#core/model/vision-records';
import { lightFromCell } from '#core/vision/cell-sight';
import { hasNearbyObserverWithWallLos } from '#core/vision/line-of-sight';
import { isStaticObserver, trueSightRadiusOf } from '#core/vision/observers';
import { castSight, effectiveSightLayer, fillSight, type SightCast } from '#core/vision/shadowcast';
import { BUSH_CLOSE_REVEAL, FOUNTAIN_VISION_RADIUS, MASKED_BUSHES } from '#core/vision/vision-config';
import { cellOf } from '#core/vision/vision-grids';
import type { VisionMoment, VisionSystem } from '#core/vision/vision-system';

/**
 * Given to casts that fill a whole circle; `fillSight` does not read the layer.
 */
const HIGH_GROUND = 2;

/**
 * Updates the cells that a team sees, and those in which it detects stealthed units. Vision of immobile
 * units is recalculated only when their set changes, vision from a cell only when the bushes around it
 * change.
 */
export function updateTeamBitmap(vision: VisionSystem, team: PlayTeam, moment: VisionMoment): void {
  const state = vision.teams[team];
  const observers = vision.teamObserversScratch[team];
  const { getUnit } = moment;
  // Must be copied before the visible cells are overwritten, or the count of changed words at the
  // end would be 0.
  state.prevBitmap.set(state.visibleBitmap);
  state.litBushes.clear();
  if (hasStaticSightChanged(state, observers)) castStaticSight(vision, team);
  for (const { unit } of observers) if (unit.bushId > 0) state.litBushes.add(unit.bushId);
  for (const zone of vision.tempZones) {
    const point = zone.team === team && !zone.isCrabShrine ? zonePoint(zone, getUnit) : undefined;
    if (point) lightBushesOfZone(vision, state, point, zone.radius);
  }
  const cast = prepareCast(vision, state);
  // Replaces the cells of the last update with the static ones. Everything after this only adds
  // bits, so a cell that nobody sees any more drops out here.
  state.visibleBitmap.set(state.cachedStaticVisible);
  state.trueSightBitmap.set(state.cachedStaticTrueSight);
  for (const observer of observers)
    if (!isStaticObserver(observer.unit)) addMovingSight(vision, cast, observer);
  for (const zone of vision.tempZones) {
    const point = zone.team === team ? zonePoint(zone, getUnit) : undefined;
    if (point) addZoneSight(vision, cast, zone, point);
  }
  for (const scanner of vision.scanners) {
    const owner = scanner.team === team ? getUnit(scanner.ownerId) : undefined;
    if (owner?.alive) addScannerSight(vision, cast, scanner, owner);
  }
  for (const unit of vision.revealedAttackers) {
    if (unit.team !== team && hasNearbyObserverWithWallLos(vision, team, unit, moment)) {
      addAttackReveal(vision, cast, team, unit);
    }
  }
  // Counts 6 for each changed word of 32 cells. Changes in the true-sight bitmap are not included.
  state.lastDiffByteSize = 6 * countChangedWords(state.visibleBitmap, state.prevBitmap);
}

/** One record reused by every calculation, because they are never nested. */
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

/**
 * Loads the grids and the team's lit bushes into the shared record. Bush 5 sets bit 4 of `litLo`
 * and bush 40 sets bit 7 of `litHi`; for ids above the masked range the set itself is handed over.
 */
function prepareCast(vision: VisionSystem, state: TeamVisionState): SightCast {
  const cast = scratchCast;
  cast.grids = vision.grids;
  cast.litLo = 0;
  cast.litHi = 0;
  cast.litBushes = undefined;
  for (const { bushId } of vision.grids.bushList) {
    if (!state.litBushes.has(bushId)) continue;
    if (bushId <= 32) cast.litLo |= 1 << (bushId - 1);
    else if (bushId <= MASKED_BUSHES) cast.litHi |= 1 << (bushId - 33);
    else cast.litBushes = state.litBushes;
  }
  return cast;
}

/** The caller sets the radius. */
function aim(cast: SightCast, point: Vec2, layer: number, bushId: number): void {
  // Splits the cell index into row and column: with 80 columns, cell 250 is row 3, column 10.
  const cell = cellOf(cast.grids, point);
  cast.row = Math.floor(cell / cast.grids.cols);
  cast.col = cell - cast.row * cast.grids.cols;
  cast.layer = effectiveSightLayer(layer);
  cast.bushId = bushId;
  // Cleared on each aim, because the record is shared and a turret may have set it before.
  cast.ignoreWalls = false;
}

// ---------------------------------------------------------------- immobile units

function hasStaticSightChanged(state: TeamVisionState, observers: readonly VisionObserver[]): boolean {
  // A rolling 32-bit hash over id, whole part of the radius and bush of each immobile observer. It
  // depends on the list order, so the same units in another order also cause a recast.
  let hash = 2166136261 | 0;
  let count = 0;
  for (const { unit, radius } of observers) {
    if (!isStaticObserver(unit)) continue;
    count++;
    hash = Math.imul(hash ^ unit.id, 16777619);
    hash = Math.imul(hash ^ Math.trunc(radius), 16777619);
    hash = Math.imul(hash ^ unit.bushId, 16777619);
  }
  if (hash === state.cachedStaticHash && count === state.cachedStaticCount) return false;
  // The new values are stored at once, so a caller that gets true must recast; the next call with
  // the same units returns false.
  state.cachedStaticHash = hash;
  state.cachedStaticCount = count;
  return true;
}

/**
 * Rebuilds both caches from zero, because casts can add bits but not remove those of a ward that
 * is gone.
 */
function castStaticSight(vision: VisionSystem, team: PlayTeam): void {
  const state = vision.teams[team];
  state.cachedStaticVisible.fill(0);
  state.cachedStaticTrueSight.fill(0);
  const cast = scratchCast;
  cast.grids = vision.grids;
  // No bushes are lit for these casts beyond the observer's own. Otherwise the cache would depend
  // on where moving units stand, which the hash does not cover.
  cast.litLo = 0;
  cast.litHi = 0;
  cast.litBushes = undefined;
  const fountain = vision.map.fountain[team];
  aim(cast, fountain, HIGH_GROUND, 0);
  cast.radius = FOUNTAIN_VISION_RADIUS / vision.cellSize;
  cast.bitmap = state.cachedStaticVisible;
  fillSight(cast);
  cast.radius = getFountainRadius(vision.map) / vision.cellSize;
  cast.bitmap = state.cachedStaticTrueSight;
  fillSight(cast);
  for (const { unit, radius } of vision.teamObserversScratch[team]) {
    if (!isStaticObserver(unit)) continue;
    aim(cast, unit, unit.visionLayer, unit.bushId);
    cast.radius = radius / vision.cellSize;
    // Has to follow `aim`, which clears the flag.
    cast.ignoreWalls = unit.kind === 'turret';
    cast.bitmap = state.cachedStaticVisible;
    castSight(cast);
    const trueSight = trueSightRadiusOf(unit);
    if (trueSight === 0) continue;
    // Position, layer and bush are still those of the first cast; just the radius and the target
    // bitmap change.
    cast.radius = trueSight / vision.cellSize;
    cast.bitmap = state.cachedStaticTrueSight;
    castSight(cast);
  }
}

// ---------------------------------------------------------------- moving units

function addMovingSight(vision: VisionSystem, cast: SightCast, { unit, radius }: VisionObserver): void {
  aim(cast, unit, unit.visionLayer, unit.bushId);
  cast.radius = radius / vision.cellSize;
  // The bitmap is chosen by the unit's own team, so the observers passed in must belong to the
  // team being updated.
  cast.bitmap = vision.teams[unit.team as PlayTeam].visibleBitmap;
  lightFromCell(cast, unit.team === 'blue' ? 0 : 1);
}

// ---------------------------------------------------------------- zones, sweeps and reveals

/** The zone's current position; undefined if the unit it follows no longer exists. */
function zonePoint(zone: TempVisionZone, getUnit: UnitLookup): Vec2 | undefined {
  // A zone without a target is its own point, as it has x and y. A dead target counts as gone, and
  // the zone then lights nothing.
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

/**
 * Whether a circle touches the bush. The bounding circle is tested first: with radius 300 and bush
 * radius 200, centres more than 500 apart are out. After that the point must lie inside the
 * outline or within the radius of an edge. An outline of fewer than three points encloses nothing,
 * so the first test decides alone.
 */
function isBushInReach(bush: MapBush, point: Vec2, radius: number): boolean {
  const reach = radius + bush.radius;
  if (distSq(point.x, point.y, bush.center.x, bush.center.y) > reach * reach) return false;
  return (
    bush.polygon.length < 3 ||
    pointInPolygon(point.x, point.y, bush.polygon) ||
    pointPolygonEdgeDistSq(point.x, point.y, bush.polygon) <= radius * radius
  );
}

/**
 * A shrine zone casts sight that can be blocked and adds no true sight. Other zones fill an
 * unblocked circle, and those with true sight fill the same circle in the second bitmap as well.
 */
function addZoneSight(vision: VisionSystem, cast: SightCast, zone: TempVisionZone, point: Vec2): void {
  const state = vision.teams[zone.team];
  cast.radius = zone.radius / vision.cellSize;
  if (zone.isCrabShrine) {
    aim(cast, point, vision.getVisionLayerAt(point.x, point.y), 0);
    cast.bitmap = state.visibleBitmap;
    castSight(cast);
    return;
  }
  const bushId = vision.getBushIdAt(point.x, point.y);
  aim(cast, point, HIGH_GROUND, bushId);
  cast.bitmap = state.visibleBitmap;
  fillSight(cast);
  if (!zone.isTrueSight) return;
  cast.bitmap = state.trueSightBitmap;
  fillSight(cast);
}

/**
 * A sweep adds to the true-sight bitmap, not to the visible one. A bush in reach is marked as a
 * whole, unless its centre lies on higher ground than the owner or a wall stands between them.
 */
function addScannerSight(vision: VisionSystem, cast: SightCast, scanner: VisionScanner, owner: Unit): void {
  const state = vision.teams[scanner.team];
  aim(cast, owner, owner.visionLayer, owner.bushId);
  cast.radius = scanner.radius / vision.cellSize;
  cast.bitmap = state.trueSightBitmap;
  castSight(cast);
  const ownerLayer = effectiveSightLayer(owner.visionLayer);
  for (const bush of vision.grids.bushList) {
    const { x, y } = bush.center;
    if (!isBushInReach(bush, owner, scanner.radius)) continue;
    if (effectiveSightLayer(vision.getVisionLayerAt(x, y)) > ownerLayer) continue;
    if (vision.grids.sightWalls.segmentHits(owner, bush.center)) continue;
    // The masks in `cast` are already built and do not hold this bush; the unit checks read the
    // set itself.
    state.litBushes.add(bush.bushId);
    for (const cell of vision.grids.bushCells.get(bush.bushId) ?? [])
      vision.setBit(state.trueSightBitmap, cell);
  }
}

/** A unit that attacked from a bush reveals the area around it. */
function addAttackReveal(vision: VisionSystem, cast: SightCast, team: PlayTeam, unit: Unit): void {
  const at = unit.bushAttackRevealPos;
  if (!at) return;
  // Centred on the place of the attack, even if the unit has moved on since; the layer is the
  // unit's current one.
  aim(cast, at, unit.visionLayer, vision.getBushIdAt(at.x, at.y));
  cast.radius = BUSH_CLOSE_REVEAL / vision.cellSize;
  cast.bitmap = vision.teams[team].visibleBitmap;
  castSight(cast);
}

/**
 * Several changed cells within one word count once. Both bitmaps must have the same length.
 */
function countChangedWords(a: FogBitmap, b: FogBitmap): number {
  let changed = 0;
  for (let i = 0; i < a.length; i++) if (a[i] !== b[i]) changed++;
  return changed;
}
