import { worldActivities } from '#adventure/world/catalog/activities';
import { worldMaterials, worldRecipes } from '#adventure/world/catalog/economy';
import { worldQuests } from '#adventure/world/catalog/quests';
import { heroSignatureCombos } from '#adventure/world/heroes/signature-combos';
import { type Phrases, twinsOf } from '#shared/text/phrase-book';

/** Both names of what the rules mention in their texts, such as "+2 九叶灵草". */
export const ADVENTURE_NAMES: Phrases = Object.fromEntries(
  [
    ...worldActivities,
    ...Object.values(worldMaterials),
    ...worldRecipes,
    ...worldQuests.values(),
    ...[...heroSignatureCombos.values()].flat(),
  ].flatMap(twinsOf),
);
