import { distSq } from '#core/kernel/geometry';
import type { PlayTeam, Team } from '#core/model/basics';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import type { MatchWorld } from '#core/world/match-world';
import {
  areaToEntity,
  castAimOf,
  castToEntity,
  lineBarrierToEntity,
  ringWallToEntity,
  scannerToEntity,
} from '#shared/projection/battle-objects';
import { fillFogGrid } from '#shared/projection/fog-grid';
import type { EventViewer } from '#shared/projection/match-events';
import { type HeroTemplateTable, unitToSnapshotEntity } from '#shared/projection/unit-entity';
import type { FogViewMode } from '#shared/transport/battle-transport';
import { blankEntity, type WireEntity } from '#shared/wire/entity-record';
import { createFogGrid, type FogGrid } from '#shared/wire/fog-codec';

/** A nearsighted hero sees no farther than this. */
const NEARSIGHT_RANGE = 400;
/** Covers the frames of a slow device, which come after several ticks. */
const FALL_SEC = 0.3;
/** Teams look around every third tick. */
const SIGHT_INTERVAL_SEC = 0.11;

export interface FrameReceiver {
  /** 0 when spectating. */
  heroId: number;
  team: PlayTeam;
  spectates: boolean;
}

/**
 * What one receiver may see of a match, gathered once per frame: the entities for the snapshot encoder, the fog, and
 * the sight by which its events are chosen. Keeps its records from frame to frame.
 */
export class FrameView implements EventViewer {
  view: FogViewMode;
  /** Units first, then walls, barriers, areas and scanners. The next frame overwrites the entities. */
  readonly entities: WireEntity[] = [];
  /** The units among the entities. */
  readonly visibleIds = new Set<number>();
  readonly fogGrid: FogGrid = createFogGrid();

  private readonly pool: WireEntity[] = [];
  /** Set while the receiver's own hero is nearsighted: then the team's sight does not count. */
  private nearsighted: Unit | undefined;
  private readonly world: MatchWorld;
  private readonly heroTemplates: HeroTemplateTable;
  private readonly receiver: FrameReceiver;

  constructor(world: MatchWorld, heroTemplates: HeroTemplateTable, receiver: FrameReceiver) {
    this.world = world;
    this.heroTemplates = heroTemplates;
    this.receiver = receiver;
    this.view = receiver.spectates ? 'all' : receiver.team;
  }

  /** Gathers entities and sight as the world stands. */
  gather(): void {
    this.nearsighted = this.findNearsightedHero();
    this.gatherUnits();
    this.gatherObjects();
  }

  /** The receiver's fog, filled anew: all seen without one. */
  refreshFog(): FogGrid {
    const { vision } = this.world;
    if (this.view === 'all') return this.fogGrid.fill(255);
    fillFogGrid(this.fogGrid, vision.getTeamBitmap(this.view), vision.grids.cols, vision.grids.rows);
    return this.fogGrid;
  }

  isPointVisible(x: number, y: number): boolean {
    const { view, nearsighted } = this;
    if (view === 'all') return true;
    const isNear =
      !nearsighted || distSq(x, y, nearsighted.x, nearsighted.y) <= NEARSIGHT_RANGE * NEARSIGHT_RANGE;
    return isNear && this.world.vision.isPointVisibleToTeam(view, x, y);
  }

  private findNearsightedHero(): Unit | undefined {
    const { heroId, team, spectates } = this.receiver;
    const hero = spectates || this.view !== team ? undefined : this.world.getUnit(heroId);
    return hero && (hero.ccMask & CC_FLAGS.nearsight) !== 0 ? hero : undefined;
  }

  private gatherUnits(): void {
    const { world, heroTemplates, entities, pool, visibleIds } = this;
    const { heroId, spectates } = this.receiver;
    const { units } = world;
    let count = 0;
    for (let i = 0; i < units.length; i++) {
      const unit = units[i]!;
      if (!isShown(unit) || !this.seesUnit(unit)) continue;
      if (count === pool.length) pool.push(blankEntity());
      const withSelfDetail = spectates ? unit.kind === 'hero' : unit.id === heroId;
      entities[count] = unitToSnapshotEntity(unit, world, heroTemplates, withSelfDetail, pool[count]);
      visibleIds.add(unit.id);
      count++;
    }
    entities.length = count;
    if (visibleIds.size > count) this.forgetHidden();
  }

