/*
 * Checks how buffs are created, refreshed and split into stacks, partly on a bare unit and partly
 * in a running match with potions.
 */
import { expect, test } from 'vitest';
import { applyBuff, modifiersPerStack } from '#core/content/buffs/apply-buff';
import type { BuffRequest } from '#core/model/buffs';
import { makeUnit } from '#core/testing/fixtures';
import { scenario } from '#core/testing/scenario';

const haste: BuffRequest = { key: 'haste', sourceId: 7, now: 10, duration: 3, modifiers: { msPct: 0.1 } };

test('a refresh prolongs, never shortens, and keeps the first source', () => {
  const unit = makeUnit();
  applyBuff(unit, haste);
  // Moves the expiry from 13 to 14. The next refresh would end at 12 and therefore changes
  // nothing.
  applyBuff(unit, { ...haste, now: 11, sourceId: 8 });
  applyBuff(unit, { ...haste, now: 11, duration: 1 });
  expect(unit.buffs).toMatchObject([{ key: 'haste', sourceId: 7, appliedAt: 10, expireAt: 14, stacks: 1 }]);
  // A missing duration means the buff never runs out, and the finite refresh after it cannot bring
  // the end back.
  applyBuff(unit, { ...haste, duration: undefined });
  applyBuff(unit, haste);
  expect(unit.buffs[0]?.expireAt).toBe(Number.POSITIVE_INFINITY);
});

test('only what stats depend on marks them', () => {
  const unit = makeUnit();
  applyBuff(unit, { ...haste, grievousWounds: 0.4 });
  // The rows act on the same buff one after another, so their order matters: the fourth is a
  // change just because the third added ms. A limit of 1 blocks the sixth, and the last reaches 2
  // stacks.
  const refreshes: [Partial<BuffRequest>, boolean][] = [
    [{ now: 12, modifiers: { msPct: 0.1 }, grievousWounds: 0.3 }, false],
    [{ cleansableSpellDebuff: true }, false],
    [{ modifiers: { msPct: 0.1, ms: 5 } }, true],
    [{ modifiers: { msPct: 0.1 } }, true],
    [{ ghosted: true }, true],
    [{ addStacks: 1, maxStacks: 1 }, false],
    [{ addStacks: 1, maxStacks: 4 }, true],
  ];
  for (const [change, isMarked] of refreshes) {
    // Cleared before each refresh, because creating the buff has already set it.
    unit.dirtyStats = false;
    applyBuff(unit, { ...haste, ...change });
    expect(unit.dirtyStats, JSON.stringify(change)).toBe(isMarked);
  }
  expect(unit.buffs[0]).toMatchObject({ grievousWounds: 0.4, stacks: 2 });
});

test('two health pills overlap without healing twice', () => {
  const match = scenario();
  const hero = match.hero('blue', { gold: 1000, set: { hp: 100 } });
  for (let i = 0; i < 2; i++)
    hero.inventory[i] = { itemId: 'c_hp', stacks: 1, cooldownRemaining: 0, purchasedAt: 0 };
  match.order(hero, { type: 'UseItem', slot: 0 });
  match.run(5);
  match.order(hero, { type: 'UseItem', slot: 1 });
  match.run(20);
  // Healing lasts twenty seconds: five from the first potion and fifteen from the second.
  expect(hero.hp).toBeCloseTo(100 + 20 * 8);
  expect(hero.inventory).toEqual([null, null, null, null, null, null]);
});

test('a total bonus is spread over the stacks of its buff', () => {
  // Two stacks of 0.15 add up to 0.3, and 1.1 × 1.1 gives 1.21. The damage multiplier counts once
  // per buff and is not split.
  const perStack = modifiersPerStack({ msPct: 0.3, msMult: 1.21, outgoingDamageMult: 1.2 }, 2);
  expect(perStack).toMatchObject({ msPct: 0.15, outgoingDamageMult: 1.2 });
  expect(perStack.msMult).toBeCloseTo(1.1);
});
