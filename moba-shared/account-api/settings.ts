import { bulky, get, post } from './operation';

/** The server stores the document unchanged and does not use its content. */
export type SettingsData = Record<string, unknown>;

export const SETTINGS_OPERATIONS = {
  /** Version 0 and an empty document before the first save. */
  getSettings: get('/settings').answers<{ version: number; data: SettingsData }>(),
  saveSettings: bulky(
    256,
    post('/settings', (data: SettingsData, version: number) => ({ data, version })).answers<{
      version: number;
    }>(),
  ),
};
