import type { SkinTier } from '#catalog/heroes/hero-record';
import type { Tone } from '#ui/theme/tone';

/** On a player's card while the battle loads. A classic skin's is not drawn. */
export const SKIN_TIER_BADGES: Record<SkinTier, { label: string; tone: Tone }> = {
  classic: { label: '经典', tone: 'plain' },
  epic: { label: '史诗', tone: 'violet' },
  legendary: { label: '传说', tone: 'gold' },
  collector: { label: '典藏', tone: 'cinnabar' },
};

const LOADING_TIPS = [
  '灵泉回复极快，血量见底时善用回城快速整备再战。',
  '控下河道元素灵龙与玄冥魔尊，可为全队提供永久属性加成。',
  '防御塔攻击附带递增伤害，越塔强杀前请先观察小兵与护盾。',
  '前四分钟守好己方野区视野，配合打野抢下首条灵龙建立优势。',
];

/** For a spectator, who has no hero whose combo could be told. */
export function pickLoadingTip(): string {
  return LOADING_TIPS[Math.floor(Math.random() * LOADING_TIPS.length)]!;
}
