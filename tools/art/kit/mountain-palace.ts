/*
 * Paints a misty mountain landscape in the colours of a mood, and a separate strip of drifting
 * mist. `landscape` defines the shared gradients, then layers sky, ranges, lanterns and two
 * framing pines; `paintRange` builds one range out of crags, halls and mist. A single seeded
 * generator runs through all of it, so the order of the calls is part of the picture: one more
 * random number early on changes everything drawn later. Colours are blended towards the mist with
 * distance, which creates the depth.
 */
import { mix, type Random, seeded, softLight, stops, svg, times } from '../svg.ts';
import { pavilion, pine, type Timber } from './pavilions.ts';

/* Colours of a landscape: ranges of mountains in mist, with a palace on the nearest one. */

export interface Mood {
  sky: string;
  mist: string;
  rock: string;
  /** The mineral colour of the summits. */
  summit: string;
  moon: string;
}

/**
 * `satisfies` checks each mood but keeps the exact keys, so `MOODS.night` is known to exist. The
 * backdrops are named after these keys.
 */
export const MOODS = {
  night: { sky: '#061420', mist: '#3f8288', rock: '#04111a', summit: '#1a7570', moon: '#f6f0d4' },
  dawn: { sky: '#14283a', mist: '#c99a5c', rock: '#0b181e', summit: '#2f7468', moon: '#fff3c9' },
  ember: { sky: '#130a12', mist: '#7c3a38', rock: '#0d080e', summit: '#4c2a38', moon: '#f7a583' },
  void: { sky: '#0b0b24', mist: '#5a4e9c', rock: '#07081a', summit: '#2c4690', moon: '#e6dcff' },
} satisfies Record<string, Mood>;

const WIDTH = 1920;
const HEIGHT = 1080;
/**
 * The default for `landscape`. The halo, the dark spots and the cranes are placed relative to it,
 * so they follow when another moon is passed in.
 */
const MOON = { x: 1380, y: 330, radius: 132 };
const GOLD = '#e6c377';

/**
 * `top` is a y coordinate and y grows downwards, so a smaller number means a higher peak.
 */
type Peak = readonly [x: number, top: number, halfWidth: number];

export interface Range {
  /** 0 is near; 1 disappears in the mist. */
  distance: number;
  /**
   * The y coordinate at which the mountains have faded out completely. The two nearest ranges put
   * it below the canvas height of 1080, so they are cut by the edge before they vanish.
   */
  foot: number;
  peaks: readonly Peak[];
  /** Halls: position, scale, width and number of storeys. */
  halls?: readonly (readonly [x: number, y: number, scale: number, width: number, storeys: number])[];
}

/** From far to near. The middle stays free for the contents of the screen. */
const RANGES: readonly Range[] = [
  {
    distance: 0.86,
    foot: 760,
    peaks: [
      [120, 330, 130],
      [470, 400, 120],
      [660, 470, 110],
      [850, 520, 130],
      [1060, 450, 100],
      [1230, 500, 120],
      [1800, 300, 150],
    ],
  },
  {
    distance: 0.66,
    foot: 860,
    peaks: [
      [330, 370, 120],
      [560, 520, 110],
      [760, 620, 120],
      [1130, 590, 110],
      [1660, 400, 130],
      [1900, 420, 120],
    ],
    halls: [[560, 526, 0.36, 60, 2]],
  },
  {
    distance: 0.42,
    foot: 980,
    peaks: [
      [60, 330, 150],
      [400, 560, 130],
      [1250, 650, 120],
      [1720, 560, 170],
      [1480, 490, 230],
    ],
    halls: [
      [400, 568, 0.55, 44, 5],
      [1720, 568, 0.62, 50, 4],
      [1250, 658, 0.6, 70, 1],
      [1480, 502, 1.05, 130, 3],
      [1390, 590, 0.7, 76, 1],
      [1566, 612, 0.7, 76, 2],
    ],
  },
  {
    distance: 0.2,
    foot: 1180,
    peaks: [
      [200, 690, 190],
      [640, 900, 170],
      [1380, 880, 170],
      [1640, 790, 170],
    ],
    halls: [[200, 700, 0.95, 74, 2]],
  },
  {
    distance: 0,
    foot: 1420,
    peaks: [
      [-30, 560, 170],
      [330, 980, 220],
      [1930, 720, 210],
    ],
  },
];

/**
 * `landscape` returns bare contents without an `svg` element, so they can also be embedded in a
 * different picture.
 */
export function paintPalace(mood: Mood): string {
  return svg(WIDTH, HEIGHT, landscape(mood));
}

/**
 * The palace, or a different landscape if other ranges are given, on 1920 x 1080 units. It defines the
 * gradients "mist", "lamp" and "halo".
 */
