import { lobbyClient } from '#app/online/link/lobby-client';
import { useLobby } from '#app/shell/lobby-model';
import { showFailure } from '#app/shell/shell-model';
import type { PartyMember, PartyState, QueueStatus } from '#shared/lobby/lobby-records';
import type { TextPair } from '#shared/text/text-pair';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';

/* Tells a party who has ended its search. The server only says that it is over, and then who is left. */

/** Who searched together, from the end of the search until the party's next state. */
let searchers: readonly PartyMember[] = [];
/** Told of a mate who has just ended the search by leaving. */
let farewell: TextPair | undefined;

/** Ends the search of the player's party. The others are told. */
export function cancelSearch(): Promise<void> {
  return lobbyClient.cancelQueue().then(() => {
    searchers = [];
  }, showFailure);
}

/** Must be called before the new state of the queue is stored. */
export function noteSearch(queue: QueueStatus | null): void {
  const { queue: before, party } = useLobby.getState();
  searchers = before && !queue && party ? party.members : [];
}

/** Must be called with each new state of the party. */
export function tellSearchEnd(party: PartyState | null): void {
  const mates = party ? searchers : [];
  searchers = [];
  const leaver = mates.find(({ roleId }) => !party?.members.some((member) => member.roleId === roleId));
  farewell = leaver && [
    `${leaver.name} 已离开，匹配已结束`,
    `${leaver.name} has left, which ended the search`,
  ];
  if (mates.length > 1)
    showToast(say(...(farewell ?? ['队友取消了匹配', 'A teammate cancelled the search'])));
}

/** For news that follow at once, because only one message is shown at a time. */
export function withFarewell(news: TextPair): TextPair {
  return farewell ? [`${farewell[0]}，${news[0]}`, `${farewell[1]}. ${news[1]}`] : news;
}
