/*
 * Turns lanes, stats, minion types and compositions into the Chinese words that the commander's
 * notices are built from. Minion names come from `MINION_TYPES` and are arranged once by side and
 * type, so a lookup needs just the team and the type.
 */
import {
  DOCTRINE_BASE_TYPES,
  DOCTRINE_UPGRADE_STATS,
  MINION_TYPES,
} from '#core/lanes/commander/doctrine-model';
import type { LaneId, PlayTeam, Team } from '#core/model/basics';
import type { DoctrineStat, DoctrineUnitUpgrade, LaneComposition } from '#core/model/doctrine';
import type { MinionType } from '#core/model/minions';

/** Chinese names of minions, and texts for the notices of the support commander. */

export const LANE_NAMES_ZH: Readonly<Record<LaneId, string>> = { top: '上路', mid: '中路', bot: '下路' };

export const DOCTRINE_STAT_NAMES_ZH: Readonly<Record<DoctrineStat, string>> = {
  attack: '攻击',
  health: '生命',
  defense: '防御',
  regen: '回血',
  attackSpeed: '攻速',
  moveSpeed: '移速',
};

/** Minions that no commander chooses have the same name on both sides. */
const SHARED_NAMES = { super: '超级神兵', vanguard: '先锋神兵', super_ranged: '远程神兵' };

/**
 * Filled while the module loads, so `SHARED_NAMES` must be defined above it; `namesBy` may follow,
 * as function declarations are hoisted.
 */
export const MINION_NAMES_ZH: Readonly<Record<PlayTeam, Readonly<Record<MinionType, string>>>> = {
  blue: namesBy('blueNameZh'),
  red: namesBy('redNameZh'),
};

export function minionTypeNameZh(type: MinionType, team: Team): string {
  // Every team but red gets the blue names, the neutral one included.
  return MINION_NAMES_ZH[team === 'red' ? 'red' : 'blue'][type];
}

function namesBy(side: 'blueNameZh' | 'redNameZh'): Record<MinionType, string> {
  const { melee, ranged, mage, healer, cannon, warlord } = MINION_TYPES;
  return {
    melee: melee[side],
    ranged: ranged[side],
    mage: mage[side],
    healer: healer[side],
    cannon: cannon[side],
    warlord: warlord[side],
    ...SHARED_NAMES,
  };
}

/** "盾×2 剑×2 法×2" */
export function compositionTextZh(composition: LaneComposition): string {
  // The sequence is that of `DOCTRINE_BASE_TYPES`, whatever the order of the composition's keys.
  return DOCTRINE_BASE_TYPES.map((type) => `${MINION_TYPES[type].shortTagZh}×${composition[type]}`).join(' ');
}

/** "攻击 2 · 攻速 1": the stats with ranks. */
export function statRanksTextZh(stats: DoctrineUnitUpgrade['stats']): string {
  // Without any ranks, the result is an empty string.
  return DOCTRINE_UPGRADE_STATS.filter((stat) => stats[stat] > 0)
    .map((stat) => `${DOCTRINE_STAT_NAMES_ZH[stat]} ${stats[stat]}`)
    .join(' · ');
}
