/*
 * Sets up small lane scenarios and checks which enemy a minion picks, how a call for help
 * overrides that pick, and how much minion damage is estimated. The first group places units and
 * calls the picker directly, so no time passes. The other tests advance the match or trigger the
 * call through damage, so the wave manager's own steps are covered too. Distances are given edge
 * to edge where possible, because the picker compares them in that form.
 */
import { describe, expect, test } from 'vitest';
import { mageSpellDamage } from '#core/lanes/minion-damage-estimate';
import { pickMinionTarget } from '#core/lanes/minion-targeting';
import type { Vec2 } from '#core/model/basics';
import type { MinionType } from '#core/model/minions';
import type { Unit } from '#core/model/unit';
import { laneMinion, laneScenario } from '#core/testing/lane-scenario';
import type { Scenario } from '#core/testing/scenario';

const HERE: Vec2 = { x: 3000, y: 3000 };
/** A position for a unit of the given radius, at this distance from the edge of a melee minion at `HERE`. */
const away = (edge: number, radius: number): Vec2 => ({ x: HERE.x + edge + 48 + radius, y: HERE.y });

/**
 * Rebuilds the spatial hash first, because the tests place and move units by hand and the picker
 * finds its candidates through that hash.
 */
function pick({ world }: Scenario, minion: Unit): Unit | null {
  world.rebuildSpatialHash();
  const { units, timeSec, isUnitVisibleToTeam, getUnit, ai, spatialHash, map } = world;
  return pickMinionTarget(
    minion,
    units,
    timeSec,
    isUnitVisibleToTeam,
    getUnit,
    ai.telemetry,
    spatialHash,
    map,
  );
}

describe('whom a minion fights', () => {
  type Place = (match: Scenario, friends: { hero: Unit; minion: Unit }) => Unit;
  const minion =
    (type: MinionType, edge: number, foe?: 'hero' | 'minion'): Place =>
    (match, friends) => {
      // The radius passed on is 48 for a melee minion and 46 for the others, so `edge` is the true
      // gap between the two bodies.
      const enemy = laneMinion(match, 'red', type, away(edge, type === 'melee' ? 48 : 46));
      if (foe) enemy.autoAttack.targetId = friends[foe].id;
      return enemy;
    };
  const hero =
    (edge: number, foe?: 'minion'): Place =>
    (match, friends) => {
      const enemy = match.hero('red', away(edge, 35));
      if (foe) enemy.autoAttack.targetId = friends[foe].id;
      return enemy;
    };
  const turret =
    (edge: number, set: Partial<Unit> = {}): Place =>
    (match) =>
      match.place('turret', 'red', { ...away(edge, 35), set });

  // Each row holds a title, the expected target and its rival. The two front line rows sit on
  // either side of a bonus of 35: a melee minion at 130 scores 95 and beats a ranged one at 100,
  // but at 140 it scores 105 and loses.
  const choices: [string, Place, Place][] = [
    [
      'whoever attacks a hero, before a nearer fight',
      minion('ranged', 500, 'hero'),
      minion('melee', 50, 'minion'),
    ],
    ['an enemy in a fight, before an idle one', minion('ranged', 500, 'minion'), minion('melee', 50)],
    [
      'the front line, when it is hardly farther',
      minion('melee', 130, 'minion'),
      minion('ranged', 100, 'minion'),
    ],
    [
      'the nearer one, when it is clearly nearer',
      minion('ranged', 100, 'minion'),
      minion('melee', 140, 'minion'),
    ],
    ['any minion, before a turret', minion('ranged', 500), turret(50)],
    ['a turret, before a hero', turret(400), hero(100, 'minion')],
    ['a hero that attacks minions, before another', hero(400, 'minion'), hero(100)],
    ['a hero, when there is nobody else', hero(520), turret(540)],
  ];
  test.each(choices)('%s', (_what, chosen, other) => {
    const match = laneScenario();
    const friends = {
      hero: match.hero('blue', { x: 3000, y: 2000 }),
      minion: laneMinion(match, 'blue', 'melee', { x: 3000, y: 2100 }),
    };
    const self = laneMinion(match, 'blue', 'melee', HERE);
    other(match, friends);
    const expected = chosen(match, friends);
    expect(pick(match, self)?.id).toBe(expected.id);
    // The picker also stores its choice on the minion, and both results must agree.
    expect(self.autoAttack.targetId).toBe(expected.id);
  });

  test('the one it fights already, unless another is clearly nearer', () => {
    const match = laneScenario();
    const self = laneMinion(match, 'blue', 'melee', HERE);
    const first = laneMinion(match, 'red', 'ranged', away(200, 46));
    // Called for its side effect: it stores `first` as the current target, which earns that unit a
    // bonus in the next pick.
    pick(match, self);
    // Stands on the other side with a gap of 140. The kept target at 200 scores 200 - 65 = 135, so
    // it still wins.
    const second = laneMinion(match, 'red', 'ranged', { x: HERE.x - 48 - 46 - 140, y: HERE.y });
    expect(pick(match, self)).toBe(first);
    // Ten units closer makes the gap 130, which beats 135.
    second.x += 10;
    expect(pick(match, self)).toBe(second);
  });

  test('structures from farther away once it stands before the enemy nexus', () => {
    const match = laneScenario();
    const { red } = match.world.map.nexus;
    const self = laneMinion(match, 'blue', 'melee', { x: red.x - 800, y: red.y - 800 });
    // A gap of 700 lies beyond the usual 525 but within the 720 that applies near the enemy nexus.
    const nexus = match.place('turret', 'red', { x: self.x + 48 + 35 + 700, y: self.y });
    expect(pick(match, self)).toBe(nexus);
    // Both units move by the same amount, so the gap stays 700 and only their place on the map
    // changes.
    self.x -= 700;
    nexus.x -= 700;
    expect(pick(match, self)).toBeNull();
  });
});

