/*
 * Builds an island that uses the same gold shape twice, once directly and once inside an ornament,
 * then moves the island and reads the matrices back from the batch.
 */
import { type BatchedMesh, Matrix4, MeshStandardMaterial, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { OwnedResources } from '#client/scenery/owned-resources';
import { RealmBatches } from '#client/scenery/sky-realm/realm-batches';
import type { RealmMaterials } from '#client/scenery/sky-realm/realm-materials';
import { Compound, type RealmPart } from '#client/scenery/sky-realm/realm-parts';
import { writePieces } from '#client/scenery/sky-realm/shapes/piece-table';

test('shapes that are drawn together stay with their own island and ornament', () => {
  // One material gives one batch, which is why `drawn.children[0]` is the gold one.
  const materials = { goldTrimMat: new MeshStandardMaterial() } as Partial<RealmMaterials> as RealmMaterials;
  const batches = new RealmBatches(materials, new OwnedResources());
  const gold = new Compound({ gold: 'goldTrimMat' });
  writePieces([{ list: 'gold', shape: 'box', sizes: [1, 1, 1] }], gold.lists);
  const ring: RealmPart = { at: [0, 10, 0], ornament: { kind: 'orbitSwords' }, parts: gold.toParts() };
  const island: RealmPart = { at: [100, 0, 0], parts: [...gold.toParts(), ring] };
  // Has to precede `add`, because a new batch has space for only three vertices.
  batches.makeRoom([island]);
  const object = batches.add(island);
  object.position.x = 50;
  object.settle();

  const batch = batches.drawn.children[0] as BatchedMesh;
  // The island's own shape is added first and gets id 0. The ornament's gets id 1.
  const placeOf = (id: number) => new Vector3().setFromMatrixPosition(batch.getMatrixAt(id, new Matrix4()));
  expect([placeOf(0).toArray(), placeOf(1).toArray()]).toEqual([
    [50, 0, 0],
    [50, 10, 0],
  ]);
});
