import { detectWebPlatform } from '#client/platform/web-platform-adapter';
import { SERVER_REGIONS } from '#shared/account/server-regions';
import { apiClient } from './api-client';

const DEVICE_KEY = 'vantor_rift_region';
const DEFAULT_REGION_ID = SERVER_REGIONS.at(-1)!.id;

/** Private windows may refuse to store the choice. It then lasts until the page is closed. */
const { storage } = detectWebPlatform();

/** By storage key. Another tab may be in another region, and its choice must not take this page there. */
const chosenHere = new Map<string, string>();

/**
 * Returns the region chosen by the account, otherwise that of the device, otherwise the default for new
 * players.
 */
export function getSelectedRegionId(): string {
  const chosen = chosenHere.get(currentKey()) || storage.get(currentKey()) || storage.get(DEVICE_KEY);
  return SERVER_REGIONS.find((region) => region.id === chosen)?.id ?? DEFAULT_REGION_ID;
}

/** Whether the signed-in account has chosen or entered a region on this device. */
export function hasSelectedRegion(): boolean {
  return Boolean(storage.get(currentKey()));
}

export function saveSelectedRegionId(regionId: string): void {
  chosenHere.set(currentKey(), regionId);
  storage.set(currentKey(), regionId);
}

function currentKey(): string {
  return apiClient.loggedIn ? `${DEVICE_KEY}:${apiClient.accountId}` : DEVICE_KEY;
}
