/*
 * Runs the gathering of a plant from the first touch to its regrowth. startGathering stores the
 * node's id and a progress of 0 on the player, followGatherInput may break it off, and
 * stepGathering adds to the progress until completeGather pays out. Progress is a share from 0 to
 * 1, not a time. The used node stays unavailable until regrowNodes has counted down its timer.
 */
import { facingTo, groundDistance } from '#adventure/common/ground-geometry';
import { countDown } from '#adventure/common/run-arithmetic';
import { worldMaterials } from '#adventure/world/catalog/economy';
import { stopGathering } from '#adventure/world/state/bodies';
import { recordDrillAction } from '#adventure/world/state/progress/quest-drill';
import { recordQuestGather } from '#adventure/world/state/progress/quest-progress';
import { grantReward } from '#adventure/world/state/progress/rewards';
import type { GatherNode, WorldStepInput } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { LATE_THUMB_MS } from '#shared/input/lost-recall';

/**
 * searchRadius is smaller than reach, so a node picked by itself always passes the distance check
 * in startGathering.
 */
export const GATHERING = { reach: 6.2, searchRadius: 5.8, durationSec: 1.85, breakingStick: 0.12 };

export function findNearestGatherNode(
  { gatherNodes, player }: WorldState,
  maxDistance = GATHERING.reach,
): GatherNode | undefined {
  const distanceOf = (node: GatherNode) => groundDistance(player, node);
  // filter makes a new array, so sorting does not reorder the state's nodes. If no node is near
  // enough, the result is undefined.
  return gatherNodes
    .filter((node) => node.available && distanceOf(node) <= maxDistance)
    .sort((a, b) => distanceOf(a) - distanceOf(b))[0];
}

/** Without an id, uses the nearest plant. */
export function startGathering(state: WorldState, nodeId?: string): boolean {
  const { player } = state;
  const node = nodeId ? availableNode(state, nodeId) : findNearestGatherNode(state, GATHERING.searchRadius);
  // A node named by id has not been checked for distance yet, so the reach is tested here for both
  // ways.
  if (!node || !player.alive || groundDistance(player, node) > GATHERING.reach) return false;
  player.flying = false;
  player.gatheringNodeId = node.id;
  player.gatherProgress = 0;
  player.facing = facingTo(player, node);
  return true;
}

export function followGatherInput(state: WorldState, input: WorldStepInput, stickLength: number): void {
  const { player } = state;
  // Turns the progress back into milliseconds: 0.2 * 1.85 s is 370 ms. As long as this is below
  // LATE_THUMB_MS, a stick still pushed from walking does not break the gathering; attacks and
  // casts always do.
  const mayRest = 1000 * player.gatherProgress * GATHERING.durationSec < LATE_THUMB_MS;
  const walksOff = stickLength > GATHERING.breakingStick && !mayRest;
  if (walksOff || input.attack || input.castSkill || input.castBurst) stopGathering(player);
  // A gather input held over many steps must not restart a running gathering, which would set its
  // progress back to 0.
  if (input.gather && !player.gatheringNodeId) startGathering(state);
}

export function stepGathering(state: WorldState, dt: number): void {
  const { player } = state;
  if (!player.gatheringNodeId) return;
  // Looked up again at each step, because the node may have become unavailable meanwhile.
  // Gathering then ends without a yield.
  const node = availableNode(state, player.gatheringNodeId);
  if (!node) {
    stopGathering(player);
    return;
  }
  // With a dt of 0.1 each step adds about 0.054, so the 19th step completes the plant.
  player.gatherProgress += dt / GATHERING.durationSec;
  if (player.gatherProgress < 1) return;
  // Frees the player before the reward is paid; the node found above is passed on, as the player
  // no longer has to point to it.
  stopGathering(player);
  completeGather(state, node);
}

export function regrowNodes({ gatherNodes }: Pick<WorldState, 'gatherNodes'>, dt: number): void {
  for (const node of gatherNodes) {
    if (node.available) continue;
    // Relies on countDown stopping at exactly 0, since the next line tests for that value.
    node.respawnTimer = countDown(node.respawnTimer, dt);
    node.available = node.respawnTimer === 0;
  }
}

function completeGather(state: WorldState, node: GatherNode): void {
  const { materialId, yieldMin = 1, yieldMax = 2 } = node;
  node.available = false;
  node.respawnTimer = node.respawnSec;
  // In a drill the node is used up as usual, but the action only counts for the drill: no
  // materials, exp or quest progress.
  if (state.activeQuestDrill) {
    recordDrillAction(state, 'gather', materialId);
    return;
  }
  // Both limits can occur. With the defaults 1 and 2, a random value of 0.49 gives 1 and 0.5 gives
  // 2, as long as rand() stays below 1.
  const count = yieldMin + Math.floor(state.rand() * (yieldMax - yieldMin + 1));
  grantReward(state, { exp: node.expReward, materials: { [materialId]: count } });
  recordQuestGather(state, materialId);
  state.pushEventAbove(node, 1.4, {
    kind: 'gather',
    targetId: node.id,
    value: count,
    label: `+${count} ${worldMaterials[materialId].nameZh}`,
    color: '#4ade80',
  });
}

function availableNode({ gatherNodes }: WorldState, id: string): GatherNode | undefined {
  return gatherNodes.find((node) => node.id === id && node.available);
}
