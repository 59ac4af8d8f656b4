/*
 * Checks how a page's settings store and an account's settings document are brought together,
 * against a running test server. Most tests sign in through `syncedWith`, then change the store,
 * play another device by saving straight through the client, or disturb the requests with
 * `replaceLine`. The outcome is read from the store and from the server's document, whose version
 * rises by one with a save. The tests share the store, the globals and the server, so the sync and
 * the stubs have to end with the test that started them.
 */
import { afterAll, afterEach, expect, it, vi } from 'vitest';
import { loadCloudSettings, syncCloudSettings } from '#app/account/cloud-settings';
import { changeSettings, setKeybinds, useSettings } from '#app/settings/settings-model';
import { startTestServer } from '#server/testing/test-server';
import type { SettingsData } from '#shared/account-api/settings';
import { DEFAULT_KEYBINDS, rebindKey, resolveKeybinds } from '#shared/input/keybinds';

const local = await startTestServer();
const settings = () => useSettings.getState().settings;
/**
 * Does nothing until a sync starts, so the cleanup also works if a test fails earlier. One test
 * stops the sync itself, so a second call must be harmless.
 */
let stop = () => {};

afterEach(() => {
  stop();
  vi.unstubAllGlobals();
});
afterAll(() => local.close());

/**
 * Leaves the account at version 1, which is why tests pass 1 when they save as another device. The
 * local settings are changed before the sync starts; afterwards they would count as the player's
 * changes and be uploaded.
 */
async function syncedWith(document: SettingsData) {
  const { client } = await local.pagePlayer();
  changeSettings({ quality: 'high', colorblind: false, audio: { bgm: 11 } });
  await client.saveSettings(document, 0);
  await loadCloudSettings();
  stop = syncCloudSettings();
  return client;
}

/** Passes the settings' requests through `line`, which may delay or lose them. */
function replaceLine(line: (send: () => Promise<Response>, verb?: string) => Promise<Response>) {
  const { fetch } = globalThis;
  // Sign-ins and token refreshes still get through, so a test can lose the settings alone.
  const isAffected = (url: string) => url.endsWith('/settings');
  vi.stubGlobal('fetch', (url: string, init: RequestInit) =>
    isAffected(url) ? line(() => fetch(url, init), init.method) : fetch(url, init),
  );
}
const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

it("accepts an old document but no incomplete layouts and no other device's language or controls, and saves nothing back", async () => {
  const { hudLayoutStore } = useSettings.getState();
  const client = await syncedWith({
    quality: 'low',
    controlMode: 'pc',
    voiceLangChosen: true,
    audio: { sfx: 22, voiceLang: 'en-US' },
    hudLayoutStore: { pc: hudLayoutStore.pc },
  });
  const shown = useSettings.getState();
  await loadCloudSettings(true);
  expect(useSettings.getState()).toBe(shown);
  expect(settings()).toMatchObject({
    quality: 'low',
    controlMode: 'auto',
    audio: { bgm: 11, sfx: 22, voiceLang: 'zh-CN' },
  });
  expect(settings().voiceLangChosen).toBeUndefined();
  expect(useSettings.getState().hudLayoutStore).toBe(hudLayoutStore);
  // A save that must not happen can't be polled for. After this wait, it would show as version 2.
  await pause(700);
  expect((await client.getSettings()).version).toBe(1);
});

/**
 * The state before loading: `quality` comes from `syncedWith`, the rest from the test's first
 * line.
 */
const OWN = { quality: 'high', fpsCap: 60, flipRedSide: false };
const DESKTOPS = { quality: 'ultra', fpsCap: 144 };
const PHONES = { quality: 'low', fpsCap: 30, flipRedSide: true, mobilePerfMigratedV1: true };

// Graphics pass only between devices of the same kind: on Android, a desktop's 144 leaves the 60
// in place, but a phone's 30 replaces it.
it.each([
  ['Android', DESKTOPS, OWN],
  ['Android', PHONES, PHONES],
  ['Windows', PHONES, OWN],
  ['Windows', DESKTOPS, DESKTOPS],
])('on %s, the graphics %j of another device lead to %j', async (userAgent, clientSettings, expected) => {
  changeSettings({ fpsCap: 60, flipRedSide: false, mobilePerfMigratedV1: userAgent === 'Android' });
  const client = await syncedWith({});
  await client.saveSettings({ clientSettings }, 1);
  changeSettings({ colorblind: true });
  vi.stubGlobal('window', { innerWidth: 1920, innerHeight: 1080, navigator: { userAgent } });
  await loadCloudSettings(true);
  expect(settings()).toMatchObject({ ...expected, colorblind: true });
});

it('saves several changes together, based on what another device has saved since, and keeps what only newer pages know', async () => {
  const client = await syncedWith({});
  const theirs = { quality: 'ultra', fpsCap: 120, unknownHere: 1, audio: { sfx: 33 } };
  await client.saveSettings({ later: true, clientSettings: theirs }, 1);
  changeSettings({ quality: 'medium' });
  changeSettings({ colorblind: true });
  // Version 1 comes from `syncedWith` and 2 from the other device, so 3 means that both changes
  // went out in one save. Two saves would give 4.
  await expect.poll(client.getSettings).toMatchObject({
    version: 3,
    data: { later: true, clientSettings: { ...theirs, quality: 'medium', colorblind: true } },
  });
  await expect.poll(settings).toMatchObject({ fpsCap: 120, audio: { sfx: 33 } });
  changeSettings({ fpsCap: 90 });
  await expect.poll(client.getSettings).toMatchObject({
    version: 4,
    data: { later: true, clientSettings: { unknownHere: 1, fpsCap: 90 } },
  });
});

