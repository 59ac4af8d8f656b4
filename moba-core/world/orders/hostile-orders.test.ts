/*
 * Runs item, spell, skill and attack orders through small scenario matches and checks the returned
 * codes together with the state they leave behind. Most tests share a helper that buys one item
 * and returns a function to use it. Because OK can also mean that an order was merely held, the
 * tests on waiting look at the hero's crowd control as well as at the code.
 */
import { expect, test } from 'vitest';
import { applyCc } from '#core/combat/crowd-control-effects';
import { ORDER_WAIT_SEC } from '#core/combat/order-buffer';
import { type CcType, hasCc } from '#core/model/crowd-control';
import type { UnitCommand } from '#core/model/unit-command';
import { scenario } from '#core/testing/scenario';
import { createSpellSlot } from '#core/world/spawning/spawn-heroes';

/**
 * The item is the hero's first purchase, and use relies on it lying in slot 0. The active is aimed
 * at the hero's own position.
 */
function heroWith(itemId: string) {
  const match = scenario();
  const hero = match.hero('blue', {
    ...match.world.map.fountain.blue,
    heroId: 'lyra',
    set: { gold: 9000, hp: 100 },
  });
  expect(match.order(hero, { type: 'Buy', itemId }).code).toBe('OK');
  const use = () => match.order(hero, { type: 'UseItem', slot: 0, x: hero.x, y: hero.y }).code;
  return { match, hero, use };
}

// Two purchases are made so that one undo can succeed after the trinket was used, and another is
// left to be refused after the active.
test('an item cannot be returned after its active was used; using a trinket does not prevent that', () => {
  const { match, hero, use } = heroWith('i_redemption');
  expect(match.order(hero, { type: 'Buy', itemId: 'i_long' }).code).toBe('OK');
  expect(match.order(hero, { type: 'UseItem', slot: 12, x: hero.x, y: hero.y }).code).toBe('OK');
  expect(match.order(hero, { type: 'Undo' }).code).toBe('OK');
  expect(use()).toBe('OK');
  expect(match.order(hero, { type: 'Undo' }).code).toBe('E_UNDO_EMPTY');
});

// The stun lasts 2 seconds, longer than an order may wait, so the last row is refused instead of
// held.
test.each<[string, CcType, string]>([
  ['i_redemption', 'stun', 'OK'],
  ['i_redemption', 'fear', 'OK'],
  ['c_hp', 'polymorph', 'OK'],
  ['i_youmuu', 'polymorph', 'OK'],
  ['i_youmuu', 'stun', 'E_STATE'],
])('%s under %s: %s', (itemId, type, code) => {
  const { hero, use } = heroWith(itemId);
  applyCc(hero, { type, duration: 2 }, 0);
  expect(use()).toBe(code);
});

test('an item used at the very end of crowd control waits for it', () => {
  const { match, hero, use } = heroWith('i_qiankun');
  // The duration is exactly the longest wait, which still counts as soon enough because the
  // comparison includes equality.
  applyCc(hero, { type: 'stun', duration: ORDER_WAIT_SEC }, 0);
  expect(use()).toBe('OK');
  // The order was accepted but only held, so the effect must not show until the match has run on.
  expect(hasCc(hero, 'stasis')).toBe(false);
  match.run(0.4);
  expect(hasCc(hero, 'stasis')).toBe(true);
});

test('the stasis active breaks a cast instead of waiting for it', () => {
  const { match, hero, use } = heroWith('i_qiankun');
  hero.skills!.E.rank = 1;
  match.order(hero, { type: 'Cast', slot: 2, targetKind: 'point', x: hero.x + 300, y: hero.y });
  expect(hero.castState).not.toBeNull();
  use();
  // No time passes between use and this check, so an order that was held would leave the list
  // empty.
  expect(hero.ccs.map(({ type }) => type)).toEqual(['stasis']);
});

test('a hero that is knocked back may smite and break free; no smite or blow strikes a crystal', () => {
  const { match, hero, use } = heroWith('i_qss');
  const monster = match.place('monster', 'neutral', { x: hero.x + 200, y: hero.y });
  const crystal = match.world.spawnSpiritCrystal(hero.x, hero.y + 300);
  hero.spells = [createSpellSlot('s_smite'), createSpellSlot('s_flash')];
  match.ticks(3);
  // The cooldown is cleared by hand so that a refusal can only come from the target.
  hero.spells[0]!.cooldownRemaining = 0;
  const smite = (targetId: number) =>
    match.order(hero, { type: 'Cast', slot: 4, targetKind: 'unit', targetId }).code;
  expect(smite(crystal.id)).toBe('E_NO_TARGET');
  match.world.dealDamage({ source: hero, target: crystal, amount: 50, damageType: 'magical' });
  expect(crystal.alive).toBe(true);

  // An empty object is enough to mark the hero as displaced; the type assertion stands in for its
  // fields.
  hero.activeDisplace = {} as NonNullable<typeof hero.activeDisplace>;
  smite(monster.id);
  expect(monster.hp).toBeLessThan(monster.stats.maxHp);
  expect(use()).toBe('OK');
});

// Each row builds its command from the id of the hidden unit, so the same order can be tried on a
// hero and on a monster.
test.each<[string, (targetId: number) => UnitCommand]>([
  ['an attack', (targetId) => ({ type: 'AttackUnit', targetId })],
  ['a skill at a unit', (targetId) => ({ type: 'Cast', slot: 0, targetKind: 'unit', targetId })],
  ['a skill at the ground', (targetId) => ({ type: 'Cast', slot: 2, targetKind: 'unit', targetId })],
  ['a spell', (targetId) => ({ type: 'Cast', slot: 4, targetKind: 'unit', targetId })],
  ['the trinket', (targetId) => ({ type: 'UseItem', slot: 12, targetId })],
])('%s at a hidden unit is refused and tells nothing about it', (_, order) => {
  const match = scenario({ fog: true });
  const hero = match.hero('blue', { x: 1000, y: 1000, heroId: 'lyra' });
  const far = { x: 5000, y: 5000 };
  // Slots 0 and 2 are the skills Q and E, which need a rank to get past the check for learned
  // skills.
  hero.skills!.Q.rank = hero.skills!.E.rank = 1;
  match.ticks(3);
  for (const { id } of [match.hero('red', far), match.place('monster', 'neutral', far)]) {
    expect(match.world.applyCommand(hero.playerId!, order(id)).code).toBe('E_NOT_VISIBLE');
  }
  // Running on for a second shows that no refused order was kept and carried out later.
  expect(match.run(1).eventsOf('Cast')).toEqual([]);
});
