/*
 * Supplies texts, advice and caster lines for a support who shields allies. Besides fixed wording,
 * it reads two numbers from the hero's skill data and offers functions that build a sentence for
 * each cast. Its own commentary replaces the casters' standard sentences, and its own item list
 * replaces the items from the hero's data.
 */
import { fullMatrix, type HeroV1Meta } from '#catalog/heroes/hero-meta';
import { LYRA } from '#core/heroes/data/heroes/lyra';

/**
 * Q.radius and R.castTime go into counterplayZh once, when the module loads, so the advice follows
 * changes in the skill data.
 */
const { Q, R } = LYRA.skills;

/**
 * The trigger 2 then 3 is E followed by R, the snare and then the wings. castLines uses the same
 * slot order, so its functions belong to Q, W, E and R in turn. The default for victim applies
 * only when it is undefined; an empty string would leave a gap in the sentence. Without a victim,
 * the E line names "对手" and the R line "敌阵", while the W line mentions no target because it
 * shields allies. Texts in castLines must make sense with zone placed directly before hero, as no
 * separator is added.
 */
export const LYRA_META: HeroV1Meta = {
  id: 'lyra',
  lanesZh: '游走 / 中路',
  lanesEn: 'Support / Mid',
  difficulty: 3,
  ratings: { attack: 3, magic: 6, defense: 4, control: 9 },
  loreEn:
    "On the Star Loom of the Celestial Court every life is a thread. Lyra's task was to weave, never to cut and never to mend. But one night she saw a thread about to break, and reached out and caught it. She may not return to the loom. The end of that thread is still wound round her finger.",
  mottoZh: '这根线，我不许它断。',
  mottoEn: 'This thread does not break. I forbid it.',
  weaponZh: '织星梭',
  weaponEn: 'Star Shuttle',

  combo: [
    ['W', '星绫护住队友', 'shield an ally'],
    ['E', '星网定住追兵', 'root the pursuers'],
    ['R', '展翼守阵', 'spread your wings'],
    ['Q', '星梭弹射收尾', 'bounce the shuttle'],
  ],
  maxOrder: {
    primary: 'W',
    secondary: 'Q',
    summaryZh: '主升星佑之绫，让队友换血不吃亏；副升织梦星梭补消耗，星网早点一级就够用。',
    summaryEn:
      'Max Celestial Ribbon so that your partner wins every trade, then Dream Shuttle for poke. One early point in the snare is enough.',
  },
  tips: {
    laning: '对手贴着小兵站时，把星梭丢给小兵，让星线弹过去。护盾等对方出手再给。',
    teamfight: '命运交织需要吟唱。先用星网定住扑上来的人，再站到队友中间展翼。',
  },
  strongAgainst: ['wukong_jade', 'kazim'],
  weakAgainst: ['agis', 'vespera'],

  recommendedRune: {
    primaryTree: 'xuanshu',
    keystone: 'r_k_aery',
    primaryMinors: ['r_m_flow', 'r_m_focus', 'r_m_storm'],
    secondaryTree: 'panshi',
    secondaryMinors: ['r_m_bone', 'r_m_revive'],
    shards: ['cdr', 'adaptive', 'hp'],
  },
  runeReasonZh: '灵鹤跟着星梭去伤人；磐石让每一层护盾更厚。',
  inscriptions: {
    coreNameZh: '星绫护友',
    coreTagZh: '法强冷却',
    coreDescZh: '法术强度增加护盾厚度，冷却缩减让星佑之绫更快转好。',
    coreMatrix: fullMatrix('ins_r_taiqing', 'ins_b_runyuan', 'ins_g_chengming'),
    balNameZh: '展翼守阵',
    balDescZh: '补足生命与防御，站在队友身边完成命运交织的吟唱。',
    balMatrix: fullMatrix('ins_r_zhenming', 'ins_b_runyuan', 'ins_g_xuankong'),
    specNameZh: '星梭穿云',
    specTagZh: '法术穿透',
    specDescZh: '借助法术穿透强化星梭与普攻的附加伤害，压低敌方血线。',
    specMatrix: fullMatrix('ins_r_xuanyan', 'ins_b_lunzhuan', 'ins_g_lingmou'),
  },

  casterArchetype: 'sustain',
  skillRoles: ['poke', 'shield', 'cc', 'zone'],
  comboTrigger: {
    firstSlot: 2,
    secondSlot: 3,
    comboNameZh: '展翼收网',
    callout: '星网一收，星翼就张开了！对面动不了，队友身上全是护盾！',
  },
  commentary: {
    level6SpikeZh: '六级解锁【命运交织】，贴着队友展翼能同时护住数人，还会禁锢近身的敌人。',
    counterplayZh: `与星梭的第一个目标保持${Q.radius}以上的距离；她展翼前有${R.castTime}秒吟唱，走出圈外或用眩晕打断。`,
    castLines: [
      ({ hero, victim = '对手', zone }) =>
        `织梦星梭！！${zone}${hero}的星梭飞向${victim}，旁边的人当心星线！`,
      ({ hero, zone }) => `星佑之绫！！${zone}${hero}及时织出一层护盾！`,
      ({ hero, victim = '对手', zone }) =>
        `织网束缚！！${zone}${hero}把星网铺在${victim}脚下，转眼就要收紧！`,
      ({ hero, victim = '敌阵', zone }) => `命运交织！！${zone}${hero}张开星翼，${victim}得赶紧出圈！`,
    ],
  },
  casterFlavor: {
    kitFlavor: '星梭弹射、星绫护友、星网定身与展翼群盾',
    carryCue: '莱拉在队友脚下收紧星网，随即展开星翼，护盾接住了对手的反击',
  },
  // The support item is never replaced, so it is part of the final build.
  recommendedItems: ['i_sup1', 'i_boot_ion', 'i_redemption', 'i_shurelya', 'i_locket', 'i_mikael'],
};
