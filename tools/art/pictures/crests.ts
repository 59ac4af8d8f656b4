/*
 * Crests, seals and parts of the workshop, in the style of the icons: on a transparent square of 128 units.
 */
import { HUES, type HueName } from '../icons/hues';
import { paint, relief } from '../icons/paint-icon';
import { type Painting, times } from '../svg';
import { trigramWheel } from './power-effects';

/**
 * Pixels across; the height follows from the proportions when `pictures.ts` resizes.
 */
export interface Crest extends Painting {
  width: number;
}

const METAL = 'fill="url(#metal)" stroke="#1c1206" stroke-width=".5" stroke-linejoin="round"';
/**
 * Takes one half and adds its reflection across x = 0, the middle of the square.
 */
const mirrored = (half: string) => `${half}<g transform="scale(-1 1)">${half}</g>`;
/**
 * Draw `shape` at the top: the copies turn about the origin in even steps, 45 degrees for a count
 * of 8.
 */
const around = (count: number, shape: string) =>
  times(count, (k) => `<path d="${shape}" transform="rotate(${(k * 360) / count})"/>`);
/**
 * Shapes inherit the metal unless they set their own fill or stroke. The filter sees the group as
 * one piece, so overlapping parts share a bevel.
 */
const cast = (shapes: string) => `<g filter="url(#bevel)" ${METAL}>${shapes}</g>`;

/**
 * The rim is 5 wide and centred on the radius: for 40 it covers 37.5 to 42.5, and the dashed ring
 * lies inside it at 34.5.
 */
function disc(radius: number): string {
  return `<circle r="${radius}" fill="url(#ground)"/>${cast(`<circle r="${radius}" fill="none" stroke="url(#metal)" stroke-width="5"/>`)}
    <circle r="${radius - 5.5}" fill="none" stroke="url(#metal)" stroke-dasharray="1 2.2" opacity=".7"/>`;
}

/**
 * The scale takes the wheel as drawn with a radius of 100.
 */
function wheel(radius: number, opacity: number): string {
  return `<g transform="scale(${radius / 100})" stroke="${HUES.gold[1]}" opacity="${opacity}">${trigramWheel()}</g>`;
}

/**
 * The right wing. A negative angle swings the feather that hangs at the bottom up to the right,
 * the last one by 112 degrees, while the feathers grow a little longer.
 */
const FEATHERS = times(
  9,
  (k) => `<path d="M0 38Q19 42 19 ${50 + k * 1.1} 4 54 0 38" transform="rotate(${-k * 14})"/>`,
);
const FLAMES = times(
  7,
  (k) => `<path d="M-6 38Q12 44 8 52q8 0 9 ${5 + k * 0.4}Q26 40 10 36z" transform="rotate(${-k * 19})"/>`,
);
/**
 * `scale` applies before `rotate`. From the first plume to the last the reach shrinks from 45 to
 * 30.6 units, before scaling, and the direction climbs by 68 degrees.
 */
const PLUMES = times(
  9,
  (k) =>
    `<path d="M17 2Q34-5 ${45 - k * 1.8}-${2 + k * 0.6} 36 7 17 6z" transform="rotate(${6 - k * 8.5}) scale(1.38)"/>`,
);
const VS =
  '<path d="M-42-24h17l-3 4 9 27L-5-20l-3-4H7L-16 28h-8L-37-20zM40-26l-3 16c-6-14-22-12-17-2 4 7 22 10 18 26C34 30 12 30 0 25L4 8c5 17 25 16 21 5C22 6 4 2 7-13c3-14 20-15 33-13z"/>';

/**
 * The square runs from -64 to 64, so tips at 63 just fit. These are fragments: `metal`, `ground`,
 * `bevel` and `vignette` must be defined in the drawing that `paint` builds around them.
 */
