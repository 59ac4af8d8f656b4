import sharp from 'sharp';

/** A material: its colour and how it reflects light. */
export interface Stuff {
  color: string;
  roughness: number;
  metalness: number;
  /** Share of the ambient light that it reflects; metals reflect more by default. */
  ambience?: number;
}

/** Each texture is drawn twice: once for its colours, once for roughness and metalness. */
export interface Brush {
  ink(stuff: Stuff): string;
  /** Painted light and shadow, which appear only in the colours. */
  shade(svg: string): string;
}

/** A tile of a model's texture. */
export interface Paint {
  /** Width and height in pixels; a power of two. */
  size: number;
  /** The SVG view box that fills the tile. */
  view: string;
  draw(brush: Brush): string;
  /** Parts with the same material are drawn together; defaults to the body's. */
  material?: string;
}

const ATLAS = 1024;
/** Pixels repeated around a tile, so that neighbouring tiles do not bleed into it. */
const MARGIN = 4;

/** With the full ambient light, colours would look pale and shapes flat. */
const CLOTH_AMBIENCE = 0.4;

const COLORS: Brush = { ink: ({ color }) => color, shade: (svg) => svg };
const FINISHES: Brush = {
  ink: ({ roughness, metalness, ambience = CLOTH_AMBIENCE + 0.35 * metalness }) =>
    `rgb(${Math.round(255 * ambience)},${Math.round(255 * roughness)},${Math.round(255 * metalness)})`,
  shade: () => '',
};

/** Packs all textures of a model into one picture. */
export class Atlas {
  private readonly corners = new Map<Paint, { left: number; top: number }>();

  /** Placing the largest first, along a Z-order curve, leaves no gaps between powers of two. */
  constructor(paints: Iterable<Paint>) {
    let used = 0;
    for (const paint of [...new Set(paints)].sort((a, b) => b.size - a.size)) {
      this.corners.set(paint, { left: evenBits(used), top: evenBits(used >> 1) });
      used += paint.size * paint.size;
    }
    if (used > ATLAS * ATLAS) throw new Error(`The paints need ${used} pixels, more than the atlas has.`);
  }

  uvOf(paint: Paint, u: number, v: number): [number, number] {
    const { left, top } = this.corners.get(paint)!;
    const inner = paint.size - 2 * MARGIN;
    return [(left + MARGIN + u * inner) / ATLAS, (top + MARGIN + v * inner) / ATLAS];
  }

  /** `size` is the width in pixels; the roughness and metalness texture has half of it. */
  async render(size = ATLAS): Promise<{ base: Uint8Array; orm: Uint8Array }> {
    const [base, orm] = await Promise.all([this.layer(COLORS), this.layer(FINISHES)]);
    return {
      base: await base.resize(size).webp({ quality: 88, smartSubsample: true }).toBuffer(),
      orm: await orm
        .resize(size / 2)
        .webp({ quality: 70 })
        .toBuffer(),
    };
  }

  private async layer(brush: Brush) {
    const tiles = [...this.corners].map(async ([paint, corner]) => {
      const inner = paint.size - 2 * MARGIN;
      const frame = `width="${inner}" height="${inner}" viewBox="${paint.view}" preserveAspectRatio="none"`;
      const svg = `<svg xmlns="http://www.w3.org/2000/svg" ${frame}>${paint.draw(brush)}</svg>`;
      const margin = {
        top: MARGIN,
        left: MARGIN,
        right: MARGIN,
        bottom: MARGIN,
        extendWith: 'copy',
      } as const;
      return { input: await sharp(Buffer.from(svg)).extend(margin).png().toBuffer(), ...corner };
    });
    const ground = sharp({ create: { width: ATLAS, height: ATLAS, channels: 3, background: '#555' } });
    return sharp(
      await ground
        .composite(await Promise.all(tiles))
        .png()
        .toBuffer(),
    ).removeAlpha();
  }
}

function evenBits(value: number): number {
  let bits = 0;
  for (let k = 0; k < 12; k += 1) bits |= ((value >> (2 * k)) & 1) << k;
  return bits;
}
