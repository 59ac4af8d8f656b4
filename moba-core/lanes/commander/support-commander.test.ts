/*
 * Checks the commander rules through whole simulated matches: who is elected, when waves fall back
 * to the balanced formation, what bots and absent players buy, and how essence is earned. Most
 * tests stage a hero at the blue fountain, replace the seat lookup, write essence or the clock
 * directly into the world, then advance ticks and read notices or team state. Moving the hero 3000
 * units away stands for leaving home, which stops a bot's purchases and sets off spending for an
 * inattentive player. Ticks count 30 to the second, so 400 * 30 is second 400. The last test needs
 * no match and checks the upgrade formula alone.
 */
import { describe, expect, test } from 'vitest';
import type { BotSeat } from '#core/bots/agent/bot-seat';
import { computeDoctrineUnitModifiers, createUnitUpgrade } from '#core/lanes/commander/doctrine-model';
import type { DoctrineCommand } from '#core/model/doctrine';
import type { MatchEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import { PveCombatSession } from '#core/sessions/pve-combat-session';
import { livingMinions } from '#core/testing/lane-scenario';
import { type Scenario, type ScenarioHeroOptions, scenario } from '#core/testing/scenario';

/** Assigns seats to heroes, as the bot agent would. */
function seat(match: Scenario, seats: Map<Unit, Partial<BotSeat>>): void {
  // The map is searched at every call, so a test can change a seat or its controller later and the
  // next lookup sees it. A hero without an entry gets undefined, as if it had no seat.
  match.world.ai.getSeat = (playerId) =>
    [...seats].find(([hero]) => hero.playerId === playerId)?.[1] as BotSeat | undefined;
}

/**
 * Orders are refused outside the base zone, so heroes that command or buy start on the fountain.
 * The options are spread last and can override the position.
 */
const atHome = (match: Scenario, options: ScenarioHeroOptions = {}) =>
  match.hero('blue', { ...match.world.map.fountain.blue, ...options });

/**
 * No tick runs between the changes in the election test, so this also requires the snapshot to
 * reflect a new commander at once.
 */
const commanderOf = (match: Scenario) => match.world.getMinionDoctrineSnapshot('blue').supportHeroId;

describe('the commander', () => {
  test("is the hero in the support's seat, else the one with its item, else one with that role, else the last", () => {
    const match = scenario();
    const [marksman, substitute, born] = ['aeria_frost_archer', 'vespera', 'lyra'].map((heroId) =>
      match.hero('blue', { heroId }),
    ) as [Unit, Unit, Unit];
    const seats = new Map<Unit, Partial<BotSeat>>();
    seat(match, seats);
    expect(commanderOf(match)).toBe(born.id);
    marksman.inventory[0] = { itemId: 'i_sup1' } as never;
    expect(commanderOf(match)).toBe(marksman.id);
    // The marksman still holds the item here, which shows that the seat outranks it.
    seats.set(substitute, { role: 'support' });
    expect(commanderOf(match)).toBe(substitute.id);
    marksman.inventory[0] = null;
    // With the item gone and each seat set to mid, the earlier rules find nobody and the choice
    // falls to the hero added last.
    for (const hero of [marksman, substitute, born]) seats.set(hero, { role: 'mid' });
    expect(commanderOf(match)).toBe(born.id);
    // Three blue heroes are still present, so it is the team size of the mode, not the number of
    // heroes, that leaves the team without a commander.
    match.world.mode.teamSize = 2;
    expect(match.world.getMinionDoctrineSnapshot('blue')).toMatchObject({
      supportHeroId: null,
      supportName: '',
    });
  });

  test('who has left the match leaves the lanes to the balanced formation until the return', () => {
    const match = scenario({ map: 'real' });
    const hero = atHome(match, { heroId: 'lyra' });
    const place: Partial<BotSeat> = { role: 'support', controller: 'HUMAN' };
    seat(match, new Map([[hero, place]]));
    const { minionDoctrine } = match.world;
    const own = { composition: { melee: 1, ranged: 1, mage: 4 }, specialUnit: 'warlord' } as const;
    // Written straight into the state, because an order through the command path would also mark
    // the player as present. The clone keeps the expected value separate from what the match may
    // change.
    minionDoctrine.teams.blue.pendingLanes.mid = structuredClone(own);
    place.controller = 'AI_TAKEOVER';
    // The switch happens in the team's step, so one tick must pass between the change of
    // controller and the next wave request.
    match.ticks(1);
    expect(minionDoctrine.consumeLaneConfigForWave('blue', 'mid').laneConfig).toEqual({
      composition: { melee: 2, ranged: 2, mage: 2 },
      specialUnit: 'cannon',
    });
    place.controller = 'HUMAN';
    match.ticks(1);
    // The saved plan was only bypassed during the absence, so it returns without being saved
    // again.
    expect(minionDoctrine.consumeLaneConfigForWave('blue', 'mid').laneConfig).toEqual(own);
    expect(match.eventsOf('MinionDoctrineUpdated').map(({ action, summary }) => [action, summary])).toEqual([
      ['afk_fallback', `司阵辅助 ${hero.name} 已进入挂机托管，三路兵线暂按系统默认均衡阵型出兵`],
      ['afk_fallback', `司阵辅助 ${hero.name} 已归位，恢复基地司阵兵线指挥权`],
    ]);
  });

  const tiers = [
    ['novice', 0],
    ['normal', 1],
    ['hard', 2],
    ['doom', 4],
  ] as const;
  test.each(tiers)(
    'a %s bot buys up to %i upgrades at a time, at home and from the third wave on',
    (tier, count) => {
      const match = scenario({ map: 'real' });
      const hero = atHome(match);
      seat(match, new Map([[hero, { role: 'support', controller: 'BOT', tier }]]));
      match.world.minionDoctrine.teams.blue.spiritEssence = 600;
      // Second 109: the next 29 ticks must buy nothing, and the 30th, which reaches second 110, is
      // the first on which purchases are allowed.
      match.world.tick = 109 * 30;
      match.ticks(29);
      expect(match.eventsOf('MinionDoctrineUpdated')).toEqual([]);
      match.ticks(1);
      // Leaving right after that tick means the following 11 seconds must add nothing, although a
      // normal bot still has essence left.
      hero.x += 3000;
      match.run(11);
      const bought = match.eventsOf('MinionDoctrineUpdated').map(({ summary }) => summary);
      // All bot tiers follow the same buying order and differ only in how far they get: a hard bot
      // stops after the first two entries, a novice before the first.
      expect(bought).toEqual(
        [
          `辅助 ${hero.name} 将【玄铁盾仙】升阶至 Lv.2「灵兵」，下波生效`,
          `辅助 ${hero.name} 将【玄铁盾仙】升阶至 Lv.3「玄兵」，下波生效`,
          `辅助 ${hero.name} 将【玄铁盾仙】升阶至 Lv.4「神兵」，下波生效`,
          `辅助 ${hero.name} 为【玄铁盾仙】注入 生命（生命 1）`,
        ].slice(0, count),
      );
    },
  );
});

describe('the essence of a player who leaves home', () => {
  // Returns the essence lost in the single tick in which the hero leaves home. The 11 seconds
  // before it are spent at home.
  const spent = (essence: number, command?: DoctrineCommand, controller: BotSeat['controller'] = 'HUMAN') => {
    const match = scenario({ map: 'real' });
    const hero = atHome(match);
    seat(match, new Map([[hero, { role: 'support', controller }]]));
    match.world.tick = 400 * 30;
    const { blue } = match.world.minionDoctrine.teams;
    blue.spiritEssence = essence;
    match.run(11);
    if (command) match.world.applyMinionDoctrineCommand(hero.playerId!, command);
    // Read after the command, so that anything the order itself costs is not counted as spending
    // on departure.
    const before = blue.spiritEssence;
    hero.x += 3000;
    match.ticks(1);
    return before - blue.spiritEssence;
  };

  test.each<[string, number, DoctrineCommand?]>([
    ['savings', 580],
    ['after an order, even a refused one', 600, { kind: 'reset_unit_stats', unitType: 'melee' }],
  ])('is his alone: %s', (_, essence, command) => {
    // The first case starts at 580 and earns one payment of 10 while waiting, so it leaves with
    // 590, just short of the full 600. The second has a full purse but has given an order.
    expect(spent(essence, command)).toBe(0);
  });

  test('is spent from a full purse if he has never given an order, also if he has looked at the panel', () => {
    // Opening the panel does not count as an order. The bound is loose because a remainder may be
    // left that buys nothing more.
    expect(spent(600, { kind: 'config_session', open: true })).toBeGreaterThan(500);
    expect(spent(600, undefined, 'AI_TAKEOVER')).toBeGreaterThan(500);
  });
});

// A full purse and a hero leaving home would set off spending in a normal match; here the step
// returns early because there are no lanes with waves.
test('nothing is bought for a player in a trial, which has no waves', () => {
  const trial = new PveCombatSession({ seed: 1, hero: { heroId: 'lyra' } });
  trial.world.minionDoctrine.teams.blue.spiritEssence = 600;
  trial.stepTick();
  trial.world.heroes[0]!.x += 3000;
  expect(trial.stepTick().events.filter(({ type }) => type === 'MinionDoctrineUpdated')).toEqual([]);
});

test('a bot pays for a special unit only while some lane sends it', () => {
  const match = scenario({ map: 'real' });
  const hero = atHome(match);
  seat(match, new Map([[hero, { role: 'support', controller: 'BOT', tier: 'normal' }]]));
  const { blue } = match.world.minionDoctrine.teams;
  match.world.tick = 720 * 30;
  // Refills the purse before each round, so that the choice depends on the lanes and not on what
  // was spent before.
  const buys = () => {
    blue.spiritEssence = 600;
    match.run(11);
    return match.eventsOf('MinionDoctrineUpdated').at(-1)!.summary;
  };
  expect(buys()).toContain('太岳仙辇');
  // The lanes start with the cannon. Changing one of the three is enough to make the warlord worth
  // paying for.
  blue.pendingLanes.top.specialUnit = 'warlord';
  expect(buys()).toContain('破天战神');
});

describe('spirit essence', () => {
  test('comes for what the commander does, and in part for what others do', () => {
    const match = scenario();
    const support = match.hero('blue', { heroId: 'lyra' });
    const other = match.hero('blue');
    const foe = match.hero('red');
    // The step elects the commander, which must have happened before events are credited.
    match.ticks(1);
    const { blue } = match.world.minionDoctrine.teams;
    const at = { tick: 1, timeSec: 0 };
    // Emptying the purse first isolates the gain of one event and keeps it clear of the upper
    // limit. The sum is read straight after emitting, so the event must be handled synchronously.
    const gained = (event: object) => {
      blue.spiritEssence = 0;
      match.world.events.emit({ ...at, ...event } as MatchEvent);
      return blue.spiritEssence;
    };
    const both = (make: (hero: Unit) => object) => [gained(make(support)), gained(make(other))];
    expect(both(({ id }) => ({ type: 'Kill', killerId: id, victimId: foe.id }))).toEqual([30, 10]);
    expect(both(({ id }) => ({ type: 'Assist', assisterId: id, victimId: foe.id }))).toEqual([25, 0]);
    expect(both(({ id }) => ({ type: 'WardPlace', ownerId: id }))).toEqual([10, 0]);
    expect(both(({ id }) => ({ type: 'WardDestroy', reason: 'killed', killerId: id }))).toEqual([15, 0]);
    expect(gained({ type: 'WardDestroy', reason: 'expired', killerId: support.id })).toBe(0);
  });

  test('comes by itself from the first wave on, ten every ten seconds', () => {
    const match = scenario();
    match.hero('blue');
    const { blue } = match.world.minionDoctrine.teams;
    match.world.tick = 60 * 30;
    // Income starts at second 65. At 74.9 only 9.9 seconds have accumulated, so the initial 150 is
    // unchanged; 0.2 seconds later the first ten arrive.
    match.run(14.9);
    expect(blue.spiritEssence).toBe(150);
    match.run(0.2);
    expect(blue.spiritEssence).toBe(160);
    // 597 + 10 would be 607, so the payment is cut to the limit of 600.
    blue.spiritEssence = 597;
    match.run(10);
    expect(blue.spiritEssence).toBe(600);
  });

  test('shapes the next waves: composition, special unit, and upgrades that count once', () => {
    const match = scenario({ map: 'real', modeId: 'classic_1v1', spawners: true });
    const hero = atHome(match, { heroId: 'lyra' });
    hero.inventory[0] = { itemId: 'i_sup1' } as never;
    const { blue } = match.world.minionDoctrine.teams;
    blue.spiritEssence = 600;
    const send = (command: Parameters<typeof match.world.applyMinionDoctrineCommand>[1]) =>
      expect(match.world.applyMinionDoctrineCommand(hero.playerId!, command)).toMatchObject({ ok: true });
    const composition = { melee: 4, ranged: 1, mage: 1 };
    send({ kind: 'save_lane', lane: 'mid', composition, specialUnit: 'warlord' });
    send({ kind: 'upgrade_unit', unitType: 'melee' });
    send({ kind: 'upgrade_unit', unitType: 'melee' });
    send({ kind: 'invest_unit_stat', unitType: 'melee', stat: 'defense' });
    match.world.tick = 64 * 30;
    // Seven minions for each side: blue sends 4 + 1 + 1 and the warlord, red its default wave.
    match.runUntil(() => livingMinions(match).length === 14, 10);
    const blueWave = livingMinions(match, 'blue').map(({ minionData }) => minionData!.minionType);
    expect(blueWave.join(' ')).toBe('melee melee melee melee warlord ranged mage');

    // Red has bought nothing, so its melee minion is the baseline for the comparisons below.
    const plain = livingMinions(match, 'red').find(({ minionData }) => minionData!.minionType === 'melee')!;
    const better = livingMinions(match, 'blue')[0]!;
    expect(better.minionData).toMatchObject({
      doctrineTier: 3,
      doctrinePoints: 1,
      dominantStat: 3,
      goldReward: 23,
    });
    // Tier 3 adds 13 % health and 6 armor, the defense rank another 10 armor, regardless of the buff's
    // stacks.
    expect(better.buffs.find(({ key }) => key === 'minion_doctrine_boost')!.stacks).toBe(3);
    expect(better.stats.maxHp / plain.stats.maxHp).toBeCloseTo(1.13);
    // The warlord's aura may or may not have reached the minion by now. It adds 12 armor, which
    // must not be mistaken for part of the upgrade.
    const aura = better.buffs.some(({ key }) => key === 'warlord_minion_aura') ? 12 : 0;
    expect(better.stats.armor - plain.stats.armor).toBeCloseTo(16 + aura);
  });
});

test('an upgrade says how strong, how large and in what a minion stands out', () => {
  const upgrade = createUnitUpgrade();
  expect(computeDoctrineUnitModifiers(upgrade)).toMatchObject({
    modifiers: { hpPct: 0, adPct: 0, armor: 0, mr: 0, hpRegen5: 0, as: 0, msPct: 0 },
    visualScale: 1,
    dominantStat: 0,
  });
  upgrade.tier = 5;
  Object.assign(upgrade.stats, { defense: 5, moveSpeed: 5, attackSpeed: 5, health: 1 });
  const { modifiers, ...rest } = computeDoctrineUnitModifiers(upgrade);
  // Five defense ranks at 10 armor each make 50, so the remaining 15 come from tier 5.
  expect(modifiers).toMatchObject({ armor: 65, mr: 52, as: 0.5 });
  expect(modifiers.msPct).toBeCloseTo(0.3);
  expect(modifiers.hpPct).toBeCloseTo(0.39);
  // Points are 5 + 5 + 5 + 1 = 16. Three stats tie at five ranks, and the result is 3, the same
  // value that a minion with defense alone gets above.
  expect(rest).toMatchObject({ totalPoints: 16, dominantStat: 3, tier: 5, bonusGoldReward: 6 });
});
