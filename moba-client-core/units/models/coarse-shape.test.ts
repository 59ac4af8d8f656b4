/*
 * Checks that the coarse shadow triangles are appended to the index once, and that the draw range
 * switches to them just for the shadow pass.
 */
import { BufferAttribute, Group, SkinnedMesh, SphereGeometry } from 'three';
import { expect, it } from 'vitest';
import { castCoarseShadow } from '#client/units/models/coarse-shape';

it('draws a body completely, and its shadow with fewer triangles, also for further copies', () => {
  const geometry = new SphereGeometry(1, 128, 128);
  // Read before the index is replaced, so it stays the length of the full body.
  const { count } = geometry.index!;
  geometry.setAttribute(
    'skinIndex',
    new BufferAttribute(new Uint8Array(4 * geometry.attributes.position!.count), 4),
  );
  // The second copy finds a finite draw range and reuses the triangles that the first one
  // appended.
  for (let copy = 0; copy < 2; copy += 1) {
    const body = new SkinnedMesh(geometry);
    castCoarseShadow(new Group().add(body));
    // A closed hand gives the body its own geometry.
    body.geometry = geometry.clone();
    const drawn = () => [body.geometry.drawRange.start, body.geometry.drawRange.count];
    expect(drawn()).toEqual([0, count]);
    (body.onBeforeShadow as (...frame: unknown[]) => void)();
    expect(drawn()).toEqual([count, Infinity]);
    (body.onAfterShadow as (...frame: unknown[]) => void)();
    expect(drawn()).toEqual([0, count]);
  }
  const coarse = geometry.index!.count - count;
  expect([coarse > 0, coarse < count / 2]).toEqual([true, true]);
});
