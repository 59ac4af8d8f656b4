import { describe, expect, test } from 'vitest';
import type { MatchEvent } from '#core/model/match-events';
import type { UnitCommand } from '#core/model/unit-command';
import { scenario } from '#core/testing/scenario';
import { MatchWorld } from '#core/world/match-world';
import { hashWorldState } from '#core/world/state-hash';

describe('a new world', () => {
  test('without options is a classic match, its barriers up and no hero in it', () => {
    const world = new MatchWorld();
    expect(world).toMatchObject({
      modeId: 'classic_5v5',
      tick: 0,
      fountainBarrierUnlockSec: 25,
      royaleZone: null,
    });
    expect(world.rng.seed).toBe(20261127);
    expect(world.navGrid.getDynamicObstacles()).toHaveLength(2);
    expect(world.heroes).toEqual([]);
    const { turrets, inhibitors } = world.map;
    expect(world.units.map(({ name }) => name)).toEqual([
      ...turrets.map(({ id }) => id),
      ...inhibitors.map(({ id }) => id),
      'nexus_blue',
      'nexus_red',
    ]);
    expect(world.units.map(({ id }) => id)).toEqual(world.units.map((_, index) => index + 1));
  });

  const times = [
    [{ skipSpawners: true }, { intro: 0, barrier: 0, unlock: 0, walls: 0 }],
    [
      { skipSpawners: true, fountainBarrierDurationSec: 5 },
      { intro: 10, barrier: 5, unlock: 15, walls: 2 },
    ],
    [{ fountainBarrierDurationSec: -3 }, { intro: 0, barrier: 0, unlock: 0, walls: 0 }],
    [
      { fountainBarrierDurationSec: 0, openingIntroDurationSec: 7 },
      { intro: 7, barrier: 0, unlock: 0, walls: 0 },
    ],
  ] as const;
  test.each(times)('opens as its options say: %j', (options, expected) => {
    const { map } = scenario({ map: 'real' }).world;
    const world = new MatchWorld({ ...options, sharedMap: map, skipStructures: true });
    expect({
      intro: world.openingIntroDurationSec,
      barrier: world.fountainBarrierDurationSec,
      unlock: world.fountainBarrierUnlockSec,
      walls: world.navGrid.getDynamicObstacles().length,
    }).toEqual(expected);
  });
});

describe('the same seed and orders', () => {
  /** A fight with skirmishing orders, one tick at a time. */
  function* play(seed: number): Generator<unknown, { events: MatchEvent[]; hash: string }> {
    const match = scenario({ seed, map: 'real', structures: true, spawners: true, fog: true });
    const heroes = [0, 1, 2, 3].map((i) =>
      match.hero(i % 2 === 0 ? 'blue' : 'red', {
        x: 7000 + 200 * i,
        y: 7000,
        base: { range: i > 1 ? 500 : 150, rangeType: i > 1 ? 'ranged' : 'melee', projectileSpeed: 1500 },
        set: { dirtyStats: true },
      }),
    );
    for (let tick = 0; tick < 900; tick++) {
      heroes.forEach((hero, i) => {
        if ((tick + 7 * i) % 40 !== 0) return;
        const foe = heroes[(i + 1 + 2 * (tick % 2)) % 4]!;
        const order: UnitCommand =
          tick % 120 === 0
            ? { type: 'Move', x: 7000 + ((tick * 37 + i * 311) % 900), y: 7000 + ((tick * 53) % 700) }
            : { type: 'AttackUnit', targetId: foe.id, sticky: true };
        match.order(hero, order);
      });
      match.ticks(1);
      yield;
    }
    return { events: match.events, hash: hashWorldState(match.world) };
  }

  function finish<T>(run: Generator<unknown, T>): T {
    let step = run.next();
    while (!step.done) step = run.next();
    return step.value;
  }

  test('give the same match, one after the other and interleaved', () => {
    const first = finish(play(5));
    expect(first.events.length).toBeGreaterThan(50);
    expect(first.events.some(({ type }) => type === 'MissileSpawn')).toBe(true);

    const runs = [play(5), play(5)] as const;
    const ends = [undefined, undefined] as unknown as [typeof first, typeof first];
    while (!ends[0] || !ends[1]) {
      runs.forEach((run, i) => {
        if (ends[i]) return;
        const step = run.next();
        if (step.done) ends[i] = step.value;
      });
    }
    expect(ends[0]).toEqual(first);
    expect(ends[1]).toEqual(first);
    expect(finish(play(6)).hash).not.toBe(first.hash);
  });
});

describe('results and labels', () => {
  test('the first winner stands, and nothing moves after it', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    match.order(hero, { type: 'Move', x: 3000, y: 1000 });
    match.ticks(3);
    match.world.declareWinner('blue', 'nexus_destroyed');
    match.world.declareWinner('red', 'nexus_destroyed');
    const { x } = hero;
    match.run(1);
    expect(match.world).toMatchObject({ winner: 'blue', tick: 3 });
    expect(hero.x).toBe(x);
    expect(match.eventsOf('GameOver')).toHaveLength(1);
  });

  test('nested casts of one hero bring the outer label back, errors included', () => {
    const { world } = scenario();
    const hero = world.spawnHero({ playerId: 'p', team: 'blue', heroId: 'nobody_knows' });
    const { Q, W } = hero.heroDef!.skills;
    const label = () => world.activeCastByCaster.get(hero.id)?.label;
    world.setCombatDebugHooks({ onDamageTrace: () => {}, resolveUnitBreakdownKey: () => undefined });
    world.runWithActiveCast(hero, Q, 2, () => {
      expect(() =>
        world.runWithActiveCast(hero, W, 1, () => {
          expect(label()).toBe('[W] nobody_knows_W Lv.1');
          throw new Error('kit');
        }),
      ).toThrow('kit');
      expect(label()).toBe('[Q] nobody_knows_Q Lv.2');
    });
    expect(label()).toBeUndefined();
  });
});

describe('sight', () => {
  test('is asked unit by unit before the first update, and then as of the last one', () => {
    const match = scenario({ fog: true });
    const { world } = match;
    const viewer = match.hero('blue', { x: 1000, y: 1000 });
    const near = match.hero('red', { x: 1900, y: 1000 });
    const far = match.hero('red', { x: 4000, y: 4000 });
    expect([near, far].map((unit) => world.isUnitVisibleToTeam('blue', unit))).toEqual([true, false]);
    match.ticks(3);
    near.x = 5000;
    expect(world.isUnitVisibleToTeam('blue', near)).toBe(true);
    match.ticks(3);
    expect(world.isUnitVisibleToTeam('blue', near)).toBe(false);

    world.setUnitPosition(near.id, 1800, 1000);
    match.ticks(1);
    viewer.ccMask |= 1 << 18;
    expect(world.isUnitVisibleToTeam('blue', near)).toBe(true);
    expect(world.isUnitVisibleToViewer(viewer, near)).toBe(false);
  });
});
