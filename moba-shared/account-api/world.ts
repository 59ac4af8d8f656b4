import { get, post } from './operation';

/** The open world as it was saved. Only the adventure's rules read what is in it. */
type StoredWorld = Record<string, unknown>;

export interface WorldRewardClaim {
  kind: 'quest' | 'bounty' | 'chest' | 'coop';
  id: string;
  expectedRevision: number;
  heroId: string;
  day?: string;
}

export interface WorldRewardReceipt {
  claimKey: string;
  heroId: string;
  revision: number;
  /** Of a realm's reward. */
  stones: number;
  day: string;
}

export interface WorldActivityRecord {
  kind: string;
  heroId: string;
  score: number;
  rank: string;
  playerName: string;
}

export interface WorldListing {
  id: string;
  sellerName: string;
  itemType: 'material' | 'crafted';
  itemId: string;
  nameZh: string;
  nameEn: string;
  quantity: number;
  unitPrice: number;
  minAllowedPrice: number;
  maxAllowedPrice: number;
  isPlayerOwned: boolean;
}

/** What a deal changed in the player's belongings. It counts once, whoever hears of it and how often. */
export interface WorldTrade {
  claimKey: string;
  /** Below 0 when they were spent; so with the goods. */
  stones: number;
  itemId: string;
  quantity: number;
}

/** The deals that the stored world doesn't know yet: the running world takes them over, and then saves. */
export interface OpenTrades {
  trades: WorldTrade[];
}

export interface AuctionHouse extends OpenTrades {
  listings: WorldListing[];
  /** The stored belongings, with all deals in them. */
  wallet: { stones: number; materials: Record<string, number> };
}

export interface ListingRequest {
  sellerName: string;
  itemType: 'material';
  itemId: string;
  quantity: number;
  unitPrice: number;
}

export const WORLD_OPERATIONS = {
  /** With the `revision` of the roster, which counts the writes of both. */
  worldCharacter: get('/world/character').answers<{ character: StoredWorld | null }>(),
  /** The same write again is answered again. What was sold meanwhile comes with the answer. */
  worldSave: post('/world/save', (data: object, expectedRevision: number) => ({
    data,
    expectedRevision,
  })).answers<OpenTrades & { revision: number; character: { dailyKey: string } }>(),
  worldReward: post('/world/reward', (claim: WorldRewardClaim) => claim).answers<WorldRewardReceipt>(),
  worldRecordActivity: post('/world/activity/record', (record: WorldActivityRecord) => record).answers(),
  worldAuctions: get('/world/auction').answers<AuctionHouse>(),
  worldBuyAuction: post('/world/auction/buy', (listingId: string) => ({ listingId })).answers<
    OpenTrades & { grossPrice: number }
  >(),
  worldCreateAuction: post('/world/auction/create', (request: ListingRequest) => request).answers<
    OpenTrades & { listingId: string }
  >(),
  worldCancelAuction: post('/world/auction/cancel', (listingId: string) => ({
    listingId,
  })).answers<OpenTrades>(),
};
