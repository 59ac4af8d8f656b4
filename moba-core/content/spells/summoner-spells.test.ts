/*
 * Plays summoner spells in small simulated matches, mostly by sending cast orders and running time
 * forward, then checks health, positions, cooldowns and events. The helpers put the spell under
 * test in the hero's first spell slot and order it from there. The teleport tests share a setup
 * that stops one second into the channel, so their later run times count from that moment. Where a
 * test needs a second cast early, it resets the cooldown by hand.
 */
import { expect, test } from 'vitest';
import { SUMMONER_SPELL_RUNTIME, SUMMONER_SPELLS } from '#core/catalogs/spell-catalog';
import { applyCc } from '#core/combat/crowd-control-effects';
import { enterReviveStasis } from '#core/combat/revive';
import { getSmiteDamage, getSummonerSpellCooldown } from '#core/content/spells/spell-cooldowns';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { hasCc } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { CastCommand } from '#core/model/unit-command';
import { makeUnit, PLAIN_STATS } from '#core/testing/fixtures';
import { type Scenario, type ScenarioHeroOptions, scenario } from '#core/testing/scenario';

function caster(match: Scenario, spellId: string, options: ScenarioHeroOptions = {}): Unit {
  return match.hero('blue', { spells: [spellId, 's_ghost'], level: 6, ...options });
}

/**
 * Order slot 4 is the hero's first summoner spell, where caster puts the tested id.
 */
const cast = (match: Scenario, hero: Unit, aim: Partial<CastCommand> = {}) =>
  match.order(hero, { type: 'Cast', slot: 4, targetKind: 'none', ...aim }).code;

const at = (unit: Unit): Partial<CastCommand> => ({ targetKind: 'unit', targetId: unit.id });

function monster(match: Scenario, set: Partial<Unit> = {}): Unit {
  const spawned = match.world.spawnLabTarget({
    kind: 'monster',
    team: 'neutral',
    name: 'monster',
    x: 3200,
    y: 3000,
    baseStats: { ...PLAIN_STATS, hp: 5000 },
  });
  return Object.assign(spawned, set);
}

test('cooldowns follow the mode and the hero, and know an answer for every id', () => {
  const hero = makeUnit();
  const cooldown = (id: string, rules = {}) => getSummonerSpellCooldown(hero, id, rules);
  Object.assign(hero.stats, { spellCdrMult: 0.9, mobilitySpellCdrMult: 0.85 });
  // Flash is a mobility spell, so both multipliers apply: 300 * 0.9 * 0.85 = 229.5. Ignite gets
  // just the first: 180 * 0.9 = 162.
  expect(cooldown('s_flash')).toBeCloseTo(229.5);
  expect(cooldown('s_ignite')).toBeCloseTo(162);
  expect(cooldown('s_clarity', { aramClarityCd: 144 })).toBeCloseTo(129.6);
  // The mode's factor comes before the hero's: 90 * 0.5 * 0.9 = 40.5.
  expect(cooldown('s_smite', { smiteCdMult: 0.5 })).toBeCloseTo(40.5);
  // Plain objects inherit a property of this name, so a lookup in one would find something. The id
  // must count as unknown and get the default of 180 s, times 0.9.
  expect(cooldown('constructor')).toBeCloseTo(162);
  // The levels lie on both sides of each damage step, at 6 and 11.
  expect([1, 5, 6, 10, 11, 18].map(getSmiteDamage)).toEqual([600, 600, 900, 900, 1200, 1200]);
  expect(SUMMONER_SPELLS.get('s_tp')?.range).toBe(22000);
  expect(SUMMONER_SPELL_RUNTIME.get('s_tp')?.range).toBe(Number.POSITIVE_INFINITY);
});

test('an unknown spell is refused and does not break the tick', () => {
  const match = scenario();
  const hero = caster(match, 's_mark');
  expect(cast(match, hero)).toBe('E_BAD_ARG');
  // The refused spell stays in its slot, so the cooldown update has to cope with it.
  match.ticks(2);
});

