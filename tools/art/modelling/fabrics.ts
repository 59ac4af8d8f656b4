/*
 * Paints the textures of cloth, hair and plain materials as SVG, each wrapped in a `Paint` that
 * the atlas renders. Its `draw` runs once per brush: `ink` turns a `Stuff` into a colour or into
 * its finish, while whatever passes through `shade` vanishes from the finishes. Both runs must
 * place the same shapes, so irregularity comes from `scatter` and not from a random generator.
 * `fabric` stacks its layers from the ground up, in centimetres, with the middle line at the right
 * edge of the view box.
 */
import { Color } from 'three';
import type { Brush, Paint, Stuff } from './atlas';
import { range } from './shapes';

/**
 * These four leave `ambience` unset, so the atlas derives it from the metalness: 0.4 for silk and
 * leather, 0.75 for metal.
 */
export const silk = (color: string): Stuff => ({ color, roughness: 0.82, metalness: 0 });
export const leather = (color: string): Stuff => ({ color, roughness: 0.66, metalness: 0 });
export const lacquer = (color: string): Stuff => ({ color, roughness: 0.38, metalness: 0.35 });
export const metal = (color: string): Stuff => ({ color, roughness: 0.36, metalness: 1 });

/**
 * Blends the sRGB values and not the linear ones that `Color` holds, hence the conversions on both
 * sides. A share of 0.2 from black to white gives #333333; blending linear values would come out
 * much lighter. A share of 0 returns `color`, 1 returns `other`.
 */
export function mix(color: string, other: string, share: number): string {
  const [from, to] = [color, other].map((one) => new Color(one).convertLinearToSRGB());
  return `#${from!.lerp(to!, share).convertSRGBToLinear().getHexString()}`;
}

/** A single material, slightly lighter towards the top. */
export function plain(stuff: Stuff, material?: string): Paint {
  // The wash changes from white to dark between 0.45 and 0.5, where both are fully transparent, so
  // no mixed tint shows in the middle.
  const draw = ({ ink, shade }: Brush) =>
    rect(0, 0, 1, 1, ink(stuff)) +
    shade(
      wash(1, 1, [
        [0, '#fff', 0.1],
        [0.45, '#fff', 0],
        [0.5, '#102', 0],
        [1, '#102', 0.2],
      ]),
    );
  return { size: 32, view: '0 0 1 1', draw, material };
}

/**
 * Half of a piece of cloth or armour, in centimetres: its edge is on the left, its middle line on the right,
 * where it is mirrored.
 */
export interface Fabric {
  /**
   * Material of the ground, and the fallback for the trim and the band.
   */
  of: Stuff;
  /**
   * Also the view box, so borders, scrolls and pattern steps are all in centimetres. The tile
   * itself is square, and the drawing is stretched to fill it.
   */
  cm: readonly [width: number, height: number];
  /** The colour into which it fades towards the hem. */
  fade?: string;
  /**
   * A key of `PATTERNS`; the pattern lies above the fade and below the scroll, emblem and borders.
   */
  pattern?: keyof typeof PATTERNS;
  /** Material of the pattern; defaults to that of the trim. */
  thread?: Stuff;
  /**
   * Without a trim or a thread, the pattern has the colour of the ground and only its painted
   * shadows show.
   */
  trim?: Stuff;
  /** Widths of the trim at the hem, along the edge and at the top. */
  borders?: readonly [hem: number, edge?: number, top?: number];
  /** Ground of the wide borders. */
  band?: Stuff;
  /** A scroll of other cloth down the middle line, with large characters: half of its width. */
  scroll?: { width: number; of: Stuff; ink: Stuff };
  /** A medallion on the middle line: its distance from the top as a share of the length, and its radius. */
  emblem?: readonly [down: number, radius: number];
  /** Number of painted folds. */
  folds?: number;
  /**
   * Pixels of the square tile, a power of two, 256 by default. Above 256, `Sculpt.finish` also
   * weakens the baked shadows on the surface.
   */
  size?: number;
  material?: string;
}

