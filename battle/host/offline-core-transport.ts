/*
 * Runs a match in the same thread as its user and answers through callbacks as a remote server
 * would. The constructor builds the world with its heroes, connect() announces them and sends a
 * full frame, and from then on step() turns elapsed time into fixed ticks, each followed by a
 * frame. Orders go straight to the world between ticks, and those that change something are shown
 * at once by an extra frame. All of this shares one world and one frame encoder, and steps and
 * orders are ignored while disconnected.
 */
import { CombatDebugStream } from '#battle/host/combat-debug-stream';
import {
  applyCommands,
  applyDoctrineOrder,
  type Commander,
  DOCTRINE_REPORT_INTERVAL_SEC,
} from '#battle/host/command-intake';
import { doctrineChat, FrameEncoder } from '#battle/host/frame-encoder';
import { TRAINING_SEED } from '#battle/launch-config';
import { enemyTeam, type PlayTeam, TICK_DT } from '#core/model/basics';
import type { CombatDebugPayload } from '#core/model/damage-trace';
import type { DoctrineCommand, DoctrineNotice } from '#core/model/doctrine';
import { DEFAULT_HERO_ID } from '#core/model/hero-definition';
import type { SpawnHeroOptions, Unit } from '#core/model/unit';
import { TRAINING_GROUND, TrainingSandbox } from '#core/sessions/training-sandbox';
import { MatchWorld } from '#core/world/match-world';
import { runOptimizedVisionUpdate } from '#core/world/upkeep/vision-upkeep';
import type { PlatformAdapter } from '#shared/platform/platform-adapter';
import {
  type BattleTransport,
  type ChatMessage,
  type CombatDebugSubscription,
  type DoctrineStateCallback,
  type FogViewMode,
  MAX_CHAT_LENGTH,
  type MatchOverInfo,
  type MatchPlayerInfo,
  type ObjectiveRespawnTimes,
  type TransportStats,
} from '#shared/transport/battle-transport';
import { TransportCallbacks } from '#shared/transport/transport-callbacks';
import { decodeCommandBatch } from '#shared/wire/command-codec';
import { ChatChannel } from '#shared/wire/wire-enums';

export interface OfflineCoreOptions {
  platform: Pick<PlatformAdapter, 'now'>;
  localPlayerId?: string;
  localTeam?: PlayTeam;
  spectate?: boolean;
  seed?: number;
  modeId?: string;
  skipStructures?: boolean;
  skipSpawners?: boolean;
  /** Every hero of the match. */
  heroes?: readonly SpawnHeroOptions[];
  /** Of the local player when no heroes are given. */
  localHeroId?: string;
}

/**
 * The most match time that can be owed. After a pause of 3 s, the match advances by at most 0.2 s
 * instead of catching up in one long call.
 */
const MAX_CREDIT_SEC = 0.2;
const MATCH_SEED = 20261127;
const COMBAT_DEBUG_TICKS = 3;

/**
 * A complete match as a transport that runs on the caller's thread without a browser, for native apps that
 * load the game as a module. Sends a frame after every tick. The caller adds the bots.
 */
export class OfflineCoreTransport extends TransportCallbacks implements BattleTransport {
  readonly mode = 'offline_core';
  readonly world: MatchWorld;
  private readonly platform: Pick<PlatformAdapter, 'now'>;
  private readonly localPlayerId: string;
  private readonly localTeam: PlayTeam;
  private readonly spectate: boolean;
  /**
   * The id of the unit in the world, unlike the option of the same name, which picks a hero from
   * the catalog. It is 0 if no hero belongs to the local player.
   */
  private readonly localHeroId: number;
  private readonly frames: FrameEncoder;
  private readonly combatDebug: CombatDebugStream;
  private training: TrainingSandbox | undefined;
  private connected = false;
  private overReported = false;
  private accumulatorSec = 0;
  private lastTickMs = 0;
  /**
   * Lies far before the start, so that the first report does not have to wait for an interval
   * counted from time 0.
   */
  private lastDoctrineSyncSec = -99;
  private chatCallback?: (message: ChatMessage) => void;
  private doctrineCallback?: DoctrineStateCallback;
  private combatDebugCallback?: (payload: CombatDebugPayload) => void;

