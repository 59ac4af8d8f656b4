/*
 * Tests spawning through whole scenario worlds: structures, heroes, wards, stage units and the
 * reset of a lab. Most cases spawn something, let time pass if needed, and then compare the unit,
 * the world's lists or the emitted events. Many expected numbers come from modes and balance data,
 * so a change of balance can fail a test although spawning still works.
 */
import { describe, expect, test } from 'vitest';
import { createPlaceholderHeroDef } from '#core/heroes/hero-registry';
import { PLAIN_STATS } from '#core/testing/fixtures';
import { scenario } from '#core/testing/scenario';

describe('structures', () => {
  test('T1 turrets have plates, nexus turrets look away from their nexus, all stand in the way', () => {
    const { world } = scenario({ map: 'real', structures: true });
    const turrets = world.units.filter(({ kind }) => kind === 'turret');
    for (const turret of turrets) {
      const data = turret.turretData!;
      expect(data.platesRemaining).toBe(data.tier === 'T1' ? 5 : 0);
      expect(data.fortified).toBe(true);
      expect(world.navGrid.isWalkable(turret.x, turret.y)).toBe(false);
      if (data.tier !== 'nexus') continue;
      // The cast only satisfies the type checker; at run time the team can just as well be red.
      const nexus = world.map.nexus[turret.team as 'blue'];
      expect(turret.facing).toBeCloseTo(Math.atan2(turret.y - nexus.y, turret.x - nexus.x));
    }
    // Nothing but structures has been spawned, so both lists must hold the same units in the same
    // order.
    expect(world.getStructures()).toEqual(world.units);
  });

  test.each(['aram', 'classic_1v1'])('turrets of %s show no plates, since none would pay', (modeId) => {
    const { world } = scenario({ modeId, map: 'real', structures: true });
    // The empty array makes flatMap drop units that are not turrets.
    const turrets = world.units.flatMap(({ turretData }) => turretData ?? []);
    // Without this check the next one would also pass on a map that has no T1 turrets at all.
    expect(turrets.some(({ tier }) => tier === 'T1')).toBe(true);
    expect(turrets.filter(({ platesRemaining }) => platesRemaining > 0)).toEqual([]);
  });
});

describe('heroes', () => {
  test('start with the level, gold, spells and trinket of the mode and their own wishes', () => {
    const match = scenario({ modeId: 'aram' });
    // Undefined coordinates let spawnHero choose the place, which for red is 180 below the
    // fountain on both axes.
    const hero = match.hero('red', { x: undefined, y: undefined, spells: ['s_smite', 's_flash'] });
    const { fountain } = match.world.map;
    expect(hero).toMatchObject({ level: 3, xp: 660, skillPoints: 3, gold: 1400, totalGoldEarned: 1400 });
    expect(hero).toMatchObject({
      x: fountain.red.x - 180,
      y: fountain.red.y - 180,
      facing: Math.PI,
      mass: 3,
    });
    expect(hero.spells).toMatchObject([
      { spellId: 's_smite', charges: 2, maxCharges: 2 },
      { spellId: 's_flash' },
    ]);
    // toMatchObject ignores extra fields, so the absence of charges needs a check of its own.
    expect(hero.spells![1]!.charges).toBeUndefined();
    expect(hero.trinket).toMatchObject({ itemId: 't_yellow', charges: 2 });
    expect(hero.hp).toBe(hero.stats.maxHp);
    expect(match.world.getHeroByPlayerId(hero.playerId!)).toBe(hero);
  });

  test('each form keeps its own cooldowns, which run on', () => {
    const match = scenario();
    const def = createPlaceholderHeroDef('shifter');
    const form = (id: string) => ({
      id,
      rangeType: 'melee' as const,
      attackRange: 150,
      projectileSpeed: 0,
      attackWindupPct: 0.2,
    });
    // Only Q differs from the first form; W and E share their definitions, and there is no R.
    const beast = { Q: { ...def.skills.Q, id: 'beast_q' }, W: def.skills.W, E: def.skills.E };
    const hero = match.hero('blue', {
      heroDef: {
        ...def,
        defaultForm: 'man',
        forms: { man: form('man'), beast: form('beast') },
        formSkills: { man: def.skills, beast },
      },
    });
    // The same slot object is held through both switches, so the checks below also show that a
    // switch changes the slot in place.
    const q = hero.skills!.Q;
    q.cooldownRemaining = 5;
    // Every plain object inherits toString, so a lookup that does not check for own keys would
    // take it for a form.
    expect(match.world.switchHeroForm(hero, 'toString')).toBe(false);
    expect(match.world.switchHeroForm(hero, 'beast')).toBe(true);
    expect(q).toMatchObject({ def: beast.Q, cooldownRemaining: 0 });
    match.run(2);
    match.world.switchHeroForm(hero, 'man');
    expect(q.def).toBe(def.skills.Q);
    // Of the 5 s, 2 s passed while the hero was in the other form, which leaves 3 s.
    expect(q.cooldownRemaining).toBeCloseTo(3);
  });
});

