import { REGION_IDS } from '#adventure/world/catalog/region-records';
import { propModelFile } from '#adventure/world-scene/map/map-meta';
import { REGION_PROPS } from './adventure/all-props';
import { writePropGlb } from './adventure/prop-parts';
import { publishRegion } from './adventure/region-map';
import { publishFile } from './adventure/rigid-models';
import { publishCatalog } from './files/catalog-writer';

/* Makes the regions of the open world, with their plants and buildings:  npx tsx tools/art/regions.ts */

for (const [type, prop] of Object.entries(REGION_PROPS))
  publishFile(propModelFile(type), await writePropGlb(type, prop));
for (const regionId of REGION_IDS) await publishRegion(regionId);
publishCatalog();
