/**
 * Makes the portraits, cards, posters, backdrops and crests in `public/assets/`: `npx tsx tools/art/pictures.ts [word ...]`
 * makes those whose path holds one of the words. Figures are photographed once and kept in `.cache/cutouts/`;
 * delete that after a change to weapons, cloth or the studio's light.
 */
import { mkdirSync } from 'node:fs';
import { dirname } from 'node:path';
import sharp, { type Sharp } from 'sharp';
import { backdrops } from './pictures/backdrops';
import { crests } from './pictures/crests';
import { groupPictures } from './pictures/group-pictures';
import { heroPictures } from './pictures/hero-pictures';
import { Photographer } from './pictures/photographer';
import { stageCards } from './pictures/stage-cards';
import { composeTableau } from './pictures/tableau';
import { villagerPictures } from './pictures/villager-pictures';

const words = process.argv.slice(2);
const isWanted = ({ path }: { path: string }) =>
  words.length === 0 || words.some((word) => path.includes(word));

for (const { path, svg, width } of crests().filter(isWanted)) {
  await write(sharp(Buffer.from(svg)).resize(width), path);
}
const photographer = new Photographer();
try {
  const tableaux = [
    ...heroPictures(),
    ...villagerPictures(),
    ...groupPictures(),
    ...stageCards(),
    ...backdrops(),
  ];
  for (const tableau of tableaux.filter(isWanted)) {
    const drawing = await composeTableau(tableau, (shot) => photographer.take(shot));
    await write(sharp(Buffer.from(drawing), { unlimited: true }).removeAlpha(), tableau.path);
  }
} finally {
  await photographer.close();
}

async function write(picture: Sharp, path: string): Promise<void> {
  const file = `public/assets/${path}`;
  mkdirSync(dirname(file), { recursive: true });
  if (path.endsWith('.png')) picture.png({ palette: true, effort: 4 });
  else if (path.endsWith('.jpg')) picture.jpeg({ quality: 82, mozjpeg: true });
  else picture.webp({ quality: 84 });
  console.log(`${path}: ${Math.round((await picture.toFile(file)).size / 1024)} KB`);
}
