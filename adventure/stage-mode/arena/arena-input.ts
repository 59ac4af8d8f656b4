/*
 * Turns keyboard and mouse events of the page into calls on the arena and its controls. Mouse
 * presses become clicks or are left to the mouse gestures. Key presses are filtered first by text
 * fields, open windows and key repeats, and only then mapped to an action. Held keys are kept in
 * `controls.pressedKeys`, which the controls read for steering on each tick, so each way of losing
 * a key release has to clear that set.
 */
import type { Arena } from '#adventure/stage-mode/arena/arena';
import { listenToMouse } from '#adventure/world-scene/mouse-gestures';
import { keepFromBrowser } from '#client/platform/browser-keys';
import { keysIn, mapKeyToAction } from '#shared/input/key-actions';

const [LEFT, MIDDLE, RIGHT] = [0, 1, 2];

/** Handles keyboard and mouse input of the page until the signal is aborted. */
export function listenToDesk(arena: Arena, signal: AbortSignal): void {
  const { controls, view } = arena;
  const press = (event: MouseEvent): boolean => {
    const { button } = event;
    const isMoba = controls.scheme === 'moba';
    // True means that the arena gets no click. In 'moba' the right button gives orders, so it
    // needs Alt to end up here.
    if (button === MIDDLE || (button === RIGHT && (!isMoba || event.altKey))) return true;
    if (button !== LEFT && button !== RIGHT) return false;
    // The flag is true for the button that may send the hero walking: right in 'moba', left
    // otherwise. A left click in 'moba' passes false.
    arena.click(event, button === RIGHT || !isMoba);
    return false;
  };
  const endDrag = listenToMouse(view, { press }, signal);
  // A key released while the page has no focus sends no keyup here, so without this the hero would
  // keep walking.
  const letGo = (): void => {
    endDrag();
    view.touchHud?.resetAllPointers();
    controls.letGo();
  };

  const onKeyUp = (event: KeyboardEvent): void => {
    keepFromBrowser(event);
    // Runs even while a window is open or a text field has the focus, so a key pressed before that
    // doesn't stay held.
    controls.pressedKeys.delete(event.code);
  };

  const options = { signal };
  addEventListener('keydown', (event) => onKeyDown(arena, event), options);
  addEventListener('keyup', onKeyUp, options);
  addEventListener('blur', letGo, options);
  document.addEventListener('visibilitychange', letGo, options);
  // Input is dropped when the page is hidden and when it returns, but only hiding pauses.
  document.addEventListener('visibilitychange', () => document.hidden && arena.pauseInAbsence(), options);
}

function onKeyDown(arena: Arena, event: KeyboardEvent): void {
  const { controls } = arena;
  const { keybinds } = arena.setup;
  const { code, repeat, target, ctrlKey, altKey, shiftKey } = event;
  if (target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea')))
    return;
  keepFromBrowser(event, !arena.isPaused);
  // Windows handle the Escape key themselves.
  const { openWindow } = arena.store.getState();
  if (openWindow) {
    // Ignoring repeats keeps the key press that opened the shop from closing it again while it is
    // held.
    if (openWindow === 'shop' && !repeat && code === keysIn(controls.scheme, keybinds).shop)
      arena.showWindow(null);
    return;
  }
  // Comes before the repeat check, so a direction key still held when a window closes counts again
  // with its next repeat.
  controls.pressedKeys.add(code);
  // A held Tab would lead the focus out of the game.
  if (repeat && code === 'Tab') event.preventDefault();
  if (repeat) return;
  // Casts by key read `aimPoint`, so the aim is updated before the action runs.
  arena.aimAtPointer();
  const { scheme, aimingSlot } = controls;
  const action = mapKeyToAction(code, keybinds, {
    scheme,
    ctrlKey,
    altKey,
    shiftKey,
    hasActiveAim: aimingSlot !== null,
    allowAgilityDodge: true,
  });
  if (!action) {
    if (code === 'KeyV') arena.view.orbit.toggleViewPreset();
    return;
  }
  if (['cast_slot', 'dodge', 'center_camera'].includes(action.kind)) event.preventDefault();
  // `controls.act` has no case for the shop, which is a window of the arena and not an order to
  // the hero.
  if (action.kind === 'shop') arena.showWindow('shop');
  else controls.act(action);
}
