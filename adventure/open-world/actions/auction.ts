import { keepChange } from '#adventure/open-world/actions/changes';
import type { OpenWorld } from '#adventure/open-world/open-world';
import type { WorldAccount } from '#adventure/open-world/world-services';
import { MOST_LISTINGS } from '#adventure/world/catalog/auction-listings';
import { type MaterialId, worldMaterials } from '#adventure/world/catalog/economy';
import { takeTrades } from '#adventure/world/state/progress/auction-trades';
import { takeTurns } from '#client/platform/patience';
import type { TextPair } from '#shared/text/text-pair';

/* Players with an account use the server's auction house, others one on the device. */

/** While a trade is under way, nothing may be spent, nor may another trade begin. */
const inTurn = takeTurns();

/** Reads the server's listings and the wallet that trades with them. */
export async function visitAuction(open: OpenWorld): Promise<void> {
  if (!open.setup.cloud) return;
  await open.keeper.save(true, true);
  const auction = await open.setup.cloud.use().worldAuctions();
  // The save confirms the trades to the server.
  if (takeTrades(open.world, auction.trades)) keepChange(open);
  open.store.setState({ auction });
}

export async function buyAuctionListing(open: OpenWorld, listingId: string): Promise<void> {
  const { world, setup } = open;
  if (!setup.cloud) {
    const { ok } = world.buyAuctionListing(listingId);
    if (ok) keepChange(open);
    if (ok) open.notice('💎 拍卖行购入成功！', 'Auction Purchase Complete');
    else open.notice('灵石不足或无法购买', 'Purchase Failed');
    return;
  }
  try {
    const { grossPrice } = await deal(open, (house) => house.worldBuyAuction(listingId));
    open.notice(
      `💎 拍卖行购入成功（实付 ${grossPrice} 灵石）！`,
      `Auction Purchase Complete (${grossPrice} Stones)`,
    );
  } catch (error) {
    showRefusal(open, error, ['购买失败或已下架', 'Purchase Failed']);
  }
}

export async function listMaterial(
  open: OpenWorld,
  materialId: MaterialId,
  { quantity, unitPrice }: { quantity: number; unitPrice: number },
): Promise<void> {
  const { world, setup, store } = open;
  const { nameZh, minPrice, maxPrice } = worldMaterials[materialId];
  if (!setup.cloud) {
    const { ok } = world.listMaterialOnAuction(materialId, quantity, unitPrice);
    if (ok) keepChange(open);
    if (ok) open.notice(`📦 已上架 ${nameZh} x${quantity}`, 'Listed on Auction House');
    else open.notice('材料不足或超出指导价区间', 'Invalid Quantity or Price');
    return;
  }
  // Until the server's wallet has been read, the form shows the player's.
  const { materials } = store.getState().auction?.wallet ?? world.player;
  if ((materials[materialId] ?? 0) < quantity) {
    open.notice('材料不足', 'Insufficient Materials');
    return;
  }
  if (unitPrice < minPrice || unitPrice > maxPrice) {
    open.notice(`定价须在 ${minPrice}–${maxPrice} 灵石之间`, `Set a price from ${minPrice} to ${maxPrice}`);
    return;
  }
  try {
    // Some may have been sold since they were read.
    if (isFullyListed(open)) await visitAuction(open);
    if (isFullyListed(open)) {
      open.notice(
        `同时上架的货品已达上限（${MOST_LISTINGS} 件）`,
        `You can only have ${MOST_LISTINGS} listings at a time`,
      );
      return;
    }
    const request = { sellerName: world.player.name, itemType: 'material' as const, itemId: materialId };
    await deal(open, (house) => house.worldCreateAuction({ ...request, quantity, unitPrice }));
    open.notice(`📦 已同步上架 ${nameZh} x${quantity}`, 'Listed on Server Auction House');
  } catch (error) {
    showRefusal(open, error, ['上架失败或超出指导价区间', 'Listing Failed']);
  }
}

function isFullyListed({ store }: OpenWorld): boolean {
  const { listings = [] } = store.getState().auction ?? {};
  return listings.filter(({ isPlayerOwned }) => isPlayerOwned).length >= MOST_LISTINGS;
}

/** Takes the player's own goods off the market. */
export async function cancelListing(open: OpenWorld, listingId: string): Promise<void> {
  const { world, setup } = open;
  try {
    if (setup.cloud) await deal(open, (house) => house.worldCancelAuction(listingId));
    else if (world.cancelAuctionListing(listingId)) keepChange(open);
    open.notice('📦 已下架，货品已退回', 'Off the market, and back in your bag');
  } catch (error) {
    showRefusal(open, error, ['下架失败', "Couldn't be taken off"]);
  }
}

/**
 * Must be checked before spending stones or goods, because a trade without a reply may already have spent
 * them.
 */
export function hasSettledDeals(open: OpenWorld): Promise<boolean> {
  return inTurn(async () => {
    // The reply to a save contains all trades.
    if (open.isDealing && (await open.keeper.save(true))) open.isDealing = false;
    return !open.isDealing;
  });
}

/** The server trades with what it has stored, so the world is saved first. */
function deal<Reply>(open: OpenWorld, ask: (house: WorldAccount) => Promise<Reply>): Promise<Reply> {
  return inTurn(async () => {
    await open.keeper.save(true, true);
    open.isDealing = true;
    const reply = await ask(open.setup.cloud!.use());
    try {
      await visitAuction(open);
      open.isDealing = false;
    } catch {
      // The trade has succeeded, even if the listings cannot be read now.
    }
    return reply;
  });
}

function showRefusal(open: OpenWorld, error: unknown, otherwise: TextPair): void {
  // The listing may be gone. And if only the reply was lost, the server now reports the trade, before its goods
  // could be used twice.
  visitAuction(open).catch(() => {});
  if (error instanceof Error) open.setup.onToast(error.message);
  else open.notice(...otherwise);
}
