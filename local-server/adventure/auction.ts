/*
 * Runs a market between players. A listing is open while its taker_id is NULL; a purchase or a
 * withdrawal fills that column once, and the row stays. No balance is changed directly: each step
 * records signed amounts of stones and goods with addTrade, and the replies include the open
 * trades of the player. What a player can afford or offer is read from the saved character.
 */
import { auctionTax, getAuctionGoods, MOST_LISTINGS } from '#adventure/world/catalog/auction-listings';
import type { AuctionHouse, ListingRequest } from '#shared/account-api/world';
import { refuse } from '../frame/refusal';
import { sendMail } from '../mail/mail';
import { roleNamed } from '../roles/roles';
import type { Adventurer } from './stage-profiles';
import { addTrade, openTrades } from './world-outbox';
import { readCharacter } from './world-saves';

/**
 * Taken listings are kept, so that a repeated purchase or withdrawal can be recognised. The
 * partial index holds only the open ones.
 */
export const AUCTION_TABLES = `
  CREATE TABLE world_listings (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    seller_id TEXT NOT NULL REFERENCES accounts (id),
    seller_name TEXT NOT NULL,
    item_id TEXT NOT NULL,
    quantity INTEGER NOT NULL,
    unit_price INTEGER NOT NULL,
    -- Whoever took it off the market: a buyer, or the seller.
    taker_id TEXT REFERENCES accounts (id)
  );
  CREATE INDEX world_listings_open ON world_listings (id) WHERE taker_id IS NULL;`;

interface ListingRow {
  id: number;
  seller_id: string;
  seller_name: string;
  item_id: string;
  quantity: number;
  unit_price: number;
  /**
   * NULL while the listing is open, the seller's own id after a withdrawal, and any other id after
   * a sale.
   */
  taker_id: string | null;
}

const SHOWN_LISTINGS = 100;

/**
 * The player's own goods come first, so that they can always be withdrawn. Then comes the latest offer of
 * each seller, then the second latest and so on, so that nobody can hide the goods of others.
 */
export function visitAuction(player: Adventurer): AuctionHouse {
  // The comparison gives 1 for the player's own rows, so DESC puts them first. ROW_NUMBER then
  // counts the open listings of each seller from the newest. If one seller has listings 1 and 5
  // and another has 3, a third player sees 5, 3, 1.
  const rows = player.server.db.all<ListingRow>(
    `SELECT * FROM world_listings WHERE taker_id IS NULL ORDER BY seller_id = ? DESC,
       ROW_NUMBER() OVER (PARTITION BY seller_id ORDER BY id DESC), id DESC LIMIT ${SHOWN_LISTINGS}`,
    player.accountId,
  );
  return {
    listings: rows.map((row) => ({
      id: String(row.id),
      sellerName: row.seller_name,
      ...getAuctionGoods(row.item_id)!,
      quantity: row.quantity,
      unitPrice: row.unit_price,
      isPlayerOwned: row.seller_id === player.accountId,
    })),
    wallet: walletOf(player),
    trades: openTrades(player),
  };
}

export function createListing(player: Adventurer, request: ListingRequest) {
  const { server, accountId } = player;
  const { itemId, quantity, unitPrice } = request;
  const goods = getAuctionGoods(itemId) ?? refuse('NOT_FOUND');
  if (unitPrice < goods.minAllowedPrice || unitPrice > goods.maxAllowedPrice)
    refuse('VALIDATION_FAILED', { field: 'unitPrice' });
  // Goods that are missing from the materials count as 0.
  if ((walletOf(player).materials[itemId] ?? 0) < quantity) refuse('ITEM_NOT_OWNED');
  const open = server.db.all(
    'SELECT 1 FROM world_listings WHERE seller_id = ? AND taker_id IS NULL',
    accountId,
  );
  // Only open listings count, so each sale or withdrawal makes room for another.
  if (open.length >= MOST_LISTINGS) refuse('PURCHASE_LIMIT', { limit: MOST_LISTINGS });
  const { id } = server.db.get<{ id: number }>(
    `INSERT INTO world_listings (seller_id, seller_name, item_id, quantity, unit_price)
     VALUES (?, ?, ?, ?, ?) RETURNING id`,
    ...[accountId, roleNamed(player, request.sellerName).name, itemId, quantity, unitPrice],
  )!;
  // The goods leave the seller at once, not when they are sold, so they cannot be offered twice.
  // Only cancelListing gives them back.
  addTrade(player, { stones: 0, itemId, quantity: -quantity });
  return { listingId: String(id), trades: openTrades(player) };
}

