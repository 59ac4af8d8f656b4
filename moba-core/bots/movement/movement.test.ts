/*
 * Plays short simulated matches and judges bots by the Move orders they receive and the places
 * they reach. The first group writes the hero's motion and the seat's last order by hand, then
 * calls moveTo once to see whether the order is dropped. The later tests give a bot a post or a
 * situation and let turns or stretches of play run, covering hovering, keeping out of reach,
 * recovery, fetching a wave and leaving a standstill.
 */
import { describe, expect, it } from 'vitest';
import { botMemory } from '#core/bots/awareness/bot-memory';
import { dist, pointTowards } from '#core/kernel/geometry';
import { botScenario } from '#core/testing/bot-scenario';

describe('whether a bot walks to a new destination', () => {
  const START = { x: 3000, y: 3000 };
  interface Wish {
    /** Distance from the hero to the destination, to the east. */
    to: number;
    urgent?: boolean;
    /** The previous order: its destination, and how long ago it was given. */
    last?: { to: number; agoSec: number };
    isWalking?: boolean;
    isChasing?: boolean;
    speed?: number;
  }

  // Rows sit close to the limits. A plain walk shorter than 80 is dropped, an urgent one below 28.
  // With the wish at 800, last goals at 510, 450 and 400 are 290, 350 and 400 away: the first is
  // within 300, the second is beyond it, and the third is within the 420 that counts only for half
  // a second.
  it.each<[string, boolean, Wish]>([
    ['79 away is no walk', false, { to: 79 }],
    ['29 away matters when urgent', true, { to: 29, urgent: true }],
    ['near the last goal changes nothing', false, { to: 800, last: { to: 510, agoSec: 3 }, isWalking: true }],
    ['farther from it does', true, { to: 800, last: { to: 450, agoSec: 3 }, isWalking: true }],
    ['somewhat farther does not at once', false, { to: 800, last: { to: 400, agoSec: 0.4 } }],
    [
      'ends a chase that happens to lead there',
      true,
      { to: 800, last: { to: 800, agoSec: 3 }, isChasing: true },
    ],
    ['back on the heel waits', false, { to: -600, last: { to: 600, agoSec: 0.3 }, speed: 300 }],
    ['back after half a second does not', true, { to: -600, last: { to: 600, agoSec: 0.5 }, speed: 300 }],
  ])('%s', (_, isSent, { to, urgent, last, isWalking, isChasing, speed = 0 }) => {
    const match = botScenario();
    const bot = match.bot('blue', START);
    match.world.ai.step = () => {};
    match.run(1);
    const foe = match.hero('red', { x: 5000, y: 3000 });
    Object.assign(bot, START, { vx: speed });
    // Walking and chasing both leave waypoints. Only the target id tells them apart, and with a
    // target set the waypoints no longer count as a walk to the last goal.
    bot.moveWaypoints = isWalking || isChasing ? [{ x: 5000, y: 3000 }] : [];
    bot.autoAttack.targetId = isChasing ? foe.id : null;
    const seat = match.seat(bot);
    seat.lastMoveGoal = last ? { x: START.x + last.to, y: START.y } : null;
    seat.lastMoveAt = last ? match.world.timeSec - last.agoSec : -99;
    // The reversal check uses the later of the last move and the last attack move, so a recent
    // value here would hide the age set by the row.
    botMemory(bot)._lastAttackMoveAt = -99;
    const before = match.ordersOf(bot, 'Move').length;
    match.context(bot).moveTo(START.x + to, START.y, urgent);
    expect(match.ordersOf(bot, 'Move').length > before).toBe(isSent);
  });
});

it('walks on for a moment when it is told to turn round again and again', () => {
  const match = botScenario({ isQuiet: true });
  const bot = match.bot('blue', { x: 3000, y: 3000 });
  let farthest = 0;
  for (let turn = 0; turn < 20; turn++) {
    // Urgent orders skip the check for hasty reversals, so only the sway check can hold the hero
    // to one direction. After three quick turns back it ignores such orders for 0.8 seconds while
    // it has waypoints.
    match.context(bot).moveTo(turn % 2 === 0 ? 1000 : 5000, 3000, true);
    match.ticks(3);
    farthest = Math.max(farthest, Math.abs(bot.x - 3000));
  }
  expect(farthest).toBeGreaterThan(150);
});

const BLUE_BOT_LANE = { x: 9500, y: 900 };
const MIDDLE = { x: 7435, y: 7435 };

