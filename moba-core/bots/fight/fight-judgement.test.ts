/*
 * The tests put hand-placed heroes into small scenarios and check three judgements of a bot:
 * whether a trade pays, whom to attack, and whether to dive under a turret. Each part has its own
 * helper that builds the bot's context and calls the function under test. Most tests take a first
 * result, change one thing about the units, and judge again, so the order of their lines matters:
 * earlier changes stay in force for later expectations.
 */
import { describe, expect, it } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { selectCombatTarget } from '#core/bots/fight/focus-target';
import { evaluateTrade, type TradeEvaluationOptions } from '#core/bots/fight/trade';
import { evaluateTowerDive } from '#core/bots/turrets/tower-dive';
import { dist } from '#core/kernel/geometry';
import { turretReach } from '#core/lanes/structures/turret-reach';
import type { ChannelState } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import { type BotScenario, botScenario } from '#core/testing/bot-scenario';

/**
 * Keeps ignite damage, which the first test finds in the bot's burst, out of the comparison of
 * levels.
 */
const NO_IGNITE = ['s_flash', 's_ghost'];
const RECALL = { kind: 'recall', startTime: 0, endTime: 8 } as ChannelState;

// ---------------------------------------------------------------- trades

function judge(match: BotScenario, bot: Unit, foe: Unit, options?: TradeEvaluationOptions) {
  // The context is fetched on every call, because the tests add heroes and change health between
  // two judgements.
  const { world, allies, visibleEnemies, tactical, tier } = match.context(bot);
  return evaluateTrade(world, bot, foe, allies, visibleEnemies, tactical, tier, options);
}

describe('a trade', () => {
  it('is even between equals, and better with more health, minions and a friend', () => {
    const match = botScenario();
    const bot = match.bot('blue', { tier: 'hard', x: 3000, y: 3000 });
    const foe = match.hero('red', { x: 3150, y: 3000 });
    const even = judge(match, bot, foe);
    expect(even).toMatchObject({ tradeAdvantage: expect.closeTo(0), safeToEngage: true, shouldAllIn: false });
    // The attacks within 2.1 s, and most of the damage of an ignite.
    expect(even.myBurstDmg).toBeCloseTo(210 + 63);

    // The minion stands 200 from the bot and stays for the rest of the test, so later results are
    // compared with this one and no longer with the even trade.
    match.place('minion', 'red', { x: 3000, y: 3200 });
    const atMinion = judge(match, bot, foe);
    // The product is 200 damage for this single minion.
    expect(atMinion.minionCounterDmg).toBeCloseTo(100 * 2.5 * 0.8);
    expect(atMinion.tradeAdvantage).toBeLessThan(even.tradeAdvantage);

    match.hero('blue', { x: 3200, y: 3100 });
    expect(judge(match, bot, foe).tradeAdvantage).toBeGreaterThan(atMinion.tradeAdvantage);
    // 220 health is less than the burst of 273 measured at the start.
    foe.hp = 220;
    expect(judge(match, bot, foe)).toMatchObject({ canSoloKill: true, shouldAllIn: true });
  });

  it('is avoided against two, unless the bot can kill or does not see the danger', () => {
    const match = botScenario();
    const bot = match.bot('blue', { tier: 'hard', x: 3000, y: 3000 });
    // Both places of this bot, here and after its move, are 2900 and 2000 away from the other bot
    // along the axes, about 3523 in all. It is therefore equally far from that bot in each
    // judgement.
    const naive = match.bot('blue', { tier: 'novice', x: 100, y: 5000 });
    const foe = match.hero('red', { x: 3150, y: 3000 });
    match.hero('red', { x: 3300, y: 3000 });
    expect(judge(match, bot, foe).safeToEngage).toBe(false);
    match.world.setUnitPosition(naive.id, 5900, 5000);
    expect(judge(match, naive, foe).safeToEngage).toBe(true);
    // The second red hero is still there, so it is the low health of the target that turns the
    // answer from false to true.
    foe.hp = 200;
    expect(judge(match, bot, foe).safeToEngage).toBe(true);
  });

  it('takes into account what the bot has seen and what it fears', () => {
    const match = botScenario();
    const bot = match.bot('blue', { tier: 'hard', x: 3000, y: 3000 });
    const foe = match.hero('red', { x: 3150, y: 3000 });
    // What is recorded in this object must show up in the contexts that later calls fetch.
    const { tactical, tier } = match.context(bot);
    const even = judge(match, bot, foe).tradeAdvantage;
    // Measures against the advantage before any change, so effects add up from one expectation to
    // the next.
    const change = (options?: TradeEvaluationOptions) =>
      judge(match, bot, foe, options).tradeAdvantage - even;
    // The options apply to this call only; the two expectations below pass none and are free of
    // these fears.
    expect(change({ matchupDangerBias: 0.5, fogLaneRisk: 0.5 })).toBeLessThan(-0.3);
    tactical.recordObservedEnemyCast(foe.id, 'flash', 300, 0);
    expect(change()).toBeCloseTo(0.1 * tier.tradeAwareness);
    // The flash remains recorded, so the recall comes on top of it. Its 0.32 is not multiplied by
    // the bot's awareness, unlike the 0.1 for the flash.
    foe.channelState = RECALL;
    expect(change()).toBeCloseTo(0.1 * tier.tradeAwareness + 0.32);
  });

  it('at level two against one is worth more with a friend', () => {
    const match = botScenario();
    const bot = match.bot('blue', { tier: 'hard', x: 3000, y: 3000, level: 2, spells: NO_IGNITE });
    const foe = match.hero('red', { x: 3150, y: 3000 });
    const { tradeAwareness } = match.context(bot).tier;
    // Judges the same situation at level two and at level one; the difference is what the level is
    // worth. The level is set back to two so that the function can be called again.
    const spike = () => {
      const level = judge(match, bot, foe).tradeAdvantage;
      bot.level = 1;
      const advantage = level - judge(match, bot, foe).tradeAdvantage;
      bot.level = 2;
      return advantage;
    };
    expect(spike()).toBeCloseTo(0.22 * tradeAwareness);
    // The friend is present in both judgements of the next call, so its own value cancels out and
    // only the larger level bonus, 0.3 instead of 0.22, remains.
    match.hero('blue', { x: 3100, y: 3100 });
    expect(spike()).toBeCloseTo(0.3 * tradeAwareness);
  });
});

