/*
 * Checks how fighting is wired into the whole match, by playing short scenes in a real world and
 * reading units and events afterwards. The scenes cover attacks and splash, revival, rewards for
 * deaths, alerts to turrets and minions, shared contexts and spirit essence. Where a test needs to
 * know who was called, it replaces a method of that scene's world with a recorder; every test
 * builds its own scenario, so these replacements don't leak.
 */
import { describe, expect, test } from 'vitest';
import { applyCc } from '#core/combat/crowd-control-effects';
import { applyBuff } from '#core/content/buffs/apply-buff';
import type { Team } from '#core/model/basics';
import { hasCc } from '#core/model/crowd-control';
import type { MinionType } from '#core/model/minions';
import type { Unit } from '#core/model/unit';
import { PLAIN_STATS } from '#core/testing/fixtures';
import { type Scenario, scenario } from '#core/testing/scenario';
import { buildDamageCtx, buildShopCtx, buildUnitStatContext } from '#core/world/combat-contexts';
import { getMinionCallbacks } from '#core/world/system-callbacks';

/**
 * A speed of 0 keeps the minion at its x, so distances in the tests stay exact, and 50 hp makes
 * small damage easy to read.
 */
function spawnMinion(
  match: Scenario,
  team: 'blue' | 'red',
  x: number,
  minionType: MinionType = 'melee',
): Unit {
  return getMinionCallbacks(match.world).spawnMinionUnit({
    team,
    lane: 'mid',
    minionType,
    x,
    y: 1000,
    baseStats: { ...PLAIN_STATS, hp: 50, ms: 0 },
    goldReward: 20,
    xpReward: 60,
  })!;
}

function kill(match: Scenario, target: Unit, source: Unit | null = null): void {
  // True damage of a million exceeds the hp of every unit used here. Without a source, nobody is
  // credited.
  match.world.dealDamage({ source, target, amount: 1e6, damageType: 'true' });
  match.ticks(1);
}

describe('attacks', () => {
  test('a blinded hero misses, but the attack still provokes minions', () => {
    const match = scenario();
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    const foe = match.hero('red', { x: 1100, y: 1000 });
    const calls: number[] = [];
    // Replaces the minions' reaction, so the list records each alert and no minion acts on it.
    match.world.minions.onHeroHarmHero = (_units, attacker) => void calls.push(attacker.id);
    applyCc(hero, { type: 'blind', duration: 9, sourceId: foe.id }, 0);
    match.order(hero, { type: 'AttackUnit', targetId: foe.id });
    match.run(0.5);
    expect(match.eventsOf('Damage')).toMatchObject([{ isMiss: true, amount: 0 }]);
    // One alert comes from the start of the windup and one from the blind miss. The missed damage
    // adds no third.
    expect(calls).toEqual([hero.id, hero.id]);
  });

  test('a missile hits although its shooter has died, and blindness is not checked again', () => {
    const match = scenario();
    // At a distance of 900 and a speed of 900 the missile flies for about one second, which leaves
    // time to change the shooter in between; the 1.2 seconds below cover the rest of the flight.
    const hero = match.hero('blue', {
      x: 1000,
      y: 1000,
      base: { range: 900, rangeType: 'ranged', projectileSpeed: 900 },
    });
    const foe = match.hero('red', { x: 1900, y: 1000 });
    match.order(hero, { type: 'AttackUnit', targetId: foe.id });
    match.runUntil(() => match.world.primitives.missiles.length > 0, 2);
    // Set directly instead of dealing damage, so that no death processing takes part in the scene.
    hero.alive = false;
    applyCc(hero, { type: 'blind', duration: 9, sourceId: foe.id }, match.world.timeSec);
    match.run(1.2);
    expect(foe.hp).toBe(900);
  });

  test('a splash hits around the target, also when that falls, but no friend, ward or structure', () => {
    const match = scenario();
    const { world } = match;
    const hero = match.hero('blue', { x: 1000, y: 1000 });
    // The range override gives the hero's attacks their splash; the buff never expires, so timing
    // plays no part.
    hero.buffs.push({
      id: 1,
      key: 'splash',
      sourceId: hero.id,
      appliedAt: 0,
      expireAt: Infinity,
      stacks: 1,
      maxStacks: 1,
      rangeOverride: { rangeType: 'melee', attackRange: 150, splashRadius: 200, splashMagicDamage: 30 },
    });
    // Seen from the target at 1100, the others stand 150 and 400 away, on either side of the
    // splash radius of 200.
    const [target, near, far] = [1100, 1250, 1500].map((x) => spawnMinion(match, 'red', x)) as [
      Unit,
      Unit,
      Unit,
    ];
    const friend = spawnMinion(match, 'blue', 1150);
    const foe = match.hero('red', { x: 3000, y: 3000 });
    const ward = world.placeWard(foe, 'control', 3000, 3100, 99)!;
    // Placed beside its distant owner, then moved by hand to 20 from the target, well within the
    // splash.
    ward.x = 1120;
    ward.y = 1000;
    world.performBasicAttack(hero, target, true);
    // The target falls to the attack itself, `near` loses 30 of its 50 hp, `far` is out of reach,
    // and the friend is spared although it stands only 50 away.
    expect([target, near, far, friend].map(({ hp }) => hp)).toEqual([0, 20, 50, 50]);
    expect(ward.hp).toBe(4);
  });
});

