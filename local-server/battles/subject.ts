/*
 * Links the battles to the rest of the server. The lobby hands over a line-up, the arena opens a
 * battle for it, and the answer names the socket path on which the battle is reached. Two account
 * operations read the arena's running battles: one finds the battle in which the account has a
 * seat, the other lists those of a region that it may watch.
 */
import * as v from 'valibot';
import type { BATTLE_OPERATIONS } from '#shared/account-api/matches';
import { type LiveMatch, SPECTATE_DELAY_SEC } from '#shared/lobby/running-matches';
import { RANKED_CONFIG } from '#shared/matchmaking/ranked-config';
import { formatRankLabel, resolveRankTier } from '#shared/ranks/rank-labels';
import { BATTLE_WS_PATH } from '#shared/transport/battle-messages';
import type { Server } from '../frame/server';
import { ID, NOTHING } from '../frame/shapes';
import type { Handlers, Subject } from '../frame/subject';
import { neighboursOf, serveLobby } from '../lobby/neighbours';
import { isInvisible } from '../roles/presence';
import { findRole, rolesOf } from '../roles/roles';
import { arenaOf } from './arena';
import type { Battle } from './battle';
import { acceptBattleSocket } from './battle-socket';

const handlers: Handlers<typeof BATTLE_OPERATIONS> = {
  activeBattle: {
    shape: NOTHING,
    answer({ server, accountId }) {
      const battle = arenaOf(server).running.find((running) => running.seatOf(accountId));
      if (!battle) return { match: null };
      const { mapMode, ruleset } = battle.lineUp;
      const { heroId, lane } = battle.seatOf(accountId)!;
      return { match: { matchId: battle.matchId, mapMode, ruleset, heroId, lane, wsPath: BATTLE_WS_PATH } };
    },
  },
  liveSpectate: {
    shape: v.object({ regionId: ID }),
    answer(call, { regionId }) {
      const { server, accountId } = call;
      const role = rolesOf(call).find((own) => own.regionId === regionId);
      // An account without a role in this region still gets the list, only without friends in it.
      const friendIds = role ? neighboursOf(server).friendsOf(role.roleId) : [];
      // The account's own battle is left out, because nobody may watch a match in which he plays.
      const watchable = arenaOf(server).running.filter(
        (battle) => battle.lineUp.regionId === regionId && !battle.seatOf(accountId),
      );
      return { matches: watchable.map((battle) => describe(server, battle, friendIds)) };
    },
  },
};

export const BATTLES = {
  name: 'battles',
  handlers,
  sockets: { [BATTLE_WS_PATH]: acceptBattleSocket },
  // Until this has run, the lobby has no way from here to open a match.
  start(server) {
    serveLobby(server, {
      startMatch(lineUp) {
        const { matchId } = arenaOf(server).open(lineUp);
        return { matchId, wsPath: BATTLE_WS_PATH };
      },
    });
  },
} satisfies Subject;

/**
 * Needs at least one seat, because the average rating divides by the length of the roster. Seats
 * without a role enter that average with the initial rating.
 */
function describe(server: Server, battle: Battle, friendIds: readonly string[]): LiveMatch {
  const { matchId, lineUp, seats, startedAt, world, spectators } = battle;
  const roster = seats.map(({ playerId, roleId, name, heroId, team, lane, rank }) => ({
    playerId,
    name,
    heroId,
    team,
    lane,
    rankRealm: resolveRankTier(rank).id,
    rankLabel: rank ? formatRankLabel(rank, { compact: true }) : '',
    mmr: roleId ? neighboursOf(server).standingOf(roleId).mmr : RANKED_CONFIG.elo.initialMmr,
  }));
  // Friends are narrowed down to visible ones with a seat before their roles are looked up. A role
  // that isn't found yields an empty list, which flatMap drops.
  const friends = friendIds
    .filter((friendId) => seats.some(({ roleId }) => roleId === friendId) && !isInvisible(server, friendId))
    .flatMap((friendId) => findRole(server, friendId)?.role ?? [])
    .map(({ roleId, name, avatarHeroId }) => ({ roleId, name, avatarHeroId }));
  // The elapsed time is match time in whole seconds, rounded down, so 61.9 becomes 61.
  return {
    matchId,
    mapMode: lineUp.mapMode,
    ruleset: lineUp.ruleset,
    roster,
    friends,
    avgMmr: Math.round(roster.reduce((sum, { mmr }) => sum + mmr, 0) / roster.length),
    startedAt,
    elapsedSec: Math.floor(world.timeSec),
    spectateDelaySec: SPECTATE_DELAY_SEC,
    spectatorCount: spectators.size,
  };
}