export function landscape(mood: Mood, { ranges = RANGES, moon = MOON, seed = 11 } = {}): string {
  // Numbers are handed out in the order of evaluation: ranges, pines, sky, lanterns. That differs
  // from the order of painting in the returned string, so moving a call changes the picture even
  // if the string stays the same.
  const random = seeded(seed);
  const near = timberAt(mood, 0);
  const defs = `${softLight('mist', mood.mist)}${softLight('lamp', '#ffa94d')}${softLight('halo', mix(mood.mist, mood.moon, 0.4))}
    <linearGradient id="sky" x2="0" y2="1">${stops([0, mood.sky], [0.3, mix(mood.sky, mood.mist, 0.28)], [0.62, mix(mood.sky, mood.mist, 0.85)], [1, mix(mood.sky, mood.mist, 0.4)])}</linearGradient>
    <linearGradient id="footing" x2="0" y2="1">${stops([0.1, near.dark], [0.45, near.roof, 0.7], [1, near.roof, 0])}</linearGradient>
    <radialGradient id="moon" cx=".4" cy=".35" r=".7">${stops([0, mood.moon], [1, mix(mood.moon, mood.mist, 0.4)])}</radialGradient>`;
  // The index keeps the gradient ids of the ranges apart, such as "range0" and "range1". Later
  // ranges cover earlier ones, so `ranges` must run from far to near.
  const mountains = ranges.map((range, index) => paintRange(range, `range${index}`, { mood, random }));
  // The second pine is mirrored by its negative horizontal scale, so the two frame the picture
  // from opposite sides.
  const pines = `<g transform="translate(-4 640) scale(2.1)">${pine(near, random)}</g><g transform="translate(1880 790) scale(-1.6 1.6)">${pine(near, random)}</g>`;
  return `${defs}${paintSky(mood, moon, random)}${mountains.join('')}${skyLanterns(random)}${pines}`;
}

/** Banks of mist on a transparent ground, to be moved over any backdrop. */
export function paintMist(): string {
  // A bank's centre lies between 70 and 150 and its half-height stays below 28, so the mist keeps
  // within 42 to 178 of the 180 units and shows no cut at the top or bottom.
  const random = seeded(5);
  const banks = times(
    22,
    () =>
      `<ellipse cx="${random() * 800}" cy="${70 + random() * 80}" rx="${60 + random() * 110}" ry="${8 + random() * 20}" fill="url(#mist)" opacity=".2"/>`,
  );
  return svg(800, 180, softLight('mist', '#c4dcdc') + banks);
}

function paintSky(mood: Mood, { x, y, radius }: typeof MOON, random: Random): string {
  // The exponent gathers the stars near the top: a random 0.25 becomes 0.125, which is y = 65. The
  // opacity falls with the same value and reaches zero at 520, so the stars fade out towards the
  // mountains.
  const stars = times(260, () => {
    const height = random() ** 1.5;
    return `<circle cx="${random() * WIDTH}" cy="${height * 520}" r="${0.5 + random() ** 4 * 1.4}" fill="${mood.moon}" opacity="${(1 - height) * (0.2 + random() * 0.6)}"/>`;
  });
  const seas = times(
    16,
    () =>
      `<circle cx="${x + (random() - 0.5) * radius * 1.1}" cy="${y + (random() - 0.5) * radius * 1.1}" r="${18 + random() * 34}" fill="url(#mist)" opacity=".2"/>`,
  );
  const clouds = times(
    34,
    () =>
      `<ellipse cx="${random() * WIDTH}" cy="${150 + random() * 330}" rx="${140 + random() * 260}" ry="${6 + random() * 20}" fill="url(#mist)" opacity="${0.2 + random() * 0.4}"/>`,
  );
  // Distance to the left of the moon's edge, offset downwards, and scale. The first crane flies at
  // 1380 - 132 - 78 = 1170; those further away are smaller.
  const cranes = (
    [
      [78, 0, 1],
      [138, 32, 0.8],
      [188, 10, 0.62],
    ] as const
  ).map(
    ([before, below, scale]) =>
      `<path transform="translate(${x - radius - before} ${y + below}) scale(${scale})" fill="${mix(mood.moon, mood.mist, 0.25)}" d="M34-5 20-4 6 0Q4-18-18-30l4 7-8-2 6 7-6 1Q-8-10-6 1L-34 8-8 5Q-12 14-22 22 0 18 6 4L21-2z"/>`,
  );
  return `<rect width="${WIDTH}" height="${HEIGHT}" fill="url(#sky)"/>${stars}
    <circle cx="${x}" cy="${y}" r="${radius * 4.4}" fill="url(#halo)" opacity=".6"/>
    <circle cx="${x}" cy="${y}" r="${radius}" fill="url(#moon)"/>${seas}${clouds}${cranes.join('')}`;
}

