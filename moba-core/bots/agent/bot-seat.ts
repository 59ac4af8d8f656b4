import type { FogMemoryEntry } from '#core/bots/awareness/enemies/fog-memory';
import type { BotRealmId } from '#core/bots/difficulty/realm-profiles';
import type { DifficultySource, ResolvedBotDifficulty } from '#core/bots/difficulty/seat-difficulty';
import type { BotTierId } from '#core/bots/difficulty/tier-profiles';
import type { FollowedCalls, TeamSignal } from '#core/bots/people/pings';
import type { BotIntent } from '#core/bots/policy/bot-intents';
import type { BotActionContext } from '#core/bots/turn/bot-contexts';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import type { SeatController, SeatRole } from '#core/model/systems';

/**
 * "exhausted": injured, but without an enemy near. "going_home": to recall out of sight. "blocked": enemy
 * turrets stand on every way to its goal.
 */
export type RetreatReason =
  'injured' | 'exhausted' | 'overrun' | 'fought_by_boss' | 'escape_flash' | 'going_home' | 'blocked';

/**
 * A hero's place in the match: who controls it, the bot's difficulty and its current state. Human players
 * have seats, too, so that a bot can take over. Times are match seconds; -99 stands for "never".
 */
export interface BotSeat {
  readonly playerId: string;
  readonly unitId: number;
  readonly team: PlayTeam;
  /** Determines the ticks on which the seat decides. */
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
  /** Determined once; `params` is the profile that the bot uses. */
  resolvedDifficulty?: ResolvedBotDifficulty;

  // State of the human player who owns the seat.
  disconnectedAt: number | null;
  lastGameplayInputAt: number;
  takeoverStartedAt: number | null;
  totalTakeoverSec: number;
  /** If set, the host decides when a bot takes over. */
  externalTakeoverManagement?: boolean;
  configuringDoctrine?: boolean;

  // Limits how often certain routines run.
  followedCalls: Record<TeamSignal['pingType'], FollowedCalls>;
  lastMoveGoal: Vec2 | null;
  lastMoveAt: number;
  lastWardAt: number;
  lastShopAt: number;
  lastDodgeAt: number;

  // The bot's current intent.
  /** Number of possible decision times so far, including skipped ones. */
  decisionCounter: number;
  currentIntent: BotIntent;
  /** Until then, the bot prefers to keep its current intent. */
  intentLockedUntil: number;
  retreating: boolean;
  /** Why it began to retreat. */
  retreatReason: RetreatReason | undefined;
  recallReposition: RecallReposition | null;
  jungleRouteIdx: number;
  readonly combo: ComboState;

  // What it knows about enemies, by unit id.
  readonly fogMemory: Map<number, FogMemoryEntry>;
  readonly enemyFirstSeenAt: Map<number, number>;
  readonly enemyLastSeenAt: Map<number, number>;
  /** When it first noticed each missile or area. */
  readonly threatSeenAt: WeakMap<object, number>;
  /** How dangerous each opponent has been so far; used to judge fights. */
  readonly matchupDangerBias: Map<number, number>;
  lastTrackedDeaths: number;
  lastTrackedKills: number;

  /** The context passed to its routines; created on the first turn and then updated. */
  context?: BotActionContext;
}

/** A walk to a safer position in order to recall there. */
export interface RecallReposition extends Vec2 {
  reason: 'planned' | 'retreat' | 'base_defense';
  /** Whether it continues despite enemies and damage. */
  isEmergency: boolean;
  expiresAt: number;
}

/** A skill combo that takes several turns. */
export interface ComboState {
  /** Null if no combo is active. */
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