describe('a bot without a task', () => {
  it('walks to its post and never stands there for long', () => {
    const match = botScenario({ map: 'real' });
    const bot = match.bot('blue', { ...MIDDLE, x: 6000 });
    const { commanders } = match.world.ai;
    match.assign(bot, { order: 'GROUP_FIGHT', anchor: MIDDLE });
    // Hands back the current plan instead of computing another one during the run.
    commanders.blue.update = () => commanders.blue.plan;
    match.runUntil(() => dist(bot.x, bot.y, MIDDLE.x, MIDDLE.y) < 100, 20);
    const { x, y } = bot;
    // Arrival alone is not enough: the hero must also leave the spot where it arrived, which
    // hovering does with steps of 95 around the post.
    match.runUntil(() => dist(bot.x, bot.y, x, y) > 50, 10);
    match.run(20);
    expect(dist(bot.x, bot.y, MIDDLE.x, MIDDLE.y)).toBeLessThan(300);
  });

  it("waits for its wave out of its opponent's reach", () => {
    const match = botScenario({ map: 'real', atSec: 70 });
    const blue = match.bot('blue', { ...MIDDLE, role: 'mid' });
    const red = match.bot('red', { ...MIDDLE, role: 'mid' });
    match.run(8);
    const distance = dist(blue.x, blue.y, red.x, red.y);
    // Both start on the same point, so the gap comes from stepping back towards the fountain. The
    // upper bound shows that they do not go all the way home.
    expect(distance).toBeGreaterThan(Math.max(blue.stats.range, red.stats.range) + 100);
    expect(distance).toBeLessThan(1500);
  });

  it('makes small steps while it recovers in the closing ring', () => {
    const match = botScenario({ map: 'real', modeId: 'royale', isQuiet: true, atSec: 30 });
    const bot = match.bot('blue', { ...MIDDLE, x: 6800 });
    match.hero('red', { ...MIDDLE, x: 7900 });
    bot.hp = 0.4 * bot.stats.maxHp;
    // Recovery lasts 15 seconds from this time, so it covers all three turns. The enemy, 1100
    // away, is inside the 1250 that keeps it active.
    botMemory(bot)._regroupUntil = 30;
    const places = [1, 2, 3].map(() => {
      match.turn(bot);
      // Longer than the slowest hover rhythm, 1.15 + 4 * 0.12 = 1.63 seconds, so each turn may
      // take a new step.
      match.run(2);
      return Math.round(bot.x);
    });
    expect(new Set(places).size).toBe(3);
    expect(Math.max(...places) - 6800).toBeLessThan(200);
  });

  it('stays beside its carry as a support', () => {
    const match = botScenario({ map: 'real' });
    const carry = match.hero('blue', { ...BLUE_BOT_LANE, heroId: 'aeria_frost_archer' });
    const support = match.bot('blue', { x: 8400, y: 900, role: 'support', heroId: 'lyra' });
    const { commanders } = match.world.ai;
    match.assign(support, { lane: 'bot', anchor: { x: 11000, y: 1000 } });
    commanders.blue.update = () => commanders.blue.plan;
    match.run(96);
    Object.assign(support, { x: 8400, y: 900 });
    match.run(12);
    // Staying at the start would leave it 1100 away and walking to the anchor about 1500, so
    // neither passes.
    expect(dist(support.x, support.y, carry.x, carry.y)).toBeLessThan(700);
  });
});

it.each([
  ['fetches the wave that a siege lacks', 'classic_3v3', 'top', 900, true],
  ['keeps to its post while laners stay in their lanes', 'classic_3v3', 'top', 300, false],
  ['waits before the turret where there is but one lane', 'aram', 'mid', 900, false],
] as const)('%s', (_, modeId, lane, atSec, isFetching) => {
  const match = botScenario({ map: 'real', modeId, structures: true, isQuiet: true, atSec });
  const { map, allStructures } = match.world;
  const turret = allStructures.find(({ team, turretData }) => team === 'red' && turretData?.lane === lane)!;
  const anchor = pointTowards(turret, map.fountain.blue, 1100);
  const bot = match.bot('blue', { ...pointTowards(turret, map.fountain.blue, 1600), tier: 'hard' });
  const task = {
    order: 'GROUP_FIGHT',
    lane,
    anchor,
    targetStructureId: turret.id,
    fetchesWave: true,
  } as const;
  match.assign(bot, task);
  match.turn(bot);
  const goal = match.ordersOf(bot, 'Move').at(-1)!;
  // The bot starts 500 from the anchor, and a goal farther from the anchor than that means it was
  // sent to the lane's wave instead.
  expect(dist(goal.x, goal.y, anchor.x, anchor.y) > 500).toBe(isFetching);
});

it.each([
  ['tries another spot when its walks have long got it nowhere', true],
  ['stays where it has nowhere to go', false],
])('%s', (_, isStuck) => {
  const match = botScenario({ map: 'real', structures: true, isQuiet: true, atSec: 1500 });
  const bot = match.bot('blue', { x: 5200, y: 5200, tier: 'hard' });
  match.assign(bot, { order: 'GROUP_FIGHT', anchor: { x: 5200, y: 5200 } });
  // Switches off hovering, whose small steps around the post would also count as moves.
  botMemory(bot)._anchorHoverAt = Number.POSITIVE_INFINITY;
  const movesAt = (timeSec: number) => {
    match.world.timeSec = timeSec;
    // A move order within the last 3 seconds marks the hero as trying to walk. Without it the hero
    // counts as waiting, and the standstill timer restarts at each turn.
    if (isStuck) match.seat(bot).lastMoveAt = timeSec - 1;
    return match.turn(bot).some(({ type }) => type === 'Move');
  };
  // The first turn sets the spot and the time 1500. After 10 seconds the limit of 12 is not
  // reached; after 13 it is, and the stuck hero walks off.
  expect([1500, 1510, 1513].map(movesAt)).toEqual([false, false, isStuck]);
});
