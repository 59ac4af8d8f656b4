import { pressKey, releaseKey } from '#app/battle/input/key-press';
import type { PcInputController } from '#app/battle/input/pc-input-controller';

const LOCKED_KEYS = ['KeyQ', 'KeyW', 'KeyE', 'KeyR'];

/**
 * Forwards events of the page to the controller until the signal is aborted. Releases are forwarded even
 * while the controller is disabled.
 */
export function listenToPage(input: PcInputController, signal: AbortSignal): void {
  const { element, mouse, pointer } = input;
  const options = { signal };
  element.addEventListener('contextmenu', (event) => event.preventDefault(), options);
  element.addEventListener('pointerdown', (event) => input.enabled && mouse.press(event), options);
  // Players walk on while they type. If "pointerdown" were prevented instead, there would be no "mouseup" below.
  const keepFocus = (event: MouseEvent): void => {
    const mayWalk = event.button > 0 || input.settings.leftClickMove;
    if (input.enabled && mayWalk) event.preventDefault();
  };
  element.addEventListener('mousedown', keepFocus, options);
  element.addEventListener('wheel', (event) => input.enabled && mouse.turnWheel(event), {
    signal,
    passive: false,
  });
  window.addEventListener('pointermove', (event) => input.enabled && mouse.move(event), options);
  window.addEventListener('pointerup', (event) => mouse.release(event), options);
  window.addEventListener('pointercancel', (event) => mouse.release(event), options);
  // The browser's Back button lies under the thumb. A slip would open the menu in mid-fight.
  const keepFromBack = (event: MouseEvent): void => {
    if (event.button > 2 && input.enabled && !input.isWatching() && !input.isUiBlockingWorld())
      event.preventDefault();
  };
  window.addEventListener('mouseup', keepFromBack, options);
  window.addEventListener('keydown', (event) => input.enabled && pressKey(input, event), options);
  window.addEventListener('keyup', (event) => releaseKey(input, event), options);

  window.addEventListener('blur', () => input.releaseAll(), options);
  document.addEventListener('visibilitychange', () => document.hidden && input.releaseAll(), options);
  const leavePage = (): void => {
    pointer.releaseCamera();
    input.refreshCursor();
  };
  document.documentElement.addEventListener('pointerleave', leavePage, options);

  window.addEventListener('resize', pointer.forgetRect, options);
  window.addEventListener('scroll', pointer.forgetRect, { signal, capture: true });
  document.addEventListener('fullscreenchange', pointer.forgetRect, options);
  document.addEventListener('fullscreenchange', () => lockSkillKeys(input.enabled), options);
}

/** Only in fullscreen mode can a page use Ctrl+W and similar combinations. */
export async function lockSkillKeys(isWanted: boolean): Promise<void> {
  const { keyboard } = navigator as Navigator & {
    keyboard?: { lock?(keys: string[]): Promise<void>; unlock?(): void };
  };
  try {
    if (isWanted && document.fullscreenElement) await keyboard?.lock?.(LOCKED_KEYS);
    else keyboard?.unlock?.();
  } catch {
    // The browser does not support this, so its own key combinations stay active.
  }
}
