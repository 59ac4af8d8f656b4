/*
 * Plays out the special rules of each hero's kit in a scenario match and checks the damage,
 * shields, buffs and positions that result. `arena` sets up the hero and returns helpers bound to
 * that match, so tests share no state. Casts go through real orders and take game time, whereas
 * basic attacks and hits on the hero are applied directly. Damage is looked up by the id of its
 * cause and shields by their key, so these strings have to match those that the kits use.
 */
import { describe, expect, it } from 'vitest';
import { buffKeyToIconId } from '#core/catalogs/status-icons';
import { applyCc } from '#core/combat/crowd-control-effects';
import { LAN_ZEPHYR } from '#core/heroes/data/heroes/lan-zephyr';
import { LIBAI } from '#core/heroes/data/heroes/libai';
import { PK_JIANXIAN } from '#core/heroes/data/heroes/pk-jianxian';
import { isJianxianSpinning } from '#core/heroes/kits/jianxian-spin';
import { giveBuff, stacksOf } from '#core/heroes/kits/kit-buffs';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import { hasCc } from '#core/model/crowd-control';
import type { Unit } from '#core/model/unit';
import type { CastCommand } from '#core/model/unit-command';
import type { StatModifiers } from '#core/model/unit-stats';
import { type Scenario, type ScenarioHeroOptions, scenario } from '#core/testing/scenario';
import { performBasicAttack } from '#core/world/fighting/attack-hits';

/** The hero at (3000, 3000) with all skills at rank 1, and others around it; nobody has runes. */
function arena(heroId: string, options: ScenarioHeroOptions = {}) {
  const match = scenario();
  const { world } = match;
  const place = (team: 'blue' | 'red', x: number, set: ScenarioHeroOptions = {}) => {
    const unit = match.hero(team, { x, base: { hp: 9000 }, ...set });
    // Runes could change stats and damage, so the page goes first and the stats are calculated
    // again after that.
    unit.runePage = null;
    world.recalcUnitStats(unit);
    return unit;
  };
  const hero = place('blue', 3000, { heroId, ...options });
  for (const slot of SKILL_KEYS) hero.skills![slot].rank = 1;
  return {
    match,
    world,
    hero,
    foeAt: (x: number, set?: ScenarioHeroOptions) => place('red', x, set),
    allyAt: (x: number, set?: ScenarioHeroOptions) => place('blue', x, set),
    strengthen: (modifiers: StatModifiers) => {
      giveBuff(world, hero, { key: 'test', duration: Number.POSITIVE_INFINITY, modifiers });
      world.recalcUnitStats(hero);
    },
    // The blows land directly, without orders or time between them. Several tests therefore run
    // one tick before they look at the results.
    attack: (target: Unit, times = 1) => {
      for (let i = 0; i < times; i++) performBasicAttack(world, hero, target, false);
    },
    /** A hit by `source` without any damage reduction. */
    hurt: (source: Unit, amount: number) =>
      world.dealDamage({ source, target: hero, amount, damageType: 'true' }),
    /** Resets the cooldown, casts the skill and waits until the cast is complete. */
    cast: (slot: SkillKey, aim: Partial<CastCommand> = {}) => {
      const skill = hero.skills![slot];
      skill.cooldownRemaining = 0;
      // The command wants the index of the slot, so E is 2. `aim` is spread last and replaces the
      // default of no target.
      match.order(hero, { type: 'Cast', slot: SKILL_KEYS.indexOf(slot), targetKind: 'none', ...aim });
      // After the reset, a positive cooldown can only come from this cast; a leftover one would
      // satisfy this condition at once. The cast state must also be gone, so effects at the end of
      // the cast have happened.
      match.runUntil(() => skill.cooldownRemaining > 0 && !hero.castState, 3);
    },
  };
}

/**
 * `at` copies the position at the moment of the call, so the aim stays there if the unit moves,
 * whereas `on` names the unit itself.
 */
const at = (unit: Unit) => ({ targetKind: 'point', x: unit.x, y: unit.y }) as const;
const on = (unit: Unit) => ({ targetKind: 'unit', targetId: unit.id }) as const;

/**
 * The cause must match exactly: 'lan_zephyr_q' would not include 'lan_zephyr_q_tornado'. Without a
 * target, hits on all units are returned.
 */
function damageBy(match: Scenario, causeId: string, target?: Unit): number[] {
  return match
    .eventsOf('Damage')
    .filter((event) => event.causeId === causeId && (!target || event.targetId === target.id))
    .map((event) => Math.round(event.rawAmount));
}

