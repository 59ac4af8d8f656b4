/*
 * Assembles three bladed weapons from simple shapes, adding each shape to a WeaponMeshBuilder with
 * a finish and a place, mostly a height along the y axis with the grip around 0. Calling done() on
 * a builder gives the model for the returned spec. The first kit also fills the left hand, with a
 * pagoda whose loose pieces come from part(), which returns the group to move. Its updater, pushed
 * to kit.updaters, places those groups from the time t; the greatsword and the sabre push none.
 */
import { LatheGeometry, Vector2 } from 'three';
import {
  around,
  band,
  box,
  createBladeGeometry,
  gem,
  hoop,
  outline,
  QUARTER,
  rod,
  slab,
} from '#client/units/weapons/kit-shapes';
import type { WeaponKit, WeaponKitSpec } from '#client/units/weapons/weapon-kit';
import type { Finish } from '#client/units/weapons/weapon-material';
import { WeaponMeshBuilder } from '#client/units/weapons/weapon-mesh-builder';

/** Pairs of radius and height, from bottom to top. */
const PAGODA_PROFILE = {
  radii: [0, 0.042, 0.038, 0.064, 0.068, 0.052, 0.024, 0.021, 0.036, 0.028],
  heights: [0, 0.004, 0.022, 0.072, 0.118, 0.165, 0.205, 0.252, 0.282, 0.292],
};
/**
 * Picked by tablet index, so there must be an entry for each angle from around(3); the `!` at the
 * lookup hides a missing one from the type checker.
 */
const TABLET_INLAYS: readonly Finish[] = [
  [0xdca93c, 0.25, 0.35, 0xb47814, 0.36],
  [0x3b9ec9, 0.25, 0.35, 0x1a6e99, 0.36],
  [0xba3c30, 0.25, 0.35, 0x8a1c14, 0.36],
];
/** Sideways positions of the seven stars on the blade. */
const RUNE_OFFSETS = [0.001, -0.004, 0.003, 0.005, -0.005, -0.006, 0.004];

