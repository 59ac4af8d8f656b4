import type { SkinTier } from '#catalog/heroes/hero-record';
import type { Tone } from '#ui/theme/tone';

/** On a player's card while the battle loads. A classic skin's is not drawn. */
export const SKIN_TIER_BADGES: Record<SkinTier, { zh: string; en: string; tone: Tone }> = {
  classic: { zh: '经典', en: 'Classic', tone: 'plain' },
  epic: { zh: '史诗', en: 'Epic', tone: 'violet' },
  legendary: { zh: '传说', en: 'Legendary', tone: 'gold' },
  collector: { zh: '典藏', en: 'Collector', tone: 'cinnabar' },
};

const LOADING_TIPS = [
  [
    '灵泉回复极快，血量见底时善用回城快速整备再战。',
    'The fountain heals fast. Recall when you run low, then come back strong.',
  ],
  [
    '控下河道元素灵龙与玄冥魔尊，可为全队提供永久属性加成。',
    'Spirit Dragons make your whole team stronger for good. Fight for the river.',
  ],
  [
    '防御塔攻击附带递增伤害，越塔强杀前请先观察小兵与护盾。',
    'Turrets hit harder with every shot. Before you dive, look for minions and shields.',
  ],
  [
    '前四分钟守好己方野区视野，配合打野抢下首条灵龙建立优势。',
    'Ward your jungle early, then help your jungler take the first dragon.',
  ],
] as const;

/** For a spectator, who has no hero whose combo could be told. */
export function pickLoadingTip(): readonly [zh: string, en: string] {
  return LOADING_TIPS[Math.floor(Math.random() * LOADING_TIPS.length)]!;
}
