const DOUBLE_TAP_MS = 400;
const SAME_PLACE_PX = 24;

/**
 * A mouse click's `detail` tells the second half of a double click from a click of its own. Phones call every tap
 * the first one. This counts them, so that whoever asks gets the same answer for a finger. Returns a function
 * that switches it off.
 */
export function countTaps(): () => void {
  const life = new AbortController();
  const options = { signal: life.signal, capture: true };
  let last: PointerEvent | undefined;
  let taps = 0;
  const onDown = (event: PointerEvent): void => {
    const isRepeated =
      last !== undefined &&
      event.timeStamp - last.timeStamp < DOUBLE_TAP_MS &&
      Math.hypot(event.clientX - last.clientX, event.clientY - last.clientY) < SAME_PLACE_PX;
    taps = isRepeated ? taps + 1 : 1;
    last = event;
  };
  const onClick = (event: MouseEvent): void => {
    const isTap = last?.pointerType === 'touch' && event.detail > 0;
    if (isTap) Object.defineProperty(event, 'detail', { value: taps });
  };
  // React listens below the window, and copies `detail` when it hears the click.
  window.addEventListener('pointerdown', onDown, options);
  window.addEventListener('click', onClick, options);
  return () => life.abort();
}
