/*
 * Carries out the commander's orders on his team's doctrine state. `followOrder` picks a handler
 * by the order's kind; the handler makes all its checks first and changes state only when none
 * refuses, so a refused order costs nothing. Successful orders end in `done`, which announces them
 * and builds the answer from the same text; the training refill answers without a notice. Whether
 * the hero commands the team and stands in its base must be settled by the caller, as no handler
 * checks it.
 */
import {
  compositionTextZh,
  DOCTRINE_STAT_NAMES_ZH,
  LANE_NAMES_ZH,
  minionTypeNameZh,
} from '#core/lanes/commander/commander-texts';
import {
  copyLaneConfig,
  createStatRanks,
  DOCTRINE_LIMITS,
  getDoctrineTierInfo,
  isDoctrineMinionType,
  isDoctrineSpecialType,
  isDoctrineStat,
  statRefund,
  validateLaneComposition,
} from '#core/lanes/commander/doctrine-model';
import {
  type Announcement,
  addEssence,
  announce,
  buyStatRank,
  buyTier,
  hasFreeStatPoint,
  nextTierCost,
} from '#core/lanes/commander/team-essence';
import type { LaneId } from '#core/model/basics';
import type {
  DoctrineCommand,
  DoctrineCommandResult,
  DoctrineTeamState,
  LaneComposition,
  LaneDoctrineConfig,
} from '#core/model/doctrine';
import type { DoctrineCommandContext } from '#core/model/systems';
import type { Unit } from '#core/model/unit';

/**
 * Executes an order of the team's commander, who must be in its base. The order comes from a player's
 * device, so none of its fields can be trusted.
 */
export function followOrder(
  state: DoctrineTeamState,
  hero: Unit,
  order: DoctrineCommand,
  context: DoctrineCommandContext,
): DoctrineCommandResult {
  // The optional access lets a null order fall through to `unknown_action` instead of throwing.
  switch (order?.kind) {
    case 'training_refill':
      return refillForTraining(state, context);
    case 'infuse_gold':
      return infuseGold(state, hero, context);
    case 'upgrade_unit':
      return upgradeUnit(state, hero, order, context);
    case 'invest_unit_stat':
      return investStat(state, hero, order, context);
    case 'reset_unit_stats':
      return resetStats(state, hero, order, context);
    case 'save_lane':
      return saveLane(state, hero, order, context);
    default:
      return refuse('unknown_action');
  }
}

function refillForTraining(
  state: DoctrineTeamState,
  { isTrainingMode }: DoctrineCommandContext,
): DoctrineCommandResult {
  if (!isTrainingMode) return refuse('training_only');
  // Sets the maximum outright, whatever was there before, and takes no gold.
  state.spiritEssence = DOCTRINE_LIMITS.maxEssence;
  state.revision++;
  const summary = `训练营已补满 ${DOCTRINE_LIMITS.maxEssence} 灵力`;
  return { ok: true, summary, lane: 'all', action: 'infuse_gold' };
}

/**
 * Turns gold into essence. Training lifts only the cooldown; the gold is still paid, and a full
 * purse still refuses.
 */
function infuseGold(
  state: DoctrineTeamState,
  hero: Unit,
  context: DoctrineCommandContext,
): DoctrineCommandResult {
  const { infuseGoldCost, infuseEssence, infuseCooldownSec, maxEssence } = DOCTRINE_LIMITS;
  if (!context.isTrainingMode && context.timeSec < state.goldInfuseReadyAt) return refuse('infuse_cooldown');
  // Checked before the gold is taken, so nobody pays for essence that can't be stored.
  if (state.spiritEssence >= maxEssence) return refuse('essence_full');
  if (hero.gold < infuseGoldCost) return refuse('insufficient_gold');
  hero.gold -= infuseGoldCost;
  // Near the cap, less is added than `infuseEssence`: at 590 of 600, only 10. The price stays the
  // same, and the summary states the amount really added.
  const added = addEssence(state, infuseEssence);
  state.goldInfuseReadyAt = context.timeSec + infuseCooldownSec;
  state.revision++;
  return done(state, hero, context, {
    action: 'infuse_gold',
    summary: `辅助 ${hero.name} 消耗 ${infuseGoldCost} 金币注灵，补充 +${added} 灵力`,
  });
}

function upgradeUnit(
  state: DoctrineTeamState,
  hero: Unit,
  { unitType }: DoctrineCommand,
  context: DoctrineCommandContext,
): DoctrineCommandResult {
  // Must come before the lookup in `state.units`, because the type is whatever the device sent.
  if (!isDoctrineMinionType(unitType)) return refuse('invalid_unit_type');
  const unit = state.units[unitType];
  if (unit.tier >= DOCTRINE_LIMITS.maxTier) return refuse('max_tier_reached');
  // Read before the purchase, since the cost depends on the current tier; afterwards it would be
  // the price of the tier after that.
  const cost = nextTierCost(unit);
  if (state.spiritEssence < cost) return refuse('insufficient_essence');
  buyTier(state, unitType);
  const name = minionTypeNameZh(unitType, state.team);
  // `unit` is the live record, so its tier is already the new one here.
  const { titleZh } = getDoctrineTierInfo(unit.tier);
  return done(state, hero, context, {
    action: 'upgrade_unit',
    summary: `辅助 ${hero.name} 消耗 ${cost} 灵力，将【${name}】升阶至 Lv.${unit.tier}「${titleZh}」（下波生效）`,
  });
}

