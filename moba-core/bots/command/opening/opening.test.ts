/*
 * Runs whole team decisions in a simulated match and checks the opening through the plan, the
 * members' anchors and the blackboard. The opening helper builds a scenario at a given second,
 * with a chosen plan forced onto the commander. Tests then compare destinations as text, or change
 * the scenario and decide again to see how the plan reacts.
 */
import { describe, expect, it } from 'vitest';
import type { OpeningPlan } from '#core/bots/command/team-plan';
import { TeamScenario } from '#core/testing/team-scenario';

/**
 * Decides twice: the first decision creates the opening plan, which is then overwritten in part,
 * and the second acts on the result. Without the first there would be no plan to assign to, and
 * Object.assign would throw.
 */
function opening(atSec: number, plan: Partial<OpeningPlan> = {}, options = {}): TeamScenario {
  const team = new TeamScenario({ atSec, ...options });
  team.decide();
  Object.assign(team.commander.openingPlan!, plan);
  team.decide();
  return team;
}

/** The destinations of the five members, in hundreds of units. */
function placesOf(team: TeamScenario): string {
  // An anchor at 9849, 4600 becomes "98/46". Anchors that round to the same hundreds look equal,
  // so the test for different places also demands some distance between members.
  return [...team.commander.plan.memberAssignments.values()]
    .map(({ anchor }) => `${Math.round(anchor.x / 100)}/${Math.round(anchor.y / 100)}`)
    .join(' ');
}

const VARIANTS = [
  ['lv1_invade', 'early_pincer'],
  ['lv1_invade', 'late_invade'],
  ['lv1_lane_prio', 'top_brush_cheese'],
  ['lv1_lane_prio', 'bot_brush_cheese'],
  ['lv1_guard', 'standard_fan'],
  ['lv1_guard', 'river_wall'],
  ['lv1_guard', 'strongside_tilt'],
  ['lv1_guard', 'raptor_track'],
] as const;

it('differs from match to match, and not within one', () => {
  const teams = [1, 2, 3, 4, 5].map((seed) => opening(30, {}, { seed }));
  expect(new Set(teams.map(placesOf)).size).toBe(5);
  expect(new Set(teams.map(({ commander }) => commander.openingPlan!.variant)).size).toBeGreaterThan(1);
  // Seed 3 is the third entry of the list, hence index 2. A fresh scenario with that seed must
  // repeat its destinations.
  expect(placesOf(opening(30, {}, { seed: 3 }))).toBe(placesOf(teams[2]!));
});

it.each(VARIANTS)('%s %s puts everybody on walkable ground, all in different places', (kind, variant) => {
  const { navGrid } = new TeamScenario().match.world;
  for (const atSec of [24, 35, 45, 60, 80, 94]) {
    const team = opening(atSec, { kind, variant });
    const places = placesOf(team).split(' ');
    expect(new Set(places).size, `${atSec} s: ${places}`).toBe(5);
    for (const { anchor } of team.commander.plan.memberAssignments.values()) {
      expect(navGrid.isWalkable(anchor.x, anchor.y, 'blue')).toBe(true);
    }
  }
});

it('sends everybody to a lane or camp of their own before the waves meet', () => {
  const team = opening(95);
  for (const lane of ['top', 'mid', 'bot'] as const)
    expect(team.orderOf(lane)).toMatchObject({ order: 'LANING', lane });
  // The support has no lane of its own and shares the bottom one.
  expect(team.orderOf('support').lane).toBe('bot');
});

describe('an invasion', () => {
  const invade = { kind: 'lv1_invade', variant: 'late_invade', focusSide: 'bot' } as const;

  it('goes to the enemy buff and asks for a ward there, once', () => {
    const team = opening(40, invade);
    const buff = team.match.world.map.camps.find(({ id }) => id === 'camp_blue_r')!.pos;
    const { anchor } = team.orderOf('jungle');
    expect(Math.hypot(anchor.x - buff.x, anchor.y - buff.y)).toBeLessThan(2600);
    // One more decision with the same plan, which must not add a second ward request.
    team.decide();
    const { wardRequests } = team.map.blackboard;
    expect(wardRequests.filter(({ reason }) => reason === 'lv1_invade_ward')).toHaveLength(1);
    expect(wardRequests[0]!.reason).toBe('lv1_invade_ward');
  });

  it('is cancelled for good if the team is injured', () => {
    const team = opening(40, invade);
    const invaded = placesOf(team);
    for (const hero of Object.values(team.blue)) hero.hp = hero.stats.maxHp * 0.5;
    team.decide();
    expect(team.commander.openingPlan!.invadeAborted).toBe(true);
    // Full health again: the injury is gone, so only the remembered cancellation can keep the team
    // from returning to the invasion's destinations.
    for (const hero of Object.values(team.blue)) hero.hp = hero.stats.maxHp;
    team.decide();
    expect(placesOf(team)).not.toBe(invaded);
  });
});

it('starts at the other buff when enemies wait at the first', () => {
  const team = opening(50, {
    kind: 'lv1_guard',
    variant: 'standard_fan',
    jgStartSide: 'top',
    jgStartBuff: 'blue',
  });
  // Three enemies are placed together before the next decision, which must change both the side
  // and the buff of the forced plan.
  team.gather([team.red.top, team.red.jungle, team.red.mid], { x: 4300, y: 7900 });
  team.decide();
  expect(team.commander.openingPlan).toMatchObject({ jgStartSide: 'bot', jgStartBuff: 'red' });
  expect(team.map.blackboard.jgStartBuff).toBe('red');
});
