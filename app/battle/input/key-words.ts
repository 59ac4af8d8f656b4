/**
 * The chord that learns a skill, as the player can use it now. Outside a locked keyboard the browser takes some letters
 * with Ctrl for itself: W closes the page, R loads it anew.
 */
export function learnChord(key: string): string {
  return isKeyboardKept() ? `Ctrl+${key}` : `Alt+Shift+${key}`;
}

function isKeyboardKept(): boolean {
  return 'keyboard' in navigator && Boolean(document.fullscreenElement);
}
