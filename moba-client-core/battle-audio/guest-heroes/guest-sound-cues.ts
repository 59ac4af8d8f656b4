/*
 * Derives a full set of sound cues for each guest hero when the module is loaded. `testsOf` turns
 * a hero's traits into yes-or-no tests, and `firstOf` picks the cue of the first rule that
 * applies, so the order of the rules decides between competing traits. Templates are judged mainly
 * by weapon, theme and kit. Catalog heroes are judged by role, theme and damage type.
 */
import type { HeroAudioCues } from '#client/battle-audio/hero-sound-cues';
import type { SfxCue } from '#client/sound/sound-cues';
import type { CatalogHero } from '#core/heroes/guest-heroes/catalog-hero';
import { CATALOG_HEROES, HERO_TEMPLATES } from '#core/heroes/guest-heroes/guest-heroes';
import type { HeroTemplate } from '#core/heroes/guest-heroes/hero-template';

/**
 * Everything but the id may be absent. An absent trait matches none of the rules that name it.
 */
type Traits = Partial<
  Pick<HeroTemplate, 'weaponClass' | 'rangeType' | 'vfxTheme' | 'roleEn' | 'kitStyle'>
> & {
  id: string;
  damageType?: string;
};

/** The sounds are derived from the hero's weapon, theme and role. */
export const GUEST_AUDIO_CUES: readonly (readonly [heroId: string, HeroAudioCues])[] = [
  ...HERO_TEMPLATES.map(buildHeroAudioCues),
  ...CATALOG_HEROES.map(buildCatalogHeroAudioCues),
];

export function buildHeroAudioCues(hero: Traits): [string, HeroAudioCues] {
  const { weapon, theme, role, kit, isMagical, isRanged } = testsOf(hero);
  // The weapon goes before range and magic: a ranged magical hero with a bow still sounds like a
  // bow. A ranged `crimson_flame` hero without a listed weapon gets the fire bolt, even if
  // magical.
  const aa = firstOf('aa_sword_slash', [
    [weapon('fan'), 'aa_wind_fan'],
    [weapon('bow'), 'aa_bow_release'],
    [weapon('brush'), 'aa_arcane_orb'],
    [weapon('dagger', 'dual_dagger'), 'aa_claw_rend'],
    [weapon('hammer', 'axe', 'fist', 'mace'), 'aa_heavy_cleave'],
    [weapon('staff'), 'aa_staff_impact'],
    [weapon('spear', 'oar', 'glaive', 'trident'), 'aa_halberd_sweep'],
    [isRanged && theme('crimson_flame'), 'aa_fire_bolt'],
    [isRanged && isMagical, 'aa_arcane_orb'],
  ]);
  // Most themes outrank the weapon, but `emerald_wind` comes last: with a bow it gives
  // `hit_arrow`, with a sword `hit_wind`.
  const hit = firstOf('hit_blade', [
    [theme('crimson_flame'), 'hit_fire'],
    [theme('shadow_void'), 'hit_shadow'],
    [theme('frost_mist', 'jade_river'), 'hit_ice'],
    [theme('celestial_gold'), isMagical ? 'hit_lightning' : 'hit_arcane'],
    [theme('lotus_rose'), isRanged ? 'hit_arcane' : 'hit_wind'],
    [weapon('bow'), 'hit_arrow'],
    [weapon('hammer', 'axe'), 'hit_heavy'],
    [weapon('staff', 'fist', 'mace'), 'hit_blunt'],
    [theme('emerald_wind'), 'hit_wind'],
  ]);
  const cast = firstOf('cast_blade', [
    [theme('crimson_flame'), 'cast_fire'],
    [theme('shadow_void'), 'cast_shadow'],
    [theme('celestial_gold'), role('Support', 'Mage') ? 'cast_holy' : 'cast_lightning'],
    [theme('golden_earth'), 'cast_earth'],
    [theme('emerald_wind', 'lotus_rose', 'frost_mist'), 'cast_wind'],
  ]);
  // A `shadow_void` hero gets the charm only as assassin or support. As a tank with `tank_heavy`,
  // it falls through to the slam.
  const ult = firstOf('ult_tempest', [
    [weapon('bow'), 'ult_solar_arrow'],
    [theme('crimson_flame'), 'ult_inferno'],
    [theme('lotus_rose') || (theme('shadow_void') && role('Assassin', 'Support')), 'ult_phantom_charm'],
    [theme('celestial_gold') && role('Mage', 'Support'), 'ult_arcane_sanctuary'],
    [kit('tank_heavy') || weapon('hammer', 'axe', 'fist'), 'ult_impact_slam'],
    [weapon('sword', 'saber'), 'ult_blade_reforge'],
  ]);
  // One cue for each of three slots. The second ignores theme and weapon. The general `cast` is a
  // rule in the first slot but the fallback in the third: a `celestial_gold` fighter who is not
  // magical and has no listed kit or bow gets `cast_blade` in the first and `cast_lightning` in
  // the third.
  const slotCasts = [
    firstOf('cast_blade', [
      [weapon('bow') || kit('marksman_throw'), 'cast_bow'],
      [kit('tank_heavy'), theme('crimson_flame') ? 'cast_fire' : 'cast_earth'],
      [kit('support_caster'), theme('shadow_void') ? 'cast_shadow' : 'cast_holy'],
      [isMagical || theme('crimson_flame', 'shadow_void'), cast],
    ]),
    firstOf('cast_buff', [
      [kit('assassin_blade', 'marksman_throw'), 'cast_dash'],
      [kit('support_caster'), 'cast_holy'],
    ]),
    firstOf(cast, [
      [kit('marksman_throw'), weapon('bow') ? 'cast_bow' : 'cast_wind'],
      [kit('tank_heavy'), 'cast_earth'],
      [kit('assassin_blade'), theme('shadow_void') ? 'cast_shadow' : 'cast_blade'],
    ]),
  ];
  return [hero.id, { aa, hit, cast, ult, slotCasts }];
}

