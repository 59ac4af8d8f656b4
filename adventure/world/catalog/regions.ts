import { REGION_IDS, type RegionId, type WorldRegion } from '#adventure/world/catalog/region-records';
import { TAOYUAN } from '#adventure/world/catalog/regions/taoyuan';
import { YAOYU } from '#adventure/world/catalog/regions/yaoyu';
import { YUJING } from '#adventure/world/catalog/regions/yujing';
import { YUNHAI } from '#adventure/world/catalog/regions/yunhai';

export const worldRegions: Readonly<Record<RegionId, WorldRegion>> = {
  taoyuan: TAOYUAN,
  yujing: YUJING,
  yunhai: YUNHAI,
  yaoyu: YAOYU,
};

/** In the order of travel. */
export const worldRegionList: readonly WorldRegion[] = REGION_IDS.map((id) => worldRegions[id]);

/** By the id of a mob that belongs to the region. */
export const regionsByMob: ReadonlyMap<string, WorldRegion> = new Map(
  worldRegionList.flatMap((region) => region.spawns.map(({ id }) => [id, region])),
);
