/*
 * Builds the weapon models for a group of legendary heroes from simple solids and returns them as
 * kit specs with an idle pose and, where needed, grip tilts. A builder function adds solids and
 * their finishes to a WeaponMeshBuilder, makes separate parts for whatever has to move, and pushes
 * a callback to kit.updaters that holds on to those parts. The callbacks work out absolute values
 * from the time t instead of adding to the last ones, so uneven frames cause no drift. The table
 * of builders is filled while the module loads and relies on function declarations being hoisted;
 * as const arrow functions further down they would throw there.
 */
import { Group, SphereGeometry } from 'three';
import {
  around,
  BOTH_SIDES,
  band,
  box,
  createBladeGeometry,
  createCrescentBladeGeometry,
  createFanLeafGeometry,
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
import { buildGoldBandStaffKit, floatingLeft, upright } from '#client/units/weapons/kits/polearm-kits';
import { buildLongbowKit } from '#client/units/weapons/kits/ranged-kits';
import type { WeaponKit, WeaponKitBuilder, WeaponKitSpec } from '#client/units/weapons/weapon-kit';
import type { Finish } from '#client/units/weapons/weapon-material';
import { WeaponMeshBuilder } from '#client/units/weapons/weapon-mesh-builder';

/** Weapons for legendary heroes, used as soon as there are models of them. */
export const GUEST_WEAPON_KITS: readonly (readonly [heroId: string, WeaponKitBuilder])[] = [
  ['houyi', buildLongbowKit],
  ['qitian', buildGoldBandStaffKit],
  ['nezha', buildFireSpearRingKit],
  ['bajie', buildNineToothRakeKit],
  ['niumo', buildHalberdKit],
  ['yangjian', buildTridentKit],
  ['tangseng', buildCrescentSpadeKit],
  ['shenji', buildHammerCannonKit],
  ['qinglian', buildShardSwordKit],
  ['vezore', buildTwinDaggerKit],
  ['huanji', buildTwinFanKit],
];

function buildShardSwordKit(kit: WeaponKit): WeaponKitSpec {
  const steel: Finish = [0x2a3136, 0.72, 0.34];
  const light: Finish = [0x5effc9, 0.35, 0.2, 0x22e89d, 0.9];
  // The glowing strip is 0.044 deep and the blade only 0.036, so the strip stands out on both
  // faces. The blade starts at 0.21 and is 0.76 long, which puts its tip at 0.97, below the two
  // loose shards.
  const sword = new WeaponMeshBuilder(kit)
    .add(rod(0.028, 0.032, 0.34, 10), [0x4a3428, 0.15, 0.75], -0.02)
    .add(box(0.32, 0.07, 0.08), steel, 0.17)
    .add(createBladeGeometry(0.76, 0.22, 0.036), steel, 0.21)
    .add(box(0.036, 0.62, 0.044), light, 0.54);
  const eye = sword.part(0.17, (part) => part.add(gem(0.048), light));
  const near = sword.part({ at: [0.03, 1.04, 0], turn: [0, 0, -0.08] }, (part) =>
    part.add(createBladeGeometry(0.32, 0.16, 0.028), light),
  );
  const far = sword.part({ at: [-0.02, 1.38, 0.01], turn: [0, 0, 0.06] }, (part) =>
    part.add(createBladeGeometry(0.26, 0.12, 0.024), light),
  );
  // The heights 1.04 and 1.38 repeat those given to the parts, because assigning position.y
  // replaces them; change them in pairs. The lower shard moves between 1.015 and 1.065 and so
  // keeps a gap to the blade tip. Sine and cosine at different speeds keep the shards out of step.
  kit.updaters.push((_, t) => {
    near.position.y = 1.04 + 0.025 * Math.sin(4.2 * t);
    far.position.y = 1.38 + 0.032 * Math.cos(4.8 * t);
    eye.rotation.y = 2.2 * t;
  });
  return { rightModel: sword.done(), rightGripTiltX: -0.34, idlePoseMode: 'upright_side' };
}

/**
 * Both daggers have the same shape. Half a cycle of phase flips the sign of the sine, so one gem
 * swells while the other shrinks.
 */
function buildTwinDaggerKit(kit: WeaponKit): WeaponKitSpec {
  return pair(buildCrescentDagger(kit, 0), buildCrescentDagger(kit, Math.PI));
}

function buildTwinFanKit(kit: WeaponKit): WeaponKitSpec {
  return pair(buildFoldingFan(kit, 0, 1), buildFoldingFan(kit, Math.PI, -1));
}

/**
 * Expects finished groups, so done() has to be called before this. It sets no grip tilt; the fans
 * carry their own tilt inside the model.
 */
function pair(rightModel: Group, leftModel: Group): WeaponKitSpec {
  return { rightModel, leftModel, idlePoseMode: 'upright_dual' };
}

function buildCrescentDagger(kit: WeaponKit, phase: number): Group {
  const bone: Finish = [0xd9cfc0, 0.22, 0.4, 0x1d1426, 0.1];
  const venom: Finish = [0xb66bff, 0.32, 0.25, 0x8b2eff, 0.68];
  // The outlines are drawn in x and y, and rotateY(-QUARTER) then carries +x to +z. The point at x
  // 0.24, y 0.58 ends up at z 0.24, so the blade bends towards +z and its thickness lies along x.
  const blade = outline([
    [0, 0],
    [0.055, 0.18, 0.16, 0.44],
    [0.19, 0.52, 0.24, 0.58],
    [0.13, 0.5, 0.075, 0.36],
    [0.015, 0.2, -0.024, 0.02],
  ]);
  const edge = outline([
    [0.01, 0.05],
    [0.06, 0.2, 0.155, 0.45],
    [0.125, 0.42, 0.04, 0.19],
  ]);
  const dagger = new WeaponMeshBuilder(kit)
    .add(downward(spike(0.02, 0.075, 6)), bone, -0.155)
    .add(rod(0.017, 0.02, 0.24, 8), [0x453b4c, 0.35, 0.45])
    .add(gem(0.04, 1), bone, { at: [0, 0.145, 0.01], scale: [1.15, 0.9, 1.3] })
    .add(slab(blade, 0.014, [0.004, 0.004, 2]).rotateY(-QUARTER), bone, 0.14)
    .add(slab(edge, 0.018).rotateY(-QUARTER), venom, 0.14)
    .add(spike(0.014, 0.11, 5).rotateX(-0.82), bone, { at: [0, 0.19, -0.055] });
  for (const y of [-0.08, 0, 0.08]) dagger.add(band(0.022, 0.005, 6, 10), bone, y);
  const eye = dagger.part({ at: [0, 0.145, 0.048] }, (part) => part.add(gem(0.024), venom));
  // The size swings between 0.80 and 1.04 of the original and so never reaches zero.
  kit.updaters.push((_, t) => eye.scale.setScalar(0.92 + 0.12 * Math.sin(5.2 * t + phase)));
  return dagger.done();
}

/**
 * The arc is 122.4 degrees. Leaves, hoops and ribs take their size from these two numbers and stay
 * aligned when they change; the handle and the pin have fixed sizes.
 */
const FAN = { radius: 0.35, arc: 0.68 * Math.PI };

function buildFoldingFan(kit: WeaponKit, phase: number, side: 1 | -1): Group {
  const { radius, arc } = FAN;
  const rib: Finish = [0xdca846, 0.82, 0.26, 0x3a2204, 0.1];
  const leaf: Finish = [0xa62348, 0.16, 0.42, 0x360818, 0.14];
  const innerLeaf: Finish = [0xeed9c4, 0.18, 0.36];
  const jewel: Finish = [0xffb8dc, 0.28, 0.22, 0xd94890, 0.52];
  // A partial hoop starts at +x and runs counterclockwise, while the leaves are centred on +y.
  // Turning it by QUARTER minus half its own arc lines the two up: the outer hoop then covers 0.16
  // to 0.84 of a half turn. The inner hoop has 0.96 of the arc, hence the 0.48.
  const fan = new WeaponMeshBuilder(kit)
    .add(createFanLeafGeometry(radius, arc, 0.008), leaf)
    .add(createFanLeafGeometry(0.68 * radius, 0.94 * arc, 0.011), innerLeaf)
    .add(hoop(radius, 0.009, 8, 24, arc).rotateZ(QUARTER - arc / 2), rib)
    .add(hoop(0.68 * radius, 0.006, 6, 20, 0.96 * arc).rotateZ(QUARTER - 0.48 * arc), rib)
    .add(rod(0.012, 0.014, 0.08, 8), rib, -0.025);
  // Nine ribs spread from one edge of the arc to the other, with k = 4 pointing straight up. A rib
  // is first moved up by half its length so that the rotation swings it around its lower end
  // instead of its middle.
  for (let k = 0; k <= 8; k += 1) {
    fan.add(
      box(0.0085, radius, 0.015)
        .translate(0, radius / 2, 0)
        .rotateZ((k / 8 - 0.5) * arc),
      rib,
    );
  }
  const pin = fan.part({ at: [0, 0.015, 0.018] }, (part) => part.add(gem(0.026, 1), jewel));
  kit.updaters.push((_, t) => {
    pin.rotation.y = 2.5 * t + phase;
    pin.scale.setScalar(0.95 + 0.1 * Math.sin(4.4 * t + phase));
  });
  // Opposite signs around y and z make the two fans mirror images of each other. The extra group
  // around the result has no rotation of its own, so setting one on the returned model leaves this
  // tilt intact.
  fan.group.rotation.set(0, 0.28 * side, 0.42 * side);
  return new Group().add(fan.done());
}

/** A hammer that unfolds into a cannon. */
function buildHammerCannonKit(kit: WeaponKit): WeaponKitSpec {
  const gold: Finish = [0xf0be44, 0.65, 0.25, 0x6e4708, 0.42];
  const dark: Finish = [0x243447, 0.6, 0.34];
  const energy: Finish = [0x6ce0ff, 0.4, 0.25, 0x29b6ff, 0.85];
  const hammer = new WeaponMeshBuilder(kit)
    .add(downward(spike(0.052, 0.18, 6)), gold, -0.74)
    .add(rod(0.036, 0.04, 1.88, 12), dark, 0.26)
    .add(box(0.24, 0.28, 0.56), gold, 1.18)
    .add(createBladeGeometry(0.46, 0.12, 0.026).rotateY(QUARTER), energy, 1.32);
  const cannon = new WeaponMeshBuilder(kit).add(box(0.22, 0.22, 0.62), dark, { at: [0, 0.05, 0.26] });
  // For the hammer the two sides are the striking faces along z and the fittings along x. The sign
  // in rotateX also points the wide end of both rods outwards.
  for (const s of BOTH_SIDES) {
    hammer
      .add(rod(0.16, 0.13, 0.08, 8).rotateX(QUARTER * s), dark, { at: [0, 1.18, 0.3 * s] })
      .add(gem(0.085), energy, { at: [0, 1.18, 0.34 * s], scale: [1.1, 1.1, 0.45] })
      .add(box(0.04, 0.36, 0.16).rotateZ(-0.38 * s), gold, { at: [0.17 * s, 1.24, 0] });
    // Here the side stacks the barrels one above the other, at 0.11 and -0.01, around the
    // housing's centre at 0.05. A barrel is 0.96 long and centred on z 0.72, so it ends at 1.2,
    // exactly where its muzzle ring sits.
    const barrelY = 0.05 + 0.06 * s;
    cannon
      .add(forward(rod(0.048, 0.056, 0.96, 12)), gold, { at: [0, barrelY, 0.72] })
      .add(hoop(0.058, 0.015, 8, 16), energy, { at: [0, barrelY, 1.2] })
      .add(box(0.26, 0.036, 0.68), gold, { at: [0.18 * s, 0.06, 0.58], turn: [0, -0.16 * s, 0.36 * s] });
  }
  const core = cannon.part({ at: [0, 0.06, 0.64] }, (part) => part.add(gem(0.11, 1), energy));
  const inner = cannon.part({ at: [0, 0.06, 0.88] }, (part) => part.add(hoop(0.16, 0.015, 8, 22), energy));
  const outer = cannon.part({ at: [0, 0.06, 1.06] }, (part) => part.add(hoop(0.13, 0.013, 8, 20), gold));
  // Only parts of the cannon move. The two rings turn in opposite directions, and the core swings
  // between 0.83 and 1.07 of its size.
  kit.updaters.push((_, t) => {
    inner.rotation.z = 3.8 * t;
    outer.rotation.z = -3.1 * t;
    core.rotation.z = 2.2 * t;
    core.scale.setScalar(0.95 + 0.12 * Math.sin(6 * t));
  });
  // The hammer is built along y and the cannon along z, which is why the two models have separate
  // grip tilts.
  return {
    rightModel: hammer.done(),
    altRightModel: cannon.done(),
    rightGripTiltX: -0.78,
    altRightGripTiltX: -1.35,
    twoHandedPolearm: true,
    idlePoseMode: 'two_handed_guard',
  };
}

function buildFireSpearRingKit(kit: WeaponKit): WeaponKitSpec {
  const gold: Finish = [0xdca53c, 0.82, 0.25, 0x3b2204, 0.12];
  const steel: Finish = [0xb6becb, 0.86, 0.2, 0x260c04, 0.1];
  const flame: Finish = [0xff6b26, 0.38, 0.24, 0xe63b0a, 0.62];
  // The flame blade is narrower than the steel one but thicker, 0.019 against 0.015, so its ridge
  // shows through on both faces. Both get the same quarter turn, which lays their width along z,
  // where the two flame barbs lean outwards.
  const spear = new WeaponMeshBuilder(kit)
    .add(rod(0.021, 0.023, 1.5, 12), [0x841914, 0.34, 0.32], 0.16)
    .add(rod(0.027, 0.024, 0.06, 10), gold, -0.61)
    .add(downward(spike(0.027, 0.14, 8)), gold, -0.71)
    .add(spike(0.056, 0.16, 12), [0xb81a20, 0.18, 0.56, 0x3a0608, 0.15], 0.82)
    .add(band(0.036, 0.01, 8, 16), gold, 0.92)
    .add(rod(0.028, 0.024, 0.12, 10), gold, 0.94)
    .add(createBladeGeometry(0.42, 0.072, 0.015).rotateY(QUARTER), steel, 0.98)
    .add(createBladeGeometry(0.32, 0.028, 0.019).rotateY(QUARTER), flame, 1);
  for (const y of [-0.11, 0.11, 0.66]) spear.add(band(0.026, 0.0055, 6, 14), gold, y);
  for (const s of BOTH_SIDES)
    spear.add(spike(0.02, 0.14, 6), flame, { at: [0, 1.05, 0.048 * s], turn: [0.44 * s, 0, 0] });

  const hand = new WeaponMeshBuilder(kit);
  // The four gems sit on the centre line of the outer hoop, at radius 0.128. They belong to the
  // same part and turn with it; on plain round hoops the spin would hardly be visible.
  const ring = hand.part({ at: [0.01, 0.165, 0.02], turn: [-0.62, 0, 0] }, (part) => {
    part.add(hoop(0.128, 0.017, 12, 28), gold).add(hoop(0.108, 0.007, 8, 24), flame);
    for (const a of around(4))
      part.add(gem(0.02), flame, { at: [0.128 * Math.cos(a), 0.128 * Math.sin(a), 0] });
  });
  // Only z is assigned, so the tilt of -0.62 around x remains and the ring spins within its tilted
  // plane. The height 0.165 must match the one given to the part.
  kit.updaters.push((_, t) => {
    ring.rotation.z = 2.2 * t;
    ring.position.y = 0.165 + 0.012 * Math.sin(3 * t);
  });
  // Both helpers take the builder itself, not a finished group. If they ever return the same key,
  // the value from floatingLeft wins.
  return { ...upright(spear, -0.34), ...floatingLeft(hand) };
}

function buildNineToothRakeKit(kit: WeaponKit): WeaponKitSpec {
  const gold: Finish = [0xe6b54c, 0.62, 0.28, 0x5c3a06, 0.38];
  const tine: Finish = [0xe4edf7, 0.65, 0.25, 0x304860, 0.42];
  const rake = new WeaponMeshBuilder(kit)
    .add(new SphereGeometry(0.058, 10, 8), gold, -0.62)
    .add(rod(0.038, 0.042, 1.72, 12), [0x353942, 0.58, 0.38], 0.24)
    .add(box(0.68, 0.11, 0.11), gold, 1.12)
    .add(spike(0.075, 0.18, 6), gold, 1.24);
  for (const y of [-0.45, 0.15, 0.92]) rake.add(band(0.046, 0.012, 8, 16), gold, y);
  for (const s of BOTH_SIDES) rake.add(gem(0.068), gold, { at: [0.36 * s, 1.15, 0] });
  // Nine tines, 0.075 apart, reach from x -0.3 to 0.3 and fit on the head, which ends at 0.34 on
  // either side.
  for (let k = -4; k <= 4; k += 1) {
    // The rod and the hooked tip share this place, so their own translations are relative to the
    // root of the tine. The rod covers z 0 to 0.18; the tip's base lies at about z 0.16, inside
    // the rod, and its point at about z 0.33, y -0.125.
    const place = { at: [0.075 * k, 1.12, 0.05] } as const;
    rake.add(forward(rod(0.017, 0.022, 0.18, 8)).translate(0, 0, 0.09), tine, place).add(
      spike(0.019, 0.22, 6)
        .rotateX(0.72 * Math.PI)
        .translate(0, -0.055, 0.245),
      tine,
      place,
    );
  }
  return upright(rake, -0.32);
}

function buildHalberdKit(kit: WeaponKit): WeaponKitSpec {
  const steel: Finish = [0x3b353a, 0.82, 0.26];
  const gold: Finish = [0xc99335, 0.82, 0.26, 0x2e1804, 0.12];
  const ember: Finish = [0xff5226, 0.42, 0.26, 0xd9260a, 0.72];
  const halberd = new WeaponMeshBuilder(kit)
    .add(downward(spike(0.052, 0.18, 6)), gold, -0.9)
    .add(rod(0.034, 0.038, 1.88, 12), [0x262124, 0.78, 0.3], 0.12)
    .add(rod(0.095, 0.072, 0.28, 8), gold, 0.94)
    .add(band(0.096, 0.014, 8, 16), gold, 1.07)
    .add(spike(0.056, 0.28, 4), steel, 1.22);
  for (const y of [-0.12, 0.12, 0.68]) halberd.add(band(0.043, 0.01, 8, 16), gold, y);
  const edge = outline([
    [0, -0.14],
    [0.22, -0.26],
    [0.35, 0, 0.25, 0.29],
    [0, 0.16],
  ]);
  // The outline can be shared because extruding only reads it. The arc has to be created anew for
  // each side, since rotateY changes a geometry in place and a second turn would add to the first.
  // Both turn with the sign of s, which puts one axe blade on +z and the other on -z.
  for (const s of BOTH_SIDES) {
    const arc = hoop(0.275, 0.016, 8, 18, 0.72 * Math.PI).rotateZ(-0.36 * Math.PI);
    halberd
      .add(slab(edge, 0.038, [0.014, 0.012, 2]).rotateY(-QUARTER * s), steel, { at: [0, 0.94, 0.05 * s] })
      .add(arc.rotateY(-QUARTER * s), ember, { at: [0, 0.95, 0.115 * s] })
      .add(gem(0.055), ember, { at: [0.088 * s, 0.94, 0] });
  }
  return upright(halberd, -0.32);
}

function buildTridentKit(kit: WeaponKit): WeaponKitSpec {
  const shaft: Finish = [0xc99c3e, 0.56, 0.34];
  const steel: Finish = [0xd0d8de, 0.64, 0.28];
  const jade: Finish = [0x9bff5c, 0.38, 0.26, 0x5ee028, 0.78];
  // The half hoop is turned upside down into a U that opens upwards. Its ends lie at x 0.16 and
  // -0.16, where the outer prongs rise from it.
  const trident = new WeaponMeshBuilder(kit)
    .add(downward(spike(0.042, 0.16, 6)), steel, -0.68)
    .add(rod(0.03, 0.033, 1.64, 12), shaft, 0.2)
    .add(createBladeGeometry(0.56, 0.095, 0.022), steel, 1.05)
    .add(hoop(0.16, 0.022, 8, 16, Math.PI).rotateZ(Math.PI), shaft, 1.18);
  // A negative angle around z leans a solid towards +x, so -s tips the barbs and prongs outwards
  // on both sides.
  for (const s of BOTH_SIDES) {
    for (const y of [1.2, 1.31, 1.42])
      trident.add(spike(0.022, 0.08, 4).rotateZ(-0.9 * s), jade, { at: [0.048 * s, y, 0] });
    trident
      .add(rod(0.018, 0.024, 0.28, 8).rotateZ(-0.12 * s), steel, { at: [0.16 * s, 1.28, 0] })
      .add(spike(0.032, 0.22, 5).rotateZ(-0.18 * s), steel, { at: [0.18 * s, 1.48, 0] });
  }
  const eye = trident.part(1.06, (part) => part.add(gem(0.062), jade));
  kit.updaters.push((_, t) => {
    eye.rotation.y = 2.6 * t;
  });
  return upright(trident, -0.34);
}

function buildCrescentSpadeKit(kit: WeaponKit): WeaponKitSpec {
  const gold: Finish = [0xdca84a, 0.62, 0.28, 0x5c3c0a, 0.36];
  const light: Finish = [0xffd066, 0.4, 0.25, 0xf29f24, 0.8];
  // The foot widens from 0.08 at the top to 0.28. The control point at -0.36 is not touched by the
  // curve, which reaches down to -0.31.
  const foot = outline([
    [-0.04, 0],
    [-0.14, -0.26],
    [0, -0.36, 0.14, -0.26],
    [0.04, 0],
  ]);
  // The crescent comes with its outer edge towards +x. The turn by -QUARTER points that edge down
  // at the shaft and leaves the horns open upwards.
  const spade = new WeaponMeshBuilder(kit)
    .add(slab(foot, 0.024, [0.01, 0.01, 1]), gold, -0.66)
    .add(rod(0.036, 0.038, 1.66, 12), [0x2a394f, 0.6, 0.36], 0.16)
    .add(createCrescentBladeGeometry(0.25, 0.17, 0.028).rotateZ(-QUARTER), gold, 1.22)
    .add(hoop(0.24, 0.013, 8, 18, 1.05 * Math.PI).rotateZ(Math.PI - 0.025), light, 1.22);
  for (const y of [-0.54, 0, 0.58, 0.96]) spade.add(band(0.048, 0.014, 8, 14), gold, y);
  return upright(spade, -0.34);
}
