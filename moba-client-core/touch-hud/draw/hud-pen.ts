import { makeCanvas } from '#client/touch-hud/draw/hud-pictures';
import { TURN } from '#core/kernel/geometry';
import { translate } from '#shared/text/translate';

export const TOP_ANGLE = -Math.PI / 2;

export type Paint = string | CanvasGradient;
/** Gradient stops: positions from 0 to 1 with their colours. */
export type Stops = readonly (readonly [at: number, color: string])[];
/** Paints around the origin, at most `reach` dp to each side. */
export type StampPainter = (pen: HudPen, reach: number) => void;

const OUTLINE = { color: 'rgba(4, 10, 20, 0.88)', width: 2.4 };
const FACES = {
  bold: ['bold', 'sans-serif'],
  regular: ['normal', 'sans-serif'],
  serif: ['900', '"Noto Serif SC", "Noto Serif CJK SC", "Songti SC", serif'],
} as const;
const MAX_CUT_TEXTS = 256;

/**
 * Draws in dp around a movable origin, so that drawing code does not depend on the screen. A shape is traced
 * first and then filled or stroked: `pen.circle(0, 0, 8).fill(INK).stroke(GOLD, 1)`. A pen serves one canvas
 * at one scale.
 */
export class HudPen {
  private originX = 0;
  private originY = 0;
  private currentFont = '';
  private readonly fonts = { bold: [], regular: [], serif: [] } as Record<keyof typeof FACES, string[]>;
  private readonly stamps = new Map<unknown, Map<number, CanvasImageSource>>();
  private readonly truncatedTextCache = new Map<string, { text: string; width: number }>();

  constructor(
    readonly context: CanvasRenderingContext2D,
    readonly dpScale: number,
    readonly pixelRatio: number,
  ) {}

  /** Replaces the context's transform until `end` is called. */
  begin(): void {
    const { context, density } = this;
    context.save();
    context.resetTransform?.();
    context.scale(density, density);
    context.lineCap = 'round';
    context.lineJoin = 'round';
    context.textBaseline = 'middle';
    this.originX = 0;
    this.originY = 0;
    this.currentFont = '';
  }

  end(): void {
    this.context.restore();
  }

  /** Moves the origin to a point in layout pixels, rounded to a device pixel so that stamps stay sharp. */
  at(x: number, y: number, alpha = 1): this {
    const originX = Math.round(x * this.pixelRatio) / this.density;
    const originY = Math.round(y * this.pixelRatio) / this.density;
    this.context.translate(originX - this.originX, originY - this.originY);
    this.originX = originX;
    this.originY = originY;
    return this.alpha(alpha);
  }

  alpha(alpha: number): this {
    this.context.globalAlpha = alpha;
    return this;
  }

  inDp(layoutPixels: number): number {
    return layoutPixels / this.dpScale;
  }

  /**
   * `restore` undoes all clips, rotations, scales and fades since this call. Don't move the origin in
   * between.
   */
  save(): this {
    this.context.save();
    return this;
  }

  restore(): void {
    this.context.restore();
    this.currentFont = '';
  }

  shift(x: number, y: number): this {
    this.context.translate(x, y);
    return this;
  }

  turn(angle: number): this {
    this.context.rotate(angle);
    return this;
  }

  zoom(factor: number): this {
    this.context.scale(factor, factor);
    return this;
  }

  fade(factor: number): this {
    this.context.globalAlpha *= factor;
    return this;
  }

  // ---------------------------------------------------------------- shapes

  circle(x: number, y: number, r: number): this {
    this.context.beginPath();
    this.context.arc(x, y, r, 0, TURN);
    return this;
  }

  /** An arc around the origin, clockwise. */
  arc(r: number, from: number, to: number): this {
    this.context.beginPath();
    this.context.arc(0, 0, r, from, to);
    return this;
  }

  /** The first part of a ring, clockwise from the top. */
  dial(r: number, share: number): this {
    return this.arc(r, TOP_ANGLE, TOP_ANGLE + share * TURN);
  }

