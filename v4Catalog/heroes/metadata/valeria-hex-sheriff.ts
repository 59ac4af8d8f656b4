/*
 * Collects what the catalog shows and recommends for one hero: lore, ratings, skill order,
 * matchups, runes and three inscription builds, with a few cues for the caster. It is evaluated
 * once at load and has no functions of its own, so everything that uses it reads the same object.
 */
import { fullMatrix, type HeroV1Meta } from '#catalog/heroes/hero-meta';

/**
 * The combo starts with W and not with Q, so its order must not be mistaken for slot order. In
 * comboTrigger, firstSlot 1 is W and secondSlot 0 is Q: the root holds the target and the piercing
 * shot follows. skillRoles stays in slot order, with 'poke' for Q and 'cc' for W. Sorting combo by
 * letter would break the advice, and swapping the two slots would contradict callout.
 */
export const VALERIA_HEX_SHERIFF_META: HeroV1Meta = {
  id: 'valeria_hex_sheriff',
  lanesZh: '发育路 / 中路',
  lanesEn: 'Farm / Mid',
  difficulty: 2,
  ratings: { attack: 9, magic: 2, defense: 3, control: 6 },
  loreEn:
    "In the archives of the Embroidered Shadow Bureau, not one of her cases is marked 'at large'. When her colleagues asked for the secret, she rested her thunder musket on the city wall. To catch people you have to run, she said. To stop them you only have to see far enough.",
  mottoZh: '你有权逃跑。射程之内，请便。',
  mottoEn: 'You have the right to run. Anywhere within range.',
  weaponZh: '玄雷铳',
  weaponEn: 'Thunder Musket',

  combo: [
    ['W', '雷锁定身', 'shackle them'],
    ['Q', '雷弹贯穿', 'shoot straight through'],
    ['E', '后跃拉开', 'recoil out of reach'],
    ['R', '天雷追缉', 'serve the warrant'],
  ],
  maxOrder: {
    primary: 'Q',
    secondary: 'W',
    summaryZh: '主升玄雷贯射，隔着兵线压血；副升雷锁伏阵，多布一次就多一次必中的重击。',
    summaryEn:
      'Max Piercing Thunder to hurt them through their wave. Then Thunder Shackle: every root is a sure heavy shot.',
  },
  tips: {
    laning: '你的射程最远，对手每补一个兵就还他一枪。把雷锁布在他下一个要补的小兵旁边。',
    teamfight: '雷锁接在队友的控制后面。后跃缉网留给刺客，天雷缉令等敌人排成一线撤退时再放。',
  },
  strongAgainst: ['vagner', 'aeria_frost_archer'],
  weakAgainst: ['libai', 'wukong_jade'],

  recommendedRune: {
    primaryTree: 'pojun',
    keystone: 'r_k_tempo',
    primaryMinors: ['r_m_calm', 'r_m_legend', 'r_m_coup'],
    secondaryTree: 'xuanshu',
    secondaryMinors: ['r_m_focus', 'r_m_storm'],
    shards: ['as', 'adaptive', 'armor'],
  },
  runeReasonZh: '攻速越快，凝神锁定来得越勤；站得远就能保持高血量，玄枢的加成一直都在。',
  inscriptions: {
    coreNameZh: '一枪定案',
    coreTagZh: '暴击核心',
    coreDescZh: '暴击与暴击伤害并重，让最远处的每一枪都算数。',
    coreMatrix: fullMatrix('ins_r_wuji', 'ins_b_zhuifeng', 'ins_g_ruisun'),
    balNameZh: '巡夜长更',
    balDescZh: '吸血与生命保住对线，稳稳拖到装备成型。',
    balMatrix: fullMatrix('ins_r_chiyue', 'ins_b_shixue', 'ins_g_xuankong'),
    specNameZh: '玄雷穿甲',
    specTagZh: '穿透消耗',
    specDescZh: '攻击加穿透，用玄雷贯射与天雷缉令在开战前结案。',
    specMatrix: fullMatrix('ins_r_posha', 'ins_b_taying', 'ins_g_ruisun'),
  },

  casterArchetype: 'poke',
  skillRoles: ['poke', 'cc', 'mobility', 'burst'],
  comboTrigger: {
    firstSlot: 1,
    secondSlot: 0,
    comboNameZh: '雷锁贯射',
    callout: '雷锁扣上，玄雷贯射！站着不动的靶子，神捕可从来没打偏过！',
  },
};
