import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { showFailure, useShell } from '#app/shell/shell-model';
import type { CustomRoomView, PartyMember, PartyState, QueueStatus } from '#shared/lobby/lobby-records';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/* Tells a party or room who has come, gone or ended the search. The server only says that it is over, and who is there. */

/** Whether the party's search has ended since its last state. */
let hasSearched = false;
/** Who has just left the party for a custom room, until its next state. */
let roomGoerId: unknown;
/** Who has just ended a draft by leaving, which the others have read, until the party's next state. */
let dodgerName: string | undefined;
/** Told of a mate who has just left. */
let farewell: TextPair | undefined;

/** Ends the search of the player's party. The others are told. */
export function cancelSearch(): Promise<void> {
  return lobbyClient.cancelQueue().then(() => {
    hasSearched = false;
  }, showFailure);
}

/** Must be called before the new state of the queue is stored. */
export function noteSearch(queue: QueueStatus | null): void {
  hasSearched = useLobby.getState().queue !== null && !queue;
}

export function noteRoomGoer(roleId: unknown): void {
  roomGoerId = roleId;
}

export function noteDodger(name: string | undefined): void {
  dodgerName = name;
}

/** Must be called with each new state of the party. */
export function tellPartyChange(before: PartyState | null, party: PartyState | null): void {
  const isSame = before && party && before.partyId === party.partyId;
  const [mates, now] = isSame ? [before.members, party.members] : [[], []];
  const leaver = findOther(mates, now, 'roleId');
  farewell = leaver && farewellOf(leaver);
  // On the party's screen, unless a window covers it, everybody sees who comes.
  const { screen, panel } = useShell.getState();
  const isInView = screen === 'party' && !panel;
  const guest = isInView ? undefined : findOther(now, mates, 'roleId');
  // The leader may still look at the results of their last match.
  const isAwaited = isSame && !isInView && awaitsMe(party) && !awaitsMe(before);
  const news =
    farewell ??
    (hasSearched && mates.length > 1 ? CANCELLED : undefined) ??
    (guest && [`${guest.name} 加入了队伍`, `${guest.name} has joined the party`]) ??
    (isAwaited ? EVERYONE_READY : undefined);
  if (news && (!leaver || leaver.name !== dodgerName)) showToast(say(...news));
  hasSearched = false;
  roomGoerId = undefined;
  dodgerName = undefined;
}

/** Must be called with each new state of the custom room. */
export function tellRoomChange(before: CustomRoomView | null, room: CustomRoomView | null): void {
  if (before?.roomId !== room?.roomId || useShell.getState().panel === 'rooms') return;
  const [mates, now] = [before?.members ?? [], room?.members ?? []];
  const [leaver, guest] = [findOther(mates, now, 'playerId'), findOther(now, mates, 'playerId')];
  if (leaver) showToast(say(`${leaver.name} 离开了自定义房间`, `${leaver.name} has left your custom room`));
  if (guest) showToast(say(`${guest.name} 进入了自定义房间`, `${guest.name} has joined your custom room`));
  // The host may still look at the results of their last match. A large room tells him once, not of everybody.
  if (!leaver && isComplete(room) && !isComplete(before)) showToast(say(...EVERYONE_READY));
}

/** Whether the player leads a party in which everybody else is ready. */
function awaitsMe({ leaderRoleId, members }: PartyState): boolean {
  const mates = members.filter((member) => member.roleId !== leaderRoleId);
  return leaderRoleId === useLobby.getState().roleId && mates.length > 0 && mates.every(({ ready }) => ready);
}

/** Whether the player could start a match with everybody else in his room. */
function isComplete(room: CustomRoomView | null): boolean {
  const { roleId } = useLobby.getState();
  const guests = room?.members.filter(({ playerId }) => playerId !== roleId) ?? [];
  return room?.hostId === roleId && guests.length > 0 && guests.every(({ ready, away }) => ready && !away);
}

function findOther<Member>(members: readonly Member[], known: readonly Member[], id: keyof Member) {
  return members.find((member) => !known.some((other) => other[id] === member[id]));
}

const CANCELLED: TextPair = ['队友取消了匹配', 'A teammate cancelled the search'];
const EVERYONE_READY: TextPair = [
  '大家都已准备就绪，等你开局',
  'Everyone is ready and waiting for you to start',
];

function farewellOf({ roleId, name }: PartyMember): TextPair {
  if (hasSearched) return [`${name} 已离开，匹配已结束`, `${name} has left, which ended the search`];
  return roleId === roomGoerId
    ? [`${name} 去了自定义房间`, `${name} went to a custom room`]
    : [`${name} 已离开队伍`, `${name} has left the party`];
}

/** For news that follow at once, because only one message is shown at a time. */
export function withFarewell(news: TextPair): TextPair {
  return farewell ? [`${farewell[0]}，${news[0]}`, `${farewell[1]}. ${news[1]}`] : news;
}
