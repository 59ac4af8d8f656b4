/*
 * Builds the catalog of status icons that players see and finds an icon by number or by state key.
 * Short rows grouped by category are the source; when the module loads, toEntry joins each row
 * with its short name, description and group defaults, and the result is sorted and indexed twice.
 * Lookups by key try the catalog, then aliases, then prefixes. Short names and descriptions are
 * joined by key alone, so a renamed key must change in each table that mentions it. The tables
 * that toEntry reads have to stand above the catalog.
 */
import { POTION } from '#core/catalogs/item-actives';

/**
 * The potion rows and their texts take these values from POTION, so a change there reaches the
 * icon duration and both descriptions at once.
 */
const { health, mana, durationSec: potionSec } = POTION;

/** A buff, debuff or status as shown to players. The simulation does not use it. */
export interface BuffIconEntry {
  /** Sent in snapshots, so it never changes. */
  iconId: number;
  /** Key of the buff or status that it stands for. */
  key: string;
  /**
   * Also the source of the short label when shortZh is absent: 回春丹 would show as 回春.
   */
  nameZh: string;
  nameEn: string;
  /** For small icons; readers fall back to the first two characters of `nameZh`. */
  shortZh?: string;
  /**
   * Set together with descEn or not at all, since each description holds both languages. Readers
   * must cope with entries that have neither.
   */
  descZh?: string;
  descEn?: string;
  /**
   * True for each row of a harmful group and for the ids in COMBAT_MARKS. It has the same value
   * that decides isMark.
   */
  isDebuff: boolean;
  /** Drawn above the unit, and sent in snapshots before other statuses. */
  isMark?: boolean;
  /**
   * Says which group the row stands in, not whether the state harms: daomei_unsteady is 'combat'
   * and still a debuff.
   */
  category: BuffIconCategory;
  /** Longest usual duration in seconds, used to scale the display of the remaining time. */
  maxDurationSec?: number;
  /**
   * A '#rrggbb' string: the row's own colour, or that of its group when the row has none.
   */
  color: string;
}

/**
 * A new category needs a group in CATEGORIES before the code compiles, as that table is a Record
 * over this union.
 */
export type BuffIconCategory =
  | 'objective'
  | 'combat'
  | 'as_buff'
  | 'shield'
  | 'burn'
  | 'shred'
  | 'haste'
  | 'grievous'
  | 'exhaust'
  | 'consumable'
  | 'frost'
  | 'poison';

/**
 * Unpacked by position in toEntry, so nameZh and nameEn, both strings, can be swapped without a
 * type error. Icon ids and keys must be unique over all categories, not just in their own group.
 * The types do not check this, and with a repeated one the lookup maps would keep only the later
 * entry.
 */
type Row = readonly [
  iconId: number,
  key: string,
  nameZh: string,
  nameEn: string,
  /** 0 for states that do not expire. */
  maxDurationSec: number,
  color?: string,
];

interface CategoryRows {
  /**
   * Used for rows that leave out their own colour.
   */
  color: string;
  /**
   * Can only be true or absent, and applies to the whole group. A harmful state in a helpful group
   * is named in COMBAT_MARKS instead.
   */
  isDebuff?: true;
  rows: readonly Row[];
}

/**
 * To add a state, choose an icon id that is not in use and put the row in the group that fits; its
 * position there does not matter, because the catalog is sorted by id afterwards. The numbers have
 * gaps, such as 68 to 75. Moving a row to another group can change its colour and its debuff flag.
 * The rows of the summoner spells repeat durations from SPELL_PARAMS by hand, as with 5 for ignite
 * and 2.5 for the barrier.
 */
