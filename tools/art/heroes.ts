/** Writes the heroes' model files and their entries in the asset catalog: `npx tsx tools/art/heroes.ts [hero id ...]`. */
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { publishModelInTwoLevels } from './files/catalog-writer';
import { writeGlb } from './files/glb-writer';
import { HIT_TIME } from './heroes/clips/performances';
import { buildHeroModel } from './heroes/hero-model';
import { lightened } from './heroes/light-model';

/**
 * Ids must match exactly. Without arguments the filter below is skipped and the whole table is
 * written.
 */
const wanted = process.argv.slice(2);
for (const hero of HERO_DATA_TABLE.values()) {
  if (wanted.length > 0 && !wanted.includes(hero.id)) continue;
  const model = await buildHeroModel(hero);
  const lighter = await lightened(model);
  const [full, light] = await Promise.all([writeGlb(model), writeGlb(lighter)]);
  // Takes in `attack_crit` too. Casts get no entry, as their hits follow the cast times of the
  // skills and not one fixed share.
  const attacks = model.clips.filter(({ name }) => name.startsWith('attack'));
  // `hitTime` is a share of the duration, not seconds: 0.35 of a 0.8 second attack is 0.28
  // seconds, where the clip reaches its hit pose.
  publishModelInTwoLevels(
    model.name,
    { full, light },
    { animations: attacks.map(({ name, duration }) => ({ name, duration, hitTime: HIT_TIME })) },
  );
  const describe = ({ parts }: typeof model, { length }: Uint8Array) =>
    `${parts.reduce((sum, { indices }) => sum + indices.length / 3, 0)} triangles in ${Math.round(length / 1024)} KB`;
  console.log(
    `${model.name}, ${model.joints.length} bones: ${describe(model, full)}, light ${describe(lighter, light)}`,
  );
}
