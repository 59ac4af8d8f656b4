/*
 * Describes the actives of items for display and for the rules on when they may be used and which
 * of them share a cooldown. The private array is the single source, and the exported map indexes
 * it by active id at load time. The group lookup reads that map and falls back to the id itself,
 * so it has an answer for every string. The effects are not carried out here: damage, durations
 * and cooldowns appear only inside the descriptions, as text.
 */
import type { ItemActiveInfo } from '#core/model/items';

/**
 * Numbers in the descriptions are plain text in two languages, so a balance change means editing
 * both by hand along with the code that applies the effect. Ids must be unique, since the map
 * built from this array keeps only the last entry of a repeated id. A uniqueGroup is named after
 * the id of one of its members: act_msci joins act_qss, and act_hydra joins act_cleave. The wards,
 * potions, elixirs and trinkets have no group. The usableWhile flags are exceptions that an entry
 * must state; where they are absent, the property is undefined.
 */
const ACTIVES: readonly ItemActiveInfo[] = [
  {
    id: 'act_stasis',
    uniqueGroup: 'act_stasis',
    nameZh: '乾坤定格',
    nameEn: 'Stasis Mirror',
    descZh:
      '凝滞 2.5 秒：不可选取且免疫一切伤害与控制（期间不可行动，暂停已有持续伤害，打断自身引导），120 秒冷却。',
    descEn: "Enter stasis for 2.5s: nothing can touch you, and you can't act. 120s cooldown.",
    usableWhileCc: 'stasis',
  },
  {
    id: 'act_qss',
    uniqueGroup: 'act_qss',
    nameZh: '水银解厄',
    nameEn: 'Quicksilver',
    descZh: '立即解除自身所有控制与压制效果（受控及压制中可用，不解除击飞），90 秒冷却。',
    descEn:
      'Frees you from all control except knock-ups. Works while you are controlled, even suppressed. 90s cooldown.',
    usableWhileCc: 'qss',
  },
  {
    id: 'act_msci',
    uniqueGroup: 'act_qss',
    nameZh: '月刃解厄',
    nameEn: 'Quicksilver Surge',
    descZh:
      '立即解除自身所有控制与压制效果（不解除击飞），并在 1.5 秒内获得 +50% 移动速度与无视单位碰撞，90 秒冷却。',
    descEn:
      'Frees you from all control except knock-ups, then +50% move speed for 1.5s, through units too. 90s cooldown.',
    usableWhileCc: 'qss',
  },
  {
    id: 'act_rand',
    uniqueGroup: 'act_rand',
    nameZh: '镇岳寒潮',
    nameEn: 'Humility Wave',
    descZh: '释放寒波减速周围 500 码内所有敌方单位 70% 移速持续 2 秒，90 秒冷却。',
    descEn: 'Slows enemies within 500 by 70% for 2s. 90s cooldown.',
  },
  {
    id: 'act_botrk',
    uniqueGroup: 'act_botrk',
    nameZh: '破军夺势',
    nameEn: 'Siphon Drain',
    descZh:
      '对 600 码内目标敌方英雄造成 10% 目标最大生命（最低 100）魔法伤害并等额回复自身生命，同时偷取 30% 移速持续 3 秒，90 秒冷却。',
    descEn:
      'Deals 10% of maximum health (at least 100) as magic damage to an enemy hero within 600, heals you for as much, and steals 30% move speed for 3s. 90s cooldown.',
  },
  {
    id: 'act_cleave',
    uniqueGroup: 'act_cleave',
    nameZh: '新月横斩',
    nameEn: 'Crescent',
    descZh: '横扫周围 400 码内所有敌方单位造成 75% 总攻击力物理伤害，10 秒冷却。',
    descEn: 'Deals 75% AD physical damage to enemies within 400 of you. 10s cooldown.',
  },
  {
    id: 'act_hydra',
    uniqueGroup: 'act_cleave',
    nameZh: '血月狂斩',
    nameEn: 'Ravenous Crescent',
    descZh: '横扫周围 450 码内所有敌方单位造成 80% 总攻击力物理伤害，并享受 100% 生命偷取效果，10 秒冷却。',
    descEn:
      'Deals 80% AD physical damage to enemies within 450 of you, with all your life steal. 10s cooldown.',
  },
  {
    id: 'act_youmuu',
    uniqueGroup: 'act_youmuu',
    nameZh: '鬼影疾步',
    nameEn: 'Wraith Step',
    descZh: '6 秒内获得 +20% 移动速度并无视单位碰撞，45 秒冷却。',
    descEn: '+20% move speed for 6s, through units too. 45s cooldown.',
  },
  {
    id: 'act_protobelt',
    uniqueGroup: 'act_protobelt',
    nameZh: '雷火突进',
    nameEn: 'Supersonic Surge',
    descZh:
      '朝目标方向突进 300 码（不可穿墙）并扇形释放 7 道灵火箭矢，命中敌人造成 100+10% 法强 魔法伤害并减速 25% 1 秒，40 秒冷却。',
    descEn:
      'Dash 300, but not through walls, and loose a fan of 7 bolts: 100 + 10% AP magic damage and a 25% slow for 1s. 40s cooldown.',
  },
  {
    id: 'act_gargoyle',
    uniqueGroup: 'act_gargoyle',
    nameZh: '巨灵化盾',
    nameEn: 'Monolith Shield',
    descZh: '获得 100+90% 额外生命的强力通用护盾持续 2.5 秒，90 秒冷却。',
    descEn: 'Gain a shield of 100 + 90% bonus health for 2.5s. 90s cooldown.',
  },
  {
    id: 'act_locket',
    uniqueGroup: 'act_locket',
    nameZh: '炽阳虔诚',
    nameEn: 'Devotion Shield',
    descZh: '为自身与 850 码内所有友方英雄施加 200+10×等级 通用护盾持续 2.5 秒，90 秒冷却。',
    descEn: 'Gives you and allied heroes within 850 a shield of 200 + 10×level for 2.5s. 90s cooldown.',
  },
  {
    id: 'act_shurelya',
    uniqueGroup: 'act_shurelya',
    nameZh: '鼓舞战歌',
    nameEn: 'Inspiring Anthem',
    descZh: '令自身与 1000 码内所有友方英雄获得 +30% 移动速度持续 4 秒，75 秒冷却。',
    descEn: 'Gives you and allied heroes within 1000 +30% move speed for 4s. 75s cooldown.',
  },
  {
    id: 'act_redemption',
    uniqueGroup: 'act_redemption',
    nameZh: '普渡天光',
    nameEn: 'Celestial Intervention',
    descZh:
      '在 5500 码内召唤天光（阵亡时亦可施放！），2.5 秒后为 550 码内友军回复 200+15×等级 生命，并对敌方英雄造成 10% 最大生命真实伤害，90 秒冷却。',
    descEn:
      'Calls down light within 5500, even while you are dead. After 2.5s it heals allies within 550 for 200 + 15×level, and deals 10% of maximum health as true damage to enemy heroes. 90s cooldown.',
    usableWhileDead: true,
  },
  {
    id: 'act_mikael',
    uniqueGroup: 'act_mikael',
    nameZh: '净灵清音',
    nameEn: 'Purify Chime',
    descZh: '解除 650 码内目标友方英雄（或自身）的控制效果并回复 100+10×等级 生命，120 秒冷却。',
    descEn:
      'Frees an allied hero within 650, or yourself, from control and heals 100 + 10×level. 120s cooldown.',
  },
  {
    id: 'act_sup_ward',
    nameZh: '曜岚布眼',
    nameEn: 'Place Stealth Ward',
    descZh: '消耗 1 层充能在 600 码内放置隐形守卫（观星 180s / 曜岚 210s），回泉自动补满充能。',
    descEn: 'Places a stealth ward within 600 for one charge. The fountain refills them.',
  },
  {
    id: 'act_hp_pot',
    nameZh: '服丹回春',
    nameEn: 'Drink Vitality Pill',
    descZh: '消耗 1 枚：15 秒内回复 120 点生命值（最多叠放 5 枚，受伤不中断）。',
    descEn: 'Restores 120 health over 15s. You can carry 5.',
  },
  {
    id: 'act_mp_pot',
    nameZh: '饮露凝神',
    nameEn: 'Drink Spirit Dew',
    descZh: '消耗 1 瓶：15 秒内回复 100 点法力值（最多叠放 5 瓶，无法力英雄不可用）。',
    descEn: 'Restores 100 mana over 15s. You can carry 5. Only for heroes who use mana.',
  },
  {
    id: 'act_el_iron',
    nameZh: '玄铁护体',
    nameEn: 'Iron Elixir',
    descZh:
      '180 秒内（阵亡或改饮其他合剂即失效）：+300 生命、+25% 韧性，周围 600 码内友军获得 +15% 移动速度路径增益（满格购买自动饮用）。',
    descEn:
      'For 180s, until you die or drink another elixir: +300 health, +25% tenacity, and +15% move speed for allies within 600. Drunk at once if your bag is full.',
  },
  {
    id: 'act_el_sorc',
    nameZh: '灵犀灌顶',
    nameEn: 'Arcane Elixir',
    descZh:
      '180 秒内（阵亡或改饮其他合剂即失效）：+50 法强、+15 法力回复/5s，对敌方英雄（5s 内置冷却）与防御塔造成伤害附带 25 点真实伤害（满格购买自动饮用）。',
    descEn:
      'For 180s, until you die or drink another elixir: +50 AP, +15 mana every 5s, and 25 true damage with hits on turrets and, once in 5s, on heroes. Drunk at once if your bag is full.',
  },
  {
    id: 'act_el_wrath',
    nameZh: '狂血沸腾',
    nameEn: 'Wrath Elixir',
    descZh:
      '180 秒内（阵亡或改饮其他合剂即失效）：+30 攻击力、对敌方英雄造成物理伤害回复 15% 生命；参与英雄击杀延长持续时间 30 秒（满格购买自动饮用）。',
    descEn:
      'For 180s, until you die or drink another elixir: +30 AD, and physical damage to heroes heals you for 15% of it. Takedowns add 30s. Drunk at once if your bag is full.',
  },
  {
    id: 'act_ward_stealth',
    nameZh: '布设隐形守卫',
    nameEn: 'Stealth Ward',
    descZh: '放置持续 180 秒的隐形守卫（视野 900，3 血，2 秒后隐身，地图上限 3 枚）。',
    descEn: 'Places a ward that hides after 2s and lasts 180s. It has 3 HP and sees 900 far. You can have 3.',
  },
  {
    id: 'act_ward_control',
    nameZh: '布设控制守卫',
    nameEn: 'Control Ward',
    descZh: '放置永久显形控制守卫（4 血，单人上限 1），提供 900 真实视野并揭露/禁用敌方隐形守卫与陷阱。',
    descEn:
      'Places a ward that stays until it is broken (4 HP). Within 900, it shows invisible enemies and disables their stealth wards. You can have 1.',
  },
  {
    id: 'act_trinket_yellow',
    nameZh: '守望插眼',
    nameEn: 'Warding Trinket',
    descZh: '免费饰品：充能上限 2 层（120~90s 充能），放置持续 90~120 秒的隐形守卫。',
    descEn: 'Free: places a stealth ward for 90 to 120s. Holds 2 charges; one returns every 120 to 90s.',
  },
  {
    id: 'act_trinket_red',
    nameZh: '破幻扫描',
    nameEn: 'Oracle Sweeper',
    descZh:
      '免费饰品（Lv.1 可切换）：开启 6 秒随身 800 码扫描雷达，显形并禁用敌方守卫/陷阱并探测隐身（90~60s CD）。',
    descEn:
      'Free: for 6s, shows hidden enemies and disables their wards within 800 of you. 90 to 60s cooldown.',
  },
  {
    id: 'act_trinket_blue',
    nameZh: '天眼远视',
    nameEn: 'Farsight Ward',
    descZh: '免费饰品（Lv.9 可切换）：4000 码超远距放置 1 血永久显形天眼守卫（不占隐形眼上限，99s CD）。',
    descEn:
      'Free from level 9: places a ward up to 4000 away, in plain sight, that stays until it is broken (1 HP). 99s cooldown.',
  },
];

/** Names, descriptions and cooldown groups of the item actives, by active id. */
export const ITEM_ACTIVES: ReadonlyMap<string, ItemActiveInfo> = new Map(
  ACTIVES.map((active) => [active.id, active]),
);

/**
 * When an item is built from another one with an active of the same group, a running cooldown carries over.
 */
export function getItemActiveGroup(activeId: string): string {
  // Three cases end here. An active in a shared group gives the name of that group: act_hydra and
  // act_cleave both give act_cleave, so they compare as equal. An active without a group, such as
  // act_hp_pot, stands for itself and matches no other one. An unknown id also comes back
  // unchanged, which means that a mistyped id raises no error and simply forms a group of its own.
  // The result is therefore a plain string to compare, and no proof that the active exists.
  return ITEM_ACTIVES.get(activeId)?.uniqueGroup ?? activeId;
}
