import type { SkinTier } from '#catalog/heroes/hero-record';
import { getModeRules } from '#core/map/mode-rules';
import type { ModeRules } from '#core/model/map-layout';
import { hasObjectives } from '#shared/view/objective-timers';
import type { Tone } from '#ui/theme/tone';

/** Shown on a player's card on the loading screen, except for classic skins. */
export const SKIN_TIER_BADGES: Record<SkinTier, { zh: string; en: string; tone: Tone }> = {
  classic: { zh: '经典', en: 'Classic', tone: 'plain' },
  epic: { zh: '史诗', en: 'Epic', tone: 'violet' },
  legendary: { zh: '传说', en: 'Legendary', tone: 'gold' },
  collector: { zh: '典藏', en: 'Collector', tone: 'cinnabar' },
};

interface LoadingTip {
  zh: string;
  en: string;
  /** Whether the tip applies to the mode. Every mode has at least one. */
  holds(rules: ModeRules, hasDragons: boolean): boolean;
}

const LOADING_TIPS: readonly LoadingTip[] = [
  {
    zh: '灵泉回复极快，血量见底时善用回城快速整备再战。',
    en: 'The fountain heals fast. Recall when you run low, then come back strong.',
    holds: ({ allowRecall }) => allowRecall,
  },
  {
    zh: '控下河道元素灵龙，可为全队提供永久属性加成。',
    en: 'Spirit Dragons make your whole team stronger for good. Fight for the river.',
    holds: (_, hasDragons) => hasDragons,
  },
  {
    zh: '前四分钟守好己方野区视野，配合打野抢下首条灵龙建立优势。',
    en: 'Ward your jungle early, then help your jungler take the first dragon.',
    holds: (_, hasDragons) => hasDragons,
  },
  {
    zh: '末圈一开，阵亡者不再复活：活到最后的一方获胜。',
    en: 'In the last ring the dead stay dead. The last team alive wins.',
    holds: ({ isRoyaleMode }) => isRoyaleMode,
  },
  {
    zh: '防御塔攻击附带递增伤害，越塔强杀前请先观察小兵与护盾。',
    en: 'Turrets hit harder with every shot. Before you dive, look for minions and shields.',
    holds: ({ firstWaveSec }) => firstWaveSec < Infinity,
  },
];

/** Chooses a general tip for spectators, since they have no hero whose combo could be shown. */
export function pickLoadingTip(modeId: string): LoadingTip {
  const rules = getModeRules(modeId);
  const tips = LOADING_TIPS.filter(({ holds }) => holds(rules, hasObjectives(modeId)));
  return tips[Math.floor(Math.random() * tips.length)]!;
}
