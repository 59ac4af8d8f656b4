/*
 * Gives each region id its layout, from which heights, obstacles and props are computed; the
 * Record type turns a missing region into a compile error, so lookups need no check.
 */
import type { RegionId } from '#adventure/world/catalog/region-records';
import { TAOYUAN_LAYOUT } from '#adventure/world/terrain/layouts/taoyuan';
import { YAOYU_LAYOUT } from '#adventure/world/terrain/layouts/yaoyu';
import { YUJING_LAYOUT } from '#adventure/world/terrain/layouts/yujing';
import { YUNHAI_LAYOUT } from '#adventure/world/terrain/layouts/yunhai';
import type { RegionLayout } from '#adventure/world/terrain/region-layout';

export const regionLayouts: Readonly<Record<RegionId, RegionLayout>> = {
  taoyuan: TAOYUAN_LAYOUT,
  yujing: YUJING_LAYOUT,
  yunhai: YUNHAI_LAYOUT,
  yaoyu: YAOYU_LAYOUT,
};
