import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { FightStance } from '#core/bots/awareness/bot-memory';
import type { MemberAssignment, TeamPlan } from '#core/bots/command/team-plan';
import type { CombatPositioningInput } from '#core/bots/fight/fight-positioning';
import type { TradeEvaluation } from '#core/bots/fight/trade';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { LaneSupportTask } from '#core/bots/roam/lane-support';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import type { TowerDiveDecision } from '#core/bots/turrets/tower-dive';
import type { VisionSpot } from '#core/bots/vision/vision-spot';
import type { WardingResult } from '#core/bots/vision/warding';
import type { BotHeroProfile } from '#core/heroes/profiles/bot-hero-profile';
import type { Vec2 } from '#core/model/basics';
import type { Unit } from '#core/model/unit';

/** State of one decision: input for the steps, and results that they pass to later ones. */
export interface BrainTurn {
  readonly seat: BotSeat;
  /** World, hero, profile, team, lane, allies and enemies; also used to walk and attack. */
  readonly context: BotActionContext;
  readonly now: number;
  readonly heroProfile: BotHeroProfile;

  // The team's plan.
  readonly plan: TeamPlan;
  readonly assignment: MemberAssignment | undefined;
  /** The order that the bot follows: its own assignment's, otherwise the team's. */
  readonly order: MacroOrder;
  /** Ids of units visible to the team. */
  readonly visibleIds: ReadonlySet<number>;

  // The hero.
  /** From 0 to 1. */
  readonly health: number;
  /** Checked before any movement or recall. */
  readonly canMove: boolean;
  readonly positioning: CombatPositioningInput;

  // Found by the opening steps: the fight around the hero.
  /** The enemy hero that the bot would fight. */
  focusTarget: Unit | undefined;
  nearEnemyCount: number;
  /** Includes the hero. */
  nearAllyCount: number;
  stance: FightStance;
  /** Whether retreating would gain nothing. */
  hasNothingToLose: boolean;

  // Details of a retreat.
  /** Whether it has just used Flash to escape from `threatPoint`. */
  isEscaping: boolean;
  threatPoint: Vec2 | undefined;
  /** Whether the retreat ends at the next own turret instead of the base. */
  isFrontlineFallback: boolean;
  /** Whether the hero must not attack while retreating. */
  isKiteBlocked: boolean;
  /** Whether the hero is needed here, so that recalls must wait. */
  mustStay: boolean;
  /** Whether it takes part in an attack on a turret in spite of its shots. */
  isStorming: boolean;

  // Results of earlier steps.
  warding: WardingResult;
  siegeStructure: Unit | undefined;
  isSiegeSafe: boolean;
  trade: TradeEvaluation | undefined;
  dive: TowerDiveDecision | undefined;
  visionSpot: VisionSpot | undefined;
  supportTask: LaneSupportTask | null;
  /** Whether a jungler has a camp, crab or monster to fight nearby. */
  isJungleBusy: boolean;
  /** The support's position next to its ally, once reached. */
  placeBesideCarry: Vec2 | undefined;
}

/** Returning true ends the turn: the hero has an order or should wait. */
export type BrainStep = (turn: BrainTurn) => boolean;

export function isWindingUp({ context }: BrainTurn): boolean {
  return context.hero.autoAttack.phase === 'windup';
}