/** Repeating a purchase returns the same reply and does not charge again. */
export function buyListing(player: Adventurer, { listingId }: { listingId: string }) {
  const { server, accountId } = player;
  const listing = findListing(player, listingId);
  const { seller_id, item_id: itemId, quantity } = listing;
  // A listing is sold as a whole: 3 pieces at 20 stones cost 60.
  const grossPrice = listing.unit_price * quantity;
  if (seller_id === accountId) refuse('FORBIDDEN');
  // The seller was refused above, so a taker with this id can only be the same player in an
  // earlier purchase. That case skips the payment and goes straight to the reply.
  if (listing.taker_id !== accountId) {
    if (listing.taker_id !== null) refuse('PRODUCT_OFF_SHELF');
    const { stones } = walletOf(player);
    if (stones < grossPrice)
      refuse('INSUFFICIENT_BALANCE', {
        currency: { zh: '灵石', en: 'stones' },
        need: grossPrice,
        have: stones,
      });
    server.db.run('UPDATE world_listings SET taker_id = ? WHERE id = ?', accountId, listing.id);
    addTrade(player, { stones: -grossPrice, itemId, quantity });
    paySeller(player, listing, grossPrice);
  }
  return { grossPrice, trades: openTrades(player) };
}

export function cancelListing(player: Adventurer, { listingId }: { listingId: string }) {
  const listing = findListing(player, listingId);
  const { item_id: itemId, quantity } = listing;
  if (listing.seller_id !== player.accountId) refuse('FORBIDDEN');
  // After a withdrawal the seller is the taker, so repeating it passes both conditions without a
  // second trade, and the goods come back once.
  if (listing.taker_id === null) {
    player.server.db.run('UPDATE world_listings SET taker_id = seller_id WHERE id = ?', listing.id);
    addTrade(player, { stones: 0, itemId, quantity });
  } else if (listing.taker_id !== player.accountId) refuse('PRODUCT_OFF_SHELF');
  return { trades: openTrades(player) };
}

/**
 * The buyer has paid the gross price, and the seller gets it less the tax: of 100 stones with a
 * tax of 5, 95 arrive. The goods already left the seller when they were listed, so the quantity of
 * this trade is 0.
 */
function paySeller({ server }: Adventurer, listing: ListingRow, grossPrice: number): void {
  const { seller_id: accountId, seller_name, item_id: itemId, quantity: qty } = listing;
  const seller = { server, accountId };
  const tax = auctionTax(grossPrice);
  const net = grossPrice - tax;
  addTrade(seller, { stones: net, itemId, quantity: 0 });
  const { nameZh: zh, nameEn: en } = getAuctionGoods(itemId)!;
  const params = { item: { zh, en }, qty, tax, net };
  const { roleId } = roleNamed(seller, seller_name);
  sendMail(server, roleId, { category: 'system', topic: 'world.auction_sold', params });
}

/**
 * Also finds listings that are no longer open, so callers must check taker_id themselves.
 */
function findListing({ server }: Adventurer, listingId: string): ListingRow {
  return (
    server.db.get<ListingRow>('SELECT * FROM world_listings WHERE id = ?', listingId) ?? refuse('NOT_FOUND')
  );
}

/**
 * Without a saved character the wallet is empty. The materials are copied, so that changes to the
 * wallet do not reach the character.
 */
function walletOf(player: Adventurer): AuctionHouse['wallet'] {
  const { spiritStones = 0, materials = {} } = readCharacter(player) ?? {};
  return { stones: spiritStones, materials: { ...materials } };
}
