/*
 * Holds the display texts of the rune system in two maps, one for the trees and one for the single
 * runes. For a tree, only the Chinese name comes from the rune catalog; the English name, colour
 * and descriptions are written here, and the helper at the end joins both parts while the module
 * loads. The rune descriptions are literal texts keyed by rune id. Their figures, such as 12%
 * missing HP or 20 gold, are not read from the rules, so a balance change must be repeated here in
 * both languages.
 */
import { RUNE_TREES } from '#core/catalogs/rune-catalog';
import type { RuneTreeId } from '#core/model/runes';

/**
 * The finished entry, with the name from the catalog already filled in. Readers need not look up
 * RUNE_TREES themselves.
 */
export interface RuneTreeInfo {
  readonly nameZh: string;
  readonly nameEn: string;
  readonly color: string;
  readonly descZh: string;
  readonly descEn: string;
}

/**
 * Keys are checked as RuneTreeId when an entry is written, but the map is typed with string keys
 * so that any id can be looked up; an unknown one gives undefined. The compiler does not notice a
 * tree that is left out, so a new tree needs its entry added by hand. The entries keep the order
 * in which they are written when the map is iterated.
 */
export const RUNE_TREE_INFO: ReadonlyMap<string, RuneTreeInfo> = new Map([
  tree('pojun', {
    nameEn: 'Path of Breaker',
    color: '#f5b731',
    descZh: '强化持续输出与攻速斩杀',
    descEn: 'Sustained DPS & Attack Speed',
  }),
  tree('duopo', {
    nameEn: 'Path of Reaver',
    color: '#f43f5e',
    descZh: '强化瞬时爆发与猎杀赏金',
    descEn: 'Burst Damage & Snowball',
  }),
  tree('xuanshu', {
    nameEn: 'Path of Arcana',
    color: '#818cf8',
    descZh: '强化法术消耗与灵力掌控',
    descEn: 'Spell Poke & Mana Flow',
  }),
  tree('panshi', {
    nameEn: 'Path of Monolith',
    color: '#34d399',
    descZh: '强化坦度韧性与对线回复',
    descEn: 'Durability, Tenacity & Sustain',
  }),
  tree('lingxi', {
    nameEn: 'Path of Insight',
    color: '#38bdf8',
    descZh: '强化奇策控场与资源节奏',
    descEn: 'Utility, Control & Tempo',
  }),
]);

