import type { MatchEvent } from '#core/model/match-events';
import type { MatchWorld } from '#core/world/match-world';
import { fillFogGrid } from '#shared/projection/fog-grid';
import { FrameView } from '#shared/projection/frame-view';
import { computeGlobalStats } from '#shared/projection/global-stats';
import { convertCoreEvents, type EventSource } from '#shared/projection/match-events';
import { HeroTemplateTable } from '#shared/projection/unit-entity';
import { ReplayRecorder } from '#shared/replay/replay-recorder';
import type { MatchMeta } from '#shared/transport/battle-transport';
import { createFogGrid } from '#shared/wire/fog-codec';

/** Enough for an hour of a match with ten players per team. */
const MAX_TAPE_BYTES = 60 * 1024 * 1024;
export const TAPE_PRECISION = 'terrain_fog_approx';

/** Records a match with the fog of both teams, for spectators and for the replay. */
export class Tape {
  readonly recorder = new ReplayRecorder({ maxBodyBytes: MAX_TAPE_BYTES, minSampleMs: 0 });
  private readonly source: EventSource;
  private readonly view: FrameView;
  private readonly teamFog = { blue: createFogGrid(), red: createFogGrid() };

  constructor(
    private readonly world: MatchWorld,
    meta: MatchMeta,
  ) {
    this.source = { getUnit: world.getUnit, heroTemplates: new HeroTemplateTable(), nextEventSeq: 1 };
    this.view = new FrameView(world, this.source.heroTemplates, { heroId: 0, team: 'blue', spectates: true });
    this.recorder.setMatchMeta(meta);
    this.recorder.setRecordingContext({ source: 'server_live', viewPrecision: TAPE_PRECISION });
    this.record([]);
  }

  record(events: readonly MatchEvent[]): void {
    const { world, view, teamFog } = this;
    const { vision, timeSec } = world;
    view.gather();
    for (const team of ['blue', 'red'] as const)
      fillFogGrid(teamFog[team], vision.getTeamBitmap(team), vision.grids.cols, vision.grids.rows);
    this.recorder.capture({
      serverTick: world.tick,
      timeMs: timeSec * 1000,
      matchTimeDeci: Math.round(timeSec * 10),
      entities: view.entities,
      teamFog,
      globalStats: computeGlobalStats(world),
      freshEvents: convertCoreEvents(events, view, this.source),
    });
  }
}
