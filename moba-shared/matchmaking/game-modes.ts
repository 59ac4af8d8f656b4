/*
 * Keeps the table of playable modes and answers which mode an id means and whether it is open at a
 * given time. The rows are assembled once, at load, from shared pieces for map, bot filling and
 * pace, and are then indexed by id. Lobby code gets from a queue to its battle through a row's
 * `mapMode` and `ruleset`, and the spell rules look up what the row bans. The bot and room options
 * at the end are a separate table, joined from values that code uses and values that only
 * describe.
 */
import type { BotTierId } from '#core/bots/difficulty/tier-profiles';
import { getModeRules } from '#core/map/mode-rules';
import { describedTable } from '#core/model/described-table';
import { MATCHMAKING_CONFIG } from '#shared/matchmaking/matchmaking-config';

/**
 * In `modeIdFromMatchInfo`, only 'urf', 'clone', 'doom' and 'royale' decide the battle mode by
 * themselves. For the others the map decides, which is why ARAM can have the ruleset 'match'.
 */
export type Ruleset =
  'bot' | 'match' | 'ranked' | 'urf' | 'clone' | 'doom' | 'royale' | 'custom' | 'training' | 'tutorial';
/**
 * A new format also needs an entry in `MODE_OF_MAP` of `match-modes`, which is checked against
 * this type and doesn't compile without it.
 */
export type TeamFormat = '1v1' | '3v3' | '5v5' | '10v10' | 'aram' | 'royale';
export type DraftKind = 'blind' | 'ranked' | 'clone_vote' | 'aram_random' | 'none';

/** A mode for which players can queue. Its id is sent as `modeId` over the lobby socket. */
export interface GameModeDef {
  /**
   * Key in `GAME_MODES`, and the id by which summoner spells name modes in `bannedModes` and
   * `onlyModes`. Renaming it here alone breaks both.
   */
  readonly id: string;
  readonly name: string;
  readonly ruleset: Ruleset;
  /**
   * Not unique, even together with `ruleset`: both royale modes have the same pair, so a battle
   * can't be traced back to one of them.
   */
  readonly mapMode: TeamFormat;
  readonly mapId: 'classic_1v1' | 'classic_3v3' | 'classic_5v5' | 'classic_10v10' | 'aram' | 'royale';
  readonly queue: 'none' | 'normal' | 'ranked';
  readonly draft: DraftKind;
  readonly teamSize: number;
  /**
   * Number of teams in a match, each of `teamSize` players: 16 × 1 = 16 in the solo royale, 6 × 3
   * = 18 in the trio.
   */
  readonly teams: number;
  /**
   * Independent of `teamSize`: a party fills at most half a team in 10v10, while a custom room
   * takes 10 players, enough for both teams of five.
   */
  readonly partyMax: number;
  /** Required account level. */
  readonly minLevel: number;
  /** Minimum number of owned heroes. */
  readonly minHeroes?: number;
  /** Can be played on the device, without servers. */
  readonly offlineSupported?: boolean;
  /** Free positions are filled with bots after this waiting time. */
  readonly aiFill?: boolean;
  readonly aiFillAfterSec?: number;
  readonly goldMult?: number;
  readonly xpMult?: number;
  /**
   * The spell catalog must name this mode in `bannedModes` of the same spells. `isSpellAllowedIn`
   * accepts a ban from either side, but a test demands that both agree.
   */
  readonly bannedSpells?: readonly string[];
  /** Summoner spells only available in this mode. */
  readonly extraSpells?: readonly string[];
  /**
   * With exactly one entry, `botTierIn` ignores the player's choice: doom_5v5 always gets 'doom'
   * on the device. With several or none, the choice stands.
   */
  readonly difficulties?: readonly BotTierId[];
  /** Whether players are assigned to lanes. */
  readonly lanes?: boolean;
  /** Shown, but not available. */
  readonly disabled?: boolean;
  /** Always played on the device. */
  readonly local?: boolean;
  readonly doomTiers?: readonly number[];
  /** Weekdays on which the mode is available; Sunday is 0. */
  readonly schedule?: readonly number[];
}

/**
 * Fixed at UTC+8, without daylight saving time.
 */
const SERVER_UTC_OFFSET_MS = 8 * 3_600_000;
/**
 * Shared by the bot modes, custom rooms and the exported options. Each tier has a row in both
 * `aiTierMeta` tables below.
 */
