/*
 * On a phone held upright the app is drawn a quarter turn round, but browsers still scroll lists and drag
 * sliders along the screen's axes. So touches are followed here instead, along the app's axes. Mice and
 * wheels, and an app that is not turned, are left to the browser.
 */

type Axis = 'x' | 'y';
type Point = Record<Axis, number>;

/** A finger that has moved further than this is no longer tapping. */
const SLOP_PX = 8;
/** The finger's movement during the last moments before it is lifted decides how fast the list glides on. */
const SWING_MS = 100;
/** A gliding list loses two thirds of its speed in this time. */
const GLIDE_MS = 325;
const SLOWEST_GLIDE_PX = 0.5;

interface Finger {
  pointerId: number;
  target: Element;
  /** Where the current drag is measured from. */
  from: Point;
  /** The finger stopped a gliding list, so lifting it is not a tap. */
  isBrake: boolean;
  scroll?: Scroll;
}

interface Scroll {
  list: Element;
  axis: Axis;
  startedAt: number;
  /** The finger's last positions. */
  trail: { place: number; ms: number }[];
}

/** Handles touches on the turned root until the returned function is called. */
export function followTurnedTouches(root: HTMLElement): () => void {
  const life = new AbortController();
  const { signal } = life;
  let finger: Finger | undefined;
  let gliding: Element | undefined;
  let frame = 0;
  let swallowsClick = false;

  const listen = (type: 'pointerdown' | 'pointermove' | 'pointerup' | 'pointercancel', handle: Follow) => {
    const follow = (event: PointerEvent) => {
      // The page is told that a scroll has begun by a simulated `pointercancel`, which must not end the real
      // finger's drag here.
      if (event.pointerType === 'touch' && (event.isTrusted || type !== 'pointercancel')) handle(event);
    };
    root.addEventListener(type, follow, { signal, capture: true });
  };

  listen('pointerdown', (event) => {
    swallowsClick = false;
    const target = event.target as Element;
    // A canvas handles its own touches. A new primary touch always starts afresh, even if the end of the last
    // one was missed.
    if (target instanceof HTMLCanvasElement || (finger && !event.isPrimary)) return;
    finger = {
      pointerId: event.pointerId,
      target,
      from: pointOf(event),
      isBrake: gliding?.contains(target) ?? false,
    };
    if (finger.isBrake) stopGliding();
    if (isSlider(target)) slide(target, finger.from);
  });

  listen('pointermove', (event) => {
    if (finger?.pointerId !== event.pointerId) return;
    const at = pointOf(event);
    if (isSlider(finger.target)) return slide(finger.target, at);
    finger.scroll ??= beginScroll(finger, at, root);
    if (!finger.scroll) return;
    event.stopPropagation();
    const { list, axis, startedAt } = finger.scroll;
    scrollTo(list, axis, startedAt + finger.from[axis] - at[axis]);
    track(finger.scroll, event);
  });

  listen('pointerup', (event) => {
    if (finger?.pointerId !== event.pointerId) return;
    const { target, scroll, isBrake } = finger;
    finger = undefined;
    if (isSlider(target)) target.dispatchEvent(new Event('change', { bubbles: true }));
    swallowsClick = isBrake || scroll !== undefined;
    if (!scroll) return;
    event.stopPropagation();
    track(scroll, event);
    const [first, last] = [scroll.trail[0]!, scroll.trail.at(-1)!];
    glide(scroll, (first.place - last.place) / Math.max(1, last.ms - first.ms));
  });

  listen('pointercancel', (event) => {
    if (finger?.pointerId === event.pointerId) finger = undefined;
  });

  const glide = ({ list, axis }: Scroll, pxPerMs: number) => {
    const from = placeOf(list, axis);
    const way = pxPerMs * GLIDE_MS;
    const start = performance.now();
    gliding = list;
    const step = (now: number) => {
      const left = way * Math.exp(Math.min(0, start - now) / GLIDE_MS);
      scrollTo(list, axis, from + way - left);
      if (Math.abs(left) < SLOWEST_GLIDE_PX || !canScroll(list, axis, way)) gliding = undefined;
      else frame = requestAnimationFrame(step);
    };
    frame = requestAnimationFrame(step);
  };
  const stopGliding = () => {
    cancelAnimationFrame(frame);
    gliding = undefined;
  };

  // Keeps the browser from scrolling by itself and from moving the slider's thumb.
  const blocking = { signal, passive: false };
  root.addEventListener('touchmove', (event) => event.cancelable && event.preventDefault(), blocking);
  root.addEventListener('touchstart', (event) => isSlider(event.target) && event.preventDefault(), blocking);
  const onClick = (event: MouseEvent) => {
    if (swallowsClick && event.isTrusted) event.stopPropagation();
    swallowsClick = false;
  };
  root.addEventListener('click', onClick, { signal, capture: true });
  return () => {
    stopGliding();
    life.abort();
  };
}

