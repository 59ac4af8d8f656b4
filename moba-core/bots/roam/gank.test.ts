/*
 * Runs the gank code against a small staged scene on the real map and checks both its return
 * values and the notes it leaves behind. The setup function places three heroes, refreshes the
 * tactical picture and hands back the shared blackboard. Each test then bends one condition and
 * calls the start, join or window function with a newly built context. Since state lives on the
 * board and in the bot's memory, the order of moves, ticks and calls within a test matters.
 */
import { expect, it } from 'vitest';
import { isGankWindowOpen, tryJoinGank, tryStartGank } from '#core/bots/roam/gank';
import { selectBestIntent } from '#core/bots/turn/intent-choice';
import { openTurn } from '#core/bots/turn/opening';
import { dist } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import { botScenario, type ScenarioBotOptions } from '#core/testing/bot-scenario';

const PUSHED = { x: 7100, y: 7100 };

/**
 * An injured red hero far down the middle lane, a blue hero in front of it, and a jungler in the river, at a
 * time when ganks are possible.
 */
function gank(prey: Partial<Unit> = {}, options: ScenarioBotOptions = {}) {
  const match = botScenario({ map: 'real', structures: true, isQuiet: true });
  const { world } = match;
  world.tick = 30 * 300;
  match.ticks(2);
  const target = match.hero('red', { ...PUSHED, level: 5 });
  const laner = match.bot('blue', { role: 'mid', tier: 'hard', x: 6600, y: 6600, level: 5 });
  const bot = match.bot('blue', { role: 'jungle', tier: 'hard', x: 5600, y: 9000, level: 5, ...options });
  // The default of a quarter of the health comes first, so that a test's own values can override
  // it, as the case with 5000 hp does.
  Object.assign(target, { hp: 0.25 * target.stats.maxHp }, prey);
  const { tactical } = match.context(bot);
  // The update follows the placing of the heroes and the overrides, so that the tactical picture
  // is drawn from the final scene.
  tactical.update(world, []);
  return { match, bot, laner, target, board: tactical.blackboard };
}

it("cuts off its target's way home", () => {
  const { match, bot, target, board } = gank();
  // The first round starts the gank and the later ones must keep it going. The limit of 60 rounds
  // of 5 ticks stops the loop if the bot never comes within 400 of its target.
  for (let i = 0; i < 60 && dist(bot.x, bot.y, target.x, target.y) > 400; i++) {
    expect(tryStartGank(match.context(bot))).toBe(true);
    match.ticks(5);
  }
  expect(board.gankCall).toMatchObject({ callerId: bot.id, targetHeroId: target.id, lane: 'mid' });
  // The sum of x and y grows towards the target's turret. For a target still at 7100, 7100 the bot
  // must end above 13900, so it may not trail far behind on the homeward side.
  expect(bot.x + bot.y).toBeGreaterThan(target.x + target.y - 300);
});

it.each<[string, Partial<Unit>, ScenarioBotOptions?]>([
  ['an enemy at its turret', { x: 8600, y: 8300 }],
  ['an enemy whom it could not kill in time', { hp: 5000 }],
  ['anybody while it is hurt itself', {}, { set: { hp: 100 } }],
  ['anybody as a bottom laner', {}, { role: 'bot' }],
])('does not gank %s', (_, prey, options) => {
  const { match, bot, board } = gank(prey, options);
  expect(tryStartGank(match.context(bot))).toBe(false);
  expect(board.gankCall).toBe(null);
});

it('ganks a weak enemy in the middle of its wave', () => {
  const { match, bot } = gank();
  const context = match.context(bot);
  // Nothing ticks or updates between this change and the decision, because that could recount the
  // wave.
  Object.assign(context.tactical.getWave('mid'), { enemyMinions: 6, allyMinions: 0 });
  expect(tryStartGank(context)).toBe(true);
});

it.each([
  ['GROUP_FIGHT', 'GANK_ROAM'],
  ['BACKDOOR', 'ADVANCE_MACRO'],
] as const)('leaves a grown mid laner with a kill in reach under %s to %s', (order, intent) => {
  const { match, laner } = gank({ x: 1050, y: 8300, hp: 50 });
  match.world.setUnitPosition(laner.id, 3000, 8000);
  laner.cs = 100;
  const { tier, tactical } = match.context(laner);
  // The laner has moved since the update inside the setup, so the picture is refreshed before the
  // turn is opened.
  tactical.update(match.world, []);
  const turn = openTurn(match.world, match.seat(laner), laner, tier)!;
  expect(selectBestIntent({ ...turn, now: 900, order })).toBe(intent);
});

it('ends with its target, and leaves the lane to be pushed', () => {
  const { match, bot, target, board } = gank();
  tryStartGank(match.context(bot));
  target.alive = false;
  expect(tryStartGank(match.context(bot))).toBe(false);
  expect(board.gankCall).toBe(null);
  expect(bot.customState).toMatchObject({ _postGankShoveLane: 'mid' });
});

it('turns back when its target has reached the turret', () => {
  const { match, bot, laner, target, board } = gank();
  expect(tryStartGank(match.context(bot))).toBe(true);
  match.world.setUnitPosition(laner.id, 7900, 7700);
  match.world.setUnitPosition(target.id, 8600, 8300);
  // The bot is now about 780 from the target and the laner about 920, so the gank is dropped
  // although both are close.
  match.world.setUnitPosition(bot.id, 8000, 7800);
  expect(tryStartGank(match.context(bot))).toBe(false);
  expect(board.gankCall).toBe(null);
});

it('gives up a target that nobody has seen for a while', () => {
  const { match, bot, board } = gank();
  tryStartGank(match.context(bot));
  board.gankCall!.targetHeroId = match.hero('red', { x: 13000, y: 13000 }).id;
  match.world.vision.getTeamVisibleSet = () => new Set();
  expect(tryStartGank(match.context(bot))).toBe(true);
  match.run(4.1);
  expect(tryStartGank(match.context(bot))).toBe(false);
  expect(board.gankCall).toBe(null);
});

it('is joined by the laner as soon as the jungler is there', () => {
  const { match, bot, laner, target } = gank();
  tryStartGank(match.context(bot));
  // The jungler is still about 2420 from the target, beyond the 2150 at which a laner may join.
  // After the move below it is about 707 away.
  expect(tryJoinGank(match.context(laner))).toBe(false);
  match.world.setUnitPosition(bot.id, target.x + 500, target.y + 500);
  expect(tryJoinGank(match.context(laner))).toBe(true);
  expect(laner.autoAttack.targetId).toBe(target.id);
});

it('recognises when a gank is worth considering', () => {
  const { match, bot, target } = gank();
  // A new context is built for each call, so the second check sees the moved target.
  const isOpen = () => {
    const { world, role, lane, tactical, tier, allies } = match.context(bot);
    return isGankWindowOpen(world, bot, role, lane, tactical, tier, allies);
  };
  expect(isOpen()).toBe(true);
  // The target keeps its low health, which would open the window if it were still listed for a
  // lane. The refusal therefore comes from its position.
  Object.assign(target, { x: 12000, y: 12000 });
  expect(isOpen()).toBe(false);
});
