/*
 * Builds the light effects that buffs, an unstoppable state and a coming revival put on a unit. A
 * builder creates geometry and materials once, hangs the pieces in a PartRig and hands over a
 * callback that sets heights, angles, sizes and shader time from the time t. Nothing is added up
 * from frame to frame, so a pose depends on t alone and frames may be skipped. The ribbons of one
 * rig share a silk material, so a single write to its uTime moves the pattern on each of them.
 */
import { OctahedronGeometry } from 'three';
import { createRigSilk, createRigSprite } from '#client/effects/status/legible';
import {
  createCrystalMaterial,
  createMotes,
  MOTE_ORDER,
  RIBBON_ORDER,
} from '#client/effects/status/orbit-pieces';
import {
  createPartRig,
  createPiece,
  groupOf,
  type PartRig,
  posed,
  putOnCircle,
  resize,
  several,
} from '#client/effects/status/part-rig';
import {
  createCurvedBandGeometry,
  createSpiralRibbonGeometry,
} from '#client/effects/toolkit/strip-geometries';

const { PI, sin } = Math;

/**
 * Comets that circle at knee height, each a bead with a ribbon as its tail. Every second one is higher by
 * `step`.
 */
export const RED_BUFF = {
  name: 'red',
  silk: { primaryHex: 0xef4444, coreHex: 0xfef3c7, deepHex: 0x991b1b, pace: 1.6 },
  tail: { width: 0.046, arc: 0.44 * PI, segments: 20, y: 0.34, pitch: 0.12, roll: 0.06 },
  beads: { count: 3, sizeM: 0.038, orbitM: 0.54, primaryHex: 0xef4444, coreHex: 0xfef3c7 },
  step: 0.14,
  spin: 1.95,
  bob: { pace: 3.2, height: 0.05 },
};

/**
 * Typed after RED_BUFF so that createJungleBuff can take either. Its negative spin turns it the
 * other way round.
 */
export const BLUE_BUFF: typeof RED_BUFF = {
  name: 'blue',
  silk: { primaryHex: 0x0284c7, coreHex: 0xe0f2fe, deepHex: 0x0369a1, pace: 1.4 },
  tail: { width: 0.044, arc: 0.38 * PI, segments: 18, y: 0.32, pitch: 0.14, roll: 0.08 },
  beads: { count: 4, sizeM: 0.036, orbitM: 0.54, primaryHex: 0x0284c7, coreHex: 0xf0f9ff },
  step: 0.12,
  spin: -1.55,
  bob: { pace: 3, height: 0.045 },
};

/**
 * The resting height sits on the two pieces inside an arm and the bobbing on the arm's group, so
 * the callback can overwrite the group's y without losing that height.
 */
export function createJungleBuff({ name, silk, tail, beads, step, spin, bob }: typeof RED_BUFF): PartRig {
  const ribbon = createRigSilk(silk.primaryHex, silk.coreHex, silk.deepHex, 0.88);
  const band = createCurvedBandGeometry(beads.orbitM, tail.width, tail.arc, tail.segments, 0.04);
  const { motes, moteTime } = createMotes(beads);
  const arms = several(beads.count, (k, angle) => {
    // Only odd arms are raised: with the red numbers the ribbons lie at 0.34, 0.48 and 0.34, and
    // each bead 0.02 above its ribbon.
    const y = tail.y + step * (k % 2);
    const turned = [tail.pitch, angle - tail.arc, tail.roll] as const;
    return groupOf(
      createPiece(band, ribbon, { y, turned, order: RIBBON_ORDER }),
      posed(motes[k]!, { y: y + 0.02 }),
    );
  });
  // The callback reads `rig`, which is assigned only when createPartRig returns. It must not run
  // before that, or the access throws.
  const rig = createPartRig(name, arms, (t) => {
    rig.group.rotation.y = spin * t;
    ribbon.uniforms.uTime.value = silk.pace * t;
    moteTime.value = t;
    for (let k = 0; k < arms.length; k += 1) {
      // Each arm is shifted by an equal share of a wave, a third for three beads, so they rise one
      // after another.
      arms[k]!.position.y = bob.height * sin(bob.pace * t + (2 * PI * k) / arms.length);
    }
  });
  return rig;
}

