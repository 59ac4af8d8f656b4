import { makeCanvas } from '#client/touch-hud/draw/hud-pictures';
import type { Box } from '#client/touch-hud/layout/layout-records';
import { clamp01 } from '#core/kernel/geometry';
import { FOG_GRID_BYTES, FOG_GRID_CELLS, type FogGrid, FOG_GRID_SIDE as SIDE } from '#shared/wire/fog-codec';

const FOG = { red: 3, green: 8, blue: 17, alpha: 204 };
const BLUR_PASSES = 3;
const COARSE = { side: 30, color: 'rgba(3, 8, 17, 0.78)' };

/** Alpha of the fog for each degree of visibility after the blur, 0 to 255. */
const FOG_ALPHAS = Uint8Array.from({ length: 256 }, (_, seen) => {
  const s = clamp01((seen / 255 - 0.16) / 0.68);
  return Math.round((1 - s * s * (3 - 2 * s)) * FOG.alpha);
});

/** The fog of war over a minimap, with soft edges. Its image is only updated when the grid has changed. */
export class MinimapFogLayer {
  private readonly prevFog = new Uint8Array(FOG_GRID_BYTES);
  private readonly scratchA = new Uint8Array(FOG_GRID_CELLS);
  private readonly scratchB = new Uint8Array(FOG_GRID_CELLS);
  private fogCtx: CanvasRenderingContext2D | null = null;
  private imageData: ImageData | undefined;

  /** Stretched over the box. The map's y grows upward. */
  draw(context: CanvasRenderingContext2D, fog: FogGrid, box: Box): void {
    this.fogCtx ??= makeCanvas(SIDE, SIDE);
    if (!this.fogCtx) {
      drawCoarseFog(context, fog, box);
      return;
    }
    if (!this.imageData || this.hasFogChanged(fog)) {
      this.imageData ??= this.fogCtx.createImageData(SIDE, SIDE);
      this.prevFog.set(fog.subarray(0, FOG_GRID_BYTES));
      blurFogBitmapToAlpha(fog, this.imageData.data, this.scratchA, this.scratchB);
      this.fogCtx.putImageData(this.imageData, 0, 0);
    }
    context.drawImage(this.fogCtx.canvas, box.x, box.y, box.w, box.h);
  }

  /** Compares the bytes, because the same grid object may be changed in place. */
  private hasFogChanged(fog: FogGrid): boolean {
    const length = Math.min(fog.length, FOG_GRID_BYTES);
    for (let index = 0; index < length; index++) if (fog[index] !== this.prevFog[index]) return true;
    return false;
  }
}

/** Writes the fog's image with four bytes per cell, starting with the row at the top of the map. */
export function blurFogBitmapToAlpha(
  fog: FogGrid,
  pixels: Uint8ClampedArray,
  plane: Uint8Array = new Uint8Array(FOG_GRID_CELLS),
  spare: Uint8Array = new Uint8Array(FOG_GRID_CELLS),
): void {
  for (let row = 0; row < SIDE; row++) {
    const start = (SIDE - 1 - row) * SIDE;
    for (let column = 0; column < SIDE; column++) plane[start + column] = 255 * bitAt(fog, row, column);
  }
  for (let pass = 0; pass < BLUR_PASSES; pass++) {
    blurRowsIntoColumns(plane, spare);
    blurRowsIntoColumns(spare, plane);
  }
  for (let cell = 0; cell < FOG_GRID_CELLS; cell++) {
    pixels[4 * cell] = FOG.red;
    pixels[4 * cell + 1] = FOG.green;
    pixels[4 * cell + 2] = FOG.blue;
    pixels[4 * cell + 3] = FOG_ALPHAS[plane[cell]!]!;
  }
}

/**
 * Blurs each row with the weights 1, 2, 1 and writes it as a column. Two passes therefore blur in both
 * directions. At an edge, the cell itself replaces its missing neighbour.
 */
function blurRowsIntoColumns(from: Uint8Array, to: Uint8Array): void {
  for (let row = 0; row < SIDE; row++) {
    const start = row * SIDE;
    let left = from[start]!;
    let here = left;
    for (let column = 0; column < SIDE; column++) {
      const right = column < SIDE - 1 ? from[start + column + 1]! : here;
      to[column * SIDE + row] = (left + 2 * here + right + 2) >> 2;
      left = here;
      here = right;
    }
  }
}

/** Used where no image can be created. Cells overlap a little to hide the seams. */
function drawCoarseFog(context: CanvasRenderingContext2D, fog: FogGrid, { x, y, w, h }: Box): void {
  const { side, color } = COARSE;
  context.fillStyle = color;
  for (let down = 0; down < side; down++) {
    for (let across = 0; across < side; across++) {
      if (bitAt(fog, Math.floor(((side - 1 - down) / side) * SIDE), Math.floor((across / side) * SIDE)))
        continue;
      context.fillRect(x + (across * w) / side, y + (down * h) / side, w / side + 0.5, h / side + 0.5);
    }
  }
}

/** Cells that a short grid does not contain count as hidden. */
function bitAt(fog: FogGrid, row: number, column: number): number {
  const cell = row * SIDE + column;
  return ((fog[cell >> 3] ?? 0) >> (cell & 7)) & 1;
}
