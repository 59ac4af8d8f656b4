import { groundDistance } from '#adventure/ground-geometry';
import type { OpenWorld } from '#adventure/open-world/open-world';
import type { RegionNpc } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import type { GatherNode } from '#adventure/world/state/world-records';

const TALKING_M = 7.5;
const GATE_M = 5;

/** Interacts with a nearby person, otherwise a plant, otherwise the gate to other regions. */
export function interact(open: OpenWorld): void {
  const npc = findSpeaker(open);
  if (npc) open.showPanel('npc', npc.id);
  else if (isAtGate(open)) open.showPanel('map');
  else {
    const harvest = findHarvest(open);
    if (harvest) {
      // A hero on the way somewhere would walk on at once.
      open.controls.halt();
      open.world.startGathering(harvest.id);
    } else if (!open.world.player.gatheringNodeId)
      open.notice('附近没有可交谈的人，也没有可采集的灵材', 'Nobody to talk to and nothing to gather nearby');
  }
}

/** Returns true, and says so, if the hero has fallen and cannot begin anything. */
export function mustRiseFirst(open: OpenWorld): boolean {
  const { alive } = open.world.player;
  if (!alive) open.notice('请等神魂归位', 'Wait until you have returned');
  return !alive;
}

export function findSpeaker({ world: { player } }: OpenWorld): RegionNpc | undefined {
  return worldRegions[player.region].npcs.find((npc) => groundDistance(npc, player) <= TALKING_M);
}

export function isAtGate({ world }: OpenWorld): boolean {
  const { player } = world;
  const { teleports } = worldRegions[player.region];
  return !world.findNearestGatherNode() && teleports.some((gate) => groundDistance(gate, player) <= GATE_M);
}

export function findHarvest({ world }: OpenWorld): GatherNode | undefined {
  return world.player.gatheringNodeId ? undefined : world.findNearestGatherNode();
}
