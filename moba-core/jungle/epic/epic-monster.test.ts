/*
 * Tests dragons, the pioneer and the baron in a simulated match. A shared helper opens a pit with
 * the wanted monster, heroes with huge health are placed at known distances along the x axis, and
 * the match then runs for a set time or until something happens. Some tests call the dragon's cast
 * functions directly to check a single skill, while others provoke a real fight and watch what the
 * monster does. Skill damage is read from the match's damage events, the rest from the state of
 * the units.
 */
import { describe, expect, test } from 'vitest';
import { findBuffByKey } from '#core/combat/unit-loadout';
import { castDragonElementSkill, castDragonSignatureSkill } from '#core/jungle/epic/dragon-skills';
import { getEpicMonsterStatus } from '#core/jungle/epic/epic-monster';
import { EPIC_SKILLS } from '#core/jungle/epic/epic-skills';
import { dist } from '#core/kernel/geometry';
import type { DragonElement } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import { hurt, jungleScenario, placeCamp } from '#core/testing/jungle-scenario';
import type { Scenario } from '#core/testing/scenario';

const PIT = { x: 3000, y: 3000 };
/**
 * Enough health for a hero to outlast any of these fights, so that deaths do not disturb the
 * results.
 */
const TOUGH = { hp: 100_000 };

/**
 * The time picks the monster in the baron pit: the tests use 500 s for a pioneer and 1300 s for a
 * baron.
 */
interface PitOptions {
  pit?: 'dragon' | 'baron_pit';
  atSec?: number;
  element?: DragonElement;
  isElder?: boolean;
}

function openPit({ pit = 'dragon', atSec = 600, element = 'fire', isElder = false }: PitOptions = {}) {
  const match = jungleScenario({ atSec });
  const { jungle } = match.world;
  // Locking the element beforehand makes the dragon's element certain instead of random. Both this
  // and the elder flag must be set before the camp is placed, because the spawn reads them.
  jungle.lockedSoulElement = element;
  jungle.elderModeActive = isElder;
  const [monster] = placeCamp(match, pit, PIT);
  return { match, monster: monster!, data: monster!.monsterData! };
}

/**
 * Negative distances put the hero on the other side of the pit.
 */
const heroAt = (match: Scenario, distance: number, team: 'blue' | 'red' = 'blue') =>
  match.hero(team, { x: PIT.x + distance, y: PIT.y, base: TOUGH });

/**
 * Leaves out basic attacks and damage over time, such as the burn of the fire dragon, so what
 * remains is the hits of skills, in order and rounded.
 */
const skillHits = (match: Scenario, victim: Unit) =>
  match
    .eventsOf('Damage')
    .filter(({ targetId, isAutoAttack, isDoT }) => targetId === victim.id && !isAutoAttack && !isDoT)
    .map(({ amount }) => Math.round(amount));

