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
  /** It is told in the other hero's chronicle. */
  inferredReverse?: boolean;
}

export interface HeroLoreDatabase {
  byId: ReadonlyMap<string, HeroLoreRecord>;
  /** By number. */
  list: readonly HeroLoreRecord[];
  loaded: boolean;
}

export const EMPTY_LORE: HeroLoreDatabase = { byId: new Map(), list: [], loaded: false };
const MAX_RESULTS = 12;

let loading: Promise<HeroLoreDatabase> | undefined;

/** Read once for the life of the page. A failure answers the empty database, and the next caller tries again. */
export function loadHeroLoreDatabase(): Promise<HeroLoreDatabase> {
  loading ??= readLoreFile().catch(() => {
    loading = undefined;
    return EMPTY_LORE;
  });
  return loading;
}

export function searchLore({ list }: HeroLoreDatabase, search: string): HeroLoreRecord[] {
  const query = search.trim().toLowerCase();
  if (!query) return [];
  return list
    .filter(({ nameZh, titleZh, heroId, race, faction }) =>
      [nameZh, titleZh, heroId, race, faction].some((words) => words.includes(query)),
    )
    .slice(0, MAX_RESULTS);
}

async function readLoreFile(): Promise<HeroLoreDatabase> {
  const reply = await fetch('/assets/data/hero_lore.json');
  if (!reply.ok) throw new Error(`The chronicles answered ${reply.status}.`);
  const byId = new Map(Object.entries<HeroLoreRecord>(await reply.json()));
  return { byId, list: [...byId.values()].sort((a, b) => a.index - b.index), loaded: true };
}
