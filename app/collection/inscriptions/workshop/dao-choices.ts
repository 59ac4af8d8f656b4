import type { RunePage } from '#core/model/runes';
import { normalizeRunePage } from '#shared/inscriptions/rune-page-repair';

/** Its first runes are chosen; a secondary path on the same tree moves to the first other one. */
export function selectPrimaryTree(page: RunePage, primaryTree: string): RunePage {
  const secondaryMinors = page.secondaryTree === primaryTree ? [] : page.secondaryMinors;
  return normalizeRunePage({ ...page, primaryTree, keystone: '', primaryMinors: [], secondaryMinors }, page);
}

export function selectSecondaryTree(page: RunePage, secondaryTree: string): RunePage {
  if (secondaryTree === page.primaryTree) return page;
  return normalizeRunePage({ ...page, secondaryTree, secondaryMinors: [] }, page);
}

/** Minors form a queue: the one chosen earliest makes room. */
export function selectMinor(page: RunePage, path: 'primaryMinors' | 'secondaryMinors', id: string): RunePage {
  return page[path].includes(id) ? page : { ...page, [path]: [...page[path].slice(1), id] };
}

export function selectShard(page: RunePage, row: number, shard: string): RunePage {
  return { ...page, shards: page.shards.map((held, index) => (index === row ? shard : held)) };
}