describe('an elemental dragon', () => {
  test('wakes with a roar that throws everybody back, once a fight', () => {
    const { match, monster, data } = openPit();
    const near = heroAt(match, 250);
    const far = heroAt(match, 900);
    // The far hero wakes the dragon, which shows that the roar strikes whoever is near and not
    // just the one who attacked.
    hurt(match, far, monster);
    // Long enough for the knockback of 0.35 s to finish.
    match.run(0.5);
    expect(skillHits(match, near)).toEqual([60]);
    expect(skillHits(match, far)).toEqual([]);
    // A full push of 130 would take the hero from 250 to 380; the limit of 350 leaves some room
    // for other movement.
    expect(near.x).toBeGreaterThan(PIT.x + 350);
    expect([data.wakeRoarDone, data.animAction]).toEqual([true, 'roar']);
  });

  // Element, damage and expected effects. For the burn only the presence of the key is tested, so
  // its 0 means nothing.
  const elementSkills: [DragonElement, number, Record<string, number>][] = [
    ['fire', 125, { dragon_fire_burn: 0 }],
    ['mountain', 130, { slow: 0.35 }],
    ['ocean', 110, { slow: 0.4 }],
    ['cloud', 115, {}],
    ['thunder', 115, { slow: 0.25 }],
  ];
  test.each(elementSkills)('of %s strikes for %d', (element, damage, effects) => {
    const { match, monster, data } = openPit({ element });
    const hero = heroAt(match, 300);
    // Stands behind the dragon's aim and 700 away, beyond the circles of 370 and 390 and the
    // chain's 500, so none of the five skills may touch this hero.
    const aside = heroAt(match, -700, 'red');
    // A dragon at full health could not show the healing of the ocean skill.
    monster.hp /= 2;
    // Marks the dragon as just damaged by a hero without taking any health from it, so the
    // comparison of its health below is not affected.
    data.lastDamagedByHeroAt = match.world.timeSec;
    const { hp } = monster;
    const { units, primitives, timeSec } = match.world;
    const [prim, ctx] = [match.world.getPrimCtx(), match.world.getDamageCtx()];
    castDragonElementSkill(monster, data, hero, timeSec, units, primitives, prim, ctx);
    // The slowest of these hits lands after 0.65 s.
    match.run(0.75);
    expect([skillHits(match, hero), skillHits(match, aside)]).toEqual([[damage], []]);
    const slow = hero.ccs.find(({ type }) => type === 'slow')?.magnitude;
    // Fire and cloud list no slow, so for them both sides are undefined.
    expect(slow).toBe(effects.slow);
    expect(findBuffByKey(hero, 'dragon_fire_burn') !== undefined).toBe('dragon_fire_burn' in effects);
    expect(monster.hp > hp).toBe(element === 'ocean');
    expect(findBuffByKey(monster, 'dragon_cloud_as') !== undefined).toBe(element === 'cloud');
  });

  // Element, damage and a check of the side effect on the hero, or on the dragon as well in the
  // case of the mountain.
  const signatureSkills: [DragonElement, number, (hero: Unit, dragon: Unit) => void][] = [
    ['fire', 135, (hero) => expect(hero.stats.armorShredFlat).toBe(12)],
    [
      'mountain',
      140,
      (hero, dragon) => {
        expect(hero.ccs.map(({ type }) => type)).toContain('airborne');
        // The shield must still be whole, so this also relies on nobody having hurt the dragon in
        // the meantime.
        expect(dragon.shields[0]!.amount).toBeCloseTo(0.06 * dragon.stats.maxHp);
      },
    ],
    ['ocean', 125, (hero) => expect(hero.ccs.map(({ type }) => type)).toContain('slow')],
    ['cloud', 120, (hero) => expect(hero.activeDisplace).not.toBeNull()],
    ['thunder', 145, (hero) => expect(hero.ccs.map(({ type }) => type)).toContain('stun')],
  ];
  test.each(signatureSkills)('of %s has a signature skill for %d', (element, damage, check) => {
    const { match, monster, data } = openPit({ element });
    const hero = heroAt(match, 300);
    const { units, primitives, timeSec } = match.world;
    const [prim, ctx] = [match.world.getPrimCtx(), match.world.getDamageCtx()];
    castDragonSignatureSkill(monster, data, hero, timeSec, units, primitives, prim, ctx);
    // Stops as soon as the hit lands instead of after a fixed time, because effects such as the
    // airborne state last barely half a second.
    match.runUntil(() => skillHits(match, hero).length > 0, 1);
    // One more tick lets the aftermath show in the hero's state and stats.
    match.ticks(1);
    expect(skillHits(match, hero)).toEqual([damage]);
    check(hero, monster);
  });

  test('strikes the three nearest with lightning and spares those at its feet from the ring', () => {
    const { match, monster, data } = openPit({ element: 'thunder' });
    // The order is deliberately not by distance. Within the range of 500 the nearest are 400, 440
    // and 450; the hero at 480 comes fourth and the one at 510 is out of range.
    const heroes = [480, 450, -440, 400, 510].map((distance) => heroAt(match, distance));
    const { units, primitives, timeSec } = match.world;
    const [prim, ctx] = [match.world.getPrimCtx(), match.world.getDamageCtx()];
    castDragonElementSkill(monster, data, heroes[0]!, timeSec, units, primitives, prim, ctx);
    expect(heroes.map(({ hp }) => hp < TOUGH.hp)).toEqual([false, true, true, true, false]);

    // Moves the first hero close to the dragon, inside the ring of the signature skill.
    match.world.setUnitPosition(heroes[0]!.id, PIT.x + 155, PIT.y);
    // Read after the lightning, so that the ring alone can change it.
    const { hp } = heroes[0]!;
    castDragonSignatureSkill(monster, data, heroes[1]!, timeSec, units, primitives, prim, ctx);
    monster.radius = 0;
    // The ring lands after 0.85 s and its stun lasts 0.55 s, so at 1 s the stun can still be seen.
    match.run(1);
    expect(heroes[0]!.hp).toBe(hp);
    // Proves that the ring did land; otherwise the unhurt hero above would say little.
    expect(heroes[1]!.ccs.map(({ type }) => type)).toContain('stun');
  });

  test('does nothing more with a skill once it goes home', () => {
    const { match, monster, data } = openPit({ element: 'ocean' });
    const hero = heroAt(match, 300);
    const { units, primitives, timeSec } = match.world;
    const [prim, ctx] = [match.world.getPrimCtx(), match.world.getDamageCtx()];
    castDragonElementSkill(monster, data, hero, timeSec, units, primitives, prim, ctx);
    hurt(match, hero, monster);
    // The surge needs 0.55 s to land, and before that the dragon is put 300 beyond its leash
    // radius.
    match.world.setUnitPosition(monster.id, PIT.x + data.leashRadius + 300, PIT.y);
    match.run(1);
    expect(skillHits(match, hero)).toEqual([]);
  });
});

