/*
 * Builds the geometry of a weapon from simple solids, with the hand at the origin. The weapon kind
 * picks a function from a table, which adds its parts to a fresh sculptor inside a shared forward
 * lean, and the sculptor then builds the result. Long weapons stretch with the hero's height,
 * while their thickness and ornaments keep fixed sizes.
 */
import type { BufferGeometry } from 'three';
import { blend, DARK_IRON, GOLD, matte, WOOD } from '#client/assets/fallback/figure-palette';
import { FigureSculptor, type Surface } from '#client/assets/fallback/figure-sculptor';
import {
  ball,
  blade,
  box,
  cone,
  crystal,
  cylinder,
  plate,
  ring,
  sweptRoof,
  tube,
} from '#client/assets/fallback/solids';
import type { WeaponKind } from '#client/assets/hero-visual-profiles';

/**
 * The height must be in the same unit as the fixed sizes below; orb, fan, pagoda and claw do not
 * read it.
 */
export interface WeaponLook {
  kind: WeaponKind;
  heroHeight: number;
  trim: Surface;
  glow: Surface;
}

/** A weapon round the hand that holds it, at the origin; long ones lean forward a little. */
export function sculptWeapon(look: WeaponLook): BufferGeometry {
  const sculptor = new FigureSculptor();
  // A part has to be added inside this callback to get the lean of 0.28 radians, about 16 degrees.
  sculptor.within({ turn: [0.28, 0, 0] }, () => WEAPONS[look.kind](sculptor, look));
  return sculptor.build();
}

type Smith = (sculptor: FigureSculptor, look: WeaponLook) => void;

