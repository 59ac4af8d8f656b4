/*
 * Checks that each id of the default roster has both sound cues and voice lines, that cue lookups
 * fall back for unknown slots and heroes, and that loosely written names end up at known cues.
 */
import { expect, test } from 'vitest';
import { getHeroAudioCue, HERO_AUDIO_CUES } from '#client/battle-audio/hero-sound-cues';
import { normalizeSfxCue } from '#client/sound/sound-cues';
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { HERO_VOICE_LINES } from '#shared/voice/hero-voice-lines';

test('all heroes have sounds and lines, and an unknown one gets the default ones', () => {
  expect(
    DEFAULT_HERO_ROSTER_IDS.filter((id) => !HERO_AUDIO_CUES.has(id) || !HERO_VOICE_LINES.has(id)),
  ).toEqual([]);
  // Orik has three slot cues, so slot 2 finds one and slot 3 falls back to his general cast cue.
  // Plain objects inherit a `constructor` property, so that id would expose a lookup without a
  // map.
  expect([
    getHeroAudioCue('orik', 'cast', 2),
    getHeroAudioCue('orik', 'cast', 3),
    getHeroAudioCue('constructor', 'hit'),
  ]).toEqual(['cast_buff', 'cast_fire', 'skill_hit']);
});

test.each([
  [' PING_Danger ', 'ping_danger'],
  ['i_hydra', 'attack_crit'],
  ['big_hydra', 'baron_kill'],
  ['multi_strike', 'multikill'],
  ['my_skill', 'skill_cast'],
  ['tower_warning', 'ping_danger'],
  ['constructor', undefined],
])('"%s" means the cue %s', (name, cue) => expect(normalizeSfxCue(name)).toBe(cue));