export function fabric(cloth: Fabric): Paint {
  const {
    of,
    cm: [width, height],
    trim = of,
    thread = trim,
    size = 256,
    material,
  } = cloth;
  // The order matters: the borders cover pattern and scroll where these run under them, and the
  // folds come last so that they darken everything.
  const draw = (brush: Brush) => {
    const { ink, shade } = brush;
    const layers = [rect(0, 0, width, height, ink(of))];
    // The fade is painted only in the colours, so the faded hem keeps the roughness of the ground.
    // It reaches its full strength at 95% of the length.
    if (cloth.fade)
      layers.push(
        shade(
          wash(width, height, [
            [0.3, cloth.fade, 0],
            [0.95, cloth.fade, 1],
          ]),
        ),
      );
    if (cloth.pattern)
      layers.push(
        `<g fill="none" stroke-linecap="round">${PATTERNS[cloth.pattern](width, height, ink(thread), brush)}</g>`,
      );
    if (cloth.scroll) layers.push(scroll(cloth, cloth.scroll, brush));
    // The medallion is centred on the right edge of the tile, so only its left half is painted and
    // the mirrored cloth completes it. A height of 80 with `down` 0.25 puts it 20 cm from the top.
    if (cloth.emblem) layers.push(medallion(width, cloth.emblem[0] * height, cloth.emblem[1], ink(trim)));
    layers.push(borders(cloth, brush), shade(folds(cloth)));
    return layers.join('');
  };
  return { size, view: `0 0 ${width} ${height}`, draw, material };
}

/** Strands of hair from the root to the tip, with a highlight across them. */
export function hairPaint(color: string, tips = color): Paint {
  const light = mix(color, '#dfeaff', 0.34);
  // The offsets 0, 9 and 20 give each strand separate numbers for the place of its gleam, its
  // width and the length of the gleam. The strands go through `shade` and leave the roughness
  // even.
  const strands = range(9).map((k) => {
    const x = 6 + 11 * k;
    const gleam = `<ellipse cx="${x + 4}" cy="${30 + 9 * scatter(k)}" rx="3.4" ry="${6 + 6 * scatter(k + 20)}" fill="${light}" opacity=".6"/>`;
    return `${gleam}<path d="M${x} 0V100" stroke="${mix(color, '#100818', 0.6)}" stroke-width="${1 + 2 * scatter(k + 9)}" opacity=".4"/>`;
  });
  const draw = ({ ink, shade }: Brush) =>
    rect(0, 0, 100, 100, ink({ color, roughness: 0.74, metalness: 0 })) +
    shade(
      wash(100, 100, [
        [0, '#100818', 0.3],
        [0.3, color, 0],
        [0.55, tips, 0],
        [1, tips, 1],
      ]) + strands.join(''),
    );
  return { size: 128, view: '0 0 100 100', draw };
}

/** A pseudo-random number from 0 to 1 that is always the same for a given `k`. */
export function scatter(k: number): number {
  // `>>> 8` makes the signed product of `Math.imul` a non-negative 24-bit number; without it the
  // result could be negative. For `k` = 0 that is 5473363, times 3 is 16420089, whose remainder by
  // 1009 is 632, so the result is 0.626. It stays below 1. `k` should be a whole number from 0.
  return (((Math.imul(k + 7, 0x9e3779b1) >>> 8) * (k + 3)) % 1009) / 1009;
}

export function rect(x: number, y: number, width: number, height: number, fill: string): string {
  return `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="${fill}"/>`;
}

type Stop = readonly [offset: number, color: string, opacity: number];

function wash(width: number, height: number, stops: readonly Stop[], isAcross = false): string {
  // The id is spelled from the stops, so that different washes in one SVG do not share a gradient:
  // `[0, '#fff', 0.1]` adds `0fff01`. Offsets are shares of the filled rectangle, whatever its
  // size.
  const id = `wash${stops.flat().join('').replace(/\W/g, '')}`;
  const marks = stops.map(
    ([offset, color, opacity]) =>
      `<stop offset="${offset}" stop-color="${color}" stop-opacity="${opacity}"/>`,
  );
  const gradient = `<linearGradient id="${id}" x2="${isAcross ? 1 : 0}" y2="${isAcross ? 0 : 1}">${marks.join('')}</linearGradient>`;
  return gradient + rect(0, 0, width, height, `url(#${id})`);
}

