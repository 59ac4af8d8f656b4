/*
 * Combines pictures into one JPEG, row by row, with the file name above each as a caption. All
 * cells are prepared in parallel, then laid on a dark background in a single step.
 */
import { basename } from 'node:path';
import sharp from 'sharp';

const CELL = { width: 640, height: 360, caption: 22, gap: 8 };

/** Places pictures side by side, each below its name. */
export async function writeSheet(pictures: readonly string[], path: string): Promise<void> {
  if (pictures.length === 0) return;
  // Twice as many rows as columns, roughly: 18 pictures give 3 columns and 6 rows. Fewer than
  // three pictures still get two columns.
  const columns = Math.max(2, Math.ceil(Math.sqrt(pictures.length / 2)));
  const stepX = CELL.width + CELL.gap;
  const stepY = CELL.height + CELL.caption + CELL.gap;
  const cells = await Promise.all(
    pictures.map(async (picture, index) => {
      const left = (index % columns) * stepX;
      const top = Math.floor(index / columns) * stepY;
      const caption = `<svg width="${CELL.width}" height="${CELL.caption}"><text x="2" y="16" fill="#ddd" font-size="15" font-family="sans-serif">${basename(picture, '.png')}</text></svg>`;
      // Keeps the proportions, so a picture of another shape leaves part of its cell empty.
      const small = await sharp(picture).resize(CELL.width, CELL.height, { fit: 'inside' }).toBuffer();
      return [
        { input: Buffer.from(caption), left, top },
        { input: small, left, top: top + CELL.caption },
      ];
    }),
  );
  const height = Math.ceil(pictures.length / columns) * stepY;
  await sharp({ create: { width: columns * stepX, height, channels: 3, background: '#222' } })
    .composite(cells.flat())
    .jpeg({ quality: 85 })
    .toFile(path);
}