/**
 * A missing shield counts as 0, so tests can compare several units in one list.
 */
function shieldOf(unit: Unit, key: string): number {
  return Math.round(unit.shields.find((shield) => shield.key === key)?.amount ?? 0);
}

describe('pk_jianxian', () => {
  it.each([
    [0, 7],
    [0.75, 10],
    [1.3, 12],
  ])('spins faster with %f more attack speed: %i pulses', (as, pulses) => {
    const { match, foeAt, strengthen, cast } = arena('pk_jianxian');
    const [near, far] = [foeAt(3100), foeAt(3250)];
    strengthen({ as });
    cast('E');
    match.run(3.2);
    const [first, second] = [near, far].map((foe) => damageBy(match, 'pk_jianxian_e', foe));
    expect(first).toHaveLength(pulses);
    // The nearer enemy takes a quarter more. The amounts were rounded before the division, so one
    // decimal has to do.
    expect(first![0]! / second![0]!).toBeCloseTo(1.25, 1);
    // The reduction is the same after 7, 10 or 12 pulses.
    expect(near.stats.armorShredPct).toBeCloseTo(0.25);
  });

  it('stops spinning when he dies, and does not continue after his respawn', () => {
    const { match, hero, foeAt, cast, hurt } = arena('pk_jianxian');
    const foe = foeAt(3100);
    cast('E');
    match.run(1);
    hurt(foe, 99999);
    match.ticks(1);
    // Counted one tick after his death. The same number at the end rules out pulses both while he
    // was dead and after he came back.
    const pulses = damageBy(match, 'pk_jianxian_e').length;
    match.runUntil(() => hero.alive, 90);
    match.run(1);
    expect(isJianxianSpinning(hero)).toBe(false);
    expect(damageBy(match, 'pk_jianxian_e')).toHaveLength(pulses);
  });

  it('stops spinning when he is revived', () => {
    const { match, hero, foeAt, cast, hurt } = arena('pk_jianxian');
    const foe = foeAt(3100);
    // With this item he is alive again within the five seconds below, which is another way back
    // into the fight than the respawn above.
    hero.inventory[0] = { itemId: 'i_ga', stacks: 1, cooldownRemaining: 0, purchasedAt: 0 };
    cast('E');
    match.run(1);
    hurt(foe, 99999);
    const pulses = damageBy(match, 'pk_jianxian_e').length;
    match.run(5);
    expect(hero.alive).toBe(true);
    expect(damageBy(match, 'pk_jianxian_e')).toHaveLength(pulses);
  });

  it('empowers one attack and removes all slows', () => {
    const { match, world, hero, foeAt, attack, cast } = arena('pk_jianxian');
    const foe = foeAt(3150);
    applyCc(hero, { type: 'slow', magnitude: 0.5, isSelfSlow: true }, world.timeSec);
    cast('Q');
    expect(hasCc(hero, 'slow')).toBe(false);
    // The second blow shows that the first one uses up the bonus: the list below has one entry,
    // not two.
    attack(foe, 2);
    match.ticks(1);
    expect(damageBy(match, 'pk_jianxian_q')).toEqual([Math.round(30 + 0.5 * PK_JIANXIAN.baseAd)]);
    expect(hasCc(foe, 'silence')).toBe(true);
  });

  it('hits a hero rather than a closer unit, with damage that depends on lost health', () => {
    const { match, hero, foeAt, cast } = arena('pk_jianxian');
    // The decoy is 100 away and on the side he aims at, the hero 300 away behind him, so neither
    // distance nor aim favours the hero. The decoy is created as a hero and becomes a minion by
    // its overwritten kind.
    const [decoy, foe] = [foeAt(3100, { set: { kind: 'minion' } as Partial<Unit> }), foeAt(2700)];
    foe.hp -= 4000;
    cast('E');
    cast('R', at(decoy));
    expect(isJianxianSpinning(hero)).toBe(false);
    expect(damageBy(match, 'pk_jianxian_r', decoy)).toEqual([]);
    // The spin did some additional damage on the way.
    expect(damageBy(match, 'pk_jianxian_r', foe)[0]).toBeGreaterThan(
      PK_JIANXIAN.skills.R.damage + 0.25 * 4000,
    );
  });

  it('heals outside of fights, which minions do not interrupt but heroes do', () => {
    const { match, hero, foeAt, hurt } = arena('pk_jianxian', { level: 18 });
    const foe = foeAt(5000);
    const minion = foeAt(5100, { set: { kind: 'minion' } as Partial<Unit> });
    // Returns the gain as a share of maximum health, which can be compared with the regeneration
    // rate directly.
    const healedIn = (seconds: number) => {
      const before = hero.hp;
      match.run(seconds);
      return (hero.hp - before) / hero.stats.maxHp;
    };
    hurt(foe, 2000);
    const { regenAtLevel18 } = PK_JIANXIAN.passive.numbers;
    // The strong healing has not begun 6.9 seconds after the hit, but it has after 7.1, so the
    // delay lies between the two. The margin of 20 % leaves room for ordinary regeneration.
    expect(healedIn(6.9) / 6.9).toBeLessThan(0.2 * regenAtLevel18);
    match.run(0.2);
    hurt(minion, 100);
    expect(healedIn(1)).toBeGreaterThan(0.9 * regenAtLevel18);
    hurt(foe, 1);
    expect(healedIn(1)).toBeLessThan(0.2 * regenAtLevel18);
  });

  it('gets tougher with kills, up to a limit', () => {
    const { world, hero, foeAt } = arena('pk_jianxian');
    const { armor } = hero.stats;
    const victim = foeAt(4000);
    // Calls the hook directly instead of killing 101 units; that many calls reach the limit.
    for (let i = 0; i < 101; i++) hero.heroDef!.passive!.onKill!(world, hero, victim);
    expect(hero.stats.armor - armor).toBeCloseTo(PK_JIANXIAN.skills.W.numbers.maxKillResist);
  });
});

