/*
 * Checks built geometry by measuring it instead of comparing stored vertices. Signed volume
 * reveals faces that are turned inward, bounding boxes reveal wrong placement, and a scan of the
 * attributes reveals NaN or infinity. The helpers at the end do the measuring, and the buildings
 * are collected in PieceLists that boxOf turns into geometry.
 */
import { type BufferGeometry, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { buildPaifangArchGeos } from '#client/scenery/sky-realm/pieces/archway';
import { buildBalustradeWallGeos } from '#client/scenery/sky-realm/pieces/balustrade';
import { createFloatingPeakGeo } from '#client/scenery/sky-realm/shapes/floating-rock';
import { createFloatingIslandUndersideGeo } from '#client/scenery/sky-realm/shapes/island-underside';
import { PieceList } from '#client/scenery/sky-realm/shapes/piece-list';
import { placedAt, writePieces } from '#client/scenery/sky-realm/shapes/piece-table';
import {
  createChineseHallRoofGeo,
  createOctagonalEavesRoofGeo,
} from '#client/scenery/sky-realm/shapes/roofs';

test('every closed shape shows its outside, mirrored pieces too', () => {
  const mirrored = new PieceList();
  // The negative z scale makes the determinant negative for both copies, so this covers the
  // reversed corner order in PieceList. The copy at x = -5 comes from a mirrored position and
  // turn, not from another negative scale. Together the two boxes enclose 2 * 6 = 12.
  const pieces = { list: 'body', shape: 'box', sizes: [1, 2, 3], scale: [1, 1, -1], at: [5, 0, 0] } as const;
  writePieces([{ ...pieces, turn: { z: 0.4 }, repeat: { isMirrored: true } }], { body: mirrored });
  const shapes = {
    peak: createFloatingPeakGeo(11.3, 30, 60),
    plateau: createFloatingPeakGeo(71.3, 25, 42, 0, true, 'slate_cracked'),
    hall: createChineseHallRoofGeo(10, 6, 3),
    eaves: createOctagonalEavesRoofGeo(5, 3),
    mirrored: mirrored.build(),
  };
  for (const [name, shape] of Object.entries(shapes)) {
    expect(enclosedVolume(shape), name).toBeGreaterThan(1);
    expect(finite(shape), name).toBe(true);
  }
  // The underside is open at the top, so its signed volume would depend on where the origin lies;
  // it is tested for finite numbers alone.
  expect(finite(createFloatingIslandUndersideGeo('slate_cracked'))).toBe(true);
});

test('the rock and the summit of a peak are two draw groups that share all its faces', () => {
  const { groups, index, attributes } = createFloatingPeakGeo(11.3, 30, 60, 0, true);
  const [rock, summit] = groups;
  expect([rock!.start, rock!.count + summit!.count]).toEqual([0, index!.count]);
  // Group ranges count entries of the index, not vertices, so each height is looked up through the
  // index.
  const heights = Array.from({ length: summit!.count }, (_, k) =>
    attributes.position!.getY(index!.getX(summit!.start + k)),
  );
  expect(Math.min(...heights)).toBeCloseTo(-0.005 * 60);
  expect(Math.max(...heights)).toBe(0);
});

test('buildings stand where their place says, and a railing runs from end to end', () => {
  const arch = { jade: new PieceList(), pillar: new PieceList(), roof: new PieceList() };
  const trim = { gold: new PieceList(), lantern: new PieceList() };
  buildPaifangArchGeos({ ...arch, ...trim }, placedAt(10, 2, -5, Math.PI / 2, 2));
  const base = boxOf(arch.jade);
  // The size of 8 by 30 is 4 by 15 before the scale of 2. The quarter turn lays the long side
  // along z, centred on x = 10 and z = -5, and the foot stays at y = 2.
  expect(base.min.toArray().map(Math.round)).toEqual([6, 2, -20]);
  expect(base.max.toArray().map(Math.round)).toEqual([14, 7, 10]);

  const rail = {
    jade: new PieceList(),
    wall: new PieceList(),
    gold: new PieceList(),
    lantern: new PieceList(),
  };
  buildBalustradeWallGeos(rail, { from: [-8.6, -141], to: [-8.6, -104.5], y: -0.45 });
  const { min, max } = boxOf(rail.wall);
  // The wall ends 0.15 short of both given ends.
  expect([min.z, max.z]).toEqual([expect.closeTo(-140.85), expect.closeTo(-104.65)]);
  // The other lists were already filled by the first railing, so a fresh lantern list is needed to
  // show that a length of 0.9 gets no lantern.
  const lanterns = { ...rail, lantern: new PieceList() };
  buildBalustradeWallGeos(lanterns, { from: [0, 0], to: [0.9, 0], y: 0 });
  expect(lanterns.lantern.isEmpty).toBe(true);
});

function boxOf(list: PieceList) {
  const geometry = list.build();
  geometry.computeBoundingBox();
  return geometry.boundingBox!;
}

/** Positive when faces wind counter-clockwise as seen from outside. */
function enclosedVolume({ attributes: { position }, index }: BufferGeometry): number {
  const [a, b, c] = [new Vector3(), new Vector3(), new Vector3()];
  let volume = 0;
  const count = index?.count ?? position!.count;
  const cornerAt = (k: number, out: Vector3) => out.fromBufferAttribute(position!, index ? index.getX(k) : k);
  for (let k = 0; k < count; k += 3) {
    // Adds the signed volume of the tetrahedron between the origin and the triangle. The cross
    // product overwrites `b`, which is read anew for the next triangle.
    volume += cornerAt(k, a).dot(cornerAt(k + 1, b).cross(cornerAt(k + 2, c))) / 6;
  }
  return volume;
}

function finite({ attributes }: BufferGeometry): boolean {
  return Object.values(attributes).every(({ array }) => array.every(Number.isFinite));
}
