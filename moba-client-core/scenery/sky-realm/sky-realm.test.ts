/*
 * Checks the sculpted scenery without a renderer: the direction and the numbers of the shapes, the
 * bounce at flight borders, and the view test that hides the realm. Expected values follow from
 * the constants in the flight code, so a changed bounce or radius there must be matched here.
 */
import { PerspectiveCamera, Vector3, type Vector3Tuple } from 'three';
import { expect, test } from 'vitest';
import type { RealmPart } from '#client/scenery/sky-realm/realm-parts';
import { SKY_REALM_CENTER } from '#client/scenery/sky-realm/realm-places';
import { sculptSkyRealm } from '#client/scenery/sky-realm/sculpt-realm';
import { enforceKeepOut, pushOutsideSanctuaries } from '#client/scenery/sky-realm/sky-flights';
import { ViewGate } from '#client/scenery/sky-realm/view-gate';
import { buildMapLayout } from '#core/map/map-layouts';

test('the scenery is complete: all islands face the battlefield, and all shapes can be drawn', () => {
  const { islands, edge, vista, blueBoat } = sculptSkyRealm({ cliffStyle: 'slate_cracked' });
  expect(islands).toHaveLength(14);
  for (const { name, at, turn } of islands) {
    const [x, , z] = at!;
    // A turn about y moves local +z to (sin, 0, cos). The dot product of two unit vectors is 1
    // when they point the same way.
    const front = new Vector3(Math.sin(turn![1]), 0, Math.cos(turn![1]));
    const toMiddle = new Vector3(SKY_REALM_CENTER.x - x, 0, SKY_REALM_CENTER.z - z).normalize();
    expect(front.dot(toMiddle), name).toBeCloseTo(1);
  }
  for (const { shape, look } of [edge, vista, blueBoat, ...islands].flatMap(partsOf)) {
    if (!shape) continue;
    expect(shape.radius, look).toBeGreaterThan(0);
    // A single NaN or infinite number in an attribute fails here, and the message names the look
    // and the attribute.
    for (const { name, array } of shape.attributes) {
      expect(array.every(Number.isFinite), `${look} ${name}`).toBe(true);
    }
  }
});

test('flying animals turn back at the borders of their area and in front of sanctuaries', () => {
  const boat = new Vector3(SKY_REALM_CENTER.x + 270, 5, SKY_REALM_CENTER.z);
  const outward = new Vector3(5, 0, 2);
  // The boat is 5 m beyond the outer border. Its outward speed of 5 changes by 1.6 * 5 = 8 and
  // becomes -3, while the sideways 2 stays.
  enforceKeepOut(boat, outward, 136, 265);
  expect(boat.x).toBeCloseTo(SKY_REALM_CENTER.x + 265);
  expect(outward.toArray()).toEqual([expect.closeTo(-3), 0, 2]);

  // The Guanyin sanctuary, 200 m away at 40 degrees.
  const angle = (40 * Math.PI) / 180;
  const out = new Vector3(Math.cos(angle), 0, Math.sin(angle));
  const middle = new Vector3(SKY_REALM_CENTER.x, 0, SKY_REALM_CENTER.z);
  const rock = middle.clone().addScaledVector(out, 160);
  const inward = out.clone().multiplyScalar(2);
  // The rock is 40 m from the sanctuary and is pushed to 48 m, which is 152 m from the middle. Its
  // speed of 2 toward the sanctuary changes by 1.5 * 2 = 3, which leaves 1 away from it.
  pushOutsideSanctuaries(rock, 48, inward);
  expect(rock.distanceTo(middle)).toBeCloseTo(152);
  expect(inward.dot(out)).toBeCloseTo(-1);
});

test('the scenery is hidden if the battlefield fills the view', () => {
  const camera = new PerspectiveCamera(40, 16 / 9, 0.5, 1600);
  const views: { eye: Vector3Tuple; look: Vector3Tuple; seesSky: boolean; variant?: string }[] = [
    { eye: [74, 16, -64], look: [74, 0, -74], seesSky: false },
    { eye: [74, 16, -64], look: [74, 14, -300], seesSky: true },
    { eye: [74, 16, -12], look: [74, 0, -2], seesSky: true },
    // A player at the bend of the top lane, where the island's corner is cut off.
    { eye: [17.5, 12.6, -126], look: [17.5, 0, -136.5], seesSky: true },
    { eye: [64, 19, -3], look: [64, 0, -14], seesSky: false, variant: 'aram' },
    // Across the lane, a wide view reaches both edges of its island.
    { eye: [64, 50, -14], look: [66, 0, -14], seesSky: true, variant: 'aram' },
  ];
  for (const { eye, look, seesSky, variant = 'classic_5v5' } of views) {
    const gate = new ViewGate(buildMapLayout(variant));
    camera.position.set(...eye);
    camera.lookAt(...look);
    // No renderer runs here, so the camera's world matrices have to be refreshed by hand before
    // the gate reads the camera.
    camera.updateMatrixWorld();
    gate.update(camera);
    expect(gate.inside.visible, String(look)).toBe(seesSky);
  }
});

/**
 * Flattens the tree with the part itself first, so shapes at any depth are checked.
 */
function partsOf(part: RealmPart): RealmPart[] {
  return [part, ...(part.parts ?? []).flatMap(partsOf)];
}
