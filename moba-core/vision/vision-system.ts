import type { EventBus } from '#core/kernel/event-bus';
import { pointInPolygon } from '#core/kernel/geometry';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import type { Unit, WardKind } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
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
import { effectiveSightLayer } from '#core/vision/shadowcast';
import { updateTeamBitmap } from '#core/vision/team-bitmaps';
import { activateScanner, addTempVisionZone, dropEndedSight } from '#core/vision/temporary-sight';
import {
  canSpecificViewerSeeUnit,
  canTeamSeeUnit,
  updateTeamVisibleUnits,
} from '#core/vision/unit-visibility';
import { clampCell, type VisionGrids, visionGridsOf } from '#core/vision/vision-grids';
import { awardWardKillVisionScore, updateWardVisionScores } from '#core/vision/vision-score';
import {
  registerWardAndEnforceCap,
  resolveWardPlacement,
  unregisterWard,
  updateDisabledWards,
  upkeepWard,
} from '#core/vision/wards';

export type UnitLookup = (id: number) => Unit | undefined;
export type CampAliveMap = ReadonlyMap<string, CampAliveInfo>;

/**
 * The fog of war of both teams: what each team's units see, which units that shows, and what a team last knew
 * of the jungle. One system belongs to one world; no call may start while another one runs.
 */
export class VisionSystem {
  readonly cellSize = 100;
  readonly width: number;
  readonly height: number;
  readonly grids: VisionGrids;
  readonly disableFogOfWar: boolean;
  readonly teams: Record<PlayTeam, TeamVisionState>;
  /** Each team's seeing units of the latest update; records are reused. */
  readonly teamObserversScratch: Record<PlayTeam, VisionObserver[]> = { blue: [], red: [] };
  readonly visResultScratch: VisibilityResult = {
    visible: false,
    hideReason: 'fog',
    revealedStealth: false,
    revealerOwnerId: undefined,
  };
  readonly tempZones: TempVisionZone[] = [];
  readonly scanners: VisionScanner[] = [];
  nextVisionZoneId = 1;
  /** Next time at which a revealer scores for a revealed hero again. */
  readonly revealScoreCooldown = new Map<number, number>();
  /** Ward ids by owner, oldest first. */
  readonly playerStealthWards = new Map<number, number[]>();
  readonly playerControlWard = new Map<number, number>();
  private updatedOnce = false;

  constructor(
    readonly map: MapLayout,
    options: { disableFogOfWar?: boolean } = {},
  ) {
    this.width = map.width;
    this.height = map.height;
    this.grids = visionGridsOf(map);
    this.disableFogOfWar = options.disableFogOfWar ?? false;
    this.teams = { blue: this.createTeamState(), red: this.createTeamState() };
  }

  /** False until the first update; until then visibility must be asked unit by unit. */
  get hasUpdated(): boolean {
    return this.updatedOnce;
  }

  createTeamState(): TeamVisionState {
    const bitmap = () => new Uint32Array(this.grids.wordCount);
    return {
      visibleBitmap: bitmap(),
      prevBitmap: bitmap(),
      trueSightBitmap: bitmap(),
      cachedStaticVisible: bitmap(),
      cachedStaticTrueSight: bitmap(),
      cachedStaticLitBushes: [],
      cachedStaticHash: -1,
      cachedStaticCount: -1,
      visibleUnits: new Set(),
      prevVisibleUnits: new Set(),
      prevRevealedStealth: new Set(),
      lastSeenAt: new Map(),
      litBushes: new Set(),
      knownCampAlive: new Map(),
      knownCampRespawnAt: new Map(),
      lastDiffByteSize: 0,
    };
  }

  /** Recomputes everything that both teams see, and reports what changed. */
  update(
    units: readonly Unit[],
    timeSec: number,
    tick: number,
    events: EventBus,
    getUnit: UnitLookup,
    campAliveMap?: CampAliveMap,
  ): void {
    dropEndedSight(this, timeSec);
    for (const unit of units) {
      if (!unit.alive) continue;
      if (isStructure(unit)) {
        if (unit.customState._visMetaBaked) continue;
        unit.customState._visMetaBaked = true;
        this.updateUnitSpatialVisionMeta(unit, timeSec);
      } else {
        this.updateUnitSpatialVisionMeta(unit, timeSec);
        if (unit.wardData) upkeepWard(unit, unit.wardData, timeSec);
      }
    }
    updateDisabledWards(this, { units, timeSec, tick, events, getUnit });
    this.updateTeamBitmap('blue', units, timeSec, getUnit);
    this.updateTeamBitmap('red', units, timeSec, getUnit);
    this.updateTeamVisibleUnits('blue', units, timeSec, tick, events, getUnit);
    this.updateTeamVisibleUnits('red', units, timeSec, tick, events, getUnit);
    if (campAliveMap) {
      this.syncStaleCamps('blue', campAliveMap, timeSec, tick, events);
      this.syncStaleCamps('red', campAliveMap, timeSec, tick, events);
    }
    this.updateWardVisionScores(units, timeSec, getUnit);
    this.updatedOnce = true;
  }

  // ---------------------------------------------------------------- the map

  worldToCellX(x: number): number {
    return clampCell(x, this.grids.cols);
  }

  worldToCellY(y: number): number {
    return clampCell(y, this.grids.rows);
  }

  cellIndexAt(x: number, y: number): number {
    return this.worldToCellY(y) * this.grids.cols + this.worldToCellX(x);
  }

  /** The bush at a point; 0 outside bushes. */
  getBushIdAt(x: number, y: number): number {
    return bushIdAt(this, x, y);
  }

  /** 0 low ground, 1 default, 2 the bases' high ground. */
  getVisionLayerAt(x: number, y: number): number {
    return this.grids.layerGrid[this.cellIndexAt(x, y)] ?? 1;
  }