test('the hit from which a hero is revived neither burns it afterwards nor wastes its own rescue, and later wounds stay', () => {
  const match = scenario();
  const { world } = match;
  const hero = match.hero('blue', { heroId: 'agis', x: 1000, y: 1000 });
  const foe = match.hero('red', { x: 1100, y: 1000 });
  const now = world.timeSec;
  // Both buffs are on the attacker, so that its hit would normally leave damage over time on the
  // victim.
  applyBuff(foe, { key: 'buff_red', sourceId: foe.id, now });
  applyBuff(foe, { key: 'buff_elder', sourceId: foe.id, now });
  hero.inventory[0] = { itemId: 'i_ga', stacks: 1, cooldownRemaining: 0, purchasedAt: 0 };
  match.order(hero, { type: 'AttackUnit', targetId: foe.id });
  // Sent as an auto attack, because a plain damage request might not set off the attacker's on-hit
  // effects.
  world.dealDamage({ source: foe, target: hero, amount: 1e6, damageType: 'true', isAutoAttack: true });
  expect(hasCc(hero, 'stasis')).toBe(true);
  // No damage over time may remain, and `agis_cap_cd` would show that the hero's own passive had
  // reacted to the hit that triggered the revival.
  expect(hero.buffs.filter(({ key, dot }) => dot || key === 'agis_cap_cd')).toEqual([]);
  // Far enough away not to interfere while the revival runs its course.
  foe.x = 3000;
  match.run(8);
  // The hero had an order to attack the foe, who now stands at 3000. An unchanged x shows that it
  // doesn't set off after him once revived.
  expect(hero).toMatchObject({ alive: true, x: 1000, y: 1000 });
  const { hp } = hero;
  world.dealDamage({ source: foe, target: hero, amount: 100, damageType: 'true' });
  match.ticks(1);
  // Zero digits allow a difference below 0.5, enough for what one tick may regenerate.
  expect(hero.hp).toBeCloseTo(hp - 100, 0);
});

