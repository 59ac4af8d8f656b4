/*
 * Draws a hall and a pine as strings of SVG markup; nothing is kept between calls. `pavilion` sets
 * a glow behind, then the terrace, then one wall and roof per storey, and passes the same `Timber`
 * colours down to each helper. Heights are negative because y grows downwards from the origin. The
 * fills `url(#lamp)` and `url(#footing)` refer to gradients that the surrounding picture has to
 * define.
 */
import { times } from '../svg.ts';

/* Buildings and trees, each standing on the origin. */

export interface Timber {
  /** Colour of the silhouette. */
  dark: string;
  roof: string;
  /** Moonlight on the ridges. */
  rim: string;
}

const LAMPLIGHT = '#ffc873';

/** A hall of several lit storeys, each narrower than the one below, with curved roofs. */
export function pavilion(timber: Timber, width: number, storeys: number): string {
  // Up to three storeys lose a fifth of the ground width per level; taller halls lose 9%, so a
  // width of 100 and four storeys give halves of 50, 45.5, 41 and 36.5. With a step of 37, each
  // wall ends at -36 as seen from the storey below and so overlaps that roof's ridge at -39.
  const floors = times(storeys, (level) => {
    const half = (width / 2) * (1 - level * (storeys > 3 ? 0.09 : 0.2));
    return `<g transform="translate(0 ${-6 - level * 37})">${storey(timber, half)}${roof(timber, half, level === storeys - 1)}</g>`;
  });
  const glow = `<ellipse cy="${-storeys * 17}" rx="${width * 1.3}" ry="${40 + storeys * 34}" fill="url(#lamp)" opacity=".5"/>`;
  return `${glow}${terrace(timber, width * 0.72)}${floors}`;
}

function storey({ dark }: Timber, half: number): string {
  // `| 1` makes the count odd, so one window stands exactly in the middle and is the brightest. A
  // half of 40 gives 6, then 7 bays of 11.4, with an opacity of 1 in the middle and 0.49 at the
  // ends. `half` must exceed 6, or the windows would have no width left.
  const bays = Math.max(3, Math.round(half / 7) | 1);
  const bay = (2 * half) / bays;
  const windows = times(bays, (index) => {
    const brightness = 1 - (0.6 * Math.abs(index - (bays - 1) / 2)) / (bays / 2);
    return `<rect x="${-half + index * bay + 2}" y="-19" width="${bay - 4}" height="16" fill="${LAMPLIGHT}" opacity="${brightness}"/>`;
  });
  const lattice = times(bays, (index) => `M${-half + (index + 0.5) * bay} -19v16`);
  return `<rect x="${-half}" y="-26" width="${2 * half}" height="27" fill="${dark}"/>${windows}
    <path d="${lattice}M${-half} -15h${2 * half}M${-half - 4} -6h${2 * half + 8}" stroke="${dark}" stroke-width="1.1"/>`;
}

function roof({ dark, roof, rim }: Timber, half: number, top: boolean): string {
  const eave = half + 24;
  // The top roof keeps a ridge only if `half` is above 25; otherwise the ridge shrinks to 1 and
  // the finial becomes a mast instead of curled ends.
  const ridge = top ? Math.max(1, half - 24) : half * 0.76;
  const high = top ? -52 : -39;
  const slope = (side: number) => `M${side * ridge} ${high}Q${side * half} -24 ${side * eave} -32`;
  const tiles = times(Math.round(half / 2), (index) => {
    const across = ((index + 0.5) / Math.round(half / 2)) * 2 - 1;
    return `M${across * ridge} ${high + 2}Q${across * (ridge + half) * 0.5} -29 ${across * (half + 8)} -23`;
  });
  const finials =
    ridge > 1 ? `M${-ridge - 3} ${high - 6}q-1 6 6 6H${ridge - 3}q7 0 6-6` : `M0 ${high}v-20m-4 12h8m-7-5h6`;
  const lanterns = times(2, (side) => {
    const x = (side ? -1 : 1) * (eave - 9);
    return `<circle cx="${x}" cy="-17" r="12" fill="url(#lamp)"/><ellipse cx="${x}" cy="-17" rx="2.2" ry="2.8" fill="#ff9a55"/>`;
  });
  return `<path d="${slope(-1)}q8 11 28 11H${eave - 28}q20 0 28-11Q${half} -24 ${ridge} ${high}z" fill="${roof}" stroke="${dark}"/>
    <path d="${tiles}" fill="none" stroke="${dark}" opacity=".6"/>
    <path d="${slope(-1)}${slope(1)}M${-eave} -32q8 10 28 10H${eave - 28}q20 0 28-10${top ? finials : ''}" fill="none" stroke="${rim}" stroke-width="1.2" stroke-linecap="round"/>${lanterns}`;
}

function terrace({ dark, rim }: Timber, half: number): string {
  const posts = times(
    Math.round(half / 4) + 1,
    (post) => `M${-half + (post * 2 * half) / Math.round(half / 4)} -5v-7`,
  );
  return `<path d="M${-half} -6H${half}v5h-4l14 84H${-half - 10}l14-84h-4z" fill="url(#footing)"/>
    <path d="${posts}M${-half} -10H${half}" stroke="${dark}" stroke-width="1.4"/><path d="M${-half} -5H${half}" stroke="${rim}" opacity=".5"/>`;
}

/** An old pine that leans to the right, with flat pads of needles. */
export function pine({ dark, roof }: Timber, random: () => number): string {
  // Middle x, y and half width of each pad. The half width is also its number of tufts, so wider
  // pads are equally dense.
  const pads = [
    [44, -112, 44],
    [92, -84, 40],
    [-4, -84, 30],
    [128, -56, 34],
    [56, -62, 24],
  ] as const;
  const boughs = pads.map(([x, y]) => `M24 -52Q${x * 0.55} ${y + 22} ${x} ${y + 2}`).join('');
  // Each tuft takes two random numbers, and the two colours draw separate tufts, so the order of
  // calls decides the tree that a seeded `random` gives. The factor `1 - across * across` domes
  // the pad: up to 11 units high in the middle and flat at its ends. Nine needles at steps of 0.39
  // radians fan over half a circle.
  const needles = (lift: number, colour: string) =>
    `<path fill="none" stroke="${colour}" stroke-width=".7" d="${pads
      .map(([x, y, half]) =>
        times(half, () => {
          const across = random() * 2 - 1;
          const root = `M${(x + across * half).toFixed(1)} ${(y + 2 - lift - random() * 11 * (1 - across * across)).toFixed(1)}`;
          return times(
            9,
            (needle) =>
              `${root}l${(Math.cos(needle * 0.39) * 8).toFixed(1)} ${(-Math.sin(needle * 0.39) * 6).toFixed(1)}`,
          );
        }),
      )
      .join('')}"/>`;
  return `<path d="M-22 40Q-14 30-12 14C-6-22 22-28 18-54 16-76 36-88 43-110 42-86 26-74 28-54 32-24 6-18 10 14q0 16 8 30z" fill="${dark}"/>
    <path d="${boughs}" fill="none" stroke="${dark}" stroke-width="2.6" stroke-linecap="round"/>${needles(2, roof)}${needles(0, dark)}`;
}
