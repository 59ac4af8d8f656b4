import { clamp } from '#core/kernel/geometry';

/** The least that a mouse on Windows reports for a notch, on a page enlarged to 250 %. */
const NOTCH_PX = 40;
/** In Safari, the notches of a slowly turned wheel are multiples of this. Touchpads there report whole pixels. */
const SAFARI_NOTCH_PX = 4.000244140625;
/** What Firefox reports as `wheelDeltaY` for a notch, however many lines it scrolls. */
const NOTCH_DELTA = 120;
/** In Firefox, the least seen so far. Notches that it reports together have the lines of all, but the delta of one. */
let linesPerNotch = Number.POSITIVE_INFINITY;
/** The most that touchpads report as `wheelDeltaY`. For slow notches on a Mac, Chrome reports ten times as much. */
const TOUCHPAD_DELTA_PER_PX = 3;
/** For devices that report small steps. */
const SMOOTH_NOTCH_PX = 100;
/** Browsers report a pinch as a wheel turned with Ctrl. With this, the picture grows as much as the fingers part. */
const PINCH_NOTCH_PX = 10;

/**
 * How far the wheel has been turned. A notch of a mouse is always 1 or -1, however fast the page would scroll.
 * Touchpads send dozens of small steps for one movement, each of which counts for as much as it would scroll.
 */
export function wheelNotches(event: WheelEvent & { wheelDeltaY?: number }): number {
  // Firefox reports a mouse in lines, but only if this is read before the distance.
  const isByLines = event.deltaMode !== 0;
  const { deltaY, ctrlKey, wheelDeltaY = 0 } = event;
  const distance = Math.abs(deltaY);
  if (isByLines && deltaY !== 0) {
    // Some mice report a notch in several parts. On Macs there are no parts, but a slow notch is reported as less.
    if (navigator.userAgent.includes('Macintosh')) return Math.sign(deltaY);
    linesPerNotch = Math.min(linesPerNotch, Math.abs((NOTCH_DELTA * deltaY) / wheelDeltaY));
    // Older browsers report no delta. There, each event is a notch.
    return clamp(deltaY / linesPerNotch, -1, 1) || Math.sign(deltaY);
  }
  if (distance >= NOTCH_PX || deltaY % SAFARI_NOTCH_PX === 0) return Math.sign(deltaY);
  if (ctrlKey) return deltaY / PINCH_NOTCH_PX;
  // One more, because it is rounded.
  const isNotch = Math.abs(wheelDeltaY) > TOUCHPAD_DELTA_PER_PX * distance + 1;
  return isNotch ? Math.sign(deltaY) : deltaY / SMOOTH_NOTCH_PX;
}
