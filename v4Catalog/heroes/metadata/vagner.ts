/*
 * Supplies the page texts, builds and caster lines of one hero as one constant. The plain values
 * and the three matrices are ready once the module has loaded, whereas each entry of castLines is
 * a template that is filled in anew for every call. Advice, combo and commentary all describe the
 * same four skills, so a change to one skill usually touches several of these texts.
 */
import { fullMatrix, type HeroV1Meta } from '#catalog/heroes/hero-meta';

/**
 * The trigger pairs slot 2 with slot 3, counted from Q as 0: the ring of E first, then the swap of
 * R that drags someone across it, just as callout tells it. castLines follows the same count. Its
 * second line takes no victim, since the shield and speed of W concern the hero alone; the others
 * fall back to a general word if victim is undefined. zone is joined directly to the hero's name,
 * so any separator has to come with it. The first line promises two more burn ticks, a number
 * written by hand that must follow the skill.
 */
export const VAGNER_META: HeroV1Meta = {
  id: 'vagner',
  lanesZh: '中路 / 对抗路',
  lanesEn: 'Mid / Top',
  difficulty: 3,
  ratings: { attack: 3, magic: 8, defense: 7, control: 8 },
  loreEn:
    'The furnaces of the Mohist Iron Guild smelt iron. Vagner insisted on smelting fire. Inch by inch he hammered runaway sorcery into a ring of runes, and three workshops came down around him. The fourth did not come down. It is merely somewhere else now.',
  mottoZh: '别追我，站到我刚才的位置就好。',
  mottoEn: 'No need to chase me. Just stand where I was standing.',
  weaponZh: '符火重铸环',
  weaponEn: 'Runefire Ring',

  combo: [
    ['Q', '点燃消耗', 'set them alight'],
    ['W', '开盾贴近', 'shield up and close in'],
    ['E', '火圈封路', 'ring them with fire'],
    ['R', '拉回阵心', 'drag them across it'],
  ],
  maxOrder: {
    primary: 'Q',
    secondary: 'E',
    summaryZh: '主升烈焰点燃，对线不用瞄准就能消耗；副升烈焰界域，团战靠它封路。',
    summaryEn:
      'Max Kindle first: it wears a lane down and cannot miss. Then Ring of Flame, which closes roads in teamfights.',
  },
  tips: {
    laning: '点燃之后跟一记普攻就退。火环只有边缘烫人，让追你的人沿着火线跑。',
    teamfight: '开盾走进人群，先画火圈再换位。闪出去的方向要朝着队友，别把自己送到敌方后排脚下。',
  },
  strongAgainst: ['pk_jianxian', 'orik'],
  weakAgainst: ['valeria_hex_sheriff', 'kazar'],

  recommendedRune: {
    primaryTree: 'xuanshu',
    keystone: 'r_k_comet',
    primaryMinors: ['r_m_flow', 'r_m_focus', 'r_m_storm'],
    secondaryTree: 'duopo',
    secondaryMinors: ['r_m_taste', 'r_m_bounty'],
    shards: ['cdr', 'adaptive', 'hp'],
  },
  runeReasonZh: '点燃必中，每次命中都让流星更快就绪；夺魄补上对线的回复与金币。',
  inscriptions: {
    coreNameZh: '烈焰点燃',
    coreTagZh: '法术穿透',
    coreDescZh: '用法术穿透提高点燃与火线的伤害，借移速保持普攻距离。',
    coreMatrix: fullMatrix('ins_r_xuanyan', 'ins_b_zhuifeng', 'ins_g_lingmou'),
    balNameZh: '护盾近战',
    balDescZh: '提高生存能力，开盾后再靠近敌方前排布阵。',
    balMatrix: fullMatrix('ins_r_zhenming', 'ins_b_runyuan', 'ins_g_chengming'),
    specNameZh: '界域封路',
    specTagZh: '冷却缩减',
    specDescZh: '缩短技能冷却，在狭窄路口反复布下火圈。',
    specMatrix: fullMatrix('ins_r_taiqing', 'ins_b_lunzhuan', 'ins_g_chengming'),
  },

  casterArchetype: 'control',
  skillRoles: ['poke', 'shield', 'zone', 'cc'],
  comboTrigger: {
    firstSlot: 2,
    secondSlot: 3,
    comboNameZh: '火线回拉',
    callout: '火圈刚起就是位置互换！人被生生拖过火线，想出去还得再烧一遍！',
  },
  commentary: {
    level6SpikeZh: '六级解锁【位置互换】，能把圈外的敌人拉过火线，自己同时脱离近身。',
    counterplayZh: '盯住火圈的边缘，脚下亮起阵纹就向外走，或者用免控顶住这一下牵引。',
    castLines: [
      ({ hero, victim = '对手', zone }) => `烈焰点燃！！${zone}${hero}点着了${victim}，后面还有两跳灼烧！`,
      ({ hero, zone }) => `护盾与加速！！${zone}${hero}顶着护盾提速，要重新找位置了！`,
      ({ hero, victim = '对手', zone }) => `烈焰界域！！${zone}${hero}画下火圈，${victim}踩线就要被减速！`,
      ({ hero, victim = '敌阵', zone }) => `位置互换！！${zone}${hero}撕开空间，${victim}小心被拖进阵心！`,
    ],
  },
  casterFlavor: {
    kitFlavor: '奥术之球消耗、点燃追击、护盾加速进场与火圈封路',
    carryCue: '瓦格纳先布下烈焰界域，再用位置互换把敌人拉过火线，自己闪至阵边',
  },
};
