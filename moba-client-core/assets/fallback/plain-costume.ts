/*
 * Dresses and arms a hero using only general parts and the colours in its `look`. Clothes and
 * weapons are separate: `dressPlainly` builds the body, and `PLAIN_WEAPONS` maps each weapon kind
 * to one of five simple builders.
 */
import { BLACK_HAIR, BONE, matte, STEEL, WOOD } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import {
  addArms,
  addBelt,
  addCape,
  addHead,
  addLegs,
  addPauldrons,
  addRobe,
  addTorso,
  type HeroLook,
} from '#client/assets/fallback/hero-body';
import { blade, box, crystal, cylinder, dome, ring } from '#client/assets/fallback/solids';
import type { WeaponKind } from '#client/assets/hero-visual-profiles';

/** Plain clothes in the hero's own colours; lengths are shares of its height. */
export function dressPlainly(s: FigureSculptor, look: HeroLook): void {
  addLegs(s, matte(0x2e2b33), WOOD);
  addTorso(s, look.body);
  addRobe(s, look, { hem: 0.14, width: 0.17 });
  addBelt(s, look);
  addArms(s, look, { sleeve: look.body, cuff: look.trim });
  addPauldrons(s, look.trim, look.glow, 0.95);
  addCape(s, look);
  addHead(s, BLACK_HAIR);
  s.add(dome(0.03, 0.5, 8), BONE, { at: [0, 0.965, -0.03] });
}

/** Round the hand at the origin, pointing up. */
type Weapon = (s: FigureSculptor, look: HeroLook) => void;

/**
 * A blade starts at its base, so both begin at 0.07, just above the guard. The glowing one is
 * narrower but thicker (0.03 against 0.024), so it stands out as a line along the middle of the
 * steel.
 */
const sword: Weapon = (s, { trim, glow }) => {
  s.add(cylinder(0.014, 0.014, 0.15, 8), WOOD, { at: [0, -0.02, 0] });
  s.add(box(0.11, 0.024, 0.04), trim, { at: [0, 0.06, 0] });
  s.add(blade(0.07, 0.6, 0.024), STEEL, { at: [0, 0.07, 0] });
  s.add(blade(0.018, 0.56, 0.03), glow, { at: [0, 0.07, 0] });
};

/**
 * The shaft is centred at 0.02 and ends at 0.02 + 0.52 = 0.54, where the blade begins.
 */
const polearm: Weapon = (s, { trim, glow }) => {
  s.add(cylinder(0.018, 0.018, 1.04, 8), trim, { at: [0, 0.02, 0] });
  s.add(blade(0.08, 0.2, 0.04), glow, { at: [0, 0.54, 0] });
};

/**
 * The turns make the half ring bulge forward. Its centre is 0.25 behind the hand and its radius
 * 0.27, so the grip passes through the hand; the string is as long as the diameter.
 */
const bow: Weapon = (s, { trim, glow }) => {
  s.add(ring(0.27, 0.018, Math.PI), trim, { at: [0, 0, -0.25], turn: [0, Math.PI / 2, Math.PI / 2] });
  s.add(cylinder(0.004, 0.004, 0.54, 4), glow, { at: [0, 0, -0.25] });
};

const orb: Weapon = (s, { trim, glow }) => {
  s.add(crystal(0.1, 1), glow, { at: [0, 0.15, 0.05] });
  s.add(ring(0.13, 0.008), trim, { at: [0, 0.15, 0.05], turn: [1.2, 0, 0] });
};

/**
 * Nine ribs spread from the hand, about 60 degrees to either side. Even ones glow, including the
 * middle and both outermost.
 */
const fan: Weapon = (s, { trim, glow }) => {
  for (let rib = -4; rib <= 4; rib += 1) {
    s.add(blade(0.06, 0.27, 0.012), rib % 2 === 0 ? glow : trim, { turn: [0, 0, rib * 0.26] });
  }
};

/**
 * Kinds with a similar outline share a builder. The record type demands an entry for every kind.
 */
export const PLAIN_WEAPONS: Readonly<Record<WeaponKind, Weapon>> = {
  staff: polearm,
  spear: polearm,
  rake: polearm,
  bow,
  orb,
  pagoda: orb,
  fan,
  blade: sword,
  axe: sword,
  claw: sword,
};
