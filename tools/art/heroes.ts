/** Writes the heroes' model files and their entries in the asset catalog: `npx tsx tools/art/heroes.ts [hero id ...]`. */
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { publishModel } from './files/catalog-writer';
import { writeGlb } from './files/glb-writer';
import { HIT_TIME } from './heroes/clips/performances';
import { buildHeroModel } from './heroes/hero-model';

const wanted = process.argv.slice(2);
for (const hero of HERO_DATA_TABLE.values()) {
  if (wanted.length > 0 && !wanted.includes(hero.id)) continue;
  const model = await buildHeroModel(hero);
  const glb = await writeGlb(model);
  const attacks = model.clips.filter(({ name }) => name.startsWith('attack'));
  publishModel(model.name, glb, {
    animations: attacks.map(({ name, duration }) => ({ name, duration, hitTime: HIT_TIME })),
  });
  const triangles = model.parts.reduce((sum, { indices }) => sum + indices.length / 3, 0);
  console.log(
    `${model.name}: ${triangles} triangles, ${model.joints.length} bones, ${Math.round(glb.length / 1024)} KB`,
  );
}
