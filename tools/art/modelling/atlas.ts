import sharp from 'sharp';

/** What something is made of. */
export interface Stuff {
  color: string;
  roughness: number;
  metalness: number;
  /** The share of the surrounding light that it takes; more for metals when absent. */
  ambience?: number;
}

/** A paint is drawn twice: once in colours, once in roughness and metalness. */
export interface Brush {
  ink(stuff: Stuff): string;
  /** Painted light and shadow, which only the colours show. */
  shade(svg: string): string;
}

/** A tile of a model's texture. */
export interface Paint {
  /** Pixels of a side: a power of two. */
  size: number;
  /** The SVG view box that is stretched over the tile. */
  view: string;
  draw(brush: Brush): string;
  /** Parts of one material are one draw; the body's when absent. */
  material?: string;
}

const ATLAS = 1024;
/** Repeated pixels round a tile, so that its neighbours don't bleed into it. */
const MARGIN = 4;

/** With all of the surrounding light, colours would bleach and forms flatten. */
const CLOTH_AMBIENCE = 0.4;

const COLORS: Brush = { ink: ({ color }) => color, shade: (svg) => svg };
const FINISHES: Brush = {
  ink: ({ roughness, metalness, ambience = CLOTH_AMBIENCE + 0.35 * metalness }) =>
    `rgb(${Math.round(255 * ambience)},${Math.round(255 * roughness)},${Math.round(255 * metalness)})`,
  shade: () => '',
};

/** All paints of a model in one picture. */
export class Atlas {
  private readonly corners = new Map<Paint, { left: number; top: number }>();

  /** Largest first along a Z curve, which leaves no gaps between powers of two. */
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

  /** `size` in pixels of a side; the finishes take half of it. */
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