  constructor(options: OfflineCoreOptions) {
    super();
    const { platform, localPlayerId = 'local_player', localTeam = 'blue', modeId = 'classic_5v5' } = options;
    this.platform = platform;
    this.localPlayerId = localPlayerId;
    this.localTeam = localTeam;
    this.spectate = options.spectate === true;
    this.world = new MatchWorld({
      seed: options.seed ?? (modeId === 'training' ? TRAINING_SEED : MATCH_SEED),
      modeId,
      skipStructures: options.skipStructures,
      skipSpawners: options.skipSpawners,
    });
    // An empty list counts as no list. The heroes must be in the world before the lookup of the
    // local one below, whose id the encoder and the debug stream receive.
    for (const hero of options.heroes?.length ? options.heroes : this.defaultHeroes(options.localHeroId)) {
      this.world.spawnHero(hero);
    }
    this.localHeroId = this.world.getHeroByPlayerId(localPlayerId)?.id ?? 0;
    this.frames = new FrameEncoder(this.world, {
      heroId: this.spectate ? 0 : this.localHeroId,
      team: localTeam,
      spectates: this.spectate,
      playsAlone: true,
    });
    // The callback is looked up for each payload, so onCombatDebug() may be called long after
    // construction.
    this.combatDebug = new CombatDebugStream(
      this.world,
      this.localHeroId,
      (payload) => this.combatDebugCallback?.(payload),
      { quietIntervalTicks: COMBAT_DEBUG_TICKS, reportsPause: false },
    );
  }

  /**
   * Reads the world for its mode, so it can only be called once the world is assigned. Training
   * starts with the local hero alone, any other mode adds one opponent on the other team.
   */
  private defaultHeroes(heroId = DEFAULT_HERO_ID): SpawnHeroOptions[] {
    const { localPlayerId, localTeam, world } = this;
    const local = { playerId: localPlayerId, heroId, team: localTeam, level: 1, gold: 500 };
    if (world.mode.isTrainingMode) return [local];
    const enemy = { playerId: 'bot_enemy_1', heroId: 'vagner', team: enemyTeam(localTeam), level: 1 };
    return [local, { ...enemy, x: 9000, y: 8800 }];
  }

  get trainingSandbox(): TrainingSandbox | undefined {
    return this.training;
  }

  // ---------------------------------------------------------------- connection

  async connect(): Promise<void> {
    const { world, spectate } = this;
    this.connected = true;
    this.stateCallback?.('connected');
    const hero = world.getUnit(this.localHeroId);
    if (world.mode.isTrainingMode && !spectate && hero) {
      // Connecting twice keeps the sandbox. After disconnect() has disposed of it, the next
      // connection creates another for the same world.
      this.training ??= new TrainingSandbox(world, hero, { midPos: TRAINING_GROUND });
    }
    // The full frame below may go out before the first tick, so vision is brought up to date here
    // rather than by a tick.
    runOptimizedVisionUpdate(world);
    // The welcome precedes the first frame, so that the receiver knows its hero and the players
    // before entities arrive. Training dummies are not introduced as players.
    this.welcomeCallback?.({
      playerId: this.localPlayerId,
      heroEntityId: spectate ? 0 : this.localHeroId,
      team: this.localTeam,
      phase: 'playing',
      serverTime: this.platform.now(),
      sessionEpoch: 1,
      matchMeta: {
        matchId: 'local_offline',
        mapId: world.map.variant,
        modeId: world.modeId,
        players: world.heroes
          .filter(({ customState }) => !customState.isTrainingDummy)
          .map((player) => this.introduce(player)),
      },
    });
    if (spectate) this.noticeCallback?.('spectate_vision', this.frames.view);
    this.emitFrame(true);
    this.reportDoctrine();
  }

