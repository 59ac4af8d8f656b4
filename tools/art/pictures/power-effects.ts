/* Effects of a figure's power: seals, rays, streamers and particles. */
import { mix, type Random, seeded, softLight, stops, times } from '../svg';

/**
 * Where an effect sits on the canvas. The colour needs a leading #, because rays cuts off its
 * first character to build an id.
 */
export interface Focus {
  x: number;
  y: number;
  radius: number;
  colour: string;
}

const ADDED = 'style="mix-blend-mode:screen"';

/** Each shape is about twenty units long. */
const DRIFTS = {
  embers: 'M0-12Q3 0 0 12-2 0 0-12',
  stars: 'M0-12 2-2 12 0 2 2 0 12-2 2-12 0-2-2z',
  petals: 'M0-11Q11-2 1 11-9 3 0-11',
  shards: 'M0-14 5-2 0 14-4 3z',
  sparks: 'M3-14-5 2h4L-3 14 5-2H1z',
  leaves: 'M0-16Q7-2 0 16-3 0 0-16',
};
export type Drift = keyof typeof DRIFTS;

/**
 * Rings with the eight trigrams and a radius of 100 around the origin. They use the current stroke colour.
 */
export function trigramWheel(): string {
  const trigrams = times(8, (k) => {
    // The bits of k choose the bars, the lowest bit nearest the centre, and a set bit breaks its
    // bar with a gap. For k = 5 the inner and outer bars are broken and the middle one is whole.
    const bars = times(3, (bar) =>
      (k >> bar) & 1 ? `M-8 ${-79 - bar * 4}h6.5m3 0H8` : `M-8 ${-79 - bar * 4}H8`,
    );
    return `<g transform="rotate(${k * 45})"><path d="${bars}" stroke-width="1.8"/><path d="M0-88l3 5-3 5-3-5z" transform="rotate(22.5)"/></g>`;
  });
  const squares = times(
    2,
    (k) => `<rect x="-50" y="-50" width="100" height="100" transform="rotate(${k * 45})" opacity=".5"/>`,
  );
  return `<g fill="none" stroke-width=".5"><circle r="100" stroke-width="1"/><circle r="96" stroke-width="2.4" stroke-dasharray=".5 2.64"/><circle r="92"/><circle r="74" stroke-width=".9"/><circle r="71"/>${trigrams}${squares}</g>`;
}

export function seal({ x, y, radius, colour }: Focus): string {
  const wheel = (stroke: string) =>
    `<g transform="translate(${x} ${y}) scale(${radius / 100})" stroke="${stroke}">${trigramWheel()}</g>`;
  return `<g filter="url(#haze)">${wheel(colour)}</g><g opacity=".7">${wheel(whiteHot(colour))}</g>`;
}

export function rays({ x, y, radius, colour }: Focus): string {
  const random = seeded(x + radius);
  // Ids hold for the whole picture, so x and the colour go into this one to keep the gradients of
  // several calls apart.
  const id = `rays${x}${colour.slice(1)}`;
  const beams = times(26, (k) => {
    // Beams are 1 unit long and scaled by the radius, so the gradient with r = 1 fades out just at
    // their ends.
    const half = 0.01 + random() * 0.06;
    return `<path d="M0 0 ${-half}-1H${half}z" transform="rotate(${k * 14 + random() * 10})" opacity="${0.06 + random() * 0.34}"/>`;
  });
  return `${softLight(`${id}glow`, colour)}<radialGradient id="${id}" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="1">${stops([0, whiteHot(colour)], [1, colour, 0])}</radialGradient>
    <g filter="url(#haze)" ${ADDED}><g transform="translate(${x} ${y}) scale(${radius})" fill="url(#${id})"><circle r=".7" fill="url(#${id}glow)" opacity=".6"/>${beams}</g></g>`;
}

