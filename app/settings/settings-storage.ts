import { type ClientSettings, DEFAULT_CLIENT_SETTINGS } from '#app/settings/client-settings';
import { normalizeClientSettings } from '#app/settings/normalize-settings';
import { readStored, writeStored } from '#app/settings/stored-record';
import { isMobileDevice } from '#client/viewport/device-kind';
import { fieldsOf } from '#shared/text/outside-values';
import { i18n } from '#ui/language/i18n';

export const CLIENT_SETTINGS_KEY = 'vantor_rift_client_settings_v1';

/**
 * Loads the stored settings. Settings of earlier versions are converted once: phones change to low quality,
 * and fixed joysticks to floating ones.
 */
export function loadClientSettings(isPhone = isMobileDevice()): ClientSettings {
  const raw = readStored(CLIENT_SETTINGS_KEY);
  const stored = fieldsOf(raw);
  const quality = isPhone ? 'low' : DEFAULT_CLIENT_SETTINGS.quality;
  const audio = { ...DEFAULT_CLIENT_SETTINGS.audio, voiceLang: i18n.getLocale() };
  // A phone shows far more of what lies above the hero than below him, where a red player's opponents come from.
  const base = { ...DEFAULT_CLIENT_SETTINGS, quality, audio, flipRedSide: isPhone };
  const settings = normalizeClientSettings(raw, base);

  const migratesQuality = isPhone && !settings.mobilePerfMigratedV1 && settings.quality === 'high';
  const migratesJoystick =
    !settings.mobileJoystickMigratedV1 &&
    (stored.mobileJoystickMode ?? 'fixed') === 'fixed' &&
    !stored.mobileJoystickFollow;
  if (migratesQuality) settings.quality = 'low';
  if (migratesJoystick) {
    settings.mobileJoystickMode = 'floating';
    settings.mobileJoystickFollow = true;
  }
  if (isPhone) settings.mobilePerfMigratedV1 = true;
  settings.mobileJoystickMigratedV1 = true;
  if (raw && (migratesQuality || migratesJoystick)) saveClientSettings(settings);
  return settings;
}

export function saveClientSettings(settings: ClientSettings): void {
  writeStored(CLIENT_SETTINGS_KEY, settings);
}
