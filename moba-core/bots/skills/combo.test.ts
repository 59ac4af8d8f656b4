/*
 * Checks when bots cast and when they hold back, by building a small match and calling the
 * decision functions directly. Most setups place a bot and a foe on a line with y at 3000, so the
 * difference in x is the distance being tested. Cooldowns, casts and memory live on the units and
 * carry over between the expectations of one test, which makes their order matter. Results are
 * read from return values, from the orders a unit was given, or from the cast events of the match.
 */
import { describe, expect, it, vi } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { tryAllyTargetedSkill, tryDefensiveSelfSkill } from '#core/bots/skills/ally-skills';
import { tryCombo } from '#core/bots/skills/combo';
import { castScoutingSkill } from '#core/bots/skills/scouting';
import { shouldCastUltimate } from '#core/bots/skills/ultimate';
import { alwaysHappens } from '#core/bots/turn/bot-contexts';
import { applyCc } from '#core/combat/crowd-control-effects';
import { addShield } from '#core/combat/heals-and-shields';
import { SKILL_KEYS } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import { type BotScenario, botScenario, type ScenarioBotOptions } from '#core/testing/bot-scenario';

/**
 * Sets every skill to rank 1 directly, so that tests need no skill points; the options can
 * override level and position.
 */
function veteran(match: BotScenario, heroId: string, options: ScenarioBotOptions = {}): Unit {
  const bot = match.bot('blue', { heroId, level: 11, x: 3000, y: 3000, ...options });
  for (const key of SKILL_KEYS) bot.skills![key].rank = 1;
  return bot;
}

describe('a combo', () => {
  it('of a weak bot is slow and often does not come at all', () => {
    const match = botScenario();
    const bot = veteran(match, 'kazar', { tier: 'normal' });
    const foe = match.hero('red', { x: 3500, y: 3000 });
    const rollChance = vi.fn(() => false);
    expect(tryCombo(match.fight(bot, foe, { rollChance }))).toBe(false);
    // The rate of this tier is 0.48 and the combo adds 0.04 to it. The refused roll ends the
    // attempt before any skill is chosen.
    expect(rollChance).toHaveBeenCalledExactlyOnceWith(0.48 + 0.04);
    // The pause is (0.72 - 0.48) * 1.45 = 0.348 seconds, so 0.34 is still too early and 0.35 below
    // is just late enough.
    botMemory(bot)._lastComboCastAt = match.world.timeSec - 0.34;
    expect(tryCombo(match.fight(bot, foe, { rollChance: alwaysHappens }))).toBe(false);
    botMemory(bot)._lastComboCastAt = match.world.timeSec - 0.35;
    expect(tryCombo(match.fight(bot, foe, { rollChance: alwaysHappens }))).toBe(true);

    const monster = match.place('monster', 'neutral', { x: 3400, y: 3000 });
    // Clears the cast begun by the previous expectation, which would otherwise still occupy the
    // bot.
    bot.castState = null;
    // The mock refuses every roll, yet the cast succeeds: a target that is not a hero skips both
    // pause and roll, so the call count stays at one.
    expect(tryCombo(match.fight(bot, monster, { rollChance }))).toBe(true);
    expect(rollChance).toHaveBeenCalledTimes(1);
  });

  it('waits for an attack that is about to land, and for stasis to end', () => {
    const match = botScenario();
    const bot = veteran(match, 'kazar', { tier: 'doom' });
    const foe = match.hero('red', { x: 3500, y: 3000 });
    // Both units are healthy, so the attack being wound up takes precedence over a skill.
    bot.autoAttack.phase = 'windup';
    expect(tryCombo(match.fight(bot, foe))).toBe(false);
    bot.autoAttack.phase = 'idle';
    // Half a second of stasis is longer than the 0.34 seconds that a bot of this skill is willing
    // to overlap.
    applyCc(foe, { type: 'stasis', duration: 0.5, sourceId: foe.id, key: 'stasis' }, 0);
    expect(tryCombo(match.fight(bot, foe))).toBe(false);
    foe.ccs = [];
    // The remaining stasis is read from the list, while other checks read the mask, so both have
    // to be emptied.
    foe.ccMask = 0;
    expect(tryCombo(match.fight(bot, foe))).toBe(true);
  });

  it('of the swordsman uses the charged attack before he spins', () => {
    const match = botScenario();
    const bot = veteran(match, 'pk_jianxian', { tier: 'doom' });
    const foe = match.hero('red', { x: 3200, y: 3000, base: { hp: 3000 } });
    // The returned slots accumulate over the whole test, so an unchanged list means that the
    // latest call cast nothing.
    const next = () => {
      tryCombo(match.fight(bot, foe));
      match.ticks(9);
      return match.eventsOf('Cast').map(({ slot }) => slot);
    };
    // Keeps the bots from acting on their own during the ticks, so that the casts come from the
    // calls above.
    match.world.ai.step = () => {};
    expect(next()).toEqual(['Q']);
    expect(next()).toEqual(['Q']);
    // At 200 the empowered attack is in reach and the spin is withheld; at 300 the foe is beyond
    // 235 but within 340, so the spin is due.
    match.world.setUnitPosition(foe.id, 3300, 3000);
    expect(next()).toEqual(['Q', 'E']);
    // The ultimate is tried before the other skills, so it comes as soon as the foe can be killed.
    foe.hp = 300;
    expect(next()).toEqual(['Q', 'E', 'R']);
  });
});

