/*
 * Checks at explicit times how long an ordered attack holds back the joystick and when the next
 * attack counts as ready.
 */
import { expect, test } from 'vitest';
import { blankUnit } from '#battle/client/entity-view';
import { blankHeroDetail } from '#battle/client/hero-hud-detail';
import { OrderedBlow } from '#client/touch-hud/targeting/ordered-blow';

test('a slow line makes the joystick wait no longer, and a blow that is not reported yet counts', () => {
  const hero = { ...blankUnit(1), heroId: 'lyra' };
  const striker = { hero, self: { ...blankHeroDetail(), attackSpeed: 1 } };
  const blow = new OrderedBlow();
  blow.order(striker, blankUnit(2), { nowMs: 0, jitterMs: 0, answerDelayMs: 900 });
  // At 450 ms the wait is over although the answer takes 900 ms. The next blow is ready at 950,
  // not at 850.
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
