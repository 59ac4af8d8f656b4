/*
 * Checks that a single attack order carries through approach, fight and kill.
 */
import { expect, test } from 'vitest';
import { scenario } from '#core/testing/scenario';

test('two heroes meet and fight until one of them is dead', () => {
  const match = scenario();
  const hero = match.hero('blue', { x: 1000, y: 1000 });
  const foe = match.hero('red', { x: 2000, y: 1000 });
  expect(match.order(hero, { type: 'AttackUnit', targetId: foe.id })).toEqual({ ok: true, code: 'OK' });
  match.runUntil(() => !foe.alive, 30);
  // With a melee range of 150, the hero must walk most of the 1000 units.
  expect(hero.x).toBeGreaterThan(1700);
  expect(match.eventsOf('Kill')).toMatchObject([{ killerId: hero.id, victimId: foe.id, isFirstBlood: true }]);
});
