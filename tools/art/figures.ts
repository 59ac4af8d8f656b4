/**
 * Sculpts the figures that a battle shows without a model file, and writes their shapes for the page (committed):
 * `npx tsx tools/art/figures.ts`
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { brotliCompressSync } from 'node:zlib';
import { sculptBeasts } from './figures/beasts';
import { sculptMonsters } from './figures/creatures';
import { sculptHeroes } from './figures/heroes';
import { sculptMinions } from './figures/minions';
import { packShape } from './figures/pack-shape';
import { sculptRuins } from './figures/ruins';
import { sculptSmallThings } from './figures/small-things';
import { sculptStructures } from './figures/structures';

/**
 * Relative to the working directory, so the script has to be started from the folder that contains
 * moba-client-core.
 */
const FOLDER = 'moba-client-core/assets/fallback/packs';
/**
 * Each key becomes the name of a written module, so renaming one writes a new file and leaves the
 * old one in place.
 */
const PACKS = {
  structures: sculptStructures,
  minions: sculptMinions,
  heroes: sculptHeroes,
  ruins: sculptRuins,
  monsters: sculptMonsters,
  beasts: sculptBeasts,
  'small-things': sculptSmallThings,
};

mkdirSync(FOLDER, { recursive: true });
for (const [name, sculptAll] of Object.entries(PACKS)) {
  // Pairs of name and packed shape, which Object.fromEntries turns into one object below; the
  // array also gives the number of shapes to log.
  const shapes = Object.entries(sculptAll()).map(([shape, sculpted]) => [shape, packShape(sculpted)]);
  const text = [
    `import type { ShapePack } from '#client/assets/fallback/packed-shape';`,
    '/** Written by tools/art/figures.ts. */',
    `export const SHAPES: ShapePack = ${JSON.stringify(Object.fromEntries(shapes))};\n`,
  ].join('\n');
  // Replaces the whole module, so changes made to it by hand are lost.
  writeFileSync(`${FOLDER}/${name}.ts`, text);
  console.log(
    `${name}: ${shapes.length} shapes, ${(brotliCompressSync(text).length / 1024).toFixed(1)} KB compressed`,
  );
}