const AI_TIERS: readonly BotTierId[] = ['novice', 'normal', 'hard', 'nightmare', 'doom'];

/**
 * `as const` keeps `mapMode` and `mapId` as literal types; widened to strings, they wouldn't fit
 * `GameModeDef` when spread into a row.
 */
const CLASSIC_1V1 = { mapMode: '1v1', mapId: 'classic_1v1', teamSize: 1, teams: 2 } as const;
const CLASSIC_3V3 = { mapMode: '3v3', mapId: 'classic_3v3', teamSize: 3, teams: 2 } as const;
const CLASSIC_5V5 = { mapMode: '5v5', mapId: 'classic_5v5', teamSize: 5, teams: 2 } as const;
const CLASSIC_10V10 = { mapMode: '10v10', mapId: 'classic_10v10', teamSize: 10, teams: 2 } as const;
/**
 * The time is copied from the matchmaking settings at load, so queues filled with bots share one
 * value, which is changed there.
 */
const BOT_FILL = { aiFill: true, aiFillAfterSec: MATCHMAKING_CONFIG.aiFillAfterSec };
const NO_SMITE_OR_TELEPORT = { bannedSpells: ['s_smite', 's_tp'] };
/** Only describes the mode: matches take both factors from `map/mode-rules`. */
const pace = (factor: number) => ({ goldMult: factor, xpMult: factor });

/**
 * The order matters: `deviceModeOf` takes the first row that fits, so royale_solo must stay before
 * royale_trio to be the one found for 'royale'. Within a row, later properties win, so a spread
 * must come before whatever replaces part of it: training first takes the 5v5 map with its
 * `teamSize` of 5, then sets 1.
 */
