import type { SkillTargetType } from '#core/model/hero-definition';
import { GLOBAL_RANGE } from '#core/model/skills';

export const SKILL_SLOT_KEYS = ['Q', 'W', 'E', 'R'] as const;

/** Names of the four skills on touch screens. */
export const SKILL_SLOT_NAMES = {
  zh: ['一技能', '二技能', '三技能', '终极绝技'],
  en: ['Skill 1', 'Skill 2', 'Skill 3', 'Ultimate'],
} as const;

export const SKILL_KEY_NAMES_ZH = { Q: '一技能', W: '二技能', E: '三技能', R: '大招' } as const;

export const SKILL_TARGET_LABELS: Readonly<Record<SkillTargetType, { zh: string; en: string }>> = {
  none: { zh: '瞬发无目标', en: 'Instant' },
  self: { zh: '自身施法', en: 'Self' },
  enemyUnit: { zh: '敌方单体指向', en: 'Enemy Unit' },
  allyUnit: { zh: '友方单体指向', en: 'Ally Unit' },
  anyUnit: { zh: '任意单位指向', en: 'Unit Target' },
  ground: { zh: '指定区域落点', en: 'Ground Area' },
  direction: { zh: '方向弹道/突进', en: 'Skillshot' },
  vector: { zh: '矢量二段施法', en: 'Vector Cast' },
};

/** The purpose of a skill, keyed by its role in the commentary data. */
export const SKILL_ROLE_TAGS = {
  engage: { zh: '先手开团', en: 'Engage', tone: 'gold' },
  cc: { zh: '硬控留人', en: 'Crowd Control', tone: 'gold' },
  burst: { zh: '高额爆发', en: 'Burst', tone: 'cinnabar' },
  mobility: { zh: '位移机动', en: 'Mobility', tone: 'jade' },
  shield: { zh: '护盾减伤', en: 'Shield', tone: 'jade' },
  heal: { zh: '治疗续航', en: 'Heal', tone: 'jade' },
  execute: { zh: '斩杀收割', en: 'Execute', tone: 'cinnabar' },
  global: { zh: '全图支援', en: 'Global', tone: 'gold' },
  poke: { zh: '远程消耗', en: 'Poke', tone: 'jade' },
  zone: { zh: '阵法封区', en: 'Zone Control', tone: 'gold' },
  stealth: { zh: '隐匿奇袭', en: 'Stealth', tone: 'jade' },
  transform: { zh: '双形态切换', en: 'Transform', tone: 'gold' },
} as const;

/** The range may be one number or a list with one number for each rank. */
export function formatSkillRange(range: number | readonly number[], zh: boolean): string {
  const self = zh ? '自身' : 'Self';
  if (typeof range !== 'number') {
    const text = [...new Set(range.map(Math.round))].join(' / ');
    return text === '0' ? self : text;
  }
  if (range >= GLOBAL_RANGE) return zh ? '全图' : 'Global';
  return range <= 0 ? self : String(Math.round(range));
}

export function skillResourceLabel(resource: string | undefined, zh: boolean): string {
  switch (resource) {
    case 'energy':
      return zh ? '气力' : 'Energy';
    case 'rage':
    case 'fury':
      return zh ? '怒气' : 'Fury';
    case 'none':
      return zh ? '无消耗' : 'No Cost';
    default:
      return zh ? '灵力' : 'Mana';
  }
}

/** Touch screens have no keys, so skills are numbered there. */
export function skillOrderKeyLabel(key: string, isTouch: boolean, zh: boolean): string {
  if (!isTouch) return key;
  if (key === 'R') return zh ? '大' : key;
  const number = ['Q', 'W', 'E'].indexOf(key) + 1;
  return number > 0 ? String(number) : key;
}

/** Removes the name of the skill, and the colon or dot behind it, from the beginning of a description. */
export function stripSkillNamePrefix(text: string, name: string): string {
  const description = text.trim();
  const title = name.trim();
  const mark = ['：', ':', ' · '].find((end) => description.startsWith(title + end));
  return title && mark ? description.slice(title.length + mark.length).trim() : description;
}
