import { getNativePlatform } from '#battle/native-bridge';

/** The properties of a device that these functions check. Missing ones are read from the page. */
export interface DeviceProbe {
  width?: number;
  height?: number;
  coarsePointer?: boolean;
  finePointer?: boolean;
  maxTouchPoints?: number;
  userAgent?: string;
}

const PHONE_AGENT = /android|iphone|ipad|ipod|mobile/i;

/**
 * Whether the game is played by touch. On such a device, the app is turned when the screen is held upright.
 */
export function isTouchDevice(probe?: DeviceProbe): boolean {
  return judgeDevice(probe, ({ width, height, coarsePointer, finePointer, maxTouchPoints, userAgent }) => {
    const isTabletSized = Math.max(width, height) <= 1366 && Math.min(width, height) <= 1024;
    // A narrow window on a laptop with a touch screen has a tablet's size, too.
    const isTablet = maxTouchPoints > 0 && isTabletSized && !finePointer;
    return coarsePointer || PHONE_AGENT.test(userAgent) || isTablet;
  });
}

/** Whether the device gets the defaults of a phone or tablet. */
export function isMobileDevice(probe?: DeviceProbe): boolean {
  return judgeDevice(probe, ({ width, height, coarsePointer, finePointer, maxTouchPoints, userAgent }) => {
    if (PHONE_AGENT.test(userAgent)) return true;
    if (finePointer && isDesktopViewport(width, height)) return false;
    if (coarsePointer) return true;
    if (Math.max(width, height) > 1024) return false;
    return Math.min(width, height) <= 600 || (!finePointer && maxTouchPoints > 0);
  });
}

export function isDesktopViewport(width: number, height: number): boolean {
  return width >= 1024 && height >= 600;
}

/** Native shells report their device themselves, whatever their web view claims. */
function judgeDevice(
  probe: DeviceProbe | undefined,
  judge: (device: Required<DeviceProbe>) => boolean,
): boolean {
  const platform = getNativePlatform();
  if (platform) return platform === 'android';
  const page = typeof window === 'undefined' ? undefined : window;
  if (!page && !probe) return false;
  return judge({
    width: probe?.width ?? page?.innerWidth ?? 0,
    height: probe?.height ?? page?.innerHeight ?? 0,
    coarsePointer: probe?.coarsePointer ?? hasCoarsePointer(),
    finePointer: probe?.finePointer ?? matches('(pointer: fine)'),
    maxTouchPoints: probe?.maxTouchPoints ?? page?.navigator?.maxTouchPoints ?? 0,
    userAgent: probe?.userAgent ?? page?.navigator?.userAgent ?? '',
  });
}

/** Whether a finger is the main pointer, which it isn't on a laptop with a touch screen. */
export function hasCoarsePointer(): boolean {
  return matches('(pointer: coarse)');
}

/** Whether the player has asked the system for less motion. */
export function prefersReducedMotion(): boolean {
  return matches('(prefers-reduced-motion: reduce)');
}

function matches(query: string): boolean {
  return globalThis.matchMedia?.(query).matches ?? false;
}
