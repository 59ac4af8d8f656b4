/*
 * Checks what items do when a hero hits, kills, casts or is struck, by comparing the damage
 * events, buffs and counters left behind. Each test builds a scenario, places heroes with fixed
 * inventories through `holding`, and triggers the effect through `hit`, `strike` or a call on the
 * world. `hit` runs the on-hit effects alone, while `strike` sends a damage request. `procs` then
 * runs one tick and sums the damage events by their source key, so values read after it are one
 * tick older than the hit.
 */
import { expect, test } from 'vitest';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { hasCc } from '#core/model/crowd-control';
import type { DamageRequest } from '#core/model/damage';
import type { Unit } from '#core/model/unit';
import { PLAIN_STATS } from '#core/testing/fixtures';
import { type Scenario, type ScenarioHeroOptions, scenario } from '#core/testing/scenario';

/** Without runes, the expected numbers depend only on the items. */
const PAGELESS: ScenarioHeroOptions = { set: { runePage: null, runeState: null } };

/**
 * Writes the items straight into the inventory, so neither gold nor a purchase is involved.
 */
function holding(
  match: Scenario,
  team: 'blue' | 'red',
  items: string[],
  options: ScenarioHeroOptions = {},
): Unit {
  // `set` is merged a second time because `...options` replaces the whole object. Without this, a
  // test that sets `energizeStacks` would lose the rune-free page.
  const hero = match.hero(team, { ...PAGELESS, ...options, set: { ...PAGELESS.set, ...options.set } });
  items.forEach((itemId, slot) => {
    hero.inventory[slot] = { itemId, stacks: 1, cooldownRemaining: 0, purchasedAt: 0 };
  });
  // The stats must be recalculated before health is filled, since the items can change `maxHp`.
  match.world.recalcUnitStats(hero);
  hero.hp = hero.stats.maxHp;
  return hero;
}

/**
 * The reward of 21 differs from the fallback of 20 used for minions without one, so a test can
 * tell that the unit's own reward was paid.
 */
function minion(match: Scenario, x: number): Unit {
  return match.world.spawnLabTarget({
    kind: 'minion',
    team: 'red',
    name: 'minion',
    x,
    y: 3000,
    baseStats: PLAIN_STATS,
    minionData: { goldReward: 21 },
  });
}

/** Damage that items have added to hits since the start of the scenario, by source key. */
function procs(match: Scenario): Record<string, number> {
  match.ticks(1);
  const sums: Record<string, number> = {};
  for (const { causeId, rawAmount } of match.eventsOf('Damage')) {
    // Each event is rounded before it is added. Expected values therefore multiply an amount that
    // is already rounded, as in `3 * Math.round(0.2 * ad)`.
    if (causeId) sums[causeId] = (sums[causeId] ?? 0) + Math.round(rawAmount);
  }
  return sums;
}

const hit = (match: Scenario, attacker: Unit, target: Unit, range: 'melee' | 'ranged' = 'melee') =>
  match.world.triggerOnHitProcs(attacker, target, range);

/**
 * `set` is spread last, so a test can override any default, including the amount and the damage
 * type.
 */
const strike = (match: Scenario, source: Unit, target: Unit, set: Partial<DamageRequest> = {}) =>
  match.world.dealDamage({ source, target, amount: 100, damageType: 'physical', canCrit: false, ...set });

test('stacking bows add up, a second copy of a unique passive does not', () => {
  const match = scenario();
  const hero = holding(match, 'blue', ['i_recurve', 'i_recurve', 'i_stinger_fang', 'i_stinger_fang']);
  const foe = holding(match, 'red', []);
  hit(match, hero, foe);
  // Two bows give 2 × 15 = 30. Two fangs deal their damage once: 15 + 0.15 × 150 = 37.5, rounded
  // to 38.
  expect(procs(match)).toEqual({ i_recurve: 30, i_stinger_fang: Math.round(15 + 0.15 * 150) });
});

test('after a lethal hit, only effects that do not need a living target continue', () => {
  const match = scenario();
  const hero = holding(match, 'blue', [
    'i_recurve',
    'i_botrk',
    'i_phage',
    'i_gale_fan',
    'i_tiamat',
    'i_shiv',
  ]);
  const foe = holding(match, 'red', []);
  // With 5 health left, the first effect, 15 damage from the bow, already kills. All later effects
  // meet a dead target.
  foe.hp = 5;
  const bystander = holding(match, 'red', [], { x: 3300 });
  hit(match, hero, foe, 'ranged');
  expect(foe.alive).toBe(false);
  // The blade that cuts current health is missing because it needs a living target. The splash
  // still reaches the bystander.
  expect(procs(match)).toEqual({ i_recurve: 15, i_tiamat: Math.round(0.2 * hero.stats.ad) });
  expect(bystander.hp).toBeLessThan(bystander.stats.maxHp);
  // The 60 speed comes from the kill. The ranged hit would have given 30, but it must not replace
  // the stronger bonus.
  expect(hero.buffs).toMatchObject([{ key: 'i_phage_ms', modifiers: { ms: 60 } }, { key: 'i_gale_fan_ms' }]);
  // One hit adds 12 charge, far from the 100 that releases the lightning, so `i_shiv` causes no
  // damage here.
  expect(hero.energizeStacks).toBe(12);
});

