/*
 * Takes one scene through a chain of changes and, after each, compares the world matrices kept by
 * SceneMatrices with ones worked out afresh from the root. The steps build on each other, so their
 * order matters. Names of failed steps are collected, so that one run reports them together.
 */
import { Group, Matrix4, type Object3D, Scene, Vector3 } from 'three';
import { expect, it } from 'vitest';
import { SceneMatrices } from '#client/render/scene-matrices';

it('gives every visible object the matrix that the 3D library would compute', () => {
  const scene = new Scene();
  const [hero, hand, sword, tip, tower, flag] = Array.from({ length: 6 }, () => new Group());
  scene.add(hero!.add(hand!.add(sword!.add(tip!))), tower!.add(flag!));
  tip!.position.y = 1;
  flag!.matrixAutoUpdate = false;
  const matrices = new SceneMatrices();
  const wrong: string[] = [];
  const check = (what: string) => {
    matrices.update(scene);
    scene.traverseVisible((object) => {
      if (object !== scene && !object.matrixWorld.equals(placeOf(object))) wrong.push(what);
    });
  };
  const steps: Record<string, () => unknown> = {
    'at first': () => {},
    'after a step': () => hero!.position.set(3, 0, 1),
    'hidden during a step': () => {
      sword!.visible = false;
      hand!.rotation.x = 1;
    },
    'shown again': () => {
      // Nothing in sword itself has changed; only the gap in its frames tells that hand turned
      // meanwhile.
      sword!.visible = true;
    },
    'asked for its place before the frame': () => {
      hero!.position.x += 1;
      // This refreshes hero and hand but not sword and tip, which must still follow in the update.
      hand!.getWorldPosition(new Vector3());
    },
    'given away': () => tower!.add(sword!),
    'taken out': () => {
      sword!.removeFromParent();
      tower!.position.z = 5;
    },
    'put back': () => tower!.add(sword!),
    'moved by its owner': () => {
      flag!.position.y = 2;
      // Sets matrixWorldNeedsUpdate, the only sign of a move when matrixAutoUpdate is off.
      flag!.updateMatrix();
    },
  };
  for (const [what, step] of Object.entries(steps)) {
    step();
    check(what);
  }
  expect(wrong).toEqual([]);
});

function placeOf(object: Object3D): Matrix4 {
  const own = new Matrix4().compose(object.position, object.quaternion, object.scale);
  return object.parent ? placeOf(object.parent).multiply(own) : own;
}