test('smite holds two charges, one timer refills them', () => {
  const match = scenario();
  const hero = caster(match, 's_smite');
  const target = monster(match);
  const slot = hero.spells![0]!;
  expect(cast(match, hero, at(target))).toBe('OK');
  expect(target.hp).toBe(5000 - 900);
  // The first cast started a 90 s charge timer, of which 80 s are now left. The short lock against
  // double presses is over.
  match.run(10);
  expect(slot).toMatchObject({ charges: 1, cooldownRemaining: 0 });
  expect(cast(match, hero, at(target))).toBe('OK');
  expect(cast(match, hero, at(target))).toBe('E_COOLDOWN');
  // With no charge left, the button takes over the running timer instead of starting a new 90 s.
  expect(slot.cooldownRemaining).toBeCloseTo(80, 0);
  match.run(79);
  expect(slot.charges).toBe(0);
  match.run(2);
  expect(slot).toMatchObject({ charges: 1, cooldownRemaining: 0 });
  // The refill restarted the timer for the second charge, about a second before this point.
  match.run(90);
  expect(slot.charges).toBe(2);
});

test('ignite burns for its full amount, and a cleanse ends it', () => {
  const match = scenario();
  const hero = caster(match, 's_ignite');
  const foe = match.hero('red', { x: 3500, base: { hp: 2000, hpRegen5: 0 } });
  const cleaner = match.hero('red', { x: 3500, spells: ['s_cleanse', 's_flash'], base: { hp: 2000 } });
  const full = foe.hp;
  match.ticks(1);
  expect(cast(match, hero, at(foe))).toBe('OK');
  // Lets the same hero burn a second target at once.
  hero.spells![0]!.cooldownRemaining = 0;
  expect(cast(match, hero, at(cleaner))).toBe('OK');
  // Long enough for one tick, at 1 s, before the cleanse.
  match.run(1.5);
  expect(cast(match, cleaner)).toBe('OK');
  match.run(5);
  expect(full - foe.hp).toBeCloseTo(70 + 20 * 6);
  // One of five ticks: 190 / 5 = 38.
  expect(full - cleaner.hp).toBeCloseTo((70 + 20 * 6) / 5);
  expect([hasCc(foe, 'true_sight'), foe.buffs.length]).toEqual([false, 0]);
});

test('exhaust slows an enemy hero and weakens its attacks', () => {
  const match = scenario();
  const hero = caster(match, 's_exhaust');
  const foe = match.hero('red', { x: 3300 });
  match.ticks(1);
  // The caster is on its own team, so the target filter rejects it.
  expect(cast(match, hero, at(hero))).toBe('E_NO_TARGET');
  expect(cast(match, hero, at(foe))).toBe('OK');
  match.ticks(1);
  expect(foe.stats.outgoingDamageMult).toBeCloseTo(0.65);
  expect(foe.stats.ms).toBeLessThan(0.7 * hero.stats.ms);
});

test('heal finds the weakest friend in reach who is not being revived', () => {
  const match = scenario();
  const hero = caster(match, 's_heal', { set: { hp: 500 } });
  // This ally stands in reach but is being revived, so the heal must pass it over.
  enterReviveStasis(match.hero('blue', { x: 3200 }), 4, 500, 0, 'revive', 0);
  const friends = [900, 300, 100].map((hp, i) =>
    match.hero('blue', { x: [3100, 3800, 3900][i], set: { hp } }),
  );
  expect(cast(match, hero)).toBe('OK');
  // The heal is 180 at level 6: the caster goes from 500 to 680 and the friend with 300 to 480.
  // The one with 100 has the least health but stands out of range.
  expect([hero, ...friends].map((unit) => unit.hp)).toEqual([680, 900, 480, 100]);
});

