/*
 * Breaks a running match on purpose and checks that the watches notice. Each test starts with a
 * fresh match in fog, which runs for one second and must pass a first look without faults, so
 * later faults come from the test's own change. The sight test reports into the same WorldWatch,
 * so its findings end up in the same list.
 */
import { beforeEach, expect, test } from 'vitest';
import type { Unit } from '#core/model/unit';
import { type Scenario, scenario } from '#core/testing/scenario';
import { GrowthWatch } from './growth';
import { SightWatch } from './sight-watch';
import { WorldWatch } from './world-watch';

let match: Scenario;
let hero: Unit;
let watch: WorldWatch;

beforeEach(() => {
  match = scenario({ fog: true });
  hero = match.hero('blue', { x: 1000, y: 1000 });
  match.hero('red', { x: 5000, y: 5000 });
  match.run(1);
  watch = new WorldWatch(match.world);
  watch.look();
  expect(watch.faults).toEqual([]);
});

// The changes are functions because this table is built before beforeEach has assigned hero. In
// the last case the match is at second 1, well past -9 + 2, so the hero counts as late.
test.each([
  ['x -Infinity', () => ({ x: Number.NEGATIVE_INFINITY })],
  ['off the map', () => ({ y: -1 })],
  ['stats.armor NaN', () => ({ stats: { ...hero.stats, armor: Number.NaN } })],
  ['lives with 0 health', () => ({ hp: 0 })],
  ['still dead', () => ({ alive: false, respawnAt: -9 })],
])('a broken hero is reported once: %s', (text, change) => {
  Object.assign(hero, change());
  watch.look();
  // The second look finds the same state again and must add nothing.
  watch.look();
  const told = watch.faults.filter((fault) => fault.text.includes(text));
  expect(told).toHaveLength(1);
  expect(told[0]).toMatchObject({ tick: 30, text: expect.stringContaining(`hero ${hero.id}`) });
});

test('a queue that is never drained is found at any depth', () => {
  const queue: number[] = [];
  // The array of 900 keeps its length, so only the queue may be named, although it is far shorter.
  const growth = new GrowthWatch({ systems: new Map([[1, { queue, steady: new Array(900).fill(0) }]]) });
  for (let look = 0; look < 5; look++) {
    queue.push(...new Array(100).fill(0));
    growth.look();
  }
  expect(growth.findGrowing()).toEqual(['.systems[].queue (100, 200, 300, 400, 500)']);
});

test('frames that show too much are reported', () => {
  const sight = new SightWatch(match.world, 'blue', (key, text) => watch.report(key, text));
  sight.look([]);
  expect(watch.faults).toEqual([]);
  sight.frames.changeView('all');
  match.world.stepTick();
  sight.look([]);
  expect(watch.faults[0]?.text).toContain('blue is told of an unseen entity');
});
