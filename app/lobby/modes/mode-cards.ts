/*
 * Describes the modes that the hub offers, as three lists of cards with their texts, pictures and
 * launch data. Competitive and quick cards share a base type with a `cardId` and a `modeId`, while
 * entertainment cards have a single `id`. The hub tells the two kinds apart by these property
 * names and turns the chosen card into a launch request.
 */
import type { PosterArt } from '#app/lobby/pictures/poster.tsx';
import type { TextPair } from '#shared/text/text-pair';
import type { Tone } from '#ui/theme/tone';

/**
 * Competitive and quick cards name their own kind. Entertainment cards have none, and the hub
 * launches them as 'offline_bot'.
 */
export type QueueKind = 'offline_bot' | 'ranked_bp';

/**
 * Made by the hub's window when a match is started. The connected hub keeps `aiTier` in the
 * selections and hands the other two to `quickStartMode`.
 */
export interface PlayModeLaunchRequest {
  modeId: string;
  /** Id of a bot difficulty or of a realm. */
  aiTier: string;
  queueKind: QueueKind;
}

/**
 * `cardId` is what tells cards apart, since a mode may have several: 'comp_5v5', 'comp_reward' and
 * 'comp_quick5v5' all play 'classic_5v5'. The hub also uses it as the React key, so it must be
 * unique within a list.
 */
export interface PlayModeCard extends PosterArt {
  cardId: string;
  modeId: string;
  /**
   * The launch data of 'comp_reward' and 'comp_5v5' differ only here: the first asks for
   * 'ranked_bp', the second for 'offline_bot'.
   */
  defaultQueue: QueueKind;
  titleZh: string;
  titleEn: string;
  subZh: string;
  subEn: string;
  /**
   * This and `duration` have no English twin. The hub's detail passes them through `translate`, so
   * texts like '单人演武' depend on a translation being known there.
   */
  players: string;
  duration: string;
}

/**
 * Adds what the big cards at the top of the hub need. As it is still a `PlayModeCard`, choosing
 * and launching work as for the quick cards.
 */
export interface CompetitiveModeCard extends PlayModeCard {
  /**
   * Chinese first, then English, as in '单人模式' and 'Solo'.
   */
  label: TextPair;
  /** Shown below the label instead of the title. */
  lineZh?: string;
  ribbonZh: string;
  ribbonEn: string;
  tone: Tone;
}

/**
 * `id` is both the key of the card and the mode that is launched. A `cardId` must not be added
 * here: the hub would take the card for a `PlayModeCard` and read a `modeId` and a `defaultQueue`
 * that it doesn't have.
 */
export interface EntertainmentModeCard extends PosterArt {
  id: string;
  titleZh: string;
  titleEn: string;
  subtitleZh: string;
  subtitleEn: string;
  descZh: string;
  descEn: string;
  avgDurationZh: string;
  avgDurationEn: string;
  badgeZh: string;
  /**
   * The hub's detail translates them one by one and uses the results as React keys beside the
   * duration, so they must differ within a card.
   */
  highlightsZh: readonly string[];
  accent: string;
}

/**
 * `art('10v10', 'friends', 'dawn')` gives the poster '/assets/ui/modes/mode_10v10.webp' and the
 * emblem 'menu_friends'. The name belongs to the picture, not to the mode: 'reward' and 'quick5v5'
 * have posters of their own, though both cards play 'classic_5v5'.
 */
function art(name: string, emblem: string, mood: PosterArt['mood']): PosterArt {
  return { poster: `/assets/ui/modes/mode_${name}.webp`, emblem: `menu_${emblem}`, mood };
}

/**
 * The order matters beyond the layout: the first card here is the one that the hub falls back to
 * when no card has the mode selected before.
 */
