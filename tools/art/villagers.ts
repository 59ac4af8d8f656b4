/** Writes the model files of the open world's people and their entries in the asset catalog: `npx tsx tools/art/villagers.ts [model id ...]`. */
import { publishModel } from './files/catalog-writer';
import { writeGlb } from './files/glb-writer';
import { RESIDENTS } from './villagers/residents';
import { buildVillagerModel } from './villagers/villager-model';

const wanted = process.argv.slice(2);
for (const [name, villager] of Object.entries(RESIDENTS)) {
  if (wanted.length > 0 && !wanted.includes(name)) continue;
  const model = await buildVillagerModel(name, villager);
  const glb = await writeGlb(model);
  publishModel(name, glb);
  const triangles = model.parts.reduce((sum, { indices }) => sum + indices.length / 3, 0);
  console.log(`${name}: ${triangles} triangles, ${Math.round(glb.length / 1024)} KB`);
}