describe('vagner', () => {
  it('burns a target once however often he ignites it', () => {
    const { match, foeAt, cast } = arena('vagner');
    const foe = foeAt(3300);
    cast('Q', on(foe));
    cast('Q', on(foe));
    expect(foe.buffs).toHaveLength(1);
    match.run(4);
    // A single cast already burns twice, so the second cast adds no burns of its own.
    expect(match.eventsOf('Damage').filter(({ isDoT }) => isDoT)).toHaveLength(2);
  });

  it('does no damage in the middle of his ring', () => {
    const { match, foeAt, cast } = arena('vagner');
    // One foe is 200 away, within the ring, and the other 340 away, on it. The 0.8 seconds below
    // cover two pulses of 40.
    const [inside, onRing] = [foeAt(3200), foeAt(3340)];
    cast('E');
    match.run(0.8);
    expect(damageBy(match, 'vagner_e', inside)).toEqual([]);
    expect(damageBy(match, 'vagner_e', onRing)).toEqual([40, 40]);
  });

  it('changes places with the enemies he pulls', () => {
    const { match, hero, foeAt, cast } = arena('vagner');
    const foe = foeAt(3400);
    // He aims away from the foe, moves 450 to the left, and the foe ends up where he started.
    cast('R', { targetKind: 'direction', angle: Math.PI });
    match.run(0.5);
    expect(hero.x).toBeCloseTo(2550, 0);
    // A precision of -1 accepts a difference of less than 5.
    expect(foe.x).toBeCloseTo(3000, -1);
  });
});

describe('lyra', () => {
  it('sends threads from the first target to the two nearest other units', () => {
    const { match, foeAt, cast } = arena('lyra');
    // Seen from the target at 3500, the others are 100, 100, 150 and 400 away. The two at 100 get
    // the threads, which leaves none for the third.
    const [target, near, alsoNear, third, tooFar] = [3500, 3600, 3400, 3650, 3900].map((x) => foeAt(x));
    cast('Q', on(target!));
    match.run(1.5);
    const struck = [target, near, alsoNear, third, tooFar].map(
      (foe) => damageBy(match, 'lyra_q', foe).length,
    );
    expect(struck).toEqual([1, 1, 1, 0, 0]);
  });

  it('shows where her web will tighten', () => {
    const { match, world, hero, foeAt } = arena('lyra');
    const foe = foeAt(3300);
    // Ordered directly, because `cast` would return only after the cast, when the warning has
    // already given way to the web.
    match.order(hero, { type: 'Cast', slot: 2, ...at(foe) });
    match.ticks(1);
    // Read again after the run below, which works because the world changes this array in place.
    const { areas } = world.primitives;
    expect(areas).toMatchObject([{ key: 'lyra_e_warning', x: foe.x, y: foe.y, radius: 220 }]);
    match.run(0.7);
    expect(areas).toMatchObject([{ key: 'lyra_e_web' }]);
  });

  it('shields an ally, or herself without a target', () => {
    const { hero, allyAt, cast } = arena('lyra');
    const ally = allyAt(3300);
    cast('W', on(ally));
    expect([hero, ally].map((unit) => shieldOf(unit, 'lyra_w_ribbon'))).toEqual([0, 110]);
    cast('W');
    expect(shieldOf(hero, 'lyra_w_ribbon')).toBe(110);
    // Unlike the ribbon, the ward protects the ally and herself at the same time.
    cast('R');
    expect([hero, ally].map((unit) => shieldOf(unit, 'lyra_r_ward'))).toEqual([220, 220]);
  });
});

