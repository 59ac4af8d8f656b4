/*
 * Turns the state of a running match into replay samples, one for each call of `record`. Three
 * views of the same world are refreshed together: a spectating one supplies the entities and the
 * events, and one per team supplies its fog and the ids of what it sees. The entities are thus
 * stored from a single view, and the id sets tell which of them a team saw.
 */
import type { PlayTeam } from '#core/model/basics';
import type { MatchEvent } from '#core/model/match-events';
import type { MatchWorld } from '#core/world/match-world';
import { FrameView } from '#shared/projection/frame-view';
import { computeGlobalStats } from '#shared/projection/global-stats';
import { convertCoreEvents, type EventSource } from '#shared/projection/match-events';
import { HeroTemplateTable } from '#shared/projection/unit-entity';
import { ReplayRecorder } from '#shared/replay/replay-recorder';
import type { MatchMeta } from '#shared/transport/battle-transport';

/** Enough for an hour of a match with ten players per team. */
const MAX_TAPE_BYTES = 60 * 1024 * 1024;
export const TAPE_PRECISION = 'exact_visibility';

/** Records a match with what each team sees of it, for spectators and for the replay. */
export class Tape {
  readonly recorder = new ReplayRecorder({ maxBodyBytes: MAX_TAPE_BYTES, minSampleMs: 0 });
  private readonly source: EventSource;
  private readonly view: FrameView;
  private readonly teamViews: Record<PlayTeam, FrameView>;

  constructor(
    private readonly world: MatchWorld,
    meta: MatchMeta,
  ) {
    const heroTemplates = new HeroTemplateTable();
    const viewOf = (team: PlayTeam, spectates = false) =>
      new FrameView(world, heroTemplates, { heroId: 0, team, spectates });
    // Kept as long as the tape, because it carries the next event number from one call to the
    // next; a new one would start at 1 again.
    this.source = { getUnit: world.getUnit, heroTemplates, nextEventSeq: 1 };
    this.view = viewOf('blue', true);
    this.teamViews = { blue: viewOf('blue'), red: viewOf('red') };
    this.recorder.setMatchMeta(meta);
    this.recorder.setRecordingContext({ source: 'server_live', viewPrecision: TAPE_PRECISION });
    // A sample without events, so that the recording begins with the state at construction.
    this.record([]);
  }

  record(events: readonly MatchEvent[]): void {
    const { world, view } = this;
    const { blue, red } = this.teamViews;
    // Has to precede the capture, which reads all three views as the state of one tick.
    for (const each of [view, blue, red]) each.gather();
    this.recorder.capture({
      serverTick: world.tick,
      timeMs: world.timeSec * 1000,
      matchTimeDeci: Math.round(world.timeSec * 10),
      entities: view.entities,
      teamFog: { blue: blue.refreshFog(), red: red.refreshFog() },
      teamIds: { blue: idsIn(blue), red: idsIn(red) },
      globalStats: computeGlobalStats(world),
      freshEvents: convertCoreEvents(events, view, this.source),
    });
  }
}

function idsIn({ entities }: FrameView): Set<number> {
  return new Set(entities.map(({ id }) => id));
}