  /** Most frames show the same units as the one before: the set is only built anew when one is gone. */
  private forgetHidden(): void {
    this.visibleIds.clear();
    for (const { id } of this.entities) this.visibleIds.add(id);
  }

  private seesUnit(unit: Unit): boolean {
    const { view, nearsighted, world } = this;
    if (view === 'all') return true;
    if (!nearsighted || isAlwaysKnown(unit)) return isKnownToTeam(world, view, unit);
    return world.vision.canSpecificViewerSeeUnit(
      nearsighted,
      unit,
      world.units,
      world.timeSec,
      world.getUnit,
    );
  }

  private gatherObjects(): void {
    const { entities, world } = this;
    const { timeSec: now, primitives, vision } = world;
    for (const wall of primitives.terrainWalls) {
      if (wall.expireAt <= now) continue;
      if (this.knows(wall) || this.isPointVisible(wall.cx, wall.cy))
        entities.push(ringWallToEntity(wall, now));
    }
    for (const barrier of primitives.barriers) {
      const { ax, ay, bx, by, expireAt } = barrier;
      if (expireAt <= now) continue;
      const isSeen =
        this.knows(barrier) ||
        this.isPointVisible((ax + bx) / 2, (ay + by) / 2) ||
        this.isPointVisible(ax, ay) ||
        this.isPointVisible(bx, by);
      if (isSeen) entities.push(lineBarrierToEntity(barrier, now));
    }
    for (const area of primitives.areas) {
      if (area.expireAt <= now) continue;
      if (this.isOwn(area.team) || this.isPointVisible(area.x, area.y))
        entities.push(areaToEntity(area, now));
    }
    for (const unit of world.units) {
      const aim = unit.castState && castAimOf(unit);
      if (aim && this.knows({ team: unit.team, ownerId: unit.id }))
        entities.push(castToEntity(unit, aim, now));
    }
    for (const scanner of vision.getActiveScanners()) {
      const owner = world.getUnit(scanner.ownerId);
      if (scanner.expireAt <= now || !owner?.alive) continue;
      if (this.knows(scanner) || this.isPointVisible(owner.x, owner.y)) {
        entities.push(scannerToEntity(scanner, owner, now));
      }
    }
  }

  /** An object of the receiver's side, or of a unit that it sees. */
  private knows({ team, ownerId }: { team: Team; ownerId: number }): boolean {
    return this.isOwn(team) || this.visibleIds.has(ownerId);
  }

  private isOwn(team: Team): boolean {
    return this.view === 'all' || team === this.view;
  }
}

/** Dead heroes and structures stay in the picture, all other dead leave it. */
export function isShown(unit: Unit): boolean {
  if (unit.alive) return true;
  return unit.kind === 'hero' ? !unit.customState.isTrainingDummy : isStructure(unit);
}

/** Whether a team's view holds the unit: its own, what nobody can hide, and what it sees. */
export function isKnownToTeam(world: MatchWorld, team: PlayTeam, unit: Unit): boolean {
  if (unit.team === team || isAlwaysKnown(unit)) return true;
  return world.vision.getTeamVisibleSet(team).has(unit.id) || sawFall(world, team, unit);
}

function isAlwaysKnown(unit: Unit): boolean {
  return isStructure(unit) || unit.summonData?.templateId === 'spirit_crystal';
}

/**
 * Teams see only the living. A hero that falls before their eyes stays for a moment all the same, so that its death
 * is told as one that they saw.
 */
function sawFall(
  { vision, timeSec }: MatchWorld,
  team: PlayTeam,
  { id, alive, lastDamagedAt }: Unit,
): boolean {
  return (
    !alive &&
    timeSec - lastDamagedAt <= FALL_SEC &&
    vision.wasRecentlyVisible(team, id, lastDamagedAt, SIGHT_INTERVAL_SEC)
  );
}
