/*
 * Paints small symbols, each from one path string, onto a canvas of its own. Sign holds the canvas
 * and repaints when name or tint changes; paintSign does the drawing and keeps nothing between
 * calls. Paths are written in units of a 24 square and scaled up to the canvas's pixels.
 */
import { useLayoutEffect, useRef } from 'react';

/** Line drawings on a square of 24, for skills, spells and items until there are painted pictures. */
const STROKES = {
  sword: 'M20 4 9 15M20 4h-4L7.5 13.5l3 3L20 8zM5.5 11.5l7 7M9 15l-5 5',
  bow: 'M7 3c9 1 13 5 14 14L7 3M4 20 18 6M4 20v-3M4 20h3M18 6h-4M18 6v4',
  shield: 'M12 3l8 3c0 8-3 12-8 15-5-3-8-7-8-15zM12 7v10',
  veil: 'M12 3l8 3c0 8-3 12-8 15-5-3-8-7-8-15zM12 8l2.5 3.5L12 15l-2.5-3.5z',
  heart: 'M12 20C3 14 2 8 6 5.5c2.5-1.2 5 0 6 2.5 1-2.5 3.5-3.7 6-2.5C22 8 21 14 12 20z',
  drop: 'M12 3c4 5 6 8 6 11.5a6 6 0 0 1-12 0C6 11 8 8 12 3z',
  star: 'M12 2l2.5 7.5L22 12l-7.5 2.5L12 22l-2.5-7.5L2 12l7.5-2.5z',
  staff: 'M4 20l9.5-9.5M16.5 3.5a4 4 0 1 0 .01 0M16.5 7.5h.01',
  boot: 'M7 3h7v9l6 3.5V20H5v-6l2-2zM7 7h7M5 17h15',
  flask: 'M9 3h6M10 3v6l-5 9c-.5 2 0 3 2 3h10c2 0 2.5-1 2-3l-5-9V3M7.5 15h9',
  eye: 'M2 12c5-8 15-8 20 0-5 8-15 8-20 0zM12 9a3 3 0 1 0 .01 0',
  flame: 'M12 2c1 5 7 7 7 13a7 6.5 0 0 1-14 0c0-2 1-4 3-5.5 0 2 1 3 2 3 0-3-1-7 2-10.5z',
  bolt: 'M14 2 5 14h6l-1 8 9-12h-6z',
  shot: 'M4 20 20 4M20 4h-7M20 4v7M3 14l4-4M10 21l4-4',
  fan: 'M12 21V4M12 21 4 8M12 21l8-13M9.5 6.5 12 3.5l2.5 3M3.5 11.5 4 8l3.5 1M20.5 11.5 20 8l-3.5 1',
  aim: 'M12 5a7 7 0 1 0 .01 0M12 2v6M12 16v6M2 12h6M16 12h6',
  whirl: 'M12 12c0-2 3-2 3 .5 0 4-7 4-7-.5 0-6.5 11-6.5 11 .5 0 9.5-15 9.5-15-.5 0-5 3.5-9 9-9',
  fall: 'M12 2v12M8 10l4 4 4-4M7 14.5c-7 2-4 6.5 5 6.5s12-4.5 5-6.5',
  dash: 'M12 5l7 7-7 7M6 5l7 7-7 7M2 12h5',
  home: 'M2 10c5 0 8-3 10-6.5 2 3.5 5 6.5 10 6.5zM5.5 10v10h13V10M10 20v-5.5h4V20',
  portal: 'M12 16c-11 0-11 5 0 5s11-5 0-5M12 18V3M8 7l4-4 4 4M6 10v3M18 10v3',
  cross: 'M9.5 4h5v5.5H20v5h-5.5V20h-5v-5.5H4v-5h5.5z',
  down: 'M5 5l7 7 7-7M5 12l7 7 7-7',
} as const;

/**
 * Taken from the table's keys, so a new drawing is a valid name at once and a misspelt one does
 * not compile.
 */
export type SignName = keyof typeof STROKES;

const SQUARE = 24;
/**
 * Three pixels to a unit: the middle of a drawing, 12 12, lands on pixel 36 36. Both sizes are
 * multiples, which keeps the scale whole.
 */
const PIXELS = 72;
const UNLIT = '#66756e';

/** Without a tint it is unlit. */
export function Sign({ name, tint }: { name: SignName; tint?: string }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  // A layout effect runs before the browser shows the page, so the canvas is not seen empty first.
  useLayoutEffect(() => {
    // By the processor: for curves in the page a fresh browser would first build half a dozen programs.
    const pen = canvas.current?.getContext('2d', { willReadFrequently: true });
    if (pen) paintSign(pen, name, tint);
  }, [name, tint]);
  return <canvas ref={canvas} className="sign" width={PIXELS} height={PIXELS} />;
}

function paintSign(pen: CanvasRenderingContext2D, name: SignName, tint?: string): void {
  const path = new Path2D(STROKES[name]);
  // Sets the scale outright instead of multiplying the present one, so a repaint of the same
  // canvas does not grow. From here on, sizes are in units: the line of 1.6 is 4.8 pixels wide.
  pen.setTransform(PIXELS / SQUARE, 0, 0, PIXELS / SQUARE, 0, 0);
  pen.clearRect(0, 0, SQUARE, SQUARE);
  pen.lineWidth = 1.6;
  pen.lineCap = 'round';
  pen.lineJoin = 'round';
  pen.strokeStyle = tint ? `color-mix(in srgb, ${tint} 45%, white)` : UNLIT;
  // The fill goes under the stroke, so the pale outline stays clear on top. Open paths are filled
  // as if closed. An unlit sign is outline only.
  if (tint) {
    pen.fillStyle = `color-mix(in srgb, ${tint} 35%, transparent)`;
    pen.fill(path);
  }
  pen.stroke(path);
}
