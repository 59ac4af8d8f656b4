/*
 * Plays small scenes and checks which orders and blackboard notes the commander derives from them.
 * Most cases follow the same path: place heroes with `gather`, change health, time or buffs, call
 * `decide`, then read the result. Changes only show after another `decide`, so scenes with several
 * steps call it again each time. The structure test is the exception for the most part, as it
 * calls the siege functions directly with its own values.
 */
import { describe, expect, it } from 'vitest';
import { hasSiegeWindow, pickBestSiegeTarget } from '#core/bots/command/situation/siege-targets';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { TeamScenario } from '#core/testing/team-scenario';

const MIDDLE = { x: 7435, y: 7435 };
/** Between the blue red-buff camp and the river. */
const BLUE_JUNGLE = { x: 7700, y: 3600 };

describe('a skirmish', () => {
  it('attracts healthy members nearby, and nobody after it has ended', () => {
    const team = new TeamScenario({ atSec: 200 });
    const { world } = team.match;
    team.gather([team.blue.top, team.blue.jungle, team.red.top, team.red.jungle], { x: 1500, y: 10800 });
    team.gather([team.blue.mid], { x: 2600, y: 9500 });
    // Marks the top laner as hit just now, since placing heroes next to each other deals no
    // damage.
    team.blue.top.lastHeroDamageTakenAt = world.timeSec;
    team.decide();
    expect(team.orderOf('mid').order).toBe('JOIN_SKIRMISH');
    expect(team.orderOf('bot').order).toBe('LANING');
    // Remembered to prove below that the same skirmish goes on, rather than a new one having
    // begun.
    const { startedAt } = team.map.blackboard.activeSkirmish!;

    // At 40% health the mid laner is no longer sent, although the skirmish itself continues.
    team.blue.mid.hp = 0.4 * team.blue.mid.stats.maxHp;
    team.wait(1);
    team.decide();
    expect(team.orderOf('mid').order).toBe('LANING');
    expect(team.map.blackboard.activeSkirmish!.startedAt).toBe(startedAt);
    // Seven seconds have now passed since the recorded damage, and the skirmish must be over.
    team.wait(6);
    team.decide();
    expect(team.map.blackboard.activeSkirmish).toBeNull();
  });

  it("in the team's own jungle attracts more of them, but not into a lost fight", () => {
    const team = new TeamScenario({ atSec: 200 });
    team.gather([team.blue.jungle, team.red.jungle], BLUE_JUNGLE);
    team.blue.jungle.lastHeroDamageTakenAt = team.match.world.timeSec;
    team.decide();
    expect(team.map.blackboard.activeSkirmish).toMatchObject({ isJungleInvade: true });
    // Removes the first skirmish, so that the next decision has to judge the fight afresh.
    team.map.blackboard.activeSkirmish = null;
    // Together with the red jungler this makes four red heroes against one blue jungler. The
    // damage mark is still fresh, because there is no wait in between, so the numbers must be what
    // prevents the skirmish.
    team.gather([team.red.top, team.red.mid, team.red.bot], BLUE_JUNGLE);
    team.decide();
    expect(team.map.blackboard.activeSkirmish).toBeNull();
  });
});

describe('a raid', () => {
  it('on an enemy buff needs a dead or distant jungler, and ends in time', () => {
    const team = new TeamScenario({ atSec: 200 });
    team.gather([team.blue.jungle], MIDDLE);
    team.blue.jungle.cs = 12;
    // About 1650 units from the blue jungler: alive and close, which rules out a raid until the
    // kill below.
    team.gather([team.red.jungle], { x: 8600, y: 8600 });
    team.decide();
    expect(team.map.blackboard.buffRaid).toBeNull();

    team.kill(team.red.jungle);
    team.decide();
    const raid = team.map.blackboard.buffRaid!;
    expect(raid.campId).toMatch(/^camp_(red|blue)_r$/);
    expect(team.orderOf('jungle')).toMatchObject({ order: 'INVADE_BUFF', anchor: raid.pos });

    // An expired raid must not be continued, even if its note still exists.
    team.wait(raid.expiresAt - team.match.world.timeSec);
    team.map.blackboard.buffRaid = raid;
    team.decide();
    expect(team.orderOf('jungle').order).not.toBe('INVADE_BUFF');
    expect(team.map.blackboard.buffRaid).toBeNull();
  });

  it.each([
    ['goes for a buff that no enemy wears', [], true],
    ['does not look for buffs that an enemy was seen with', ['buff_red', 'buff_blue'], false],
  ])('%s', (_, worn, isRaided) => {
    const team = new TeamScenario({ atSec: 200, fog: true });
    // Skips the laning phase, so that no epic monster has spawned that would attract the team.
    team.wait(500);
    // The match is now at 200 + 500 = 700 seconds, the same time that `applyBuff` gets below, so
    // worn buffs are fresh when the team decides.
    team.gather([team.blue.jungle], MIDDLE);
    // Puts a blue hero beside the red one, so that the team can see it, and any buffs it wears,
    // despite the fog.
    team.gather([team.red.bot, team.blue.bot], { x: 12500, y: 2500 });
    team.kill(team.red.jungle);
    for (const key of worn) applyBuff(team.red.bot, { key, sourceId: 0, now: 700, duration: 60 });
    team.decide();
    expect(team.map.blackboard.buffRaid !== null).toBe(isRaided);
  });
});