export function buildSwordPagodaKit(kit: WeaponKit): WeaponKitSpec {
  const fittings: Finish = [0x677287, 0.85, 0.28];
  const gold: Finish = [0xc29b50, 0.82, 0.26];
  const rune: Finish = [0xd9ecff, 0.45, 0.2, 0x5ca8ff, 0.58];
  const spirit: Finish = [0x9ce8db, 0.15, 0.2, 0x3ecfb4, 0.52, 0.85];
  // The second half repeats the first backwards with x negated, and the last entry ends at the
  // starting point (0, -0.018). Change both halves together, or the guard becomes lopsided.
  const guard = outline([
    [0, -0.018],
    [0.048, -0.022, 0.082, 0.014],
    [0.064, 0.028, 0.032, 0.014],
    [0, 0.026],
    [-0.032, 0.014],
    [-0.064, 0.028, -0.082, 0.014],
    [-0.048, -0.022, 0, -0.018],
  ]);
  const sword = new WeaponMeshBuilder(kit)
    .add(gem(0.022), gold, { at: -0.138, scale: [1, 1.15, 0.85] })
    .add(rod(0.022, 0.017, 0.026, 10), fittings, -0.112)
    .add(rod(0.016, 0.018, 0.21, 12), [0x22202d, 0.14, 0.72])
    .add(rod(0.026, 0.022, 0.032, 10), fittings, { at: 0.115, scale: [1.35, 1, 0.85] })
    .add(slab(guard, 0.022, [0.005, 0.005, 2]), fittings, 0.122)
    .add(rod(0.024, 0.03, 0.034, 8), gold, { at: 0.145, scale: [1.05, 1, 0.55] })
    .add(createBladeGeometry(0.86, 0.052, 0.009), [0xaab7ca, 0.9, 0.18, 0x0e1422, 0.08], 0.145)
    .add(rod(0.0025, 0.0065, 0.68, 6), [0x3b4458, 0.82, 0.3], { at: 0.5, scale: [1.2, 1, 0.9] });
  for (const y of [-0.06, -0.02, 0.02, 0.06]) sword.add(band(0.018, 0.0028, 6, 12), fittings, y);
  for (const [k, x] of RUNE_OFFSETS.entries())
    sword.add(gem(0.0062), rune, { at: [x, 0.24 + 0.07 * k, 0], scale: [1, 1, 1.75] });

  const hand = new WeaponMeshBuilder(kit);
  hand.part({ at: [0, 0.08, 0.01] }, (pagoda) => {
    // Radii and heights are paired by index, so the two lists must stay equally long: Vector2
    // would turn a missing height into 0. Entry 3 gives the point (0.064, 0.072).
    const profile = PAGODA_PROFILE.radii.map((radius, k) => new Vector2(radius, PAGODA_PROFILE.heights[k]));
    // The middle of an arc of 1.15π lies 0.575π after its start. Turns of -0.58 and 0.43 therefore
    // bring the middles to about 0 and π, so one handle bulges toward +x and the other toward -x,
    // both open to the neck.
    const handle = (turn: number) => hoop(0.024, 0.0042, 6, 14, 1.15 * Math.PI).rotateZ(turn * Math.PI);
    pagoda
      .add(new LatheGeometry(profile, 24), [0xc2d8cc, 0.08, 0.18, 0x1a332c, 0.15])
      .add(band(0.041, 0.005, 8, 22), gold, 0.012)
      .add(band(0.026, 0.0055, 8, 20), gold, 0.212)
      .add(band(0.034, 0.0045, 8, 20), gold, 0.284)
      .add(handle(-0.58), fittings, { at: [0.028, 0.218, 0] })
      .add(handle(0.43), fittings, { at: [-0.028, 0.218, 0] });
    const halo = pagoda.part(0.32, (part) => part.add(band(0.036, 0.004, 8, 24), spirit));
    const pearl = pagoda.part(0.322, (part) => part.add(gem(0.018, 1), spirit));
    const tablets = pagoda.part(0.145, (circle) => {
      for (const [k, a] of around(3).entries()) {
        // A tablet at angle a stands 0.125 from the axis, and the turn of QUARTER - a points its z
        // axis along the same radius, so its face looks outward.
        circle.part(
          { at: [0.125 * Math.cos(a), 0, 0.125 * Math.sin(a)], turn: [0, QUARTER - a, 0] },
          (tablet) => {
            tablet.add(box(0.034, 0.082, 0.0045), gold).add(box(0.024, 0.068, 0.0058), TABLET_INLAYS[k]!);
            for (const y of [-0.016, 0, 0.016]) tablet.add(box(0.014, 0.006, 0.007), gold, y);
          },
        );
      }
    });
    // Every value is computed from t and not added up, so nothing drifts. The pearl's base height
    // of 0.322 repeats the one given to its part above; change both together.
    kit.updaters.push((_, t) => {
      tablets.rotation.y = 1.45 * t;
      // The children are in the order in which the tablets were added. A phase step of 2.1 is
      // about a third of a full cycle, so the three bob one after another.
      for (let k = 0; k < 3; k += 1) tablets.children[k]!.position.y = 0.018 * Math.sin(2.8 * t + 2.1 * k);
      halo.rotation.y = 1.6 * t;
      pearl.rotation.y = -2 * t;
      pearl.position.y = 0.322 + 0.012 * Math.sin(2.6 * t);
    });
  });
  return {
    rightModel: sword.done(),
    leftModel: hand.done(),
    rightGripTiltX: -0.34,
    leftGripTiltX: 0,
    leftFloatingUpright: true,
    idlePoseMode: 'upright_side',
  };
}

