/*
 * Checks `spaceTexts` with five texts in one place and a sixth beside them.
 */
import { expect, it } from 'vitest';
import { FloatingTextSlot } from '#client/overlay/floating-texts';
import { spaceTexts, type TextBox } from '#client/overlay/text-spacing';

function box(age: number, x = 100): TextBox {
  return {
    slot: Object.assign(new FloatingTextSlot(), { active: true, age }),
    x,
    y: 200,
    width: 40,
    height: 20,
  };
}

it('stacks texts of one place, the newest lowest, and drops those that would rise too far', () => {
  const aside = box(0.9, 150);
  // Each older text ends up one line of 20 pixels higher. The one aged 0.5 would need 80, more
  // than three lines, and is dropped.
  const pile = [0.3, 0.1, 0.5, 0.2, 0.4].map((age) => box(age));
  spaceTexts([...pile, aside], 6);
  const shown = pile.filter(({ slot }) => slot.active).map(({ slot, y }) => [slot.age, y]);
  expect(shown).toEqual([
    [0.3, 160],
    [0.1, 200],
    [0.2, 180],
    [0.4, 140],
  ]);
  expect([aside.y, aside.slot.pushedUp]).toEqual([200, 0]);
});
