/** A finger that has moved further than this is no longer tapping. */
const SLOP_PX = 8;
const BUTTONS = 'button, [role="button"], a[href], label, summary';

/**
 * Browsers send no click for the tap of a second finger. While a thumb holds the joystick, every button of
 * the page would be dead. This presses them instead: at once, or for a button inside a list, which the finger
 * may want to scroll, when the finger is lifted. Returns a function that switches it off.
 */
export function pressWithSecondFinger(root: HTMLElement): () => void {
  const life = new AbortController();
  const options = { signal: life.signal, passive: false };
  const taps = new Map<number, { button: Element; start: Touch; isSecond: boolean }>();

  const onStart = (event: TouchEvent): void => {
    const [touch] = event.changedTouches;
    const button = touch && buttonUnder(touch);
    if (!button) return;
    const isSecond = isCanvasHeld(event);
    if (!isSecond || isInList(button, root)) {
      taps.set(touch.identifier, { button, start: touch, isSecond });
      return;
    }
    if (event.cancelable) event.preventDefault();
    press(button, touch);
  };
  const onEnd = (event: TouchEvent): void => {
    for (const touch of event.changedTouches) {
      const tap = taps.get(touch.identifier);
      taps.delete(touch.identifier);
      // The other thumb may also have come to the joystick during the tap.
      if (!tap || !(tap.isSecond || isCanvasHeld(event))) continue;
      if (event.cancelable) event.preventDefault();
      const way = Math.hypot(touch.clientX - tap.start.clientX, touch.clientY - tap.start.clientY);
      if (way < SLOP_PX) press(tap.button, touch);
    }
  };
  root.addEventListener('touchstart', onStart, options);
  root.addEventListener('touchend', onEnd, options);
  root.addEventListener('touchcancel', () => taps.clear(), options);
  return () => life.abort();
}

function isCanvasHeld({ touches }: TouchEvent): boolean {
  return [...touches].some(({ target }) => target instanceof HTMLCanvasElement);
}

function buttonUnder({ target }: Touch): Element | null {
  return target instanceof Element ? target.closest(BUTTONS) : null;
}

function isInList(button: Element, root: Element): boolean {
  for (let box = button.parentElement; box && box !== root; box = box.parentElement) {
    const isFull = box.scrollHeight > box.clientHeight + 1 || box.scrollWidth > box.clientWidth + 1;
    if (isFull && /auto|scroll/.test(getComputedStyle(box).overflow)) return true;
  }
  return false;
}

/**
 * Carries the position that a finger's own click would have; a click without one counts as the keyboard's.
 */
function press(button: Element, { clientX, clientY }: Touch): void {
  button.dispatchEvent(
    new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1, clientX, clientY }),
  );
}
