import type { BotSeat } from '#core/bots/agent/bot-seat';
import type { FightStance } from '#core/bots/awareness/bot-memory';
import { LANING_UNTIL_SEC } from '#core/bots/awareness/laning-phase';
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

/** One decision of one bot: what the steps of the turn read, and what they find for those after them. */
export interface BrainTurn {
  readonly seat: BotSeat;
  /** World, hero, profile, team, lane, allies and enemies; with it the bot walks and attacks. */
  readonly context: BotActionContext;
  readonly now: number;
  readonly heroProfile: BotHeroProfile;

  // What the team is about.
  readonly plan: TeamPlan;
  readonly assignment: MemberAssignment | undefined;
  /** The order that the bot follows: its own, else the team's. */
  readonly order: MacroOrder;
  /** Ids of the units that the team sees. */
  readonly visibleIds: ReadonlySet<number>;

  // The hero.
  /** From 0 to 1. */
  readonly health: number;
  /** Every walk and every recall waits for it. */
  readonly canMove: boolean;
  readonly positioning: CombatPositioningInput;

  // Found by the opening steps: the fight around the hero.
  /** The enemy hero that the bot would fight. */
  focusTarget: Unit | undefined;
  nearEnemyCount: number;
  /** The hero included. */
  nearAllyCount: number;
  stance: FightStance;
  /** To run away would gain it nothing. */
  hasNothingToLose: boolean;

  // ... and how it retreats.
  /** It has just flashed away, from `threatPoint`. */
  isEscaping: boolean;
  threatPoint: Vec2 | undefined;
  /** The retreat ends at the next own turret, not at home. */
  isFrontlineFallback: boolean;
  /** No parting shots. */
  isKiteBlocked: boolean;
  /** It is needed here: no recall that could wait. */
  mustStay: boolean;

  // Found on the way.
  warding: WardingResult;
  siegeStructure: Unit | undefined;
  isSiegeSafe: boolean;
  trade: TradeEvaluation | undefined;
  dive: TowerDiveDecision | undefined;
  visionSpot: VisionSpot | undefined;
  supportTask: LaneSupportTask | null;
  /** A jungler with a camp, a crab or a monster at hand. */
  isJungleBusy: boolean;
  /** Where a support stands beside its carry, once it is there. */
  placeBesideCarry: Vec2 | undefined;
}

/** True ends the turn: the hero has its order, or is to wait. */
export type BrainStep = (turn: BrainTurn) => boolean;

export function isWindingUp({ context }: BrainTurn): boolean {
  return context.hero.autoAttack.phase === 'windup';
}

/** Whether the hero lives on the waves of a lane now. */
export function isEarlyLaner({ context, now, order }: BrainTurn): boolean {
  return order === 'LANING' && now < LANING_UNTIL_SEC && context.role !== 'jungle';
}
