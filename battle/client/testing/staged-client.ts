/*
 * Connects a `BattleClient` to a feed made of a few closures, so that a test decides what each
 * frame holds. `frame` fills up a sparse description with defaults, encodes it and sends it;
 * `show` then moves the shared clock and samples the units. Commands travel the other way: they
 * are decoded, kept in `batches` and passed to `onCommand`, and never refused. The constructor
 * already sends the welcome.
 */
import { BattleClient } from '#battle/client/battle-client';
import { FeedTransport } from '#battle/client/testing/feed-transport';
import type { FeedFrame } from '#battle/client/testing/match-feed';
import { TICKS_PER_SECOND } from '#core/model/basics';
import type { MatchMeta, TransportMode, WelcomeMessage } from '#shared/transport/battle-transport';
import { decodeCommandBatch } from '#shared/wire/command-codec';
import type { CmdAck, CommandBatch } from '#shared/wire/command-record';
import { blankEntity, type WireEntity } from '#shared/wire/entity-record';
import { encodeEventBlock } from '#shared/wire/event-codec';
import type { WireEvent } from '#shared/wire/event-record';
import { encodeSnapshotFrame, type SnapshotFrameInput } from '#shared/wire/snapshot-codec';
import { createSnapshotEncodeState } from '#shared/wire/snapshot-state';
import { EntityKind } from '#shared/wire/wire-enums';

export interface StagedFrame extends Partial<SnapshotFrameInput> {
  tick: number;
  units?: Partial<WireEntity>[];
  /** Numbered consecutively, starting after the last frame. */
  events?: WireEvent[];
}

/**
 * A battle client for which the test writes the match, frame by frame. Time does not pass between calls, and
 * the transport answers at once.
 */
export class StagedClient {
  nowMs = 1000;
  readonly batches: CommandBatch[] = [];
  readonly transport: FeedTransport;
  readonly client: BattleClient;
  /** Called when the transport accepts a command. */
  onCommand: (batch: CommandBatch) => void = () => {};
  /**
   * Raised before use, so the first event gets 1; after a frame with two events the next one
   * starts at 3.
   */
  eventSeq = 0;

  private readonly sent = createSnapshotEncodeState();
  readonly heroId: number;

  constructor({ mode = 'offline_core' as TransportMode, heroId = 1 } = {}) {
    this.heroId = heroId;
    const feed = {
      welcome: () => this.welcome(),
      frame: () => this.encode({ tick: 0 }),
      step: () => this.encode({ tick: 0 }),
      take: (bytes: Uint8Array): CmdAck[] => {
        const batch = decodeCommandBatch(bytes);
        this.batches.push(batch);
        // Looked up at the moment of the call, so a test can replace it after construction; the
        // batch is already in `batches` by then.
        this.onCommand(batch);
        return [];
      },
    };
    this.transport = new FeedTransport(feed, mode, { now: () => this.nowMs });
    this.client = new BattleClient(this.transport, { now: () => this.nowMs });
    this.transport.welcome(this.welcome());
  }

  /**
   * `meta` changes single members of `matchMeta`, while a `matchMeta` in `more` replaces the whole
   * of it, because `more` is spread last.
   */
  welcome(meta: Partial<MatchMeta> = {}, more: Partial<WelcomeMessage> = {}): WelcomeMessage {
    return {
      playerId: 'p1',
      heroEntityId: this.heroId,
      team: 'blue',
      phase: 'playing',
      serverTime: 5000,
      sessionEpoch: 7,
      matchMeta: { matchId: 'm1', mapId: 'classic_5v5', modeId: 'classic_5v5', players: PLAYERS, ...meta },
      ...more,
    };
  }

  /** Sends a frame. By default, its units are heroes with full health. */
  frame(frame: StagedFrame): void {
    this.transport.sendFrame(this.encode(frame));
  }

  /**
   * Whatever else the test gives, such as `forceFull`, is spread last and wins over the defaults;
   * an `entities` list would therefore replace the `units`.
   */
  encode({ tick, units = [{ id: 1 }], events = [], ...input }: StagedFrame): FeedFrame {
    const snapshot = encodeSnapshotFrame(
      {
        serverTick: tick,
        ackCmdSeq: 0,
        matchTimeDeci: Math.round((tick * 10) / TICKS_PER_SECOND),
        entities: units.map((unit) => Object.assign(blankEntity(), HERO, unit)),
        ...input,
      },
      this.sent,
    );
    const records = events.map((event) => ({ eventSeq: ++this.eventSeq, tick, event }));
    return { snapshot, events: records.length > 0 ? encodeEventBlock(records) : null };
  }

  /** Lets the client show one display frame. */
  show(dtSec = 1 / 60) {
    // Moved before the update, since the client and the transport both read this clock.
    this.nowMs += dtSec * 1000;
    this.client.update(dtSec);
    return this.client.sampleInterpolatedUnits();
  }
}

const HERO: Partial<WireEntity> = { kind: EntityKind.Hero, radius: 65, hp: 600, maxHp: 600, level: 1 };

/**
 * The first entry gets entity 1 and player `p1`, the same as the default `heroId` and the player
 * in `welcome`, so these have to change together.
 */
const PLAYERS: MatchMeta['players'] = [
  ['blue', 'agis'],
  ['red', 'kazar'],
].map(([team, heroId], index) => ({
  entityId: index + 1,
  playerId: `p${index + 1}`,
  name: `player ${index + 1}`,
  heroId: heroId!,
  skinId: index === 0 ? `${heroId}_gold` : '',
  team: team as 'blue' | 'red',
  isBot: false,
  spells: ['s_flash', 's_ignite'],
}));
