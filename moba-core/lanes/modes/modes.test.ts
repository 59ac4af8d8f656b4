/*
 * Plays small simulated matches to check the bot scaling of the doom mode, the endings of a duel
 * and the shrinking ring of the royale mode. Each test sets up a scenario, writes the state it
 * needs straight into the world, causes deaths through `kill` and then advances ticks so that the
 * match can react. Results are read from the world's winner and reason, or from unit stats. The
 * setup helpers build a new match per call, so no state passes between tests.
 */
import { describe, expect, test } from 'vitest';
import { isWithin } from '#core/kernel/geometry';
import { getDoomScaling } from '#core/lanes/modes/doom-scaling';
import type { Unit } from '#core/model/unit';
import { laneMinion, laneScenario } from '#core/testing/lane-scenario';
import { type Scenario, scenario } from '#core/testing/scenario';

/**
 * Goes through the normal damage path with far more damage than any health here. Without a source
 * nobody is credited with the death.
 */
function kill(match: Scenario, target: Unit, source: Unit | null = null): void {
  match.world.dealDamage({ source, target, amount: 1e6, damageType: 'true' });
}

describe('doom bots', () => {
  test('everybody on the red side is stronger, and grows for twenty minutes', () => {
    const match = scenario({ modeId: 'doom' });
    const base = { x: 3000, y: 3000 };
    const [hero, foe] = [match.hero('blue', base), match.hero('red', base)];
    const [minion, enemy] = (['blue', 'red'] as const).map((team) => laneMinion(match, team, 'cannon', base));
    // Stats are stored on the unit, so moving the clock changes nothing until they are
    // recalculated. Reading attack damage after a call of this function therefore gives fresh
    // values too.
    const ratio = () => {
      for (const unit of [hero, foe]) match.world.recalcUnitStats(unit);
      return foe.stats.maxHp / hero.stats.maxHp;
    };
    expect([ratio(), foe.stats.ad / hero.stats.ad]).toEqual([1.25, 1.25]);
    expect(foe.stats.cdr - hero.stats.cdr).toBeCloseTo(0.2);
    expect(enemy!.stats.maxHp / minion!.stats.maxHp).toBeCloseTo(1.25);
    match.world.timeSec = 600;
    // Ten minutes at 0.025 a minute add a quarter: 1.25 * (1 + 0.25) = 1.5625.
    expect(ratio()).toBeCloseTo(1.25 * 1.25);
    match.world.timeSec = 1800;
    // Thirty minutes would give 1.75 as the second factor; 1.5 shows that growth stops after
    // twenty, at 20 * 0.025.
    expect(ratio()).toBeCloseTo(1.25 * 1.5);
  });

  test('there are three levels', () => {
    expect([1, 2, 3, 9].map((level) => getDoomScaling(level).statMult)).toEqual([1.25, 1.25, 1.45, 1.7]);
  });
});

describe('a duel ends', () => {
  const duel = () => {
    const match = laneScenario({ modeId: 'classic_1v1', map: 'real', structures: true });
    const hero = match.hero('blue', { x: 7400, y: 7400 });
    const foe = match.hero('red', { x: 7500, y: 7500 });
    return { match, hero, foe };
  };
  // Title, expected reason and the act that brings it about. Blue has to win in each row, because
  // the shared assertion names blue.
  const endings: [string, string, (scene: ReturnType<typeof duel>) => void][] = [
    ['with the first death', 'duel_first_blood', ({ match, hero, foe }) => kill(match, foe, hero)],
    [
      'with a death to minions',
      'duel_first_blood',
      ({ match, foe }) => kill(match, foe, laneMinion(match, 'blue', 'melee', { x: 7400, y: 7400 })),
    ],
    [
      'with the first turret',
      'duel_first_tower',
      ({ match }) => kill(match, match.world.allStructures.find(({ name }) => name === 'tw_mid_1_r')!),
    ],
    [
      'with the hundredth last hit',
      'duel_100_cs',
      ({ match, hero }) => {
        // One below the threshold, so the single minion killed next makes it exactly 100.
        hero.cs = 99;
        kill(match, laneMinion(match, 'red', 'melee', { x: 7400, y: 7400 }), hero);
      },
    ],
    [
      'with the nexus, whatever else the tick brings',
      'nexus_destroyed',
      ({ match, hero, foe }) => {
        // The nexus falls first and red draws first blood in the same tick. Blue still wins, so
        // the nexus outranks the duel's own conditions.
        kill(match, match.world.allStructures.find(({ name }) => name === 'nexus_red')!);
        kill(match, hero, foe);
      },
    ],
  ];
  test.each(endings)('%s: %s', (_what, winReason, act) => {
    const scene = duel();
    scene.match.ticks(1);
    act(scene);
    // The act only changes the world; the winner is looked at after one more tick.
    scene.match.ticks(1);
    expect(scene.match.world).toMatchObject({ winner: 'blue', winReason });
  });

  test('not with a death that is nobody’s doing', () => {
    const { match, foe } = duel();
    kill(match, foe);
    match.ticks(2);
    expect(match.world.winner).toBeNull();
  });
});

describe('the closing ring', () => {
  // Jumps straight to a phase with its timer at zero. The order of the heroes matters to the
  // tests: index 0 is blue, 1 and 2 are red.
  const inPhase = (phaseIndex: number) => {
    const match = scenario({ modeId: 'royale', map: 'real' });
    const { royaleZone: ring, map } = match.world;
    Object.assign(ring!, { phaseIndex, phaseElapsed: 0 });
    const centre = { x: map.width / 2, y: map.height / 2 };
    const heroes = (['blue', 'red', 'red'] as const).map((team) => match.hero(team, centre));
    return { match, heroes: heroes as [Unit, Unit, Unit] };
  };

  test('lets the dead come back inside it until its last phase, and then no more', () => {
    const { match, heroes } = inPhase(4);
    const [, first, second] = heroes;
    kill(match, first);
    // The phase changes before a tick has run, yet the first hero keeps its respawn. What counts
    // is the phase at the moment of death.
    Object.assign(match.world.royaleZone!, { phaseIndex: 5, phaseElapsed: 0 });
    match.ticks(1);
    kill(match, second);
    match.ticks(1);
    // Red has nobody alive here, but one hero is still due to return, so the match goes on.
    expect([first.respawnAt > 0, second.respawnAt, match.world.winner]).toEqual([true, 0, null]);
    match.runUntil(() => first.alive, 30);
    const { centerX, centerY, currentRadius } = match.world.royaleZone!;
    expect(isWithin(first, { x: centerX, y: centerY }, currentRadius)).toBe(true);
    kill(match, first);
    match.ticks(1);
    expect(match.world).toMatchObject({ winner: 'blue', winReason: 'royale_last_team' });
  });

  const ties: [string, number, string][] = [
    ['more kills win', 1, 'blue'],
    ['with as many kills the later death wins', 0, 'red'],
  ];
  test.each(ties)('when both teams fall at once, %s', (_what, blueKills, winner) => {
    const { match, heroes } = inPhase(5);
    heroes[0].kills = blueKills;
    match.run(0.5);
    // Blue dies first and the two reds after it, all within one tick. With equal kills this order
    // makes red the winner.
    for (const hero of heroes) kill(match, hero);
    match.ticks(1);
    expect(match.world).toMatchObject({ winner, winReason: 'royale_last_team' });
  });
});