it('libai grows strong with four petals and spends them with the next hit', () => {
  const { match, hero, foeAt, attack, cast } = arena('libai');
  const foe = foeAt(3150);
  attack(foe, 3);
  // Three blows and this hit make four petals, which raise his attack damage by 80 % until the
  // next attack.
  cast('E');
  expect(hero.stats.ad).toBeCloseTo(LIBAI.baseAd * 1.8);
  expect(damageBy(match, 'libai_p')).toEqual([]);
  attack(foe);
  match.ticks(1);
  // The ratio of 0.3 applies to the bonus of 80 %, not to his whole attack damage.
  expect(damageBy(match, 'libai_p')).toEqual([Math.round(35 + 0.3 * 0.8 * LIBAI.baseAd)]);
  expect(hero.stats.ad).toBeCloseTo(LIBAI.baseAd);
  cast('R', at(foe));
  expect(hasCc(hero, 'untargetable')).toBe(true);
});

it('aeria deals more damage to heroes who are slowed by anybody', () => {
  const { match, foeAt, attack } = arena('aeria_frost_archer');
  attack(foeAt(3500), 3);
  match.ticks(1);
  // Three attacks give two bonuses, since the first finds no slow yet.
  expect(damageBy(match, 'aeria_frost_archer_p')).toEqual([9, 9]);
});

describe('valeria', () => {
  it('aims every sixth shot, and every shot at a held target', () => {
    const { match, world, hero, foeAt, attack } = arena('valeria_hex_sheriff');
    const foe = foeAt(3500);
    attack(foe, 6);
    applyCc(foe, { type: 'root', duration: 1 }, world.timeSec);
    attack(foe, 2);
    match.ticks(1);
    // One bonus belongs to the sixth shot, the other two to the shots at the rooted foe.
    expect(damageBy(match, 'valeria_hex_sheriff_p')).toEqual([30, 30, 30]);
    // The count started again after the sixth shot, and shots at a held target do not add to it.
    expect(stacksOf(hero, 'valeria_focus')).toBe(0);
  });

  it('hops away from where she aims, then casts what was ordered meanwhile', () => {
    const { match, hero } = arena('valeria_hex_sheriff');
    const aim = { type: 'Cast', targetKind: 'direction', angle: Math.PI } as const;
    match.order(hero, { ...aim, slot: 2 });
    // Given before any time has passed, so the hop is not over yet. The order is kept and carried
    // out afterwards, hence E before Q below.
    match.order(hero, { ...aim, slot: 0 });
    match.run(1);
    expect(hero.x).toBeCloseTo(3360, 0);
    expect(match.eventsOf('Cast').map(({ slot }) => slot)).toEqual(['E', 'Q']);
  });

  it('does not hop out of a teleport', () => {
    const { match, world, hero } = arena('valeria_hex_sheriff', { spells: ['s_tp', 's_ghost'], level: 6 });
    // The time in seconds and the tick count have to agree, at 30 ticks per second.
    world.timeSec = 180;
    world.tick = 180 * 30;
    const turret = match.place('turret', 'blue', { x: 5000, y: 5000 });
    match.order(hero, { type: 'Cast', slot: 2, targetKind: 'direction', angle: Math.PI });
    // Slots 0 to 3 are the skills, so 4 is the first of the two spells.
    match.order(hero, { type: 'Cast', slot: 4, ...on(turret) });
    match.run(3.7);
    expect(match.eventsOf('Cast').map(({ slot }) => slot)).toContain('E');
    // She stands 120 from the turret on both axes, with no trace of the hop of 360 to the right.
    expect([hero.x, hero.y]).toEqual([4880, 4880]);
  });

  it('shoots where she looks if she aims at herself or her own place', () => {
    // Both aims give a direction of zero length, so her facing decides. She faces left, where the
    // foe stands.
    for (const aimAt of [on, at]) {
      const { match, hero, foeAt, cast } = arena('valeria_hex_sheriff');
      const foe = foeAt(2500);
      hero.facing = Math.PI;
      cast('Q', aimAt(hero));
      match.run(0.5);
      expect(damageBy(match, 'valeria_hex_sheriff_q', foe)).toHaveLength(1);
    }
  });
});

