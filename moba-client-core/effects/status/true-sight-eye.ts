/*
 * Builds a group of a floating eye, a tilted dial, a flat ripple and a cloud of motes, and
 * animates it from a single clock. Creation assembles the pieces once. After that each `update`
 * advances `age` and derives sizes, heights and opacities from it, then rewrites the mote
 * attributes in place. The owner has to call `update` every frame, and `dispose` when the group is
 * no longer needed.
 */
import {
  BufferGeometry,
  Color,
  Float32BufferAttribute,
  NormalBlending,
  PlaneGeometry,
  Points,
  RingGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { createRigSprite } from '#client/effects/status/legible';
import {
  createPiece,
  disposePieces,
  groupOf,
  LAID_FLAT,
  type Part,
  posed,
  resize,
  several,
} from '#client/effects/status/part-rig';
import { createEffectMaterial, STATUS_LIGHTS } from '#client/effects/toolkit/effect-material';
import { createPictureMaterial } from '#client/effects/toolkit/picture-material';
import { shareSheetProgram } from '#client/render/glow-material';
import { clamp, TURN } from '#core/kernel/geometry';

const { PI, sin, cos } = Math;
const POP_SEC = 0.16;
/**
 * A longer frame counts as this much, so a stall cannot skip the pop: one step covers at most 0.1
 * / 0.16 = 63 % of it.
 */
const LONGEST_STEP_SEC = 0.1;
const MOTES = 16;
const MOTE_COLORS = [0xf59e0b, 0x06b6d4, 0x38e8ff] as const;

export interface TrueSightVisionRig extends Part {
  /** Plays the appearance of the eye again. */
  reset(): void;
  /** Allocates nothing. */
  update(dtSec: number): void;
}

/** The eye above a unit that is revealed. */
export function createTrueSightVisionRig({ scale = 1, pixelRatio = 1.5 } = {}): TrueSightVisionRig {
  const eye = createRigSprite('vision_eye', 0.56, 0.56, 1, 46);
  const ring = createPiece(
    new RingGeometry(0.23, 0.285, 36),
    createPictureMaterial({ color: 0xd97706, opacity: 0.88 }),
    { order: 42 },
  );
  const ticks = createPiece(
    mergeGeometries(
      several(4, (_, angle) => {
        // Turned before it is moved, because `rotateZ` turns about the origin. The extra quarter
        // turn lays the long side along the radius, so a tick reaches from 0.25 to 0.36 and
        // crosses the ring's outer edge.
        const tick = new PlaneGeometry(0.04, 0.11).rotateZ(angle + PI / 2);
        return tick.translate(0.305 * cos(angle), 0.305 * sin(angle), 0);
      }),
    ),
    createPictureMaterial({ color: 0x0ea5e9, opacity: 0.94 }),
    { order: 43 },
  );
  const dial = posed(groupOf(ring, ticks), { turned: [0.42 * PI, 0, 0] });
  const ripple = createPiece(
    new RingGeometry(0.18, 0.245, 32),
    createPictureMaterial({ color: 0x06b6d4, opacity: 0.82 }),
    {
      y: -0.06,
      turned: LAID_FLAT,
      order: 41,
    },
  );
  // The shader computes point sizes without the group's scale, so the scale is passed in through
  // the pixel ratio, limited to 1.6.
  const motes = createMoteCloud(pixelRatio * clamp(scale, 1, 1.6));
  const group = groupOf(eye, dial, ripple, motes);
  group.name = 'true_sight_vision_rig';
  if (Math.abs(scale - 1) > 0.01) group.scale.setScalar(scale);

  let age = 0;
  const reset = (): void => {
    age = 0;
  };
  return {
    group,
    reset,
    restart: reset,
    update(dtSec) {
      const step = clamp(dtSec, 0, LONGEST_STEP_SEC);
      age += step;
      const popped = Math.min(1, age / POP_SEC);
      // Starts at 0.45, overshoots and settles at 1. Halfway, at 0.08 s, it is 1 - 0.069 + 0.14 =
      // 1.07.
      const pop = 1 - 0.55 * (1 - popped) ** 3 + 0.14 * sin(PI * popped);
      const bob = 0.032 * sin(3.1 * age);
      eye.position.y = bob;
      resize(eye, 0.48 * pop * (1 + 0.045 * sin(4.2 * age)));
      dial.position.y = bob - 0.02;
      // Adds up steps instead of using `age`, so the dial does not jump when `reset` sets the age
      // to zero.
      dial.rotation.z += 1.45 * step;
      ring.material.opacity = 0.62 + 0.22 * sin(4.2 * age);
      ticks.material.opacity = 0.75 + 0.22 * cos(4.2 * age);
      // One wave takes 1 / 0.78 = 1.28 s. Its opacity reaches zero as `spread` nears 1, which
      // hides the jump back to the small size.
      const spread = (0.78 * age) % 1;
      ripple.scale.setScalar(0.68 + 1.65 * spread);
      ripple.material.opacity = 0.72 * (1 - spread) ** 2;
      liftMotes(motes.geometry, age, bob);
    },
    dispose: () => disposePieces(group),
  };
}

function createMoteCloud(uPixelRatio: number): Points {
  const colors = several(MOTES, (k) => new Color(MOTE_COLORS[k % 3]).toArray());
  const geometry = new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(3 * MOTES, 3))
    .setAttribute('color', new Float32BufferAttribute(colors.flat(), 3))
    .setAttribute(
      'aSize',
      new Float32BufferAttribute(
        several(MOTES, (k) => (k % 3 === 0 ? 0.22 : 0.16)),
        1,
      ),
    )
    .setAttribute('aAlpha', new Float32BufferAttribute(MOTES, 1));
  shareSheetProgram(geometry);
  const material = createEffectMaterial({
    name: 'TrueSightMotes',
    uniforms: { uPixelRatio },
    drawing: MOTE,
  });
  material.blending = NormalBlending;
  const cloud = new Points(geometry, material);
  // The positions start as zeros and change every frame, while three.js keeps the bounding sphere
  // it computed first. Culling by that sphere could hide visible motes.
  cloud.frustumCulled = false;
  cloud.renderOrder = 45;
  return cloud;
}

