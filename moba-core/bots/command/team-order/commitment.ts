/*
 * Decides whether the team adopts the newly chosen order or stays with the one in its last plan. A
 * switch sets a lock on the commander; until it ends, a different choice is held back, unless the
 * old order has lost its sense or the new one is urgent. The code reads commander.plan as the
 * previous plan, so it must run before the new plan is stored, and once per decision, because it
 * also updates the kill count, the switch history and the statistics.
 */
import type { CommanderTurn, CommittedOrder, OrderChoice } from '#core/bots/command/commander-turn';
import { countWithin, travelSec } from '#core/bots/command/team-distances';
import { isBlended } from '#core/bots/command/team-order/order-scoring';
import { type MacroOrder, macroOrderIndex } from '#core/bots/policy/macro-orders';
import { clamp } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';

/** Keeps a valid order for a while, and records changes. */
export function commitOrder(turn: CommanderTurn, choice: OrderChoice): CommittedOrder {
  const { commander, now, situation: s } = turn;
  const neuralOverrodeRule = didPolicyDecide(turn, choice);
  if (neuralOverrodeRule) commander.neuralOverrideCount++;
  // A kill is news for a single decision: the count is stored right away, even if the order is
  // then held. When enemies respawn the stored count falls too, so the next death is news again.
  const hasKillNews = s.enemyDead > commander.lastEnemyDeadCount;
  commander.lastEnemyDeadCount = s.enemyDead;

  const previousOrder = commander.plan.primaryOrder;
  // A negative time marks a plan that no decision has made yet. The first order is adopted without
  // a lock and does not count as a switch.
  const isFirst = commander.plan.updatedAt < 0;
  const isHeld =
    !isFirst &&
    choice.order !== previousOrder &&
    now < commander.orderLockedUntil &&
    isStillValid(turn, previousOrder) &&
    !breaksThrough(turn, choice.order, previousOrder, hasKillNews);
  const committed: CommittedOrder = {
    ...(isHeld ? previousCourse(turn) : courseOf(choice)),
    previousOrder,
    hysteresisHeld: isHeld,
    neuralOverrodeRule,
    unproductiveOscillation: false,
  };
  if (isHeld) committed.holdReason = `hold_${previousOrder}_until_${commander.orderLockedUntil.toFixed(1)}`;
  if (committed.order === 'CROSS_MAP_TRADE') commander.tradeLane = committed.tradeLane;
  // The lock starts with a switch. Choosing the same order again does not prolong it.
  if (committed.order !== previousOrder && !isFirst) {
    committed.unproductiveOscillation = noteSwitch(turn, committed.order, committed.anchor);
  }
  sampleDecision(turn, choice, committed);
  // Counts the moment when the team turns on the enemy, not each decision during which it goes on.
  // The first living ally stands for the team in the statistics.
  if (committed.turn && !commander.plan.bossTurnOnEnemy && s.aliveAllies[0]) {
    turn.telemetry?.incHero(s.aliveAllies[0].id, 'objectiveTurns');
  }
  return committed;
}

/** The fields that a kept order takes from the previous plan. */
type Course = Pick<CommittedOrder, 'order' | 'anchor' | 'tradeLane' | 'turn' | 'bait' | 'pullOff'>;

function courseOf({ order, anchor, tradeLane, turn, bait, pullOff }: OrderChoice): Course {
  return { order, anchor, tradeLane, turn, bait, pullOff };
}

/**
 * A held order keeps its tactic from the last plan, but its destination is brought up to date
 * where the situation offers one. The tactic flags are dropped for orders that are not contests.
 */
function previousCourse({ commander, situation }: CommanderTurn): Course {
  const { plan, tradeLane } = commander;
  const order = plan.primaryOrder;
  return {
    order,
    anchor: currentAnchor(order, situation) ?? plan.primaryAnchor,
    tradeLane,
    turn: isContest(order) && plan.bossTurnOnEnemy,
    bait: isContest(order) && plan.bossBaitTrap,
    pullOff: isContest(order) && plan.bossPullOff,
  };
}