const MODES: readonly GameModeDef[] = [
  {
    id: 'bot_1v1',
    name: '人机对决 1v1',
    ruleset: 'bot',
    ...CLASSIC_1V1,
    queue: 'none',
    draft: 'blind',
    partyMax: 1,
    minLevel: 1,
    offlineSupported: true,
    ...pace(1),
    ...NO_SMITE_OR_TELEPORT,
    difficulties: AI_TIERS,
  },
  {
    id: 'bot_3v3',
    name: '人机对战 3v3',
    ruleset: 'bot',
    ...CLASSIC_3V3,
    queue: 'none',
    draft: 'blind',
    partyMax: 3,
    minLevel: 1,
    offlineSupported: true,
    ...pace(1.25),
    difficulties: AI_TIERS,
  },
  {
    id: 'bot_5v5',
    name: '人机对战 5v5',
    ruleset: 'bot',
    ...CLASSIC_5V5,
    queue: 'none',
    draft: 'blind',
    partyMax: 5,
    minLevel: 1,
    offlineSupported: true,
    ...pace(1),
    difficulties: AI_TIERS,
  },
  {
    id: 'bot_10v10',
    name: '人机混战 10v10',
    ruleset: 'bot',
    ...CLASSIC_10V10,
    queue: 'none',
    draft: 'blind',
    partyMax: 5,
    minLevel: 1,
    offlineSupported: true,
    ...pace(1.4),
    difficulties: AI_TIERS,
  },
  {
    id: 'match_1v1',
    name: '决斗匹配 1v1',
    ruleset: 'match',
    ...CLASSIC_1V1,
    queue: 'normal',
    draft: 'blind',
    partyMax: 1,
    minLevel: 1,
    ...BOT_FILL,
    ...pace(1),
    ...NO_SMITE_OR_TELEPORT,
  },
  {
    id: 'match_3v3',
    name: '三仙匹配 3v3',
    ruleset: 'match',
    ...CLASSIC_3V3,
    queue: 'normal',
    draft: 'blind',
    partyMax: 3,
    minLevel: 1,
    ...BOT_FILL,
    ...pace(1.25),
  },
  {
    id: 'match_5v5',
    name: '曜岚匹配 5v5',
    ruleset: 'match',
    ...CLASSIC_5V5,
    queue: 'normal',
    draft: 'blind',
    partyMax: 5,
    minLevel: 1,
    ...BOT_FILL,
    ...pace(1),
  },
  {
    id: 'match_10v10',
    name: '仙魔混战 10v10',
    ruleset: 'match',
    ...CLASSIC_10V10,
    queue: 'normal',
    draft: 'blind',
    partyMax: 5,
    minLevel: 6,
    ...BOT_FILL,
    ...pace(1.4),
  },
  {
    id: 'ranked_1v1',
    name: '问道决斗排位 1v1',
    ruleset: 'ranked',
    ...CLASSIC_1V1,
    queue: 'ranked',
    draft: 'ranked',
    partyMax: 1,
    minLevel: 15,
    minHeroes: 1,
    ...BOT_FILL,
    ...pace(1),
    ...NO_SMITE_OR_TELEPORT,
  },
  {
    id: 'ranked_3v3',
    name: '问道排位 3v3',
    ruleset: 'ranked',
    ...CLASSIC_3V3,
    queue: 'ranked',
    draft: 'ranked',
    partyMax: 3,
    minLevel: 15,
    minHeroes: 1,
    ...BOT_FILL,
    ...pace(1.25),
  },
  {
    id: 'ranked_5v5',
    name: '问道排位 5v5',
    ruleset: 'ranked',
    ...CLASSIC_5V5,
    queue: 'ranked',
    draft: 'ranked',
    partyMax: 5,
    minLevel: 15,
    minHeroes: 1,
    ...BOT_FILL,
    lanes: true,
    ...pace(1),
  },
  {
    id: 'ranked_10v10',
    name: '问道大阵排位 10v10',
    ruleset: 'ranked',
    ...CLASSIC_10V10,
    queue: 'ranked',
    draft: 'ranked',
    partyMax: 5,
    minLevel: 15,
    minHeroes: 1,
    disabled: true,
    ...BOT_FILL,
    ...pace(1.4),
  },
  {
    id: 'urf_5v5',
    name: '无限仙力 URF',
    ruleset: 'urf',
    ...CLASSIC_5V5,
    queue: 'normal',
    draft: 'blind',
    partyMax: 5,
    minLevel: 6,
    ...BOT_FILL,
    offlineSupported: true,
    ...pace(1.5),
  },
  {
    id: 'clone_5v5',
    name: '克隆大作战',
    ruleset: 'clone',
    ...CLASSIC_5V5,
    queue: 'normal',
    draft: 'clone_vote',
    partyMax: 5,
    minLevel: 6,
    ...BOT_FILL,
    offlineSupported: true,
    ...pace(1.15),
  },
  {
    id: 'doom_5v5',
    name: '末日天劫',
    ruleset: 'doom',
    ...CLASSIC_5V5,
    queue: 'none',
    draft: 'blind',
    partyMax: 5,
    minLevel: 6,
    offlineSupported: true,
    ...pace(1.15),
    difficulties: ['doom'],
    doomTiers: [1, 3, 9],
    schedule: [5, 6, 0],
  },
  {
    id: 'aram_5v5',
    name: '极地仙桥 ARAM',
    ruleset: 'match',
    mapMode: 'aram',
    mapId: 'aram',
    teamSize: 5,
    teams: 2,
    queue: 'normal',
    draft: 'aram_random',
    partyMax: 5,
    minLevel: 1,
    ...BOT_FILL,
    offlineSupported: true,
    goldMult: 1.3,
    xpMult: 1.35,
    ...NO_SMITE_OR_TELEPORT,
    extraSpells: ['s_snowball'],
  },
  {
    id: 'royale_solo',
    name: '仙途大逃杀（单人）',
    ruleset: 'royale',
    mapMode: 'royale',
    mapId: 'royale',
    teamSize: 1,
    teams: 16,
    queue: 'normal',
    draft: 'blind',
    partyMax: 1,
    minLevel: 6,
    ...BOT_FILL,
    offlineSupported: true,
    ...pace(1),
    bannedSpells: ['s_tp'],
  },
  {
    id: 'royale_trio',
    name: '仙途大逃杀（三人）',
    ruleset: 'royale',
    mapMode: 'royale',
    mapId: 'royale',
    teamSize: 3,
    teams: 6,
    queue: 'normal',
    draft: 'blind',
    partyMax: 3,
    minLevel: 6,
    ...BOT_FILL,
    offlineSupported: true,
    ...pace(1),
    bannedSpells: ['s_tp'],
  },
  {
    id: 'custom',
    name: '自定义房间',
    ruleset: 'custom',
    ...CLASSIC_5V5,
    queue: 'none',
    draft: 'blind',
    partyMax: 10,
    minLevel: 1,
    offlineSupported: false,
    difficulties: AI_TIERS,
  },
  {
    id: 'training',
    name: '演武训练营',
    ruleset: 'training',
    ...CLASSIC_5V5,
    teamSize: 1,
    queue: 'none',
    draft: 'none',
    partyMax: 1,
    minLevel: 1,
    local: true,
    offlineSupported: true,
  },
  {
    id: 'tutorial',
    name: '初入曜岚引导',
    ruleset: 'tutorial',
    ...CLASSIC_1V1,
    queue: 'none',
    draft: 'none',
    partyMax: 1,
    minLevel: 1,
    local: true,
    offlineSupported: true,
  },
];

