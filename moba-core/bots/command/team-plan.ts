import type { MacroOrder } from '#core/bots/policy/macro-orders';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';

export type CompStyle = 'engage' | 'split' | 'poke' | 'scaling' | 'balanced';

/**
 * What a team is doing. Each decision creates a new plan instead of changing the old one, so an old plan
 * stays consistent.
 */
export interface TeamPlan {
  team: PlayTeam;
  /** Match time of the decision; -1 before the first one. */
  updatedAt: number;
  /** The team's advantage, from -1 to 1. */
  teamScore: number;
  primaryOrder: MacroOrder;
  /** Where the team gathers for that order. */
  primaryAnchor: Vec2;
  pushLane: LaneId;
  /** What to do at a contested epic monster: fight the enemy team, lure it, or retreat. */
  bossTurnOnEnemy: boolean;
  bossBaitTrap: boolean;
  bossPullOff: boolean;
  /** The allied hero who can summon a siege pioneer. */
  pioneerCarrierId: number | null;
  strongSide: 'top' | 'bot';
  compStyle: CompStyle;
  /** Score of the chosen order. */
  chosenEv: number;
  openingPlan?: OpeningPlan;
  readonly memberAssignments: ReadonlyMap<number, MemberAssignment>;

  // Details of how the decision was made; absent before the first one.
  /** Team, tick and number of the decision, separated by colons. */
  decisionId?: string;
  sourceTick?: number;
  candidateOrder?: MacroOrder;
  runnerUpOrder?: MacroOrder;
  top2EvGap?: number;
  committedOrder?: MacroOrder;
  /** Whether the previous order was kept although another one scored higher. */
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
  /** How important the task is, from 0 to 1. */
  urgency: number;
  targetStructureId?: number;
  /** Whether the member fetches the next wave if the target has none. Nobody leaves a player to do so. */
  fetchesWave?: boolean;
  isVisionHolder?: boolean;
  /** The bush in which to stand while providing vision. */
  holdVisionBushId?: number;
  /** Whether the member keeps enemies away from an epic monster instead of attacking it. */
  isZoner?: boolean;
  /** Set for a member sent to save an undefended turret. */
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

/** What a team does before the first wave. The last fields change during the opening. */
export interface OpeningPlan {
  readonly kind: OpeningKind;
  readonly variant: OpeningVariant;
  readonly focusSide: 'top' | 'bot';
  /** Random value that distributes members over bushes and sides; 0 to 65535. */
  readonly variantSalt: number;
  jgStartSide: 'top' | 'bot';
  jgStartBuff: 'red' | 'blue';
  invadeAborted: boolean;
}

/** Advice from an external coach, such as a language model. */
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