const CATEGORIES: Readonly<Record<BuffIconCategory, CategoryRows>> = {
  objective: {
    color: '#f59e0b',
    rows: [
      [1, 'buff_red', '赤焰秘印', 'Cinder Crest', 120, '#ef4444'],
      [2, 'buff_blue', '青冥秘印', 'Azure Crest', 120, '#3b82f6'],
      [3, 'buff_baron', '九渊魔威', 'Might of the Abyss', 180, '#a855f7'],
      [4, 'buff_elder', '远古龙威', 'Elder Dragonfire', 150, '#f97316'],
      [77, 'baron_minion_aura', '魔主强化', 'Hand of Baron', 0, '#a855f7'],
      [78, 'super_minion_aura', '神兵鼓舞', "Champion's Rally", 0, '#eab308'],
      [79, 'buff_dragon_fire', '烈焰龙印', 'Flame Dragon Mark', 0, '#ef4444'],
      [80, 'buff_dragon_mountain', '山脉龙印', 'Mountain Dragon Mark', 0, '#b45309'],
      [81, 'buff_dragon_ocean', '沧海龙印', 'Ocean Dragon Mark', 0, '#0ea5e9'],
      [82, 'buff_dragon_cloud', '疾风龙印', 'Cloud Dragon Mark', 0, '#a5f3fc'],
      [83, 'buff_dragon_thunder', '雷霆龙印', 'Thunder Dragon Mark', 0, '#facc15'],
      [84, 'buff_dragon_soul', '龙魂', 'Dragon Soul', 0, '#fbbf24'],
      [101, 'buff_dragon_soul_fire', '烈焰龙魂', 'Flame Dragon Soul', 0, '#ef4444'],
      [102, 'buff_dragon_soul_mountain', '山脉龙魂', 'Mountain Dragon Soul', 0, '#b45309'],
      [103, 'buff_dragon_soul_ocean', '沧海龙魂', 'Ocean Dragon Soul', 0, '#0ea5e9'],
      [104, 'buff_dragon_soul_cloud', '疾风龙魂', 'Cloud Dragon Soul', 0, '#a5f3fc'],
      [105, 'buff_dragon_soul_thunder', '雷霆龙魂', 'Thunder Dragon Soul', 0, '#facc15'],
      [106, 'soul_ocean_regen', '沧海回潮', 'Returning Tide', 4, '#0ea5e9'],
      [145, 'pioneer_eye', '先锋之眼', 'Pioneer Eye', 240, '#c084fc'],
    ],
  },
  combat: {
    color: '#f97316',
    rows: [
      [5, 'lingfeng_p_blade', '灵锋符刃', 'Runic Edge', 6],
      [6, 'lingfeng_r1_buff', '裂空剑意', 'Skyrend Intent', 15],
      [8, 'taixuan_e_active', '太玄剑意', 'Sword of Taixuan', 5],
      [16, 'tuntian_q_stacks', '吞天积势', 'Gathering Hunger', 0],
      [22, 'chiling_q_cannon', '赤翎重炮', 'Crimson Cannon', 0],
      [27, 'yunyao_p_mark', '云遥星痕', 'Starlit Scar', 4, '#c084fc'],
      [28, 'shenqiu_p_headshot', '神丘凝弹', 'Loaded Headshot', 0],
      [29, 'xihuang_q_ready', '曦煌重锤', 'Dawnhammer', 6],
      [30, 'xuangang_e_empowered', '玄罡贯体', 'Empowered Might', 5],
      [31, 'r_k_conq', '征战', 'Campaign', 5, '#f59e0b'],
      [33, 'buff_spellblade', '咒刃', 'Spellblade', 10, '#818cf8'],
      [37, 'tuntian_q_ready', '吞天一击', 'Devouring Blow', 0],
      [40, 'tuntian_p_lifesteal', '噬血之胃', 'Bloodthirsty Maw', 0],
      [41, 'xuanzhu_p_sigil', '玄烛印记', 'Candle Sigil', 4, '#a855f7'],
      [48, 'daomei_e_blade1', '双刃之一', 'First Blade', 3],
      [49, 'daomei_unsteady', '心神不宁', 'Unsteady', 5, '#f43f5e'],
      [52, 's_cleanse_tenacity', '净化韧性', 'Cleansed Resolve', 3, '#38bdf8'],
      [109, 'wukong_p_spirit', '斗战灵气', 'Fighting Spirit', 0],
      [110, 'wukong_p_awakened', '斗战觉醒', 'Awakened Spirit', 8],
      [115, 'pk_nana_pyro_stacks', '炎灵叠层', 'Pyre Stacks', 0],
      [116, 'pk_nana_pyro_ready', '炎灵就绪', 'Pyre Ready', 10],
      [119, 'pk_jianxian_q_empower', '御剑重击', 'Windbreaker Strike', 4.5],
      [121, 'pk_jianxian_w_passive', '剑心通明', 'Dark Armor Stacks', 0],
      [122, 'pk_jianxian_e_spin', '万剑回旋', 'Wheel of Swords', 3],
      [124, 'vezore_r_possess', '幽冥附身', 'Possession', 6.5, '#a855f7'],
      [125, 'vezore_r_mark', '幽冥印记', 'Netherworld Mark', 6.5, '#a855f7'],
    ],
  },
  as_buff: {
    color: '#facc15',
    rows: [
      [7, 'taixuan_r_highlander', '太玄疾剑', 'Swift Blade of Taixuan', 7],
      [10, 'qingluan_e_strikes', '青鸾连击', 'Azure Phoenix Strikes', 4],
      [14, 'xuangang_w_haste', '玄罡疾攻', 'Relentless Might', 5],
      [15, 'sushuang_q_active', '素霜凝神', "Frost Hunter's Focus", 4],
      [21, 'chiling_q_minigun_as', '赤翎连弩', 'Crimson Volley', 3],
      [23, 'hongxiao_w_active', '虹霄追袭', 'Rainbow Pursuit', 4],
      [32, 'r_k_tempo', '疾锋', 'Quick Edge', 6],
      [46, 'daomei_p_fervor', '刀舞热忱', 'Bladedance Fervor', 6],
      [88, 'i_censer_buff', '灵香庇佑', 'Incense Blessing', 6],
      [113, 'wukong_e_as', '筋斗疾棍', 'Cloud Flurry', 4],
    ],
  },
  shield: {
    color: '#60a5fa',
    rows: [
      [9, 'taixuan_w_meditate', '太玄入定', 'Meditation', 4],
      [11, 'qingluan_w_parry', '青鸾格挡', 'Azure Parry', 1.5],
      [12, 'xihuang_w_armor', '曦煌圣甲', 'Armor of Dawn', 3],
      [17, 'tuntian_r_titan', '吞天巨躯', 'Titanic Form', 15],
      [47, 'daomei_w_guard', '刀舞守势', 'Bladedance Guard', 1.5],
      [53, 's_barrier', '屏障', 'Barrier', 2.5, '#fde047'],
      [92, 'i_lifeline_buff', '救主灵刃', 'Lifeline', 4.5],
      [93, 'i_gargoyle_fortify', '石化坚甲', 'Fortify', 1.5, '#94a3b8'],
      [117, 'pk_nana_e_shield', '炎灵护盾', 'Pyre Shield', 4],
      [120, 'pk_jianxian_w_courage', '剑胆', 'Dark Armor', 4],
      [129, 'lyra_w_ribbon', '星佑之绫', 'Celestial Ribbon', 2.5, '#99deea'],
      [130, 'lyra_r_ward', '星穹守护', 'Fates Entwined', 3, '#99deea'],
    ],
  },
  burn: {
    color: '#f97316',
    isDebuff: true,
    rows: [
      [13, 'xihuang_p_sunlight', '曦光烙印', 'Solar Brand', 3.5, '#fbbf24'],
      [26, 's_ignite_dot', '点燃', 'Ignite', 5, '#ef4444'],
      [54, 'red_burn', '赤焰灼烧', 'Cinder Burn', 3, '#ef4444'],
      [55, 'elder_burn', '远古龙火', 'Elder Burn', 3],
      [90, 'i_torment_burn', '焚魂', 'Soulburn', 3],
      [127, 'vagner_q_burn', '烈焰缠身', 'Kindle', 4],
    ],
  },
  shred: {
    color: '#f43f5e',
    isDebuff: true,
    rows: [
      [18, 'tuntian_e_shred', '吞天碎甲', 'Crushed Armor', 4],
      [58, 'i_bc_shred', '撕裂破甲', 'Sundered', 6],
      [108, 'baron_corrosion', '九渊腐蚀', 'Abyssal Corrosion', 6, '#a855f7'],
      [111, 'wukong_q_shred', '破空碎甲', 'Split Armor', 4],
      [123, 'pk_jianxian_e_shred', '剑气破甲', 'Sword-Torn Armor', 6],
    ],
  },
  haste: {
    color: '#22d3ee',
    rows: [
      [19, 'chiling_p_excited', '兴奋', 'Excited', 6],
      [20, 'sujiuli_w_ms', '九离灵步', 'Foxfire Steps', 2],
      [24, 'hongxiao_w_passive_ms', '虹霄轻身', 'Light as Rainbow', 3],
      [25, 'feilian_w_ms', '飞廉疾风', 'Feilian Gale', 3],
      [35, 'qingluan_r_ms', '青鸾逐影', 'Phoenix Chase', 3],
      [36, 'qingluan_p_ms', '青鸾破绽', 'Found Opening', 1.5],
      [42, 'xuanzhu_p_haste', '玄烛疾行', 'Candlelit Haste', 2],
      [43, 'yufu_river_haste', '顺水行舟', 'With the Current', 2],
      [44, 'yufu_q_spring', '插竿引泉', 'Rod Spring', 4],
      [45, 'yufu_q_ally_spring', '灵泉泽被', 'Shared Spring', 4],
      [50, 's_ghost', '疾跑', 'Ghost', 10],
      [51, 's_heal_ms', '治疗加速', 'Healing Rush', 1, '#22c55e'],
      [56, 'soul_cloud_ms', '疾风龙翼', 'Cloud Wings', 3],
      [59, 'i_phage_ms', '噬魂狂奔', 'Soul Chase', 2],
      [60, 'i_botrk_haste', '破军夺势', 'Stolen Momentum', 3],
      [61, 'i_ench_furor_ms', '狂怒疾行', 'Furor', 2],
      [85, 'i_msci_ms', '月刃疾行', 'Quicksilver Surge', 1.5],
      [86, 'i_youmuu_active', '鬼影疾步', 'Wraith Step', 6],
      [87, 'i_shurelya_ms', '鼓舞战歌', 'Inspiring Anthem', 4],
      [89, 'i_gale_fan_ms', '疾岚', 'Rising Gale', 3],
      [94, 'i_capt_aura', '统帅光环', "Captain's Aura", 1.5],
      [95, 'c_el_iron_trail', '钢铁步伐', 'Iron Trail', 1.5],
      [96, 'i_ench_home_ms', '归乡疾行', 'Homeward', 8],
      [107, 'crab_shrine_haste', '河道神龛', 'River Shrine', 1.2],
      [112, 'wukong_w_stealth', '翠影隐身', 'Jade Decoy', 1.5],
      [114, 'wukong_r_cyclone', '乾坤疾行', 'Whirling Haste', 3],
      [118, 'pk_jianxian_q_ms', '御剑疾行', 'Windbreaker', 4],
      [126, 'spirit_crystal_haste', '灵晶疾行', 'Crystal Haste', 5],
      [128, 'vagner_w_haste', '烈焰疾行', 'Ward and Haste', 3],
    ],
  },
  grievous: {
    color: '#dc2626',
    isDebuff: true,
    rows: [
      [34, 'i_gw_debuff', '重伤', 'Grievous Wounds', 3],
      [38, 'feilian_r_gw', '飞廉重伤', 'Feilian Wounds', 6],
    ],
  },
  exhaust: {
    color: '#f59e0b',
    isDebuff: true,
    rows: [
      [39, 's_exhaust_dmg', '虚弱', 'Exhaust', 3],
      [57, 'baron_gaze', '九渊凝视', 'Gaze of the Abyss', 6, '#a855f7'],
    ],
  },
  consumable: {
    color: '#a3e635',
    rows: [
      [62, 'consumable_hp_pot', '回春丹', 'Vitality Pill', potionSec, '#22c55e'],
      [63, 'consumable_mp_pot', '凝神露', 'Spirit Dew', potionSec, '#3b82f6'],
      [64, 'elixir_iron', '钢铁合剂', 'Elixir of Iron', 180, '#94a3b8'],
      [65, 'elixir_sorc', '巫术合剂', 'Elixir of Sorcery', 180, '#a78bfa'],
      [66, 'elixir_wrath', '愤怒合剂', 'Elixir of Wrath', 180, '#ef4444'],
      [91, 'i_doran_shield_regen', '坚守回复', 'Hold Fast', 8],
    ],
  },
  frost: {
    color: '#38bdf8',
    isDebuff: true,
    rows: [
      [67, 'glacial_debuff', '冰魄', 'Ice Soul', 2],
      [98, 'frost_stacks', '寒霜叠层', 'Frost Stacks', 6],
    ],
  },
  poison: {
    color: '#84cc16',
    isDebuff: true,
    rows: [[76, 'royale_poison', '毒瘴', 'Poison Mist', 2]],
  },
};

