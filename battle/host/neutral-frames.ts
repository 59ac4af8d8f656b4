/*
 * Turns the current state of a world into one frame with entities, fog, events and scores for both
 * teams and for the full view. Shown units are encoded and their ids gathered first, because
 * converting the events reads these id sets. The capture also drains the world's events, so the
 * raw events are handed back beside the frame for a caller that needs them too.
 */
import type { FrameEncoder } from '#battle/host/frame-encoder';
import type { PlayTeam } from '#core/model/basics';
import type { MatchEvent } from '#core/model/match-events';
import type { MatchWorld } from '#core/world/match-world';
import { fillFogGrid } from '#shared/projection/fog-grid';
import { isKnownToTeam, isShown } from '#shared/projection/frame-view';
import { computeGlobalStats } from '#shared/projection/global-stats';
import { convertCoreEvents } from '#shared/projection/match-events';
import { unitToSnapshotEntity } from '#shared/projection/unit-entity';
import type { FogViewMode, MatchOverInfo } from '#shared/transport/battle-transport';
import { FOG_VIEW_MODES } from '#shared/transport/battle-transport';
import { blankEntity, type WireEntity } from '#shared/wire/entity-record';
import { encodeEventBlock } from '#shared/wire/event-codec';
import { createFogGrid, type FogGrid } from '#shared/wire/fog-codec';
import type { GlobalStats } from '#shared/wire/global-stats';

/**
 * One simulated tick with the data for all views, so that the view can be changed without simulating again.
 */
export interface NeutralDelayedFrame {
  simTimeSec: number;
  serverTick: number;
  matchTimeDeci: number;
  entities: WireEntity[];
  visibleIds: Record<PlayTeam, Set<number>>;
  fog: Record<PlayTeam, FogGrid>;
  events: Record<FogViewMode, Uint8Array<ArrayBuffer> | null>;
  globalStats: GlobalStats;
  tickMs: number;
  chats: string[];
  over?: MatchOverInfo;
}

/** Fog changes slowly and is large: frames between two samples share one. */
const FOG_INTERVAL_TICKS = 3;

/** Records a tick. The fog of `earlier` is reused if it is recent enough. */
export function captureNeutralDelayedFrame(
  world: MatchWorld,
  frames: FrameEncoder,
  { tickMs, over, earlier }: { tickMs: number; over?: MatchOverInfo; earlier?: NeutralDelayedFrame },
): { rawEvents: MatchEvent[]; frame: NeutralDelayedFrame } {
  const { vision, units, timeSec, tick } = world;
  const entities: WireEntity[] = [];
  const capturedIds = new Set<number>();
  // Copies, because the loop below adds units that a team knows of, and the sets of the vision
  // itself must not grow with them.
  const visibleIds = {
    blue: new Set(vision.getTeamVisibleSet('blue')),
    red: new Set(vision.getTeamVisibleSet('red')),
  };
  for (const unit of units) {
    if (!isShown(unit)) continue;
    // The frame serves every view, so each hero gets the detail, not just one.
    const withSelfDetail = unit.kind === 'hero';
    entities.push(unitToSnapshotEntity(unit, world, frames.heroTemplates, withSelfDetail, blankEntity()));
    capturedIds.add(unit.id);
    if (isKnownToTeam(world, 'blue', unit)) visibleIds.blue.add(unit.id);
    if (isKnownToTeam(world, 'red', unit)) visibleIds.red.add(unit.id);
  }

  // Tick 6 samples new fog, and ticks 7 and 8 pass on the same grid if the caller hands in the
  // frame before. Without an earlier frame, or with a match result, the fog is sampled anew.
  const isFogFresh = earlier && !over && tick % FOG_INTERVAL_TICKS !== 0;
  const rawEvents = world.drainEvents();
  const eventsFor = (view: FogViewMode): Uint8Array<ArrayBuffer> | null => {
    const viewer = {
      view,
      visibleIds: view === 'all' ? capturedIds : visibleIds[view],
      isPointVisible: (x: number, y: number) => view === 'all' || vision.isPointVisibleToTeam(view, x, y),
    };
    const records = convertCoreEvents(rawEvents, viewer, frames);
    return records.length > 0 ? encodeEventBlock(records) : null;
  };
  // Assigned by position, so FOG_VIEW_MODES has to list 'all', 'blue' and 'red' in this order. A
  // view without any records gets null instead of an empty block.
  const [all = null, blue = null, red = null] = FOG_VIEW_MODES.map(eventsFor);
  const frame: NeutralDelayedFrame = {
    simTimeSec: timeSec,
    serverTick: tick,
    matchTimeDeci: Math.round(timeSec * 10),
    entities,
    visibleIds,
    fog: isFogFresh ? earlier.fog : { blue: sampleFog(world, 'blue'), red: sampleFog(world, 'red') },
    events: { all, blue, red },
    globalStats: computeGlobalStats(world),
    tickMs,
    chats: [],
    over,
  };
  return { rawEvents, frame };
}

function sampleFog({ vision }: MatchWorld, team: PlayTeam): FogGrid {
  // A new grid for each sample, because earlier frames may still hold the last one.
  const grid = createFogGrid();
  fillFogGrid(grid, vision.getTeamBitmap(team), vision.grids.cols, vision.grids.rows);
  return grid;
}
