/*
 * Follows the fruit from plant to meal: plants grow on a timer in both zones, one hit bursts them
 * into orbs, and heroes eat these by touching them. The first test runs the timer on the real map,
 * and the others place a plant at a fixed point and have a hero attack it. Plants and orbs are
 * both fruit units, so the helpers tell them apart.
 */
import { describe, expect, test } from 'vitest';
import { dist } from '#core/kernel/geometry';
import { isSpiritFruitPlant, isSpiritFruitUnit } from '#core/lanes/pickups/spirit-fruit';
import { laneScenario } from '#core/testing/lane-scenario';
import { type Scenario, scenario } from '#core/testing/scenario';

/**
 * Matches plants as well as orbs. After a harvest the plant is dead, which leaves the orbs alone.
 */
const fruitOf = ({ world }: Scenario) => world.units.filter((unit) => unit.alive && isSpiritFruitUnit(unit));
const plantsOf = (match: Scenario) => fruitOf(match).filter(isSpiritFruitPlant);

test('a plant grows in each half of the jungle after three minutes, and again after it was harvested', () => {
  const match = laneScenario({ map: 'real', atSec: 179 });
  match.run(0.5);
  const { zones } = match.world.spiritFruit;
  expect(zones.map(({ zone }) => zone)).toEqual(['upper', 'lower']);
  for (const { nextSpawnAt } of zones) expect(nextSpawnAt >= 180 && nextSpawnAt < 240).toBe(true);
  // Reaches 240.5 s, just past the latest possible first growth.
  match.run(61);
  expect(plantsOf(match)).toHaveLength(2);
  const [upper] = plantsOf(match);
  // A single point of damage without a source is enough to harvest.
  match.world.dealDamage({ source: null, target: upper!, amount: 1, damageType: 'physical' });
  const { nextSpawnAt, activePlantId } = zones[0]!;
  expect(activePlantId).toBeNull();
  expect(nextSpawnAt - match.world.timeSec).toBeGreaterThanOrEqual(210);
  // Sets the tick counter to the due time, at 30 ticks a second, instead of simulating more than
  // 210 s.
  match.world.tick = Math.ceil(nextSpawnAt * 30);
  match.ticks(2);
  expect(plantsOf(match)).toHaveLength(2);
});

describe('a harvested plant', () => {
  const harvest = (heroX: number, itemId?: string) => {
    const match = scenario();
    const plant = match.world.spawnSpiritFruitPlant(3000, 3000);
    const hero = match.hero('blue', { x: heroX, y: 3000 });
    if (itemId) {
      hero.inventory[0] = { itemId, stacks: 1, cooldownRemaining: 0, purchasedAt: 0 };
      // Has the stats recalculated, so that the item put straight into the inventory takes effect.
      hero.dirtyStats = true;
    }
    match.world.performBasicAttack(hero, plant);
    return { match, hero, orbs: fruitOf(match) };
  };

  test('throws five fruits beyond it, or all round for somebody who stands on it', () => {
    const { orbs } = harvest(2800);
    expect(orbs).toHaveLength(5);
    for (const { x, y } of orbs) {
      expect(x).toBeGreaterThan(3000);
      expect(dist(x, y, 3000, 3000)).toBeGreaterThanOrEqual(159);
      expect(dist(x, y, 3000, 3000)).toBeLessThanOrEqual(306);
    }
    // Area damage of the attack does not affect them.
    expect(harvest(2800, 'i_tiamat').orbs).toHaveLength(5);
    // Only 3 away from the plant, the hero gives no clear direction, so orbs land on both sides.
    const sides = harvest(2997).orbs.map(({ x }) => Math.sign(x - 3000));
    expect(new Set(sides)).toEqual(new Set([1, -1]));
  });

  test('feeds any hero that walks over its fruit once that has landed, and slows it for a moment', () => {
    const { match, hero, orbs } = harvest(2800);
    const [meal, leftover] = orbs;
    const enemy = match.hero('red', { x: meal!.x, y: meal!.y, set: { hp: 100, mp: 0 } });
    hero.hp = 100;
    // The enemy stands on an orb from the start, yet eight ticks bring nothing. The ninth is the
    // first that lets it eat.
    match.ticks(8);
    expect([meal!.alive, enemy.hp]).toEqual([true, 100]);
    match.ticks(1);
    // Orbs may lie close enough to be eaten together, so the number is measured. One heals 35 + 19
    // = 54 at 1000 maximum health and restores 30 + 19 = 49 at 500 maximum mana.
    const eaten = orbs.filter(({ alive }) => !alive).length;
    expect(eaten).toBeGreaterThan(0);
    // At level 1: 3.5 % of maximum health + 12 + 7, and 6 % of maximum mana + 15 + 4.
    expect([enemy.hp, enemy.mp]).toEqual([100 + eaten * 54, eaten * 49]);
    expect(enemy.ccs[0]).toMatchObject({ key: 'spirit_fruit_slow', magnitude: 0.35 });
    expect(match.eventsOf('Heal').filter(({ targetId }) => targetId === enemy.id)).toHaveLength(eaten);
    // Takes the enemy out of reach. The attacker never touched an orb, so its health is still 100
    // when the fruit is gone.
    enemy.x = 100;
    match.run(60);
    expect([hero.hp, leftover!.alive]).toEqual([100, false]);
  });
});
