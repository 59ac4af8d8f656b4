export type Brush = CanvasRenderingContext2D;

/**
 * The canvas is kept in main memory, because its content is uploaded as a texture only once. Null where no
 * canvas is available.
 */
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

/** From top to bottom, or from left to right. Each colour has a position between 0 and 1. */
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
