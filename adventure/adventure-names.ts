/*
 * Gathers the texts that the adventures' catalogs hold in both languages into one lookup.
 * adventureNames hands the nested catalogs and each hero's combos to twinsWithin, which walks them
 * recursively and returns a flat list of pairs that become keys and values. If a Chinese text
 * occurs twice, the later pair wins.
 */
import { stageAffixes, stageBlessings } from '#adventure/stage/catalog/affixes-and-blessings';
import { stageChapters } from '#adventure/stage/catalog/campaign-stages';
import { heroTrials } from '#adventure/stage/catalog/hero-trials';
import { towerBossRoster, towerLayerKinds } from '#adventure/stage/catalog/tower-layers';
import { worldActivities } from '#adventure/world/catalog/activities';
import { activityChests, worldBounties } from '#adventure/world/catalog/bounties';
import { worldMaterials, worldRecipes } from '#adventure/world/catalog/economy';
import * as ELDER_LINES from '#adventure/world/catalog/elder-lines';
import { worldQuests } from '#adventure/world/catalog/quests';
import { worldRegionList } from '#adventure/world/catalog/regions';
import { worldTitles } from '#adventure/world/catalog/titles';
import { signatureCombosOf } from '#adventure/world/heroes/signature-combos';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { type Phrases, twinsOf } from '#shared/text/phrase-book';

/**
 * A Map keeps its entries outside its own properties, so Object.values would find nothing in
 * worldQuests if its values were not spread.
 */
const CATALOGS = [
  ...[stageChapters, stageAffixes, stageBlessings, heroTrials, towerLayerKinds, towerBossRoster],
  ...[worldRegionList, [...worldQuests.values()], worldActivities, worldBounties, activityChests],
  ...[worldMaterials, worldRecipes, worldTitles, ELDER_LINES],
];

/**
 * All texts of the adventures' catalogs that exist in both languages. The rules put them into longer ones,
 * such as "+2 九叶灵草".
 */
export function adventureNames(): Phrases {
  return Object.fromEntries(twinsWithin([CATALOGS, [...HERO_DATA_TABLE.values()].map(signatureCombosOf)]));
}

function twinsWithin(value: unknown): [chinese: string, english: string][] {
  if (typeof value !== 'object' || value === null) return [];
  const { name, nameEn } = value as { name?: unknown; nameEn?: unknown };
  // An entry with `name` and `nameEn` is passed on with `nameZh`, in a copy, so the catalog stays
  // unchanged.
  const own = twinsOf(typeof name === 'string' ? { ...value, nameZh: name, nameEn } : value);
  // The data must not contain cycles, or this recursion would not end.
  return [...own, ...Object.values(value).flatMap(twinsWithin)];
}
