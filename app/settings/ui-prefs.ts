import { readStored, writeStored } from '#app/settings/stored-record';
import { fieldsOf } from '#shared/text/outside-values';

const UI_PREFS_KEY = 'vantor_rift_zod_ui_prefs_v4';

/**
 * Settings that only concern the settings window. Some fields are unused here but are read by other clients
 * of the same account.
 */
const DEFAULT_UI_PREFS = {
  mvpAnim: 'full',
  uiEffects: true,
  screenshotShare: true,
  graphicsPreset: 'ultra',
  renderMode: 'msaa',
  inMatchTextChat: true,
  controlAdaptive: false,
  layoutPreset: 'right',
  manualRecord: false,
  masterMuted: false,
  channelMuted: {
    bgm: false,
    battleBgm: false,
    sfx: false,
    voice: false,
    announcer: false,
    ui: false,
    ambient: false,
    ping: false,
  },
  battleBgmVolume: 65,
};

export type UiPrefs = typeof DEFAULT_UI_PREFS;
export type AudioChannel = keyof UiPrefs['channelMuted'];
export type UiPrefsPatch = Partial<Omit<UiPrefs, 'channelMuted'>> & {
  channelMuted?: Partial<UiPrefs['channelMuted']>;
};

export function loadUiPrefs(): UiPrefs {
  return mergeUiPrefs(DEFAULT_UI_PREFS, fieldsOf(readStoredUiPrefs()));
}

export function mergeUiPrefs(prefs: UiPrefs, patch: UiPrefsPatch): UiPrefs {
  return { ...prefs, ...patch, channelMuted: { ...prefs.channelMuted, ...fieldsOf(patch.channelMuted) } };
}

/** Returns the stored data unchanged, for the copy in the cloud. */
export function readStoredUiPrefs(): unknown {
  return readStored(UI_PREFS_KEY);
}

export function saveUiPrefs(prefs: UiPrefsPatch): void {
  writeStored(UI_PREFS_KEY, prefs);
}
