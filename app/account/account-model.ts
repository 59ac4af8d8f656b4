import { useMemo } from 'react';
import { create } from 'zustand';
import type { AccountProfile } from '#app/account/account-profile';
import { getSelectedRegionId } from '#app/account/region-choice';
import { type LobbyState, useLobby } from '#app/shell/lobby-model';
import type { Friend } from '#shared/account-api/friends';
import type { MatchmakingStats } from '#shared/account-api/lobby';
import { DEFAULT_ROLE_LOOKS } from '#shared/account-api/roles';
import type { CurrencyBalances } from '#shared/economy/currencies';
import { normalizeRankInfo, type RankInfo, type RankRecord } from '#shared/matchmaking/rank-record';
import { i18n, say } from '#ui/language/i18n';

/**
 * Used until an account has been loaded, and for offline play; its balances are those of the device's
 * wallet.
 */
export const DEFAULT_LOCAL_GUEST_PROFILE: AccountProfile = {
  ...DEFAULT_ROLE_LOOKS,
  accountId: 'local_guest',
  username: 'celestial_guest',
  recoveryEmail: '',
  summonerName: guestName(),
  summonerCreated: true,
  likesReceived: 0,
  regionId: getSelectedRegionId(),
  level: 15,
  blueEssence: 0,
  jade: 0,
  starGems: 0,
  ownedHeroes: ['pk_jianxian', 'vagner', 'lyra'],
  ownedSkins: [],
  ownedRunes: [],
  items: [],
  createdAt: Date.now(),
};

/** Data about the account that several screens use. */
export interface AccountState {
  /** Whether the lobby has welcomed the player or the account has been loaded. */
  online: boolean;
  regionId: string;
  profile: AccountProfile;
  rankRecord: RankRecord | null;
  friends: Friend[];
  serverStats: MatchmakingStats | null;
  pingMs: number | null;
  accountXpPct: number | null;
  badges: Badges;
}

/** The last three are counters that only increase. Windows reload their content when they change. */
interface Badges {
  unreadMail: number;
  /** Includes requests for bonds. */
  friendRequests: number;
  events: number;
  social: number;
  sectChanges: number;
  tribunalVerdicts: number;
}

export const useAccount = create<AccountState>(() => ({
  online: false,
  regionId: getSelectedRegionId(),
  profile: DEFAULT_LOCAL_GUEST_PROFILE,
  rankRecord: null,
  friends: [],
  serverStats: null,
  pingMs: null,
  accountXpPct: null,
  badges: { unreadMail: 0, friendRequests: 0, events: 0, social: 0, sectChanges: 0, tribunalVerdicts: 0 },
}));

i18n.onChange(nameGuest);

/** Returns to the guest of the device, as before an account was loaded. */
export function resetAccount(): void {
  useAccount.setState({ ...useAccount.getInitialState(), regionId: getSelectedRegionId() });
  nameGuest();
}

/** The default name of a guest depends on the language. */
function nameGuest(): void {
  const { profile } = useAccount.getState();
  if (profile.accountId === DEFAULT_LOCAL_GUEST_PROFILE.accountId)
    useAccount.setState({ profile: { ...profile, summonerName: guestName() } });
}

function guestName(): string {
  return say('穹沙剑尊', 'Riftblade');
}

export function setBadges(counts: Partial<Badges>): void {
  useAccount.setState(({ badges }) => ({ badges: { ...badges, ...counts } }));
}

export function raiseBadges(...names: (keyof Badges)[]): void {
  const { badges } = useAccount.getState();
  setBadges(Object.fromEntries(names.map((name) => [name, badges[name] + 1])));
}

let paymentsTold = 0;

/** How often a reply has told new balances. */
export const countPaymentsTold = () => paymentsTold;

/** Called after a purchase or a reward. Servers may leave the balances out of a reply. */
export function setBalances(balances: CurrencyBalances = {}): void {
  paymentsTold++;
  const { profile } = useAccount.getState();
  const {
    spirit_stone: blueEssence = profile.blueEssence,
    jade = profile.jade,
    coupon: starGems = profile.starGems,
  } = balances;
  useAccount.setState({ profile: { ...profile, blueEssence, jade, starGems } });
}

export function balancesOf({ blueEssence, jade, starGems }: AccountProfile): Required<CurrencyBalances> {
  return { spirit_stone: blueEssence, jade, coupon: starGems };
}

/** The player's rank from the account server. Until it has been loaded, the rank known to the party. */
export function getDisplayRank(): RankInfo | null {
  return normalizeRankInfo(useAccount.getState().rankRecord ?? rankInParty(useLobby.getState()));
}

export function useDisplayRank(): RankInfo | null {
  const own = useAccount((account) => account.rankRecord);
  const inParty = useLobby(rankInParty);
  return useMemo(() => normalizeRankInfo(own ?? inParty), [own, inParty]);
}

function rankInParty({ party, roleId }: LobbyState): RankRecord | null | undefined {
  return party?.members.find((member) => member.roleId === roleId)?.rank;
}
