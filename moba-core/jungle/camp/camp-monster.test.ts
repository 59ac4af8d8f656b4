/*
 * Plays out fights between heroes and jungle camps in a simulated match and checks when monsters
 * start to fight, change target, lose patience and go home. Most tests get a camp and a hero from
 * `meet`, provoke the camp with `hurt`, then move units or set patience directly to reach a
 * situation without a long chase. The steps within a test build on each other, because the match
 * keeps its state between `run` and `ticks` calls.
 */
import { describe, expect, test } from 'vitest';
import { applyCc } from '#core/combat/crowd-control-effects';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { dist } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { hasCc } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import { hurt, jungleScenario, placeCamp } from '#core/testing/jungle-scenario';
import type { ScenarioHeroOptions } from '#core/testing/scenario';

const CAMP = { x: 3000, y: 3000 };
/**
 * So much health that the hero outlasts the fights, and no test ends early through a death.
 */
const TOUGH = { hp: 100_000 };

/** A camp with a hero at the given distance to the east. */
function meet(
  type: 'wolf' | 'red' | 'gromp',
  distance: number,
  hero: ScenarioHeroOptions = {},
  walls: Vec2[][] = [],
) {
  const match = jungleScenario({ atSec: 100, walls });
  const [large, ...small] = placeCamp(match, type, CAMP);
  // `hero` is spread last, so a test can override the position and the health given here.
  const hunter = match.hero('blue', { x: CAMP.x + distance, y: CAMP.y, base: TOUGH, ...hero });
  return { match, large: large!, small, hunter, data: large!.monsterData! };
}

/**
 * Measured from the monster's own spawn point rather than from `CAMP`, since the members of a camp
 * need not share one.
 */
const fromHome = (monster: Unit) =>
  dist(monster.x, monster.y, monster.monsterData!.spawnX, monster.monsterData!.spawnY);

describe('a camp', () => {
  test('attacks nobody until a hit provokes all its monsters', () => {
    const { match, large, small, hunter } = meet('wolf', 200);
    const pack = [large, ...small];
    const targets = () => pack.map((monster) => monster.monsterData!.aggroTargetId);
    // The hero stands 200 away for 3 s without being attacked: being near is not enough to provoke
    // a camp.
    match.run(3);
    expect(targets()).toEqual([null, null, null]);
    expect(hunter.hp).toBe(hunter.stats.maxHp);

    // Only the large wolf is hit, yet all three must take the hero as their target. `cast1` is the
    // action that the large wolf shows when it rouses the others.
    hurt(match, hunter, large);
    expect(targets()).toEqual([hunter.id, hunter.id, hunter.id]);
    expect(large.monsterData!.animAction).toBe('cast1');
    // Having a target does not prove that a monster fights, so each one must also appear as a
    // source of damage.
    match.run(4);
    const attackers = new Set(match.eventsOf('Damage').map(({ sourceId }) => sourceId));
    for (const { id } of pack) expect(attackers).toContain(id);
  });

  test('turns on the owner of a summon that hits it', () => {
    const { match, large, hunter, data } = meet('red', 400);
    const summon = match.world.spawnSummon({
      owner: hunter,
      kind: 'summon',
      templateId: 'test',
      x: 3100,
      y: 3000,
      hp: 100,
    });
    // The summon deals the damage, but its owner becomes the target, because only heroes are prey
    // for a camp.
    hurt(match, summon, large);
    expect(data.aggroTargetId).toBe(hunter.id);
  });

  test('goes home together and heals when it is pulled too far', () => {
    const { match, large, small, hunter, data } = meet('wolf', 200);
    hurt(match, hunter, large, 800);
    // The hero walks 2500 units away with the wolves in pursuit, until the large one gives up.
    match.order(hunter, { type: 'Move', x: 5500, y: 3000 });
    match.runUntil(() => data.resetPhase !== 'none', 15);
    expect(fromHome(large)).toBeGreaterThan(300);
    match.runUntil(() => data.resetPhase === 'none', 15);
    // The wait above watches only the large wolf; this extra second lets the small ones finish
    // their own resets.
    match.run(1);
    for (const monster of [large, ...small]) {
      expect(monster.hp).toBe(monster.stats.maxHp);
      expect(fromHome(monster)).toBeLessThan(1);
      expect(monster.monsterData).toMatchObject({ aggroTargetId: null, patience: 100, resetting: false });
    }
    expect(data.threatTable!.size).toBe(0);
  });

  test('does not give up a long fight at its camp', () => {
    const { match, large, hunter, data } = meet('red', 250);
    // Health is raised in the base stats, so the stats must be recalculated before the fight. The
    // monster then survives 40 s of attacks.
    large.baseStats.hp = 100_000;
    match.world.recalcUnitStats(large);
    match.order(hunter, { type: 'AttackUnit', targetId: large.id });
    // This is far longer than the 12 s without blows that cause a reset, so steady fighting must
    // keep patience at 100.
    match.run(40);
    expect(data).toMatchObject({ aggroTargetId: hunter.id, patience: 100 });
  });
});

