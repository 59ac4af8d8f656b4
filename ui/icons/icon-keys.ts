/* Maps the ids of game content to the file names of their pictures. */

export type IconFolder =
  | 'skills'
  | 'spells'
  | 'items'
  | 'runes'
  | 'inscriptions'
  | 'buffs'
  | 'bag'
  | 'ranks'
  | 'objectives'
  | 'roles'
  | 'social'
  | 'ui';

export function iconUrl(folder: IconFolder, key: string): string {
  return `/assets/icons/${folder}/${key}.webp`;
}

/** The key of a hero's skill pictures and palette. */
export function skillIconThemeKey(heroId: string | null | undefined): string {
  return heroId?.toLowerCase() || 'pk_jianxian';
}

/** The second cast of a marking spell uses the same icon as the first. */
export function spellIconKey(spellId: string): string {
  return spellId === 's_mark' ? 's_snowball' : spellId;
}

export const SHARD_ICON_KINDS: ReadonlyMap<string, string> = new Map(
  ['adaptive', 'as', 'cdr', 'armor', 'mr', 'hp'].map((shard) => [shard, shard]),
);

/** Checked in order; the first pattern that matches decides. */
type Rules<Key = string> = readonly (readonly [pattern: RegExp, key: Key])[];

function firstMatch<Key>(rules: Rules<Key>, text: string): Key | undefined {
  return rules.find(([pattern]) => pattern.test(text))?.[1];
}

const ITEM_CATEGORIES: Rules = [
  [/^t_/, 'trinket'],
  [/^c_/, 'consumable'],
  [/^i_ench_/, 'enchant'],
  [/^i_boot/, 'boots'],
  [/^i_sup[12]$/, 'support'],
  [/^i_jg$/, 'jungle'],
  [/^i_(doran_(blade|ring|shield)|dark_seal)$/, 'starter'],
  [
    /^i_(vamp|phage|blast|qss|codex|sheen|dirk|zeal|recurve|exec|obliv|tiamat|hexdrinker|warden|bami)$/,
    'epic',
  ],
  [/^i_(long|pick|bf|amp|rod|dag|cloth|chain|null|neg|ruby|sapph|belt|cloak|tear|rejuvenation)$/, 'basic'],
];

export function resolveItemIconCategory(itemId: string, category?: string): string {
  return category || (firstMatch(ITEM_CATEGORIES, itemId) ?? 'legendary');
}

const BAG_KINDS: Rules = [
  [/^exp_double(_card)?$/, 'exp_double_card'],
  [/^(gold_double(_card)?|double_stone_card)$/, 'gold_double_card'],
  [/^rename_(card|scroll)$/, 'rename_scroll'],
  [/^hero_(fragment|shard)$/, 'hero_fragment'],
  [/^skin_(fragment|shard)$/, 'skin_fragment'],
  [/^(honor|king)_crystal$/, 'honor_crystal'],
  [/^(draw_voucher|ad_free_card_3d|rank_protect_card)$/, 'draw_voucher'],
  [/^(honor_points|rune_page_slot|speaker_horn)$/, 'honor_points'],
  [/^skin_trial/, 'skin_trial_card'],
  [/^hero_trial/, 'hero_trial_card'],
];
const OWN_BAG_PICTURE = /^(hero_choice_pack|forget_potion|sect_crest_[1-6])$/;

/** The bag, the rewards and the store use several ids for the same thing. Unknown ids get a chest. */
export function resolveInventoryIconKind(itemId: string): string {
  return OWN_BAG_PICTURE.test(itemId) ? itemId : (firstMatch(BAG_KINDS, itemId) ?? 'spirit_chest');
}

type LaneKey = 'top' | 'jungle' | 'mid' | 'bot' | 'sup';

const LANE_KEYS: Rules<LaneKey> = [
  [/^top$|对抗/i, 'top'],
  [/^(jungle|jg)$|打野/i, 'jungle'],
  [/^mid$|中路/i, 'mid'],
  [/^(bot|adc)$|发育/i, 'bot'],
];

export function laneIconKey(lane: string): LaneKey {
  return firstMatch(LANE_KEYS, lane) ?? 'sup';
}
