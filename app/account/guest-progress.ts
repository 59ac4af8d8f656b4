import { create } from 'zustand';
import { balancesOf, useAccount } from '#app/account/account-model';
import type { AccountProfile } from '#app/account/account-profile';
import { apiClient } from '#app/account/api-client';
import { readStored, writeStored } from '#app/settings/stored-record';
import { useShell } from '#app/shell/shell-model';

const TOLD_KEY = 'vantor_rift_guest_progress_told_v1';

/**
 * Whether a guest has progress to lose and has not been told yet how to secure it. The lobby shows this
 * once.
 */
export const useGuestProgress = create(() => ({ isUntold: false }));

/**
 * A guest's credentials only exist in this browser, and some browsers delete a site's data after a week
 * without a visit. Progress is recognised from the profile: matches, trials, purchases and gifts.
 */
export function followGuestProgress(): void {
  useAccount.subscribe(({ profile }, { profile: before }) => {
    const isSame = profile.accountId === apiClient.accountId && profile.accountId === before.accountId;
    if (isSame && worthOf(profile) !== worthOf(before)) noteProgress();
  });
  useShell.subscribe((_, before) => before.screen === 'open_world' && noteProgress());
}

function noteProgress(): void {
  if (apiClient.isLocalGuest && !readStored(TOLD_KEY)) useGuestProgress.setState({ isUntold: true });
}

export function endGuestNotice(): void {
  writeStored(TOLD_KEY, true);
  useGuestProgress.setState({ isUntold: false });
}

function worthOf(profile: AccountProfile): string {
  return [profile.level, ...Object.values(balancesOf(profile))].join();
}
