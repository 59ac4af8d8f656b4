import {
  changeSettings,
  type SettingsState,
  setHudLayoutStore,
  setKeybinds,
  useSettings,
} from '#app/settings/settings-model';
import { readStored, writeStored } from '#app/settings/stored-record';
import { readStoredUiPrefs, saveUiPrefs } from '#app/settings/ui-prefs';
import type { SettingsData } from '#shared/account-api/settings';
import { normalizeHudLayoutStore } from '#shared/hud/hud-layout-store';
import { readStoredKeybinds } from '#shared/input/keybinds';
import { fieldsOf } from '#shared/platform/outside-fields';
import { apiClient } from './api-client';

const SYNC_MARK_KEY = 'vantor_rift_settings_sync_v1';
const SAVE_DELAY_MS = 500;

/** Which account the settings on this device belong to, and whether changes still have to be uploaded. */
interface SyncMark {
  accountId?: string;
  unsaved?: boolean;
}

/** The format in which settings are saved. Loaded data may be older or invalid. */
type CloudSettingsDocument = Omit<SettingsState, 'settings'> & {
  clientSettings: SettingsState['settings'];
  extraUiPrefs?: unknown;
};

let knownVersion = 0;
let loadedToken: string | undefined;
let loadingToken: string | undefined;
let pendingSave: ReturnType<typeof setTimeout> | undefined;
let isApplying = false;

/**
 * Loads the settings when the session gets a new token and saves them after each change. Returns a function
 * that stops this.
 */
export function syncCloudSettings(): () => void {
  const stops = [
    apiClient.onSessionChange(() => void loadCloudSettings()),
    useSettings.subscribe(saveCloudSettings),
  ];
  void loadCloudSettings();
  return () => {
    for (const stop of stops) stop();
    clearTimeout(pendingSave);
  };
}

/** Replaces the device's settings by the account's, unless the device has unsaved changes. */
export async function loadCloudSettings(force = false): Promise<void> {
  const { accessToken, accountId } = apiClient;
  if (!accessToken || accessToken === loadingToken || (accessToken === loadedToken && !force)) return;
  loadingToken = accessToken;
  try {
    const { version, data } = await apiClient.getSettings();
    loadedToken = accessToken;
    knownVersion = version;
    const mark = readMark();
    if (version === 0 || (mark.unsaved && mark.accountId === accountId)) return saveCloudSettings();
    applyDocument(data);
    writeStored(SYNC_MARK_KEY, { accountId } satisfies SyncMark);
  } catch {
    // The settings of the device are kept. Loading is repeated with the next token.
  } finally {
    if (loadingToken === accessToken) loadingToken = undefined;
  }
}

/**
 * Saves after a short delay, so that several changes are sent together. Called automatically when
 * `useSettings` changes.
 */
export function saveCloudSettings(): void {
  if (isApplying) return;
  const { accountId = readMark().accountId } = apiClient;
  writeStored(SYNC_MARK_KEY, { accountId, unsaved: true } satisfies SyncMark);
  clearTimeout(pendingSave);
  const save = setTimeout(async () => {
    if (!apiClient.loggedIn || apiClient.accountId !== accountId) return;
    const saved = await upload(readDocument(), accountId).catch(() => false);
    if (saved && pendingSave === save) writeStored(SYNC_MARK_KEY, { accountId } satisfies SyncMark);
  }, SAVE_DELAY_MS);
  pendingSave = save;
}

/** If another device has saved in the meantime, our changes are merged into its version and sent again. */
async function upload(document: SettingsData, accountId: string | undefined): Promise<boolean> {
  try {
    knownVersion = (await apiClient.saveSettings(document, knownVersion)).version;
  } catch {
    if (apiClient.accountId !== accountId) return false;
    const { version, data } = await apiClient.getSettings();
    const merged = { ...data, ...document };
    for (const field of ['clientSettings', 'extraUiPrefs']) {
      if (document[field]) merged[field] = { ...fieldsOf(data[field]), ...fieldsOf(document[field]) };
    }
    knownVersion = (await apiClient.saveSettings(merged, version)).version;
  }
  return true;
}

function readDocument(): CloudSettingsDocument {
  const { settings, hudLayoutStore, keybinds } = useSettings.getState();
  const extraUiPrefs = readStoredUiPrefs();
  return { clientSettings: settings, hudLayoutStore, keybinds, ...(extraUiPrefs ? { extraUiPrefs } : {}) };
}

function applyDocument(data: SettingsData): void {
  const local = useSettings.getState();
  const isOldForm = 'quality' in data || 'controlMode' in data;
  const { pc, mobile, customSlots } = fieldsOf(data.hudLayoutStore);
  isApplying = true;
  try {
    const settings = fieldsOf(data.clientSettings ?? (isOldForm && data));
    // Each device has its own language, and its voices speak that.
    const { voiceLang } = local.settings.audio;
    changeSettings({ ...settings, audio: { ...fieldsOf(settings.audio), voiceLang } });
    if (fieldsOf(pc).widgets && fieldsOf(mobile).widgets) {
      const slots = Array.isArray(customSlots) ? customSlots : local.hudLayoutStore.customSlots;
      setHudLayoutStore(normalizeHudLayoutStore({ pc, mobile, customSlots: slots }));
    }
    if (data.keybinds) setKeybinds(readStoredKeybinds({ ...local.keybinds, ...fieldsOf(data.keybinds) }));
    if (data.extraUiPrefs) saveUiPrefs({ ...fieldsOf(readStoredUiPrefs()), ...fieldsOf(data.extraUiPrefs) });
  } finally {
    isApplying = false;
  }
}

function readMark(): SyncMark {
  return fieldsOf(readStored(SYNC_MARK_KEY));
}
