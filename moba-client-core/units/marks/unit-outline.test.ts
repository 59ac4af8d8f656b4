import { BoxGeometry, Matrix4, Mesh, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { FigureMaterial } from '#client/render/figure-material';
import { createShell, OutlineMaterial } from '#client/units/marks/unit-outline';

test('a figure without bones is outlined where it stands', () => {
  const figure = new Mesh(new BoxGeometry(2, 2, 2), new FigureMaterial());
  const shell = createShell(figure, new OutlineMaterial());
  figure.add(shell);
  figure.position.set(5, 0, 0);
  figure.updateMatrixWorld(true);
  // The renderer uses the bounding sphere for sorting.
  expect(shell.boundingSphere?.radius).toBeCloseTo(Math.sqrt(3));
  expect(shell.bindMatrixInverse.equals(new Matrix4())).toBe(true);
  // Its bones must come from the geometry: what else the shader would read may change with any other object.
  const corner = new Vector3().fromBufferAttribute(figure.geometry.getAttribute('position'), 0);
  expect(shell.getVertexPosition(0, new Vector3())).toEqual(corner);
});
