/*
 * Follows the player's spells through three drafts in mid, jungle and top, with the client's call
 * replaced so that the messages can be compared.
 */
import { expect, test, vi } from 'vitest';
import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import type { SeatRole } from '#core/model/systems';
import { bringOwnSpells, changeLoadout } from './own-spells';

test('spells changed in one online draft are brought to the next, but not Smite', () => {
  const call = vi.spyOn(lobbyClient, 'call').mockResolvedValue();
  const sitOn = (lane: SeatRole) =>
    useLobby.setState({
      onlineDraft: { modeId: 'match_5v5', draft: { mySeat: 0, seats: [{ lane }] } } as never,
    });
  sitOn('mid');
  changeLoadout({ spells: ['s_ghost', 's_flash'] });
  sitOn('jungle');
  changeLoadout({ spells: ['s_smite', 's_ghost'] });
  // Forgets the two messages that the changes themselves have sent, so only those of
  // bringOwnSpells are counted.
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
