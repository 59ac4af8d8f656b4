/*
 * Checks the special attacks of the large camp monsters, the opening frenzy of the toad and the
 * behavior of the river crab. `duel` leaves one monster alone with a hero, so that the damage
 * events can be assigned without doubt. Many tests check just before and just after an expected
 * moment, which pins down the timing without relying on a single tick.
 */
import { describe, expect, test } from 'vitest';
import { applyCc } from '#core/combat/crowd-control-effects';
import type { JungleCampType } from '#core/jungle/camp/camps';
import { dist } from '#core/kernel/geometry';
import { hasCc } from '#core/model/crowd-control';
import { hurt, jungleScenario, placeCamp } from '#core/testing/jungle-scenario';

const CAMP = { x: 3000, y: 3000 };
const TOUGH = { hp: 100_000 };

/** The large monster of a camp alone, next to a hero. */
function duel(type: JungleCampType, atSec: number, distance = 220) {
  const match = jungleScenario({ atSec });
  const [monster, ...others] = placeCamp(match, type, CAMP);
  // The other members stay in the match but count as dead, so they neither fight nor get roused.
  for (const other of others) other.alive = false;
  const hero = match.hero('red', { x: CAMP.x + distance, y: CAMP.y, base: TOUGH });
  const data = monster!.monsterData!;
  // Evaluated anew on each call, so it includes the hits that have landed since the last one.
  const specials = () =>
    match.eventsOf('Damage').filter((hit) => hit.targetId === hero.id && !hit.isAutoAttack);
  return { match, monster: monster!, hero, data, specials };
}

describe('the special attack', () => {
  // Columns: camp, time of impact, wait, delay, damage, slow. At 300 s, five minutes, red deals 55
  // + 2.5 * 5 = 67.5. At 3600 s the same growth would give 205, so the expected 95 shows an upper
  // limit.
  test.each([
    ['red', 300, 7, 0.65, 55 + 2.5 * 5, 0.2],
    ['red', 3600, 7, 0.65, 95, 0.2],
    ['blue', 300, 7, 0.65, 50 + 2.5 * 5, 0],
    ['golem', 300, 6, 0.7, 42 + 2 * 5, 0.25],
    ['wolf', 300, 6, 0.55, 36 + 1.8 * 5, 0.18],
  ] as const)(
    'of the %s camp at %d s comes after %d s and lands %d s later',
    (type, atSec, wait, delay, damage, slow) => {
      // The match starts early by wait and delay, so that the blow lands at `atSec`: for red at
      // 300 s it starts at 292.35 s.
      const { match, monster, hero, specials } = duel(type, atSec - wait - delay);
      hurt(match, hero, monster);
      // The checks lie 0.1 s before and 0.1 s after the expected impact.
      match.run(wait + delay - 0.1);
      expect(specials()).toEqual([]);
      match.run(0.2);
      expect(specials()).toHaveLength(1);
      expect(Math.abs(specials()[0]!.amount - damage)).toBeLessThan(1);
      expect(hero.ccs.find(({ type }) => type === 'slow')?.magnitude ?? 0).toBe(slow);
      match.run(5);
      expect(specials()).toHaveLength(1);
    },
  );

  test('waits while the monster is stunned or its target is too far away, and no reset shortens its cooldown', () => {
    // At 900 away, with the monster rooted, the target stays out of reach and the attack cannot be
    // used.
    const { match, monster, hero, data } = duel('wolf', 200, 900);
    applyCc(monster, { type: 'root', duration: 9, sourceId: hero.id, key: 'root' }, match.world.timeSec);
    hurt(match, hero, monster);
    match.run(7);
    // The timer runs on below zero: from 6 it has reached about -1 after 7 s.
    expect(data.skillTimer1).toBeLessThan(-0.9);
    const now = match.world.timeSec;
    applyCc(monster, { type: 'stun', duration: 1, sourceId: hero.id, key: 'stun' }, now);
    match.world.setUnitPosition(hero.id, CAMP.x + 200, CAMP.y);
    // The target is now in reach, but the stun still holds the attack back while the timer goes on
    // to about -1.9. Once the stun ends, the attack is used and the timer jumps above 6.
    match.run(0.9);
    expect(data.skillTimer1).toBeLessThan(-1.8);
    match.run(0.2);
    expect(data.skillTimer1).toBeGreaterThan(6);
  });

  test('does nothing when its monster dies before it lands', () => {
    const { match, monster, hero, data, specials } = duel('red', 200);
    hurt(match, hero, monster);
    // `cast1` shows that the blow has begun. Killing the monster now falls into the delay before
    // it lands.
    match.runUntil(() => data.animAction === 'cast1', 9);
    hurt(match, hero, monster, 1e6);
    match.run(2);
    expect(specials()).toEqual([]);
  });
});

