/*
 * Tests how windows and tooltips of the interface kit handle focus, keys, clicks and time. The
 * tests share one page, which is reloaded after each of them and set to the "Layers" tab before
 * each. Some stop the page's clock, so that waiting periods pass when the test says so and not
 * while the machine is busy.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { type GamePage, openGame } from '../../tools/scene/game-page.ts';

let kit: GamePage;

// In portrait orientation, so that the whole kit is rotated.
beforeAll(async () => {
  kit = await openGame({ path: 'tools/kit/', fromSource: true, width: 390, height: 844 });
});
beforeEach(() => kit.page.getByRole('tab', { name: 'Layers' }).click());
// A test that fails may leave a window open, and the clock stopped.
afterEach(async () => {
  // The clock runs again before the reload, so the page does not start with frozen timers.
  await kit.page.clock.resume();
  await kit.page.reload();
});
afterAll(() => kit.close());

/**
 * `exact` matters, since a name otherwise matches as a part too: "Window" would also find a button
 * called "Window list". `dialog` does accept such partial names.
 */
const button = (name: string) => kit.page.getByRole('button', { name, exact: true });
const dialog = (name: string) => kit.page.getByRole('dialog', { name });
const focusedText = () => kit.page.evaluate(() => document.activeElement?.textContent);

test('Tab stays in the top window, Escape closes it alone, and the focus returns', async () => {
  const { keyboard } = kit.page;
  // A battle below takes the key for its scores, also while it is held.
  await kit.page.evaluate(
    "addEventListener('keydown', (event) => event.key === 'Tab' && event.preventDefault())",
  );
  await button('Window').click();
  await button('购买').click();
  await dialog('确认购买').waitFor();
  // Going round in both directions, the focus must be inside the dialog after each press, also
  // where it wraps from one end to the other.
  for (const key of ['Shift+Tab', 'Tab', 'Tab', 'Tab', 'Tab', 'Shift+Tab', 'Tab']) {
    await keyboard.press(key);
    expect(await dialog('确认购买').locator(':focus').count()).toBe(1);
  }
  // A second `down` without an `up` is what a browser sees while a key is held. The focus has to
  // move in that case as well.
  await keyboard.down('Tab');
  await keyboard.down('Tab');
  await keyboard.up('Tab');
  expect(await focusedText()).toBe('取消');
  // An input method drops a half-written word.
  await dialog('确认购买').dispatchEvent('keydown', { key: 'Escape', keyCode: 229 });
  // Held down, Escape closes just the top window. The one below stays and has the focus on the
  // button that opened the question.
  await keyboard.down('Escape');
  await keyboard.down('Escape');
  await keyboard.up('Escape');
  expect([await dialog('确认购买').count(), await dialog('万宝楼').count(), await focusedText()]).toEqual([
    0,
    1,
    '购买',
  ]);
  // A separate press is needed for the lower window.
  await keyboard.press('Escape');
  expect([await dialog('万宝楼').count(), await focusedText()]).toEqual([0, 'Window']);
});

test('a question whose answer hangs can only be closed after a while', async () => {
  const { clock, keyboard } = kit.page;
  // From here on, time in the page moves only through `runFor`.
  await clock.pauseAt(Date.now() + 60_000);
  await button('Question').click();
  const question = dialog('Unanswered');
  await question.getByRole('button', { name: '确定' }).click();
  await keyboard.press('Escape');
  // Escape has not closed the question, and its cancel button is locked until the minute below has
  // passed.
  expect(await question.getByRole('button', { name: '取消' }).isDisabled()).toBe(true);
  await clock.runFor(60_000);
  await question.getByRole('button', { name: '取消' }).click();
  expect(await question.count()).toBe(0);
});

test('a window that appears in mid-fight takes no click or key that was meant for the fight', async () => {
  const { clock, keyboard } = kit.page;
  await clock.pauseAt(Date.now() + 3_600_000);
  await button('News').click();
  const news = dialog('Unasked');
  await news.getByRole('button', { name: '确定' }).click();
  await keyboard.press('Enter');
  // Whoever was using a skill again and again goes on for a moment.
  for (let press = 0; press < 3; press++) {
    // The presses come at 0, 700 and 1,400 ms, and the window survives them all.
    await keyboard.press('Escape');
    expect(await news.count()).toBe(1);
    await clock.runFor(700);
  }
  // On a busy machine, the window wakes a little later than its timer.
  const close = async () => {
    await keyboard.press('Escape');
    return news.count();
  };
  await expect.poll(close).toBe(0);
});

test('a window that cannot be loaded shows a message, and the screen remains usable', async () => {
  await button('Broken').click();
  await dialog('未能打开').getByRole('button', { name: '返回' }).click();
  expect(await kit.page.getByRole('dialog').count()).toBe(0);
  expect(await button('Window').isVisible()).toBe(true);
});

test('a tooltip stands over its anchor in the turned app', async () => {
  await button('Tooltip').hover();
  const [anchor, tip] = [
    (await button('Tooltip').boundingBox())!,
    (await kit.page.getByRole('tooltip').boundingBox())!,
  ];
  // The app is turned by a quarter, so "over" the anchor means to its right on the screen. A
  // precision of -1 allows a difference of less than 5 pixels: the gap of 8 may lie between 3 and
  // 13.
  expect(tip.x - anchor.x - anchor.width).toBeCloseTo(8, -1);
  expect(tip.y + tip.height / 2).toBeCloseTo(anchor.y + anchor.height / 2, -1);
});
