import {
  changeSettings,
  type SettingsState,
  setHudLayoutStore,
  setKeybinds,
  useSettings,
} from '#app/settings/settings-model';
import { readStored, writeStored } from '#app/settings/stored-record';
import { readStoredUiPrefs, saveUiPrefs } from '#app/settings/ui-prefs';
import { isMobileDevice } from '#client/viewport/device-kind';
import type { SettingsData } from '#shared/account-api/settings';
import { normalizeHudLayoutStore } from '#shared/hud/hud-layout-store';
import { readStoredKeybinds, resolveKeybinds } from '#shared/input/keybinds';
import { fieldsOf } from '#shared/text/outside-values';
import { apiClient } from './api-client';

const SYNC_MARK_KEY = 'vantor_rift_settings_sync_v1';
const SAVE_DELAY_MS = 500;

/** Which account the settings on this device belong to, and whether changes still have to be uploaded. */
interface SyncMark {
  accountId?: string;
  unsaved?: boolean;
  /** The settings of this device when it last agreed with the account. What differs was changed here since. */
  agreed?: SettingsData;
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

/** Replaces the device's settings by the account's, except for changes that are not saved yet. */
export async function loadCloudSettings(force = false): Promise<void> {
  const { accessToken, accountId } = apiClient;
  if (!accessToken || accessToken === loadingToken || (accessToken === loadedToken && !force)) return;
  loadingToken = accessToken;
  try {
    const { version, data } = await apiClient.getSettings();
    loadedToken = accessToken;
    knownVersion = version;
    const mark = readMark();
    const hasChanges = mark.unsaved && mark.accountId === accountId;
    if (version > 0) applyDocument(hasChanges ? withOwnChanges(readDocument(), mark.agreed, data) : data);
    if (version === 0 || hasChanges) saveCloudSettings();
    else agree(accountId);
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
  const mark = readMark();
  const { accountId = mark.accountId } = apiClient;
  const agreed = accountId === mark.accountId ? mark.agreed : undefined;
  writeStored(SYNC_MARK_KEY, { accountId, agreed, unsaved: true } satisfies SyncMark);
  clearTimeout(pendingSave);
  const save = setTimeout(async () => {
    if (!apiClient.loggedIn || apiClient.accountId !== accountId) return;
    const saved = await upload(readDocument(), agreed, accountId).catch(() => undefined);
    if (!saved || pendingSave !== save) return;
    applyDocument(saved);
    agree(accountId);
  }, SAVE_DELAY_MS);
  pendingSave = save;
}

function agree(accountId: string | undefined): void {
  writeStored(SYNC_MARK_KEY, { accountId, agreed: readDocument() } satisfies SyncMark);
}

/**
 * If another device has saved in the meantime, our changes are made to its version, which is sent again.
 * Returns what the account has now.
 */
async function upload(
  document: SettingsData,
  agreed: SettingsData | undefined,
  accountId: string | undefined,
): Promise<SettingsData | undefined> {
  try {
    knownVersion = (await apiClient.saveSettings(document, knownVersion)).version;
    return document;
  } catch {
    if (apiClient.accountId !== accountId) return undefined;
    const { version, data } = await apiClient.getSettings();
    const merged = withOwnChanges(document, agreed, data);
    knownVersion = (await apiClient.saveSettings(merged, version)).version;
    return merged;
  }
}

/** These only make sense as a whole: two keys may have been swapped, or a layout rearranged. */
const WHOLES = ['keybinds', 'pc', 'mobile', 'customSlots'];

/** The account's settings with everything that was changed on this device since both last agreed. */
function withOwnChanges(own: object, agreed: unknown, account: SettingsData): SettingsData {
  const merged: Record<string, unknown> = { ...account };
  for (const [field, value] of Object.entries(own)) {
    const before = fieldsOf(agreed)[field];
    const other = account[field];
    const hasParts = [value, other].every((one) => fieldsOf(one) === one) && !WHOLES.includes(field);
    if (hasParts) merged[field] = withOwnChanges(value, before, fieldsOf(other));
    else if (other === undefined || JSON.stringify(value) !== JSON.stringify(before)) merged[field] = value;
  }
  return merged;
}

function readDocument(): CloudSettingsDocument {
  const { settings, hudLayoutStore, keybinds: changed } = useSettings.getState();
  // Complete, because a reset that left out actions would not reset them on the other devices.
  const keybinds = resolveKeybinds(changed);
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
    // Each device has its own language, which its voices speak, and its own controls: a phone has no mouse.
    const { controlMode, mobilePerfMigratedV1, voiceLangChosen, quality, audio } = local.settings;
    const { voiceLang } = audio;
    changeSettings({
      ...settings,
      ...(isDefaultOfOtherDevices(settings) && { quality }),
      controlMode,
      mobilePerfMigratedV1,
      voiceLangChosen,
      audio: { ...fieldsOf(settings.audio), voiceLang },
    });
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

/** Phones start with low quality and desktops with high. Only the settings of phones have the mark. */
function isDefaultOfOtherDevices({
  quality,
  mobilePerfMigratedV1,
}: Readonly<Record<string, unknown>>): boolean {
  return isMobileDevice()
    ? quality === 'high' && !mobilePerfMigratedV1
    : quality === 'low' && mobilePerfMigratedV1 === true;
}

function readMark(): SyncMark {
  return fieldsOf(readStored(SYNC_MARK_KEY));
}