const SETTINGS = {
  winged:
    cast(`${mirrored(FEATHERS)}<path d="M0-62 8-48 19-52 15-36h-30l-4-16 11 4z"/>`) +
    disc(40) +
    relief(58, true),
  flaming:
    cast(`${mirrored(`${FLAMES}<path d="M12-38Q32-42 30-62 48-44 28-27z"/>`)}`) + disc(40) + relief(58, true),
  seal: cast(around(16, 'M0-63Q12-55 9-46H-9Q-12-55 0-63')) + disc(48) + relief(68, true),
  dial: cast(around(8, 'M0-63 8-52H-8z')) + disc(53) + wheel(48, 0.9) + relief(58, true),
  arch: `<g transform="translate(0 8)">${cast(mirrored(PLUMES) + around(12, 'M0-31 5-20H-5z'))}${disc(21)}${relief(28, true)}</g>`,
  versus: `${cast(around(4, 'M0-63 12-40H-12z'))}${disc(46)}<g transform="scale(.92)">${cast(VS)}</g>`,
  socket: `<path d="M0-58 50-29v58L0 58-50 29v-58z" fill="url(#ground)"/>${cast('<path d="M0-58 50-29v58L0 58-50 29v-58z" fill="none" stroke="url(#metal)" stroke-width="6"/>')}${wheel(36, 0.35)}`,
  medallion: cast(around(24, 'M0-63Q8-58 6-50H-6Q-8-58 0-63')) + disc(52) + wheel(44, 0.5),
  altar: `<circle r="63" fill="url(#ground)"/><circle r="63" fill="url(#vignette)"/>${wheel(63, 0.5)}${wheel(27, 0.3)}`,
  bare: relief(116, true),
};

/**
 * Several names, separated by spaces, share a drawing. `glyph` is required even where the setting
 * has no `relief`.
 */
type Row = readonly [
  names: string,
  setting: keyof typeof SETTINGS,
  glyph: string,
  metal: HueName,
  ground: HueName,
  width?: number,
];

// biome-ignore format: a table
const CRESTS: readonly Row[] = [
  ['pc-xianxia/crest_celestial_jade spectate/crest_celestial', 'winged', 'sea-dragon', 'gold', 'jade'],
  ['pc-xianxia/crest_demon_cinnabar spectate/crest_demon', 'flaming', 'oni', 'bronze', 'blood'],
  ['pc-xianxia/icon_director_astrolabe', 'dial', 'astrolabe', 'gold', 'teal'],
  ['spectate/icon_director_mirror', 'dial', 'mirror-mirror', 'gold', 'teal'],
  ['pc-xianxia/icon_spirit_eye_jade spectate/icon_spirit_eye', 'dial', 'sunken-eye', 'gold', 'jade'],
  ['pc-xianxia/icon_ai_takeover_seal', 'dial', 'yin-yang', 'gold', 'azure'],
  ['pc-xianxia/medal_victory_seal', 'seal', 'lotus', 'gold', 'jade', 384],
  ['pc-xianxia/medal_defeat_seal', 'seal', 'shattered-sword', 'steel', 'blood', 384],
  ['pc-xianxia/crest_pc_v4_victory_arch', 'arch', 'lotus', 'gold', 'jade', 768],
  ['pc-xianxia/crest_pc_v4_vs_emblem', 'versus', 'lotus', 'gold', 'blood'],
  ['inscriptions/slot_socket_empty', 'socket', 'lotus', 'bronze', 'night', 128],
  ['inscriptions/medallion_lv150', 'medallion', 'lotus', 'gold', 'azure'],
  ['inscriptions/wheel_altar', 'altar', 'lotus', 'gold', 'night', 896],
  ['inscriptions/dust_crystal', 'bare', 'crystal-cluster', 'frost', 'violet', 128],
];

export function crests(): Crest[] {
  return CRESTS.flatMap(([names, setting, glyph, metal, ground, width = 256]) => {
    const svg = paint({ glyph, material: HUES[metal], ground: HUES[ground] }, SETTINGS[setting]);
    // The first row yields two crests with the same SVG, both at the default of 256 pixels.
    return names.split(' ').map((name) => ({ path: `ui/${name}.webp`, svg, width }));
  });
}
