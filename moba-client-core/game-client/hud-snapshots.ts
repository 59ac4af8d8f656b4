/*
 * Assembles one plain snapshot of the match for the HUDs and hands it to every subscriber at a
 * limited rate. A frame-driven call adds up elapsed time; once enough has passed, or when forced,
 * a new snapshot is read from the client's session, camera, chronicle and news, kept as the latest
 * one and passed to the listeners. Shop feedback and toasts take another path: they are stored
 * when pushed and appear from the next snapshot until their time runs out. Match events age by
 * match time, these messages by the platform clock.
 */
import type { GameClient } from '#client/game-client/game-client';
import type { GameClientOptions } from '#client/game-client/game-client-options';
import type { MapPit, RoyaleZone } from '#core/model/map-layout';
import { buyerOf } from '#shared/view/buyer';
import type { BattleHudToast, HudSnapshot, RoyaleZoneView, ShopFeedback } from '#shared/view/hud-snapshot';
import { buildRecommendedPurchases } from '#shared/view/recommended-purchases';

/** How long each kind of message stays in the snapshots. */
const KILL_FEED_SEC = 4.5;
const SKILL_CAST_SEC = 4.5;
const MICRO_EVENT_SEC = 5;
const SHOP_FEEDBACK_MS = 2800;

/** Publishes the data for all HUDs several times a second. */
export class HudSnapshots {
  last: HudSnapshot | undefined;
  /**
   * Infinity makes the very first call due, whatever interval it is given.
   */
  private sinceLastSec = Infinity;
  /**
   * Shared by shop feedback and toasts, so two messages with the same text still differ by id.
   */
  private nextMessageId = 1;
  /**
   * Holds only the newest feedback. It is not cleared on expiry; whileFresh just stops passing it
   * on.
   */
  private lastShopFeedback: ShopFeedback | null = null;
  private activeToast: BattleHudToast | null = null;
  private readonly subscribers = new Set<(snapshot: HudSnapshot) => void>();

  constructor(
    private readonly client: GameClient,
    private readonly chosenBuildOf: GameClientOptions['chosenBuildOf'],
  ) {}

  /**
   * A new listener is not given the current snapshot, but waits for the next publication. The set
   * stores a function once, so subscribing it twice still means one call, and either returned
   * function removes it.
   */
  subscribe(listener: (snapshot: HudSnapshot) => void): () => void {
    this.subscribers.add(listener);
    return () => this.subscribers.delete(listener);
  }

  publishWhenDue(dtSec: number, intervalSec: number, forced: boolean): void {
    this.sinceLastSec += dtSec;
    if (!forced && this.sinceLastSec < intervalSec) return;
    // The remainder is carried over to keep the average rate steady: with an interval of 0.25 s,
    // 0.26 s leaves 0.01 s for the next round. After a long gap, such as 0.6 s, it restarts at 0
    // instead, which avoids a burst of catch-up snapshots. The initial Infinity also ends here,
    // since subtracting from it would leave it infinite.
    this.sinceLastSec = forced || this.sinceLastSec > 2 * intervalSec ? 0 : this.sinceLastSec - intervalSec;
    const { tickMs, downBytesPerSec } = this.client.session.transport.getStats();
    this.client.renderer.recordTelemetry({ tickMs, netBytesPerSec: downBytesPerSec });
    this.last = this.buildHudSnapshot();
    this.client.overlay3d.followSelf(this.last.self);
    // Listeners run synchronously and all receive the same object, so one that changes it would
    // change it for the others and for `last`.
    for (const listener of this.subscribers) listener(this.last);
  }

  pushShopFeedback(feedback: Omit<ShopFeedback, 'id' | 'timestampMs'>): void {
    this.lastShopFeedback = { ...feedback, ...this.stamp() };
  }

  /**
   * Replaces a toast that is still showing; there is no queue.
   */
  pushHudToast(tone: BattleHudToast['tone'], messageZh: string, messageEn: string, durationMs: number): void {
    this.activeToast = { tone, messageZh, messageEn, durationMs, ...this.stamp() };
  }

  dispose(): void {
    this.subscribers.clear();
  }

  private stamp(): { id: number; timestampMs: number } {
    return { id: this.nextMessageId++, timestampMs: this.client.platform.now() };
  }

