/*
 * Moves quests from accepted to completed to claimed in the quest records of the active hero.
 * Kills and gathered goods are turned into an action, compared with each accepted quest, and
 * counted until the target is reached. Claiming then pays and accepts the follow-up quest. A quest
 * without a record counts nothing.
 */
import type { MaterialId } from '#adventure/world/catalog/economy';
import { FAREWELL } from '#adventure/world/catalog/elder-lines';
import {
  type QuestKind,
  regionStartQuests,
  type WorldQuest,
  worldQuests,
} from '#adventure/world/catalog/quests';
import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { announce } from '#adventure/world/state/announcements';
import { grantReward } from '#adventure/world/state/progress/rewards';
import type { WorldState } from '#adventure/world/state/world-state';

/**
 * An existing record is kept, so accepting a quest again does not reset its kills. Ids outside the
 * catalog are ignored.
 */
export function acceptQuest({ quests }: WorldState, questId: string): void {
  if (worldQuests.has(questId)) quests[questId] ??= { questId, kills: 0, completed: false, claimed: false };
}

/** Lists the region's accepted, finished and available quests. Claimed ones come last. */
export function listRegionQuests(region: RegionId, quests: WorldState['quests']): WorldQuest[] {
  // As numbers, unclaimed quests sort as 0 before claimed ones as 1. The sort is stable, so quests
  // of equal rank keep the order of the catalog.
  const isPaid = ({ id }: WorldQuest) => Number(quests[id]?.claimed ?? false);
  return [...worldQuests.values()]
    .filter(
      (quest) => quest.region === region && (quests[quest.id] || quest.id === regionStartQuests[region]),
    )
    .sort((a, b) => isPaid(a) - isPaid(b));
}

/**
 * A world boss counts for 'boss' quests and not for the 'kill' quests of the same region.
 */
export function recordQuestKill(state: WorldState, isWorldBoss: boolean, region: RegionId): void {
  recordQuestAction(state, { kind: isWorldBoss ? 'boss' : 'kill', region });
}

export function recordQuestGather(state: WorldState, materialId: MaterialId): void {
  recordQuestAction(state, { kind: 'gather', region: state.player.region, materialId });
}

function recordQuestAction({ quests }: WorldState, action: QuestAction): void {
  for (const progress of Object.values(quests)) {
    const quest = worldQuests.get(progress.questId)!;
    // Skipping completed quests also keeps kills from running past the target.
    if (progress.completed || !countsFor(quest, action)) continue;
    progress.kills++;
    progress.completed = progress.kills >= quest.targetKills;
  }
}

interface QuestAction {
  region: RegionId;
  kind: QuestKind;
  materialId?: MaterialId;
}

/**
 * A quest without a target material accepts each action of its kind and region. With one, an
 * action that names no material does not count.
 */
export function countsFor(quest: WorldQuest, action: QuestAction): boolean {
  if (quest.region !== action.region || quest.kind !== action.kind) return false;
  return !quest.targetMaterial || quest.targetMaterial === action.materialId;
}

/** Gives the reward once and makes the next quest available. */
export function claimQuestReward(state: WorldState, questId: string): boolean {
  const quest = worldQuests.get(questId);
  const progress = quest && state.quests[questId];
  if (state.activeQuestDrill || !quest || !progress?.completed || progress.claimed) return false;
  const { rewardSpiritStones: stones, rewardExp: exp, rewardMaterial, nextQuestId } = quest;
  // Set before isStoryOver is asked below, which has to see this claim to recognize the last one.
  progress.claimed = true;
  grantReward(state, {
    stones,
    exp,
    materials: rewardMaterial && { [rewardMaterial.id]: rewardMaterial.qty },
  });
  if (nextQuestId) acceptQuest(state, nextQuestId);
  // Hardly anybody walks back to the elder to hear it.
  if (isStoryOver(state.quests))
    announce(state, { sender: worldRegions[quest.region].npcs[0]!.nameZh, text: FAREWELL.zh });
  return true;
}

/**
 * A quest that was never accepted has no record and so keeps the story open.
 */
export function isStoryOver(quests: WorldState['quests']): boolean {
  return [...worldQuests.keys()].every((id) => quests[id]?.claimed);
}