function folds({ cm: [width, height], folds: count = 0 }: Fabric): string {
  // Odd stops are dark and even ones clear, so two folds give shadows at 0.25 and 0.75. Without
  // folds the only offset is 0/0, which is why the wash is left out below. The second wash darkens
  // the top 22% in either case.
  const stops = range(2 * count + 1).map((k): Stop => [k / (2 * count), '#120a24', k % 2 === 1 ? 0.34 : 0]);
  return (
    (count > 0 ? wash(width, height, stops, true) : '') +
    wash(width, height, [
      [0, '#120a24', 0.2],
      [0.22, '#120a24', 0],
    ])
  );
}

/** A narrow border is a plain line; a wide one has a meander pattern between two lines. */
function borders(
  { of, trim = of, band, cm: [width, height], borders: widths }: Fabric,
  { ink, shade }: Brush,
): string {
  const [hem = 0, edge = 0, top = 0] = widths ?? [];
  // Draws a border as if it lay along the top, with y pointing into the cloth. The transforms then
  // swap x and y for the edge and flip y for the hem. The trim begins 1 cm outside the tile, so it
  // covers the rim completely. The hem is drawn last and wins at the corners.
  const strip = (length: number, depth: number, transform: string) => {
    if (depth === 0) return '';
    const shadow = shade(`<g opacity=".35">${rect(0, depth, length, 0.5, '#100818')}</g>`);
    if (depth < 3) {
      const gleam = shade(`<g opacity=".35">${rect(0, 0.55 * depth, length, 0.3 * depth, '#fff')}</g>`);
      return `<g transform="${transform}">${shadow}${rect(0, -1, length, depth + 1, ink(trim))}${gleam}</g>`;
    }
    // A whole number of keys is fitted by stretching them a little: a length of 50 and a depth of
    // 4 give 15.6, so 16 keys of 3.125 cm. Each key is drawn in a unit square, and the scale
    // applies to its stroke too.
    const count = Math.max(1, Math.round(length / (0.8 * depth)));
    const keys = range(count).map((k) => `M${k + 0.12} .3h.76v.42h-.56v-.22h.3`);
    const key = `<path d="${keys.join('')}" transform="scale(${length / count} ${depth})" fill="none" stroke="${ink(trim)}" stroke-width=".09"/>`;
    const lines =
      rect(0, -1, length, 0.17 * depth + 1, ink(trim)) +
      rect(0, 0.86 * depth, length, 0.14 * depth, ink(trim));
    return `<g transform="${transform}">${shadow}${rect(0, 0, length, depth, ink(band ?? of))}${key}${lines}</g>`;
  };
  return (
    strip(height, edge, 'matrix(0 1 1 0 0 0)') +
    strip(width, top, '') +
    strip(width, hem, `matrix(1 0 0 -1 0 ${height})`)
  );
}

function scroll(
  { of, trim = of, cm: [width, height] }: Fabric,
  { width: half, of: paper, ink: writing }: NonNullable<Fabric['scroll']>,
  { ink }: Brush,
): string {
  const left = width - half;
  const size = 0.76 * half;
  // Characters are 1.3 sizes apart, and only as many as fit are drawn: a half width of 10 gives a
  // size of 7.6, so a height of 100 holds 10. Their strokes run left from the middle line, and the
  // mirrored cloth adds the right half.
  const characters = range(Math.floor(height / (1.3 * size))).map((k) => {
    const strokes = ['M0 .1h-.72', 'M0 .46h-.5', 'M0 .9h-.8', 'M-.44 .1v.36', 'M-.72 .46l-.1 .3', 'M0 0v.9'];
    // The test `n === k % 3` guarantees each character at least one horizontal stroke, whatever
    // `scatter` drops.
    const drawn = strokes.filter((_, n) => n === k % 3 || scatter(6 * k + n) > 0.36).join('');
    return `<path d="${drawn}" transform="translate(${width} ${size * (1.3 * k + 0.3)}) scale(${size})"/>`;
  });
  return (
    rect(left - 1.4, 0, half + 1.4, height, ink(trim)) +
    rect(left, 0, half, height, ink(paper)) +
    `<g fill="none" stroke="${ink(writing)}" stroke-width=".13" stroke-linecap="round">${characters.join('')}</g>`
  );
}

