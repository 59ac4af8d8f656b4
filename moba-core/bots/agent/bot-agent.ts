import { stepAgent } from '#core/bots/agent/agent-tick';
import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { BotWorld, SharedByBots } from '#core/bots/agent/bot-world';
import {
  computeTeamAverageTier,
  ensureSeatResolvedDifficulty,
  getAllSeatDifficultySummaries,
  type SeatDifficultySummary,
} from '#core/bots/agent/seat-profiles';
import {
  attachBot,
  type BotAttachOptions,
  type HumanTrackOptions,
  pickUnassignedRole,
  registerSeat,
  trackHumanPlayer,
} from '#core/bots/agent/seats';
import type { FogMemory } from '#core/bots/awareness/enemies/fog-memory';
import { onObservedHeroCast } from '#core/bots/awareness/enemies/observed-casts';
import { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import type { TeamAverageProfile, TrajectoryRecorder } from '#core/bots/command/commander-turn';
import { TeamCommander } from '#core/bots/command/team-commander';
import type { MacroCoachDirective } from '#core/bots/command/team-plan';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { ResolvedBotDifficulty } from '#core/bots/difficulty/seat-difficulty';
import { onHumanCommand } from '#core/bots/people/human-commands';
import {
  handoverToHuman,
  markPlayerDisconnected,
  recordHumanActivity,
  setDoctrineConfigMode,
  setExternalTakeover,
} from '#core/bots/people/human-takeover';
import { consumeTeamPingResponses } from '#core/bots/people/ping-replies';
import type { PingPromise, PingResponse, SiegePromise, TeamSignal } from '#core/bots/people/pings';
import { getHumanAllyUnitIds, isDiveSuppressedByHumanRetreat } from '#core/bots/people/team-synergy';
import type { NeuralPolicy, NeuralPolicyMode } from '#core/bots/policy/neural-policy';
import { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { PlayTeam } from '#core/model/basics';
import type { ObservedCastKind, SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { UnitCommand } from '#core/model/unit-command';
import type { World } from '#core/model/world-api';

/**
 * Controls every bot of a match and takes over for inactive players. Each world has one and calls it once
 * per tick. It keeps the seats and, for each team, a commander and a tactical map. The behaviour of bots is
 * in functions that receive the world, and this object as `SharedByBots`. Members without a caller here serve
 * other hosts of matches.
 */
export class BotAgent implements SharedByBots {
  readonly commanders: Readonly<Record<PlayTeam, TeamCommander>> = {
    blue: new TeamCommander('blue'),
    red: new TeamCommander('red'),
  };
  readonly tacticalMaps: Readonly<Record<PlayTeam, TacticalMap>> = {
    blue: new TacticalMap('blue'),
    red: new TacticalMap('red'),
  };
  readonly telemetry = new AiTelemetry();

  // Seats by player id, in order of registration, which is also the order of their decisions.
  readonly seats = new Map<string, BotSeat>();
  readonly seatList: BotSeat[] = [];
  readonly roleByUnitId = new Map<number, SeatRole>();
  /** Finds a human player's hero where no world is available. */
  readonly humanHeroes = new WeakMap<BotSeat, Unit>();

  // Pings and other messages of human players, and the team's replies.
  readonly humanAllyIds: Readonly<Record<PlayTeam, Set<number>>> = { blue: new Set(), red: new Set() };
  readonly teamSignals: Partial<Record<PlayTeam, TeamSignal>> = {};
  readonly pingPromises = new Map<number, PingPromise>();
  readonly siegePromises = new Map<number, SiegePromise>();
  readonly lastPingReplyAt: Record<PlayTeam, number> = { blue: -99, red: -99 };
  readonly pendingPingResponses: PingResponse[] = [];
  readonly retreatDiveSuppressUntil: Record<PlayTeam, number> = { blue: -99, red: -99 };

  // Settings of the commanders.
  readonly teamPolicyMode: Record<PlayTeam, NeuralPolicyMode> = { blue: 'neural', red: 'neural' };
  /** If null, the commanders use their own policy. */
  customNeuralRuntime: NeuralPolicy | null = null;
  trajectoryRecorder: TrajectoryRecorder | null = null;

  readonly spatialScratch: Unit[] = [];

  step(world: BotWorld): void {
    stepAgent(this, world);
  }

  // ---------------------------------------------------------------- seats

  attachBot(hero: Unit, options: BotAttachOptions = {}): BotSeat {
    return attachBot(this, hero, options);
  }

  trackHumanPlayer(hero: Unit, role?: SeatRole, nowSec = 0, options: HumanTrackOptions = {}): BotSeat {
    return trackHumanPlayer(this, hero, role, nowSec, options);
  }

  /** Replaces an earlier seat of the same player. */
  registerSeat(seat: BotSeat): void {
    registerSeat(this, seat);
  }

  pickUnassignedRole(team: PlayTeam, primary: SeatRole, secondary: SeatRole): SeatRole {
    return pickUnassignedRole(this.seatList, team, primary, secondary);
  }

  getSeat(playerId: string): BotSeat | undefined {
    return this.seats.get(playerId);
  }

  getAllSeats(): readonly BotSeat[] {
    return this.seatList;
  }

  getSeatOfHero(hero: Unit): BotSeat | undefined {
    return this.seatList.find(({ unitId }) => unitId === hero.id);
  }

  // ---------------------------------------------------------------- difficulty

  /** Undefined for the seat of a human player. */
  getSeatDifficultySummary(playerId: string): ResolvedBotDifficulty | undefined {
    const seat = this.seats.get(playerId);
    return seat && seat.controller !== 'HUMAN' ? ensureSeatResolvedDifficulty(seat) : undefined;
  }

  getAllSeatDifficultySummaries(): SeatDifficultySummary[] {
    return getAllSeatDifficultySummaries(this.seatList);
  }

  ensureSeatResolvedDifficulty(seat: BotSeat): ResolvedBotDifficulty {
    return ensureSeatResolvedDifficulty(seat);
  }

  resolveSeatTier(seat: BotSeat): BotDifficultyProfile {
    return ensureSeatResolvedDifficulty(seat).params;
  }

  computeTeamAverageTier(team: PlayTeam): TeamAverageProfile {
    return computeTeamAverageTier(this.seatList, team);
  }

  collectTeamFogMemories(team: PlayTeam): FogMemory[] {
    return this.seatList
      .filter((seat) => seat.team === team && seat.fogMemory.size > 0)
      .map((seat) => seat.fogMemory);
  }

  // ---------------------------------------------------------------- commanders

  setNeuralPolicyMode(team: PlayTeam, mode: NeuralPolicyMode): void {
    this.teamPolicyMode[team] = mode;
  }

  getNeuralPolicyMode(team: PlayTeam): NeuralPolicyMode {
    return this.teamPolicyMode[team];
  }

  setNeuralPolicyRuntime(policy: NeuralPolicy | null): void {
    this.customNeuralRuntime = policy;
  }

  setTrajectoryRecorder(recorder: TrajectoryRecorder | null): void {
    this.trajectoryRecorder = recorder;
  }

  setExternalMacroDirective(team: PlayTeam, directive: MacroCoachDirective | null): void {
    this.commanders[team].setExternalDirective(directive);
  }

  // ---------------------------------------------------------------- human players

  /** Called for every order of a human player before it is carried out. */
  onHumanCommand(playerId: string, command: UnitCommand, nowSec: number, world: BotWorld): void {
    onHumanCommand(this, playerId, command, nowSec, world);
  }

  recordHumanActivity(playerId: string, nowSec: number, world?: World): void {
    recordHumanActivity(this, playerId, nowSec, world);
  }

  markPlayerDisconnected(playerId: string, nowSec: number): void {
    markPlayerDisconnected(this, playerId, nowSec);
  }

  markPlayerReconnected(playerId: string, nowSec: number, world?: World): void {
    recordHumanActivity(this, playerId, nowSec, world);
  }

  /**
   * Reports that the player opened or closed the minion upgrade window; while it is open, inactivity is
   * tolerated for longer.
   */
  setDoctrineConfigMode(playerId: string, on: boolean, nowSec: number, world?: World): void {
    setDoctrineConfigMode(this, playerId, on, nowSec, world);
  }

  /** For hosts that decide themselves when a bot takes over. */
  setExternalTakeover(playerId: string, on: boolean, nowSec: number, world: World): void {
    setExternalTakeover(this, playerId, on, nowSec, world);
  }

  handoverToHuman(seat: BotSeat, nowSec: number, world?: World): void {
    handoverToHuman(this, seat, nowSec, world);
  }

  getHumanAllyUnitIds(team: PlayTeam): ReadonlySet<number> {
    return getHumanAllyUnitIds(this, team);
  }

  /** Removes and returns the bots' replies to pings, for one team or both. */
  consumeTeamPingResponses(team?: PlayTeam): PingResponse[] {
    return consumeTeamPingResponses(this, team);
  }

  isDiveSuppressedByHumanRetreat(team: PlayTeam, nowSec: number): boolean {
    return isDiveSuppressedByHumanRetreat(this, team, nowSec);
  }

  /** Called when a hero uses an ability that opponents may remember, with its cooldown. */
  onObservedHeroCast(world: World, caster: Unit, kind: ObservedCastKind, cooldownSec: number): void {
    onObservedHeroCast(this, world, caster, kind, cooldownSec);
  }
}