type Follow = (event: PointerEvent) => void;

/** Converts to the app's axes: its top edge lies along the right edge of the screen. */
function pointOf({ clientX, clientY }: PointerEvent): Point {
  return { x: clientY, y: -clientX };
}

function beginScroll(finger: Finger, at: Point, root: Element): Scroll | undefined {
  const way = { x: finger.from.x - at.x, y: finger.from.y - at.y };
  if (Math.hypot(way.x, way.y) < SLOP_PX) return undefined;
  const axis = Math.abs(way.x) > Math.abs(way.y) ? 'x' : 'y';
  // No list can scroll this way. Measure from here, in case the finger turns back.
  finger.from = at;
  const list = listUnder(finger.target, axis, way[axis], root);
  if (!list) return undefined;
  // Cancels whatever the finger had pressed, long presses included.
  const { pointerId } = finger;
  finger.target.dispatchEvent(
    new PointerEvent('pointercancel', { pointerId, pointerType: 'touch', bubbles: true }),
  );
  return { list, axis, startedAt: placeOf(list, axis), trail: [] };
}

function track({ trail, axis }: Scroll, event: PointerEvent): void {
  trail.push({ place: pointOf(event)[axis], ms: event.timeStamp });
  while (trail.length > 2 && event.timeStamp - trail[1]!.ms > SWING_MS) trail.shift();
}

/**
 * The innermost list that can scroll in this direction, unless an element inside it handles such drags
 * itself.
 */
function listUnder(target: Element, axis: Axis, way: number, root: Element): Element | undefined {
  for (let element: Element | null = target; element && element !== root; element = element.parentElement) {
    const { touchAction, overscrollBehavior } = getComputedStyle(element);
    if (touchAction === 'none' || touchAction === (axis === 'x' ? 'pan-y' : 'pan-x')) return undefined;
    if (canScroll(element, axis, way)) return element;
    if (overscrollBehavior !== 'auto' && canScroll(element, axis, -way)) return undefined;
  }
  return undefined;
}

function canScroll(element: Element, axis: Axis, way: number): boolean {
  const { overflowX, overflowY } = getComputedStyle(element);
  if (!/auto|scroll/.test(axis === 'x' ? overflowX : overflowY)) return false;
  const { scrollWidth, scrollHeight, clientWidth, clientHeight } = element;
  const room = axis === 'x' ? scrollWidth - clientWidth : scrollHeight - clientHeight;
  return way > 0 ? placeOf(element, axis) < room - 1 : placeOf(element, axis) > 0;
}

function placeOf(element: Element, axis: Axis): number {
  return axis === 'x' ? element.scrollLeft : element.scrollTop;
}

function scrollTo(element: Element, axis: Axis, place: number): void {
  element.scrollTo({ [axis === 'x' ? 'left' : 'top']: place, behavior: 'instant' });
}

function isSlider(target: EventTarget | null): target is HTMLInputElement {
  return target instanceof HTMLInputElement && target.type === 'range' && !target.disabled;
}

function slide(slider: HTMLInputElement, at: Point): void {
  const { top, height } = slider.getBoundingClientRect();
  const thumb = Number.parseFloat(getComputedStyle(document.documentElement).fontSize);
  const share = (at.x - top - thumb / 2) / Math.max(1, height - thumb);
  const [min, max] = [Number(slider.min || 0), Number(slider.max || 100)];
  const before = slider.value;
  // The browser clamps the value to the slider's range and steps.
  slider.valueAsNumber = min + Math.min(1, Math.max(0, share)) * (max - min);
  if (slider.value !== before) slider.dispatchEvent(new Event('input', { bubbles: true }));
}