describe('what a death is worth', () => {
  test('a minion: gold to the last hit, experience to every enemy hero near', () => {
    const match = scenario();
    const farAway = match.hero('blue', { x: 4000, y: 4000, gold: 0 });
    const near = match.hero('blue', { x: 1300, y: 1000, gold: 0 });
    // The last hit pays at any distance, but experience needs the hero to be near: the killer gets
    // 20 gold and no experience, while the only hero in range gets the full 60.
    kill(match, spawnMinion(match, 'red', 1000), farAway);
    expect(farAway).toMatchObject({ gold: 20, cs: 1, xp: 0 });
    expect(near).toMatchObject({ gold: 0, cs: 0, xp: 60 });
    // Despite its name this is a blue minion; what matters is that the killer is no hero. No gold
    // is paid, yet the experience is still shared: 60 + 60 = 120.
    const turret = spawnMinion(match, 'blue', 1000);
    kill(match, spawnMinion(match, 'red', 1000), turret);
    expect(near).toMatchObject({ gold: 0, cs: 0, xp: 120 });
  });

  test('in the single lane the others near get a little gold, too', () => {
    const match = scenario({ modeId: 'aram' });
    const [killer, helper] = [1000, 1100].map((x) => match.hero('blue', { x, y: 1000, gold: 0 })) as [
      Unit,
      Unit,
    ];
    kill(match, spawnMinion(match, 'red', 1000), killer);
    expect(killer.gold).toBeCloseTo(20 * match.world.mode.goldMult);
    // The share is a flat 6, while the killer's 20 is multiplied by the mode's gold factor.
    expect(helper.gold).toBe(6);
  });

  const wards = [
    ['stealth', 'hero', 30],
    ['farsight', 'hero', 15],
    ['control', 'turret', 0],
  ] as const;
  test.each(wards)('a %s ward that a %s kills: %i gold in any mode', (ward, killerKind, gold) => {
    // A mode other than the default, to show that ward gold isn't scaled by it.
    const match = scenario({ modeId: 'urf' });
    const owner = match.hero('blue', { x: 1000, y: 1000 });
    const stage = {
      tag: killerKind,
      team: 'red',
      name: 'k',
      x: 1100,
      y: 1000,
      baseStats: PLAIN_STATS,
    } as const;
    const killer =
      killerKind === 'hero'
        ? match.hero('red', { x: 1100, y: 1000, gold: 0 })
        : match.world.spawnPveUnit(stage);
    const unit = match.world.placeWard(owner, ward, 1000, 1100, 99)!;
    // One hp left, so that a single attack is enough.
    unit.hp = 1;
    match.world.performBasicAttack(killer, unit);
    match.ticks(1);
    expect(unit.alive).toBe(false);
    expect(match.eventsOf('WardDestroy')).toMatchObject([
      { killerId: killer.id, reason: 'killed', goldAwarded: gold },
    ]);
  });

  test('a hero: its skills return to their base form and keep at least their first cooldown', () => {
    const match = scenario();
    const hero = match.hero('blue');
    const { Q, W } = hero.skills!;
    const base = Q.def;
    // An open recast window whose fallback cooldown ends at second 6. The death comes at the start
    // of the match, so about 6 seconds must remain.
    Object.assign(Q, {
      def: { ...base, id: 'recast' },
      recastKey: 'again',
      recastExpireAt: 9,
      recastFallbackCdEndAt: 6,
    });
    // A changed form without a recast window takes the other path: the base skill returns to the
    // slot, and the 4 seconds stay stored under the id of the form that was removed.
    Object.assign(W, { def: { ...W.def, id: 'other_w' }, cooldownRemaining: 4 });
    kill(match, hero);
    expect(Q).toMatchObject({ def: base, recastKey: undefined });
    expect(Q.cooldownRemaining).toBeCloseTo(6, 1);
    expect(W.def.id).toBe('plain_w');
    expect(W.altCooldowns!.get('other_w')).toBeCloseTo(4, 1);
  });

  test('a nexus: the match', () => {
    const match = scenario({ map: 'real', structures: true });
    const nexus = match.world.units.find(({ name }) => name === 'nexus_blue')!;
    kill(match, nexus, match.hero('red'));
    expect(match.world).toMatchObject({ winner: 'red', winReason: 'nexus_destroyed' });
  });
});

describe('who hears that a hero harms a hero', () => {
  // An explicit `drawsMinionAggro` wins in both directions: it makes area damage count and plain
  // damage not count. Without it, any of the three other flags silences the minions.
  const cases = [
    [{}, true],
    [{ isAoE: true }, false],
    [{ isDoT: true }, false],
    [{ isProc: true }, false],
    [{ isAoE: true, drawsMinionAggro: true }, true],
    [{ drawsMinionAggro: false }, false],
  ] as const;
  test.each(cases)('damage %j: turrets always, minions %s', (flags, minionsToo) => {
    const match = scenario();
    const [hero, foe] = [match.hero('blue'), match.hero('red')];
    const heard: string[] = [];
    match.world.minions.onHeroHarmHero = () => void heard.push('minions');
    match.world.structures.onHeroHarmHero = () => void heard.push('turrets');
    match.world.dealDamage({ source: hero, target: foe, amount: 5, damageType: 'magical', ...flags });
    // The order matters as well: turrets are told before minions.
    expect(heard).toEqual(minionsToo ? ['turrets', 'minions'] : ['turrets']);
  });
});

