/*
 * Drives a MatchWorld from elapsed real time and passes what happens in it to the callbacks. The
 * constructor builds the world and its helpers; nothing is framed until openMatch has sent the
 * welcome. From then on, stepRealTime either runs ticks here or leaves the pace to
 * DelayedBroadcast when a delay is configured. Player input arrives between steps, is written to
 * the order log and then changes the same world. Two flags hold the flow together: isOpen holds
 * back frames before the welcome, and overEmitted stops the stepping once an end has been
 * reported.
 */
import { CombatDebugStream } from '#battle/host/combat-debug-stream';
import {
  applyCommands,
  applyDoctrineOrder,
  type Commander,
  DOCTRINE_REPORT_INTERVAL_SEC,
  SURRENDER_VOTES,
} from '#battle/host/command-intake';
import { DelayedBroadcast } from '#battle/host/delayed-broadcast';
import { doctrineChat, doctrineNoticesFor, FrameEncoder, pingReplyChat } from '#battle/host/frame-encoder';
import type { LocalCoreCallbacks } from '#battle/host/host-callbacks';
import { MacroCoach } from '#battle/host/macro-coach';
import { OrderLog, type OrderReport } from '#battle/host/order-log';
import { ScoreSheet } from '#battle/host/score-sheet';
import { spawnLineUp } from '#battle/host/spawn-line-up';
import {
  type LocalCoreConfig,
  type ResolvedLocalCoreConfig,
  resolveLocalCoreConfig,
} from '#battle/launch-config';
import { type TrainingActionRequest, trainingActionOf } from '#battle/training-actions';
import { createHeroRegistryWithCatalog } from '#core/heroes/hero-roster';
import { encodeBase64 } from '#core/kernel/base64';
import { clamp } from '#core/kernel/geometry';
import { enemyTeam, type PlayTeam, TICK_DT } from '#core/model/basics';
import type { DoctrineCommand, DoctrineNotice } from '#core/model/doctrine';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import { TRAINING_GROUND, TrainingSandbox } from '#core/sessions/training-sandbox';
import { MatchWorld } from '#core/world/match-world';
import { hashWorldState } from '#core/world/state-hash';
import { runOptimizedVisionUpdate } from '#core/world/upkeep/vision-upkeep';
import type { PlayedMatch } from '#shared/account-api/device-matches';
import type {
  CombatDebugSubscription,
  FogViewMode,
  MatchMeta,
  MatchOverInfo,
  MatchPlayerInfo,
  WelcomeMessage,
} from '#shared/transport/battle-transport';
import { decodeCommandBatch } from '#shared/wire/command-codec';

/** Maximum time to catch up; slow devices run in slow motion instead of falling behind. */
const MAX_CREDIT_SEC = 0.25;
/**
 * Second limit besides the time credit: one call runs at most this many ticks, and credit left
 * over waits for the next call.
 */
const MAX_TICKS_PER_STEP = 8;
const TRAINING_REPORT_INTERVAL_TICKS = 6;
/**
 * Counted in ticks of the match, so the interval shortens in real time at a higher playback rate
 * and stands still during a pause.
 */
const ORDERS_REPORT_INTERVAL_TICKS = 150;

/** The clocks of the place where the host runs, in milliseconds. */
export interface HostClock {
  /**
   * For measuring durations; unlike wall time it does not jump when the system clock is set.
   */
  monotonicMs(): number;
  /**
   * Time since the Unix epoch; goes into the resolved config and the id of training matches.
   */
  wallMs(): number;
}

export const systemClock: HostClock = {
  monotonicMs: () => performance.now(),
  wallMs: () => Date.now(),
};

/**
 * Runs one local match in real time and reports it like the game server does. Runs in the worker or on the
 * page's thread; a new one is created for each match.
 */
