import { isVirtualLandscapeActive } from '#client/viewport/virtual-landscape';

/** Pixels that notches and rounded corners take from each side, as the player sees the view. */
export interface SafeAreaInsets {
  top: number;
  right: number;
  bottom: number;
  left: number;
}

let cached: { insets: SafeAreaInsets; isTurned: boolean } | undefined;

/** The record is only updated when the window changes, because reading styles is slow. */
export function readSafeAreaInsets(): SafeAreaInsets {
  if (typeof window === 'undefined' || typeof document === 'undefined')
    return { top: 0, right: 0, bottom: 0, left: 0 };
  const isTurned = isVirtualLandscapeActive();
  if (cached?.isTurned === isTurned) return cached.insets;
  // Uses the capture phase, so that it runs before other listeners that measure the page. Adding the same
  // listener again has no effect.
  for (const change of ['resize', 'orientationchange']) {
    window.addEventListener(change, clearSafeAreaCache, { passive: true, capture: true });
  }
  const style = getComputedStyle(document.documentElement);
  const read = (side: keyof SafeAreaInsets): number => {
    const pixels = Number.parseFloat(style.getPropertyValue(`--sai-${side}`));
    return Number.isFinite(pixels) && pixels > 0 ? pixels : 0;
  };
  const insets = isTurned
    ? { top: read('right'), right: read('bottom'), bottom: read('left'), left: read('top') }
    : { top: read('top'), right: read('right'), bottom: read('bottom'), left: read('left') };
  cached = { insets, isTurned };
  return insets;
}

function clearSafeAreaCache(): void {
  cached = undefined;
}
