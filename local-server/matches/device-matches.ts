import { createHash } from 'node:crypto';
import * as v from 'valibot';
import { isBotRealmId } from '#core/bots/difficulty/realm-profiles';
import { isBotTierId } from '#core/bots/difficulty/tier-profiles';
import { validateRunePage } from '#core/content/runes/rune-validation';
import { TICKS_PER_SECOND } from '#core/model/basics';
import type { RunePage } from '#core/model/runes';
import { DEVICE_MATCH_LIMITS, type DeviceMatch } from '#shared/account-api/device-matches';
import type { MatchDetail } from '#shared/account-api/matches';
import { LANE_ROLE_IDS } from '#shared/lanes/lane-roles';
import { deviceModeOf } from '#shared/lobby/match-modes';
import { checkerOf } from '../checks/checker';
import { refuse } from '../frame/refusal';
import { HERO_ID, ID, list, SPELL_PAIR, text, wholeNumber } from '../frame/shapes';
import type { Call } from '../frame/subject';
import { ownRole } from '../roles/roles';
import { readBalances } from '../wallet/holdings';
import { findMatch, readMatchDetail } from './history';
import { settleMatch } from './settlement';

/*
 * Matches against bots run on the player's device. The server replays them and pays for the actual result.
 * It only accepts choices that the lobby would allow.
 */

export const DEVICE_MATCH_TABLES = `
  -- Up to when, by clock.onward, the account's time is taken up by matches on its devices.
  CREATE TABLE device_play (account_id TEXT PRIMARY KEY REFERENCES accounts, until INTEGER NOT NULL);
`;

const MS_PER_TICK = 1000 / TICKS_PER_SECOND;
/** A device may submit matches of up to this time at once, if they can have been played since. Others have to wait. */
const OPEN_TIME_MS = 5 * 60 * 60 * 1000;
const MOST_BOTS = 10;

const LANE = v.picklist(LANE_ROLE_IDS);
const MINOR_IDS = list(ID, 3);
const SLOTS = v.array(v.nullable(v.object({ id: ID, level: v.number() })));
/**
 * Accepts all pages allowed by the rules, because complete ones are available to everyone in matches against
 * bots.
 */
const RUNE_PAGE = v.pipe(
  v.object({
    primaryTree: ID,
    keystone: ID,
    primaryMinors: MINOR_IDS,
    secondaryTree: ID,
    secondaryMinors: MINOR_IDS,
    shards: MINOR_IDS,
    inscriptions: v.optional(v.object({ red: SLOTS, blue: SLOTS, green: SLOTS })),
  }),
  v.check((page) => validateRunePage(page as RunePage).valid),
);

export const DEVICE_MATCH = v.object({
  setup: v.object({
    modeId: v.pipe(
      ID,
      v.check((modeId) => deviceModeOf(modeId) !== undefined),
    ),
    seed: wholeNumber(0, 2 ** 31),
    aiTier: v.pipe(
      ID,
      v.check((tier) => isBotTierId(tier) || isBotRealmId(tier)),
    ),
    localHeroId: v.optional(HERO_ID),
    localRole: v.optional(LANE),
    localSpells: v.optional(SPELL_PAIR),
    localRunePage: v.optional(RUNE_PAGE),
    allyHeroes: v.optional(list(HERO_ID, MOST_BOTS)),
    enemyHeroes: v.optional(list(HERO_ID, MOST_BOTS)),
    allyLanes: v.optional(list(LANE, MOST_BOTS)),
    enemyLanes: v.optional(list(LANE, MOST_BOTS)),
  }),
  orders: text(DEVICE_MATCH_LIMITS.textLength),
  ticks: wholeNumber(1, DEVICE_MATCH_LIMITS.ticks),
  stateHash: ID,
});

/** Replays a match and records its result once. Repeated requests get the same reply. */
export async function confirmDeviceMatch(call: Call, match: DeviceMatch) {
  const { server, accountId } = call;
  const { setup, ticks } = match;
  const { roleId, name } = ownRole(call);
  const matchId = matchIdOf(accountId, setup.seed);
  const answer = (): { match: MatchDetail; balances: ReturnType<typeof readBalances> } => ({
    match: readMatchDetail(call, matchId),
    balances: readBalances(server, accountId),
  });
  if (findMatch(server, matchId)) return answer();

  const until = freeSince(call) + ticks * MS_PER_TICK;
  const earlyMs = until - server.clock.onward();
  // The device keeps the match and sends it again later.
  if (earlyMs > 0) refuse('RATE_LIMITED', { seconds: Math.ceil(earlyMs / 1000) });
  const replayed = await checkerOf(server).check(call, 'match', match);
  const takeTime = () => server.db.run('INSERT OR REPLACE INTO device_play VALUES (?, ?)', accountId, until);
  if (!replayed) {
    takeTime();
    return refuse('DATA_TAMPERING_DETECTED');
  }

  const { id: modeId, mapMode } = deviceModeOf(setup.modeId)!;
  const own = { playerId: `r_${roleId}`, roleId, playerName: name };
  // If the result cannot be stored, the time is not taken up either.
  server.db.transaction(() => {
    takeTime();
    settleMatch(server, {
      ...replayed,
      matchId,
      modeId,
      mapMode,
      ruleset: 'bot',
      onDevice: true,
      seats: replayed.seats.map((seat) => (seat.isBot ? seat : { ...seat, ...own })),
    });
  });
  return answer();
}

/**
 * Identifies matches by their start time, which is also their seed and different for all matches of a player.
 */
function matchIdOf(accountId: string, seed: number): string {
  return `device_${createHash('sha256').update(`${accountId}:${seed}`).digest('hex').slice(0, 32)}`;
}

/** The earliest time at which the account can have played matches that have not been submitted yet. */
function freeSince({ server, accountId }: Call): number {
  const now = server.clock.onward();
  const { since } = server.db.get<{ since: number }>(
    'SELECT IFNULL(until, created_at) AS since FROM accounts LEFT JOIN device_play ON account_id = id WHERE id = ?',
    accountId,
  )!;
  // If the clock was set back before the server started, the player would otherwise wait until it has caught up.
  return Math.max(now - OPEN_TIME_MS, since > now ? 0 : since);
}
