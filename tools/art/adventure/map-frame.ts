/** What the textures of a map's ground show: its square, evenly, and around it, coarsely, the land beyond. */
export interface MapFrame {
  halfSize: number;
  /** Half the side of all land in sight; without it, the textures end with the square. */
  farM?: number;
}

/** The share of the square's texels that the margin adds on each side. */
const MARGIN = 1 / 16;

/** The width of the margin, for this many texels along the square. */
export const marginOf = ({ farM }: MapFrame, size: number): number => (farM ? MARGIN * size : 0);

/** The texture coordinate, from 0 to 1, of a distance east or south of the centre. */
export function toTexture(frame: MapFrame, metres: number): number {
  const { halfSize, farM = halfSize } = frame;
  const margin = marginOf(frame, 1);
  const far = Math.abs(metres);
  const along =
    far <= halfSize ? far / (2 * halfSize) : 0.5 + (margin * (far - halfSize)) / Math.max(1, farM - halfSize);
  return 0.5 + (Math.sign(metres) * Math.min(0.5 + margin, along)) / (1 + 2 * margin);
}

/** The reverse of `toTexture`. */
export function fromTexture(frame: MapFrame, share: number): number {
  const { halfSize, farM = halfSize } = frame;
  const margin = marginOf(frame, 1);
  const along = Math.abs(share - 0.5) * (1 + 2 * margin);
  const far = along <= 0.5 ? 2 * halfSize * along : halfSize + ((farM - halfSize) * (along - 0.5)) / margin;
  return Math.sign(share - 0.5) * far;
}
