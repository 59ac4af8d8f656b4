/*
 * Walks a guest through the settings window and then through the changes to his profile, ending
 * with the sign-out. The language is switched and restored before the tabs are visited, since the
 * later steps look for texts in the visitor's own language. Signing out has to come last because
 * the steps before it need the account.
 */
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { enterAsGuest } from '../ways-in.ts';

/**
 * Each pair holds the Chinese and the English label of a tab, in the order that press expects.
 */
const TABS = [
  ['图像', 'Graphics'],
  ['战斗', 'Battle'],
  ['操作', 'Controls'],
  ['布局', 'Layout'],
  ['声音', 'Audio'],
  ['录像', 'Record'],
] as const;

/** All tabs of the settings; then a new name, a new avatar frame, and signing out. */
export const route: Route = {
  async walk(visitor) {
    await enterAsGuest(visitor);
    await visitor.press('更多', 'More');
    await visitor.press('设置', 'Settings');
    await visitor.see('成长守护', 'Growth guard');
    await visitor.press('检查版本与数据对比', 'Check & Diff');
    await visitor.see('检查版本与数据对比', 'Check & Diff');
    await visitor.stop('basic');
    await switchLanguage(visitor);
    for (const [zh, en] of TABS) {
      await visitor.press(zh, en);
      // The name comes from the English label in either language, so Graphics gives "graphics" for
      // a Chinese visitor too.
      await visitor.stop(en.toLowerCase());
    }
    await visitor.press('图像', 'Graphics');
    await visitor.press(/皮肤3|Skin 3/);
    await visitor.stop('minion-skins');
    if (!visitor.isPhone) await rebindKey(visitor);

    await visitor.press(/^账号$/, 'Profile');
    await visitor.press('修改道号', 'Change name');
    await visitor.page
      .getByRole('dialog')
      .last()
      .getByRole('textbox')
      .fill(visitor.say('青莲剑客', 'Lotusblade'));
    await visitor.stop('rename');
    await visitor.press('确认改名', 'Rename');
    await visitor.see('道号已更新', 'Renamed to');
    await visitor.press('紫霄星环', 'Epic Astral');
    await visitor.see('资料已保存', 'Profile saved');
    await visitor.stop('account');
    await visitor.press('退出登录', 'Sign Out');
    await visitor.press('确定', 'Confirm');
    await visitor.see('已安全退出登录', 'Signed out');
  },
};

/** The open window and the lobby behind it change immediately, and back again. */
async function switchLanguage(visitor: Visitor): Promise<void> {
  await visitor.press('English', '中文');
  // The languages are swapped here: a visitor who reads Chinese must now find the English texts,
  // and the other way round. The first text belongs to the window, the second to the lobby.
  for (const text of visitor.say(['Growth guard', /^Play$/], ['成长守护', '开始对战']))
    await visitor.page.getByText(text).first().waitFor();
  await visitor.press('中文', 'English');
  await visitor.see('成长守护', 'Growth guard');
}

/** Escape cancels the first attempt and leaves the window open. */
async function rebindKey(visitor: Visitor): Promise<void> {
  await visitor.press('键位', 'Keybinds');
  // The second round looks for Q again, so it would fail if Escape had changed the binding. KeyZ
  // then replaces it.
  for (const key of ['Escape', 'KeyZ']) {
    await visitor.press(/^Q$/);
    await visitor.page.keyboard.press(key);
  }
  await visitor.see(/^Z$/);
  await visitor.stop('keybinds');
}
