import { bulky, get, post, repeatable, settledOnce } from './operation';
import { MAX_SAVE_KILOBYTES } from './stages';

/** The open world as saved. Only the adventure rules interpret its content. */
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
  /** Amount in a realm's reward. */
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

/**
 * A change of the player's belongings by a trade. Must be applied exactly once, even if it is reported
 * several times.
 */
export interface WorldTrade {
  claimKey: string;
  /** Negative when spent; likewise for goods. */
  stones: number;
  itemId: string;
  quantity: number;
}

export interface SaveOrigin {
  /** The visit and the save's place in it. A later save of the same visit replaces an earlier one without a reply. */
  mark?: string;
  /** For a save that its device could not send in time. Trials that have been won since then do not outdate it. */
  late?: {
    /** From older versions: the mark of an earlier save without a reply, on which it may be based. */
    afterMark?: string;
  };
}

/** Trades that are not yet included in the stored world. The running world applies them and then saves. */
export interface OpenTrades {
  trades: WorldTrade[];
}

export interface AuctionHouse extends OpenTrades {
  listings: WorldListing[];
  /** The stored belongings, including all trades. */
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
  /** Includes the roster's `revision`, which counts changes to both. */
  worldCharacter: get('/world/character').answers<{ character: StoredWorld | null }>(),
  /**
   * Repeating the same save returns the same reply. The reply also contains everything sold in the
   * meantime. After a late save, the world must be read again, because others may have gone on from there.
   */
  worldSave: bulky(
    MAX_SAVE_KILOBYTES,
    repeatable(
      post('/world/save', (data: object, expectedRevision: number, origin: SaveOrigin = {}) => ({
        data,
        expectedRevision,
        ...origin,
      })).answers<OpenTrades & { revision: number; character: { dailyKey: string } }>(),
    ),
  ),
  worldReward: post('/world/reward', (claim: WorldRewardClaim) => claim).answers<WorldRewardReceipt>(),
  worldRecordActivity: post('/world/activity/record', (record: WorldActivityRecord) => record).answers(),
  worldAuctions: get('/world/auction').answers<AuctionHouse>(),
  /** The reply may be a repeated one, whose trades are saved already. So take them from `worldAuctions`. */
  worldBuyAuction: settledOnce(
    post('/world/auction/buy', (listingId: string) => ({ listingId })).answers<
      OpenTrades & { grossPrice: number }
    >(),
  ),
  worldCreateAuction: settledOnce(
    post('/world/auction/create', (request: ListingRequest) => request).answers<
      OpenTrades & { listingId: string }
    >(),
  ),
  worldCancelAuction: repeatable(
    post('/world/auction/cancel', (listingId: string) => ({ listingId })).answers<OpenTrades>(),
  ),
};
