import type { OpenWorld } from '#adventure/open-world/open-world';
import { takeTrades } from '#adventure/session/auction-trades';
import { type MaterialId, worldMaterials } from '#adventure/world/catalog/economy';
import type { OpenTrades } from '#shared/account-api/world';

/* The server's auction house for a player with an account; without one, that of the device. */

/** Reads the server's listings and the wallet that trades with them. */
export async function visitAuction(open: OpenWorld): Promise<void> {
  const { cloud } = open.setup;
  if (!cloud) return;
  const auction = await cloud.use().worldAuctions();
  takeOver(open, auction);
  open.store.setState({ auction });
}

export async function buyAuctionListing(open: OpenWorld, listingId: string): Promise<void> {
  const { world, setup } = open;
  if (!setup.cloud) {
    const { ok } = world.buyAuctionListing(listingId);
    if (ok) keep(open);
    if (ok) open.notice('💎 拍卖行购入成功！', 'Auction Purchase Complete');
    else open.notice('灵石不足或无法购买', 'Purchase Failed');
    return;
  }
  try {
    const deal = await setup.cloud.use().worldBuyAuction(listingId);
    takeOver(open, deal);
    await visitAuction(open);
    open.notice(
      `💎 拍卖行购入成功（实付 ${deal.grossPrice} 灵石）！`,
      `Auction Purchase Complete (${deal.grossPrice} Stones)`,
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
  const { nameZh } = worldMaterials[materialId];
  if (!setup.cloud) {
    const { ok } = world.listMaterialOnAuction(materialId, quantity, unitPrice);
    if (ok) keep(open);
    if (ok) open.notice(`📦 已上架 ${nameZh} x${quantity}`, 'Listed on Auction House');
    else open.notice('材料不足或超出指导价区间', 'Invalid Quantity or Price');
    return;
  }
  if ((store.getState().auction?.wallet.materials[materialId] ?? 0) < quantity) {
    open.notice('材料不足', 'Insufficient Materials');
    return;
  }
  try {
    const request = { sellerName: world.player.name, itemType: 'material' as const, itemId: materialId };
    takeOver(open, await setup.cloud.use().worldCreateAuction({ ...request, quantity, unitPrice }));
    await visitAuction(open);
    open.notice(`📦 已同步上架 ${nameZh} x${quantity}`, 'Listed on Server Auction House');
  } catch (error) {
    showRefusal(open, error, ['上架失败或超出指导价区间', 'Listing Failed']);
  }
}

/** The deals that this world has not heard of, and the save that tells the server so. */
function takeOver(open: OpenWorld, { trades }: OpenTrades): void {
  if (takeTrades(open.world, trades)) keep(open);
}

function keep(open: OpenWorld): void {
  open.publish();
  open.save();
}

function showRefusal(open: OpenWorld, error: unknown, otherwise: readonly [zh: string, en: string]): void {
  if (error instanceof Error) open.setup.onToast(error.message);
  else open.notice(...otherwise);
}