/** A sword taller than its bearer, with a line of flowing water along its spine. */
export function buildGreatswordKit(kit: WeaponKit): WeaponKitSpec {
  const gold: Finish = [0xb8841e, 0.82, 0.3, 0x3b2204, 0.14];
  const lacquer: Finish = [0x6c0c10, 0.45, 0.32, 0x4a0606, 0.3];
  // The faint glow is for the side away from the sun, which players see of their own hero. It would be black.
  const steel: Finish = [0x3e4a5e, 0.85, 0.3, 0x56667e, 0.14];
  const edge: Finish = [0x98a6b8, 0.9, 0.2, 0x8c9cb0, 0.16];
  const water: Finish = [0x14485c, 0.2, 0.2, 0x20b4f0, 1];
  // From steel to gold, lacquer and water the blades get narrower (0.25, 0.2, 0.15, 0.036) but
  // thicker (0.036, 0.05, 0.06, 0.08), so each inner one stands out of the one around it as a
  // stripe on both faces.
  const sword = new WeaponMeshBuilder(kit)
    .add(rod(0.02, 0.022, 0.42, 8), lacquer, -0.09)
    .add(hoop(0.042, 0.013, 6, 12), gold, -0.34)
    .add(createBladeGeometry(1.52, 0.25, 0.036, 'flats'), steel, 0.16)
    .add(createBladeGeometry(1.52, 0.25, 0.036, 'edges'), edge, 0.16)
    .add(createBladeGeometry(1.4, 0.2, 0.05), gold, 0.16)
    .add(createBladeGeometry(1.36, 0.15, 0.06), lacquer, 0.16)
    .add(createBladeGeometry(1.2, 0.036, 0.08), water, 0.2)
    .add(createBladeGeometry(0.24, 0.12, 0.085), gold, 0.12)
    .add(gem(0.045), water, { at: 0.16, scale: [0.8, 1.1, 1.4] });
  for (const y of [-0.28, -0.12, 0.08]) sword.add(band(0.023, 0.006, 5, 10), gold, y);
  const wing = outline([
    [0, 0.09],
    [0.13, 0.08, 0.2, 0.15],
    [0.24, 0.2, 0.21, 0.31],
    [0.19, 0.2, 0.12, 0.2],
    [0.07, 0.17],
    [0, 0.2],
  ]);
  // The outline covers one side from x = 0 outward. Half a turn makes the other wing; mirroring
  // with a negative scale would turn its triangles inside out.
  for (const turn of [0, Math.PI]) sword.add(slab(wing, 0.012, [0.024, 0.018, 1]).rotateY(turn), gold);
  return { rightModel: sword.done(), rightGripTiltX: 0.3 };
}

/** A long, slightly curved sabre with wind along its edge. */
export function buildWindSabreKit(kit: WeaponKit): WeaponKitSpec {
  const brass: Finish = [0xa8823c, 0.8, 0.3];
  const wind: Finish = [0x186058, 0.3, 0.2, 0x30d8c4, 0.9];
  const back = outline([
    [-0.02, 0],
    [0.022, 0],
    [0.04, 0.6, -0.045, 1.02],
    [-0.095, 1.1],
    [-0.005, 0.6, -0.02, 0],
  ]);
  // Starts at x = 0.015 where the back ends at 0.022, so the two overlap without a gap. This slab
  // is also thinner, 0.007 against 0.014, and its inner border stays hidden in the back. Both need
  // the same turn and height.
  const edge = outline([
    [0.015, 0],
    [0.034, 0],
    [0.054, 0.6, -0.033, 1.03],
    [-0.1, 1.125],
    [0.03, 0.6, 0.015, 0],
  ]);
  const sabre = new WeaponMeshBuilder(kit)
    .add(rod(0.017, 0.018, 0.3, 8), [0x1c3046, 0.1, 0.7], -0.06)
    .add(rod(0.056, 0.05, 0.016, 8), brass, 0.095)
    .add(hoop(0.026, 0.008, 5, 12).rotateY(QUARTER), brass, -0.235)
    .add(slab(back, 0.014).rotateY(-QUARTER), [0x74828e, 0.85, 0.22], 0.1)
    .add(slab(edge, 0.007).rotateY(-QUARTER), wind, 0.1);
  for (const y of [-0.2, -0.13, 0.07, 0.115]) sabre.add(band(0.019, 0.005, 5, 10), brass, y);
  return { rightModel: sabre.done(), rightGripTiltX: 0.35 };
}
