/*
 * Bundles the texts, matchups and recommended builds of one hero into a constant that is complete
 * as soon as the module has loaded. Commentary and casterFlavor are left out, which HeroV1Meta
 * allows, so code that reads them has to cope with undefined.
 */
import { fullMatrix, type HeroV1Meta } from '#catalog/heroes/hero-meta';

/**
 * Here the levelling order differs from the casting order: W is maxed first, yet the combo opens
 * with Q, because W needs the mark of Q to shatter. comboTrigger follows the casting order, with
 * slot 0 for Q and slot 1 for W. The matchup lists are written for each hero separately and
 * nothing here mirrors them: pk_jianxian stands in weakAgainst, but an entry there does not add
 * this hero to the other's strongAgainst.
 */
export const VESPERA_META: HeroV1Meta = {
  id: 'vespera',
  lanesZh: '中路',
  lanesEn: 'Mid',
  difficulty: 3,
  ratings: { attack: 2, magic: 10, defense: 2, control: 7 },
  loreEn:
    'The frozen lake of the Frostveil shows everyone their reflection, everyone but her. So she broke the lake, chose the brightest shard and set it on her brow. Ever since, each mirror in the world must tell one lie for her before it tells the truth.',
  mottoZh: '你看清了？那就不是我。',
  mottoEn: "If you saw me clearly, it wasn't me.",
  weaponZh: '碎镜权杖',
  weaponEn: 'Shardglass Scepter',

  combo: [
    ['Q', '留下镜印', 'leave the mark'],
    ['W', '瞬步击碎', 'step in and shatter it'],
    ['E', '镜链禁锢', 'chain them down'],
    ['R', '魔镜炸裂', 'burst the mirror'],
  ],
  maxOrder: {
    primary: 'W',
    secondary: 'Q',
    summaryZh: '主升幻影瞬步，冷却更短，进出更自如；副升镜光碎晶，镜印是一切爆发的起点。',
    summaryEn: 'Max Phantom Step, to come and go as she likes. Then Mirror Shard, where her burst begins.',
  },
  tips: {
    laning: '先挂镜印，再用别的法术击碎。不知道对方打野在哪里时，把瞬步留着逃命。',
    teamfight: '从侧面等一个落单的后排，一套打完就走。镜影分身触发的那一瞬隐身，记得换个方向。',
  },
  strongAgainst: ['aeria_frost_archer', 'lyra'],
  weakAgainst: ['kazim', 'pk_jianxian'],

  recommendedRune: {
    primaryTree: 'duopo',
    keystone: 'r_k_shock',
    primaryMinors: ['r_m_impact', 'r_m_eye', 'r_m_bounty'],
    secondaryTree: 'xuanshu',
    secondaryMinors: ['r_m_flow', 'r_m_focus'],
    shards: ['adaptive', 'adaptive', 'mr'],
  },
  runeReasonZh: '镜印、瞬步、镜链连着命中便引下落雷，位移之后还有真实伤害。',
  inscriptions: {
    coreNameZh: '镜碎人亡',
    coreTagZh: '穿透爆发',
    coreDescZh: '法强与穿透拉满，镜印碎裂时不给对手留下反应的余地。',
    coreMatrix: fullMatrix('ins_r_xuanyan', 'ins_b_lunzhuan', 'ins_g_lingmou'),
    balNameZh: '空镜留身',
    balDescZh: '补上生命与魔抗，撑到镜影分身替你脱身。',
    balMatrix: fullMatrix('ins_r_xuanyan', 'ins_b_jingxin', 'ins_g_lingdun'),
    specNameZh: '千面回廊',
    specTagZh: '冷却游走',
    specDescZh: '瞬步转得更快，清完中线就去边路照一照别人。',
    specMatrix: fullMatrix('ins_r_taiqing', 'ins_b_zhuifeng', 'ins_g_lingwen'),
  },

  casterArchetype: 'assassin',
  skillRoles: ['poke', 'mobility', 'cc', 'burst'],
  comboTrigger: {
    firstSlot: 0,
    secondSlot: 1,
    comboNameZh: '碎镜瞬杀',
    callout: '镜印刚落，人已经到了脸上！镜子一碎，血条跟着碎！',
  },
};