  /** The sector between a clock hand at `share` and the top. */
  sectorAfter(r: number, share: number): this {
    this.arc(r, TOP_ANGLE + share * TURN, TOP_ANGLE + TURN);
    this.context.lineTo(0, 0);
    return this;
  }

  rect(x: number, y: number, w: number, h: number): this {
    this.context.beginPath();
    this.context.rect(x, y, w, h);
    return this;
  }

  /** A rectangle with its corners cut off. */
  traceChamferRect(x: number, y: number, w: number, h: number, chamfer: number): this {
    const k = Math.min(chamfer, 0.25 * w, 0.45 * h);
    const right = x + w;
    const bottom = y + h;
    this.from(x + k, y)
      .to(right - k, y)
      .to(right, y + k)
      .to(right, bottom - k);
    return this.to(right - k, bottom)
      .to(x + k, bottom)
      .to(x, bottom - k)
      .to(x, y + k)
      .close();
  }

  /** A diagonal cross. */
  cross(x: number, y: number, arm: number): this {
    return this.from(x - arm, y - arm)
      .to(x + arm, y + arm)
      .andFrom(x + arm, y - arm)
      .to(x - arm, y + arm);
  }

  /** A triangle that points away from the origin. Its base is `spread` radians wide to either side. */
  pointer(angle: number, base: number, tip: number, spread: number): this {
    return this.path()
      .toPolar(angle - spread, base)
      .toPolar(angle, tip)
      .toPolar(angle + spread, base)
      .close();
  }

  path(): this {
    this.context.beginPath();
    return this;
  }

  from(x: number, y: number): this {
    return this.path().andFrom(x, y);
  }

  andFrom(x: number, y: number): this {
    this.context.moveTo(x, y);
    return this;
  }

  to(x: number, y: number): this {
    this.context.lineTo(x, y);
    return this;
  }

  toPolar(angle: number, r: number): this {
    return this.to(Math.cos(angle) * r, Math.sin(angle) * r);
  }

  close(): this {
    this.context.closePath();
    return this;
  }

  fill(paint: Paint): this {
    this.context.fillStyle = paint;
    this.context.fill();
    return this;
  }

  stroke(paint: Paint, width: number): this {
    this.context.strokeStyle = paint;
    this.context.lineWidth = width;
    this.context.stroke();
    return this;
  }

  /** A line with a dark outline, so that it is visible on any background. */
  strokeOutlined(paint: Paint, width: number): this {
    return this.stroke(OUTLINE.color, width + 1.6).stroke(paint, width);
  }

  clip(): this {
    this.context.clip();
    return this;
  }

  // ---------------------------------------------------------------- shading

  linear(x0: number, y0: number, x1: number, y1: number, stops: Stops): Paint {
    return withStops(this.context.createLinearGradient?.(x0, y0, x1, y1), stops);
  }

  /** A radial gradient around the origin. */
  radial(inner: number, outer: number, stops: Stops): Paint {
    return withStops(this.context.createRadialGradient?.(0, 0, inner, 0, 0, outer), stops);
  }

  /** A sphere around the origin, lit from the upper left. */
  fillOrb(r: number, light: string, middle: string, dark: string): this {
    const gradient = this.context.createRadialGradient?.(-0.28 * r, -0.32 * r, 0.12 * r, 0, 0, r);
    return this.circle(0, 0, r).fill(
      withStops(gradient, [
        [0, light],
        [0.58, middle],
        [1, dark],
      ]),
    );
  }

  /**
   * Drawings that are expensive and never change (clips, gradients, ornaments) are painted once at the
   * device's pixel density and then copied. `key` identifies the picture. By default it is the painter
   * function itself, so pass a key if that function is created anew each time.
   */
  stamp(x: number, y: number, reach: number, paint: StampPainter, key: unknown = paint): this {
    const half = Math.ceil(reach * this.density);
    const picture = this.stamps.get(key)?.get(half) ?? this.cutStamp(reach, paint, key);
    if (picture) {
      const side = (2 * half) / this.density;
      this.context.drawImage(picture, x - side / 2, y - side / 2, side, side);
    } else {
      paint(this.save().shift(x, y), reach);
      this.restore();
    }
    return this;
  }

