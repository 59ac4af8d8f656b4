import { groundDistance } from '#adventure/common/ground-geometry';
import type { OpenWorld } from '#adventure/open-world/open-world';
import type { RegionNpc } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { GATHERING } from '#adventure/world/state/progress/gathering';
import type { GatherNode } from '#adventure/world/state/world-records';
import type { TextPair } from '#shared/text/text-pair';

const TALKING_M = 7.5;
const GATE_M = 5;

/** Talks to a nearby person, otherwise gathers the nearest plant. */
export function interact(open: OpenWorld): void {
  const npc = findSpeaker(open);
  if (npc) {
    open.showPanel('npc', npc.id);
    return;
  }
  // A hero on the way somewhere would walk on at once.
  if (findHarvest(open)) open.controls.halt();
  open.controls.order({ gather: true });
}

/** What `interact` does here. */
export function nearbyAction(open: OpenWorld): TextPair | undefined {
  if (!open.world.player.alive) return undefined;
  if (findSpeaker(open)) return ['交谈', 'Talk'];
  return findHarvest(open) && ['采集', 'Gather'];
}

/** Returns true, and says so, if the hero has fallen. */
export function mustRiseFirst(open: OpenWorld): boolean {
  const { alive } = open.world.player;
  if (!alive) open.notice('请等神魂归位', 'Wait until you have returned');
  return !alive;
}

function findSpeaker({ world: { player } }: OpenWorld): RegionNpc | undefined {
  return worldRegions[player.region].npcs.find((npc) => groundDistance(npc, player) <= TALKING_M);
}

export function isAtGate({ world: { player } }: OpenWorld): boolean {
  return worldRegions[player.region].teleports.some((gate) => groundDistance(gate, player) <= GATE_M);
}

function findHarvest({ world }: OpenWorld): GatherNode | undefined {
  return world.player.gatheringNodeId ? undefined : world.findNearestGatherNode(GATHERING.searchRadius);
}
