import { ITEM_PASSIVES } from '#core/catalogs/item-passives';

/** Chinese name of a rune, or its id. */
export function getRuneName(runeId: string): string {
  return RUNE_NAMES_ZH.get(runeId) ?? runeId;
}

/** Chinese name of a buff in stat explanations, or its key. */
export function getBuffDisplayName(buffKey: string): string {
  return BUFF_DISPLAY_NAMES.get(NAMED_LIKE.get(buffKey) ?? buffKey) ?? `Buff·${buffKey}`;
}

/** Chinese name of an item passive, or its id. */
export function getItemPassiveName(passiveId: string): string {
  return ITEM_PASSIVES.get(passiveId)?.nameZh ?? passiveId;
}

/** Name of the training ground's dummies; snapshots do not carry names. */
export const TRAINING_DUMMY_NAME = '演武木桩';

/** Rune names, by rune id. */
export const RUNE_NAMES_ZH: ReadonlyMap<string, string> = new Map([
  ['r_k_tempo', '疾锋'],
  ['r_k_conq', '征战'],
  ['r_k_shock', '雷殛'],
  ['r_k_soul', '摄魂'],
  ['r_k_aery', '灵鹤'],
  ['r_k_comet', '流星'],
  ['r_k_grasp', '不灭守'],
  ['r_k_glacial', '冰魄'],
  ['r_m_calm', '气定神闲'],
  ['r_m_legend', '传说·迅锋'],
  ['r_m_coup', '斩杀'],
  ['r_m_triumph', '凯旋'],
  ['r_m_taste', '饮血·丹'],
  ['r_m_eye', '夺目'],
  ['r_m_impact', '蚀骨'],
  ['r_m_bounty', '猎手·赏金'],
  ['r_m_flow', '灵泉'],
  ['r_m_focus', '专注'],
  ['r_m_storm', '积云'],
  ['r_m_bone', '骨甲'],
  ['r_m_grow', '蔓生'],
  ['r_m_revive', '回春'],
  ['r_m_flinch', '坚韧'],
  ['r_m_boots', '踏云'],
  ['r_m_biscuit', '仙饼'],
  ['r_m_insight', '天机'],
]);

/**
 * Names of summoner spells in damage traces. The names shown in the spell picker are in the spell catalog.
 */
export const SUMMONER_SPELL_TRACE_NAMES: ReadonlyMap<string, string> = new Map([
  ['s_flash', '瞬身'],
  ['s_ignite', '焚天'],
  ['s_tp', '御剑传送'],
  ['s_heal', '灵泉治愈'],
  ['s_barrier', '玄盾'],
  ['s_exhaust', '缚灵虚弱'],
  ['s_cleanse', '净心'],
  ['s_ghost', '御风疾行'],
  ['s_smite', '天雷惩击'],
  ['s_snowball', '寒霜雪球'],
  ['s_clarity', '回灵'],
]);

/** Labels of damage that no hero skill deals, by source key. */
export const DAMAGE_SOURCE_LABELS: ReadonlyMap<string, string> = new Map([
  ['turret_shot', '防御塔灵雷'],
  ['fountain_laser', '泉水禁制激光'],
  ['minion_mage_spell', '法术兵术法'],
  ['red_burn', '红Buff灼烧'],
  ['elder_burn', '远古龙灼烧'],
  ['s_ignite', '仙术·焚天灼烧'],
  ['s_smite', '仙术·天雷惩击'],
  ['s_snowball', '仙术·寒霜雪球'],
  ['s_snowball_dash', '仙术·雪球突袭'],
  ['i_sun', '装备·日炎灼烧'],
  ['i_bami', '装备·熔渣灼烧'],
  ['i_torment_burn', '装备·焚魂面具灼烧'],
  ['i_censer_buff', '装备·灵香炉附伤'],
  ['i_sup_tribute', '装备·辅助贡品附伤'],
  ['i_sup_execute', '装备·辅助斩杀兵线'],
  ['c_el_sorc', '合剂·巫术真伤'],
  ['yufu_e_true', '渔夫E·惊涛真实伤害'],
]);

/** Buff names in stat explanations, by buff key. */
export const BUFF_DISPLAY_NAMES: ReadonlyMap<string, string> = new Map([
  ['i_bc_shred', '黑煞斩·撕裂破甲'],
  ['i_gw_debuff', '装备·重伤减疗'],
  ['i_phage_ms', '噬魂狂奔·移速'],
  ['i_censer_buff', '灵香炉·攻速附伤'],
  ['i_ench_furor_ms', '狂怒附魔·移速'],
  ['yufu_p_river_ms', '渔夫被动·顺水行舟'],
  ['yufu_river_haste', '渔夫被动·顺水行舟'],
  ['yufu_q_spring', '渔夫Q·插竿引泉'],
  ['yufu_q_ally_spring', '渔夫Q·灵泉泽被(50%)'],
  ['yufu_q_regen', '渔夫Q·插竿引泉'],
  ['yufu_passive', '渔夫·顺水借力'],
  ['yufu_w_buff', '渔夫W·旋竿攻速'],
  ['yufu_e_shred', '渔夫E·惊涛破甲'],
  ['yufu_e_true', '渔夫E·惊涛真实伤害'],
  ['s_exhaust', '仙术·缚灵虚弱'],
  ['s_ghost', '仙术·疾步'],
  ['red_buff', '炽焰红Buff'],
  ['blue_buff', '青冥蓝Buff'],
  ['elder_buff', '远古巨龙之力'],
  ['baron_buff', '九渊大龙强化'],
  ['elixir_wrath', '愤怒合剂'],
  ['elixir_sorc', '巫术合剂'],
  ['elixir_iron', '钢铁合剂'],
]);

/** Buffs that use the display name of another key. */
const NAMED_LIKE: ReadonlyMap<string, string> = new Map([
  ['buff_red', 'red_buff'],
  ['buff_blue', 'blue_buff'],
  ['buff_elder', 'elder_buff'],
  ['buff_baron', 'baron_buff'],
  ['s_exhaust_dmg', 's_exhaust'],
]);