describe('agis', () => {
  it('discharges once when it is low', () => {
    const { hero, foeAt, hurt } = arena('agis');
    const foe = foeAt(4000);
    // Of 650 health, 250 remain, about 38 %, which is still too much. The next hit leaves 200,
    // about 31 %, and sets off the shield.
    hurt(foe, 400);
    expect(hero.shields).toEqual([]);
    hurt(foe, 50);
    expect(shieldOf(hero, 'agis_p')).toBe(Math.round(160 + 0.12 * 650));
    // The old shield is removed by hand, since it would hide whether the next hit brings a new
    // one. None comes, because the passive is recharging.
    hero.shields.length = 0;
    hurt(foe, 10);
    expect(hero.shields).toEqual([]);
  });

  it('shields the weakest ally around, and whom it picks with its dome', () => {
    const { hero, allyAt, cast } = arena('agis');
    // An ally 600 away is in range and one 700 away is not. The last one has the smallest share of
    // health, so it would be chosen if distance did not count.
    const [healthy, weak, tooFar] = [allyAt(3100), allyAt(3600), allyAt(3700)];
    weak.hp *= 0.5;
    tooFar.hp *= 0.1;
    cast('W');
    const shields = [healthy, weak, tooFar].map((ally) => shieldOf(ally, 'agis_w_ally'));
    expect(shields).toEqual([0, Math.round(90 + 0.1 * 650), 0]);
    cast('R', on(healthy));
    expect([hero, healthy].map((unit) => shieldOf(unit, 'agis_r_shield'))).toEqual([0, 220]);
  });
});

describe('orik', () => {
  it('stuns a hero with his fourth blow', () => {
    const { match, hero, foeAt, attack } = arena('orik');
    const foe = foeAt(3150);
    attack(foe, 3);
    expect(hasCc(foe, 'stun')).toBe(false);
    attack(foe);
    match.ticks(1);
    expect(hasCc(foe, 'stun')).toBe(true);
    // The ratio applies to his own maximum health of 680, not to the 9000 of the foe: 60 + 54.4,
    // rounded to 114.
    expect(damageBy(match, 'orik_p')).toEqual([Math.round(60 + 0.08 * 680)]);
    expect(hero.stats.armor).toBeCloseTo(44 * 1.12);
  });

  it('shields the ally next to whom he jumps off', () => {
    const { allyAt, cast } = arena('orik');
    // He jumps from 3000 to 3600. The first ally is 200 from the start and the second stands at
    // the landing point, so the shields show which end counts.
    const [nearStart, nearEnd] = [allyAt(2800), allyAt(3600)];
    cast('W', at(nearEnd));
    expect([nearStart, nearEnd].map((ally) => shieldOf(ally, 'orik_w_ally'))).toEqual([110, 0]);
  });
});

it('kazar spends two runes with his next bolt', () => {
  const { hero, foeAt, cast } = arena('kazar');
  const foe = foeAt(3400);
  cast('W', at(foe));
  cast('Q', { targetKind: 'direction', angle: 0 });
  // One other skill before the bolt is not enough for the shield.
  expect(shieldOf(hero, 'kazar_p')).toBe(0);
  cast('E', on(foe));
  cast('E', on(foe));
  expect(stacksOf(hero, 'kazar_rune')).toBe(2);
  cast('Q', { targetKind: 'direction', angle: 0 });
  // With two runes the bolt brings the shield and takes both of them.
  expect(shieldOf(hero, 'kazar_p')).toBe(75);
  expect(stacksOf(hero, 'kazar_rune')).toBe(0);
});

describe('vespera', () => {
  it('breaks her old sigil before she leaves a new one', () => {
    const { match, foeAt, cast } = arena('vespera');
    const foe = foeAt(3400);
    cast('Q', on(foe));
    expect(damageBy(match, 'vespera_sigil_detonate')).toEqual([]);
    cast('Q', on(foe));
    expect(damageBy(match, 'vespera_sigil_detonate')).toEqual([65]);
    // The sigil of the second cast is still there, so breaking the old one does not use up the new
    // one.
    expect(stacksOf(foe, 'vespera_sigil')).toBe(1);
  });

  it('vanishes when she is hurt', () => {
    const { hero, foeAt, hurt } = arena('vespera');
    // Leaves her with 38 % of her health, which is low enough.
    hurt(foeAt(4000), 0.62 * hero.hp);
    expect(hasCc(hero, 'stealth')).toBe(true);
    expect(shieldOf(hero, 'vespera_p')).toBe(120);
  });
});

