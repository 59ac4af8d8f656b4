/* Landscapes and the buildings in front of them. */
import { landscape, type Mood, type Range, timberAt } from '../kit/mountain-palace';
import { mix, seeded, stops, times } from '../svg';

const GOLD = '#e6c377';

/** The landscape colours that go with mist of this colour. */
export function moodOf(colour: string): Mood {
  return {
    sky: mix('#04060f', colour, 0.09),
    mist: mix('#141428', colour, 0.66),
    rock: mix('#03040a', colour, 0.05),
    summit: mix('#101c30', colour, 0.42),
    moon: mix('#fffaf0', colour, 0.22),
  };
}

/**
 * The moon does more than shine: its x also decides where the ranges dip to form the valley.
 */
export interface Country {
  seed: number;
  moon: { x: number; y: number; radius: number };
  /** Share of the peaks that have a hall. */
  settled?: number;
  /** Above 1, the peaks are broader and look like hills. */
  breadth?: number;
}

/** A valley that opens below the moon. */
export function country(mood: Mood, { seed, moon, settled = 0.3, breadth = 1 }: Country): string {
  const random = seeded(seed);
  // Listed from far to near: as the distance falls, depth rises from 0 to 3 and the peaks become
  // fewer, from 9 to 6.
  const ranges = [0.86, 0.66, 0.42, 0.18].map((distance, depth): Range => {
    const count = 9 - depth;
    const peaks = Array.from({ length: count }, (_, k) => {
      // Each peak stays within the middle 70 percent of its own slot, so neighbours never change
      // places. With 9 peaks the first lies between -55 and 108, and the row runs past both edges
      // of the canvas.
      const x = ((k + 0.15 + random() * 0.7) / count) * 2100 - 90;
      const aside = Math.min(1, Math.abs(x - moon.x) / 850);
      // Smaller values are higher. In the farthest range a peak below the moon starts from 540 and
      // one 850 or more units aside from 310, before the random part lowers either by up to 110.
      const top = 540 + depth * 125 - aside * (230 + depth * 45) + random() * 110;
      return [x, top, (105 + depth * 22 + random() * 40) * breadth] as const;
    });
    // The farthest range gets no halls and draws no random numbers for them. In the others the
    // count of draws depends on the halls chosen, so a change of settled also moves the peaks of
    // nearer ranges.
    const halls = peaks
      .filter(() => depth > 0 && random() < settled)
      .map(
        ([x, top]) =>
          [x, top + 9, 0.25 + depth * 0.22, 48 + random() * 44, 1 + Math.floor(random() * 4)] as const,
      );
    return { distance, foot: 790 + depth * 130, peaks, halls };
  });
  return landscape(mood, { ranges, moon, seed });
}

/** Blurs a drawing that stands behind figures. */
export function distant(drawing: string): string {
  // The filter "soft" is defined by composeTableau, so the result works only as part of a tableau.
  return `<g filter="url(#soft)">${drawing}</g>`;
}

/** A round terrace of polished stone with a balustrade; `edge` is the height of its far side. */
export function terrace(mood: Mood, edge: number): string {
  const { dark } = timberAt(mood, 0);
  // The near side lies at 1180, 100 units below the canvas, so the terrace runs out of the
  // picture.
  const depth = 1180 - edge;
  const ring = (share: number, paints: string) =>
    `<ellipse cx="960" cy="${edge + depth / 2}" rx="${1250 * share}" ry="${(depth / 2) * share}" ${paints}/>`;
  const inlay = [0.9, 0.86, 0.6, 0.56, 0.3].map((share) =>
    ring(share, `fill="none" stroke="${GOLD}" stroke-width="1.6" opacity=".4"`),
  );
  const along = (k: number, share = 1) => {
    // k counts sixtieths of the circle from the left end: 15 is the middle of the far side, 30 the
    // right end, and higher values come back along the near side.
    const turn = Math.PI * (1 + k / 30);
    return [960 + 1250 * share * Math.cos(turn), edge + (depth / 2) * (1 + share * Math.sin(turn))] as const;
  };
  const joints = times(60, (k) => `M${along(k, 0.6)}L${along(k, 0.86)}`);
  const rails = times(30, (k) => {
    // These two sections and post 15 are left out together, which opens the balustrade in the
    // middle of the far side, between posts 14 and 16, about 260 units wide.
    if (k === 14 || k === 15) return '';
    return times(
      2,
      (rail) =>
        `<path d="M${along(k)}L${along(k + 1)}" transform="translate(0 ${-18 - rail * 22})" stroke="${dark}" stroke-width="6"/>`,
    );
  });
  const posts = times(31, (k) =>
    k === 15
      ? ''
      : `<g transform="translate(${along(k)})"><path d="M-7 4v-54l4-4q-9-8 3-20 12 12 3 20l4 4V4z" fill="${dark}"/><circle cy="-62" r="26" fill="url(#lamp)"/><circle cy="-62" r="3.5" fill="#ffe2a8"/></g>`,
  );
  // Of the paints used here only "floor" is defined; "halo" and "lamp" have to come from another
  // layer.
  return `<linearGradient id="floor" x2="0" y2="1">${stops([0, mix(mood.rock, mood.mist, 0.62)], [0.3, mix(mood.rock, mood.mist, 0.24)], [0.8, mood.rock])}</linearGradient>
    <rect y="${edge + depth / 2}" width="1920" height="${depth}" fill="${mood.rock}"/>${ring(1, 'fill="url(#floor)"')}${inlay.join('')}
    <path d="${joints}" stroke="${GOLD}" opacity=".2"/>${ring(0.42, 'fill="url(#halo)" opacity=".5"')}${rails}${posts}`;
}

