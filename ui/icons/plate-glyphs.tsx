/*
 * Draws the SVG shapes for skills, items and summoner spells. The exported functions return bare
 * shapes, so the caller has to put them inside an svg element. The first argument of each chooses
 * the shape, while `id` only goes to `glyphPaints`, whose two paints fill the main parts. Shapes
 * that name no fill inherit one, so the surrounding element must set it to none; otherwise rings
 * and open lines would be filled with black, SVG's default. Coordinates are laid out around the
 * point 32, 32.
 */
import type { ReactNode } from 'react';
import type { IconPalette } from '#catalog/icon-palette';
import { resolveItemIconCategory } from '#ui/icons/icon-keys';
import { glyphPaints } from '#ui/icons/icon-plate.tsx';

/*
 * What a plate shows until its picture has loaded. Summoner spells have a glyph each; a skill shows only its
 * slot, and an item its category.
 */

const CREAM = '#fffbeb';
/**
 * The keys double as the type of `slot`, so a new slot needs only a new entry. After `z` a
 * relative move starts from the beginning of the closed part: in `E` the second arrow therefore
 * begins at 14 + 16 = 30, 17.
 */
const SKILL_SHAPES = {
  Q: 'M50 14 47 25 30 40l4 4-3 3-5-4-8 8-5-5 8-8-4-5 3-3 4 4 15-17z',
  W: 'm32 13 16 6v13q0 13-16 20-16-7-16-20V19z',
  E: 'm14 17 15 15-15 15h9l15-15-15-15zm16 0 15 15-15 15h8l15-15-15-15z',
  R: 'm32 10 5 13 11-7-7 11 13 5-13 5 7 11-11-7-5 13-5-13-11 7 7-11-13-5 13-5-7-11 11 7z',
  P: 'M32 15a17 17 0 0 1 0 34 8.5 8.5 0 0 1 0-17 8.5 8.5 0 0 0 0-17',
};

export function drawSkillGlyph(slot: keyof typeof SKILL_SHAPES, id: string, palette: IconPalette): ReactNode {
  return <path d={SKILL_SHAPES[slot]} fill={glyphPaints(id).first} stroke={palette.bright} />;
}

/**
 * Every category without a case of its own gets the gem. After its outline closes at 22, 18, the
 * move by -9, 11 leads to 13, 29, from where `h38` draws the line across its widest part to 51,
 * 29.
 */
export function drawItemGlyph(itemId: string, id: string): ReactNode {
  const { first, second } = glyphPaints(id);
  switch (resolveItemIconCategory(itemId)) {
    case 'boots':
    case 'enchant':
      return <BootGlyph fill={first} trim={CREAM} />;
    case 'consumable':
      return <PotionGlyph liquid={first} glow={CREAM} />;
    default:
      return (
        <path
          d="M22 18h20l9 11-19 21-19-21zm-9 11h38M28 18l-4 11 8 21 8-21-4-11"
          fill={second}
          stroke={CREAM}
        />
      );
  }
}

/**
 * The trim colour is set on the group, and all three paths inherit it as their stroke. The sole
 * starts at y 45, where the boot ends, and has the same span from x 18 to 51.
 */
function BootGlyph({ fill, trim, sole = '#1e293b' }: { fill: string; trim: string; sole?: string }) {
  return (
    <g stroke={trim}>
      <path d="M20 14h16v19q15 4 15 12H18z" fill={fill} />
      <path d="M18 45h33v5H18z" fill={sole} />
      <path d="M20 20h16" strokeWidth={2} />
    </g>
  );
}

/**
 * The liquid is a half disc around 32, 38 with radius 14. The bottle's arc spans a neck 8 wide, so
 * its centre lies √(14² - 4²) ≈ 13.4 below 24.6, again at y 38. Change both together, or the
 * liquid leaves the glass.
 */
function PotionGlyph({ liquid, glass = '#e2e8f0', glow }: { liquid: string; glass?: string; glow: string }) {
  return (
    <>
      <path d="M18 38a14 14 0 0 0 28 0z" fill={liquid} />
      <path d="M28 16v8.6a14 14 0 1 0 8 0V16M23 35q1-4 4-5" stroke={glass} strokeWidth={1.6} />
      <path d="M27 11h10v6H27z" fill="#d97706" />
      <circle cx={28} cy={44} r={2} fill={glow} />
      <circle cx={36} cy={42} r={1.4} fill={glow} />
    </>
  );
}

/**
 * Spell ids without a case get the last glyph, so a new spell shows something before it has a
 * drawing.
 */
