/*
 * Places a few units by hand, steps the match by ticks or seconds, and reads buffs, stats and
 * health. The expected numbers follow from the aura modifiers and the heal amounts, so they must
 * change together with those.
 */
import { expect, test } from 'vitest';
import { laneMinion, laneScenario } from '#core/testing/lane-scenario';

/** Slows units down so much that they practically stand still. */
const still = { ms: 0 };
const keysOf = ({ buffs }: { buffs: { key: string }[] }) => buffs.map(({ key }) => key).sort();

test('super minions and warlords strengthen those around them, not their own kind, and only while near', () => {
  const match = laneScenario();
  const at = (x: number) => ({ x, y: 3000, base: still });
  const source = laneMinion(match, 'blue', 'super', at(3000));
  const warlord = laneMinion(match, 'blue', 'warlord', at(3100));
  const melee = laneMinion(match, 'blue', 'melee', at(3600));
  const enemy = laneMinion(match, 'red', 'melee', { ...at(3300), base: { ...still, ad: 0 } });
  const { ad, armor } = melee.stats;
  match.ticks(2);
  // The melee minion is 600 from the super minion (radius 700) and 500 from the warlord (radius
  // 560), so it holds both auras. The super minion is close to the warlord but takes no aura from
  // it.
  expect([source, warlord, melee, enemy].map(keysOf)).toEqual([
    [],
    ['super_minion_aura'],
    ['super_minion_aura', 'warlord_minion_aura'],
    [],
  ]);
  // Modifiers of several auras add up: 1 + 0.4 + 0.12 = 1.52 for damage, and 50 + 12 = 62 for
  // armor.
  expect(melee.stats.ad).toBeCloseTo(ad * 1.52);
  expect(melee.stats.armor).toBeCloseTo(armor + 62);
  warlord.alive = false;
  // Now 800 away, outside the radius of 700.
  source.x -= 200;
  match.ticks(2);
  expect(keysOf(melee)).toEqual([]);
  expect(melee.stats.ad).toBeCloseTo(ad);
});

test('a hero with the baron’s buff empowers the minions round it, each kind in its own way', () => {
  const match = laneScenario();
  const hero = match.hero('blue', { x: 3000, y: 3000 });
  const cannon = laneMinion(match, 'blue', 'cannon', { x: 3300, y: 3000 });
  const { range, maxHp } = cannon.stats;
  // Replacing the query switches the buff on and off without a baron fight.
  match.world.jungle.hasBaronBuff = (unit) => unit === hero;
  match.ticks(2);
  expect(cannon.minionData!.baronEmpowered).toBe(true);
  expect(cannon.stats.range).toBeGreaterThan(range);
  expect(cannon.stats.maxHp).toBeGreaterThan(maxHp);
  match.world.jungle.hasBaronBuff = () => false;
  match.ticks(2);
  expect([cannon.minionData!.baronEmpowered, cannon.stats.range]).toEqual([false, range]);
  expect(cannon.hp).toBeLessThanOrEqual(cannon.stats.maxHp);
});

test('a healer tends minions before heroes, the most hurt first, every 2.4 seconds', () => {
  const match = laneScenario();
  const near = (x: number) => ({ x, y: 3000, base: still });
  const healer = laneMinion(match, 'blue', 'healer', near(3000));
  const [hurt, scratched] = [3100, 3200].map((x) => laneMinion(match, 'blue', 'melee', near(x)));
  const hero = match.hero('blue', { x: 3300, y: 3400, set: { hp: 100 } });
  hurt!.hp -= 40;
  scratched!.hp -= 2;
  // The first heal comes after half a cooldown, 1.2 seconds, and gives 28: 437 becomes 465. The
  // scratched minion misses exactly 2, which is still too little to be healed.
  match.run(1.3);
  expect([hurt!.hp, scratched!.hp, hero.hp]).toEqual([477 - 12, 475, 100]);
  // The second heal would give 28 again, but only 12 are missing, so health stops at the maximum.
  // After that no minion qualifies and the hero gets 12.
  match.run(2.4);
  expect(hurt!.hp).toBe(477);
  match.run(2.5);
  expect(hero.hp).toBeCloseTo(112);
  expect(healer.minionData!.castAnimUntil).toBeGreaterThan(match.world.timeSec - 2.4);
});
