/*
 * Tests single decisions of a bot in a fight against a hero, on scenarios that record the orders
 * given. The first group runs a whole combat turn, the second asks only for positioning advice,
 * and the third calls the kill flash directly. The helpers take a fresh context from the scenario
 * each time, so units added or changed between two calls take effect in the next one.
 */
import { describe, expect, it, vi } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { issueAttackUnitIfNeeded } from '#core/bots/fight/attack-order';
import { type CombatPositioningInput, planCombatPositioning } from '#core/bots/fight/fight-positioning';
import { executeCombatAgainstHero } from '#core/bots/fight/hero-fight';
import { tryOffensiveKillFlash } from '#core/bots/spells/kill-flash';
import type { TowerDiveDecision } from '#core/bots/turrets/tower-dive';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { dist } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import type { UnitCommand } from '#core/model/unit-command';
import { type BotScenario, botScenario } from '#core/testing/bot-scenario';

/**
 * Takes the hero profile from the bot's heroId, so a scenario chooses the archetype through the
 * hero it places.
 */
function positioningOf(match: BotScenario, bot: Unit): CombatPositioningInput {
  const { world, role, tier } = match.context(bot);
  return { world, hero: bot, role, tier, heroProfile: getBotHeroProfile(bot.heroId ?? '') };
}

/** Lets the bot make one decision in a fight, and returns its orders. */
function fightOn(match: BotScenario, bot: Unit, foe: Unit, dive?: TowerDiveDecision): UnitCommand[] {
  const { world, tier, takeover, allies, visibleEnemies, tactical, humanAllyIds } = match.context(bot);
  // The scenario keeps adding to its list of orders; remembering the length lets each call return
  // only its own.
  const before = match.orders.length;
  executeCombatAgainstHero(
    world,
    match.seat(bot),
    bot,
    tier,
    takeover,
    positioningOf(match, bot),
    foe,
    allies,
    visibleEnemies,
    tactical,
    humanAllyIds,
    dive,
  );
  return match.orders.slice(before).map(({ command }) => command);
}

describe('a turn of a fight', () => {
  it('attacks, and lets the attack land', () => {
    const match = botScenario();
    const bot = match.bot('blue', { x: 3000, y: 3000 });
    const foe = match.hero('red', { x: 3150, y: 3000 });
    expect(fightOn(match, bot, foe)).toEqual([{ type: 'AttackUnit', targetId: foe.id }]);
    // The attack order already stands, so a second turn must not repeat it.
    expect(fightOn(match, bot, foe)).toEqual([]);
    bot.autoAttack.phase = 'windup';
    // Without a target on the attack, a repeated order would no longer be held back as a
    // duplicate; only the windup check can keep the bot quiet.
    bot.autoAttack.targetId = null;
    expect(fightOn(match, bot, foe)).toEqual([]);
    // At 16% the target is no longer above the limit that makes the bot wait for its windup, so it
    // may act again.
    foe.hp = 0.16 * foe.stats.maxHp;
    expect(fightOn(match, bot, foe)).toHaveLength(1);
  });

  it('lets the swordsman charge his sword while approaching', () => {
    const match = botScenario({ isQuiet: true });
    const profile = { comboBasicRate: 1 };
    const bot = match.bot('blue', { x: 3000, y: 3000, heroId: 'pk_jianxian', profile });
    // 650 units apart, so that the bot still has to approach.
    const foe = match.hero('red', { x: 3650, y: 3000 });
    bot.skills!.Q.rank = 1;
    fightOn(match, bot, foe);
    // Only the first cast is looked at; whatever else the turn orders does not matter here.
    expect(match.ordersOf(bot, 'Cast')[0]).toMatchObject({ slot: 0 });
  });

  it('keeps out of the reach of a turret when told to', () => {
    // The real map with structures is needed for an actual turret to stand in the way.
    const match = botScenario({ map: 'real', structures: true });
    const turret = match.world.allStructures.find(
      ({ team, turretData }) => team === 'red' && turretData?.tier === 'T1' && turretData.lane === 'mid',
    )!;
    // About 849 units from the turret, while the foe stands only 200 from it: attacking would mean
    // going in.
    const bot = match.bot('blue', { x: turret.x - 600, y: turret.y - 600 });
    const foe = match.hero('red', { x: turret.x, y: turret.y - 200 });
    const escapePos = { x: turret.x - 900, y: turret.y - 900 };
    // The verdict is handed in, so this tests how an abort is carried out and not how it is
    // reached.
    expect(fightOn(match, bot, foe, { decision: 'abort', turret, escapePos })).toEqual([
      { type: 'Move', ...escapePos },
    ]);
    // The attack order itself also refuses to lead under a turret, even when called without the
    // combat turn.
    issueAttackUnitIfNeeded(match.world, bot, foe.id);
    expect(match.ordersOf(bot, 'AttackUnit')).toEqual([]);
    // A commitment to dive lifts that refusal, and the same call now gives its order.
    botMemory(bot)._diveCommitUntil = 1;
    issueAttackUnitIfNeeded(match.world, bot, foe.id);
    expect(match.ordersOf(bot, 'AttackUnit')).toHaveLength(1);
  });
});

