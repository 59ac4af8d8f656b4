/*
 * Plays through the life of structures on the real map: the order in which they open, inhibitor
 * respawn, the end of the match, turret gold and self-repair. The helpers find structures by their
 * map name and fell them with one huge hit. Flags, respawns and payments are worked out while the
 * match runs, so the tests advance it by a tick or more before they look.
 */
import { describe, expect, test } from 'vitest';
import type { Unit } from '#core/model/unit';
import { laneMinion, laneScenario, livingMinions } from '#core/testing/lane-scenario';
import type { Scenario, ScenarioOptions } from '#core/testing/scenario';

function withStructures(options: ScenarioOptions & { atSec?: number } = {}) {
  const match = laneScenario({ map: 'real', structures: true, ...options });
  const structure = (mapId: string) => match.world.allStructures.find(({ name }) => name === mapId)!;
  // Names of the red structures that are standing and can be attacked, joined into one string.
  const open = () =>
    match.world.allStructures
      .filter(({ team, selectable, alive }) => team === 'red' && selectable && alive)
      .map(({ name }) => name)
      .join(' ');
  return { match, structure, open };
}

/** Destroys the structure with a single hit, ignoring its protection. */
function destroy(match: Scenario, structure: Unit, source: Unit | null = null): void {
  match.world.dealDamage({ source, target: structure, amount: 1e6, damageType: 'true' });
  expect(structure.alive).toBe(false);
}

/**
 * Sums nothing: of two payments with the same reason, the later one would replace the earlier.
 * Tests that look at a second fall therefore clear the events first.
 */
const goldFor = (match: Scenario, hero: Unit) =>
  Object.fromEntries(
    match
      .eventsOf('Gold')
      .flatMap(({ unitId, reason, amount }) => (unitId === hero.id ? [[reason, amount]] : [])),
  );

describe('the way to the nexus', () => {
  test('opens lane by lane: outer turret, inner turrets, inhibitor, the nexus’ turrets, the nexus', () => {
    const { match, structure, open } = withStructures();
    const outer = 'tw_top_1_r tw_mid_1_r tw_bot_1_r';
    match.ticks(1);
    expect(open().split(' ').sort()).toEqual(outer.split(' ').sort());
    const opened: string[] = [];
    for (const id of ['tw_mid_1_r', 'tw_mid_2_r', 'tw_mid_3_r', 'inh_mid_r', 'tw_nex_a_r', 'tw_nex_b_r']) {
      // Comparing with the state before leaves just the names that this fall has opened.
      const before = open();
      destroy(match, structure(id));
      match.ticks(1);
      opened.push(
        open()
          .split(' ')
          .filter((name) => !before.includes(name))
          .join(' '),
      );
    }
    // The empty entry is the first nexus turret: its fall opens nothing, because the nexus waits
    // for both.
    expect(opened).toEqual([
      'tw_mid_2_r',
      'tw_mid_3_r',
      'inh_mid_r',
      'tw_nex_a_r tw_nex_b_r',
      '',
      'nexus_red',
    ]);
  });

  test('closes again when an inhibitor respawns; until then its lane gets super minions', () => {
    const { match, structure, open } = withStructures({ atSec: 200 });
    const { world } = match;
    const inhibitor = structure('inh_mid_r');
    inhibitor.selectable = true;
    destroy(match, inhibitor);
    match.run(1.1);
    expect(open()).toContain('tw_nex_a_r');
    world.minions.paused = false;
    match.runUntil(() => livingMinions(match, 'blue', 'mid').length >= 7, 20);
    // Looks at both teams and all lanes, so a super minion in the wrong place would show up in the
    // set.
    const supers = livingMinions(match).filter(({ minionData }) => minionData!.minionType === 'super');
    expect(new Set(supers.map(({ team, minionData }) => `${team} ${minionData!.lane}`))).toEqual(
      new Set(['blue mid']),
    );

    world.minions.paused = true;
    const [fallen] = match.eventsOf('InhibitorDestroy');
    expect(fallen!.respawnAt - fallen!.timeSec).toBe(300);
    for (const minion of livingMinions(match)) minion.alive = false;
    // Jumps straight to the respawn time, at 30 ticks per second, instead of simulating five
    // minutes.
    world.tick = Math.ceil(fallen!.respawnAt * 30);
    // Stands in the very centre, where the inhibitor will reappear and block the ground.
    const besieger = match.hero('blue', { x: inhibitor.x, y: inhibitor.y });
    // The inhibitor revives after the flags of that tick were set, so the nexus turrets close one
    // tick later.
    match.ticks(2);
    expect(inhibitor).toMatchObject({ alive: true, hp: inhibitor.stats.maxHp });
    expect(match.eventsOf('InhibitorRespawn')).toHaveLength(1);
    expect(open()).not.toContain('tw_nex');
    expect(world.structures.getDownEnemyInhibitors(world.units, 'blue').size).toBe(0);
    expect(world.navGrid.isWalkable(inhibitor.x, inhibitor.y, 'blue')).toBe(false);
    // The hero must have been moved out, since its old place has just been shown to be blocked.
    expect(world.navGrid.isWalkable(besieger.x, besieger.y, 'blue'), 'it would be stuck inside').toBe(true);
  });

  test('ends with the nexus, whoever strikes last, and with it the match', () => {
    const { match, structure } = withStructures({ modeId: 'aram' });
    const { world } = match;
    for (const { name, kind } of world.allStructures) {
      // Clears everything red except the nexus, which leaves it open to attack.
      if (name.endsWith('_r') && kind !== 'nexus') destroy(match, structure(name));
    }
    match.ticks(1);
    const nexus = structure('nexus_red');
    // Low enough for a lone minion to finish it, so no hero takes part in the win.
    nexus.hp = 100;
    laneMinion(match, 'blue', 'cannon', { x: nexus.x - 600, y: nexus.y });
    match.runUntil(() => world.winner !== null, 20);
    expect(world).toMatchObject({ winner: 'blue', winReason: 'nexus_destroyed' });
    expect(match.eventsOf('GameOver')).toHaveLength(1);
    const { tick } = world;
    // Running on must not advance the tick once a winner is set.
    match.run(1);
    expect(world.tick).toBe(tick);
  });
});

