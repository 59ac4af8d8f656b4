/*
 * Provides the screen and caster data of a durable front-line hero as one constant, whose id links
 * it to the match data and to the matchup lists of other heroes.
 */
import { fullMatrix, type HeroV1Meta } from '#catalog/heroes/hero-meta';

/**
 * The trigger 2 then 3 is E followed by R, the leap and the knock-up that open the combo. Those
 * two slots also carry the role engage in skillRoles, while Q is poke and W crowd control. The
 * runes favour armor, with two armor shards, because the advice says his damage grows with it. All
 * three builds keep the same red inscription and vary blue and green: core adds armor, balanced
 * both resistances, specialist cooldown. Ids in strongAgainst and weakAgainst are plain strings,
 * so a misspelt one passes the type check.
 */
export const KAZIM_META: HeroV1Meta = {
  id: 'kazim',
  lanesZh: '对抗路 / 游走',
  lanesEn: 'Top / Support',
  difficulty: 1,
  ratings: { attack: 5, magic: 1, defense: 10, control: 9 },
  loreEn:
    'When the Iron Horde charges, he goes on foot, for no horse can carry that shield of golden sand. In time the riders noticed that they got there sooner by following him. There was never anyone left standing in the way.',
  mottoZh: '路不用找，撞出来就是。',
  mottoEn: "I don't look for the road. I leave one.",
  weaponZh: '金砂重盾',
  weaponEn: 'Goldsand Bulwark',

  combo: [
    ['E', '跃入嘲讽', 'leap in and taunt'],
    ['R', '破阵击飞', 'throw the line into the air'],
    ['Q', '裂岩破甲', 'crack their armor'],
    ['W', '冲锋撞回', 'ram one back to your team'],
  ],
  maxOrder: {
    primary: 'Q',
    secondary: 'W',
    summaryZh: '主升裂岩重击，清线兼破甲；副升不屈冲锋，先手来得更勤。',
    summaryEn:
      'Max Rockbreaker to clear waves and crack armor. Then Unbowed Charge, to start fights more often.',
  },
  tips: {
    laning: '用裂岩重击连人带兵一起砸。对手压到塔前时，绕到他身后把他撞进塔里。',
    teamfight: '先回头看队友跟不跟得上，再起跳。控制一个接一个地放，别叠在同一刻。',
  },
  strongAgainst: ['libai', 'vespera'],
  weakAgainst: ['kazar', 'lyra'],

  recommendedRune: {
    primaryTree: 'panshi',
    keystone: 'r_k_grasp',
    primaryMinors: ['r_m_bone', 'r_m_grow', 'r_m_flinch'],
    secondaryTree: 'lingxi',
    secondaryMinors: ['r_m_biscuit', 'r_m_insight'],
    shards: ['cdr', 'armor', 'armor'],
  },
  runeReasonZh: '他的伤害随护甲成长，堆防御就是堆输出；灵犀让闪现开团来得更勤。',
  inscriptions: {
    coreNameZh: '金砂壁垒',
    coreTagZh: '护甲核心',
    coreDescZh: '每一点护甲都会变成四个技能的伤害，越硬撞得越疼。',
    coreMatrix: fullMatrix('ins_r_zhenming', 'ins_b_changqing', 'ins_g_jingang'),
    balNameZh: '大漠长行',
    balDescZh: '双抗与回复兼备，对上法师也能安稳发育。',
    balMatrix: fullMatrix('ins_r_zhenming', 'ins_b_jingxin', 'ins_g_qiankun'),
    specNameZh: '铁骑先锋',
    specTagZh: '冷却开团',
    specDescZh: '移速帮他找到角度，冷却让三段控制更快转好。',
    specMatrix: fullMatrix('ins_r_zhenming', 'ins_b_runyuan', 'ins_g_chengming'),
  },

  casterArchetype: 'engage',
  skillRoles: ['poke', 'cc', 'engage', 'engage'],
  comboTrigger: {
    firstSlot: 2,
    secondSlot: 3,
    comboNameZh: '跃阵破军',
    callout: '跳进去了！嘲讽接破阵全开，整条阵线都被掀上了天！',
  },
};
