import { getUiHero } from '#catalog/heroes/hero-catalog';
import { heroPresetBuilds } from '#catalog/heroes/hero-preset-builds';
import type { RunePage } from '#core/model/runes';
import { BUILD_SLOTS, type BuildPlan } from '#shared/account-api/collection';
import { say } from '#ui/language/i18n';

/** Builds for players who have saved none, as offered in a draft. */
export function draftBuilds(heroId: string): BuildPlan[] {
  const { nameZh, nameEn } = getUiHero(heroId);
  const named = (zh: string, en: string) => say(`${nameZh} · ${zh}`, `${nameEn} · ${en}`);
  const { core, safe } = itemsOf(heroId);
  const sturdy = ['i_boot_merc', 'i_bc', 'i_rand', 'i_banshee', 'i_thorn', 'i_ga'];
  return [
    { id: 'rec_core', name: named('热门输出流', 'Damage'), items: core },
    { id: 'rec_sustain', name: named('半肉容错团战流', 'Bruiser'), items: safe },
    { id: 'rec_tempo', name: named('抗压团战坦装流', 'Tank'), items: sturdy },
  ];
}

/** Builds for players who have saved none, as offered in a match against bots. */
export function pickBuilds(heroId: string): BuildPlan[] {
  const { nameZh, nameEn } = getUiHero(heroId);
  const { core, safe } = itemsOf(heroId);
  return [
    { id: 'rec_core', name: say(`${nameZh}·核心推荐`, `${nameEn} · Core`), items: core },
    { id: 'rec_safe', name: say('高容错续航套装', 'Safe and lasting'), items: safe },
  ];
}

function itemsOf(heroId: string) {
  const { recommendedItems } = getUiHero(heroId);
  return {
    core: recommendedItems.slice(0, BUILD_SLOTS),
    safe: [...recommendedItems.slice(0, 4), 'i_ga', 'i_banshee'],
  };
}

export interface LoadoutPage {
  id: string;
  name: string;
  runePage: RunePage;
  boundHeroIds?: readonly string[];
}

/** The pages to choose from and the one that is active. */
export interface OwnPages {
  pages: readonly LoadoutPage[];
  activePageId: string;
}

const RECOMMENDED_PAGE_ID = 'rec_rune';

/** The three recommended inscription builds of the hero, the main one first. */
export function presetPages(heroId: string): LoadoutPage[] {
  const { nameZh, nameEn } = getUiHero(heroId);
  const [core, balanced, specialist] = heroPresetBuilds(heroId);
  const recommended = say(`${nameZh} · 推荐铭文 (Lv.150)`, `${nameEn} · Recommended`);
  return [
    { id: RECOMMENDED_PAGE_ID, name: recommended, runePage: core.runePage },
    { id: 'rec_balanced', name: say(balanced.nameZh, balanced.nameEn), runePage: balanced.runePage },
    { id: 'rec_specialist', name: say(specialist.nameZh, specialist.nameEn), runePage: specialist.runePage },
  ];
}

/**
 * The chosen page, otherwise the one bound to the hero, otherwise the active one, otherwise the first one.
 */
export function pageInUse({ pages, activePageId }: OwnPages, heroId: string, chosenId?: string): LoadoutPage {
  return (
    pages.find(({ id }) => id === chosenId) ??
    pages.find(({ boundHeroIds }) => boundHeroIds?.includes(heroId)) ??
    pages.find(({ id }) => id === activePageId) ??
    pages[0]!
  );
}