const WEAPONS: Readonly<Record<WeaponKind, Smith>> = {
  staff: (s, { heroHeight: h, trim, glow }) => {
    shaft(s, h * 1.12, WOOD);
    s.add(ring(0.17, 0.032), trim, { at: [0, h * 0.66, 0] });
    // At a height of 2 the shaft ends at about 1.165 and the ring, centred at 1.32 with a radius
    // of 0.17, reaches down to 1.15, so the two just meet.
    s.add(crystal(0.13), glow, { at: [0, h * 0.66, 0], scale: [1, 1.35, 1] });
    s.add(cylinder(0.06, 0.04, 0.1, 8), trim, { at: [0, h * 0.55, 0] });
  },
  spear: (s, { heroHeight: h, trim, glow }) => {
    shaft(s, h * 1.2, matte(0x7a2a22));
    s.add(blade(0.17, 0.5, 0.06), glow, { at: [0, h * 0.6, 0] });
    s.add(cylinder(0.055, 0.035, 0.12, 8), trim, { at: [0, h * 0.58, 0] });
    s.add(cone(0.1, 0.24, 8), matte(0xc8352c), { at: [0, h * 0.5, 0], turn: [Math.PI, 0, 0] });
  },
  rake: (s, { heroHeight: h, trim, glow }) => {
    shaft(s, h * 1.12, WOOD);
    s.add(box(0.62, 0.09, 0.09), trim, { at: [0, h * 0.58, 0.02] });
    // Nine teeth run from x = -0.28 to 0.28, inside the bar's half width of 0.31; the quarter turn
    // points them forward.
    for (let tooth = -4; tooth <= 4; tooth += 1) {
      const at = [tooth * 0.07, h * 0.58, 0.14] as const;
      s.add(cone(0.022, 0.22, 4), glow, { at, turn: [Math.PI / 2, 0, 0] });
    }
  },
  axe: (s, { heroHeight: h, trim, glow }) => {
    shaft(s, h * 0.82, WOOD);
    const edge = [
      [0.03, -0.1],
      [0.3, -0.24],
      [0.38, 0],
      [0.3, 0.24],
      [0.03, 0.1],
    ] as const;
    // The outline covers one side only, so it is placed twice, half a turn apart, for an edge in
    // front and one behind.
    for (const turn of [0, Math.PI]) {
      s.add(plate(edge, 0.06), trim, { at: [0, h * 0.4, 0], turn: [0, Math.PI / 2 + turn, 0] });
    }
    s.add(ball(0.09, 8, 6), glow, { at: [0, h * 0.4, 0] });
  },
  blade: (s, { heroHeight: h, trim, glow }) => {
    s.add(cylinder(0.028, 0.028, 0.26, 6), DARK_IRON);
    s.add(box(0.24, 0.05, 0.08), trim, { at: [0, 0.15, 0] });
    s.add(ball(0.045, 6, 5), trim, { at: [0, -0.14, 0] });
    // A copy, because guard and pommel still use the unchanged trim.
    const steel = { ...trim, color: blend(trim.color, 0xf2f6fa, 0.7), roughness: 0.2 };
    s.add(blade(0.15, h * 0.62, 0.05), steel, { at: [0, 0.17, 0] });
    // Thicker than the steel (0.07 against 0.05), so the narrow strip stands out on both flats
    // instead of vanishing inside.
    s.add(blade(0.05, h * 0.58, 0.07), glow, { at: [0, 0.17, 0] });
  },
  bow: (s, { heroHeight: h, trim, glow }) => {
    const half = h * 0.44;
    const limb = [
      [0, -half, -0.12],
      [0, -half * 0.72, 0.1],
      [0, 0, 0.2],
      [0, half * 0.72, 0.1],
      [0, half, -0.12],
    ] as const;
    s.add(
      tube(limb, 0.042, (t) => 1.2 - Math.abs(t - 0.5)),
      trim,
    );
    // Lies at the depth of the limb's two end points and is as long as the distance between them,
    // so it meets both tips; change them together.
    s.add(cylinder(0.008, 0.008, half * 2, 4), glow, { at: [0, 0, -0.12] });
    s.add(cylinder(0.012, 0.012, 0.62, 5), GOLD, { at: [0, 0, 0.08], turn: [Math.PI / 2, 0, 0] });
    s.add(cone(0.04, 0.12, 5), glow, { at: [0, 0, 0.44], turn: [Math.PI / 2, 0, 0] });
  },
  orb: (s, { trim, glow }) => {
    s.add(crystal(0.2, 2), glow, { at: [0, 0.28, 0.12] });
    s.add(ring(0.29, 0.018), trim, { at: [0, 0.28, 0.12], turn: [1.1, 0.3, 0] });
    s.add(ring(0.25, 0.014), trim, { at: [0, 0.28, 0.12], turn: [0.4, 1.2, 0] });
  },
  fan: (s, { trim, glow }) => {
    const rim: [number, number][] = [[0, 0]];
    for (let k = 0; k <= 12; k += 1) {
      const angle = 0.35 + (k / 12) * 2.45;
      // Even steps reach out to 0.58 and odd ones to 0.53, which scallops the rim; with 12 steps
      // both outer corners are long.
      const radius = k % 2 === 0 ? 0.58 : 0.53;
      rim.push([Math.cos(angle) * radius, Math.sin(angle) * radius]);
    }
    s.add(plate(rim, 0.025), glow);
    // Seven ribs over the same arc fall on every second rim point, the long ones.
    for (let k = 0; k <= 6; k += 1) {
      const angle = 0.35 + (k / 6) * 2.45;
      const at = [Math.cos(angle) * 0.27, Math.sin(angle) * 0.27, 0] as const;
      s.add(box(0.56, 0.022, 0.05), trim, { at, turn: [0, 0, angle] });
    }
  },
  pagoda: (s, { trim, glow }) => {
    for (let storey = 0; storey < 3; storey += 1) {
      // Widths shrink from 0.15 through 0.115 to 0.08, and each roof sits 0.06 up, at half the
      // wall's height of 0.12.
      const width = 0.15 - storey * 0.035;
      const y = 0.12 + storey * 0.17;
      s.add(cylinder(width * 0.8, width * 0.9, 0.12, 6), glow, { at: [0, y, 0.1] });
      const roof = { sides: 6, innerRadius: 0.03, outerRadius: width * 1.6, height: 0.07, lift: 0.04 };
      s.add(sweptRoof(roof), trim, { at: [0, y + 0.06, 0.1] });
    }
    s.add(cone(0.03, 0.14, 6), trim, { at: [0, 0.66, 0.1] });
  },
  claw: (s, { trim, glow }) => {
    s.add(box(0.16, 0.14, 0.16), trim, { at: [0, 0, 0.02] });
    for (const x of [-0.06, 0, 0.06]) {
      s.add(blade(0.05, 0.42, 0.03), glow, { at: [x, 0, 0.08], turn: [Math.PI / 2 - 0.25, 0, 0] });
    }
  },
};

function shaft(sculptor: FigureSculptor, length: number, surface: Surface): void {
  // Raised by 2% of its length, the shaft runs from -0.48 to 0.52 of it, which is why the knob
  // below sits at -0.48.
  sculptor.add(cylinder(0.035, 0.035, length, 7), surface, { at: [0, length * 0.02, 0] });
  sculptor.add(ball(0.05, 6, 5), GOLD, { at: [0, -length * 0.48, 0] });
}