/** Brush strokes of light that wind around a figure: the half behind it, and the half in front of it. */
export function streamers({ x, y, radius, colour }: Focus, seed: number): [behind: string, before: string] {
  const half = (from: number) => {
    // Seeding again for each half gives both the same nine strokes, so they join where they are
    // cut.
    const random = seeded(seed);
    const lean = random() < 0.5 ? -1 : 1;
    const strokes = times(9, (k) => {
      const reach = radius * (0.8 + random() * 0.35);
      const width = radius * (k < 2 ? 0.05 : 0.003 + random() * 0.012);
      // Strokes begin behind the figure and run at least to 3.4 + 3.6 = 7 radians, past the full
      // turn at 6.28, so each one comes round to the front.
      const [start, length] = [3.4 + random() * 1.2, 3.6 + random() * 1.4];
      // One border of the stroke, limited to the wanted half: a positive sine lies lower in the
      // picture and so in front. The bound of -0.03 instead of 0 makes the halves overlap a little
      // and hides the seam.
      const edge = (side: number) =>
        Array.from({ length: 121 }, (_, step) => step / 120)
          .filter((along) => Math.sin(start + along * length) * from > -0.03)
          .map((along) => {
            const turn = start + along * length;
            // Zero at both ends, which makes them pointed. The exponent 1.6 moves the widest place
            // from the middle to about 65 percent of the way.
            const swell = side * width * Math.sin(Math.PI * along ** 1.6) ** 1.5;
            return [
              (reach + swell) * Math.cos(turn),
              (0.27 * reach + 0.6 * swell) * Math.sin(turn) + along * radius * 0.16,
            ].join(' ');
          });
      const place = `translate(${x} ${y + (random() - 0.5) * radius * 0.22}) rotate(${lean * (13 + random() * 9)})`;
      return `<path d="M${[...edge(1), ...edge(-1).reverse()].join(' ')}z" transform="${place}" opacity="${k < 2 ? 0.6 : 1}"/>`;
    });
    // Three copies on top of each other raise the broad strokes from an opacity of 0.6 to about
    // 0.94 before the blur thins them out.
    return `<g fill="${colour}" filter="url(#haze)" ${ADDED}>${strokes.repeat(3)}</g><g fill="${whiteHot(colour)}">${strokes}</g>`;
  };
  return [half(-1), half(1)];
}

/** Particles keep away from the focus, where the face is. */
export function drifting(drift: Drift, { x, y, radius, colour }: Focus): string {
  // Only the length of the name counts, so embers and petals at the same focus fly in the same
  // places.
  const random = seeded(x + y + drift.length);
  const flock = (count: number, size: number) =>
    times(count, () => {
      const turn = random() * 2 * Math.PI;
      // From 1 to 5.5 times the radius, denser towards the focus: with a radius of 240, half of
      // them lie within about 680 units.
      const away = radius * (1 + random() ** 1.3 * 4.5);
      const place = `translate(${x + away * Math.cos(turn)} ${y + away * Math.sin(turn)}) rotate(${10 + random() * 70})`;
      return `<path d="${DRIFTS[drift]}" transform="${place} scale(${size * (0.3 + random() ** 2)})" opacity="${0.45 + random() * 0.55}"/>`;
    });
  return `<g fill="${whiteHot(colour)}">${flock(130, 0.85)}</g><g fill="${colour}" filter="url(#soft)">${flock(46, 2)}</g>`;
}

/** Banks of mist along a line, in which a figure can stand. */
export function mistBank(y: number, seed = 3): string {
  // The ellipses use the paint "mist" without defining it, so another layer of the picture has to.
  const random = seeded(seed);
  return times(
    26,
    () =>
      `<ellipse cx="${random() * 1920}" cy="${y + random() * 90}" rx="${200 + random() * 240}" ry="${30 + random() * 60}" fill="url(#mist)" opacity=".4"/>`,
  );
}

/** Runs from the top of the picture down to the focus. */
export function lightning({ x, y, radius, colour }: Focus): string {
  const random = seeded(x);
  // The branches start at up to four sixths of the way down and are 0.3 of it long, so on average
  // the lowest ends just above the focus.
  const bolts =
    bolt([x, 0], y, random) +
    times(5, (k) => bolt([x + (random() - 0.5) * radius * 0.3, (k * y) / 6], y * 0.3, random));
  return `<g fill="none" stroke-linejoin="round"><path d="${bolts}" stroke="${colour}" stroke-width="22" filter="url(#haze)"/><path d="${bolts}" stroke="${whiteHot(colour)}" stroke-width="3.5"/></g>`;
}

function bolt(from: [number, number], length: number, random: Random): string {
  // Short bolts may lean by 20 units a step, long ones by only 2, which keeps the main bolt near
  // its focus.
  const slant = (random() - 0.5) * (length < 400 ? 40 : 4);
  // A step falls 22 units on average, hence the division: a length of 400 gives 18 steps and a
  // fall of about 396.
  return `M${from}${times(Math.round(length / 22), () => `l${slant + (random() - 0.5) * 44} ${10 + random() * 24}`)}`;
}

function whiteHot(colour: string): string {
  return mix(colour, '#fffaf0', 0.62);
}
