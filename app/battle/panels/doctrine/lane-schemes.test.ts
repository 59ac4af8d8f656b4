/*
 * Explores the count buttons from 2,2,2 onwards and checks each composition they lead to.
 */
import { expect, test } from 'vitest';
import { mayStepCount, stepCount } from '#app/battle/panels/doctrine/lane-schemes';
import { DOCTRINE_BASE_TYPES, validateLaneComposition } from '#core/lanes/commander/doctrine-model';

test('the count buttons reach exactly the ten compositions that a match accepts', () => {
  const reached = new Map([['2,2,2', { melee: 2, ranged: 2, mage: 2 }]]);
  // A Map also visits entries that are added during the loop, so this runs until no step leads to
  // a new composition.
  for (const wave of reached.values()) {
    expect(validateLaneComposition(wave)).toEqual({ ok: true });
    const steps = DOCTRINE_BASE_TYPES.flatMap((type) =>
      ([1, -1] as const)
        .filter((step) => mayStepCount(wave, type, step))
        .map((step) => stepCount(wave, type, step)),
    );
    for (const next of steps) reached.set(Object.values(next).join(), next);
  }
  expect(reached.size).toBe(10);
});
