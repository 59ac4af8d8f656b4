import type { BotTierId } from '#core/bots/difficulty/tier-profiles';
import type { RunePage } from '#core/model/runes';
import type { DraftLoadout } from '#shared/draft/draft-state';
import type { LobbyChatLine, MatchRosterEntry, PartyMember } from '#shared/lobby/lobby-records';
import type { RankRecord } from '#shared/matchmaking/rank-record';
import { RANKED_CONFIG } from '#shared/matchmaking/ranked-config';
import type { Server } from '../frame/server';

/**
 * The functions that the lobby needs from other subjects, which provide them with `serveLobby` in their
 * `start`.
 */
export interface LobbyNeighbours {
  /** Starts a battle and later calls `endLobbyMatch`, however it ends. */
  startMatch(lineUp: LineUp): { matchId: string; wsPath: string } | undefined;
  /** `points` count from the bottom of the ladder, those of `rank` only within a division. */
  standingOf(roleId: string): { rank: RankRecord | null; mmr: number; points: number };
  /** The heroes that everyone can play this week. */
  freeHeroes(): readonly string[];

  /** Together with the members of the sect, they are informed about the role's online status. */
  friendsOf(roleId: string): readonly string[];
  /** Whether either has blocked the other. */
  isBlocked(roleId: string, otherRoleId: string): boolean;
  bondBetween(roleId: string, otherRoleId: string): Pick<PartyMember, 'relationType' | 'intimacy'>;
  sectOf(roleId: string): { name: string; roleIds: readonly string[] } | undefined;
  /** Called before a chat message is sent. Can store or `refuse` it. */
  onChatLine(line: LobbyChatLine, regionId: string): void;
  /** What others have written to the role alone and it has not read, oldest first. */
  whispersTo(roleId: string): readonly LobbyChatLine[];
}

/** A match that is ready to start. */
export interface LineUp {
  regionId: string;
  /** The queue mode, or "custom". */
  modeId: string;
  mapMode: string;
  ruleset: string;
  aiTier: BotTierId;
  seats: LineUpSeat[];
}

export interface LineUpSeat
  extends Required<MatchRosterEntry>,
    Pick<DraftLoadout, 'runePageId' | 'buildPresetId'> {
  /** Absent for bots. */
  roleId?: string;
  accountId?: string;
  partyId?: string;
  /** The page of `runePageId`. Without it, the hero's default page is used. */
  runePage?: RunePage;
}

/** Default answers without friends, ranks and battles. */
const createNeighbours = (): LobbyNeighbours => ({
  startMatch: () => undefined,
  standingOf: () => ({ rank: null, mmr: RANKED_CONFIG.glicko.rating, points: 0 }),
  freeHeroes: () => [],
  friendsOf: () => [],
  isBlocked: () => false,
  bondBetween: () => ({}),
  sectOf: () => undefined,
  onChatLine: () => {},
  whispersTo: () => [],
});

export function neighboursOf(server: Server): LobbyNeighbours {
  return server.state(createNeighbours);
}

export function serveLobby(server: Server, answers: Partial<LobbyNeighbours>): void {
  Object.assign(neighboursOf(server), answers);
}