export class LocalCoreHost {
  readonly world: MatchWorld;
  readonly config: ResolvedLocalCoreConfig;
  readonly callbacks: LocalCoreCallbacks;
  readonly clock: HostClock;
  readonly frames: FrameEncoder;
  readonly localHero: Unit;
  /**
   * matchMeta hands out this same array, so a change to an entry, such as new spells in training,
   * shows up in later metadata.
   */
  readonly players: MatchPlayerInfo[];
  readonly heroRoleMap: ReadonlyMap<number, SeatRole>;
  readonly matchId: string;
  private readonly scores: ScoreSheet;
  /** Undefined for spectated matches, and for training, which has no end. */
  private readonly orders: OrderLog | undefined;
  /** Number of the spectator's current view; commentary data for earlier views is ignored. */
  viewEpoch = 1;
  paused = false;
  playbackRate = 1;
  /** A match to which its player returns is opened once it has been replayed. */
  private isOpen = false;
  /** After the end has been reported, nothing else is sent. */
  overEmitted = false;
  /** What the ticks of the last step took. */
  lastTickMs = 0;
  /**
   * Match time that is owed but not yet run, already multiplied by the playback rate.
   */
  private tickCreditSec = 0;
  /**
   * Far enough in the past that the first frame at time 0 sees 99 seconds elapsed and reports the
   * doctrine at once, for any interval up to that length.
   */
  private lastDoctrineReportSec = -99;
  private training: TrainingSandbox | undefined;
  private lastTrainingReportTick = 0;
  private ordersDueTick = 0;
  private readonly combatDebug: CombatDebugStream;
  private readonly broadcast: DelayedBroadcast | undefined;
  readonly coach: MacroCoach | undefined;

  /**
   * The order matters: the coach and the broadcast receive the host itself, so the world, line-up
   * and frame encoder have to be set before them. The broadcast must exist before openMatch, which
   * checks for it to decide who sends the first frame.
   */
  constructor(config: LocalCoreConfig, callbacks: LocalCoreCallbacks, clock: HostClock = systemClock) {
    this.callbacks = callbacks;
    this.clock = clock;
    const resolved = resolveLocalCoreConfig(config, clock.wallMs());
    const { modeId, seed, spectate, localTeam, initialFogView } = resolved;
    this.config = resolved;
    const heroRegistry = resolved.allowDevVuzHeroes ? createHeroRegistryWithCatalog() : undefined;
    this.world = new MatchWorld({ modeId, seed, heroRegistry });
    this.scores = new ScoreSheet(this.world);
    const { mode } = this.world;
    if (!spectate && !mode.isTrainingMode) this.orders = new OrderLog();
    // Outside training the id follows from mode and seed alone, so the same pair gives the same id
    // again. Training takes the wall clock instead, which tells its sessions apart.
    this.matchId = `local_${modeId}_${mode.isTrainingMode ? Math.round(clock.wallMs()) : seed}`;

    const { localHero, players, roles } = spawnLineUp(this.world, resolved);
    this.localHero = localHero;
    this.players = players;
    this.heroRoleMap = roles;
    // A spectator has no hero of their own; 0 stands for that here and in the welcome.
    const heroId = spectate ? 0 : localHero.id;
    this.frames = new FrameEncoder(this.world, { heroId, team: localTeam, spectates: spectate });
    if (spectate) this.frames.changeView(initialFogView);
    this.combatDebug = new CombatDebugStream(this.world, localHero.id, (payload) =>
      callbacks.onCombatDebug?.(payload),
    );
    if (mode.isTrainingMode && !spectate) {
      this.training = new TrainingSandbox(this.world, localHero, { midPos: TRAINING_GROUND });
    }
    if (resolved.enableMacroCoach) this.coach = new MacroCoach(this);
    this.lookAround();
    if (resolved.broadcastDelaySec > 0) this.broadcast = new DelayedBroadcast(this);
    // An unfinished match stays closed, and emitSnapshot sends nothing, until openMatch is called
    // from outside.
    if (!resolved.unfinished) this.openMatch();
  }

  // ---------------------------------------------------------------- running

