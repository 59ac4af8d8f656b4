import { afterAll, afterEach, expect, it, vi } from 'vitest';
import { loadCloudSettings, syncCloudSettings } from '#app/account/cloud-settings';
import { changeSettings, setKeybinds, useSettings } from '#app/settings/settings-model';
import { startTestServer } from '#server/testing/test-server';
import type { SettingsData } from '#shared/account-api/settings';
import { DEFAULT_KEYBINDS, rebindKey, resolveKeybinds } from '#shared/input/keybinds';

const local = await startTestServer();
const settings = () => useSettings.getState().settings;
let stop = () => {};

afterEach(() => stop());
afterAll(() => local.close());

async function syncedWith(document: SettingsData) {
  const { client } = await local.pagePlayer();
  changeSettings({ quality: 'high', colorblind: false, audio: { bgm: 11 } });
  await client.saveSettings(document, 0);
  await loadCloudSettings();
  stop = syncCloudSettings();
  return client;
}

it("accepts an old document but no incomplete layouts and no other device's language or controls, and saves nothing back", async () => {
  const { hudLayoutStore } = useSettings.getState();
  const client = await syncedWith({
    quality: 'low',
    controlMode: 'pc',
    voiceLangChosen: true,
    audio: { sfx: 22, voiceLang: 'en-US' },
    hudLayoutStore: { pc: hudLayoutStore.pc },
  });
  await loadCloudSettings(true);
  expect(settings()).toMatchObject({
    quality: 'low',
    controlMode: 'auto',
    audio: { bgm: 11, sfx: 22, voiceLang: 'zh-CN' },
  });
  expect(settings().voiceLangChosen).toBeUndefined();
  expect(useSettings.getState().hudLayoutStore).toBe(hudLayoutStore);
  await new Promise((resolve) => setTimeout(resolve, 700));
  expect((await client.getSettings()).version).toBe(1);
});

it.each([
  ['Android', { quality: 'high' }, 'medium'],
  ['Android', { quality: 'ultra' }, 'ultra'],
  ['Windows', { quality: 'low', mobilePerfMigratedV1: true }, 'medium'],
])(
  'on %s, the settings %j of another device lead to %s quality',
  async (userAgent, clientSettings, expected) => {
    const { client } = await local.pagePlayer();
    await client.saveSettings({ clientSettings }, 0);
    changeSettings({ quality: 'medium' });
    vi.stubGlobal('window', { innerWidth: 1920, innerHeight: 1080, navigator: { userAgent } });
    await loadCloudSettings();
    vi.unstubAllGlobals();
    expect(settings().quality).toBe(expected);
  },
);

it('saves several changes together, based on what another device has saved since', async () => {
  const client = await syncedWith({});
  const theirs = { quality: 'ultra', fpsCap: 120, unknownHere: 1, audio: { sfx: 33 } };
  await client.saveSettings({ later: true, clientSettings: theirs }, 1);
  changeSettings({ quality: 'medium' });
  changeSettings({ colorblind: true });
  await expect.poll(client.getSettings).toMatchObject({
    version: 3,
    data: { later: true, clientSettings: { ...theirs, quality: 'medium', colorblind: true } },
  });
  await expect.poll(settings).toMatchObject({ fpsCap: 120, audio: { sfx: 33 } });
});

it('resets all keys that another device has swapped, also those without a row in the settings', async () => {
  const client = await syncedWith({});
  setKeybinds({ ...DEFAULT_KEYBINDS });
  await expect.poll(client.getSettings).toMatchObject({ version: 2 });
  const { data } = await client.getSettings();
  stop();
  setKeybinds(rebindKey(DEFAULT_KEYBINDS, 'skill_r', 'Digit2'));
  await client.saveSettings(data, 2);
  await loadCloudSettings(true);
  expect(useSettings.getState().keybinds).toEqual(resolveKeybinds());
});

it('keeps what was changed offline, and sends it at the next sign-in', async () => {
  const client = await syncedWith({ clientSettings: { quality: 'low' } });
  await client.logout();
  changeSettings({ quality: 'ultra' });
  await client.guestLogin();
  await expect
    .poll(client.getSettings, { timeout: 5000 })
    .toMatchObject({ data: { clientSettings: { quality: 'ultra' } } });
  expect(settings().quality).toBe('ultra');
});
