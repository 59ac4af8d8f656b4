/*
 * Checks a rune page against the catalogue and answers with valid or a reason code. The rules run
 * in a fixed order and stop at the first broken one: keystone, trees, minor runes of each side,
 * shards and finally the inscriptions.
 */
import { validateInscriptionPage } from '#core/catalogs/inscription-page';
import { getKeystoneRune, getMinorRune, RUNE_SHARD_OPTIONS } from '#core/catalogs/rune-catalog';
import type { PageValidation, RuneDefinition, RunePage } from '#core/model/runes';

/** Whether a page may be played; otherwise `reason` names the first rule it breaks. */
export function validateRunePage(page: RunePage): PageValidation {
  const { primaryTree, secondaryTree, primaryMinors, secondaryMinors, shards } = page;
  // An unknown keystone gives this reason too, since isOfTree is false for it.
  if (!isOfTree(getKeystoneRune(page.keystone), primaryTree)) return invalid('keystone_tree_mismatch');
  if (secondaryTree === primaryTree) return invalid('secondary_same_as_primary');
  if (!Array.isArray(primaryMinors) || primaryMinors.length !== 3)
    return invalid('invalid_primary_minors_len');
  if (!Array.isArray(secondaryMinors) || secondaryMinors.length !== 2) {
    return invalid('invalid_secondary_minors_len');
  }
  // The secondary side is searched only when the primary side has no fault.
  const fault =
    findMinorFault(primaryMinors, primaryTree, 'primary') ??
    findMinorFault(secondaryMinors, secondaryTree, 'secondary');
  if (fault) return invalid(fault);
  if (!areShardsAllowed(shards)) return invalid('invalid_shards');
  return page.inscriptions ? validateInscriptionPage(page.inscriptions) : { valid: true };
}

function findMinorFault(minors: readonly string[], tree: string, side: string): string | undefined {
  const seen = new Set<string>();
  for (const id of minors) {
    // Tested before duplicates, so a rune of the wrong tree listed twice is reported as a
    // mismatch.
    if (!isOfTree(getMinorRune(id), tree)) return `${side}_minor_mismatch`;
    if (seen.has(id)) return `duplicate_${side}_minor`;
    seen.add(id);
  }
  return undefined;
}

/** A stored page may lack its tree, which an unknown rune would then match. */
function isOfTree(rune: RuneDefinition | undefined, tree: string): boolean {
  return rune !== undefined && rune.tree === tree;
}

function areShardsAllowed(shards: readonly string[]): boolean {
  if (!Array.isArray(shards) || shards.length !== RUNE_SHARD_OPTIONS.length) return false;
  // Position matters: each shard must be among the options of its own slot.
  return RUNE_SHARD_OPTIONS.every((options, slot) => options.includes(shards[slot]));
}

function invalid(reason: string): PageValidation {
  return { valid: false, reason };
}
