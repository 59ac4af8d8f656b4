import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { useLobby } from '#app/lobby/lobby-model';
import { useSelections } from '#app/shell/selections-model';
import { showFailure, showScreen } from '#app/shell/shell-model';
import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { CustomRoomMember } from '#shared/lobby/lobby-records';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/** The requests of the lobby socket that these actions make. Each rejects with words that can be shown. */
export interface PartyRequests {
  createParty(modeId: string): Promise<void>;
  setPartyLanes(lanes: SeatRole[]): Promise<void>;
  inviteToParty(roleId: string): Promise<void>;
  moveTeam(side: PlayTeam): Promise<void>;
  updateCustomMember(fields: MemberFields): Promise<void>;
}

type MemberFields = Partial<Pick<CustomRoomMember, 'heroId' | 'skinId' | 'ready'>>;

/** Shows the player's party; one who has none gets a new one for that queue. */
export async function enterPartyMode(lobby: PartyRequests, queueModeId: string): Promise<void> {
  if (useLobby.getState().party) showScreen('party');
  else await foundParty(lobby, queueModeId).catch(showFailure);
}

export async function inviteFriend(lobby: PartyRequests, roleId: string, name: string): Promise<void> {
  if (!useAccount.getState().online || !apiClient.loggedIn) {
    showToast(say('请先联网登录后再邀请好友开黑', 'Sign in online to invite friends'));
    return;
  }
  try {
    if (!useLobby.getState().party) await foundParty(lobby, 'match_5v5');
    await lobby.inviteToParty(roleId);
    showToast(say(`已向 ${name} 发送 5V5 仙阵开黑邀请`, `Invited ${name} to 5v5 party`));
  } catch (error) {
    showFailure(error, say('发送好友邀请失败', 'Invite failed'));
  }
}

/** The player's own seat in a custom room. */
export function updatePartyMember(
  lobby: PartyRequests,
  { team, ...fields }: MemberFields & { team?: PlayTeam },
): void {
  if (team) lobby.moveTeam(team).catch(showFailure);
  if (Object.values(fields).some((value) => value !== undefined))
    lobby.updateCustomMember(fields).catch(showFailure);
}

async function foundParty(lobby: PartyRequests, queueModeId: string): Promise<void> {
  await lobby.createParty(queueModeId);
  const { laneWishes } = useSelections.getState();
  if (laneWishes.length > 0) await lobby.setPartyLanes(laneWishes).catch(() => {});
  useLobby.setState({ partyChat: [] });
  showScreen('party');
}
