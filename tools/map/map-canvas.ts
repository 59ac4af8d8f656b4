/*
 * Rasterises polygons, lines and discs into a buffer of floating-point colours that has twice the
 * resolution of the final picture in each direction. Shapes are converted from map units to buffer
 * cells, tested at cell centres and mixed in by blend, in the order of the calls. Averaging blocks
 * of cells in toPicture then smooths the edges. The buffer starts out black.
 */
import { clamp, pointSegmentDistSq } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { Picture } from './png';

export type Colour = readonly [red: number, green: number, blue: number];

const OVERSAMPLING = 2;

/** Paints shapes given in map units, with y upward, at a number of map units per pixel. */
export class MapCanvas {
  private readonly width: number;
  private readonly height: number;
  private readonly scale: number;
  private readonly pixels: Float32Array;

  constructor(mapWidth: number, mapHeight: number, unitsPerPixel: number) {
    // Buffer cells per map unit: at 10 units per pixel this is 0.2.
    this.scale = OVERSAMPLING / unitsPerPixel;
    // Rounding up before multiplying keeps the size a multiple of OVERSAMPLING, so toPicture can
    // divide it evenly.
    this.width = Math.ceil(mapWidth / unitsPerPixel) * OVERSAMPLING;
    this.height = Math.ceil(mapHeight / unitsPerPixel) * OVERSAMPLING;
    this.pixels = new Float32Array(this.width * this.height * 3);
  }

  polygon(outline: readonly Vec2[], colour: Colour, opacity = 1): void {
    const corners = outline.map((point) => this.toPixel(point));
    // Limits the rows to the canvas. An empty outline gives infinite bounds and no rows, so
    // rowCrossings is not called without corners.
    const top = Math.max(0, Math.floor(Math.min(...corners.map(({ y }) => y))));
    const bottom = Math.min(this.height - 1, Math.ceil(Math.max(...corners.map(({ y }) => y))));
    for (let row = top; row <= bottom; row++) {
      const crossings = rowCrossings(corners, row + 0.5);
      for (let i = 0; i + 1 < crossings.length; i += 2) {
        // A cell is painted if its centre lies from the first crossing up to, but not including,
        // the second. Crossings at 2.5 and 5.5 fill columns 2 to 4, and a neighbour starting at
        // 5.5 begins at column 5, so shared edges are not blended twice.
        const from = Math.max(0, Math.ceil(crossings[i]! - 0.5));
        const to = Math.min(this.width - 1, Math.ceil(crossings[i + 1]! - 0.5) - 1);
        for (let column = from; column <= to; column++) this.blend(column, row, colour, opacity);
      }
    }
  }

  line(points: readonly Vec2[], width: number, colour: Colour, opacity = 1): void {
    const half = (width * this.scale) / 2;
    for (let i = 0; i + 1 < points.length; i++) {
      const [a, b] = [this.toPixel(points[i]!), this.toPixel(points[i + 1]!)];
      // The bounds may reach beyond the canvas; blend drops those cells.
      for (let row = Math.floor(Math.min(a.y, b.y) - half); row <= Math.max(a.y, b.y) + half; row++) {
        for (
          let column = Math.floor(Math.min(a.x, b.x) - half);
          column <= Math.max(a.x, b.x) + half;
          column++
        ) {
          const distanceSq = pointSegmentDistSq(column + 0.5, row + 0.5, a.x, a.y, b.x, b.y);
          if (distanceSq <= half * half) this.blend(column, row, colour, opacity);
        }
      }
    }
  }

  disc(center: Vec2, radius: number, colour: Colour, opacity = 1): void {
    // A segment of no length leaves only its round cap, which is the disc.
    this.line([center, center], 2 * radius, colour, opacity);
  }

  /** Sets the colour of each pixel from its position on the map. */
  shade(colourAt: (point: Vec2) => Colour | undefined): void {
    for (let row = 0; row < this.height; row++) {
      for (let column = 0; column < this.width; column++) {
        // Reverses toPixel for the centre of the cell.
        const y = (this.height - row - 0.5) / this.scale;
        const colour = colourAt({ x: (column + 0.5) / this.scale, y });
        if (colour) this.blend(column, row, colour, 1);
      }
    }
  }

  toPicture(): Picture {
    const width = this.width / OVERSAMPLING;
    const height = this.height / OVERSAMPLING;
    const pixels = new Uint8Array(width * height * 3);
    for (let i = 0; i < pixels.length; i++) {
      // In a picture 1500 wide, index 4504 is channel 1 of the pixel at x 1, y 1.
      const [channel, x, y] = [i % 3, Math.floor(i / 3) % width, Math.floor(i / 3 / width)];
      let sum = 0;
      for (let k = 0; k < OVERSAMPLING ** 2; k++) {
        const column = x * OVERSAMPLING + (k % OVERSAMPLING);
        const row = y * OVERSAMPLING + Math.floor(k / OVERSAMPLING);
        sum += this.pixels[(row * this.width + column) * 3 + channel]!;
      }
      // A Uint8Array would wrap 256 round to 0, hence the clamp.
      pixels[i] = clamp(Math.round(sum / OVERSAMPLING ** 2), 0, 255);
    }
    return { width, height, pixels };
  }

  private toPixel({ x, y }: Vec2): Vec2 {
    return { x: x * this.scale, y: this.height - y * this.scale };
  }

  private blend(column: number, row: number, colour: Colour, opacity: number): void {
    // Without the column check, column -1 would paint the last cell of the row above.
    if (column < 0 || row < 0 || column >= this.width || row >= this.height) return;
    const start = (row * this.width + column) * 3;
    for (let channel = 0; channel < 3; channel++) {
      const before = this.pixels[start + channel]!;
      // At opacity 0.75, a value of 100 painted with 200 becomes 175.
      this.pixels[start + channel] = before + (colour[channel]! - before) * opacity;
    }
  }
}

function rowCrossings(corners: readonly Vec2[], y: number): number[] {
  const crossings: number[] = [];
  let from = corners.at(-1)!;
  for (const to of corners) {
    // An edge counts if exactly one of its ends lies below the row. This skips level edges, which
    // would divide by zero, and counts a corner shared by two edges correctly, so the crossings
    // come in pairs.
    if (from.y > y !== to.y > y) crossings.push(from.x + ((to.x - from.x) * (y - from.y)) / (to.y - from.y));
    from = to;
  }
  return crossings.sort((a, b) => a - b);
}
