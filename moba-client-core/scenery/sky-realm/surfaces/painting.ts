export type Brush = CanvasRenderingContext2D;

/** In memory, as a texture is uploaded only once. Nothing where the page can't paint. */
export function openCanvas(width: number, height: number): Brush | null {
  if (typeof document === 'undefined') return null;
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  return canvas.getContext('2d', { willReadFrequently: true });
}

interface Area {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Downward, or from left to right; each colour stands at its share of the way. */
export function fillGradient(
  brush: Brush,
  { x, y, width, height }: Area,
  colours: Readonly<Record<number, string>>,
  isSideways = false,
): void {
  const gradient = brush.createLinearGradient(x, y, isSideways ? x + width : x, isSideways ? y : y + height);
  for (const [share, colour] of Object.entries(colours)) gradient.addColorStop(Number(share), colour);
  brush.fillStyle = gradient;
  brush.fillRect(x, y, width, height);
}
