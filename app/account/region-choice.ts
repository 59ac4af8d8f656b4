import { SERVER_REGIONS } from '#shared/account/server-regions';
import { apiClient } from './api-client';

const DEVICE_KEY = 'vantor_rift_region';
const DEFAULT_REGION_ID = SERVER_REGIONS.at(-1)!.id;

/**
 * Returns the region chosen by the account, otherwise that of the device, otherwise the default for new
 * players.
 */
export function getSelectedRegionId(): string {
  try {
    const chosen = localStorage.getItem(currentKey()) || localStorage.getItem(DEVICE_KEY);
    return SERVER_REGIONS.find((region) => region.id === chosen)?.id ?? DEFAULT_REGION_ID;
  } catch {
    return DEFAULT_REGION_ID;
  }
}

export function saveSelectedRegionId(regionId: string): void {
  try {
    localStorage.setItem(currentKey(), regionId);
  } catch {
    // Private windows may refuse to store the choice. The default region is used then.
  }
}

function currentKey(): string {
  return apiClient.loggedIn ? `${DEVICE_KEY}:${apiClient.accountId}` : DEVICE_KEY;
}