// ---------------------------------------------------------------- targets

describe('the target', () => {
  function choose(profile: Partial<BotDifficultyProfile>, heroId?: string, changes: Partial<Unit>[] = []) {
    const match = botScenario();
    const bot = match.bot('blue', { heroId, profile, x: 3000, y: 3000 });
    // The distances to the bot are 200, 450 and 1100, so without changes the third hero is beyond
    // the range of 1000 used below.
    const foes = [
      match.hero('red', { heroId: 'kazim', x: 3200, y: 3000 }),
      match.hero('red', { heroId: 'valeria_hex_sheriff', x: 3000, y: 3450 }),
      match.hero('red', { heroId: 'kazar', x: 3000, y: 1900 }),
    ];
    // Changes are matched to the heroes by position; an empty object leaves that hero as it is.
    for (const [index, change] of changes.entries()) Object.assign(foes[index]!, change);
    const { tactical, tier, allies, visibleEnemies } = match.context(bot);
    const target = selectCombatTarget(bot, visibleEnemies, 1000, tier, tactical, allies);
    // Checked in every case: the choice is also remembered, with -1 standing for nobody.
    expect(botMemory(bot)._lastFocusTargetId).toBe(target?.id ?? -1);
    return target?.heroId;
  }

  const GOOD = { focusPriorityAlpha: 1, teamfightSkill: 0.8 };

  // Each row holds the title, the expected hero and the arguments for the helper. In the third row
  // the carry is moved to a distance of 960, within the search range, yet the nearer hero is
  // expected. In the last row two heroes move far away and the third is at 1100 anyway.
  it.each<[string, string | undefined, Parameters<typeof choose>]>([
    ['of a weak player is whoever stands next to it', 'kazim', [{ focusPriorityAlpha: 0 }]],
    ['of a good one is a carry', 'valeria_hex_sheriff', [GOOD]],
    ['of a good marksman is whom it reaches', 'kazim', [GOOD, 'aeria_frost_archer', [{}, { y: 3960 }]]],
    ['is not one who cannot be hit', 'kazim', [GOOD, 'libai', [{}, { selectable: false }]]],
    ['is nobody when all are far', undefined, [GOOD, 'libai', [{ x: 5500 }, { x: 5500 }]]],
  ])('%s', (_, heroId, situation) => {
    expect(choose(...situation)).toBe(heroId);
  });
});

