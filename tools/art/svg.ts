import { Mulberry32Random } from '#core/kernel/random-streams';

/* Building blocks for pictures painted in SVG. */

/** A picture made by the build: its path below "/assets/" and its SVG. */
export interface Painting {
  path: string;
  svg: string;
}

export function svg(width: number, height: number, body: string): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${body}</svg>`;
}

/** Each stop is an offset, a colour and an opacity. */
export function stops(...list: (readonly [number, string, number?])[]): string {
  return list
    .map(
      ([at, colour, opacity = 1]) =>
        `<stop offset="${at}" stop-color="${colour}" stop-opacity="${opacity}"/>`,
    )
    .join('');
}

export function times(count: number, draw: (index: number) => string): string {
  return Array.from({ length: count }, (_, index) => draw(index)).join('');
}

/** Mixes two colours of the form "#rrggbb". */
export function mix(from: string, to: string, share: number): string {
  const channel = (colour: string, index: number) =>
    Number.parseInt(colour.slice(1 + 2 * index, 3 + 2 * index), 16);
  return `#${times(3, (index) =>
    Math.round(channel(from, index) * (1 - share) + channel(to, index) * share)
      .toString(16)
      .padStart(2, '0'),
  )}`;
}

/** A round gradient that fades out, such as the glow of a lamp or a bank of mist. */
export function softLight(id: string, colour: string): string {
  return `<radialGradient id="${id}">${stops([0, colour, 0.9], [0.3, colour, 0.55], [0.65, colour, 0.15], [1, colour, 0])}</radialGradient>`;
}

export type Random = () => number;

export function seeded(seed: number): Random {
  const stream = new Mulberry32Random(seed);
  return () => stream.next();
}