test('bolts carry on-hit damage to two neighbours, and cause no further bolts', () => {
  const match = scenario();
  const hero = holding(match, 'blue', ['i_hurricane', 'i_recurve', 'i_sheen', 'i_tiamat']);
  const foe = holding(match, 'red', []);
  const near = [3100, 3200, 3300].map((x) => holding(match, 'red', [], { x }));
  // This opens the spellblade window. Critical chance is set to zero below because bolts may crit,
  // which would spoil the expected amounts.
  Object.assign(hero, { spellbladeReadyUntil: 99, prdCrit: { ...hero.prdCrit, missStreak: 0 } });
  hero.stats.crit = 0;
  hit(match, hero, foe, 'ranged');
  const { ad, baseAd } = hero.stats;
  // The bow counts three times, for the target and two bolts. The splash also counts three times,
  // but as one cleave over three neighbours. Spellblade strikes once because bolts skip it.
  expect(procs(match)).toEqual({
    i_recurve: 3 * 15,
    i_sheen: baseAd,
    i_tiamat: 3 * Math.round(0.2 * ad),
    i_hurricane: 2 * Math.round(0.55 * ad),
  });
  // The third neighbour is too far down the list for a bolt and loses just the splash.
  expect(near[2]!.hp).toBeCloseTo(near[2]!.stats.maxHp - 0.2 * ad);
});

test('lightning leaps past a spirit crystal to the next enemy', () => {
  const match = scenario();
  // 99 + 12 is capped at 100, so the very first hit releases the lightning.
  const hero = holding(match, 'blue', ['i_shiv'], { set: { energizeStacks: 99 } });
  const foes = [3000, 3100, 3110, 3120, 3130].map((x) => holding(match, 'red', [], { x }));
  // The crystal stands closer to the target than any other hero. If it took one of the four leaps,
  // the hero at 3130 would stay unhurt.
  match.world.spawnSpiritCrystal(3050, 3000);
  hit(match, hero, foes[0]!);
  expect(foes.every((foe) => foe.hp < foe.stats.maxHp)).toBe(true);
});

test('spellblade waits for a cast, strikes once, and rests', () => {
  const match = scenario();
  const hero = holding(match, 'blue', ['i_trinity', 'i_sheen']);
  const foe = holding(match, 'red', []);
  // No cast came before this hit, so it adds nothing. The second hit strikes, and the third falls
  // into the cooldown because no time has passed. Of the two items, `i_trinity` takes precedence.
  hit(match, hero, foe);
  hero.spellbladeReadyUntil = match.world.timeSec + 10;
  hit(match, hero, foe);
  hero.spellbladeReadyUntil = match.world.timeSec + 10;
  hit(match, hero, foe);
  expect(procs(match)).toEqual({ i_trinity: 2 * hero.stats.baseAd });
});

test('wounds, shred and echoes follow the kind of damage', () => {
  const match = scenario();
  const hero = holding(match, 'blue', ['i_bc', 'i_obliv', 'i_luden', 'i_torment']);
  const foe = holding(match, 'red', []);
  const keys = () => foe.buffs.map((buff) => buff.key);
  strike(match, hero, foe);
  // True damage adds no effect of its own: the one buff present comes from the physical strike
  // before it.
  strike(match, hero, foe, { damageType: 'true' });
  expect(keys()).toEqual(['i_bc_shred']);
  strike(match, hero, foe, { damageType: 'magical', isAbility: true });
  strike(match, hero, foe, { damageType: 'magical', isAbility: true });
  expect(keys()).toEqual(['i_bc_shred', 'i_torment_burn', 'i_gw_debuff']);
  const { ap, cdr } = hero.stats;
  // Two ability strikes at the same moment yield one echo, as the first starts the cooldown.
  expect(procs(match)).toEqual({ i_luden: Math.round(75 + 0.05 * ap) });
  // The subtracted 1/30 second is the tick that `procs` has just run.
  expect(hero.ludenCooldown).toBeCloseTo(10 * (1 - cdr) - 1 / 30);
});

test('thorns hurt the attacker even from a dead hero, and their damage causes no further reactions', () => {
  const match = scenario();
  // Both heroes hold the item, so a reaction to reflected damage would show up as a second
  // `i_thorn` event.
  const attacker = holding(match, 'blue', ['i_thorn']);
  const holder = holding(match, 'red', ['i_thorn']);
  holder.hp = 1;
  strike(match, attacker, holder, { isAutoAttack: true });
  expect(holder.alive).toBe(false);
  expect(procs(match)).toEqual({ i_thorn: expect.any(Number) });
  expect(match.eventsOf('Damage').filter((event) => event.causeId === 'i_thorn')).toHaveLength(1);
  expect(attacker.buffs.some((buff) => buff.key === 'i_gw_debuff')).toBe(true);
});

