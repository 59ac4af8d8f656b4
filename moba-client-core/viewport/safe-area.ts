import { isVirtualLandscapeActive } from '#client/viewport/virtual-landscape';

/** Pixels that notches and rounded corners take from each side, as the player sees the view. */
export interface SafeAreaInsets {
  top: number;
  right: number;
  bottom: number;
  left: number;
}

const WINDOW_CHANGES = ['resize', 'orientationchange'];

let cached: { insets: SafeAreaInsets; isTurned: boolean } | undefined;

/** The record is only updated when the window changes, because reading styles is slow. */
export function readSafeAreaInsets(): SafeAreaInsets {
  if (typeof window === 'undefined' || typeof document === 'undefined')
    return { top: 0, right: 0, bottom: 0, left: 0 };
  const isTurned = isVirtualLandscapeActive();
  if (cached?.isTurned === isTurned) return cached.insets;
  // Adding the same listener again has no effect.
  for (const change of WINDOW_CHANGES) window.addEventListener(change, clearSafeAreaCache, { passive: true });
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

/**
 * Calls back whenever an element's size or the insets may have changed. A phone that is turned upside down
 * keeps its size, but its notch is now on the other side. Returns a function that ends this.
 */
export function watchUsableArea(element: Element, onChange: () => void): () => void {
  const observer = new ResizeObserver(onChange);
  observer.observe(element);
  const measureAnew = (): void => {
    // Listeners of the window run in the order in which they were added, so this one may be the first.
    clearSafeAreaCache();
    onChange();
  };
  for (const change of WINDOW_CHANGES) window.addEventListener(change, measureAnew);
  return () => {
    observer.disconnect();
    for (const change of WINDOW_CHANGES) window.removeEventListener(change, measureAnew);
  };
}

function clearSafeAreaCache(): void {
  cached = undefined;
}
