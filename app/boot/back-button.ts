import { ADVENTURES, MATCH_SCREENS, useShell } from '#app/shell/shell-model';
import { say } from '#ui/language/i18n';
import { showToast } from '#ui/layers/toast-store';
import { closeTopWindow } from '#ui/layers/use-window-keys';

/**
 * How often Back can be pressed in a row without leaving the page. Browsers only count entries that were added
 * after a touch, so each touch adds those that are missing.
 */
const SPARE_ENTRIES = 4;

let depth = 0;

/** Makes the Back button of phones and browsers go back inside the game instead of leaving it. */
export function followBackButton(): void {
  depth = depthOfEntry();
  const addEntries = (): void => {
    while (depth < SPARE_ENTRIES) history.pushState({ depth: ++depth }, '');
  };
  addEventListener('pointerup', addEntries, true);
  addEventListener('popstate', () => {
    const isBack = depthOfEntry() < depth;
    depth = depthOfEntry();
    if (isBack) goBack();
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

/** A press may be a slip. Only the next one leaves the page or closes an installed app, unless a touch comes first. */
function leaveGame(): void {
  const entries = depth;
  depth = 0;
  if (entries > 0) history.go(-entries);
  showToast(say('再按一次返回键即可退出', 'Press Back once more to leave'));
}

function depthOfEntry(): number {
  const { depth } = (history.state ?? {}) as { depth?: unknown };
  return typeof depth === 'number' ? depth : 0;
}
