import type { BotWorld } from '#core/bots/agent/bot-world';
import { callLanes } from '#core/bots/command/assignments/lane-calls';
import { assignMembers } from '#core/bots/command/assignments/member-orders';
import type { CommanderTurn, CommanderUpdateOptions, RoleByUnitId } from '#core/bots/command/commander-turn';
import { updateTeamBlackboard } from '#core/bots/command/joint-plays/team-planning';
import { publishPlan } from '#core/bots/command/plan-publication';
import { takeTeamSituation } from '#core/bots/command/situation/team-situation';
import { commitOrder } from '#core/bots/command/team-order/commitment';
import { fillMacroFeatures } from '#core/bots/command/team-order/macro-features';
import { chooseOrder } from '#core/bots/command/team-order/order-choice';
import {
  createInitialPlan,
  type MacroCoachDirective,
  type MemberAssignment,
  type OpeningPlan,
  type TeamPlan,
} from '#core/bots/command/team-plan';
import { BotTierProfiles } from '#core/bots/difficulty/tier-profiles';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { MACRO_FEATURE_COUNT } from '#core/bots/policy/neural-policy';
import { fixRecordLayout } from '#core/kernel/record-shape';
import { enemyTeam, type LaneId, type PlayTeam } from '#core/model/basics';

/** Remembers that a member was sent to a wave, and until when it keeps going there. */
interface MemberOrderHold {
  order: 'CATCH_WAVE';
  lane: LaneId;
  until: number;
}

/** A change of the team's order. */
export interface OrderTransition {
  order: MacroOrder;
  tick: number;
  timeSec: number;
  enemyDead: number;
  enemyTurrets: number;
}

const NOBODY: ReadonlySet<number> = new Set();

/** Decides twice a second what a team of bots does, and gives every member a task. */
export class TeamCommander {
  readonly team: PlayTeam;
  plan: TeamPlan;
  openingPlan: OpeningPlan | undefined;

  // How long the current order is kept.
  orderLockedUntil = 0;
  readonly memberOrderHold = new Map<number, MemberOrderHold>();
  tradeLane: LaneId = 'top';
  siegeTargetId: number | undefined;
  /** At most 16, newest last. */
  readonly recentOrderTransitions: OrderTransition[] = [];
  lastEnemyDeadCount = 0;

  // Progress of the fight for an epic monster; -1 if there is none.
  pitContestStartedAt = -1;
  pitProgressHp = 1;
  lastPitOrder: MacroOrder | undefined;
  /** After a fight without progress, the monster is worth less until then. */
  dragonStalemateUntil = 0;
  heraldStalemateUntil = 0;

  // Limits how often things happen.
  lastPingAt = -99;
  lastAmbushPlanAt = -99;
  lastGankCallAt = -99;
  lastBuffRaidAt = -99;
  lastRecordedMacroAt = -99;
  loggedLaneSwap = false;

  // Statistics.
  decisionSeq = 0;
  exactOrderSwitches = 0;
  unproductiveOscillations = 0;
  neuralOverrideCount = 0;

  readonly macroFeatScratch = new Float32Array(MACRO_FEATURE_COUNT);
  private externalDirective: MacroCoachDirective | null = null;

  constructor(team: PlayTeam) {
    this.team = team;
    this.plan = createInitialPlan(team);
    fixRecordLayout<TeamCommander>(this, ['decisionSeq']);
  }

  /** Makes one decision. */
  update(world: BotWorld, roleByUnitId: RoleByUnitId, options: CommanderUpdateOptions = {}): TeamPlan {
    const source = {
      world,
      commander: this,
      team: this.team,
      enemyTeam: enemyTeam(this.team),
      now: world.timeSec,
      roleByUnitId,
      humanAllyIds: options.humanAllyIds ?? NOBODY,
      profile: options.avgTier ?? BotTierProfiles.normal,
      tactical: options.tacticalMap,
      telemetry: options.telemetry,
      options,
    };
    const turn: CommanderTurn = Object.assign(source, { situation: takeTeamSituation(source) });
    fillMacroFeatures(turn, this.macroFeatScratch);
    const choice = chooseOrder(turn);
    const committed = commitOrder(turn, choice);
    if (turn.tactical && !turn.situation.singleLaneMap) updateTeamBlackboard(turn, committed);
    const calls = callLanes(turn, committed);
    assignMembers(turn, committed, calls);
    this.plan = publishPlan(turn, choice, committed, calls);
    return this.plan;
  }

  /** The plan itself, not a copy; the next decision replaces it. */
  getPlan(): TeamPlan {
    return this.plan;
  }

  getAssignment(unitId: number): MemberAssignment | undefined {
    return this.plan.memberAssignments.get(unitId);
  }

  setExternalDirective(directive: MacroCoachDirective | null): void {
    this.externalDirective = directive;
  }

  /** If a time is given, an expired directive is removed. */
  getExternalDirective(nowSec?: number): MacroCoachDirective | null {
    const directive = this.externalDirective;
    if (directive && nowSec !== undefined && nowSec > directive.expiresAtSec) this.externalDirective = null;
    return this.externalDirective;
  }
}
