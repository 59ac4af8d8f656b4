/*
 * Checks that moving each vertex by its part's matrix, as the weapon's shader does, puts it where
 * the scene graph puts that part's group, and that the shadow pass leaves out the moving parts.
 */
import { BoxGeometry, Group, type Mesh, Vector3 } from 'three';
import { expect, it } from 'vitest';
import { createWeaponKit } from '#client/units/weapons/weapon-kit';
import { WeaponMeshBuilder } from '#client/units/weapons/weapon-mesh-builder';

it('draws parts where their groups are, together with the weapon that carries them', () => {
  const kit = createWeaponKit(null);
  const cube = () => new BoxGeometry(0.1, 0.2, 0.3);
  const builder = new WeaponMeshBuilder(kit).add(cube(), [0, 0, 0]);
  const groups = [builder.group];
  // The outer part takes number 1 before its callback runs and the inner one takes 2, so part
  // numbers match the indices of groups. The inner cube is added first, so done has to sort the
  // solids.
  groups[1] = builder.part({ at: [0, 1, 0], turn: [0.3, 0, 0], scale: [1, 2, 1] }, (part) => {
    groups[2] = part.part({ at: [0.5, 0, 0] }, (inner) => inner.add(cube(), [0, 0, 0]));
    part.add(cube(), [0, 0, 0]);
  });
  const weapon = builder.done();
  groups[1].rotation.y = 0.7;
  groups[2]!.position.set(0.2, 0.4, 0);
  new Group().add(weapon).updateMatrixWorld(true);
  const [mesh, ...others] = weapon.getObjectsByProperty('isMesh', true) as Mesh[];
  expect(others).toEqual([]);
  (mesh!.onBeforeRender as () => void)();

  const { position, part } = mesh!.geometry.attributes;
  const solid = cube().toNonIndexed().getAttribute('position');
  for (let k = 0; k < part!.count; k += 1) {
    const shown = new Vector3().fromBufferAttribute(position!, k);
    shown.applyMatrix4(kit.parts.moves.value[part!.getX(k)]!);
    // All three solids are the same cube of 36 vertices, so vertex 40 is compared with vertex 4 of
    // the plain cube.
    const wanted = new Vector3().fromBufferAttribute(solid, k % solid.count);
    expect(shown.distanceTo(wanted.applyMatrix4(groups[part!.getX(k)]!.matrixWorld))).toBeLessThan(1e-5);
  }
  (mesh!.onBeforeShadow as () => void)();
  const shadowed = mesh!.geometry.drawRange.count;
  (mesh!.onAfterShadow as () => void)();
  expect([shadowed, mesh!.geometry.drawRange.count]).toEqual([solid.count, Infinity]);
});
