/*
 * Exchanges the fields of the live state object with those of a temporary copy, so that everyone
 * who holds that object plays the drill without needing a new reference. The real fields wait in
 * drillOrigin until the drill is stopped. Progress is counted in activeQuestDrill, apart from the
 * hero's quests.
 */
import type { MaterialId } from '#adventure/world/catalog/economy';
import { type QuestKind, worldQuests } from '#adventure/world/catalog/quests';
import { countsFor } from '#adventure/world/state/progress/quest-progress';
import { enterRegion } from '#adventure/world/state/region-entry';
import type { WorldState } from '#adventure/world/state/world-state';

/*
 * A finished quest can be played again in a temporary copy of the state, while the real one does not
 * change.
 */

const DRILL_COLOR = '#6ad0b4';

/** A drill started within another one is also based on the real state. */
export function startQuestReplayDrill(
  state: WorldState,
  questId: string,
  copyOf: (origin: WorldState) => WorldState,
): boolean {
  const quest = worldQuests.get(questId);
  const origin = state.drillOrigin ?? state;
  if (!quest?.trainingSpec.replayableZeroReward || !origin.quests[questId]?.completed) return false;
  if (state.onlineAuthoritative || origin.activity || !origin.player.alive) return false;
  // The checks come first, so a refused start leaves a running drill as it is. Without this stop,
  // drillOrigin would end up holding the old drill instead of the real fields.
  stopQuestReplayDrill(state);
  const other = copyOf(state);
  enterRegion(other, quest.region, quest.waypointX, quest.waypointZ);
  other.rngState = state.rngState;
  other.nextEventSeq = state.nextEventSeq;
  other.activeQuestDrill = { questId, kills: 0, targetKills: quest.targetKills, completed: false };

  // Taken before the assignment overwrites them. Afterwards the object that was the copy holds the
  // real values.
  const realFields = { ...state };
  Object.assign(state, other);
  state.drillOrigin = Object.assign(other, realFields);
  callOut(state, `🎯 无奖励复练：${quest.titleZh}`);
  return true;
}

export function stopQuestReplayDrill(state: WorldState): boolean {
  const { drillOrigin, nextEventSeq } = state;
  if (!drillOrigin) return false;
  // The real fields come back, but event numbers go on from the drill so that none is given out
  // twice.
  Object.assign(state, drillOrigin, { nextEventSeq });
  return true;
}

export function recordDrillAction(state: WorldState, kind: QuestKind, materialId?: MaterialId): void {
  const { activeQuestDrill: drill, player } = state;
  if (!drill || drill.completed) return;
  if (!countsFor(worldQuests.get(drill.questId)!, { region: player.region, kind, materialId })) return;
  drill.kills++;
  drill.completed = drill.kills >= drill.targetKills;
  callOut(state, drill.completed ? '复练完成 · 不计收益' : `复练进度 ${drill.kills}/${drill.targetKills}`);
}

function callOut(state: WorldState, label: string): void {
  state.pushEventAbove(state.player, 2.4, { kind: 'callout', label, color: DRILL_COLOR });
}
