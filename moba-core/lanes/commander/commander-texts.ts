import {
  DOCTRINE_BASE_TYPES,
  DOCTRINE_UPGRADE_STATS,
  MINION_TYPES,
} from '#core/lanes/commander/doctrine-model';
import type { LaneId, PlayTeam } from '#core/model/basics';
import type {
  DoctrineMinionType,
  DoctrineStat,
  DoctrineUnitUpgrade,
  LaneComposition,
} from '#core/model/doctrine';

/** Chinese texts for the notices of the support commander. */

export const LANE_NAMES_ZH: Readonly<Record<LaneId, string>> = { top: '上路', mid: '中路', bot: '下路' };

export const DOCTRINE_STAT_NAMES_ZH: Readonly<Record<DoctrineStat, string>> = {
  attack: '攻击',
  health: '生命',
  defense: '防御',
  regen: '回血',
  attackSpeed: '攻速',
  moveSpeed: '移速',
};

export function minionTypeNameZh(type: DoctrineMinionType, team: PlayTeam): string {
  const { redNameZh, blueNameZh } = MINION_TYPES[type];
  return team === 'red' ? redNameZh : blueNameZh;
}

/** "盾×2 剑×2 法×2" */
export function compositionTextZh(composition: LaneComposition): string {
  return DOCTRINE_BASE_TYPES.map((type) => `${MINION_TYPES[type].shortTagZh}×${composition[type]}`).join(' ');
}

/** "攻击 2 · 攻速 1": the stats with ranks. */
export function statRanksTextZh(stats: DoctrineUnitUpgrade['stats']): string {
  return DOCTRINE_UPGRADE_STATS.filter((stat) => stats[stat] > 0)
    .map((stat) => `${DOCTRINE_STAT_NAMES_ZH[stat]} ${stats[stat]}`)
    .join(' · ');
}