describe('a reset', () => {
  test('is hard beyond the leash: cleansed, untouchable for 2 s, soon healed', () => {
    const { match, large, hunter, data } = meet('gromp', 200);
    hurt(match, hunter, large, 1500);
    // The root and the buff are applied before the reset, to show that it removes both.
    const now = match.world.timeSec;
    applyCc(large, { type: 'root', duration: 9, sourceId: hunter.id, key: 'root' }, now);
    applyBuff(large, { key: 'shred', sourceId: hunter.id, now, modifiers: { armorShredFlat: 5 } });
    // At 270 beyond the leash, a single tick must be enough to start the hard reset.
    match.world.setUnitPosition(large.id, CAMP.x + data.leashRadius + 270, CAMP.y);
    match.ticks(1);
    expect(data).toMatchObject({ resetPhase: 'hard', resetting: true, aggroTargetId: null, patience: 0 });
    expect([hasCc(large, 'untargetable'), hasCc(large, 'root'), large.buffs.length]).toEqual([
      true,
      false,
      0,
    ]);

    // Health is read after the reset has begun, so that the hit of 500 is compared with the value
    // it must leave unchanged.
    const { hp } = large;
    hurt(match, hunter, large, 500);
    expect(large.hp).toBe(hp);
    // Health is full while the 2 s are still running. Half a second later they are over: the
    // monster is at home and can be provoked again.
    match.run(1.9);
    expect(large.hp).toBe(large.stats.maxHp);
    match.run(0.5);
    expect(fromHome(large)).toBe(0);
    hurt(match, hunter, large);
    expect(data.aggroTargetId).toBe(hunter.id);
  });

  test('comes after 12 s without a blow on either side', () => {
    const { match, large, hunter, data } = meet('gromp', 750);
    hurt(match, hunter, large);
    // The root and the distance of 750 keep the monster from striking back, so the hit above
    // remains the last blow of either side.
    applyCc(large, { type: 'root', duration: 60, sourceId: hunter.id, key: 'root' }, match.world.timeSec);
    // Keeps its patience full, so that only the time without hits can make it reset.
    const keepPatient = () => {
      data.patience = 100;
      return data.resetting;
    };
    const startedAt = match.world.timeSec;
    match.runUntil(keepPatient, 15);
    // With 0 digits, `toBeCloseTo` accepts a difference below 0.5 s.
    expect(match.world.timeSec - startedAt).toBeCloseTo(12, 0);
  });

  // Each row gives the distances of monster and hero from the camp, and whether the hit ends the
  // reset. The reset goes on only if both are beyond the leash, so the rows depend on a gromp
  // leash of at least 500 and less than 720.
  const interruptions = [
    ['a hit from near the camp', { monster: 720, hunter: 500 }, true],
    ['a hit from afar on one that is still near', { monster: 500, hunter: 1100 }, true],
    ['no hit from afar on one that is far', { monster: 720, hunter: 1100 }, false],
  ] as const;
  test.each(interruptions)('while soft, is interrupted by %s', (_, at, isBrokenOff) => {
    const { match, large, hunter, data } = meet('gromp', at.hunter);
    hurt(match, hunter, large);
    match.world.setUnitPosition(large.id, CAMP.x + at.monster, CAMP.y);
    // Emptying patience by hand makes the next tick start a soft reset.
    data.patience = 0;
    match.ticks(1);
    expect(data.resetPhase).toBe('soft');
    hurt(match, hunter, large);
    expect(data.resetPhase).toBe(isBrokenOff ? 'none' : 'soft');
    expect(data.aggroTargetId).toBe(isBrokenOff ? hunter.id : null);
    // An interrupted reset leaves the monster 35 patience rather than 100, so it gives up sooner
    // the next time.
    expect(data.patience).toBe(isBrokenOff ? 35 : 0);
  });

  test('ends with a walk home, however long ago the last one was', () => {
    const { match, large, hunter, data } = meet('gromp', 500);
    // Half a second after giving up 600 away, the monster must still be more than 400 from home:
    // it walks and does not jump.
    const giveUp = () => {
      match.world.setUnitPosition(large.id, CAMP.x + 600, CAMP.y);
      data.patience = 0;
      match.run(0.5);
      expect(data.resetPhase).toBe('soft');
      expect(fromHome(large)).toBeGreaterThan(400);
    };
    hurt(match, hunter, large);
    giveUp();
    hurt(match, hunter, large);
    // The hit has broken off the first reset. The second one, 4 s later, must start with a walk
    // too, whatever time has passed since the first.
    match.run(4);
    giveUp();
  });

  test('ends at home also for one that cannot walk there', () => {
    // Four rectangles, given as left, bottom, right and top, form a closed ring from 2500 to 3500
    // around the camp at 3000.
    const ring = [
      [2500, 2500, 3500, 2560],
      [2500, 3440, 3500, 3500],
      [2500, 2500, 2560, 3500],
      [3440, 2500, 3500, 3500],
    ].map(([x0, y0, x1, y1]) => [
      { x: x0!, y: y0! },
      { x: x1!, y: y0! },
      { x: x1!, y: y1! },
      { x: x0!, y: y1! },
    ]);
    const { match, large, data } = meet('gromp', 2000, {}, ring);
    // x = 3650 lies outside the ring, so no path leads home. The monster must still be exactly at
    // its spawn point within 5 s.
    match.world.setUnitPosition(large.id, CAMP.x + 650, CAMP.y);
    match.run(5);
    expect(fromHome(large)).toBe(0);
    expect(data.resetPhase).toBe('none');
  });
});

