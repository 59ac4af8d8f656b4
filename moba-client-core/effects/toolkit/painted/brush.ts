/** Drawing functions for all painted sprites. Shapes are SVG paths in canvas pixels. */

export type Pen = CanvasRenderingContext2D;

export const SPRITE_PIXELS = 256;
export const MIDDLE = SPRITE_PIXELS / 2;

type Ink = string | CanvasGradient;
type Stroke = readonly [width: number, ink: Ink];
type Circle = readonly [x: number, y: number, radius: number];
/** Colours by their position in a gradient, from 0 to 1. */
type Stops = Readonly<Record<number, string>>;

/** Applied in this order: the outline stays visible as a rim around the fill. */
export interface Coats {
  outline?: Stroke;
  fill?: Ink;
  line?: Stroke;
  join?: CanvasLineJoin;
}

export function paint(pen: Pen, shape: string, { outline, fill, line, join = 'round' }: Coats): void {
  const path = new Path2D(shape);
  pen.lineJoin = join;
  pen.lineCap = 'round';
  if (outline) stroke(pen, path, outline);
  if (fill) {
    pen.fillStyle = fill;
    pen.fill(path);
  }
  if (line) stroke(pen, path, line);
}

export function write(
  pen: Pen,
  glyph: string,
  { y, font, outline, fill }: { y: number; font: string; outline: Stroke; fill: Ink },
): void {
  pen.font = font;
  pen.textAlign = 'center';
  pen.textBaseline = 'middle';
  pen.lineJoin = 'round';
  [pen.lineWidth, pen.strokeStyle] = outline;
  pen.strokeText(glyph, MIDDLE, y);
  pen.fillStyle = fill;
  pen.fillText(glyph, MIDDLE, y);
}

/** A glow over the whole canvas. */
export function halo(pen: Pen, circles: readonly [Circle, Circle], stops: Stops): void {
  pen.fillStyle = radial(pen, circles, stops);
  pen.fillRect(0, 0, SPRITE_PIXELS, SPRITE_PIXELS);
}

/** Draws with the origin in the middle of the canvas and a clockwise rotation. */
export function turned(pen: Pen, angle: number, work: () => void): void {
  pen.save();
  pen.translate(MIDDLE, MIDDLE);
  pen.rotate(angle);
  work();
  pen.restore();
}

export function radial(pen: Pen, [from, to]: readonly [Circle, Circle], stops: Stops): CanvasGradient {
  return withStops(pen.createRadialGradient(...from, ...to), stops);
}

export function linear(
  pen: Pen,
  way: readonly [number, number, number, number],
  stops: Stops,
): CanvasGradient {
  return withStops(pen.createLinearGradient(...way), stops);
}

export function vertical(pen: Pen, [top, bottom]: readonly [number, number], stops: Stops): CanvasGradient {
  return linear(pen, [MIDDLE, top, MIDDLE, bottom], stops);
}

/** Two circles around a point on the vertical centre line of the canvas. */
export function between(inner: number, outer: number, y = MIDDLE): [Circle, Circle] {
  return [
    [MIDDLE, y, inner],
    [MIDDLE, y, outer],
  ];
}

export function disc(radius: number, x = MIDDLE, y = MIDDLE): string {
  const half = `A${radius} ${radius} 0 1 1`;
  return `M${x - radius} ${y} ${half} ${x + radius} ${y} ${half} ${x - radius} ${y}Z`;
}

/** A point at an angle and a distance from the middle. */
export function polar(angle: number, radius: number): string {
  return `${MIDDLE + radius * Math.cos(angle)} ${MIDDLE + radius * Math.sin(angle)}`;
}

/** The first point is at the top. */
export function star(points: number, outer: number, inner: number): string {
  const corners = Array.from({ length: 2 * points }, (_, k) =>
    polar((k * Math.PI) / points - Math.PI / 2, k % 2 === 0 ? outer : inner),
  );
  return `M${corners.join(' ')}Z`;
}

function stroke(pen: Pen, path: Path2D, how: Stroke): void {
  [pen.lineWidth, pen.strokeStyle] = how;
  pen.stroke(path);
}

function withStops(gradient: CanvasGradient, stops: Stops): CanvasGradient {
  for (const [place, color] of Object.entries(stops)) gradient.addColorStop(Number(place), color);
  return gradient;
}
