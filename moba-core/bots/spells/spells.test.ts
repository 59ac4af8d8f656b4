/*
 * Checks when bots use their summoner spells, by placing a few heroes on a line and reading the
 * orders that follow. The first group goes through tryTacticalSummonerSpells with one small scene
 * per spell. The second covers Flash, including the retreat it starts, a novice's luck, walls and
 * its place behind other spells. The last tests teleports on the real map. Scenes are not played
 * on; time, damage and marks are written straight into the units or the world.
 */
import { describe, expect, it, vi } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { tryEmergencySpells } from '#core/bots/spells/emergency-spells';
import { castSmartEscapeFlash } from '#core/bots/spells/escape-flash';
import { tryStrategicTeleport } from '#core/bots/spells/strategic-teleport';
import { tryTacticalSummonerSpells } from '#core/bots/spells/tactical-spells';
import { applyCc } from '#core/combat/crowd-control-effects';
import { enterReviveStasis } from '#core/combat/revive';
import { dist } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import { type BotScenario, botScenario } from '#core/testing/bot-scenario';

/**
 * True means that the bot has flashed and its turn is over; other spells are cast with a result of
 * false.
 */
function thinkOfSpells(match: BotScenario, bot: Unit, target?: Unit): boolean {
  const { world, allies, humanAllyIds, visibleEnemies, tier, takeover } = match.context(bot);
  const seat = match.seat(bot);
  return tryTacticalSummonerSpells(
    world,
    seat,
    bot,
    allies,
    humanAllyIds,
    visibleEnemies,
    target,
    tier,
    takeover,
    'LANING',
  );
}

/**
 * What sets one row of the table apart; fields left out fall back to a healthy bot that stands
 * alone.
 */
interface Moment {
  hp?: number;
  /** Position of the enemy; without it there is none. */
  foeAt?: number;
  foe?: Partial<Unit>;
  friendHp?: number;
  setUp?: (match: BotScenario, bot: Unit) => void;
}

/**
 * A hit at time 0 counts as recent, because the match has not moved on since.
 */
const isHit = (_match: BotScenario, bot: Unit) => Object.assign(bot, { lastHeroDamageTakenAt: 0 });
const isStunned = (_match: BotScenario, bot: Unit) =>
  applyCc(bot, { type: 'stun', duration: 2, sourceId: 99, key: 'stun' }, 0);
/** Whoever was placed last. */
const revive = ({ world }: BotScenario) => enterReviveStasis(world.heroes.at(-1)!, 4, 500, 0, 'revive', 0);

