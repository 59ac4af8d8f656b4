import { expect, it } from 'vitest';
import type { Vec2 } from '#core/model/basics';
import { TeamScenario } from '#core/testing/team-scenario';

const NEAR_DRAGON = { x: 7700, y: 3600 };
const FAR_SIDE = { x: 2600, y: 8200 };

/** A team that attacks the first dragon, because two enemies are dead. */
function atFirstDragon(junglerAt: Vec2): TeamScenario {
  const team = new TeamScenario({ atSec: 400, at: { x: 6500, y: 6500 } });
  team.kill(team.red.jungle, team.red.bot);
  team.gather([team.blue.jungle], junglerAt);
  expect(team.decide().primaryOrder).toBe('CONTEST_DRAGON');
  return team;
}

it.each([
  ['comes when it is near', NEAR_DRAGON, 'CONTEST_DRAGON'],
  ['farms on at the other end of the map', FAR_SIDE, 'LANING'],
])('to an early dragon the jungler %s', (_, at, order) => {
  expect(atFirstDragon(at).orderOf('jungle').order).toBe(order);
});

it.each([
  [NEAR_DRAGON, 'CONTEST_DRAGON'],
  [FAR_SIDE, 'LANING'],
])('a marksman leaves its lane only with the jungler (at %o: %s)', (at, order) => {
  const team = atFirstDragon(at);
  team.decide();
  expect(team.orderOf('bot').order).toBe(order);
});

it('finishes the dragon although the team changes its plan, unless an enemy approaches', () => {
  const team = atFirstDragon(NEAR_DRAGON);
  for (let i = 0; i < 120 && team.decide().primaryOrder === 'CONTEST_DRAGON'; i++) team.wait(0.5);
  expect(team.commander.plan.primaryOrder).not.toBe('CONTEST_DRAGON');
  expect(team.orderOf('jungle').order).toBe('CONTEST_DRAGON');

  team.gather([team.red.top], team.orderOf('jungle').anchor);
  team.decide();
  expect(team.orderOf('jungle').order).not.toBe('CONTEST_DRAGON');
});
