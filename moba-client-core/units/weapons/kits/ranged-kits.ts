/*
 * Makes two bows and a long gun. Both bows come from the same function, which takes a set of
 * colours and a list of icicles, and returns the arrow as the right model and the bow as the left
 * one. Its spec also carries an archeryRig with the string halves and their resting points, so
 * that other code can draw the bow. The bow's jewel pulses through an updater; the gun has no
 * moving pieces.
 */
import { ShapeGeometry, Vector3 } from 'three';
import { twoSided } from '#client/assets/two-sided';
import {
  around,
  BOTH_SIDES,
  band,
  bentRod,
  box,
  createBladeGeometry,
  forward,
  gem,
  hoop,
  outline,
  QUARTER,
  rod,
  slab,
  spike,
} from '#client/units/weapons/kit-shapes';
import type { WeaponKit, WeaponKitSpec } from '#client/units/weapons/weapon-kit';
import type { Finish } from '#client/units/weapons/weapon-material';
import { WeaponMeshBuilder } from '#client/units/weapons/weapon-mesh-builder';

type BowColors = Record<'fittings' | 'limb' | 'wrap' | 'gem' | 'string' | 'fletching', Finish>;

const SUN_BOW: BowColors = {
  fittings: [0xdca53c, 0.84, 0.24, 0x3b2204, 0.14],
  limb: [0x8f1d14, 0.36, 0.34, 0x2a0704, 0.14],
  wrap: [0x382418, 0.14, 0.68],
  gem: [0xffdf7a, 0.32, 0.22, 0xff8c1a, 0.78],
  string: [0xfff0b8, 0.2, 0.25, 0xffae33, 0.65],
  fletching: [0xd93a28, 0.2, 0.4, 0x6b1808, 0.32],
};

const FROST_BOW: BowColors = {
  fittings: [0x7c9cb8, 0.6, 0.24, 0x16384e, 0.3],
  limb: [0x123c6c, 0.36, 0.3, 0x08243e, 0.3],
  wrap: [0x232c3c, 0.14, 0.68],
  gem: [0x1c64a0, 0.2, 0.15, 0x1488f0, 0.6],
  string: [0xdff6ff, 0.2, 0.25, 0x7fdcff, 0.8],
  fletching: [0x8fdcff, 0.2, 0.4, 0x1c6ea8, 0.4],
};

/**
 * The upper end of the bow; the lower one has y negated. Limbs, jewels, strings and the rig all
 * read it, so the string stays attached when it changes.
 */
const TIP = { y: 0.76, z: -0.15 };

export function buildLongbowKit(kit: WeaponKit): WeaponKitSpec {
  return longbow(kit, SUN_BOW, []);
}

/** The longbow in icy blue wood, with icicles along its back. */
export function buildFrostBowKit(kit: WeaponKit): WeaponKitSpec {
  return longbow(kit, FROST_BOW, [
    [0.17, 0.08, 0.2],
    [0.27, 0.125, 0.26],
    [0.38, 0.16, 0.22],
    [0.5, 0.17, 0.24],
  ]);
}

