/** The least that a mouse reports for a notch, on a screen whose picture is enlarged to 250 %. */
const NOTCH_PX = 40;
/** On a Mac, the notches of a slowly turned wheel are multiples of this. Touchpads there report whole pixels. */
const MAC_NOTCH_PX = 4.000244140625;
/** For devices that report small steps. */
const SMOOTH_NOTCH_PX = 100;
/** Browsers report a pinch as a wheel turned with Ctrl. With this, the picture grows as far as the fingers part. */
const PINCH_NOTCH_PX = 10;

/**
 * How far the wheel has been turned. A notch of a mouse is always 1 or -1, however fast the page would scroll.
 * Touchpads send dozens of small steps for one movement, each of which counts for as much as it would scroll.
 */
export function wheelNotches(event: WheelEvent): number {
  // Firefox reports a mouse in lines, but only if this is read before the distance.
  const isByLines = event.deltaMode !== 0;
  const { deltaY, ctrlKey } = event;
  if (isByLines || Math.abs(deltaY) >= NOTCH_PX || deltaY % MAC_NOTCH_PX === 0) return Math.sign(deltaY);
  return deltaY / (ctrlKey ? PINCH_NOTCH_PX : SMOOTH_NOTCH_PX);
}
