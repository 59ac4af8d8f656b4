/*
 * Tests item actives inside a simulated match, from the refusal codes to the effects on heroes and
 * wards. `armed` puts items into a hero's slots and brings its stats up to date. A test then uses
 * a slot either through a `UseItem` order or by calling `useItemActive` with a shop context. Most
 * of them check the returned code together with what the use changed, such as cooldown, charges or
 * hit points.
 */
import { expect, test } from 'vitest';
import { applyCc } from '#core/combat/crowd-control-effects';
import { enterReviveStasis } from '#core/combat/revive';
import { useItemActive } from '#core/content/items/use-active';
import { hasCc } from '#core/model/crowd-control';
import type { InventoryItem } from '#core/model/items';
import type { Unit } from '#core/model/unit';
import { type Scenario, type ScenarioHeroOptions, scenario } from '#core/testing/scenario';

/**
 * One ready item; fields in `set` override these defaults.
 */
function item(itemId: string, set: Partial<InventoryItem> = {}): InventoryItem {
  return { itemId, stacks: 1, cooldownRemaining: 0, purchasedAt: 0, ...set };
}

/** A hero with the items and its stats up to date. */
function armed(match: Scenario, items: string[], options: ScenarioHeroOptions = {}): Unit {
  const hero = match.hero('blue', options);
  items.forEach((id, slot) => {
    hero.inventory[slot] = item(id);
  });
  // The items bypass the shop, so the stats must be marked stale and recomputed by a tick before
  // `maxHp` can be read.
  hero.dirtyStats = true;
  match.ticks(1);
  hero.hp = hero.stats.maxHp;
  return hero;
}

const use = (match: Scenario, hero: Unit, slot = 0, target = {}) =>
  match.order(hero, { type: 'UseItem', slot, ...target }).code;

// Columns are the title, the item, the crowd control put on its user (null for none) and the
// expected code.
test.each<[string, string, Parameters<typeof applyCc>[1]['type'] | null, string]>([
  ['a stunned hero breaks free', 'i_qss', 'stun', 'OK'],
  ['a suppressed hero breaks free', 'i_msci', 'suppression', 'OK'],
  ['a stunned hero calls the light', 'i_redemption', 'stun', 'OK'],
  ['a suppressed hero does not', 'i_redemption', 'suppression', 'E_STATE'],
  ['a stunned hero does not reach for its locket', 'i_locket', 'stun', 'E_STATE'],
  ['a silenced hero does', 'i_locket', 'silence', 'OK'],
  ['a rooted hero does not surge', 'i_protobelt', 'root', 'E_STATE'],
  ['an item without an active has none', 'i_bf', null, 'E_BAD_ARG'],
])('%s', (_name, itemId, cc, code) => {
  const match = scenario();
  const hero = armed(match, [itemId]);
  if (cc) applyCc(hero, { type: cc, duration: 3, sourceId: 0 }, match.world.timeSec);
  expect(useItemActive(hero, 0, match.world.buildShopCtx()).code).toBe(code);
  // A successful use must start the cooldown, and a refused one must leave it at zero.
  expect(hero.inventory[0]!.cooldownRemaining > 0).toBe(code === 'OK');
});

test('a flask is not lost on an ally who is just being revived', () => {
  const match = scenario();
  const hero = armed(match, ['i_mikael']);
  const ally = match.hero('blue');
  enterReviveStasis(ally, 4, 500, 0, 'revive', match.world.timeSec);
  // The refusal comes from the ally's state, and the flask stays ready for the next attempt.
  expect(use(match, hero, 0, { targetId: ally.id })).toBe('E_NO_TARGET');
  expect(hero.inventory[0]!.cooldownRemaining).toBe(0);
  // Being untargetable does not keep the hero from using the flask without naming a target.
  applyCc(hero, { type: 'untargetable', duration: 3, sourceId: hero.id }, match.world.timeSec);
  expect(use(match, hero)).toBe('OK');
});

test('slots without an item, running cooldowns and the dead are refused', () => {
  const match = scenario();
  const hero = armed(match, ['i_locket']);
  const ctx = match.world.buildShopCtx();
  // Slot 1 is empty, and the other values are no index of the inventory.
  for (const slot of [1, 7, -1, 0.5]) expect(useItemActive(hero, slot, ctx).code).toBe('E_NOT_OWNED');
  // A remainder of 0.06 seconds still blocks, while 0.05 already counts as ready in the last step
  // of this test.
  hero.inventory[0]!.cooldownRemaining = 0.06;
  expect(useItemActive(hero, 0, ctx).code).toBe('E_COOLDOWN');
  hero.inventory[0]!.cooldownRemaining = 0.05;
  // With the cooldown out of the way, only death can cause the refusal.
  hero.alive = false;
  expect(useItemActive(hero, 0, ctx).code).toBe('E_DEAD');
  hero.alive = true;
  expect(useItemActive(hero, 0, ctx).code).toBe('OK');
});

test('a second item of the same kind gives no second use', () => {
  const match = scenario();
  const hero = armed(match, ['i_locket', 'i_locket']);
  expect(use(match, hero)).toBe('OK');
  // The first use also put the copy in slot 1 on cooldown, because both actives belong to one
  // group.
  expect(useItemActive(hero, 1, match.world.buildShopCtx()).code).toBe('E_COOLDOWN');
});

