/*
 * Paints a roof texture in layers on a square canvas: a base gradient, horizontal courses,
 * translucent vertical barrels, then the eaves and the ridge on top. The order matters, because
 * each layer covers or tints the ones before it.
 */
import { CanvasTexture, ClampToEdgeWrapping, RepeatWrapping, SRGBColorSpace, type Texture } from 'three';
import { type Brush, fillGradient, openCanvas } from '#client/scenery/sky-realm/surfaces/painting';

interface GlazedTilePalette {
  base: string;
  hi: string;
  shadow: string;
  grout: string;
  gold: string;
  goldHi: string;
}

const GLAZED_TILE_PALETTES = {
  emerald: {
    base: '#42b4a4',
    hi: '#7ee6d4',
    shadow: '#267c74',
    grout: '#1e6460',
    gold: '#f0ce74',
    goldHi: '#fff0b2',
  },
  vermilion: {
    base: '#d4483a',
    hi: '#f67862',
    shadow: '#9c2c24',
    grout: '#7c221c',
    gold: '#f2ce70',
    goldHi: '#fff0ae',
  },
  gold: {
    base: '#e4b846',
    hi: '#fff0a4',
    shadow: '#b48222',
    grout: '#8c6216',
    gold: '#fae088',
    goldHi: '#fff7cc',
  },
} as const satisfies Record<string, GlazedTilePalette>;

const SIDE = 512;
/**
 * Each course is 512 / 16 = 32 pixels high, and each barrel 512 / 24, about 21.3 pixels wide.
 */
const COURSES = 16;
const BARRELS = 24;
const EAVE_TOP = 470;

/** Round tiles from the ridge (top) to the eaves. Null where no canvas is available. */
export function createGlazedTileTexture(palette: keyof typeof GLAZED_TILE_PALETTES): Texture | null {
  const brush = openCanvas(SIDE, SIDE);
  if (!brush) return null;
  paintTiles(brush, GLAZED_TILE_PALETTES[palette]);
  const texture = new CanvasTexture(brush.canvas);
  texture.colorSpace = SRGBColorSpace;
  // Whole barrels fit the width and both sides end in grout, so the picture repeats sideways
  // without a seam. Vertically it is clamped, or the ridge would appear again below the eaves.
  texture.wrapS = RepeatWrapping;
  texture.wrapT = ClampToEdgeWrapping;
  texture.anisotropy = 4;
  return texture;
}

function paintTiles(brush: Brush, { base, hi, shadow, grout, gold, goldHi }: GlazedTilePalette): void {
  const whole = { x: 0, y: 0, width: SIDE, height: SIDE };
  fillGradient(brush, whole, { 0: shadow, 0.35: base, 0.75: hi, 1: base });
  const course = SIDE / COURSES;
  for (let row = 0; row < COURSES; row += 1) {
    fillGradient(brush, { ...whole, y: row * course, height: course }, COURSE_LIGHT);
  }
  const barrel = SIDE / BARRELS;
  // Leaves 28 percent of the courses visible through the barrels.
  brush.globalAlpha = 0.72;
  for (let column = 0; column < BARRELS; column += 1) {
    const strip = { ...whole, x: column * barrel, width: barrel };
    const roundness = {
      0: grout,
      0.18: shadow,
      0.45: hi,
      0.62: 'rgba(255,255,245,0.36)',
      0.85: base,
      1: grout,
    };
    fillGradient(brush, strip, roundness, true);
  }
  // Without this reset the eaves and the ridge would be translucent too.
  brush.globalAlpha = 1;
  const eaves = { ...whole, y: EAVE_TOP, height: SIDE - EAVE_TOP };
  fillGradient(brush, eaves, { 0: goldHi, 0.5: gold, 1: '#8d6218' });
  brush.fillStyle = goldHi;
  brush.strokeStyle = '#6c4610';
  brush.lineWidth = 1.6;
  for (let column = 0; column < BARRELS; column += 1) {
    // Starts a new path per disc; otherwise each stroke would draw all earlier discs again.
    brush.beginPath();
    // The radius is about 7.3 pixels, so the disc spans roughly 485 to 500 and stays within the
    // eaves, which run from 470 to 512.
    brush.arc((column + 0.5) * barrel, 492.68, 0.34 * barrel, 0, 2 * Math.PI);
    brush.fill();
    brush.stroke();
  }
  brush.fillStyle = gold;
  brush.fillRect(0, 0, SIDE, 14);
  brush.fillStyle = goldHi;
  // A highlight of 4 pixels inside the ridge's 14, so gold remains above and below it.
  brush.fillRect(0, 3, SIDE, 4);
}

/** The upper edge of each row of tiles is light, and the lower one lies in the shadow of the next row. */
const COURSE_LIGHT = {
  0: 'rgba(255,255,245,0.16)',
  0.55: 'rgba(255,255,255,0)',
  0.88: 'rgba(0,0,0,0.22)',
  1: 'rgba(0,0,0,0.34)',
};
