/*
 * Keeps the walkable ground that movement prediction runs on in step with the match. `prepare`
 * must come first: it picks the layout, builds a fresh grid and puts up the fountain barrier.
 * After that, `update` compares each frame's entities with the obstacles noted in `structures` and
 * changes the grid only where they differ. After `drop`, `update` does nothing until the next
 * `prepare`.
 */
import { kindFromSnapshot } from '#battle/client/entity-view';
import { getFountainBarrierArc } from '#core/map/fountain';
import { buildMapLayout } from '#core/map/map-layouts';
import { gatesOpenSec, getModeRules } from '#core/map/mode-rules';
import type { PlayTeam, UnitKind } from '#core/model/basics';
import type { MapLayout } from '#core/model/map-layout';
import { NavGrid } from '#core/navigation/nav-grid';
import type { WalkingGround } from '#core/navigation/path-follower';
import type { WireEntity } from '#shared/wire/entity-record';
import { EntityKind } from '#shared/wire/wire-enums';

/**
 * Any other map id, or none, falls back to the layout of classic_5v5.
 */
const OWN_MAPS: ReadonlySet<string | undefined> = new Set(['classic_3v3', 'classic_1v1', 'aram']);
/** Radii of structures whose entity names none. */
const STRUCTURE_RADII: ReadonlyMap<UnitKind, number> = new Map([
  ['nexus', 240],
  ['inhibitor', 160],
  ['turret', 145],
]);
/** Smaller moves of a structure are rounding. */
const MOVED = 2;

interface Obstacle {
  x: number;
  y: number;
  r: number;
}

/** The map data for predicting the local hero: walls, standing structures, and the barrier. */
export class PredictionGround implements WalkingGround {
  navGrid: NavGrid | null = null;
  team: PlayTeam = 'blue';
  readonly small = false;

  private mapId = '';
  private layout: MapLayout | null = null;
  /**
   * What has been entered in the current grid, by entity id; it must be emptied whenever the grid
   * is replaced.
   */
  private readonly structures = new Map<number, Obstacle>();
  private barrierId: number | null = null;
  private barrierUntilSec = 0;

  /** A grid without structures; the terrain of each map is only prepared once. */
  prepare(mapId: string | undefined, modeId: string | undefined, team: PlayTeam): void {
    const wanted = mapId && OWN_MAPS.has(mapId) ? mapId : 'classic_5v5';
    if (!this.layout || this.mapId !== wanted) {
      this.layout = buildMapLayout(wanted);
      // The old grid is handed to the next one below, which must not happen across different
      // layouts.
      this.navGrid = null;
    }
    this.mapId = wanted;
    this.navGrid = new NavGrid(this.layout, this.navGrid ?? undefined);
    this.team = team;
    this.structures.clear();
    // Needs the new team and grid, so it comes last.
    this.raiseBarrier(this.layout, this.navGrid, modeId);
  }

  drop(): void {
    this.navGrid = null;
    this.layout = null;
    this.structures.clear();
  }

  /** At the start of a match, the team is locked in its fountain. */
  private raiseBarrier(layout: MapLayout, grid: NavGrid, modeId: string | undefined): void {
    const { cx, cy, innerR, thickness } = getFountainBarrierArc(layout, this.team);
    this.barrierUntilSec = gatesOpenSec(getModeRules(modeId ?? 'classic_5v5'));
    this.barrierId = grid.addDynamicCircleWall(cx, cy, innerR, thickness, this.team);
  }

  /** Updates structures and the barrier with each frame. Destroyed turrets still block movement. */
  update(entities: ReadonlyMap<number, WireEntity>, matchTimeSec: number): void {
    const { navGrid, structures } = this;
    if (!navGrid) return;
    // Once removed, the barrier stays down until the next `prepare`, even if the match time goes
    // back.
    if (this.barrierId !== null && matchTimeSec >= this.barrierUntilSec) {
      navGrid.removeDynamicObstacle(this.barrierId);
      this.barrierId = null;
    }
    for (const id of structures.keys()) {
      const entity = entities.get(id);
      if (entity && isInTheWay(entity)) continue;
      navGrid.removeStructureObstacle(id);
      structures.delete(id);
    }
    for (const entity of entities.values()) {
      if (!isInTheWay(entity)) continue;
      const { id, x, y } = entity;
      const r = entity.radius > 0 ? entity.radius : STRUCTURE_RADII.get(kindFromSnapshot(entity))!;
      const known = structures.get(id);
      // Compares with the place entered in the grid, not with the last frame, so slow drift adds
      // up: entered at x 1000, a structure at 1002 is left alone, but at 1003 it is entered anew.
      if (known && known.r === r && Math.abs(known.x - x) <= MOVED && Math.abs(known.y - y) <= MOVED)
        continue;
      navGrid.addStructureObstacle(id, x, y, r);
      structures.set(id, { x, y, r });
    }
  }
}

/**
 * Other structures of this wire kind, such as an inhibitor, stop blocking when they die.
 */
function isInTheWay(entity: WireEntity): boolean {
  return entity.kind === EntityKind.Turret && (entity.alive || kindFromSnapshot(entity) === 'turret');
}
