import type { DraftLoadout } from '#shared/draft/draft-state';
import type { MatchSettlementSummary } from '#shared/lobby/lobby-records';
import { noteFault } from '../frame/fault-log';
import type { Server } from '../frame/server';
import { showParty, showRoom } from './company';
import {
  type FoundMatch,
  lobbyOf,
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

/** Hands the line-up to the battles, with a pick for each seat. Returns whether they took it. */
export function launchMatch(found: FoundMatch, picks: readonly SeatPick[]): boolean {
  const { mode, aiTier } = found;
  const { mapMode, ruleset } = mode;
  const players = playersOf(found);
  const { lobby, regionId } = players[0]!;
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
  const battle = startBattle(lobby.server, { regionId, modeId: mode.id, mapMode, ruleset, aiTier, seats });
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

/** Until the player has been in the battle: who leaves it rejoins by the account server. */
export function showMatchStart({ found, start, awaited }: RunningMatch, player: Player): void {
  if (awaited.has(player))
    tell(player, { t: 'match.start', match: { ...start, playerId: seatOf(found, player).playerId } });
}

/** The player has reached the battle. */
export function noteArrival(server: Server, roleId: string): void {
  const player = lobbyOf(server).players.get(roleId);
  if (player?.stage?.kind === 'match') player.stage.awaited.delete(player);
}

/** The battle is over, settled or not: its players are free again, and told. A second call does nothing. */
export function endLobbyMatch(server: Server, matchId: string, summary?: MatchSettlementSummary): void {
  const match = stagesOf(lobbyOf(server), 'match').find(({ start }) => start.matchId === matchId);
  for (const player of match ? playersOf(match.found) : []) {
    player.stage = undefined;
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
