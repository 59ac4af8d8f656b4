import type { DeviceFields } from '#shared/account-api/accounts';

const DEVICE_ID_KEY = 'vantor_rift_device_id';
const PHONE_SIDE_BELOW = 900;

/** What the client needs from the page. Tests use a separate device for each client. */
export interface Device {
  /** Empty for the origin of the page. */
  origin: string;
  /** The function and all uses of the storage may throw. */
  storage(): Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>;
  fetch(url: string, init: RequestInit): Promise<Response>;
}

export const THIS_PAGE: Device = {
  origin: '',
  storage: () => localStorage,
  fetch: (url, init) => fetch(url, init),
};

let unstoredDeviceId: string | undefined;

export function getDeviceId(device: Device): string | undefined {
  // Pages without HTTPS have no function for creating UUIDs.
  unstoredDeviceId ??= globalThis.crypto?.randomUUID?.();
  try {
    const stored = device.storage().getItem(DEVICE_ID_KEY);
    if (stored) return stored;
    if (unstoredDeviceId) device.storage().setItem(DEVICE_ID_KEY, unstoredDeviceId);
  } catch {
    // Without storage, the id is lost when the page is closed.
  }
  return unstoredDeviceId;
}

export function detectDeviceClass(): DeviceFields['deviceClass'] {
  if (typeof window === 'undefined') return 'pc';
  const offersTouch = 'ontouchstart' in window || navigator.maxTouchPoints > 0;
  return offersTouch && Math.min(screen.width, screen.height) < PHONE_SIDE_BELOW ? 'mobile' : 'pc';
}

/**
 * Prevents several pages of the site from running the task at the same time, if the platform supports it.
 */
export async function withWebLock<Result>(name: string, task: () => Promise<Result>): Promise<Result> {
  let result: Promise<Result> | undefined;
  const run = () => (result ??= task());
  // A page that may not store anything gets no lock, either.
  await globalThis.navigator?.locks?.request(name, run).catch(() => {});
  return run();
}
