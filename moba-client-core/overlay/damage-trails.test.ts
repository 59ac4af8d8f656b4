/*
 * Steps damage trails through time by hand, without drawing, to check when they hold, drain, end
 * and are forgotten.
 */
import { expect, it } from 'vitest';
import { DamageTrails } from '#client/overlay/damage-trails';

const FRAME = 0.01;

it('keeps showing the health before two quick hits, then lets it run down', () => {
  const trails = new DamageTrails();
  const unit = { id: 1, hp: 1000, maxHp: 1000 };
  const after = (seconds: number): number => {
    // The tiny margin keeps rounding errors in `t` from adding a step.
    for (let t = 0; t < seconds - 1e-9; t += FRAME) trails.update(unit, FRAME);
    return Math.round(trails.get(1)?.delayedHp ?? -1);
  };
  expect(after(0.1)).toBe(1000);
  unit.hp = 800;
  expect(after(0.1)).toBe(1000);
  unit.hp = 700;
  // The second hit does not renew the hold: 0.13 of its 0.14 seconds have passed.
  expect(after(0.03)).toBe(1000);
  expect(after(0.12)).toBeLessThan(1000);
  expect(after(0.3)).toBe(700);
  unit.hp = 500;
  after(0.02);
  unit.hp = 1000;
  expect(after(0.01)).toBe(1000);
});

it('forgets whoever had no bar in a frame', () => {
  const trails = new DamageTrails();
  trails.update({ id: 1, hp: 900, maxHp: 1000 }, FRAME);
  trails.forgetUnseen();
  expect(trails.get(1)).toBeDefined();
  trails.forgetUnseen();
  expect(trails.get(1)).toBeUndefined();
});
