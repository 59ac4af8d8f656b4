/** For canvases that handle touches as pointer events. */
export function capturePointer(element: Element, pointerId: number): void {
  try {
    element.setPointerCapture(pointerId);
  } catch {
    // The finger has already been lifted. The drag then only continues while the pointer is over the element.
  }
}

/**
 * After a tap, browsers also send a click, which would press whatever the tap has just opened below the
 * finger.
 */
export function keepTapsFromPage(canvas: HTMLCanvasElement, signal: AbortSignal): void {
  keepFlicksFromPage(canvas, signal);
  canvas.addEventListener('touchend', keepFromPage, { signal, passive: false });
  // Without that click, a text field next to the canvas would keep the focus, so it is removed here.
  canvas.addEventListener('touchstart', endTyping, { signal });
}

/**
 * For everything that is dragged by pointer events. After a flick, browsers take the next tap for the end of a
 * scroll, and the button under it stays dead. Without a signal, it lasts as long as the element.
 */
export function keepFlicksFromPage(surface: HTMLElement, signal?: AbortSignal): void {
  surface.addEventListener('touchmove', keepFromPage, { signal, passive: false });
}

function keepFromPage(event: TouchEvent): void {
  if (event.cancelable) event.preventDefault();
}

/**
 * Browsers would enlarge the page until the controls at its edges are out of the picture. A page that was enlarged
 * before can still be pinched back, over anything.
 */
export function keepPinchesFromPage(signal: AbortSignal, isWanted = () => true): void {
  const isEnlarged = (): boolean => (window.visualViewport?.scale ?? 1) > 1;
  let holdsCtrl = false;
  const noteCtrl = (event: KeyboardEvent | PointerEvent): void => {
    // On Linux, some browsers report the key as still held when it is released.
    const isCtrl = 'key' in event && event.key === 'Control';
    holdsCtrl = isCtrl ? event.type === 'keydown' : event.ctrlKey;
  };
  // Most browsers report a pinch on a touchpad as a wheel turned with Ctrl. If the key is really held, they may zoom.
  const takeWheel = (event: WheelEvent): void => {
    // With Alt, Firefox would go back a page, which opens the menu in mid-fight.
    if (event.altKey && isWanted()) event.preventDefault();
    if (!event.ctrlKey || holdsCtrl || !isWanted()) return;
    // The page is pinched back. The camera must not zoom as well.
    if (event.deltaY > 0 && isEnlarged()) event.stopPropagation();
    else event.preventDefault();
  };
  // Safari has an event of its own, also for fingers on a screen.
  const takeGesture = (event: Event): void => {
    if (navigator.maxTouchPoints === 0 && isWanted() && !isEnlarged()) event.preventDefault();
  };
  const options = { signal, capture: true, passive: false };
  for (const type of ['keydown', 'keyup', 'pointermove'] as const)
    window.addEventListener(type, noteCtrl, options);
  window.addEventListener('wheel', takeWheel, options);
  window.addEventListener('gesturestart', takeGesture, options);
}

/** Gives the keyboard back to the game. */
export function endTyping(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}
