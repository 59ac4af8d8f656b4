/*
 * Fills the turn with the costlier judgements that the choice of intent and the later steps rely
 * on: siege, tower dive, trade, vision spot and, for junglers, support tasks. The dive is judged
 * before the trade, because a target protected by a turret may be exchanged for another, and the
 * trade must concern the final one. All results are written into the turn object, and the step
 * itself does not end the turn.
 */
import { findAttackableEnemyStructure } from '#core/bots/awareness/lanes/lane-queries';
import { isUnderFire } from '#core/bots/fight/attack-order';
import { LEAST_FIGHT_SKILL } from '#core/bots/fight/fight-stance';
import { selectFocusTarget } from '#core/bots/fight/fight-steps';
import { evaluateTrade } from '#core/bots/fight/trade';
import {
  findEngagedVisibleCrab,
  findNearestMonster,
  hasDamagedCampMonsterNear,
} from '#core/bots/jungle/camp-queries';
import { hasVisibleCampNear } from '#core/bots/jungle/jungle-camps';
import { pickLaneSupportTask } from '#core/bots/roam/lane-support';
import type { BrainTurn } from '#core/bots/turn/brain-turn';
import { evaluateTowerDive, type TowerDiveDecision } from '#core/bots/turrets/tower-dive';
import { computeHoldVisionSpot } from '#core/bots/vision/vision-spot';
import type { Unit } from '#core/model/unit';

const SIEGE_RADIUS = 1100;
/** Missing enemies are less important for bots that do not stay in their lane. */
const FOG_RISK_ABROAD = 0.45;

/**
 * Prepares the data for choosing an intent. Runs late in the turn, because it is too expensive for turns
 * that end earlier.
 */
export function evaluateSituation(turn: BrainTurn): boolean {
  const { seat, context, order } = turn;
  const { world, hero, team, role, tier, lane, allies, visibleEnemies, tactical } = context;
  const structure = findAttackableEnemyStructure(world, hero, SIEGE_RADIUS);
  turn.siegeStructure = structure;
  // Storming is tested first and accepts the enemy fire; otherwise the siege is safe only while
  // the hero is not under fire. Without a structure the result is false.
  turn.isSiegeSafe = structure !== undefined && (turn.isStorming || !isUnderFire(world, hero, structure));
  turn.dive = turn.focusTarget && judgeDive(turn, turn.focusTarget);
  const isProtected = turn.dive?.decision === 'abort' || turn.dive?.decision === 'step_out_reset_aggro';
  if (isProtected && tier.teamfightSkill >= LEAST_FIGHT_SKILL) turnToReachable(turn);
  // Read again here, since the call above may have replaced the target.
  const { focusTarget } = turn;
  if (focusTarget) {
    // The full risk applies only under the order LANING. A risk of 0.6 counts as 0.6 there and as
    // 0.27 under other orders.
    const laneRisk = tactical.blackboard.fogBelief.laneGankRisk[lane];
    turn.trade = evaluateTrade(world, hero, focusTarget, allies, visibleEnemies, tactical, tier, {
      matchupDangerBias: seat.matchupDangerBias.get(focusTarget.id) ?? 0,
      fogLaneRisk: order === 'LANING' ? laneRisk : laneRisk * FOG_RISK_ABROAD,
    });
  }
  const { archetype } = turn.heroProfile;
  turn.visionSpot = computeHoldVisionSpot(
    world,
    seat,
    hero,
    archetype,
    tier,
    turn.assignment,
    allies,
    tactical,
    order,
  );
  if (role === 'jungle') {
    turn.supportTask = pickLaneSupportTask(world, hero, team, tier, tactical, allies);
    // Computed for junglers only; for other roles the field keeps the value it had before.
    turn.isJungleBusy = isJunglerBusy(turn);
  }
  return false;
}

/** If a turret protects the target, the hero fights another enemy who stands in the open. */
function turnToReachable(turn: BrainTurn): void {
  const inTheOpen = turn.context.visibleEnemies.filter(
    ({ x, y }) => !turn.context.isUnsafeUnderEnemyTurret(x, y),
  );
  const target = selectFocusTarget(turn.context, inTheOpen);
  // With nobody suitable in the open, the protected target and its dive verdict both stay in
  // place.
  if (!target) return;
  turn.focusTarget = target;
  // The earlier verdict concerned the old target, so it must be replaced together with it.
  turn.dive = judgeDive(turn, target);
}

function judgeDive({ context, isStorming }: BrainTurn, target: Unit): TowerDiveDecision {
  // The whole group is already there.
  if (isStorming) return { decision: 'no_tower' };
  const { world, hero, tier, allies, tactical, telemetry } = context;
  return evaluateTowerDive(world, hero, target, allies, tier, tactical, telemetry);
}

const FOUGHT_RADIUS = 540;
const FOUGHT_HEALTH = 0.86;
const CRAB_RADIUS = 1450;
const CAMP_RADIUS = 420;
const MONSTER_RADIUS = 480;
const SECOND_CAMP_FROM_SEC = 82;
const SECOND_CAMP_TO_SEC = 115;
const SECOND_CAMP_RADIUS = 750;

/** Whether a jungler has a camp, crab or monster nearby that it should not leave for minor things. */
function isJunglerBusy({ context, now, order, visibleIds }: BrainTurn): boolean {
  const { world, hero, team } = context;
  const { x, y } = hero;
  if (hasDamagedCampMonsterNear(world, x, y, FOUGHT_RADIUS, FOUGHT_HEALTH, visibleIds)) return true;
  if (findEngagedVisibleCrab(world, hero, visibleIds, CRAB_RADIUS)) return true;
  // While preparing for an epic monster, untouched camps nearby do not hold the jungler. A damaged
  // camp or an engaged crab has already returned true above.
  const isPreparing = order === 'PREPARE_DRAGON' || order === 'PREPARE_BARON';
  if (
    !isPreparing &&
    (hasVisibleCampNear(world, team, x, y, CAMP_RADIUS) ||
      findNearestMonster(world, x, y, MONSTER_RADIUS, false, visibleIds))
  ) {
    return true;
  }
  // Between 82 and 115 seconds a camp counts from 750 instead of 420. The start is included and
  // the end is not, and this also holds under the preparing orders.
  return (
    now >= SECOND_CAMP_FROM_SEC &&
    now < SECOND_CAMP_TO_SEC &&
    hasVisibleCampNear(world, team, x, y, SECOND_CAMP_RADIUS)
  );
}
