import { getItemByNumericId, getItemNumericId } from '#core/catalogs/item-catalog';
import type { CcType } from '#core/model/crowd-control';

/** Conversion of content ids into the small numbers of the network format. */

const CAST_WIRE_IDS: ReadonlyMap<string, number> = new Map([
  ['s_flash', 101],
  ['s_cleanse', 102],
  ['s_ignite', 103],
  ['s_smite', 104],
  ['s_barrier', 105],
  ['s_heal', 106],
  ['s_exhaust', 107],
  ['s_ghost', 108],
  ['s_clarity', 109],
  ['s_tp', 110],
  ['s_snowball', 111],
  ['i_qiankun', 201],
  ['i_qss', 202],
  ['i_msci', 203],
  ['i_rand', 204],
  ['i_botrk', 205],
  ['c_hp', 206],
  ['c_mp', 207],
  ['c_el_iron', 208],
  ['c_el_sorc', 209],
  ['c_el_wrath', 210],
  ['i_tiamat', 211],
  ['i_hydra', 212],
  ['i_youmuu', 213],
  ['i_protobelt', 214],
  ['i_gargoyle', 215],
  ['i_locket', 216],
  ['i_shurelya', 217],
  ['i_redemption', 218],
  ['i_mikael', 219],
]);

const CAST_IDS_BY_WIRE_ID: ReadonlyMap<number, string> = new Map(
  Array.from(CAST_WIRE_IDS, ([id, wireId]) => [wireId, id]),
);

/** The number of a summoner spell or item in a Cast event; 0 if it has none. */
export function castWireId(id: string | null | undefined): number {
  return (id && CAST_WIRE_IDS.get(id)) || 0;
}

/** The summoner spell or item for a number in a Cast event. */
export function castIdFromWire(wireId: number): string | undefined {
  return CAST_IDS_BY_WIRE_ID.get(wireId);
}

/** Position in the item catalog plus one; undefined for unknown items, which callers send as 0. */
export function itemIdToWireIndex(itemId: string): number | undefined {
  return getItemNumericId(itemId) || undefined;
}

export function wireIndexToItemId(index: number): string | undefined {
  return getItemByNumericId(index)?.id;
}

/** Enchantments in the order of their numbers, starting at 1; 0 means none. */
export const ITEM_ENCHANT_IDS: readonly string[] = [
  'i_ench_alac',
  'i_ench_capt',
  'i_ench_dist',
  'i_ench_furor',
  'i_ench_home',
];

/**
 * Total experience required for levels 1 to 18. Only used to convert the experience icon into progress
 * within a level.
 */
export const XP_LEVEL_THRESHOLDS: readonly number[] = [
  0, 280, 660, 1140, 1720, 2400, 3180, 4060, 5040, 6120, 7300, 8580, 9960, 11440, 13020, 14700, 16480, 18360,
];

/**
 * Special status icon ids; all others refer to the status icon catalog. The comments state the meaning of
 * `remDeci` and `stacks` for each.
 */

/** Remaining time; frost stacks, at most 4. */
export const BUFF_ICON_FROST = 98;
/** 0; 1. Sent while the hero is in its cannon form. */
export const BUFF_ICON_CANNON_MODE = 99;
/** 0; progress to the next level in percent. */
export const BUFF_ICON_XP = 100;
/** Plus slot 0 to 6. Enchantment id in bits 0-2 and type of counter in bits 3-5; the counter's value. */
export const BUFF_ICON_ITEM_SLOT_BASE = 58000;
/**
 * Plus 0 to 3 for Q to R, or 4 and 5 for the summoner spells. Remaining time; total duration in fifths of a
 * second.
 */
export const BUFF_ICON_RECAST_BASE = 59000;
/** Plus an index of `CC_ICON_PRIORITY`. Remaining time; total duration in tenths of a second. */
export const BUFF_ICON_CC_BASE = 60000;

/** Strongest first; types not listed have no icon. */
export const CC_ICON_PRIORITY: readonly CcType[] = [
  'stasis',
  'suppression',
  'airborne',
  'knockback',
  'pull',
  'stun',
  'freeze',
  'sleep',
  'charm',
  'fear',
  'taunt',
  'polymorph',
  'root',
  'grounded',
  'silence',
  'blind',
  'disarm',
  'slow',
  'cripple',
];

/**
 * Seconds during which a skill can be cast a second time, by recast key; for others, the remaining time is
 * used.
 */
export const RECAST_WINDOW_SEC: ReadonlyMap<string, number> = new Map([
  ['lingfeng_q2', 4],
  ['lingfeng_q3', 4],
  ['lingfeng_r2', 15],
  ['sujiuli_r_recast', 10],
  ['yunyao_e_detonate', 5],
  ['pk_nana_r_recast', 45],
  ['vezore_w_swap', 5],
  ['vezore_r_swap', 6.5],
]);
