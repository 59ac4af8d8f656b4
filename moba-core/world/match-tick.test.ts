/*
 * Checks what happens over time in a running match: recovery, expiring effects, income, endings
 * and the removal of units. Each test builds its own scenario, sets up a state directly on units
 * or the world, and advances it by ticks or seconds. Since 30 ticks make a second, tests reach a
 * late moment by writing the tick counter instead of playing up to it. Expected numbers depend on
 * the exact tick, so the order of setting, running and reading matters.
 */
import { describe, expect, test } from 'vitest';
import { applyCc } from '#core/combat/crowd-control-effects';
import { addShield } from '#core/combat/heals-and-shields';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { PLAIN_STATS } from '#core/testing/fixtures';
import { scenario } from '#core/testing/scenario';

describe('upkeep', () => {
  test('the cooldowns of a dead hero continue, and it respawns at its fountain with full health and without orders', () => {
    const match = scenario();
    const hero = match.hero('red', { x: 3000, y: 3000 });
    hero.skills!.Q.cooldownRemaining = 8;
    match.world.dealDamage({ source: null, target: hero, amount: 1e5, damageType: 'true' });
    // The hero dies at time 0, so this absolute time is also the length of the wait, and the
    // second run below needs only the rest of it.
    const wait = hero.respawnAt;
    match.run(5);
    expect(hero.skills!.Q.cooldownRemaining).toBeCloseTo(3);
    match.run(wait - 5);
    expect(hero).toMatchObject({ alive: true, hp: 1000, mp: 500, respawnAt: 0, facing: (-3 * Math.PI) / 4 });
    // Compares the hero with the fountain's own fields, which proves that it came back there and
    // not where it died.
    expect(hero).toMatchObject(match.world.map.fountain.red);
  });

  test('whoever leaves the fountain of the single lane can shop again after his death, not before', () => {
    const match = scenario({ modeId: 'aram' });
    const { world } = match;
    const home = world.map.fountain.blue;
    const hero = match.hero('blue', { ...home, gold: 500 });
    // The tick between moving and buying lets the world notice the new place; without it, the trip
    // outside would leave no trace.
    const buysAt = (x: number) => {
      hero.x = x;
      match.ticks(1);
      return match.order(hero, { type: 'Buy', itemId: 'c_hp' }).ok;
    };
    // The third purchase fails although the hero is home again: having left is what counts, not
    // the present place.
    expect([buysAt(home.x), buysAt(home.x + 1500), buysAt(home.x)]).toEqual([true, false, false]);
    world.dealDamage({ source: null, target: hero, amount: 1e5, damageType: 'true' });
    // Makes the respawn due at once, so the single tick in the next purchase revives the hero.
    hero.respawnAt = world.timeSec;
    expect([buysAt(home.x), hero.alive]).toEqual([true, true]);
  });

  test('health and mana come back, mana twice as fast in the single lane, energy by 10 a second', () => {
    const gains = (modeId: string, resourceType: 'mana' | 'energy') => {
      const match = scenario({ modeId });
      const base = { hpRegen5: 10, mpRegen5: 30 };
      const hero = match.hero('blue', { base, set: { resourceType, hp: 500, mp: 0 } });
      match.run(2);
      return [hero.hp - 500, hero.mp].map(Math.round);
    };
    // Regeneration is given per 5 seconds: 10 health make 2 a second and 4 in two seconds, 30 mana
    // make 12. Rounding hides the small errors of adding up ticks.
    expect(gains('classic_5v5', 'mana')).toEqual([4, 12]);
    expect(gains('aram', 'mana')).toEqual([4, 24]);
    // Energy ignores the mana value of 30 and gains its fixed 10 a second.
    expect(gains('classic_5v5', 'energy')).toEqual([4, 20]);
  });

  test('shields and buffs end when their time is up', () => {
    const match = scenario();
    const hero = match.hero('blue');
    addShield(hero, hero, 'universal', 100, 1, 0);
    applyBuff(hero, { key: 'haste', sourceId: 0, now: 0, duration: 1 });
    const lasting = () => [hero.shields.length, hero.buffs.length];
    match.run(0.9);
    expect(lasting()).toEqual([1, 1]);
    match.run(0.1);
    expect(lasting()).toEqual([0, 0]);
  });

  test('heroes hurry out of their fountain after the opening and ever more from minute 14 on', () => {
    const match = scenario({ spawners: true });
    const hero = match.hero('blue', { x: 500, y: 500 });
    const bonusAt = (timeSec: number) => {
      // One tick short of the wanted second, so that the tick below lands exactly on it.
      match.world.tick = timeSec * 30 - 1;
      // Removes the bonus of the previous probe, which could otherwise still be found at a time
      // that grants none.
      hero.buffs.length = 0;
      match.ticks(1);
      return hero.buffs.find(({ key }) => key === 'homeguard_ms')?.modifiers?.msPct;
    };
    // From second 840 to 2400 the bonus grows from 0.5 to 1, so halfway, at 1620, it is 0.75.
    // After that it stays at 1.
    expect([10, 41, 840, 1620, 2400, 3000].map(bonusAt)).toEqual([0.45, undefined, 0.5, 0.75, 1, 1]);
  });

  test('burns freeze with a unit in stasis, heals do not', () => {
    const match = scenario();
    const hero = match.hero('blue', { set: { hp: 500 } });
    const tickEach = (interval: number) => ({ interval, nextTickAt: match.world.timeSec + interval });
    // Four ticks of 10 damage. The potion below heals 1 at 0.5 and at 1 second.
    const dot = { ...tickEach(0.5), damagePerTick: 10, damageType: 'true' as const, remainingTicks: 4 };
    applyBuff(hero, { key: 'burn', sourceId: 0, now: 0, duration: 10, dot });
    applyBuff(hero, {
      key: 'potion',
      sourceId: 0,
      now: 0,
      duration: 1,
      hot: { ...tickEach(0.5), healPerTick: 1 },
    });
    match.run(0.6);
    // One tick of each has passed: 500 - 10 + 1 = 491.
    expect(hero.hp).toBeCloseTo(491);
    applyCc(hero, { type: 'stasis', duration: 2, sourceId: hero.id }, match.world.timeSec);
    match.run(1.9);
    // Stasis covers this whole run, so only the potion's second tick arrives.
    expect(hero.hp).toBeCloseTo(492);
    match.run(8);
    // The three remaining burn ticks were postponed, not lost: 492 - 30 = 462.
    expect(hero.hp).toBeCloseTo(462);
  });

  test('a trap goes off under the first enemy, not under friends or plants', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    const victims: number[] = [];
    const trap = match.world.spawnSummon({
      owner: hero,
      kind: 'summon',
      templateId: 'trap',
      x: 2000,
      y: 1000,
      hp: 10,
      isTrap: true,
      onTrapTrigger: ({ id }) => victims.push(id),
    });
    // Plant and friend both stand within 20 units of the trap, so it is not distance that keeps it
    // from going off.
    match.world.spawnSpiritFruitPlant(2010, 1000);
    match.hero('blue', { x: 2020, y: 1000 });
    match.run(2);
    expect(trap.alive).toBe(true);
    const foe = match.hero('red', { x: 2500, y: 1000 });
    // The path leads straight across the trap and on to the other side; the single entry in the
    // list shows that it goes off just once.
    match.order(foe, { type: 'Move', x: 1500, y: 1000 });
    match.run(3);
    expect(victims).toEqual([foe.id]);
  });
});

