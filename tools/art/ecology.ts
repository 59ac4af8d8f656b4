import { propModelFile } from '#adventure/world-scene/map/map-meta';
import { partOf, publishFile, writeRigidGlb } from './adventure/rigid-models';
import { CRITTERS } from './ecology/critters';
import { PLANTS } from './ecology/plants';
import { publishCatalog } from './files/catalog-writer';

/* Makes the plants, critters and lanterns that live on the battle map:  npx tsx tools/art/ecology.ts */

for (const [name, shape] of Object.entries(PLANTS))
  publishFile(propModelFile(name), await writeRigidGlb(name, [partOf(shape(), { name: 'solid' })]));
for (const [name, sculpt] of Object.entries(CRITTERS)) {
  const { parts, clips } = sculpt();
  publishFile(propModelFile(name), await writeRigidGlb(name, parts, clips));
}
publishCatalog();
