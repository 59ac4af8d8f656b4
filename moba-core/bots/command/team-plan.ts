import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';

export type CompStyle = 'engage' | 'split' | 'poke' | 'scaling' | 'balanced';

/** What a team does now. Every decision replaces the plan whole: whoever keeps the old one keeps a consistent view. */
export interface TeamPlan {
  team: PlayTeam;
  /** Match time of the decision; -1 before the first. */
  updatedAt: number;
  /** The team's advantage over its enemies, -1 to 1. */
  teamScore: number;
  /** The enemy has lost so many more heroes that every second counts. */
  hasUpperHand: boolean;
  primaryOrder: MacroOrder;
  /** Where that order gathers the team. */
  primaryAnchor: Vec2;
  pushLane: LaneId;
  /** At a contested epic monster: fight the enemy team, lure it, or back off. */
  bossTurnOnEnemy: boolean;
  bossBaitTrap: boolean;
  bossPullOff: boolean;
  /** The own hero that can summon a siege pioneer. */
  pioneerCarrierId: number | null;
  strongSide: 'top' | 'bot';
  compStyle: CompStyle;
  /** Score of the chosen order. */
  chosenEv: number;
  openingPlan?: OpeningPlan;
  readonly memberAssignments: ReadonlyMap<number, MemberAssignment>;

  // How the decision came about; absent before the first.
  /** Team, tick and number of the decision, with colons between them. */
  decisionId?: string;
  sourceTick?: number;
  candidateOrder?: MacroOrder;
  runnerUpOrder?: MacroOrder;
  top2EvGap?: number;
  committedOrder?: MacroOrder;
  /** The order before was kept, although another one scored higher. */
  hysteresisHeld?: boolean;
  holdReason?: string;
  exactOrderSwitches?: number;
  unproductiveOscillations?: number;
  neuralOverrideCount?: number;
}

/** What one member of the team does. */
export interface MemberAssignment {
  order: MacroOrder;
  lane: LaneId;
  anchor: Vec2;
  /** How strongly the order binds, 0 to 1. */
  urgency: number;
  targetStructureId?: number;
  isVisionHolder?: boolean;
  /** The bush to stand in while holding vision. */
  holdVisionBushId?: number;
  /** Keeps enemies away from an epic monster instead of hitting it. */
  isZoner?: boolean;
  /** What the member does as long as the order has no use for it. */
  meanwhile?: MemberAssignment;
  /** Sent to save a turret that nobody guards. */
  taskRole?: 'defender';
  expectedEtaSec?: number;
  backupUnitId?: number;
  assignedAtSec?: number;
}

export type OpeningKind = 'lv1_invade' | 'lv1_lane_prio' | 'lv1_guard';
export type OpeningVariant =
  | 'early_pincer'
  | 'late_invade'
  | 'top_brush_cheese'
  | 'bot_brush_cheese'
  | 'standard_fan'
  | 'river_wall'
  | 'strongside_tilt'
  | 'raptor_track';

/** What a team does before the first wave. The opening itself changes the last fields. */
export interface OpeningPlan {
  readonly kind: OpeningKind;
  readonly variant: OpeningVariant;
  readonly focusSide: 'top' | 'bot';
  /** Spreads the members over bushes and sides; 0 to 65535. */
  readonly variantSalt: number;
  jgStartSide: 'top' | 'bot';
  jgStartBuff: 'red' | 'blue';
  invadeAborted: boolean;
}

/** Advice of an outside coach, such as a language model. */
export interface MacroCoachDirective {
  primaryOrder: MacroOrder;
  strongSide?: 'top' | 'bot';
  focusLane?: LaneId;
  bossBaitTrap?: boolean;
  /** 0 to 1. */
  aggression?: number;
  reasonZh?: string;
  issuedAtSec?: number;
  expiresAtSec: number;
  source?: string;
}

const MAP_CENTRE = 7435;

export function createInitialPlan(team: PlayTeam): TeamPlan {
  return {
    team,
    updatedAt: -1,
    teamScore: 0,
    hasUpperHand: false,
    primaryOrder: 'LANING',
    primaryAnchor: { x: MAP_CENTRE, y: MAP_CENTRE },
    pushLane: 'mid',
    bossTurnOnEnemy: false,
    bossBaitTrap: false,
    bossPullOff: false,
    pioneerCarrierId: null,
    strongSide: 'bot',
    compStyle: 'balanced',
    chosenEv: 50,
    memberAssignments: new Map(),
  };
}
