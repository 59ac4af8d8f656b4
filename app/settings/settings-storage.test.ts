/*
 * Checks how stored settings are loaded and converted, how the language of the voices is followed,
 * and how outside values are normalized. The tests go through the real storage functions, so the
 * record is reset before each one.
 */
import { beforeEach, expect, test } from 'vitest';
import { DEFAULT_CLIENT_SETTINGS as DEFAULTS } from '#app/settings/client-settings';
import { normalizeClientSettings } from '#app/settings/normalize-settings';
import { changeSettings, followLanguage } from '#app/settings/settings-model';
import { loadClientSettings } from '#app/settings/settings-storage';
import { readStored, writeStored } from '#app/settings/stored-record';

const KEY = 'vantor_rift_client_settings_v1';
/**
 * Marks the joystick as converted already, so that a row with it shows the other rules alone.
 */
const SETTLED = { mobileJoystickMigratedV1: true };

// The stored null is read back as null, which loading treats like a device without settings.
beforeEach(() => writeStored(KEY, null));

// The columns are the name, whether the device is a phone, the stored record, the fields expected
// after loading, and whether the record is rewritten. A new phone gets its marks only in the
// returned settings; its record stays null.
test.each([
  ['a new phone', true, null, { quality: 'low', flipRedSide: true, mobilePerfMigratedV1: true }, false],
  [
    'an old phone',
    true,
    { quality: 'high', ...SETTLED },
    { quality: 'low', mobilePerfMigratedV1: true },
    true,
  ],
  ['a phone at ultra', true, { quality: 'ultra', ...SETTLED }, { quality: 'ultra' }, false],
  [
    'a phone whose view does not turn',
    true,
    { flipRedSide: false, ...SETTLED },
    { flipRedSide: false },
    false,
  ],
  ['a desktop', false, { quality: 'high', ...SETTLED }, { quality: 'high', flipRedSide: false }, false],
  [
    'an old fixed stick',
    false,
    { mobileJoystickMode: 'fixed', mobileJoystickFollow: false },
    { mobileJoystickMode: 'floating', mobileJoystickFollow: true, ...SETTLED },
    true,
  ],
  [
    'a chosen fixed stick',
    false,
    { mobileJoystickMode: 'fixed', ...SETTLED },
    { mobileJoystickMode: 'fixed' },
    false,
  ],
])('loading on %s', (_, isPhone, stored, expected, isRewritten) => {
  writeStored(KEY, stored);
  const settings = loadClientSettings(isPhone);
  expect(settings).toMatchObject(expected);
  // Loading writes only if it has converted something in an existing record; otherwise the record
  // must be left exactly as it was.
  expect(readStored(KEY)).toEqual(isRewritten ? settings : stored);
});

test('the voices follow the language until the player has chosen theirs', () => {
  changeSettings({ colorblind: true });
  followLanguage('en-US');
  expect(loadClientSettings().audio.voiceLang).toBe('en-US');
  // From here on the language of the screens no longer matters, so the following call must leave
  // 'en-US' in place.
  changeSettings({ voiceLangChosen: true });
  followLanguage('zh-CN');
  expect(loadClientSettings().audio.voiceLang).toBe('en-US');
});

// The second column holds only what differs from the defaults, so {} means that the whole input
// was ignored. -4 as a volume is limited to 0, while 'x' as a cast mode is dropped.
test.each([
  [{ cameraHeight: 'x', cameraSensitivity: 'a', audio: 3, castModes: null, stranger: 1 }, {}],
  ['nonsense', {}],
  [
    { fpsCap: 1e-9, aimSensitivity: 99 },
    { fpsCap: 30, aimSensitivity: 10 },
  ],
  [{ mobileTargetPriority: 'nearest' }, { targetPriority: 'nearest' }],
  [{ castModes: { q: 'normal', w: 'x' } }, { castModes: { ...DEFAULTS.castModes, q: 'normal' } }],
  [{ audio: { battleBgm: -4 } }, { audio: { ...DEFAULTS.audio, battleBgm: 0 } }],
])('the value %j from an untrusted source changes %j', (raw, changes) => {
  expect(normalizeClientSettings(raw)).toEqual({ ...DEFAULTS, ...changes });
});