/** Harmful marks that are listed in a category of helpful states. */
const COMBAT_MARKS: ReadonlySet<number> = new Set([27, 41, 49, 125]);

/**
 * Labels by state key, used for shortZh. A state needs a row only when the first two characters of
 * its name do not serve, so buff_dragon_soul with the name 龙魂 has none. The labels are not unique:
 * 碎甲 stands for both tuntian_e_shred and wukong_q_shred, so they cannot identify a state. A key
 * that matches no catalog row is ignored without an error.
 */
const SHORT_NAMES: ReadonlyMap<string, string> = new Map([
  ['buff_red', '红印'],
  ['buff_blue', '蓝印'],
  ['buff_baron', '魔威'],
  ['buff_elder', '龙威'],
  ['baron_minion_aura', '龙兵'],
  ['super_minion_aura', '神兵'],
  ['buff_dragon_fire', '火龙'],
  ['buff_dragon_mountain', '山龙'],
  ['buff_dragon_ocean', '海龙'],
  ['buff_dragon_cloud', '风龙'],
  ['buff_dragon_thunder', '雷龙'],
  ['buff_dragon_soul_fire', '火魂'],
  ['buff_dragon_soul_mountain', '山魂'],
  ['buff_dragon_soul_ocean', '海魂'],
  ['buff_dragon_soul_cloud', '风魂'],
  ['buff_dragon_soul_thunder', '雷魂'],
  ['yunyao_p_mark', '星痕'],
  ['shenqiu_p_headshot', '凝弹'],
  ['tuntian_q_stacks', '积势'],
  ['chiling_q_cannon', '重炮'],
  ['xuanzhu_p_sigil', '烛印'],
  ['daomei_e_blade1', '双刃'],
  ['daomei_unsteady', '不宁'],
  ['s_cleanse_tenacity', '韧性'],
  ['wukong_p_awakened', '觉醒'],
  ['pk_nana_pyro_stacks', '炎灵'],
  ['pk_nana_pyro_ready', '就绪'],
  ['pk_jianxian_q_empower', '重击'],
  ['pk_jianxian_w_passive', '剑心'],
  ['pk_jianxian_e_spin', '剑旋'],
  ['vezore_r_possess', '附身'],
  ['vezore_r_mark', '冥印'],
  ['i_censer_buff', '灵香'],
  ['i_lifeline_buff', '救主'],
  ['i_gargoyle_fortify', '石甲'],
  ['pk_nana_e_shield', '炎盾'],
  ['pk_jianxian_w_courage', '剑胆'],
  ['lyra_w_ribbon', '星绫'],
  ['lyra_r_ward', '星穹'],
  ['xihuang_p_sunlight', '曦光'],
  ['s_ignite_dot', '点燃'],
  ['red_burn', '灼烧'],
  ['elder_burn', '龙火'],
  ['i_torment_burn', '焚魂'],
  ['vagner_q_burn', '烈焰'],
  ['tuntian_e_shred', '碎甲'],
  ['i_bc_shred', '破甲'],
  ['baron_corrosion', '腐蚀'],
  ['wukong_q_shred', '碎甲'],
  ['pk_jianxian_e_shred', '破甲'],
  ['yufu_q_spring', '引泉'],
  ['yufu_q_ally_spring', '灵泉'],
  ['i_phage_ms', '狂奔'],
  ['i_botrk_haste', '夺势'],
  ['i_youmuu_active', '鬼影'],
  ['i_shurelya_ms', '战歌'],
  ['crab_shrine_haste', '神龛'],
  ['spirit_crystal_haste', '灵晶'],
  ['i_gw_debuff', '重伤'],
  ['feilian_r_gw', '重伤'],
  ['s_exhaust_dmg', '虚弱'],
  ['baron_gaze', '凝视'],
  ['glacial_debuff', '冰魄'],
  ['frost_stacks', '寒霜'],
  ['royale_poison', '毒瘴'],
  ['buff_spellblade', '咒刃'],
]);

