/*
 * Builds a Chinese-to-English table out of the game's own catalogs at the moment the module loads,
 * so names are not typed a second time here. Mixed catalog records go through twinsOf, which
 * yields key and value pairs, while hero skills, ultimates and preset page names need helpers that
 * bring the two languages together. Object.fromEntries then merges the pairs in order. When the
 * same Chinese text occurs twice the later pair wins, so UNIT_NAMES at the end overrides
 * everything before it.
 */
import { describeHeroAbility } from '#catalog/ability-texts';
import { AI_TIER_CARDS } from '#catalog/ai-tier-cards';
import { ENGLISH_HEROES } from '#catalog/english/heroes';
import { UNIT_NAMES } from '#catalog/english/unit-names';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { FACTION_NAMES_EN } from '#catalog/heroes/hero-record';
import { MODE_CARDS } from '#catalog/mode-cards';
import { RUNE_TREE_INFO } from '#catalog/rune-texts';
import { SPELL_INFO } from '#catalog/spell-texts';
import { SpectatorTierCatalog } from '#core/bots/exhibitions/spectator-tiers';
import { INSCRIPTION_CATALOG, INSCRIPTION_STAT_KEYS } from '#core/catalogs/inscription-catalog';
import { ITEM_ACTIVES, ITEM_CATALOG, ITEM_PASSIVES } from '#core/catalogs/item-catalog';
import { RUNE_PAGE_PRESETS } from '#core/catalogs/rune-presets';
import { BUFF_ICON_CATALOG } from '#core/catalogs/status-icons';
import { PURCHASE_BAR_LABELS } from '#core/content/items/purchase-rules';
import type { HeroData } from '#core/heroes/data/hero-data';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { ITEM_LIMIT_GROUP_LABELS } from '#core/model/balance-rules';
import type { SkillKey } from '#core/model/basics';
import { SERVER_REGIONS } from '#shared/account/server-regions';
import { CURRENCIES } from '#shared/economy/currencies';
import { REWARD_ITEM_NAMES } from '#shared/economy/reward-grants';
import { presetPageName } from '#shared/inscriptions/inscription-store';
import { LANE_INFO } from '#shared/lanes/lane-roles';
import { FRIEND_GIFTS } from '#shared/social/friend-gifts';
import { INTIMACY_LEVELS } from '#shared/social/intimacy-levels';
import { RELATION_TYPES } from '#shared/social/relation-types';
import { SECT_ROLES } from '#shared/social/sect-roles';
import { type Phrases, twinsOf } from '#shared/text/phrase-book';

/**
 * Records of different shapes share this list, hence the loose object type; finding the language
 * pairs in them is left to twinsOf. Items come in twice: first reduced to name and nameEn under
 * the keys zh and en, then as whole records. Maps are spread through values() and plain objects
 * through Object.values, so a new catalog has to follow its own container. Presets return in
 * CATALOG_PHRASES under presetPageName, with the English cut at the first separator: 'A · B' gives
 * 'A'.
 */
const RECORDS: readonly object[] = [
  ...ITEM_CATALOG.map(({ name, nameEn }) => ({ zh: name, en: nameEn })),
  ...ITEM_CATALOG,
  ...ITEM_PASSIVES.values(),
  ...ITEM_ACTIVES.values(),
  ...BUFF_ICON_CATALOG,
  ...INSCRIPTION_CATALOG,
  ...INSCRIPTION_STAT_KEYS,
  ...RUNE_TREE_INFO.values(),
  ...RUNE_PAGE_PRESETS,
  ...SPELL_INFO.values(),
  ...Object.values(CURRENCIES),
  ...Object.values(ITEM_LIMIT_GROUP_LABELS),
  ...Object.values(PURCHASE_BAR_LABELS),
  ...Object.values(LANE_INFO),
  ...UI_HEROES,
  ...MODE_CARDS,
  ...AI_TIER_CARDS,
  ...REWARD_ITEM_NAMES.values(),
  ...FRIEND_GIFTS,
  ...INTIMACY_LEVELS,
  ...RELATION_TYPES,
  ...Object.values(SECT_ROLES),
  ...SERVER_REGIONS,
  ...SpectatorTierCatalog,
];

/** Names that the catalogs hold in both languages, so that they are translated inside longer texts too. */
export const CATALOG_PHRASES: Phrases = Object.fromEntries([
  ...RECORDS.flatMap(twinsOf),
  ...FACTION_NAMES_EN,
  ...RUNE_PAGE_PRESETS.map((preset) => [presetPageName(preset), preset.nameEn.split(' · ')[0]!] as const),
  ...[...HERO_DATA_TABLE.values()].flatMap(skillNames),
  ...[...HERO_DATA_TABLE.keys()].map(describeUltimate),
  ...UNIT_NAMES,
]);

/**
 * Pairs each Chinese skill name of one hero with its English name by looking up the same skill key
 * in both tables.
 */
function skillNames({ id, passive, skills }: HeroData): [string, string][] {
  const english = ENGLISH_HEROES.get(id);
  // A hero without an English entry adds no pairs, and flatMap drops the empty array.
  if (!english) return [];
  // The passive is stored beside the skills, so it is merged in under the key 'passive' to go
  // through the same loop. The cast is needed because Object.entries widens keys to string, which
  // could not index the English record.
  const named = Object.entries({ ...skills, passive }) as [SkillKey | 'passive', { name: string }][];
  // The name is the first element of the English entry. The entry must cover each key found here,
  // as a missing one throws while the module loads.
  return named.map(([key, { name }]) => [name, english[key][0]]);
}

/** The guides of most heroes quote the description of the ultimate. */
function describeUltimate(heroId: string): [chinese: string, english: string] {
  // The assertion demands a description of 'R' for every hero in HERO_DATA_TABLE. Unlike
  // skillNames, nothing is skipped here: an undefined result throws on the next line and the
  // import fails.
  const chinese = describeHeroAbility(heroId, 'R', 'zh')!;
  return [chinese.description, describeHeroAbility(heroId, 'R', 'en')!.description];
}