describe('a call for help', () => {
  test('turns the minions near the fight on the attacker for three seconds', () => {
    const match = laneScenario();
    const friend = match.hero('blue', { x: 3000, y: 3000 });
    const attacker = match.hero('red', { x: 3400, y: 3000, base: { range: 600 } });
    // Without movement speed the enemy stays within reach of `near`, so the target to fall back on
    // remains the same.
    const enemy = laneMinion(match, 'red', 'melee', { x: 2800, y: 2800, base: { ms: 0 } });
    const near = laneMinion(match, 'blue', 'ranged', { x: 2700, y: 2800 });
    const far = laneMinion(match, 'blue', 'ranged', { x: 2000, y: 2000 });
    match.ticks(2);
    expect(near.autoAttack.targetId).toBe(enemy.id);
    match.world.dealDamage({ source: attacker, target: friend, amount: 1, damageType: 'physical' });
    // No tick runs between the damage and this check, so the call must change the target at once.
    // `far` has no target because even the enemy minion is more than 1100 away.
    expect([near, far].map(({ autoAttack }) => autoAttack.targetId)).toEqual([attacker.id, null]);
    match.run(2.9);
    expect(near.autoAttack.targetId).toBe(attacker.id);
    // That makes 3.4 seconds in total. The margin is needed because an expired call is noticed at
    // the next retarget, up to a quarter of a second later.
    match.run(0.5);
    expect(near.autoAttack.targetId).toBe(enemy.id);
  });

  test('is followed against the nearer of two attackers, and never against unseen ones', () => {
    const match = laneScenario();
    const friend = match.hero('blue', { x: 3000, y: 3000 });
    // `level` is just 0.2 nearer than `first`, too little to take over the call, while `nearer`
    // leads by 200.
    const [first, level, nearer] = [3500, 3499.8, 3300].map((x) => match.hero('red', { x, y: 3000 })) as [
      Unit,
      Unit,
      Unit,
    ];
    const { world } = match;
    const self = laneMinion(match, 'blue', 'melee', { x: 3000, y: 3000 });
    const calledBy = (attacker: Unit, isVisible = true) => {
      world.minions.onHeroHarmHero(
        world.units,
        attacker,
        friend,
        world.timeSec,
        undefined,
        () => isVisible,
        world.getUnit,
      );
      return self.minionData!.aggroHeroId;
    };
    // Uses the closest attacker, so lack of sight is the reason for the refusal and not distance.
    expect(calledBy(nearer, false)).toBeNull();
    expect(calledBy(first)).toBe(first.id);
    expect(calledBy(level)).toBe(first.id);
    expect(calledBy(nearer)).toBe(nearer.id);
    expect(calledBy(first)).toBe(nearer.id);
    // A dead hero loses its hold on the minion, so the farther attacker is accepted again.
    nearer.alive = false;
    expect(calledBy(first)).toBe(first.id);
  });
});

test('a minion knows the damage it takes from enemy minions', () => {
  const match = laneScenario();
  // The large health pool keeps the victim alive while both attackers settle on it.
  const victim = laneMinion(match, 'red', 'melee', { x: 3000, y: 3000, base: { hp: 1e5 } });
  const mage = laneMinion(match, 'blue', 'mage', { x: 2700, y: 3000 });
  const melee = laneMinion(match, 'blue', 'melee', { x: 2900, y: 3000 });
  match.ticks(9);
  // Each mage attack adds 26 spell damage to its attack damage, whereas the melee minion deals
  // attack damage alone.
  const perSec = (mage.stats.ad + 26) * mage.stats.as + melee.stats.ad * melee.stats.as;
  expect(victim.minionData!.incomingMinionDps).toBeCloseTo(perSec);
  // The bonus of 16 joins the base of 26 before the factor applies: 42 * 1.13 = 47.46.
  expect(
    mageSpellDamage({ ...mage.minionData!, scaleCount: 5, doctrineTier: 2, doctrineAttackRank: 1 }),
  ).toBeCloseTo((26 + 16) * 1.13);
});
