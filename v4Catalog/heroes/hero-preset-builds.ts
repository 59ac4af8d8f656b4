/*
 * Turns a hero's recommended runes and preset texts into three complete rune pages ready for
 * display. The hero record supplies the id, English name and base page, while the preset texts
 * supply Chinese wording, inscription matrices and optional rune changes. Both meet in pageOf,
 * which is called once per build.
 */
import { getUiHero } from '#catalog/heroes/hero-catalog';
import type { InscriptionMatrix } from '#catalog/heroes/hero-meta';
import { HERO_INSCRIPTION_PRESET_TEXTS } from '#catalog/heroes/inscription-build-texts';
import { buildInscriptionPage } from '#core/catalogs/inscription-page';
import type { RunePage, RunePagePreset } from '#core/model/runes';

export interface HeroPresetBuild extends Omit<RunePagePreset, 'roles'> {
  sourceZh: string;
  sourceEn: string;
}

/**
 * All slots are at level 5, and shards may be paid ones; callers must adapt a build to what the player
 * owns.
 */
export function heroPresetBuilds(
  heroId: string,
): [core: HeroPresetBuild, balanced: HeroPresetBuild, specialist: HeroPresetBuild] {
  const { id, legacyHeroId, nameEn, recommendedRune } = getUiHero(heroId);
  // A hero without preset texts of its own borrows those of legacyHeroId. One of the two ids must
  // have an entry, since the result is used unchecked.
  const texts = HERO_INSCRIPTION_PRESET_TEXTS.get(id) ?? HERO_INSCRIPTION_PRESET_TEXTS.get(legacyHeroId)!;
  // Later spreads win: overrides replace whole fields of the recommended page, so a changed
  // primaryMinors must list all its runes. Inscriptions come last and replace those from either
  // source. Spreading an undefined runes argument adds nothing.
  const pageOf = (matrix: InscriptionMatrix, runes?: Partial<RunePage>) => ({
    ...recommendedRune,
    ...runes,
    inscriptions: buildInscriptionPage(...matrix),
  });
  // The order must match the tuple type. The third id ends in "_preset_special", for example
  // "agis_preset_special" for the id "agis".
  return [
    {
      id: `${id}_preset_core`,
      nameZh: texts.coreNameZh,
      nameEn: `${nameEn} · Core`,
      tagZh: texts.coreTagZh,
      tagEn: 'Core',
      accent: '#f43f5e',
      sourceZh: '官方推荐',
      sourceEn: 'Official',
      descZh: texts.coreDescZh,
      descEn: `${nameEn} primary Lv.150 combat matrix.`,
      runePage: pageOf(texts.coreMatrix, texts.coreKeystone),
    },
    {
      id: `${id}_preset_balanced`,
      nameZh: texts.balNameZh,
      nameEn: `${nameEn} · Balanced`,
      tagZh: '均衡容错',
      tagEn: 'Balanced',
      accent: '#34d399',
      sourceZh: '巅峰之选',
      sourceEn: 'Apex Build',
      descZh: texts.balDescZh,
      descEn: `Balanced durability & sustain matrix for ${nameEn}.`,
      runePage: pageOf(texts.balMatrix),
    },
    {
      id: `${id}_preset_special`,
      nameZh: texts.specNameZh,
      nameEn: `${nameEn} · Specialist`,
      tagZh: texts.specTagZh,
      tagEn: 'Tech',
      accent: '#38bdf8',
      sourceZh: '绝活方案',
      sourceEn: 'Mastery',
      descZh: texts.specDescZh,
      descEn: `Situational specialist build for ${nameEn}.`,
      runePage: pageOf(texts.specMatrix, texts.specKeystone),
    },
  ];
}
