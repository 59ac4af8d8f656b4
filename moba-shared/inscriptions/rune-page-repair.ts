/*
 * Turns data of unknown shape into a complete rune page, in which a requested part survives only
 * if the catalog offers it for its place. The primary tree is settled first, because the keystone,
 * the primary minors and the choice of the secondary tree depend on it.
 */
import { DEFAULT_INSCRIPTION_PAGE, sanitizeInscriptionPage } from '#core/catalogs/inscription-page';
import { RUNE_KEYSTONES, RUNE_MINORS, RUNE_SHARD_OPTIONS, RUNE_TREES } from '#core/catalogs/rune-catalog';
import type { RunePage } from '#core/model/runes';
import { fieldsOf, listOf } from '#shared/text/outside-values';

export const RUNE_TREE_ORDER: readonly string[] = [...RUNE_TREES.keys()];

/** Creates a valid page from any data: valid parts are kept, missing ones filled with the first option. */
export function normalizeRunePage(raw: unknown, fallback: RunePage): RunePage {
  const page = fieldsOf(raw);
  const primaryTree = RUNE_TREE_ORDER.find((tree) => tree === page.primaryTree) ?? fallback.primaryTree;
  // Leaving out the primary tree keeps the two different: a page that names one tree twice gets
  // the first of the others as its secondary.
  const otherTrees = RUNE_TREE_ORDER.filter((tree) => tree !== primaryTree);
  const secondaryTree = choose(otherTrees, [page.secondaryTree])[0]!;
  return {
    primaryTree,
    keystone: choose(runeIdsOf(RUNE_KEYSTONES, primaryTree), [page.keystone])[0] ?? fallback.keystone,
    primaryMinors: choose(runeIdsOf(RUNE_MINORS, primaryTree), listOf(page.primaryMinors)).slice(0, 3),
    secondaryTree,
    secondaryMinors: choose(runeIdsOf(RUNE_MINORS, secondaryTree), listOf(page.secondaryMinors)).slice(0, 2),
    shards: RUNE_SHARD_OPTIONS.map((options, slot) => choose(options, [listOf(page.shards)[slot]])[0]!),
    inscriptions: sanitizeInscriptionPage(
      page.inscriptions ?? fallback.inscriptions ?? DEFAULT_INSCRIPTION_PAGE,
    ),
  };
}

/** All options, starting with the requested ones. */
function choose(options: readonly string[], wishes: readonly unknown[]): string[] {
  // Wishes keep their own order, and unknown ones vanish. Options a, b, c with wishes c, x, c give
  // c, a, b, so callers can cut the list without losing a wish before a filler.
  const granted = wishes.flatMap((wish) => options.filter((option) => option === wish));
  return [...new Set([...granted, ...options])];
}

function runeIdsOf(runes: readonly { id: string; tree: string }[], tree: string): string[] {
  return runes.filter((rune) => rune.tree === tree).map(({ id }) => id);
}
