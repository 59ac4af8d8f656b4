import { stageAffixes, stageBlessings } from '#adventure/stage/catalog/affixes-and-blessings';
import { campaignStages } from '#adventure/stage/catalog/campaign-stages';
import { worldActivities } from '#adventure/world/catalog/activities';
import { worldMaterials, worldRecipes } from '#adventure/world/catalog/economy';
import { worldQuests } from '#adventure/world/catalog/quests';
import { worldTitles } from '#adventure/world/catalog/titles';
import { heroSignatureCombos } from '#adventure/world/heroes/signature-combos';
import { type Phrases, twinsOf } from '#shared/text/phrase-book';

/** Both names of what the rules mention in their texts, such as "+2 九叶灵草". */
export const ADVENTURE_NAMES: Phrases = Object.fromEntries(
  [
    ...stageAffixes,
    ...stageBlessings,
    ...campaignStages,
    ...worldActivities,
    ...Object.values(worldMaterials),
    ...worldRecipes,
    ...worldQuests.values(),
    ...worldTitles,
    ...[...heroSignatureCombos.values()].flat(),
  ].flatMap(twinsOf),
);
