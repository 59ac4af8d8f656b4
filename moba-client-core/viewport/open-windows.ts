/* Pictures that move are not drawn behind windows that hide them. */

/** A window hides a picture if it covers this share of it; the rest is dark. */
const HIDING_SHARE = 0.8;

const openWindows: Element[] = [];

/** Registers a window until the returned function is called. */
export function noteOpenWindow(window: Element): () => void {
  openWindows.push(window);
  return () => void openWindows.splice(openWindows.indexOf(window), 1);
}

/** Whether a window darkens the picture. Windows can have pictures of their own. */
export function isBehindWindow(picture: Element): boolean {
  const top = openWindows.at(-1);
  return top?.getAttribute('aria-modal') === 'true' && !top.contains(picture);
}

export function isHiddenByWindow(picture: Element): boolean {
  if (!isBehindWindow(picture)) return false;
  const { width, height } = picture.getBoundingClientRect();
  const cover = openWindows.at(-1)!.getBoundingClientRect();
  return cover.width * cover.height > HIDING_SHARE * width * height;
}