/** The view from inside a hall: lacquered pillars, a lattice and lanterns. */
export function colonnade(mood: Mood): string {
  const lacquer = mix(mood.rock, '#8f2a26', 0.5);
  // The pillar hangs from the top edge, so foot is both its height and the y of its lower end. The
  // bracket sticks out only to the right, towards the middle of the hall, which suits the left
  // half.
  const pillar = (x: number, width: number, foot: number) =>
    `<rect x="${x}" width="${width}" height="${foot}" fill="url(#pillar)"/>${[150, 166, foot - 70, foot - 54].map((y) => `<rect x="${x - 2}" y="${y}" width="${width + 4}" height="6" fill="${GOLD}" opacity=".5"/>`).join('')}
    <path d="M${x - 8} ${foot - 30}h${width + 16}l14 40H${x - 22}z" fill="${mood.rock}"/>
    <path d="M${x + width} 96h150q-6 26-44 24-2 30-44 28 0 34-34 36-6 30-28 44z" fill="${mood.rock}" stroke="${GOLD}" stroke-opacity=".45" stroke-width="2"/>`;
  // The group is moved down by y, so a cord that begins at -y reaches the top edge at whatever
  // height the lantern hangs.
  const lantern = (x: number, y: number) =>
    `<g transform="translate(${x} ${y})"><path d="M0 ${-y}V96" stroke="${mood.rock}" stroke-width="3"/><circle r="130" fill="url(#lamp)" opacity=".6"/>
    <ellipse rx="32" ry="38" fill="url(#paper)"/><g fill="none" stroke="#7a2414" opacity=".5"><ellipse rx="21" ry="38"/><ellipse rx="8" ry="38"/></g>
    <path d="M-15-42h30v8h-30zM-13 34h26v7h-26z" fill="#5c3a12"/><path d="M-3 52h6l4 50H-7z" fill="#c8452c"/></g>`;
  // The left half, farther pillar first so that the nearer one can cover it. The matrix below maps
  // x to 1920 - x and yields the right half.
  const half = pillar(330, 54, 900) + lantern(480, 270) + pillar(30, 104, 1060) + lantern(225, 350);
  // 40 pieces of 48 units fill the width of 1920 exactly; change both numbers together.
  const fret = times(40, (k) => `M${k * 48} 88V50h36v26H${k * 48 + 12}V62h12`);
  return `<linearGradient id="pillar">${stops([0, mood.rock], [0.6, lacquer], [0.88, mix(lacquer, mood.moon, 0.25)], [1, lacquer])}</linearGradient>
    <radialGradient id="paper">${stops([0, '#fff0c0'], [0.6, '#ffa94d'], [1, '#c8452c'])}</radialGradient>
    ${half}<g transform="matrix(-1 0 0 1 1920 0)">${half}</g><rect width="1920" height="100" fill="${mood.rock}"/>
    <path d="M0 40h1920M0 98h1920${fret}" fill="none" stroke="${GOLD}" stroke-width="2.5" opacity=".4"/>`;
}
