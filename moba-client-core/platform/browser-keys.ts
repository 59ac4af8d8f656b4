const STEALING = /^(Alt|F[1-4]|F[6-9]|F10)$/;

/**
 * For each key that a fight or a walk meets, when it goes down and when it comes up. A browser would open its menu at
 * Alt and F10, go to its address at F6, and search the page at a letter, a quote or a slash: after that the game hears
 * nothing more. Chords with Ctrl stay the browser's, and F5 loads the page anew.
 */
export function keepFromBrowser(event: KeyboardEvent): void {
  const { key, ctrlKey, metaKey } = event;
  const isTyped = key.length === 1 && key !== ' ' && !ctrlKey && !metaKey;
  if (isTyped || STEALING.test(key)) event.preventDefault();
}
