import type { DraftLoadout } from '#shared/draft/draft-state';
import type { MatchSettlementSummary } from '#shared/lobby/lobby-records';
import type { GameModeDef } from '#shared/matchmaking/game-modes';
import { noteFault } from '../frame/fault-log';
import type { Server } from '../frame/server';
import { showParty, showRoom } from './company';
import {
  type FoundMatch,
  lobbyOf,
  nowOf,
  type Player,
  playersOf,
  type RunningMatch,
  seatOf,
  stagesOf,
  tell,
} from './lobby';
import type { LineUp, LineUpSeat } from './neighbours';
import { wornSkin } from './profiles';
import { teamSizeOf, usualSpells } from './seating';

export type SeatPick = DraftLoadout & { heroId: string };

/**
 * How many heroes one processor core can move in real time, and how many of them may play in matches of one
 * address. The minions and monsters of a match take as much time as four more.
 */
const MOST_HEROES = { altogether: 210, ofAddress: 140, minionsOfMatch: 4 };

/** A match takes its room as soon as it is found, so that nobody chooses a hero for nothing. */
export function hasRoomFor(mode: GameModeDef, players: readonly Player[]): boolean {
  const { lobby } = players[0]!;
  const stages = (['ready', 'draft', 'match'] as const).flatMap((kind) => stagesOf(lobby, kind));
  const others = stages.map(({ found }) => ({ mode: found.mode, players: playersOf(found) }));
  const all = [{ mode, players }, ...others];
  const address = addressOf(players);
  const ofAddress = all.filter((match) => address && addressOf(match.players) === address);
  return heroesIn(all) <= MOST_HEROES.altogether && heroesIn(ofAddress) <= MOST_HEROES.ofAddress;
}

/** Starts the battle with a hero for each seat. Returns whether that was possible. */
export function launchMatch(found: FoundMatch, picks: readonly SeatPick[]): boolean {
  const { mode, aiTier } = found;
  const { mapMode, ruleset } = mode;
  const players = playersOf(found);
  const { lobby, regionId } = players[0]!;
  const seats = found.seats.map(({ player, side, avatarHeroId, ...seat }, index): LineUpSeat => {
    const { skinId, spells = usualSpells(mode, seat.lane), ...pick } = picks[index]!;
    const owner = { roleId: player?.roleId, accountId: player?.accountId, partyId: player?.party?.partyId };
    return {
      ...seat,
      ...pick,
      ...owner,
      team: side,
      spells: [...spells],
      skinId: wornSkin(player, pick.heroId, skinId),
    };
  });
  const lineUp = { regionId, modeId: mode.id, mapMode, ruleset, aiTier, seats };
  const battle = startBattle(lobby.server, lineUp);
  if (!battle) return false;
  const roster = seats.map(({ roleId, accountId, partyId, runePageId, buildPresetId, ...entry }) => entry);
  const start = { ...battle, mapMode, ruleset, aiTier, roster };
  const match: RunningMatch = { kind: 'match', found, start, awaited: new Set(players) };
  for (const player of players) {
    player.stage = match;
    player.ready = false;
    showMatchStart(match, player);
  }
  return true;
}

/**
 * Only until the player has joined the battle. Players who leave it later rejoin through the account server.
 */
export function showMatchStart({ found, start, awaited }: RunningMatch, player: Player): void {
  if (awaited.has(player))
    tell(player, { t: 'match.start', match: { ...start, playerId: seatOf(found, player).playerId } });
}

/** Called when the player has joined the battle. */
export function noteArrival(server: Server, roleId: string): void {
  const player = lobbyOf(server).players.get(roleId);
  if (player?.stage?.kind === 'match') player.stage.awaited.delete(player);
}

/**
 * Called when a battle has ended, with or without a result. Informs the players, who can then join other
 * matches. Further calls have no effect.
 */
export function endLobbyMatch(server: Server, matchId: string, summary?: MatchSettlementSummary): void {
  const match = stagesOf(lobbyOf(server), 'match').find(({ start }) => start.matchId === matchId);
  for (const player of match ? playersOf(match.found) : []) {
    player.stage = undefined;
    // Whoever was cut off during the match has as much time to come back as anybody else.
    player.awaySince = nowOf(player);
    tell(player, { t: 'match.end', matchId, summary });
    if (player.party) showParty(player.party, [player]);
    if (player.room) showRoom(player.room);
  }
}

function heroesIn(matches: readonly { mode: GameModeDef }[]): number {
  return matches.reduce((sum, { mode }) => sum + 2 * teamSizeOf(mode) + MOST_HEROES.minionsOfMatch, 0);
}

/** The network address of all players, if they share one. */
function addressOf(players: readonly Player[]): string | undefined {
  const [first, ...others] = new Set(players.map(({ address }) => address));
  return others.length === 0 ? first : undefined;
}

function startBattle(server: Server, lineUp: LineUp) {
  try {
    return lobbyOf(server).neighbours.startMatch(lineUp);
  } catch (error) {
    noteFault('lobby', error);
    return undefined;
  }
}
