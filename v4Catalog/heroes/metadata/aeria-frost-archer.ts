/*
 * Supplies the screen texts, rune advice, inscription builds and caster cues of one ranged hero as
 * a single constant, which the metadata list collects and pairs with the match data of the same
 * id.
 */
import { fullMatrix, type HeroV1Meta } from '#catalog/heroes/hero-meta';

/**
 * Slots count from 0 in the order Q, W, E, R, so the trigger 3 then 1 means R followed by W, the
 * first two steps of the combo. The same order gives skillRoles: Q is burst, W poke, E and R crowd
 * control. With no keystone overrides, all three builds keep the recommended runes and differ only
 * in inscriptions. Core and balanced share the red one and change blue and green. Since
 * recommendedItems and commentary are absent, items come from the hero's data and casters use
 * their standard sentences.
 */
export const AERIA_FROST_ARCHER_META: HeroV1Meta = {
  id: 'aeria_frost_archer',
  lanesZh: '发育路 / 游走',
  lanesEn: 'Farm / Support',
  difficulty: 1,
  ratings: { attack: 8, magic: 1, defense: 3, control: 9 },
  loreEn:
    'A hunter of the Frostveil takes one arrow into the mountains, and if she misses she walks to fetch it. Aeria missed once, when she was twelve, and the arrow lodged high in a cliff of ice. Twenty years later she climbed up and brought it back, along with the cold of the whole mountain.',
  mottoZh: '跑吧。霜比你有耐心。',
  mottoEn: 'Run. The frost is more patient than you.',
  weaponZh: '冰崖霜弦弓',
  weaponEn: 'Icecliff Longbow',

  combo: [
    ['R', '寒星远程开团', 'stun from afar'],
    ['W', '寒羽减速', 'slow with the volley'],
    ['Q', '凝霜连射', 'loose at full speed'],
    ['E', '朔风推开近敌', 'blow divers away'],
  ],
  maxOrder: {
    primary: 'W',
    secondary: 'Q',
    summaryZh: '主升千羽寒潮，清线、消耗、留人一箭三用；副升凝霜入弦，提高站桩输出。',
    summaryEn:
      'Max Tide of Feathers, which clears, pokes and slows all at once. Then Frost on the String for long fights.',
  },
  tips: {
    laning: '先用寒羽挂上减速，之后每一箭都更疼。朔风逐客是唯一的自保，别拿来补刀。',
    teamfight: '用寒星贯日替全队开战，然后退回前排身后，谁离得近就射谁，边走边射。',
  },
  strongAgainst: ['pk_jianxian', 'orik'],
  weakAgainst: ['libai', 'vespera'],

  recommendedRune: {
    primaryTree: 'pojun',
    keystone: 'r_k_tempo',
    primaryMinors: ['r_m_triumph', 'r_m_legend', 'r_m_coup'],
    secondaryTree: 'duopo',
    secondaryMinors: ['r_m_taste', 'r_m_eye'],
    shards: ['as', 'adaptive', 'hp'],
  },
  runeReasonZh: '被霜痕黏住的人跑不掉，她总能把攻速叠满；夺魄让对线换血更从容。',
  inscriptions: {
    coreNameZh: '霜弦连珠',
    coreTagZh: '攻速暴击',
    coreDescZh: '攻速让霜痕不断，暴击让每一支减速箭都有分量。',
    coreMatrix: fullMatrix('ins_r_chiyue', 'ins_b_zhuifeng', 'ins_g_ruisun'),
    balNameZh: '雪岭耐寒',
    balDescZh: '吸血加双抗，被消耗也能留在线上慢慢发育。',
    balMatrix: fullMatrix('ins_r_chiyue', 'ins_b_shixue', 'ins_g_qiankun'),
    specNameZh: '寒星先手',
    specTagZh: '冷却控场',
    specDescZh: '缩短寒羽与寒星的冷却，做全队的开团手。',
    specMatrix: fullMatrix('ins_r_posha', 'ins_b_taying', 'ins_g_chengming'),
  },

  casterArchetype: 'hypercarry',
  skillRoles: ['burst', 'poke', 'cc', 'cc'],
  comboTrigger: {
    firstSlot: 3,
    secondSlot: 1,
    comboNameZh: '寒星落羽',
    callout: '寒星正中，千羽紧跟着就到！醒过来也走不动了！',
  },
};