test('flash goes as far as it can, in the direction or to the point', () => {
  const match = scenario();
  const hero = caster(match, 's_flash');
  expect(cast(match, hero, { targetKind: 'direction', angle: 0 })).toBe('OK');
  expect([hero.x, hero.y]).toEqual([3400, 3000]);
  hero.spells![0]!.cooldownRemaining = 0;
  expect(cast(match, hero, { targetKind: 'point', x: 3400, y: 3100 })).toBe('OK');
  expect([hero.x, hero.y]).toEqual([3400, 3100]);
  // Refused because the flash just before started the cooldown again.
  expect(cast(match, hero, { targetKind: 'point', x: 0, y: 0 })).toBe('E_COOLDOWN');
});

function teleporting(): { match: Scenario; hero: Unit; minion: Unit } {
  const match = scenario();
  const hero = caster(match, 's_tp', { x: 1000, y: 1000 });
  const minion = match.world.spawnLabTarget({
    kind: 'minion',
    team: 'blue',
    name: 'minion',
    x: 4000,
    y: 4000,
    baseStats: PLAIN_STATS,
  });
  // Teleport is still locked this early in the match, and that check comes before the target
  // check.
  expect(cast(match, hero, at(minion))).toBe('E_STATE');
  // Time and tick count move together, at 30 ticks per second.
  match.world.timeSec = 180;
  match.world.tick = 180 * 30;
  expect(cast(match, hero)).toBe('E_NO_TARGET');
  expect(cast(match, hero, at(minion))).toBe('OK');
  match.run(0.2);
  // Only 0.2 s have passed, so giveUpTeleport accepts the order and leaves the channel running.
  expect(cast(match, hero, at(minion)), 'a double press changes nothing').toBe('OK');
  match.run(0.8);
  return { match, hero, minion };
}

test('a teleport follows its target, which nothing harms meanwhile, and ends a dash', () => {
  const { match, hero, minion } = teleporting();
  // Far more than the minion's health, so it survives only through the protection.
  match.world.dealDamage({ source: null, target: minion, amount: 1e6, damageType: 'true' });
  expect(minion.alive).toBe(true);
  minion.x = 4500;
  match.run(2.4);
  // Begins shortly before the channel ends. The arrival must clear it, or the dash would carry the
  // hero off again.
  match.world.primitives.startDash(hero, { targetX: 1300, targetY: 1000, speed: 900 });
  match.run(0.2);
  // The arrival point uses the minion's new place, less 120 on both axes for the blue team: 4500 -
  // 120 and 4000 - 120.
  expect([hero.x, hero.y]).toEqual([4380, 3880]);
  expect(hero.spells![0]!.cooldownRemaining).toBeCloseTo(300, 0);
  expect(hasCc(minion, 'invulnerable')).toBe(false);
});

test.each<[string, (parts: ReturnType<typeof teleporting>) => void]>([
  ['whose target is gone', ({ minion }) => (minion.alive = false)],
  [
    'that a stun breaks',
    ({ match, hero }) => applyCc(hero, { type: 'stun', duration: 1 }, match.world.timeSec),
  ],
  ['that is ordered again', ({ match, hero }) => cast(match, hero, at(hero))],
])('a teleport %s costs half and leads nowhere', (_name, disturb) => {
  const parts = teleporting();
  const { match, hero, minion } = parts;
  disturb(parts);
  match.run(2.6);
  expect([hero.x, hero.y]).toEqual([1000, 1000]);
  // Half of 300 s is 150. A channel broken after about 1 s has had some 2.6 s to count down, which
  // leaves roughly 147.4.
  expect(hero.spells![0]!.cooldownRemaining).toBeGreaterThan(146);
  expect(hero.spells![0]!.cooldownRemaining).toBeLessThanOrEqual(150);
  if (minion.alive) expect(hasCc(minion, 'invulnerable')).toBe(false);
  // Neither the refused orders, the double press nor the cancelling order adds a cast event.
  expect(match.eventsOf('Cast')).toHaveLength(1);
});