  /** Advances the match by real time. */
  stepRealTime(dtSec: number): void {
    if (this.paused || this.overEmitted) return;
    if (this.broadcast) this.broadcast.step(dtSec);
    else this.stepLive(dtSec);
  }

  private stepLive(dtSec: number): void {
    const { world } = this;
    // The cap discards time rather than saving it up. At rate 8, a step of 0.05 s asks for 0.4 s
    // but leaves at most 0.25 s of credit; the rest is never run.
    this.tickCreditSec = Math.min(MAX_CREDIT_SEC, this.tickCreditSec + dtSec * this.playbackRate);
    const startedAt = this.clock.monotonicMs();
    let ticks = 0;
    for (; this.tickCreditSec >= TICK_DT && ticks < MAX_TICKS_PER_STEP; ticks++) {
      world.stepTick();
      // Has to follow each world tick, not each step, because a step may run several ticks.
      this.stepTraining();
      this.tickCreditSec -= TICK_DT;
    }
    // Steps shorter than a tick only collect credit; without a new tick there is nothing to send.
    if (ticks === 0) return;
    // Taken before the coach and the encoding run, so it covers the ticks alone, summed over the
    // whole step.
    this.lastTickMs = this.clock.monotonicMs() - startedAt;
    this.coach?.maybePoll();
    this.emitSnapshot(false);
    this.combatDebug.emitWhenDue();
    if (world.winner) {
      // Set before the callback so that no further step or surrender can report a second end. The
      // full frame below still goes out, as emitSnapshot does not look at this flag.
      this.overEmitted = true;
      this.emitSnapshot(true);
      this.callbacks.onOver(this.describeEnd());
    } else if (world.tick >= this.ordersDueTick) this.reportOrders();
  }

  /** With these reports, the match can be continued if its page is closed. */
  private reportOrders(): void {
    const { orders, world, callbacks, config } = this;
    if (!orders || this.overEmitted) return;
    // Counted from the current tick, not from the missed due tick: a report made at tick 152 puts
    // the next one at 302.
    this.ordersDueTick = world.tick + ORDERS_REPORT_INTERVAL_TICKS;
    const report: OrderReport = {
      seed: config.seed,
      ticks: world.tick,
      orders: encodeBase64(orders.takeNew()),
    };
    callbacks.onNotice?.('orders_taken', JSON.stringify(report));
  }

  /** Sends one frame with everything that happened since the last. */
  emitSnapshot(forceFull: boolean): void {
    // Returns before encoding, so a closed match does not use up events or a baseline in the
    // encoder.
    if (!this.isOpen) return;
    const { callbacks, world } = this;
    const { snapshotBytes, eventBytes, rawEvents } = this.frames.encode(forceFull);
    const notices = doctrineNoticesFor(this.config.localTeam, rawEvents);
    for (const notice of notices) this.emitMinionDoctrineState(notice);
    // Measured in match time. Reports caused by a notice above do not postpone this regular one.
    if (world.timeSec - this.lastDoctrineReportSec >= DOCTRINE_REPORT_INTERVAL_SEC) {
      this.lastDoctrineReportSec = world.timeSec;
      this.emitMinionDoctrineState();
    }
    for (const { summary } of notices) callbacks.onChat?.(doctrineChat(summary));
    for (const reply of world.ai.consumeTeamPingResponses(this.config.localTeam)) {
      callbacks.onChat?.(pingReplyChat(reply));
    }
    callbacks.onFrame(snapshotBytes, eventBytes, this.lastTickMs);
  }

  /** How the match stands when it is won. */
  describeEnd(): MatchOverInfo {
    const { winner, winReason, timeSec } = this.world;
    return {
      winner,
      invalid: false,
      reason: winReason ?? 'nexus_destroyed',
      durationSec: timeSec,
      mvpPlayerId: this.config.localPlayerId,
      scores: this.scores.scoreAll(),
      played: this.orders && this.describePlay(this.orders),
    };
  }

