/*
 * Checks when the fountain barriers show, open and disappear, and which heroes they react to. The
 * first test plays lists of match times through `update` and compares its result and the group's
 * visibility at each step; the second reads the hero slots back from the veil's uniforms.
 */
import type { ShaderMaterial } from 'three';
import { expect, test } from 'vitest';
import { XianxiaFountainStartBarrier } from '#client/scenery/opening/start-barrier';
import { buildMapLayout } from '#core/map/map-layouts';

const MAP = buildMapLayout('classic_5v5');

/** The result of `update` at each time, and whether the barriers are visible afterwards. */
test.each<[string, [time: number, opens: boolean, isShown: boolean][]]>([
  [
    'an opening as it is played',
    [
      [9, false, false],
      [10, false, true],
      [24.9, false, true],
      [25, true, true],
      [26, false, true],
      [28.1, false, false],
    ],
  ],
  ['a view that comes just after it', [[26, true, true]]],
  ['a view that comes late', [[28, false, false]]],
  [
    'a replay that is wound back',
    [
      [30, false, false],
      [12, false, true],
    ],
  ],
  [
    'one that is wound back too little',
    [
      [30, false, false],
      [26, false, false],
    ],
  ],
])('barriers in %s', (_, steps) => {
  // A delay of 10 s and a duration of 15 s put the opening at 25 s.
  const barrier = new XianxiaFountainStartBarrier(MAP, 15, 'low', 10);
  let before = 0;
  const seen = steps.map(([time]) => {
    // A step back in time gives a `dtSec` of 0, so only the match time tells the barrier about it.
    const opens = barrier.update(time, Math.max(0, time - before));
    before = time;
    return [time, opens, barrier.group.visible];
  });
  expect(seen).toEqual(steps);
  barrier.dispose();
});

test('the barriers react to the first six heroes near their own fountain', () => {
  const barrier = new XianxiaFountainStartBarrier(MAP, 15, 'low');
  const heroes = [0, 1, 2, 3, 4, 5, 6].map((x) => ({ x, y: 0, z: -4 }));
  // The first hero is out of reach and must not use up a slot. Seven more are near the blue
  // fountain, so the last of them finds no room.
  barrier.update(1, 0.1, [{ x: 40, y: 0, z: -40 }, ...heroes]);
  const slotsOf = (name: string) => {
    const veil = barrier.group.getObjectByName(name) as unknown as { material: ShaderMaterial };
    // An empty slot also has an x of 0, like the first hero near the fountain, so `w` has to tell
    // them apart.
    return veil.material.uniforms.uHeroPos!.value.map(({ x, w }: { x: number; w: number }) => (w ? x : null));
  };
  expect(slotsOf('blue_FountainBarrierVeil')).toEqual([0, 1, 2, 3, 4, 5]);
  expect(slotsOf('red_FountainBarrierVeil')).toEqual(Array(6).fill(null));
  barrier.dispose();
});
