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
