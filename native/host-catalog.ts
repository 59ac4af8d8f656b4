/*
 * Turns the shared catalogs of items, item effects, heroes and summoner spells into one JSON text
 * for the native shells. `hostCatalogJson` picks the text of the current language and has
 * `buildHostCatalog` assemble it on the first request. Names and descriptions are translated
 * during that build, so the language has to be set before the call; later calls in the same
 * language get the stored text.
 */
import { ITEM_ACTIVES, ITEM_CATALOG, ITEM_PASSIVES } from '#core/catalogs/item-catalog';
import { nativeRosterHeroNames } from '#core/catalogs/native-roster';
import { SUMMONER_SPELL_RUNTIME } from '#core/catalogs/spell-catalog';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { ITEM_LIMIT_GROUP_LABELS } from '#core/model/balance-rules';
import type { ItemDefinition } from '#core/model/items';
import { isTranslated, tell, translate } from '#shared/text/translate';

/** What the shells' shop, tooltips and spell icons are made of. */
interface HostCatalog {
  items: HostCatalogItem[];
  /** Recommended items by hero. */
  builds: Record<string, readonly string[]>;
  spells: Record<string, HostCatalogSpell>;
}

/** The members in this order. */
interface HostCatalogItem
  extends Pick<
    ItemDefinition,
    'id' | 'name' | 'category' | 'cost' | 'sellPrice' | 'sellable' | 'from' | 'tags' | 'stats'
  > {
  /**
   * Place in `ITEM_CATALOG` counted from 1, so the first item gets 1. Inserting or moving an item
   * there shifts the numbers of those after it.
   */
  numId: number;
  desc: string;
  limitLabel: string;
  passives: { name: string; desc: string; unique: boolean }[];
  /**
   * Null for an item without an active, and also if `ITEM_ACTIVES` doesn't know its id; `active`
   * is still true in the second case.
   */
  activeMeta: { name: string; desc: string; cd: number } | null;
  active: boolean;
  notDirect: boolean;
}

interface HostCatalogSpell {
  name: string;
  desc: string;
  cd: number;
  /** An unlimited one becomes null in JSON. */
  range: number;
}

/** One for each language: nothing else in it changes while the module is loaded. */
const jsons = { chinese: '', english: '' };

export function hostCatalogJson(): string {
  const language = isTranslated() ? 'english' : 'chinese';
  // An empty string counts as not built yet. If building throws, nothing is stored and the next
  // call tries again.
  jsons[language] ||= JSON.stringify(buildHostCatalog());
  return jsons[language];
}

function buildHostCatalog(): HostCatalog {
  const heroIds = [...nativeRosterHeroNames.keys()];
  return {
    items: ITEM_CATALOG.map(catalogItemOf),
    builds: Object.fromEntries(heroIds.map((heroId) => [heroId, getBotHeroProfile(heroId).buildOrder])),
    spells: Object.fromEntries(
      Array.from(SUMMONER_SPELL_RUNTIME.values(), ({ id, name, baseCooldown: cd = 0, range = 0 }) => [
        id,
        { name: translate(name), desc: '', cd, range },
      ]),
    ),
  };
}

function catalogItemOf(item: ItemDefinition, index: number): HostCatalogItem {
  const { id, name, category, cost, sellPrice, sellable, from, tags, stats, limitGroup, active } = item;
  const activeInfo = ITEM_ACTIVES.get(active?.id ?? '');
  return {
    numId: index + 1,
    id,
    name: translate(name),
    category,
    cost,
    sellPrice,
    sellable,
    from,
    tags,
    stats,
    desc: translate(item.tacticalDescZh ?? ''),
    limitLabel: limitGroup ? translate(ITEM_LIMIT_GROUP_LABELS[limitGroup].zh) : '',
    passives: [...passivesOf(item.uniquePassives, true), ...passivesOf(item.passives, false)],
    activeMeta:
      active && activeInfo
        ? {
            name: tell(activeInfo.nameZh, activeInfo.nameEn),
            desc: translate(activeInfo.descZh),
            cd: active.cooldown,
          }
        : null,
    active: active !== undefined,
    notDirect: item.notDirectlyPurchasable ?? false,
  };
}

/**
 * An id that `ITEM_PASSIVES` doesn't know is left out, and a missing list counts as empty.
 * `unique` is written into the entries because both lists of an item end up in one array, the
 * unique ones first.
 */
function passivesOf(ids: readonly string[] = [], unique: boolean): HostCatalogItem['passives'] {
  return ids.flatMap((id) => {
    const info = ITEM_PASSIVES.get(id);
    return info ? { name: tell(info.nameZh, info.nameEn), desc: translate(info.descZh), unique } : [];
  });
}
