/*
 * Moves goods between the player's stock and state.auctionListings. Listing takes the material out
 * of the stock at once; buying and cancelling both end in takeListing, which removes the listing
 * and delivers its goods to the player. A listing changes hands as a whole, never in part. Each
 * operation finishes its checks before its first change.
 */
import { type AuctionListing, auctionTax, getAuctionGoods } from '#adventure/world/catalog/auction-listings';
import { isMaterialId } from '#adventure/world/catalog/economy';
import type { Belongings } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';

/* The auction house of players without a server. There are no other buyers. Refused trades change nothing. */

export type ListingResult =
  | { ok: true; listing: AuctionListing }
  | { ok: false; reason: 'insufficient_material' | 'price_out_of_bounds' };
export type AuctionPurchaseResult =
  | { ok: true; taxPaid: number }
  | { ok: false; reason: 'not_found' | 'cannot_buy_own' | 'insufficient_stones' };

export function listMaterialOnAuction(
  state: WorldState,
  materialId: string,
  count: number,
  price: number,
): ListingResult {
  const { player } = state;
  // Fractions are dropped before the checks, so 2.7 lists 2 and 0.5 becomes 0 and is refused.
  const quantity = Math.floor(count);
  const unitPrice = Math.floor(price);
  // Written as !(quantity > 0) so that NaN is refused as well; quantity <= 0 would let it through.
  // The price check below is negated for the same reason.
  if (!isMaterialId(materialId) || !(quantity > 0) || player.materials[materialId] < quantity)
    return { ok: false, reason: 'insufficient_material' };
  // Relies on the catalog having goods for every material id; a material without an entry would
  // fail at the price check.
  const goods = getAuctionGoods(materialId)!;
  if (!(unitPrice >= goods.minAllowedPrice && unitPrice <= goods.maxAllowedPrice))
    return { ok: false, reason: 'price_out_of_bounds' };
  const listing = {
    id: state.nextId(`auc_${state.now()}`),
    sellerName: player.name,
    ...goods,
    quantity,
    unitPrice,
    isPlayerOwned: true,
  };
  // The material leaves the stock now, so it cannot be spent or listed twice. Cancelling brings it
  // back.
  player.materials[materialId] -= quantity;
  state.auctionListings.unshift(listing);
  return { ok: true, listing };
}

export function buyAuctionListing(state: WorldState, listingId: string): AuctionPurchaseResult {
  const listing = state.auctionListings.find(({ id }) => id === listingId);
  if (!listing) return { ok: false, reason: 'not_found' };
  if (listing.isPlayerOwned) return { ok: false, reason: 'cannot_buy_own' };
  // unitPrice is per piece: 3 pieces at 40 cost 120. The player pays just this total; taxPaid is
  // worked out from it for the result and not charged on top.
  const total = listing.unitPrice * listing.quantity;
  if (state.player.spiritStones < total) return { ok: false, reason: 'insufficient_stones' };
  state.player.spiritStones -= total;
  takeListing(state, listing);
  return { ok: true, taxPaid: auctionTax(total) };
}

export function cancelAuctionListing(state: WorldState, listingId: string): boolean {
  // Ownership is part of the search, so a listing of another seller gives false like an unknown
  // id.
  const listing = state.auctionListings.find(({ id, isPlayerOwned }) => id === listingId && isPlayerOwned);
  if (listing) takeListing(state, listing);
  return listing !== undefined;
}

function takeListing(state: WorldState, listing: AuctionListing): void {
  // Replaces the array instead of changing it, so a reference to the former list still shows the
  // listing.
  state.auctionListings = state.auctionListings.filter((other) => other !== listing);
  deliverGoods(state.player, listing);
}

export function deliverGoods(
  { materials, craftedItems }: Belongings,
  { itemId, quantity }: Pick<AuctionListing, 'itemId' | 'quantity'>,
): void {
  // The material stock is expected to hold a number for each material id, while craftedItems may
  // lack the key and then starts from 0.
  if (isMaterialId(itemId)) materials[itemId] += quantity;
  else craftedItems[itemId] = (craftedItems[itemId] ?? 0) + quantity;
}
