/*
 * Contains the texts, runes, inscriptions and caster cues of an assassin who strikes the back
 * line, kept as data so that screens and rune builds draw on the same entry.
 */
import { fullMatrix, type HeroV1Meta } from '#catalog/heroes/hero-meta';

/**
 * The order inside comboTrigger matters: 1 then 0 means W followed by Q, the stun and then the
 * approach, so the larger slot number comes first. Sorting the two would describe Q followed by W
 * instead. These are also the opening steps of the combo, which comboLine would start in English
 * as "W stun from afar → Q stride in". Levelling reverses them, with Q maxed before W. Core and
 * balanced share the red inscription, core and specialist the blue one, and the specialist build
 * trades damage for movement speed and cooldown.
 */
export const LIBAI_META: HeroV1Meta = {
  id: 'libai',
  lanesZh: '打野 / 中路',
  lanesEn: 'Jungle / Mid',
  difficulty: 3,
  ratings: { attack: 10, magic: 1, defense: 3, control: 5 },
  loreEn:
    'The court gave him a golden cup, and he traded it for a jug of cloudy wine. The court gave him a seal of office, and he used it to hold down his poems. On the day he sobered up he took only his sword. Ten paces beyond the gate, the guards sent after him had all fallen asleep.',
  mottoZh: '酒是起句，剑是收句。',
  mottoEn: 'Wine opens the poem. The sword ends it.',
  weaponZh: '青莲剑',
  weaponEn: 'Azure Lotus Blade',

  combo: [
    ['W', '剑气眩晕', 'stun from afar'],
    ['Q', '踏月贴身', 'stride in'],
    ['E', '起舞催开青莲', 'dance the lotus open'],
    ['R', '一剑收句', 'write the last line'],
  ],
  maxOrder: {
    primary: 'Q',
    secondary: 'W',
    summaryZh: '主升踏月而来，刷野与切入都更快；副升十步一剑，抓人更稳。',
    summaryEn: 'Max Moonlit Stride for faster clears and dives, then Ten Paces for surer ganks.',
  },
  tips: {
    laning: '先在野怪或小兵身上攒青莲，快开满时再现身。十步一剑会被小兵挡住，从侧面出手。',
    teamfight: '永远别第一个进场。等控制交完再切后排，用拂衣深藏躲掉最致命的那一下。',
  },
  strongAgainst: ['aeria_frost_archer', 'valeria_hex_sheriff'],
  weakAgainst: ['kazim', 'pk_jianxian'],

  recommendedRune: {
    primaryTree: 'duopo',
    keystone: 'r_k_shock',
    primaryMinors: ['r_m_impact', 'r_m_eye', 'r_m_bounty'],
    secondaryTree: 'pojun',
    secondaryMinors: ['r_m_triumph', 'r_m_coup'],
    shards: ['adaptive', 'adaptive', 'armor'],
  },
  runeReasonZh: '一套连招瞬间引下落雷，每次位移之后还带着真实伤害；破军负责收尾。',
  inscriptions: {
    coreNameZh: '青莲绝句',
    coreTagZh: '穿透爆发',
    coreDescZh: '攻击与穿透一起堆满，让青莲绽放的那一剑直接带走后排。',
    coreMatrix: fullMatrix('ins_r_posha', 'ins_b_taying', 'ins_g_ruisun'),
    balNameZh: '斗酒不倒',
    balDescZh: '带上吸血与生命，刷完野区仍是满状态，切入失手也走得掉。',
    balMatrix: fullMatrix('ins_r_posha', 'ins_b_shixue', 'ins_g_xuankong'),
    specNameZh: '千里不留行',
    specTagZh: '游走冷却',
    specDescZh: '移速与冷却兼顾，踏月而来转得更快，三路都能赶到。',
    specMatrix: fullMatrix('ins_r_chengfeng', 'ins_b_taying', 'ins_g_chengming'),
  },

  casterArchetype: 'assassin',
  skillRoles: ['mobility', 'cc', 'burst', 'burst'],
  comboTrigger: {
    firstSlot: 1,
    secondSlot: 0,
    comboNameZh: '十步踏月',
    callout: '剑气定身，人随月到！这一句起得太漂亮了！',
  },
};
