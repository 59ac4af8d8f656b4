/*
 * Tests duels through the messages that players receive. The fight helper sets up an area with two
 * visitors, lets one challenge the other and collects every push in one list, whose latest duel
 * message the tests read. Time is faked, so the limits on absence and strikes can be passed
 * without waiting. Unless a test asks for an even duel, the second player starts at 900 of 1000
 * health.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DuelNews, WorldPush } from '#adventure/visit/world-messages';
import { Area } from './area';
import { Duels } from './duels';
import { Visitor } from './visitor';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A duel in which the second player has lost some health. */
function fight({ isEven = false } = {}) {
  const area = new Area('taoyuan', 1, { report() {}, rewardKill() {} });
  // Shared by all players and by the reports, so the last entry is the latest news, whoever it was
  // for.
  const heard: WorldPush[] = [];
  const duels = new Duels({ report: (_accountId, push) => void heard.push(push) });
  const enter = (name: string, moves = 1) => {
    const send = (push: WorldPush) => void heard.push(push);
    const clock = { now: () => Date.now(), steady: () => performance.now() };
    const identity = { accountId: name, roleId: name, name, ...clock, send, end() {} };
    const visitor = new Visitor(identity, area, { heroId: 'lyra', level: 5 });
    area.enter(visitor);
    // Lets the same helper serve for a first arrival and for a return, where the new visitor takes
    // the old one's side.
    duels.resume(visitor);
    visitor.moves = moves;
    return visitor;
  };
  const leave = (visitor: Visitor, mayReturn: boolean) => {
    // Has to come first. The duel checks presence in the area, and would otherwise take the
    // leaving player for present.
    area.leave(visitor, 0);
    duels.leave(visitor, { mayReturn });
  };
  const [a, b] = [enter('a'), enter('b')];
  const last = () => (heard.findLast(({ t }) => t.startsWith('world_duel')) as DuelNews | undefined)!.duel;
  duels.challenge(a, { targetId: 'b', isUnwanted: false });
  const { duelId } = last();
  duels.respond(b, { duelId, accept: true });
  const strikeB = () => duels.strike(a, { duelId, damage: 100 });
  if (!isEven) strikeB();
  return { a, b, duels, enter, leave, last, strikeB };
}

test('who has lost the connection never wins, and only loses if he was behind and stays away', () => {
  const travelled = fight();
  travelled.leave(travelled.b, true);
  // This would make the rival the winner, but he is no longer in the area, so nobody wins.
  travelled.leave(travelled.a, false);
  expect(travelled.last()).toMatchObject({ status: 'ended', winnerId: undefined });

  for (const [isEven, winnerId] of [
    [true, undefined],
    [false, 'a'],
  ] as const) {
    const { a, b, enter, leave, last } = fight({ isEven });
    leave(b, true);
    // Both absences now run. The return of the first player puts a new visitor on his side, which
    // makes his own timer harmless.
    leave(a, true);
    enter('a');
    vi.advanceTimersByTime(29_000);
    expect(last().status).toBe('active');
    // Passes the 30 seconds. The absent player loses at 900 to 1000, while at equal health nobody
    // wins.
    vi.advanceTimersByTime(2000);
    expect(last()).toMatchObject({ status: 'ended', winnerId });
  }
});

test('who returns to a duel is not struck while the region is loading, unless that never ends', () => {
  // Arrival shows either in a first move or, for a player who never moves, in enough simulated
  // time.
  for (const arrive of [
    (back: Visitor) => back.moves++,
    (back: Visitor) => {
      back.state.simTimeSec = 61;
    },
  ]) {
    const { b, enter, leave, last, strikeB } = fight();
    leave(b, true);
    const back = enter('b', 0);
    // Has no effect, so the 900 below still comes from the blow struck in the helper.
    strikeB();
    expect(last().hpByPlayer).toMatchObject({ b: 900 });
    arrive(back);
    strikeB();
    expect(last().hpByPlayer).toMatchObject({ b: 800 });
  }
});

