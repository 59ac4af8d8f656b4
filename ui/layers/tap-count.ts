const DOUBLE_TAP_MS = 400;
const SAME_PLACE_PX = 24;
/** A slow page hears further taps before the first one's click. */
const REMEMBERED_TAPS = 8;

/**
 * A mouse click's `detail` tells the second half of a double click from a click of its own. Phones call every tap
 * the first one. This counts them, so that whoever asks gets the same answer for a finger. Returns a function
 * that switches it off.
 */
export function countTaps(): () => void {
  const life = new AbortController();
  const options = { signal: life.signal, capture: true };
  /** The newest comes first. */
  const downs: { event: PointerEvent; taps: number }[] = [];
  const onDown = (event: PointerEvent): void => {
    const [last] = downs;
    const isRepeated =
      last !== undefined &&
      event.timeStamp - last.event.timeStamp < DOUBLE_TAP_MS &&
      Math.hypot(event.clientX - last.event.clientX, event.clientY - last.event.clientY) < SAME_PLACE_PX;
    downs.unshift({ event, taps: isRepeated ? last.taps + 1 : 1 });
    downs.length = Math.min(downs.length, REMEMBERED_TAPS);
  };
  const onClick = (event: MouseEvent & { pointerId?: number }): void => {
    // Older browsers don't tell which finger clicks.
    const down = downs.find(({ event: { pointerId } }) => pointerId === event.pointerId) ?? downs[0];
    const isTap = down?.event.pointerType === 'touch' && event.detail > 0;
    if (isTap) Object.defineProperty(event, 'detail', { value: down.taps });
  };
  // React listens below the window, and copies `detail` when it hears the click.
  window.addEventListener('pointerdown', onDown, options);
  window.addEventListener('click', onClick, options);
  return () => life.abort();
}
