import { costsOfLeaving } from '#adventure/world-scene/way-out';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { isApiError } from '#app/account/api-error';
import { useBattle } from '#app/battle/battle-model';
import { modeTitle } from '#app/lobby/party/lobby-labels';
import { type PresenceInfo, presenceStatusInfo } from '#app/lobby/party/presence';
import { freeSeatsIn, teamSizeIn } from '#app/lobby/rooms/room-words';
import { lobbyClient } from '#app/online/link/lobby-client';
import { dropInvites, dropReservation, hasMates, isWith, useLobby } from '#app/shell/lobby-model';
import { canDraw3d } from '#app/shell/picture-quality';
import { useSelections } from '#app/shell/selections-model';
import {
  ADVENTURES,
  closePanel,
  LOBBY_SCREENS,
  openPanel,
  showFailure,
  showScreen,
  useShell,
} from '#app/shell/shell-model';
import { isNativeBattleAvailable } from '#battle/native-bridge';
import { PICTURE_TROUBLES } from '#client/render/picture-troubles';
import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import { hasChosenLanes } from '#shared/lanes/lane-wishes';
import type { CustomMemberFields } from '#shared/lobby/lobby-messages';
import type { CustomRoomView, PartyInvite, PartyReservation, PartyState } from '#shared/lobby/lobby-records';
import { getGameMode } from '#shared/matchmaking/game-modes';
import { isChinese, say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/**
 * Opens the party for this queue. A leader switches the existing party to it, and others are told why it
 * plays another mode; players without a party get a new one.
 */
export async function enterPartyMode(queueModeId: string, aiTier?: string): Promise<void> {
  if (isUninformed() && !(await hearOfCompany().catch(showFailure))) return;
  const { party } = useLobby.getState();
  if (!party) return returnToRoom() ? undefined : foundParty(queueModeId).catch(showFailure);
  showScreen('party');
  if (party.modeId === queueModeId && !aiTier) return;
  if (party.members.length > (getGameMode(queueModeId)?.partyMax ?? Infinity))
    showToast(say('队伍人数超过该模式的上限', 'Your party has too many players for that mode'));
  else await lobbyClient.setPartyMode(queueModeId, aiTier).catch(showFailure);
}

/** Goes back to the player's party, whatever it plays, or founds one for this mode. */
export async function openParty(queueModeId = 'match_5v5'): Promise<void> {
  if (isUninformed() && !(await hearOfCompany().catch(showFailure))) return;
  await enterPartyMode(useLobby.getState().party?.modeId ?? queueModeId);
}

/** Players with mates are asked first. */
export async function joinPartyByCode(code: string): Promise<void> {
  if (isUninformed() && !(await hearOfCompany().catch(showFailure))) return;
  const lobby = useLobby.getState();
  if (hasMates(lobby) && lobby.party?.code !== code) useLobby.setState({ wantedPartyCode: code });
  else await moveToParty(code);
}

export function moveToParty(code: string): Promise<void> {
  stayIf((left) => left.code === code);
  const place = presentPlace();
  return lobbyClient
    .joinPartyByCode(code)
    .then(() => settleIn(place))
    .catch(showFailure);
}

/** Returns whether the player is in the party now. */
export async function acceptPartyInvite(
  invite: Pick<PartyInvite, 'partyId' | 'fromRoleId'>,
): Promise<boolean> {
  if (isUninformed() && !(await hearOfCompany().catch(showFailure))) return false;
  const { partyId } = invite;
  stayIf((left) => left.partyId === partyId);
  const place = presentPlace();
  try {
    await lobbyClient.acceptPartyInvite(partyId);
  } catch (error) {
    // That party is gone if its host has just accepted an invitation of this player.
    if (!isWith(useLobby.getState(), invite)) {
      showFailure(error);
      return false;
    }
  }
  closePanel();
  await settleIn(place);
  return true;
}

/** On a slow line, somebody else's invitation may come before the answer, and must stay. */
export function declineInvite(partyId: string): void {
  dropInvites(partyId);
  // The server then also forgets that the same friend waits for the next match.
  useLobby.setState(({ reservations }) => ({
    reservations: reservations.filter((reservation) => reservation.partyId !== partyId),
  }));
  lobbyClient.declinePartyInvite(partyId).catch(() => {});
}

export function declineReservation(reservation: PartyReservation): void {
  const { partyId } = reservation;
  dropReservation(reservation);
  // This would also decline a later invitation to the same party, and mates who wait, too.
  const { invites, reservations } = useLobby.getState();
  if ([...invites, ...reservations].some((asked) => asked.partyId === partyId)) return;
  // Otherwise the server would ask again after a reload.
  lobbyClient.declinePartyInvite(partyId).catch(() => {});
}

/** Without a connection the player is out at once, and the server is told when he is back. */
export async function leaveParty(): Promise<void> {
  const { party } = useLobby.getState();
  try {
    await lobbyClient.leaveParty();
  } catch (error) {
    if (lobbyClient.isReady) return showFailure(error);
  }
  if (party && useLobby.getState().party?.partyId === party.partyId)
    useLobby.setState({ party: null, leftParty: party, queue: null, partyChat: [] });
  // On a slow line, he may have begun something else meanwhile.
  if (useShell.getState().screen === 'party') showScreen('title');
}

/** If that is lost with the line, the server is told again when the player is back. */
export function leaveRoom(): void {
  useLobby.setState(({ customRoom }) => ({ customRoom: null, leftRoomId: customRoom?.roomId ?? null }));
  lobbyClient.leaveCustomRoom();
}

/** Whoever goes back into the party that he left without a connection does not leave it any more. */
function stayIf(isWanted: (left: PartyState) => boolean): void {
  const { leftParty } = useLobby.getState();
  if (leftParty && isWanted(leftParty)) useLobby.setState({ leftParty: null });
}

/**
 * Keeps the lanes that the player prefers, and tells them to their party or room. They are shown at once, because
 * the next press builds on them, also when the line is slow.
 */
export function wishForLanes(lanes: SeatRole[]): void {
  const { party, customRoom, roleId } = useLobby.getState();
  const me = party?.members.find((member) => member.roleId === roleId);
  const before = (me ?? customRoom)?.lanes ?? useSelections.getState().laneWishes;
  // The first press replaces both of the usual lanes.
  const laneWishes = hasChosenLanes(before) ? lanes : lanes.slice(-1);
  useSelections.setState({ laneWishes });
  if (!party && !customRoom) return;
  const members = party?.members.map((one) => (one === me ? { ...one, lanes: laneWishes } : one)) ?? [];
  useLobby.setState({
    party: party && { ...party, members },
    customRoom: customRoom && { ...customRoom, lanes: laneWishes },
    chosenLanes: laneWishes,
  });
  lobbyClient
    .setPartyLanes(laneWishes)
    // Older servers only take them from members of a party.
    .catch((error) => party && showFailure(error))
    .finally(
      () => useLobby.getState().chosenLanes === laneWishes && useLobby.setState({ chosenLanes: null }),
    );
}

/**
 * Invites a friend to the player's custom room or party, and founds a party if there is none that others can join.
 * Returns whether the invitation was sent.
 */
export async function inviteFriend(roleId: string, name: string): Promise<boolean> {
  if (!useAccount.getState().online || !apiClient.loggedIn) {
    showToast(say('请先联网登录后再邀请好友开黑', 'Sign in online to invite friends'));
    return false;
  }
  try {
    if (isUninformed() && !(await hearOfCompany())) return false;
    const modeId = useLobby.getState().customRoom ? 'custom' : joinableModeId();
    if (!modeId) await foundParty('match_5v5');
    await lobbyClient.inviteToParty(roleId);
    showToast(invitedText(name, modeId));
    return true;
  } catch (error) {
    // Older servers have no invitations to rooms.
    if (isApiError(error, 'PARTY_NOT_FOUND') && returnToRoom()) return false;
    // The server calls everybody busy whom it can't reach, and whoever is there already.
    const isBusy = isApiError(error, 'PLAYER_BUSY');
    const { label, canInvite, isOnline } = presenceOf(roleId);
    const lobby = useLobby.getState();
    const isAway = lobby.customRoom?.members.some((member) => member.playerId === roleId && member.away);
    if (isBusy && isAway && canInvite)
      showToast(say(`${name} 在你的房间中，暂时离开了`, `${name} is in your room, but away for now`));
    else if (isBusy && isWith(lobby, { fromRoleId: roleId })) {
      const doing = canInvite ? '' : ` · ${label}`;
      showToast(say(`${name} 已经加入了${doing}`, `${name} has already joined you${doing}`));
    } else if (isBusy && !isOnline) tellOffline(name);
    else showFailure(error, say('发送好友邀请失败', 'Invite failed'));
    return false;
  }
}

function invitedText(name: string, modeId = 'match_5v5'): string {
  if (modeId === 'custom')
    return say(`已邀请 ${name} 加入你的自定义房间`, `Invited ${name} to your custom room`);
  if (modeId === 'match_5v5')
    return say(`已向 ${name} 发送 5V5 仙阵开黑邀请`, `Invited ${name} to 5v5 party`);
  const title = modeTitle(modeId);
  return say(`已向 ${name} 发送「${title}」开黑邀请`, `Invited ${name} to your party: ${title}`);
}

/** For lists with one button for each friend: who is busy can't be invited, so his next match is booked. */
export function inviteOrBook(roleId: string, name: string): Promise<unknown> {
  const isMate = isWith(useLobby.getState(), { fromRoleId: roleId });
  return presenceOf(roleId).canReserve && !isMate ? reserveFriend(roleId, name) : inviteFriend(roleId, name);
}

/** Players who are neither friends nor in the player's room are taken to be online. */
export function presenceOf(roleId: string): PresenceInfo {
  const mate = useLobby.getState().customRoom?.members.find(({ playerId }) => playerId === roleId);
  const friend = useAccount.getState().friends.find((one) => one.roleId === roleId);
  return presenceStatusInfo(mate?.status ?? friend?.status ?? 'online', isChinese());
}

export function tellOffline(name: string): void {
  showToast(say(`${name} 当前不在线`, `${name} isn't online`));
}

export function reserveFriend(roleId: string, name: string): Promise<void> {
  return lobbyClient
    .reserveFriend(roleId, joinableModeId())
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

/** For the window of the rooms. It closes if the code led to a party. */
export function enterRoom(entering: Promise<void>): Promise<void> {
  const place = presentPlace();
  return entering.then(() => {
    if (!useLobby.getState().customRoom) closePanel();
    return settleIn(place);
  }, showFailure);
}

/** For whoever was cut off for longer than his seat is kept. He comes back to his side, with his hero. */
export async function returnToSeat({ roomCode, members }: CustomRoomView): Promise<void> {
  await lobbyClient.joinCustomRoom(roomCode);
  const { customRoom, roleId } = useLobby.getState();
  const seat = members.find(({ playerId }) => playerId === roleId);
  if (!seat || !customRoom) return;
  if (freeSeatsIn(customRoom, seat.team) > 0) await lobbyClient.moveTeam(seat.team).catch(() => {});
  await settleInRoom(false, seat.heroId);
}

/** Changes the player's own seat in a custom room. */
export async function updatePartyMember({
  team,
  ...fields
}: CustomMemberFields & { team?: PlayTeam }): Promise<void> {
  if (team) await lobbyClient.moveTeam(team).catch(showFailure);
  if (Object.values(fields).some((value) => value !== undefined))
    await lobbyClient.updateCustomMember(fields).catch(showFailure);
}

/**
 * A new party would take the player out of their custom room, where others may be waiting. Shows the room instead, and
 * returns whether there is one.
 */
function returnToRoom(): boolean {
  const { customRoom } = useLobby.getState();
  if (!customRoom) return false;
  const { roomCode, members } = customRoom;
  openPanel('rooms');
  showToast(
    members.length === 2 * teamSizeIn(customRoom)
      ? say('你在自定义房间中', 'You are in a custom room')
      : say(
          `你在自定义房间中，好友可凭房间号 ${roomCode} 加入`,
          `You are in a custom room. Friends can join it with the code ${roomCode}.`,
        ),
  );
  return true;
}

/** The mode of the player's party, unless it only takes one, like a duel that the player has queued for. */
function joinableModeId(): string | undefined {
  const { party } = useLobby.getState();
  return party && party.maxSize > 1 ? party.modeId : undefined;
}

/** Without a connection, a page doesn't know with whom its player is on another device. */
function isUninformed(): boolean {
  const { line, party, leftParty } = useLobby.getState();
  // Nobody has taken over a line that is being restored.
  const isCurrent = party !== null && line === 'reconnecting';
  // Whoever connects tells the server that he has left that party, but he may be about to go back into it.
  return !(lobbyClient.isReady || isCurrent || leftParty);
}

/**
 * The server tells it to whoever connects, before it answers anything. Returns whether the player still waits for
 * that.
 */
async function hearOfCompany(): Promise<boolean> {
  const place = presentPlace();
  const { lostRoom } = useLobby.getState();
  const hear = () => lobbyClient.call({ t: 'ping', at: Date.now() });
  await hear();
  // By now, he has asked for a seat in his room, and answers come in order.
  if (lostRoom) await hear();
  return isWaitingFrom(place);
}

async function foundParty(queueModeId: string): Promise<void> {
  const place = presentPlace();
  await lobbyClient.createParty(queueModeId);
  useLobby.setState({ partyChat: [] });
  await settleIn(place);
}

/** Shows the party or the room that the player has just entered, if he still waits for it. */
async function settleIn(askedAt: string): Promise<void> {
  const isWaiting = isWaitingFrom(askedAt);
  if (useLobby.getState().customRoom) return settleInRoom(isWaiting);
  if (isWaiting) showScreen('party');
  const { laneWishes } = useSelections.getState();
  if (laneWishes.length > 0) await lobbyClient.setPartyLanes(laneWishes).catch(() => {});
}

/**
 * On a slow line, the player may have begun a match or an adventure since he asked for company, which another screen
 * would end.
 */
function isWaitingFrom(askedAt: string): boolean {
  return presentPlace() === askedAt || LOBBY_SCREENS.includes(useShell.getState().screen);
}

/**
 * The screen alone doesn't tell: the trials' menu and a paid trial are on the same one, and so are the results of a
 * match and the next match.
 */
function presentPlace(): string {
  const { launch } = useBattle.getState();
  return `${useShell.getState().screen} ${launch?.id}${costsOfLeaving() && ' at a cost'}`;
}

/**
 * A room seats the hero of the player's avatar, and its match begins without a pick. So the room is told which lanes and
 * which hero were chosen in the lobby, and keeps the avatar's where it doesn't admit that hero.
 */
async function settleInRoom(isShown: boolean, heroId = useSelections.getState().heroId): Promise<void> {
  const { screen, panel } = useShell.getState();
  // The invitation has said so, and the room's match would begin without him.
  if (isShown && ADVENTURES.includes(screen)) showScreen('title');
  if (isShown && panel !== 'rooms') openPanel('rooms');
  const { laneWishes } = useSelections.getState();
  await Promise.allSettled([
    lobbyClient.updateCustomMember({ heroId }),
    lobbyClient.setPartyLanes(laneWishes),
  ]);
}
