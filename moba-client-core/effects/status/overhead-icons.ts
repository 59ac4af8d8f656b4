/*
 * Floats one of four animated icon sets above a unit's head. The owner chooses a set with
 * `setKind` and then passes the time to `update`; a set is built in its slot when its kind is
 * first asked for and kept for reuse. The animations compute sizes, angles and heights from the
 * absolute time instead of adding to the last frame, so skipped frames cause no drift.
 */
import { Group } from 'three';
import { createRigSilk, createRigSprite } from '#client/effects/status/legible';
import {
  createPartRig,
  createPiece,
  groupOf,
  type PartRig,
  PartSlot,
  posed,
  putOnCircle,
  resize,
  several,
} from '#client/effects/status/part-rig';
import type { OverheadCcKind } from '#client/effects/status/status-state';
import {
  createCurvedBandGeometry,
  createSpiralRibbonGeometry,
} from '#client/effects/toolkit/strip-geometries';
import { TURN } from '#core/kernel/geometry';

const { PI, sin, cos, exp } = Math;

export interface OverheadCcRig extends PartRig {
  setKind(kind: OverheadCcKind): void;
}

/**
 * Icons above the head of a unit under crowd control, such as stun or sleep. Only one kind is shown at a
 * time.
 */
export function createOverheadCcRig(): OverheadCcRig {
  const group = posed(new Group(), { y: 2.16 });
  group.name = 'vuz_overhead_cc_group';
  group.visible = false;
  const sets = {
    stun: new PartSlot(group, createStunSet),
    fear: new PartSlot(group, createFearSet),
    taunt: new PartSlot(group, createTauntSet),
    silence: new PartSlot(group, createSilenceSet),
  };
  let shown: PartSlot | null = null;
  return {
    group,
    setKind(kind) {
      const wanted = kind === 'none' ? null : sets[kind];
      // The old set is hidden only when the kind really changes, so repeating the current kind in
      // each frame leaves its set untouched. 'none' gives null, which hides the old set and then
      // the whole group.
      if (wanted !== shown) shown?.hide();
      shown = wanted;
      shown?.show(true);
      group.visible = shown !== null;
    },
    update(timeSec) {
      if (group.visible) shown?.part?.update(timeSec);
    },
    dispose() {
      for (const set of Object.values(sets)) set.dispose();
    },
  };
}

function createStunSet(): PartRig {
  const outer = createPiece(
    createCurvedBandGeometry(0.36, 0.088, 1.72 * PI, 36, 0.02),
    createRigSilk(0xd97706, 0xfffbeb, 0x451a03, 0.96),
    { turned: [0, 0, 0.22], order: 38 },
  );
  const inner = createPiece(
    createCurvedBandGeometry(0.28, 0.072, 1.55 * PI, 32, -0.02),
    createRigSilk(0xf59e0b, 0xfef3c7, 0x78350f, 0.9),
    { y: 0.04, turned: [0, 0, -0.2], order: 38 },
  );
  const stars = several(3, (_, angle) =>
    putOnCircle(createRigSprite('stun_star', 0.21, 0.21, 1, 41), angle, 0.36),
  );
  // The ring has the same tilt as the outer band. In the default Euler order the tilt is applied
  // before the turn about y, so the tilted plane itself swings around the head as the ring spins.
  const ring = posed(groupOf(...stars), { turned: [0, 0, 0.22] });

  return createPartRig('stun', [outer, inner, ring], (t) => {
    outer.material.uniforms.uTime.value = 1.4 * t;
    inner.material.uniforms.uTime.value = -1.6 * t;
    outer.rotation.y = 4.2 * t;
    inner.rotation.y = -3.6 * t;
    ring.rotation.y = 4.5 * t;
    for (let k = 0; k < stars.length; k += 1) {
      const star = stars[k]!;
      // The offset of a third of a turn makes the stars pulse one after another, each between
      // about 0.17 and 0.23 m.
      resize(star, 0.21 * (0.95 + 0.13 * sin(4.5 * t + (TURN * k) / 3)));
      star.position.y = 0.02 + 0.045 * sin(5.6 * t + 2.094 * k);
      star.material.rotation = 0.25 * sin(4.2 * t + 2.1 * k);
    }
  });
}

