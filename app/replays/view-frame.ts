import { drawsInSoftware } from '#app/shell/picture-quality';

/** The canvases of a battle view. */
export interface ViewCanvases {
  canvas3d: HTMLCanvasElement;
  canvasOverlay: HTMLCanvasElement;
}

/**
 * Calls the listener after every frame has been drawn, with the time by which the match was moved on for it.
 * Returns a function that unsubscribes it.
 */
export type RegisterPostRender = (listener: (dtSec: number) => void) => () => void;

/**
 * Copies the middle of the view so that it fills the surface. May only be called by a post-render listener,
 * because the 3D canvas is empty at any other time.
 */
export function copyView(surface: CanvasRenderingContext2D, { canvas3d, canvasOverlay }: ViewCanvases): void {
  const { width, height } = surface.canvas;
  const excess = canvas3d.width / canvas3d.height / (width / height);
  const [partX, partY] = excess > 1 ? [1 / excess, 1] : [1, excess];
  for (const layer of [canvas3d, canvasOverlay]) {
    const [w, h] = [layer.width * partX, layer.height * partY];
    if (w > 0 && h > 0)
      surface.drawImage(layer, (layer.width - w) / 2, (layer.height - h) / 2, w, h, 0, 0, width, height);
  }
}

/**
 * Creates an invisible canvas for recording. It must not be desynchronized, because frames would be missing
 * in the recording.
 */
export function createFilmSurface(width: number, height: number): CanvasRenderingContext2D | null {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  return canvas.getContext('2d', { alpha: false, willReadFrequently: drawsInSoftware() });
}
