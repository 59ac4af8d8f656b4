/*
 * Checks the fountain on the real map through whole simulated ticks: healing by place, resource
 * and mode, then the order in which the laser picks its targets. Positions are given as offsets
 * from the blue fountain, so each case turns on distance alone.
 */
import { expect, test } from 'vitest';
import { laneScenario } from '#core/testing/lane-scenario';

const fountainOf = (options: Parameters<typeof laneScenario>[0] = {}) => {
  const match = laneScenario({ map: 'real', structures: true, modeId: 'classic_1v1', ...options });
  return { match, fountain: match.world.map.fountain.blue };
};

test('a hero at home gets a tenth of its health and more of its mana every second', () => {
  const { match, fountain } = fountainOf();
  const hurt = { hp: 100, mp: 0 };
  const hero = match.hero('blue', { x: fountain.x + 990, y: fountain.y, set: hurt });
  // Stands in the fountain but does not use mana, so just its health may rise.
  const energetic = match.hero('blue', { ...fountain, set: { ...hurt, resourceType: 'none' } });
  // The pair at 990 and 1050 brackets the edge of the healing radius.
  const away = match.hero('blue', { x: fountain.x + 1050, y: fountain.y, set: hurt });
  match.run(1);
  expect([hero, energetic, away].map(({ hp, mp }) => [Math.round(hp), Math.round(mp)])).toEqual([
    [204, 62],
    [204, 0],
    [100, 0],
  ]);
  const bridge = fountainOf({ modeId: 'aram' });
  const onBridge = bridge.match.hero('blue', { ...bridge.fountain, set: hurt });
  bridge.match.run(1);
  expect(onBridge.hp).toBe(100);
});

test('the laser burns intruders one after the other: who came first, then who stands nearest', () => {
  const { match, fountain } = fountainOf();
  const { structures } = match.world;
  const intruder = (dx: number, hp = 1500) =>
    match.hero('red', { x: fountain.x + dx, y: fountain.y, base: { hp }, set: { hp } });
  const [far, near] = [intruder(900), intruder(600)];
  const outside = intruder(1136);
  match.ticks(1);
  expect(structures.getFountainTargetId('blue')).toBe(near.id);
  expect(near.hp).toBe(500);
  // Now nearer than `far`, but it entered later, so `far` must still come first.
  outside.x -= 800;
  match.run(0.5);
  expect([near.alive, structures.getFountainTargetId('blue')]).toEqual([false, null]);
  match.ticks(1);
  expect(structures.getFountainTargetId('blue')).toBe(far.id);
  // The new target is chosen at once but not yet hit, because the pause since the last hit also
  // applies to it.
  expect(far.hp).toBe(1500);
  far.x += 2000;
  match.run(0.6);
  expect(outside.hp).toBe(500);
  expect(match.eventsOf('Kill')).toMatchObject([{ victimId: near.id, killerId: null }]);
});
