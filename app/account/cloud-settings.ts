import { adoptFromOtherTab, useSettings } from '#app/settings/settings-model';
import { readStored, writeStored } from '#app/settings/stored-record';
import { SETTINGS_OPERATIONS, type SettingsData } from '#shared/account-api/settings';
import { fieldsOf } from '#shared/text/outside-values';
import { apiClient } from './api-client';
import { isApiError } from './api-error';
import { isSame, unchangedParts, withOwnChanges } from './own-changes';
import { applyDocument, readDocument, withOwnGraphics } from './settings-document';

const SYNC_MARK_KEY = 'vantor_rift_settings_sync_v1';
const SAVE_DELAY_MS = 500;
/** A request that hangs would hold up all later ones. */
const REQUEST_TIMEOUT_MS = 15_000;
const RETRY_MS = 5000;

/** Which account the settings on this device belong to, and whether changes still have to be uploaded. */
interface SyncMark {
  accountId?: string;
  unsaved?: boolean;
  /**
   * The settings of this device when it last agreed with the account, without those that were changed here
   * since. What was changed and put back counts as changed, too, because the account may have the change.
   */
  agreed?: SettingsData;
}

/** The account's settings as this page has last loaded or saved them. */
let known: { accountId?: string; version: number; data: SettingsData } = { version: 0, data: {} };
let loadedToken: string | undefined;
let loadingToken: string | undefined;
let pendingSave: ReturnType<typeof setTimeout> | undefined;
let pendingRetry: ReturnType<typeof setTimeout> | undefined;
let lastExchange = Promise.resolve();
let isAdopting = false;

/**
 * Loads the settings when the session gets a new token and saves them after each change. Also follows the
 * changes of other tabs, which save them themselves. Returns a function that stops this.
 */
export function syncCloudSettings(): () => void {
  const followTab = (event: StorageEvent) => adopt(() => adoptFromOtherTab(event));
  const stops = [
    apiClient.onSessionChange(() => void loadCloudSettings()),
    useSettings.subscribe(saveCloudSettings),
    () => globalThis.removeEventListener?.('storage', followTab),
  ];
  globalThis.addEventListener?.('storage', followTab);
  void loadCloudSettings();
  return () => {
    for (const stop of stops) stop();
    clearTimeout(pendingSave);
    clearTimeout(pendingRetry);
  };
}

/**
 * Replaces the device's settings by the account's, except for changes that are not saved yet. Unless forced, asks
 * the server only once for each token.
 */
export async function loadCloudSettings(force = false): Promise<void> {
  const { accessToken, accountId } = apiClient;
  if (!accessToken || accessToken === loadingToken || (accessToken === loadedToken && !force)) return;
  loadingToken = accessToken;
  if (known.accountId !== accountId) known = { accountId, version: 0, data: {} };
  // If the account's settings don't arrive, only what is changed from now on may replace them.
  if (readMark().accountId !== accountId) agree(accountId);
  await exchange(accountId, async () => {
    const reply = await fetchSettings();
    loadedToken = accessToken;
    if (reply.version > 0 && reply.version !== known.version) takeOver(reply, readMark().unsaved);
    if (reply.version === 0 || readMark().unsaved) saveCloudSettings();
  });
  if (loadingToken === accessToken) loadingToken = undefined;
}

/**
 * Saves after a short delay, so that several changes are sent together. Called automatically when
 * `useSettings` changes.
 */
export function saveCloudSettings(): void {
  if (isAdopting) return;
  const mark = readMark();
  writeMark({ ...mark, agreed: unchangedParts(mark.agreed, readDocument()), unsaved: true });
  clearTimeout(pendingSave);
  const save = setTimeout(() => {
    const { accountId } = apiClient;
    void exchange(accountId, async () => {
      // Another tab may have signed in to another account, to which the settings belong now.
      const isOurs = readMark().accountId === accountId;
      if (isOurs && pendingSave === save) await upload();
    });
  }, SAVE_DELAY_MS);
  pendingSave = save;
}

/**
 * Talks to the server when all earlier exchanges are over, so that no late answer undoes a newer change. If
 * it fails, the device keeps its settings, and the mark tells a later exchange what is still to be saved.
 * Without an answer, that follows soon: a change that waits for long would undo a newer one of another device.
 */
function exchange(accountId: string | undefined, talk: () => Promise<void>): Promise<void> {
  lastExchange = lastExchange
    .then(() => (accountId && apiClient.accountId === accountId ? talk() : undefined))
    .catch((error) => {
      if (!isApiError(error, 'SERVICE_UNAVAILABLE')) return;
      loadedToken = undefined;
      clearTimeout(pendingRetry);
      pendingRetry = setTimeout(() => void loadCloudSettings(), RETRY_MS);
    });
  return lastExchange;
}

/**
 * If another device has saved in the meantime, or the answer to an earlier save was lost, our changes are made
 * to the account's version, which is sent again.
 */
async function upload(): Promise<void> {
  const { accountId } = apiClient;
  try {
    // Everything else stays as the account has it: a newer version of the game may know more settings.
    await send(withOwnChanges(readDocument(), readMark().agreed, known.data));
  } catch {
    if (apiClient.accountId !== accountId) return;
    const merged = takeOver(await fetchSettings(), true);
    if (readMark().unsaved) await send(merged);
  }
}

async function send(data: SettingsData): Promise<void> {
  const own = readDocument();
  const request = { data, version: known.version };
  const reply = await apiClient.call(SETTINGS_OPERATIONS.saveSettings, request, REQUEST_TIMEOUT_MS);
  known = { ...known, data, version: reply.version };
  agree(known.accountId, own);
}

async function fetchSettings() {
  const reply = await apiClient.call(SETTINGS_OPERATIONS.getSettings, {}, REQUEST_TIMEOUT_MS);
  return { ...reply, data: withOwnGraphics(reply.data) };
}

/** Applies the account's settings together with our changes, if there are any, and returns the result. */
function takeOver(
  { version, data }: { version: number; data: SettingsData },
  hasChanges = false,
): SettingsData {
  const merged = hasChanges ? withOwnChanges(readDocument(), readMark().agreed, data) : data;
  adopt(() => applyDocument(merged));
  agree(known.accountId, hasChanges ? data : undefined);
  known = { ...known, data, version };
  return merged;
}

/** Notes what the account has: these settings, or else those of the device. What differs is still to be saved. */
function agree(accountId: string | undefined, account?: SettingsData): void {
  const own = readDocument();
  writeMark({
    accountId,
    agreed: account ? unchangedParts(account, own) : own,
    unsaved: account && !isSame(account, own),
  });
}

/** Makes changes that need not be saved, because they come from the account or from another tab. */
function adopt(change: () => void): void {
  isAdopting = true;
  try {
    change();
  } finally {
    isAdopting = false;
  }
}

function readMark(): SyncMark {
  return fieldsOf(readStored(SYNC_MARK_KEY));
}

function writeMark(mark: SyncMark): void {
  writeStored(SYNC_MARK_KEY, mark);
}
