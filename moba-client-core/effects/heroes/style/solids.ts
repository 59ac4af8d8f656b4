import { type BufferGeometry, Color, Mesh } from 'three';
import { type EffectKind, ordered } from '#client/effects/system/effect-pool';
import type { EffectStage } from '#client/effects/system/effect-stage';
import { recolor } from '#client/effects/system/pooled-shapes';
import { SHAPES } from '#client/effects/system/shared-shapes';
import { createProjectileBodyMaterial } from '#client/effects/toolkit/volume-materials';
import { clamp, lerp } from '#core/kernel/geometry';

/** How a shape moves when a skill hits. `t` runs from 0 to 1. */
export type Motion =
  /** Shoots out of the ground, stays, and sinks back. */
  | 'rise'
  /** Falls from the sky, where it is still faint, stays, and fades. */
  | 'fall'
  /** Circles around the position while it grows to its full size. */
  | 'whirl'
  /** Flies outward from the centre and disappears. */
  | 'burst'
  /** Sweeps through the area in front, like a weapon. */
  | 'swing'
  /** Circles around the shielded unit. */
  | 'guard';

export interface SolidPlan {
  body: BufferGeometry;
  motion: Motion;
  x: number;
  y: number;
  z: number;
  yaw?: number;
  /** Scale of the shape. */
  size?: number;
  heightScale?: number;
  colorHex: number;
  accentHex: number;
  life: number;
  /** Duration of the fall. Defaults to a fifth of the total duration. */
  fallSec?: number;
  /** A position that the shape follows. It ends when there is none any more. */
  follow?: () => { x: number; y: number; z: number } | undefined;
}

interface Solid {
  root: Mesh<BufferGeometry, ReturnType<typeof createProjectileBodyMaterial>>;
  plan: SolidPlan | undefined;
}

const ACCENT = new Color();
const SKY_M = 7;
/**
 * What stands around units for long is solid at first and then see-through. Otherwise it would hide whoever
 * fights there.
 */
const STANDING = { solidSec: 0.25, fadeSec: 0.25, opacity: 0.25 };
/** Angle to each side, in radians. */
const SWING = 1.2;

/** Shows one shape with one of these motions. */
export function showSolid(stage: EffectStage, plan: SolidPlan): void {
  const solid = stage.take(SOLID, plan.life);
  solid.plan = plan;
  solid.root.geometry = plan.body;
  solid.root.position.set(plan.x, plan.y, plan.z);
  solid.root.rotation.set(0, plan.yaw ?? 0, 0);
  paintBody(solid.root, plan.colorHex, plan.accentHex);
  SOLID.pose!(solid, 0, 0);
}

export function paintBody({ material }: Solid['root'], colorHex: number, accentHex: number): void {
  recolor(material, colorHex, 0.98);
  // The light side keeps its colour, because a white shape would have no visible outline among white lights.
  material.uniforms.uCore.value.setHex(colorHex).lerp(ACCENT.setHex(accentHex), 0.5);
}

export const SOLID: EffectKind<Solid> = {
  spares: 16,
  create: () => ({ root: createBodyMesh(24), plan: undefined }),
  pose(solid, t, dtSec) {
    const { root, plan, age } = solid;
    if (!plan) return;
    const { motion, size = 1, heightScale = 1 } = plan;
    const { uniforms } = root.material;
    const goes = Math.min(1, (1 - t) / 0.25);
    let girth = size;
    let tall = size * heightScale;
    uniforms.uTime.value = age;
    uniforms.uOpacity.value = 0.98 * goes;
    if (motion === 'rise') tall *= easeBack(Math.min(1, t / 0.16)) * Math.min(1, (1 - t) / 0.3);
    else if (motion === 'fall') {
      const { fallSec = 0.2 * plan.life } = plan;
      const fallen = Math.min(1, age / fallSec) ** 2;
      root.position.y = plan.y + SKY_M * (1 - fallen);
      // High up it is close to the camera, and would cover a large part of the fight.
      uniforms.uOpacity.value *= fallen * opacityAfter(age - fallSec);
    } else if (motion === 'swing') root.rotation.y = (plan.yaw ?? 0) + SWING * (1 - 2 * Math.min(1, t / 0.7));
    else if (motion === 'burst') girth = tall = size * (1 - (1 - t) ** 3);
    else {
      const isGuard = motion === 'guard';
      girth = size * lerp(0.55, 1, Math.min(1, t / (isGuard ? 0.08 : 0.3)));
      root.rotation.y += (isGuard ? 1.6 : 11) * dtSec;
      if (isGuard) uniforms.uOpacity.value *= opacityAfter(age);
    }
    root.scale.set(girth, Math.max(0.01, tall), girth);
    const place = plan.follow?.();
    if (place) root.position.set(place.x, place.y, place.z);
    else if (plan.follow) solid.life = 0;
  },
};

export function createBodyMesh(order: number): Solid['root'] {
  return ordered(
    new Mesh<BufferGeometry, ReturnType<typeof createProjectileBodyMaterial>>(
      SHAPES.projGeo,
      createProjectileBodyMaterial({ primaryHex: 0xffffff, coreHex: 0xffffff }),
    ),
    order,
  );
}

function opacityAfter(standingSec: number): number {
  const { solidSec, fadeSec, opacity } = STANDING;
  return lerp(1, opacity, clamp((standingSec - solidSec) / fadeSec, 0, 1));
}

/** Goes slightly beyond the final value before it settles. */
function easeBack(t: number): number {
  return 1 + 2.7 * (t - 1) ** 3 + 1.7 * (t - 1) ** 2;
}
