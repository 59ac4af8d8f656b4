import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { gameModeLabel } from '#app/lobby/party/lobby-labels';
import { presenceStatusInfo } from '#app/lobby/party/presence';
import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { canDraw3d } from '#app/shell/picture-quality';
import { useSelections } from '#app/shell/selections-model';
import { closePanel, openPanel, showFailure, showScreen } from '#app/shell/shell-model';
import { isNativeBattleAvailable } from '#battle/native-bridge';
import { PICTURE_TROUBLES } from '#client/render/picture-troubles';
import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import type { CustomMemberFields } from '#shared/lobby/lobby-messages';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/**
 * Opens the party for this queue. A leader switches the existing party to it, and others are told why it
 * plays another mode; players without a party get a new one.
 */
export async function enterPartyMode(queueModeId: string): Promise<void> {
  const { party } = useLobby.getState();
  if (!party) return isInRoom() ? undefined : foundParty(queueModeId).catch(showFailure);
  showScreen('party');
  if (party.modeId !== queueModeId) await lobbyClient.setPartyMode(queueModeId).catch(showFailure);
}

/** Goes back to the player's party, whatever it plays, or founds one for this mode. */
export function openParty(queueModeId = 'match_5v5'): Promise<void> {
  return enterPartyMode(useLobby.getState().party?.modeId ?? queueModeId);
}

export function joinPartyByCode(code: string): Promise<void> {
  return lobbyClient.joinPartyByCode(code).then(settleIn).catch(showFailure);
}

/** Returns whether the player is in the party now. */
export async function acceptPartyInvite(partyId: string): Promise<boolean> {
  try {
    await lobbyClient.acceptPartyInvite(partyId);
  } catch (error) {
    showFailure(error);
    return false;
  }
  closePanel();
  await settleIn();
  return true;
}

/** Keeps the lanes that the player prefers, and tells them to their party. */
export function wishForLanes(laneWishes: SeatRole[]): void {
  useSelections.setState({ laneWishes });
  if (useLobby.getState().party) lobbyClient.setPartyLanes(laneWishes).catch(showFailure);
}

/** Friends who are in a match are asked for the next one instead. */
export async function inviteFriend(roleId: string, name: string): Promise<void> {
  if (!useAccount.getState().online || !apiClient.loggedIn) {
    showToast(say('请先联网登录后再邀请好友开黑', 'Sign in online to invite friends'));
    return;
  }
  const { party } = useLobby.getState();
  if (party?.members.some((member) => member.roleId === roleId)) {
    showToast(say(`${name} 已在你的队伍中`, `${name} is already in your party`));
    return;
  }
  const friend = useAccount.getState().friends.find((known) => known.roleId === roleId);
  const { canInvite, canReserve } = presenceStatusInfo(friend?.status ?? 'online');
  if (canReserve) return reserveFriend(roleId, name);
  if (!canInvite) {
    showToast(say(`${name} 当前不在线`, `${name} isn't online`));
    return;
  }
  if (isInRoom()) return;
  try {
    if (!party) await foundParty('match_5v5');
    await lobbyClient.inviteToParty(roleId);
    const mode = gameModeLabel(party?.modeId);
    showToast(
      !party || party.modeId === 'match_5v5'
        ? say(`已向 ${name} 发送 5V5 仙阵开黑邀请`, `Invited ${name} to 5v5 party`)
        : say(`已向 ${name} 发送「${mode}」开黑邀请`, `Invited ${name} to your party: ${mode}`),
    );
  } catch (error) {
    showFailure(error, say('发送好友邀请失败', 'Invite failed'));
  }
}

export function reserveFriend(roleId: string, name: string): Promise<void> {
  return lobbyClient
    .reserveFriend(roleId, useLobby.getState().party?.modeId)
    .then(
      () => showToast(say(`已预约 ${name}，对局结束后提醒`, `${name} will be asked after the match`)),
      showFailure,
    );
}

/**
 * Warns players whose device can't show a match: whoever joined one would lose it, for the whole team. Returns
 * whether it did.
 */
export function warnIfBlind(): boolean {
  if (isNativeBattleAvailable() || canDraw3d()) return false;
  showToast(say(...PICTURE_TROUBLES.no_webgl.advice));
  return true;
}

/** Changes the player's own seat in a custom room. */
export function updatePartyMember({ team, ...fields }: CustomMemberFields & { team?: PlayTeam }): void {
  if (team) lobbyClient.moveTeam(team).catch(showFailure);
  if (Object.values(fields).some((value) => value !== undefined))
    lobbyClient.updateCustomMember(fields).catch(showFailure);
}

/**
 * A new party would take the player out of their custom room, where others may be waiting. Shows the room
 * instead.
 */
function isInRoom(): boolean {
  const { customRoom } = useLobby.getState();
  if (!customRoom) return false;
  const { roomCode } = customRoom;
  openPanel('rooms');
  showToast(
    say(
      `你在自定义房间中，好友可凭房间号 ${roomCode} 加入`,
      `You are in a custom room. Friends can join it with the code ${roomCode}.`,
    ),
  );
  return true;
}

async function foundParty(queueModeId: string): Promise<void> {
  await lobbyClient.createParty(queueModeId);
  useLobby.setState({ partyChat: [] });
  await settleIn();
}

/** Shows the party that the player has just entered. */
async function settleIn(): Promise<void> {
  showScreen('party');
  await lobbyClient.setPartyLanes(useSelections.getState().laneWishes).catch(() => {});
}