describe('the match', () => {
  test('pays passive gold from its start second on, to the dead as well', () => {
    const match = scenario({ map: 'real' });
    const hero = match.hero('blue', { gold: 0 });
    match.world.tick = 3299;
    // Brings the counter to 3329, one tick before second 111, and nothing is paid yet. The next
    // tick pays a whole second's 2.04 at once.
    match.ticks(30);
    expect(hero.gold).toBe(0);
    match.ticks(1);
    expect(hero.gold).toBeCloseTo(2.04);
    hero.alive = false;
    match.ticks(30);
    expect(hero.gold).toBeCloseTo(4.08);
    // Passive income changes the gold without reporting an event.
    expect(match.eventsOf('Gold')).toEqual([]);
  });

  test('a duel is lost by any death, also to a turret', () => {
    const match = scenario({ modeId: 'classic_1v1' });
    const hero = match.hero('blue');
    const { world } = match;
    const turret = world.spawnPveUnit({
      tag: 'turret',
      team: 'red',
      name: 't',
      x: 9,
      y: 9,
      baseStats: PLAIN_STATS,
    });
    world.dealDamage({ source: turret, target: hero, amount: 1e5, damageType: 'true' });
    // The damage only kills the hero; the winner is expected after the next tick.
    match.ticks(1);
    expect(world).toMatchObject({ winner: 'red', winReason: 'duel_first_blood' });
  });

  test('the closing ring burns whoever is outside, and ends the match with the last team', () => {
    const match = scenario({ modeId: 'royale', map: 'real' });
    const { world } = match;
    const centre = world.map.width / 2;
    const survivor = match.hero('blue', { x: centre, y: centre });
    // The large health pool keeps this hero alive through the three probes before the zone finally
    // kills it.
    const other = match.hero('red', { x: 2000, y: 2000, base: { hp: 1e4 } });
    world.royaleZone!.currentRadius = 4000;
    Object.assign(world.royaleZone!, { phaseIndex: 5, phaseElapsed: 0 });
    // The callback moves the hero and plays a second for each place in turn: outside, at the
    // centre, outside again. The poison must be gone within a second of returning to the ring.
    const isPoisonedAt = [2000, centre, 2000].map((place) => {
      Object.assign(other, { x: place, y: place });
      match.run(1);
      return other.buffs.some(({ key }) => key === 'royale_poison');
    });
    expect(isPoisonedAt).toEqual([true, false, true]);
    match.runUntil(() => world.winner !== null, 60);
    expect(world).toMatchObject({ winner: 'blue', winReason: 'royale_last_team' });
    // A respawn time of 0 on a dead hero means that no return is planned.
    expect(other).toMatchObject({ alive: false, respawnAt: 0 });
    expect(survivor.hp).toBe(survivor.stats.maxHp);
    // Damage falls only on full seconds, and poison is its only source.
    expect(
      match.eventsOf('Damage').every(({ tick, dotKind }) => tick % 30 === 0 && dotKind === 'poison'),
    ).toBe(true);
  });

  test('relics of the single lane heal who takes them, and everybody near a moment later', () => {
    const match = scenario({ modeId: 'aram', map: 'real', spawners: true });
    const relic = match.world.map.healthRelics[0]!.pos;
    const hero = match.hero('blue', { ...relic, set: { hp: 100 } });
    // At 300 units the foe is too far away to take the relic but well within the pulse radius of
    // 450.
    const foe = match.hero('red', { x: relic.x + 300, y: relic.y, set: { hp: 100 } });
    // The first relic appears at second 105. The run to 104.9 therefore changes nothing, and the
    // one to 105.1 includes both its appearance and the pickup.
    match.world.tick = 104 * 30;
    match.run(0.9);
    expect(hero.hp).toBe(100);
    match.run(0.2);
    expect(hero.hp).toBe(100 + 60 + 8 * hero.level);
    expect(foe.hp).toBe(100);
    match.run(3);
    // The foe misses 900 of 1000 health and gets 16 percent of that, 144.
    expect(foe.hp).toBeCloseTo(100 + 900 * 0.16);
  });
});

