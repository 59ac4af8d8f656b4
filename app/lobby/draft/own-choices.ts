import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { useSelections } from '#app/shell/selections-model';
import { showFailure } from '#app/shell/shell-model';
import { chosenSpellsFor, rememberSpells } from '#app/shell/spell-choice';
import type { DraftLoadout } from '#shared/draft/draft-state';
import { getGameMode } from '#shared/matchmaking/game-modes';

/*
 * In an online draft, the server assigns the lanes and gives everybody the usual spells of their lane. It does not know
 * what the player has chosen in the lobby.
 */

/** Spares the hero chosen in the lobby from bots and bans, and gives it to a player who runs out of time. */
export function declareOwnHero(): void {
  const { draft, modeId } = useLobby.getState().onlineDraft ?? {};
  const { heroId } = useSelections.getState();
  const me = draft?.seats[draft.mySeat];
  // In a vote, a declared hero is a vote for it.
  if (!draft || !me || me.locked || me.intent || getGameMode(modeId!)?.draft === 'clone_vote') return;
  if (draft.myPickable.includes(heroId)) lobbyClient.draftIntent(heroId).catch(showFailure);
}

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