function investStat(
  state: DoctrineTeamState,
  hero: Unit,
  { unitType, stat }: DoctrineCommand,
  context: DoctrineCommandContext,
): DoctrineCommandResult {
  const { maxStatRank, statRankCost } = DOCTRINE_LIMITS;
  if (!isDoctrineMinionType(unitType)) return refuse('invalid_unit_type');
  if (!isDoctrineStat(stat)) return refuse('invalid_stats');
  const unit = state.units[unitType];
  // Comes before the tier's cap, so a full stat is reported as such even if the type has no free
  // points left.
  if (unit.stats[stat] >= maxStatRank) return refuse('stat_rank_maxed');
  if (!hasFreeStatPoint(unit)) return refuse('stat_points_exceed_tier_cap');
  if (state.spiritEssence < statRankCost) return refuse('insufficient_essence');
  buyStatRank(state, unitType, stat);
  const name = minionTypeNameZh(unitType, state.team);
  // Read after the purchase, so the text shows the new rank: the first one reads 1.
  const effect = `${DOCTRINE_STAT_NAMES_ZH[stat]} +1（当前 ${unit.stats[stat]} 级）`;
  return done(state, hero, context, {
    action: 'invest_stat',
    summary: `辅助 ${hero.name} 消耗 ${statRankCost} 灵力，为【${name}】注入 ${effect}`,
  });
}

function resetStats(
  state: DoctrineTeamState,
  hero: Unit,
  { unitType }: DoctrineCommand,
  context: DoctrineCommandContext,
): DoctrineCommandResult {
  if (!isDoctrineMinionType(unitType)) return refuse('invalid_unit_type');
  const unit = state.units[unitType];
  // Computed before the ranks are cleared. Three ranks give back 84: 3 × 35 = 105, of which 80%.
  // Zero means that there is nothing to reset.
  const refund = statRefund(unit.stats);
  if (refund === 0) return refuse('no_stats_to_reset');
  // Only the ranks go; the tier and the essence spent on it stay.
  unit.stats = createStatRanks();
  addEssence(state, refund);
  state.revision++;
  // The text states the full refund, even if part of it was lost to the cap.
  const name = minionTypeNameZh(unitType, state.team);
  return done(state, hero, context, {
    action: 'reset_stats',
    summary: `辅助 ${hero.name} 重置了【${name}】的灵性加点（返还 ${refund} 灵力）`,
  });
}

/**
 * Replaces the scheme that a lane will use from its next wave. The lane must be checked first,
 * since it serves as a key for the cooldown and the pending schemes.
 */
function saveLane(
  state: DoctrineTeamState,
  hero: Unit,
  { lane, composition, specialUnit }: DoctrineCommand,
  context: DoctrineCommandContext,
): DoctrineCommandResult {
  if (!isLane(lane)) return refuse('invalid_lane');
  if (context.timeSec < state.laneSaveReadyAt[lane]) return refuse('lane_scheme_cooldown');
  const check = validateLaneComposition(composition);
  if (!check.ok) return check;
  if (!isDoctrineSpecialType(specialUnit)) return refuse('invalid_special_unit');
  // The copy keeps extra fields of the order out of the team state, and leaves the state no
  // reference to the order's own object.
  const scheme = copyLaneConfig({ composition: composition as LaneComposition, specialUnit });
  // Compares with the pending scheme, not the active one. A repeated order is refused here, before
  // it could start the cooldown.
  if (isSameScheme(scheme, state.pendingLanes[lane])) return refuse('no_changes');
  state.pendingLanes[lane] = scheme;
  // Each lane rests on its own: a change of the top lane at second 100 blocks it until second 400,
  // while mid and bot stay free.
  state.laneSaveReadyAt[lane] = context.timeSec + DOCTRINE_LIMITS.laneSchemeCooldownSec;
  state.revision++;
  const formation = `${compositionTextZh(scheme.composition)} + ${minionTypeNameZh(specialUnit, state.team)}`;
  return done(state, hero, context, {
    lane,
    action: 'save_lane',
    summary: `辅助 ${hero.name} 变更了${LANE_NAMES_ZH[lane]}出兵方案（${formation}），下一波出兵时生效！`,
  });
}

/**
 * Compares with literals, so that inherited property names can't pass as lanes.
 */
function isLane(lane: unknown): lane is LaneId {
  return lane === 'top' || lane === 'mid' || lane === 'bot';
}

/**
 * Compares field by field, because the two schemes are separate objects even when they are equal.
 */
function isSameScheme(a: LaneDoctrineConfig, b: LaneDoctrineConfig): boolean {
  return (
    a.specialUnit === b.specialUnit &&
    a.composition.melee === b.composition.melee &&
    a.composition.ranged === b.composition.ranged &&
    a.composition.mage === b.composition.mage
  );
}

function done(
  state: DoctrineTeamState,
  hero: Unit,
  context: DoctrineCommandContext,
  announcement: Announcement,
): DoctrineCommandResult {
  announce(state, hero, announcement, context);
  const { lane, action, summary } = announcement;
  // Orders that concern no single lane are reported for all of them.
  return { ok: true, summary, lane: lane ?? 'all', action };
}

function refuse(reason: string): DoctrineCommandResult {
  return { ok: false, reason };
}
