import { detectWebPlatform } from '#client/platform/web-platform-adapter';

const { storage } = detectWebPlatform();

/** Returns a value stored on this device, or undefined if it does not exist or cannot be read. */
export function readStored(key: string): unknown {
  try {
    return JSON.parse(storage.get(key) ?? '');
  } catch {
    return undefined;
  }
}

/**
 * If the browser refuses to store data, as in private windows, the value is kept until the page is closed.
 */
export function writeStored(key: string, value: unknown): void {
  storage.set(key, JSON.stringify(value));
}

export const deviceRecords = { read: readStored, write: writeStored };

/** Returns the value if it is a whole number from 0 up. */
export function wholeOr(value: unknown, otherwise: number): number {
  return typeof value === 'number' && Number.isSafeInteger(value) && value >= 0 ? value : otherwise;
}
