import { refreshBelongings } from '#app/account/account-belongings';
import { countPaymentsTold, setBadges, useAccount } from '#app/account/account-model';
import { loadAccountProfile } from '#app/account/account-profile';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import { isLost } from '#app/account/client/lost-replies';
import { loadFriendLists } from '#app/account/friend-lists';
import { saveSelectedRegionId } from '#app/account/region-choice';
import { useLobby } from '#app/shell/lobby-model';
import { replaceSkins } from '#app/shell/selections-model';
import type { AccountTasks, ActiveEventsReply } from '#shared/account-api/events';
import { claimableIds, type TaskBoard } from '#shared/economy/events/task-board';
import { say } from '#ui/language/i18n';

/** What the server counted before the account was last loaded. */
let shownChanges: number | undefined;

/** Whether another device has changed the account since then, as far as the server has told. */
export function hasChangedElsewhere(): boolean {
  const { changes = shownChanges } = useAccount.getState().serverStats ?? {};
  return changes !== shownChanges;
}

/**
 * Reloads everything about the signed-in account; if a region is given, it is selected. Only with `strict`
 * does the call reject if the profile could not be loaded or the account has changed in the meantime.
 */
export async function refreshAccountData(regionId?: string, strict = false): Promise<void> {
  const { accountId } = apiClient;
  if (regionId) {
    saveSelectedRegionId(regionId);
    useAccount.setState({ regionId });
  }
  const region = useAccount.getState().regionId;
  try {
    await refreshServerState(region);
    if (!apiClient.loggedIn || apiClient.accountId !== accountId) {
      throw new Error(say('登录状态已变更，请重新进入', 'Your sign-in has changed. Enter again.'));
    }
    const changes = useAccount.getState().serverStats?.changes;
    await Promise.all([refreshOwnState(region), refreshClaims(), refreshBelongings()]);
    shownChanges = changes ?? shownChanges;
  } catch (error) {
    if (strict) throw error;
    // Nobody waits for the second attempt. Without it, the lobby would go on showing what was held before.
    if (isLost(error)) void refreshAccountData(undefined, true).catch(() => undefined);
  }
}

/** Loads the number of players online and in each queue. */
export async function refreshServerStats(regionId: string): Promise<void> {
  const serverStats = (await orNothing(apiClient.matchmakingStats(regionId))) ?? null;
  useAccount.setState({ serverStats });
}

export async function refreshFriends(regionId: string): Promise<void> {
  const lists = await orNothing(loadFriendLists(regionId));
  if (lists) useAccount.setState({ friends: lists.friends });
}

async function refreshServerState(regionId: string): Promise<void> {
  const [pingMs] = await Promise.all([apiClient.pingHealth(), refreshServerStats(regionId)]);
  if (pingMs && useLobby.getState().rttMs === null) useAccount.setState({ pingMs });
}

/** Loads how many rewards can be claimed, and the account's experience. */
async function refreshClaims(): Promise<void> {
  const { accountId } = apiClient;
  const [events, tasks] = await Promise.all([
    orNothing(apiClient.activeEvents()),
    orNothing(apiClient.tasks()),
  ]);
  if (apiClient.accountId !== accountId) return;
  if (tasks) useAccount.setState({ accountXpPct: experiencePercent(tasks) });
  if (events && tasks) setBadges({ events: countClaims(events, tasks) });
}

let lastLoad = 0;
let shownLoad = 0;

async function refreshOwnState(regionId: string): Promise<void> {
  const { accountId } = apiClient;
  const load = ++lastLoad;
  const told = countPaymentsTold();
  const loadingProfile = loadAccountProfile();
  const loadingOthers = Promise.all([
    orNothing(apiClient.rankMe(regionId)),
    orNothing(loadFriendLists(regionId)),
    orNothing(apiClient.socialRelations(regionId)),
    orNothing(apiClient.mails(regionId)),
    orNothing(apiClient.getLoadout()),
  ]);
  // What was won is shown at once, even if the answer about the mails is lost.
  const profile = await loadingProfile;
  const requireSameAccount = () => {
    if (apiClient.accountId !== accountId || profile.accountId !== accountId)
      throw new Error(say('账号已切换，请重新进入', 'The account was switched. Enter again.'));
  };
  requireSameAccount();
  // On a slow line, an old answer can arrive last. It must not undo what was bought or won since.
  if (load > shownLoad) {
    shownLoad = load;
    const { blueEssence, jade, starGems } =
      told === countPaymentsTold() ? profile : useAccount.getState().profile;
    useAccount.setState({ profile: { ...profile, blueEssence, jade, starGems }, online: true });
  }
  // Needed to recognise the player's own messages before the lobby has answered.
  if (profile.roleId) useLobby.setState({ roleId: profile.roleId });
  const [rank, friends, bonds, mails, loadout] = await loadingOthers;
  requireSameAccount();
  if (rank) useAccount.setState({ rankRecord: rank.rank });
  if (friends) {
    useAccount.setState({ friends: friends.friends });
    setBadges({ friendRequests: friends.requests.length + (bonds?.incoming.length ?? 0) });
  }
  if (mails) setBadges({ unreadMail: mails.unread });
  if (loadout?.loadout.selectedSkins) replaceSkins(loadout.loadout.selectedSkins);
}

function experiencePercent({ exp, expToNext }: AccountTasks): number {
  return Math.min(100, Math.round((100 * exp) / Math.max(1, expToNext)));
}

/** Counts rewards that can be claimed. */
export function countClaims(
  { dailyCheckIn, events = [], onlineRewards }: ActiveEventsReply,
  tasks: TaskBoard,
): number {
  return [
    dailyCheckIn?.checkedInToday === false,
    ...events.flatMap(({ missions = [] }) => missions.map(({ claimable }) => claimable)),
    ...(onlineRewards?.tiers ?? []).map(({ reached, claimed }) => reached && !claimed),
    ...claimableIds(tasks),
  ].filter(Boolean).length;
}
