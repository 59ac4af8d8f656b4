/*
 * Fetches the hero stories from one JSON file, arranges them as a lookup by hero and as a list in
 * order of number, and searches that list. A promise is kept for each language, so callers who ask
 * for the same language share one download and one database object. English records are translated
 * as a whole before they are arranged, so a search compares with the texts of the language that
 * was loaded.
 */
import { DEFAULT_LOCALE, type Locale } from '#shared/text/locale';
import { PhraseBook } from '#shared/text/phrase-book';
import { isFoundBy } from '#shared/text/text-search';
import { translate } from '#shared/text/translate';

export interface HeroLoreRecord {
  heroId: string;
  index: number;
  nameZh: string;
  titleZh: string;
  race: string;
  faction: string;
  speciesZh: string;
  role: string;
  birthplaceZh: string;
  eraZh: string;
  archetypeQuoteZh: string;
  personalityTagsZh: string[];
  chapters: { titleZh: string; bodyZh: string }[];
  treasureLoreZh: string;
  timeline: { eraZh: string; eventZh: string }[];
  relationships: HeroRelationship[];
}

export interface HeroRelationship {
  targetId: string;
  targetNameZh: string;
  relationType: string;
  stance: string;
  summaryZh: string;
  /** The relationship is only described in the story of the other hero. */
  inferredReverse?: boolean;
}

export interface HeroLoreDatabase {
  byId: ReadonlyMap<string, HeroLoreRecord>;
  /** Sorted by number. */
  list: readonly HeroLoreRecord[];
  loaded: boolean;
}

export const EMPTY_LORE: HeroLoreDatabase = { byId: new Map(), list: [], loaded: false };
const MAX_RESULTS = 12;

const loading = new Map<Locale, Promise<HeroLoreDatabase>>();

/**
 * Loads the stories once for each language. After a failure it returns an empty database, and the next call
 * tries again.
 */
export function loadHeroLoreDatabase(locale: Locale = DEFAULT_LOCALE): Promise<HeroLoreDatabase> {
  const known = loading.get(locale);
  if (known) return known;
  // The stored promise already includes this catch, so callers never see a rejection: they get a
  // database with `loaded` false. The handler runs after the current code has ended, so its delete
  // comes after the `set` below and the failed entry does not stay.
  const reading = readLoreFile(locale).catch(() => {
    loading.delete(locale);
    return EMPTY_LORE;
  });
  loading.set(locale, reading);
  return reading;
}

/**
 * A blank search finds nothing instead of everything. The filter keeps the order of the list, so
 * if more than 12 heroes match, those with the lowest numbers are returned.
 */
export function searchLore({ list }: HeroLoreDatabase, search: string): HeroLoreRecord[] {
  if (!search.trim()) return [];
  return list
    .filter(({ nameZh, titleZh, heroId, race, faction }) =>
      isFoundBy(search, [nameZh, titleZh, heroId, race, faction]),
    )
    .slice(0, MAX_RESULTS);
}

/** In the English file, the texts of all fields are English. */
async function readLoreFile(locale: Locale): Promise<HeroLoreDatabase> {
  const reply = await fetch('/assets/data/hero_lore.json');
  if (!reply.ok) throw new Error(`The chronicles answered ${reply.status}.`);
  const records = await reply.json();
  const byId = new Map(
    Object.entries<HeroLoreRecord>(locale === 'en-US' ? await inEnglish(records) : records),
  );
  // The spread makes a new array, since `sort` changes the array it is called on. The map itself
  // keeps the order of the file.
  return { byId, list: [...byId.values()].sort((a, b) => a.index - b.index), loaded: true };
}

async function inEnglish(records: object) {
  const { CHRONICLE_PHRASES } = await import('#ui/language/phrases/chronicles');
  const book = new PhraseBook([CHRONICLE_PHRASES]);
  // The reviver of `JSON.parse` visits every nested value, so chapters, tags and relationships are
  // translated without naming their fields. It leaves property names alone, so `byId` has the same
  // keys in each language.
  return JSON.parse(JSON.stringify(records), (_, value) =>
    typeof value === 'string' ? translate(book.translate(value)) : value,
  );
}
