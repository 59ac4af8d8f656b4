/*
 * Describes one hero for the catalog and for match commentary. Most of it is fixed data, evaluated
 * once at load, but castLines holds functions that build a sentence when they are called with the
 * hero, the victim and the zone. The same skills appear in several forms, as letters in combo and
 * maxOrder, as slot numbers in comboTrigger and as positions in skillRoles and castLines, and
 * these must keep agreeing.
 */
import { fullMatrix, type HeroV1Meta } from '#catalog/heroes/hero-meta';

/**
 * Position 0 is Q and position 3 is R, so comboTrigger 0 and 2 pairs the silence of Q with the
 * spin of E, while quietSkills names W by its letter. Reordering castLines would announce the
 * wrong skill. A default such as '对手' replaces only an undefined victim; null or an empty string
 * would be printed as it is. The inscription texts spell out their builds, for example
 * 10破煞10踏影10锐隼 for ins_r_posha, ins_b_taying and ins_g_ruisun, so a changed matrix needs a changed
 * text.
 */
export const PK_JIANXIAN_META: HeroV1Meta = {
  id: 'pk_jianxian',
  lanesZh: '上路 / 打野',
  lanesEn: 'Top / Jungle',
  difficulty: 1,
  ratings: { attack: 8, magic: 1, defense: 9, control: 5 },
  loreEn:
    "The first lesson of the Azure Vault Sword Sect is to cut water. Others cut for three years and go down the mountain. Xuanxiao cut for twenty, until one day the river really did part for a moment. For that the sect gave him the master's sword, and the job of repairing the dike.",
  mottoZh: '抽刀断水水更流？那是你劈得不够久。',
  mottoEn: "They say you can't cut a river. They stopped too soon.",
  weaponZh: '赤霄巨剑',
  weaponEn: 'Crimson Sky Greatsword',

  combo: [
    ['Q', '加速贴身沉默', 'run in and silence'],
    ['W', '开盾硬扛反击', 'brace for the answer'],
    ['E', '旋剑破甲', 'spin through their armor'],
    ['R', '天剑斩杀', 'finish from the sky'],
  ],
  maxOrder: {
    primary: 'E',
    secondary: 'Q',
    summaryZh: '主升旋风剑轮，清线与换血都靠它；副升破风重剑，追得更久；有大点大。',
    summaryEn:
      'Max the spin first: it clears waves and wins trades. Then Windbreaker, for the chase. Take the ultimate whenever you can.',
  },
  tips: {
    laning: '沉默起手，转完就走。退到兵线后面等太虚养剑把血回满，对手可没有这个本事。',
    teamfight: '等对手的减速交出来再用破风重剑挣脱。天穹断剑看的是已损生命，留给血最少的那个人。',
  },
  strongAgainst: ['libai', 'lan_zephyr'],
  weakAgainst: ['aeria_frost_archer', 'vagner'],

  recommendedRune: {
    primaryTree: 'pojun',
    keystone: 'r_k_conq',
    primaryMinors: ['r_m_triumph', 'r_m_legend', 'r_m_coup'],
    secondaryTree: 'panshi',
    secondaryMinors: ['r_m_bone', 'r_m_flinch'],
    shards: ['as', 'adaptive', 'armor'],
  },
  runeReasonZh: '旋风剑轮斩得又快又密，很快就能叠满基石；磐石让他顶着控制走到人前。',
  inscriptions: {
    coreNameZh: '赤霄破甲旋风流',
    coreTagZh: '战士核心',
    coreDescZh: '10破煞10踏影10锐隼，放大 Q 破风重剑沉默爆发与 E 旋风剑轮持续破甲伤害。',
    coreMatrix: fullMatrix('ins_r_posha', 'ins_b_taying', 'ins_g_ruisun'),
    balNameZh: '铁壁养剑续航流',
    balDescZh: '10镇命10润元10锐隼，强化最大生命值与回复效率，放大 W 玄甲护道双抗坦度。',
    balMatrix: fullMatrix('ins_r_zhenming', 'ins_b_runyuan', 'ins_g_ruisun'),
    specNameZh: '断江极速冷却流',
    specTagZh: '高频技能',
    specDescZh: '10破煞10踏影10澄明，缩短 Q 加速沉默、W 减伤护盾与 E 旋风斩冷却，持续压制边线。',
    specMatrix: fullMatrix('ins_r_posha', 'ins_b_taying', 'ins_g_chengming'),
  },

  casterArchetype: 'engage',
  skillRoles: ['cc', 'shield', 'burst', 'burst'],
  comboTrigger: {
    firstSlot: 0,
    secondSlot: 2,
    comboNameZh: '沉默旋风连斩',
    callout: '沉默接旋风！对手一个技能都放不出来，只能站在剑轮里挨斩！',
  },
  commentary: {
    level6SpikeZh: '六级习得【天穹断剑】，按已损生命值造成真实伤害，半血以下护甲再厚也挡不住这一剑。',
    counterplayZh: '用远程消耗打断他的太虚养剑；玄甲护道与旋风剑轮开启时拉开距离，别站着对拼。',
    quietSkills: ['W'],
    castLines: [
      ({ hero, victim = '对手', zone }) => `破风重剑！！${zone}${hero}挣脱减速，一剑封住${victim}的技能！`,
      ({ hero, victim = '对手', zone }) => `玄甲护道！！${zone}${hero}披上玄甲，硬接${victim}这一轮！`,
      ({ hero, victim = '前排', zone }) => `旋风剑轮！！${zone}${hero}转进人堆，削的就是${victim}的护甲！`,
      ({ hero, victim = '目标', zone }) => `天穹断剑！！${zone}${hero}召来天剑，直落${victim}头顶！`,
    ],
  },
  casterFlavor: {
    kitFlavor: '太虚养剑脱战回血、破风重剑加速沉默、玄甲护道铁壁减伤、旋风剑轮移动破甲与天穹断剑真伤斩杀',
    carryCue: '玄霄大步冲阵沉默起手硬扛集火，旋风剑轮转满破甲再落一记天穹断剑真实伤害直接断江斩杀',
  },
};