export const COMPETITIVE_MODE_CARDS: readonly CompetitiveModeCard[] = [
  {
    cardId: 'comp_10v10',
    modeId: 'classic_10v10',
    defaultQueue: 'offline_bot',
    label: ['10v10', '10v10'],
    titleZh: '10v10 神祈战场',
    titleEn: '10v10 Grand Clash',
    subZh: '二十仙将同屏团战 · 节奏加倍',
    subEn: '20 heroes clash with 1.4x economy',
    ribbonZh: '全英雄畅玩',
    ribbonEn: 'All heroes',
    tone: 'gold',
    players: '10v10',
    duration: '14-18分钟',
    ...art('10v10', 'friends', 'dawn'),
  },
  {
    cardId: 'comp_5v5',
    modeId: 'classic_5v5',
    defaultQueue: 'offline_bot',
    label: ['5v5', '5v5'],
    titleZh: '5v5 穹沙仙谷',
    titleEn: '5v5 Celestial Rift',
    subZh: '经典三路对抗 · 龙坑视野运营',
    subEn: 'Classic 3-lane rift & dragon contests',
    ribbonZh: '热门竞技',
    ribbonEn: 'Popular',
    tone: 'azure',
    players: '5v5',
    duration: '22-30分钟',
    ...art('5v5', 'battle', 'night'),
  },
  {
    cardId: 'comp_training',
    modeId: 'training',
    defaultQueue: 'offline_bot',
    label: ['单人模式', 'Solo'],
    titleZh: '英雄练习 · 测试场',
    titleEn: 'Hero Practice & Test',
    subZh: '无冷却 / 无敌 / 木桩 / 自由演武',
    subEn: 'Zero-CD, dummies, emotes & combo drills',
    ribbonZh: '英雄测试',
    ribbonEn: 'Try heroes',
    tone: 'jade',
    players: '单人演武',
    duration: '自由时长',
    ...art('training', 'training', 'night'),
  },
  {
    cardId: 'comp_reward',
    modeId: 'classic_5v5',
    defaultQueue: 'ranked_bp',
    label: ['奖励赛', 'Reward'],
    lineZh: '排位热身 · BP实战',
    titleZh: '奖励赛 · 排位热身',
    titleEn: 'Reward & Ranked Warmup',
    subZh: 'BP禁选竞技 · 赢取灵石',
    subEn: 'Ranked BP draft with rewards',
    ribbonZh: 'BP 禁选',
    ribbonEn: 'Ban & pick',
    tone: 'violet',
    players: '5v5 BP',
    duration: '22-30分钟',
    ...art('reward', 'ranked', 'void'),
  },
];

/**
 * 'comp_quick5v5' leads to the same launch request as 'comp_5v5', as mode and queue are equal.
 * Only its texts, picture and place in the hub differ.
 */
export const QUICK_MODE_CARDS: readonly PlayModeCard[] = [
  {
    cardId: 'comp_1v1',
    modeId: 'classic_1v1',
    defaultQueue: 'offline_bot',
    titleZh: '1v1 穹沙问道台',
    titleEn: '1v1 Solo Duel',
    subZh: '一血 / 一塔 / 百刀立定胜负',
    subEn: 'First blood, tower, or 100 CS',
    players: '1v1',
    duration: '4-8分钟',
    ...art('1v1', 'heroes', 'ember'),
  },
  {
    cardId: 'comp_3v3',
    modeId: 'classic_3v3',
    defaultQueue: 'offline_bot',
    titleZh: '3v3 仙盟双路战',
    titleEn: '3v3 Fast Skirmish',
    subZh: '紧凑双路野区 · 高频快攻',
    subEn: 'Rapid 3v3 skirmishes',
    players: '3v3',
    duration: '18-25分钟',
    ...art('3v3', 'friends', 'night'),
  },
  {
    cardId: 'comp_quick5v5',
    modeId: 'classic_5v5',
    defaultQueue: 'offline_bot',
    titleZh: '5v5 快速赛',
    titleEn: '5v5 Quick Match',
    subZh: '轻松练英雄',
    subEn: 'Easy hero practice',
    players: '5v5',
    duration: '22-30分钟',
    ...art('quick5v5', 'battle', 'dawn'),
  },
];

/**
 * The test beside this list reads figures out of these texts, such as '1400g' and 'Lv3' for 'aram'
 * or '1.5x growth' for 'urf', and compares them with the rules of the mode with that `id`. Whoever
 * changes a figure here or in the rules has to change both.
 */
