/*
 * Tests `trySmite` in small scenes where a jungler stands by one monster whose health is set by
 * hand. `hunt` builds the scene and hands back a `smite` function that plays a single decision, so
 * a test can change the world between two calls and compare the answers. Each decision is also
 * checked against the orders the bot has given.
 */
import { expect, it } from 'vitest';
import { heroMark } from '#core/bots/awareness/bot-memory';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { trySmite } from '#core/bots/jungle/smite';
import type { JungleCampType } from '#core/jungle/camp/camps';
import { type BotScenario, botScenario, type ScenarioBotOptions } from '#core/testing/bot-scenario';
import { placeCamp } from '#core/testing/jungle-scenario';
import { laneMinion } from '#core/testing/lane-scenario';

/**
 * Smite has to come first: it is then cast from slot 4, which `smites` looks for, and its charges
 * are found at `spells[0]`.
 */
const SPELLS = ['s_smite', 's_flash'];

/** A jungler with smite next to a monster with the given health. */
function hunt(campType: JungleCampType, hp: number, options: ScenarioBotOptions = {}) {
  const match = botScenario({ spawners: true, isQuiet: true });
  const [monster] = placeCamp(match, campType);
  // An error of 0 ms removes the reaction delay, and a gank skill of 0.5 stays below the 0.55 from
  // which a last charge is saved. Merging the profile here keeps these defaults when a test sets
  // only one of its fields.
  const profile: Partial<BotDifficultyProfile> = { smiteErrorMs: 0, gankSkill: 0.5, ...options.profile };
  const bot = match.bot('blue', { role: 'jungle', spells: SPELLS, x: 2700, level: 5, ...options, profile });
  monster!.hp = hp;
  return { match, bot, monster: monster!, smite: () => smites(match, bot) };
}

function smites(match: BotScenario, bot: ReturnType<BotScenario['bot']>): boolean {
  const { tier, tactical, telemetry, allies, humanAllyIds } = match.context(bot);
  const hasActed = trySmite(match.world, bot, tier, tactical, telemetry, allies, humanAllyIds);
  expect(match.ordersOf(bot, 'Cast').some(({ slot }) => slot === 4)).toBe(hasActed);
  return hasActed;
}

// At level 5 Smite deals 600 and the limit is inclusive, hence the pair 600 and 601.
it.each<[string, boolean, JungleCampType, number, ScenarioBotOptions?]>([
  ['what it kills', true, 'wolf', 600],
  ['nothing that survives it', false, 'wolf', 601],
  ['more on level 6', true, 'wolf', 900, { level: 6 }],
  ['only within its reach', false, 'dragon', 600, { x: 2300 }],
  ['an epic monster', true, 'dragon', 600],
])('smites %s', (_, expected, campType, hp, options) => {
  expect(hunt(campType, hp, options).smite()).toBe(expected);
});

it('smites a monster that is about to kill the hero', () => {
  const { bot, monster, smite } = hunt('gromp', 1500);
  // A fifth of full health is under the rescue limit of 0.26, but the monster must also be
  // targeting the hero.
  bot.hp = 0.2 * bot.stats.maxHp;
  expect(smite()).toBe(false);
  monster.monsterData!.aggroTargetId = bot.id;
  expect(smite()).toBe(true);
});

it('does not waste a charge on the plants of the river', () => {
  const { match, bot, smite } = hunt('wolf', 601);
  match.world.spawnSpiritFruitPlant(bot.x - 200, bot.y);
  match.run(0.1);
  expect(smite()).toBe(false);
});

it('takes big minions, but early on leaves them to the player whose lane it is', () => {
  const { match, bot, smite } = hunt('wolf', 601);
  laneMinion(match, 'red', 'cannon', { x: bot.x - 200, y: bot.y }).hp = 500;
  const player = match.hero('blue', { x: bot.x - 500, y: bot.y });
  match.world.ai.trackHumanPlayer(player);
  expect(smite()).toBe(false);
  player.alive = false;
  expect(smite()).toBe(true);
});

it('reacts as late as its difficulty says, but not too late for a monster that falls fast', () => {
  const { match, bot, monster, smite } = hunt('wolf', 600);
  // Sets the delay before `trySmite` can draw its own, which would be 0 here. At 600 health the
  // smite must then wait, because the shortcut for falling monsters starts at 600 - 120 * 0.2 =
  // 576.
  heroMark(monster, '_smiteDelay_', bot.id, () => 0.2);
  expect(smite()).toBe(false);
  match.run(0.25);
  monster.hp = 600;
  expect(smite()).toBe(true);

  const late = hunt('wolf', 576);
  heroMark(late.monster, '_smiteDelay_', late.bot.id, () => 0.2);
  expect(late.smite()).toBe(true);
});

it('keeps the last charge for a dragon, unless an enemy could take the monster', () => {
  const { match, bot, smite } = hunt('wolf', 500, { profile: { gankSkill: 0.6 } });
  match.world.tick = 30 * match.world.mode.dragonFirstSpawnSec;
  match.run(0.1);
  placeCamp(match, 'dragon', { x: 5500, y: 5500 });
  bot.spells![0]!.charges = 1;
  expect(smite()).toBe(false);
  match.hero('red', { x: 3500 });
  expect(smite()).toBe(true);
});

it('flashes to a dragon that others are about to kill', () => {
  const bold = { profile: { gankSkill: 0.9, dodgeFlashProb: 0.9 } };
  // Too far for Smite alone, but near enough for Flash. The first call still fails because no
  // enemy contests the dragon.
  const { match, bot, monster, smite } = hunt('dragon', 600, { ...bold, x: 2250 });
  expect(smite()).toBe(false);
  match.hero('red', { x: 2900, y: 3300 });
  expect(smite()).toBe(true);
  expect([bot.x > 2600, monster.alive]).toEqual([true, false]);
});
