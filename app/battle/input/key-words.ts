/**
 * The key combination for upgrading a skill. Unless the keyboard is locked, the browser uses some
 * combinations itself: Ctrl+W closes the page, Ctrl+R reloads it.
 */
export function learnChord(key: string): string {
  return isKeyboardKept() ? `Ctrl+${key}` : `Alt+Shift+${key}`;
}

function isKeyboardKept(): boolean {
  return 'keyboard' in navigator && Boolean(document.fullscreenElement);
}
