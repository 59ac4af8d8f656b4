import { create } from 'zustand';
import { setBadges, useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { loadFriendLists } from '#app/account/friend-lists';
import { getSelectedRegionId } from '#app/account/region-choice';
import { onlineFirst } from '#app/lobby/party/presence';
import { showFailure } from '#app/shell/shell-model';
import type { Acquaintance, BondLists, Friend, FriendLists } from '#shared/account-api/friends';
import { isFoundBy } from '#shared/text/text-search';
import { say } from '#ui/language/i18n';
import { latestAnswer } from '../latest-answer';

/** The friends themselves are in the account model, where the lobby updates their status. */
interface FriendsState {
  lists: Omit<FriendLists, 'friends'> | undefined;
  bonds: BondLists;
  failed: boolean;
  view: 'list' | 'search';
  query: string;
  found: Acquaintance[] | undefined;
  /** The friend whose private chat is open. */
  partner: Friend | undefined;
  /** Ids of the friends whose gift panel and note editor are open. */
  giftsFor: string | undefined;
  remarkFor: string | undefined;
  /** Id of the player whose profile is shown above the window. */
  inspected: string | undefined;
}

const NO_BONDS: BondLists = { active: [], incoming: [], outgoing: [] };

export const useFriends = create<FriendsState>(() => ({
  lists: undefined,
  bonds: NO_BONDS,
  failed: false,
  view: 'list',
  query: '',
  found: undefined,
  partner: undefined,
  giftsFor: undefined,
  remarkFor: undefined,
  inspected: undefined,
}));

const latestLists = latestAnswer();
const latestSearch = latestAnswer();
/** The player may be typing another name since. */
let lastQuery = '';

export function forgetFriends(): void {
  useFriends.setState(useFriends.getInitialState());
}

export function inspectPlayer(roleId?: string): void {
  useFriends.setState({ inspected: roleId });
}

/** Also loads the players found again, who may have become friends. */
export async function loadFriends(): Promise<void> {
  await Promise.all([loadLists(), useFriends.getState().view === 'search' && searchPlayers(lastQuery)]);
}

async function loadLists(): Promise<void> {
  if (!apiClient.loggedIn) return;
  const region = getSelectedRegionId();
  const replies = Promise.all([loadFriendLists(region), orNothing(apiClient.socialRelations(region))]);
  await latestLists(replies, ([{ friends, ...lists }, bonds = NO_BONDS]) => {
    const known = useFriends.getState().partner;
    const partner = known ? (friends.find(({ roleId }) => roleId === known.roleId) ?? known) : friends[0];
    useFriends.setState({ lists, bonds, partner, failed: false });
    useAccount.setState({ friends });
    setBadges({ friendRequests: lists.requests.length + bonds.incoming.length });
  }).catch(() => useFriends.setState({ failed: true }));
}

export async function searchPlayers(query = useFriends.getState().query): Promise<void> {
  if (!apiClient.loggedIn) return;
  lastQuery = query;
  const reply = apiClient.searchPlayers(getSelectedRegionId(), query);
  try {
    await latestSearch(reply, ({ players }) => useFriends.setState({ found: players }));
  } catch (error) {
    useFriends.setState(({ found = [] }) => ({ found }));
    showFailure(error, say('寻访失败', 'Search failed'));
  }
}

/**
 * Returns friends whose name or note contains the filter. Friends who are online come first, then the closest
 * ones.
 */
export function shownFriends(friends: readonly Friend[], filter: string): Friend[] {
  const found = friends.filter(({ name, remark }) => isFoundBy(filter, [name, remark]));
  return onlineFirst(found.sort((one, other) => other.intimacy - one.intimacy));
}
