/*
 * Checks with a flat grid that sorting a mesh into tiles loses no triangle, and that the index is
 * then cut down to what a downward-looking camera can see. One view and one set of tiles serve all
 * camera positions, so each step also tests the change from the one before.
 */
import { Mesh, PerspectiveCamera, PlaneGeometry } from 'three';
import { expect, it } from 'vitest';
import { WideView } from '#client/render/visible-instances';
import { sortIntoTiles, VisibleTiles } from '#client/render/visible-tiles';

it('draws only the ground around the place that the camera looks at', () => {
  const geometry = new PlaneGeometry(100, 100, 50, 50).rotateX(-Math.PI / 2);
  // Writes each triangle as its three vertex numbers, so that sorted lists can be compared
  // whatever the drawing order.
  const trianglesOf = (indices: ArrayLike<number>) =>
    Array.from({ length: indices.length / 3 }, (_, k) => [0, 1, 2].map((c) => indices[3 * k + c]).join());
  // Taken before sortIntoTiles replaces the geometry's index.
  const whole = trianglesOf(geometry.index!.array).sort();
  const ground = new Mesh(geometry);
  const tiles = new VisibleTiles(ground, sortIntoTiles(geometry));
  expect(trianglesOf(geometry.index!.array).sort()).toEqual(whole);

  const camera = new PerspectiveCamera(40, 1);
  const view = new WideView();
  const lookAt = (x: number, height: number) => {
    camera.position.set(x, height, 0);
    camera.lookAt(x, 0, 0);
    camera.updateMatrixWorld();
    view.follow(camera);
    tiles.show(view);
    const { count } = geometry.drawRange;
    return trianglesOf(geometry.index!.array.slice(0, count));
  };
  const near = lookAt(30, 20);
  expect(near.length).toBeLessThan(whole.length / 4);
  const xOf = (triangle: string) => geometry.getAttribute('position').getX(Number(triangle.split(',')[0]));
  expect(Math.min(...near.map(xOf))).toBeGreaterThan(0);
  expect(near.some((triangle) => Math.abs(xOf(triangle) - 30) < 2)).toBe(true);
  expect(lookAt(0, 200).sort()).toEqual(whole);
  // With nothing in view the draw range keeps its old value, so only the mesh's visibility is
  // checked.
  lookAt(900, 20);
  expect(ground.visible).toBe(false);
});
