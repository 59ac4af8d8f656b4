/*
 * Checks who may queue together, who would be kept waiting and which lanes stay chosen, by passing
 * bare members to the rules and comparing the answers. Two of the three rules also read the shared
 * `useLobby` store, which the tests fill with `setState`. After each test only the timers are
 * reset, so a clock offset or a closed line lasts into the tests that follow.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { useLobby } from '#app/shell/lobby-model';
import { DAY_MS } from '#shared/economy/economy-day';
import type { CustomRoomView, PartyMember, PartyState, QueueStatus } from '#shared/lobby/lobby-records';
import { keepsMatesWaiting, partyRefusal, toggleLane } from './party-rules';

afterEach(() => vi.useRealTimers());

const member = (tierIndex: number | null, level = 15) =>
  ({ name: '甲', level, rank: tierIndex === null ? null : { tierIndex } }) as PartyMember;

// [7, 2] passes despite a gap of 5, because the rule for parties of two returns before the gap is
// measured. [9] passes because a single player is let through before the realms are compared.
test.each([
  [[3, 3, 3, 3], '禁止 4 人'],
  [[3, 3, 3, 3, 4], undefined],
  [[null, 4], '跨度'],
  [[7, 2], undefined],
  [[7, 7, 7], '双排'],
  [[8, 8], '严格单排'],
  [[9], undefined],
])('a ranked party of the realms %j', (tiers, words) => {
  const members = tiers.map((tier) => member(tier));
  expect(partyRefusal({ modeId: 'ranked_5v5', members })).toEqual(words && expect.stringContaining(words));
});

test('the level is checked first, and only ranked queues mind the realms', () => {
  const members = [member(9, 14), member(0)];
  expect(partyRefusal({ modeId: 'ranked_5v5', members })).toBe('需 Lv.15 解锁：甲(Lv.14) 等级不足');
  expect(partyRefusal({ modeId: 'match_5v5', members })).toBeUndefined();
  const unknown = { ...member(0), level: undefined };
  expect(partyRefusal({ modeId: 'ranked_5v5', members: [unknown] })).toContain('甲(Lv.?)');
});

test('a mode that is closed today says when it opens', () => {
  // This is a Monday in Beijing, and the offset of four days below makes it a Friday.
  vi.setSystemTime('2026-12-28T12:00+08:00');
  const refusal = () => partyRefusal({ modeId: 'doom_5v5', members: [member(3)] });
  expect(refusal()).toBe('该模式仅在周五、周六、周日开放（北京时间）');
  // The clock of the device may be wrong.
  useLobby.setState({ dateOffsetMs: 4 * DAY_MS });
  expect(refusal()).toBeUndefined();
});

test('without a line, nobody waits for a member who was last heard to be in a match', () => {
  const members = [{ ...member(3), status: 'in_match' } as PartyMember];
  const refusal = () => partyRefusal({ modeId: 'match_5v5', members });
  expect(refusal()).toBe('甲 仍在对局中');
  useLobby.setState({ line: 'closed' });
  expect(refusal()).toBeUndefined();
});

test('a match against bots keeps mates waiting, a duel too', () => {
  const me = { ...member(3), roleId: useLobby.getState().roleId };
  const waitsWith = (...mates: PartyMember[]) => {
    useLobby.setState({ line: 'connected', party: { members: [me, ...mates] } as PartyState });
    return ['classic_5v5', 'aram', 'classic_1v1', 'training'].filter(keepsMatesWaiting);
  };
  expect(waitsWith(member(3))).toEqual(['classic_5v5', 'aram', 'classic_1v1']);
  // Without mates, `every` holds for the empty list, so nobody is kept waiting. A mate in a match
  // counts as absent.
  expect([...waitsWith(), ...waitsWith({ ...member(3), status: 'in_match' })]).toEqual([]);
  useLobby.setState({ queue: {} as QueueStatus });
  expect(waitsWith(member(3))).toEqual([]);
});

test('in a custom room, any match against bots keeps those waiting who are there', () => {
  const { roleId } = useLobby.getState();
  // An `away` left undefined counts as present, which the last check relies on.
  const room = (away?: boolean) => ({ members: [{ playerId: roleId }, { playerId: '2', away }] });
  const waitsIn = (customRoom: object) => {
    useLobby.setState({ party: null, queue: null, customRoom: customRoom as CustomRoomView });
    return ['classic_5v5', 'classic_1v1', 'training'].filter(keepsMatesWaiting);
  };
  expect(waitsIn(room(false))).toEqual(['classic_5v5', 'classic_1v1']);
  expect(waitsIn(room(true))).toEqual([]);
  expect(waitsIn(room()), 'an older server').toHaveLength(2);
});

test('a third lane replaces the one chosen first', () => {
  // Only the last lane held is kept, so 'mid' gives way to 'bot'.
  expect(toggleLane(['mid', 'top'], 'bot')).toEqual(['top', 'bot']);
  expect(toggleLane(['mid', 'top'], 'mid')).toEqual(['top']);
});
