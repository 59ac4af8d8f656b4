/**
 * Holds what residents say about quests, in Chinese and English. QUEST_LINES is keyed by quest id,
 * and the quest that opens each region has no entry there, so looking one up gives undefined
 * although the Record type promises a Line. The three lines after it name no region and no quest,
 * which lets them serve wherever they fit.
 */
interface Line {
  readonly zh: string;
  readonly en: string;
}

/* What the first resident of each region says as the story goes on. Before it begins, they say their greeting. */

export const QUEST_LINES: Readonly<Record<string, Line>> = {
  q_taoyuan_herbs: {
    zh: '白芷丹师等着用药。灵草坡上的九叶灵草，替她采两株吧。',
    en: 'Baizhi is out of medicine. Could you bring her two Nine-Leaf Herbs from the terrace?',
  },
  q_taoyuan_treant: {
    zh: '北桥那头，千年桃树醒了，见人便缠。地上一红，立刻侧移！',
    en: 'Across the north bridge, the old peach tree has woken. When the ground turns red, step aside!',
  },
  q_yujing_iron: {
    zh: '铸剑师欧冶缺料。外城东面的矿脉有星陨玄铁，取两块来。',
    en: 'Ouye has no metal left. The veins in the east hold star iron. Two pieces will do.',
  },
  q_yujing_golem: {
    zh: '金甲魔像守了北坛千年，如今连我也不认得了。它甲厚，穿甲之物最管用。',
    en: 'The golem has kept the north altar for a thousand years, and no longer knows me. Its armor is thick: whatever pierces it helps.',
  },
  q_yunhai_roc: {
    zh: '雷鹏归巢，北峰雷云不散。它蓄力之时，便是你出手之机。',
    en: 'The roc is home, and thunder clings to the north peak. Strike while it gathers its storm.',
  },
  q_yaoyu_jade: {
    zh: '修补封印要用太初仙玉髓。祭坛西侧的盆地里有，取两枚就走，莫要恋战。',
    en: 'To mend the seal we need primordial jade. It grows in the basin west of the altar. Take two, and leave.',
  },
  q_yaoyu_boss: {
    zh: '玉髓已备，只剩祭坛上的魔尊。地上一红便走，活着的人才能赢。',
    en: 'The seal is ready. Only the Sovereign on the altar is left. When the ground glows, move: only the living win.',
  },
};

/**
 * The words hand over a gift, so they suit a moment when a reward is given.
 */
export const THANKS: Line = {
  zh: '做得好！这份谢礼，请一定收下。',
  en: 'Well done! Please take this, with our thanks.',
};

/**
 * Sends the player onward, so it fits a region whose chain is finished while others remain.
 */
export const GOODBYE: Line = {
  zh: '这里太平了，多谢你。不过，有人比我们更需要你。',
  en: 'All is quiet here, thanks to you. But somebody needs you more than we do.',
};

/**
 * Speaks of the rift as closed, which is true only after q_yaoyu_boss.
 */
export const FAREWELL: Line = {
  zh: '裂隙合上了，九州都听说了你的名字。悬赏、奇遇与组队秘境，仍等着你。',
  en: 'The rift is closed, and all know your name. Bounties, activities and co-op realms still wait.',
};