describe('patience', () => {
  test('runs out with a target that stays behind a wall', () => {
    // The wall covers x 3300 to 3360. The hero at 3620 stands behind it, and the root stops the
    // monster from walking around it.
    const wall = [
      { x: 3300, y: 2000 },
      { x: 3360, y: 2000 },
      { x: 3360, y: 4000 },
      { x: 3300, y: 4000 },
    ];
    const { match, large, hunter, data } = meet('gromp', 620, {}, [wall]);
    applyCc(large, { type: 'root', duration: 9, sourceId: hunter.id, key: 'root' }, match.world.timeSec);
    hurt(match, hunter, large);
    // The first 1.1 s cost nothing; after 2.2 s about 32 patience is gone.
    match.run(1.1);
    expect(data.patience).toBe(100);
    match.run(1.1);
    expect(data.patience).toBeCloseTo(100 - 32, 0);
  });

  test('runs out in 2.3 s when the target is gone', () => {
    const { match, large, hunter, data } = meet('gromp', 300);
    hurt(match, hunter, large, 1000);
    match.world.setUnitPosition(hunter.id, 5500, 5500);
    // The two checks at 2.2 s and 2.4 s enclose the expected 2.3 s.
    match.run(2.2);
    expect(data.resetPhase).toBe('none');
    match.run(0.2);
    expect(data.resetPhase).toBe('soft');
  });

  test('decreases if targets take turns', () => {
    const { match, large, hunter, data } = meet('gromp', 250);
    const other = match.hero('red', { x: CAMP.x - 250, y: CAMP.y, base: TOUGH });
    hurt(match, hunter, large);
    // The first change of target is free. The second follows within 4 s and costs 18, so 100
    // becomes 82.
    for (const [target, next, patience] of [
      [hunter, other, 100],
      [other, hunter, 82],
    ] as const) {
      // Making the current target untargetable forces the change. It lasts only 0.1 s, so that
      // this hero can be chosen again in the next round.
      applyCc(target, { type: 'untargetable', duration: 0.1, sourceId: 0, key: 'away' }, match.world.timeSec);
      match.ticks(1);
      expect(data.aggroTargetId).toBe(next.id);
      expect(data.patience).toBe(patience);
      match.run(0.5);
    }
  });

  test('of the small ones is that of the large one', () => {
    const { match, large, small, hunter, data } = meet('red', 300);
    // Only the small monsters are hit; the large one joins because the whole camp is roused.
    for (const monster of small) hurt(match, hunter, monster, 200);
    data.patience = 61;
    match.ticks(1);
    // Compared with the large one's current value and not with 61, as the tick itself may change
    // it.
    expect(small.map(({ monsterData }) => monsterData!.patience)).toEqual([data.patience, data.patience]);
    // Only the large monster leaves the leash, yet both small ones must reset with it.
    match.world.setUnitPosition(large.id, CAMP.x + 1000, CAMP.y);
    match.ticks(1);
    expect(small.map(({ monsterData }) => monsterData!.resetPhase)).toEqual(['hard', 'hard']);
  });
});

test('a monster loses a hero in a bush, but not at once when that one has just hit it', () => {
  // This test needs a real bush, hence the real map. The monster stands 500 away, and the root
  // keeps it from coming closer.
  const match = jungleScenario({ map: 'real', atSec: 80 });
  const bush = match.world.map.bushes[0]!.center;
  const hunter = match.hero('blue', { ...bush, base: TOUGH });
  const [gromp] = placeCamp(match, 'gromp', { x: bush.x + 500, y: bush.y });
  applyCc(gromp!, { type: 'root', duration: 9, sourceId: hunter.id, key: 'root' }, match.world.timeSec);
  hurt(match, hunter, gromp!);
  const hitAt = match.world.timeSec;
  match.ticks(1);
  expect(gromp!.autoAttack.targetId).toBe(hunter.id);
  match.runUntil(() => gromp!.autoAttack.targetId === null, 5);
  // Sight is lost about 2.5 s after the hit, with a tolerance of half a second.
  expect(match.world.timeSec - hitAt).toBeCloseTo(2.5, 0);
});