/** Each icicle has a height, a depth and a length. */
function longbow(kit: WeaponKit, colors: BowColors, icicles: readonly number[][]): WeaponKitSpec {
  // Renamed because `gem` is already the shape function used below.
  const { fittings, limb, gem: jewel } = colors;
  const bow = new WeaponMeshBuilder(kit);
  for (const s of BOTH_SIDES) {
    const curve = (...points: number[][]) => points.map(([y, z]) => [0, y! * s, z!]);
    // The inner curve ends at height 0.44 and the outer one starts at 0.41, so they overlap, and
    // the hoop at 0.42 covers the joint.
    const inner = curve([0.08, 0.025], [0.24, 0.115], [0.44, 0.17]);
    const outer = curve([0.41, 0.165], [0.58, 0.165], [0.7, 0.01], [TIP.y, TIP.z]);
    // Both values lean the spike backward toward -z, one upward and the other downward, as mirror
    // images.
    const tipTurn = s > 0 ? -0.78 : Math.PI + 0.78;
    bow
      .add(bentRod(inner, 14, 0.021), limb, { scale: [0.72, 1, 1.15] })
      .add(bentRod(outer, 16, 0.014), fittings, { scale: [0.78, 1, 1.05] })
      .add(hoop(0.02, 0.005, 6, 14), fittings, { at: [0, 0.42 * s, 0.166], turn: [QUARTER - 0.25 * s, 0, 0] })
      .add(spike(0.017, 0.095, 6), fittings, { at: [0, 0.79 * s, -0.185], turn: [tipTurn, 0, 0] })
      .add(gem(0.014), jewel, { at: [0, TIP.y * s, TIP.z] })
      .add(band(0.025, 0.0055, 6, 14), fittings, { at: [0, 0.085 * s, 0.014] });
    for (const [y = 0, z = 0, length = 0] of icicles) {
      const icicle = createBladeGeometry(length, 0.06, 0.03).rotateY(QUARTER);
      // The lean from straight ahead grows with height: 0.771 radians at y = 0.17 and 1.2 at y =
      // 0.5. Multiplying it by s, and not the whole angle, keeps the lower icicles pointing
      // forward too.
      bow.add(icicle, jewel, { at: [0, y * s, z], turn: [QUARTER - s * (0.55 + 1.3 * y), 0, 0] });
    }
  }
  // Half of the 0.92π arc is 0.46π, so the last angle centres the arc on x. The quarter turn about
  // y then swings it toward -z, the side of the string.
  const guardTurn = [0, QUARTER, -0.46 * Math.PI] as const;
  bow
    .add(rod(0.021, 0.022, 0.2, 10), colors.wrap, { at: [0, 0, 0.012] })
    .add(hoop(0.095, 0.009, 8, 18, 0.92 * Math.PI), fittings, { at: [0, 0, 0.02], turn: guardTurn });
  const heart = bow.part({ at: [0, 0, 0.115], scale: [0.65, 1.15, 0.65] }, (part) =>
    part.add(gem(0.024, 1), jewel),
  );
  kit.updaters.push((_, t) => {
    heart.rotation.y = 2.4 * t;
    heart.scale.y = 1.15 + 0.08 * Math.sin(4 * t);
  });

  // Another model may replace the bow, but not its strings.
  const strings = new WeaponMeshBuilder(kit);
  const stretch = (s: number) => {
    // The rod has length 1, so its y scale is the length of the string half. Centred at half the
    // tip's height, the upper one covers 0 to 0.76 and the lower one -0.76 to 0.
    const place = { at: [0, (s * TIP.y) / 2, TIP.z], scale: [1, TIP.y, 1] } as const;
    return strings.part(place, (part) => part.add(rod(0.0042, 0.0042, 1, 6), colors.string));
  };
  // Object.assign returns the same group with its name set, so the rig below holds the very
  // objects in the scene. The tests find the string by this name.
  const upperString = Object.assign(stretch(1), { name: 'houyi_bowstring_upper' });
  const lowerString = Object.assign(stretch(-1), { name: 'houyi_bowstring_lower' });
  bow.group.add(Object.assign(strings.done(), { name: 'houyi_bowstring_both' }));

  const arrow = new WeaponMeshBuilder(kit)
    .add(forward(rod(0.0075, 0.0085, 0.94, 8)), fittings, { at: [0, 0, 0.42] })
    .add(forward(rod(0.01, 0.008, 0.035, 8)), jewel, { at: [0, 0, -0.055] })
    .add(forward(rod(0.011, 0.008, 0.04, 8)), fittings, { at: [0, 0, 0.89] })
    .add(forward(createBladeGeometry(0.16, 0.052, 0.01)), jewel, { at: [0, 0, 0.9] })
    .add(forward(createBladeGeometry(0.14, 0.038, 0.008).rotateY(QUARTER)), fittings, { at: [0, 0, 0.9] });
  for (const angle of around(3)) {
    const vane = new ShapeGeometry(
      outline([
        [0, 0],
        [0.025, 0.036],
        [0.14, 0.028],
        [0.16, 0],
      ]),
    );
    // The turn about y lays the outline's x along the shaft and leaves its y pointing away from
    // it; the angle about z then spreads the three vanes. A ShapeGeometry is flat with one visible
    // side, hence `twoSided`.
    arrow.add(twoSided(vane.rotateY(-QUARTER)), colors.fletching, { at: [0, 0, -0.02], turn: [0, 0, angle] });
  }
  return {
    rightModel: arrow.done(),
    leftModel: bow.done(),
    rightGripTiltX: -0.35,
    leftGripTiltX: 0,
    idlePoseMode: 'upright_archer',
    archeryRig: {
      topTipLocal: new Vector3(0, TIP.y, TIP.z),
      botTipLocal: new Vector3(0, -TIP.y, TIP.z),
      restNockLocal: new Vector3(0, 0, TIP.z),
      upperString,
      lowerString,
    },
  };
}

