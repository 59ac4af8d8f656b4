import { BoxGeometry, Matrix4, Mesh } from 'three';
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
});