describe('units that come and go', () => {
  test('the dead leave within a second, except those that come back or leave rubble', () => {
    const match = scenario({ map: 'real', structures: true });
    const { world } = match;
    const stage = { team: 'red', x: 5000, y: 5000, baseStats: PLAIN_STATS } as const;
    const minion = match.place('minion', 'red', stage);
    const dummy = world.spawnPveUnit({ ...stage, tag: 'ally', name: 'd', isTrainingDummy: true });
    const hero = match.hero('blue');
    const turret = world.units.find(({ kind }) => kind === 'turret')!;
    // Setting the flag directly skips the damage code, so only the removal of dead units is
    // tested.
    for (const unit of [minion, dummy, hero, turret]) unit.alive = false;
    match.run(1);
    expect([minion, dummy, hero, turret].map((unit) => world.getUnit(unit.id) === unit)).toEqual([
      false,
      false,
      true,
      true,
    ]);
    expect(world.heroes).toEqual([hero]);
  });

  test('only one of several minions with the same view is calculated, and snapshots contain what their team sees', () => {
    const match = scenario({ fog: true });
    const { world } = match;
    const place = (team: 'blue' | 'red', x: number) =>
      match.place('minion', team, { x, y: 1000, base: { visionRadius: 800 } });
    // The first two share team and view. The red one between them is just as close but belongs to
    // the other team, so it has to look for itself.
    const minions = [place('blue', 1090), place('blue', 1160), place('red', 1125), place('red', 4000)];
    const looked: number[] = [];
    const update = world.vision.update.bind(world.vision);
    // Records the radii while the call runs, because the 0 that marks a skipped minion exists only
    // during the update. The numbers are copied at once, and the real update still follows.
    world.vision.update = (units, ...rest) => {
      looked.push(...units.map(({ visionRadius }) => visionRadius));
      update(units, ...rest);
    };
    match.ticks(3);
    // The last four readings belong to the latest update: the second blue minion is skipped.
    expect(looked.slice(-4)).toEqual([800, 0, 800, 800]);
    // Afterwards the skipped minion has its own radius back.
    expect(minions.map(({ visionRadius }) => visionRadius)).toEqual([800, 800, 800, 800]);
    const seen = world.getSnapshot('blue');
    // Blue sees its own two minions and the red one among them; the one at x 4000 is far beyond
    // the 800 units of sight.
    expect(seen.units.map(({ id }) => id)).toEqual(minions.slice(0, 3).map(({ id }) => id));
    expect(seen.visionBitmap).toBeDefined();
    // Without a team, the snapshot is not filtered by vision.
    expect(world.getSnapshot().units).toHaveLength(4);
  });
});
