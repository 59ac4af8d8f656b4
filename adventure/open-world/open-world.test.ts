/*
 * Runs one second of frames through the world's `draw` on a plain object with just the fields it
 * needs, and records the time step of each drawn frame.
 */
import { expect, test } from 'vitest';
import { OpenWorld } from '#adventure/open-world/open-world';
import { noteOpenWindow } from '#client/viewport/open-windows';

test.each([
  ['a window that covers nearly everything', { offsetWidth: 804, offsetHeight: 374 }, 15],
  ['a window beside which the world can be watched', { offsetWidth: 672, offsetHeight: 336 }, 60],
])('behind %s, the world is drawn as often as it is seen', (_, window, framesPerSec) => {
  const shownSec: number[] = [];
  const clock = { dtSec: 0 };
  const open = {
    store: { getState: () => ({ region: 'mapped' }) },
    scene: { clock, draw: () => shownSec.push(clock.dtSec) },
    view: {
      canvases: { scene: { offsetWidth: 844, offsetHeight: 390 } },
      renderer: { resetPerfSmoothing() {} },
    },
    undrawnSec: 0,
  };
  // Set anew for each frame, because `draw` overwrites it with the time gathered.
  const drawFrame = () => {
    clock.dtSec = 1 / 60;
    OpenWorld.prototype.draw.call(open as unknown as OpenWorld);
  };
  const close = noteOpenWindow(window as HTMLElement);
  // Three frames make 0.05 s, below the limit of 0.06 s; the fourth reaches 0.067 s, so 60 frames
  // give 15 draws.
  for (let frame = 0; frame < 60; frame++) drawFrame();
  expect(shownSec).toHaveLength(framesPerSec);
  expect(shownSec.reduce((sum, sec) => sum + sec)).toBeCloseTo(1);
  close();
  drawFrame();
  expect(shownSec).toHaveLength(framesPerSec + 1);
});