  disconnect(): void {
    // The world and the time still owed are kept, so a later connect() continues the same match.
    this.connected = false;
    this.training?.dispose();
    this.training = undefined;
    this.stateCallback?.('closed');
  }

  private introduce(hero: Unit): MatchPlayerInfo {
    // Units without a player id get one made from their entity id, such as 'hero_7'. When
    // spectating, everybody counts as a bot. Spells are left out unless there are at least two.
    const { playerId = `hero_${hero.id}`, heroId = DEFAULT_HERO_ID, customState, spells } = hero;
    return {
      entityId: hero.id,
      playerId,
      name: hero.name,
      heroId,
      skinId: typeof customState.skinId === 'string' ? customState.skinId : `${heroId}_classic`,
      team: hero.team as PlayTeam,
      isBot: this.spectate || playerId !== this.localPlayerId,
      ...(spells && spells.length >= 2 && { spells: spells.map(({ spellId }) => spellId) }),
    };
  }

  // ---------------------------------------------------------------- running

  step(dtSec: number): void {
    if (!this.connected) return;
    const { world } = this;
    // A negative step counts as 0, so a clock that jumps back cannot take away time already owed.
    this.accumulatorSec = Math.min(MAX_CREDIT_SEC, this.accumulatorSec + Math.max(0, dtSec));
    let hasTicked = false;
    // What is left below one tick stays for the next call, so the number of ticks follows the
    // elapsed time however it is divided into steps.
    for (; this.accumulatorSec >= TICK_DT; this.accumulatorSec -= TICK_DT) {
      hasTicked = true;
      const startedAt = this.platform.now();
      // The sandbox acts on the finished tick and before the frame is encoded, so its changes are
      // part of that frame. Both are included in the measured time, the encoding is not.
      world.stepTick();
      this.training?.stepAfterWorldTick();
      this.lastTickMs = this.platform.now() - startedAt;
      this.emitFrame(false);
      if (world.timeSec - this.lastDoctrineSyncSec >= DOCTRINE_REPORT_INTERVAL_SEC) {
        this.lastDoctrineSyncSec = world.timeSec;
        this.reportDoctrine();
      }
      this.combatDebug.emitWhenDue();
      // The winner stays set on later ticks, so this can be reached again; reportOver() ignores
      // the repeats.
      if (world.winner) this.reportOver(world.winReason ?? 'nexus_destroyed');
    }
    // Before the first tick, even a step too short for one sends a frame.
    if (!hasTicked && world.tick === 0) this.emitFrame(false);
  }

  private emitFrame(forceFull: boolean): void {
    const { snapshotBytes, eventBytes } = this.frames.encode(forceFull);
    this.frameCallback?.(snapshotBytes, eventBytes);
  }

  /** Only reported once. */
  private reportOver(reason: string): void {
    if (this.overReported) return;
    // Set before the callback runs, so that a callback that leads back here cannot report a second
    // time.
    this.overReported = true;
    const { winner, timeSec: durationSec } = this.world;
    const over: MatchOverInfo = {
      winner,
      invalid: false,
      reason,
      durationSec,
      mvpPlayerId: this.localPlayerId,
    };
    this.overCallback?.(over);
  }

  // ---------------------------------------------------------------- orders

  sendCmdBatch(bytes: Uint8Array): void {
    if (!this.connected) return;
    // There is nobody else to ask, so a single vote in favour ends the match at once, and a vote
    // against does nothing.
    const commander: Commander = {
      playerId: this.localPlayerId,
      frames: this.frames,
      refuse: (ack) => this.cmdAckCallback?.(ack),
      voteOnSurrender: (agrees) => agrees && this.surrender(),
    };
    // Only commands that call for it trigger a frame here; the effect of the others is seen after
    // the next tick.
    if (applyCommands(this.world, commander, decodeCommandBatch(bytes).commands)) this.emitFrame(false);
  }

