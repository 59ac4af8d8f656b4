/*
 * Gives the screens and casters their texts and advice for a fast melee duelist, as constant data
 * that takes part in every table built by tabulateHeroes.
 */
import { fullMatrix, type HeroV1Meta } from '#catalog/heroes/hero-meta';

/**
 * The trigger 0 then 3 is Q followed by R, the middle of the combo, not its start: E only brings
 * him close, and the callout needs the target in the air. In skillRoles that makes Q crowd
 * control, W shield, E mobility and R burst. Core and balanced share the red inscription; the
 * specialist build changes red and blue but returns to the green one of core. The runes stay the
 * same in all three, since neither coreKeystone nor specKeystone is set. Both matchup lists are
 * tuples and must hold exactly two ids.
 */
export const LAN_ZEPHYR_META: HeroV1Meta = {
  id: 'lan_zephyr',
  lanesZh: '中路 / 对抗路',
  lanesEn: 'Mid / Top',
  difficulty: 3,
  ratings: { attack: 10, magic: 2, defense: 4, control: 7 },
  loreEn:
    'The ferrymen of the Emerald River say that the wanderer never pays his fare, because he always reaches the far bank before the boat. Once somebody asked who had taught him. He held his sword out over the water and waited a little, and the wind came.',
  mottoZh: '不急，风会等我。',
  mottoEn: 'No hurry. The wind waits for me.',
  weaponZh: '烟波长剑',
  weaponEn: 'Mistwave Blade',

  combo: [
    ['E', '追风近身', 'ride the wind in'],
    ['Q', '旋风击飞', 'loose the whirlwind'],
    ['R', '风暴追斩', 'strike from the storm'],
    ['W', '聚风护身', 'gather the wind about you'],
  ],
  maxOrder: {
    primary: 'Q',
    secondary: 'E',
    summaryZh: '主升疾风破，出剑越勤旋风越多；副升追风步，穿梭更自如。',
    summaryEn:
      'Max Gale Thrust: more thrusts, more whirlwinds. Then Chasing the Wind, to weave through the fight.',
  },
  tips: {
    laning: '在小兵身上数剑，把旋风留给英雄。流风护体转好时再上前换血。',
    teamfight: '攒好旋风再进场。风暴之眼会撕开护甲，落地后的几剑才是真正的伤害。',
  },
  strongAgainst: ['kazar', 'aeria_frost_archer'],
  weakAgainst: ['orik', 'pk_jianxian'],

  recommendedRune: {
    primaryTree: 'pojun',
    keystone: 'r_k_tempo',
    primaryMinors: ['r_m_triumph', 'r_m_legend', 'r_m_coup'],
    secondaryTree: 'panshi',
    secondaryMinors: ['r_m_bone', 'r_m_flinch'],
    shards: ['as', 'adaptive', 'armor'],
  },
  runeReasonZh: '他不耗法力，只要不停出剑；攻速给他伤害，磐石替他挡住第一轮反击。',
  inscriptions: {
    coreNameZh: '疾风快剑',
    coreTagZh: '攻速暴击',
    coreDescZh: '攻速与暴击让剑与剑之间没有空隙。',
    coreMatrix: fullMatrix('ins_r_chiyue', 'ins_b_zhuifeng', 'ins_g_ruisun'),
    balNameZh: '烟波自渡',
    balDescZh: '吸血加双抗，逆风的对线也能自己渡过去。',
    balMatrix: fullMatrix('ins_r_chiyue', 'ins_b_shixue', 'ins_g_qiankun'),
    specNameZh: '风眼一斩',
    specTagZh: '暴击伤害',
    specDescZh: '把赌注押在破甲之后的那几次暴击上。',
    specMatrix: fullMatrix('ins_r_wuji', 'ins_b_taying', 'ins_g_ruisun'),
  },

  casterArchetype: 'skirmisher',
  skillRoles: ['cc', 'shield', 'mobility', 'burst'],
  comboTrigger: {
    firstSlot: 0,
    secondSlot: 3,
    comboNameZh: '疾风入眼',
    callout: '疾风挑起，人已在风暴之眼！落地之前胜负就分了！',
  },
};
