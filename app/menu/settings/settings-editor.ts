import { createStore } from 'zustand/vanilla';
import { apiClient } from '#app/account/api-client';
import { orNothing } from '#app/account/api-error';
import type { ClientSettings } from '#app/settings/client-settings';
import {
  type AudioChannel,
  loadUiPrefs,
  mergeUiPrefs,
  saveUiPrefs,
  type UiPrefs,
  type UiPrefsPatch,
} from '#app/settings/ui-prefs';
import type { KeybindMap } from '#shared/input/keybinds';

/** The settings to edit and callbacks for changes. */
export interface SettingsHost {
  settings: ClientSettings;
  keybinds: KeybindMap;
  /** The parent stores the settings and sends them to the cloud. */
  onUpdateSettings: (settings: ClientSettings) => void;
  onUpdateKeybinds: (keybinds: KeybindMap) => void;
  onOpenHudLayoutEditor: () => void;
  onOpenReplays?: () => void;
  onToast: (text: string) => void;
}

interface EditorState {
  prefs: UiPrefs;
  syncStatus: 'idle' | 'syncing' | 'synced';
  /** Version of the settings in the cloud. */
  version: number | undefined;
}

/** After this time, the parent has finished saving to the cloud. */
const SYNC_CHECK_MS = 1100;
const LEAST_VOLUME_WHEN_ON = 50;

/** Changes settings while the settings window is open. */
export class SettingsEditor {
  readonly store = createStore<EditorState>(() => ({
    prefs: loadUiPrefs(),
    syncStatus: 'idle',
    version: undefined,
  }));
  private pendingCheck: ReturnType<typeof setTimeout> | undefined;

  constructor(public host: Pick<SettingsHost, 'settings' | 'onUpdateSettings'>) {}

  /** Returns a function to be called when the window closes. */
  open(): () => void {
    if (apiClient.accessToken) void this.checkSyncStatus();
    return () => clearTimeout(this.pendingCheck);
  }

  applySettingsChange(patch: Partial<ClientSettings>, prefsPatch?: UiPrefsPatch): void {
    if (prefsPatch) {
      const prefs = mergeUiPrefs(loadUiPrefs(), prefsPatch);
      this.store.setState({ prefs });
      saveUiPrefs(prefs);
    }
    this.host.onUpdateSettings({ ...this.host.settings, ...patch });
    this.scheduleSyncStatusCheck();
  }

  /** Also mutes the channel if the volume is 0, and unmutes it otherwise. */
  setVolume(channel: AudioChannel | 'master', volume: number): void {
    const muted = volume === 0;
    const { settings } = this.host;
    // Without a volume of its own, the music of battles would follow that of the lobby.
    const audio = { ...settings.audio, battleBgm: volumeOf(settings, 'battleBgm'), [channel]: volume };
    this.applySettingsChange(
      { audio },
      channel === 'master' ? { masterMuted: muted } : { channelMuted: { [channel]: muted } },
    );
  }

  switchSound(channel: AudioChannel | 'master', isOn: boolean): void {
    const volume = volumeOf(this.host.settings, channel);
    this.setVolume(channel, isOn ? Math.max(LEAST_VOLUME_WHEN_ON, volume) : 0);
  }

  scheduleSyncStatusCheck(): void {
    if (!apiClient.loggedIn) return;
    this.store.setState({ syncStatus: 'syncing' });
    clearTimeout(this.pendingCheck);
    this.pendingCheck = setTimeout(() => void this.checkSyncStatus(), SYNC_CHECK_MS);
  }

  private async checkSyncStatus(): Promise<void> {
    const check = this.pendingCheck;
    const document = await orNothing(apiClient.getSettings());
    if (check !== this.pendingCheck) return;
    this.store.setState(
      document ? { syncStatus: 'synced', version: document.version } : { syncStatus: 'idle' },
    );
  }
}

export function volumeOf({ audio }: ClientSettings, channel: AudioChannel | 'master'): number {
  return audio[channel] ?? audio.bgm;
}