  private surrender(): void {
    const { world } = this;
    // A match that is already decided keeps its winner. Otherwise the final frame goes out before
    // the result, so that the receiver has the last state when it learns of the end.
    if (world.winner) return;
    world.declareWinner(enemyTeam(this.localTeam), 'surrender');
    this.emitFrame(false);
    this.reportOver('surrender');
  }

  sendMinionDoctrine(command: DoctrineCommand): void {
    const hero = this.world.getUnit(this.localHeroId);
    if (!this.connected || !hero) return;
    // A refusal is answered with a notice only. An accepted order sends the new state and, if it
    // has a notice, a chat line with the summary. Without an outcome nothing is sent.
    const outcome = applyDoctrineOrder(this.world, hero, command);
    if (outcome?.refusal) this.noticeCallback?.('minion_doctrine_rejected', outcome.refusal);
    else if (outcome) this.reportDoctrine(outcome.notice);
    if (outcome?.notice) this.chatCallback?.(doctrineChat(outcome.notice.summary));
  }

  private reportDoctrine(notice?: DoctrineNotice): void {
    this.doctrineCallback?.(this.world.getMinionDoctrineSnapshot(this.localTeam), notice);
  }

  // ---------------------------------------------------------------- other requests

  setFogViewMode(view: FogViewMode): void {
    const { spectate, frames } = this;
    // Players see what their team sees.
    if (!spectate && view !== this.localTeam) return;
    // While disconnected, the view is just stored in the encoder and connect() sends the full
    // frame for it. While connected, a full frame follows even if the view is the same, so that
    // asking again refreshes the picture.
    const hasChanged = view !== frames.view;
    if (hasChanged) frames.changeView(view);
    if (!this.connected) return;
    // Comes before the new frame, so that a spectator's receiver can drop what belongs to the old
    // view first.
    if (hasChanged && spectate) this.noticeCallback?.('spectate_lookahead_reset');
    this.emitFrame(true);
    if (spectate) this.noticeCallback?.('spectate_vision', view);
  }

  setCombatDebugSubscription(subscription: CombatDebugSubscription): void {
    this.combatDebug.subscribe(subscription);
  }

  sendPing(clientTimeMs: number): void {
    // The client's time is returned untouched, so the sender can subtract it on its own clock.
    this.pongCallback?.(clientTimeMs, this.platform.now());
  }

  sendChat(channel: number, text: string): void {
    // Trimmed before it is cut, so leading spaces do not use up the length. A line of spaces alone
    // is not sent.
    const line = text.trim().slice(0, MAX_CHAT_LENGTH);
    if (!line) return;
    const senderName = this.world.getUnit(this.localHeroId)?.name ?? '我';
    // Every channel other than All is treated as team chat. The line only comes back to the
    // sender's own callback.
    const to = channel === ChatChannel.All ? 'all' : 'team';
    this.chatCallback?.({ channel: to, senderId: this.localHeroId, senderName, text: line });
  }

  /** Not needed, because the match runs locally: nothing is loaded, lost or voted on. */
  sendLoadProgress(): void {}
  sendAck(): void {}
  sendVote(): void {}

  getObjectiveRespawnSec(): ObjectiveRespawnTimes {
    return this.world.jungle.getObjectiveRespawnSec(this.world.timeSec);
  }

  getStats(): TransportStats {
    // No network is involved, so its figures are 0. The tick time is that of the latest tick, not
    // an average.
    return { mode: this.mode, rttMs: 0, downBytesPerSec: 0, upBytesPerSec: 0, tickMs: this.lastTickMs };
  }

  onChat(callback: (message: ChatMessage) => void): void {
    this.chatCallback = callback;
  }

  onMinionDoctrineState(callback: DoctrineStateCallback): void {
    this.doctrineCallback = callback;
  }

  onCombatDebug(callback: (payload: CombatDebugPayload) => void): void {
    this.combatDebugCallback = callback;
  }
}