  private describePlay(orders: OrderLog): PlayedMatch {
    const { world, config } = this;
    const { modeId, seed, aiTier, localHeroId, localRole, localSpells, localRunePage } = config;
    const { allyHeroes, enemyHeroes, allyLanes, enemyLanes } = config;
    const player = { localHeroId, localRole, localSpells, localRunePage };
    // Setup, orders, tick count and hash are read together and describe the same moment; the hash
    // belongs to exactly this tick.
    return {
      setup: { modeId, seed, aiTier, ...player, allyHeroes, enemyHeroes, allyLanes, enemyLanes },
      orders: orders.bytes(),
      ticks: world.tick,
      stateHash: hashWorldState(world),
    };
  }

  // ---------------------------------------------------------------- the player

  /**
   * Executes an encoded batch of orders. If one fails, the rest is skipped; an unreadable batch is ignored.
   */
  applyCmdBatchBytes(bytes: Uint8Array): void {
    if (this.config.spectate) return;
    const commander: Commander = {
      playerId: this.config.localPlayerId,
      frames: this.frames,
      refuse: (ack) => this.callbacks.onCmdAck(ack),
      voteOnSurrender: (agrees) => agrees && this.triggerSurrender(),
    };
    let hasShopped = false;
    try {
      const { commands } = decodeCommandBatch(bytes);
      // Stands between decoding and executing on purpose: an unreadable batch throws earlier and
      // is not logged, while a batch that fails halfway is logged whole, with the tick at which it
      // was applied.
      this.orders?.addBatch(this.world.tick, bytes);
      hasShopped = applyCommands(this.world, commander, commands);
    } catch (error) {
      console.warn('Orders were dropped.', error);
    }
    // From the menu of a paused match, the player can open the skill details and learn skills.
    if (hasShopped || this.paused) this.emitSnapshot(false);
  }

  /** Votes 1 and 2 are for surrender; bots do not vote. */
  applyVote(voteKind: number): void {
    if (SURRENDER_VOTES.has(voteKind)) this.triggerSurrender();
  }

  /**
   * Ends the match at once, without a last frame. The world itself has no winner at this point, so
   * the fields after the spread must stay after it to replace what describeEnd read from the
   * world.
   */
  triggerSurrender(): void {
    if (this.overEmitted || this.config.spectate) return;
    this.overEmitted = true;
    const winner: PlayTeam = enemyTeam(this.config.localTeam);
    this.callbacks.onOver({ ...this.describeEnd(), winner, reason: 'surrender', mvpPlayerId: null });
  }

  setPaused(paused: boolean): void {
    this.paused = paused;
    // No ticks run during a pause, so no regular report would fall due; this one covers the orders
    // given so far.
    if (paused) this.reportOrders();
  }

  setPlaybackRate(rate: number): void {
    // A rate of 0 becomes 0.25, so stopping the match is left to setPaused; 20 becomes 8.
    this.playbackRate = clamp(rate, 0.25, 8);
  }

  /** Players always see their team's view; only spectators can choose. */
  setFogViewMode(view: FogViewMode): void {
    const { spectate, localTeam } = this.config;
    if (!spectate && view !== localTeam) return;
    // Choosing the current view again still sends a full frame, but keeps the epoch, so commentary
    // data already on its way remains valid.
    const hasChanged = view !== this.frames.view;
    if (hasChanged) {
      this.frames.changeView(view);
      this.viewEpoch++;
      if (spectate) this.callbacks.onNotice?.('spectate_lookahead_reset', String(this.viewEpoch));
    }
    if (this.broadcast) this.broadcast.showView(hasChanged);
    else {
      this.emitSnapshot(true);
      this.callbacks.onNotice?.('spectate_vision', view);
    }
  }

  /** The receiver could not read a frame. */
  resync(): void {
    // Must come before the new frame, which may not build on one the receiver never read. With a
    // delayed broadcast, no frame is sent from here.
    this.frames.forgetBaseline();
    if (!this.broadcast) this.emitSnapshot(true);
  }

  // ---------------------------------------------------------------- training ground