/** A hero who has just begun a skill that takes him elsewhere. */
function leaping(spellId: string, slot: SkillKey): { match: Scenario; hero: Unit } {
  const match = scenario();
  match.world.timeSec = 180;
  match.world.tick = 180 * 30;
  const hero = caster(match, spellId, { heroId: 'libai', x: 1000, y: 1000 });
  hero.skills![slot].rank = 1;
  const leap = { type: 'Cast', slot: SKILL_KEYS.indexOf(slot), targetKind: 'direction', angle: 0 } as const;
  expect(match.order(hero, leap).code).toBe('OK');
  match.ticks(1);
  // Makes sure the leap is still winding up, otherwise there would be nothing to call off.
  expect(hero.castState?.phase).toBe('windup');
  return { match, hero };
}

test.each(['Q', 'R'] as const)(
  'a teleport or a dash to a mark calls off a leap that is about to begin: %s',
  (slot) => {
    const traveller = leaping('s_tp', slot);
    const turret = traveller.match.place('turret', 'blue', { x: 4000, y: 4000 });
    expect(cast(traveller.match, traveller.hero, at(turret))).toBe('OK');
    traveller.match.run(3.6);
    expect([traveller.hero.x, traveller.hero.y]).toEqual([3880, 3880]);

    const { match, hero } = leaping('s_snowball', slot);
    const foe = match.hero('red', { x: 1000, y: 2500 });
    // Sets an open mark directly instead of throwing one. The 40 s left show that the dash is
    // allowed during the cooldown.
    Object.assign(hero.spells![0]!, { markTargetId: foe.id, markExpireAt: 190, cooldownRemaining: 40 });
    expect(cast(match, hero)).toBe('OK');
    // The 1500 units take at most 0.84 s at a speed of 1800.
    match.run(1.5);
    expect(match.eventsOf('Damage')[0]).toMatchObject({ causeId: 's_snowball_dash', targetId: foe.id });
  },
);

test.each(['expires', 'is replaced'])('a teleport leads to a ward that %s meanwhile', (end) => {
  const match = scenario();
  match.world.timeSec = 180;
  match.world.tick = 180 * 30;
  const hero = caster(match, 's_tp', { x: 1000, y: 1000 });
  const owner = match.hero('blue', { x: 4000, y: 4000 });
  // A lifetime of 1 s runs out during the channel; with 60 s, the second ward has to push this one
  // out.
  const ward = match.world.placeWard(owner, 'control', 4000, 4000, end === 'expires' ? 1 : 60)!;
  expect(cast(match, hero, at(ward))).toBe('OK');
  if (end === 'is replaced') match.world.placeWard(owner, 'control', 4200, 4000, 60);
  match.run(3.6);
  expect([hero.x, hero.y]).toEqual([ward.x - 120, ward.y - 120]);
  // The protection only delays the ward's end until the hero has arrived.
  expect(ward.alive).toBe(false);
});

test('a mark that hits leads its thrower to the victim', () => {
  const match = scenario();
  const hero = caster(match, 's_snowball', { x: 2000 });
  const foe = match.hero('red', { x: 3000 });
  const slot = hero.spells![0]!;
  match.ticks(1);
  // The point gives just the direction; the missile flies past it to the foe at 3000.
  expect(cast(match, hero, { targetKind: 'point', x: 2500, y: 3000 })).toBe('OK');
  match.runUntil(() => slot.markTargetId === foe.id, 2);
  const left = slot.cooldownRemaining;
  expect(cast(match, hero)).toBe('OK');
  expect(slot.cooldownRemaining).toBeCloseTo(left - 12);
  // About 0.17 s into a dash of roughly half a second, so the immunity must still hold.
  match.ticks(5);
  expect(hasCc(hero, 'invulnerable')).toBe(true);
  match.run(1);
  expect(hero.x).toBeGreaterThan(2900);
  expect(hasCc(hero, 'invulnerable')).toBe(false);
  expect(match.eventsOf('Damage').map((event) => event.causeId)).toEqual(['s_snowball', 's_snowball_dash']);
  // The dash used up the mark, so this press counts as a new throw and meets the cooldown.
  expect(cast(match, hero)).toBe('E_COOLDOWN');
});
