/*
 * Provides one hero's catalog entry as constant data, from lore and ratings to runes, inscription
 * builds and caster cues. The parts refer to each other only through skill letters, slot numbers
 * and the wording of the texts, so the compiler cannot tell when a text no longer fits the values
 * beside it.
 */
import { fullMatrix, type HeroV1Meta } from '#catalog/heroes/hero-meta';

/**
 * The combo runs E, Q, R, W, but the caster cue skips the blow in between: slots 2 and 3 are E and
 * R, the somersault and the sweep that callout describes. skillRoles keeps slot order, which puts
 * 'engage' third, for E. The second inscription build answers a limit named in the teamfight tip:
 * the passive adds armor only, so balMatrix trades two of the three ids of coreMatrix for health
 * and magic resistance.
 */
export const WUKONG_JADE_META: HeroV1Meta = {
  id: 'wukong_jade',
  lanesZh: '对抗路 / 打野',
  lanesEn: 'Top / Jungle',
  difficulty: 2,
  ratings: { attack: 9, magic: 2, defense: 7, control: 8 },
  loreEn:
    'He began as a piece of jade left over from mending the sky. For five hundred years he lay under the flagpole of the Crimson Tide Brotherhood and listened to the war drums, until he could stand it no longer and jumped down to join in. The flagpole has been missing since. He has a staff.',
  mottoZh: '天补完了，轮到俺来捅了。',
  mottoEn: "They've finished mending the sky. My turn.",
  weaponZh: '翠玉金箍棒',
  weaponEn: 'Jade-Banded Staff',

  combo: [
    ['E', '筋斗突进', 'somersault in'],
    ['Q', '重击破甲', 'break their armor'],
    ['R', '抡棒击飞', 'sweep them off their feet'],
    ['W', '虚晃追击或脱身', 'feint after them, or away'],
  ],
  maxOrder: {
    primary: 'Q',
    secondary: 'E',
    summaryZh: '主升破空重击，破甲又能重置普攻；副升筋斗冲锋，进场更勤。',
    summaryEn:
      'Max Sky-Splitting Blow, which cracks armor and resets your attack. Then Somersault Cloud, to dive more often.',
  },
  tips: {
    laning: '普攻之后立刻接破空重击。打得越久金刚越厚，对上物理英雄就别急着走。',
    teamfight: '从视野外翻进后排，击飞的人越多金刚叠得越快。金刚只加护甲，提防法师的爆发。',
  },
  strongAgainst: ['valeria_hex_sheriff', 'lan_zephyr'],
  weakAgainst: ['lyra', 'kazar'],

  recommendedRune: {
    primaryTree: 'pojun',
    keystone: 'r_k_conq',
    primaryMinors: ['r_m_triumph', 'r_m_legend', 'r_m_coup'],
    secondaryTree: 'duopo',
    secondaryMinors: ['r_m_impact', 'r_m_taste'],
    shards: ['adaptive', 'adaptive', 'mr'],
  },
  runeReasonZh: '基石与金刚不坏都靠久战叠层；两段位移让夺魄的真实伤害随时可用。',
  inscriptions: {
    coreNameZh: '大闹天宫',
    coreTagZh: '穿透战士',
    coreDescZh: '攻击与穿透放大乾坤风暴，一棒下去后排先倒。',
    coreMatrix: fullMatrix('ins_r_posha', 'ins_b_taying', 'ins_g_ruisun'),
    balNameZh: '翠玉不碎',
    balDescZh: '金刚不坏只管护甲，这一页替他补上生命与魔抗。',
    balMatrix: fullMatrix('ins_r_posha', 'ins_b_jingxin', 'ins_g_lingdun'),
    specNameZh: '斗战不休',
    specTagZh: '吸血单带',
    specDescZh: '攻速加吸血，在边路越打越精神。',
    specMatrix: fullMatrix('ins_r_chiyue', 'ins_b_shixue', 'ins_g_ruisun'),
  },

  casterArchetype: 'skirmisher',
  skillRoles: ['burst', 'mobility', 'engage', 'cc'],
  comboTrigger: {
    firstSlot: 2,
    secondSlot: 3,
    comboNameZh: '筋斗闹天',
    callout: '一个筋斗翻进人堆，金箍棒抡圆了！大圣这是要闹天宫啊！',
  },
};