function paintRange(
  { distance, foot, peaks, halls = [] }: Range,
  id: string,
  { mood, random }: { mood: Mood; random: Random },
): string {
  // The rock takes the full share of haze, the summit only 0.7 of it. At a distance of 0.42 that
  // is 0.42 against about 0.29, so the mineral colour still shows where the rock is already pale.
  const haze = mix(mood.sky, mood.mist, 0.8);
  const rock = mix(mood.rock, haze, distance);
  const summit = mix(
    mix(mood.rock, mood.summit, 0.25 + distance * 1.2 * (1 - distance * 0.3)),
    haze,
    distance * 0.7,
  );
  // The fill turns transparent towards the foot, so a range has no visible lower edge. The golden
  // contour weakens with distance, from an opacity of 0.55 at 0 to about 0.08 at 0.86.
  const defs = `<linearGradient id="${id}" x2="0" y2="1">${stops([0, summit], [0.26, rock], [0.6, mix(rock, haze, 0.2), 0.95], [1, haze, 0])}</linearGradient>
    <linearGradient id="${id}-line" x2="0" y2="1">${stops([0, GOLD, 0.55 * (1 - distance)], [0.4, GOLD, 0])}</linearGradient>`;
  const crag = ([x, top, half]: Peak) =>
    `<path d="${outline([x, top, half], foot, random)}" fill="url(#${id})" stroke="url(#${id}-line)" stroke-width="1.3"/>`;
  // The shoulders are computed before the main crag and so take their random numbers first, but
  // they are painted after it and stand in front.
  const massifs = peaks.map(([x, top, half]) => {
    const shoulders = times(9, (index) => {
      // Nine shoulders step down the mountain, the first at 0.1 to 0.15 of its height, the last at
      // 0.54 to 0.59. Even indexes go left, odd ones right, and the lower ones may stand further
      // out.
      const down = 0.1 + index * 0.055 + random() * 0.05;
      const aside = (index % 2 ? 1 : -1) * (0.15 + random() * 0.65) * half * (0.5 + down);
      return crag([x + aside, top + down * (foot - top), half * (0.3 + random() * 0.25)]);
    });
    return crag([x, top, half]) + shoulders;
  });
  // Less than half of the distance is applied, so the halls stay darker than the hazy rock and
  // remain legible.
  const timber = timberAt(mood, distance * 0.45);
  const buildings = halls.map(
    ([x, y, scale, width, storeys]) =>
      `<g transform="translate(${x} ${y}) scale(${scale})">${pavilion(timber, width, storeys)}</g>`,
  );
  // Drawn after the buildings, so the banks cover the foot of the range and whatever stands there.
  // Far ranges get denser mist: the opacity is 0.22 at a distance of 0 and about 0.48 at 0.66.
  const mist = times(
    20,
    () =>
      `<ellipse cx="${random() * WIDTH}" cy="${foot - 170 + random() * 170}" rx="${160 + random() * 280}" ry="${16 + random() * 50}" fill="url(#mist)" opacity="${0.22 + distance * 0.4}"/>`,
  );
  return defs + massifs.join('') + buildings.join('') + mist;
}

/** A blunt summit with steep sides that widen in steps. */
function outline([x, top, half]: Peak, foot: number, random: Random): string {
  // Points per flank. The exponent below crowds them near the summit: after 22 of 44 steps, `down`
  // is only about 0.31, so the fine detail lies where the contour is visible.
  const steps = 44;
  const flank = (side: number) => {
    let ledge = 0;
    return Array.from({ length: steps }, (_, step) => {
      const down = ((step + 1) / steps) ** 1.7;
      // A ledge is a bulge that fades by 14 percent per step. About one step in five pushes it
      // outwards, the others only jitter it, which makes the sides widen in steps.
      ledge = ledge * 0.86 + (random() < 0.2 ? random() * 0.13 : (random() - 0.6) * 0.035);
      // The ledge counts fully only once `down` reaches 1/14. Above that it is damped, which keeps
      // the summit narrow; the first point lies about 0.06 of the half-width from the axis.
      const out = half * (0.62 * down ** 0.36 + 0.5 * down + ledge * Math.min(1, down * 14));
      return `${(x + side * out).toFixed(1)} ${(top + down * (foot - top) + random() * 3).toFixed(1)}`;
    });
  };
  // The left flank is reversed, so the line climbs from the left foot, crosses the summit and
  // descends on the right. It isn't closed: the fill closes itself, while the contour draws no
  // line along the bottom.
  return `M${[...flank(-1).reverse(), ...flank(1)].join(' ')}`;
}

function skyLanterns(random: Random): string {
  return times(26, () => {
    // One number ties place, size and brightness together. At 0 a lantern hangs near 1500, 800
    // with a scale of 1.1; at 1 it has drifted up to about 600, 380, with a scale of 0.4 and less
    // opacity.
    const along = random();
    const place = `translate(${1500 - along * 900 + (random() - 0.5) * 380} ${800 - along * 420 + (random() - 0.5) * 260})`;
    return `<g transform="${place} scale(${1.1 - along * 0.7})" opacity="${0.95 - along * 0.4}"><circle r="20" fill="url(#lamp)" opacity=".7"/><path d="M-4-4q4-4 8 0L3 5h-6z" fill="#ffd590"/></g>`;
  });
}

/**
 * Distance changes only the dark parts, and by half its value. Roof and rim keep their colours, so
 * far halls still catch the light.
 */
export function timberAt({ rock, mist, summit, moon }: Mood, distance: number): Timber {
  return { dark: mix(rock, mist, distance * 0.5), roof: mix(rock, summit, 0.55), rim: mix(GOLD, moon, 0.2) };
}
