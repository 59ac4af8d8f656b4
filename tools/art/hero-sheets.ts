/**
 * Photographs the heroes' files with their weapons and cloth: `npx tsx tools/art/hero-sheets.ts OUT_DIR sheet ...`.
 * A sheet has a picture for every combination of its options, each a list with commas: `hero` (all when absent; villagers by their model ids),
 * `clip`, `share`, `view` (full, wide, face, battle), `angle`, `skin` and `lod` (lod0, or lod1 for the light model). `columns` and `size` lay it out:
 * `view=face&size=300x390`, or `hero=libai&clip=attack1,cast_r&share=0.2,0.35,0.5&view=wide&columns=3`.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { openGame } from '../scene/game-page';

const DEFAULTS = {
  hero: [...HERO_DATA_TABLE.keys()].join(),
  clip: 'idle',
  share: '0.3',
  view: 'full',
  angle: '-20',
  skin: '',
  lod: 'lod0',
};

const [outDir = '.cache/heroes', ...sheets] = process.argv.slice(2);
mkdirSync(outDir, { recursive: true });
const { page, errors, close } = await openGame({ path: 'tools/art/studio/studio.html', fromSource: true });
try {
  await page.waitForFunction('window.drawSheet', undefined, { timeout: 90_000 });
  for (const [k, sheet] of sheets.entries()) {
    const options = new URLSearchParams(sheet);
    let cells: object[] = [{}];
    for (const [name, standard] of Object.entries(DEFAULTS)) {
      const values = (options.get(name) ?? standard)
        .split(',')
        .map((value) => (/^[-\d.]+$/.test(value) ? Number(value) : value));
      cells = cells.flatMap((cell) => values.map((value) => ({ ...cell, [name]: value })));
    }
    const layout = [
      cells,
      Number(options.get('columns') ?? 5),
      (options.get('size') ?? '400x520').split('x').map(Number),
    ];
    const picture: string = await page.evaluate(`drawSheet(...${JSON.stringify(layout)})`);
    writeFileSync(`${outDir}/${k + 1}.png`, Buffer.from(picture.split(',')[1]!, 'base64'));
  }
} finally {
  for (const error of errors) console.error(error);
  await close();
}
