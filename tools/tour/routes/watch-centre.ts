/*
 * Enters as a guest and photographs the watch centre's tabs in turn, with no match running and
 * with a random exhibition line-up. It ends by offering a replay file that can't be read and
 * expects the message about damage.
 */
import type { Route } from '../route.ts';
import { enterAsGuest } from '../ways-in.ts';

/** The three tabs of the watch centre, and a file that is no replay. */
export const route: Route = {
  async walk(visitor) {
    await enterAsGuest(visitor);
    await visitor.press('观战回放', /^Watch/);
    await visitor.see('本区暂无', 'No online match');
    await visitor.stop('live');
    await visitor.press('自选演武', /^Exhibition$/);
    await visitor.press('随机分队', 'Random');
    await visitor.stop('exhibition');
    await visitor.press('对局录像', 'Replays');
    // The file exists only in memory, so nothing has to be kept on disk.
    const file = { name: 'spoiled.vrreplay', mimeType: '', buffer: Buffer.from('VRRP and nothing more') };
    await visitor.page.locator('input[type=file]').setInputFiles(file);
    await visitor.see('录像文件已损坏', 'This file is damaged');
    await visitor.stop('no-replays');
  },
};
