/*
 * Checks that the editor keeps volumes and mute marks in step, and how the active graphics preset
 * is found. The editor tests write real preferences and read them back, so they depend on the
 * order of the calls.
 */
import { expect, test } from 'vitest';
import { DEFAULT_CLIENT_SETTINGS } from '#app/settings/client-settings';
import { loadUiPrefs, saveUiPrefs } from '#app/settings/ui-prefs';
import { currentGraphicsPreset } from './graphics-presets';
import { SettingsEditor } from './settings-editor';

test('a channel that is switched on can be heard, and fields stored by other clients are kept', () => {
  const editor: SettingsEditor = new SettingsEditor({
    settings: DEFAULT_CLIENT_SETTINGS,
    // Plays the parent's part: without writing the settings back to the host, each call would
    // start from the defaults again.
    onUpdateSettings: (settings) => Object.assign(editor.host, { settings }),
  });
  // They may also arrive while the window is open.
  saveUiPrefs({ channelMuted: { sfx: true }, ...{ foreign: 1 } });
  // The volume is already 80, above the least of 50, so it stays and only the stored mute mark is
  // cleared.
  editor.switchSound('sfx', true);
  editor.switchSound('bgm', false);
  // The battle music gets its own value of 60 before the lobby music drops to 0; otherwise it
  // would fall silent too.
  expect(editor.host.settings.audio).toMatchObject({ bgm: 0, battleBgm: 60 });
  // The former volume is gone, so max(50, 0) gives 50.
  editor.switchSound('bgm', true);
  editor.setVolume('ping', 0);
  expect(editor.host.settings.audio).toMatchObject({ sfx: 80, bgm: 50, ping: 0 });
  expect(loadUiPrefs()).toMatchObject({ foreign: 1, channelMuted: { sfx: false, bgm: false, ping: true } });
});

// The last case has the values of "hd" yet stays "custom", because that choice outranks a match.
test.each([
  ['ultra', 60, 'hd'],
  ['hd', 90, 'custom'],
  ['custom', 60, 'custom'],
])('with %s chosen and high quality at %i frames, the active preset is %s', (chosen, fpsCap, id) => {
  expect(currentGraphicsPreset(chosen, { ...DEFAULT_CLIENT_SETTINGS, fpsCap }).id).toBe(id);
});