describe('wards', () => {
  test('the fourth stealth ward takes the place of the first, and says so before it is placed', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    // Three wards fit, so the one with index 3 pushes out the one with index 0.
    const wards = [0, 1, 2, 3].map((i) => match.world.placeWard(hero, 'stealth', 1000 + 100 * i, 1200, 60)!);
    expect(wards.map(({ alive }) => alive)).toEqual([false, true, true, true]);
    match.ticks(1);
    const ends = match.events.filter(({ type }) => type === 'WardPlace' || type === 'WardDestroy');
    // The removal has to come between the third and the fourth placement, not after both.
    expect(ends.map(({ type }) => type)).toEqual([...Array(3).fill('WardPlace'), 'WardDestroy', 'WardPlace']);
    expect(match.eventsOf('WardDestroy')).toMatchObject([
      { wardId: wards[0]!.id, reason: 'replaced', goldAwarded: 0 },
    ]);
  });

  test('one ends after its time, without gold, and leaves its place to the next; out of range none is placed', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    const place = (x: number, sec: number) => match.world.placeWard(hero, 'stealth', x, 1000, sec);
    // The target is 1000 away from the hero and is refused, while the later ones at 200 are
    // accepted.
    expect(place(2000, 60)).toBeNull();
    // The ward of 2 s is gone after the 3 s run. Two are left, so the fourth fits in, and the only
    // removal reported is the expiry.
    for (const sec of [60, 2, 60]) place(1200, sec);
    match.run(3);
    place(1200, 60);
    match.ticks(1);
    expect(match.eventsOf('WardDestroy')).toMatchObject([
      { reason: 'expired', killerId: null, goldAwarded: 0 },
    ]);
  });
});

describe('stage units', () => {
  // The tag "gate" stands for any tag missing from the table, which falls back to a turret.
  const cases = [
    ['enemy_hero_shadow', 'hero', 3],
    ['monster', 'monster', 2],
    ['minion', 'minion', 2],
    ['gate', 'turret', Infinity],
  ] as const;
  test.each(cases)('tag %s makes a %s', (tag, kind, mass) => {
    const { world } = scenario();
    const unit = world.spawnPveUnit({
      tag,
      team: 'red',
      name: 'x',
      x: 9,
      y: 9,
      baseStats: PLAIN_STATS,
      level: 40,
    });
    // The wished level of 40 is cut to the cap of 18.
    expect(unit).toMatchObject({ kind, mass, level: 18, skills: null, customState: { pveTag: tag } });
    expect(world.removePveUnit(unit.id)).toBe(true);
    // The unit is already gone, so a second removal reports false and changes nothing.
    expect(world.removePveUnit(unit.id)).toBe(false);
    expect([world.units, world.heroes, world.getUnit(unit.id)]).toEqual([[], [], undefined]);
  });
});

test('a lab reset leaves no unit, no id and no obstacle behind', () => {
  const { world } = scenario({ map: 'real', structures: true });
  // Taken before the reset, because the list is empty afterwards and the old id is needed for the
  // last check.
  const [first] = world.units;
  // One step moves tick and time away from 0, so that the reset has something to undo.
  world.stepTick();
  world.resetForLab();
  expect(world).toMatchObject({ tick: 0, timeSec: 0, units: [], heroes: [], allStructures: [] });
  expect(world.navGrid.getStructureObstacles()).toEqual([]);
  const target = world.spawnLabTarget({
    kind: 'turret',
    team: 'red',
    name: 'x',
    x: 1,
    y: 1,
    baseStats: PLAIN_STATS,
  });
  // An equal id shows that the reset started the id counter again from the same number.
  expect(target.id).toBe(first!.id);
});