describe('a summoner spell', () => {
  // The columns are spell, behaviour, whether a cast is expected, and the scene. Neighbouring rows
  // often differ in one thing: in both Exhaust rows the enemy is within 520 of the friend (400 and
  // 500 away), so it is the reach of 660 from the bot that decides between 600 and 700.
  it.each<[string, string, boolean, Moment]>([
    ['s_barrier', 'saves who is hit and hurt', true, { hp: 400, foeAt: 400, setUp: isHit }],
    ['s_barrier', 'waits while nobody strikes', false, { hp: 400, foeAt: 400 }],
    ['s_heal', 'saves the hero', true, { hp: 300, foeAt: 500 }],
    ['s_heal', 'saves a friend', true, { friendHp: 300, foeAt: 500 }],
    ['s_heal', 'is not for a friend who is being revived', false, { friendHp: 9, foeAt: 500, setUp: revive }],
    ['s_heal', 'is not for scratches', false, { hp: 600, foeAt: 500, friendHp: 600 }],
    ['s_cleanse', 'frees who is held in a fight', true, { foeAt: 600, setUp: isStunned }],
    ['s_cleanse', 'is kept where nobody is about', false, { setUp: isStunned }],
    ['s_ignite', 'burns who is half dead', true, { foeAt: 500, foe: { hp: 500 } }],
    ['s_ignite', 'is kept from the healthy', false, { foeAt: 500 }],
    ['s_exhaust', 'weakens who kills a friend', true, { foeAt: 600, friendHp: 500 }],
    ['s_exhaust', 'does not reach farther', false, { foeAt: 700, friendHp: 500 }],
    ['s_ghost', 'runs from who is near', true, { hp: 300, foeAt: 500 }],
    ['s_ghost', 'is not for a walk', false, { foeAt: 500 }],
    ['s_clarity', 'refills an empty hero', true, { setUp: (_, bot) => Object.assign(bot, { mp: 100 }) }],
    ['s_snowball', 'marks an enemy far off', true, { foeAt: 1000 }],
    [
      's_snowball',
      'would stick to a minion in the way',
      false,
      { foeAt: 1000, setUp: (match) => match.place('minion', 'red', { x: 3500, y: 3000 }) },
    ],
  ])('%s %s', (spellId, _, isCast, { hp = 1000, foeAt, foe, friendHp, setUp }) => {
    const match = botScenario();
    // The spell under test is in slot 4. Smite fills slot 5 and must not appear among the orders.
    const bot = match.bot('blue', {
      tier: 'hard',
      x: 3000,
      y: 3000,
      spells: [spellId, 's_smite'],
      set: { hp },
    });
    if (foeAt !== undefined) match.hero('red', { x: 3000 + foeAt, y: 3000, set: foe });
    // Placed after the enemy, so that the friend is the last hero in the world, which is the one
    // that revive picks.
    if (friendHp !== undefined) match.hero('blue', { x: 3200, y: 3000, set: { hp: friendHp } });
    // Comes after all heroes are placed, since it may change any of them or add a minion.
    setUp?.(match, bot);
    // False in the rows with a cast as well, since none of these spells ends the turn.
    expect(thinkOfSpells(match, bot)).toBe(false);
    expect(match.ordersOf(bot, 'Cast').map(({ slot }) => slot)).toEqual(isCast ? [4] : []);
  });

  it('is used together with the other one', () => {
    const match = botScenario();
    const spells = ['s_ignite', 's_barrier'];
    // One scene suits both spells: the enemy is weak and within reach of Ignite, while the bot is
    // hurt and has just been hit.
    const bot = match.bot('blue', { tier: 'hard', x: 3000, y: 3000, spells, set: { hp: 300 } });
    match.hero('red', { x: 3400, y: 3000, set: { hp: 300 } });
    isHit(match, bot);
    thinkOfSpells(match, bot);
    // Both orders come from a single call.
    expect(match.ordersOf(bot, 'Cast').map(({ slot }) => slot)).toEqual([4, 5]);
  });

  it('of a marked enemy is used to reach it, if that is worthwhile', () => {
    const match = botScenario();
    const bot = match.bot('blue', { x: 3000, y: 3000, spells: ['s_snowball', 's_flash'] });
    const foe = match.hero('red', { x: 3800, y: 3000 });
    // The spell is on cooldown, but a live mark on the enemy allows the second cast all the same.
    Object.assign(bot.spells![0]!, { markTargetId: foe.id, markExpireAt: 3, cooldownRemaining: 40 });
    // Too little health for the dash, and the enemy is too healthy to be finished off.
    bot.hp = 400;
    thinkOfSpells(match, bot);
    expect(match.orders).toEqual([]);
    bot.hp = 900;
    thinkOfSpells(match, bot);
    // The dash carries no target of its own, as the mark already determines it.
    expect(match.ordersOf(bot, 'Cast')).toMatchObject([{ slot: 4, targetKind: 'none' }]);
  });
});

