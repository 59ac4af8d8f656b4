import { detectWebPlatform } from '#client/platform/web-platform-adapter';

const { storage } = detectWebPlatform();

/** What the device keeps for this player; nothing where it keeps nothing that can be read. */
export function readStored(key: string): unknown {
  try {
    return JSON.parse(storage.get(key) ?? '');
  } catch {
    return undefined;
  }
}

/** Private windows may refuse: then the record lasts as long as the page. */
export function writeStored(key: string, value: unknown): void {
  storage.set(key, JSON.stringify(value));
}

/** A stored count, if it is one. */
export function wholeOr(value: unknown, otherwise: number): number {
  return typeof value === 'number' && Number.isSafeInteger(value) && value >= 0 ? value : otherwise;
}
