/*
 * Composes each icon as SVG text from a subject: a glyph, the hue of its material and the hue of
 * its ground. The style functions stack layers from back to front and hand the result to paint,
 * which adds the shared gradients, filters and glyph that those layers refer to by id. Coordinates
 * run from -64 to 64 around the centre. Irregular details come from chance, so the same subject
 * gives the same picture each time.
 */
import { mix, stops, svg, times } from '../svg.ts';
import { glyphShapes } from './glyphs.ts';
import { HUES, type Hue } from './hues.ts';

/* Every icon is a glyph in relief, lit from the upper left, in one of a few styles. */

export interface Subject {
  glyph: string;
  material: Hue;
  ground: Hue;
}

const SIZE = 128;
const INK = '#05080f';

/** A skill has rays of light behind it; an ultimate also has a golden wheel. */
export function paintSkill(subject: Subject, ultimate: boolean): string {
  const wheel = `<g fill="none" stroke="${HUES.gold[1]}"><circle r="58" stroke-width="2.5"/><circle r="53" stroke-dasharray="2 5" stroke-width="3" opacity=".6"/></g>`;
  return paint(
    subject,
    `${GROUND}${rays(subject)}${ultimate ? wheel : ''}${VIGNETTE}${relief(100, true)}${sparks(subject)}`,
  );
}

/** An item has a clouded ground. Valuable ones have a border and corners of metal. */
export function paintThing(subject: Subject, border?: Hue): string {
  // One corner is drawn at the upper left and repeated at quarter turns.
  const corners = times(
    4,
    (turn) => `<path d="M-64-64h26l-5 6h-11l-4 4v11l-6 5z" transform="rotate(${turn * 90})"/>`,
  );
  // Without a border this is undefined, which becomes an empty string below.
  const frame =
    border &&
    `<rect x="-62" y="-62" width="124" height="124" rx="12" fill="none" stroke="${border[1]}" stroke-width="4" opacity=".85"/><g fill="${border[1]}">${corners}</g>`;
  return paint(subject, `${GROUND}${clouds(subject)}${VIGNETTE}${frame ?? ''}${relief(102, true)}`);
}

/** For pictures that are cropped to a circle. */
export function paintDisc(subject: Subject): string {
  const ring = `<circle r="53" fill="none" stroke="${subject.ground[0]}" stroke-width="4" stroke-dasharray="12 3 2 3.8" opacity=".28"/>`;
  return paint(subject, `${GROUND}${VIGNETTE}${ring}${relief(88, true)}`);
}

/** A six-sided stone with bevelled facets. */
export function paintGem(subject: Subject): string {
  // One shade per side, clockwise from the upper right. A positive value mixes towards the light
  // tone and a negative one towards ink, so 0.45 lightens the first facet and -0.5 darkens the
  // third by half.
  const shades = [0.45, -0.15, -0.5, -0.35, 0.1, 0.6];
  const facets = times(6, (side) => {
    const shade = shades[side]!;
    const fill = mix(subject.ground[1], shade > 0 ? subject.ground[0] : INK, Math.abs(shade));
    return `<path d="M0-63 54.6-31.5 45-26 0-52z" fill="${fill}" transform="rotate(${side * 60})"/>`;
  });
  return paint(
    subject,
    `<path d="M0-53 46-26.5v53L0 53-46 26.5v-53z" fill="url(#ground)"/>${facets}${relief(68, false)}`,
  );
}

/** The glyph alone, on a transparent ground. */
export function paintEmblem(subject: Subject): string {
  return paint(subject, relief(116, false));
}

export function paintMedal(subject: Subject): string {
  const [light, , dark] = subject.material;
  const ribbons = times(
    2,
    (side) =>
      `<path d="M4 20h26l12 38-15-6-9 12z" transform="scale(${side ? -1 : 1} 1)" fill="${subject.ground[1]}" stroke="${subject.ground[2]}" stroke-width="2"/>`,
  );
  // The factor 0.39 is about a sixteenth of a full circle in radians, so the shading goes round
  // once. Petal 15, just left of the top, is mixed 0.1 towards dark; petal 7, opposite, 0.9.
  const petals = times(
    16,
    (petal) =>
      `<path d="M0-56 10-42h-20z" transform="rotate(${petal * 22.5})" fill="${mix(light, dark, 0.5 - 0.4 * Math.cos((petal + 1) * 0.39))}"/>`,
  );
  const disc = `<circle r="41" fill="url(#ground)" stroke="url(#metal)" stroke-width="8"/><circle r="36.5" fill="none" stroke="${INK}" opacity=".6"/>`;
  return paint(subject, `${ribbons}<g transform="translate(0 -7)">${petals}${disc}${relief(54, false)}</g>`);
}

/** The higher the rank, the more feathers its wings have. */
export function paintRank(subject: Subject, wingCount: number): string {
  // Feathers start at the ring's radius of 40 and fan up the right side in steps of 15 degrees. A
  // count of 3 gives six, from -2 to -77 degrees; the left wing is a mirrored copy.
  const wing = times(
    wingCount * 2,
    (feather) => `<path d="M0 40Q17 44 15 58 3 55 0 40" transform="rotate(${-feather * 15 - 2})"/>`,
  );
  const wings = `<g fill="url(#metal)" stroke="${INK}" stroke-width=".8">${wing}<g transform="scale(-1 1)">${wing}</g></g>`;
  const ring = `<circle r="40" fill="${INK}" fill-opacity=".35" stroke="url(#metal)" stroke-width="3"/>`;
  return paint(subject, `${GROUND}${rays(subject)}${VIGNETTE}${wings}${ring}${relief(70, true)}`);
}

