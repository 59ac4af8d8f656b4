import type { OrderReport } from '#battle/host/order-log';
import type { PlayTeam } from '#core/model/basics';
import type { RunePage } from '#core/model/runes';
import type { SeatRole } from '#core/model/systems';
import type { FogViewMode, HeroScore, SpectateStart } from '#shared/transport/battle-transport';
import type { DirectorStyle, HighlightMoment } from '#shared/view/spectate-records';

/** Everything a screen says about the battle that it starts: local, on the game server, or a replay. */
export interface BattleLaunchConfig {
  kind: 'local' | 'online' | 'replay';
  modeId: string;
  /** A difficulty tier, a realm or an old rank name. */
  aiTier?: string;

  /** When spectating, the hero that the camera starts on. */
  localHeroId?: string;
  localSkinId?: string;
  localLane?: SeatRole;
  /** Two summoner spell ids. */
  spells?: string[];
  runePage?: RunePage;
  /** Heroes of the other seats of the player's team. */
  allyHeroes?: string[];
  enemyHeroes?: string[];
  /** Of those heroes, seat by seat. */
  allyLanes?: SeatRole[];
  enemyLanes?: SeatRole[];
  /** Full line-ups of a showcase between bots. */
  blueSeats?: LaunchSeat[];
  redSeats?: LaunchSeat[];

  spectate?: boolean;
  spectateStart?: SpectateStart;
  initialFogView?: FogViewMode;
  initialDirectorStyle?: DirectorStyle;
  replayBytes?: Uint8Array;
  /** What was noted while the replay was recorded: the exporter offers these before they are played again. */
  replayHighlights?: HighlightMoment[];
  /** The final figures of the recorded match, which its frames do not contain. */
  replayScores?: readonly HeroScore[];
  /** Opens the highlight exporter when the first units are displayed. */
  openExporterOnLaunch?: boolean;

  blueTeamName?: string;
  redTeamName?: string;
  showcaseTierKey?: string;
  showcaseTitle?: string;
  showcaseBadge?: string;
  showcaseAvgMmr?: number | null;
  showcaseRoster?: ShowcaseRosterEntry[];

  wsUrl?: string;
  wsToken?: string;
  matchId?: string;
  /** Whether the result of an online match changes the player's rank. */
  isRanked?: boolean;
  /** Rejoins a match that is already running. */
  reconnect?: boolean;
  /** What the host had reported of a local match when its player was interrupted. It continues from there. */
  unfinished?: OrderReport[];
  /** Those of the match until then. */
  pastHighlights?: readonly HighlightMoment[];

  /** Additional start configuration set by tools and tests, such as a seed or a whole line-up. */
  hostWishes?: LocalCoreConfig;

  /** The account that began a match to which the player returns. */
  accountId?: string;
  /** New for every launch. */
  id?: number;
}

/** Whether the player fights bots himself, and not just for training. */
export function fightsBots({ kind, modeId, spectate }: BattleLaunchConfig): boolean {
  return kind === 'local' && !spectate && modeId !== 'training';
}

/** What a host needs to know of a bot's seat. */
export interface PlayedSeat {
  heroId: string;
  lane: SeatRole;
  /** A realm or a difficulty tier. */
  rankRealm: string;
  /** Takes precedence over the realm. */
  mmr?: number;
}

/** What a launch says of one seat of a showcase; a drawn spectator seat fits. */
export interface LaunchSeat extends PlayedSeat {
  /** Of the player whom the bot stands for. */
  name: string;
  team: PlayTeam;
  rankLabel: string;
  mmr: number;
}

export interface ShowcaseRosterEntry extends LaunchSeat {
  /** The hero's Chinese name. */
  heroName: string;
}

/** The start configuration of a local match. It is sent to the worker, so it must be plain data. */
export interface LocalCoreConfig {
  localPlayerId?: string;
  localTeam?: PlayTeam;
  /** The local seat is a bot too. */
  spectate?: boolean;
  /** How far a spectated match is shown behind the simulation, 0 to 60. */
  broadcastDelaySec?: number;
  initialFogView?: FogViewMode;
  /** Polls the local AI service for team directives. */
  enableMacroCoach?: boolean;

  modeId?: string;
  aiTier?: string;
  /** Of the enemy bots; the mode's own by default. */
  doomLevel?: number;
  /** Catalog heroes may be played. */
  allowDevVuzHeroes?: boolean;
  seed?: number;
  /** As in the launch. The reports belong to the match with this configuration's seed. */
  unfinished?: OrderReport[];

  localHeroId?: string;
  localSkinId?: string;
  localSpells?: string[];
  localRole?: SeatRole;
  localRunePage?: RunePage;
  playerName?: string;
  allyHeroes?: string[];
  enemyHeroes?: string[];
  /** Of those heroes, seat by seat; without them the host gives out the lanes. */
  allyLanes?: SeatRole[];
  enemyLanes?: SeatRole[];
  /** Seats of the local team and of the other one, whatever their colours are. */
  blueSeats?: PlayedSeat[];
  redSeats?: PlayedSeat[];

