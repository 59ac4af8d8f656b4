import type { BotWorld } from '#core/bots/agent/bot-world';
import { callLanes } from '#core/bots/command/assignments/lane-calls';
import { assignMembers } from '#core/bots/command/assignments/member-orders';
import type { Spoils } from '#core/bots/command/assignments/spoils';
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
import { settleShape } from '#core/kernel/record-shape';
import { enemyTeam, type LaneId, type PlayTeam } from '#core/model/basics';

/** A member that was sent to a wave keeps going there until then. */
export interface MemberOrderHold {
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

/** Decides twice a second what a team of bots does, and gives every member its task. */
export class TeamCommander {
  readonly team: PlayTeam;
  plan: TeamPlan;
  openingPlan: OpeningPlan | undefined;

  // Commitment.
  orderLockedUntil = 0;
  readonly memberOrderHold = new Map<number, MemberOrderHold>();
  tradeLane: LaneId = 'top';
  siegeTargetId: number | undefined;
  /** The group has something to win until then. */
  groupPurposeUntil = 0;
  /** What the group takes after a won fight, while it waits for its wave. */
  spoils: Spoils | undefined;
  /** The newest last, at most 16. */
  readonly recentOrderTransitions: OrderTransition[] = [];
  lastEnemyDeadCount = 0;

  // How the contest of an epic monster goes; -1 while none does.
  pitContestStartedAt = -1;
  pitProgressHp = 1;
  lastPitOrder: MacroOrder | undefined;
  /** A stalled contest counts for less until then. */
  dragonStalemateUntil = 0;
  heraldStalemateUntil = 0;

  // Pacing.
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
    settleShape<TeamCommander>(this, ['decisionSeq']);
  }

  /** One decision. */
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

  /** What the member is to do at this moment. */
  getTask(unitId: number): MemberAssignment | undefined {
    const assignment = this.getAssignment(unitId);
    return assignment?.meanwhile ?? assignment;
  }

  setExternalDirective(directive: MacroCoachDirective | null): void {
    this.externalDirective = directive;
  }

  /** With a time, an expired directive is dropped. */
  getExternalDirective(nowSec?: number): MacroCoachDirective | null {
    const directive = this.externalDirective;
    if (directive && nowSec !== undefined && nowSec > directive.expiresAtSec) this.externalDirective = null;
    return this.externalDirective;
  }
}
