/*
 * Builds five staffs and spears, or a shuttle in the case of the star loom, with the shaft along
 * the y axis. Fixed shapes go straight into a WeaponMeshBuilder, while pieces that move are made
 * with part(), whose returned group an updater in kit.updaters later turns, lifts or scales by the
 * time t. The mirror staff has no such pieces. Two small helpers at the end finish a builder and
 * return half a spec, and the kits with a floating left item spread these halves together.
 */
import { type Group, IcosahedronGeometry } from 'three';
import {
  around,
  BOTH_SIDES,
  band,
  box,
  createBladeGeometry,
  createCrescentBladeGeometry,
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
import type { Finish } from '#client/units/weapons/weapon-material';
import { WeaponMeshBuilder } from '#client/units/weapons/weapon-mesh-builder';

export function buildGoldBandStaffKit(kit: WeaponKit): WeaponKitSpec {
  const gold: Finish = [0xdca53c, 0.82, 0.24, 0x452604, 0.14];
  const light: Finish = [0xffdf72, 0.5, 0.24, 0xffae1e, 0.62];
  const staff = new WeaponMeshBuilder(kit);
  staff.add(rod(0.025, 0.025, 1.38, 14), [0x941b16, 0.36, 0.28, 0x260604, 0.14], 0.34);
  for (const y of [0, 0.64]) {
    staff.add(rod(0.029, 0.029, 0.19, 12), gold, y);
    for (const s of BOTH_SIDES) staff.add(band(0.032, 0.006, 6, 14), light, y + 0.095 * s);
  }
  // The index gives the direction: s is -1 for the lower end and 1 for the upper one, so the lower
  // height must come first. Offsets times s point away from the middle; the upper tip is at 1.13 +
  // 0.145 = 1.275, the lower at -0.45 - 0.145 = -0.595.
  [-0.45, 1.13].forEach((y, k) => {
    const s = 2 * k - 1;
    const tip = rod(0.026, 0.038, 0.06, 12);
    staff
      .add(rod(0.036, 0.033, 0.24, 14), gold, y)
      .add(band(0.042, 0.011, 8, 18), gold, y - 0.105 * s)
      .add(band(0.045, 0.012, 8, 18), gold, y + 0.105 * s)
      .add(s > 0 ? tip : downward(tip), gold, y + 0.145 * s);
    for (const a of around(6))
      staff.add(gem(0.012), light, { at: [0.039 * Math.cos(a), y, 0.039 * Math.sin(a)] });
    const halo = staff.part(y + 0.025 * s, (part) => part.add(band(0.068, 0.008, 8, 22), light));
    // Runs once per end, so each halo has its own updater. The phase of k * π makes one halo swell
    // to 1.06 while the other shrinks to 0.94, and s makes them turn in opposite directions.
    kit.updaters.push((_, t) => {
      halo.rotation.y = 2.2 * t * s;
      halo.scale.setScalar(1 + 0.06 * Math.sin(4.2 * t + k * Math.PI));
    });
  });
  return {
    rightModel: staff.done(),
    rightGripTiltX: -0.78,
    twoHandedPolearm: true,
    idlePoseMode: 'two_handed_guard',
  };
}

export function buildSpearOrbKit(kit: WeaponKit): WeaponKitSpec {
  const gold: Finish = [0xb68a46, 0.82, 0.28, 0x261504, 0.1];
  const blade: Finish = [0xa63922, 0.78, 0.24, 0x4e1406, 0.24];
  const fire: Finish = [0xff8c2b, 0.3, 0.22, 0xe84808, 0.65];
  const glass: Finish = [0xffb347, 0.15, 0.2, 0xff5a12, 0.45, 0.48];
  const spear = new WeaponMeshBuilder(kit)
    .add(downward(spike(0.024, 0.12, 8)), gold, -0.7)
    .add(rod(0.025, 0.022, 0.07, 10), gold, -0.61)
    .add(band(0.026, 0.005, 6, 14), gold, -0.58)
    .add(rod(0.019, 0.021, 1.42, 12), [0x7c1614, 0.32, 0.34], 0.12)
    .add(rod(0.024, 0.021, 0.2, 12), gold, 0.85)
    .add(rod(0.036, 0.024, 0.06, 8), gold, { at: 0.97, scale: [0.7, 1, 1.35] })
    .add(createBladeGeometry(0.39, 0.072, 0.014).rotateY(QUARTER), blade, 0.98)
    .add(createBladeGeometry(0.3, 0.026, 0.018).rotateY(QUARTER), fire, 1);
  const hook = outline([
    [0, 0],
    [0.055, 0.015, 0.068, 0.095],
    [0.038, 0.062, 0.018, 0.088],
    [0, 0.045],
  ]);
  // The sign in the turn points one hook toward +z and the other toward -z, matching the side on
  // which each is placed.
  for (const s of BOTH_SIDES) {
    spear
      .add(band(0.023, 0.0045, 6, 14), gold, 0.1 * s)
      .add(band(0.029, 0.006, 8, 16), gold, 0.85 + 0.09 * s)
      .add(slab(hook, 0.01, [0.003, 0.003, 2]).rotateY(-QUARTER * s), gold, { at: [0, 0.98, 0.016 * s] });
  }

  const hand = new WeaponMeshBuilder(kit);
  // The updater inside this callback uses `holder`, which has no value until part() returns. That
  // works because updaters run later; reading it directly in the callback would throw.
  const holder = hand.part({ at: [0, 0.24, 0.02] }, (orb) => {
    const core = orb.part(0, (part) => part.add(gem(0.052, 2), fire));
    const shell = orb.part(0, (part) => part.add(new IcosahedronGeometry(0.068, 1), glass));
    const halo = orb.part({ turn: [QUARTER - 0.42, 0, 0] }, (part) => {
      part.add(hoop(0.115, 0.01, 8, 26), gold).add(hoop(0.098, 0.0045, 6, 22), fire);
      // The spike is moved out to 0.128 first and turned about the centre afterwards, which
      // spreads the six around the hoop, pointing outward. In the other order they would stay in
      // one place with different tilts.
      for (const a of around(6))
        part.add(
          spike(0.012, 0.032, 4)
            .translate(0, 0.128, 0)
            .rotateZ(a - QUARTER),
          fire,
        );
    });
    // The halo turns only about z, which three.js applies before the x rotation, so it spins in
    // its own plane and keeps the tilt from its part. The height swings between 0.222 and 0.258
    // around the holder's starting 0.24.
    kit.updaters.push((_, t) => {
      core.rotation.y = 2.2 * t;
      shell.rotation.set(0, -1.4 * t, 0.9 * t);
      halo.rotation.z = 1.9 * t;
      holder.position.y = 0.24 + 0.018 * Math.sin(3.2 * t);
    });
  });
  return { ...upright(spear, -0.32), ...floatingLeft(hand) };
}

/** A staff with a golden fork, in which a fragment of an ancient stele floats. */
export function buildSteleStaffKit(kit: WeaponKit): WeaponKitSpec {
  const gold: Finish = [0xa87828, 0.82, 0.28, 0x2e1804, 0.14];
  const script: Finish = [0x184c60, 0.2, 0.2, 0x30c0f5, 1.1];
  const staff = new WeaponMeshBuilder(kit)
    .add(rod(0.022, 0.017, 1.75, 8), [0x2c2030, 0.1, 0.5], -0.13)
    .add(downward(spike(0.026, 0.12, 6)), gold, -1.04)
    .add(rod(0.05, 0.024, 0.1, 8), gold, 0.72)
    .add(createCrescentBladeGeometry(0.19, 0.14, 0.035).rotateZ(-QUARTER), gold, 0.94);
  for (const y of [-0.14, 0.14, 0.56, 0.62]) staff.add(band(0.025, 0.007, 5, 10), gold, y);
  const stele = staff.part(1.02, (part) => {
    const shard = outline([
      [-0.05, -0.16],
      [0.06, -0.12],
      [0.085, 0.12],
      [0.02, 0.22],
      [-0.075, 0.15],
    ]);
    part.add(slab(shard, 0.04, [0.012, 0.01, 1]), [0x2c2c3e, 0.1, 0.75]);
    // The strokes are 0.068 deep and the stone slab 0.04, so one box shows on both faces. The
    // cross strokes sit at -0.07, -0.01, 0.05 and 0.11 from the stele's centre.
    part.add(box(0.012, 0.24, 0.068), script, 0.02);
    for (const [k, width] of [0.06, 0.1, 0.07, 0.09].entries())
      part.add(box(width, 0.013, 0.068), script, 0.06 * k - 0.07);
  });
  // Sets the height outright, so 1.02 has to match the height given to the part.
  kit.updaters.push((_, t) => {
    stele.rotation.y = 0.9 * t;
    stele.position.y = 1.02 + 0.018 * Math.sin(2.4 * t);
  });
  return { rightModel: staff.done(), rightGripTiltX: 0.1 };
}

/** A staff with a round mirror in a crown of thorns. */
export function buildMirrorStaffKit(kit: WeaponKit): WeaponKitSpec {
  const gold: Finish = [0xb0822e, 0.82, 0.26, 0x2e1804, 0.14];
  const glass: Finish = [0x4c2880, 0.5, 0.1, 0x8c38f0, 0.8];
  const staff = new WeaponMeshBuilder(kit)
    .add(rod(0.015, 0.012, 1.7, 8), [0x2e1440, 0.4, 0.3], -0.15)
    .add(downward(spike(0.02, 0.14, 6)), gold, -1.05)
    .add(rod(0.034, 0.015, 0.12, 8), gold, 0.68)
    .add(createCrescentBladeGeometry(0.185, 0.145, 0.024).rotateZ(-QUARTER), gold, 0.9)
    .add(hoop(0.118, 0.012, 6, 24), gold, 0.9)
    .add(forward(rod(0.115, 0.115, 0.01, 24)), glass, 0.9);
  for (const y of [-0.13, 0.13, 0.58]) staff.add(band(0.018, 0.006, 5, 10), gold, y);
  // The middle thorn is 0.2 long, its neighbours 0.15 and the outer ones 0.1. Each is moved to the
  // mirror's rim before it is fanned out by 0.45 radians per step. The remainder is -1 for k = -1
  // and -0 for k = -2, and -0 === 0 holds, so the colours alternate on both sides.
  for (const k of [-2, -1, 0, 1, 2]) {
    const thorn = createBladeGeometry(0.2 - 0.05 * Math.abs(k), 0.04, 0.02).translate(0, 0.125, 0);
    staff.add(thorn.rotateZ(0.45 * k), k % 2 === 0 ? glass : gold, 0.9);
  }
  return { rightModel: staff.done(), rightGripTiltX: 0.1 };
}

/** A star inside the rings of an armillary sphere, and the shuttle that weaves its light. */
export function buildStarLoomKit(kit: WeaponKit): WeaponKitSpec {
  const gold: Finish = [0xbc9034, 0.8, 0.26, 0x3b2204, 0.2];
  const starlight: Finish = [0x1c4870, 0.2, 0.2, 0x38a8ff, 1.1];
  const shuttle = new WeaponMeshBuilder(kit)
    .add(rod(0.012, 0.01, 0.3, 8), gold, 0.04)
    .add(gem(0.035), starlight, { at: 0.32, scale: [1, 4, 1] })
    .add(createCrescentBladeGeometry(0.075, 0.05, 0.014).rotateZ(-QUARTER), gold, 0.25);
  const hand = new WeaponMeshBuilder(kit);
  hand.part(0.24, (part) => part.add(new IcosahedronGeometry(0.055, 1), starlight));
  const rings: Group[] = [0.1, 0.135].map((radius) =>
    hand.part(0.24, (part) => {
      part.add(hoop(radius, 0.006, 5, 28), gold);
      for (const a of around(4)) part.add(gem(0.016).translate(radius, 0, 0).rotateZ(a), gold);
    }),
  );
  // The constant angles keep each ring tilted while the others grow with t. Both rings share the
  // star's centre at 0.24 and differ in radius, 0.1 and 0.135, which leaves room for their gems to
  // pass one another.
  kit.updaters.push((_, t) => {
    rings[0]!.rotation.set(0.5, 1.7 * t, 0);
    rings[1]!.rotation.set(1.1 * t, 0.6, 0.8 * t);
  });
  return { rightModel: shuttle.done(), rightGripTiltX: 0.4, ...floatingLeft(hand) };
}

/**
 * Finishes the builder, so add every shape before calling this. The keys do not overlap with those
 * of `floatingLeft`, so the order of spreading the two does not matter.
 */
export function upright(polearm: WeaponMeshBuilder, rightGripTiltX: number): WeaponKitSpec {
  return { rightModel: polearm.done(), rightGripTiltX, idlePoseMode: 'upright_polearm' };
}

/**
 * Has no right model; callers merge it with the right half of a spec.
 */
export function floatingLeft(item: WeaponMeshBuilder): WeaponKitSpec {
  return { leftModel: item.done(), leftGripTiltX: 0, leftFloatingUpright: true };
}
