/*
 * Checks what the page tells the server in an online draft about spells and hero chosen earlier.
 * The lobby store is filled with the few draft fields that the code reads, and the client's call
 * is replaced, so the messages can be compared without a server.
 */
import { expect, test, vi } from 'vitest';
import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { useSelections } from '#app/shell/selections-model';
import type { SeatRole } from '#core/model/systems';
import { bringOwnSpells, changeLoadout, declareOwnHero } from './own-choices';

test('spells changed in one online draft are brought to the next, but not Smite', () => {
  const call = vi.spyOn(lobbyClient, 'call').mockResolvedValue();
  const sitOn = (lane: SeatRole) =>
    useLobby.setState({
      onlineDraft: { modeId: 'match_5v5', draft: { mySeat: 0, seats: [{ lane }] } } as never,
    });
  sitOn('mid');
  changeLoadout({ spells: ['s_ghost', 's_flash'] });
  // Smite is sent for this draft but not remembered, so the jungle has no spells to bring, while
  // top gets those chosen in mid.
  sitOn('jungle');
  changeLoadout({ spells: ['s_smite', 's_ghost'] });
  call.mockClear();
  bringOwnSpells();
  expect(call).not.toHaveBeenCalled();
  sitOn('top');
  bringOwnSpells();
  expect(call).toHaveBeenCalledExactlyOnceWith({
    t: 'draft.loadout',
    loadout: { spells: ['s_ghost', 's_flash'] },
  });
});

test.each([
  ['ranked_5v5', {}, ['lyra'], true],
  ['ranked_5v5', { intent: 'vagner' }, ['lyra'], false],
  ['match_5v5', { locked: true }, ['lyra'], false],
  ['aram_5v5', {}, ['vagner'], false],
  ['clone_5v5', {}, ['lyra'], false],
])('the hero chosen in the lobby is declared in %s by %j of %j: %s', (modeId, me, myPickable, isDeclared) => {
  // Calls from the rows before must not count for this one.
  const call = vi.spyOn(lobbyClient, 'call').mockClear().mockResolvedValue();
  useSelections.setState({ heroId: 'lyra' });
  useLobby.setState({ onlineDraft: { modeId, draft: { mySeat: 0, seats: [me], myPickable } } as never });
  declareOwnHero();
  expect(call.mock.calls).toEqual(isDeclared ? [[{ t: 'draft.intent', heroId: 'lyra' }]] : []);
});