export const ENTERTAINMENT_MODE_CARDS: readonly EntertainmentModeCard[] = [
  {
    id: 'aram',
    titleZh: '大乱斗 · 九霄天堑',
    titleEn: 'Skybridge ARAM',
    subtitleZh: '单路无限团战 · 疾冲印记突袭',
    subtitleEn: 'All Mid · Snowball Clash',
    descZh: '3 级 1400 金直接开战！全员集结单路仙桥持续火拼，不可回城，阵亡回泉即可更新神装。',
    descEn: 'Start Lv3 with 1400g on one celestial bridge. Non-stop 5v5 teamfights.',
    avgDurationZh: '约 9–11 分钟',
    avgDurationEn: '~9–11 min',
    badgeZh: '单路团战',
    highlightsZh: ['初始3级 1400金', '专属疾冲印记', '高能连续团战'],
    accent: '#22d3ee',
    ...art('aram', 'battle', 'night'),
  },
  {
    id: 'urf',
    titleZh: '无限火力 · 极速仙力',
    titleEn: 'Infinite Spirit URF',
    subtitleZh: '零蓝耗 · 80% 极限冷却缩减',
    subtitleEn: 'Zero Cost · 80% Cooldown Reduction',
    descZh: '全技能无消耗、80% 极速冷却与 1.5 倍金币经验成长，随时随地打出华丽连招狂欢！',
    descEn: 'Zero mana cost, massive CDR, and 1.5x growth for pure combo chaos.',
    avgDurationZh: '约 12–16 分钟',
    avgDurationEn: '~12–16 min',
    badgeZh: '80%冷缩',
    highlightsZh: ['技能零消耗', '80%极限冷缩', '1.5倍成长加速'],
    accent: '#f97316',
    ...art('urf', 'inscriptions', 'dawn'),
  },
  {
    id: 'clone',
    titleZh: '克隆大作战 · 分身化影',
    titleEn: 'Clone Mirage 5v5',
    subtitleZh: '五人同将 · 十套连招引爆全场',
    subtitleEn: '5x Identical Heroes · Wild Combos',
    descZh: '己方五人化身同一本命神话神将，五重技能连锁轰炸，体验颠覆常规的欢乐对局！',
    descEn: 'All five teammates pick the same hero for wild overlapping combos.',
    avgDurationZh: '约 20–28 分钟',
    avgDurationEn: '~20–28 min',
    badgeZh: '五人同将',
    highlightsZh: ['同英雄五排', '多重大招叠加', '趣味奇招阵容'],
    accent: '#ec4899',
    ...art('clone', 'friends', 'void'),
  },
  {
    id: 'doom',
    titleZh: '末日人机 · 天劫降世',
    titleEn: 'Tribulation Doom Bots',
    subtitleZh: 'Boss 级强化 · 极限团队试炼',
    subtitleEn: 'Empowered Boss AI · Extreme Challenge',
    descZh: '直面获得天劫属性强化的末日妖王 AI，考验极致走位与五人默契配合！',
    descEn: 'Face empowered Doom AI bosses.',
    avgDurationZh: '约 14–18 分钟',
    avgDurationEn: '~14–18 min',
    badgeZh: '高难挑战',
    highlightsZh: ['天劫强化AI', '属性随时间增长', '更短的技能冷却'],
    accent: '#ef4444',
    ...art('doom', 'heroes', 'ember'),
  },
  {
    id: 'royale',
    titleZh: '边境突围 · 洪荒缩圈',
    titleEn: 'Border Siege Royale',
    subtitleZh: '六阶段灵气毒圈 · 绝境求生',
    subtitleEn: '6-Phase Shrinking Zone · Survival',
    descZh: '六阶段洪荒毒圈步步紧逼，在最终安全区展开生死决战！',
    descEn: 'Six shrinking storm phases force decisive survival battles.',
    avgDurationZh: '约 9–10 分钟',
    avgDurationEn: '~9–10 min',
    badgeZh: '缩圈求生',
    highlightsZh: ['六阶段缩圈', '末圈不再复活', '决战安全区'],
    accent: '#34d399',
    ...art('royale', 'world', 'night'),
  },
];