  applyTrainingAction(request: TrainingActionRequest): void {
    // Sends status and a full frame itself instead of waiting for a tick, so the result also shows
    // while the match is paused.
    const { training, localHero, players, callbacks } = this;
    if (!training) return;
    const status = training.applyCommand(trainingActionOf(request));
    const player = players.find(({ entityId }) => entityId === localHero.id);
    if (player && status.spells) player.spells = status.spells;
    callbacks.onTrainingStatus?.(status);
    this.emitSnapshot(true);
    this.combatDebug.emit(false);
  }

  disposeTraining(): void {
    this.training?.dispose();
    // With the field cleared, later training actions and ticks pass by the sandbox, and a second
    // call does nothing.
    this.training = undefined;
  }

  private stepTraining(): void {
    const { training, world } = this;
    if (!training) return;
    training.stepAfterWorldTick();
    // The sandbox is stepped every tick, only the status is thinned out: after a report at tick
    // 12, ticks 13 to 17 stay silent and 18 reports again.
    if (world.tick - this.lastTrainingReportTick < TRAINING_REPORT_INTERVAL_TICKS) return;
    this.lastTrainingReportTick = world.tick;
    this.callbacks.onTrainingStatus?.(training.getStatus());
  }

  // ---------------------------------------------------------------- support commander and inspector

  applyMinionDoctrine(command: DoctrineCommand): void {
    const { world, config, callbacks, localHero } = this;
    if (config.spectate) return;
    // Logged before it is known whether the order is accepted, so refused orders are in the log
    // too.
    this.orders?.addDoctrine(world.tick, command);
    const outcome = applyDoctrineOrder(world, localHero, command);
    // A refusal sends a notice in place of the new state; no outcome at all sends nothing.
    if (outcome?.refusal) callbacks.onNotice?.('minion_doctrine_rejected', outcome.refusal);
    else if (outcome) this.emitMinionDoctrineState(outcome.notice);
    if (outcome?.notice) callbacks.onChat?.(doctrineChat(outcome.notice.summary));
  }

  emitMinionDoctrineState(notice?: DoctrineNotice): void {
    this.callbacks.onMinionDoctrineState?.(
      this.world.getMinionDoctrineSnapshot(this.config.localTeam),
      notice,
    );
  }

  setCombatDebugSubscription(subscription: CombatDebugSubscription): void {
    this.combatDebug.subscribe(subscription);
  }

  // ---------------------------------------------------------------- beginning

  /** Calculates visibility for the first frame; the resulting events are discarded. */
  private lookAround(): void {
    const { world } = this;
    runOptimizedVisionUpdate(world);
    world.drainEvents();
  }

  get matchMeta(): MatchMeta {
    const { matchId, world, config, players } = this;
    return { matchId, mapId: world.mode.mapVariant, modeId: config.modeId, players };
  }

  openMatch(past?: Pick<WelcomeMessage, 'knownHeroes' | 'recorded'>): void {
    // Has to be set first, or the first frame below would be held back. The welcome goes out
    // before that frame.
    this.isOpen = true;
    const { callbacks, config, matchMeta } = this;
    const { localPlayerId, localTeam, spectate } = config;
    callbacks.onWelcome({
      playerId: localPlayerId,
      heroEntityId: spectate ? 0 : this.localHero.id,
      team: localTeam,
      phase: 'playing',
      serverTime: 0,
      sessionEpoch: 1,
      matchMeta,
      ...past,
    });
    if (spectate) callbacks.onNotice?.('spectate_vision', this.frames.view);
    if (this.broadcast) this.broadcast.open();
    else this.emitSnapshot(true);
    if (this.training) callbacks.onTrainingStatus?.(this.training.getStatus());
    this.emitMinionDoctrineState();
    // Also sets the next due tick: a match reopened at tick 900 reports now and then from tick
    // 1050 on.
    this.reportOrders();
    if (config.enableCombatDebug) this.combatDebug.ensureCollector();
  }
}