/**
 * Texts by state key, Chinese first and English second. Apart from the two potion texts, the
 * numbers are typed in by hand, so a change to a rule, such as the 40% of i_gw_debuff, must be
 * repeated here in both languages. A state without a row gets neither descZh nor descEn, and a key
 * that fits no catalog row has no effect.
 */
const DESCRIPTIONS: ReadonlyMap<string, readonly [zh: string, en: string]> = new Map([
  [
    'buff_red',
    [
      '普攻附带3秒真实灼烧与减速；脱战持续回复最大生命（对局后期击杀全队共享）',
      'Basic attacks apply 3s true burn & slow; out-of-combat HP regen (team-shared late in a match)',
    ],
  ],
  [
    'buff_blue',
    [
      '冷却缩减提高并持续回复法力，无法力的英雄回复生命（对局后期击杀全队共享）',
      'Cooldown reduction and steady mana regen, or health without mana (late in a match, for the whole team)',
    ],
  ],
  [
    'buff_baron',
    ['攻击力与法强提高，强化附近友方小兵', 'More AD and AP; nearby allied minions are empowered'],
  ],
  [
    'buff_elder',
    ['伤害附带龙火灼烧，并斩杀生命低于20%的敌方英雄', 'Damage burns; executes enemy heroes below 20% health'],
  ],
  [
    'baron_minion_aura',
    [
      '大龙光环强化：大幅提升小兵生命、抗性、射程与拆塔威力',
      'Empowered by Baron Aura: boosted durability, range, and siege damage',
    ],
  ],
  ['super_minion_aura', ['附近的超级兵提升小兵威力', 'A super minion nearby strengthens this minion']],
  ['buff_dragon_fire', ['每层攻击力与法强 +5%', '+5% AD and AP per stack']],
  ['buff_dragon_mountain', ['每层护甲与魔抗 +6%', '+6% armor and magic resist per stack']],
  ['buff_dragon_ocean', ['持续回复生命与法力', 'Restores health and mana over time']],
  ['buff_dragon_cloud', ['每层移动速度 +4%，脱战时更高', '+4% move speed per stack, more out of combat']],
  [
    'buff_dragon_thunder',
    ['每层攻击速度 +6%，冷却缩减 +3%', '+6% attack speed and +3% cooldown reduction per stack'],
  ],
  ['buff_dragon_soul', ['集齐龙印后获得的永久龙魂', 'A permanent soul earned with the dragon marks']],
  ['buff_dragon_soul_fire', ['伤害周期性引发爆燃', 'Your damage sets off explosions']],
  ['buff_dragon_soul_mountain', ['周期性获得护盾', 'Grants a shield again and again']],
  ['buff_dragon_soul_ocean', ['造成伤害后持续回复生命与法力', 'Dealing damage restores health and mana']],
  [
    'buff_dragon_soul_cloud',
    ['施放大招时获得疾行与护盾（40 秒冷却）', 'Your ultimate grants speed and a shield (40s cooldown)'],
  ],
  ['buff_dragon_soul_thunder', ['伤害周期性引发连锁闪电', 'Your damage sets off chain lightning']],
  ['r_k_conq', ['叠加适应之力，叠满后获得全能吸血', 'Stacks adaptive force; omnivamp at full stacks']],
  [
    'r_k_tempo',
    ['叠加攻击速度，叠满后提高攻速上限与射程', 'Stacks attack speed; higher cap and range at full stacks'],
  ],
  ['buff_spellblade', ['下一次普攻附加咒刃伤害', 'Your next attack deals spellblade damage']],
  ['s_cleanse_tenacity', ['韧性 +65%', '+65% tenacity']],
  ['s_barrier', ['护盾吸收一切伤害', 'A shield that absorbs all damage']],
  ['s_ghost', ['无视单位碰撞，移动速度提高', 'Passes through units and moves faster']],
  ['s_heal_ms', ['移动速度 +30%', '+30% move speed']],
  ['s_ignite_dot', ['持续受到真实伤害，治疗效果降低50%', 'Takes true damage; healing is cut by 50%']],
  ['s_exhaust_dmg', ['减速40%，造成的伤害降低35%', 'Slowed by 40%, deals 35% less damage']],
  ['red_burn', ['持续受到真实灼烧伤害', 'Burns for true damage']],
  ['elder_burn', ['持续受到龙火灼烧', 'Burns with elder dragonfire']],
  ['i_torment_burn', ['每秒受到2%最大生命的魔法伤害', 'Takes 2% of maximum health as magic damage a second']],
  ['i_bc_shred', ['每层护甲降低5%', '-5% armor per stack']],
  ['i_gw_debuff', ['受到的治疗降低40%', 'Healing received is cut by 40%']],
  ['baron_corrosion', ['每层护甲与魔抗 -2', '-2 armor and magic resist per stack']],
  ['baron_gaze', ['对九渊大龙造成的伤害减半', 'Deals half damage to the Abyssal Dragon']],
  ['i_lifeline_buff', ['救主灵刃已触发', 'The lifeline has fired']],
  ['i_gargoyle_fortify', ['每层护甲与魔抗 +5%', '+5% armor and magic resist per stack']],
  ['i_censer_buff', ['攻击速度 +25%，普攻附加20魔法伤害', '+25% attack speed, attacks deal 20 magic damage']],
  ['i_botrk_haste', ['移动速度 +30%', '+30% move speed']],
  ['i_msci_ms', ['移动速度 +50%，无视单位碰撞', '+50% move speed, passes through units']],
  ['i_youmuu_active', ['移动速度 +20%，无视单位碰撞', '+20% move speed, passes through units']],
  ['i_shurelya_ms', ['移动速度 +30%', '+30% move speed']],
  ['i_gale_fan_ms', ['每层攻击速度 +4%，移动速度 +1.5%', '+4% attack speed and +1.5% move speed per stack']],
  [
    'consumable_hp_pot',
    [`${potionSec}秒内回复${health}生命`, `Restores ${health} health over ${potionSec}s`],
  ],
  ['consumable_mp_pot', [`${potionSec}秒内回复${mana}法力`, `Restores ${mana} mana over ${potionSec}s`]],
  [
    'elixir_iron',
    ['生命 +300，韧性 +25%，附近友军加速', '+300 health, +25% tenacity, allies nearby run faster'],
  ],
  ['elixir_sorc', ['法强 +50，伤害附带25真实伤害', '+50 AP, damage carries 25 true damage']],
  ['elixir_wrath', ['攻击力 +30，物理伤害回复生命', '+30 AD, physical damage heals']],
  ['i_doran_shield_regen', ['每秒回复5生命', 'Restores 5 health a second']],
  ['glacial_debuff', ['对施加者造成的伤害降低10%', 'Deals 10% less damage to the hero who chilled it']],
  ['frost_stacks', ['叠满后被冻结', 'Freezes at full stacks']],
  ['royale_poison', ['身处毒圈，持续损失生命', 'Outside the ring, losing health']],
  ['crab_shrine_haste', ['移动速度 +30%', '+30% move speed']],
  ['pioneer_eye', ['按插眼键召唤攻城先锋', 'Your ward button summons the Siege Pioneer']],
]);