function createFearSet(): PartRig {
  const mask = createRigSprite('fear_mask', 0.6, 0.6, 1, 41);
  // All four ribbons share this material, so one write to its time moves the pattern on each of
  // them.
  const silk = createRigSilk(0x581c87, 0xc084fc, 0x0f051d, 0.96);
  const outer = createPiece(createCurvedBandGeometry(0.36, 0.11, 1.55 * PI, 32, 0.06), silk, {
    y: -0.08,
    turned: [0, 0, 0.18],
    order: 38,
  });
  const inner = createPiece(createCurvedBandGeometry(0.3, 0.092, 1.45 * PI, 32, -0.05), silk, {
    y: -0.14,
    turned: [0, PI, -0.18],
    order: 38,
  });
  const spiral = createSpiralRibbonGeometry(0.56, 0.44, 0.62, 0.72, 0.12, 24);
  const lower = createPiece(spiral, silk, { y: -1.08, order: 32 });
  const upper = createPiece(spiral, silk, { y: -1, order: 32 });

  return createPartRig('fear', [mask, outer, inner, lower, upper], (t) => {
    silk.uniforms.uTime.value = 1.3 * t;
    outer.rotation.y = -2.8 * t;
    // The half turn given at creation is repeated here, because this assignment replaces the
    // angle. Without it the inner band would lose its offset on the first update.
    inner.rotation.y = PI + 2.2 * t;
    lower.rotation.y = 1.6 * t;
    upper.rotation.y = PI - 1.4 * t;
    // Two fast waves of unrelated speed make the mask tremble, by at most 0.038 m to either side.
    mask.position.x = 0.026 * sin(31 * t) + 0.012 * cos(19 * t);
    mask.position.y = 0.18 + 0.03 * sin(4.5 * t) + 0.02 * cos(27 * t);
    resize(mask, 0.58 + 0.045 * sin(7.5 * t));
  });
}

function createTauntSet(): PartRig {
  const heart = createRigSprite('taunt_heart', 0.52, 0.52, 1, 41);
  // Each call makes a new material, which lets the small hearts differ in opacity and rotation.
  const small = several(3, () => createRigSprite('taunt_heart', 0.16, 0.16, 0.9, 40));

  return createPartRig('taunt', [heart, ...small], (t) => {
    const cycle = (1.35 * t) % 1;
    // A double heartbeat made of two bell curves: about 0.24 when `cycle` is 0.14, about 0.16 at
    // 0.34, and close to 0 in the second half. At the first peak the heart is about 0.61 m wide
    // and 0.59 m high, so it swells more in width.
    const beat = 0.24 * exp(-(((cycle - 0.14) / 0.075) ** 2)) + 0.16 * exp(-(((cycle - 0.34) / 0.065) ** 2));
    heart.scale.set(0.48 * (1 + 1.15 * beat), 0.48 * (1 + 0.92 * beat), 1);
    heart.position.y = 0.14 + 0.045 * sin(4.2 * t) + 0.06 * beat;
    heart.material.rotation = 0.13 * sin(3.4 * t);
    for (let k = 0; k < small.length; k += 1) {
      const one = small[k]!;
      const phase = k / small.length;
      // Runs from 0 to 1 and starts again. Size and opacity follow a half sine of it and are zero
      // at both ends, which hides the jump from the top back to the bottom.
      const risen = (0.78 * t + phase) % 1;
      const x = 0.22 * (k - 1) + 0.07 * sin(4.5 * t + 6.28 * phase);
      resize(one, 0.15 * sin(PI * risen));
      // The middle heart rises in front of the big one, the other two behind it.
      one.position.set(x, 0.12 + 0.56 * risen, k === 1 ? 0.12 : -0.1);
      one.material.opacity = 0.88 * sin(PI * risen);
      one.material.rotation = 0.24 * sin(3.8 * t + 6.28 * phase);
    }
  });
}

function createSilenceSet(): PartRig {
  const sign = createRigSprite('silence_exclaim', 0.54, 0.54, 1, 41);
  return createPartRig('silence', [sign], (t) => {
    sign.position.y = 0.16 + 0.045 * sin(4.6 * t);
    resize(sign, 0.52 + 0.035 * sin(6 * t));
  });
}
