/*
 * Renders SVG drawings to image files in Vite's public folder while the configuration is being
 * resolved. Digests from the last run are compared with those of this run: what differs or is
 * absent on disk is rendered, and what is no longer drawn is deleted. The ledger is written last,
 * so a failed render leaves the old digests in place and the next run tries again.
 */
import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import sharp from 'sharp';
import type { Plugin } from 'vite';
import { paintIcons } from './icons/icon-set.ts';
import { paintInscriptionPictures } from './kit/inscription-pictures.ts';
import { paintKitPictures } from './kit/kit-pictures.ts';
import type { Painting } from './svg.ts';

/** Writes the icons and the kit's pictures into `public/assets/` before a build or the development server starts. */
export function paintedPictures(): Plugin {
  return {
    name: 'painted-pictures',
    async configResolved({ root, publicDir }) {
      if (!publicDir) return;
      const paintings = [...paintKitPictures(), ...paintInscriptionPictures(), ...paintIcons()];
      await writeChanged(paintings, join(publicDir, 'assets'), join(root, '.cache/painted-pictures.json'));
    },
  };
}

/** The ledger holds a digest of each drawing, so that only new and changed files are rendered. */
async function writeChanged(paintings: Painting[], folder: string, ledger: string): Promise<void> {
  // A ledger that is missing or can't be parsed counts as empty: all drawings are rendered and
  // nothing is deleted.
  const before: Record<string, string> = await readFile(ledger, 'utf8')
    .then(JSON.parse)
    .catch(() => ({}));
  // Only the SVG is hashed, so after a change to the encoding in `render` the ledger must be
  // deleted to renew existing files.
  const now = Object.fromEntries(
    paintings.map(({ path, svg }) => [path, createHash('sha1').update(svg).digest('hex')]),
  );
  const changed = paintings.filter(
    ({ path }) => before[path] !== now[path] || !existsSync(join(folder, path)),
  );
  const dropped = Object.keys(before).filter((path) => !now[path]);
  await Promise.all([
    ...changed.map(({ path, svg }) => render(svg, join(folder, path))),
    ...dropped.map((path) => rm(join(folder, path), { force: true })),
  ]);
  await mkdir(dirname(ledger), { recursive: true });
  await writeFile(ledger, JSON.stringify(now));
}

async function render(svg: string, file: string): Promise<void> {
  await mkdir(dirname(file), { recursive: true });
  const picture = sharp(Buffer.from(svg));
  await (file.endsWith('.png') ? picture.png() : picture.webp({ quality: 88, effort: 2 })).toFile(file);
}