/** A short description of every keystone and minor rune. */
export const KEYSTONE_DESCRIPTIONS: ReadonlyMap<string, { readonly zh: string; readonly en: string }> =
  new Map([
    [
      'r_k_tempo',
      {
        zh: '普攻叠加至 6 层大幅提升攻速并突破 3.0 攻速上限。',
        en: 'Attacks stack up to 6x for massive AS and 3.0 cap.',
      },
    ],
    [
      'r_k_conq',
      {
        zh: '攻击与技能叠满 10 层提供高额适应之力与全能吸血。',
        en: 'Stacks adaptive force & omnivamp at 10 stacks.',
      },
    ],
    [
      'r_k_shock',
      {
        zh: '3 秒内以普攻或不同技能命中 3 次，触发落雷高额适应性爆发伤害。',
        en: '3 attacks or different skills in 3s call down burst adaptive lightning.',
      },
    ],
    [
      'r_k_soul',
      {
        zh: '攻击半血以下英雄造成斩杀伤害，参与击杀收割魂火并永久提升后续斩杀伤害。',
        en: 'Burst on low-HP heroes; takedowns harvest souls that scale it.',
      },
    ],
    [
      'r_k_aery',
      {
        zh: '攻击召唤灵鹤追伤。',
        en: 'Damages foes with a spirit crane.',
      },
    ],
    [
      'r_k_comet',
      {
        zh: '技能命中召唤天外流星轰击目标，技能持续缩减冷却。',
        en: 'Ability hits call down a meteor.',
      },
    ],
    [
      'r_k_grasp',
      {
        zh: '战斗中普攻附加最大生命魔伤、回复生命并永久加血。',
        en: 'In-combat attacks steal HP and permanently grant Max HP.',
      },
    ],
    [
      'r_k_glacial',
      {
        zh: '普攻施加高额寒冰减速并削减目标对自己造成的伤害。',
        en: 'Attacks heavily slow foes and reduce their damage to you.',
      },
    ],
    [
      'r_m_calm',
      { zh: '参与击杀回复 15% 最大法力或 10% 生命值。', en: 'Takedowns restore 15% max MP or 10% HP.' },
    ],
    ['r_m_legend', { zh: '击杀英雄/补刀永久叠加攻击速度。', en: 'Permanently stacks bonus Attack Speed.' }],
    [
      'r_m_coup',
      { zh: '对低血量敌方英雄造成更高斩杀伤害。', en: 'Deal increased damage to low-HP enemy heroes.' },
    ],
    [
      'r_m_triumph',
      {
        zh: '参与击杀回复 12% 已损生命并额外获得 20 金币。',
        en: 'Takedowns restore 12% missing HP and +20 gold.',
      },
    ],
    [
      'r_m_taste',
      { zh: '伤害敌方英雄时回复生命值（20 秒冷却）。', en: 'Heal when damaging an enemy hero (20s CD).' },
    ],
    [
      'r_m_eye',
      { zh: '参与击杀永久叠加自适应攻击/法强。', en: 'Takedowns permanently stack adaptive AD/AP.' },
    ],
    [
      'r_m_impact',
      {
        zh: '位移或脱隐后 1.5 秒内附带额外真实伤害。',
        en: 'Bonus true damage after dash, blink, or stealth.',
      },
    ],
    [
      'r_m_bounty',
      {
        zh: '首次击杀每位敌方英雄获得递增赏金。',
        en: 'Unique hero takedowns award escalating bonus gold.',
      },
    ],
    [
      'r_m_flow',
      {
        zh: '技能命中英雄永久叠加最大法力并在满层提供持续回蓝。',
        en: 'Ability hits stack permanent max MP and regen.',
      },
    ],
    [
      'r_m_focus',
      { zh: '高生命值时获得额外自适应攻击/法强。', en: 'Bonus adaptive stats while above high HP.' },
    ],
    [
      'r_m_storm',
      {
        zh: '随对局时间推移不断提供成长自适应之力。',
        en: 'Escalating adaptive force as match time progresses.',
      },
    ],
    [
      'r_m_bone',
      {
        zh: '受敌方英雄伤害后 1.5 秒内，减免其接下来 3 次技能或普攻伤害。',
        en: 'Reduces next 3 hits from enemy hero within 1.5s.',
      },
    ],
    [
      'r_m_grow',
      {
        zh: '附近小兵或野怪阵亡永久增加最大生命值。',
        en: 'Nearby minion/monster deaths grant permanent Max HP.',
      },
    ],
    ['r_m_revive', { zh: '强化自身施放与获得的治疗及护盾效果。', en: 'Boosts healing and shielding power.' }],
    [
      'r_m_flinch',
      {
        zh: '受到控制时获得韧性与减速抗性。',
        en: 'Grants Tenacity and Slow Resist.',
      },
    ],
    [
      'r_m_boots',
      {
        zh: '12 分钟起若无鞋履，免费获赠行云草履（参与击杀每次提前 45 秒）。',
        en: 'Free Boots at 12:00 if you have none (-45s per takedown).',
      },
    ],
    [
      'r_m_biscuit',
      {
        zh: '前 5 分钟定期派送仙饼回复状态并永久提升法力/生命。',
        en: 'Delivers restorative biscuits in the first 5 min.',
      },
    ],
    [
      'r_m_insight',
      { zh: '大幅缩减仙术与装备主动冷却时间。', en: 'Grants Immortal Spell & Active Item haste.' },
    ],
  ]);

/**
 * Builds one key and value pair for the map of trees. Omit keeps nameZh out of the argument, so
 * the Chinese name has a single source and cannot be typed in a second time. It is a function
 * declaration because the map above calls it during loading, before this line is reached; a const
 * arrow function in its place would throw there.
 */
function tree(id: RuneTreeId, info: Omit<RuneTreeInfo, 'nameZh'>): [string, RuneTreeInfo] {
  // The exclamation mark only silences the compiler: an id that RUNE_TREES lacks throws here and
  // stops the module from loading. For 'pojun' the result is the pair of 'pojun' and an object
  // with the catalog's name as nameZh, followed by nameEn 'Path of Breaker', the colour and both
  // descriptions.
  return [id, { nameZh: RUNE_TREES.get(id)!.name, ...info }];
}