/** Every icon, by rising icon id. */
export const BUFF_ICON_CATALOG: readonly BuffIconEntry[] = (
  Object.entries(CATEGORIES) as [BuffIconCategory, CategoryRows][]
)
  .flatMap(([category, group]) => group.rows.map((row) => toEntry(category, group, row)))
  .sort((a, b) => a.iconId - b.iconId);

/**
 * Built from the finished catalog, so exact keys need no second list. Holds the number rather than
 * the entry, since buffKeyToIconId returns numbers.
 */
const BY_KEY: ReadonlyMap<string, number> = new Map(
  BUFF_ICON_CATALOG.map((entry) => [entry.key, entry.iconId]),
);
/**
 * Needed because an icon id is not a position in the catalog: the ids start at 1 and have gaps.
 */
const BY_ICON_ID: ReadonlyMap<number, BuffIconEntry> = new Map(
  BUFF_ICON_CATALOG.map((entry) => [entry.iconId, entry]),
);

/**
 * Returns the shared catalog entry, not a copy, so callers must not change it. Pairs with
 * buffKeyToIconId: 'red_burn' gives 54, and 54 gives the entry of that burn.
 */
export function getBuffIcon(iconId: number): BuffIconEntry | undefined {
  // A number without an icon, such as 0 or 70, gives undefined.
  return BY_ICON_ID.get(iconId);
}

