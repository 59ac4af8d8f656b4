import type { BotTierId } from '#core/bots/difficulty/tier-profiles';
import type { RunePage } from '#core/model/runes';
import type { DraftLoadout } from '#shared/draft/draft-state';
import type { LobbyChatLine, MatchRosterEntry, PartyMember } from '#shared/lobby/lobby-records';
import type { RankRecord } from '#shared/matchmaking/rank-record';
import { RANKED_CONFIG } from '#shared/matchmaking/ranked-config';
import type { Server } from '../frame/server';

/** All that the lobby asks of other subjects. Each brings its answers with `serveLobby`, in its `start`. */
export interface LobbyNeighbours {
  /** Starts a battle and later calls `endLobbyMatch`, however it ends. Returns nothing when there is no room for one. */
  startMatch(lineUp: LineUp): { matchId: string; wsPath: string } | undefined;
  standingOf(roleId: string): { rank: RankRecord | null; mmr: number };
  /** What everybody may play this week, beside the own heroes. */
  freeHeroes(): readonly string[];

  /** Those who are told of the role's presence. */
  friendsOf(roleId: string): readonly string[];
  /** Whether either has blocked the other. */
  isBlocked(roleId: string, otherRoleId: string): boolean;
  bondBetween(roleId: string, otherRoleId: string): Pick<PartyMember, 'relationType' | 'intimacy'>;
  sectOf(roleId: string): { name: string; roleIds: readonly string[] } | undefined;
  /** Sees every line before it goes out: to keep it, or to `refuse` it. */
  onChatLine(line: LobbyChatLine, regionId: string): void;
}

/** A match that is ready to be fought. */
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
  /** A bot has neither. */
  roleId?: string;
  accountId?: string;
  /** What the battles make of `runePageId`; without one the hero brings its own. */
  runePage?: RunePage;
}

/** Default answers without friends, ranks and battles. */
const createNeighbours = (): LobbyNeighbours => ({
  startMatch: () => undefined,
  standingOf: () => ({ rank: null, mmr: RANKED_CONFIG.glicko.rating }),
  freeHeroes: () => [],
  friendsOf: () => [],
  isBlocked: () => false,
  bondBetween: () => ({}),
  sectOf: () => undefined,
  onChatLine: () => {},
});

export function neighboursOf(server: Server): LobbyNeighbours {
  return server.state(createNeighbours);
}

export function serveLobby(server: Server, answers: Partial<LobbyNeighbours>): void {
  Object.assign(neighboursOf(server), answers);
}
