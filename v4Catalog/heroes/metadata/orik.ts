/*
 * Holds the hero page data of one hero as a single constant: display texts in Chinese and English,
 * ratings, play advice, a rune page, three inscription builds and cues for a match caster. There
 * is no logic besides the three fullMatrix calls, which run once while the module loads, so
 * importing the constant already pays for them.
 */
import { fullMatrix, type HeroV1Meta } from '#catalog/heroes/hero-meta';

/**
 * Skill slots count from 0 in the order Q, W, E, R, both in skillRoles and in comboTrigger. Slots
 * 0 and 3 therefore mean Q and R, the lava and the split earth that comboNameZh and callout speak
 * of. Several texts restate values beside them and must change with them: both summaries argue for
 * primary Q and secondary E, and runeReasonZh counts on attack speed, which the 'as' shard belongs
 * to.
 */
export const ORIK_META: HeroV1Meta = {
  id: 'orik',
  lanesZh: '游走 / 对抗路',
  lanesEn: 'Support / Top',
  difficulty: 1,
  ratings: { attack: 3, magic: 4, defense: 10, control: 9 },
  loreEn:
    'Every shield of the Crimson Tide Brotherhood came out of his furnace. On the night the city fell he did not run. He took the furnace door off its hinges, still glowing, and blocked the north alley with it. The fire burned through the iron. It never reached the neighbours behind him.',
  mottoZh: '趁热打铁，趁我在，打他们。',
  mottoEn: "Strike while the iron is hot. I'll be the iron.",
  weaponZh: '炉门巨盾',
  weaponEn: 'Furnace Door',

  combo: [
    ['Q', '熔岩减速', 'slow with lava'],
    ['W', '跃到身前', 'leap in between'],
    ['E', '开盾追锤烙印', 'shield up and hammer the brand in'],
    ['R', '裂地击飞', 'split the earth'],
  ],
  maxOrder: {
    primary: 'Q',
    secondary: 'E',
    summaryZh: '主升熔岩冲击，减速够勤才锤得出烙印；副升熔炉铁壁，扛得更久。',
    summaryEn:
      'Max Molten Surge: you need its slow to hammer the brand home. Then Furnace Wall, to stay in longer.',
  },
  tips: {
    laning: '熔岩命中就上前连锤，烙印引爆即是眩晕。起跳前先靠近队友，他才分得到护盾。',
    teamfight: '站在己方输出与敌人之间。炉崩地裂只打第一个人，把它留给扑上来的那个。',
  },
  strongAgainst: ['libai', 'lan_zephyr'],
  weakAgainst: ['vagner', 'aeria_frost_archer'],

  recommendedRune: {
    primaryTree: 'panshi',
    keystone: 'r_k_grasp',
    primaryMinors: ['r_m_bone', 'r_m_grow', 'r_m_revive'],
    secondaryTree: 'pojun',
    secondaryMinors: ['r_m_triumph', 'r_m_legend'],
    shards: ['as', 'armor', 'hp'],
  },
  runeReasonZh: '他本来就要贴身连锤，顺手便能攒下生命；攻速让烙印更早引爆。',
  inscriptions: {
    coreNameZh: '百炼炉门',
    coreTagZh: '坦克核心',
    coreDescZh: '生命与双抗一起加厚，炉火温存再把双抗放大一层。',
    coreMatrix: fullMatrix('ins_r_zhenming', 'ins_b_changqing', 'ins_g_qiankun'),
    balNameZh: '余烬长温',
    balDescZh: '回复与冷却兼顾，挨完消耗还能留在线上护人。',
    balMatrix: fullMatrix('ins_r_zhenming', 'ins_b_runyuan', 'ins_g_xuankong'),
    specNameZh: '趁热连锤',
    specTagZh: '攻速烙印',
    specDescZh: '攻速与移速让重锤追得上人，更快敲出眩晕。',
    specMatrix: fullMatrix('ins_r_zhenming', 'ins_b_zhuifeng', 'ins_g_jingang'),
  },

  casterArchetype: 'sustain',
  skillRoles: ['poke', 'shield', 'shield', 'cc'],
  comboTrigger: {
    firstSlot: 0,
    secondSlot: 3,
    comboNameZh: '熔岩裂地',
    callout: '熔岩黏住脚，一锤劈开地！这一下躲无可躲！',
  },
};
