/*
 * Checks when camps spawn and return, how monsters grow with hero levels and match time, and how
 * dragon elements are drawn. Most scenarios jump the clock with skipTo to just before and exactly
 * at a deadline, so an event that comes early fails as surely as one that comes late. The expected
 * numbers are written out by hand and depend on JUNGLE_CONFIG and the mode's times, so a balance
 * change there has to be followed here.
 */
import { describe, expect, test } from 'vitest';
import { BARON_PIT, DRAGON_PIT, type JungleCampType } from '#core/jungle/camp/camps';
import { JUNGLE_CONFIG, scaleCampMonsterStats } from '#core/jungle/jungle-config';
import type { DragonElement } from '#core/model/systems';
import { jungleScenario, monstersOf, placeCamp, skipTo, slay } from '#core/testing/jungle-scenario';
import type { Scenario } from '#core/testing/scenario';
import { getJungleCallbacks } from '#core/world/system-callbacks';

/**
 * The map keeps an entry for camps that are empty, hence the filter. Its order is that in which
 * createCamps adds the camps, so the comparisons below check the order as well.
 */
const campsUp = ({ world }: Scenario) =>
  [...world.jungle.getCampAliveMap()].filter(([, { alive }]) => alive).map(([id]) => id);

describe('the clock of the jungle', () => {
  test('brings the camps, then the crabs, the dragon and the pioneer', () => {
    const match = jungleScenario({ map: 'real' });
    const { camps, crabs } = match.world.map;
    const campIds = camps.map(({ id }) => id);
    const crabIds = crabs.map(({ id }) => id);
    skipTo(match, 89.9);
    expect(campsUp(match)).toEqual([]);
    skipTo(match, 90);
    expect(campsUp(match)).toEqual(campIds);
    expect(campIds).toHaveLength(14);
    skipTo(match, 210);
    expect(campsUp(match)).toEqual([...campIds, ...crabIds]);
    skipTo(match, 299.9);
    // Counted from the 299 passed in, not from the match clock at 299.9: 300 - 299 = 1 and 480 -
    // 299 = 181. The second number is the wait for the pioneer, the first monster of the baron's
    // pit.
    expect(match.world.jungle.getObjectiveRespawnSec(299)).toEqual({ dragonSec: 1, baronSec: 181 });
    skipTo(match, 300);
    expect(campsUp(match)).toEqual([...campIds, ...crabIds, DRAGON_PIT]);
    skipTo(match, 480);
    expect(monstersOf(match, BARON_PIT)[0]!.monsterData!.monsterType).toBe('pioneer');
  });

  test('brings a camp back once it is empty, as strong as the heroes are by then', () => {
    const match = jungleScenario({ map: 'real' });
    const hero = match.hero('blue', { level: 8 });
    // Levels 8 and 10 average 9, and the multipliers expected for the returning wolf are those of
    // the level 9 row further down: 2.05, 1.8 and 1.35.
    match.hero('red', { level: 10 });
    const idsOf = (campId: string) => monstersOf(match, campId).map(({ id }) => id);
    skipTo(match, 400);
    const [wolf, ...young] = monstersOf(match, 'camp_wolf');
    // The wolf of the first spawn still has its unscaled stats, which serve as the base for the
    // numbers below.
    expect(wolf!.stats).toMatchObject({ maxHp: 1600, ad: 30 });
    slay(match, hero, wolf!);
    slay(match, hero, young[0]!);
    skipTo(match, 600);
    // 200 s after two of the three wolves died nothing has come back, because the wait only starts
    // when the last one is gone.
    expect(idsOf('camp_wolf')).toEqual([young[1]!.id]);

    match.run(5);
    // Both camps are emptied at 605 s, so the wolves are due 135 s later at 740 and the blue camp
    // 300 s later at 905.
    for (const monster of [young[1]!, ...monstersOf(match, 'camp_blue')]) slay(match, hero, monster);
    skipTo(match, 739.9);
    expect(idsOf('camp_wolf')).toEqual([]);
    skipTo(match, 740);
    const [returned] = monstersOf(match, 'camp_wolf');
    expect(returned!.stats).toMatchObject({ maxHp: Math.round(1600 * 2.05), ad: 54 });
    // 55 and 65 are the large wolf's own share, after 30 each for its two companions. Experience
    // grows to 65 × 1.35, rounded to 88, while gold stays as it is.
    expect(returned!.monsterData).toMatchObject({ goldReward: 55, xpReward: Math.round(65 * 1.35) });
    skipTo(match, 904.9);
    expect(idsOf('camp_blue')).toEqual([]);
    skipTo(match, 905);
    expect(idsOf('camp_blue')).toHaveLength(3);
  });

  test('gives the baron pit to two pioneers at most, then to the baron', () => {
    const match = jungleScenario({ map: 'real' });
    const hero = match.hero('blue');
    const slayAt = (sec: number) => {
      skipTo(match, sec);
      slay(match, hero, monstersOf(match, BARON_PIT)[0]!);
      // Read straight after the kill, while it still holds the time that this death has scheduled.
      return match.world.jungle.camps.get(BARON_PIT)!.respawnAt;
    };
    // 600 + 300 = 900 leaves room for a second pioneer. After that one the limit of two is
    // reached, so the next spawn is the baron at 1200, who himself takes 360 s to return.
    expect(slayAt(600)).toBe(900);
    expect(slayAt(900)).toBe(1200);
    skipTo(match, 1199.9);
    expect(monstersOf(match, BARON_PIT)).toEqual([]);
    expect(slayAt(1200)).toBe(1560);
    // If the first pioneer dies this late, the baron comes before a second one.
    const late = jungleScenario({ map: 'real' });
    skipTo(late, 900);
    slay(late, null, monstersOf(late, BARON_PIT)[0]!);
    // A second pioneer would be due at 900 + 300 = 1200, which is not before the baron's own time.
    expect(late.world.jungle.camps.get(BARON_PIT)!.respawnAt).toBe(1200);
  });

  test('takes away a pioneer that nobody killed, without a reward', () => {
    const match = jungleScenario({ map: 'real' });
    match.hero('blue');
    skipTo(match, 1000);
    // Fetched before it is removed, since the pit no longer lists it afterwards.
    const [pioneer] = monstersOf(match, BARON_PIT);
    skipTo(match, 1185);
    expect(pioneer!.alive).toBe(false);
    expect(monstersOf(match, BARON_PIT)).toEqual([]);
    // dismissPioneer clears the alive flag directly instead of dealing damage, so no kill may be
    // announced.
    expect(match.eventsOf('ObjectiveKill')).toEqual([]);
    skipTo(match, 1200);
    expect(monstersOf(match, BARON_PIT)[0]!.stats).toMatchObject({ maxHp: 15000, ad: 175 });
  });

  test('starts over with the world', () => {
    const match = jungleScenario({ map: 'real' });
    skipTo(match, 90);
    match.world.resetForLab();
    skipTo(match, 90);
    // Exactly one large and two small monsters: the camp has spawned again, and nothing from
    // before the reset is counted with it.
    expect(monstersOf(match, 'camp_red').map(({ name }) => name)).toEqual([
      '赤焰妖猿',
      '赤焰小猿',
      '赤焰小猿',
    ]);
  });
});

