import { RUNE_TREES } from '#core/content/catalogs/rune-catalog';
import type { RuneTreeId } from '#core/model/runes';

export interface RuneTreeInfo {
  readonly nameZh: string;
  readonly nameEn: string;
  readonly color: string;
  readonly descZh: string;
  readonly descEn: string;
}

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
        zh: '普攻英雄提升攻速，可叠加 6 层；满层增加射程，攻速上限由 2.5 升至 3.0。',
        en: 'Attacks on heroes add attack speed, up to 6 times. Then you reach further, and its cap is 3.0.',
      },
    ],
    [
      'r_k_conq',
      {
        zh: '攻击与技能命中英雄叠加适应之力，满 10 层获得全能吸血。',
        en: 'Hits on heroes add AD or AP, up to 10 times. Then your damage heals you, too.',
      },
    ],
    [
      'r_k_shock',
      {
        zh: '3 秒内命中同一英雄 3 次触发落雷，造成高额适应性伤害。',
        en: 'Three hits on one hero within 3s call down lightning.',
      },
    ],
    [
      'r_k_soul',
      {
        zh: '伤害半血以下的英雄时引爆魂火；参与击杀与击败大型野怪积攒魂火，永久提升伤害。',
        en: 'Burst on heroes below half HP. Takedowns and large monsters add souls for more.',
      },
    ],
    [
      'r_k_aery',
      {
        zh: '伤害敌方英雄时召唤灵鹤追击，附加自适应伤害。',
        en: 'Damaging a hero sends a spirit crane for adaptive damage.',
      },
    ],
    [
      'r_k_comet',
      {
        zh: '技能命中英雄时召唤天外流星砸中目标；冷却期间每次命中缩短其冷却。',
        en: 'Skill hits call a meteor on that hero. More hits bring the next one sooner.',
      },
    ],
    [
      'r_k_grasp',
      {
        zh: '战斗中每 4 秒，普攻英雄附加最大生命魔伤、回复生命并永久加血。',
        en: 'Every 4s in combat, an attack on a hero hits harder, heals you and adds max HP for good.',
      },
    ],
    [
      'r_k_glacial',
      {
        zh: '每 8 秒，普攻英雄施加寒冰减速并削减其对自己造成的伤害。',
        en: 'Every 8s, an attack slows a hero, who then deals less damage to you.',
      },
    ],
    [
      'r_m_calm',
      { zh: '参与击杀回复 15% 最大法力或 10% 生命值。', en: 'Takedowns restore 15% max MP or 10% HP.' },
    ],
    [
      'r_m_legend',
      { zh: '击杀英雄/补刀永久叠加攻击速度。', en: 'Kills and last hits add attack speed for good.' },
    ],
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
        zh: '位移或脱隐后 1.5 秒内穿透 +10，伤害英雄时附带额外真实伤害。',
        en: 'For 1.5s after a dash, blink or stealth: +10 penetration, and bonus true damage to heroes.',
      },
    ],
    [
      'r_m_bounty',
      {
        zh: '首次击杀每位敌方英雄获得递增赏金。',
        en: 'Your first takedown of each enemy hero pays extra gold, more each time.',
      },
    ],
    [
      'r_m_flow',
      {
        zh: '技能命中英雄永久叠加最大法力，满层持续回蓝（不用法力则叠加生命值）。',
        en: 'Skill hits on heroes add max mana for good, then mana regen (health if you use none).',
      },
    ],
    [
      'r_m_focus',
      { zh: '高生命值时获得额外自适应攻击/法强。', en: 'Extra AD or AP while your health is high.' },
    ],
    [
      'r_m_storm',
      {
        zh: '随对局时间推移不断提供成长自适应之力。',
        en: 'AD or AP that grows as the match goes on.',
      },
    ],
    [
      'r_m_bone',
      {
        zh: '受敌方英雄伤害后，减免该英雄接下来 3 次伤害。',
        en: "After a hero hits you, that hero's next 3 hits hurt less.",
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
        zh: '提升护甲与魔抗；受到控制后短时间内获得 20% 韧性。',
        en: 'Armor and magic resist; +20% tenacity after crowd control.',
      },
    ],
    [
      'r_m_boots',
      {
        zh: '没有鞋子时，12 分钟获赠行云草履（参与击杀每次提前 45 秒）；穿鞋时移速 +10。',
        en: 'Free boots at 12:00 if you have none (-45s per takedown). Boots give +10 MS.',
      },
    ],
    [
      'r_m_biscuit',
      {
        zh: '前 5 分钟定期派送仙饼回复状态并永久提升法力/生命。',
        en: 'Three biscuits in the first 5 min restore you and add max MP or HP for good.',
      },
    ],
    [
      'r_m_insight',
      { zh: '仙术冷却缩短 5%，装备主动冷却缩短 10%。', en: 'Spells recharge 5% faster, item actives 10%.' },
    ],
  ]);

function tree(id: RuneTreeId, info: Omit<RuneTreeInfo, 'nameZh'>): [string, RuneTreeInfo] {
  return [id, { nameZh: RUNE_TREES.get(id)!.name, ...info }];
}
