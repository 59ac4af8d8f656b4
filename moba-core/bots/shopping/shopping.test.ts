/*
 * Lets bots shop in a simulated match and checks their bags, their gold and the orders they gave.
 * One helper puts a hero with a given amount of gold at the fountain, and another repeats visits
 * until nothing more is bought. Between such rounds, the tests set gold, match time or the bag
 * directly to reach a later stage of the match.
 */
import { describe, expect, it } from 'vitest';
import { countCompletedItems } from '#core/bots/shopping/item-choice';
import { isShoppingWorthwhile, runShopping } from '#core/bots/shopping/shopping';
import { countHeld } from '#core/combat/unit-loadout';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import type { Unit } from '#core/model/unit';
import { type BotScenario, botScenario } from '#core/testing/bot-scenario';

function shopper(heroId: string, gold: number) {
  const match = botScenario({ map: 'real' });
  const { x, y } = match.world.map.fountain.blue;
  const role = getBotHeroProfile(heroId).primaryRole;
  const hero = match.bot('blue', { heroId, role, tier: 'hard', x, y, gold });
  match.world.rebuildSpatialHash();
  return { match, hero };
}

/** Lets the hero shop until it wants nothing more. */
function shop(match: BotScenario, hero: Unit, restricted = false): void {
  const { role, tier } = match.context(hero);
  // The counter does not advance the match time. It only supplies a last visit between -100 and
  // -41, far enough back to pass the minimum interval. Sixty visits that all buy something count
  // as an endless loop.
  for (let now = 0; now < 60; now++) {
    const { boughtAny } = runShopping(match.world, hero, role, tier, restricted, now - 100);
    if (!boughtAny) return;
  }
  throw new Error('it shops for ever');
}

describe('with all the gold of a long match', () => {
  it.each(DEFAULT_HERO_ROSTER_IDS)('%s keeps its first item beside five finished ones', (heroId) => {
    const { match, hero } = shopper(heroId, 30_000);
    shop(match, hero);
    // `countCompletedItems` makes an exception for `i_sup2` but not for `i_sup1`, so a support's
    // slot is added here.
    const supportItems = countHeld(hero, 'i_sup1');
    expect(countCompletedItems(hero) + supportItems).toBeGreaterThanOrEqual(5);
  });
});

it('begins with a first item, saves towards the next, and sells nothing that belongs to another person', () => {
  const { match, hero } = shopper('vespera', 500);
  shop(match, hero);
  const first = hero.inventory.find((held) => held)!.itemId;
  expect(first).toBe('i_doran_ring');
  expect(hero.gold).toBeGreaterThanOrEqual(0);
  hero.gold = 30_000;
  shop(match, hero, true);
  expect(match.ordersOf(hero, 'Sell')).toEqual([]);
  expect(hero.inventory.some((held) => held?.itemId === first)).toBe(true);
});

it('goes to the shop only for what it can pay, and after its last item only for elixirs', () => {
  const { match, hero } = shopper('vespera', 500);
  const { role, tier } = match.context(hero);
  // The default of 0.7 lies below the discipline of 0.75 that elixirs require, and the 0.8 used
  // further down lies above it.
  const isWorthwhile = (gold: number, economyDiscipline = 0.7) => {
    hero.gold = gold;
    return isShoppingWorthwhile(match.world, hero, role, { ...tier, economyDiscipline });
  };
  shop(match, hero);
  expect([isWorthwhile(100), isWorthwhile(1300)]).toEqual([false, true]);
  // Past 1080 s the whole plan may be bought and elixirs become possible.
  match.world.timeSec = 1500;
  hero.gold = 30_000;
  shop(match, hero);
  expect([isWorthwhile(5000), isWorthwhile(5000, 0.8)]).toEqual([false, true]);
  // An absent player's bot sells nothing to make room for a part.
  for (const held of hero.inventory) if (held) held.itemId = 'i_cloth';
  expect(isWorthwhile(1300)).toBe(true);
  // Gold and bag stay as they were, so the changed answer comes from the controller alone.
  match.seat(hero).controller = 'AI_TAKEOVER';
  expect(isWorthwhile(1300)).toBe(false);
});

it('buys one potion as a laner, after its items', () => {
  const { match, hero } = shopper('vespera', 500);
  shop(match, hero);
  // Keeps the item in slot 0 and empties the others, so that earlier potions do not count.
  hero.inventory.fill(null, 1);
  Object.assign(hero, { gold: 200, cs: 0, hp: 1 });
  shop(match, hero);
  expect(countHeld(hero, 'c_hp')).toBe(1);
});

it('drinks no potion to make room for what it cannot pay', () => {
  const { match, hero } = shopper('vespera', 5000);
  for (const itemId of ['i_doran_ring', 'i_boots', 'i_amp', 'i_sapph', 'c_hp', 'c_mp']) {
    match.world.applyUnitCommand(hero, { type: 'Buy', itemId });
  }
  hero.gold = 200;
  // With health and mana this low, full bars cannot be the reason why the potions stay in the bag.
  hero.hp = hero.mp = 1;
  shop(match, hero);
  // Drinking a potion and buying it again would have cost gold.
  expect(hero.gold).toBe(200);
});

it.each([
  ['classic_5v5', 1080],
  ['aram', 401],
])(
  'leaves the last item of a weaker bot for the late match, which richer modes reach earlier: %s',
  (modeId, lateSec) => {
    const match = botScenario({ map: 'real', modeId });
    const { x, y } = match.world.map.fountain.blue;
    const hero = match.bot('blue', { heroId: 'vespera', role: 'mid', tier: 'normal', x, y, gold: 30_000 });
    match.world.rebuildSpatialHash();
    const itemsAt = (timeSec: number) => {
      match.world.timeSec = timeSec;
      shop(match, hero);
      return countCompletedItems(hero);
    };
    // The order matters: the second call continues with the bag of the first, and a single second
    // adds the fifth item.
    expect([itemsAt(lateSec - 1), itemsAt(lateSec)]).toEqual([4, 5]);
  },
);
