/*
 * Plays single bot turns around a dragon and checks which unit is attacked or where the hero goes.
 * atDragon sets up the bots, the monster and their orders, and attacks runs one turn and reads the
 * last attack order. The cases cover waiting for the team, helping an ally, zoning, retreating and
 * a post far from the monster.
 */
import { expect, it } from 'vitest';
import type { MemberAssignment } from '#core/bots/command/team-plan';
import { dist } from '#core/kernel/geometry';
import type { Unit } from '#core/model/unit';
import { type BotScenario, botScenario } from '#core/testing/bot-scenario';
import { placeCamp } from '#core/testing/jungle-scenario';

const PIT = { x: 3000, y: 3000 };

/** Three blue bots around a dragon that their team wants. They decide only when the test asks them to. */
function atDragon(levels: number[], assignment: Partial<MemberAssignment> = {}) {
  const match = botScenario({ spawners: true, isQuiet: true });
  match.world.minions.paused = true;
  const bots = levels.map((level, index) =>
    match.bot('blue', { x: 2500, y: 2700 + 200 * index, tier: 'hard', level, set: { skillPoints: 0 } }),
  );
  const [dragon] = placeCamp(match, 'dragon', PIT);
  for (const bot of bots) match.assign(bot, { order: 'CONTEST_DRAGON', anchor: PIT, ...assignment });
  // Comes after the monster and the bots are placed, so that the map is updated with them present.
  match.world.ai.tacticalMaps.blue.update(match.world, []);
  return { match, bots, dragon: dragon! };
}

/**
 * Runs a turn as a side effect, so each call lets the bot act once more. Undefined means that no
 * attack was ordered.
 */
function attacks(match: BotScenario, bot: Unit): number | undefined {
  match.turn(bot);
  return match.ordersOf(bot, 'AttackUnit').at(-1)?.targetId;
}

it('is not begun before enough have come', () => {
  const alone = atDragon([3, 3]);
  // Far outside the gathering radius of 1250, so only one of the two needed heroes counts. Level 3
  // is too low to begin alone in any role.
  alone.match.world.setUnitPosition(alone.bots[1]!.id, 500, 500);
  expect(attacks(alone.match, alone.bots[0]!)).toBeUndefined();
  expect(alone.match.intent(alone.bots[0]!)).toBe('OBJECTIVE_CONTEST');

  const { match, bots, dragon } = atDragon([14, 14, 14]);
  expect(bots.map((bot) => attacks(match, bot))).toEqual(bots.map(() => dragon.id));
});

it('is left to help allies who are attacked on their way to it', () => {
  const { match, bots } = atDragon([3, 3]);
  const [waiting, late] = bots;
  match.world.setUnitPosition(late!.id, 1500, 2700);
  // 1100 from the waiting bot: too far for its own contact radius of 750, but within the 1500 for
  // helping an ally.
  const attacker = match.hero('red', { x: 1400, y: 2700 });
  expect(attacks(match, waiting!)).toBeUndefined();
  late!.lastHeroDamageTakenAt = match.world.timeSec;
  expect(attacks(match, waiting!)).toBe(attacker.id);
});

it('is protected from enemies by whoever has that task', () => {
  const { match, bots, dragon } = atDragon([14, 14, 14], { isZoner: true });
  const [zoner] = bots;
  expect(attacks(match, zoner!)).toBeUndefined();
  // About 860 from the zoner, which engages within 1150.
  const intruder = match.hero('red', { x: 3200, y: 2200 });
  expect(attacks(match, zoner!)).toBe(intruder.id);
  expect(dragon.hp).toBe(dragon.stats.maxHp);
});

it('is left when the team retreats', () => {
  const { match, bots } = atDragon([14, 14, 14]);
  const [bot] = bots;
  const commander = match.world.ai.commanders.blue;
  commander.plan = { ...commander.plan, bossPullOff: true };
  match.turn(bot!);
  const goal = match.ordersOf(bot!, 'Move').at(-1)!;
  expect(dist(goal.x, goal.y, PIT.x, PIT.y)).toBeCloseTo(1150, 0);
});

it('is also attacked by whoever has his place at the other end of the pit', () => {
  const match = botScenario({ map: 'real', spawners: true, isQuiet: true });
  const anchor = { x: 9728, y: 4844 };
  const bot = match.bot('blue', { ...anchor, tier: 'hard', level: 14, set: { skillPoints: 0 } });
  match.bot('blue', { x: 10150, y: 4100, tier: 'hard' });
  // About 989 from the anchor, so a search of 920 around the anchor would miss it. It is found
  // because the search starts at the centre of the pit.
  const [dragon] = placeCamp(match, 'dragon', { x: 10241, y: 3998 });
  match.assign(bot, { order: 'CONTEST_DRAGON', anchor });
  match.world.ai.tacticalMaps.blue.update(match.world, []);
  expect(attacks(match, bot)).toBe(dragon!.id);
});
