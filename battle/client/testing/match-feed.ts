/*
 * Wraps a world and one of its heroes and exchanges encoded bytes with a client: command batches
 * come in through `take`, snapshots and events go out through `step` or `frame`. Commands act on
 * the world at once, but the client learns of their effect, and of the acknowledged number, from
 * the next frame. The view, the event source and the snapshot baseline live as long as the feed,
 * so one feed serves one viewer.
 */
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';
import { FrameView } from '#shared/projection/frame-view';
import { computeGlobalStats } from '#shared/projection/global-stats';
import { convertCoreEvents, type EventSource } from '#shared/projection/match-events';
import { coreResultToRejectCode, translateV4ToCoreCommand } from '#shared/projection/unit-commands';
import { HeroTemplateTable } from '#shared/projection/unit-entity';
import type { WelcomeMessage } from '#shared/transport/battle-transport';
import { decodeCommandBatch } from '#shared/wire/command-codec';
import type { CmdAck } from '#shared/wire/command-record';
import { encodeEventBlock } from '#shared/wire/event-codec';
import { encodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotEncodeState } from '#shared/wire/snapshot-state';
import { teamToWire } from '#shared/wire/wire-teams';

export interface FeedFrame {
  snapshot: Uint8Array;
  events: Uint8Array | null;
}

/**
 * With 3, the frames of ticks 6 and 9 carry the fog grid and those of 7 and 8 leave it undefined;
 * a forced full frame carries it on any tick.
 */
const FOG_EVERY_TICKS = 3;

/** The server's side of a match for one player, for tests and benchmarks of the client. */
export class MatchFeed {
  readonly world: MatchWorld;
  readonly hero: Unit;
  /** Number of the last accepted command. */
  ackSeq = 0;

  private readonly view: FrameView;
  private readonly eventSource: EventSource;
  private readonly baseline = createSnapshotEncodeState();

  constructor(world: MatchWorld, hero: Unit) {
    const heroTemplates = new HeroTemplateTable();
    const team = hero.team === 'red' ? 'red' : 'blue';
    this.world = world;
    this.hero = hero;
    this.view = new FrameView(world, heroTemplates, { heroId: hero.id, team, spectates: false });
    // `getUnit` is handed over as a bare function, so it has to work without being called on the
    // world.
    this.eventSource = { getUnit: world.getUnit, heroTemplates, nextEventSeq: 1 };
  }

  welcome(serverTime = 0): WelcomeMessage {
    const { world, hero } = this;
    return {
      playerId: hero.playerId ?? '',
      heroEntityId: hero.id,
      team: hero.team === 'red' ? 'red' : 'blue',
      phase: 'playing',
      serverTime,
      sessionEpoch: 1,
      matchMeta: {
        matchId: `feed_${world.rng.seed}`,
        mapId: world.map.variant,
        modeId: world.modeId,
        players: world.heroes.map(({ id, playerId, name, heroId, team, spells }) => ({
          entityId: id,
          playerId: playerId ?? '',
          name,
          heroId: heroId ?? '',
          skinId: '',
          team: team === 'red' ? 'red' : 'blue',
          isBot: false,
          spells: spells?.map(({ spellId }) => spellId),
        })),
      },
    };
  }

  /** Executes a batch of commands and returns answers to the refused ones. */
  take(batch: Uint8Array): CmdAck[] {
    const refused: CmdAck[] = [];
    for (const command of decodeCommandBatch(batch).commands) {
      // Set before the order is tried, so a refused command, or one without a translation, counts
      // as acknowledged too.
      this.ackSeq = command.seq;
      const order = translateV4ToCoreCommand(command);
      // Without a translation there is no result and the command gets no answer; of three commands
      // with only the second refused, one entry is returned.
      const result = order && this.world.applyUnitCommand(this.hero, order);
      if (result && !result.ok) {
        refused.push({ seq: command.seq, code: coreResultToRejectCode(result.code), extra: 0 });
      }
    }
    return refused;
  }

  /** Advances the match by one tick and returns its frame. */
  step(): FeedFrame {
    this.world.stepTick();
    return this.frame();
  }

  frame(forceFull = false): FeedFrame {
    const { world, hero, view, ackSeq } = this;
    // Gathered anew first, because the entities, the fog and the conversion of events below all
    // use this view.
    view.gather();
    const snapshot = encodeSnapshotFrame(
      {
        serverTick: world.tick,
        ackCmdSeq: ackSeq,
        matchTimeDeci: Math.round(world.timeSec * 10),
        forceFull,
        entities: view.entities,
        viewerTeam: teamToWire(hero.team),
        viewerHeroId: hero.id,
        fogGrid: forceFull || world.tick % FOG_EVERY_TICKS === 0 ? view.refreshFog() : undefined,
        globalStats: computeGlobalStats(world),
      },
      this.baseline,
    );
    const events = convertCoreEvents(world.drainEvents(), view, this.eventSource);
    return { snapshot, events: events.length > 0 ? encodeEventBlock(events) : null };
  }
}
