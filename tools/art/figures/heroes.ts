import { BLACK_HAIR, BONE, matte, STEEL, WOOD } from '#client/assets/fallback/figure-palette';
import type { FigureSculptor } from '#client/assets/fallback/figure-sculptor';
import { WEAPON_HAND } from '#client/assets/fallback/hero-figure';
import { blade, box, crystal, cylinder, dome, ring } from '#client/assets/fallback/solids';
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
  WEAPON_ARM,
} from './hero-body';
import { dyes, type Shapes, sculpt } from './shapes';

/** Weapons lean forwards and outwards, so that the head does not hide them from above. */
const WEAPON_LEAN = [0.22, 0, -0.26] as const;

/** A simple body for all heroes, and matching weapons. The hero is one unit high. */
export function sculptHeroes(): Shapes {
  const look = { ...dyes(['body', 'trim', 'side', 'cape'], ['glow']), hand: WEAPON_HAND };
  // The weapon rotates around the shoulder, together with the arm that holds it.
  const [shoulderY, shoulderZ] = WEAPON_ARM.joint;
  const joint = [shoulderY - WEAPON_HAND[1], shoulderZ - WEAPON_HAND[2]] as const;
  const forge = (weapon: Weapon) =>
    sculpt(0, (s) => s.within({ turn: WEAPON_LEAN, limb: { ...WEAPON_ARM, joint } }, () => weapon(s, look)));
  return {
    body: sculpt(1, (s) => dressPlainly(s, look)),
    sword: forge(sword),
    polearm: forge(polearm),
    bow: forge(bow),
    orb: forge(orb),
    fan: forge(fan),
  };
}

/** Simple clothes in the hero's own colours. Lengths are relative to its height. */
function dressPlainly(s: FigureSculptor, look: HeroLook): void {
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

/** Shaped around the hand, which is at the origin; the weapon points upwards. */
type Weapon = (s: FigureSculptor, look: HeroLook) => void;

const sword: Weapon = (s, { trim, glow }) => {
  s.add(cylinder(0.014, 0.014, 0.15, 8), WOOD, { at: [0, -0.02, 0] });
  s.add(box(0.11, 0.024, 0.04), trim, { at: [0, 0.06, 0] });
  s.add(blade(0.07, 0.6, 0.024), STEEL, { at: [0, 0.07, 0] });
  s.add(blade(0.018, 0.56, 0.03), glow, { at: [0, 0.07, 0] });
};

const polearm: Weapon = (s, { trim, glow }) => {
  s.add(cylinder(0.018, 0.018, 1.04, 8), trim, { at: [0, 0.02, 0] });
  s.add(blade(0.08, 0.2, 0.04), glow, { at: [0, 0.54, 0] });
};

const bow: Weapon = (s, { trim, glow }) => {
  s.add(ring(0.27, 0.018, Math.PI), trim, { at: [0, 0, -0.25], turn: [0, Math.PI / 2, Math.PI / 2] });
  s.add(cylinder(0.004, 0.004, 0.54, 4), glow, { at: [0, 0, -0.25] });
};

const orb: Weapon = (s, { trim, glow }) => {
  s.add(crystal(0.1, 1), glow, { at: [0, 0.15, 0.05] });
  s.add(ring(0.13, 0.008), trim, { at: [0, 0.15, 0.05], turn: [1.2, 0, 0] });
};

const fan: Weapon = (s, { trim, glow }) => {
  for (let rib = -4; rib <= 4; rib += 1) {
    s.add(blade(0.06, 0.27, 0.012), rib % 2 === 0 ? glow : trim, { turn: [0, 0, rib * 0.26] });
  }
};
