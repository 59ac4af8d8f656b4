/** Labels of keys that do something else with Ctrl: emotes, the performance display, and taking back a purchase. */
const TAKEN_WITH_CTRL = ['1', '2', '3', '4', 'F', 'Z'];

/**
 * The key combination for upgrading a skill. Unless the keyboard is locked, the browser uses some
 * combinations itself: Ctrl+W closes the page, Ctrl+R reloads it.
 */
export function learnChord(key: string): string {
  return isKeyboardKept() && !TAKEN_WITH_CTRL.includes(key) ? `Ctrl+${key}` : `Alt+Shift+${key}`;
}

function isKeyboardKept(): boolean {
  return 'keyboard' in navigator && Boolean(document.fullscreenElement);
}
