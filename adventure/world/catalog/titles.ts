/**
 * Defines the titles a player can carry, with their texts and colours, and an index for finding
 * them by id. The union is the list of valid ids, and worldTitles gives each one its display data.
 * The entries hold only a hint about how a title is unlocked, in two languages; no condition is
 * checked here. A new title needs both a union member and an entry: the compiler refuses an entry
 * with an unlisted id, but accepts a listed id without an entry.
 */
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
    unlockHintEn: 'Default title upon entering the realm',
  },
  {
    id: 'title_perfect_dodge',
    nameZh: '凌波微步',
    nameEn: 'Phantom Step',
    color: '#38bdf8',
    unlockHintZh: '一次游历中触发 3 次极限闪避',
    unlockHintEn: 'Trigger 3 Perfect Dodges in one visit',
  },
  {
    id: 'title_fast_qa',
    nameZh: '光速QA宗师',
    nameEn: 'Fast-QA Virtuoso',
    color: '#fbbf24',
    unlockHintZh: '一次游历中打出 5 次光速 QA 取消后摇',
    unlockHintEn: 'Execute 5 Fast-QA weaves in one visit',
  },
  {
    id: 'title_flash_master',
    nameZh: '技能闪现大师',
    nameEn: 'Skill-Flash Ace',
    color: '#f59e0b',
    unlockHintZh: '成功触发 1 次技能闪现（玄霄、瓦格纳、莱拉的 Q闪/E闪，瓦格纳的 R闪，李白的 Q闪）',
    unlockHintEn:
      'Land a Skill-Flash buffer combo (Xuanxiao, Vagner or Lyra: Q-Flash or E-Flash; Vagner: R-Flash; Li Bai: Q-Flash)',
  },
  {
    id: 'title_sss_stylist',
    nameZh: 'SSS 绝世无双',
    nameEn: 'SSS Style Legend',
    color: '#f43f5e',
    unlockHintZh: '单场战斗达成 SSS 操作评级',
    unlockHintEn: 'Reach SSS Style Rank in combat',
  },
  {
    id: 'title_treasure_hunter',
    nameZh: '幻灵猎手',
    nameEn: 'Treasure Hunter',
    color: '#fde047',
    unlockHintZh: '在幻灵盗宝妖或天降宝箱活动中斩获宝藏',
    unlockHintEn: 'Complete Treasure Hunt or Sky Chest',
  },
  {
    id: 'title_demon_slayer',
    nameZh: '百妖斩',
    nameEn: 'Demon Tide Breaker',
    color: '#e879f9',
    unlockHintZh: '通关裂隙妖潮 · 百妖无双活动',
    unlockHintEn: 'Clear Rift Demon Tide activity',
  },
  {
    id: 'title_duel_king',
    nameZh: '演武连胜王',
    nameEn: 'Duel Ring Sovereign',
    color: '#34d399',
    unlockHintZh: '在 3D 结界 1v1 切磋达成 2 连胜',
    unlockHintEn: 'Reach a 2-win streak in 3D Duel Ring',
  },
];

/**
 * Keys are plain strings, so that an id of unknown origin can be looked up without a cast; the
 * result is then undefined if there is no such title. Building the map needs unique ids, because a
 * later duplicate would replace the earlier entry.
 */
export const titlesById: ReadonlyMap<string, WorldTitle> = new Map(
  worldTitles.map((title) => [title.id, title]),
);
