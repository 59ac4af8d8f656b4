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
  const waiting = new Map<number, Touch>();

  const onStart = (event: TouchEvent): void => {
    const [touch] = event.changedTouches;
    const button = touch && buttonUnder(touch);
    const isCanvasHeld = [...event.touches].some(({ target }) => target instanceof HTMLCanvasElement);
    if (!button || !isCanvasHeld) return;
    if (isInList(button, root)) {
      waiting.set(touch.identifier, touch);
      return;
    }
    if (event.cancelable) event.preventDefault();
    press(button, touch);
  };
  const onEnd = (event: TouchEvent): void => {
    for (const touch of event.changedTouches) {
      const start = waiting.get(touch.identifier);
      if (!start) continue;
      waiting.delete(touch.identifier);
      if (event.cancelable) event.preventDefault();
      const way = Math.hypot(touch.clientX - start.clientX, touch.clientY - start.clientY);
      if (way < SLOP_PX) press(buttonUnder(start)!, touch);
    }
  };
  root.addEventListener('touchstart', onStart, options);
  root.addEventListener('touchend', onEnd, options);
  root.addEventListener('touchcancel', () => waiting.clear(), options);
  return () => life.abort();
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