it('resets all keys that another device has swapped, also those without a row in the settings', async () => {
  const client = await syncedWith({});
  setKeybinds({ ...DEFAULT_KEYBINDS });
  await expect.poll(client.getSettings).toMatchObject({ version: 2 });
  const { data } = await client.getSettings();
  // Keeps the swap below on this page. The document with the default keys is then saved again as
  // version 3, as if by another device.
  stop();
  setKeybinds(rebindKey(DEFAULT_KEYBINDS, 'skill_r', 'Digit2'));
  await client.saveSettings(data, 2);
  await loadCloudSettings(true);
  expect(useSettings.getState().keybinds).toEqual(resolveKeybinds());
});

it('keeps what was changed offline, and sends it at the next sign-in', async () => {
  const client = await syncedWith({ clientSettings: { quality: 'low' } });
  await client.logout();
  // The account still holds `low`, which must not win at the sign-in.
  changeSettings({ quality: 'ultra' });
  await client.guestLogin();
  await expect.poll(client.getSettings).toMatchObject({ data: { clientSettings: { quality: 'ultra' } } });
  expect(settings().quality).toBe('ultra');
});

it("keeps an account's settings if they don't arrive at the sign-in, also on the page of another account", async () => {
  const page = local.openPage();
  stop = syncCloudSettings();
  // The first account goes from version 1 to 2 with the page's save, and the second one starts at
  // 2. A version remembered from the first would therefore seem current for the second, and its
  // 120 could be overwritten.
  for (const [versions, fpsCap] of [
    [1, 144],
    [2, 120],
  ] as const) {
    const { client } = await local.player();
    for (let version = 0; version < versions; version++)
      await client.saveSettings({ clientSettings: { fpsCap } }, version);
    const { transferCode } = await client.createTransfer(false);
    replaceLine(() => Promise.reject(new TypeError('Failed to fetch')));
    await page.loginTransfer(transferCode);
    await pause(50);
    vi.unstubAllGlobals();
    // Inverted, because the store keeps its value between rounds, and setting the same one again
    // would change nothing.
    const colorblind = !settings().colorblind;
    changeSettings({ colorblind });
    await expect
      .poll(client.getSettings)
      .toMatchObject({ version: versions + 1, data: { clientSettings: { fpsCap, colorblind } } });
    await expect.poll(settings).toMatchObject({ fpsCap, colorblind });
  }
});

it('keeps a switch that was put back and what another device has saved, on a slow line and without answers', async () => {
  const client = await syncedWith({});
  replaceLine((send) => pause(700).then(send));
  changeSettings({ colorblind: true });
  await client.saveSettings({ clientSettings: { fpsCap: 144 } }, 1);
  await pause(800);
  // This is the value from before the sync again, so comparing with the start would show no
  // change, although `true` may already be on its way.
  changeSettings({ colorblind: false });
  const saved = (clientSettings: object) =>
    expect.poll(client.getSettings).toMatchObject({ data: { clientSettings } });
  await saved({ fpsCap: 144, colorblind: false });
  vi.unstubAllGlobals();

  // The server carries out the request and only its answer is lost, so the document may be newer
  // than the page knows.
  replaceLine((send) => send().then(() => Promise.reject(new TypeError('Failed to fetch'))));
  changeSettings({ colorblind: true });
  await pause(700);
  vi.unstubAllGlobals();
  await saved({ colorblind: true });
  changeSettings({ colorblind: false });
  await saved({ fpsCap: 144, colorblind: false });
  expect(settings()).toMatchObject({ fpsCap: 144, colorblind: false });

  // Here nothing reaches the server. No further change follows, so the page has to send the 90
  // again by itself.
  replaceLine(() => Promise.reject(new TypeError('Failed to fetch')));
  changeSettings({ fpsCap: 90 });
  await pause(700);
  vi.unstubAllGlobals();
  await saved({ fpsCap: 90, colorblind: false });
});

it("takes over another tab's changes, and nothing anew when the account has nothing new", async () => {
  // Must be in place before `syncedWith` starts the sync, so that its listeners end up on this
  // target.
  const listeners = new EventTarget();
  vi.stubGlobal('addEventListener', listeners.addEventListener.bind(listeners));
  vi.stubGlobal('removeEventListener', listeners.removeEventListener.bind(listeners));
  const client = await syncedWith({});
  const key = 'vantor_rift_client_settings_v1';
  localStorage.setItem(key, JSON.stringify({ ...settings(), cameraHeight: 'high' }));
  listeners.dispatchEvent(Object.assign(new Event('storage'), { key }));
  expect(settings().cameraHeight).toBe('high');
  changeSettings({ fpsCap: 144 });
  const shown = useSettings.getState();
  await expect
    .poll(client.getSettings)
    .toMatchObject({ version: 2, data: { clientSettings: { cameraHeight: 'high', fpsCap: 144 } } });
  // The poll may see version 2 before the page has handled the reply to its save. The refresh then
  // notifies session listeners as a sign-in does, but must not replace the state object.
  await pause(50);
  await client.refresh();
  await pause(50);
  expect(useSettings.getState()).toBe(shown);
});
