/*
 * Wires the skill primitives to a navigation grid, a spatial hash and an event bus around the
 * caller's units. A test casts through prims with ctx, advances with step and reads the outcome
 * with take; all of them work on the same context.
 */
import { SkillPrimitives } from '#core/combat/skill-primitives';
import { EventBus } from '#core/kernel/event-bus';
import { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import { TICK_DT } from '#core/model/basics';
import type { MapWall } from '#core/model/map-layout';
import type { MatchEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';
import type { PrimCtx } from '#core/model/world-contexts';
import { NavGrid } from '#core/navigation/nav-grid';
import { openMap } from '#core/testing/open-map';

const SIZE = 6000;

/** Skill primitives on open ground with the given units and walls, without a match. */
export function primitiveBench(units: Unit[], walls: MapWall[] = []) {
  // One counter serves both the context and the primitives, so records made by either draw from
  // the same sequence of ids.
  const ids = { nextRecordId: 1 };
  const events = new EventBus();
  const spatialHash = new SpatialHashGrid(SIZE, SIZE);
  // The world here has just runWithActiveCast, which runs the action at once; any other member is
  // undefined at run time despite the cast.
  const ctx: PrimCtx = {
    world: { runWithActiveCast: (_caster, _skill, _rank, action) => action() } as Partial<World> as World,
    ids,
    tick: 0,
    timeSec: 0,
    navGrid: new NavGrid(openMap({ size: SIZE, walls })),
    spatialHash,
    events,
    units,
    getUnit: (id) => units.find((unit) => unit.id === id),
    zeroSkillCost: false,
    isPointVisibleToTeam: () => true,
    isUnitVisibleToTeam: () => true,
    isUnitVisibleToViewer: () => true,
    onMobilityEnd: () => {},
    onInvalidatePaths: () => {},
    onTargetedHostileCast: () => {},
  };
  const prims = new SkillPrimitives(ids);
  // Fills the hash before the first step, so units can be found by a cast at tick 0.
  spatialHash.rebuildAlive(units);
  return {
    ctx,
    prims,
    /** Advances motions, missiles and areas, and updates the spatial hash. */
    step(ticks = 1): void {
      for (let i = 0; i < ticks; i++) {
        // The clock moves first, so everything in this step sees the new time.
        ctx.timeSec = ++ctx.tick / 30;
        prims.stepTerrainWalls(ctx);
        prims.stepUnitMotions(ctx, TICK_DT);
        // Units may have moved just now; without this rebuild, missiles and areas would search
        // their old positions.
        spatialHash.rebuildAlive(units);
        prims.stepMissiles(ctx, TICK_DT);
        prims.stepAreas(ctx);
      }
    },
    /** Events of one type since the last call. */
    take<T extends MatchEvent['type']>(type: T): Extract<MatchEvent, { type: T }>[] {
      // Draining empties the bus for all types, so a second take for another type finds nothing
      // from the same steps.
      return events.drain().filter((event): event is Extract<MatchEvent, { type: T }> => event.type === type);
    },
  };
}
