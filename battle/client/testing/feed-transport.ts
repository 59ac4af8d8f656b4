import type { FeedFrame, MatchFeed } from '#battle/client/testing/match-feed';
import type {
  BattleTransport,
  MatchOverInfo,
  TransportMode,
  TransportStats,
  WelcomeMessage,
} from '#shared/transport/battle-transport';
import { TransportCallbacks } from '#shared/transport/transport-callbacks';

/** Delivers something over the connection, either later or at once. */
export type Deliver = (deliver: () => void) => void;

const AT_ONCE: Deliver = (deliver) => deliver();

/** The server's side of a match: `MatchFeed`, or something simpler. */
export type Feed = Pick<MatchFeed, 'welcome' | 'frame' | 'step' | 'take'>;

/**
 * Makes a match feed available as a transport. Without simulated connections it answers during every call, as
 * local hosts may do.
 */
export class FeedTransport extends TransportCallbacks implements BattleTransport {
  mode: TransportMode;
  /** Everything the client sent besides orders. */
  readonly acks: number[] = [];
  resyncs = 0;

  private readonly feed: Feed;
  private readonly up: Deliver;
  private readonly down: Deliver;
  private readonly now: () => number;

  constructor(
    feed: Feed,
    mode: TransportMode,
    {
      up = AT_ONCE,
      down = AT_ONCE,
      now = () => 0,
    }: { up?: Deliver; down?: Deliver; now?: () => number } = {},
  ) {
    super();
    this.feed = feed;
    this.mode = mode;
    this.up = up;
    this.down = down;
    this.now = now;
  }

  async connect(): Promise<void> {
    this.stateCallback?.('connected');
    this.welcomeCallback?.(this.feed.welcome(this.now()));
    this.sendFrame(this.feed.frame(true));
  }

  disconnect(): void {
    this.stateCallback?.('closed');
  }

  /** Advances the match by one tick. */
  tick(): void {
    this.sendFrame(this.feed.step());
  }

  sendFrame({ snapshot, events }: FeedFrame): void {
    this.down(() => this.frameCallback?.(snapshot, events));
  }

  welcome(welcome: WelcomeMessage): void {
    this.welcomeCallback?.(welcome);
  }

  notice(code: string, detail?: string): void {
    this.noticeCallback?.(code, detail);
  }

  over(over: MatchOverInfo): void {
    this.overCallback?.(over);
  }

  sendCmdBatch(bytes: Uint8Array): void {
    this.up(() => {
      for (const ack of this.feed.take(bytes)) this.down(() => this.cmdAckCallback?.(ack));
    });
  }

  sendPing(clientTimeMs: number): void {
    this.up(() => {
      const serverTimeMs = this.now();
      this.down(() => this.pongCallback?.(clientTimeMs, serverTimeMs));
    });
  }

  sendAck(eventSeq: number): void {
    this.acks.push(eventSeq);
  }

  sendResync(): void {
    this.resyncs++;
  }

  sendLoadProgress(): void {}
  sendVote(): void {}

  getStats(): TransportStats {
    return { mode: this.mode, rttMs: 0, downBytesPerSec: 0, upBytesPerSec: 0, tickMs: 0 };
  }
}
