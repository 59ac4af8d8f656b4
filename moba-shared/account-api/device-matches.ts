import type { RunePage } from '#core/model/runes';
import type { SeatRole } from '#core/model/systems';

/**
 * The starting conditions of a match against bots. Together with the player's orders they determine the
 * whole match.
 */
export interface DeviceMatchSetup {
  modeId: string;
  seed: number;
  /** For all bots of both teams. */
  aiTier: string;
  localHeroId?: string;
  localRole?: SeatRole;
  localSpells?: string[];
  localRunePage?: RunePage;
  allyHeroes?: string[];
  enemyHeroes?: string[];
  allyLanes?: SeatRole[];
  enemyLanes?: SeatRole[];
}

/** A finished match as reported by its host, with everything needed to replay it. */
export interface PlayedMatch {
  setup: DeviceMatchSetup;
  /** The log of the player's orders. */
  orders: Uint8Array;
  /** Length of the match, and the hash of its final state. */
  ticks: number;
  stateHash: string;
}

/** The same data as sent to the server: the log is compressed and encoded as base64. */
export interface DeviceMatch extends Omit<PlayedMatch, 'orders'> {
  orders: string;
}

export const DEVICE_MATCH_LIMITS = {
  /** Number of unconfirmed matches that a device stores for each account; beyond that, the oldest is dropped. */
  kept: 20,
  /** The same for the length of all together, because browsers store about 5 million characters. */
  keptLength: 3_000_000,
  ticks: 2 * 60 * 60 * 30,
  /** Limits for `orders`, encoded and decompressed. */
  textLength: 2_000_000,
  logBytes: 8_000_000,
};