describe('epic monsters', () => {
  // The keys are those of the areas that a monster's skills create, and they identify the skills
  // here.
  test.each([
    ['a dragon', {}, ['dragon_fire_cone', 'dragon_fire_meteors']],
    ['an elder dragon', { isElder: true }, ['elder_dragon_flame', 'elder_astral_nova']],
    ['a pioneer', { pit: 'baron_pit', atSec: 500 }, ['pioneer_swipe', 'pioneer_swipe_charge']],
    [
      'a baron',
      { pit: 'baron_pit', atSec: 1300 },
      ['baron_acid_pool', 'baron_rift_spikes', 'baron_tail_sweep'],
    ],
  ] as [string, PitOptions, string[]][])('%s casts each of its skills in a fight', (_, options, keys) => {
    const { match, monster, data } = openPit(options);
    const hero = heroAt(match, 320);
    const seen = new Set<string>();
    // Keeps the monster alive for the whole search. The stats have to be recalculated before the
    // current health is filled up, as the new maximum is not known earlier.
    monster.baseStats.hp = 1e6;
    match.world.recalcUnitStats(monster);
    monster.hp = monster.stats.maxHp;
    match.order(hero, { type: 'AttackUnit', targetId: monster.id });
    // Areas exist for a short time, so their keys are collected while the match runs and not
    // looked up at the end.
    match.runUntil(() => {
      for (const { key } of match.world.primitives.areas) seen.add(key);
      return keys.every((key) => seen.has(key));
    }, 30);
    // Fails when a monster gains a skill that is not listed above, so the list has to keep up with
    // the skills.
    expect(EPIC_SKILLS.get(data.monsterType)).toHaveLength(keys.length);
    // Full patience and an unchanged target show that the monster stayed in the fight throughout.
    expect(data).toMatchObject({ aggroTargetId: hero.id, patience: 100 });
  });

  // The last two numbers are the attack speeds before and after half health: 1.2 times as fast for
  // the elder dragon and 1.3 times for the baron.
  test.each([
    ['the elder dragon', { isElder: true }, 0.5, 0.6],
    ['the baron', { pit: 'baron_pit', atSec: 1300 }, 0.625, 0.8125],
  ] as [string, PitOptions, number, number][])(
    '%s attacks faster when half dead, until it is home',
    (_, options, calm, wild) => {
      const { match, monster, data } = openPit(options);
      const hero = heroAt(match, 320);
      hurt(match, hero, monster);
      match.ticks(2);
      expect([monster.baseStats.as, data.phase]).toEqual([calm, 1]);
      // Takes 55 % of the maximum at once, which brings the monster below half.
      hurt(match, hero, monster, 0.55 * monster.stats.maxHp);
      match.ticks(2);
      expect([monster.baseStats.as, data.phase]).toEqual([wild, 2]);
      // Far out of reach, about 3700 from the pit, so the monster has to give up.
      match.world.setUnitPosition(hero.id, 5600, 5600);
      // Two waits are needed: the phase is 'none' before the reset as well, so waiting for 'none'
      // alone would end immediately.
      match.runUntil(() => data.resetPhase !== 'none', 10);
      match.runUntil(() => data.resetPhase === 'none', 15);
      // With the roar flag cleared, the next fight can open with a roar again.
      expect([monster.baseStats.as, data.phase, data.wakeRoarDone]).toEqual([calm, 1, false]);
      expect(monster.hp).toBe(monster.stats.maxHp);
    },
  );

  test('a dragon pulled off its pit turns round and heals', () => {
    const { match, monster, data } = openPit();
    const hero = heroAt(match, 400);
    hurt(match, hero, monster, 2000);
    // The hero walks 2800 away from the pit to lure the dragon after it.
    match.order(hero, { type: 'Move', x: 5800, y: 3000 });
    let furthest = 0;
    match.runUntil(() => {
      // The greatest distance is tracked on the way, since the dragon is home again by the end of
      // the test.
      furthest = Math.max(furthest, dist(monster.x, monster.y, PIT.x, PIT.y));
      return data.resetPhase !== 'none';
    }, 20);
    // The dragon must really give chase, yet turn round within 200 of its leash radius of 950.
    expect(furthest).toBeGreaterThan(500);
    expect(furthest).toBeLessThanOrEqual(1150);
    expect(getEpicMonsterStatus(monster, match.world.timeSec)).toMatchObject({
      inCombat: false,
      aggroTargetId: null,
    });
    match.runUntil(() => data.resetPhase === 'none', 15);
    // The position is compared exactly, so the dragon has to end up on its spawn point and not
    // just near it.
    expect([monster.x, monster.y, monster.hp]).toEqual([PIT.x, PIT.y, monster.stats.maxHp]);
  });
});