const CLOUD =
  'M-9 2q3 1.6 6 .6a2.6 2.6 0 1 1 2.4-4a3.2 3.2 0 1 1 5.6 1.6a2.2 2.2 0 1 1 1 3.6q-4 1.6-7-.4M2.6-.6a1.4 1.4 0 1 0-1.8-1.2M-3.6 .6a1 1 0 1 1 .8-1.2';

/**
 * Drawn with a radius of 10 and then scaled, strokes included. The tails reach beyond the ring: at
 * a radius of 5, the lower one ends 9 cm below the centre and the upper one 7.5 cm above it.
 */
function medallion(x: number, y: number, radius: number, color: string): string {
  const petals = range(8).map(
    (k) => `<path d="M0-2.6Q2.6-5 0-7.6Q-2.6-5 0-2.6M2.6-6.4l.7-1.5" transform="rotate(${45 * k})"/>`,
  );
  const rings = `<circle r="10" stroke-width=".8"/><circle r="8.7"/><circle r="1.6" fill="${color}"/>`;
  const tails = `<path d="M0 10l1.8 2.4L0 18l-1.8-5.6zM0-10l1.4-1.8L0-15l-1.4 3.2z" fill="${color}" stroke="none"/>`;
  return `<g transform="translate(${x} ${y}) scale(${radius / 10})" fill="none" stroke="${color}" stroke-width=".55">${rings}${petals.join('')}${tails}</g>`;
}

/** Draws something at each point of a grid with staggered rows. */
function tiled(
  width: number,
  height: number,
  [dx, dy]: readonly [number, number],
  draw: (k: number, down: number) => string,
): string {
  // One more column and row than fit, so that the shifted rows also cover the left edge and the
  // last row reaches the hem. `k` counts from the top right, and reversing the order lets upper
  // rows overlap lower ones.
  const columns = Math.ceil(width / dx) + 1;
  return range(columns * (Math.ceil(height / dy) + 1))
    .reverse()
    .map((k) => {
      const row = Math.floor(k / columns);
      // Even rows start on the middle line and odd ones half a step to its left: a width of 30 and
      // a step of 24 give 30, 6, -18 and then 18, -6, -30. The share `down` grows from 0 to 1 or
      // slightly more in the last row.
      const x = width - ((k % columns) + (row % 2) / 2) * dx;
      return `<g transform="translate(${x} ${row * dy})">${draw(k, (row * dy) / height)}</g>`;
    })
    .join('');
}

/**
 * `color` is already inked for the current brush, so the same code draws the thread's colour and
 * its finish. Only patterns with painted light need the brush itself. The group around them in
 * `fabric` turns fills off, so filled shapes name their own. `satisfies` keeps the keys exact for
 * `Fabric.pattern`.
 */
