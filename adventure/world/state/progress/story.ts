/*
 * Derives the elder's line and the next destination from the quest records alone, without any
 * story progress of its own.
 */
import { FAREWELL, GOODBYE, QUEST_LINES, THANKS } from '#adventure/world/catalog/elder-lines';
import { worldQuests } from '#adventure/world/catalog/quests';
import type { RegionId, WorldRegion } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { listRegionQuests } from '#adventure/world/state/progress/quest-progress';
import type { WorldState } from '#adventure/world/state/world-state';

/** What the region's first resident says now. */
export function elderLineOf(region: RegionId, quests: WorldState['quests']): { zh: string; en: string } {
  // The first open quest decides alone. A finished one further down the list does not bring THANKS
  // yet.
  const quest = listRegionQuests(region, quests).find(({ id }) => !quests[id]?.claimed);
  if (!quest) return nextRegionOf(region, quests) ? GOODBYE : FAREWELL;
  if (quests[quest.id]?.completed) return THANKS;
  const { greetingZh: zh, greetingEn: en } = worldRegions[region].npcs[0]!;
  return QUEST_LINES[quest.id] ?? { zh, en };
}

/** Where the story goes on when this region's quests are all finished. */
export function nextRegionOf(region: RegionId, quests: WorldState['quests']): WorldRegion | undefined {
  const open = [...worldQuests.values()].filter(({ id }) => !quests[id]?.claimed);
  // Undefined can mean that this region still has an open quest or that none is left anywhere.
  // Otherwise the first open quest in catalog order names the region.
  return open.some((quest) => quest.region === region) ? undefined : open[0] && worldRegions[open[0].region];
}