/** The icon of a buff or status key; undefined for states that players do not see. */
export function buffKeyToIconId(key: string): number | undefined {
  // Exact keys come first, so a catalog key wins over an alias and over a prefix. 'red_burn' gives
  // 54 at once, and 'lingfeng_r_windslash' gives 6 through the aliases. The alias and prefix
  // tables are read only during a call, so they may stand after this function, but a call that
  // needs them before their lines have run would throw.
  const known = BY_KEY.get(key) ?? KEY_ALIASES.get(key);
  // Compares with undefined so that the test would hold for an icon id of 0 as well.
  if (known !== undefined) return known;
  // Keys left here may name their source: 'red_burn_12' starts with 'red_burn_' and gives 54. No
  // prefix begins with another one, so the order of the list does not matter; a new prefix that
  // breaks this would need the longer one first.
  for (const [prefix, iconId] of KEY_PREFIXES) {
    // The true sight that Ignite grants has a similar key but is not its burn.
    if (key.startsWith(prefix) && !key.startsWith('s_ignite_ts_')) return iconId;
  }
  // Reached by keys that no table knows and by a key such as 's_ignite_ts_7', which matches the
  // ignite prefix but is turned away by the second test. Callers have to treat the result as a
  // state without an icon.
  return undefined;
}

/** States that use the icon of another key. */
const KEY_ALIASES: ReadonlyMap<string, number> = new Map([
  ['lingfeng_p_runic_blade', 5],
  ['lingfeng_r_windslash', 6],
  ['sushuang_q_focus', 15],
  ['yufu_p_river_ms', 43],
  ['yufu_q_regen', 44],
  ['wukong_jade_q_shred', 111],
  ['wukong_jade_e_as', 113],
  ['wukong_jade_r_haste', 114],
]);

