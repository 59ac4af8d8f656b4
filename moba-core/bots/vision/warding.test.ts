/*
 * Checks which ward a bot places, when it places none and where it walks instead, mainly by
 * reading the UseItem orders of a scripted match. The support helper puts a bot into a quiet
 * match, replaces the team's ward requests and returns a function that runs one warding round with
 * walking allowed. Tests then change the inventory, the clock or nearby units and run further
 * rounds on the same match. The last two tests load the real map, because they depend on its
 * bushes.
 */
import { describe, expect, it, test } from 'vitest';
import type { WardRequest } from '#core/bots/awareness/team/team-notes';
import type { MacroOrder } from '#core/bots/policy/macro-orders';
import { computeHoldVisionSpot } from '#core/bots/vision/vision-spot';
import { runWarding } from '#core/bots/vision/warding';
import type { InventoryItem } from '#core/model/items';
import { botScenario, type ScenarioBotOptions } from '#core/testing/bot-scenario';

const AT = { x: 3000, y: 3000 };
/**
 * Lies 300 from the hero at AT, near enough to place a ward without walking. Tests that need more
 * distance override x.
 */
const PIT: WardRequest = { x: 3300, y: 3000, bushId: 0, priority: 5, reason: 'pit_control_ward' };

/** A support after three minutes, and a function that lets it check the team's wards. */
function support(options: ScenarioBotOptions & { requests?: WardRequest[] } = {}) {
  const match = botScenario({ isQuiet: true });
  // At 30 ticks a second this is second 180, the clock against which the ward times and expiry
  // times below are chosen.
  match.world.tick = 30 * 180;
  match.ticks(2);
  const bot = match.bot('blue', { role: 'support', tier: 'hard', ...AT, ...options });
  const { blackboard } = match.context(bot).tactical;
  // Replaces whatever the ticks may have left on the blackboard, so a test sees only its own
  // requests.
  blackboard.wardRequests = options.requests ?? [];
  // The default of -99 puts the last ward about 279 seconds back, so the cooldown plays no part
  // unless a test passes its own time.
  const ward = (lastWardAt = -99, order: MacroOrder = 'LANING') => {
    const { world, role, tier, tactical, telemetry } = match.context(bot);
    return runWarding(world, bot, role, tier, tactical, lastWardAt, telemetry, true, order);
  };
  return { match, bot, ward };
}

function item(itemId: string, charges?: number): InventoryItem {
  return {
    itemId,
    stacks: 1,
    cooldownRemaining: 0,
    purchasedAt: 0,
    ...(charges !== undefined && { charges }),
  };
}

describe('a ward that the team asks for', () => {
  it('is placed, control wards first and with a separate cooldown', () => {
    const inventory = [item('i_sup1', 2), item('c_vward'), null, null, null, null];
    const { match, bot, ward } = support({ requests: [PIT], set: { inventory } });
    expect(ward()).toEqual({ newLastWardAt: -99, actionTaken: false });
    // The control ward at index 1 of the inventory is used through slot 7, although the other ward
    // item comes first. The ward time above stays at -99 because a control ward does not start the
    // ordinary cooldown.
    expect(match.ordersOf(bot, 'UseItem')).toMatchObject([{ slot: 7, x: PIT.x, y: PIT.y }]);
  });

  it("does not replace the pioneer's eye, which is in the slot of the trinket", () => {
    const requests = [{ ...PIT, reason: 'pit_entry_ward' }];
    const { match, bot, ward } = support({ requests, set: { trinket: item('t_yellow', 2) } });
    // The eye lasts until second 200 and the clock stands near 180, so the first round must leave
    // the trinket alone. At 201 the same request is served.
    Object.assign(bot.customState, { hasPioneerEye: true, pioneerEyeExpireAt: 200 });
    ward();
    expect(match.ordersOf(bot, 'UseItem')).toEqual([]);
    match.world.timeSec = 201;
    ward();
    expect(match.ordersOf(bot, 'UseItem')).toHaveLength(1);
  });

  it.each([
    ['i_sup1', 'another one', 0],
    ['c_vward', 'a control ward, which also finds those of the enemy', 1],
  ])('stands beside a ward of the team only as a control ward (%s: %s)', (itemId, _, placed) => {
    const inventory = [item(itemId, 2), null, null, null, null, null];
    const { match, bot, ward } = support({ requests: [PIT], set: { inventory } });
    // A stealth ward of the team already stands exactly on the requested point. The last value of
    // each row is the number of orders expected in spite of it.
    match.world.placeWard(bot, 'stealth', PIT.x, PIT.y, 60);
    ward();
    expect(match.ordersOf(bot, 'UseItem')).toHaveLength(placed);
  });

  it('is thrown from afar only where the team has none', () => {
    // This is 2000 from the hero, inside the 850 to 3850 range of the farsight ward.
    const far = { ...PIT, x: 5000 };
    const { match, bot, ward } = support({ tier: 'doom', requests: [far], set: { trinket: item('t_blue') } });
    const other = match.world.placeWard(bot, 'stealth', far.x, far.y, 60, 4000)!;
    ward();
    expect(match.ordersOf(bot, 'UseItem')).toEqual([]);
    // A dead ward no longer counts as cover, even though nothing has removed it from the world.
    other.alive = false;
    ward();
    expect(match.ordersOf(bot, 'UseItem')).toMatchObject([{ x: far.x, y: far.y }]);
  });

  it('is worth walking for', () => {
    const inventory = [item('i_sup1', 1), null, null, null, null, null];
    // At 900 from the hero the point is too far for placing, so the round returns it as a place to
    // walk to, with the priority of the request.
    const far = { ...PIT, x: 3900, reason: 'pit_entry_ward' };
    const { ward } = support({ requests: [far], set: { inventory } });
    expect(ward()).toMatchObject({ moveToWardPos: { x: 3900, y: 3000 }, wardPriority: 5 });
  });

  // With the clock near 180, a last ward at 150 is 30 seconds old and one at 100 is 80 seconds
  // old. The same 30 seconds are too short in the lane but long enough before a dragon.
  it.each<[string, number, MacroOrder, boolean]>([
    ['has time in the lane', 150, 'LANING', false],
    ['has none before a dragon', 150, 'PREPARE_DRAGON', true],
    ['comes in its turn', 100, 'LANING', true],
  ])('%s', (_, lastWardAt, order, isPlaced) => {
    const inventory = [item('i_sup1', 1), null, null, null, null, null];
    const { match, bot, ward } = support({ requests: [PIT], set: { inventory } });
    ward(lastWardAt, order);
    expect(match.ordersOf(bot, 'UseItem')).toHaveLength(isPlaced ? 1 : 0);
  });
});

