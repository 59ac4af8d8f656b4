import type { RunePage } from '#core/model/runes';
import type { SeatRole } from '#core/model/systems';

/** What a match against bots begins with. Its seed, seats and the player's orders decide all that follows. */
export interface DeviceMatchSetup {
  modeId: string;
  seed: number;
  /** Of all bots, on both sides. */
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

/** A match that was played to its end, as its host tells it: enough to play it again. */
export interface PlayedMatch {
  setup: DeviceMatchSetup;
  /** The log of the player's orders. */
  orders: Uint8Array;
  /** How long it took, and the state in which it ended. */
  ticks: number;
  stateHash: string;
}

/** The same as it travels: the log is deflated, in base64. */
export interface DeviceMatch extends Omit<PlayedMatch, 'orders'> {
  orders: string;
}

export const DEVICE_MATCH_LIMITS = {
  /** A device keeps so many until they are confirmed; the oldest makes room. */
  kept: 5,
  ticks: 60 * 60 * 30,
  /** Of `orders`, as text and unpacked. */
  textLength: 1_000_000,
  logBytes: 4_000_000,
};
