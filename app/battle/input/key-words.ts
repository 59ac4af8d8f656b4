import { formatKeyCodeLabel } from '#shared/input/keybinds';

/** What keys do together with Ctrl, whatever else they are bound to. */
export const CTRL_KEYS = {
  emotes: ['Digit1', 'Digit2', 'Digit3', 'Digit4'],
  performanceDisplay: 'KeyF',
  undoTrade: 'KeyZ',
} as const;

const TAKEN_WITH_CTRL = Object.values(CTRL_KEYS).flat().map(formatKeyCodeLabel);

/**
 * The key combination for upgrading a skill. Unless the keyboard is locked, the browser uses some
 * combinations itself: Ctrl+W closes the page, Ctrl+T opens another.
 */
export function learnChord(key: string): string {
  return isKeyboardKept() && !TAKEN_WITH_CTRL.includes(key) ? `Ctrl+${key}` : `Alt+Shift+${key}`;
}

function isKeyboardKept(): boolean {
  return 'keyboard' in navigator && Boolean(document.fullscreenElement);
}
