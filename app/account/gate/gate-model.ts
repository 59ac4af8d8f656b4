import { create } from 'zustand';
import { apiClient } from '#app/account/api-client';
import { UnknownGuestError } from '#app/account/client/guest-credential';
import { enterOffline, enterRegion } from '#app/account/entry';
import { getSelectedRegionId, hasSelectedRegion, saveSelectedRegionId } from '#app/account/region-choice';
import { probeRegions, watchRegions } from '#app/account/regions/regions-model';
import { ensureRole } from '#app/account/role-creation';

export type GateWindow = 'sign-in' | 'account' | 'regions' | 'notices';

interface GateState {
  accountId: string | undefined;
  regionId: string;
  /**
   * The player has chosen a region since the page was opened. It is then used for any account that signs in.
   */
  regionIsPicked: boolean;
  window: GateWindow | undefined;
  entering: boolean;
  error: string;
  /** The server does not know the guest of this device, so the player can only start again. */
  guestIsUnknown: boolean;
}

export const useGate = create<GateState>(arrivingState);

/** Keeps the data of the start screen up to date while it is shown. Returns a function that stops this. */
export function startGate(): () => void {
  apiClient.takeUpStoredSession();
  useGate.setState(arrivingState());
  const stopWatching = watchRegions();
  const stopListening = apiClient.onSessionChange(() => {
    const { regionIsPicked, regionId } = useGate.getState();
    if (regionIsPicked) saveSelectedRegionId(regionId);
    useGate.setState({ accountId: apiClient.accountId, regionId: getSelectedRegionId() });
  });
  return () => {
    stopWatching();
    stopListening();
  };
}

export function showGateWindow(window?: GateWindow): void {
  useGate.setState({ window, error: '' });
}

export function pickRegion(regionId: string): void {
  saveSelectedRegionId(regionId);
  useGate.setState({ regionId, regionIsPicked: true, window: undefined });
}

/** Enters with one tap: using the stored session, otherwise this device's guest, otherwise a new guest. */
export async function enterAtOnce(): Promise<void> {
  if (useGate.getState().entering) return;
  useGate.setState({ entering: true, error: '', guestIsUnknown: false });
  try {
    if (apiClient.loggedIn)
      await apiClient.resumeSession().then(() => enterWithRole('', !hasSelectedRegion()));
    else await apiClient.guestLogin().then(() => enterSignedIn());
  } catch (error) {
    useGate.setState({
      error: (error as Error).message,
      guestIsUnknown: error instanceof UnknownGuestError,
    });
    void probeRegions();
  }
  useGate.setState({ entering: false });
}

export function startOver(): Promise<void> {
  apiClient.forgetGuest();
  return enterAtOnce();
}

/** Enters the region in which the account last played, unless the player has chosen another one. */
export function enterSignedIn(roleName?: string): Promise<void> {
  return enterWithRole(roleName, !useGate.getState().regionIsPicked);
}

export function playOffline(): void {
  apiClient.setSessionAside();
  enterOffline();
}

async function enterWithRole(roleName: string | undefined, prefersLastRole: boolean): Promise<void> {
  const role = await ensureRole(roleName, undefined, prefersLastRole);
  await enterRegion(role.regionId);
}

function arrivingState(): GateState {
  return {
    accountId: apiClient.accountId,
    regionId: getSelectedRegionId(),
    regionIsPicked: false,
    window: undefined,
    entering: false,
    error: '',
    guestIsUnknown: false,
  };
}
