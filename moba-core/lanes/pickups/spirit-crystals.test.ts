/*
 * Checks the life of a crystal in simulated matches: when and where it appears, how long it stays
 * and who may collect it with what reward. The placement tests let the schedule run on the real
 * map, whereas the collection tests put a crystal at a known point and advance a tick or two.
 * Results are read from living units, the spawner, team essence and recorded events.
 */
import { describe, expect, test } from 'vitest';
import type { BotSeat } from '#core/bots/agent/bot-seat';
import { dist } from '#core/kernel/geometry';
import { listAliveSpiritCrystals } from '#core/lanes/pickups/spirit-crystals';
import type { Unit } from '#core/model/unit';
import { laneScenario } from '#core/testing/lane-scenario';
import { type Scenario, scenario } from '#core/testing/scenario';

const crystalsOf = ({ world }: Scenario) => listAliveSpiritCrystals(world.units);

/**
 * A blue hero holding the item that the collection tests rely on. The inventory entry is only
 * partly filled, hence the cast.
 */
function commander(match: Scenario, x: number, heroId = 'lyra'): Unit {
  const hero = match.hero('blue', { x, y: 3000, heroId });
  hero.inventory[0] = { itemId: 'i_sup1' } as never;
  return hero;
}

describe('where and when crystals appear', () => {
  test('two at 45 s, one of them in the river, then one at a time on safe ground, five at most', () => {
    const match = laneScenario({ map: 'real', structures: true });
    const { world } = match;
    match.run(44.9);
    expect(crystalsOf(match)).toHaveLength(0);
    match.run(0.2);
    expect(crystalsOf(match)).toHaveLength(2);
    // Only jungle crystals move the balance. A value of 1 or -1 after two spawns means that one
    // went to a half and the other to the river.
    expect(Math.abs(world.spiritCrystal.getStats().sideBalance)).toBe(1);
    const spawned: Unit[] = [];
    // Three more crystals follow at most 45 s apart, so the fifth is there by 180 s. The first
    // pair lasts until 225 s, so all five are alive at about 215 s.
    match.run(170);
    spawned.push(...crystalsOf(match));
    expect(spawned).toHaveLength(5);
    match.run(40);
    expect(crystalsOf(match).length).toBeLessThanOrEqual(5);
    const { fountain } = world.map;
    for (const { x, y } of spawned) {
      expect(world.navGrid.isWalkable(x, y, 'neutral')).toBe(true);
      // The spawner keeps 3500 away from fountains; the check leaves a little slack.
      expect(
        Math.min(dist(x, y, fountain.blue.x, fountain.blue.y), dist(x, y, fountain.red.x, fountain.red.y)),
      ).toBeGreaterThan(3400);
      // Less than the 1600 the spawner aims for, since it settles for the farthest spot it found
      // when none is that far. Comparing x skips the crystal itself.
      for (const other of spawned)
        if (other.x !== x) expect(dist(x, y, other.x, other.y)).toBeGreaterThan(800);
    }
  });

  test('the halves of the jungle take turns, and maps without a jungle have none', () => {
    const match = laneScenario({ map: 'real' });
    const { spiritCrystal, rng } = match.world;
    spiritCrystal.sideBalance = 2;
    // Choosing a bucket leaves the balance alone, so blue stays two ahead through all 40 draws and
    // its half must not turn up.
    const buckets = Array.from({ length: 40 }, () => spiritCrystal.chooseFairBucket(300, rng.jungle));
    expect(new Set(buckets)).toEqual(new Set(['river', 'red_half']));
    const bridge = laneScenario({ map: 'real', modeId: 'aram', atSec: 100 });
    bridge.run(1);
    expect(crystalsOf(bridge)).toHaveLength(0);
  });

  test('they last three minutes', () => {
    const match = laneScenario();
    match.world.spawnSpiritCrystal(3000, 3000);
    match.run(179.9);
    expect(crystalsOf(match)).toHaveLength(1);
    match.run(0.2);
    expect(crystalsOf(match)).toHaveLength(0);
  });
});

describe('who collects a crystal', () => {
  test('the commander alone, though another hero stands nearer; it gets haste, mana and experience', () => {
    const match = scenario();
    const { world } = match;
    // 150 from the crystal, so the pickup reach of 125 suffices only together with the hero's own
    // radius.
    const hero = commander(match, 3150);
    const nearer = match.hero('blue', { x: 3010, y: 3000 });
    const enemy = match.hero('red', { x: 3005, y: 3000 });
    match.hero('red', { x: 6000, heroId: 'lyra' });
    hero.mp = 0;
    match.ticks(1);
    const { ms } = hero.stats;
    // Three pickups within a few ticks, well inside the 5 s of haste, so the stacks build up: 18
    // %, then 30 %, then no further.
    const speeds = [1, 2, 3].map(() => {
      world.spawnSpiritCrystal(3000, 3000);
      match.ticks(2);
      return hero.stats.ms / ms;
    });
    expect(speeds[0]).toBeCloseTo(1.18, 1);
    expect(speeds[1]).toBeCloseTo(1.3, 1);
    expect(speeds[2]).toBeCloseTo(speeds[1]!);
    // Three pickups restore at least 25 each.
    expect(hero.mp).toBeGreaterThan(75);
    expect(hero.xp).toBeGreaterThan(nearer.xp);
    expect(enemy.xp).toBe(0);
    expect(world.minionDoctrine.teams.blue).toMatchObject({
      spiritEssence: 150 + 3 * 45,
      crystalsCollected: 3,
    });
    expect(match.eventsOf('MinionDoctrineUpdated')[2]).toMatchObject({
      action: 'crystal_pickup',
      summary: `辅助 ${hero.name} 拾取灵兵晶核，获得 +45 灵力（累计 3 枚）`,
    });
    // Runs past the end of the haste, after which the speed is back at its old value.
    match.run(5);
    expect(hero.stats.ms).toBeCloseTo(ms);
  });

  test('also when the team’s essence is full', () => {
    const match = scenario();
    const hero = commander(match, 3000);
    // 600 is the cap. The crystal is still used up and counted, and only the message differs.
    match.world.minionDoctrine.teams.blue.spiritEssence = 600;
    match.world.spawnSpiritCrystal(3000, 3000);
    match.ticks(1);
    expect(match.eventsOf('MinionDoctrineUpdated')).toMatchObject([
      { summary: `辅助 ${hero.name} 夺取灵兵晶核（灵力已满 600，累计 1 枚）` },
    ]);
    expect(crystalsOf(match)).toHaveLength(0);
  });

  test('in a team of three, the hero who commands although it plays a lane', () => {
    const match = scenario({ modeId: 'classic_3v3' });
    const hero = match.hero('blue', { x: 3000, y: 3000 });
    // Gives every hero a lane role, so the right to command cannot come from a support seat.
    match.world.ai.getSeat = () => ({ role: 'top' }) as BotSeat;
    match.world.spawnSpiritCrystal(3000, 3000);
    match.ticks(1);
    expect(match.world.minionDoctrine.canHeroCommand(hero, false)).toBe(true);
    expect(crystalsOf(match)).toHaveLength(0);
  });
});
