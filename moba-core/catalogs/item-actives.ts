/*
 * Gives the display texts, use conditions and cooldown groups of the actives that items can carry.
 * The records stand in a private list, which is turned into a read-only map by active id once,
 * while the module loads; other code reaches them through that map or through the group lookup. No
 * effect is carried out here, so a changed number has to be written into the texts of both
 * languages by hand. The potion texts are the exception: they are filled in from the shared
 * constant, which must therefore be declared before the list.
 */
import type { ItemActiveInfo } from '#core/model/items';

/** What a potion restores, and in how long. Its texts tell it, the item rules use it. */
export const POTION = { health: 120, mana: 100, durationSec: 15 } as const;

/**
 * Each id must be unique, because a later record with the same id would silently replace the
 * earlier one in the map. Records that share a uniqueGroup, such as act_qss with act_msci or
 * act_cleave with act_hydra, form one cooldown group. For records with a group, the catalog test
 * looks for the item's cooldown, range and radius as separate numbers in both texts: "90s" is
 * found as 90, but "90." at the end of a sentence is not. Wards, potions, elixirs and trinkets
 * have no uniqueGroup, so that check skips them.
 */
const ACTIVES: readonly ItemActiveInfo[] = [
  {
    id: 'act_stasis',
    uniqueGroup: 'act_stasis',
    nameZh: '乾坤定格',
    nameEn: 'Stasis Mirror',
    descZh:
      '凝滞 2.5 秒：不可选取且免疫一切伤害与控制（期间不可行动，暂停已有持续伤害，打断自身引导），120 秒冷却。',
    descEn: 'Enter 2.5s Stasis: untargetable & invulnerable (inactionable, pauses DoTs), 120s CD.',
    usableWhileCc: 'stasis',
  },
  {
    id: 'act_qss',
    uniqueGroup: 'act_qss',
    nameZh: '水银解厄',
    nameEn: 'Quicksilver',
    descZh: '立即解除自身所有控制与压制效果（受控及压制中可用，不解除击飞），90 秒冷却。',
    descEn:
      'Immediately cleanses all CC including suppression, but not knock-ups (usable while CCd), 90s CD.',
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
      'Cleanses all CC including suppression, but not knock-ups, and grants +50% Move Speed + ghosting for 1.5s, 90s CD.',
    usableWhileCc: 'qss',
  },
  {
    id: 'act_rand',
    uniqueGroup: 'act_rand',
    nameZh: '镇岳寒潮',
    nameEn: 'Humility Wave',
    descZh: '释放寒波减速周围 500 码内所有敌方单位 70% 移速持续 2 秒，90 秒冷却。',
    descEn: 'Slows all enemies within 500 range by 70% for 2s, 90s CD.',
  },
  {
    id: 'act_botrk',
    uniqueGroup: 'act_botrk',
    nameZh: '破军夺势',
    nameEn: 'Siphon Drain',
    descZh:
      '对 600 码内目标敌方英雄造成 10% 目标最大生命（最低 100）魔法伤害并等额回复自身生命，同时偷取 30% 移速持续 3 秒，90 秒冷却。',
    descEn:
      'Deals 10% target Max HP (min 100) magic damage to an enemy hero within 600, heals for the same amount, and steals 30% MS for 3s (90s CD).',
  },
  {
    id: 'act_cleave',
    uniqueGroup: 'act_cleave',
    nameZh: '新月横斩',
    nameEn: 'Crescent',
    descZh: '横扫周围 400 码内所有敌方单位造成 75% 总攻击力物理伤害，10 秒冷却。',
    descEn: 'Deals 75% Total AD physical damage to enemies within 400 range, 10s CD.',
  },
  {
    id: 'act_hydra',
    uniqueGroup: 'act_cleave',
    nameZh: '血月狂斩',
    nameEn: 'Ravenous Crescent',
    descZh: '横扫周围 450 码内所有敌方单位造成 80% 总攻击力物理伤害，并享受 100% 生命偷取效果，10 秒冷却。',
    descEn:
      'Deals 80% Total AD physical damage to enemies within 450 with 100% Lifesteal efficiency, 10s CD.',
  },
  {
    id: 'act_youmuu',
    uniqueGroup: 'act_youmuu',
    nameZh: '鬼影疾步',
    nameEn: 'Wraith Step',
    descZh: '6 秒内获得 +20% 移动速度并无视单位碰撞，45 秒冷却。',
    descEn: 'Grants +20% Move Speed and ghosting for 6s, 45s CD.',
  },
  {
    id: 'act_protobelt',
    uniqueGroup: 'act_protobelt',
    nameZh: '雷火突进',
    nameEn: 'Supersonic Surge',
    descZh:
      '朝目标方向突进 300 码（不可穿墙）并扇形释放 7 道灵火箭矢，命中敌人造成 100+10% 法强 魔法伤害并减速 25% 1 秒，40 秒冷却。',
    descEn:
      'Dash 300u toward target point firing a fan of 7 bolts dealing 100+10% AP magic dmg & 25% slow for 1s (40s CD).',
  },
  {
    id: 'act_gargoyle',
    uniqueGroup: 'act_gargoyle',
    nameZh: '巨灵化盾',
    nameEn: 'Monolith Shield',
    descZh: '获得 100+90% 额外生命的强力通用护盾持续 2.5 秒，90 秒冷却。',
    descEn: 'Gain a universal shield of 100 + 90% Bonus HP for 2.5s, 90s CD.',
  },
  {
    id: 'act_locket',
    uniqueGroup: 'act_locket',
    nameZh: '炽阳虔诚',
    nameEn: 'Devotion Shield',
    descZh: '为自身与 850 码内所有友方英雄施加 200+10×等级 通用护盾持续 2.5 秒，90 秒冷却。',
    descEn: 'Shields self and allied heroes within 850 for 200+10*Lv for 2.5s, 90s CD.',
  },
  {
    id: 'act_shurelya',
    uniqueGroup: 'act_shurelya',
    nameZh: '鼓舞战歌',
    nameEn: 'Inspiring Anthem',
    descZh: '令自身与 1000 码内所有友方英雄获得 +30% 移动速度持续 4 秒，75 秒冷却。',
    descEn: 'Grants self and allied heroes within 1000 +30% Move Speed for 4s, 75s CD.',
  },
  {
    id: 'act_redemption',
    uniqueGroup: 'act_redemption',
    nameZh: '普渡天光',
    nameEn: 'Celestial Intervention',
    descZh:
      '在 5500 码内召唤天光（阵亡时亦可施放！），2.5 秒后为 550 码内友军回复 200+15×等级 生命，并对敌方英雄造成 10% 最大生命真实伤害，90 秒冷却。',
    descEn:
      'Call down light within 5500 (usable while dead!): after 2.5s heals allies in 550r for 200+15*Lv and deals 10% Max HP true dmg to enemy heroes (90s CD).',
    usableWhileDead: true,
  },
  {
    id: 'act_mikael',
    uniqueGroup: 'act_mikael',
    nameZh: '净灵清音',
    nameEn: 'Purify Chime',
    descZh: '解除 650 码内目标友方英雄（或自身）的控制效果并回复 100+10×等级 生命，120 秒冷却。',
    descEn: 'Cleanses CC from target allied hero (or self) within 650 and heals 100+10*Lv HP, 120s CD.',
  },
  {
    id: 'act_sup_ward',
    nameZh: '曜岚布眼',
    nameEn: 'Place Stealth Ward',
    descZh: '消耗 1 层充能在 600 码内放置隐形守卫（观星 180s / 曜岚 210s），回泉自动补满充能。',
    descEn: 'Consume 1 charge to place a Stealth Ward within 600 (refills in fountain).',
  },
  {
    id: 'act_hp_pot',
    nameZh: '服丹回春',
    nameEn: 'Drink Vitality Pill',
    descZh: `消耗 1 枚：${POTION.durationSec} 秒内回复 ${POTION.health} 点生命值（最多叠放 5 枚，受伤不中断）。`,
    descEn: `Restores ${POTION.health} HP over ${POTION.durationSec}s (stacks up to 5).`,
  },
  {
    id: 'act_mp_pot',
    nameZh: '饮露凝神',
    nameEn: 'Drink Spirit Dew',
    descZh: `消耗 1 瓶：${POTION.durationSec} 秒内回复 ${POTION.mana} 点法力值（最多叠放 5 瓶，无法力英雄不可用）。`,
    descEn: `Restores ${POTION.mana} Mana over ${POTION.durationSec}s (stacks up to 5, Mana heroes only).`,
  },
  {
    id: 'act_el_iron',
    nameZh: '玄铁护体',
    nameEn: 'Iron Elixir',
    descZh:
      '180 秒内：+300 生命、+25% 韧性，周围 600 码内友军获得 +15% 移动速度路径增益（满格购买自动饮用）。',
    descEn:
      '180s: +300 HP, +25% Tenacity, +15% MS trail aura for allies within 600 (auto-drinks if bag full).',
  },
  {
    id: 'act_el_sorc',
    nameZh: '灵犀灌顶',
    nameEn: 'Arcane Elixir',
    descZh:
      '180 秒内：+50 法强、+15 法力回复/5s，对敌方英雄（5s 内置冷却）与防御塔造成伤害附带 25 点真实伤害（满格购买自动饮用）。',
    descEn:
      '180s: +50 AP, +15 MP/5s, +25 bonus true damage vs heroes (5s ICD) and turrets (auto-drinks if bag full).',
  },
  {
    id: 'act_el_wrath',
    nameZh: '狂血沸腾',
    nameEn: 'Wrath Elixir',
    descZh:
      '180 秒内：+30 攻击力、对敌方英雄造成物理伤害回复 15% 生命；参与英雄击杀延长持续时间 30 秒（满格购买自动饮用）。',
    descEn:
      '180s: +30 AD, heal for 15% physical dmg vs heroes; takedowns extend duration by 30s (auto-drinks if bag full).',
  },
  {
    id: 'act_ward_stealth',
    nameZh: '布设隐形守卫',
    nameEn: 'Stealth Ward',
    descZh: '放置持续 180 秒的隐形守卫（视野 900，3 血，2 秒后隐身，地图上限 3 枚）。',
    descEn: 'Places a 180s Stealth Ward (900 vision, 3 HP, stealths in 2s, cap 3).',
  },
  {
    id: 'act_ward_control',
    nameZh: '布设控制守卫',
    nameEn: 'Control Ward',
    descZh: '放置永久显形控制守卫（4 血，单人上限 1），提供 900 真实视野并揭露/禁用敌方隐形守卫与陷阱。',
    descEn:
      'Places a permanent 4-HP True Sight Control Ward (cap 1) revealing & disabling stealth wards and traps.',
  },
  {
    id: 'act_trinket_yellow',
    nameZh: '守望插眼',
    nameEn: 'Warding Trinket',
    descZh: '免费饰品：充能上限 2 层（120~90s 充能），放置持续 90~120 秒的隐形守卫。',
    descEn: 'Free Trinket: up to 2 charges (120-90s), places 90-120s Stealth Wards.',
  },
  {
    id: 'act_trinket_red',
    nameZh: '破幻扫描',
    nameEn: 'Oracle Sweeper',
    descZh:
      '免费饰品（Lv.1 可切换）：开启 6 秒随身 800 码扫描雷达，显形并禁用敌方守卫/陷阱并探测隐身（90~60s CD）。',
    descEn:
      'Free Sweeper (Lv.1+): 6s 800-radius moving scanner revealing & disabling wards/traps (90-60s CD).',
  },
  {
    id: 'act_trinket_blue',
    nameZh: '天眼远视',
    nameEn: 'Farsight Ward',
    descZh: '免费饰品（Lv.9 可切换）：4000 码超远距放置 1 血永久显形天眼守卫（不占隐形眼上限，99s CD）。',
    descEn: 'Free Farsight (Lv.9+): 4000-range permanent 1-HP visible ward illuminating fog (99s CD).',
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
  // Every input gives a usable key: act_hydra gives act_cleave, while act_hp_pot has no group and
  // gives its own id. An id that is not in the map also comes back unchanged instead of failing,
  // so two different unknown ids do not appear to share a group. To find out whether two actives
  // belong together, compare the results for both and not their uniqueGroup fields, since two
  // records without a group both have undefined there and would look equal.
  return ITEM_ACTIVES.get(activeId)?.uniqueGroup ?? activeId;
}
