import type { HudFrame } from '#client/touch-hud/draw/hud-frame';
import type { HudPen } from '#client/touch-hud/draw/hud-pen';
import type { HudImage } from '#client/touch-hud/draw/hud-pictures';

/** In dp. The default position is the pen's origin. */
interface Disc {
  x?: number;
  y?: number;
  r: number;
}

interface Portrait extends Disc {
  heroId: string | undefined;
  /** Without a picture, the label is drawn on a disc of this colour. */
  label: string;
  ground: string;
  dimmed?: boolean;
}

/** The caller draws the ring around it. */
export function drawCircularPortrait({ pen, pictures }: HudFrame, portrait: Portrait): void {
  const { x = 0, y = 0, r, label, ground } = portrait;
  const image = pictures.getPortraitImage(portrait.heroId);
  if (image) stampRound(pen, image, portrait);
  else {
    const paint = (stamp: HudPen) => {
      stamp.circle(0, 0, r).fill(ground).clip();
      const { text } = stamp.font(8, 0.95 * r).truncateTextCached(label, 2.1 * r, false);
      stamp.text(text, 0, 0.5, '#F8FAFC');
    };
    pen.stamp(x, y, r, paint, ground + label);
  }
  if (portrait.dimmed) pen.circle(x, y, r).fill('rgba(8, 12, 20, 0.62)');
}

/** Returns whether there was a picture. `dim` is how strongly it is darkened. */
export function drawCircularIconImage(
  { pen, pictures }: HudFrame,
  url: string | null | undefined,
  disc: Disc & { dim?: number },
): boolean {
  const image = pictures.getAssetImage(url);
  if (!image) return false;
  stampRound(pen, image, disc);
  const { x = 0, y = 0, r, dim } = disc;
  if (dim) pen.circle(x, y, r).fill(`rgba(6, 10, 20, ${dim})`);
  return true;
}

/** Draws an icon whole and without a background. Returns whether there was a picture. */
export function drawEmblem({ pen, pictures }: HudFrame, url: string, { x = 0, y = 0, r }: Disc): boolean {
  const image = pictures.getAssetImage(url);
  if (image) pen.stamp(x, y, r, ({ context }) => context.drawImage(image, -r, -r, 2 * r, 2 * r), url);
  return image !== null;
}

/** Shows the top part of tall pictures, because that is where a hero card has its face. */
function stampRound(pen: HudPen, image: HudImage, { x = 0, y = 0, r }: Disc): void {
  const paint = (stamp: HudPen) => {
    const side = Math.min(image.width, image.height);
    stamp.circle(0, 0, r).clip();
    stamp.context.drawImage(image, (image.width - side) / 2, 0, side, side, -r, -r, 2 * r, 2 * r);
  };
  pen.stamp(x, y, r, paint, image);
}
