/*
 * Fits a requested keystone into the hero's default page and returns the result only if the
 * validator accepts it, otherwise the default page itself.
 */
import { DEFAULT_RUNE_PAGE, getKeystoneRune, RUNE_MINORS } from '#core/catalogs/rune-catalog';
import { validateRunePage } from '#core/content/runes/rune-validation';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import type { RunePage } from '#core/model/runes';

/** The hero's own page with another keystone; unchanged if that keystone does not fit. */
export function runePageWithKeystone(heroId: string, keystone?: string): RunePage {
  const base = sharedHeroRegistry.get(heroId)?.defaultRunePage ?? DEFAULT_RUNE_PAGE;
  const primaryTree = keystone && keystone !== base.keystone ? getKeystoneRune(keystone)?.tree : undefined;
  if (!keystone || !primaryTree) return base;
  const isSameTree = primaryTree === base.primaryTree;
  // A keystone from the secondary tree makes the two trees trade places, so that no tree appears
  // twice. The first two old primary minors then become the secondary ones, while the new primary
  // minors come from the catalog.
  const hasSwapped = primaryTree === base.secondaryTree;
  const page: RunePage = {
    ...base,
    keystone,
    primaryTree,
    primaryMinors: isSameTree
      ? base.primaryMinors
      : RUNE_MINORS.filter(({ tree }) => tree === primaryTree)
          .slice(0, 3)
          .map(({ id }) => id),
    secondaryTree: hasSwapped ? base.primaryTree : base.secondaryTree,
    secondaryMinors: hasSwapped ? base.primaryMinors.slice(0, 2) : base.secondaryMinors,
  };
  return validateRunePage(page).valid ? page : base;
}
