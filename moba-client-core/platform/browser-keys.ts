const STEALING = /^(Alt|F[1-4]|F[6-9]|F10)$/;

/**
 * Call this for each key that the game uses, both when it is pressed and when it is released. Otherwise the
 * browser would open its menu with Alt and F10, focus the address bar with F6, and start a search with
 * letters, quotes or slashes, and the game would receive no further keys. Shortcuts with Ctrl, and F5, are
 * left to the browser.
 */
export function keepFromBrowser(event: KeyboardEvent): void {
  const { key, ctrlKey, metaKey } = event;
  const isTyped = key.length === 1 && key !== ' ' && !ctrlKey && !metaKey;
  if (isTyped || STEALING.test(key)) event.preventDefault();
}
