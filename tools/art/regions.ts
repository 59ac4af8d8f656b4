import { REGION_IDS } from '#adventure/world/catalog/region-records';
import { propModelFile } from '#adventure/world-scene/map/map-meta';
import { BUILDINGS } from './adventure/buildings';
import { CITY_WALLS } from './adventure/city-walls';
import { MOUNTAINS } from './adventure/mountains';
import { PLANTS } from './adventure/plants';
import { type Prop, writePropGlb } from './adventure/prop-parts';
import { publishRegion } from './adventure/region-map';
import { publishFile } from './adventure/rigid-models';

/* Makes the regions of the open world, with their plants and buildings:  npx tsx tools/art/regions.ts */

for (const [type, prop] of Object.entries<Prop>({ ...PLANTS, ...BUILDINGS, ...CITY_WALLS, ...MOUNTAINS }))
  publishFile(propModelFile(type), await writePropGlb(type, prop));
for (const regionId of REGION_IDS) await publishRegion(regionId);
