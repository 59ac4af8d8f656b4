/*
 * Takes a blow through made-up times in milliseconds and checks two things apart: how long the
 * joystick is held back, and when the next attack may be ordered. Cases differ in the line's delay
 * and jitter, in when the blow is ordered, and in what becomes of hero and enemy meanwhile.
 */
import { expect, test } from 'vitest';
import { blankUnit } from '#battle/client/entity-view';
import { blankHeroDetail } from '#battle/client/hero-hud-detail';
import { OrderedBlow } from '#client/hands/ordered-blow';
import { WireCcFlags } from '#shared/wire/wire-enums';

test('a slow line makes the joystick wait no longer, and a blow that is not reported yet counts', () => {
  const hero = { ...blankUnit(1), heroId: 'lyra' };
  const striker = { hero, self: { ...blankHeroDetail(), attackSpeed: 1 } };
  const blow = new OrderedBlow();
  blow.order(striker, blankUnit(2), { nowMs: 0, jitterMs: 0, answerDelayMs: 900 });
  // The delay of 900 ms doesn't prolong the wait, only the time in which the blow counts as
  // unreported. Until then the attack period runs from the order, so 850 ms is too early and 950
  // ms is not.
  const during = [0, 450, 850, 950].map((ms) => [blow.isAwaited(ms), blow.isReady(striker, ms)]);
  expect(during).toEqual([
    [true, false],
    [false, false],
    [false, false],
    [false, true],
  ]);
  blow.forget();
  expect(blow.isReady(striker, 450)).toBe(true);
});

test('for a blow ordered just before the hero can strike, the joystick waits until it has landed', () => {
  const striker = {
    hero: { ...blankUnit(1), heroId: 'lyra' },
    self: { ...blankHeroDetail(), attackSpeed: 1 },
  };
  const blow = new OrderedBlow();
  blow.confirm(striker, 0, 0);
  // Copied as a fixed origin for the times below, since the last confirm moves the field.
  const { readyAtMs } = blow;
  const order = (jitterMs: number) =>
    blow.order(striker, blankUnit(2), { nowMs: readyAtMs - 90, jitterMs, answerDelayMs: 0 });
  const waits = (...ms: number[]) => ms.map((after) => blow.isAwaited(readyAtMs + after));
  // On a bad line, a hero who doesn't obey would be worse than a lost blow.
  order(5000);
  // The jitter would add 10000 ms, but the wait is capped at 750 ms, counted from readiness and
  // not from the order.
  expect(waits(700, 800)).toEqual([true, false]);
  order(0);
  expect(waits(300, 450)).toEqual([true, false]);
  blow.confirm(striker, readyAtMs + 200, 0);
  expect(waits(200)).toEqual([false]);
});

const STUNNED = { ccFlags: WireCcFlags.STUN };

test.each([
  ['takes a step out of reach', {}, { x: 300 }, 300],
  ['is too far away to be hit', {}, { x: 500 }, 0],
  ['goes out of sight', {}, { visible: false }, 0],
  ['stands before a stunned hero', STUNNED, {}, 900],
  ['is out of reach of a stunned hero', STUNNED, { x: 300 }, 0],
])('for a blow at an enemy who %s, the joystick waits', (_, heroState, enemyState, waitsMs) => {
  const hero = { ...blankUnit(1), heroId: 'lyra', ...heroState };
  const striker = { hero, self: { ...blankHeroDetail(), attackRange: 200, attackSpeed: 1 } };
  const blow = new OrderedBlow();
  blow.order(striker, blankUnit(2), { nowMs: 0, jitterMs: 0, answerDelayMs: 0 });
  let lastMs = 0;
  // A stun prolongs the wait at each step, so it still holds at 900 ms. A result of 0 means that
  // the first step, at 100 ms, has already dropped the blow.
  for (let ms = 100; ms <= 900; ms += 100) {
    blow.step(striker, [{ ...blankUnit(2), ...enemyState }], ms);
    if (blow.isAwaited(ms)) lastMs = ms;
  }
  expect(lastMs).toBe(waitsMs);
});
