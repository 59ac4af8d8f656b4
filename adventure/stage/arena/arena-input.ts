/*
 * Turns the page's pointer and keyboard events into calls on an arena's controls, camera and
 * windows. listenToDesk registers every listener with the same signal, so aborting it removes them
 * together, and it keeps the current camera drag in its closure. Key presses go through onKeyDown,
 * which sorts out text fields, open windows and repeats before it maps a key to an action.
 */
import type { Arena } from '#adventure/stage/arena/arena';
import { pointerDragToOrbit } from '#adventure/world-scene/touch-hud-bridge';
import { keepFromBrowser } from '#client/platform/browser-keys';
import { capturePointer } from '#client/viewport/touch-surface';
import { mapKeyToAction } from '#shared/input/key-actions';
import { resolveKeybinds } from '#shared/input/keybinds';

const [LEFT, MIDDLE, RIGHT] = [0, 1, 2];

/** Handles keyboard and mouse input of the page until the signal is aborted. */
export function listenToDesk(arena: Arena, signal: AbortSignal): void {
  const { controls, view } = arena;
  const canvas = view.canvases.scene;
  let drag: { x: number; y: number } | null = null;

  const onPointerDown = (event: PointerEvent): void => {
    if (view.touchHud) return;
    const { button } = event;
    const isMoba = controls.scheme === 'moba';
    // The middle button turns the camera in every scheme. The right one does so outside 'moba', or
    // inside it with Alt held; a plain right click in 'moba' falls through to the click below.
    if (button === MIDDLE || (button === RIGHT && (!isMoba || event.altKey))) {
      drag = { x: event.clientX, y: event.clientY };
      capturePointer(canvas, event.pointerId);
    } else if (button === LEFT || button === RIGHT) {
      const { enemies, visuals } = arena.scene;
      const point = view.groundUnder(event);
      if (point && controls.click(point, button === RIGHT || !isMoba, (id) => enemies.get(id)))
        visuals.showMoveMarker(point.x, point.z);
    }
  };
  const onPointerMove = (event: PointerEvent): void => {
    if (drag) {
      const { dx, dy } = pointerDragToOrbit(event.clientX - drag.x, event.clientY - drag.y);
      view.orbit.orbitBy(dx, dy);
      // Moving the start along makes the next event measure only its own step. From x = 100 to 110
      // to 115 the camera gets 10 and then 5; with a fixed start it would get 10 and then 15.
      drag = { x: event.clientX, y: event.clientY };
    } else arena.view.pointer = event;
  };
  const endDrag = (): void => {
    drag = null;
  };
  // A page without focus receives no keyup, so held input is dropped here. Otherwise a key held
  // while switching windows would stay in pressedKeys.
  const letGo = (): void => {
    endDrag();
    view.touchHud?.resetAllPointers();
    controls.letGo();
  };

  // Works even while a window is open, so a key that was held when the window appeared is still
  // released.
  const onKeyUp = (event: KeyboardEvent): void => {
    keepFromBrowser(event);
    controls.pressedKeys.delete(event.code);
  };

  const options = { signal };
  canvas.addEventListener('pointerdown', onPointerDown, options);
  canvas.addEventListener('pointermove', onPointerMove, options);
  canvas.addEventListener('wheel', ({ deltaY }) => view.orbit.zoomBy(deltaY), { signal, passive: true });
  canvas.addEventListener('contextmenu', (event) => event.preventDefault(), options);
  // Listens on the window rather than the canvas, so a release elsewhere on the page also ends the
  // drag.
  addEventListener('pointerup', endDrag, options);
  addEventListener('keydown', (event) => onKeyDown(arena, event), options);
  addEventListener('keyup', onKeyUp, options);
  addEventListener('blur', letGo, options);
  document.addEventListener('visibilitychange', letGo, options);
  document.addEventListener('visibilitychange', () => document.hidden && arena.pauseInAbsence(), options);
}

function onKeyDown(arena: Arena, event: KeyboardEvent): void {
  const { controls } = arena;
  const { keybinds } = arena.setup;
  const { code, repeat, target, ctrlKey, altKey, shiftKey } = event;
  if (target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea')))
    return;
  keepFromBrowser(event);
  // Windows handle the Escape key themselves.
  const { openWindow } = arena.store.getState();
  // An open window keeps keys from the controls, except that the shop's own key closes the shop.
  // Ignoring repeats stops a held key from closing the shop it has just opened.
  if (openWindow) {
    if (openWindow === 'shop' && !repeat && code === resolveKeybinds(keybinds).shop) arena.showWindow(null);
    return;
  }
  // Comes before the check for repeats, so a key still held when a window closes counts as pressed
  // again with its next repeat.
  controls.pressedKeys.add(code);
  if (repeat) return;
  // Must precede the action, so that a cast goes where the pointer is now.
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
  // These two keys apply only when the mapping gives no action, so a keybind on either of them
  // wins.
  if (!action) {
    if (code === 'KeyV') arena.view.orbit.toggleViewPreset();
    if (code === 'Escape' && !arena.run.finished) arena.showWindow('menu');
    return;
  }
  if (['cast_slot', 'dodge', 'center_camera'].includes(action.kind)) event.preventDefault();
  if (action.kind === 'shop') arena.showWindow('shop');
  else controls.act(action);
}
