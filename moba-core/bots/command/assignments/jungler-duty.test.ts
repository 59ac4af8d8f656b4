/*
 * Checks when a jungler bot and the bottom pair answer the call to an early dragon. Each case
 * builds its scene through `atFirstDragon`, which also confirms that the team really has the
 * dragon order, and then compares the members' own orders with that team order.
 */
import { expect, it } from 'vitest';
import type { Vec2 } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import { TeamScenario } from '#core/testing/team-scenario';

const NEAR_DRAGON = { x: 7700, y: 3600 };
const FAR_SIDE = { x: 2600, y: 8200 };
const DRAGON_PIT = { x: 9780, y: 4220 };
const CAMP_BESIDE_PIT = { x: 9920, y: 2380 };

/** A team that attacks the first dragon, because two enemies are dead. */
function atFirstDragon(junglerAt: Vec2, person?: SeatRole): TeamScenario {
  const team = new TeamScenario({ atSec: 400, at: { x: 6500, y: 6500 } });
  team.kill(team.red.jungle, team.red.bot);
  team.gather([team.blue.jungle], junglerAt);
  // Without a person, the `Set` constructor receives undefined and yields an empty set, so
  // everyone is a bot.
  const humanAllyIds = new Set(person && [team.blue[person].id]);
  // Makes sure that LANING in a later check is a member's own refusal, not a team without a dragon
  // order.
  expect(team.decide({ humanAllyIds }).primaryOrder).toBe('CONTEST_DRAGON');
  return team;
}

it.each([
  ['comes when it is near', NEAR_DRAGON, 'CONTEST_DRAGON'],
  ['farms on at the other end of the map', FAR_SIDE, 'LANING'],
])('to an early dragon the jungler %s', (_, at, order) => {
  expect(atFirstDragon(at).orderOf('jungle').order).toBe(order);
});

it.each([
  ['a bot nearby', NEAR_DRAGON, undefined, 'CONTEST_DRAGON'],
  ['a bot far away', FAR_SIDE, undefined, 'LANING'],
  ['a bot far away, beside a person', FAR_SIDE, 'bot', 'LANING'],
  ['a person at the pit', DRAGON_PIT, 'jungle', 'CONTEST_DRAGON'],
  ['a person at a camp beside it', CAMP_BESIDE_PIT, 'jungle', 'LANING'],
] as const)('the bottom players leave their lane only with the jungler (%s)', (_, at, person, order) => {
  const team = atFirstDragon(at, person);
  expect([team.orderOf('bot').order, team.orderOf('support').order]).toEqual([order, order]);
});

it('finishes the dragon although the team changes its plan, unless an enemy approaches', () => {
  const team = atFirstDragon(NEAR_DRAGON);
  // Waits at most 120 × 0.5 = 60 seconds for a new plan; the next check fails if none came.
  for (let i = 0; i < 120 && team.decide().primaryOrder === 'CONTEST_DRAGON'; i++) team.wait(0.5);
  expect(team.commander.plan.primaryOrder).not.toBe('CONTEST_DRAGON');
  expect(team.orderOf('jungle').order).toBe('CONTEST_DRAGON');

  // `keepToMonster` demands zero enemies at the pit, so one arrival ends the kept order.
  team.gather([team.red.top], team.orderOf('jungle').anchor);
  team.decide();
  expect(team.orderOf('jungle').order).not.toBe('CONTEST_DRAGON');
});
