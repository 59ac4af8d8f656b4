/*
 * Describes what can be traded at auction and supplies the first listings. Names and price limits
 * come from the economy catalog, looked up by item id among the materials first and then among the
 * recipes. A listing is such a description plus seller, quantity and price.
 */
import {
  auctionTaxRate,
  isMaterialId,
  worldMaterials,
  worldRecipesById,
} from '#adventure/world/catalog/economy';

/** Goods that can be traded, with their minimum and maximum price. */
export interface AuctionGoods {
  itemType: 'material' | 'crafted';
  itemId: string;
  nameZh: string;
  nameEn: string;
  minAllowedPrice: number;
  maxAllowedPrice: number;
}

export interface AuctionListing extends AuctionGoods {
  id: string;
  sellerName: string;
  quantity: number;
  unitPrice: number;
  isPlayerOwned: boolean;
}

/** How many goods a player can offer on a server at the same time. */
export const MOST_LISTINGS = 20;

/**
 * Each item id has to exist in the catalog. With an unknown one, the listing would silently lack
 * its names and price limits.
 */
const SEED_LISTINGS = [
  { sellerName: '白芷丹师', itemId: 'spirit_herb', quantity: 3, unitPrice: 24 },
  { sellerName: '青玄剑修', itemId: 'star_iron', quantity: 2, unitPrice: 68 },
  { sellerName: '昆仑散仙', itemId: 'demon_core', quantity: 2, unitPrice: 55 },
  { sellerName: '蜀山百宝阁', itemId: 'qi_elixir', quantity: 1, unitPrice: 75 },
];

export function createSeedAuctionListings(): AuctionListing[] {
  return SEED_LISTINGS.map((seed, index) => ({
    id: `auc_seed_${index + 1}`,
    ...seed,
    ...getAuctionGoods(seed.itemId)!,
    isPlayerOwned: false,
  }));
}

export function getAuctionGoods(itemId: string): AuctionGoods | undefined {
  if (isMaterialId(itemId)) {
    const { nameZh, nameEn, minPrice, maxPrice } = worldMaterials[itemId];
    return {
      itemType: 'material',
      itemId,
      nameZh,
      nameEn,
      minAllowedPrice: minPrice,
      maxAllowedPrice: maxPrice,
    };
  }
  const recipe = worldRecipesById.get(itemId);
  // Undefined means that the item can't be traded, as it is neither a material nor made by a
  // recipe.
  if (!recipe) return undefined;
  const { nameZh, nameEn, minAuctionPrice, maxAuctionPrice } = recipe;
  return {
    itemType: 'crafted',
    itemId,
    nameZh,
    nameEn,
    minAllowedPrice: minAuctionPrice,
    maxAllowedPrice: maxAuctionPrice,
  };
}

/** The tax is deducted from the total, not added to it. */
export function auctionTax(total: number): number {
  // Rounded to whole numbers, but at least 1, even for a total of 0.
  return Math.max(1, Math.round(total * auctionTaxRate));
}
