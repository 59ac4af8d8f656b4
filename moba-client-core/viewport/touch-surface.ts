/** For canvases that take fingers themselves, as pointers. */
export function capturePointer(element: Element, pointerId: number): void {
  try {
    element.setPointerCapture(pointerId);
  } catch {
    // The finger is gone already. A drag then goes on for as long as the pointer stays over the element.
  }
}

/** Of every tap the browser also makes a click, which would press whatever the tap has just opened under the finger. */
export function keepTapsFromPage(canvas: HTMLCanvasElement, signal: AbortSignal): void {
  canvas.addEventListener('touchend', (event) => event.cancelable && event.preventDefault(), { signal });
  // That click would have ended the typing in a field beside the canvas, too.
  const endTyping = (): void => {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
  };
  canvas.addEventListener('pointerdown', endTyping, { signal });
}