describe('an ultimate', () => {
  interface Prey {
    hp: number;
    x?: number;
    shield?: number;
    companions?: number;
    inCombo?: boolean;
  }

  // The rows fix both sides of a decision: 600 health is low enough and 700 is not, while 140
  // health justifies the cast at distance 500 but not at 180.
  it.each<[string, boolean, Prey]>([
    ['is kept from a healthy enemy', false, { hp: 700 }],
    ['is for one who can be killed', true, { hp: 600 }],
    ['is for a crowd, however healthy', true, { hp: 1000, companions: 1 }],
    ['is not for one who falls to the next blow', false, { hp: 140, x: 3180 }],
    ['is for one who would fall to it, but stands too far away', true, { hp: 140 }],
    ['is not wasted on a shield', false, { hp: 430, shield: 200, inCombo: true }],
  ])('%s', (_, isCast, { hp, x = 3500, shield = 0, companions = 0, inCombo }) => {
    const match = botScenario();
    const bot = match.bot('blue', { tier: 'hard', x: 3000, y: 3000 });
    bot.skills!.R.rank = 1;
    const foe = match.hero('red', { x, y: 3000, set: { hp } });
    if (shield) addShield(foe, foe, 'universal', shield, 5, 0, 'shield');
    // Each companion stands 200 away from the foe, close enough to count as a crowd.
    for (let i = 0; i < companions; i++) match.hero('red', { x, y: 3200 });
    expect(shouldCastUltimate(match.fight(bot, foe), inCombo)).toBe(isCast);
  });
});

describe('outside a combo', () => {
  it('shields the friend whom it helps most, and itself under pressure', () => {
    const match = botScenario();
    const lyra = veteran(match, 'lyra');
    // The friends have 900, 500 and 300 health, and the weakest is also the farthest, so choosing
    // the nearest would fail the test.
    const friends = [0.9, 0.5, 0.3].map((share, index) =>
      match.hero('blue', { x: 3100 + 100 * index, y: 3000, set: { hp: 1000 * share } }),
    );
    expect(tryAllyTargetedSkill(match.world, lyra, [lyra, ...friends])).toBe(true);
    expect(match.ordersOf(lyra, 'Cast')).toMatchObject([{ slot: 1, targetId: friends[2]!.id }]);

    const vagner = veteran(match, 'vagner');
    expect(tryDefensiveSelfSkill(match.world, vagner)).toBe(false);
    // Recent damage from a hero is the one thing changed between the refusal and the cast.
    vagner.lastHeroDamageTakenAt = match.world.timeSec;
    expect(tryDefensiveSelfSkill(match.world, vagner)).toBe(true);
  });

  it('shoots at an unseen place where it cannot look', () => {
    const match = botScenario({ fog: true });
    const bot = veteran(match, 'kazar');
    const { tier, telemetry } = match.context(bot);
    const scout = (x: number) => castScoutingSkill(match.world, bot, x, 3000, tier, telemetry);
    expect(scout(3100)).toBe(false);
    // With sight cut to 300, both places below are unseen. The one at distance 1200 exceeds the
    // probing limit of 1100, the one at 900 does not.
    bot.visionRadius = 300;
    match.context(bot);
    expect(scout(4200)).toBe(false);
    expect(scout(3900)).toBe(true);
    expect(match.ordersOf(bot, 'Cast')).toMatchObject([{ slot: 0, targetKind: 'direction' }]);
  });
});