test('a support leaves a minion and its gold to an ally nearby', () => {
  const match = scenario();
  const support = holding(match, 'blue', ['i_sup1'], { gold: 0 });
  // At 4051 the ally is one unit beyond the support's reach of 1050, so the hit neither kills nor
  // spends a charge. At 4050 it is in reach, because the edge counts.
  const ally = holding(match, 'blue', [], { gold: 0, x: 4051 });
  const weak = minion(match, 3100);
  weak.hp = 490;
  hit(match, support, weak);
  expect([weak.alive, support.customState.supExecCharges]).toEqual([true, undefined]);
  ally.x = 4050;
  hit(match, support, weak);
  expect([weak.alive, ally.gold, support.customState.supExecCharges]).toEqual([false, 21, 2]);
  expect(support.inventory[0]!.questGold).toBe(21);
});

test('a tribute still deals damage after the end of the quest, but no longer pays', () => {
  const match = scenario();
  const support = holding(match, 'blue', ['i_sup2'], { gold: 0 });
  holding(match, 'blue', []);
  const foe = holding(match, 'red', []);
  // Five gold are missing to the quest's end at 1000, so the first strike pays exactly 5. The
  // second comes at the same moment and spends no further charge.
  support.inventory[0]!.questGold = 995;
  strike(match, support, foe);
  strike(match, support, foe);
  expect([support.gold, support.inventory[0]!.questGold, support.customState.supExecCharges]).toEqual([
    5, 1000, 2,
  ]);
  match.run(1);
  // Gold is read again because the item's passive income arrived during that second.
  const gold = support.gold;
  strike(match, support, foe);
  expect([support.gold, support.customState.supExecCharges]).toEqual([gold, 1]);
  expect(procs(match).i_sup_tribute).toBe(30);
});

test('the elixir of sorcery affects the same hero only every five seconds', () => {
  const match = scenario();
  const hero = holding(match, 'blue', []);
  const foes = [holding(match, 'red', []), holding(match, 'red', [])];
  applyBuff(hero, { key: 'elixir_sorc', sourceId: hero.id, now: 0 });
  for (const foe of foes) for (let i = 0; i < 3; i++) strike(match, hero, foe);
  // Six strikes at one moment on two heroes cause 25 damage per hero, not per strike.
  expect(procs(match)).toEqual({ c_el_sorc: 50 });
});

test('glory is earned only from heroes, twice as much for a kill as for an assist', () => {
  const match = scenario();
  const killer = holding(match, 'blue', ['i_mejai']);
  const helper = holding(match, 'blue', ['i_dark_seal']);
  const victim = holding(match, 'red', []);
  // The helper must strike first, to have taken part when the killer's blow lands. The two hold
  // different items, so 4 and 1 are not the rates of a single item.
  strike(match, helper, victim);
  strike(match, killer, victim, { amount: 9999 });
  expect([killer.gloryStacks, helper.gloryStacks]).toEqual([4, 1]);
});

test('casting gathers mana until the charges are spent', () => {
  const match = scenario();
  const hero = holding(match, 'blue', ['i_tear']);
  for (let i = 0; i < 5; i++) match.world.payForCast(hero, hero.skills!.Q);
  // Four charges at 8 mana each make 32, and the fifth cast finds none left. One charge returns
  // after 4 seconds, which brings the next cast to 40.
  expect(hero.tearManaStacks).toBe(32);
  match.run(4.1);
  match.world.payForCast(hero, hero.skills!.Q);
  expect(hero.tearManaStacks).toBe(40);
});

// The minion counts as a kill and gives 60. The other kinds give the 20 of an ordinary melee hit.
test.each([
  ['minion', 60],
  ['turret', 20],
  ['summon', 20],
] as const)('an attack that ends a %s gives %i speed', (kind, ms) => {
  const match = scenario();
  const hero = holding(match, 'blue', ['i_phage']);
  const target = minion(match, 3100);
  Object.assign(target, { kind, hp: 1 });
  match.world.performBasicAttack(hero, target);
  expect(target.alive).toBe(false);
  expect(hero.buffs).toMatchObject([{ key: 'i_phage_ms', modifiers: { ms } }]);
});

test('a melee chase slows its prey', () => {
  const match = scenario();
  const hero = holding(match, 'blue', ['i_phage']);
  const foe = holding(match, 'red', []);
  // The ranged hit comes first, because a slow from the melee hit would still be active
  // afterwards.
  hit(match, hero, foe, 'ranged');
  expect(hasCc(foe, 'slow')).toBe(false);
  hit(match, hero, foe, 'melee');
  expect(hasCc(foe, 'slow')).toBe(true);
});
