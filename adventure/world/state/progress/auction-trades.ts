import { isMaterialId, type MaterialStock } from '#adventure/world/catalog/economy';
import { noteClaimKey } from '#adventure/world/state/progress/daily-bounties';
import type { WorldState } from '#adventure/world/state/world-state';
import type { WorldTrade } from '#shared/account-api/world';

/**
 * Applies trades of the server's auction house that the running world does not include yet. Their keys are
 * stored in the next save, from which the server learns that they were applied. Returns whether there were
 * any.
 */
export function takeTrades(state: WorldState, trades: readonly WorldTrade[]): boolean {
  const { player } = state.drillOrigin ?? state;
  const fresh = trades.filter(({ claimKey }) => noteClaimKey(state, claimKey));
  for (const trade of fresh) settleTrade(player, trade);
  return fresh.length > 0;
}

export function settleTrade(
  belongings: { spiritStones: number; materials: Partial<MaterialStock> },
  { stones, itemId, quantity }: WorldTrade,
): void {
  const { materials } = belongings;
  belongings.spiritStones = Math.max(0, belongings.spiritStones + stones);
  if (isMaterialId(itemId)) materials[itemId] = Math.max(0, (materials[itemId] ?? 0) + quantity);
}
