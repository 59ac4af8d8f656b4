/*
 * Drives LookaheadBeatCollector through small worlds built with the scenario helper and checks the
 * beats that come back. Units are placed or given their state first, then ingestTick receives the
 * world with hand-made events, and the expectations read just the fields in question. Outside the
 * first test a new collector serves each call, so its first tick gives a beat without waiting for
 * the quiet interval.
 */
import { expect, test } from 'vitest';
import { LookaheadBeatCollector } from '#battle/host/lookahead-collector';
import type { MatchEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import { scenario } from '#core/testing/scenario';

test('there is one report per second, an immediate one for new events, and one for the end', () => {
  const match = scenario();
  const { id: unitId } = match.hero('blue');
  const collector = new LookaheadBeatCollector();
  const next = (...events: MatchEvent[]) => {
    match.ticks(1);
    return collector.ingestTick(match.world, events)?.events.map(({ kind }) => kind);
  };
  // The first tick gives a beat even without events, as no beat came before it; the second follows
  // within the same second and gives none.
  expect([next(), next()]).toEqual([[], undefined]);
  expect(next({ type: 'LevelUp', tick: 0, timeSec: 0, unitId, level: 6 })).toEqual(['level_6']);
  // The winner stays set during both ticks, yet the end is told once.
  match.world.winner = 'blue';
  expect([next(), next()]).toEqual([['match_over'], undefined]);
});

test.each(['duel_first_blood', 'royale_last_team'])(
  '%s is won where a winner stands, not at the nexus',
  (reason) => {
    const match = scenario();
    // The dead hero is created first, so taking simply the first hero of the team would give the
    // wrong place.
    match.hero('red', { set: { alive: false } });
    const { x, y } = match.hero('red', { x: 5000, y: 6000 });
    match.world.declareWinner('red', reason);
    const beat = new LookaheadBeatCollector().ingestTick(match.world, []);
    expect(beat?.events).toMatchObject([{ kind: 'match_over', x, y, detail: '红方拿下整局胜利！' }]);
  },
);

test.each([
  [1, [false]],
  [2, [false, true]],
])('kills of all %d heroes of a team at once are an ace: %s', (teamSize, isAce) => {
  const match = scenario();
  const { id: killerId } = match.hero('blue');
  // The victims are dead before the kills are ingested. With two of them the ace still belongs to
  // the last kill alone.
  const kills = Array.from({ length: teamSize }, () => {
    const { id: victimId } = match.hero('red', { set: { alive: false } });
    return { type: 'Kill', killerId, victimId, assisterIds: [] } as unknown as MatchEvent;
  });
  const beat = new LookaheadBeatCollector().ingestTick(match.world, kills);
  expect(beat?.events.map((event) => event.isAce)).toEqual(isAce);
});

test('a lane belongs to whoever has pushed three minions or more across it', () => {
  const match = scenario();
  const minionData = { lane: 'top' } as Unit['minionData'];
  // Each round adds one minion to the same world: one and two leave the lane even, the third gives
  // it to red.
  const lanes = [1, 2, 3].map(() => {
    match.place('minion', 'red', { x: 1000, y: 4000, set: { minionData } });
    return new LookaheadBeatCollector().ingestTick(match.world, [])?.lanePrio;
  });
  const even = { top: 'even', mid: 'even', bot: 'even' };
  expect(lanes).toEqual([even, even, { ...even, top: 'red' }]);
});

test('the fall of an inhibitor is reported like that of a turret', () => {
  const { world } = scenario({ map: 'real', structures: true });
  const { id: inhibitorId, x, y } = world.units.find(({ kind }) => kind === 'inhibitor')!;
  const fall = { type: 'InhibitorDestroy', inhibitorId } as MatchEvent;
  const beat = new LookaheadBeatCollector().ingestTick(world, [fall]);
  expect(beat?.events).toMatchObject([{ kind: 'tower_destroy', x, y, detail: '红方推倒蓝方上路高地水晶' }]);
});
