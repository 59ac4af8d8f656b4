import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { heroPresetBuilds } from '#catalog/heroes/hero-preset-builds';
import type { UiHeroRecord } from '#catalog/heroes/hero-record';
import { RUNE_PAGE_PRESETS } from '#core/catalogs/rune-presets';
import { presetPageName } from '#shared/inscriptions/inscription-store';
import { tell, translate } from '#shared/text/translate';

/** The name under which a page made from a hero's build is stored, in either language. */
export function buildPageName({ nameZh }: Pick<UiHeroRecord, 'nameZh'>, build: { nameZh: string }): string {
  return `${nameZh}·${build.nameZh}`;
}

const ENGLISH_BUILD_NAMES: ReadonlyMap<string, string> = new Map(
  UI_HEROES.flatMap((hero) =>
    heroPresetBuilds(hero.id).map((build) => [buildPageName(hero, build), build.nameEn] as const),
  ),
);

/** Names given by the game are shown in the player's language, names chosen by the player unchanged. */
export function shownPageName(name: string): string {
  // A long name leaves no room for the whole ending.
  const original = /^(.+) 副本? ?$/.exec(name)?.[1];
  if (original) return tell(name, translate(`${shownPageName(original)} 副本`));
  const buildName = ENGLISH_BUILD_NAMES.get(name);
  if (buildName) return tell(name, buildName);
  const isGiven =
    /^(自定义)?铭文页 \d+$/.test(name) || RUNE_PAGE_PRESETS.some((preset) => presetPageName(preset) === name);
  return isGiven ? translate(name) : name;
}
