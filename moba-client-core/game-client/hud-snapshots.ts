import type { GameClient } from '#client/game-client/game-client';
import { buildRecommendedPurchases } from '#client/game-client/recommended-purchases';
import type { BattleHudToast, HudSnapshot, ShopFeedback } from '#shared/view/hud-snapshot';

const KILL_FEED_SEC = 4.5;
const SHOP_FEEDBACK_MS = 2800;

/** Publishes what every head-up display reads, some times a second. */
export class HudSnapshots {
  last: HudSnapshot | undefined;
  private sinceLastSec = Infinity;
  private nextMessageId = 1;
  private lastShopFeedback: ShopFeedback | null = null;
  private activeToast: BattleHudToast | null = null;
  private readonly subscribers = new Set<(snapshot: HudSnapshot) => void>();
  private readonly client: GameClient;

  constructor(client: GameClient) {
    this.client = client;
  }

  subscribe(listener: (snapshot: HudSnapshot) => void): () => void {
    this.subscribers.add(listener);
    return () => this.subscribers.delete(listener);
  }

  publishWhenDue(dtSec: number, intervalSec: number, forced: boolean): void {
    this.sinceLastSec += dtSec;
    if (!forced && this.sinceLastSec < intervalSec) return;
    this.sinceLastSec = forced || this.sinceLastSec > 2 * intervalSec ? 0 : this.sinceLastSec - intervalSec;
    this.last = this.build();
    this.client.overlay3d.followSelf(this.last.self);
    for (const listener of this.subscribers) listener(this.last);
  }

  pushShopFeedback(feedback: Omit<ShopFeedback, 'id' | 'timestampMs'>): void {
    this.lastShopFeedback = { ...feedback, ...this.stamp() };
  }

  pushHudToast(tone: BattleHudToast['tone'], messageZh: string, messageEn: string, durationMs: number): void {
    this.activeToast = { tone, messageZh, messageEn, durationMs, ...this.stamp() };
  }

  dispose(): void {
    this.subscribers.clear();
  }

  private stamp(): { id: number; timestampMs: number } {
    return { id: this.nextMessageId++, timestampMs: this.client.platform.now() };
  }

  private build(): HudSnapshot {
    const { client } = this;
    const { session, latestUnits, camera, modeId, renderer, royaleZone, matchEvents } = client;
    const stats = session.getGlobalStats();
    const matchTimeSec = session.getMatchTimeSec();
    const respawn = session.getObjectiveRespawnSec();
    const self = session.getSelfHeroHudDetail() ?? null;
    const cameraMode = camera.getMode();
    const nowMs = client.platform.now();
    return {
      tick: session.getLastServerTick(),
      matchTimeSec,
      modeId,
      isLocalSession: session.transport.mode !== 'online',
      royaleZone: royaleZone ?? undefined,
      viewerTeam: session.getViewerTeam(),
      localHeroId: session.getLocalHeroId(),
      cameraMode,
      fogViewMode: camera.getFogViewMode(),
      blueKills: stats?.blueKills ?? 0,
      redKills: stats?.redKills ?? 0,
      blueTowers: stats?.blueTowers ?? 0,
      redTowers: stats?.redTowers ?? 0,
      blueDragons: stats?.blueDragons ?? 0,
      redDragons: stats?.redDragons ?? 0,
      dragonRespawnSec: respawn?.dragonSec,
      baronRespawnSec: respawn?.baronSec,
      rttMs: session.getRttMs(),
      networkQuality: session.getNetworkQuality(),
      fps: renderer.getPerfMetrics().fps,
      self,
      units: latestUnits,
      rosterHeroes: session.getAllMatchHeroes(latestUnits),
      killFeed: matchEvents.killFeed.filter(
        ({ timeSec }) => timeSec <= matchTimeSec && matchTimeSec - timeSec <= KILL_FEED_SEC,
      ),
      recommendedItems:
        self && cameraMode !== 'free' ? buildRecommendedPurchases(self.heroId, self.gold, self.items) : [],
      lockedTargetId: null,
      selectedTargetId: client.selectedTargetId,
      winner: session.getWinner(),
      minionDoctrine: session.getMinionDoctrineState() ?? null,
      lastShopFeedback: whileFresh(this.lastShopFeedback, nowMs, SHOP_FEEDBACK_MS),
      hudToast: whileFresh(this.activeToast, nowMs, this.activeToast?.durationMs ?? 0),
    };
  }
}

function whileFresh<T extends { timestampMs: number }>(
  message: T | null,
  nowMs: number,
  lastsMs: number,
): T | null {
  return message && nowMs - message.timestampMs <= lastsMs ? message : null;
}