  effectiveSightLayer(layer: number): number {
    return effectiveSightLayer(layer);
  }

  segmentHitsStaticWall(ax: number, ay: number, bx: number, by: number): boolean {
    return this.grids.sightWalls.segmentHits(ax, ay, bx, by);
  }

  /** Refreshes the bush and the sight layer that a unit stands in. */
  updateUnitSpatialVisionMeta(unit: Unit, timeSec: number): void {
    const bushId = bushIdAt(this, unit.x, unit.y);
    if (bushId !== unit.bushId) {
      if (bushId > 0 && unit.bushId === 0) unit.enteredBushAt = timeSec;
      unit.prevBushId = unit.bushId;
      unit.bushId = bushId;
    }
    unit.visionLayer = this.getVisionLayerAt(unit.x, unit.y);
  }

  // ---------------------------------------------------------------- cells

  setBit(bitmap: FogBitmap, index: number): void {
    bitmap[index >>> 5]! |= 1 << (index & 31);
  }

  testBit(bitmap: FogBitmap, index: number): boolean {
    return ((bitmap[index >>> 5] ?? 0) & (1 << (index & 31))) !== 0;
  }

  updateTeamBitmap(team: PlayTeam, units: readonly Unit[], timeSec: number, getUnit: UnitLookup): void {
    updateTeamBitmap(this, team, { units, timeSec, getUnit });
  }

  isCellVisible(team: PlayTeam, col: number, row: number): boolean {
    const { cols, rows } = this.grids;
    if (col < 0 || row < 0 || col >= cols || row >= rows) return false;
    return this.testBit(this.teams[team].visibleBitmap, row * cols + col);
  }

  isPointVisibleToTeam(team: PlayTeam, x: number, y: number): boolean {
    return this.disableFogOfWar || this.testBit(this.teams[team].visibleBitmap, this.cellIndexAt(x, y));
  }

  isPointInTrueSight(team: PlayTeam, x: number, y: number): boolean {
    return this.testBit(this.teams[team].trueSightBitmap, this.cellIndexAt(x, y));
  }

  isCellOrNeighborVisible(team: PlayTeam, x: number, y: number): boolean {
    const { cols, rows } = this.grids;
    const bitmap = this.teams[team].visibleBitmap;
    const col = this.worldToCellX(x);
    const row = this.worldToCellY(y);
    for (let r = Math.max(0, row - 1); r <= Math.min(rows - 1, row + 1); r++) {
      for (let c = Math.max(0, col - 1); c <= Math.min(cols - 1, col + 1); c++) {
        if (this.testBit(bitmap, r * cols + c)) return true;
      }
    }
    return false;
  }

  /** The live bitmap: copy it to keep it beyond the next update. */
  getTeamBitmap(team: PlayTeam): FogBitmap {
    return this.teams[team].visibleBitmap;
  }

  getLastDiffByteSize(team: PlayTeam): number {
    return this.teams[team].lastDiffByteSize;
  }

  // ---------------------------------------------------------------- units

  /** Read the answer before the next call: the record is reused. */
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
    return hasExactLineOfSight(
      this.grids,
      ax,
      ay,
      layerA,
      bushA,
      bx,
      by,
      layerB,
      bushB,
      litBushes,
      ignoredBush,
      ignoreWalls,
    );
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
    return hasNearbyObserverWithWallLos(this, team, { x, y, layer }, { units, timeSec, observers });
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

  updateTeamVisibleUnits(
    team: PlayTeam,
    units: readonly Unit[],
    timeSec: number,
    tick: number,
    events: EventBus,
    getUnit: UnitLookup,
  ): void {
    updateTeamVisibleUnits(this, team, { units, timeSec, tick, events, getUnit });
  }

  /** The live set of units that the team sees, its own included. */
  getTeamVisibleSet(team: PlayTeam): ReadonlySet<number> {
    return this.teams[team].visibleUnits;
  }

  wasRecentlyVisible(team: PlayTeam, unitId: number, timeSec: number, window = 0.2): boolean {
    const state = this.teams[team];
    if (state.visibleUnits.has(unitId)) return true;
    const seenAt = state.lastSeenAt.get(unitId);
    return seenAt !== undefined && timeSec - seenAt <= window;
  }

  // ---------------------------------------------------------------- wards, sweeps, zones, camps, score

  /** Where a ward lands; nothing when the spot is out of reach. */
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

  /** Returns the ids of the owner's older wards that must go. */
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

  syncStaleCamps(
    team: PlayTeam,
    campAliveMap: CampAliveMap,
    timeSec: number,
    tick: number,
    events: EventBus,
  ): void {
    syncStaleCamps(this, team, campAliveMap, { timeSec, tick, events });
  }

  getCampSnapshotsForTeam(team: PlayTeam | 'all', campAliveMap: CampAliveMap): CampSnapshot[] {
    return getCampSnapshotsForTeam(this, team, campAliveMap);
  }

  updateWardVisionScores(units: readonly Unit[], timeSec: number, getUnit: UnitLookup): void {
    updateWardVisionScores(this, units, timeSec, getUnit);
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

function bushIdAt(vision: VisionSystem, x: number, y: number): number {
  if (vision.grids.bushNearGrid[vision.cellIndexAt(x, y)] === 0) return 0;
  const { bushes } = vision.map;
  for (let i = 0; i < bushes.length; i++) {
    const bush = bushes[i]!;
    const dx = x - bush.center.x;
    const dy = y - bush.center.y;
    if (dx * dx + dy * dy > bush.radius * bush.radius) continue;
    if (bush.polygon.length < 3 || pointInPolygon(x, y, bush.polygon)) return bush.bushId;
  }
  return 0;
}
