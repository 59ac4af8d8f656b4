import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import type { MemberAssignment, TeamPlan } from '#core/bots/command/team-plan';
import type { PingPromise, PingResponse, SiegePromise, TeamSignal } from '#core/bots/people/pings';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** The match as seen by bots: the world, plus the data that bots share. */
export interface BotWorld extends World {
  readonly ai: SharedByBots;
}

/**
 * Shared data of all bots: who plays which hero, what each team knows and plans, and what human players
 * have requested.
 */
export interface SharedByBots {
  readonly seatList: readonly BotSeat[];
  readonly roleByUnitId: ReadonlyMap<number, SeatRole>;
  readonly tacticalMaps: Readonly<Record<PlayTeam, TacticalMap>>;
  readonly commanders: Readonly<Record<PlayTeam, TeamOrders>>;

  readonly teamSignals: Readonly<Partial<Record<PlayTeam, TeamSignal>>>;
  /** By the hero of the player to whom a bot has promised it. A player's next call replaces the last one. */
  readonly pingPromises: Map<number, PingPromise>;
  readonly siegePromises: Map<number, SiegePromise>;
  readonly lastPingReplyAt: Record<PlayTeam, number>;
  readonly pendingPingResponses: PingResponse[];

  readonly telemetry: AiTelemetry;
  /** Result list for spatial queries; overwritten by the next query. */
  readonly spatialScratch: Unit[];

  getSeatOfHero(hero: Unit): BotSeat | undefined;
  /** The team's heroes controlled by human players; always the same set object. */
  getHumanAllyUnitIds(team: PlayTeam): ReadonlySet<number>;
  /** For a moment after a player's call to retreat, no bot of the team dives. */
  isDiveSuppressedByHumanRetreat(team: PlayTeam, nowSec: number): boolean;
}

export interface TeamOrders {
  /** The plan itself, not a copy; the next decision replaces it. */
  getPlan(): TeamPlan;
  /** The member's current task. */
  getAssignment(unitId: number): MemberAssignment | undefined;
}
