/*
 * Builds the missiles that heroes shoot: a head and a ribbon trail in one group, whose parts are
 * reused from shot to shot. `dressShot` must come first, because it stores the plan that both
 * `pose` and `stretchTrail` read. Each pose then derives spin and shader time from the shot's age
 * alone, while `stretchTrail` fits the lengths to the distance flown.
 */
import { type BufferGeometry, Group, Mesh } from 'three';
import { bodyOf, plate, spindle } from '#client/effects/heroes/style/bodies';
import type { ShotPlan } from '#client/effects/heroes/style/hero-effect-style';
import { createBodyMesh, paintBody } from '#client/effects/heroes/style/solids';
import { type EffectKind, ordered, shared } from '#client/effects/system/effect-pool';
import { recolor } from '#client/effects/system/pooled-shapes';
import { createSurface, stripIndices } from '#client/effects/toolkit/strip-geometries';
import { createSilkRibbonMaterial } from '#client/effects/toolkit/strip-materials';
import { clamp, TURN } from '#core/kernel/geometry';

/** For heroes without a missile of their own. */
export const PLAIN_SHOT: ShotPlan = {
  body: bodyOf(
    spindle([
      [-0.55, 0],
      [-0.1, 0.16],
      [0.12, 0.2],
      [0.7, 0, 0.95],
    ]),
    plate([
      [0, -0.2],
      [-0.34, -0.5],
      [0, 0.3],
      [0.34, -0.5],
    ]),
  ),
  trail: { longM: 2.4, wideM: 0.34 },
};

export interface Shot {
  root: Group;
  body: ReturnType<typeof createBodyMesh>;
  trail: Mesh<BufferGeometry, ReturnType<typeof createSilkRibbonMaterial>>;
  plan: ShotPlan;
}

/** A trail, one metre long, behind a head at z = 0. It consists of two crossed planes. */
const TRAIL = shared(createTrail());

/** The owner moves the root, which points along +z in the direction of flight. */
export const SHOT: EffectKind<Shot> = {
  spares: 16,
  create() {
    const body = createBodyMesh(24);
    // The geometry is common to all shots, so length and width may only change through the mesh's
    // scale. The material is the shot's own, since colours differ.
    const trail = ordered(new Mesh(TRAIL, createSilkRibbonMaterial(0xffffff, 0xffffff)), 22);
    return { root: new Group().add(body, trail), body, trail, plan: PLAIN_SHOT };
  },
  pose({ body, trail, plan, age }) {
    const turn = TURN * (plan.spin ?? 0) * age;
    body.rotation.set(0, plan.isStanding ? turn : 0, plan.isStanding ? 0 : turn);
    body.material.uniforms.uTime.value = age;
    trail.material.uniforms.uTime.value = age;
  },
};

export function dressShot(shot: Shot, plan: ShotPlan, colorHex: number, accentHex: number): void {
  shot.plan = plan;
  shot.body.geometry = plan.body;
  // Resets all three axes, as `stretchTrail` may have left z shortened by an earlier flight.
  shot.body.scale.setScalar(plan.size ?? 1);
  const bodyHex = plan.bodyHex ?? (plan.isAccented ? accentHex : colorHex);
  // The second colour is whichever of the hero's two the body does not already have; a body with
  // its own `bodyHex` gets the main one.
  paintBody(shot.body, bodyHex, bodyHex === colorHex ? accentHex : colorHex);
  recolor(shot.trail.material, colorHex, 0.95);
  shot.trail.material.uniforms.uCore.value.setHex(accentHex);
}

/** Neither the trail nor parts that the missile pulls are longer than the distance that it has flown. */
export function stretchTrail({ body, trail, plan }: Shot, traveledM: number): void {
  const { longM, wideM } = plan.trail;
  // The body's bounding box must already be computed. A body reaching 2 m back is drawn at half
  // length after 1 m, and never below a quarter.
  const towedM = Math.max(0.01, -plan.body.boundingBox!.min.z);
  if (!plan.isStanding) body.scale.z = (plan.size ?? 1) * clamp(traveledM / towedM, 0.25, 1);
  trail.scale.set(wideM, wideM, Math.max(0.05, Math.min(longM, traveledM)));
}

function createTrail(): BufferGeometry {
  // Each plane narrows from 1 at the head to 0.12 at the tail.
  const corners = [
    [1, 0],
    [0, 1],
  ].flatMap(([x, y]) => [
    [0.5 * x!, 0.5 * y!, 0.15],
    [-0.5 * x!, -0.5 * y!, 0.15],
    [0.06 * x!, 0.06 * y!, -1],
    [-0.06 * x!, -0.06 * y!, -1],
  ]);
  const uvs = [0, 1].flatMap(() => [0.2, 1, 0.2, 0, 1, 1, 1, 0]);
  const trail = createSurface(corners.flat(), uvs, [...stripIndices(1), ...stripIndices(1, 4)]);
  trail.computeVertexNormals();
  return trail;
}
