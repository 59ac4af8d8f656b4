/*
 * Tests a match world from the outside: its defaults, repeatability, ending, cast labels and
 * sight. Most scenes come from the scenario helper, which places heroes, gives orders and runs
 * ticks, after which the tests read the world's state or its events. The repeatability test goes
 * furthest: it plays long random matches both in turn and interleaved, and compares their events
 * and a hash of the final state.
 */
import { describe, expect, test } from 'vitest';
import { Xoshiro128Random } from '#core/kernel/random-streams';
import type { MatchEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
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
    // Ids count from 1 in creation order without gaps, so a change in the spawn order of
    // structures changes their ids as well.
    expect(world.units.map(({ id }) => id)).toEqual(world.units.map((_, index) => index + 1));
    const shared = { sharedMap: world.map, sharedNavGrid: world.navGrid, skipSpawners: true };
    // A seed that is not a finite number is replaced by the default before the random streams are
    // created.
    expect(new MatchWorld({ ...shared, seed: Number.NaN }).rng.seed).toBe(20261127);
  });

  // In the second row the requested barrier of 5 brings back the mode's intro of 10, so the gates
  // open at 10 + 5 = 15. In the third, -3 is clamped to 0, which also removes the default intro.
  // In the last, the intro of 7 does not delay an unlock, as there is no barrier.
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
    // The layout is shared but the grid is not, so the walls counted below belong to this world
    // alone.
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

describe('a wild match of all heroes, with orders at random', () => {
  /** Yields after each tick, so that two matches can be played alternately. */
  function* play(seed: number): Generator<unknown, { events: MatchEvent[]; hash: string }> {
    // The test draws its choices from a stream of its own, so they do not use up numbers of the
    // match.
    const rng = new Xoshiro128Random(seed);
    const match = scenario({ seed, map: 'real', structures: true, spawners: true, fog: true });
    // Every registered hero takes part, crowded into a square 900 units wide with little health,
    // so that fights and kills happen within the 1200 ticks, or 40 seconds.
    const heroes = match.world.heroRegistry.list().map(({ id }, i) =>
      match.hero(i % 2 === 0 ? 'blue' : 'red', {
        heroId: id,
        x: rng.range(7000, 7900),
        y: rng.range(7000, 7900),
        level: 12,
        set: { hp: 300 },
      }),
    );
    for (let tick = 0; tick < 1200; tick++) {
      for (const hero of heroes) if (rng.chance(0.1)) match.order(hero, randomOrder(rng, hero, heroes));
      match.ticks(1);
      yield;
    }
    // One NaN spreads through later calculations without an error; this check finds it, and
    // infinities too.
    for (const unit of match.world.units) {
      expect([unit.x, unit.y, unit.hp, unit.mp, unit.gold, unit.facing].every(Number.isFinite)).toBe(true);
    }
    return { events: match.events, hash: hashWorldState(match.world) };
  }

  test('is the same for the same seed, one after the other and alternately', () => {
    const first = finish(play(5));
    // Two matches in which nothing happens would also be equal, so the comparison needs at least
    // one kill to mean something.
    expect(new Set(first.events.map(({ type }) => type))).toContain('Kill');

    // If worlds shared changing state, each run could repeat on its own and still differ when
    // another world is stepped between its ticks.
    const turns = [play(5), play(5)];
    const ends = turns.map((): unknown => undefined);
    while (ends.includes(undefined)) {
      turns.forEach((run, i) => {
        // A finished generator returns undefined on further calls; the ??= below keeps the result
        // it gave first.
        const step = run.next();
        if (step.done) ends[i] ??= step.value;
      });
    }
    expect(ends).toEqual([first, first]);
    // Shows that the hash depends on the seed and is not the same for any match.
    expect(finish(play(6)).hash).not.toBe(first.hash);
  });
});

/**
 * A for...of loop would drop the generator's return value, so the steps are taken by hand.
 */
function finish<T>(run: Generator<unknown, T>): T {
  let step = run.next();
  while (!step.done) step = run.next();
  return step.value;
}

/**
 * All candidates are built before one is picked, so the draws for unused orders are made too. Many
 * orders are senseless on purpose, such as attacking oneself. Cast is listed twice and so has 2
 * chances in 8.
 */
function randomOrder(rng: Xoshiro128Random, hero: Unit, heroes: readonly Unit[]): UnitCommand {
  const targetId = heroes[rng.int(0, heroes.length)]!.id;
  const x = hero.x + rng.range(-700, 700);
  const y = hero.y + rng.range(-700, 700);
  const targetKind = (['none', 'unit', 'point', 'direction'] as const)[rng.int(0, 4)]!;
  const cast = {
    type: 'Cast',
    slot: rng.int(0, 6),
    targetKind,
    targetId,
    x,
    y,
    angle: rng.range(0, 6),
  } as const;
  const orders: UnitCommand[] = [
    { type: 'Move', x, y, queue: rng.chance(0.2), analog: rng.chance(0.2) },
    { type: 'AttackUnit', targetId, noChase: rng.chance(0.3), sticky: rng.chance(0.5) },
    { type: 'AttackMove', x, y },
    cast,
    cast,
    { type: 'LevelUp', slot: rng.int(0, 4) },
    { type: 'UseItem', slot: rng.int(0, 13), x, y, targetId },
    { type: rng.chance(0.5) ? 'Stop' : 'Recall' },
  ];
  return orders[rng.int(0, orders.length)]!;
}

describe('results and labels', () => {
  test('the first winner stands, and nothing moves after it', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    match.order(hero, { type: 'Move', x: 3000, y: 1000 });
    match.ticks(3);
    match.world.declareWinner('blue', 'nexus_destroyed');
    match.world.declareWinner('red', 'nexus_destroyed');
    const { x } = hero;
    // The hero is still on its way to x = 3000, so an unchanged position shows that the world
    // really stands still.
    match.run(1);
    expect(match.world).toMatchObject({ winner: 'blue', tick: 3 });
    expect(hero.x).toBe(x);
    expect(match.eventsOf('GameOver')).toHaveLength(1);
  });

  test('nested casts of a hero restore the outer name, even after errors', () => {
    const { world } = scenario();
    const hero = world.spawnHero({ playerId: 'p', team: 'blue', heroId: 'nobody_knows' });
    const { Q, W } = hero.heroDef!.skills;
    const label = () => world.activeCastByCaster.get(hero.id)?.label;
    // Labels are recorded only while debug hooks are set; without this line they would all be
    // undefined.
    world.setCombatDebugHooks({ onDamageTrace: () => {}, resolveUnitBreakdownKey: () => undefined });
    world.runWithActiveCast(hero, Q, 2, () => {
      // The error is caught inside the outer cast, so the label can be checked after the inner
      // cast has failed and before the outer one ends.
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
    // Written directly, past setUnitPosition, so nothing marks sight as outdated and the old
    // answer stands until the next regular update.
    near.x = 5000;
    expect(world.isUnitVisibleToTeam('blue', near)).toBe(true);
    match.ticks(3);
    expect(world.isUnitVisibleToTeam('blue', near)).toBe(false);

    world.setUnitPosition(near.id, 1800, 1000);
    // One tick is enough here, because setUnitPosition has requested an update.
    match.ticks(1);
    // Team sight does not read the viewer's ccMask and stays true; the viewer's own sight does
    // read it.
    viewer.ccMask |= 1 << 18;
    expect(world.isUnitVisibleToTeam('blue', near)).toBe(true);
    expect(world.isUnitVisibleToViewer(viewer, near)).toBe(false);
  });
});
