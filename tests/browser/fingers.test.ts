/*
 * Tests touch input with real finger movements on a phone-sized page. The first three tests share
 * one page of the interface kit, which is held upright while the app in it is turned; they give
 * positions as the player of the turned app sees them. The last test opens the game itself in
 * landscape for each case. Since the shared page keeps its scroll position and tabs, tests select
 * the tab they need.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type GamePage, openGame } from '../../tools/scene/game-page.ts';
import { drawNoScenes } from '../../tools/tour/page-faults.ts';
import { Thumbs } from '../../tools/tour/thumbs.ts';

let kit: GamePage;
let thumbs: Thumbs;

beforeAll(async () => {
  kit = await openGame({ path: 'tools/kit/', fromSource: true, width: 390, height: 844, isPhone: true });
  thumbs = await Thumbs.on(kit.page);
});
afterAll(() => kit.close());

/** Positions relative to the rotated app, whose top edge is on the right side of the screen. */
const placeOf = async (name: string, share = 0.5) => {
  // The app's x runs down the screen and its y from right to left, on a screen 390 wide. A box at
  // x 100 with width 40 thus has its middle at y 270. `share` goes along the slider, from 0 at its
  // start to 1 at its end.
  const { x, y, width, height } = (await kit.page.getByRole('slider', { name }).boundingBox())!;
  return { x: y + share * height, y: 390 - x - width / 2 };
};
const middleOf = async (button: string) => {
  const { x, y, width, height } = (await kit.page.getByRole('button', { name: button }).boundingBox())!;
  return { x: y + height / 2, y: 390 - x - width / 2 };
};
/**
 * The largest offset of any element, so the test need not know which list scrolls.
 */
const scrolled = () =>
  kit.page.evaluate(() => {
    const lists = [...document.querySelectorAll('[data-turned="true"] *')];
    return Math.max(...lists.map(({ scrollTop }) => scrollTop));
  });

test('in the turned app a finger scrolls, and slides, along the axes that its player sees', async () => {
  await thumbs.swipe({ x: 420, y: 330 }, { x: 3, y: -150 });
  // After the finger has moved it by up to 150 pixels, the list glides on.
  await expect.poll(scrolled).toBeGreaterThan(170);
  // A tap stops the gliding list; 300 ms later it must not have moved.
  await thumbs.tap({ x: 420, y: 200 });
  const stopped = await scrolled();
  await kit.page.waitForTimeout(300);
  expect(await scrolled()).toBe(stopped);

  const slider = kit.page.getByRole('slider', { name: 'Music' });
  await slider.scrollIntoViewIfNeeded();
  const before = await scrolled();
  // The finger goes 95 pixels back along the slider and 20 across it. The movement across must not
  // scroll the list, as the last check of this test confirms.
  await thumbs.swipe(await placeOf('Music', 0.8), { x: -0.5 * 190, y: 20 });
  expect(Number(await slider.inputValue())).toBeLessThan(45);
  await thumbs.tap(await placeOf('Music'));
  expect(Number(await slider.inputValue())).toBe(50);
  expect(await scrolled()).toBe(before);
});

test('while a thumb holds a joystick, the other one presses buttons', async () => {
  const { page } = kit;
  await page.getByRole('tab', { name: 'Layers' }).tap();
  // A bare canvas serves as the joystick. Without other styles it is 300 by 150, so the point (40,
  // 360) lies on it, 30 pixels above the lower edge.
  await page.evaluate(() => {
    const canvas = document.createElement('canvas');
    canvas.style.cssText = 'position: absolute; bottom: 0; left: 0; touch-action: none';
    document.querySelector('[data-ui-root]')!.append(canvas);
  });
  const button = await middleOf('Window');
  const joystick = { x: 40, y: 360 };
  // The joystick may also be grasped during the tap.
  for (const places of [
    [joystick, button],
    [button, joystick],
  ]) {
    // Fingers are numbered in the order of touching, so `indexOf` finds the finger of a place in
    // either order.
    for (const [finger, place] of places.entries()) await thumbs.hold(finger, place);
    await thumbs.lift(places.indexOf(button));
    // The dialog must open while the other thumb is still down.
    await page.getByRole('dialog').waitFor();
    await thumbs.lift(places.indexOf(joystick));
    await page.keyboard.press('Escape');
    // Otherwise the second round could take the old dialog for its own.
    await page.getByRole('dialog').waitFor({ state: 'detached' });
  }
});

test('a finger that holds a button to read about it does not press it', async () => {
  const { page } = kit;
  await page.getByRole('tab', { name: 'Layers' }).tap();
  const button = page.getByRole('button', { name: 'Tooltip' });
  // Each click adds a mark to the button's text, so the text tells how many there were.
  await button.evaluate((element) => element.addEventListener('click', () => element.append('!')));
  const place = await middleOf('Tooltip');
  await thumbs.hold(0, place);
  await page.getByRole('tooltip').waitFor();
  await page.waitForTimeout(400);
  await thumbs.lift(0);
  // Leaves time for a late click to show up before the text is read.
  await page.waitForTimeout(200);
  expect(await button.textContent()).toBe('Tooltip');
  // The counterpart: a short tap at the same place does press the button, exactly once.
  await thumbs.tap(place);
  await expect.poll(() => button.textContent()).toBe('Tooltip!');
});

// Columns: the query, the buttons on the way, the element to flick over, the button to tap, and
// the answer that proves the tap was heard.
test.each([
  ['lobby', ['Play offline'], '[data-hero-loaded=true] canvas', 'More', 'Settings'],
  [
    'autostart=1v1',
    ['Settings & Pause', 'HUD Layout'],
    '[aria-label="Basic Attack"]',
    'Copy',
    'Share code copied',
  ],
  ['autostart=spectate', [], '[aria-label=Minimap]', 'Pause', 'Play'],
])('%s: a button hears the first tap after a flick', async (query, way, flicked, button, answer) => {
  const { page, close } = await openGame({
    path: `?${query}&quality=low&noworker`,
    width: 844,
    height: 390,
    locale: 'en-US',
    isPhone: true,
    // A slow page would hear the tap too late for the fault to show.
    beforeScripts: `(${drawNoScenes})()`,
  });
  const press = (name: string) => page.getByRole('button', { name, exact: true }).tap();
  for (const name of way) await press(name);
  const { x, y, width, height } = (await page.locator(flicked).boundingBox())!;
  const at = { x: x + width / 2, y: y + height / 2 };
  // The flick goes towards the farther side so that it stays on the screen, whose middle is at
  // 422: from 700 it ends at 400, from 100 also at 400.
  await (await Thumbs.on(page)).swipe(at, { x: at.x > 422 ? -300 : 300, y: 0 });
  await press(button);
  // The answer may be a visible text or just a label, as with a button that changes from Pause to
  // Play.
  await page
    .getByText(answer)
    .or(page.getByLabel(answer, { exact: true }))
    .first()
    .waitFor();
  await close();
});
