/*
 * Follows one account through a real server and real browser pages. A guest changes a setting and
 * binds a password, the server restarts on the same data, and a second browser context logs in
 * with two tabs. Finally the server goes away and the player continues offline. The steps build on
 * one another, and the server's database serves to check what the pages have sent.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { startLocalServer } from '#server/local-server';
import { launchBrowser, PATIENCE_MS } from '../../tools/scene/launch-browser.ts';

const PASSWORD = 'cloud-gate-1';
const SETTINGS_KEY = 'vantor_rift_client_settings_v1';

/**
 * Takes the last match in the document, as several buttons may contain the name.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name }).last().click();
/**
 * A key that is not there yet reads as an empty object, so polling can go on.
 */
const stored = (page: Page, key: string) =>
  page.evaluate((key) => JSON.parse(localStorage[key] ?? '{}'), key);

async function submit(page: Page, fields: Record<string, string>) {
  for (const [name, value] of Object.entries(fields)) await page.fill(`input[name=${name}]`, value);
  await page.keyboard.press('Enter');
}

test('an account survives a restart of the server, can be used in another browser and tab, and waits while its player is offline', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'vantor-rift-'));
  let local = await startLocalServer({ port: 0, dataDir, pageDir: 'dist' });
  const { url } = local;
  const browser = await launchBrowser();
  // `local` is read when the test ends, so this closes the server of the latest restart.
  onTestFinished(async () => {
    await browser.close();
    await local.close();
    rmSync(dataDir, { recursive: true });
  });
  const restart = async () => {
    // The first start let the system choose a port. Reusing it keeps the origin, and with it the
    // pages' stored data.
    local = await startLocalServer({ port: Number(new URL(url).port), dataDir, pageDir: 'dist' });
  };
  // Queried anew at each call; the guest's role is the one this test creates.
  const roleName = () => local.server.db.get<{ name: string }>('SELECT name FROM roles')?.name ?? '';
  const reachLobby = (page: Page, name: string) => page.getByText(name).first().waitFor();

  const home = await browser.newPage();
  home.setDefaultTimeout(PATIENCE_MS);
  await home.goto(url);
  await press(home, '游客进入');
  await press(home, '更多');
  await reachLobby(home, roleName());
  await press(home, '设置');
  await home.getByRole('tab', { name: '图像' }).click();
  await home.getByRole('switch', { name: '色弱模式' }).click();
  // The setting reaches the server some time after the click. `\W+` also matches quotes that are
  // escaped because JSON is stored as text.
  await expect
    .poll(() => JSON.stringify(local.server.db.all('SELECT * FROM settings')))
    .toMatch(/colorblind\W+true/);
  await home.reload();
  await press(home, '账号与进度');
  await press(home, '设置账号密码');
  await submit(home, { username: 'wanderer', password: PASSWORD, repeat: PASSWORD });
  await home.getByText('绑定成功').waitFor();
  await local.close();
  await restart();

  // A new context shares no storage with the first, so the setting can come only from the account.
  const elsewhere = await browser.newContext();
  elsewhere.setDefaultTimeout(PATIENCE_MS);
  const [first, second] = [await elsewhere.newPage(), await elsewhere.newPage()];
  await first.goto(url);
  await press(first, '账号登录');
  await submit(first, { username: 'wanderer', password: PASSWORD });
  await reachLobby(first, roleName());
  await expect.poll(() => stored(first, SETTINGS_KEY)).toMatchObject({ colorblind: true });

  const tabs = [first, second];
  // Both tabs settle before the count begins, so that requests of the loading are not counted.
  for (const tab of tabs) await tab.goto(url, { waitUntil: 'networkidle' });
  let refreshes = 0;
  elsewhere.on('request', (request) => request.url().endsWith('/auth/refresh') && refreshes++);
  // One hour ahead, the session needs a refresh. Both tabs share the stored session, and entering
  // at once must cause one refresh, not two.
  local.server.clock.advance(60 * 60_000);
  await Promise.all(tabs.map((tab) => press(tab, '进入游戏')));
  await Promise.all(tabs.map((tab) => reachLobby(tab, roleName())));
  expect(refreshes).toBe(1);

  await local.close();
  await Promise.all(tabs.map((tab) => tab.getByText('离线', { exact: true }).waitFor()));
  await press(first, '更多');
  await press(first, '返回山门');
  await first.getByText('无法连接服务器').waitFor();
  await press(first, '离线进入');
  await reachLobby(first, '穹沙剑尊');
  // Playing offline must not log the player out.
  expect(await stored(first, 'vantor_rift_session_v2')).toHaveProperty('refreshToken');
  // The cleanup closes `local`, so it is given a running server again.
  await restart();
});