describe('contexts', () => {
  test('are built once and always tell the current time', () => {
    const match = scenario();
    const { world } = match;
    const damage = buildDamageCtx(world);
    const shop = buildShopCtx(world);
    // Identity, not mere equality: the shop must work with the very same damage context.
    expect(shop.damageCtx).toBe(damage);
    match.run(1);
    expect([buildDamageCtx(world), buildShopCtx(world)]).toEqual([damage, shop]);
    // Both objects were fetched before the second passed, so they must read the time from the
    // world rather than keep a copy.
    expect([damage.timeSec, shop.timeSec]).toEqual([1, 1]);
    damage.markFirstBlood();
    expect([world.firstBloodTaken, damage.firstBloodTaken]).toEqual([true, true]);
  });

  test('only the red side of a doom match is scaled, and only team units are at home', () => {
    const { world } = scenario({ modeId: 'doom' });
    // Exactly 2000 from the blue fountain, so the blue result also shows that the limit itself
    // still counts as home.
    const at = (team: Team) =>
      buildUnitStatContext(
        world,
        world.createUnitInternal({
          kind: 'minion',
          team,
          name: 'm',
          x: world.map.fountain.blue.x + 2000,
          y: world.map.fountain.blue.y,
          baseStats: PLAIN_STATS,
        }),
      );
    expect(at('red')).toMatchObject({ doomStatMult: 1.25, inOwnFountain2000: false });
    // Left undefined rather than set to 1.
    expect(at('blue').doomStatMult).toBeUndefined();
    expect(at('blue').inOwnFountain2000).toBe(true);
    expect(at('neutral')).toMatchObject({ inOwnFountain2000: false, teamDragonStacks: undefined });
  });

  test('siege minions are harder to push, and nobody starts with a bonus', () => {
    const match = scenario();
    expect(spawnMinion(match, 'blue', 500, 'cannon')).toMatchObject({
      mass: 2,
      buffs: [],
      name: 'cannon_mid',
    });
    expect(spawnMinion(match, 'blue', 600)).toMatchObject({ mass: 1, hp: 50 });
  });
});

describe('spirit essence', () => {
  test('is paid for kills, towers and objectives to the right team', () => {
    const match = scenario();
    const { world } = match;
    const paid: [string, number][] = [];
    // Records payments instead of adding them, which keeps the order and amount of each one
    // visible.
    world.minionDoctrine.addEssence = (team, amount) => paid.push([team, amount]);
    const [hero, foe] = [match.hero('blue'), match.hero('red')];
    const at = { tick: 0, timeSec: 0 };
    kill(match, foe, hero);
    // A death without a killer must not add an entry to the list.
    kill(match, hero);
    // The blue tower is reported with a blue killer, and red is still paid: the owner of the tower
    // decides.
    world.events.emit({
      ...at,
      type: 'TowerDestroy',
      turretId: 1,
      mapId: 't',
      team: 'blue',
      killerId: hero.id,
    });
    const objective = { ...at, type: 'ObjectiveKill', killerId: foe.id, objectiveUnitId: 1 } as const;
    world.events.emit({ ...objective, killerTeam: 'red', objectiveType: 'baron' });
    // The killer's id still belongs to a red hero here, but `killerTeam` says blue, and blue gets
    // the 35.
    world.events.emit({ ...objective, killerTeam: 'blue', objectiveType: 'dragon' });
    expect(paid).toEqual([
      ['blue', 10],
      ['red', 30],
      ['red', 55],
      ['blue', 35],
    ]);
    expect(world.applyMinionDoctrineCommand('nobody', { kind: 'infuse_gold' })).toEqual({
      ok: false,
      reason: 'unknown_player',
    });
  });
});
