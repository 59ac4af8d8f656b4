/*
 * Turns a value of unknown shape into complete settings by laying its valid fields over a base.
 * Each table of readers names the fields of one group and how to check them, and one merge routine
 * serves the top level, the cast modes and the volumes alike. The base is taken as valid and is
 * not checked again.
 */
import {
  type AudioSettings,
  CAST_MODE_KEYS,
  type CastMode,
  type ClientSettings,
  DEFAULT_CLIENT_SETTINGS,
} from '#app/settings/client-settings';
import { fieldsOf } from '#shared/text/outside-values';

/**
 * Applies data from outside (the device's storage, the cloud or a form) to valid settings. Invalid values are
 * ignored, numbers are limited to their range, and unknown fields are dropped.
 */
export function normalizeClientSettings(raw: unknown, base = DEFAULT_CLIENT_SETTINGS): ClientSettings {
  const given = fieldsOf(raw);
  // `mobileTargetPriority` is accepted as another name for `targetPriority`. The spread comes
  // after it, so `targetPriority` wins if both are given, even if its value is then refused.
  return {
    ...overlay(base, { targetPriority: given.mobileTargetPriority, ...given }, FIELD_READERS),
    castModes: overlay(base.castModes, fieldsOf(given.castModes), CAST_MODE_READERS),
    audio: overlay(base.audio, fieldsOf(given.audio), AUDIO_READERS),
  };
}

/** Returns undefined for invalid values. */
type Reader<Value> = (value: unknown) => Value | undefined;
/**
 * `-?` requires a reader for optional fields too, so a setting added to the type without one does
 * not compile.
 */
type Readers<Fields> = { [Key in keyof Fields]-?: Reader<Fields[Key]> };

function overlay<Fields>(
  base: Fields,
  given: Readonly<Record<string, unknown>>,
  readers: Partial<Readers<Fields>>,
): Fields {
  const result = { ...base };
  // Walks the readers and not the given data, which is why unknown fields never reach the result.
  for (const key of Object.keys(readers) as (keyof Fields & string)[]) {
    const value = readers[key]?.(given[key]);
    // A refused or absent value keeps that of the base, so a patch with a single field leaves the
    // others as they were.
    if (value !== undefined) result[key] = value as Fields[typeof key];
  }
  return result;
}

const flag: Reader<boolean> = (value) => (typeof value === 'boolean' ? value : undefined);

function oneOf<const Value>(...known: Value[]): Reader<Value> {
  return (value) => known.find((one) => one === value);
}

function between(least: number, most: number): Reader<number> {
  // NaN and the infinities are refused, not limited: with 1 to 10, 99 becomes 10, but Infinity
  // keeps the base value.
  return (value) =>
    typeof value === 'number' && Number.isFinite(value) ? Math.min(most, Math.max(least, value)) : undefined;
}

/**
 * 0 stands for no limit and must be let through first, or it would be raised to 30, as 1e-9 is.
 */
const frameCap: Reader<number> = (value) => (value === 0 ? 0 : between(30, 240)(value));
const volume = between(0, 100);

const FIELD_READERS: Readers<Omit<ClientSettings, 'castModes' | 'audio'>> = {
  controlMode: oneOf('auto', 'pc', 'mobile'),
  quality: oneOf('low', 'medium', 'high', 'ultra'),
  fpsCap: frameCap,
  edgePanEnabled: flag,
  cameraHeight: oneOf('near', 'standard', 'high'),
  cameraSensitivity: between(1, 10),
  flipRedSide: flag,
  screenShake: flag,
  cameraLocked: flag,
  damageNumbers: oneOf('always', 'mine', 'off'),
  hpBarMode: oneOf('segmented', 'plain'),
  colorblind: flag,
  turretRangeDisplay: oneOf('off', 'near', 'always'),
  showNetInfo: flag,
  showKda: flag,
  minimapSize: oneOf('small', 'medium', 'large'),
  inMatchTextChat: flag,
  leftClickMove: flag,
  attackMoveOnCursor: flag,
  shiftRightClickAttackMove: flag,
  targetChampionsOnlyToggle: flag,
  showAttackRangeOnA: flag,
  mobileJoystickMode: oneOf('fixed', 'floating'),
  mobileJoystickFollow: flag,
  mobileVibration: flag,
  wheelEdgeMargin: between(0, 40),
  skillEdgeMargin: between(0, 40),
  showAvatarLock: flag,
  skillCdDecimal: flag,
  showRecommendDesc: flag,
  showSkillTags: flag,
  lastHitTowerButtons: flag,
  targetPriority: oneOf('smart', 'lowest_hp', 'lowest_hp_pct', 'nearest'),
  aimSensitivity: between(1, 10),
  cameraFollowSkill: flag,
  voiceLangChosen: flag,
  mobilePerfMigratedV1: flag,
  mobileJoystickMigratedV1: flag,
};

const CAST_MODE_READERS = Object.fromEntries(
  CAST_MODE_KEYS.map((key) => [key, oneOf<CastMode>('normal', 'quick', 'quickIndicator')]),
);

/**
 * `battleBgm` has no default. It stays absent until a valid number is given, so that `bgm` can
 * stand in for it.
 */
const AUDIO_READERS: Readers<AudioSettings> = {
  master: volume,
  bgm: volume,
  battleBgm: volume,
  sfx: volume,
  voice: volume,
  announcer: volume,
  ui: volume,
  ambient: volume,
  ping: volume,
  voiceLang: oneOf('zh-CN', 'en-US'),
};
