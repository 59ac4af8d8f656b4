/** Around a window that covers more than this share of the picture, only narrow, darkened margins can be seen. */
const NEARLY_ALL = 0.85;

const openWindows: HTMLElement[] = [];

/** Registers a window until the returned function is called. */
export function noteOpenWindow(window: HTMLElement): () => void {
  openWindows.push(window);
  return () => void openWindows.splice(openWindows.indexOf(window), 1);
}

/** Whether a window darkens the picture. Windows can have pictures of their own. */
export function isBehindWindow(picture: Element): boolean {
  const top = openWindows.at(-1);
  return top?.getAttribute('aria-modal') === 'true' && !top.contains(picture);
}

/** Whether a window covers so much of the picture that nobody watches the rest. */
export function isCovered(picture: HTMLElement): boolean {
  return openWindows.some((window) => areaOf(window) > NEARLY_ALL * areaOf(picture));
}

function areaOf({ offsetWidth, offsetHeight }: HTMLElement): number {
  return offsetWidth * offsetHeight;
}