describe('the rift pioneer', () => {
  // A point 300 from the pit's centre. As the test sets the pioneer's facing to 0, the angle
  // counts from straight ahead, and 180 degrees would be right behind it.
  const behind = (angle: number) => ({
    x: PIT.x + 300 * Math.cos(angle),
    y: PIT.y + 300 * Math.sin(angle),
  });

  test('is hurt badly through its rear eye, then keeps it shut for 10 s', () => {
    const { match, monster, data } = openPit({ pit: 'baron_pit', atSec: 500 });
    const hero = heroAt(match, 200);
    hurt(match, hero, monster);
    match.ticks(1);
    // The hits below come without running the match, so the time stays the same and the cooldown
    // can be compared exactly.
    const now = match.world.timeSec;
    expect(getEpicMonsterStatus(monster, now)).toMatchObject({ eyeOpen: true, inCombat: true });
    monster.facing = 0;
    const lossFrom = (degrees: number) => {
      Object.assign(hero, behind((degrees * Math.PI) / 180));
      const { hp } = monster;
      hurt(match, hero, monster, 10);
      return Math.round(hp - monster.hp);
    };
    // At 100 degrees the hero is already behind the pioneer's side, but not far enough round to
    // reach the eye.
    expect(lossFrom(100)).toBe(10);
    // At 120 degrees the hit reaches the eye and costs 12 % of the maximum health on top of the
    // 10.
    expect(lossFrom(120)).toBe(10 + Math.round(0.12 * monster.stats.maxHp));
    // The same hit again does ordinary damage, since the first one closed the eye.
    expect(lossFrom(120)).toBe(10);
    expect(data).toMatchObject({ eyeOpenUntil: 0, eyeCooldownUntil: now + 10 });
    // The two runs end at 9.9 s and 10.1 s, just before and just after the eye opens again.
    match.run(9.9);
    expect(getEpicMonsterStatus(monster, match.world.timeSec)!.eyeOpen).toBe(false);
    match.run(0.2);
    expect(getEpicMonsterStatus(monster, match.world.timeSec)!.eyeOpen).toBe(true);
  });
});