describe('what a fallen turret pays', () => {
  test('everybody a little, and the rest to those who stand near, not to a killer far away', () => {
    const { match, structure } = withStructures({ atSec: 400 });
    const turret = structure('tw_mid_1_r');
    // At 900 the first hero counts as near the turret; at 1300 the second does not.
    const [near, killer] = [900, 1300].map((dx) => match.hero('blue', { x: turret.x + dx, y: turret.y })) as [
      Unit,
      Unit,
    ];
    match.ticks(1);
    turret.turretData!.platesRemaining = 2;
    destroy(match, turret, killer);
    match.ticks(1);
    // The killer gets the team's share alone, while the hero nearby also collects the last-hit
    // gold without having struck.
    expect(goldFor(match, killer)).toEqual({ tower_team: 50 });
    expect(goldFor(match, near)).toEqual({
      tower_team: 50,
      turret_plate: 250,
      first_tower_local: 300,
      tower_lasthit: 250,
    });
    const second = structure('tw_top_2_r');
    match.events.length = 0;
    destroy(match, second, killer);
    match.ticks(1);
    // Neither hero has moved to this lane, and now the last-hit gold goes to the killer. The
    // first-turret bonus does not come a second time.
    expect(goldFor(match, killer)).toEqual({ tower_team: 50, tower_lasthit: 675 });
    expect(match.eventsOf('TowerDestroy')).toMatchObject([
      { mapId: 'tw_top_2_r', team: 'red', killerId: killer.id },
    ]);
  });

  test('nobody for its plates when it falls to minions alone, but it is the first turret', () => {
    const { match, structure } = withStructures({ atSec: 400 });
    // Far from the turret, so the hero can receive nothing but the team's share.
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    const minion = laneMinion(match, 'blue', 'cannon', { x: 1000, y: 1000 });
    destroy(match, structure('tw_top_1_r'), minion);
    match.ticks(1);
    expect(goldFor(match, hero)).toEqual({ tower_team: 50 });
    expect(match.world.structures.firstTowerKillerTeam).toBe('blue');
  });
});

test('a structure repairs itself without attacks: an inhibitor after 8, the nexus after 10 seconds', () => {
  const { match, structure } = withStructures();
  const [inhibitor, nexus] = [structure('inh_top_b'), structure('nexus_blue')] as const;
  for (const unit of [inhibitor, nexus]) Object.assign(unit, { hp: 1000, lastDamagedAt: 0 });
  match.run(9);
  // The inhibitor gains 15 per second, or 0.5 per tick, from second 8 on. With the tick at 8
  // included that makes 31 ticks by second 9: 15.5, rounded to 1016. The nexus is still waiting.
  expect([inhibitor.hp, nexus.hp].map(Math.round)).toEqual([1016, 1000]);
  match.run(2);
  expect([inhibitor.hp, nexus.hp].map(Math.round)).toEqual([1046, 1021]);
});
