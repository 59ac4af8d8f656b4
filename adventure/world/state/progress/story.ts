import { FAREWELL, GOODBYE, QUEST_LINES, THANKS } from '#adventure/world/catalog/elder-lines';
import { regionStartQuests, worldQuests } from '#adventure/world/catalog/quests';
import { REGION_IDS, type RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { acceptQuest, listRegionQuests } from '#adventure/world/state/progress/quest-progress';
import type { WorldState } from '#adventure/world/state/world-state';

type Quests = WorldState['quests'];

/**
 * When the region's quests are done, returns the next region that has some left, in the order of travel; otherwise
 * null.
 */
export function findCallingRegion(region: RegionId, quests: Quests): RegionId | null {
  const isDone = (id: RegionId) =>
    [...worldQuests.values()].every((quest) => quest.region !== id || quests[quest.id]?.claimed);
  if (!isDone(region)) return null;
  const next = REGION_IDS.indexOf(region) + 1;
  return [...REGION_IDS.slice(next), ...REGION_IDS.slice(0, next)].find((id) => !isDone(id)) ?? null;
}

/** Accepts the first quest of the region, so that the player arrives with something to do. */
export function answerCall(state: WorldState, region: RegionId): void {
  acceptQuest(state, regionStartQuests[region]);
}

/** What the region's first resident says now. */
export function elderLineOf(region: RegionId, quests: Quests): { zh: string; en: string } {
  const quest = listRegionQuests(region, quests).find(({ id }) => !quests[id]?.claimed);
  if (!quest) return findCallingRegion(region, quests) ? GOODBYE : FAREWELL;
  if (quests[quest.id]?.completed) return THANKS;
  const { greetingZh: zh, greetingEn: en } = worldRegions[region].npcs[0]!;
  return QUEST_LINES[quest.id] ?? { zh, en };
}
