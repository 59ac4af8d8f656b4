/*
 * Turns the state of a session into map markers and one line of text about the goal. Both builders
 * look at the stage first, then at the world, and give an empty result if there is neither. In the
 * world they share one choice of quest, so the marked waypoint and the text refer to the same
 * quest.
 */
import { stageSupplyPoint } from '#adventure/common/arena-geometry';
import type { AdventureSession } from '#adventure/session/adventure-session';
import { toHost } from '#adventure/session/unit-poses';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { type WorldQuest, worldQuests } from '#adventure/world/catalog/quests';
import { worldRegions } from '#adventure/world/catalog/regions';
import type { WorldPlayerState } from '#adventure/world/state/world-player-state';
import type { ScenePoint } from '#core/sessions/arena-scene';
import { tell, translate } from '#shared/text/translate';

export type AdventurePin = [x: number, y: number, label: string];

/** The markers on the map and the text that describes the current goal. */
export function buildPins({ stage, world }: AdventureSession): AdventurePin[] {
  if (stage) return [pinAt(stageSupplyPoint, '补给')];
  if (!world) return [];
  const { npcs, teleports } = worldRegions[world.player.region];
  const quest = currentQuest(world);
  return [
    ...npcs.map((npc) => pinAt(npc, npc.nameZh)),
    ...world.gatherNodes.filter(({ available }) => available).map((node) => pinAt(node, node.nameZh)),
    ...teleports.map((teleport) => pinAt(teleport, teleport.nameZh)),
    ...(quest ? [pinAt({ x: quest.waypointX, z: quest.waypointZ }, quest.titleZh)] : []),
  ];
}

/**
 * Labels are translated here, so callers pass the Chinese name as it stands in the catalogue.
 */
function pinAt(place: ScenePoint, label: string): AdventurePin {
  return [...toHost(place), translate(label)];
}

export function buildObjective({ stage, world }: AdventureSession): string {
  if (stage) return stageObjective(stage);
  return world ? worldObjective(world) : '';
}

/**
 * Shows waves spawned so far, not waves beaten. An active hint replaces the description of the
 * stage while it is set.
 */
function stageObjective({ stage, spawnedWaves, timeSec, activeHintZh }: StageRun): string {
  // Rounding up keeps 1 on display until the time is really over: a limit of 90 at 89.2 seconds
  // gives 1. Beyond the limit the result is held at 0.
  const left = Math.max(0, Math.ceil(stage.timeLimitSec - timeSec));
  return `${spawnedWaves}/${stage.waves.length} 波 · ${left} 秒 · ${activeHintZh || tell(stage.descZh, stage.descEn)}`;
}

/**
 * The first match wins: gathering hides a running activity, and an activity hides the quest.
 */
function worldObjective(world: WorldPlayerState): string {
  const { player, activity, activeQuestDrill: drill } = world;
  if (player.gatheringNodeId) return `正在采集 ${Math.round(player.gatherProgress * 100)}%`;
  if (activity)
    return `${translate(activity.nameZh)} · ${Math.ceil(activity.timeRemainingSec)} 秒 · ${activity.score} 分`;
  const quest = currentQuest(world);
  // A drill carries its own `completed` and `kills`, so practising a quest again does not show the
  // counts of its entry in `world.quests`. The target comes from the catalogue in both cases.
  const record = drill ?? (quest && world.quests[quest.id]);
  if (!quest || !record) return '探索九州 · 查看本境任务';
  const progress = record.completed ? ' · 完成' : ` ${record.kills}/${quest.targetKills}`;
  return `${drill ? '复练 · ' : ''}${translate(quest.titleZh)}${progress}`;
}

/** The quest being practised, otherwise the first one in the region that is accepted but not claimed. */
function currentQuest({ player, quests, activeQuestDrill }: WorldPlayerState): WorldQuest | undefined {
  if (activeQuestDrill) return worldQuests.get(activeQuestDrill.questId);
  // Only `claimed` ends the search for a quest, so one that is completed but not yet claimed
  // remains the goal.
  return [...worldQuests.values()].find(
    ({ id, region }) => region === player.region && quests[id] && !quests[id].claimed,
  );
}
