import type { FogMemoryEntry } from '#core/bots/awareness/fog-memory';
import type { BotRealmId } from '#core/bots/difficulty/realm-profiles';
import type { DifficultySource, ResolvedBotDifficulty } from '#core/bots/difficulty/seat-difficulty';
import type { BotTierId } from '#core/bots/difficulty/tier-profiles';
import type { BotIntent } from '#core/bots/policy/bot-intents';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { SeatController, SeatRole } from '#core/model/systems';

/**
 * A hero's place in the match: who plays it, how well, and what the bot that plays it is about. People have seats,
 * too, so that a bot can take over. Times are match seconds; -99 stands for "never".
 */
export interface BotSeat {
  readonly playerId: string;
  readonly unitId: number;
  readonly team: PlayTeam;
  /** Spreads the seats over the ticks. */
  readonly seatIndex: number;
  readonly role: SeatRole;
  controller: SeatController;

  // Difficulty.
  tier: BotTierId;
  rankRealm?: BotRealmId;
  difficultySource?: DifficultySource;
  displayMmr?: number;
  decisionMmr?: number;
  mmr?: number;
  doomLevel: number;
  doomBuffEnabled: boolean;
  /** Settled once; its `params` is the profile that the seat plays with. */
  resolvedDifficulty?: ResolvedBotDifficulty;

  // The person whose seat it is.
  disconnectedAt: number | null;
  lastGameplayInputAt: number;
  takeoverStartedAt: number | null;
  totalTakeoverSec: number;
  /** The host decides who plays; the agent leaves the seat alone. */
  externalTakeoverManagement?: boolean;
  configuringDoctrine?: boolean;

  // Pacing of single routines.
  lastMoveGoal: Vec2 | null;
  lastMoveAt: number;
  lastWardAt: number;
  lastShopAt: number;
  lastDodgeAt: number;

  // What the bot is about.
  /** Counts the seat's slots, also those on which it does not decide. */
  decisionCounter: number;
  currentIntent: BotIntent;
  /** A new intent should rather wait until then. */
  intentLockedUntil: number;
  retreating: boolean;
  recallReposition: RecallReposition | null;
  jungleRouteIdx: number;
  readonly combo: ComboState;

  // What it knows of its enemies, by unit id.
  readonly fogMemory: Map<number, FogMemoryEntry>;
  readonly enemyFirstSeenAt: Map<number, number>;
  readonly enemyLastSeenAt: Map<number, number>;
  /** When it first saw each missile or area. */
  readonly threatSeenAt: WeakMap<object, number>;
  /** How dangerous each opponent has proved, for its judgement of trades. */
  readonly matchupDangerBias: Map<number, number>;
  lastTrackedDeaths: number;
  lastTrackedKills: number;

  /** The record that its routines get; made on the first turn and brought up to date on every other. */
  context?: BotActionContext;
}

/** A walk to a safer place, to recall there. */
export interface RecallReposition extends Vec2 {
  reason: 'planned' | 'retreat' | 'base_defense';
  /** Neither enemies nor damage call it off. */
  isEmergency: boolean;
  expiresAt: number;
}

/** A combo of several turns. */
export interface ComboState {
  /** Null while none runs. */
  activeKey: string | null;
  step: number;
  targetId: number | null;
  startedAt: number;
  expiresAt: number;
}

export function clearCombo(combo: ComboState): void {
  combo.activeKey = null;
  combo.step = 0;
  combo.targetId = null;
}