/** Keys that are followed by the id of their source. */
const KEY_PREFIXES: readonly (readonly [string, number])[] = [
  ['yunyao_p_mark_', 27],
  ['xuanzhu_p_sigil_', 41],
  ['s_ignite_', 26],
  ['red_burn_', 54],
  ['elder_burn_', 55],
  ['glacial_debuff_', 67],
  ['vagner_q_burn_', 127],
];

/**
 * Runs once per row while the module loads. The declaration is hoisted, but COMBAT_MARKS,
 * SHORT_NAMES and DESCRIPTIONS are constants, so they must be filled before BUFF_ICON_CATALOG is
 * built.
 */
function toEntry(
  category: BuffIconCategory,
  group: CategoryRows,
  [iconId, key, nameZh, nameEn, maxDurationSec, color]: Row,
): BuffIconEntry {
  // Frost is a harmful group, so frost_stacks is a mark. Combat is not, so r_k_conq with id 31 is
  // no mark, while vezore_r_mark with id 125 becomes one through COMBAT_MARKS.
  const isMark = group.isDebuff === true || COMBAT_MARKS.has(iconId);
  const shortZh = SHORT_NAMES.get(key);
  const description = DESCRIPTIONS.get(key);
  // Optional parts are spread in only when they exist, as spreading false or undefined adds
  // nothing; the property is then absent, not set to undefined. lingfeng_p_blade has a duration of
  // 6 and no text, so it gets maxDurationSec, neither description, and the combat colour #f97316.
  // buff_dragon_fire has a duration of 0, so maxDurationSec is left out, and it keeps its own
  // colour #ef4444.
  return {
    iconId,
    key,
    nameZh,
    nameEn,
    ...(shortZh !== undefined && { shortZh }),
    ...(description && { descZh: description[0], descEn: description[1] }),
    isDebuff: isMark,
    ...(isMark && { isMark }),
    category,
    ...(maxDurationSec > 0 && { maxDurationSec }),
    color: color ?? group.color,
  };
}
