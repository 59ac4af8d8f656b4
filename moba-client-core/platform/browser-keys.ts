/**
 * For each key that a fight or a walk meets. A browser would open its menu at Alt, and begin to search the page at a
 * letter, a quote or a slash, after which the game hears nothing more. Chords with Ctrl stay the browser's.
 */
export function keepFromBrowser(event: KeyboardEvent): void {
  const { key, ctrlKey, metaKey } = event;
  const isTyped = key.length === 1 && key !== ' ' && !ctrlKey && !metaKey;
  if (isTyped || key === 'Alt') event.preventDefault();
}
