/*
 * Gathers what the interface shows of each hero into one record, whichever source the hero comes
 * from. Regular heroes are joined from their data, their metadata and the English texts, while
 * guest heroes are converted from templates. Templates come last in the map because a later entry
 * replaces an earlier one with the same key.
 */
import { describeHeroAbility, type Language } from '#catalog/ability-texts';
import { ENGLISH_HEROES } from '#catalog/english/heroes';
import { displayTemplateHero } from '#catalog/heroes/guest-heroes/template-heroes';
import { heroSplashUrl } from '#catalog/heroes/hero-art';
import { comboLine, type HeroV1Meta } from '#catalog/heroes/hero-meta';
import { tabulateHeroes, type WholeHeroData } from '#catalog/heroes/hero-metadata';
import { FALLBACK_HERO_ID, type HeroDisplay, roleOfClass } from '#catalog/heroes/hero-record';
import { HERO_TEMPLATES } from '#core/heroes/guest-heroes/guest-heroes';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';

/** Keyed by hero id. If a template has the same id as another hero, the template is used. */
export const HERO_DISPLAY_RECORDS: ReadonlyMap<string, HeroDisplay> = new Map([
  ...tabulateHeroes(displayHero),
  ...HERO_TEMPLATES.map((template) => [template.id, displayTemplateHero(template)] as const),
]);

function displayHero(meta: HeroV1Meta, data: WholeHeroData): HeroDisplay {
  const { id } = meta;
  // Every regular hero needs an English entry: without it, reading the name below throws while the
  // table is being built.
  const english = ENGLISH_HEROES.get(id)!;
  const { boots, core, situational } = data.recommendedBuild;
  const [skin] = data.skins;
  // Chinese descriptions start with the name of the ability, followed by a colon for the fallback
  // hero and a middle dot for others. English ones leave the name out.
  const describe = (key: SkillKey | 'passive', language: Language) => {
    const { name, description } = describeHeroAbility(id, key, language)!;
    if (language === 'en') return description;
    return name + (id === FALLBACK_HERO_ID ? '：' : ' · ') + description;
  };
  // A list of items in the metadata replaces the build's items entirely. Otherwise all boots of
  // the build are included, unlike for templates, which contribute one pair. The single skin takes
  // the hero's title as its English name.
  return {
    legacyHeroId: id,
    splashUrl: heroSplashUrl(id),
    nameZh: data.name,
    nameEn: english.name,
    titleZh: data.title,
    titleEn: english.title,
    role: roleOfClass(data.role),
    race: data.race,
    speciesZh: data.species,
    factionZh: data.faction,
    lanesZh: meta.lanesZh,
    lanesEn: meta.lanesEn,
    difficulty: meta.difficulty,
    accentColor: data.accentColor,
    secondaryColor: data.secondaryColor,
    loreZh: data.lore,
    loreEn: meta.loreEn,
    comboZh: comboLine(meta, 'zh'),
    comboEn: comboLine(meta, 'en'),
    ratings: meta.ratings,
    passiveDescZh: describe('passive', 'zh'),
    passiveDescEn: describe('passive', 'en'),
    skillDescsZh: SKILL_KEYS.map((key) => describe(key, 'zh')),
    skillDescsEn: SKILL_KEYS.map((key) => describe(key, 'en')),
    recommendedItems: meta.recommendedItems ?? [...boots, ...core, ...situational],
    recommendedRune: meta.recommendedRune,
    skins: [
      {
        id: skin.id,
        nameZh: skin.name,
        nameEn: english.title,
        tier: 'classic',
        priceCoupons: 0,
        accent: data.accentColor,
      },
    ],
  };
}
