/*
 * Runs `FigureBatches` on a small scene without drawing anything, and reads the outcome from the
 * instance counts and layer masks. Each test changes objects as their owners would, gathers again
 * and compares. The steps depend on one another, because batches and layers persist from one
 * gathering to the next.
 */
import {
  Group,
  type InstancedBufferGeometry,
  type Mesh,
  PerspectiveCamera,
  Scene,
  Sprite,
  Texture,
} from 'three';
import { describe, expect, it } from 'vitest';
import { createFallbackModel } from '#client/assets/fallback/fallback-model';
import { FigureLibrary } from '#client/assets/fallback/figure-library';
import { EmblemMaterial } from '#client/render/emblem-layers';
import { FigureBatches } from '#client/render/figure-batches';

describe('figure batches', () => {
  function stage() {
    const scene = new Scene();
    const camera = new PerspectiveCamera(60, 1, 0.1, 500);
    camera.position.set(0, 10, 10);
    camera.lookAt(0, 0, 0);
    camera.updateMatrixWorld();
    const batches = new FigureBatches();
    scene.add(batches.group);
    const gather = () => {
      // Culling and the copied instance matrices rely on world matrices, which `gather` does not
      // update itself.
      scene.updateMatrixWorld();
      batches.gather(scene, camera, null);
      return batches.group.children.map((mesh) => (mesh as unknown as { count: number }).count);
    };
    return { scene, batches, gather };
  }

  it('draws all alike at once, but nobody hidden, fading or out of sight', async () => {
    const { scene, batches, gather } = stage();
    const own = new FigureLibrary();
    const minions = Array.from({ length: 12 }, (_, k) => {
      const minion = createFallbackModel('minion_melee', { team: 'blue' }, own);
      minion.position.x = (k - 6) * 0.5;
      scene.add(minion);
      return minion;
    });
    const fading = minions[2]!.getObjectByName('fallback_body') as Mesh;
    Object.assign(fading.material, { transparent: true, opacity: 0.5 });
    // Their shape comes after them.
    expect(gather()).toEqual([]);
    // Hidden from the renderer although it is transparent, since an empty shape is dealt with
    // before fading is considered.
    expect(fading.layers.mask).toBe(0);
    await own.whenFilled();
    Object.assign(fading.material, { transparent: false, opacity: 1 });
    // A new buffer holds four figures, so it has grown to 8 and then to 16 on the way.
    expect(gather()).toEqual([12]);
    const [batch] = batches.group.children as Mesh[];
    expect(batch!.geometry.index!.count).toBeGreaterThan(1000);
    minions[0]!.visible = false;
    minions[1]!.position.z = 400;
    Object.assign(fading.material, { transparent: true, opacity: 0.5 });
    // Twelve, less one hidden, one behind the camera and one fading.
    expect(gather()).toEqual([9]);
    expect(fading.layers.mask).toBe(1);
    Object.assign(fading.material, { transparent: false, opacity: 1 });
    expect(gather()).toEqual([10]);
    expect(fading.layers.mask).toBe(0);
    for (const minion of minions) minion.removeFromParent();
    // The batch stays, empty, for as long as its geometry lives.
    expect(gather()).toEqual([0]);
    // Disposing of the shape's geometry releases its batch, which leaves the group.
    own.dispose();
    expect(gather()).toEqual([]);
  });

  it('draws all emblems with the same picture at once, in the size that their bearers give them', () => {
    const { scene, batches, gather } = stage();
    const [star, eye] = [new Texture(), new Texture()];
    const bearer = new Group();
    bearer.position.x = 3;
    bearer.scale.setScalar(2);
    const emblems = [star, star, star, eye].map((picture) => new Sprite(new EmblemMaterial(picture, true)));
    // The bearer's scale of 2 doubles this to a width of 1 and a height of 0.5, the values read
    // below.
    emblems[0]!.scale.set(0.5, 0.25, 1);
    emblems[1]!.visible = false;
    scene.add(bearer.add(...emblems));
    gather();
    const layers = batches.group.children as Mesh<InstancedBufferGeometry>[];
    // Three stars less the hidden one share a layer, and the eye has its own.
    expect(layers.map(({ geometry }) => geometry.instanceCount)).toEqual([2, 1]);
    const valuesOf = (name: string) => {
      const column = layers[0]!.geometry.getAttribute(name);
      return [column.getX(0), column.getY(0), column.getZ(0), column.getW(0)];
    };
    expect(valuesOf('markPlace')).toEqual([3, 0, 0, 1]);
    expect(valuesOf('markShape')[0]).toBe(0.5);
    // A hidden parent ends the visit before its children are reached. The layers remain, but with
    // nothing to draw.
    bearer.visible = false;
    gather();
    expect(layers.map(({ visible }) => visible)).toEqual([false, false]);
  });
});
