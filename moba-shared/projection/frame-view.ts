import { distSq } from '#core/kernel/geometry';
import type { PlayTeam, Team } from '#core/model/basics';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import { PICKUP_RADIUS } from '#core/world/health-relics';
import type { MatchWorld } from '#core/world/match-world';
import {
  areaToEntity,
  castAimOf,
  castToEntity,
  lineBarrierToEntity,
  relicToEntity,
  ringWallToEntity,
  scannerToEntity,
} from '#shared/projection/battle-objects';
import { fillFogGrid } from '#shared/projection/fog-grid';
import { factAt, NO_ULTIMATE_SLOT } from '#shared/projection/item-badges';
import type { EventViewer } from '#shared/projection/match-events';
import { type HeroTemplateTable, unitToSnapshotEntity } from '#shared/projection/unit-entity';
import type { FogViewMode } from '#shared/transport/battle-transport';
import { blankEntity, type WireEntity } from '#shared/wire/entity-record';
import { createFogGrid, type FogGrid } from '#shared/wire/fog-codec';

/** Vision range of a hero with reduced vision. */
const NEARSIGHT_RANGE = 400;
/** Long enough for slow devices, which skip several ticks between frames. */
const FALL_SEC = 0.3;
/** Vision is updated every third tick. */
const SIGHT_INTERVAL_SEC = 0.11;

export interface FrameReceiver {
  /** 0 when spectating. */
  heroId: number;
  team: PlayTeam;
  spectates: boolean;
  /**
   * Set in matches without other players. Fog then only hides units, areas and deaths, and reduced vision has no
   * effect.
   */
  playsAlone?: boolean;
}

/**
 * What one receiver may see of a match, collected once per frame: entities for the snapshot encoder, fog,
 * and visibility for filtering events. Records are reused.
 */
export class FrameView implements EventViewer {
  view: FogViewMode;
  readonly hearsAll: boolean;
  /** Units first, then walls, barriers, areas and scanners. Overwritten by the next frame. */
  readonly entities: WireEntity[] = [];
  /** The units among the entities. */
  readonly visibleIds = new Set<number>();
  readonly fogGrid: FogGrid = createFogGrid();

  private readonly pool: WireEntity[] = [];
  /** Set while the receiver's hero has reduced vision; the team's vision is then ignored. */
  private nearsighted: Unit | undefined;
  private readonly world: MatchWorld;
  private readonly heroTemplates: HeroTemplateTable;
  private readonly receiver: FrameReceiver;

  constructor(world: MatchWorld, heroTemplates: HeroTemplateTable, receiver: FrameReceiver) {
    this.world = world;
    this.heroTemplates = heroTemplates;
    this.receiver = receiver;
    this.view = receiver.spectates ? 'all' : receiver.team;
    this.hearsAll = receiver.playsAlone === true;
  }

  /** Collects entities and visibility from the current state of the world. */
  gather(): void {
    this.nearsighted = this.findNearsightedHero();
    this.gatherUnits();
    this.gatherObjects();
  }

  /** Updates and returns the receiver's fog; everything is visible if fog is disabled. */
  refreshFog(): FogGrid {
    const { vision } = this.world;
    if (this.view === 'all') return this.fogGrid.fill(255);
    fillFogGrid(this.fogGrid, vision.getTeamBitmap(this.view), vision.grids.cols, vision.grids.rows);
    return this.fogGrid;
  }

  isPointVisible(x: number, y: number): boolean {
    const { view, nearsighted } = this;
    if (view === 'all') return true;
    return nearsighted
      ? distSq(x, y, nearsighted.x, nearsighted.y) <= NEARSIGHT_RANGE * NEARSIGHT_RANGE
      : this.world.vision.isPointVisibleToTeam(view, x, y);
  }

  private findNearsightedHero(): Unit | undefined {
    const { heroId, team, spectates, playsAlone } = this.receiver;
    const hero = spectates || playsAlone || this.view !== team ? undefined : this.world.getUnit(heroId);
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
      const entity = unitToSnapshotEntity(unit, world, heroTemplates, withSelfDetail, pool[count]);
      if (unit.team === this.view && lacksUltimate(unit)) entity.buffs.push(factAt(NO_ULTIMATE_SLOT));
      entities[count] = entity;
      visibleIds.add(unit.id);
      count++;
    }
    entities.length = count;
    if (visibleIds.size > count) this.forgetHidden();
  }

  /** The same units are visible in most frames, so the set is only rebuilt if one has disappeared. */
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
    const { playsAlone } = this.receiver;
    const { timeSec: now, primitives, vision } = world;
    for (const wall of primitives.terrainWalls) {
      if (wall.expireAt <= now) continue;
      if (playsAlone || this.knows(wall) || this.isPointVisible(wall.cx, wall.cy))
        entities.push(ringWallToEntity(wall, now));
    }
    for (const barrier of primitives.barriers) {
      const { ax, ay, bx, by, expireAt } = barrier;
      if (expireAt <= now) continue;
      const isSeen =
        playsAlone ||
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
    // Both teams always know where a relic is, as they do of the spirit crystals.
    for (const [index, relic] of world.healthRelicStates.entries()) {
      if (relic.available) entities.push(relicToEntity(relic, index, PICKUP_RADIUS));
    }
    for (const unit of world.units) {
      const aim = unit.castState && castAimOf(unit);
      if (aim && this.knows({ team: unit.team, ownerId: unit.id }))
        entities.push(castToEntity(unit, aim, now));
    }
    for (const scanner of vision.getActiveScanners()) {
      const owner = world.getUnit(scanner.ownerId);
      if (scanner.expireAt <= now || !owner?.alive) continue;
      if (this.knows(scanner) || (!playsAlone && this.isPointVisible(owner.x, owner.y))) {
        entities.push(scannerToEntity(scanner, owner, now));
      }
    }
  }

  /** Whether the object belongs to the receiver's team or to a visible unit. */
  private knows({ team, ownerId }: { team: Team; ownerId: number }): boolean {
    return this.isOwn(team) || this.visibleIds.has(ownerId);
  }

  private isOwn(team: Team): boolean {
    return this.view === 'all' || team === this.view;
  }
}

function lacksUltimate({ skills }: Unit): boolean {
  return skills !== null && (skills.R.rank === 0 || skills.R.cooldownRemaining > 0);
}

/** Dead heroes and structures remain visible, other dead units do not. */
export function isShown(unit: Unit): boolean {
  if (unit.alive) return true;
  return unit.kind === 'hero' ? !unit.customState.isTrainingDummy : isStructure(unit);
}

/** Whether a unit is sent to a team: its own units, those that cannot be hidden, and visible ones. */
export function isKnownToTeam(world: MatchWorld, team: PlayTeam, unit: Unit): boolean {
  if (unit.team === team || isAlwaysKnown(unit)) return true;
  return world.vision.getTeamVisibleSet(team).has(unit.id) || sawFall(world, team, unit);
}

function isAlwaysKnown(unit: Unit): boolean {
  return isStructure(unit) || unit.summonData?.templateId === 'spirit_crystal';
}

/**
 * Dead units are not visible. A hero that was visible when it died is kept for a moment, so that its death
 * is reported to the team.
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
