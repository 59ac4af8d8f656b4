/*
 * Holds the texts and advice for a mage who locks enemies in place before striking, in the form
 * that tabulateHeroes passes to its callbacks together with the match data.
 */
import { fullMatrix, type HeroV1Meta } from '#catalog/heroes/hero-meta';

/**
 * Cast order and levelling order are separate: Q is maxed first although it closes the combo,
 * where it sets off the resonance. The trigger 1 then 3 is W followed by R, so the callout fits
 * the moment when the stele falls on an imprisoned target. The shard adaptive is listed twice on
 * purpose of the build's three places, and removing one would leave a place unfilled. Core and
 * specialist share the blue inscription, balanced and specialist the red one; every build keeps
 * the comet keystone, because no overrides are given.
 */
export const KAZAR_META: HeroV1Meta = {
  id: 'kazar',
  lanesZh: '中路 / 对抗路',
  lanesEn: 'Mid / Top',
  difficulty: 2,
  ratings: { attack: 2, magic: 9, defense: 5, control: 8 },
  loreEn:
    'For thirty years he sat before the ancient stele and copied it. As he wrote the last line the stone split, and the whole inscription flew up his sleeve. Since then he has spoken very slowly, because any word might bring the thunder.',
  mottoZh: '慎言。字字有雷。',
  mottoEn: 'Mind your words. Each has thunder in it.',
  weaponZh: '古碑符杖',
  weaponEn: 'Stele Staff',

  combo: [
    ['W', '符牢禁锢', 'imprison them'],
    ['R', '古碑砸落', 'drop the stele'],
    ['E', '抽灵成盾', 'drain a shield'],
    ['Q', '奔雷引发共鸣', 'let the thunder resonate'],
  ],
  maxOrder: {
    primary: 'Q',
    secondary: 'E',
    summaryZh: '主升奔雷符矢，它是伤害也是共鸣的引子；副升符印护界，换血稳赚。',
    summaryEn:
      'Max Thunder Talisman, both your damage and your spark for Resonance. Then Warding Seal, which wins trades.',
  },
  tips: {
    laning: '先符牢、再护界、最后奔雷，借共鸣的加速全身而退。雷符会被小兵挡下，先找好角度。',
    teamfight: '古碑落得慢，只砸被定住的人或狭窄的路口。手里留着满层符印，被突脸时放奔雷就有护盾和加速。',
  },
  strongAgainst: ['vagner', 'kazim'],
  weakAgainst: ['lan_zephyr', 'libai'],

  recommendedRune: {
    primaryTree: 'xuanshu',
    keystone: 'r_k_comet',
    primaryMinors: ['r_m_flow', 'r_m_focus', 'r_m_storm'],
    secondaryTree: 'panshi',
    secondaryMinors: ['r_m_bone', 'r_m_grow'],
    shards: ['adaptive', 'adaptive', 'hp'],
  },
  runeReasonZh: '他施法频繁，流星来得也勤；玄枢的法力正好接上。',
  inscriptions: {
    coreNameZh: '碑文惊雷',
    coreTagZh: '法术穿透',
    coreDescZh: '法强加穿透，让符牢里的人吃满整套雷法。',
    coreMatrix: fullMatrix('ins_r_xuanyan', 'ins_b_lunzhuan', 'ins_g_lingmou'),
    balNameZh: '护界长明',
    balDescZh: '生命与冷却撑起双重护盾，敢贴近才打得出共鸣。',
    balMatrix: fullMatrix('ins_r_taiqing', 'ins_b_runyuan', 'ins_g_xuankong'),
    specNameZh: '连篇符印',
    specTagZh: '冷却循环',
    specDescZh: '缩短符牢与护界的冷却，共鸣一轮接着一轮。',
    specMatrix: fullMatrix('ins_r_taiqing', 'ins_b_lunzhuan', 'ins_g_chengming'),
  },

  casterArchetype: 'control',
  skillRoles: ['poke', 'cc', 'shield', 'zone'],
  comboTrigger: {
    firstSlot: 1,
    secondSlot: 3,
    comboNameZh: '符牢落碑',
    callout: '符牢画地，古碑当头！抬头看见了也迈不开腿！',
  },
};