const PATTERNS = {
  clouds: (width, height, color) =>
    tiled(
      width,
      height,
      [24, 13],
      (k, down) =>
        `<path d="${CLOUD}" transform="scale(${k % 3 === 0 ? -0.9 : 0.9} .9)" stroke="${color}" stroke-width=".6" opacity="${0.12 + 0.8 * down * down}"/>`,
    ),
  // Leaves the upper two thirds empty; the opacity starts near 0.1 there and rises to about 0.99
  // at the hem.
  waves: (width, height, color) =>
    tiled(width, height, [10, 3.4], (_, down) =>
      down < 0.66
        ? ''
        : `<path d="M-4.6 2Q0-3.4 4.6 2M-2.6 2Q0-.8 2.6 2" stroke="${color}" stroke-width=".45" opacity="${2.6 * (down - 0.62)}"/>`,
    ),
  scales: (width, height, color, { shade }) =>
    tiled(
      width,
      height,
      [4, 2.6],
      () =>
        `${shade('<path d="M-2 .6Q-2 2.8 0 3.6Q2 2.8 2 .6" stroke="#100818" stroke-width=".9" opacity=".45"/><ellipse cy="1.4" rx=".9" ry=".8" fill="#fff" opacity=".16"/>')}<path d="M-2 0Q-2 2.2 0 3Q2 2.2 2 0" stroke="${color}" stroke-width=".34"/>`,
    ),
  stars: (width, height, color) =>
    tiled(width, height, [11, 8], (k, down) => {
      const thread = k % 3 === 0 ? `<path d="M0 0l6 7l6-2" stroke="${color}" stroke-width=".2"/>` : '';
      return `<g transform="translate(${6 * scatter(k)} ${5 * scatter(k + 50)})" opacity="${0.3 + 0.7 * down}">${thread}<path d="M0-2Q0 0 1.6 0Q0 0 0 2Q0 0-1.6 0Q0 0 0-2" fill="${color}" transform="scale(${0.5 + scatter(k + 9)})"/></g>`;
    }),
  /** Threads with a star at their upper ends, which widen towards the hem until they meet. */
  threads: (width, height, color) =>
    range(Math.ceil(width / 12))
      .map((k) => {
        const [x, top] = [width - 12 * k, height * (k % 2 === 0 ? 0.3 : 0.56)];
        return `<path d="M${x} ${top}Q${x + 0.8} ${0.8 * height} ${x + 5} ${height}h-10Q${x - 0.8} ${0.8 * height} ${x} ${top}M${x} ${top - 7}q.4 6 4 7q-3.6 1-4 7q-.4-6-4-7q3.6-1 4-7" fill="${color}"/>`;
      })
      .join(''),
  /** Splinters of mirrors, each with a bright and a dark half. */
  mirrors: (width, height, color, { shade }) =>
    tiled(width, height, [19, 14], (k, down) => {
      const [turn, size] = [50 * scatter(k) - 25, 0.7 + 0.5 * scatter(k + 30) + 0.4 * down];
      const gleam = shade('<path d="M0-7L4 0L0 8" fill="#40104c" opacity=".45"/>');
      return `<g transform="rotate(${turn}) scale(${size})"><path d="M0-7L4 0L0 8L-3.4 1z" fill="${color}"/>${gleam}</g>`;
    }),
  script: (width, height, color) =>
    tiled(width, height, [13, 7], (k, down) => {
      // The seed `8 * k + n` gives each stroke of each sign its own number, so signs differ but
      // stay the same in both layers.
      const strokes = [
        'M-2-2h4',
        'M0-2.6v5',
        'M-2.2 0h4.4',
        'M-2 2.4l1.4-2',
        'M2 2.4l-1.4-2',
        'M-2-2v2',
        'M2-2v4.4h-1',
        'M-1.6 2.4h3.2',
      ];
      return `<path d="${strokes.filter((_, n) => scatter(8 * k + n) > 0.42).join('')}" stroke="${color}" stroke-width=".5" opacity="${0.2 + 0.7 * down}"/>`;
    }),
  // Each point draws only the right half of its diamond. The left half comes from the staggered
  // neighbours, which works because the path's 3.5 and 5 are half the column step and the full row
  // step.
  lattice: (width, height, color) =>
    tiled(
      width,
      height,
      [7, 5],
      () =>
        `<path d="M0-5l3.5 5L0 5" stroke="${color}" stroke-width=".25" opacity=".5"/><circle r=".55" fill="${color}"/>`,
    ),
  spots: (width, height, color) =>
    tiled(
      width,
      height,
      [7, 4.5],
      (k) =>
        `<circle cx="${2 * scatter(k)}" r="${0.8 + 0.7 * scatter(k + 4)}" stroke="${color}" stroke-width=".8" stroke-dasharray="2 1.3" opacity=".8"/>`,
    ),
  stripes: (width, height, color) =>
    tiled(
      width,
      height,
      [22, 5],
      (k) => `<path d="M-9 0Q0 ${3 + 2 * scatter(k)} 9 -1Q0 1-9 0" fill="${color}"/>`,
    ),
} satisfies Record<string, (width: number, height: number, color: string, brush: Brush) => string>;
