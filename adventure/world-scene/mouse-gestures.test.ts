/*
 * Sends a single wheel event through the mouse handlers into a real orbit camera and checks the
 * zoom target, which starts at 17.5. One notch counts as 100, and the camera adds 0.015 of that,
 * so 17.5 + 1.5 = 19.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { AdventureView } from '#adventure/world-scene/adventure-view';
import { listenToMouse } from '#adventure/world-scene/mouse-gestures';
import { WorldOrbitCamera } from '#adventure/world-scene/orbit-camera';

afterEach(() => vi.unstubAllGlobals());

test.each([
  ['a notch of a mouse moves the camera a little', 100, false, 19],
  ['a slow notch on a Mac moves it as far', 4.000244140625, false, 19],
  ['a pinch on a touchpad brings it as much nearer as the fingers part', -34, true, 12.4],
])('%s', (_name, deltaY, ctrlKey, distance) => {
  vi.stubGlobal('window', new EventTarget());
  // Handlers for the whole page are dropped here, since only the wheel on the scene matters.
  vi.stubGlobal('addEventListener', () => {});
  const scene = new EventTarget();
  const orbit = new WorldOrbitCamera();
  const view = { canvases: { scene }, orbit } as unknown as AdventureView;
  listenToMouse(view, { press: () => false }, new AbortController().signal);
  scene.dispatchEvent(Object.assign(new Event('wheel'), { deltaMode: 0, deltaY, ctrlKey }));
  expect(orbit.targetDistance).toBeCloseTo(distance);
});
