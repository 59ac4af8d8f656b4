import { DEFAULT_ROLE_LOOKS, type MasterySummary, type RoleLooks } from '#shared/account-api/roles';
import { type AccountAssets, isForGood } from '#shared/account-api/wallet';
import type { CurrencyBalances } from '#shared/economy/currencies';
import { apiClient } from './api-client';
import { getSelectedRegionId } from './region-choice';

/** Data of the account, of its role in the selected region and of its possessions, for the screens. */
export interface AccountProfile extends RoleLooks {
  accountId: string;
  username: string;
  recoveryEmail: string;
  summonerName: string;
  /** Whether there is a role in the selected region. */
  summonerCreated: boolean;
  roleId?: string;
  likesReceived: number;
  masterySummary?: MasterySummary;
  regionId: string;
  level: number;
  /** Gold. */
  blueEssence: number;
  /** Vouchers. */
  starGems: number;
  jade: number;
  ownedHeroes: string[];
  /** Includes skins on trial, because they can be used. */
  ownedSkins: string[];
  ownedRunes: string[];
  items: AccountAssets['items'];
  createdAt: number;
}

/** What a purchase or a new name has changed. */
export interface AssetsPatch {
  balances?: CurrencyBalances;
  ownedHeroId?: string;
  ownedSkinId?: string;
}

export async function loadAccountProfile(): Promise<AccountProfile> {
  const regionId = getSelectedRegionId();
  const [{ account }, { roles }, assets] = await Promise.all([
    apiClient.me(),
    apiClient.roles(),
    apiClient.assets(),
  ]);
  const role = roles.find((role) => role.regionId === regionId);
  const { avatarHeroId, avatarFrame, equippedTitle, signature } = { ...DEFAULT_ROLE_LOOKS, ...role };
  return {
    accountId: account.accountId,
    username: account.username ?? '',
    recoveryEmail: account.email ?? account.phone ?? '',
    summonerName: role?.name ?? '',
    summonerCreated: role !== undefined,
    roleId: role?.roleId,
    avatarHeroId,
    avatarFrame,
    equippedTitle,
    signature,
    likesReceived: role?.likesReceived ?? 0,
    masterySummary: role?.masterySummary,
    regionId,
    level: account.level,
    blueEssence: assets.balances.spirit_stone,
    starGems: assets.balances.coupon,
    jade: assets.balances.jade,
    ownedHeroes: assets.heroes.filter(isForGood).map((hero) => hero.heroId),
    ownedSkins: assets.skins.map((skin) => skin.skinId),
    ownedRunes: assets.runes,
    items: assets.items,
    createdAt: Date.parse(account.createdAt),
  };
}
