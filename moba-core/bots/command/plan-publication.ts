/*
 * Turns the order a team has committed to into the plan its members read. A change to anything but
 * laning is first logged and pinged on the map; then the plan is assembled from the turn, the
 * choice and the lane calls, and recorded if telemetry is on. The commander carries the state
 * between calls: the decision counter and the time of the last ping.
 */
import type {
  CommanderTurn,
  CommittedOrder,
  LaneCalls,
  OrderChoice,
} from '#core/bots/command/commander-turn';
import type { MemberAssignment, TeamPlan } from '#core/bots/command/team-plan';
import type { MemberDecisionRecord } from '#core/match-facts/telemetry-records';
import { PingKind } from '#core/model/unit-command';

/** Informs the team about a new order and creates the new plan. */
export function publishPlan(
  turn: CommanderTurn,
  choice: OrderChoice,
  committed: CommittedOrder,
  calls: LaneCalls,
): TeamPlan {
  const { commander, world, team, now, situation: s } = turn;
  if (committed.order !== committed.previousOrder && committed.order !== 'LANING') {
    logChange(turn, committed);
    announce(turn, committed);
  }
  // The candidate order is what scoring chose, the committed one what the team really does, and
  // they can differ. The decision counter rises with each plan, so two plans of one team in the
  // same tick still get different ids, such as "blue:1200:7" and "blue:1200:8".
  const plan: TeamPlan = {
    team,
    updatedAt: now,
    teamScore: s.teamScore,
    primaryOrder: committed.order,
    primaryAnchor: committed.anchor,
    pushLane: s.pushLane,
    bossTurnOnEnemy: committed.turn,
    bossBaitTrap: committed.bait,
    bossPullOff: committed.pullOff,
    pioneerCarrierId: s.pioneerCarrier?.id ?? null,
    strongSide: calls.strongSide,
    compStyle: s.compStyle,
    chosenEv: choice.value,
    memberAssignments: calls.assignments,
    decisionId: `${team}:${world.tick}:${++commander.decisionSeq}`,
    sourceTick: world.tick,
    candidateOrder: choice.order,
    committedOrder: committed.order,
    hysteresisHeld: committed.hysteresisHeld,
    exactOrderSwitches: commander.exactOrderSwitches,
    unproductiveOscillations: commander.unproductiveOscillations,
    neuralOverrideCount: commander.neuralOverrideCount,
  };
  if (committed.holdReason) plan.holdReason = committed.holdReason;
  if (commander.openingPlan) plan.openingPlan = commander.openingPlan;
  // Both runner-up fields are set together; the telemetry record relies on this when it reads the
  // gap after checking only the order. Values of 50 and 47.456 give a gap of 2.54.
  if (choice.runnerUp) {
    plan.runnerUpOrder = choice.runnerUp.order;
    plan.top2EvGap = rounded(choice.value - choice.runnerUp.value);
  }
  // Has to come after the optional fields are filled in, because the record copies the runner-up
  // from the plan.
  if (turn.telemetry?.enabled) recordDecision(turn, plan, committed);
  return plan;
}

function logChange({ team, now, telemetry, situation: s }: CommanderTurn, order: CommittedOrder): void {
  telemetry?.log(now, 'commander', `Order ${order.previousOrder} -> ${order.order}`, {
    team,
    data: {
      teamScore: rounded(s.teamScore),
      allyAlive: s.allyAlive,
      enemyAlive: s.enemyAlive,
      pushLane: s.pushLane,
    },
  });
}

const PING_EVERY_SEC = 8;

/**
 * Pings the order's destination. In a player's name, that would use up the player's own pings, and be hidden
 * from teammates who have muted the player; so players only speak when no bot is alive.
 */
function announce(turn: CommanderTurn, { order, anchor }: CommittedOrder): void {
  const { commander, world, now, humanAllyIds, situation } = turn;
  const { aliveAllies } = situation;
  const speaker = aliveAllies.find(({ id }) => !humanAllyIds.has(id)) ?? aliveAllies[0];
  // The pause applies across all orders. After a ping at second 100, a change at 107 is dropped
  // rather than queued, and one at 108 is pinged again. With nobody alive there is no speaker, and
  // the time of the last ping stays as it was.
  if (!speaker || now - commander.lastPingAt < PING_EVERY_SEC) return;
  commander.lastPingAt = now;
  const isWarning = order === 'DEFEND_BASE' || order === 'CROSS_MAP_TRADE';
  const pingType = isWarning ? PingKind.danger : PingKind.normal;
  const { x, y } = anchor;
  world.applyUnitCommand(speaker, { type: 'Ping', pingType, x, y });
}

function recordDecision({ telemetry }: CommanderTurn, plan: TeamPlan, committed: CommittedOrder): void {
  telemetry!.recordDecision({
    decisionId: plan.decisionId!,
    sourceTick: plan.sourceTick!,
    timeSec: rounded(plan.updatedAt),
    team: plan.team,
    candidateOrder: plan.candidateOrder!,
    committedOrder: committed.order,
    hysteresisHeld: committed.hysteresisHeld,
    neuralOverrodeRule: committed.neuralOverrodeRule,
    unproductiveOscillation: committed.unproductiveOscillation,
    ...(plan.runnerUpOrder && { runnerUpOrder: plan.runnerUpOrder, top2EvGap: plan.top2EvGap! }),
    ...(committed.holdReason && { holdReason: committed.holdReason }),
    assignments: Array.from(plan.memberAssignments, recordMember),
  });
}

function recordMember([unitId, assignment]: [number, MemberAssignment]): MemberDecisionRecord {
  // Absent details are left out of the record instead of being stored as undefined. The arrival
  // time and the backup are compared with undefined, so that a value of 0 is kept.
  const { order, lane, taskRole, expectedEtaSec, backupUnitId } = assignment;
  return {
    unitId,
    order,
    lane,
    ...(taskRole && { taskRole }),
    ...(expectedEtaSec !== undefined && { expectedEtaSec }),
    ...(backupUnitId !== undefined && { backupUnitId }),
  };
}

function rounded(value: number): number {
  return Math.round(value * 100) / 100;
}
