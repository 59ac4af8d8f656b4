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
 * finger. After a flick, they take the next tap for the end of a scroll, and the button under it stays dead.
 */
export function keepTapsFromPage(canvas: HTMLCanvasElement, signal: AbortSignal): void {
  for (const type of ['touchmove', 'touchend'] as const) {
    const options = { signal, passive: false };
    canvas.addEventListener(type, (event) => event.cancelable && event.preventDefault(), options);
  }
  // Without that click, a text field next to the canvas would keep the focus, so it is removed here.
  canvas.addEventListener('touchstart', endTyping, { signal });
}

/** Gives the keyboard back to the game. */
export function endTyping(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}
