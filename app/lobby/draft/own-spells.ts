import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { showFailure } from '#app/shell/shell-model';
import { chosenSpellsFor, rememberSpells } from '#app/shell/spell-choice';
import type { DraftLoadout } from '#shared/draft/draft-state';

/* In an online draft, the server assigns the lanes and gives everybody the usual spells of their lane. */

/** Replaces the usual spells with those that the player has chosen before. */
export function bringOwnSpells(): void {
  const { draft, modeId } = useLobby.getState().onlineDraft ?? {};
  const spells = draft && chosenSpellsFor(modeId!, draft.seats[draft.mySeat]!.lane);
  if (spells) send({ spells });
}

/** Spells that the player changes are kept for the next match, except for Smite, which came with the jungle. */
export function changeLoadout(loadout: DraftLoadout): void {
  const { draft, modeId } = useLobby.getState().onlineDraft ?? {};
  const { spells } = loadout;
  if (draft && spells && !spells.includes('s_smite'))
    rememberSpells(modeId!, draft.seats[draft.mySeat]!.lane ?? 'mid', [...spells]);
  send(loadout);
}

function send(loadout: DraftLoadout): void {
  lobbyClient.draftLoadout(loadout).catch(showFailure);
}
