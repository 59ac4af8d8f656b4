/*
 * Plays short matches on the real map and checks how the barrier acts on orders, dashes and
 * pushes. The first test lets a three-second barrier run out and follows heroes whose goals lie
 * beyond it. The second calls the enforcement directly for dashes, then lets two ticks apply it to
 * a push. Distances are measured from the blue ring's centre at (320, 320).
 */
import { expect, test } from 'vitest';
import { dist } from '#core/kernel/geometry';
import { scenario } from '#core/testing/scenario';
import { enforceFountainBarrierForUnit } from '#core/world/fountain-barrier';

test('heroes stay in their fountain until the barrier falls, and leave in that tick', () => {
  const match = scenario({ map: 'real', barrierSec: 3 });
  const { world } = match;
  // This point is about 255 units from the ring's centre, inside the inner radius of 805, so the
  // hero gets locked. The next one starts outside and stays free although the barrier is up.
  const hero = match.hero('blue', { x: 500, y: 500 });
  const late = match.hero('blue', { x: 4000, y: 4000 });
  expect([hero, late].map((unit) => world.isUnitFountainBarrierLocked(unit))).toEqual([true, false]);
  const fighter = match.hero('blue', { x: 500, y: 500 });
  match.order(hero, { type: 'Move', x: 3000, y: 3000 });
  match.order(fighter, { type: 'AttackMove', x: 3000, y: 3000 });
  const planner = match.hero('blue', { x: 500, y: 500 });
  match.order(planner, { type: 'Move', x: 600, y: 500 });
  match.order(planner, { type: 'Move', x: 3000, y: 2500, queue: true });
  match.run(2.9);
  match.order(hero, { type: 'Move', x: 3000, y: 3500, queue: true });
  // The inner radius of the ring around (320, 320) is 805, minus 50 for the hero's body.
  expect(dist(320, 320, hero.x, hero.y)).toBeLessThanOrEqual(755.001);
  expect(world.getFountainBarrierRemainingSec()).toBeCloseTo(0.1);
  // At 30 ticks a second, three ticks are the missing 0.1 seconds.
  match.ticks(3);
  expect(world.isFountainBarrierActive()).toBe(false);
  expect(world.navGrid.getDynamicObstacles()).toEqual([]);
  expect(hero.vx).toBeGreaterThan(0);
  match.run(12);
  expect(hero.y).toBe(3500);
  expect(fighter.x).toBeGreaterThan(2900);
  expect(planner.x).toBeGreaterThan(2900);
});

test('a dash that aims out of the ring ends at its edge, and so does every push', () => {
  const match = scenario({ map: 'real', barrierSec: 60 });
  const { world } = match;
  const hero = match.hero('blue', { x: 700, y: 700 });
  const hits: string[] = [];
  const dashTo = (targetX: number) =>
    world.primitives.startDash(hero, {
      targetX,
      targetY: 320,
      speed: 600,
      onWallCollide: () => hits.push('dash'),
    });
  // The target is 580 units from the centre, within the hold radius of 755, so pulling the hero
  // back from 780 leaves this dash running. The later target at x 1600 is 1280 units away and ends
  // its dash.
  dashTo(900);
  hero.x = 320 + 780;
  hero.y = 320;
  enforceFountainBarrierForUnit(world, hero);
  expect(hero.activeDash).not.toBeNull();
  dashTo(1600);
  hero.x = 320 + 780;
  enforceFountainBarrierForUnit(world, hero);
  expect(hero.activeDash).toBeNull();
  expect(hits).toEqual(['dash']);
  expect(hero.x).toBeCloseTo(320 + 755);

  // The push starts one unit short of the hold radius and covers 20 units a tick, so its first
  // tick already crosses the edge.
  hero.x = 320 + 754;
  hero.y = 320;
  hero.activeDisplace = {
    id: 1,
    sourceId: 0,
    mode: 'knockback',
    dirX: 1,
    dirY: 0,
    speed: 600,
    remainingDist: 400,
    ignoresTerrain: 'all',
    collideRadius: 0,
    hitSet: new Set(),
    onWallCollide: () => hits.push('push'),
    onUnitCollide: undefined,
    onComplete: undefined,
  };
  match.ticks(2);
  expect(hero.activeDisplace).toBeNull();
  expect(hits.at(-1)).toBe('push');
  expect(hero.x).toBeLessThanOrEqual(320 + 755.001);
});
