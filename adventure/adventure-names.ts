import { worldActivities } from '#adventure/world/catalog/activities';
import { worldMaterials, worldRecipes } from '#adventure/world/catalog/economy';
import { worldQuests } from '#adventure/world/catalog/quests';
import { signatureCombosOf } from '#adventure/world/heroes/signature-combos';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { type Phrases, twinsOf } from '#shared/text/phrase-book';

/** Both names of what the rules mention in their texts, such as "+2 九叶灵草". */
export const ADVENTURE_NAMES: Phrases = Object.fromEntries(
  [
    ...worldActivities,
    ...Object.values(worldMaterials),
    ...worldRecipes,
    ...worldQuests.values(),
    ...[...HERO_DATA_TABLE.values()].flatMap(signatureCombosOf),
  ].flatMap(twinsOf),
);
