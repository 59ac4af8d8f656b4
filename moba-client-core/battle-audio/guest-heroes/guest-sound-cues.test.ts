/*
 * Checks one hero of each builder, chosen so that several rules compete.
 */
import { expect, test } from 'vitest';
import {
  buildCatalogHeroAudioCues,
  buildHeroAudioCues,
} from '#client/battle-audio/guest-heroes/guest-sound-cues';

test('the sounds of guest heroes depend on their kind', () => {
  // The role is tested before the theme for the ultimate, so the flame changes only the hit.
  const archer = buildCatalogHeroAudioCues({ id: 'a', roleEn: 'Marksman', vfxTheme: 'crimson_flame' });
  // A mace alone does not give the slam; `tank_heavy` does.
  const brute = buildHeroAudioCues({ id: 'b', weaponClass: 'mace', kitStyle: 'tank_heavy' });
  expect(archer[1]).toMatchObject({ aa: 'aa_bow_release', hit: 'hit_fire', ult: 'ult_solar_arrow' });
  expect(brute[1]).toMatchObject({
    hit: 'hit_blunt',
    ult: 'ult_impact_slam',
    slotCasts: ['cast_earth', 'cast_buff', 'cast_earth'],
  });
});
