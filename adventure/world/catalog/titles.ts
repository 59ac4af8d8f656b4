export type TitleId =
  | 'title_novice'
  | 'title_perfect_dodge'
  | 'title_fast_qa'
  | 'title_flash_master'
  | 'title_sss_stylist'
  | 'title_treasure_hunter'
  | 'title_demon_slayer'
  | 'title_duel_king';

export interface WorldTitle {
  readonly id: TitleId;
  readonly nameZh: string;
  readonly nameEn: string;
  readonly color: string;
  readonly unlockHintZh: string;
  readonly unlockHintEn: string;
}

export const DEFAULT_TITLE: TitleId = 'title_novice';

export const worldTitles: readonly WorldTitle[] = [
  {
    id: 'title_novice',
    nameZh: '九霄游侠',
    nameEn: 'Cloud Wanderer',
    color: '#cbd5e1',
    unlockHintZh: '初入九霄仙域自动获得',
    unlockHintEn: 'For everybody who enters the realm',
  },
  {
    id: 'title_perfect_dodge',
    nameZh: '凌波微步',
    nameEn: 'Phantom Step',
    color: '#38bdf8',
    unlockHintZh: '一次游历中触发 3 次极限闪避',
    unlockHintEn: 'Dodge perfectly 3 times in one visit',
  },
  {
    id: 'title_fast_qa',
    nameZh: '光速QA宗师',
    nameEn: 'Quick Hand',
    color: '#fbbf24',
    unlockHintZh: '一次游历中打出 5 次光速 QA 取消后摇',
    unlockHintEn: 'Attack right after a skill, 5 times in one visit',
  },
  {
    id: 'title_flash_master',
    nameZh: '技能闪现大师',
    nameEn: 'Flash Artist',
    color: '#f59e0b',
    unlockHintZh: '玄霄、瓦格纳或莱拉的 Q、E 出手瞬间接闪现',
    unlockHintEn: 'Flash right after Q or E of Xuanxiao, Vagner or Lyra',
  },
  {
    id: 'title_sss_stylist',
    nameZh: 'SSS 绝世无双',
    nameEn: 'SSS Style Legend',
    color: '#f43f5e',
    unlockHintZh: '单场战斗达成 SSS 操作评级',
    unlockHintEn: 'Fight your way to style rank SSS',
  },
  {
    id: 'title_treasure_hunter',
    nameZh: '幻灵猎手',
    nameEn: 'Treasure Hunter',
    color: '#fde047',
    unlockHintZh: '在幻灵盗宝妖或天降宝箱活动中斩获宝藏',
    unlockHintEn: 'Catch the treasure sprite or open the sky chest',
  },
  {
    id: 'title_demon_slayer',
    nameZh: '百妖斩',
    nameEn: 'Demon Tide Breaker',
    color: '#e879f9',
    unlockHintZh: '通关裂隙妖潮 · 百妖无双活动',
    unlockHintEn: 'Beat the Rift Demon Tide',
  },
  {
    id: 'title_duel_king',
    nameZh: '演武连胜王',
    nameEn: 'Duel Ring Sovereign',
    color: '#34d399',
    unlockHintZh: '在 3D 结界 1v1 切磋达成 2 连胜',
    unlockHintEn: 'Win 2 duels in a row',
  },
];

export const titlesById: ReadonlyMap<string, WorldTitle> = new Map(
  worldTitles.map((title) => [title.id, title]),
);
