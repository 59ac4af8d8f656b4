import type { PingResponse } from '#core/bots/people/pings';
import type { PlayTeam } from '#core/model/basics';
import type { DoctrineNotice } from '#core/model/doctrine';
import type { MatchEvent, MinionDoctrineUpdatedEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';
import { type FrameReceiver, FrameView } from '#shared/projection/frame-view';
import { computeGlobalStats } from '#shared/projection/global-stats';
import { convertCoreEvents, type EventSource } from '#shared/projection/match-events';
import { HeroTemplateTable } from '#shared/projection/unit-entity';
import type { ReplayRecorder } from '#shared/replay/replay-recorder';
import type { ChatMessage, FogViewMode } from '#shared/transport/battle-transport';
import { encodeEventBlock } from '#shared/wire/event-codec';
import type { GlobalStats } from '#shared/wire/global-stats';
import { encodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotEncodeState, resetSnapshotEncodeState } from '#shared/wire/snapshot-state';
import { teamToWire } from '#shared/wire/wire-teams';

/** One frame of a match for one receiver. */
export interface FramePacket {
  snapshotBytes: Uint8Array<ArrayBuffer>;
  /** Null if there are no events that the receiver may know. */
  eventBytes: Uint8Array<ArrayBuffer> | null;
  /** Everything that happened since the frame before, in order. */
  rawEvents: MatchEvent[];
}

/** The fog bitmap is sent when vision has been updated, every third tick; the client keeps the last one. */
const FOG_INTERVAL_TICKS = 3;

/** Encodes what one receiver may see of a match, based on the previous frame. */
export class FrameEncoder implements EventSource {
  /** Sequence number of the last command taken from the player. */
  lastAckSeq = 0;
  nextEventSeq = 1;
  /** The running vote of the receiver's team, set by hosts with several players. */
  surrenderVotes?: Pick<GlobalStats, 'surrenderActive' | 'surrenderYes' | 'surrenderNo'>;
  readonly heroTemplates = new HeroTemplateTable();
  /** What the receiver holds. */
  readonly baseline = createSnapshotEncodeState();
  /** Stored as a tick, because a host that catches up may skip the ticks of a fixed interval. */
  private fogDueTick = 0;
  private readonly frameView: FrameView;
  private readonly world: MatchWorld;
  private readonly receiver: FrameReceiver;

  constructor(world: MatchWorld, receiver: FrameReceiver) {
    this.world = world;
    this.receiver = receiver;
    this.frameView = new FrameView(world, this.heroTemplates, receiver);
  }

  readonly getUnit = (id: number): Unit | undefined => this.world.getUnit(id);

  get view(): FogViewMode {
    return this.frameView.view;
  }

  /** The next frame is full. */
  changeView(view: FogViewMode): void {
    this.frameView.view = view;
    this.forgetBaseline();
  }

  /** Makes the next frame a full one, because the receiver has lost its baseline. */
  forgetBaseline(): void {
    resetSnapshotEncodeState(this.baseline);
  }

  /** With several receivers, the host collects the events once and passes them to each encoder. */
  encode(forceFull: boolean, rawEvents = this.world.drainEvents()): FramePacket {
    const { world, frameView, receiver } = this;
    const { spectates, heroId } = receiver;
    frameView.gather();
    const sendsFog = this.takeFogTurn() || frameView.view === 'all' || forceFull;
    const snapshotBytes = encodeSnapshotFrame(
      {
        serverTick: world.tick,
        forceFull,
        ackCmdSeq: this.lastAckSeq,
        matchTimeDeci: Math.round(world.timeSec * 10),
        entities: frameView.entities,
        viewerTeam: spectates ? undefined : teamToWire(frameView.view === 'red' ? 'red' : 'blue'),
        viewerHeroId: spectates ? undefined : heroId,
        fogGrid: sendsFog ? frameView.refreshFog() : undefined,
        globalStats: Object.assign(computeGlobalStats(world), this.surrenderVotes),
      },
      this.baseline,
    );
    const records = convertCoreEvents(rawEvents, frameView, this);
    return { snapshotBytes, eventBytes: records.length > 0 ? encodeEventBlock(records) : null, rawEvents };
  }

  /** Records what the receiver would see now, without a frame for him. */
  record(recorder: ReplayRecorder): void {
    const { world, frameView } = this;
    frameView.gather();
    if (this.takeFogTurn()) frameView.refreshFog();
    recorder.capture({
      serverTick: world.tick,
      timeMs: 1000 * world.timeSec,
      matchTimeDeci: Math.round(world.timeSec * 10),
      entities: frameView.entities,
      fogGrid: frameView.fogGrid,
      globalStats: computeGlobalStats(world),
      freshEvents: convertCoreEvents(world.drainEvents(), frameView, this),
    });
  }

  private takeFogTurn(): boolean {
    const { tick } = this.world;
    if (tick < this.fogDueTick) return false;
    this.fogDueTick = tick - (tick % FOG_INTERVAL_TICKS) + FOG_INTERVAL_TICKS;
    return true;
  }
}

const ANNOUNCED_DOCTRINE_ACTIONS: ReadonlySet<string> = new Set([
  'afk_fallback',
  'bot_auto',
  'crystal_pickup',
]);

/** What the team's own commander did automatically, as messages for the team. */
export function doctrineNoticesFor(team: PlayTeam, events: readonly MatchEvent[]): DoctrineNotice[] {
  return events.filter(
    (event): event is MinionDoctrineUpdatedEvent =>
      event.type === 'MinionDoctrineUpdated' &&
      event.team === team &&
      ANNOUNCED_DOCTRINE_ACTIONS.has(event.action),
  );
}

export function doctrineChat(text: string): ChatMessage {
  return { channel: 'system', senderId: 0, senderName: '司阵台', text };
}

export function pingReplyChat({ responderId, responderName, reasonZh }: PingResponse): ChatMessage {
  return { channel: 'team', senderId: responderId, senderName: responderName, text: reasonZh };
}
