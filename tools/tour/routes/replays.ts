/*
 * Follows one recorded match through its whole life: watched to a highlight, ended, kept in the
 * browser's vault, downloaded, filmed, and loaded again from the downloaded file. The page is
 * entered anew for each visit to the library, so the match must be stored before the first one.
 * Playback runs on the script's clock except while the video is recorded.
 */
import { readFile } from 'node:fs/promises';
import { ScriptedPlayer } from '../../scene/scripted-player.ts';
import type { Route } from '../route.ts';
import type { Visitor } from '../visitor.ts';
import { enterOffline } from '../ways-in.ts';

/**
 * From a watched match to the replay library, a file, the replay, and a video of its highlight, saved in
 * `.cache/tour/films/`.
 */
export const route: Route = {
  async walk(visitor) {
    const { page } = visitor;
    const player = new ScriptedPlayer(page);
    visitor.expectFailure(/caster-tts|export-master/);
    await visitor.open('?autostart=spectate&noworker&quality=low&seed=9');
    await player.takeTheClock();
    await player.playUntil('battle.chronicle.highlights.length > 0', 400);
    await player.play(8);
    // Ends the match in the page's own world shortly after the highlight, so there is a finished
    // replay to keep.
    await page.evaluate('battle.session.transport.host.world.declareWinner("blue", "surrender")');
    await player.play(1);
    await visitor.see(/点击屏幕继续|返回大厅/, /anywhere to continue|Back to lobby/);
    await waitForVault(visitor);

    await openLibrary(visitor);
    await visitor.press('置顶保留', 'Pin');
    await visitor.stop('library');
    // The path is kept, since this file is loaded again at the end.
    const replay = await download(visitor, '下载录像', 'Download');
    await visitor.press('导出高光', 'Export a highlight');
    // The highlight opens as a new battle, so the clock has to be taken again.
    await player.takeTheClock();
    await player.play(1);
    await player.draw();
    await page.getByLabel(visitor.say('清晰度', 'Quality')).selectOption({ label: '720p' });
    await page.getByLabel(visitor.say('时长', 'Length')).selectOption({ label: '12 s' });
    await visitor.stop('studio');

    // A film keeps time by itself.
    await page.evaluate(
      'battle.renderer.render = drawScene; battle.overlay3d.render = drawOverlay; battle.start()',
    );
    await visitor.press('录制视频', 'Record video');
    await visitor.see('下载视频', 'Download video');
    // Stops the battle that was started for the film, before the picture is taken.
    await page.evaluate('battle.stop()');
    await visitor.stop('film');
    await download(visitor, '下载视频', 'Download video');
    await download(visitor, 'SRT');

    await openLibrary(visitor);
    const file = { name: 'kept.vrreplay', mimeType: '', buffer: await readFile(replay) };
    // Hands the downloaded file to the page's file input, so what plays next comes from the file
    // and not from the library's entry.
    await page.locator('input[type=file]').setInputFiles(file);
    await player.takeTheClock();
    await visitor.pressOn(page.getByRole('slider').first());
    // The limit is 1 here, against 400 while watching. Playing on would not reach 30 seconds so
    // soon, so only a successful seek passes.
    await player.playUntil('battle.session.getMatchTimeSec() > 30', 1);
    // The director needs a moment to find the fight.
    await player.play(2);
    await player.draw();
    await visitor.stop('sought');
  },
};

async function openLibrary(visitor: Visitor): Promise<void> {
  await enterOffline(visitor);
  await visitor.press('观战回放', /^Watch/);
  await visitor.see('观战中心', 'Watch Center');
  await visitor.press('对局录像', 'Replays');
}

/**
 * The result is shown while the replay is still being saved; a reload would interrupt that. A read from the
 * vault has to wait until it is done.
 */
async function waitForVault({ page }: Visitor): Promise<void> {
  // Evaluates to a promise, which the page call awaits, for the number of records in `meta`.
  // Closing right after the request is fine, because IndexedDB lets a running transaction finish
  // first.
  const count = `new Promise((resolve) => {
    indexedDB.open('vantor_rift_replay_vault').onsuccess = ({ target: { result: vault } }) => {
      vault.transaction('meta').objectStore('meta').count().onsuccess = ({ target }) => resolve(target.result);
      vault.close();
    };
  })`;
  // Fails here with a clear reason, instead of later at an empty library.
  if ((await page.evaluate(count)) === 0) throw new Error('The match was not kept.');
}

/**
 * The English label defaults to the Chinese one, for buttons such as 'SRT' that read the same in
 * both.
 */
async function download(visitor: Visitor, zh: string, en = zh): Promise<string> {
  // Starts listening before the press; a quick download could otherwise begin unnoticed and leave
  // the wait hanging.
  const [file] = await Promise.all([visitor.page.waitForEvent('download'), visitor.press(zh, en)]);
  const path = `.cache/tour/films/${file.suggestedFilename()}`;
  await file.saveAs(path);
  return path;
}
