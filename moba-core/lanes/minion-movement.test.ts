/*
 * Checks how lane minions move: back to the lane, after a hero, round a turret and past a standing
 * hero. Positions are converted between map coordinates and distances along and beside the
 * diagonal lane, so limits can be written as plain lengths. Time limits are mostly the distance
 * divided by the marching speed of 325, plus a little slack.
 */
import { describe, expect, test } from 'vitest';
import { dist } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { laneMinion, laneScenario } from '#core/testing/lane-scenario';
import { registerStructureObstacle } from '#core/world/spawning/spawn-structures';
import { getMinionCallbacks } from '#core/world/system-callbacks';

/*
 * The lane of the open map is a diagonal from (400, 400) to (5600, 5600). Positions are given by their
 * distance along the lane, and their distance to the left of it.
 */
const onLane = (along: number, left = 0): Vec2 => ({
  x: 400 + (along - left) / Math.SQRT2,
  y: 400 + (along + left) / Math.SQRT2,
});
/**
 * Together with `leftOfLane` this undoes `onLane`: the sum of x and y holds only the part along
 * the lane, their difference only the part beside it.
 */
const alongLane = ({ x, y }: Vec2) => (x + y - 800) / Math.SQRT2;
const leftOfLane = ({ x, y }: Vec2) => (y - x) / Math.SQRT2;

describe('the lane', () => {
  test('attracts a minion that was pushed off it, which then marches on', () => {
    const match = laneScenario();
    // 760 is beyond the 700 at which a minion must return, and the foe beside it shows that even a
    // target at hand is dropped.
    const thrown = laneMinion(match, 'blue', 'melee', onLane(2000, 760));
    const foe = laneMinion(match, 'red', 'melee', onLane(2100, 760));
    thrown.autoAttack.targetId = foe.id;
    match.ticks(1);
    expect(thrown.minionData!.returningToLane).toBe(true);
    expect(thrown.autoAttack.targetId).toBeNull();
    foe.alive = false;
    match.runUntil(() => !thrown.minionData!.returningToLane, 4);
    expect(leftOfLane(thrown)).toBeLessThanOrEqual(260);
    // It started at 2000, so it came back by walking forward to the lane, not straight sideways.
    expect(alongLane(thrown)).toBeGreaterThan(2050);
    match.run(4);
    expect(Math.abs(leftOfLane(thrown))).toBeLessThan(60);
  });

  test('does not restrict minions in front of the enemy nexus', () => {
    const match = laneScenario();
    const { red } = match.world.map.nexus;
    // 1200 from the nexus is within the 1650 where the distance to the lane is ignored.
    const minion = laneMinion(match, 'blue', 'melee', { x: red.x - 1200, y: red.y });
    match.run(1);
    expect(minion.minionData!.returningToLane).toBe(false);
    expect(minion.x).toBeGreaterThan(red.x - 1200 + 300);
  });
});

describe('a minion after a hero', () => {
  // Starts a chase the minion cannot win: the hero is 320 ahead and 10 faster, so the gap keeps
  // growing. The check before returning makes sure the minion really took the hero as its target.
  const chase = (speed: number) => {
    const match = laneScenario();
    const minion = laneMinion(match, 'blue', 'melee', { ...onLane(2000), base: { ms: speed } });
    const hero = match.hero('red', { ...onLane(2320), base: { ms: speed + 10 } });
    match.order(hero, { type: 'Move', ...onLane(6000) });
    match.ticks(1);
    expect(minion.autoAttack.targetId).toBe(hero.id);
    return { match, minion, hero };
  };

  test('stops at once when the hero is out of sight', () => {
    const { match, minion } = chase(325);
    getMinionCallbacks(match.world).isTargetVisible = () => false;
    match.ticks(1);
    expect(minion.autoAttack.targetId).toBeNull();
  });

  test('gives up after 3.5 s without reaching it', () => {
    // At 230 the minion covers only 805 in 3.5 seconds, so time runs out before the distance limit
    // of 880.
    const { match, minion } = chase(230);
    match.runUntil(() => minion.autoAttack.targetId === null, 4);
    expect(match.world.timeSec).toBeCloseTo(3.5, 1);
  });

  test('turns back 880 from where it began, and ignores the hero until that harms a friend', () => {
    // At 325 it has covered 880 after about 2.7 seconds, so here distance ends the chase before
    // time does.
    const { match, minion, hero } = chase(325);
    match.runUntil(() => minion.autoAttack.targetId === null, 4);
    // A precision of -2 allows a difference of up to 50.
    expect(alongLane(minion)).toBeCloseTo(2880, -2);
    // One second is well within the three seconds for which the hero is ignored.
    match.run(1);
    expect(minion.autoAttack.targetId).toBeNull();
    const friend = match.hero('blue', { x: minion.x, y: minion.y + 100 });
    // The call for help lifts the ignoring and sets the target directly, so no tick is needed
    // before the check.
    match.world.notifyHeroHarmHero(hero, friend);
    expect(minion.autoAttack.targetId).toBe(hero.id);
  });
});

describe('structures in the way', () => {
  test('are passed in one curve, on the side where the minion walks, even if they stand on a waypoint', () => {
    const match = laneScenario();
    const { lanes } = match.world.map;
    const lane = lanes.mid;
    const turretAt = onLane(3200);
    // The turret becomes the middle waypoint, a point the minions cannot step on.
    lanes.mid = [lane[0]!, turretAt, lane[1]!];
    const turret = match.place('turret', 'red', { ...turretAt, set: { radius: 145, selectable: false } });
    turret.baseStats.terrainRadius = 145;
    registerStructureObstacle(match.world, turret);
    // Three minions, one on the lane and one 60 to either side, staggered by 100, so that both
    // ways round the turret are tried.
    const minions = [-1, 0, 1].map((slot) => {
      const minion = laneMinion(match, 'blue', 'melee', onLane(2000 + 100 * slot, 60 * slot));
      minion.minionData!.formationSlot = slot;
      return minion;
    });
    // The last minion starts at 1900 and has 2300 to go; time for 2400 plus one second leaves
    // little room for a detour or a halt.
    const straightSec = 2400 / 325;
    let nearest = Infinity;
    match.runUntil(() => {
      for (const { x, y } of minions) nearest = Math.min(nearest, dist(x, y, turretAt.x, turretAt.y));
      return minions.every((minion) => alongLane(minion) > 4200);
    }, straightSec + 1);
    // Puts the original lane back, since the map object was changed in place.
    lanes.mid = lane;
    expect(nearest).toBeGreaterThan(145 + 25);
  });
});

test('a hero who stands on the lane holds up neither the march nor the way to a target', () => {
  const match = laneScenario();
  match.hero('blue', { ...onLane(3000), base: { collisionRadius: 65 } });
  const minions = [2500, 2370, 2240].map((along) => laneMinion(match, 'blue', 'melee', onLane(along)));
  // The last minion walks from 2240 to 3200, which is 960.
  match.runUntil(() => minions.every((minion) => alongLane(minion) > 3200), 960 / 325 + 1);

  const late = laneMinion(match, 'blue', 'melee', onLane(2700));
  // Huge health and no damage keep the foe standing without hurting anyone. The hero at 3000 is
  // between it and the late minion, which must get past to begin its attack.
  const foe = laneMinion(match, 'red', 'super', { ...onLane(3250), base: { hp: 1e6, ad: 0 } });
  match.runUntil(() => late.autoAttack.phase === 'windup' && late.autoAttack.targetId === foe.id, 4);
});