it('clears enemy wards, but not while enemies are near', () => {
  const { match, bot, ward } = support();
  const enemy = match.hero('red', { x: 5000, y: 5000 });
  const eye = match.world.placeWard(enemy, 'control', 5000, 5000, 60)!;
  Object.assign(eye, { x: 3400, y: 3000 });
  expect(ward()).toMatchObject({ actionTaken: true });
  expect(bot.autoAttack.targetId).toBe(eye.id);
  match.order(bot, { type: 'Stop' });
  // The enemy now stands about 510 away, inside the radius of 680 in which one visible enemy with
  // no wall between counts as combat.
  Object.assign(enemy, { x: 3500, y: 3100 });
  expect(ward()).toMatchObject({ actionTaken: false });
});

it('wards a long bush whose far side is out of reach, but not again when the enemy has blinded the ward', () => {
  const match = botScenario({ map: 'real', structures: true, isQuiet: true });
  const { world } = match;
  world.tick = 30 * 180;
  match.ticks(2);
  const inventory = [item('i_sup1', 3), null, null, null, null, null];
  const bot = match.bot('blue', { role: 'top', tier: 'hard', x: 1500, y: 13400, set: { inventory } });
  const { role, tier, tactical } = match.context(bot);
  tactical.blackboard.wardRequests = [];
  const wardedAt = () => runWarding(world, bot, role, tier, tactical, -99).newLastWardAt;
  expect(wardedAt()).toBe(world.timeSec);
  // With the cooldown cleared and the last ward time again passed as -99, neither can explain why
  // the second round places nothing. What remains is the disabled ward, which still counts as
  // covering the bush.
  bot.inventory[0]!.cooldownRemaining = 0;
  for (const { wardData } of world.units) if (wardData) wardData.disabled = true;
  expect(wardedAt()).toBe(-99);
});

test('a support looks ahead for some seconds, and then not again for a while', () => {
  const match = botScenario({ map: 'real', fog: true });
  const { world } = match;
  const bush = world.map.bushes.find(({ id }) => id === 's38_bush_09')!.center;
  const support = match.bot('blue', { role: 'support', profile: { visionControlSkill: 0.6 }, ...bush });
  const carry = match.bot('blue', { role: 'bot', heroId: 'valeria_hex_sheriff', ...bush });
  const tactical = world.ai.tacticalMaps.blue;
  tactical.blackboard.missingEnemyCount = 1;
  tactical.computeLaneDepth = () => 0.3;
  tactical.getWave('top').pushDepth = 0.5;
  tactical.getWave('mid').pushDepth = 0.5;
  tactical.getWave('bot').pushDepth = 0.5;
  const { tier } = match.context(support);
  const look = (atSec: number) => {
    // Redefines the clock directly, so that the test can jump between moments without running the
    // ticks between them.
    Object.defineProperty(world, 'timeSec', { value: atSec, configurable: true });
    const seat = match.seat(support);
    const allies = [support, carry];
    return computeHoldVisionSpot(
      world,
      seat,
      support,
      'support',
      tier,
      undefined,
      allies,
      tactical,
      'LANING',
    );
  };
  const spot = look(200);
  expect(spot?.bushId).toBeGreaterThan(0);
  // Seen from second 200, the spot is still given after 5.4 seconds, gone after 5.6, still absent
  // after 23.9 and back after 24.1.
  expect([look(205.4), look(205.6), look(223.9), look(224.1)]).toEqual([spot, undefined, undefined, spot]);
});
