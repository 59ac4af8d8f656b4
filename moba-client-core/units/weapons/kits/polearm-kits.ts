import { type Group, IcosahedronGeometry, SphereGeometry } from 'three';
import { Forge, finish } from '#client/units/weapons/forge';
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

export function buildGoldBandStaffKit(kit: WeaponKit): WeaponKitSpec {
  const gold = finish(kit, [0xdca53c, 0.82, 0.24, 0x452604, 0.14]);
  const light = finish(kit, [0xffdf72, 0.5, 0.24, 0xffae1e, 0.62]);
  const staff = new Forge(kit);
  staff.add(rod(0.025, 0.025, 1.38, 14), finish(kit, [0x941b16, 0.36, 0.28, 0x260604, 0.14]), 0.34);
  for (const y of [0, 0.64]) {
    staff.add(rod(0.029, 0.029, 0.19, 12), gold, y);
    for (const s of BOTH_SIDES) staff.add(band(0.032, 0.006, 6, 14), light, y + 0.095 * s);
  }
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

export function buildFireSpearRingKit(kit: WeaponKit): WeaponKitSpec {
  const gold = finish(kit, [0xdca53c, 0.82, 0.25, 0x3b2204, 0.12]);
  const steel = finish(kit, [0xb6becb, 0.86, 0.2, 0x260c04, 0.1]);
  const flame = finish(kit, [0xff6b26, 0.38, 0.24, 0xe63b0a, 0.62]);
  const spear = new Forge(kit)
    .add(rod(0.021, 0.023, 1.5, 12), finish(kit, [0x841914, 0.34, 0.32]), 0.16)
    .add(rod(0.027, 0.024, 0.06, 10), gold, -0.61)
    .add(downward(spike(0.027, 0.14, 8)), gold, -0.71)
    .add(spike(0.056, 0.16, 12), finish(kit, [0xb81a20, 0.18, 0.56, 0x3a0608, 0.15]), 0.82)
    .add(band(0.036, 0.01, 8, 16), gold, 0.92)
    .add(rod(0.028, 0.024, 0.12, 10), gold, 0.94)
    .add(createBladeGeometry(0.42, 0.072, 0.015).rotateY(QUARTER), steel, 0.98)
    .add(createBladeGeometry(0.32, 0.028, 0.019).rotateY(QUARTER), flame, 1);
  for (const y of [-0.11, 0.11, 0.66]) spear.add(band(0.026, 0.0055, 6, 14), gold, y);
  for (const s of BOTH_SIDES)
    spear.add(spike(0.02, 0.14, 6), flame, { at: [0, 1.05, 0.048 * s], turn: [0.44 * s, 0, 0] });

  const hand = new Forge(kit);
  const ring = hand.part({ at: [0.01, 0.165, 0.02], turn: [-0.62, 0, 0] }, (part) => {
    part.add(hoop(0.128, 0.017, 12, 28), gold).add(hoop(0.108, 0.007, 8, 24), flame);
    for (const a of around(4))
      part.add(gem(0.02), flame, { at: [0.128 * Math.cos(a), 0.128 * Math.sin(a), 0] });
  });
  kit.updaters.push((_, t) => {
    ring.rotation.z = 2.2 * t;
    ring.position.y = 0.165 + 0.012 * Math.sin(3 * t);
  });
  return { ...upright(spear, -0.34), ...floatingLeft(hand) };
}

export function buildSpearOrbKit(kit: WeaponKit): WeaponKitSpec {
  const gold = finish(kit, [0xb68a46, 0.82, 0.28, 0x261504, 0.1]);
  const blade = finish(kit, [0xa63922, 0.78, 0.24, 0x4e1406, 0.24]);
  const fire = finish(kit, [0xff8c2b, 0.3, 0.22, 0xe84808, 0.65]);
  const glass = finish(kit, [0xffb347, 0.15, 0.2, 0xff5a12, 0.45], { transparent: true, opacity: 0.48 });
  const spear = new Forge(kit)
    .add(downward(spike(0.024, 0.12, 8)), gold, -0.7)
    .add(rod(0.025, 0.022, 0.07, 10), gold, -0.61)
    .add(band(0.026, 0.005, 6, 14), gold, -0.58)
    .add(rod(0.019, 0.021, 1.42, 12), finish(kit, [0x7c1614, 0.32, 0.34]), 0.12)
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
  for (const s of BOTH_SIDES) {
    spear
      .add(band(0.023, 0.0045, 6, 14), gold, 0.1 * s)
      .add(band(0.029, 0.006, 8, 16), gold, 0.85 + 0.09 * s)
      .add(slab(hook, 0.01, [0.003, 0.003, 2]).rotateY(-QUARTER * s), gold, { at: [0, 0.98, 0.016 * s] });
  }

  const hand = new Forge(kit);
  const holder = hand.part({ at: [0, 0.24, 0.02] }, (orb) => {
    const core = orb.part(0, (part) => part.add(gem(0.052, 2), fire));
    const shell = orb.part(0, (part) => part.add(new IcosahedronGeometry(0.068, 1), glass));
    const halo = orb.part({ turn: [QUARTER - 0.42, 0, 0] }, (part) => {
      part.add(hoop(0.115, 0.01, 8, 26), gold).add(hoop(0.098, 0.0045, 6, 22), fire);
      for (const a of around(6))
        part.add(
          spike(0.012, 0.032, 4)
            .translate(0, 0.128, 0)
            .rotateZ(a - QUARTER),
          fire,
        );
    });
    kit.updaters.push((_, t) => {
      core.rotation.y = 2.2 * t;
      shell.rotation.set(0, -1.4 * t, 0.9 * t);
      halo.rotation.z = 1.9 * t;
      holder.position.y = 0.24 + 0.018 * Math.sin(3.2 * t);
    });
  });
  return { ...upright(spear, -0.32), ...floatingLeft(hand) };
}

export function buildNineToothRakeKit(kit: WeaponKit): WeaponKitSpec {
  const gold = finish(kit, [0xe6b54c, 0.62, 0.28, 0x5c3a06, 0.38]);
  const tine = finish(kit, [0xe4edf7, 0.65, 0.25, 0x304860, 0.42]);
  const rake = new Forge(kit)
    .add(new SphereGeometry(0.058, 10, 8), gold, -0.62)
    .add(rod(0.038, 0.042, 1.72, 12), finish(kit, [0x353942, 0.58, 0.38]), 0.24)
    .add(box(0.68, 0.11, 0.11), gold, 1.12)
    .add(spike(0.075, 0.18, 6), gold, 1.24);
  for (const y of [-0.45, 0.15, 0.92]) rake.add(band(0.046, 0.012, 8, 16), gold, y);
  for (const s of BOTH_SIDES) rake.add(gem(0.068), gold, { at: [0.36 * s, 1.15, 0] });
  for (let k = -4; k <= 4; k += 1) {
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

export function buildHalberdKit(kit: WeaponKit): WeaponKitSpec {
  const steel = finish(kit, [0x3b353a, 0.82, 0.26]);
  const gold = finish(kit, [0xc99335, 0.82, 0.26, 0x2e1804, 0.12]);
  const ember = finish(kit, [0xff5226, 0.42, 0.26, 0xd9260a, 0.72]);
  const halberd = new Forge(kit)
    .add(downward(spike(0.052, 0.18, 6)), gold, -0.9)
    .add(rod(0.034, 0.038, 1.88, 12), finish(kit, [0x262124, 0.78, 0.3]), 0.12)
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
  for (const s of BOTH_SIDES) {
    const arc = hoop(0.275, 0.016, 8, 18, 0.72 * Math.PI).rotateZ(-0.36 * Math.PI);
    halberd
      .add(slab(edge, 0.038, [0.014, 0.012, 2]).rotateY(-QUARTER * s), steel, { at: [0, 0.94, 0.05 * s] })
      .add(arc.rotateY(-QUARTER * s), ember, { at: [0, 0.95, 0.115 * s] })
      .add(gem(0.055), ember, { at: [0.088 * s, 0.94, 0] });
  }
  return upright(halberd, -0.32);
}

export function buildTridentKit(kit: WeaponKit): WeaponKitSpec {
  const shaft = finish(kit, [0xc99c3e, 0.56, 0.34]);
  const steel = finish(kit, [0xd0d8de, 0.64, 0.28]);
  const jade = finish(kit, [0x9bff5c, 0.38, 0.26, 0x5ee028, 0.78]);
  const trident = new Forge(kit)
    .add(downward(spike(0.042, 0.16, 6)), steel, -0.68)
    .add(rod(0.03, 0.033, 1.64, 12), shaft, 0.2)
    .add(createBladeGeometry(0.56, 0.095, 0.022), steel, 1.05)
    .add(hoop(0.16, 0.022, 8, 16, Math.PI).rotateZ(Math.PI), shaft, 1.18);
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

export function buildCrescentSpadeKit(kit: WeaponKit): WeaponKitSpec {
  const gold = finish(kit, [0xdca84a, 0.62, 0.28, 0x5c3c0a, 0.36]);
  const light = finish(kit, [0xffd066, 0.4, 0.25, 0xf29f24, 0.8]);
  const foot = outline([
    [-0.04, 0],
    [-0.14, -0.26],
    [0, -0.36, 0.14, -0.26],
    [0.04, 0],
  ]);
  const spade = new Forge(kit)
    .add(slab(foot, 0.024, [0.01, 0.01, 1]), gold, -0.66)
    .add(rod(0.036, 0.038, 1.66, 12), finish(kit, [0x2a394f, 0.6, 0.36]), 0.16)
    .add(createCrescentBladeGeometry(0.25, 0.17, 0.028).rotateZ(-QUARTER), gold, 1.22)
    .add(hoop(0.24, 0.013, 8, 18, 1.05 * Math.PI).rotateZ(Math.PI - 0.025), light, 1.22);
  for (const y of [-0.54, 0, 0.58, 0.96]) spade.add(band(0.048, 0.014, 8, 14), gold, y);
  return upright(spade, -0.34);
}

/** A corner of an ancient stele, which floats in a golden fork. */
export function buildSteleStaffKit(kit: WeaponKit): WeaponKitSpec {
  const gold = finish(kit, [0xa87828, 0.82, 0.28, 0x2e1804, 0.14]);
  const script = finish(kit, [0x184c60, 0.2, 0.2, 0x30c0f5, 1.1]);
  const staff = new Forge(kit)
    .add(rod(0.022, 0.017, 1.75, 8), finish(kit, [0x2c2030, 0.1, 0.5]), -0.13)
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
    part.add(slab(shard, 0.04, [0.012, 0.01, 1]), finish(kit, [0x2c2c3e, 0.1, 0.75]));
    part.add(box(0.012, 0.24, 0.068), script, 0.02);
    for (const [k, width] of [0.06, 0.1, 0.07, 0.09].entries())
      part.add(box(width, 0.013, 0.068), script, 0.06 * k - 0.07);
  });
  kit.updaters.push((_, t) => {
    stele.rotation.y = 0.9 * t;
    stele.position.y = 1.02 + 0.018 * Math.sin(2.4 * t);
  });
  return { rightModel: staff.done(), rightGripTiltX: 0.1 };
}

/** A round mirror in a crown of thorns. */
export function buildMirrorStaffKit(kit: WeaponKit): WeaponKitSpec {
  const gold = finish(kit, [0xb0822e, 0.82, 0.26, 0x2e1804, 0.14]);
  const glass = finish(kit, [0x4c2880, 0.5, 0.1, 0x8c38f0, 0.8]);
  const staff = new Forge(kit)
    .add(rod(0.015, 0.012, 1.7, 8), finish(kit, [0x2e1440, 0.4, 0.3]), -0.15)
    .add(downward(spike(0.02, 0.14, 6)), gold, -1.05)
    .add(rod(0.034, 0.015, 0.12, 8), gold, 0.68)
    .add(createCrescentBladeGeometry(0.185, 0.145, 0.024).rotateZ(-QUARTER), gold, 0.9)
    .add(hoop(0.118, 0.012, 6, 24), gold, 0.9)
    .add(forward(rod(0.115, 0.115, 0.01, 24)), glass, 0.9);
  for (const y of [-0.13, 0.13, 0.58]) staff.add(band(0.018, 0.006, 5, 10), gold, y);
  for (const k of [-2, -1, 0, 1, 2]) {
    const thorn = createBladeGeometry(0.2 - 0.05 * Math.abs(k), 0.04, 0.02).translate(0, 0.125, 0);
    staff.add(thorn.rotateZ(0.45 * k), k % 2 === 0 ? glass : gold, 0.9);
  }
  return { rightModel: staff.done(), rightGripTiltX: 0.1 };
}

/** A star in the rings of an armillary sphere, and the shuttle that weaves its light. */
export function buildStarLoomKit(kit: WeaponKit): WeaponKitSpec {
  const gold = finish(kit, [0xbc9034, 0.8, 0.26, 0x3b2204, 0.2]);
  const starlight = finish(kit, [0x1c4870, 0.2, 0.2, 0x38a8ff, 1.1]);
  const shuttle = new Forge(kit)
    .add(rod(0.012, 0.01, 0.3, 8), gold, 0.04)
    .add(gem(0.035), starlight, { at: 0.32, scale: [1, 4, 1] })
    .add(createCrescentBladeGeometry(0.075, 0.05, 0.014).rotateZ(-QUARTER), gold, 0.25);
  const hand = new Forge(kit);
  hand.part(0.24, (part) => part.add(new IcosahedronGeometry(0.055, 1), starlight));
  const rings: Group[] = [0.1, 0.135].map((radius) =>
    hand.part(0.24, (part) => {
      part.add(hoop(radius, 0.006, 5, 28), gold);
      for (const a of around(4)) part.add(gem(0.016).translate(radius, 0, 0).rotateZ(a), gold);
    }),
  );
  kit.updaters.push((_, t) => {
    rings[0]!.rotation.set(0.5, 1.7 * t, 0);
    rings[1]!.rotation.set(1.1 * t, 0.6, 0.8 * t);
  });
  return { rightModel: shuttle.done(), rightGripTiltX: 0.4, ...floatingLeft(hand) };
}

function upright(polearm: Forge, rightGripTiltX: number): WeaponKitSpec {
  return { rightModel: polearm.done(), rightGripTiltX, idlePoseMode: 'upright_polearm' };
}

function floatingLeft(item: Forge): WeaponKitSpec {
  return { leftModel: item.done(), leftGripTiltX: 0, leftFloatingUpright: true };
}