const FULL = 'x="-64" y="-64" width="128" height="128"';
const GROUND = `<rect ${FULL} fill="url(#ground)"/>`;
const VIGNETTE = `<rect ${FULL} fill="url(#vignette)"/>`;

/** Draws the body around the centre, which can use the subject's colours and glyph. */
export function paint({ glyph, material, ground }: Subject, body: string): string {
  const [light, mid, dark] = material;
  // In the bevel, the arithmetic step blends light with colour. For a channel of 0.5, full light
  // gives 0.3 + 0.35 + 0.31 - 0.15 = 0.81, and light of 0.2 gives 0.29. The last composite cuts
  // the result back to the glyph's outline.
  const defs = `
    <g id="glyph">${glyphShapes(glyph)}</g>
    <radialGradient id="ground" cx=".42" cy=".38" r=".75">${stops([0, mix(ground[1], ground[2], 0.55)], [0.55, mix(ground[2], INK, 0.2)], [1, mix(ground[2], INK, 0.65)])}</radialGradient>
    <radialGradient id="vignette" r=".72">${stops([0.6, INK, 0], [1, INK, 0.7])}</radialGradient>
    <linearGradient id="metal" x1=".25" x2=".7" y2="1">${stops([0.12, light], [0.58, mid], [1, mix(mid, dark, 0.55)])}</linearGradient>
    <filter id="glow" filterUnits="userSpaceOnUse" ${FULL}><feGaussianBlur stdDeviation="6" result="blur"/><feFlood flood-color="${ground[1]}" flood-opacity=".5"/><feComposite in2="blur" operator="in"/></filter>
    <filter id="bevel" filterUnits="userSpaceOnUse" ${FULL} color-interpolation-filters="sRGB">
      <feGaussianBlur in="SourceAlpha" stdDeviation="1.5"/>
      <feDiffuseLighting surfaceScale="3.2" diffuseConstant="1"><feDistantLight azimuth="235" elevation="38"/></feDiffuseLighting>
      <feComposite in2="SourceGraphic" operator="arithmetic" k1=".6" k2=".35" k3=".62" k4="-.15"/>
      <feComposite in2="SourceAlpha" operator="in"/>
    </filter>`;
  return svg(SIZE, SIZE, `<defs>${defs}</defs><g transform="translate(64 64)">${body}</g>`);
}

/**
 * Scales the glyph from its 512 units to the given side and centres it. Strokes shrink too: at
 * side 100 the glow's width of 44 becomes about 8.6, half of it outside the outline. Glow and
 * shadow come first so that the metal covers them.
 */
export function relief(side: number, glowing: boolean): string {
  const glyph = (paints: string, drop = 0) =>
    `<use href="#glyph" transform="translate(${-side / 2} ${drop - side / 2}) scale(${side / 512})" stroke-linejoin="round" ${paints}/>`;
  const glow = glowing ? `<g filter="url(#glow)">${glyph('stroke="#000" stroke-width="44"')}</g>` : '';
  const shadow = glyph(`fill="${INK}" stroke="${INK}" stroke-width="22" opacity=".8"`, 1.2);
  return `${glow}${shadow}<g filter="url(#bevel)">${glyph('fill="url(#metal)"')}</g>`;
}

/** A pseudo-random number from 0 to 1 that is always the same for a glyph and index. */
function chance({ glyph }: Subject, index: number): number {
  // The remainder keeps the seed below 9973, however long the name is.
  const seed = [...glyph].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 9973, 7);
  return Math.abs(Math.sin(seed + index * 12.9898) * 43758.5453) % 1;
}

/**
 * Eighteen rays, 20 degrees apart, each shifted by less than 14, so they keep their order. The
 * offsets 20 and 40 give opacity and angle their own random numbers instead of repeating the
 * width's.
 */
function rays(subject: Subject): string {
  return times(18, (ray) => {
    const half = 2 + 9 * chance(subject, ray);
    return `<path d="M0 0 ${-half}-92h${2 * half}z" fill="${subject.ground[1]}" opacity="${0.12 + 0.3 * chance(subject, ray + 20)}" transform="rotate(${ray * 20 + 14 * chance(subject, ray + 40)})"/>`;
  });
}

/**
 * Sparks lie 48 to 60 units from the centre, near the edge. Their indices start at 60, beyond
 * those used by the rays, so the two patterns are not linked.
 */
function sparks(subject: Subject): string {
  return times(5, (spark) => {
    const place = `rotate(${spark * 72 + 50 * chance(subject, spark + 60)}) translate(${48 + 12 * chance(subject, spark + 70)})`;
    return `<path d="M0-4 1-1 4 0 1 1 0 4-1 1-4 0-1-1z" fill="${subject.material[0]}" opacity=".85" transform="${place} scale(${0.5 + 0.6 * chance(subject, spark + 80)})"/>`;
  });
}

/**
 * The second curl is the first turned by half a circle, which fills the opposite corner.
 */
function clouds(subject: Subject): string {
  const curl = 'M-40 54c20 8 44 6 62-4 16-10 12-30-2-28-10 2-8 15 1 13M22 50c14 6 36 0 36-16 0-12-16-13-17-3';
  return times(
    2,
    (side) =>
      `<path d="${curl}" fill="none" stroke="${subject.ground[0]}" stroke-width="2" stroke-linecap="round" opacity=".16" transform="rotate(${side * 180})"/>`,
  );
}