it('calls the jungler to a hurt laner who has come too far, not to one at home', () => {
  const team = new TeamScenario({ atSec: 200 });
  team.red.top.hp = 0.4 * team.red.top.stats.maxHp;
  // Moves all three heroes on each call, so both positions can be tried in one match. The first
  // must give no call, so nothing is left over to distort the second.
  const gank = (x: number, y: number) => {
    team.gather([team.red.top], { x, y });
    team.gather([team.blue.top], { x, y: y - 500 });
    team.gather([team.blue.jungle], { x: 3200, y: 8000 });
    team.decide();
    return team.map.blackboard.gankCall;
  };
  // Here the target is about 4100 units from the jungler; at the second position it is about 2200
  // and much farther down the lane.
  expect(gank(1200, 11600)).toBeNull();
  expect(gank(1050, 8300)).toMatchObject({
    callerId: team.blue.jungle.id,
    targetHeroId: team.red.top.id,
    lane: 'top',
  });
});

it('lets unseen heroes hide where an enemy comes along', () => {
  const team = new TeamScenario({ atSec: 700, fog: true });
  const bush = team.match.world.map.bushes.find(({ id }) => id === 's38_bush_03')!;
  const { x, y } = bush.center;
  team.gather([team.blue.top, team.blue.mid], { x, y });
  team.gather([team.red.top], { x: x + 1000, y });
  // The enemy starts 1000 units to the right of the bush, so a negative speed brings it closer.
  Object.assign(team.red.top, { vx: -200 });
  team.decide();
  const plan = team.map.blackboard.ambushPlan;
  // Sorting makes the order in which participants were chosen irrelevant; the expected list relies
  // on the top laner's id sorting before the mid laner's.
  expect(plan?.participants.toSorted()).toEqual([team.blue.top.id, team.blue.mid.id]);
});

it('asks for a control ward in a pit until one stands there', () => {
  const team = new TeamScenario({ at: MIDDLE });
  // A function rather than a value, because the requests must be read again after each decision.
  const wanted = () => team.map.blackboard.wardRequests.filter(({ reason }) => reason === 'pit_control_ward');
  team.decide();
  const [dragon] = wanted();
  expect(wanted()).toHaveLength(2);
  team.gather([team.blue.support], dragon!);
  // Uses the coordinates of the first request itself, so exactly that one is met and the other
  // pit's remains.
  team.match.world.placeWard(team.blue.support, 'control', dragon!.x, dragon!.y, 60);
  team.decide();
  expect(wanted()).toHaveLength(1);
});

it('chooses the best structure to attack', () => {
  const team = new TeamScenario({ atSec: 900 });
  const turret = team.structure('red', 'top', 'T1');
  const { blue, red } = team;
  const minions = team.wave('blue', 'top', { x: turret.x - 600, y: turret.y }, 2);
  team.gather([blue.top, blue.jungle, red.top, red.jungle], { x: turret.x - 900, y: turret.y });
  const enemies = [red.top, red.jungle];
  // The window needs both more attackers than defenders and enough minions: two against two fails,
  // two against one with two minions succeeds, and the same fight with one minion fails.
  expect(hasSiegeWindow(turret, [blue.top, blue.jungle], enemies, minions)).toBe(false);
  expect(hasSiegeWindow(turret, [blue.top, blue.jungle], [red.top], minions)).toBe(true);
  expect(hasSiegeWindow(turret, [blue.top, blue.jungle], [red.top], minions.slice(1))).toBe(false);

  const nexusTurret = team.structure('red', 'nexus', 'nexus');
  const other = team.structure('red', 'mid', 'T2');
  nexusTurret.selectable = true;
  const question = {
    now: 900,
    candidates: [nexusTurret, other],
    enemyNexus: undefined,
    ownMinions: [],
    tacticalMap: undefined,
    hasPioneerCarrier: false,
    downInhibitorLanes: new Set(['bot'] as const),
    enemyNexusTurrets: 2,
    aliveLead: 0,
    aliveAllies: [],
    visibleEnemies: [],
    siegeAllowed: false,
  };
  // Both candidates can now be attacked, so the choice depends on the lead. The question holds the
  // same objects, so setting this after building it still takes effect.
  other.selectable = true;
  // With equal numbers the mid turret is preferred to the one at the nexus; a lead of two living
  // heroes reverses that.
  expect(pickBestSiegeTarget(question)).toBe(other);
  expect(pickBestSiegeTarget({ ...question, aliveLead: 2 })).toBe(nexusTurret);
  expect(pickBestSiegeTarget({ ...question, candidates: [] })).toBeUndefined();
});

it.each([
  ['the nearest laner keeps the open lane of a person', ['mid'], 'mid'],
  ['a bot keeps its own open lane', [], 'top'],
] as const)('%s', (_, people, lane) => {
  const team = new TeamScenario({ atSec: 700, tier: 'novice' });
  team.gather([team.blue.bot, team.blue.support], { x: 10000, y: 1000 });
  // Without this inhibitor the middle is the open lane that somebody has to hold.
  team.kill(team.structure('blue', 'mid', 'inhibitor'));
  team.decide({ humanAllyIds: new Set(people.map((role) => team.blue[role].id)) });
  const lanes = (['top', 'bot', 'support'] as const).map(
    (role) => team.commander.getAssignment(team.blue[role].id)!.lane,
  );
  // Only the top laner's lane differs between the cases: it covers the middle for a person but
  // stays at the top when the mid laner is a bot. The bottom pair stays put in both.
  expect(lanes).toEqual([lane, 'bot', 'bot']);
});
