/*
 * Checks the siege pioneer that a hero calls with an eye: its stats and rams, the use and expiry
 * of the eye, its choice of targets, its rear eye and its way back to the lane. Cases that need a
 * pioneer on the field get it from callPioneer, then run the match for set spans and compare
 * health, targets or positions.
 */
import { describe, expect, test } from 'vitest';
import { applyCc } from '#core/combat/crowd-control-effects';
import type { Unit } from '#core/model/unit';
import { TRINKET_SLOT } from '#core/model/unit-command';
import { hurt, jungleScenario } from '#core/testing/jungle-scenario';
import { type Scenario, scenario } from '#core/testing/scenario';

/** On the open map, the middle lane is a diagonal line. */
function callPioneer(match: Scenario, level = 6, at = { x: 2000, y: 2000 }): Unit {
  const hero = match.hero('blue', { ...at, level, set: { facing: Math.PI / 4 } });
  hero.customState.hasPioneerEye = true;
  const pioneer = match.world.summonSiegePioneer(hero, 'mid')!;
  // The caller is moved away, so that it does not join the fight near the pioneer.
  match.world.setUnitPosition(hero.id, 600, 600);
  return pioneer;
}

// The columns are level, maximum health, attack damage and damage of one ram. Over 15 levels they
// grow by 2400, 120 and 900, which is 160, 8 and 60 per level.
test.each([
  [3, 3180, 110, 2000],
  [18, 5580, 230, 2900],
])(
  'a pioneer called at level %d has %d health and %d attack damage, and rams for %d',
  (level, maxHp, ad, headbutt) => {
    const match = jungleScenario({ atSec: 700 });
    const pioneer = callPioneer(match, level);
    const turret = match.place('turret', 'red', { x: 2600, y: 2600, base: { hp: 9000 } });
    match.ticks(1);
    expect(pioneer.stats).toMatchObject({ maxHp, ad, ms: 350, range: 175, armor: 60 });
    match.runUntil(() => turret.hp < 9000, 8);
    expect(turret.hp).toBe(9000 - headbutt);
    // The ram leaves the pioneer 40% of its maximum health. The steps below place the next one
    // between 7 and 9.2 s later; at level 3 the turret then goes from above 5000 to 5000 or less.
    expect(pioneer.hp).toBeCloseTo(0.4 * maxHp);
    match.run(7);
    expect(turret.hp).toBeGreaterThan(9000 - 2 * headbutt);
    match.run(2.2);
    expect(turret.hp).toBeLessThanOrEqual(9000 - 2 * headbutt);
  },
);

test('an eye is spent once, and expires', () => {
  const match = jungleScenario({ atSec: 900 });
  const hero = match.hero('blue');
  const call = (expireAt: number) => {
    Object.assign(hero.customState, { hasPioneerEye: true, pioneerEyeExpireAt: expireAt });
    return match.world.tryConsumePioneerEye(hero);
  };
  // The match stands at 900 s: an eye that ran out at 899.5 is refused and removed, while one that
  // ends exactly at 900 still works.
  expect(call(899.5)).toBe(false);
  expect(hero.customState.hasPioneerEye).toBe(false);
  expect(call(900)).toBe(true);
  expect(match.world.tryConsumePioneerEye(hero)).toBe(false);
});

test('a stunned hero must wait to use the eye', () => {
  const match = jungleScenario({ atSec: 900 });
  const hero = match.hero('blue');
  hero.customState.hasPioneerEye = true;
  applyCc(hero, { type: 'stun', duration: 1, sourceId: 0 }, match.world.timeSec);
  const use = () => match.order(hero, { type: 'UseItem', slot: TRINKET_SLOT }).ok;
  expect(use()).toBe(false);
  match.run(1.1);
  expect(use()).toBe(true);
});

test('a pioneer takes down half an outer turret on its own, and all of it late in the match', () => {
  for (const [level, atMost] of [
    [8, 3000],
    [18, 0],
  ] as const) {
    const match = jungleScenario({ map: 'real', structures: true, atSec: 700 });
    const turret = match.world.allStructures.find(({ name }) => name === 'tw_mid_1_r')!;
    const pioneer = callPioneer(match, level, { x: 7500, y: 7500 });
    match.runUntil(() => !pioneer.alive, 60);
    expect(turret.hp).toBeLessThanOrEqual(atMost);
    expect(turret.alive).toBe(atMost > 0);
  }
});

describe('on its way a pioneer', () => {
  test('fights minions before heroes and walks back to its lane rather than after a hero', () => {
    const match = jungleScenario({ atSec: 700 });
    const pioneer = callPioneer(match);
    const foe = match.hero('red', { x: 2200, y: 2200, base: { hp: 1e5, ad: 0 } });
    const minion = match.place('minion', 'red', { x: 2400, y: 2400, base: { ad: 0 } });
    match.run(0.2);
    expect(pioneer.autoAttack.targetId).toBe(minion.id);
    minion.alive = false;
    match.run(0.2);
    expect(pioneer.autoAttack.targetId).toBe(foe.id);

    // Puts the pioneer 1600 off the lane with the foe 200 further out: it must drop the foe and
    // walk back.
    match.world.setUnitPosition(pioneer.id, 2000, 3600);
    match.world.setUnitPosition(foe.id, 2000, 3800);
    match.run(1);
    expect(pioneer.autoAttack.targetId).toBeNull();
    expect(pioneer.y).toBeLessThan(3400);
  });

  test('has a rear eye that only enemies behind it can strike, once in 12 s', () => {
    const match = jungleScenario({ atSec: 700 });
    const pioneer = callPioneer(match);
    const foe = match.hero('red', { x: 1000, y: 1000, base: { hp: 1e5 } });
    match.ticks(1);
    // Facing 0 looks along positive x, so an offset of -500 is behind the pioneer and 500 in front
    // of it.
    pioneer.facing = 0;
    const lossFrom = (hero: Unit, x: number) => {
      Object.assign(hero, { x: pioneer.x + x, y: pioneer.y });
      const { hp } = pioneer;
      hurt(match, hero, pioneer);
      return Math.round(hp - pioneer.hp);
    };
    const friend = match.world.heroes[0]!;
    expect(lossFrom(friend, -500)).toBe(10);
    // A plain hit takes 10; the first one from behind takes 477 more through the eye, and the next
    // finds it shut.
    expect([lossFrom(foe, 500), lossFrom(foe, -500), lossFrom(foe, -500)]).toEqual([10, 487, 10]);
    // 11.9 s is just short of the 12 s and 12.1 s just past it. The facing is set anew each time,
    // since the pioneer may have turned meanwhile.
    match.run(11.9);
    pioneer.facing = 0;
    expect(lossFrom(foe, -500)).toBe(10);
    match.run(0.2);
    pioneer.facing = 0;
    expect(lossFrom(foe, -500)).toBe(487);
  });
});

test('a pioneer finds its way out of every pit and camp', () => {
  const { camps, pits } = scenario({ map: 'real' }).world.map;
  for (const { pos, id } of [...camps, ...pits.map(({ id, center }) => ({ id, pos: center }))]) {
    const match = jungleScenario({ map: 'real' });
    const pioneer = callPioneer(match, 18, pos);
    // The lane is the line x = y, so a difference below 800 counts as having reached it.
    const isOnLane = () => Math.abs(pioneer.x - pioneer.y) < 800;
    match.runUntil(() => isOnLane() || match.world.timeSec > 40);
    expect(match.world.timeSec, id).toBeLessThan(40);
  }
});
