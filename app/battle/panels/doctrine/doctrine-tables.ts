/*
 * Supplies the fixed display data of the doctrine window: lane names, the words and colour of each
 * stat upgrade, and the glows and pictures of the minions. The bonus texts are plain strings, so
 * they have to be changed by hand when the numbers of the match change.
 */
import type { DoctrineMinionType, DoctrineStat } from '#core/model/doctrine';
import type { Tone } from '#ui/theme/tone';

/**
 * With `as const` the ids stay literal types, so a tab can pass its id on as a lane id.
 */
export const DOCTRINE_LANES = [
  { id: 'top', zh: '上路', en: 'Top Lane' },
  { id: 'mid', zh: '中路', en: 'Mid Lane' },
  { id: 'bot', zh: '下路', en: 'Bot Lane' },
] as const;

export const DOCTRINE_STAT_OPTIONS: Readonly<
  Record<DoctrineStat, Record<'zh' | 'en' | 'bonusZh' | 'bonusEn' | 'color', string>>
> = {
  attack: {
    zh: '破坚 · 攻击',
    en: 'Attack',
    bonusZh: '+8% 攻/法伤',
    bonusEn: '+8% AD/Spell',
    color: '#f6d265',
  },
  health: { zh: '磐土 · 生命', en: 'Health', bonusZh: '+9% 生命', bonusEn: '+9% HP', color: '#6ee7b7' },
  defense: {
    zh: '玄甲 · 防御',
    en: 'Defense',
    bonusZh: '+10护/+8魔',
    bonusEn: '+10Ar/+8MR',
    color: '#7dd3fc',
  },
  regen: { zh: '回春 · 回血', en: 'Regen', bonusZh: '+20回血/治', bonusEn: '+20HP5/Heal', color: '#5eead4' },
  attackSpeed: {
    zh: '疾影 · 攻速',
    en: 'Atk Speed',
    bonusZh: '+10% 攻速',
    bonusEn: '+10% AS',
    color: '#fde047',
  },
  moveSpeed: {
    zh: '御风 · 移速',
    en: 'Move Speed',
    bonusZh: '+6% 移速',
    bonusEn: '+6% MS',
    color: '#67e8f9',
  },
};

/** Colour behind the picture of a minion type. Other types use the colour of their team. */
export const UNIT_GLOWS: Partial<Record<DoctrineMinionType, Tone>> = {
  mage: 'gold',
  healer: 'jade',
  warlord: 'gold',
  cannon: 'azure',
};

/**
 * A red mage, for example, uses the picture red_mage.webp.
 */
export function doctrinePortraitUrl(isRed: boolean, unitId: DoctrineMinionType): string {
  return `/assets/ui/minion-doctrine/${isRed ? 'red' : 'blue'}_${unitId}.webp`;
}
