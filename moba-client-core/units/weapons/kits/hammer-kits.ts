/*
 * Puts together two heavy weapons for the right hand, a hammer and a mace, each from one
 * WeaponMeshBuilder whose done() gives the model in the spec. Both have a shaft along the y axis
 * and a head centred higher up, at 0.7 and 0.76. Neither pushes an updater, so nothing on them
 * moves by itself.
 */
import {
  around,
  BOTH_SIDES,
  band,
  box,
  gem,
  outline,
  QUARTER,
  rod,
  slab,
  spike,
} from '#client/units/weapons/kit-shapes';
import type { WeaponKit, WeaponKitSpec } from '#client/units/weapons/weapon-kit';
import type { Finish } from '#client/units/weapons/weapon-material';
import { WeaponMeshBuilder } from '#client/units/weapons/weapon-mesh-builder';

/** A smith's sledgehammer whose faces still glow from the forge. */
export function buildForgeHammerKit(kit: WeaponKit): WeaponKitSpec {
  const iron: Finish = [0x2c2c34, 0.7, 0.42];
  const brass: Finish = [0x94602c, 0.8, 0.32];
  const ember: Finish = [0x601c04, 0.2, 0.6, 0xff3c04, 1.1];
  const hammer = new WeaponMeshBuilder(kit)
    .add(rod(0.026, 0.03, 0.95, 8), [0x4a2c1c, 0.05, 0.7], 0.25)
    .add(rod(0.036, 0.048, 0.07, 8), brass, -0.24)
    .add(rod(0.055, 0.032, 0.14, 8), brass, 0.53)
    .add(box(0.19, 0.21, 0.2), iron, 0.7)
    .add(gem(0.075), ember, { at: 0.7, scale: [1.7, 1, 1] });
  for (const s of BOTH_SIDES) {
    // The first angle lays a rod along z with the same end outward on both sides, so the tapers
    // mirror each other. The second turns the octagon by 22.5°, half of one side, which swaps its
    // corners and flats.
    const turn = [QUARTER * s, Math.PI / 8, 0] as const;
    hammer
      .add(rod(0.145, 0.105, 0.13, 8), iron, { at: [0, 0.7, 0.165 * s], turn })
      .add(rod(0.125, 0.125, 0.025, 8), brass, { at: [0, 0.7, 0.11 * s], turn })
      .add(rod(0.11, 0.14, 0.035, 8), ember, { at: [0, 0.7, 0.247 * s], turn });
  }
  return { rightModel: hammer.done(), rightGripTiltX: 0.25 };
}

/** A temple guard's ribbed mace, with golden sand between the ribs. */
export function buildSandMaceKit(kit: WeaponKit): WeaponKitSpec {
  const gold: Finish = [0xb0802c, 0.82, 0.28, 0x2e1804, 0.14];
  const mace = new WeaponMeshBuilder(kit)
    .add(rod(0.024, 0.027, 0.95, 8), [0x1c4a52, 0.3, 0.4], 0.25)
    .add(gem(0.05, 1), gold, -0.25)
    .add(rod(0.06, 0.028, 0.12, 8), gold, 0.55)
    .add(gem(0.115, 2), [0x603008, 0.2, 0.3, 0xff7c10, 1], 0.76)
    .add(spike(0.04, 0.2, 6), gold, 1);
  for (const y of [-0.12, 0.12, 0.42]) mace.add(band(0.029, 0.008, 5, 10), gold, y);
  const flange = outline([
    [0.03, -0.17],
    [0.13, -0.14, 0.14, -0.04],
    [0.19, 0.03],
    [0.13, 0.07, 0.11, 0.13],
    [0.02, 0.17],
  ]);
  // In the outline x is the distance from the shaft, so turning a fresh slab about y by each angle
  // sets six ribs like spokes, 60° apart. They share the core's height of 0.76.
  for (const a of around(6)) mace.add(slab(flange, 0.02, [0.008, 0.006, 1]).rotateY(a), gold, 0.76);
  return { rightModel: mace.done(), rightGripTiltX: 0.25 };
}
