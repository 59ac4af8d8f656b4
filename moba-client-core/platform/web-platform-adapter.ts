/*
 * Puts storage, vibration, fullscreen and touch detection behind one interface, so that callers
 * need not ask what the environment offers. `detectWebPlatform` finds out the kind of page and
 * hands it to `createWebPlatformAdapter`, which builds the functions around it. The only state is
 * each adapter's own memory of values that the storage refused.
 */
import { attempt } from '#client/platform/attempt';

export type WebPlatformKind = 'web' | 'pwa' | 'minigame';

/** Functions of the page's environment: a browser, an installed app or a mini-game. None of them throws. */
export interface WebPlatformAdapter {
  kind: WebPlatformKind;
  isTouchPreferred(): boolean;
  getSafeAreaInsets(): { top: number; right: number; bottom: number; left: number };
  storage: KeyValueStorage;
  haptics: { impact(strength: 'light' | 'medium' | 'heavy'): void };
  canInstallPwa(): boolean;
  /** Returns whether the request was granted. */
  requestFullscreen(element?: Element): Promise<boolean>;
  vibrate(pattern: number | number[]): void;
}

export interface KeyValueStorage {
  get(key: string): string | null;
  set(key: string, value: string): void;
  remove(key: string): void;
}

/**
 * In CSS pixels. A narrower window counts as a touch device even if it reports no touch points.
 */
const NARROW_WINDOW = 820;
const IMPACT_MS = { light: 10, medium: 18, heavy: 32 };

/** The adapter for the environment of this page. */
export function detectWebPlatform(): WebPlatformAdapter {
  if (typeof window === 'undefined') return createWebPlatformAdapter();
  // Tested before the display mode, so that a mini-game is not taken for a web page or an
  // installed app.
  if ('wx' in window || 'tt' in window) return createWebPlatformAdapter('minigame');
  return createWebPlatformAdapter(
    globalThis.matchMedia?.('(display-mode: standalone)').matches ? 'pwa' : 'web',
  );
}

export function createWebPlatformAdapter(kind: WebPlatformKind = 'web'): WebPlatformAdapter {
  return {
    kind,
    isTouchPreferred: () =>
      typeof window !== 'undefined' && (window.innerWidth < NARROW_WINDOW || navigator.maxTouchPoints > 0),
    getSafeAreaInsets: () => ({ top: 0, right: 0, bottom: 0, left: 0 }),
    storage: createStorage(),
    haptics: { impact: (strength) => vibrate(IMPACT_MS[strength] ?? IMPACT_MS.light) },
    canInstallPwa: () => kind !== 'minigame',
    requestFullscreen,
    vibrate,
  };
}

/**
 * Values that the page's storage refuses are kept in memory, and take precedence over older ones in the
 * storage.
 */
function createStorage(): KeyValueStorage {
  const refused = new Map<string, string>();
  return {
    // `??` passes over only null and undefined, so an empty string kept in memory is still found.
    get: (key) => refused.get(key) ?? attempt(() => localStorage.getItem(key)) ?? null,
    set(key, value) {
      try {
        localStorage.setItem(key, value);
        // Otherwise the older refused value would go on hiding the one just stored.
        refused.delete(key);
      } catch {
        refused.set(key, value);
      }
    },
    remove(key) {
      refused.delete(key);
      attempt(() => localStorage.removeItem(key));
    },
  };
}

async function requestFullscreen(element?: Element): Promise<boolean> {
  try {
    // Inside the `try`, because without a page the mere mention of `document` throws.
    const target: Element & { webkitRequestFullscreen?(): void } = element ?? document.documentElement;
    // `call` keeps the element as `this`. Where neither method exists, the call throws and the
    // result is false.
    await (target.requestFullscreen ?? target.webkitRequestFullscreen).call(target);
    return true;
  } catch {
    return false;
  }
}

function vibrate(pattern: number | number[]): void {
  attempt(() => navigator.vibrate(pattern));
}