describe('monsters grow', () => {
  // Each row holds the level and the multipliers for health, attack and experience. 2.49 and 2.5
  // lie on either side of a rounding step, where attack goes from 1.1 to 1.2. The attack values
  // fit 1 + 0.1 × (rounded level - 1) up to level 18, whose 2.7 is also expected for 25.
  test.each([
    [-3, 1, 1, 1],
    [2.49, 1, 1.1, 1],
    [2.5, 1.15, 1.2, 1.025],
    [4, 1.3, 1.3, 1.075],
    [9, 2.05, 1.8, 1.35],
    [12, 2.37, 2.1, 1.35],
    [25, 2.49, 2.7, 1.35],
  ])('in camps with heroes of level %d', (level, hpMult, adMult, xpMult) => {
    const scale = scaleCampMonsterStats(level);
    expect(scale.hpMult).toBeCloseTo(hpMult);
    expect(scale.adMult).toBeCloseTo(adMult);
    expect(scale.xpMult).toBeCloseTo(xpMult);
  });

  // Pairs of rows separate the influences. Mountain and thunder dragons at level 18 share their
  // health but not their attack, so the element changes only the latter. The two late baron rows
  // differ only in time: 15000 at 1200 s plus 3 per second gives 17700 at 2100 s and 22200 at 3600
  // s.
  const objectives: [JungleCampType, DragonElement | null, number, number, Record<string, number>][] = [
    ['dragon', 'fire', 300, 4, { maxHp: 5730, ad: 100, xp: 150 }],
    ['dragon', 'mountain', 300, 18, { maxHp: 10290, ad: 213, xp: 330 }],
    ['dragon', 'thunder', 300, 18, { maxHp: 10290, ad: 95, xp: 330 }],
    ['dragon', 'cloud', 300, 6, { maxHp: 5730, ad: 50, xp: 150 }],
    ['baron_pit', null, 500, 8, { maxHp: 8225, ad: 125, xp: 300 }],
    ['baron_pit', null, 2100, 18, { maxHp: 17700, ad: 325, xp: 800 }],
    ['baron_pit', null, 3600, 18, { maxHp: 22200, ad: 520, xp: 800 }],
    ['crab', null, 210, 18, { maxHp: 5256, ad: 0, xp: 151 }],
  ];
  test.each(objectives)(
    'as objectives: %s %s at %d s and level %d',
    (type, element, atSec, level, expected) => {
      const match = jungleScenario({ atSec });
      match.hero('blue', { level });
      // Fixed before the camp is placed, so that the dragon's element does not depend on a draw.
      match.world.jungle.lockedSoulElement = element;
      const [monster] = placeCamp(match, type);
      const { maxHp, ad } = monster!.stats;
      expect({ maxHp, ad, xp: monster!.monsterData!.xpReward }).toEqual(expected);
    },
  );

  test('as elder dragons', () => {
    const match = jungleScenario({ atSec: 1800 });
    match.world.jungle.elderModeActive = true;
    const [elder] = placeCamp(match, 'dragon');
    expect(elder!.monsterData!.monsterType).toBe('elder_dragon');
    expect(Math.abs(elder!.stats.maxHp - 13650)).toBeLessThan(1);
    expect(elder!.stats.ad).toBe(200);
  });
});