function currentAnchor(order: MacroOrder, s: CommanderTurn['situation']): Vec2 | undefined {
  switch (order) {
    case 'CONTEST_DRAGON':
    case 'PREPARE_DRAGON':
      return s.dragonAnchor;
    case 'CONTEST_BARON':
    case 'PREPARE_BARON':
    case 'CONTEST_HERALD':
      return s.baronAnchor;
    case 'GROUP_FIGHT':
      return s.groupAnchor;
    default:
      return undefined;
  }
}

/**
 * In a blended mode, the policy decided if the final order differs from the best one by the rules.
 * In shadow mode, the comparison is with what blending would have chosen, although that is not
 * carried out.
 */
function didPolicyDecide({ options }: CommanderTurn, choice: OrderChoice): boolean {
  const { bestRuleOrder, bestBlendedOrder, order } = choice;
  const mode = options.policyMode ?? 'neural';
  if (!bestRuleOrder) return false;
  if (isBlended(mode)) return bestRuleOrder !== order;
  return mode === 'shadow' && bestBlendedOrder !== undefined && bestRuleOrder !== bestBlendedOrder;
}

// ---------------------------------------------------------------- keeping an order

const LATE_SPAWN_SEC = 8;
const HERALD_AHEAD_SEC = 30;
const SAFE_RANGE = 2000;

/** Whether the order would still make sense if there were no better one. */
function isStillValid({ situation: s }: CommanderTurn, order: MacroOrder): boolean {
  const isTeam = s.allyAlive >= 2;
  switch (order) {
    case 'LANING':
      return true;
    case 'GROUP_FIGHT':
    case 'CROSS_MAP_TRADE':
      return isTeam;
    // Defence goes on without a measured threat while a visible enemy is within 2000 units of an
    // inner structure, so the team does not leave between two attacks.
    case 'DEFEND_BASE':
      return s.threatScore > 0 || isBaseWatched(s);
    case 'CONTEST_DRAGON':
      return isTeam && s.dragonUp;
    case 'CONTEST_BARON':
      return isTeam && s.baronUp;
    case 'CONTEST_HERALD':
      return isTeam && s.heraldUp;
    case 'PREPARE_DRAGON':
      // Preparation ends when the dragon is there, since contesting it is another order. The extra
      // 8 seconds tolerate a small shift: with a lead of 25 seconds, an arrival in 32 keeps the
      // order and one in 34 does not.
      return isTeam && !s.dragonUp && s.dragonEta <= s.setupLead + LATE_SPAWN_SEC;
    case 'PREPARE_BARON': {
      const isComing = s.baronEta <= s.setupLead + LATE_SPAWN_SEC || s.heraldEta <= HERALD_AHEAD_SEC;
      return isTeam && !s.baronUp && !s.heraldUp && isComing;
    }
    // BACKDOOR ends up here, so a lock never keeps it once something else is chosen.
    default:
      return false;
  }
}

function isBaseWatched({ ownInnerStructures, visibleEnemies }: CommanderTurn['situation']): boolean {
  for (const structure of ownInnerStructures) {
    if (countWithin(visibleEnemies, structure, SAFE_RANGE) > 0) return true;
  }
  return false;
}

/** Whether the new order is too urgent to wait for the end of the current one. */
function breaksThrough(
  { world, situation: s }: CommanderTurn,
  order: MacroOrder,
  previous: MacroOrder,
  hasKillNews: boolean,
): boolean {
  // The lock is ignored when a person asks for a monster, when a closing zone exists, or when at
  // most one ally lives and there is no group to keep together.
  if (world.royaleZone || s.humanAsksBaron || s.humanAsksDragon || s.humanAsksHerald || s.allyAlive <= 1)
    return true;
  switch (order) {
    case 'DEFEND_BASE':
    case 'BACKDOOR':
    case 'CONTEST_BARON':
    case 'CROSS_MAP_TRADE':
      return true;
    case 'GROUP_FIGHT':
      return hasKillNews;
    // Leaving a group fight for the dragon needs a reason: a kill, a decisive dragon, or one that
    // has already lost over 15% of its health. From another order, no such reason is needed.
    case 'CONTEST_DRAGON':
      return hasKillNews || previous !== 'GROUP_FIGHT' || s.soulPoint || s.elderAlive || s.dragonHp < 0.85;
    case 'CONTEST_HERALD':
      return hasKillNews || previous !== 'GROUP_FIGHT';
    case 'PREPARE_DRAGON':
    case 'PREPARE_BARON':
      return previous === 'LANING';
    default:
      return false;
  }
}