describe('the baron', () => {
  test('wears down whom it looks at, and looks at whoever hurts it most', () => {
    const { match, monster: baron, data } = openPit({ pit: 'baron_pit', atSec: 1300 });
    const tank = heroAt(match, 300);
    // At the same distance as the tank but in another direction, so distance gives the baron no
    // reason to prefer either.
    const carry = match.hero('blue', { x: PIT.x, y: PIT.y + 300, base: TOUGH });
    hurt(match, tank, baron, 100);
    match.runUntil(() => findBuffByKey(tank, 'baron_corrosion') !== undefined, 4);
    // Time for the effects on the tank to build up before they are measured.
    match.run(3);
    expect(findBuffByKey(tank, 'baron_gaze')).toBeDefined();
    expect(tank.stats.armorShredFlat).toBeGreaterThanOrEqual(4);
    // The baron fights from its place and does not walk towards its target.
    expect([baron.x, baron.y]).toEqual([PIT.x, PIT.y]);
    // Ten times the tank's damage makes the carry the greater threat, and the baron then has 4 s
    // to change its target.
    hurt(match, carry, baron, 1000);
    match.run(4);
    expect(data.aggroTargetId).toBe(carry.id);
  });

  test('recovers from hits that come from beyond its reach', () => {
    const { match, monster: baron } = openPit({ pit: 'baron_pit', atSec: 1300 });
    // Beyond the attack range of 700 with which the baron is spawned.
    const sniper = heroAt(match, 1000);
    for (let second = 0; second < 20; second++) {
      hurt(match, sniper, baron, 200);
      match.run(1);
    }
    // Twenty hits of 200 come to 4000. With less than 1000 missing at the end, the baron has
    // regained most of it in the meantime.
    expect(baron.hp).toBeGreaterThan(baron.stats.maxHp - 1000);
  });

  test('leaves alone whom a wall hides', () => {
    // A wall across the line from the pit to the hero: it covers x from 3200 to 3260, while the
    // baron stands at 3000 and the hero at 3400.
    const wall = [
      { x: 3200, y: 2600 },
      { x: 3260, y: 2600 },
      { x: 3260, y: 3400 },
      { x: 3200, y: 3400 },
    ];
    const match = jungleScenario({ atSec: 1300, walls: [wall] });
    const [baron] = placeCamp(match, 'baron_pit', PIT);
    // At 400 the hero would be well within the baron's range, so the wall is what makes the
    // difference.
    const hidden = heroAt(match, 400);
    hurt(match, hidden, baron!);
    match.run(2);
    // Checks both that nothing has hit the hero and that the baron has not even chosen the hero
    // for its basic attacks.
    expect([hidden.hp, baron!.autoAttack.targetId]).toEqual([TOUGH.hp, null]);
  });
});
