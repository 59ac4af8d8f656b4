/*
 * Plays the template kit in a simulated match and checks damage, shields, buffs and passive stacks
 * against sums worked out by hand. A shared arena builds one hero from a round-numbered template,
 * with single fields changed per test, and gives it fixed scaling statistics. The tests then cast
 * or attack through the helpers it returns and compare the health lost with the class numbers at
 * rank 1.
 */
import { describe, expect, it } from 'vitest';
import type { HeroTemplate } from '#core/heroes/guest-heroes/hero-template';
import { buildTemplateHeroKit } from '#core/heroes/guest-heroes/template-kit';
import { giveBuff, stacksOf } from '#core/heroes/kits/kit-buffs';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { CastCommand } from '#core/model/unit-command';
import { scenario } from '#core/testing/scenario';
import { performBasicAttack } from '#core/world/fighting/attack-hits';

/**
 * The cast is needed because required fields such as lanes and aiArchetype are left out; the kit
 * builder does not read them.
 */
const TEMPLATE = {
  id: 'guest',
  nameZh: '客',
  titleZh: '过客',
  role: '法师',
  coreRoles: ['Mage'],
  damageType: 'magical',
  stats: {
    baseHp: 600,
    hpPerLevel: 100,
    baseMana: 500,
    manaPerLevel: 50,
    hpRegen5: 0,
    hpRegen5PerLevel: 0,
    mpRegen5: 0,
    mpRegen5PerLevel: 0,
    baseAd: 50,
    adPerLevel: 3,
    baseAs: 0.65,
    asGrowthPct: 2,
    baseArmor: 30,
    armorPerLevel: 4,
    baseMr: 30,
    mrPerLevel: 1,
    moveSpeed: 340,
    projectileSpeed: 1800,
  },
  attackRange: 500,
  rangeType: 'ranged',
  targetHeightM: 1.8,
  qRange: 800,
  eRange: 400,
  rRange: 700,
  skillNamesZh: { Q: '一', W: '二', E: '三', R: '四' },
  passiveNameZh: '零',
  build: { spells: ['s_flash'] },
} as unknown as HeroTemplate;

/** A template hero at (3000, 3000) with 100 ability power and 100 bonus attack damage. */
function arena(changes: Partial<HeroTemplate> = {}) {
  const match = scenario();
  const { world } = match;
  const place = (team: 'blue' | 'red', x: number, options = {}) => {
    const unit = match.hero(team, { x, base: { hp: 5000 }, ...options });
    // Without a rune page, runes cannot shift the expected sums; the statistics are recalculated
    // so that the change takes effect.
    unit.runePage = null;
    world.recalcUnitStats(unit);
    return unit;
  };
  const hero = place('blue', 3000, { heroDef: buildTemplateHeroKit({ ...TEMPLATE, ...changes }) });
  for (const slot of SKILL_KEYS) hero.skills![slot].rank = 1;
  // The same bonus to both statistics lets magical and physical variants use equally simple sums.
  // Recalculation has to follow before anything reads them.
  giveBuff(world, hero, { key: 'test', duration: 99, modifiers: { ap: 100, ad: 100 } });
  world.recalcUnitStats(hero);
  const lost = (unit: Unit) => Math.round(unit.stats.maxHp - unit.hp);
  return {
    match,
    hero,
    lost,
    foeAt: (x: number, kind: Unit['kind'] = 'hero') => place('red', x, { set: { kind } }),
    stacks: () => stacksOf(hero, 'guest_p_stacks'),
    attack: (foe: Unit) => performBasicAttack(world, hero, foe, false),
    cast: (slot: SkillKey, aim: Partial<CastCommand> = { targetKind: 'direction', angle: 0 }) => {
      const order = { type: 'Cast', slot: SKILL_KEYS.indexOf(slot), targetKind: 'none', ...aim } as const;
      expect(match.order(hero, order).ok).toBe(true);
      // A running cooldown shows that the skill has been committed, so a test can check instant
      // effects straight after the cast.
      match.runUntil(() => hero.skills![slot].cooldownRemaining > 0, 1);
    },
  };
}

describe('a template hero', () => {
  it('pierces a line and hurts the first hero most', () => {
    const { match, lost, foeAt, stacks, cast } = arena();
    // The minion stands in front on purpose: it is struck first, yet the extra quarter must go to
    // the first hero behind it.
    const foes = [foeAt(3200, 'minion'), foeAt(3400), foeAt(3600)];
    cast('Q');
    match.run(0.6);
    // 80 and 78 % of 100 ability power.
    expect(foes.map(lost)).toEqual([158, Math.round(158 * 1.25), 158]);
    expect(stacks()).toBe(1);
  });

  it('shields itself, and a supporter its weakest ally too', () => {
    const { match, hero, cast } = arena({ role: '辅助' });
    const ally = match.hero('blue', { x: 3300 });
    ally.hp = 500;
    cast('W');
    // The shield is 95 + 0.52 × 100 = 147 for both. The heal is 55 + 0.4 × 100 = 95, and the last
    // of its seven ticks comes at 3.5 seconds, before the run ends.
    expect([hero, ally].map(({ shields }) => Math.round(shields[0]?.amount ?? 0))).toEqual([147, 147]);
    match.run(3.6);
    expect(ally.hp).toBeCloseTo(500 + 55 + 40, 0);
  });

  it('sweeps a wide cone and shreds whom it meets', () => {
    const { lost, foeAt, cast } = arena({ damageType: 'physical', role: '战士' });
    // One foe stands straight ahead and one at half a turn, far outside the 70 degrees to either
    // side. The damage is 85 + 0.88 × 100 = 173.
    const [ahead, behind] = [foeAt(3300), foeAt(2700)];
    cast('E');
    expect([ahead, behind].map(lost)).toEqual([173, 0]);
    expect(ahead.buffs).toMatchObject([{ key: 'guest_e_shred', modifiers: { armorPct: -0.15 } }]);
  });

  it('bursts the ground within its range, and the ground goes on hurting', () => {
    const { match, lost, foeAt, stacks, cast } = arena();
    const foe = foeAt(4000);
    // The aim is 2000 away but the range is 700, so the centre moves to x = 3700, which leaves the
    // foe 300 from it.
    cast('R', { targetKind: 'point', x: 5000, y: 3000 });
    expect(stacks()).toBe(2);
    match.run(4);
    // The burst, and damage every half second from the start to the end.
    expect(lost(foe)).toBe(195 + 88 + 7 * 50);
  });

  it('bursts with every attack once its passive is full', () => {
    const { match, hero, foeAt, stacks, attack } = arena({ role: '坦克', damageType: 'physical' });
    const foe = foeAt(3400);
    const { armor } = hero.stats;
    // Low enough that the health gained is not cut off at the maximum.
    hero.hp = 300;
    // The sixth attack completes the stacks and already bursts, and the seventh bursts again: two
    // bursts, two gains of 18 + 9 health, and 6 × 4 armour.
    for (let i = 0; i < 7; i++) attack(foe);
    match.ticks(1);
    expect(stacks()).toBe(6);
    expect(hero.stats.armor - armor).toBe(24);
    expect(match.eventsOf('Damage').filter(({ causeId }) => causeId === 'guest_p')).toHaveLength(2);
    expect(hero.hp).toBe(300 + 2 * (18 + 0.015 * 600));
  });
});