function isContest(order: MacroOrder): boolean {
  return order === 'CONTEST_DRAGON' || order === 'CONTEST_BARON' || order === 'CONTEST_HERALD';
}

// ---------------------------------------------------------------- recording changes

const MOST_TRANSITIONS = 16;
const OSCILLATION_SEC = 8;

/** Locks the new order for a while; returns whether the team went back and forth without a result. */
function noteSwitch(
  { commander, world, now, situation: s }: CommanderTurn,
  order: MacroOrder,
  anchor: Vec2,
): boolean {
  const { recentOrderTransitions: transitions } = commander;
  const last = transitions[transitions.length - 1];
  const before = transitions[transitions.length - 2];
  // An oscillation is a return from B to A within 8 seconds of the earlier switch to A, with the
  // same numbers of dead enemies and enemy turrets. LANING at 100, PREPARE_DRAGON at 103 and
  // LANING at 107 is one. Defence is exempt, because reacting to danger is no indecision. The
  // history must be read before the new entry is added.
  const isOscillation =
    last !== undefined &&
    before !== undefined &&
    before.order === order &&
    order !== 'DEFEND_BASE' &&
    last.order !== 'DEFEND_BASE' &&
    now - before.timeSec <= OSCILLATION_SEC &&
    before.enemyDead === s.enemyDead &&
    before.enemyTurrets === s.enemyTurretCount;
  commander.exactOrderSwitches++;
  if (isOscillation) commander.unproductiveOscillations++;
  const enemyTurrets = s.enemyTurretCount;
  transitions.push({ order, tick: world.tick, timeSec: now, enemyDead: s.enemyDead, enemyTurrets });
  if (transitions.length > MOST_TRANSITIONS) transitions.shift();
  commander.orderLockedUntil = now + lockSec(order, travelSec(s.aliveAllies, anchor));
  return isOscillation;
}

/**
 * A longer way earns a longer lock, within limits: 10 seconds of travel give 7.2, while 5 seconds
 * give 3.6, raised to 5.5. With nobody alive, the travel time of 99 ends at 8.5.
 */
function lockSec(order: MacroOrder, travel: number): number {
  if (order === 'DEFEND_BASE') return 4.5;
  return order === 'LANING' ? 3.5 : clamp(0.72 * travel, 5.5, 8.5);
}

const SAMPLE_EVERY_SEC = 2;

function sampleDecision(turn: CommanderTurn, choice: OrderChoice, committed: CommittedOrder): void {
  const { commander, now, world, options, situation } = turn;
  const recorder = options.trajectoryRecorder;
  // An empty mask means there was no choice to learn from. Such a decision is skipped without
  // using up the two-second interval.
  if (!recorder?.onMacroDecision || choice.availableMask === 0) return;
  if (now - commander.lastRecordedMacroAt < SAMPLE_EVERY_SEC) return;
  commander.lastRecordedMacroAt = now;
  const committedOrderIdx = macroOrderIndex(committed.order);
  // The chosen index is that of the committed order, so a held order is recorded as what the team
  // did; the candidate index keeps what it wanted. The features are copied because the next
  // decision reuses their array.
  recorder.onMacroDecision({
    t: now,
    tick: world.tick,
    team: turn.team,
    elo: situation.teamSkillElo,
    features: Array.from(commander.macroFeatScratch),
    chosenOrderIdx: committedOrderIdx,
    committedOrderIdx,
    candidateOrderIdx: macroOrderIndex(choice.order),
    hysteresisHeld: committed.hysteresisHeld,
    neuralOverrodeRule: committed.neuralOverrodeRule,
    ...(choice.bestRuleOrder && { ruleOrderIdx: macroOrderIndex(choice.bestRuleOrder) }),
    availableMask: choice.availableMask,
  });
}
