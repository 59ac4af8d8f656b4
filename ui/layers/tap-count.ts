/** Whoever taps the same place again within this time has tapped once. */
export const DOUBLE_TAP_MS = 400;
const SAME_PLACE_PX = 24;
/** It takes players this long to see that a window has opened or closed, and to stop tapping. */
export const STRAY_CLICK_MS = 500;
/** The second half of a double click is shorter. */
const HELD_MS = 150;
/** A slow page hears further taps before the first one's click. */
const REMEMBERED_TAPS = 8;

/**
 * A mouse click's `detail` tells the second half of a double click from a click of its own. Phones call every tap
 * the first one, and no `pointerdown` is counted. This counts them, so that whoever asks always gets the same answer.
 * Returns a function that switches it off.
 */
export function countTaps(): () => void {
  const life = new AbortController();
  const options = { signal: life.signal, capture: true };
  /** The newest comes first. */
  const downs: { event: PointerEvent; taps: number }[] = [];
  /** Since the newest tap that repeats none. */
  let clicks = 0;
  const onDown = (event: PointerEvent): void => {
    const [last] = downs;
    const isRepeated =
      last !== undefined &&
      event.button === last.event.button &&
      event.timeStamp - last.event.timeStamp < DOUBLE_TAP_MS &&
      Math.hypot(event.clientX - last.event.clientX, event.clientY - last.event.clientY) < SAME_PLACE_PX;
    if (!isRepeated) clicks = 0;
    const taps = isRepeated ? last.taps + 1 : 1;
    Object.defineProperty(event, 'detail', { value: taps });
    downs.unshift({ event, taps });
    downs.length = Math.min(downs.length, REMEMBERED_TAPS);
  };
  const onClick = (event: MouseEvent & { pointerId?: number }): void => {
    clicks++;
    const own = downs.find(({ event: { pointerId } }) => pointerId === event.pointerId);
    const down = own ?? downs[0];
    if (down?.event.pointerType !== 'touch' || event.detail === 0) return;
    // Many phones don't tell which finger clicks. There, a double tap's first click is the first one heard.
    Object.defineProperty(event, 'detail', { value: own ? own.taps : Math.min(down.taps, clicks) });
  };
  // React listens below the window, and copies `detail` when it hears the click.
  window.addEventListener('pointerdown', onDown, options);
  window.addEventListener('click', onClick, options);
  return () => life.abort();
}

/**
 * Call this when an element is clicked. If it vanishes, the rest of a double or triple click does nothing. Whoever still
 * taps on when he has seen it vanish means what lies below, and so does a finger that stays down, as to steer or to
 * attack.
 */
export function ignoreRestOfClick(clicked: Element): void {
  const clickedAt = performance.now();
  const options = { capture: true };
  for (const type of ['pointerdown', 'click'] as const) {
    const ignore = (event: UIEvent): void => {
      if (event === heldPress) return;
      if (event.detail < 2 || event.timeStamp - clickedAt > STRAY_CLICK_MS)
        window.removeEventListener(type, ignore, options);
      else if (!clicked.isConnected) {
        event.preventDefault();
        event.stopImmediatePropagation();
        if (type === 'pointerdown') pressIfHeld(event as PointerEvent);
      }
    };
    window.addEventListener(type, ignore, options);
  }
}

let heldPress: PointerEvent | undefined;

/** Fingers are captured by what they touch, until they are lifted. A thumb may by then be pushed as far as it goes. */
function pressIfHeld(down: PointerEvent): void {
  const target = down.target as Element;
  let moved: PointerEvent | undefined;
  const follow = (event: Event): void => {
    if ((event as PointerEvent).pointerId === down.pointerId) moved = event as PointerEvent;
  };
  target.addEventListener('pointermove', follow);
  setTimeout(() => {
    target.removeEventListener('pointermove', follow);
    if (!target.hasPointerCapture(down.pointerId)) return;
    heldPress = new PointerEvent('pointerdown', down);
    target.dispatchEvent(heldPress);
    if (moved) target.dispatchEvent(new PointerEvent('pointermove', moved));
  }, HELD_MS);
}
