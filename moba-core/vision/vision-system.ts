/*
 * Keeps, for each of the two teams, bitmaps of seen cells and a set of seen units, and answers
 * questions about them between updates. An update runs as a chain: units are surveyed first, then
 * wards are disabled, observers gathered and bitmaps redrawn, and at the end come visible units,
 * camp knowledge and ward scores. Many rules live in helper functions that receive the system
 * itself and share its lists, grids and team states, so the order of steps matters. Queries read
 * what the latest update left behind, while the bush and layer of a single unit can also be
 * refreshed alone.
 */
import type { EventBus } from '#core/kernel/event-bus';
import { distSq, polygonHolds } from '#core/kernel/geometry';
import { IdSet } from '#core/kernel/id-set';
import { truncate } from '#core/kernel/reused-list';
import { PLAY_TEAMS, type PlayTeam, type Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import type { UnitLookup } from '#core/model/systems';
import type { Unit, WardKind } from '#core/model/unit';
import type {
  CampAliveInfo,
  CampSnapshot,
  FogBitmap,
  TeamVisionState,
  TempVisionZone,
  VisibilityResult,
  VisionObserver,
  VisionScanner,
} from '#core/model/vision-records';
import type { NavGrid } from '#core/navigation/nav-grid';
import { getCampSnapshotsForTeam, syncStaleCamps } from '#core/vision/camp-knowledge';
import { hasExactLineOfSight, hasNearbyObserverWithWallLos } from '#core/vision/line-of-sight';
import { collectObservers, trueSightRadiusOf } from '#core/vision/observers';
import { effectiveSightLayer } from '#core/vision/shadowcast';
import { updateTeamBitmap } from '#core/vision/team-bitmaps';
import { activateScanner, addTempVisionZone, dropEndedSight } from '#core/vision/temporary-sight';
import {
  canSpecificViewerSeeUnit,
  canTeamSeeUnit,
  updateTeamVisibleUnits,
} from '#core/vision/unit-visibility';
import { cellOf, clampCell, type VisionGrids, visionGridsOf } from '#core/vision/vision-grids';
import { awardWardKillVisionScore, updateWardVisionScores } from '#core/vision/vision-score';
import {
  registerWardAndEnforceCap,
  resolveWardPlacement,
  unregisterWard,
  updateDisabledWards,
  upkeepWard,
} from '#core/vision/wards';

export type CampAliveMap = ReadonlyMap<string, CampAliveInfo>;

export interface VisionMoment {
  units: readonly Unit[];
  timeSec: number;
  getUnit: UnitLookup;
}

/**
 * One object of this type is refilled for every update, so a helper that keeps it will see later
 * values in it.
 */
export interface VisionUpdate extends VisionMoment {
  tick: number;
  events: EventBus;
}

/**
 * The fog of war for both teams: which cells and units each team sees, and what it knows about the jungle.
 * Each world has one. Calls must not be nested.
 */
export class VisionSystem {
  readonly cellSize = 100;
  readonly width: number;
  readonly height: number;
  readonly grids: VisionGrids;
  /**
   * Makes every point count as visible in isPointVisibleToTeam; isCellVisible and
   * isPointInTrueSight still read the bitmaps.
   */
  readonly disableFogOfWar: boolean;
  readonly teams: Record<PlayTeam, TeamVisionState>;
  /** Each team's observers in the latest update; records are reused. */
  readonly teamObserversScratch: Record<PlayTeam, VisionObserver[]> = { blue: [], red: [] };
  /** Living turrets, control wards, and units that just attacked from a bush, as of the latest update. */
  readonly detectors: Unit[] = [];
  readonly revealedAttackers: Unit[] = [];
  readonly visResultScratch: VisibilityResult = {
    visible: false,
    hideReason: 'fog',
    revealedStealth: false,
    revealerOwnerId: undefined,
  };
  readonly tempZones: TempVisionZone[] = [];
  readonly scanners: VisionScanner[] = [];
  nextVisionZoneId = 1;
  /** Time from which a player can again get score for revealing the same hero. */
  readonly revealScoreCooldown = new Map<number, number>();
  /** Ward ids by owner, oldest first. */
  readonly playerStealthWards = new Map<number, number[]>();
  readonly playerControlWard = new Map<number, number>();
  /**
   * Empty until the first update fills it, so nothing may read it earlier.
   */
  private readonly moment = {} as VisionUpdate;
  private updatedOnce = false;

  constructor(
    readonly map: MapLayout,
    options: { disableFogOfWar?: boolean } = {},
  ) {
    this.width = map.width;
    this.height = map.height;
    // Must come before the team states, whose bitmaps take their length from the grids.
    this.grids = visionGridsOf(map);
    this.disableFogOfWar = options.disableFogOfWar ?? false;
    this.teams = { blue: this.createTeamState(), red: this.createTeamState() };
  }

  /** False until the first update; before that, visibility must be checked for each unit. */
  get hasUpdated(): boolean {
    return this.updatedOnce;
  }

  createTeamState(): TeamVisionState {
    // A typed array starts zeroed, so a new team sees nothing, and each call gives separate
    // storage that no other bitmap shares.
    const bitmap = () => new Uint32Array(this.grids.wordCount);
    return {
      visibleBitmap: bitmap(),
      prevBitmap: bitmap(),
      trueSightBitmap: bitmap(),
      cachedStaticVisible: bitmap(),
      cachedStaticTrueSight: bitmap(),
      cachedStaticHash: -1,
      cachedStaticCount: -1,
      visibleUnits: new IdSet(),
      prevVisibleUnits: new IdSet(),
      prevRevealedStealth: new IdSet(),
      updatedAt: -Infinity,
      lastSeenAt: new Map(),
      heroPlaces: new Map(),
      litBushes: new IdSet(),
      knownCampAlive: new Map(),
      knownCampRespawnAt: new Map(),
      lastDiffByteSize: 0,
    };
  }

  /** Recalculates both teams' vision and reports changes. Allocates only for those events. */
  update(
    units: readonly Unit[],
    timeSec: number,
    tick: number,
    events: EventBus,
    getUnit: UnitLookup,
    campAliveMap?: CampAliveMap,
  ): void {
    const { moment } = this;
    moment.units = units;
    moment.timeSec = timeSec;
    moment.tick = tick;
    moment.events = events;
    moment.getUnit = getUnit;
    dropEndedSight(this, timeSec);
    // Must run before the wards are handled: updateDisabledWards searches the detector list that
    // this fills, and the later steps get living units with a fresh bush and layer.
    this.survey(units, timeSec);
    updateDisabledWards(this, moment);
    for (const team of PLAY_TEAMS) {
      collectObservers(this.teamObserversScratch[team], team, units, timeSec);
      updateTeamBitmap(this, team, moment);
    }
    // A separate loop, so both teams have finished observers and bitmaps before units are judged
    // for either.
    for (const team of PLAY_TEAMS) updateTeamVisibleUnits(this, team, moment);
    if (campAliveMap) for (const team of PLAY_TEAMS) syncStaleCamps(this, team, campAliveMap, moment);
    updateWardVisionScores(this, units, timeSec, getUnit);
    // Set last, so code that runs during the first update still reads hasUpdated as false.
    this.updatedOnce = true;
  }

  /**
   * Updates every unit's position data, and collects the few units that the rules would otherwise have to
   * search for.
   */
  private survey(units: readonly Unit[], timeSec: number): void {
    const { detectors, revealedAttackers } = this;
    // The lists are overwritten from the front and cut afterwards. With five detectors last time
    // and three now, slots 0 to 2 get new units and truncate drops the two left over.
    let detectorCount = 0;
    let revealedCount = 0;
    for (let i = 0; i < units.length; i++) {
      const unit = units[i]!;
      // Dead units are passed over, so they keep their old bush and layer and are in neither list.
      if (!unit.alive) continue;
      this.updateUnitSpatialVisionMeta(unit, timeSec);
      if (unit.wardData) upkeepWard(unit, unit.wardData, timeSec);
      if (trueSightRadiusOf(unit) > 0) detectors[detectorCount++] = unit;
      if (unit.team !== 'neutral' && timeSec < unit.bushAttackRevealUntil)
        revealedAttackers[revealedCount++] = unit;
    }
    truncate(detectors, detectorCount);
    truncate(revealedAttackers, revealedCount);
  }

  // ---------------------------------------------------------------- the map

  worldToCellX(x: number): number {
    return clampCell(x, this.grids.cols);
  }

  worldToCellY(y: number): number {
    return clampCell(y, this.grids.rows);
  }

  cellIndexAt(x: number, y: number): number {
    // Cells are numbered row by row: in a grid of 150 columns, column 3 of row 2 is 2 * 150 + 3 =
    // 303.
    return this.worldToCellY(y) * this.grids.cols + this.worldToCellX(x);
  }

  /** The id of the bush at a point, or 0. */
  getBushIdAt(x: number, y: number): number {
    // A zero in bushNearGrid answers at once; only other cells need the search through the bush
    // shapes.
    return this.grids.bushNearGrid[this.cellIndexAt(x, y)] === 0 ? 0 : bushIdAt(this, { x, y });
  }

  /** 0 low ground, 1 normal, 2 raised ground of the bases. */
  getVisionLayerAt(x: number, y: number): number {
    return this.grids.layerGrid[this.cellIndexAt(x, y)] ?? 1;
  }

  effectiveSightLayer(layer: number): number {
    // The bare name means the imported function here, not this method, so the call does not
    // recurse. The same holds for the other methods that share a name with their helper.
    return effectiveSightLayer(layer);
  }

  segmentHitsStaticWall(ax: number, ay: number, bx: number, by: number): boolean {
    return this.grids.sightWalls.segmentHits({ x: ax, y: ay }, { x: bx, y: by });
  }

  /** Updates the unit's current bush and vision layer. */
  updateUnitSpatialVisionMeta(unit: Unit, timeSec: number): void {
    const cell = cellOf(this.grids, unit);
    const bushId = this.grids.bushNearGrid[cell] === 0 ? 0 : bushIdAt(this, unit);
    if (bushId !== unit.bushId) {
      // The entry time is set only when coming from open ground. Walking from bush 4 straight into
      // bush 7 changes prevBushId to 4 and bushId to 7 but keeps the earlier time.
      if (bushId > 0 && unit.bushId === 0) unit.enteredBushAt = timeSec;
      unit.prevBushId = unit.bushId;
      unit.bushId = bushId;
    }
    unit.visionLayer = this.grids.layerGrid[cell] ?? 1;
  }

  // ---------------------------------------------------------------- cells

  setBit(bitmap: FogBitmap, index: number): void {
    // Each word holds 32 cells: index 70 is bit 6 of word 2, because 70 >>> 5 is 2 and 70 & 31 is
    // 6.
    bitmap[index >>> 5]! |= 1 << (index & 31);
  }

  testBit(bitmap: FogBitmap, index: number): boolean {
    // Compares with !== 0 because bit 31 makes the masked value negative, and a test for greater
    // than zero would miss it. An index beyond the bitmap reads as not set.
    return ((bitmap[index >>> 5] ?? 0) & (1 << (index & 31))) !== 0;
  }

  isCellVisible(team: PlayTeam, col: number, row: number): boolean {
    const { cols, rows } = this.grids;
    // Without this check, column 150 of row 0 in a grid of 150 columns would read index 150, which
    // is column 0 of row 1.
    if (col < 0 || row < 0 || col >= cols || row >= rows) return false;
    return this.testBit(this.teams[team].visibleBitmap, row * cols + col);
  }

  isPointVisibleToTeam(team: PlayTeam, x: number, y: number): boolean {
    return this.disableFogOfWar || this.testBit(this.teams[team].visibleBitmap, this.cellIndexAt(x, y));
  }

  isPointInTrueSight(team: PlayTeam, x: number, y: number): boolean {
    return this.testBit(this.teams[team].trueSightBitmap, this.cellIndexAt(x, y));
  }

  isCellOrNeighborVisible(team: PlayTeam, { x, y }: Readonly<Vec2>): boolean {
    const { cols, rows } = this.grids;
    const bitmap = this.teams[team].visibleBitmap;
    const col = this.worldToCellX(x);
    const row = this.worldToCellY(y);
    // Checks the block of up to nine cells around the point. The limits cut it at the map's edge,
    // so a corner cell looks at four.
    for (let r = Math.max(0, row - 1); r <= Math.min(rows - 1, row + 1); r++) {
      for (let c = Math.max(0, col - 1); c <= Math.min(cols - 1, col + 1); c++) {
        if (this.testBit(bitmap, r * cols + c)) return true;
      }
    }
    return false;
  }

  /** The internal bitmap, overwritten by the next update; copy it to keep it. */
  getTeamBitmap(team: PlayTeam): FogBitmap {
    return this.teams[team].visibleBitmap;
  }

  getLastDiffByteSize(team: PlayTeam): number {
    return this.teams[team].lastDiffByteSize;
  }

  // ---------------------------------------------------------------- units

  /** The returned record is reused by the next call. */
  canTeamSeeUnit(
    team: PlayTeam,
    unit: Unit,
    units: readonly Unit[],
    timeSec: number,
    getUnit: UnitLookup,
    wasVisible = false,
    observers?: readonly VisionObserver[],
    allyRevealActive = true,
  ): VisibilityResult {
    return canTeamSeeUnit(this, team, unit, {
      units,
      timeSec,
      getUnit,
      wasVisible,
      observers,
      allyRevealActive,
    });
  }

  hasExactLineOfSight(
    ax: number,
    ay: number,
    layerA: number,
    bushA: number,
    bx: number,
    by: number,
    layerB: number,
    bushB: number,
    litBushes?: ReadonlySet<number>,
    ignoredBush = 0,
    ignoreWalls = false,
  ): boolean {
    const viewer = { x: ax, y: ay, visionLayer: layerA, bushId: bushA };
    const target = { x: bx, y: by, visionLayer: layerB, bushId: bushB };
    return hasExactLineOfSight(this.grids, viewer, target, litBushes, ignoredBush, ignoreWalls);
  }

  hasNearbyObserverWithWallLos(
    team: PlayTeam,
    x: number,
    y: number,
    units: readonly Unit[],
    timeSec: number,
    observers?: readonly VisionObserver[],
    layer = 0,
  ): boolean {
    // The point is tested as if it lay outside any bush, and on layer 0 unless the caller gives
    // another.
    return hasNearbyObserverWithWallLos(
      this,
      team,
      { x, y, visionLayer: layer, bushId: 0 },
      { units, timeSec, observers },
    );
  }

  canSpecificViewerSeeUnit(
    viewer: Unit,
    target: Unit,
    _units: readonly Unit[],
    timeSec: number,
    _getUnit: UnitLookup,
  ): boolean {
    return canSpecificViewerSeeUnit(this, viewer, target, timeSec);
  }

  /** The internal set of units visible to the team, including its own. */
  getTeamVisibleSet(team: PlayTeam): ReadonlySet<number> {
    return this.teams[team].visibleUnits;
  }

  wasRecentlyVisible(team: PlayTeam, unitId: number, timeSec: number, window = 0.2): boolean {
    const state = this.teams[team];
    // Units visible now pass without a look at the time. Otherwise, with the default window, a
    // unit last seen at 10.0 still counts at 10.1 but not at 10.3, and one never recorded does not
    // count.
    if (state.visibleUnits.has(unitId)) return true;
    const seenAt = state.lastSeenAt.get(unitId);
    return seenAt !== undefined && timeSec - seenAt <= window;
  }

  // ---------------------------------------------------------------- wards, sweeps, zones, camps, score

  /** Where a ward is placed; null if the point is out of range. */
  resolveWardPlacement(
    owner: Unit,
    x: number,
    y: number,
    range: number,
    navGrid: NavGrid,
    units: readonly Unit[],
  ): Vec2 | null {
    return resolveWardPlacement(this, owner, { x, y }, { range, navGrid, units });
  }

  /** Returns the ids of older wards that must be removed because the owner has too many. */
  registerWardAndEnforceCap(owner: Unit, wardId: number, kind: WardKind): number[] {
    return registerWardAndEnforceCap(this, owner, wardId, kind);
  }

  unregisterWard(ownerId: number, wardId: number, kind: WardKind): void {
    unregisterWard(this, ownerId, wardId, kind);
  }

  activateScanner(
    ownerId: number,
    team: PlayTeam,
    durationSec: number,
    radius: number,
    timeSec: number,
  ): void {
    activateScanner(this, { ownerId, team, radius, expireAt: timeSec + durationSec });
  }

  getActiveScanners(): readonly VisionScanner[] {
    return this.scanners;
  }

  addTempVisionZone(zone: Omit<TempVisionZone, 'id'>): number {
    return addTempVisionZone(this, zone);
  }

  getTempVisionZones(): readonly TempVisionZone[] {
    return this.tempZones;
  }

  getCampSnapshotsForTeam(team: PlayTeam | 'all', campAliveMap: CampAliveMap): CampSnapshot[] {
    return getCampSnapshotsForTeam(this, team, campAliveMap);
  }

  awardWardKillVisionScore(
    ward: Unit,
    killer: Unit | null | undefined,
    timeSec: number,
    getUnit: UnitLookup,
  ): void {
    awardWardKillVisionScore(ward, killer ?? null, timeSec, getUnit);
  }
}

/**
 * Finds the bush by a scan in list order, so where bushes overlap the earlier one wins. bushDiscs
 * must run parallel to bushList with three numbers per bush, the centre's x and y and the radius:
 * those of bush 2 are at 6, 7 and 8.
 */
function bushIdAt({ grids }: VisionSystem, point: Readonly<Vec2>): number {
  const { bushList, bushDiscs } = grids;
  for (let i = 0; i < bushList.length; i++) {
    const radius = bushDiscs[i * 3 + 2]!;
    // A point outside the disc is ruled out without the costlier polygon test, so the disc must
    // enclose the whole polygon.
    if (distSq(point.x, point.y, bushDiscs[i * 3]!, bushDiscs[i * 3 + 1]!) > radius * radius) continue;
    const { bushId, polygon } = bushList[i]!;
    // With fewer than three corners there is no area to test, and the disc alone decides.
    if (polygon.length < 3 || polygonHolds(polygon, point)) return bushId;
  }
  return 0;
}