export function buildCatalogHeroAudioCues(
  hero: Pick<CatalogHero, 'id' | 'roleEn' | 'vfxTheme' | 'damageType'>,
): [string, HeroAudioCues] {
  // Catalog heroes are passed without weapon or kit, so the role chooses the attack. It also comes
  // first for a marksman's ultimate, while a tank with `crimson_flame` gets `ult_inferno` because
  // the theme is tested before that role.
  const { theme, role, isMagical } = testsOf(hero);
  const aa = firstOf('aa_sword_slash', [
    [role('Marksman'), 'aa_bow_release'],
    [role('Mage', 'Support'), 'aa_arcane_orb'],
    [role('Assassin'), 'aa_claw_rend'],
    [role('Tank'), 'aa_heavy_cleave'],
  ]);
  const hit = firstOf('hit_blade', [
    [theme('crimson_flame'), 'hit_fire'],
    [theme('shadow_void'), 'hit_shadow'],
    [theme('frost_mist', 'jade_river'), 'hit_ice'],
    [isMagical, 'hit_arcane'],
  ]);
  const cast = firstOf('cast_blade', [
    [theme('crimson_flame'), 'cast_fire'],
    [theme('shadow_void'), 'cast_shadow'],
    [isMagical, 'cast_lightning'],
  ]);
  const ult = firstOf('ult_blade_reforge', [
    [role('Marksman'), 'ult_solar_arrow'],
    [theme('crimson_flame'), 'ult_inferno'],
    [role('Tank'), 'ult_impact_slam'],
    [isMagical, 'ult_arcane_sanctuary'],
  ]);
  return [hero.id, { aa, hit, cast, ult, slotCasts: [cast, 'cast_buff', cast] }];
}

function testsOf(hero: Traits) {
  // Takes the hero's trait first and the accepted values later. The comparison is exact, including
  // capitals: roles are written 'Mage', themes in lower case. An absent trait becomes an empty
  // string, which no rule lists.
  const isAnyOf =
    (trait = '') =>
    (...values: string[]) =>
      values.includes(trait);
  return {
    weapon: isAnyOf(hero.weaponClass),
    theme: isAnyOf(hero.vfxTheme),
    role: isAnyOf(hero.roleEn),
    kit: isAnyOf(hero.kitStyle),
    isMagical: hero.damageType === 'magical',
    isRanged: hero.rangeType === 'ranged',
  };
}

/**
 * All conditions have been evaluated before the call, so a rule cannot rely on an earlier one
 * having failed. If none applies, the result is `otherwise`.
 */
function firstOf(otherwise: SfxCue, rules: readonly (readonly [applies: boolean, cue: SfxCue])[]): SfxCue {
  return rules.find(([applies]) => applies)?.[1] ?? otherwise;
}