describe('kazim', () => {
  it('gets tougher with every fourth hit by heroes, unless they pause', () => {
    const { match, hero, foeAt, hurt } = arena('kazim');
    const foe = foeAt(4500);
    const hits = (count: number) => {
      for (let i = 0; i < count; i++) hurt(foe, 10);
    };
    hits(3);
    // Six hits fall before the first check, but the pause of 6.1 seconds makes the count start
    // again, so they are three and three. The single hit after it is the fourth.
    match.run(6.1);
    hits(3);
    expect(hero.shields).toEqual([]);
    hits(1);
    expect(shieldOf(hero, 'kazim_p')).toBe(70);
    hero.shields.length = 0;
    // Nine hits include two more fourths, yet no shield follows so soon after the last one.
    hits(9);
    expect(hero.shields).toEqual([]);
  });

  it('cannot be stopped during his ultimate', () => {
    const { match, world, hero, cast } = arena('kazim');
    const { armor } = hero.stats;
    // Lasts longer than the test, so the empty list below means that the ultimate removed it.
    applyCc(hero, { type: 'slow', magnitude: 0.5, duration: 9 }, world.timeSec);
    cast('R');
    match.ticks(1);
    expect(hero.ccs).toEqual([]);
    // Null means that the stun was refused.
    expect(applyCc(hero, { type: 'stun', duration: 1 }, world.timeSec)).toBeNull();
    expect(hero.stats.armor - armor).toBeCloseTo(50);
  });
});

it('wukong gets tougher with every hit on a hero', () => {
  const { match, hero, foeAt, attack } = arena('wukong_jade');
  const foe = foeAt(3150);
  // Leaves room for the healing that is checked at the end.
  hero.hp = 100;
  const bonuses = [1, 2, 3, 4, 5, 6, 7].map(() => {
    attack(foe);
    match.ticks(1);
    return Math.round(hero.stats.bonusArmor);
  });
  // The bonus is 6 times the square of the number of hits: the third gives 6 * 9 = 54. It stops
  // growing at six hits, with 6 * 36 = 216.
  expect(bonuses).toEqual([6, 24, 54, 96, 150, 216, 216]);
  expect(hero.hp).toBeGreaterThan(100 + 0.15 * 640);
});

it('the effects of wukong on himself and his foe have icons', () => {
  const { hero, foeAt, cast } = arena('wukong_jade');
  const foe = foeAt(3150);
  cast('Q', on(foe));
  cast('E', at(foe));
  cast('R');
  // Keys without an icon turn into an empty array, which `flatMap` drops. The foe's buffs are
  // listed before his own, and the expected order depends on that.
  const icons = [...foe.buffs, ...hero.buffs].flatMap(({ key }) => buffKeyToIconId(key) ?? []);
  expect(icons).toEqual([111, 113, 114]);
});

describe('lan_zephyr', () => {
  // The count of thrusts outlasts a pause of 4 seconds but not one of 6.5. The storm deals 40 plus
  // his attack damage, once.
  it.each([
    ['brings a storm with his third thrust', 4, [40 + LAN_ZEPHYR.baseAd]],
    ['loses count when he waits', 6.5, []],
  ])('%s', (_name, pauseSec, tornado) => {
    const { match, foeAt, cast } = arena('lan_zephyr');
    foeAt(3800);
    const thrust = () => cast('Q', { targetKind: 'direction', angle: 0 });
    thrust();
    thrust();
    match.run(pauseSec);
    thrust();
    // Gives the storm time to reach the foe, who is 800 away.
    match.run(1);
    expect(damageBy(match, 'lan_zephyr_q_tornado')).toEqual(tornado);
  });

  it('reacts only to heroes', () => {
    const { hero, foeAt, hurt } = arena('lan_zephyr', { level: 18 });
    // The minion strikes first, while the shield is ready. The hero's hit then shows that the
    // minion did not use it up.
    hurt(foeAt(4000, { set: { kind: 'minion' } as Partial<Unit> }), 10);
    expect(hero.shields).toEqual([]);
    hurt(foeAt(4100), 10);
    expect(shieldOf(hero, 'lan_zephyr_p')).toBe(421);
  });
});
