/*
 * Exercises the combined rig on two small models built in code: a lone plume bone, and a figure
 * whose sleeve is a flat sheet of vertices. No clip writes the bones between updates, which is the
 * case in which offsets could add up. Results are read from bone rotations and skinned vertex
 * positions.
 */
import {
  Bone,
  BufferAttribute,
  BufferGeometry,
  Group,
  Quaternion,
  Skeleton,
  SkinnedMesh,
  Vector3,
} from 'three';
import { describe, expect, it } from 'vitest';
import { createCapePhysicsRig } from '#client/units/cloth/hero-cloth';

function bone(name: string, x = 0, y = 0): Bone {
  const made = Object.assign(new Bone(), { name });
  made.position.set(x, y, 0);
  return made;
}

/** A figure two metres tall, with the given number of vertices below an outstretched left arm. */
function monk(sleeveVertices: number) {
  const bones = [bone('Hips', 0, 1), bone('LeftArm', 0.2, 0.6), bone('LeftForeArm', 0.3)];
  bones[0]!.add(bones[1]!.add(bones[2]!));
  // Rows of seven: 35 vertices give five rows, from y 1.5 down to 1.22.
  const sleeve = Array.from(
    { length: sleeveVertices },
    (_, k) => new Vector3(0.3 + 0.06 * (k % 7), 1.5 - 0.07 * Math.floor(k / 7), 0),
  );
  // The last two points only set the height of 2; at x 0 they lie outside the sleeve.
  const points = [...sleeve, new Vector3(), new Vector3(0, 2, 0)];
  const geometry = new BufferGeometry().setFromPoints(points);
  geometry.setAttribute(
    'skinIndex',
    new BufferAttribute(new Uint8Array(points.flatMap(() => [1, 0, 0, 0])), 4),
  );
  geometry.setAttribute(
    'skinWeight',
    new BufferAttribute(new Float32Array(points.flatMap(() => [1, 0, 0, 0])), 4),
  );
  const mesh = new SkinnedMesh(geometry);
  const model = new Group().add(bones[0]!, mesh);
  // The skeleton derives its inverse matrices from the bones' world matrices, so these must be
  // current first.
  model.updateMatrixWorld(true);
  mesh.bind(new Skeleton(bones));
  return { model, mesh, sleeve };
}

describe('hero cloth', () => {
  it('moves a plume without animation, without adding up the movement, and restores it', () => {
    const plume = bone('Plume_R_2');
    const rig = createCapePhysicsRig(new Group().add(plume), 'anybody')!;
    rig.update(0.016, 1, 'Run');
    const swayed = plume.quaternion.clone();
    // The time stays at 1, so every frame must end in the same rotation.
    for (let frame = 0; frame < 50; frame += 1) rig.update(0.016, 1, 'run');
    expect(swayed.angleTo(new Quaternion())).toBeGreaterThan(0.05);
    expect(plume.quaternion.angleTo(swayed)).toBeCloseTo(0);
    rig.dispose();
    rig.update(0.016, 2, 'run');
    expect(plume.quaternion.w).toBe(1);
  });

  it("leaves the monk's sleeve in place, and moves it backwards during a run", () => {
    expect(createCapePhysicsRig(monk(34).model, 'tangseng')).toBeNull();
    const { model, mesh, sleeve } = monk(35);
    const rig = createCapePhysicsRig(model, 'tangseng')!;
    // 15 is three rows of five cloth bones; 18 adds the figure's own three.
    expect([rig.capeVertexCount, rig.capeBoneCount, mesh.skeleton.bones.length]).toEqual([35, 15, 18]);
    expect(mesh.getVertexPosition(32, new Vector3()).distanceTo(sleeve[32]!)).toBeLessThan(0.04);
    for (let frame = 0; frame < 60; frame += 1) rig.update(1 / 60, frame / 60, 'run');
    expect(mesh.getVertexPosition(32, new Vector3()).z).toBeLessThan(-0.05);
  });
});
