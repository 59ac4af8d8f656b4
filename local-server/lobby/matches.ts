import type { DraftLoadout } from '#shared/draft/draft-state';
import type { MatchSettlementSummary } from '#shared/lobby/lobby-records';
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
import { usualSpells } from './seating';

export type SeatPick = DraftLoadout & { heroId: string };

/** Starts the battle with a hero for each seat. Returns whether that was possible. */
export function launchMatch(found: FoundMatch, picks: readonly SeatPick[]): boolean {
  const { mode, aiTier } = found;
  const { mapMode, ruleset } = mode;
  const players = playersOf(found);
  const { lobby, regionId, address: firstAddress } = players[0]!;
  const address = players.every((player) => player.address === firstAddress) ? firstAddress : undefined;
  const seats = found.seats.map(({ player, side, avatarHeroId, ...seat }, index): LineUpSeat => {
    const { skinId, spells = usualSpells(mode, seat.lane), ...pick } = picks[index]!;
    const owner = { roleId: player?.roleId, accountId: player?.accountId };
    return {
      ...seat,
      ...pick,
      ...owner,
      team: side,
      spells: [...spells],
      skinId: wornSkin(player, pick.heroId, skinId),
    };
  });
  const battle = startBattle(lobby.server, {
    ...{ regionId, modeId: mode.id, mapMode, ruleset, aiTier },
    ...{ address, seats },
  });
  if (!battle) return false;
  const roster = seats.map(({ roleId, accountId, runePageId, buildPresetId, ...entry }) => entry);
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

function startBattle(server: Server, lineUp: LineUp) {
  try {
    return lobbyOf(server).neighbours.startMatch(lineUp);
  } catch (error) {
    noteFault('lobby', error);
    return undefined;
  }
}
