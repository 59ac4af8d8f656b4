/**
 * Photographs the regions of the open world for the cards of its map: `npx tsx tools/art/region-cards.ts [region ...]`.
 * They lie in `public/assets/world/cards/` and are committed; run it again when a region has changed.
 */
import { execFileSync } from 'node:child_process';
import { mkdirSync, readdirSync, rmSync } from 'node:fs';
import sharp from 'sharp';
import { REGION_IDS, type RegionId } from '#adventure/world/catalog/region-records';

/** Position of the camera, in the options of `tools/scene/region.ts`. */
const VIEWS: Record<RegionId, string> = {
  taoyuan: 'x=0&z=43&up=17&pitch=9',
  yujing: 'x=0&z=26&up=20&pitch=1',
  yunhai: 'x=0&z=50&up=18&pitch=3&yaw=-9',
  yaoyu: 'x=0&z=40&up=20&pitch=1',
};
const CARD = { width: 400, height: 600 };
const SHOTS = '.cache/region-cards';
const CARDS = 'public/assets/world/cards';

const wanted = process.argv.slice(2);
const regions = REGION_IDS.filter((id) => wanted.length === 0 || wanted.includes(id));
const shots = regions.map((id) => `world_${id}?page=region&size=draft&look=air&${VIEWS[id]}`);
rmSync(SHOTS, { recursive: true, force: true });
const photograph = ['--import', 'tsx', 'tools/scene/screenshots.ts', SHOTS, ...shots];
execFileSync(process.execPath, photograph, { stdio: 'inherit' });
mkdirSync(CARDS, { recursive: true });
for (const id of regions) {
  const shot = readdirSync(SHOTS).find((name) => name.startsWith(`world_${id}`));
  const card = sharp(`${SHOTS}/${shot}`).resize(CARD).modulate({ saturation: 1.08 });
  await card.webp({ quality: 80 }).toFile(`${CARDS}/${id}.webp`);
}
