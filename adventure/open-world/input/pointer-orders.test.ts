/*
 * Checks which clicks on and around a beast attack it and which lead the hero away. meetBeast
 * joins a real world, camera and controls with a scene that holds a single beast figure. Its
 * isAttackedAt projects a point near the beast to the screen, clicks there and tells whether the
 * beast became the target. Distances in the tests are metres from the centre of the beast.
 */
import { Group } from 'three';
import { expect, test } from 'vitest';
import { clickWorldAt, rightClickWorldAt } from '#adventure/open-world/input/pointer-orders';
import { WorldControls } from '#adventure/open-world/input/world-controls';
import type { OpenWorld } from '#adventure/open-world/open-world';
import { WorldPlayerState } from '#adventure/world/state/world-player-state';
import { WorldOrbitCamera } from '#adventure/world-scene/orbit-camera';

const SIZE = { width: 1600, height: 900 };
const CANVAS = {
  clientWidth: SIZE.width,
  clientHeight: SIZE.height,
  // The canvas lies at 0, 0, so client coordinates equal canvas coordinates, as isAttackedAt
  // assumes.
  getBoundingClientRect: () => ({ left: 0, top: 0, right: SIZE.width, bottom: SIZE.height, ...SIZE }),
} as HTMLElement;

function meetBeast() {
  const world = new WorldPlayerState({ now: () => 0 });
  const { player } = world;
  const orbit = new WorldOrbitCamera(SIZE.width / SIZE.height);
  orbit.update(player.x, 0, player.z, 10);
  const controls = new WorldControls(world, orbit);
  const beast = Object.assign(world.mobs[0]!, { x: player.x + 3, z: player.z - 5, radius: 2 });
  world.mobs = [beast];
  const root = new Group();
  root.position.set(beast.x, 0, beast.z);
  const figures = new Map([[beast.id, { actor: { root, heightM: 4 } }]]);
  const open = {
    world,
    controls,
    view: { orbit },
    scene: { mobs: figures, npcs: new Map(), peers: new Map() },
    socket: { getVisiblePeers: () => [] },
    // The click position reaches the camera here. findPointed takes no position itself, so it
    // depends on this call.
    groundUnder: ({ clientX, clientY }: MouseEvent) => orbit.raycastGround(clientX, clientY, CANVAS),
  } as unknown as OpenWorld;

  const isAttackedAt = (heightM: number, asideM = 0, click = clickWorldAt) => {
    const { x, y } = root.position.clone().add({ x: asideM, y: heightM, z: 0 }).project(orbit.camera);
    // Cleared first, so that the target of an earlier click cannot pass for a hit.
    controls.select(null);
    // Projected coordinates run from -1 to 1 with y pointing up, pixels start at the top left: 0,
    // 0 becomes 800, 450.
    const at = { clientX: ((x + 1) / 2) * SIZE.width, clientY: ((1 - y) / 2) * SIZE.height };
    click(open, at);
    return player.activeTargetId === beast.id;
  };
  return { world, controls, beast, isAttackedAt };
}

test('a click on any part of a beast or close to its feet attacks it, and one further away leads there', () => {
  const { controls, isAttackedAt } = meetBeast();
  expect([0, 1.5, 3, 3.9].map((heightM) => isAttackedAt(heightM))).toEqual([true, true, true, true]);
  // The radius of 2 m plus the rim of 1.2 m gives a reach of 3.2 m, so 3.1 hits and 3.3 misses.
  expect([isAttackedAt(0, 3.1), isAttackedAt(0, 3.3)]).toEqual([true, false]);
  expect(controls.moveTarget).not.toBeNull();
});

test('a tap where the joystick lies attacks a beast, but leads nowhere', () => {
  const { controls, isAttackedAt } = meetBeast();
  const atStick: typeof clickWorldAt = (open, at) => clickWorldAt(open, at, { onlyFigures: true });
  // The second tap is within the 3.2 m of a normal click, but beside the figure, which does not
  // count here.
  expect([isAttackedAt(1.5, 0, atStick), isAttackedAt(0, 3.1, atStick)]).toEqual([true, false]);
  expect(controls.moveTarget).toBeNull();
});

test('a click on a beast attacks it, not its neighbour', () => {
  const { world, beast, isAttackedAt } = meetBeast();
  // The neighbour comes first in the list, and its reach of 3.2 m includes the place of the beast
  // 2 m away. A choice by distance alone could take it.
  world.mobs = [{ ...beast, id: 'neighbour', x: beast.x + 2 }, beast];
  expect(isAttackedAt(1.5)).toBe(true);
});

test.each([
  ['moba', true],
  ['wasd_explore', false],
] as const)('with the keys "%s", a right click on a beast attacks it: %s', (scheme, isAttacked) => {
  const { controls, isAttackedAt } = meetBeast();
  controls.scheme = scheme;
  const attacked = [isAttackedAt(3.9, 0, rightClickWorldAt), isAttackedAt(0, 2.3, rightClickWorldAt)];
  expect(attacked).toEqual([isAttacked, isAttacked]);
  // The rim for right clicks ends between 2.3 and 2.5 m, closer than that for left clicks.
  expect(isAttackedAt(0, 2.5, rightClickWorldAt)).toBe(false);
});
