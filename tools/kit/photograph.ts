/*
 * Opens the kit page in a browser, clicks through its sheets and layers, and saves a screenshot
 * after each step. The steps share one page, so each relies on what the one before left open.
 */
import { openGame } from '../scene/game-page.ts';

/* Writes a picture of each sheet of the kit to .cache/kit/. Options: the width and height of the screen, and "en". */

const [width = 1280, height = 720] = process.argv.slice(2).map(Number).filter(Boolean);
const { page, errors, close } = await openGame({ path: 'tools/kit/', fromSource: true, width, height });
const press = (name: string | RegExp, role: 'tab' | 'button' = 'button') =>
  page.getByRole(role, { name, exact: true }).click();

async function photograph(name: string): Promise<void> {
  await page.waitForTimeout(500);
  // An image also counts as complete when loading it has failed, so a missing picture does not
  // block the run.
  await page.waitForFunction(() => [...document.images].every((image) => image.complete));
  await page.waitForTimeout(300);
  await page.screenshot({ path: `.cache/kit/${width}-${name}.png` });
}

try {
  if (process.argv.includes('en')) await press('Language');
  for (const sheet of ['Controls', 'Lists', 'Ornaments', 'Icons', 'Layers']) {
    await press(sheet, 'tab');
    await photograph(sheet.toLowerCase());
  }
  // The loop ends on the Layers sheet, which has the buttons pressed from here on.
  await press('Toast');
  await page.getByText('Tooltip').hover();
  await photograph('notes');
  await press('Window');
  await photograph('window');
  await press(/^(购买|Buy)$/);
  await photograph('confirm');
  // Confirming also closes the store window, which leaves the page free for the next tab.
  await press(/^(确定|Confirm)$/);
  await press('Lanes', 'tab');
  await photograph('lanes');
} finally {
  console.log(errors.join('\n') || 'The pictures are in .cache/kit/.');
  await close();
}
