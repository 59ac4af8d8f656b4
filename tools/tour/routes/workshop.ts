/*
 * Takes a guest through the whole life of an inscription page, from a preset to the saved result.
 * Windows open on top of each other, and each press looks only in the top one, so the order of
 * opening and closing matters. Escape closes a window before the next step uses what lies beneath.
 */
import type { Route } from '../route.ts';
import { enterAsGuest } from '../ways-in.ts';

/** Signed in: an inscription page is created, upgraded, assigned to a hero and saved. */
export const route: Route = {
  async walk(visitor) {
    const { page, isPhone } = visitor;
    // Only a phone has to press for the list of pages; elsewhere this does nothing. It is called
    // again each time a closed window has led back to the editor.
    const openPages = async () => isPhone && (await visitor.press('铭文方案', /^Pages$/));
    await enterAsGuest(visitor);
    await visitor.press(/灵纹/, /Runes/);
    await visitor.see('铭文等级', /^ARCANA$/);
    await visitor.stop('wheel');
    await visitor.press(/^推荐$/, /^Presets$/);
    await visitor.stop('presets');
    await visitor.press('新页并绑定', 'New & Bind');
    await visitor.press(/^红1:/, /^Crimson 1:/);
    await visitor.press('炎祸', 'Cinder');
    await visitor.press('承锋', 'Edge');
    await visitor.press(/^蓝2:/, /^Azure 2:/);
    await visitor.press(/^卸下$/, /^Remove$/);
    await visitor.press(/^绿3:/, /^Verdant 3:/);
    await visitor.stop('editing');
    await page.keyboard.press('Escape');
    await visitor.press(/铭文等级/, /ARCANA/);
    await visitor.press('一键升满', 'Max Page');
    // The number is written alike in both languages, so one label is enough.
    await visitor.see('30,400');
    await visitor.press('英雄实战预览', 'Hero Preview');
    await visitor.stop('overview');
    await page.keyboard.press('Escape');
    await openPages();
    await visitor.stop('pages');
    await visitor.press('绑定英雄', /^Bind$/);
    await visitor.stop('bind');
    await page.keyboard.press('Escape');
    await openPages();
    await visitor.press('分享/导入', /^Share$/);
    await visitor.stop('share');
    await page.keyboard.press('Escape');
    await visitor.press(/^道统$/, /^Runes$/);
    await visitor.stop('dao');
    await visitor.press(/^背包$/, /^Bag$/);
    await visitor.stop('bag');
    await page.keyboard.press('Escape');
    await visitor.press('保存并离开', 'Save and leave');
    // The window must be gone first, since the message about syncing is looked for afterwards on
    // the page.
    await page.getByRole('dialog').first().waitFor({ state: 'detached' });
    await visitor.see('已云端同步并启用', /^Synced/);
  },
};