// ---------------------------------------------------------------- dives

/**
 * A blue bot and an injured red hero at the outer red turret of the middle lane. Offsets are measured from
 * the turret towards the bot's base.
 */
function siege({ botAt, foeAt, foeHealth = 0.2 }: { botAt: number; foeAt: number; foeHealth?: number }) {
  const match = botScenario({ map: 'real', structures: true });
  const turret = match.world.allStructures.find(
    ({ team, turretData }) => team === 'red' && turretData?.tier === 'T1' && turretData.lane === 'mid',
  )!;
  // Splits the distance equally between both axes: 1100 becomes about 778 on each, which is again
  // 1100 in a straight line.
  const at = (way: number) => ({ x: turret.x - way * Math.SQRT1_2, y: turret.y - way * Math.SQRT1_2 });
  const bot = match.bot('blue', { tier: 'nightmare', level: 9, base: { hp: 6000, ad: 300 }, ...at(botAt) });
  const foe = match.hero('red', { ...at(foeAt), base: { hp: 1500 } });
  // Set after creation, because the share refers to the maximum health in the finished stats.
  foe.hp = foeHealth * foe.stats.maxHp;
  // Puts a sturdy allied minion 300 from the turret, nearer to it than the bot of the test that
  // calls this.
  const cover = () => {
    const minion = match.place('minion', 'blue', { ...at(300), base: { hp: 4000 } });
    minion.minionData = { minionType: 'melee', lane: 'mid' } as Unit['minionData'];
  };
  // Can be called repeatedly; each call sees the current health, positions and turret target.
  const decide = () => {
    const { world, allies, tactical, tier, telemetry } = match.context(bot);
    return evaluateTowerDive(world, bot, foe, allies, tier, tactical, telemetry);
  };
  return { match, turret, bot, foe, at, cover, decide };
}

describe('a dive', () => {
  it('is not considered away from turrets', () => {
    expect(siege({ botAt: 2000, foeAt: 1800 }).decide()).toEqual({ decision: 'no_tower' });
  });

  it('needs cover, a target that will die, and somebody who takes the shots', () => {
    const { match, bot, foe, cover, decide, turret } = siege({ botAt: 1100, foeAt: 700 });
    expect(decide().decision).toBe('abort');
    cover();
    expect(decide()).toEqual({ decision: 'dive_commit', turret });
    expect(botMemory(bot)._diveCommitUntil).toBeCloseTo(match.world.timeSec + 1.4);
    // Twice the share of health it had before, which is too much for the bot alone but not for two
    // attackers.
    foe.hp = 0.4 * foe.stats.maxHp;
    expect(decide().decision).toBe('abort');
    match.hero('blue', { x: bot.x, y: bot.y, base: { ad: 300 } });
    expect(decide().decision).toBe('dive_commit');
    // The bot stays the one who takes the shots, although a friend has joined.
    expect(match.context(bot).tactical.blackboard.divePlan).toMatchObject({
      targetHeroId: foe.id,
      primaryTankId: bot.id,
    });
    // The friend and the minion are still there; what is gone is the health to survive the turret.
    bot.hp = 700;
    expect(decide().decision).toBe('abort');
  });

  it('ends when the turret shoots, and is not tried again for a while', () => {
    const { match, bot, foe, turret, at, decide } = siege({ botAt: 500, foeAt: 300, foeHealth: 0.6 });
    // Set by hand, since the test runs no ticks in which the turret could pick a target; for the
    // same reason it is cleared by hand below.
    turret.turretData!.currentTargetId = bot.id;
    const { decision, escapePos } = decide();
    expect(decision).toBe('step_out_reset_aggro');
    // The way out has to end beyond the turret's reach, including the radius of the bot itself.
    expect(dist(escapePos!.x, escapePos!.y, turret.x, turret.y)).toBeGreaterThan(
      turretReach(turret, bot.radius),
    );
    turret.turretData!.currentTargetId = null;
    const { x, y } = at(1100);
    match.world.setUnitPosition(bot.id, x, y);
    foe.hp = 10;
    expect(decide().decision).toBe('abort');
  });
});
