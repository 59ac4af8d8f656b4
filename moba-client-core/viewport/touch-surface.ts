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
  canvas.addEventListener('touchend', (event) => event.cancelable && event.preventDefault(), { signal });
  // Without that click, a text field next to the canvas would keep the focus, so it is removed here.
  const endTyping = (): void => {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
  };
  canvas.addEventListener('pointerdown', endTyping, { signal });
}