  enableCombatDebug?: boolean;
  /** The match stands still until the client has loaded. */
  waitForLoadReady?: boolean;

  /** Read by the transport only, which passes the rest on: try the worker before the page's own thread. */
  useWorker?: boolean;
  /** Read by the transport only: simulated round trip, 0 to 600 ms. */
  simulatedRttMs?: number;
}

/** Settings that the page adds to every local match. */
type LocalCoreSurroundings = Pick<
  LocalCoreConfig,
  'playerName' | 'useWorker' | 'enableCombatDebug' | 'simulatedRttMs'
>;

/** A showcase is shown this far behind, so that its commentary knows what is coming. */
const SHOWCASE_DELAY_SEC = 30;

/** The start configuration of a launch of kind "local". */
export function localCoreConfigOf(
  launch: BattleLaunchConfig,
  surroundings: LocalCoreSurroundings = {},
): LocalCoreConfig {
  const spectate = launch.spectate === true;
  const isShowcase = spectate && launch.blueSeats !== undefined && launch.redSeats !== undefined;
  return {
    ...surroundings,
    spectate,
    broadcastDelaySec: isShowcase ? SHOWCASE_DELAY_SEC : 0,
    enableMacroCoach: isShowcase,
    initialFogView: launch.initialFogView,
    modeId: launch.modeId,
    aiTier: launch.aiTier,
    localHeroId: launch.localHeroId,
    localSkinId: launch.localSkinId,
    localSpells: launch.spells,
    localRole: launch.localLane,
    localRunePage: launch.runePage,
    allyHeroes: launch.allyHeroes,
    enemyHeroes: launch.enemyHeroes,
    allyLanes: launch.allyLanes,
    enemyLanes: launch.enemyLanes,
    blueSeats: launch.blueSeats,
    redSeats: launch.redSeats,
    waitForLoadReady: true,
    ...launch.hostWishes,
    ...(launch.unfinished && { unfinished: launch.unfinished, seed: launch.unfinished[0]?.seed }),
  };
}

/** A start configuration with all defaults that do not depend on the environment. */
export type ResolvedLocalCoreConfig = LocalCoreConfig &
  Required<
    Pick<
      LocalCoreConfig,
      | 'localPlayerId'
      | 'localTeam'
      | 'spectate'
      | 'broadcastDelaySec'
      | 'initialFogView'
      | 'enableMacroCoach'
      | 'modeId'
      | 'aiTier'
      | 'allowDevVuzHeroes'
      | 'seed'
    >
  >;

export const TRAINING_SEED = 20261213;
const MAX_BROADCAST_DELAY_SEC = 60;
const MAX_SIMULATED_RTT_MS = 600;

/** `nowMs` is the current time, used as the seed if none is given; training always uses the same one. */
export function resolveLocalCoreConfig(config: LocalCoreConfig, nowMs: number): ResolvedLocalCoreConfig {
  const modeId = config.modeId ?? 'classic_5v5';
  const localTeam = config.localTeam === 'red' ? 'red' : 'blue';
  const spectate = config.spectate === true;
  return {
    ...config,
    localPlayerId: config.localPlayerId ?? 'local_player',
    localTeam,
    spectate,
    broadcastDelaySec: clampedNumber(config.broadcastDelaySec, MAX_BROADCAST_DELAY_SEC),
    // Players always get their own team's view.
    initialFogView: spectate ? (config.initialFogView ?? 'all') : localTeam,
    enableMacroCoach: config.enableMacroCoach === true,
    modeId,
    aiTier: config.aiTier ?? 'normal',
    allowDevVuzHeroes: config.allowDevVuzHeroes === true,
    seed: config.seed ?? (modeId === 'training' ? TRAINING_SEED : seedOfClock(nowMs)),
  };
}

/** The asked skin when it is one of this hero, else the hero's classic one. */
export function resolveSkinId(heroId: string, skinId: string | undefined): string {
  const trimmed = typeof skinId === 'string' ? skinId.trim() : '';
  return trimmed.startsWith(`${heroId}_`) ? trimmed : `${heroId}_classic`;
}

/** A list of seats is only used if it is complete. */
export function seatsForTeam(
  seats: readonly PlayedSeat[] | undefined,
  teamSize: number,
): readonly PlayedSeat[] | null {
  return Array.isArray(seats) && seats.length >= teamSize ? seats : null;
}

/** Whole milliseconds; 0 simulates nothing. */
export function resolveSimulatedRttMs(config: LocalCoreConfig): number {
  return Math.round(clampedNumber(config.simulatedRttMs, MAX_SIMULATED_RTT_MS));
}

function clampedNumber(value: unknown, max: number): number {
  if (typeof value !== 'number' || Number.isNaN(value)) return 0;
  return Math.min(Math.max(value, 0), max);
}

function seedOfClock(nowMs: number): number {
  // The remainder keeps the lower 31 bits. A bit mask would convert the time to a signed number first.
  return Math.floor(nowMs) % 0x80000000;
}
