import { buildMapLayout } from '#core/map/map-layouts';
import type { PlayTeam } from '#core/model/basics';
import { applyVisibilityPatch, decodeReplayChunk, type ReplayFrame } from '#shared/replay/replay-chunk';
import type { ReplayFile, ReplayFileHeader } from '#shared/replay/replay-file';
import { filterEventForTeamView, type TeamSight, visibleByFog } from '#shared/replay/team-view';
import type { FogViewMode } from '#shared/transport/battle-transport';
import { WireReader } from '#shared/wire/byte-io';
import { decodeEventBlock, encodeEventBlock } from '#shared/wire/event-codec';
import type { WireEventRecord } from '#shared/wire/event-record';
import {
  createFogGrid,
  type FogGrid,
  type FogMapSize,
  isFogPointVisible,
  readFogBlock,
} from '#shared/wire/fog-codec';
import type { GlobalStats } from '#shared/wire/global-stats';
import { decodeSnapshotFrame, encodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import {
  createSnapshotDecodeState,
  createSnapshotEncodeState,
  resetSnapshotEncodeState,
} from '#shared/wire/snapshot-state';
import { sideToWire } from '#shared/wire/wire-teams';

/** A frame in the form expected by the client. */
export interface ProjectedFrame {
  snapshot: Uint8Array;
  events: Uint8Array | null;
}

type ProjectedHeader = Pick<ReplayFileHeader, 'mapId' | 'viewPrecision'>;

interface AppliedFrame {
  /** The next stored frame is based on this tick. */
  serverTick: number;
  matchTimeDeci: number;
  globalStats: GlobalStats | undefined;
  timeMs: number;
}

interface TeamKnowledge {
  fog: FogGrid;
  /** Whether any fog data was received. */
  hasFog: boolean;
  /** Ids visible to the team according to the file. */
  visible: Set<number>;
}

/**
 * The state of a replay after applying all frames since a keyframe. It can encode this state at any time,
 * completely or for one team's view, as if a match host had sent it.
 */
export class ReplayProjection {
  lastApplied: AppliedFrame | null = null;
  private readonly raw = createSnapshotDecodeState();
  private readonly baseline = createSnapshotEncodeState();
  private readonly teams: Record<PlayTeam, TeamKnowledge> = { blue: knowNothing(), red: knowNothing() };
  private hasExactVisibility = false;
  private readonly header: ProjectedHeader;
  private mapSize: FogMapSize | undefined;

  constructor(header: ProjectedHeader) {
    this.header = header;
  }

  apply({ snapshot, blueFogPatch, redFogPatch, visibilityPatch, serverTick, timeMs }: ReplayFrame): void {
    const { matchTimeDeci } = decodeSnapshotFrame(snapshot, this.raw);
    const { blue, red } = this.teams;
    if (blueFogPatch) applyFogPatch(blue, blueFogPatch);
    if (redFogPatch) applyFogPatch(red, redFogPatch);
    if (visibilityPatch) {
      applyVisibilityPatch(visibilityPatch, blue.visible, red.visible);
      this.hasExactVisibility = true;
    }
    this.lastApplied = { serverTick, matchTimeDeci, globalStats: this.raw.globalStats, timeMs };
  }

  /** Whether the view can be shown without filtering. */
  isStoredView(view: FogViewMode): boolean {
    return view === 'all' || this.header.viewPrecision === 'single_pov';
  }

  /** What a view may know of the events of the latest frame. */
  eventsFor(view: FogViewMode, events: Uint8Array | null): Uint8Array | null {
    if (!events || view === 'all' || this.isStoredView(view)) return events;
    return filterEvents(events, this.sightOf(view));
  }

  /** The latest frame and the given events, filtered for a view. */
  project(view: FogViewMode, events: Uint8Array | null, forceFull: boolean): ProjectedFrame {
    const { raw, lastApplied } = this;
    const frame = {
      serverTick: lastApplied?.serverTick ?? 0,
      ackCmdSeq: 0,
      matchTimeDeci: lastApplied?.matchTimeDeci ?? 0,
      forceFull,
      entities: [...raw.entities.values()],
      globalStats: lastApplied?.globalStats,
    };
    if (view === 'all' || this.isStoredView(view)) {
      const fogGrid = raw.hasFog ? raw.fogGrid : undefined;
      return { snapshot: encodeSnapshotFrame({ ...frame, fogGrid }, this.baseline), events };
    }
    const sight = this.sightOf(view);
    const snapshot = encodeSnapshotFrame(
      {
        ...frame,
        visibleIds: sight.visible,
        viewerTeam: sight.viewerTeam,
        fogGrid: this.fogOf(view) ?? undefined,
      },
      this.baseline,
    );
    return { snapshot, events: this.eventsFor(view, events) };
  }

  /** Makes the next frame a full one. */
  restart(): void {
    resetSnapshotEncodeState(this.baseline);
  }

  /** The fog to display for a view; null for none. */
  fogOf(view: FogViewMode): FogGrid | null {
    if (this.header.viewPrecision === 'single_pov') return this.raw.hasFog ? this.raw.fogGrid : null;
    return view !== 'all' && this.teams[view].hasFog ? this.teams[view].fog : null;
  }

  private sightOf(team: PlayTeam): TeamSight {
    const { entities } = this.raw;
    const viewerTeam = sideToWire(team);
    const fog = this.fogOf(team);
    const mapSize = this.getMapSize();
    const isPointVisible = (x: number, y: number) => fog !== null && isFogPointVisible(fog, x, y, mapSize);
    const visible = this.hasExactVisibility
      ? this.teams[team].visible
      : visibleByFog(viewerTeam, entities, isPointVisible);
    return { viewerTeam, visible, entities, isPointVisible };
  }

  private getMapSize(): FogMapSize {
    if (!this.mapSize) {
      const { width, height } = buildMapLayout(this.header.mapId);
      this.mapSize = { width, height };
    }
    return this.mapSize;
  }
}

/** The score at the end of a recording. Undefined if its last part is damaged; the rest can still be played. */
export function readFinalStats(file: ReplayFile): GlobalStats | undefined {
  const projection = new ReplayProjection(file.header);
  try {
    for (const frame of decodeReplayChunk(file, file.header.keyframes.at(-1)!)) projection.apply(frame);
  } catch {
    return undefined;
  }
  return projection.lastApplied?.globalStats;
}

function knowNothing(): TeamKnowledge {
  return { fog: createFogGrid(), hasFog: false, visible: new Set() };
}

function applyFogPatch(team: TeamKnowledge, patch: Uint8Array): void {
  readFogBlock(new WireReader(patch), team.fog);
  team.hasFog = true;
}

function filterEvents(block: Uint8Array, sight: TeamSight): Uint8Array | null {
  const kept: WireEventRecord[] = [];
  for (const record of decodeEventBlock(block)) {
    const event = filterEventForTeamView(record.event, sight);
    if (event) kept.push(event === record.event ? record : { ...record, event });
  }
  return kept.length > 0 ? encodeEventBlock(kept) : null;
}
