import type { BotWorld } from '#core/bots/agent/bot-world';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import type { TeamSituation } from '#core/bots/command/situation/team-situation';
import type { TeamCommander } from '#core/bots/command/team-commander';
import type { MacroCoachDirective, MemberAssignment } from '#core/bots/command/team-plan';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { NeuralPolicy, NeuralPolicyMode } from '#core/bots/policy/neural-policy';
import type { AiTelemetry } from '#core/match-facts/ai-telemetry';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';

/** Records shared by the steps of one commander decision. */

export type RoleByUnitId = ReadonlyMap<number, SeatRole>;

/** The average profile of a team's bots, and their skill from 0 to 1. */
export type TeamAverageProfile = BotDifficultyProfile & { readonly teamSkillElo?: number };

export interface CommanderUpdateOptions {
  tacticalMap?: TacticalMap;
  avgTier?: TeamAverageProfile;
  telemetry?: AiTelemetry;
  humanAllyIds?: ReadonlySet<number>;
  /** Unknown values disable the neural network. */
  policyMode?: NeuralPolicyMode | (string & {});
  neuralPolicy?: NeuralPolicy;
  trajectoryRecorder?: TrajectoryRecorder | null;
  /** Takes precedence over the stored directive. */
  externalDirective?: MacroCoachDirective;
}

/** One decision of a commander: its input and what it has found so far. Passed to every step. */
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

/** The order selected by forced rules or by score. */
export interface OrderChoice {
  order: MacroOrder;
  anchor: Vec2;
  /** The value of a forced order, or the score. */
  value: number;
  /** The lane that `CROSS_MAP_TRADE` pushes. */
  tradeLane: LaneId;
  turn: boolean;
  bait: boolean;
  pullOff: boolean;
  runnerUp?: { order: MacroOrder; value: number };
  /** The best orders by rules alone, and by rules and network; absent for forced orders. */
  bestRuleOrder?: MacroOrder;
  bestBlendedOrder?: MacroOrder;
  /** One bit for each order that was considered; 0 for forced orders. */
  availableMask: number;
}

/** The order that the team follows after the previous order was taken into account. */
export interface CommittedOrder {
  order: MacroOrder;
  anchor: Vec2;
  tradeLane: LaneId;
  turn: boolean;
  bait: boolean;
  pullOff: boolean;
  /** The order of the previous plan. */
  previousOrder: MacroOrder;
  hysteresisHeld: boolean;
  holdReason?: string;
  neuralOverrodeRule: boolean;
  unproductiveOscillation: boolean;
}

/**
 * Lane assignments of one decision, continued by the member orders after turret defenders have been chosen.
 */
export interface LaneCalls {
  /** In order of assignment; turret defenders come first. */
  readonly assignments: Map<number, MemberAssignment>;
  /** Lanes whose wave is already covered by a member. */
  readonly coveredLanes: Set<LaneId>;
  /** Lanes whose wave needs somebody, most urgent first. */
  readonly defenceLanes: LaneId[];
  /** Number of members sent away from the group or epic monster, and its limit. */
  sent: number;
  budget: number;
  /** Whether the order is to contest an epic monster. */
  isBossOrder: boolean;
  /** Whether the bottom players and the mid laner have swapped lanes. */
  isLaneSwapOn: boolean;
  strongSide: 'top' | 'bot';
  openingAssignments?: ReadonlyMap<number, MemberAssignment>;
}

/** Records the commanders' decisions for training. */
export interface TrajectoryRecorder {
  onMacroDecision?(sample: MacroDecisionSample): void;
  /** Amount of random noise that makes the commander try other orders. */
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