  private buildHudSnapshot(): HudSnapshot {
    const { client } = this;
    const { session, latestUnits, camera, modeId, renderer, royaleZone, chronicle, mobileHud } = client;
    const stats = session.getGlobalStats();
    const matchTimeSec = session.getMatchTimeSec();
    const respawn = session.getObjectiveRespawnSec();
    const { pits } = client.placeNameMap;
    // On a map without the pit the respawn time becomes Infinity, which differs from undefined,
    // the result when the session has no respawn data.
    const hasPit = (id: MapPit['id']) => pits.some((pit) => pit.id === id);
    const self = session.getSelfHeroHudDetail() ?? null;
    const cameraMode = camera.getMode();
    const isFree = cameraMode === 'free';
    const winner = session.getWinner();
    // Read once, so feedback and toast are judged against the same instant.
    const nowMs = client.platform.now();
    // The session reuses its own list a few frames later, so this one is a copy.
    const units = isFree ? chronicle.totals.enrichHeroTelemetry([...latestUnits]) : [...latestUnits];
    if (isFree && !session.isInInstantReplay())
      chronicle.microEvents.sampleSpectateMicroTelemetry(matchTimeSec, units);
    const roster = client.getMatchHeroes();
    const deathLog = client.isLocalHeroDead() ? chronicle.deathLog : undefined;
    // In a mini game the totals are added for other cameras too, but only once there is a winner.
    const showsTotals = isFree || (client.platform.isMiniGame && winner !== null);
    return {
      tick: session.getLastServerTick(),
      matchTimeSec,
      modeId,
      isLocalSession: session.transport.mode !== 'online',
      royaleZone: royaleZone ? viewOfRing(royaleZone) : undefined,
      scannerZones: client.worldWatch.scanners.getScannerZones(),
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
      isDragonSoulTaken: Boolean(stats?.dragonSoulTeam),
      dragonRespawnSec: hasPit('pit_dragon') ? respawn?.dragonSec : Infinity,
      baronRespawnSec: hasPit('pit_baron') ? respawn?.baronSec : Infinity,
      surrenderVote: stats?.surrenderActive ? { yes: stats.surrenderYes, no: stats.surrenderNo } : undefined,
      rttMs: session.getRttMs(),
      networkQuality: session.getNetworkQuality(),
      fps: renderer.getFps(),
      self,
      units,
      rosterHeroes: showsTotals ? chronicle.totals.enrichHeroTelemetry(roster) : roster,
      killFeed: latestOf(client.news.killFeed, matchTimeSec, KILL_FEED_SEC),
      recommendedItems:
        self && !isFree
          ? buildRecommendedPurchases(self.heroId, self.gold, self.items, {
              chosen: this.chosenBuildOf?.(self.heroId),
              buyer: buyerOf(self, mobileHud.localSpells),
            })
          : [],
      lockedTargetId: client.touch.targets.lockedTargetId,
      selectedTargetId: client.selectedTargetId,
      mobileLayout: mobileHud.layoutProfile,
      winner,
      deathRecap: deathLog?.buildDeathRecap(),
      slayerName: deathLog?.slayerName,
      ...(isFree && {
        spectatorDirector: client.director.getSnapshot(),
        spectateAnalytics: chronicle.buildSpectateAnalytics(roster),
        recentSkillCasts: latestOf(client.news.recentSkillCasts, matchTimeSec, SKILL_CAST_SEC),
        recentMicroEvents: latestOf(chronicle.microEvents.recent, matchTimeSec, MICRO_EVENT_SEC),
      }),
      highlights: [...chronicle.highlights],
      minionDoctrine: session.getMinionDoctrineState() ?? null,
      lastShopFeedback: whileFresh(this.lastShopFeedback, nowMs, SHOP_FEEDBACK_MS),
      hudToast: whileFresh(this.activeToast, nowMs, this.activeToast?.durationMs ?? 0),
    };
  }
}

function viewOfRing({ centerX, centerY, currentRadius, phaseIndex, shrinking }: RoyaleZone): RoyaleZoneView {
  // Copies the fields, so later changes to the client's zone do not reach a published snapshot.
  return { centerX, centerY, currentRadius, phaseIndex, shrinking };
}

/** After rewinding a replay, later entries have not happened yet. */
function latestOf<T extends { timeSec: number }>(
  entries: readonly T[],
  nowSec: number,
  lastsSec: number,
): T[] {
  // Both limits are inclusive: at 100 s with a span of 4.5 s, entries from 95.5 to 100 stay and
  // one at 101 is dropped.
  return entries.filter(({ timeSec }) => timeSec <= nowSec && nowSec - timeSec <= lastsSec);
}

function whileFresh<T extends { timestampMs: number }>(
  message: T | null,
  nowMs: number,
  lastsMs: number,
): T | null {
  // Feedback stamped at 10000 ms is still returned at 12800 and becomes null after that.
  return message && nowMs - message.timestampMs <= lastsMs ? message : null;
}