export function drawSpellGlyph(spellId: string, id: string): ReactNode {
  const { first, second } = glyphPaints(id);
  switch (spellId) {
    case 's_flash':
      return (
        <>
          <path d="m12 46 8-8M18 53l8-8" stroke="#facc15" strokeWidth={2.5} />
          <path d="m35 11 5 12 13 1-10 9 3 13-11-7-11 7 3-13-10-9 13-1z" fill={second} stroke={CREAM} />
          <circle cx={35} cy={24} r={2} fill="#fff" />
        </>
      );
    case 's_ignite':
      return (
        <>
          <path d="M33 10c3 11 14 16 14 28a15 15 0 0 1-30 0c0-11 13-15 16-28" fill={first} stroke="#fef08a" />
          <path d="M32 30c12 12 5 19 0 19s-12-7 0-19" fill={CREAM} />
        </>
      );
    case 's_smite':
      return (
        <>
          <ellipse cx={30} cy={51} rx={13} ry={4} fill="#f9a8d4" />
          <path d="M38 9 20 32h10l-3 18 18-26H34z" fill={second} stroke={CREAM} />
        </>
      );
    // The last two hex digits of the disc's fill are its opacity: 33 is 51 of 255, or 20%.
    case 's_heal':
      return (
        <>
          <circle cx={32} cy={32} r={20} fill="#22c55e33" stroke="#86efac" />
          <path d="M27 17h10v10h10v10H37v10H27V37H17V27h10z" fill={second} stroke="#fff" />
        </>
      );
    case 's_exhaust':
      return (
        <>
          <circle cx={32} cy={21} r={9} fill={first} />
          <path d="M32 34v16m-9-8 9 9 9-9" stroke="#facc15" strokeWidth={4.5} />
          <path d="M13 32h6m26 0h6" stroke="#f59e0b" strokeWidth={2.5} />
        </>
      );
    // `fillOpacity` thins only the fill and keeps the outline solid, whereas `opacity`, as in
    // `s_tp`, fades the whole shape.
    case 's_barrier':
      return (
        <>
          <path d="m32 10 19 11v22L32 54 13 43V21z" fill={first} fillOpacity={0.4} stroke="#fef08a" />
          <path d="m32 19 11 6.5v13L32 45l-11-6.5v-13z" fill={second} />
        </>
      );
    case 's_cleanse':
      return (
        <>
          <circle cx={32} cy={32} r={20} stroke="#bae6fd" strokeDasharray={4} />
          <path d="m32 14 5 13 13 5-13 5-5 13-5-13-13-5 13-5z" fill="#fff" stroke="#38bdf8" />
          <circle cx={32} cy={32} r={3} fill="#38bdf8" />
        </>
      );
    case 's_ghost':
      return (
        <>
          <path d="M40 15c16 2 14 32-18 35 9-6 5-12 5-20 0-9 5-15 13-15" fill={second} stroke="#fff" />
          <circle cx={42} cy={26} r={2.2} fill="#1e3a8a" />
          <path d="M13 24h9M10 32h11M13 40h8" stroke="#bae6fd" strokeWidth={2} />
        </>
      );
    case 's_tp':
      return (
        <>
          <path d="M27 11h10l8 37H19z" fill={first} opacity={0.6} />
          <path d="M32 12v36" stroke="#fef08a" strokeWidth={2} />
          <ellipse cx={32} cy={48} rx={17} ry={5} stroke="#ddd6fe" strokeWidth={2} />
          <ellipse cx={32} cy={20} rx={10} ry={3} stroke="#a78bfa" strokeWidth={1.5} />
        </>
      );
    case 's_clarity':
      return (
        <>
          <path d="M32 10c6 10 15 18 15 28a15 15 0 0 1-30 0c0-10 9-18 15-28" fill={second} stroke="#cffafe" />
          <path d="M24 40q8 9 16 0" stroke="#0e7490" strokeWidth={2} />
          <path d="m25 31 3-5" stroke="#fff" strokeWidth={2} />
        </>
      );
    // The four strokes cross at 38, 26, the centre of the circle, so they must move with it.
    default:
      return (
        <>
          <path d="M28 22 11 53l31-17z" fill="#bae6fd" opacity={0.6} />
          <circle cx={38} cy={26} r={12} fill={second} stroke="#fff" />
          <path d="M38 19v14m-7-7h14m-12-5 10 10m0-10L33 31" stroke="#1e3a8a" strokeWidth={1.5} />
        </>
      );
  }
}
