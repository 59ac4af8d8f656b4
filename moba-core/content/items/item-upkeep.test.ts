/*
 * Checks the timed item effects by letting a scenario's clock run, mostly instead of calling the
 * upkeep code directly. `holding` places a blue hero with prepared inventory entries and runs one
 * tick, so stats and the first upkeep are done before a test begins. The tests then change health,
 * positions or timestamps by hand and run just long enough to land on one side of a limit.
 */
import { expect, test } from 'vitest';
import { popSpellShield } from '#core/combat/crowd-control-effects';
import { advanceSupportQuest } from '#core/content/items/support-quest';
import { hasCc } from '#core/model/crowd-control';
import type { InventoryItem } from '#core/model/items';
import type { Unit } from '#core/model/unit';
import { PLAIN_STATS } from '#core/testing/fixtures';
import { type Scenario, type ScenarioHeroOptions, scenario } from '#core/testing/scenario';

/**
 * Each entry overrides the defaults, so a test can start an item in the middle of its quest or
 * recharge.
 */
function holding(match: Scenario, items: Partial<InventoryItem>[], options: ScenarioHeroOptions = {}): Unit {
  const hero = match.hero('blue', { gold: 0, ...options });
  items.forEach((set, slot) => {
    hero.inventory[slot] = { itemId: '', stacks: 1, cooldownRemaining: 0, purchasedAt: 0, ...set };
  });
  // Marking the stats dirty lets the following tick recalculate them with the new items.
  hero.dirtyStats = true;
  match.ticks(1);
  return hero;
}

test('the spell shield returns after it broke, and after a death that took it', () => {
  const match = scenario();
  const hero = holding(match, [{ itemId: 'i_banshee' }]);
  expect(hasCc(hero, 'spell_shield')).toBe(true);
  popSpellShield(hero);
  const cooldown = hero.spellShieldCooldown;
  // The two runs enclose the end of the cooldown: 0.2 seconds before it there is no shield, 0.1
  // seconds after it the shield is back.
  match.run(cooldown - 0.2);
  expect(hasCc(hero, 'spell_shield')).toBe(false);
  match.run(0.3);
  expect(hasCc(hero, 'spell_shield')).toBe(true);

  match.world.dealDamage({ source: null, target: hero, amount: 1e6, damageType: 'true' });
  expect(hasCc(hero, 'spell_shield')).toBe(false);
  // Two ticks after the revival let the upkeep see a living hero whose cooldown is zero.
  match.runUntil(() => hero.alive, 60).ticks(2);
  expect(hasCc(hero, 'spell_shield')).toBe(true);
});

test('the support item earns, gains charges and grows into its finished form', () => {
  const match = scenario();
  // Income of 0.3 a second brings 399 to 399.9 after three seconds and to 400.2 after four, which
  // finishes the item.
  const hero = holding(match, [{ itemId: 'i_sup1', charges: 0, chargeTimer: 0, questGold: 399 }]);
  const item = hero.inventory[0]!;
  match.run(3);
  expect(hero.gold).toBeCloseTo(0.9);
  expect(item).toMatchObject({ itemId: 'i_sup1', maxCharges: 3 });
  match.run(1);
  expect(item).toMatchObject({ itemId: 'i_sup2' });
  expect(item.questGold).toBeCloseTo(400.2);
  match.run(57);
  // `charges` belongs to the item itself and is separate from `supExecCharges`, which pays for
  // executions.
  expect(item).toMatchObject({ charges: 1, maxCharges: 4 });
  // In the base, all charges are restored at once.
  Object.assign(hero, { x: 500, y: 500 });
  match.ticks(1);
  expect(item).toMatchObject({ charges: 4, chargeTimer: 0 });
});

test('exactly 400 quest gold make the finished item', () => {
  const match = scenario();
  const hero = holding(match, [{ itemId: 'i_sup1', questGold: 0 }]);
  const item = hero.inventory[0]!;
  advanceSupportQuest(hero, item, 400);
  expect(item).toMatchObject({ itemId: 'i_sup2', questGold: 400 });
});

test('walking charges the thunder effect, a blink does not', () => {
  const match = scenario();
  const hero = holding(match, [{ itemId: 'i_shiv' }]);
  // A step of 600 is just long enough to count as a blink. The next one, 240, counts as walking
  // and gives 240 / 24 = 10.
  hero.x += 600;
  match.ticks(1);
  expect(hero.energizeStacks).toBe(0);
  hero.x += 240;
  match.ticks(1);
  expect(hero.energizeStacks).toBeCloseTo(10);
});

test('a fortified hero counts its enemies anew every second', () => {
  const match = scenario();
  const hero = holding(match, [{ itemId: 'i_gargoyle' }]);
  const foes = [1, 2, 3].map(() => match.hero('red', { x: 3600 }));
  const stacks = () => hero.buffs.find((buff) => buff.key === 'i_gargoyle_fortify')?.stacks;
  match.run(1);
  expect(stacks()).toBe(3);
  // The stack count must fall from 3 to 1, so it has to be replaced and not added to.
  for (const foe of foes.slice(1)) foe.x = 5000;
  match.run(1);
  expect(stacks()).toBe(1);
  foes[0]!.x = 5000;
  // Without enemies the buff is no longer renewed and runs out after 1.5 seconds at most.
  match.run(3);
  expect(stacks()).toBeUndefined();
});

test('the burning aura hurts monsters more and ignores allies', () => {
  const match = scenario();
  // Both items burn on their own, but together just the stronger one, `i_sun`, may appear in the
  // events.
  const hero = holding(match, [{ itemId: 'i_sun' }, { itemId: 'i_bami' }]);
  const ally = match.hero('blue');
  const target = { name: 'target', x: 3100, y: 3000, baseStats: PLAIN_STATS };
  const minion = match.world.spawnLabTarget({ ...target, kind: 'minion', team: 'red' });
  const monster = match.world.spawnLabTarget({ ...target, kind: 'monster', team: 'neutral' });
  match.run(1);
  const burn = 20 + 0.01 * (hero.stats.maxHp - hero.stats.baseHp);
  const burns = match.eventsOf('Damage').map((event) => [event.targetId, event.causeId, event.rawAmount]);
  expect(burns).toEqual([
    [minion.id, 'i_sun', burn],
    [monster.id, 'i_sun', 1.5 * burn],
  ]);
  expect(ally.hp).toBe(ally.stats.maxHp);
});

test('the mountain item heals only heroes who have not fought with another one for a while', () => {
  const match = scenario();
  const hero = holding(match, [{ itemId: 'i_wm' }]);
  const healPerSec = () => {
    hero.hp = 100;
    match.run(1);
    return Math.round(((hero.hp - 100) / hero.stats.maxHp) * 100);
  };
  // 2% is the rate below 2500 maximum health. From there on it would be 4%.
  expect(healPerSec()).toBe(2);
  hero.lastHeroDamageTakenAt = match.world.timeSec;
  expect(healPerSec()).toBe(0);
});
