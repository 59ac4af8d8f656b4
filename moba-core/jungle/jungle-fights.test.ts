/*
 * Plays scripted jungle clears and baron fights with roster heroes and holds the outcome to fixed
 * bounds, so changes to monster, hero or respawn numbers that shift the balance show up here. Each
 * case sets up its own match or fight, so the cases do not depend on each other's order.
 */
import { describe, expect, test } from 'vitest';
import { jungleScenario } from '#core/testing/jungle-scenario';
import {
  BLUE_CLEAR,
  clearCamps,
  fightItOut,
  gatherAtPit,
  spawnJungler,
} from '#core/testing/scripted-jungler';

// Compares the strength of the jungle with the heroes of the roster, on the real map.

test.each(['pk_jianxian', 'libai', 'wukong_jade', 'lan_zephyr'])(
  'the first clear of %s ends between 3:00 and 3:40',
  (heroId) => {
    const match = jungleScenario({ map: 'real', structures: true, atSec: 40 });
    const jungler = spawnJungler(match, heroId);
    const clears = clearCamps(match, jungler);
    expect(clears.map(({ campId }) => campId)).toEqual(BLUE_CLEAR);
    const { clearedAt, level } = clears.at(-1)!;
    // In seconds of match time: 180 is 3:00 and 220 is 3:40.
    expect(clearedAt).toBeGreaterThanOrEqual(180);
    expect(clearedAt).toBeLessThanOrEqual(220);
    // Compared as a pair, so that a failure shows both survival and level.
    expect([jungler.alive, level]).toEqual([true, 4]);
  },
);

describe('the baron', () => {
  const early = { atSec: 21 * 60, level: 13, items: 3 };
  const late = { atSec: 30 * 60, level: 18, items: 5 };

  test.each([
    ['pk_jianxian', early],
    ['libai', early],
    ['aeria_frost_archer', early],
    ['orik', early],
    ['pk_jianxian', late],
  ])('kills %s, who came alone: %o', (heroId, party) => {
    const fight = gatherAtPit('pit_baron', [heroId], party);
    fightItOut(fight);
    expect([fight.heroes[0]!.alive, fight.monster.alive]).toEqual([false, true]);
  });

  test.each([
    [['pk_jianxian', 'libai', 'aeria_frost_archer']],
    [['orik', 'vespera', 'valeria_hex_sheriff']],
    [['wukong_jade', 'lyra', 'vagner']],
  ])('falls to %s, who all live', (heroIds) => {
    const fight = gatherAtPit('pit_baron', heroIds, early);
    // The lower bound guards against a baron that falls too quickly, which survival alone would
    // not reveal.
    expect(fightItOut(fight)).toBeGreaterThan(15);
    expect(fight.monster.alive).toBe(false);
    expect(fight.heroes.every(({ alive }) => alive)).toBe(true);
  });
});