export function createBaronBuff(): PartRig {
  const gem = new OctahedronGeometry(0.044).scale(0.76, 1.68, 0.76);
  const amethyst = createCrystalMaterial({
    color: 0x6d28d9,
    emissive: 0xa855f7,
    emissiveIntensity: 0.96,
    roughness: 0.2,
    metalness: 0.4,
  });
  // The y turn given here lasts until the first update, which overwrites it with the crystal's own
  // spin. The tilts in x and z remain.
  const crystals = several(3, (_, angle) =>
    putOnCircle(createPiece(gem, amethyst, { turned: [0.18, -angle, 0.12], order: MOTE_ORDER }), angle, 0.58),
  );
  const spiral = createSpiralRibbonGeometry(0.6, 0.46, 0.78, 0.86, 0.052, 28);
  const silk = createRigSilk(0x8b5cf6, 0xf5d0fe, 0x4c1d95, 0.86);
  const spirals = several(2, (k, angle) =>
    createPiece(spiral, silk, { y: 0.16 + 0.04 * k, turned: [0, angle, 0], order: RIBBON_ORDER }),
  );
  const rig = createPartRig('baron', [...crystals, ...spirals], (t) => {
    rig.group.rotation.y = 1.25 * t;
    silk.uniforms.uTime.value = t;
    for (let k = 0; k < crystals.length; k += 1) {
      // The crystals float around 0.34, 0.50 and 0.34, each by 0.045 up and down.
      crystals[k]!.position.y = 0.34 + 0.16 * (k % 2) + 0.045 * sin(3.2 * t + 2.1 * k);
      crystals[k]!.rotation.y = 2.2 * t + k;
    }
  });
  return rig;
}

export function createElderBuff(): PartRig {
  const silk = createRigSilk(0xf59e0b, 0xfffbeb, 0xb91c1c, 0.9);
  // The phase is built into the geometry, so each spiral needs its own. The baron's spirals share
  // one and are turned instead.
  const spirals = several(3, (k, phase) => {
    const spiral = createSpiralRibbonGeometry(0.56, 0.4, 0.88, 0.92, 0.054, 28, phase);
    return createPiece(spiral, silk, { y: 0.16 + 0.1 * (k % 2), order: RIBBON_ORDER });
  });
  const { motes, moteTime } = createMotes({
    count: 3,
    sizeM: 0.04,
    orbitM: 0.56,
    primaryHex: 0xf59e0b,
    coreHex: 0xfffbeb,
  });
  const rig = createPartRig('elder', [...spirals, ...motes], (t) => {
    rig.group.rotation.y = 1.45 * t;
    silk.uniforms.uTime.value = 1.8 * t;
    moteTime.value = t;
    for (let k = 0; k < motes.length; k += 1) {
      motes[k]!.position.y = 0.42 + 0.16 * (k % 2) + 0.06 * sin(3.8 * t + 2.094 * k);
    }
  });
  return rig;
}

export function createUnstoppableBadge(y = 2.28): PartRig {
  const badge = createRigSprite('unstoppable_badge', 0.52, 0.52, 1, 42);
  return createPartRig('unstoppable', [badge], (t) => {
    badge.position.y = y + 0.04 * sin(3.6 * t);
    // The size swings between 0.472 and 0.528 and replaces the 0.52 from creation at the first
    // update.
    resize(badge, 0.5 + 0.028 * sin(4.8 * t));
  });
}

/**
 * Opposite signs of `tilt` lean the two orbits apart, and opposite signs of `spin` run them
 * against each other. `tailTurn` goes with the spin, so change the two together.
 */
const REVIVE_ORBITS = [
  { tilt: 1, spin: 2.1, tailTurn: -0.84 * PI },
  { tilt: -1, spin: -1.85, tailTurn: 0 },
] as const;

/** Two winged lights that circle around a unit that will revive. */
export function createReviveMotes(): PartRig {
  const silk = createRigSilk(0xf59e0b, 0xfffbeb, 0x92400e, 0.9);
  const band = createCurvedBandGeometry(0.56, 0.068, 0.86 * PI, 26, 0.04);
  const motes = REVIVE_ORBITS.map(() =>
    putOnCircle(createRigSprite('angel_mote', 0.22, 0.22, 1, 36), 0, 0.56),
  );
  const pivots = REVIVE_ORBITS.map(({ tilt, tailTurn }, k) => {
    const tail = createPiece(band, silk, { turned: [0, tailTurn, 0], order: RIBBON_ORDER });
    // Light and tail share a pivot, so one angle moves both along the tilted orbit.
    return posed(groupOf(motes[k]!, tail), { y: 1.02, turned: [0.44 * tilt, 0, 0.36 * tilt] });
  });
  return createPartRig('revive', pivots, (t) => {
    silk.uniforms.uTime.value = 1.6 * t;
    for (let k = 0; k < pivots.length; k += 1) {
      // Only y is written, so the tilts set above stay. `PI * k` starts the second light half a
      // turn from the first.
      pivots[k]!.rotation.y = REVIVE_ORBITS[k]!.spin * t + PI * k;
      resize(motes[k]!, 0.21 + 0.03 * sin(6 * t + 2.5 * k));
    }
  });
}
