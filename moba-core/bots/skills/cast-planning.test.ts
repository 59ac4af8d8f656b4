/*
 * Tests which skills a bot plans in a fight, in what order, and how much damage it expects from
 * them. Most scenes place units by hand, change one condition such as health, distance or mana,
 * and plan again. The last test lets the simulation run instead, and requires each hero of the
 * default roster to cast from every slot.
 */
import { describe, expect, it } from 'vitest';
import { estimateBurstDamage, planSkillCasts } from '#core/bots/skills/cast-planning';
import { tryCombo } from '#core/bots/skills/combo';
import { estimateSkillDamage } from '#core/bots/skills/skill-damage';
import { getKitSkillRecord } from '#core/bots/skills/skills';
import { alwaysHappens } from '#core/bots/turn/bot-contexts';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { SKILL_KEYS } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { type BotScenario, botScenario, type ScenarioBotOptions } from '#core/testing/bot-scenario';

/** A hero who knows all its skills. */
function veteran(match: BotScenario, heroId: string, options: ScenarioBotOptions = {}): Unit {
  const bot = match.bot('blue', { heroId, level: 11, x: 3000, y: 3000, ...options });
  for (const key of SKILL_KEYS) bot.skills![key].rank = 2;
  return bot;
}

/**
 * Turns the plan into strings at once, because the planner reuses its list and records and the
 * next call overwrites them.
 */
const plan = (match: BotScenario, bot: Unit, foe: Unit) =>
  planSkillCasts(match.fight(bot, foe)).map(({ slot, aim, recipient }) => `${slot} ${aim} ${recipient.name}`);

describe('a plan of casts', () => {
  it('helps an ally first, then uses the most important skill', () => {
    const match = botScenario();
    const lyra = veteran(match, 'lyra');
    const friend = match.hero('blue', { x: 3100, y: 3000, set: { name: 'friend', hp: 200 } });
    const foe = match.hero('red', { x: 3300, y: 3000, set: { name: 'foe', hp: 500 } });
    // Helpful skills have priorities of 90 and more, an ultimate 80 and other strikes at most 50.
    // R is cast around the caster, so its aim is "self" although its recipient is the foe.
    expect(plan(match, lyra, foe)).toEqual(['W unit friend', 'R self foe', 'E ground foe', 'Q unit foe']);
    // She needs so long to open her wings that he would walk out of the circle.
    match.world.setUnitPosition(foe.id, 3480, 3000);
    expect(plan(match, lyra, foe)).not.toContain('R self foe');
    match.world.setUnitPosition(foe.id, 3300, 3000);

    // No ally needs help, and a single healthy enemy is not worth the ultimate.
    friend.hp = friend.stats.maxHp;
    foe.hp = foe.stats.maxHp;
    expect(plan(match, lyra, foe)).toEqual(['E ground foe', 'Q unit foe']);
    match.world.setUnitPosition(foe.id, 3640, 3000);
    expect(plan(match, lyra, foe)).toEqual(['E ground foe']);
    // The friend is at full health again, so with the foe closed to skills nothing is left to
    // plan.
    foe.selectable = false;
    expect(plan(match, lyra, foe)).toEqual([]);
  });

  it('gives a shield to whoever needs it', () => {
    const match = botScenario();
    const agis = veteran(match, 'agis', { tier: 'doom' });
    const friend = match.hero('blue', { x: 3200, y: 3000, set: { name: 'friend', hp: 300 } });
    const foe = match.hero('red', { x: 3800, y: 3000, set: { name: 'foe' } });
    expect(plan(match, agis, foe)).toEqual(['R unit friend', 'Q direction foe']);
    // Fixing the chance rolls keeps the combo from declining at random. The run afterwards gives
    // the cast time to finish and the shield time to appear.
    expect(tryCombo(match.fight(agis, foe, { rollChance: alwaysHappens }))).toBe(true);
    match.run(1);
    expect(friend.shields.map(({ key }) => key)).toContain('agis_r_shield');
  });

  it('counts only damage for which there is enough mana and time', () => {
    const match = botScenario();
    const kazar = veteran(match, 'kazar');
    const foe = match.hero('red', { x: 3500, y: 3000 });
    const fight = match.fight(kazar, foe);
    const damageOf = (slot: 'Q' | 'W' | 'E') =>
      estimateSkillDamage(kazar, foe, kazar.skills![slot], getKitSkillRecord(kazar, slot), fight.tier);
    // Casts are added in order of priority while mana lasts and their cast times fit into 2.5 s.
    expect(estimateBurstDamage(fight)).toBeCloseTo(damageOf('Q') + damageOf('W') + damageOf('E'));
    // W has priority but costs 65. The available mana is enough for Q, but not also for E.
    kazar.mp = 60;
    // The same context can be used again, since each estimate makes a new plan and reads the
    // current mana. A skill that is too expensive is passed over and does not end the sum.
    expect(estimateBurstDamage(fight)).toBeCloseTo(damageOf('Q'));
  });

  it('expects fewer hits from a weaker aim, except on who cannot move', () => {
    const match = botScenario();
    const kazar = veteran(match, 'kazar');
    const foe = match.hero('red', { x: 3500, y: 3000 });
    const { tier } = match.fight(kazar, foe);
    const expected = (aimLeadAccuracy: number) =>
      estimateSkillDamage(kazar, foe, kazar.skills!.Q, getKitSkillRecord(kazar, 'Q'), {
        ...tier,
        aimLeadAccuracy,
      });
    // Dividing cancels everything except the hit chance, which leaves 0.52 / 0.92, about 0.57.
    expect(expected(0) / expected(1)).toBeCloseTo(0.52 / 0.92);
    foe.ccMask = 4;
    // Accuracy drops out of the estimate completely here, so the two values must be identical and
    // not just close.
    expect(expected(0)).toBe(expected(1));
  });
});

it.each(DEFAULT_HERO_ROSTER_IDS)('%s uses its whole kit in a fight', (heroId) => {
  const match = botScenario({ seed: 2 });
  const bot = match.bot('blue', { heroId, tier: 'nightmare', level: 11, x: 3000, y: 3000 });
  // A hurt ally within reach gives healing and shielding skills somebody to help.
  match.hero('blue', { x: 3000, y: 3100, set: { hp: 400 } });
  const foe = match.hero('red', { x: 3350, y: 3000, level: 11, base: { hp: 6000, ad: 60 } });
  const cast = new Set<unknown>();
  for (let second = 0; second < 25 && cast.size < SKILL_KEYS.length; second++) {
    // Restored every second, so that the fight goes on and the conditions for casting persist. At
    // 0.6 the bot is below the 0.72 at which protective skills other than ultimates are planned
    // for itself.
    foe.hp = 0.3 * foe.stats.maxHp;
    bot.hp = 0.6 * bot.stats.maxHp;
    // The enemy follows, because some skills are used only at close range.
    match.world.setUnitPosition(foe.id, bot.x + 300, bot.y);
    match.run(1);
    for (const { casterId, slot } of match.eventsOf('Cast')) {
      if (casterId === bot.id && typeof slot === 'string') cast.add(slot);
    }
  }
  // Both sides are sorted because only the set of slots matters, not the order of casting.
  expect([...cast].sort()).toEqual([...SKILL_KEYS].sort());
});
