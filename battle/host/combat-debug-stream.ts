/*
 * Decides when the data of a `CombatDebugCollector` goes to a callback, and how much of it.
 * `subscribe` changes the stored request and may answer at once, while `emitWhenDue` sends once
 * enough ticks have passed. Both end in `emit`, which tells the collector what was sent before and
 * notes the latest trace and tick, so that the next payload can continue from there.
 */
import { CombatDebugCollector } from '#core/combat/inspector/combat-debug-collector';
import type { CombatDebugPayload } from '#core/model/damage-trace';
import type { MatchWorld } from '#core/world/match-world';
import type { CombatDebugSubscription } from '#shared/transport/battle-transport';

const NEW_HITS_INTERVAL_TICKS = 3;

interface CombatDebugTimes {
  /** Without new hits, data is sent after this many ticks. */
  quietIntervalTicks: number;
  /** Also sends data when the collection is paused or resumed. */
  reportsPause: boolean;
}

const USUAL_TIMES: CombatDebugTimes = { quietIntervalTicks: 15, reportsPause: true };

/** Sends new data to the combat analysis panels. Nothing is collected until they request it. */
export class CombatDebugStream {
  private collector: CombatDebugCollector | undefined;
  private subscription: CombatDebugSubscription = { enabled: false };
  private lastTraceId = 0;
  private readonly sentSnapshotKeys = new Set<string>();
  private readonly sentLiveSignatures = new Map<number, string>();
  /**
   * Below zero, so that new hits can be sent from tick 0 on: 0 − (−10) = 10 ticks, more than the 3
   * needed.
   */
  private lastTick = -10;
  private readonly world: MatchWorld;
  private readonly localHeroId: number;
  private readonly onPayload: ((payload: CombatDebugPayload) => void) | undefined;
  private readonly times: CombatDebugTimes;

  constructor(
    world: MatchWorld,
    localHeroId: number,
    onPayload: ((payload: CombatDebugPayload) => void) | undefined,
    times = USUAL_TIMES,
  ) {
    this.world = world;
    this.localHeroId = localHeroId;
    this.onPayload = onPayload;
    this.times = times;
  }

  ensureCollector(): CombatDebugCollector {
    if (!this.collector) {
      this.collector = new CombatDebugCollector(this.world);
      this.collector.attach();
    }
    return this.collector;
  }

  /** Members that the request leaves out stay as they are. */
  subscribe(request: CombatDebugSubscription): void {
    // The two one-time wishes are split off, so that they are not stored with the lasting members.
    const { clearHistory = false, requestFullSync = false, ...lasting } = request;
    const collector = this.ensureCollector();
    if (clearHistory) {
      collector.clearHistory();
      this.lastTraceId = 0;
      this.sentSnapshotKeys.clear();
      this.sentLiveSignatures.clear();
    }
    if (lasting.paused !== undefined) collector.setPaused(lasting.paused);

    // Read before the merge, because a stream that was off until now needs a full payload when it
    // is switched on.
    const wasEnabled = this.subscription.enabled === true;
    this.subscription = { ...this.subscription, ...lasting };
    const isFull = requestFullSync || !wasEnabled || clearHistory;
    const hasPauseNews = this.times.reportsPause && lasting.paused !== undefined;
    // An empty `inspectUnitIds` list also triggers an answer. A request that switches the stream
    // off sends nothing, as `emit` then returns early.
    if (isFull || lasting.inspectUnitIds || hasPauseNews) this.emit(isFull);
  }

  emitWhenDue(): void {
    if (!this.subscription.enabled || !this.collector) return;
    const ticks = this.world.tick - this.lastTick;
    // After a payload at tick 100, a hit at tick 101 goes out at 103; without hits, the usual
    // times send the next one at 115.
    const hasNews = ticks >= NEW_HITS_INTERVAL_TICKS && this.collector.hasNewTracesSince(this.lastTraceId);
    if (hasNews || ticks >= this.times.quietIntervalTicks) this.emit(false);
  }

  emit(fullSync: boolean): void {
    const { collector, subscription, onPayload } = this;
    if (!collector || !subscription.enabled || !onPayload) return;
    const { latestTraceId, payload } = collector.buildPayload({
      localHeroId: this.localHeroId,
      inspectUnitIds: subscription.inspectUnitIds,
      fullSync,
      sinceTraceId: this.lastTraceId,
      sentSnapshotKeys: this.sentSnapshotKeys,
      sentLiveSignatures: this.sentLiveSignatures,
    });
    this.lastTraceId = latestTraceId;
    this.lastTick = this.world.tick;
    onPayload(payload);
  }
}
