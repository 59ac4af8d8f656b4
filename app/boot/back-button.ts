import { ADVENTURES, MATCH_SCREENS, useShell } from '#app/shell/shell-model';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { closeTopWindow } from '#ui/layers/use-window-keys';

/**
 * How often Back can be pressed in a row without leaving the page. Browsers only count entries that were added
 * after a touch, so each touch adds those that are missing.
 */
const SPARE_ENTRIES = 4;

/** If the page is still open after this time, there was no other to return to. */
const STILL_HERE_MS = 700;

let isLeaving = false;

/** Makes the Back button of phones and browsers go back inside the game instead of leaving it. */
export function followBackButton(): void {
  let depth = depthOfEntry();
  const addEntries = (): void => {
    while (depth < SPARE_ENTRIES && !isLeaving) history.pushState({ depth: ++depth }, '');
  };
  addEventListener('pointerup', addEntries, true);
  addEventListener('popstate', () => {
    const isBack = depthOfEntry() < depth;
    depth = depthOfEntry();
    if (isLeaving) history.back();
    else if (isBack) goBack();
  });
}

/** Closes the top window, presses the screen's own back or menu button, or leaves the game. */
function goBack(): void {
  if (closeTopWindow()) return;
  const button = document.querySelector<HTMLElement>('[data-way-back]');
  const { screen } = useShell.getState();
  if (button) button.click();
  else if (screen === 'battle')
    void import('#app/battle/battle-panels').then(({ goBackInBattle }) => goBackInBattle());
  // While the lanes of a draft are shown or a trial is loading, there is no way back.
  else if (![...MATCH_SCREENS, ...ADVENTURES].includes(screen)) leaveGame();
}

/** Returns to the page before the game. An installed app has none, but there the next Back closes it. */
function leaveGame(): void {
  isLeaving = true;
  const depth = depthOfEntry();
  if (depth > 0) history.go(-depth);
  else history.back();
  setTimeout(() => {
    isLeaving = false;
    showToast(say('再按一次返回键即可退出', 'Press Back once more to leave'));
  }, STILL_HERE_MS);
}

function depthOfEntry(): number {
  const { depth } = (history.state ?? {}) as { depth?: unknown };
  return typeof depth === 'number' ? depth : 0;
}
