const STEALING = /^(Alt|F[1-4]|F[6-9]|F10)$/;
/** All but C, which copies, and T, which opens a tab whatever a page does. */
const LETTERS_WITH_CTRL = /^[abd-su-z]$/i;

/**
 * Call this for each key that the game uses, both when it is pressed and when it is released. Otherwise the
 * browser would open its menu with Alt and F10, focus the address bar with F6, and start a search with
 * letters, quotes or slashes, and the game would receive no further keys. In a fight, Ctrl is often still held for
 * the next key, which would save or print the page, and Ctrl+R is also tried in the shop, to learn a skill. In the
 * menu and for watchers, shortcuts with Ctrl are left to the browser, and F5 always.
 */
export function keepFromBrowser(event: KeyboardEvent, isFighting = false): void {
  const { key, ctrlKey, metaKey } = event;
  const mayBeTaken = !ctrlKey || (isFighting && LETTERS_WITH_CTRL.test(key));
  const isTyped = key.length === 1 && key !== ' ' && !metaKey && mayBeTaken;
  if (isTyped || STEALING.test(key)) event.preventDefault();
}
