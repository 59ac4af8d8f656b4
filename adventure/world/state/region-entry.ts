import type { RegionId } from '#adventure/world/catalog/region-records';
import { worldRegions } from '#adventure/world/catalog/regions';
import { createMob, refillPlayer, setPlayerDown, stopGathering } from '#adventure/world/state/bodies';
import { resetCombat } from '#adventure/world/state/fight/live-sandbox';
import type { WorldState } from '#adventure/world/state/world-state';
import { sampleRegionHeight } from '#adventure/world/terrain/region-terrain';

/** Resets the region. A running activity ends without a reward. */
export function loadRegionEntities(state: WorldState, regionId: RegionId): void {
  resetCombat(state);
  stopGathering(state.player);
  state.aoi.clear();
  state.bossDamage.clear();
  state.struckMobs.clear();
  state.projectiles = [];
  state.telegraphs = [];
  state.pickups = [];
  state.banner = null;
  state.activity = null;
  Object.assign(state, createRegionEntities(regionId));
  for (const mob of state.mobs) state.aoi.upsert(mob);
}

/** Creates a region's mobs at their starting positions and all its plants. */
export function createRegionEntities(regionId: RegionId): Pick<WorldState, 'mobs' | 'gatherNodes'> {
  const { spawns, gatherNodes } = worldRegions[regionId];
  return {
    mobs: spawns.map((spawn) => createMob(regionId, spawn)),
    gatherNodes: gatherNodes.map((node) => ({
      ...node,
      y: sampleRegionHeight(regionId, node.x, node.z),
      available: true,
      respawnTimer: 0,
    })),
  };
}

/** Enters a region, by default at its spawn point. */
export function enterRegion(state: WorldState, regionId: RegionId, x?: number, z?: number): void {
  const { player } = state;
  const { spawnPoint } = worldRegions[regionId];
  player.region = regionId;
  player.activeTargetId = null;
  setPlayerDown(state, { x: x ?? spawnPoint.x, z: z ?? spawnPoint.z });
  refillPlayer(player);
  loadRegionEntities(state, regionId);
}

/** Like travelling, ends flying and all current actions and restores health and mana. */
export function teleportTo(state: WorldState, regionId: RegionId, x: number, z: number): void {
  if (regionId === state.player.region) {
    resetCombat(state);
    setPlayerDown(state, { x, z });
    refillPlayer(state.player);
  } else enterRegion(state, regionId, x, z);
}