/**
 * Keeps the order of the rows. Ids must be unique, because a second row with the same id would
 * silently replace the first.
 */
export const GAME_MODES: ReadonlyMap<string, GameModeDef> = new Map(MODES.map((mode) => [mode.id, mode]));

/**
 * Undefined for unknown ids, including those of battle modes. `isSpellAllowedIn` relies on this:
 * 'urf' isn't found here, so it goes on to the queue 'urf_5v5'. Disabled and currently closed
 * modes are returned like others, so callers must check `disabled` and `isOpenAt` themselves.
 */
export function getGameMode(id: string): GameModeDef | undefined {
  return GAME_MODES.get(id);
}

/** Modes open and close at midnight of the server's time zone. */
export function isOpenAt({ schedule }: GameModeDef, now: number): boolean {
  // Shifting the time first makes the UTC weekday that of the server. Thursday 16:00 UTC becomes
  // Friday 00:00, day 5, so a schedule of [5, 6, 0] opens then and closes on Sunday at 16:00 UTC.
  // Without a schedule a mode is always open; with an empty one it never is.
  return schedule?.includes(new Date(now + SERVER_UTC_OFFSET_MS).getUTCDay()) ?? true;
}

/** The settings that servers and screens use: bots by player rating, and the options of custom rooms. */
const options = {
  aiTiers: AI_TIERS,
  /** From the weakest to the strongest; `mmrMax` is the highest rating of players who get these bots. */
  aiTierMeta: {
    novice: { id: 'novice', mmrMax: 1049 },
    normal: { id: 'normal', mmrMax: 1299 },
    hard: { id: 'hard', mmrMax: 1649 },
    nightmare: { id: 'nightmare', mmrMax: 2099 },
    doom: { id: 'doom', mmrMax: 5000 },
  },
  custom: {
    mapModes: ['1v1', '3v3', '5v5', '10v10', 'aram', 'royale'],
    rulesets: ['match', 'ranked', 'urf', 'clone', 'doom', 'doom_bots', 'royale'],
    codeDigits: 6,
    idleCloseSec: 1800,
  },
} as const;

/**
 * Descriptions only: changing a value here changes nothing. How well bots play is decided by their difficulty profiles.
 */
const description = {
  aiTierMeta: {
    novice: { name: '入门', reactionMs: [350, 500], lastHitRate: [0.25, 0.35], decisionHz: 2, mmrMin: 0 },
    normal: { name: '普通', reactionMs: [200, 300], lastHitRate: [0.55, 0.65], decisionHz: 5, mmrMin: 1050 },
    hard: { name: '困难', reactionMs: [120, 180], lastHitRate: [0.75, 0.85], decisionHz: 8, mmrMin: 1300 },
    nightmare: {
      name: '噩梦',
      reactionMs: [60, 100],
      lastHitRate: [0.88, 0.94],
      decisionHz: 10,
      mmrMin: 1650,
    },
    doom: { name: '末日', reactionMs: [40, 80], lastHitRate: [0.92, 0.96], decisionHz: 10, mmrMin: 2100 },
  },
  custom: {
    draftTypes: ['blind', 'ranked', 'clone_vote', 'aram_random'],
    maxSpectators: 6,
    spectateDelayOptionsSec: [0, 30, 180],
    pauseAllowed: true,
    pauseMaxPerTeam: 3,
    pauseMaxSec: 120,
  },
  training: { goldFloor: getModeRules('training').startingGold, dummyMax: 6, dummyHp: 5000 },
};

/**
 * The rating bounds of a bot tier come from both tables: `mmrMax` from the options, `mmrMin` from
 * the description. They meet without gaps, such as 1049 and 1050 between novice and normal, but
 * nothing derives one from the other. Whoever moves an `mmrMax` must also move the next tier's
 * `mmrMin`.
 */
export const GAME_MODE_OPTIONS = describedTable(options, description);