  /** Copies part of a sheet that is as large as this canvas to the same position. */
  copy(sheet: HTMLCanvasElement, box: { x: number; y: number; w: number; h: number }): void {
    const pixelAt = (place: number, side: number) =>
      Math.min(side, Math.max(0, Math.round(place * this.pixelRatio)));
    const left = pixelAt(box.x, sheet.width);
    const top = pixelAt(box.y, sheet.height);
    const w = pixelAt(box.x + box.w, sheet.width) - left;
    const h = pixelAt(box.y + box.h, sheet.height) - top;
    if (w <= 0 || h <= 0) return;
    const { density } = this.at(0, 0);
    this.context.drawImage(sheet, left, top, w, h, left / density, top / density, w / density, h / density);
  }

  private cutStamp(reach: number, paint: StampPainter, key: unknown): CanvasImageSource | undefined {
    const half = Math.ceil(reach * this.density);
    const context = makeCanvas(2 * half, 2 * half);
    if (!context) return undefined;
    const pen = new HudPen(context, this.dpScale, this.pixelRatio);
    pen.begin();
    context.imageSmoothingQuality = 'high';
    paint(pen.shift(half / this.density, half / this.density), reach);
    pen.end();
    this.stamps.set(key, (this.stamps.get(key) ?? new Map()).set(half, context.canvas));
    return context.canvas;
  }

  // ---------------------------------------------------------------- text

  /** Sets a font size in dp that is never smaller than `least` layout pixels. */
  font(least: number, size: number, face: keyof typeof FACES = 'bold'): this {
    const pixels = Math.round(10 * Math.max(least, Math.round(size * this.dpScale)));
    const known = this.fonts[face];
    known[pixels] ??= `${FACES[face][0]} ${this.inDp(pixels / 10)}px ${FACES[face][1]}`;
    // Setting a font takes longer than drawing most shapes, so it is skipped if nothing changes.
    if (known[pixels] !== this.currentFont) this.context.font = this.currentFont = known[pixels];
    return this;
  }

  /** Draws a text after translating it to the player's language. */
  text(text: string, x: number, y: number, color: Paint, align: CanvasTextAlign = 'center'): this {
    this.context.textAlign = align;
    this.context.fillStyle = color;
    this.context.fillText(translate(text), x, y);
    return this;
  }

  outlinedText(text: string, x: number, y: number, color: Paint, align: CanvasTextAlign = 'center'): this {
    const { context } = this;
    context.textAlign = align;
    context.strokeStyle = OUTLINE.color;
    context.lineWidth = OUTLINE.width;
    context.strokeText(translate(text), x, y);
    return this.text(text, x, y, color, align);
  }

  /** As much of the text as fits with the current font, but at least one character. */
  truncateTextCached(source: string, maxWidth: number, ellipsis: boolean): { text: string; width: number } {
    const text = translate(source);
    const limit = Math.max(1, Math.round(maxWidth));
    const key = `${this.currentFont}|${limit}|${Number(ellipsis)}|${text}`;
    const known = this.truncatedTextCache.get(key);
    if (known) return known;
    const widthOf = (shown: string) => this.context.measureText(shown).width;
    const ending = ellipsis && widthOf(text) > limit ? '…' : '';
    const kept = [...text];
    while (kept.length > 1 && widthOf(kept.join('') + ending) > limit) kept.pop();
    const cut = kept.join('') + ending;
    const entry = { text: cut, width: widthOf(cut) };
    if (this.truncatedTextCache.size >= MAX_CUT_TEXTS) this.truncatedTextCache.clear();
    this.truncatedTextCache.set(key, entry);
    return entry;
  }

  /** Device pixels per dp. */
  private get density(): number {
    return this.dpScale * this.pixelRatio;
  }
}

/** Where the context has no gradients, the middle colour is used. */
function withStops(gradient: CanvasGradient | undefined, stops: Stops): Paint {
  if (!gradient) return stops[stops.length >> 1]![1];
  for (const [at, color] of stops) gradient.addColorStop(at, color);
  return gradient;
}