test('a roll or a stasis protects from blows, but not a co-op realm, or the duel would never end', () => {
  const { b, last, strikeB } = fight();
  b.state.player.invulnTimer = 0.4;
  strikeB();
  expect(last().hpByPlayer).toMatchObject({ b: 900 });
  b.state.simTimeSec = 9;
  b.shelter();
  // Lands because a strike ignores untouchability while the rival is sheltered.
  strikeB();
  expect(last().hpByPlayer).toMatchObject({ b: 800 });
});

test('nobody can hold the other player in stuns for good, whatever his device reports', () => {
  const { a, duels, last } = fight();
  const stunOf = (stunSec: number) => {
    vi.advanceTimersByTime(200);
    duels.strike(a, { duelId: last().duelId, damage: 1, stunSec });
    return last().stunSec!;
  };
  // A stun that exceeds what is left of the allowance is dropped, not shortened, and a negative
  // one counts as none.
  expect([stunOf(1), stunOf(0.1), stunOf(99), stunOf(-1)]).toEqual([0.6, 0.4, 0, 0]);
  let heldSec = 0;
  // The 100 stuns are spread over 20 seconds. At 0.4 seconds each, they would add up to 40 without
  // the allowance.
  for (let count = 0; count < 100; count++) heldSec += stunOf(0.1);
  expect(heldSec).toBeLessThan(15);
});

test("blows still count after the server's clock was set back", () => {
  const { last, strikeB } = fight();
  // As many as one may strike at once.
  for (let blow = 2; blow <= 3; blow++) strikeB();
  // Only moves the wall clock. Strikes are limited by the steady one, which goes on and allows the
  // fourth blow: 1000 - 4 × 100 = 600.
  vi.setSystemTime(Date.now() - 3_600_000);
  vi.advanceTimersByTime(1000);
  strikeB();
  expect(last().hpByPlayer).toMatchObject({ b: 600 });
});

test('a challenge stands beside those of others, and is withdrawn by its author, who cannot take it up himself', () => {
  const { a, duels, leave, enter, b, last } = fight();
  // Ends the helper's duel, as nobody can challenge while fighting.
  leave(b, false);
  enter('b');
  duels.challenge(a, { targetId: 'b', isUnwanted: false });
  const { duelId } = last();
  duels.respond(a, { duelId, accept: true });
  expect(last().status).toBe('pending');
  duels.challenge(enter('c'), { targetId: 'b', isUnwanted: false });
  expect(last()).toMatchObject({ challengerId: 'c', status: 'pending' });
  // The author isn't told of his own withdrawal, so the message read below is the one to his
  // target.
  duels.respond(a, { duelId, accept: false });
  expect(last()).toMatchObject({ duelId, status: 'ended' });
});

test('whoever has challenged a friend can still be challenged, and never reads that his own withdrawal was a refusal', () => {
  const { a, duels, leave, enter, b, last } = fight();
  leave(b, false);
  const [, c] = ['b', 'c', 'd'].map((name) => enter(name));
  // Set up after the first duel, so only messages from here on are counted.
  const told = vi.spyOn(a.identity, 'send');
  // The second challenge withdraws the first without a word to the challenger, which leaves just
  // two acknowledgements.
  for (const targetId of ['b', 'd']) duels.challenge(a, { targetId, isUnwanted: false });
  duels.challenge(c!, { targetId: 'a', isUnwanted: false });
  const { duelId } = last();
  // Ignored, since a duel between these two is already open. The challenge to the fourth player
  // therefore stands until the next line withdraws it.
  duels.challenge(a, { targetId: 'c', isUnwanted: false });
  duels.respond(a, { duelId, accept: true });
  expect(last()).toMatchObject({ duelId, status: 'active' });
  expect(told.mock.calls.map(([{ t }]) => t.slice('world_duel_'.length))).toEqual([
    'ack',
    'ack',
    'invite',
    'started',
  ]);
});