test('the toad begins every fight with five faster attacks that reach further', () => {
  const { match, monster, hero, data } = duel('gromp', 200, 330);
  // A set keeps the order in which values were first added, so its list shows the sequence of
  // attack speed and range without repeats.
  const seen = new Set<string>();
  const watch = (seconds: number) => {
    match.runUntil(() => {
      seen.add(`${monster.baseStats.as} ${monster.baseStats.range}`);
      return data.attackCount === 6;
    }, seconds);
    return [...seen];
  };
  // The attack speed starts at twice the normal 0.425 and drops by 0.085 per attack. The range
  // returns from 220 to 200 with the last step.
  const frenzy = ['0.85 220', '0.765 220', '0.68 220', '0.595 220', '0.51 220', '0.425 200'];
  hurt(match, hero, monster);
  match.ticks(1);
  expect(watch(14)).toEqual(frenzy);

  // Putting the toad 900 away forces a reset. Afterwards its normal values must be back, and the
  // next fight must show the whole sequence again.
  match.world.setUnitPosition(monster.id, CAMP.x + 900, CAMP.y);
  match.world.setUnitPosition(hero.id, CAMP.x + 330, CAMP.y);
  match.ticks(1);
  match.runUntil(() => !data.resetting && data.patience === 100, 5);
  expect([monster.baseStats.as, monster.baseStats.range]).toEqual([0.425, 200]);
  seen.clear();
  hurt(match, hero, monster);
  match.ticks(1);
  expect(watch(14)).toEqual(frenzy);
});

describe('the river crab', () => {
  test('walks up and down the river until it is hit, then flees within its area', () => {
    const { match, monster: crab, hero, data, specials } = duel('crab', 300, 100);
    const place = () => dist(crab.x, crab.y, CAMP.x, CAMP.y);
    // The direction changes sign at each end of the walk, and both turns must lie more than 520
    // from the camp.
    match.runUntil(() => data.crabPatrolDir === -1, 3);
    expect(place()).toBeGreaterThan(520);
    match.runUntil(() => data.crabPatrolDir === 1, 6);
    expect(place()).toBeGreaterThan(520);
    expect(crab.stats.armor).toBe(40);

    let furthest = 0;
    // One hit per second keeps the crab fleeing for 12 s, long enough to reach the edge of its
    // area.
    for (let second = 0; second < 12; second++) {
      hurt(match, hero, crab);
      match.run(1);
      furthest = Math.max(furthest, place());
    }
    expect(crab.stats.armor).toBe(60);
    expect(furthest).toBeGreaterThan(1300);
    // The limit is 1400; the small excess allows for rounding.
    expect(furthest).toBeLessThanOrEqual(1400.001);
    expect([specials(), data.aggroTargetId]).toEqual([[], null]);

    applyCc(crab, { type: 'stun', duration: 1, sourceId: hero.id, key: 'stun' }, match.world.timeSec);
    match.ticks(2);
    // Armor depends on the crab's state: 40 on patrol, 60 in flight and 20 while stunned.
    expect([hasCc(crab, 'stun'), crab.stats.armor]).toEqual([true, 20]);
    // Healing waits for some time after the last hit: none after 4.5 s here, but some within the
    // next 2 s.
    crab.hp = 100;
    match.run(4.5);
    expect(crab.hp).toBe(100);
    match.run(2);
    expect(crab.hp).toBeGreaterThan(100);
  });

  test('does not tremble on the spot when it is driven to the end of its area', () => {
    const { match, monster: crab, hero } = duel('crab', 300, -100);
    const turns: number[] = [];
    for (let tick = 0; tick < 300; tick++) {
      if (tick % 30 === 0) hurt(match, hero, crab);
      const { vx, vy } = crab;
      match.ticks(1);
      // A negative dot product of old and new velocity means a turn of more than 90 degrees within
      // one tick.
      if (vx * crab.vx + vy * crab.vy < 0) turns.push(tick);
    }
    // At least one turn proves that the crab reached the end of its area. Trembling would produce
    // far more than 15.
    expect(turns.length).toBeGreaterThan(0);
    expect(turns.length).toBeLessThan(15);
  });

  const wall = (left: number, bottom: number, right: number, top: number) => [
    { x: left, y: bottom },
    { x: right, y: bottom },
    { x: right, y: top },
    { x: left, y: top },
  ];
  // The bank covers y 3500 to 3600, between the crab's starting point at y 3700 and the camp at y
  // 3000.
  const BANK = wall(2700, 3500, 4300, 3600);

  test('finds its way back to the river from behind a wall', () => {
    const match = jungleScenario({ atSec: 300, walls: [BANK] });
    const [crab] = placeCamp(match, 'crab', CAMP);
    Object.assign(crab!, { x: 3400, y: 3700 });
    match.run(12);
    expect(crab!.y).toBeLessThan(3450);
  });

  test('runs out of a corner instead of trembling there', () => {
    // The second wall meets the bank at y 3500 and forms a corner with it. The crab starts 60 from
    // both walls, with the hero on the open side.
    const match = jungleScenario({ atSec: 300, walls: [BANK, wall(3100, 2700, 3200, 3500)] });
    const [crab] = placeCamp(match, 'crab', CAMP);
    Object.assign(crab!, { x: 3260, y: 3440 });
    hurt(match, match.hero('blue', { x: 3400, y: 3200 }), crab!);
    let turns = 0;
    for (let tick = 0; tick < 90; tick++) {
      const { vx, vy } = crab!;
      match.ticks(1);
      if (vx * crab!.vx + vy * crab!.vy < 0) turns++;
    }
    expect(turns).toBeLessThan(15);
  });
});