describe('a flash out of danger', () => {
  // The enemy stands 200 away and has just hit the bot; tier and health decide what follows.
  function pressed(tier: string, hp: number) {
    const match = botScenario();
    const bot = match.bot('blue', { tier, x: 3000, y: 3000, spells: ['s_flash', 's_smite'], set: { hp } });
    const foe = match.hero('red', { x: 3200, y: 3000 });
    isHit(match, bot);
    return { match, bot, foe };
  }

  it('commits the bot to a retreat, away from the enemy', () => {
    const { match, bot, foe } = pressed('hard', 270);
    expect(thinkOfSpells(match, bot, foe)).toBe(true);
    // The order matters: Stop and Move follow the Flash, so the bot goes on running from where it
    // landed.
    expect(match.orders.map(({ command }) => command.type)).toEqual(['Cast', 'Stop', 'Move']);
    // They were 200 apart, so the Flash must have gained more than 350.
    expect(dist(bot.x, bot.y, foe.x, foe.y)).toBeGreaterThan(550);
    expect(match.seat(bot)).toMatchObject({ retreating: true, currentIntent: 'RETREAT' });
    // A moment in match time, not a duration.
    expect(botMemory(bot)).toMatchObject({
      _escapeFlashUntil: 7,
      _escapeFlashThreatPos: { x: 3200, y: 3000 },
    });
  });

  it('comes late and rarely from a novice', () => {
    const careless = pressed('novice', 200);
    const draws = vi.spyOn(careless.match.world.rng.ai, 'next');
    thinkOfSpells(careless.match, careless.bot, careless.foe);
    // At 200 hp a novice does not feel threatened yet, so chance is not even asked.
    expect(draws).not.toHaveBeenCalled();

    const { match, bot, foe } = pressed('novice', 170);
    // Pins down the novice's chance from both sides: a draw of 0.25 still fails, 0.24 succeeds.
    const draw = vi.spyOn(match.world.rng.ai, 'next').mockReturnValueOnce(0.25).mockReturnValueOnce(0.24);
    expect(thinkOfSpells(match, bot, foe)).toBe(false);
    expect(thinkOfSpells(match, bot, foe)).toBe(true);
    // One draw per call; a second one within a call would shift the results above.
    expect(draw).toHaveBeenCalledTimes(2);
  });

  it('is not tried towards thick rock', () => {
    // The rock begins 150 to the left of the bot and is 1650 thick. The enemy stands to the right,
    // so the straight way out leads into it.
    const rock = [
      { x: 1200, y: 1200 },
      { x: 2850, y: 1200 },
      { x: 2850, y: 4800 },
      { x: 1200, y: 4800 },
    ];
    const match = botScenario({ walls: [rock] });
    const bot = match.bot('blue', { x: 3000, y: 3000, spells: ['s_flash', 's_smite'] });
    const foe = match.hero('red', { x: 3300, y: 3000 });
    expect(castSmartEscapeFlash(match.world, bot, 4, foe, [foe])).toBe(true);
    const [flash] = match.ordersOf(bot, 'Cast');
    expect(flash!.x).toBeGreaterThan(2600);
    // The Flash has to turn aside by more than 300; up or down makes no difference.
    expect(Math.abs(flash!.y! - 3000)).toBeGreaterThan(300);
  });

  it('is used only after everything else that may save a fleeing hero', () => {
    const match = botScenario();
    const bot = match.bot('blue', { x: 3000, y: 3000, spells: ['s_flash', 's_heal'], set: { hp: 250 } });
    const foe = match.hero('red', { x: 3200, y: 3000 });
    // Returns the slots of all casts so far, so the second result repeats the first.
    const flee = () => {
      tryEmergencySpells(match.world, bot, match.context(bot).tier, foe, [foe]);
      return match.ordersOf(bot, 'Cast').map(({ slot }) => slot);
    };
    // Heal is chosen although Flash has the lower slot.
    expect(flee()).toEqual([5]);
    // Undoes the healing, so that the second call meets the same need with Heal already spent.
    bot.hp = 250;
    expect(flee()).toEqual([5, 4]);
  });
});

describe('a teleport', () => {
  const FAR = { x: 11000, y: 11000 };

  function teleport(order: MacroOrder, set: Partial<Unit> = {}) {
    const match = botScenario({ map: 'real', structures: true });
    const home = match.world.map.fountain.blue;
    const bot = match.bot('blue', { ...home, tier: 'nightmare', level: 9, spells: ['s_flash', 's_tp'], set });
    // Tick and seconds are set together, at 30 ticks per second, to keep the world's two clocks in
    // step.
    match.world.tick = 30 * 600;
    match.world.timeSec = 600;
    // An ally sets the ward at the place of the task, which gives the teleport something to land
    // on.
    const placed = match.world.placeWard(match.hero('blue', FAR), 'stealth', FAR.x, FAR.y, 90)!;
    // Taken after the clock and the ward are set, so that the bot decides on the finished scene.
    const { world, tier, tactical, visibleEnemies } = match.context(bot);
    const assignment = { order, anchor: FAR } as MemberAssignment;
    const isCast = tryStrategicTeleport(
      world,
      bot,
      'blue',
      order,
      assignment,
      'top',
      tier,
      tactical,
      visibleEnemies,
    );
    const [cast] = match.ordersOf(bot, 'Cast');
    // Compares with the ward's id, because the ally at the same place would be another possible
    // target.
    return { isCast, toWard: cast?.targetId === placed.id };
  }

  it('takes a healthy hero to a fight, and nobody to a quiet lane', () => {
    // The first call is the model; each of the others changes one thing, namely health, level or
    // order, and that alone must prevent the cast.
    expect(teleport('GROUP_FIGHT')).toMatchObject({ isCast: true, toWard: true });
    expect(teleport('GROUP_FIGHT', { hp: 300 }).isCast).toBe(false);
    expect(teleport('GROUP_FIGHT', { level: 5 }).isCast).toBe(false);
    expect(teleport('LANING').isCast).toBe(false);
  });
});