function liftMotes(cloud: BufferGeometry, age: number, bob: number): void {
  const places = cloud.getAttribute('position');
  const alphas = cloud.getAttribute('aAlpha');
  for (let k = 0; k < MOTES; k += 1) {
    // The offset k / 16 spreads the motes evenly over the climb, so they do not rise as one layer.
    const risen = (k / MOTES + 0.58 * age) % 1;
    const angle = (TURN * k) / MOTES + (k % 2 === 0 ? 1.65 : -1.35) * age + 1.1 * risen;
    const radius = (0.2 + 0.075 * (k % 4)) * (0.85 + 1.05 * risen);
    places.setXYZ(k, radius * cos(angle), bob - 0.16 + 0.48 * risen, radius * sin(angle));
    // Zero at both ends of the climb, so a mote is invisible when it drops from the top back to
    // the bottom.
    alphas.setX(k, 0.96 * sin(PI * risen));
  }
  places.needsUpdate = alphas.needsUpdate = true;
}

const MOTE_VERTEX = /* glsl */ `
uniform float uPixelRatio;
attribute vec3 color;
attribute float aSize;
attribute float aAlpha;
varying vec4 vMote;
void main() {
  vMote = vec4(color, aAlpha);
  place(position);
  gl_PointSize = clamp(aSize * uPixelRatio * 290.0 / max(1.0, gl_Position.w), 3.5, 30.0);
}`;

const MOTE = STATUS_LIGHTS.add(
  /* glsl */ `
varying vec4 vMote;
void main() {
  vec2 off = abs(gl_PointCoord - 0.5);
  float d = 2.0 * length(off);
  if (d > 1.0) discard;
  float star = 0.55 * exp(-min(16.0 * off.x + 5.0 * off.y, 16.0 * off.y + 5.0 * off.x));
  vec3 color = mix(picked(0.08, 0.16, 0.28), vMote.rgb, fall(0.36, 0.96, d));
  paint(mix(color, vec3(1.0, 0.99, 0.92), 0.78 * exp(-8.5 * d * d)), 1.0, max(fall(0.35, 1.0, d), star) * vMote.a);
}`,
  MOTE_VERTEX,
);