/** A constable's long gun. The barrel is the weapon's axis, and the sights face -z. */
export function buildThunderGunKit(kit: WeaponKit): WeaponKitSpec {
  const brass: Finish = [0xb0801e, 0.82, 0.26, 0x3b2204, 0.14];
  const steel: Finish = [0x2c3844, 0.75, 0.3];
  const wood: Finish = [0x401810, 0.1, 0.4];
  const thunder: Finish = [0x145460, 0.2, 0.2, 0x14c4f5, 1.1];
  const stock = outline([
    [-0.05, 0.52],
    [-0.085, 0.52],
    [-0.085, -0.05],
    [-0.04, -0.14, -0.06, -0.34],
    [0.075, -0.35],
    [0.02, -0.14, 0.005, -0.07],
    [0.06, -0.03],
    [0.05, 0.02],
    [-0.02, 0.06],
    [-0.02, 0.4, -0.05, 0.52],
  ]);
  // The barrel's axis lies this far behind the grip, which stays at the origin. Pieces on the
  // barrel use it directly, the scope and the bayonet relative to it.
  const z = -0.095;
  // The glowing pieces show because they outreach the brass around them: the ring is wider (0.05
  // against 0.046), the scope's core longer (0.266 against 0.26), and the muzzle disc ends at
  // 1.201, past the brass at 1.195.
  const gun = new WeaponMeshBuilder(kit)
    .add(slab(stock, 0.028, [0.008, 0.006, 1]).rotateY(-QUARTER), wood)
    .add(box(0.05, 0.02, 0.15), brass, { at: [0, -0.35, 0.008] })
    .add(rod(0.019, 0.027, 1.1, 8), steel, { at: [0, 0.57, z] })
    .add(rod(0.046, 0.046, 0.17, 8), brass, { at: [0, 0.13, z] })
    .add(rod(0.05, 0.05, 0.07, 8), thunder, { at: [0, 0.13, z] })
    .add(rod(0.046, 0.024, 0.13, 8), brass, { at: [0, 1.13, z] })
    .add(rod(0.034, 0.034, 0.012, 8), thunder, { at: [0, 1.195, z] })
    .add(rod(0.024, 0.017, 0.26, 10), brass, { at: [0, 0.2, z - 0.075] })
    .add(rod(0.018, 0.012, 0.266, 10), thunder, { at: [0, 0.2, z - 0.075] })
    .add(createBladeGeometry(0.34, 0.05, 0.012).rotateY(QUARTER), brass, { at: [0, 0.98, z + 0.05] });
  for (const y of [0.36, 0.52, 0.98]) gun.add(band(0.03, 0.008, 5, 10), brass, { at: [0, y, z] });
  for (const y of [0.66, 0.74, 0.82]) gun.add(band(0.034, 0.007, 5, 10), thunder, { at: [0, y, z] });
  return { rightModel: gun.done(), rightGripTiltX: 1.15 };
}
