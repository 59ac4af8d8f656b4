import { Forge, finish } from '#client/units/weapons/forge';
import {
  around,
  BOTH_SIDES,
  band,
  box,
  createBladeGeometry,
  downward,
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

/** A hammer that unfolds into a cannon. */
export function buildHammerCannonKit(kit: WeaponKit): WeaponKitSpec {
  const gold = finish(kit, [0xf0be44, 0.65, 0.25, 0x6e4708, 0.42]);
  const dark = finish(kit, [0x243447, 0.6, 0.34]);
  const energy = finish(kit, [0x6ce0ff, 0.4, 0.25, 0x29b6ff, 0.85]);
  const hammer = new Forge(kit)
    .add(downward(spike(0.052, 0.18, 6)), gold, -0.74)
    .add(rod(0.036, 0.04, 1.88, 12), dark, 0.26)
    .add(box(0.24, 0.28, 0.56), gold, 1.18)
    .add(createBladeGeometry(0.46, 0.12, 0.026).rotateY(QUARTER), energy, 1.32);
  const cannon = new Forge(kit).add(box(0.22, 0.22, 0.62), dark, { at: [0, 0.05, 0.26] });
  for (const s of BOTH_SIDES) {
    hammer
      .add(rod(0.16, 0.13, 0.08, 8).rotateX(QUARTER * s), dark, { at: [0, 1.18, 0.3 * s] })
      .add(gem(0.085), energy, { at: [0, 1.18, 0.34 * s], scale: [1.1, 1.1, 0.45] })
      .add(box(0.04, 0.36, 0.16).rotateZ(-0.38 * s), gold, { at: [0.17 * s, 1.24, 0] });
    const barrelY = 0.05 + 0.06 * s;
    cannon
      .add(forward(rod(0.048, 0.056, 0.96, 12)), gold, { at: [0, barrelY, 0.72] })
      .add(hoop(0.058, 0.015, 8, 16), energy, { at: [0, barrelY, 1.2] })
      .add(box(0.26, 0.036, 0.68), gold, { at: [0.18 * s, 0.06, 0.58], turn: [0, -0.16 * s, 0.36 * s] });
  }
  const core = cannon.part({ at: [0, 0.06, 0.64] }, (part) => part.add(gem(0.11, 1), energy));
  const inner = cannon.part({ at: [0, 0.06, 0.88] }, (part) => part.add(hoop(0.16, 0.015, 8, 22), energy));
  const outer = cannon.part({ at: [0, 0.06, 1.06] }, (part) => part.add(hoop(0.13, 0.013, 8, 20), gold));
  kit.updaters.push((_, t) => {
    inner.rotation.z = 3.8 * t;
    outer.rotation.z = -3.1 * t;
    core.rotation.z = 2.2 * t;
    core.scale.setScalar(0.95 + 0.12 * Math.sin(6 * t));
  });
  return {
    rightModel: hammer.done(),
    altRightModel: cannon.done(),
    rightGripTiltX: -0.78,
    altRightGripTiltX: -1.35,
    twoHandedPolearm: true,
    idlePoseMode: 'two_handed_guard',
  };
}

/** A smith's sledge whose faces are still red from the fire. */
export function buildForgeHammerKit(kit: WeaponKit): WeaponKitSpec {
  const iron = finish(kit, [0x2c2c34, 0.7, 0.42]);
  const brass = finish(kit, [0x94602c, 0.8, 0.32]);
  const ember = finish(kit, [0x601c04, 0.2, 0.6, 0xff3c04, 1.1]);
  const hammer = new Forge(kit)
    .add(rod(0.026, 0.03, 0.95, 8), finish(kit, [0x4a2c1c, 0.05, 0.7]), 0.25)
    .add(rod(0.036, 0.048, 0.07, 8), brass, -0.24)
    .add(rod(0.055, 0.032, 0.14, 8), brass, 0.53)
    .add(box(0.19, 0.21, 0.2), iron, 0.7)
    .add(gem(0.075), ember, { at: 0.7, scale: [1.7, 1, 1] });
  for (const s of BOTH_SIDES) {
    const turn = [QUARTER * s, Math.PI / 8, 0] as const;
    hammer
      .add(rod(0.145, 0.105, 0.13, 8), iron, { at: [0, 0.7, 0.165 * s], turn })
      .add(rod(0.125, 0.125, 0.025, 8), brass, { at: [0, 0.7, 0.11 * s], turn })
      .add(rod(0.11, 0.14, 0.035, 8), ember, { at: [0, 0.7, 0.247 * s], turn });
  }
  return { rightModel: hammer.done(), rightGripTiltX: 0.25 };
}

/** A temple guard's mace, flanged like a melon, with golden sand between its ribs. */
export function buildSandMaceKit(kit: WeaponKit): WeaponKitSpec {
  const gold = finish(kit, [0xb0802c, 0.82, 0.28, 0x2e1804, 0.14]);
  const mace = new Forge(kit)
    .add(rod(0.024, 0.027, 0.95, 8), finish(kit, [0x1c4a52, 0.3, 0.4]), 0.25)
    .add(gem(0.05, 1), gold, -0.25)
    .add(rod(0.06, 0.028, 0.12, 8), gold, 0.55)
    .add(gem(0.115, 2), finish(kit, [0x603008, 0.2, 0.3, 0xff7c10, 1]), 0.76)
    .add(spike(0.04, 0.2, 6), gold, 1);
  for (const y of [-0.12, 0.12, 0.42]) mace.add(band(0.029, 0.008, 5, 10), gold, y);
  const flange = outline([
    [0.03, -0.17],
    [0.13, -0.14, 0.14, -0.04],
    [0.19, 0.03],
    [0.13, 0.07, 0.11, 0.13],
    [0.02, 0.17],
  ]);
  for (const a of around(6)) mace.add(slab(flange, 0.02, [0.008, 0.006, 1]).rotateY(a), gold, 0.76);
  return { rightModel: mace.done(), rightGripTiltX: 0.25 };
}
