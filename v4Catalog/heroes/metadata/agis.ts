/*
 * Describes a protective hero who pulls enemies in and shields allies, as plain constant data that
 * the metadata list gathers and the preset builds later turn into rune pages.
 */
import { fullMatrix, type HeroV1Meta } from '#catalog/heroes/hero-meta';

/**
 * The combo opens with W, but the trigger 0 then 2 means Q followed by E, its second and third
 * steps, because the callout is about the claw and the knockback. W and R both have the role
 * shield, in slots 1 and 3 of skillRoles. Each fullMatrix call takes red, blue and green in that
 * order, so swapping arguments would put an inscription under the wrong colour without a type
 * error. Core and balanced share red; the specialist build changes all three colours towards
 * ability power, while the recommended runes stay the same.
 */
export const AGIS_META: HeroV1Meta = {
  id: 'agis',
  lanesZh: '游走 / 对抗路',
  lanesEn: 'Support / Top',
  difficulty: 2,
  ratings: { attack: 3, magic: 5, defense: 8, control: 9 },
  loreEn:
    'The Mohist Iron Guild found it in an abandoned mine and lit its core again. Of its old nameplate four letters remain. Of its orders not one word has worn away: whoever stands behind it walks out of the tunnel alive.',
  mottoZh: '请站到本机身后。',
  mottoEn: 'Please stand behind this unit.',
  weaponZh: '灵枢磁爪',
  weaponEn: 'Lodestone Claw',

  combo: [
    ['W', '开盾加速', 'shield up and advance'],
    ['Q', '磁爪拖回', 'claw one out'],
    ['E', '震向己方', 'knock them toward your team'],
    ['R', '穹顶护住队友', 'dome whoever is struck'],
  ],
  maxOrder: {
    primary: 'Q',
    secondary: 'W',
    summaryZh: '主升磁力牵引，多一次出钩就多一次机会；副升动能壁垒，护住身边的人。',
    summaryEn:
      'Max Magnetic Claw: each throw is another chance. Then Kinetic Bulwark, for whoever stands beside you.',
  },
  tips: {
    laning: '不出手的磁爪最吓人。占住草丛，等对手走出小兵的掩护再抓。',
    teamfight: '抓到人后绕到他背后再震退，把他推向队友。己方射手被切时，震退与穹顶都留给射手。',
  },
  strongAgainst: ['lyra', 'valeria_hex_sheriff'],
  weakAgainst: ['kazim', 'orik'],

  recommendedRune: {
    primaryTree: 'panshi',
    keystone: 'r_k_grasp',
    primaryMinors: ['r_m_bone', 'r_m_revive', 'r_m_flinch'],
    secondaryTree: 'lingxi',
    secondaryMinors: ['r_m_biscuit', 'r_m_insight'],
    shards: ['cdr', 'armor', 'hp'],
  },
  runeReasonZh: '它的护盾随最大生命值成长，磐石两样都给；灵犀让闪现与主动装备转得更快。',
  inscriptions: {
    coreNameZh: '灵枢守护',
    coreTagZh: '生命冷却',
    coreDescZh: '生命值加厚电容与壁垒，冷却缩减让磁爪更常在手。',
    coreMatrix: fullMatrix('ins_r_zhenming', 'ins_b_runyuan', 'ins_g_xuankong'),
    balNameZh: '青铜外壳',
    balDescZh: '双抗与生命堆足，抓错了人也扛得住。',
    balMatrix: fullMatrix('ins_r_zhenming', 'ins_b_changqing', 'ins_g_qiankun'),
    specNameZh: '过载磁爪',
    specTagZh: '法强爆发',
    specDescZh: '法术强度同时抬高磁爪的伤害与穹顶的厚度。',
    specMatrix: fullMatrix('ins_r_taiqing', 'ins_b_lunzhuan', 'ins_g_lingwen'),
  },

  casterArchetype: 'engage',
  skillRoles: ['engage', 'shield', 'cc', 'shield'],
  comboTrigger: {
    firstSlot: 0,
    secondSlot: 2,
    comboNameZh: '磁爪震退',
    callout: '磁爪抓到了！拖回来再一拳震飞，这个人回不了家了！',
  },
};
