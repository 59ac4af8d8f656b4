import { BattleObjects } from '#battle/client/battle-objects';
import { ClientProjectiles } from '#battle/client/client-projectiles';
import { ConnectionQuality, LOCAL_QUALITY } from '#battle/client/connection-quality';
import { kindFromSnapshot } from '#battle/client/entity-view';
import { EventDelivery } from '#battle/client/event-delivery';
import { EventInbox } from '#battle/client/event-inbox';
import { receiveFrame } from '#battle/client/frame-intake';
import { HeroDeeds } from '#battle/client/hero-deeds';
import { HeroFalls } from '#battle/client/hero-falls';
import { SelfHeroDetail } from '#battle/client/hero-hud-detail';
import { HeroPrediction } from '#battle/client/hero-prediction';
import { HeroReconciliation, type ReconcileResult, SEQ_SPAN } from '#battle/client/hero-reconciliation';
import {
  InstantReplay,
  type InstantReplayExitResult,
  type InstantReplayOptions,
} from '#battle/client/instant-replay';
import { ListenerList } from '#battle/client/listener-list';
import { MatchRecording } from '#battle/client/match-recording';
import { MatchRoster, type MatchRosterHero } from '#battle/client/match-roster';
import { OwnLeaps } from '#battle/client/own-leaps';
import { RenderClock, TICK_MS } from '#battle/client/render-clock';
import { startSession, takeNotice, takeTrainingSpells } from '#battle/client/session-start';
import { ShownHero } from '#battle/client/shown-hero';
import { SnapshotBuffer } from '#battle/client/snapshot-buffer';
import { UnitSampler } from '#battle/client/unit-sampler';
import type { PlayTeam, Team, UnitKind } from '#core/model/basics';
import type { CombatDebugPayload } from '#core/model/damage-trace';
import type { DoctrineCommand, DoctrineNotice, DoctrineTeamSnapshot } from '#core/model/doctrine';
import { FIRST_ITEM_SLOT } from '#core/model/unit-command';
import { ItemPresses, isUsedUpBy } from '#shared/input/item-presses';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';
import type { ReplayMarker } from '#shared/replay/replay-file';
import { ReplayTransport } from '#shared/replay/replay-transport';
import type {
  BattleTransport,
  ChatMessage,
  CombatDebugSubscription,
  MatchOverInfo,
  ObjectiveRespawnTimes,
} from '#shared/transport/battle-transport';
import type { ClientProjectile, NetworkQuality, WallRecord, ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';
import { encodeCommandBatch } from '#shared/wire/command-codec';
import type { CmdAck, WireCommand, WireOrder } from '#shared/wire/command-record';
import type { WireEntity } from '#shared/wire/entity-record';
import type { WireEventRecord } from '#shared/wire/event-record';
import type { FogGrid } from '#shared/wire/fog-codec';
import type { GlobalStats } from '#shared/wire/global-stats';
import { createSnapshotDecodeState } from '#shared/wire/snapshot-state';
import { ChatChannel, MissileHitReason, WireCommandType, WireEventType } from '#shared/wire/wire-enums';
import { teamFromCode } from '#shared/wire/wire-teams';

/** A view that has not drawn for this long has nobody before it. */
const AWAY_MS = 1000;

/**
 * The interface between a battle view and a running battle, whether on the game server, in a local host or
 * in a replay file. In each display frame, the view calls `update` and then `sampleInterpolatedUnits`.
 * Transports may call back during any call. Members without a caller here serve other clients.
 */
export class BattleClient {
  readonly transport: BattleTransport;
  readonly platform: Pick<PlatformAdapter, 'now'>;

  // The stream of frames.
  readonly decodeState = createSnapshotDecodeState();
  readonly inbox = new EventInbox();
  readonly buffer = new SnapshotBuffer();
  readonly clock = new RenderClock();
  readonly delivery: EventDelivery;
  readonly recording = new MatchRecording();
  /** Frames taken in so far. */
  frameCount = 0;
  lastServerTick = 0;
  lastAckCmdSeq = 0;
  matchTimeSec = 0;
  globalStats: GlobalStats | undefined;
  activeFogGrid: FogGrid | null = null;
  fogDirty = false;
  winner: PlayTeam | null = null;

  // The session.
  sessionEpoch = 1;
  localHeroId = 0;
  viewerTeam: PlayTeam = 'blue';
  matchModeId: string | undefined;
  matchMapId: string | undefined;
  lastMatchId: string | undefined;
  readonly roster = new MatchRoster();
  readonly falls = new HeroFalls();
  readonly deeds = new HeroDeeds();
  readonly connection = new ConnectionQuality();
  nextCmdSeq = 1;
  private readonly itemPresses = new ItemPresses();
  readonly leaps = new OwnLeaps(this);
  lastAckSentMs = 0;
  lastAckSentSeq = 0;
  latestMinionDoctrine: DoctrineTeamSnapshot | undefined;

  // The view.
  /** Match seconds per second in the view; 0 while paused. */
  pace = 1;
  readonly sampler = new UnitSampler();
  readonly objects = new BattleObjects();
  readonly projectiles: ClientProjectiles;
  readonly prediction: HeroPrediction;
  readonly reconciliation: HeroReconciliation;
  readonly shownHero: ShownHero;
  readonly instantReplay: InstantReplay;
  private readonly selfDetail = new SelfHeroDetail();
  private sampledAtMs = -Infinity;
  /** The match time of the units in the view. */
  shownTimeSec = 0;

  readonly eventListeners = new ListenerList<(record: WireEventRecord) => void>();
  readonly ackListeners = new ListenerList<(ack: CmdAck) => void>();
  readonly overListeners = new ListenerList<(over: MatchOverInfo) => void>();
  readonly noticeListeners = new ListenerList<(code: string, detail?: string) => void>();
  readonly chatListeners = new ListenerList<(message: ChatMessage) => void>();
  readonly doctrineListeners = new ListenerList<DoctrineListener>();
  readonly combatDebugListeners = new ListenerList<(payload: CombatDebugPayload) => void>();

  constructor(transport: BattleTransport, platform: Pick<PlatformAdapter, 'now'>) {
    this.transport = transport;
    this.platform = platform;
    this.projectiles = new ClientProjectiles(this);
    this.prediction = new HeroPrediction(this);
    this.shownHero = new ShownHero(this.prediction);
    this.reconciliation = new HeroReconciliation(this.prediction, this.shownHero, this.connection);
    this.instantReplay = new InstantReplay(this);
    this.delivery = new EventDelivery(
      (record, lateSec) => this.handleDecodedEvent(record, lateSec),
      (unitId) => this.sampler.get(unitId) !== undefined,
    );
    this.listenToTransport();
  }

  private listenToTransport(): void {
    const { transport } = this;
    transport.onTrainingSpells?.((spells) => takeTrainingSpells(this, spells));
    transport.onWelcome((welcome) => startSession(this, welcome));
    transport.onFrame((snapshot, events, timeMs) => receiveFrame(this, snapshot, events, timeMs));
    transport.onPong((clientTimeMs, serverTimeMs) => this.handlePong(clientTimeMs, serverTimeMs));
    transport.onCmdAck((ack) => this.handleCmdAck(ack));
    transport.onOver((over) => {
      this.winner = over.winner;
      for (const listener of this.overListeners.all) listener(over);
    });
    transport.onStateChange((state) => this.connection.noteState(state));
    transport.onNotice((code, detail) => takeNotice(this, code, detail));
    transport.onChat?.((message) => {
      for (const listener of this.chatListeners.all) listener(message);
    });
    transport.onCombatDebug?.((payload) => {
      for (const listener of this.combatDebugListeners.all) listener(payload);
    });
    transport.onMinionDoctrineState?.((state, notice) => {
      this.latestMinionDoctrine = state;
      for (const listener of this.doctrineListeners.all) listener(state, notice);
    });
    if (transport instanceof ReplayTransport) transport.onFogOverride((fogGrid) => this.showFog(fogGrid));
  }

  /** Options and errors are those of the transport. */
  async connect(options?: object): Promise<void> {
    await this.transport.connect(options);
  }

  disconnect(): void {
    this.transport.disconnect();
  }

  // ---------------------------------------------------------------- every display frame

  update(dtSec: number): void {
    const { transport, clock, connection, prediction, buffer } = this;
    this.stepTransport(dtSec);
    const replay = this.instantReplay.transport ?? (transport instanceof ReplayTransport ? transport : null);
    const nowMs = this.platform.now();
    if (transport.mode === 'online') {
      transport.checkStale?.(nowMs);
      connection.pingWhenDue(transport, nowMs);
      clock.adaptDelay(connection.rttMs, connection.jitterMs, dtSec);
      prediction.step(nowMs, dtSec);
      this.shownHero.step(dtSec);
    }
    if ((replay ?? transport).isPaused?.()) this.pace = 0;
    else this.pace = replay ? replay.getPlaybackRate() : clock.spectatePlaybackRate;
    if (replay) clock.stepReplay(buffer, replay, dtSec);
    else clock.stepSmooth(buffer, transport.mode, nowMs, this.pace === 0 ? 0 : dtSec);
    this.projectiles.advanceAll(dtSec * this.pace);
  }

  /** A replay skips a damaged part after reporting it, so the rest can still be watched. */
  private stepTransport(dtSec: number): void {
    const source = this.instantReplay.transport ?? this.transport;
    try {
      source.step?.(dtSec);
    } catch (error) {
      if (!(source instanceof ReplayTransport)) throw error;
      console.warn('A part of the replay was skipped.', error);
    }
  }

  /** For the end of a match. On an unstable line or a slow device, the view would stop before the last frame. */
  showNewestFrame(): void {
    const { clock, buffer } = this;
    clock.smoothRenderTimeMs = Math.max(clock.smoothRenderTimeMs, buffer.newest?.serverTimeMs ?? 0);
  }

  /** The units to draw now. The list and its records are reused after four further samples. */
  sampleInterpolatedUnits(): InterpolatedUnit[] {
    const { clock, buffer, sampler, transport } = this;
    const isReplay = this.instantReplay.transport !== null || transport.mode === 'replay';
    const hasClock = isReplay ? clock.hasReplayRenderClock : clock.hasSmoothRenderClock;
    const clockMs = isReplay ? clock.replayRenderTimeMs : clock.smoothRenderTimeMs;
    const renderMs = hasClock ? clockMs : (buffer.newest?.serverTimeMs ?? 0);
    const units = sampler.sample(buffer, renderMs, this);
    if (sampler.frame) this.objects.show(sampler.frame);
    const hero = transport.mode === 'online' && !isReplay ? sampler.get(this.localHeroId) : undefined;
    if (hero) this.shownHero.present(hero);
    if (buffer.length > 0) this.delivery.release(renderMs);
    this.sampledAtMs = this.platform.now();
    this.shownTimeSec = sampler.frame?.matchTimeSec ?? 0;
    return units;
  }

  /**
   * Whether anybody sees the match now. A hidden page draws nothing, but still receives the frames of an online
   * match.
   */
  get isWatched(): boolean {
    return this.platform.now() - this.sampledAtMs < AWAY_MS;
  }

  /** Called with every frame of an online match. */
  reconcileLocalHero(ackSeq: number, nowMs: number): void {
    const hero = this.decodeState.entities.get(this.localHeroId);
    if (!hero) return;
    this.prediction.ground.update(this.decodeState.entities, this.matchTimeSec);
    // After a stall everybody else jumps, so the hero begins anew, too.
    if (this.clock.isCatchingUp) this.prediction.initialized = false;
    this.reconciliation.noteFrame(hero, ackSeq, nowMs);
    // Nobody saw where the hero was, so no error needs hiding.
    if (!this.isWatched) this.shownHero.jump();
  }

  // ---------------------------------------------------------------- orders

  /**
   * Sends an order and returns its number, starting at 0, which is repeated in acknowledgements. The second half of a
   * double press on an item that is used up isn't sent.
   */
  sendCommand(order: WireOrder): number {
    const seq = this.nextCmdSeq % SEQ_SPAN;
    if (!this.isMeant(order)) return seq;
    this.nextCmdSeq = (this.nextCmdSeq + 1) % SEQ_SPAN || 1;
    if (order.type === WireCommandType.LevelUp) this.selfDetail.learn(order.slot, this.platform.now());
    this.leaps.note(order);
    const command: WireCommand = { ...order, seq };
    if (this.transport.mode === 'online') this.prediction.predictOrder(command);
    const { sessionEpoch, clientTick } = this;
    this.transport.sendCmdBatch(encodeCommandBatch({ sessionEpoch, clientTick, commands: [command] }));
    return seq;
  }

  /** The tick in which the match hears of what is ordered now, unless a stall of the line holds it up. */
  private get clientTick(): number {
    const edgeMs = this.clock.liveEdgeMs(this.platform.now());
    return edgeMs === undefined
      ? this.lastServerTick
      : Math.floor((edgeMs + this.connection.rttMs) / TICK_MS);
  }

  private isMeant(order: WireOrder): boolean {
    const isItemUse = order.type === WireCommandType.UseItem || order.type === WireCommandType.Cast;
    if (!isItemUse || order.slot < FIRST_ITEM_SLOT) return true;
    const isUsedUp = isUsedUpBy(this.getSelfHeroHudDetail(), order.slot);
    return this.itemPresses.counts(order.slot, isUsedUp, this.platform.now());
  }

  private handleCmdAck(ack: CmdAck): void {
    if (ack.code !== 0) {
      this.prediction.forgetOrder(ack.seq);
      this.itemPresses.forget();
    }
    for (const listener of this.ackListeners.all) listener(ack);
  }

  sendChat(channel: 'all' | 'team', text: string): void {
    this.transport.sendChat?.(channel === 'all' ? ChatChannel.All : ChatChannel.Team, text);
  }

  sendMinionDoctrine(action: DoctrineCommand): void {
    this.transport.sendMinionDoctrine?.(action);
  }

  setCombatDebugSubscription(subscription: CombatDebugSubscription): void {
    this.transport.setCombatDebugSubscription?.(subscription);
  }

  reconnectNow(): void {
    this.transport.reconnectNow?.();
  }

  // ---------------------------------------------------------------- events

  handleDecodedEvent(record: WireEventRecord, lateSec = 0): void {
    const { event } = record;
    if (event.type === WireEventType.MissileSpawn) this.projectiles.spawn(event, lateSec);
    else if (event.type === WireEventType.MissileHit && event.reason !== MissileHitReason.Pierced)
      this.projectiles.remove(event.missileId);
    if (event.type === WireEventType.Kill) this.noteKill(event.victimId);
    if (!this.instantReplay.transport) this.deeds.note(record);
    for (const listener of this.eventListeners.all) listener(record);
  }

  private noteKill(victimId: number): void {
    if (!this.roster.get(victimId)) return;
    // If the victim has never been seen, its level is assumed to be that of the own hero.
    const seen = this.sampler.getLastSeen(victimId) ?? this.sampler.getLastSeen(this.localHeroId);
    this.falls.note(victimId, seen?.level ?? 1, this.matchTimeSec, this.matchModeId);
  }

  /** Each registration returns a function that ends it. */
  onEvent(listener: (record: WireEventRecord) => void): () => void {
    return this.eventListeners.add(listener);
  }

  onCmdAck(listener: (ack: CmdAck) => void): () => void {
    return this.ackListeners.add(listener);
  }

  onGameOver(listener: (over: MatchOverInfo) => void): () => void {
    return this.overListeners.add(listener);
  }

  onNotice(listener: (code: string, detail?: string) => void): () => void {
    return this.noticeListeners.add(listener);
  }

  onChat(listener: (message: ChatMessage) => void): () => void {
    return this.chatListeners.add(listener);
  }

  onCombatDebug(listener: (payload: CombatDebugPayload) => void): () => void {
    return this.combatDebugListeners.add(listener);
  }

  onMinionDoctrineState(listener: DoctrineListener): () => void {
    return this.doctrineListeners.add(listener);
  }

  // ---------------------------------------------------------------- queries

  getLocalHeroId(): number {
    return this.localHeroId;
  }

  getViewerTeam(): PlayTeam {
    return this.viewerTeam;
  }

  /** The tick of the units in the view. It goes back a little when frames arrive late. */
  get shownTick(): number {
    return this.sampler.frame?.serverTick ?? 0;
  }

  getMatchTimeSec(): number {
    return this.matchTimeSec;
  }

  /** Whether viewers still see the first moment, because the broadcast follows the match with a delay. */
  get awaitsBroadcast(): boolean {
    const { transport, localHeroId, matchTimeSec, winner } = this;
    return transport.mode === 'online' && localHeroId === 0 && matchTimeSec === 0 && !winner;
  }

  getMatchId(): string | undefined {
    return this.lastMatchId;
  }

  getLastServerTick(): number {
    return this.lastServerTick;
  }

  getGlobalStats(): GlobalStats | undefined {
    return this.globalStats;
  }

  getWinner(): PlayTeam | null {
    return this.winner;
  }

  getMatchHeroSkins(): Map<number, string> {
    return this.roster.skins();
  }

  getMatchRosterHeroes(): MatchRosterHero[] {
    return this.roster.heroes();
  }

  /** All heroes of the match, visible or not. */
  getAllMatchHeroes(units: readonly InterpolatedUnit[]): InterpolatedUnit[] {
    return this.roster.allHeroes(units, this);
  }

  /** Whether a hero's death has been reported, even if the view still shows the hero alive. */
  hasHeroFallen(heroId: number): boolean {
    return this.falls.isDown(heroId, this.matchTimeSec);
  }

  /** Nothing for spectators and before the first frame. */
  getSelfHeroHudDetail(): SelfHeroHudDetail | undefined {
    return this.selfDetail.get(this);
  }

  getLastInterpolatedUnit(id: number): InterpolatedUnit | undefined {
    return this.sampler.get(id);
  }

  getProjectiles(): ClientProjectile[] {
    return this.projectiles.list();
  }

  getZones(): ZoneRecord[] {
    return this.objects.zones;
  }

  getWalls(): WallRecord[] {
    return this.objects.walls;
  }

  getMinionDoctrineState(): DoctrineTeamSnapshot | undefined {
    return this.latestMinionDoctrine;
  }

  /** Seconds until the objectives are up, 0 when they are. */
  getObjectiveRespawnSec(): ObjectiveRespawnTimes | undefined {
    const { dragonNextSpawnSec, baronNextSpawnSec = 0 } = this.globalStats ?? {};
    if (dragonNextSpawnSec === undefined) return this.transport.getObjectiveRespawnSec?.() ?? undefined;
    return {
      dragonSec: Math.max(0, dragonNextSpawnSec - this.matchTimeSec),
      baronSec: Math.max(0, baronNextSpawnSec - this.matchTimeSec),
    };
  }

  /** What will happen, as only a replay knows it. The past is included. */
  getComing(): readonly ReplayMarker[] {
    return this.transport instanceof ReplayTransport ? this.transport.getComing() : [];
  }

  showFog(fogGrid: FogGrid | null): void {
    this.activeFogGrid = fogGrid;
    this.fogDirty = true;
  }

  /** The fog bitmap once after each change. */
  consumeDirtyFogGrid(): FogGrid | null {
    if (!this.fogDirty) return null;
    this.fogDirty = false;
    return this.activeFogGrid;
  }

  getCurrentFogGrid(): FogGrid | null {
    return this.activeFogGrid;
  }

  teamFromCode(code: number): Team {
    return teamFromCode(code);
  }

  kindFromSnapshot(entity: Pick<WireEntity, 'kind' | 'subType'>): UnitKind {
    return kindFromSnapshot(entity);
  }

  // ---------------------------------------------------------------- connection and prediction

  handlePong(clientTimeMs: number, serverTimeMs: number): void {
    this.connection.notePong(clientTimeMs, serverTimeMs, this.platform.now());
  }

  getNetworkQuality(): NetworkQuality {
    if (this.transport.mode !== 'online') return { ...LOCAL_QUALITY };
    return this.connection.report(
      this.getAdaptiveInterpDelayMs(),
      this.transport.getReconnectAttempt?.() ?? 0,
    );
  }

  getRttMs(): number {
    return Math.round(this.connection.rttMs);
  }

  getAdaptiveInterpDelayMs(): number {
    return Math.round(this.clock.adaptiveInterpDelayMs);
  }

  /** The delay between an order and the frame that shows its result. */
  getAnswerDelayMs(): number {
    return this.getRttMs() + this.getAdaptiveInterpDelayMs();
  }

  getEstimatedServerTimeMs(): number {
    return this.platform.now() + this.connection.clockOffsetMs;
  }

  /** The predicted position of the local hero; only for online matches. */
  getPredictedLocalHeroPosition(): { x: number; y: number; facing: number } {
    if (this.transport.mode === 'online' && this.prediction.initialized) return this.shownHero.place();
    const { x = 0, y = 0, facing = 0 } = this.decodeState.entities.get(this.localHeroId) ?? {};
    return { x, y, facing };
  }

  getLastReconciliation(): ReconcileResult {
    return this.reconciliation.lastReconcile;
  }

  // ---------------------------------------------------------------- replays

  /** Match speed of a local host or delayed broadcast, to which the view adapts. */
  setSpectatePlaybackRate(rate: number): void {
    this.clock.setSpectatePlaybackRate(rate, this.platform.now());
  }

  /** The live match as a replay file; undefined if nothing was recorded. */
  exportRecordedReplay(): Uint8Array<ArrayBuffer> | null {
    return this.recording.recorder.exportBytes(this.winner);
  }

  enterInstantReplay(
    bytes: Uint8Array,
    startMs: number,
    rate?: number,
    options?: InstantReplayOptions,
  ): boolean {
    return this.instantReplay.enter(bytes, startMs, rate, options);
  }

  exitInstantReplay(options?: { resumeMode?: 'live' }): InstantReplayExitResult {
    return this.instantReplay.exit(options);
  }

  isInInstantReplay(): boolean {
    return this.instantReplay.transport !== null;
  }

  getInstantReplayPlayheadMs(): number {
    return this.instantReplay.transport?.getPlayheadMs() ?? this.matchTimeSec * 1000;
  }

  setInstantReplayRate(rate: number): void {
    this.instantReplay.transport?.setPlaybackRate(rate);
  }

  setInstantReplayPaused(paused: boolean): void {
    this.instantReplay.transport?.setPaused(paused);
  }
}

type DoctrineListener = (state: DoctrineTeamSnapshot, notice?: DoctrineNotice) => void;