describe('the elements of the dragons', () => {
  const elementsOf = (seed: number) => {
    const match = jungleScenario({ map: 'real', seed });
    const { jungle, rng } = match.world;
    const pit = jungle.camps.get(DRAGON_PIT)!;
    return Array.from({ length: 6 }, (_, index) => {
      // Emptied by hand instead of by a kill, so that every pass reads the dragon it has just
      // spawned.
      pit.aliveIds.clear();
      jungle.spawnCamp(pit, 300 * (index + 1), rng.jungle, getJungleCallbacks(match.world));
      return monstersOf(match, DRAGON_PIT)[0]!.monsterData!.dragonElement!;
    });
  };

  test('hang on the seed alone: three different ones, then the third for good', () => {
    const matches = Array.from({ length: 12 }, (_, seed) => elementsOf(seed));
    for (const [first, second, third, ...later] of matches) {
      expect(new Set([first, second, third]).size).toBe(3);
      expect(later).toEqual([third, third, third]);
    }
    // Seed 7 is played a second time, after all the others, to show that earlier matches leave no
    // trace in the draw.
    expect(elementsOf(7)).toEqual(matches[7]);
    const locked = new Set(matches.map(([, , third]) => third));
    // Guards against a draw that repeats itself but hardly varies: the twelve seeds must lock at
    // least three different elements.
    expect(locked.size).toBeGreaterThan(2);
    expect(JUNGLE_CONFIG.dragons.elements).toEqual(['fire', 'mountain', 'ocean', 'cloud', 'thunder']);
  });
});
