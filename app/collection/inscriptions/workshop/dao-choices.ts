import type { RunePage } from '#core/model/runes';
import { normalizeRunePage } from '#shared/inscriptions/rune-page-repair';

/** Selects the first runes of the tree. If the secondary path uses the same tree, it moves to another one. */
export function selectPrimaryTree(page: RunePage, primaryTree: string): RunePage {
  const secondaryMinors = page.secondaryTree === primaryTree ? [] : page.secondaryMinors;
  return normalizeRunePage({ ...page, primaryTree, keystone: '', primaryMinors: [], secondaryMinors }, page);
}

export function selectSecondaryTree(page: RunePage, secondaryTree: string): RunePage {
  if (secondaryTree === page.primaryTree) return page;
  return normalizeRunePage({ ...page, secondaryTree, secondaryMinors: [] }, page);
}

/** A newly chosen minor rune replaces the one chosen earliest. */
export function selectMinor(page: RunePage, path: 'primaryMinors' | 'secondaryMinors', id: string): RunePage {
  return page[path].includes(id) ? page : { ...page, [path]: [...page[path].slice(1), id] };
}

export function selectShard(page: RunePage, row: number, shard: string): RunePage {
  return { ...page, shards: page.shards.map((held, index) => (index === row ? shard : held)) };
}