test('light called by a dead hero heals the living and burns enemy heroes', () => {
  const match = scenario();
  const caller = armed(match, ['i_redemption'], { x: 1000, y: 1000 });
  const ally = match.hero('blue', { x: 4000, y: 1000, set: { hp: 100 } });
  const foe = match.hero('red', { x: 4200, y: 1000 });
  caller.alive = false;
  // Keeps the caller dead well beyond the 2.6 seconds that are played here.
  caller.respawnAt = 1000;
  expect(use(match, caller, 0, { x: 4100, y: 1000 })).toBe('OK');
  match.run(2.4);
  // Nothing may happen 2.4 seconds after the call; the light has to land within the next 0.2.
  expect([ally.hp, foe.hp]).toEqual([100, foe.stats.maxHp]);
  match.run(0.2);
  // The bearer of the lantern heals 10 % more.
  expect(ally.hp).toBeCloseTo(100 + 1.1 * (200 + 15 * caller.level));
  expect(foe.hp).toBeCloseTo(0.9 * foe.stats.maxHp);
  // The caller stands 3100 units from the light and must be left out of it.
  expect(caller.hp).toBe(caller.stats.maxHp);
});

test('the drain needs an enemy hero in sight and reach, and feeds its user', () => {
  const match = scenario();
  const hero = armed(match, ['i_botrk'], { x: 1000, y: 1000 });
  // At 671 units the foe is one too far away; the step to 670 further down brings it into reach.
  const foe = match.hero('red', { x: 1000 + 600 + 35 + 36, y: 1000 });
  match.ticks(1);
  const ctx = match.world.buildShopCtx();
  hero.hp = 500;
  expect(useItemActive(hero, 0, ctx).code).toBe('E_NO_TARGET');
  expect(useItemActive(hero, 0, ctx, { targetId: hero.id }).code).toBe('E_NO_TARGET');
  expect(useItemActive(hero, 0, ctx, { targetId: foe.id }).code).toBe('E_OUT_OF_RANGE');
  foe.x--;
  // Only visibility differs from `ctx`, so the same target at the same distance fails for this
  // reason alone.
  const blind = { ...ctx, isTargetVisible: () => false };
  expect(useItemActive(hero, 0, blind, { targetId: foe.id }).code).toBe('E_NOT_VISIBLE');
  expect(useItemActive(hero, 0, ctx, { targetId: foe.id }).code).toBe('OK');
  const drained = foe.stats.maxHp - foe.hp;
  expect(drained).toBeGreaterThan(90);
  // The hero starts at 500 so that there is room to heal by the full damage dealt.
  expect(hero.hp).toBeCloseTo(500 + drained);
  expect(hasCc(foe, 'slow')).toBe(true);
});

test('a dash covers its full distance, hits what lay ahead of its start and ends a recall', () => {
  const match = scenario();
  const hero = armed(match, ['i_protobelt'], { x: 1000, y: 1000 });
  const ahead = match.hero('red', { x: 1900, y: 1000 });
  const passed = match.hero('red', { x: 1150, y: 1000 });
  // Lies 500 units to the side of the dash and must stay unhurt.
  const beside = match.hero('red', { x: 1300, y: 1500 });
  match.order(hero, { type: 'Recall' });
  // The point is only 50 units away, yet the hero must travel about 300, so it gives the direction
  // and not the distance.
  expect(use(match, hero, 0, { x: 1050, y: 1000 })).toBe('OK');
  expect(hero.channelState).toBeNull();
  match.run(0.5);
  // Dashes stop within ten units of their destination.
  expect(hero.x).toBeGreaterThanOrEqual(1290);
  expect([ahead, passed, beside].map((unit) => unit.hp < unit.stats.maxHp)).toEqual([true, true, false]);
});

test('stasis ends what the hero was doing and keeps it from harm', () => {
  const match = scenario();
  const hero = armed(match, ['i_qiankun']);
  const reasons: string[] = [];
  hero.channelState = { kind: 'ability', startTime: 0, endTime: 99, onInterrupt: (why) => reasons.push(why) };
  expect(use(match, hero)).toBe('OK');
  // The interrupted channel must hear of it exactly once.
  expect(reasons).toEqual(['cancel']);
  expect(hasCc(hero, 'stasis')).toBe(true);
  // Long enough for the stasis to run out by itself.
  match.run(2.6);
  expect(hasCc(hero, 'stasis')).toBe(false);
});

test('wards cost a charge or one of the stack, and only when they stand', () => {
  const match = scenario();
  const hero = armed(match, ['c_vward'], { x: 1000, y: 1000 });
  expect(hero.trinket).toMatchObject({ itemId: 't_yellow', charges: 2 });
  // The point is 651 units away and refused, while the next one at 600 is fine.
  expect(use(match, hero, 12, { x: 1651, y: 1000 })).toBe('E_OUT_OF_RANGE');
  expect(use(match, hero, 12, { x: 1600, y: 1000 })).toBe('OK');
  expect(hero.trinket).toMatchObject({ charges: 1, cooldownRemaining: 0.5 });
  // The second charge is there, but the half second after the last ward still blocks it.
  expect(use(match, hero, 12, { x: 1600, y: 1100 })).toBe('E_COOLDOWN');
  hero.channelState = { kind: 'recall', startTime: 0, endTime: 99 };
  // The ward in the inventory is not held up by the trinket's cooldown. It was the only one of its
  // stack, so its slot becomes empty, and placing it ends the recall.
  expect(useItemActive(hero, 0, match.world.buildShopCtx(), { x: 1300, y: 1300 }).code).toBe('OK');
  expect([hero.inventory[0], hero.channelState]).toEqual([null, null]);
  match.ticks(1);
  // Four attempts leave two wards, as the refused ones must not raise an event.
  expect(match.eventsOf('WardPlace').map((ward) => ward.wardKind)).toEqual(['stealth', 'control']);
});

test('potions for mana are of no use to others', () => {
  const match = scenario();
  const hero = armed(match, ['c_mp'], { set: { resourceType: 'energy' } });
  expect(use(match, hero)).toBe('E_BAD_ARG');
  // A refused potion must not be used up.
  expect(hero.inventory[0]?.stacks).toBe(1);
});
