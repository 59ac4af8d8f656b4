import type { BotWorld } from '#core/bots/agent/bot-world';
import type { TacticalMap } from '#core/bots/awareness/tactical-map';
import type { TeamSituation } from '#core/bots/command/situation/team-situation';
import type { TeamCommander } from '#core/bots/command/team-commander';
import type { MacroCoachDirective, MemberAssignment } from '#core/bots/command/team-plan';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { NeuralPolicy, NeuralPolicyMode } from '#core/bots/policy/neural-policy';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';

/** Records that the steps of one decision hand to each other. */

export type RoleByUnitId = ReadonlyMap<number, SeatRole>;

/** The mean profile of a team's seats, with its skill from 0 to 1. */
export type TeamAverageProfile = BotDifficultyProfile & { readonly teamSkillElo?: number };

export interface CommanderUpdateOptions {
  tacticalMap?: TacticalMap;
  avgTier?: TeamAverageProfile;
  telemetry?: AiTelemetry;
  humanAllyIds?: ReadonlySet<number>;
  /** Any other text leaves the network out. */
  policyMode?: NeuralPolicyMode | (string & {});
  neuralPolicy?: NeuralPolicy;
  trajectoryRecorder?: TrajectoryRecorder | null;
  /** Wins over the stored directive. */
  externalDirective?: MacroCoachDirective;
}

/** One decision: what the commander was given and what it found. Every step gets this record first. */
export interface CommanderTurn {
  readonly world: BotWorld;
  readonly commander: TeamCommander;
  readonly team: PlayTeam;
  readonly enemyTeam: PlayTeam;
  readonly now: number;
  readonly roleByUnitId: RoleByUnitId;
  readonly humanAllyIds: ReadonlySet<number>;
  readonly profile: TeamAverageProfile;
  readonly tactical: TacticalMap | undefined;
  readonly telemetry: AiTelemetry | undefined;
  readonly options: CommanderUpdateOptions;
  readonly situation: TeamSituation;
}

/** The order that forced rules or the scoring picked. */
export interface OrderChoice {
  order: MacroOrder;
  anchor: Vec2;
  /** The forced value, or the effective score. */
  value: number;
  /** Where `CROSS_MAP_TRADE` pushes. */
  tradeLane: LaneId;
  turn: boolean;
  bait: boolean;
  pullOff: boolean;
  runnerUp?: { order: MacroOrder; value: number };
  /** The best by rules alone and by rules and network; absent when an order was forced. */
  bestRuleOrder?: MacroOrder;
  bestBlendedOrder?: MacroOrder;
  /** One bit for each order that was a candidate; 0 when an order was forced. */
  availableMask: number;
}

/** The order that the team follows, after the order before had its say. */
export interface CommittedOrder {
  order: MacroOrder;
  anchor: Vec2;
  tradeLane: LaneId;
  turn: boolean;
  bait: boolean;
  pullOff: boolean;
  /** The order of the plan before. */
  previousOrder: MacroOrder;
  hysteresisHeld: boolean;
  holdReason?: string;
  neuralOverrodeRule: boolean;
  unproductiveOscillation: boolean;
}

/** Lane calls of one decision; the member orders go on where the tower defenders left off. */
export interface LaneCalls {
  /** In order of assignment; the tower defenders come first. */
  readonly assignments: Map<number, MemberAssignment>;
  /** Lanes whose wave somebody was sent to. */
  readonly coveredLanes: Set<LaneId>;
  /** Lanes whose wave needs somebody, the most urgent first. */
  readonly defenceLanes: LaneId[];
  /** Members drawn away from the group or the epic monster, and how many may be. */
  sent: number;
  budget: number;
  /** The order is to contest an epic monster. */
  isBossOrder: boolean;
  /** The bottom duo and the mid laner have changed lanes. */
  isLaneSwapOn: boolean;
  strongSide: 'top' | 'bot';
  openingAssignments?: ReadonlyMap<number, MemberAssignment>;
}

/** An outside observer of the commanders' decisions, for training. */
export interface TrajectoryRecorder {
  onMacroDecision?(sample: MacroDecisionSample): void;
  /** Every candidate of every decision, with its score before the network has its say. */
  onOrderScored?(team: PlayTeam, order: MacroOrder, ruleScore: number): void;
  /** Amplitude of noise that makes the commander try other orders. */
  explorationNoise?: number;
}

export interface MacroDecisionSample {
  t: number;
  tick: number;
  team: PlayTeam;
  elo: number;
  features: number[];
  chosenOrderIdx: number;
  committedOrderIdx: number;
  candidateOrderIdx: number;
  hysteresisHeld: boolean;
  neuralOverrodeRule: boolean;
  ruleOrderIdx?: number;
  availableMask: number;
}
