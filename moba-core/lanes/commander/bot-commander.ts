import {
  DOCTRINE_STAT_NAMES_ZH,
  minionTypeNameZh,
  statRanksTextZh,
} from '#core/lanes/commander/commander-texts';
import {
  DOCTRINE_LIMITS,
  getDoctrineTierInfo,
  isInDoctrineBaseZone,
  MINION_TYPES,
} from '#core/lanes/commander/doctrine-model';
import {
  announce,
  buyStatRank,
  buyTier,
  hasFreeStatPoint,
  nextTierCost,
} from '#core/lanes/commander/team-essence';
import type { DoctrineMinionType, DoctrineStat, DoctrineTeamState } from '#core/model/doctrine';
import type { Unit } from '#core/model/unit';
import type { DoctrineStepContext } from '#core/model/world-contexts';

/**
 * Time after the first wave at which a bot commander starts to make decisions, and the interval between
 * them.
 */
const FIRST_DECISION_SEC = 45;
const DECISION_INTERVAL_SEC = 10;

/** Maximum purchases per decision, by difficulty tier or realm. */
const MOST_PURCHASES: ReadonlyMap<string, number> = new Map([
  ...['novice', 'fanchen', 'lianqi', 'easy', 'beginner'].map((tier) => [tier, 0] as const),
  ...['hard', 'yuanying', 'jindan'].map((tier) => [tier, 2] as const),
  ...['nightmare', 'dujie', 'lianxu', 'huashen'].map((tier) => [tier, 3] as const),
  ...['doom', 'xianzun', 'dacheng'].map((tier) => [tier, 4] as const),
]);
const ORDINARY_PURCHASES = 1;

/** Essence that a bot keeps in reserve when it upgrades a tier, and needs before it buys a rank. */
const RESERVE_AFTER_TIER = 45;
const LEAST_FOR_RANK = 85;

const FOCUS: readonly { beforeSec: number; types: readonly DoctrineMinionType[] }[] = [
  { beforeSec: 360, types: ['melee', 'ranged', 'mage'] },
  { beforeSec: 720, types: ['ranged', 'cannon', 'melee', 'warlord'] },
  { beforeSec: Infinity, types: ['warlord', 'cannon', 'ranged', 'mage'] },
];

const SHOOTER_STATS: readonly DoctrineStat[] = ['attack', 'attackSpeed', 'moveSpeed'];
const FAVOURITE_STATS: Readonly<Record<DoctrineMinionType, readonly DoctrineStat[]>> = {
  melee: ['health', 'defense', 'regen'],
  ranged: SHOOTER_STATS,
  mage: SHOOTER_STATS,
  cannon: SHOOTER_STATS,
  healer: ['regen', 'health', 'moveSpeed'],
  warlord: ['health', 'attack', 'defense'],
};

/**
 * Lets a bot commander spend essence if a decision is due and it is at its base. Better bots buy more at
 * once.
 */
export function decideForBot(hero: Unit, state: DoctrineTeamState, context: DoctrineStepContext): void {
  const { timeSec, firstWaveSec } = context;
  if (context.isTrainingMode || timeSec < firstWaveSec + FIRST_DECISION_SEC) return;
  if (timeSec - state.lastBotDecisionAt < DECISION_INTERVAL_SEC) return;
  if (!isInDoctrineBaseZone(hero, context.fountainPos, false)) return;
  const tier = (context.getBotTier(hero) ?? 'normal').toLowerCase();
  const mostPurchases = MOST_PURCHASES.get(tier) ?? ORDINARY_PURCHASES;
  if (mostPurchases === 0) return;
  state.lastBotDecisionAt = timeSec;
  for (let i = 0; i < mostPurchases; i++) {
    const before = state.spiritEssence;
    runBotSupportDoctrine(hero, state, context);
    if (state.spiritEssence === before) return;
  }
}

/**
 * A player who leaves home with a full purse saves nothing more. If he has never given an order, he doesn't know what
 * essence is for, and his team must not lose for that: a bot's purchases are made for him.
 */
export function spendForgotten(hero: Unit, state: DoctrineTeamState, context: DoctrineStepContext): void {
  const wasHome = state.isCommanderHome;
  state.isCommanderHome = isInDoctrineBaseZone(hero, context.fountainPos, context.isTrainingMode);
  if (!wasHome || state.isCommanderHome || state.orderedByHeroId === hero.id) return;
  if (state.spiritEssence < DOCTRINE_LIMITS.maxEssence) return;
  for (let before = Infinity; state.spiritEssence < before; ) {
    before = state.spiritEssence;
    runBotSupportDoctrine(hero, state, context);
  }
  // Late in a long match, everything may have been bought.
  if (state.spiritEssence === DOCTRINE_LIMITS.maxEssence) return;
  announce(state, hero, { action: 'bot_auto', summary: '灵力已满却无人调度，已自动强化兵线' }, context);
}

/**
 * Makes at most one purchase: the first affordable one, in an order that depends on the phase of the game.
 */
export function runBotSupportDoctrine(
  hero: Unit,
  state: DoctrineTeamState,
  context: DoctrineStepContext,
): void {
  const focus = FOCUS.find(({ beforeSec }) => context.timeSec < beforeSec)!;
  for (const type of focus.types) {
    if (!isInWaves(state, type)) continue;
    const summary = buyTierFor(hero, state, type) ?? buyRankFor(hero, state, type);
    if (summary === undefined) continue;
    announce(state, hero, { action: 'bot_auto', summary }, context);
    return;
  }
}

/** Whether any of the team's next waves brings the type. Each lane has only one special unit. */
function isInWaves({ pendingLanes }: DoctrineTeamState, type: DoctrineMinionType): boolean {
  if (MINION_TYPES[type].row === 1) return true;
  const { top, mid, bot } = pendingLanes;
  return top.specialUnit === type || mid.specialUnit === type || bot.specialUnit === type;
}

function buyTierFor(hero: Unit, state: DoctrineTeamState, type: DoctrineMinionType): string | undefined {
  const unit = state.units[type];
  if (state.spiritEssence < nextTierCost(unit) + RESERVE_AFTER_TIER) return undefined;
  buyTier(state, type);
  const { titleZh } = getDoctrineTierInfo(unit.tier);
  const name = minionTypeNameZh(type, state.team);
  return `辅助 ${hero.name} 将【${name}】升阶至 Lv.${unit.tier}「${titleZh}」，下波生效`;
}

function buyRankFor(hero: Unit, state: DoctrineTeamState, type: DoctrineMinionType): string | undefined {
  const unit = state.units[type];
  if (state.spiritEssence < LEAST_FOR_RANK || !hasFreeStatPoint(unit)) return undefined;
  const stat = FAVOURITE_STATS[type].find((track) => unit.stats[track] < DOCTRINE_LIMITS.maxStatRank);
  if (!stat) return undefined;
  buyStatRank(state, type, stat);
  const name = minionTypeNameZh(type, state.team);
  return `辅助 ${hero.name} 为【${name}】注入 ${DOCTRINE_STAT_NAMES_ZH[stat]}（${statRanksTextZh(unit.stats)}）`;
}