describe('a good place', () => {
  // Asks for advice only; no order is given and the bot does not move.
  const place = (match: BotScenario, bot: Unit, foe: Unit) => {
    const { allies, visibleEnemies } = match.context(bot);
    return planCombatPositioning(positioningOf(match, bot), foe, allies, visibleEnemies);
  };

  it('for a ranged hero is out of reach while it cannot attack, and within its own', () => {
    const match = botScenario();
    const bot = match.bot('blue', { heroId: 'valeria_hex_sheriff', tier: 'nightmare', x: 3000, y: 3000 });
    const foe = match.hero('red', { x: 3200, y: 3000 });
    // With the attack ready there is no reason to step back.
    expect(place(match, bot, foe)).toBeUndefined();
    // Well above the 0.2 seconds for which a ranged hero would simply wait.
    bot.autoAttack.cooldownRemaining = 0.8;
    const advice = place(match, bot, foe);
    expect(advice?.action).toBe('kite');
    // They start 200 units apart and one step covers at most 260, so the new distance can be 460
    // at most.
    const distance = dist(advice!.x, advice!.y, foe.x, foe.y);
    expect(distance).toBeGreaterThan(400);
    expect(distance).toBeLessThan(bot.stats.range);

    // Same hero, place and cooldown as above, so that the tier makes the difference.
    const novice = match.bot('blue', { heroId: 'valeria_hex_sheriff', tier: 'novice', x: 3000, y: 3000 });
    novice.autoAttack.cooldownRemaining = 0.8;
    expect(place(match, novice, foe)).toBeUndefined();
  });

  it('for a protector is between its carry and the attacker', () => {
    const match = botScenario();
    const bot = match.bot('blue', { heroId: 'agis', role: 'support', tier: 'hard', x: 3000, y: 2400 });
    match.hero('blue', { heroId: 'kazar', x: 3000, y: 3000 });
    const foe = match.hero('red', { x: 3400, y: 3000 });
    // Halfway between the carry at 3000 and the attacker at 3400.
    expect(place(match, bot, foe)).toEqual({ action: 'peel', x: 3200, y: 3000 });
  });

  it('for a tank is not far ahead of its carries', () => {
    const match = botScenario();
    const bot = match.bot('blue', { heroId: 'kazim', role: 'top', tier: 'hard', x: 3600, y: 3000 });
    match.hero('blue', { heroId: 'kazar', x: 3000, y: 3000 });
    const foe = match.hero('red', { x: 4300, y: 3000 });
    // Against a single enemy the tank gets no advice, although it stands 600 units ahead of its
    // carry.
    expect(place(match, bot, foe)).toBeUndefined();
    match.hero('red', { x: 4400, y: 3000 });
    // The second enemy brings it back to 350 units ahead of the carry.
    expect(place(match, bot, foe)).toEqual({ action: 'frontline', x: 3350, y: 3000 });
  });

  it('for an assassin leads around whoever protects the target', () => {
    const match = botScenario();
    const bot = match.bot('blue', { heroId: 'libai', role: 'jungle', tier: 'hard', x: 3000, y: 3000 });
    const prey = match.hero('red', { heroId: 'kazar', x: 3900, y: 3000 });
    // The target is 900 units away, within the range for flanking, but nobody guards it yet.
    expect(place(match, bot, prey)).toBeUndefined();
    // 100 units beside the straight way, which is within the 230 that count as being in the way.
    match.hero('red', { x: 3500, y: 3100 });
    const advice = place(match, bot, prey);
    expect(advice?.action).toBe('flank');
    // The guard stands on the side of larger y, so the way leads past it on the other: 3100 - 520
    // = 2580.
    expect(advice!.y).toBeLessThan(2700);
  });
});

describe('a flash for the kill', () => {
  interface Situation {
    distance?: number;
    hp?: number;
    guards?: number;
    roll?: number;
  }

  // Each row changes one value of a situation that otherwise allows the flash, so a failure points
  // to one condition.
  it.each<[string, boolean, Situation]>([
    ['reaches a dying enemy just out of reach', true, {}],
    ['is not needed closer by', false, { distance: 285 }],
    ['does not reach farther', false, { distance: 601 }],
    ['is not for the healthy', false, { hp: 290 }],
    ['does not lead into others', false, { guards: 1 }],
    ['takes courage', false, { roll: 0.95 }],
  ])('%s', (_, flashes, { distance = 500, hp = 200, guards = 0, roll = 0 }) => {
    const match = botScenario();
    const bot = match.bot('blue', { tier: 'nightmare', x: 3000, y: 3000, spells: ['s_ignite', 's_flash'] });
    const foe = match.hero('red', { x: 3000 + distance, y: 3000, set: { hp } });
    // About 360 units from the foe at the default distance, near enough to make the landing
    // dangerous.
    for (let i = 0; i < guards; i++) match.hero('red', { x: 3700, y: 3300 });
    const { world, tier, allies, visibleEnemies } = match.context(bot);
    // Fixes the random draw, so that the result depends on the row alone.
    vi.spyOn(world.rng.ai, 'next').mockReturnValue(roll);
    const hasFlashed = tryOffensiveKillFlash(
      world,
      match.seat(bot),
      bot,
      tier,
      false,
      foe,
      allies,
      visibleEnemies,
    );
    expect(hasFlashed).toBe(flashes);
    // The order counts: first the flash, then the attack from the new place. A refused flash must
    // leave no order behind.
    expect(match.orders.map(({ command }) => command.type)).toEqual(flashes ? ['Cast', 'AttackUnit'] : []);
  });
});
