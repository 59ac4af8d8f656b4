/*
 * Decides which sound cue belongs to a hero's attack, hit, cast or ultimate. A compact table of
 * rows is turned into a map once, when the module loads, and joined with the cues of the guest
 * heroes. Lookups go from the cue of a skill slot to the hero's general cue, and use plain cues if
 * the map has no entry for the hero.
 */
import { GUEST_AUDIO_CUES } from '#client/battle-audio/guest-heroes/guest-sound-cues';
import type { SfxCue } from '#client/sound/sound-cues';

export interface HeroAudioCues {
  aa: SfxCue;
  /** For the hero's skills. */
  hit: SfxCue;
  cast: SfxCue;
  ult: SfxCue;
  /** For the three basic skills. */
  slotCasts: readonly SfxCue[];
}

type CueKind = 'aa' | 'hit' | 'cast' | 'ult';
/**
 * The order of the columns matters: all cues have the same type, so the compiler doesn't notice
 * two that are swapped, nor a row with too few slots.
 */
type Row = readonly [heroId: string, aa: SfxCue, hit: SfxCue, cast: SfxCue, ult: SfxCue, ...slots: SfxCue[]];

// biome-ignore format: a table
const ROWS: readonly Row[] = [
  ['vagner', 'aa_arcane_orb', 'hit_arcane', 'cast_fire', 'ult_arcane_sanctuary', 'cast_fire', 'cast_buff', 'cast_fire'],
  ['lyra', 'aa_arcane_orb', 'hit_ice', 'cast_wind', 'ult_tempest', 'cast_wind', 'cast_buff', 'cast_wind'],
  ['pk_jianxian', 'aa_sword_slash', 'hit_blade', 'cast_blade', 'ult_blade_reforge', 'cast_buff', 'cast_buff', 'cast_blade'],
  ['libai', 'aa_sword_slash', 'hit_blade', 'cast_blade', 'ult_blade_reforge', 'cast_wind', 'cast_blade', 'cast_blade'],
  ['aeria_frost_archer', 'aa_bow_release', 'hit_ice', 'cast_bow', 'ult_solar_arrow', 'cast_buff', 'cast_bow', 'cast_wind'],
  ['valeria_hex_sheriff', 'aa_bow_release', 'hit_lightning', 'cast_lightning', 'ult_solar_arrow', 'cast_lightning', 'cast_buff', 'cast_wind'],
  ['agis', 'aa_heavy_cleave', 'hit_lightning', 'cast_lightning', 'ult_arcane_sanctuary', 'cast_lightning', 'cast_buff', 'cast_earth'],
  ['orik', 'aa_heavy_cleave', 'hit_fire', 'cast_fire', 'ult_impact_slam', 'cast_fire', 'cast_buff', 'cast_buff'],
  ['kazar', 'aa_arcane_orb', 'hit_lightning', 'cast_lightning', 'ult_arcane_sanctuary', 'cast_lightning', 'cast_holy', 'cast_holy'],
  ['vespera', 'aa_arcane_orb', 'hit_shadow', 'cast_shadow', 'ult_phantom_charm', 'cast_shadow', 'cast_wind', 'cast_shadow'],
  ['kazim', 'aa_heavy_cleave', 'hit_blade', 'cast_earth', 'ult_impact_slam', 'cast_earth', 'cast_buff', 'cast_buff'],
  ['wukong_jade', 'aa_staff_impact', 'hit_blade', 'cast_wind', 'ult_tempest', 'cast_blade', 'cast_wind', 'cast_wind'],
  ['lan_zephyr', 'aa_sword_slash', 'hit_blade', 'cast_wind', 'ult_tempest', 'cast_wind', 'cast_buff', 'cast_wind'],
];

/**
 * Guest entries come last, so a guest with the same id as a row would replace it.
 */
export const HERO_AUDIO_CUES: ReadonlyMap<string, HeroAudioCues> = new Map([
  ...ROWS.map(([id, aa, hit, cast, ult, ...slotCasts]): [string, HeroAudioCues] => [
    id,
    { aa, hit, cast, ult, slotCasts },
  ]),
  ...GUEST_AUDIO_CUES,
]);

/**
 * For ids that the map lacks. With no slot cues, a cast in any slot becomes `skill_cast`.
 */
const PLAIN_CUES: HeroAudioCues = {
  aa: 'attack_melee',
  hit: 'skill_hit',
  cast: 'skill_cast',
  ult: 'skill_ult',
  slotCasts: [],
};

/**
 * Slots count from 0 and only matter for casts. A slot without a cue, such as the default -1,
 * reads undefined and leads to the general cue: for `kazar`, a cast in slot 1 is `cast_holy`, and
 * one without a slot is `cast_lightning`.
 */
export function getHeroAudioCue(heroId: string | undefined, kind: CueKind, slot = -1): SfxCue {
  const cues = HERO_AUDIO_CUES.get(heroId ?? '') ?? PLAIN_CUES;
  return (kind === 'cast' && cues.slotCasts[slot]) || cues[kind];
}
