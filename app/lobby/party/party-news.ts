import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { showFailure } from '#app/shell/shell-model';
import type { PartyMember, PartyState, QueueStatus } from '#shared/lobby/lobby-records';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';
import { showToast, toastStore } from '#ui/layers/toast-store';

/* Tells a party who has left it or ended its search. The server only says that the search is over, and who is left. */

/** Whether the party's search has ended since its last state. */
let hasSearched = false;
/** Who has just left the party for a custom room, until its next state. */
let roomGoerId: unknown;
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

/** Must be called with each new state of the party. */
export function tellPartyChange(before: PartyState | null, party: PartyState | null): void {
  const mates = before && party && before.partyId === party.partyId ? before.members : [];
  const leaver = mates.find(({ roleId }) => !party?.members.some((member) => member.roleId === roleId));
  farewell = leaver && farewellOf(leaver);
  const news = farewell ?? (hasSearched && mates.length > 1 ? CANCELLED : undefined);
  hasSearched = false;
  roomGoerId = undefined;
  // Whoever has ended a draft by leaving has just been named with it.
  const isNamed = leaver && toastStore.getState()?.text.includes(leaver.name);
  if (news && !isNamed) showToast(say(...news));
}

const CANCELLED: TextPair = ['队友取消了匹配', 'A teammate cancelled the search'];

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
