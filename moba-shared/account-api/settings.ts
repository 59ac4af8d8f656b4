import { get, post } from './operation';

/** The server keeps the document as it is given and reads nothing in it. */
export type SettingsData = Record<string, unknown>;

export const SETTINGS_OPERATIONS = {
  /** Version 0 with an empty document until the first save. */
  getSettings: get('/settings').answers<{ version: number; data: SettingsData }>(),
  saveSettings: post('/settings', (data: SettingsData, version: number) => ({ data, version })).answers<{
    version: number;
  }>(),
};
