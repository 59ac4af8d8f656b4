/*
 * Opens the layout editor over a running match and changes the layout by dragging, by a share code
 * that is refused, and by binding a key. The page's state or storage confirms the changes before
 * the pictures. Phones go on to leave the editor after each change, photograph the battle with the
 * new layout, and come back for the next one.
 */
import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';
import { Thumbs } from '../thumbs.ts';
import type { Visitor } from '../visitor.ts';

const PRESETS = [
  ['compact', '紧凑视野', 'Compact'],
  ['left-handed', '左手习惯', 'Left-Handed'],
  ['streamer', '主播极简', 'Streamer'],
  ['classic', '经典布局', 'Classic'],
] as const;

/** The layout editor over a battle: dragging, sharing by code and, on a phone, each preset in the battle. */
export const route: Route = {
  async walk(visitor) {
    const { page } = visitor;
    await visitor.open('?autostart=5v5&hero=lyra&noworker&quality=low&seed=1');
    const player = new ScriptedPlayer(page);
    await player.takeTheClock();
    await player.play(6);
    await player.draw();
    await openEditor(visitor);
    await visitor.stop('editor');

    await visitor.press('手机端', 'Mobile');
    await dragControl(visitor, ['普攻键', 'Basic Attack'], { across: -0.14, down: -10 });
    // Proves that the drag reached the battle's own layout and did not just move a button in the
    // editor.
    await page.waitForFunction('battle.mobileHud.layoutProfile.controls?.attack?.xPct < 70');
    await visitor.press('复制', 'Copy');
    await visitor.stop('moved');
    await visitor.press('PC端', 'PC');
    await page.getByRole('textbox').fill('VRHUD1:spoiled');
    await visitor.press('导入', 'Import');
    await visitor.see('分享码格式无效', 'Invalid share code');
    await visitor.press(/^回城/, /^Recall/);
    await page.keyboard.press('KeyJ');
    // Waits until the new key has been saved, not merely shown.
    await page.waitForFunction(`localStorage.vantor_rift_keybinds_v1?.includes('"recall":"KeyJ"')`);
    await visitor.stop('desktop');
    await visitor.press('手机端', 'Mobile');

    if (!visitor.isPhone) return;
    const lookAtBattle = async (name: string) => {
      // One Escape leaves the editor and the next the menu beneath it. The editor is opened again
      // at the end because the next step expects it.
      await page.keyboard.press('Escape');
      await page.keyboard.press('Escape');
      await player.draw();
      await visitor.stop(name);
      await openEditor(visitor);
    };
    await dragControl(visitor, ['司阵与功法', 'Wave & Skills'], { across: 0.4, down: 60 });
    await lookAtBattle('at-the-edge');
    for (const [name, zh, en] of PRESETS) {
      await visitor.press(zh, en);
      await lookAtBattle(name);
    }
  },
};

async function openEditor(visitor: Visitor): Promise<void> {
  if (visitor.isPhone) await visitor.press('设置与暂停', 'Settings & Pause');
  else await visitor.page.keyboard.press('Escape');
  await visitor.press('自定义布局', 'HUD Layout');
  await visitor.see('网格吸附', 'Snap to grid');
}

/** `across` is a share of the screen's width. */
async function dragControl(
  visitor: Visitor,
  [zh, en]: [string, string],
  { across, down }: { across: number; down: number },
): Promise<void> {
  const { page } = visitor;
  const button = await visitor.control(zh, en);
  // Hovering scrolls the button into view before it is measured, and leaves the mouse on its
  // centre, where the desktop drag begins.
  await button.hover();
  const box = (await button.boundingBox())!;
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
  const { width, height } = page.viewportSize()!;
  // The longer side counts as the width, even if a phone is held upright: at 390 by 844, a share
  // of -0.14 moves the control about 118 pixels to the left.
  const drag = { x: across * Math.max(width, height), y: down };
  if (visitor.isPhone) {
    const thumbs = await Thumbs.on(page);
    // On an upright screen the game lies on its side, so the point is turned to match: at a width
    // of 390, the point 100, 600 becomes 600, 290. The drag needs no turning, as it is already
    // given along the game's own axes.
    await thumbs.hold(1, width < height ? { x: y, y: width - x } : { x, y }, drag);
    await thumbs.lift(1);
  } else {
    await page.mouse.down();
    await page.mouse.move(x + drag.x, y + drag.y);
    await page.mouse.up();
  }
}
