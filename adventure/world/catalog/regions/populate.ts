/*
 * Turns short lists of coordinates into the full records a region needs. The helpers are pure and
 * run while the region modules load, combining shared data with each spot. Ids come from a stem
 * and the position in the list, so inserting or reordering spots renames the ones after it.
 */
import { facingTo } from '#adventure/common/ground-geometry';
import { type MaterialId, worldMaterials } from '#adventure/world/catalog/economy';
import type {
  MobSpecies,
  RegionGatherNode,
  RegionId,
  RegionMobSpawn,
  RegionNpc,
  RegionTeleport,
} from '#adventure/world/catalog/region-records';
import type { TextPair } from '#shared/text/text-pair';

/* Short forms for the regions' lists of mobs and plants. */

export type Spot = readonly [x: number, z: number];

/** All regions have the same size and spawn point. */
export const REGION_FRAME = { halfSize: 120, playableRadius: 108, spawnPoint: { x: 0, z: 18 } } as const;

/**
 * Using satisfies keeps the exact fields of each entry. With a plain Partial annotation, modelId
 * and the other required fields would count as possibly missing, and deposits would not
 * type-check.
 */
const NODE_KINDS = {
  spirit_herb: { modelId: 'prop_spirit_flower', respawnSec: 25, expReward: 30, yieldMax: 3 },
  star_iron: { modelId: 'prop_star_iron', respawnSec: 35, expReward: 55 },
  demon_core: { modelId: 'prop_demon_core', respawnSec: 45, expReward: 70 },
  jade_essence: { modelId: 'prop_spirit_crystal', respawnSec: 60, expReward: 110, yieldMax: 1 },
} satisfies Record<MaterialId, Partial<RegionGatherNode>>;

const GATE_NAMES: Record<RegionId, TextPair> = {
  taoyuan: ['桃源传送阵', 'Gate to the Vale'],
  yujing: ['玉京传送阵', 'Gate to Yujing'],
  yunhai: ['云海传送阵', 'Gate to the Cloud Sea'],
  yaoyu: ['妖域传送阵', 'Gate to the Wastes'],
};

/**
 * The stem 'yy_envoy' with two spots gives yy_envoy_1 and yy_envoy_2. Stems must differ between
 * regions, because regionsByMob keys all mobs in one map.
 */
export function pack(idStem: string, species: MobSpecies, spots: readonly Spot[]): RegionMobSpawn[] {
  return spots.map(([x, z], index) => ({ id: `${idStem}_${index + 1}`, ...species, x, z }));
}

export function deposits(idStem: string, materialId: MaterialId, spots: readonly Spot[]): RegionGatherNode[] {
  const { nameZh, nameEn } = worldMaterials[materialId];
  return spots.map(([x, z], index) => ({
    id: `${idStem}_${index + 1}`,
    materialId,
    nameZh,
    nameEn,
    x,
    z,
    ...NODE_KINDS[materialId],
  }));
}

/**
 * Faces the person toward the centre of the region, so moving them also turns them.
 */
export function resident(npc: Omit<RegionNpc, 'facing' | 'modelScale'>): RegionNpc {
  return { ...npc, modelScale: 1.15, facing: facingTo(npc, { x: 0, z: 0 }) };
}

/**
 * The id names the destination, so a region can hold one gate per target without a clash.
 */
export function gate(targetRegion: RegionId, [x, z]: Spot): RegionTeleport {
  const [nameZh, nameEn] = GATE_NAMES[targetRegion];
  return { id: `gate_${targetRegion}`, nameZh, nameEn, x, z, targetRegion };
}
