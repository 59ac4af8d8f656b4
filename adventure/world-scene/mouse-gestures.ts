import type { AdventureView } from '#adventure/world-scene/adventure-view';
import { pointerDragToOrbit } from '#adventure/world-scene/touch-hud-bridge';
import { isBehindWindow } from '#client/viewport/open-windows';
import { keepPinchesFromPage } from '#client/viewport/touch-surface';
import { wheelNotches } from '#client/viewport/wheel-notches';

interface MouseOrders {
  /** Returns whether this button turns the camera while it is held. */
  press(event: MouseEvent): boolean;
  /** Called when such a button is released without having turned the camera. */
  click?(event: MouseEvent): void;
}

/** A right click this near to a body still means it, and farther away the ground, as in battles. */
export const RIGHT_CLICK_RIM_M = 0.4;
const DRAG_SLACK_PX = 2;
const ZOOM_PER_NOTCH = 100;

/**
 * Handles the mouse on the scene until the signal is aborted. The returned function ends a drag. Uses mouse events,
 * because pointer events do not report a second button while one is held.
 */
export function listenToMouse(
  view: AdventureView,
  { press, click }: MouseOrders,
  signal: AbortSignal,
): () => void {
  const canvas = view.canvases.scene;
  let drag: { button: number; x: number; y: number; moved: boolean } | null = null;

  const onMouseDown = (event: MouseEvent): void => {
    const { button, clientX: x, clientY: y } = event;
    if (!view.touchHud && press(event)) drag = { button, x, y, moved: false };
  };
  // On the page, because a drag may leave the canvas.
  const onMouseMove = (event: MouseEvent): void => {
    if (!drag) {
      if (event.target === canvas) view.pointer = event;
      return;
    }
    const { clientX: x, clientY: y } = event;
    const [dx, dy] = [x - drag.x, y - drag.y];
    drag = { ...drag, x, y, moved: drag.moved || Math.abs(dx) + Math.abs(dy) > DRAG_SLACK_PX };
    const orbit = pointerDragToOrbit(dx, dy);
    view.orbit.orbitBy(orbit.dx, orbit.dy);
  };
  const onMouseUp = (event: MouseEvent): void => {
    // The browser's Back button lies under the thumb. A slip would open the menu in mid-fight.
    if (event.button > 2 && !isBehindWindow(canvas)) event.preventDefault();
    if (event.button !== drag?.button) return;
    if (!drag.moved) click?.(event);
    drag = null;
  };

  const onWheel = (event: WheelEvent): void => {
    event.preventDefault();
    view.orbit.zoomBy(ZOOM_PER_NOTCH * wheelNotches(event));
  };

  const options = { signal };
  canvas.addEventListener('mousedown', onMouseDown, options);
  addEventListener('mousemove', onMouseMove, options);
  addEventListener('mouseup', onMouseUp, options);
  canvas.addEventListener('wheel', onWheel, { signal, passive: false });
  keepPinchesFromPage(signal);
  // On the page, because a right click in a fight may land on a button beside the scene.
  addEventListener('contextmenu', (event) => isBehindWindow(canvas) || event.preventDefault(), options);
  return () => {
    drag = null;
  };
}
