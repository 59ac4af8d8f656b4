/*
 * Gives test players a shared past: friendships and finished matches. `befriend` goes through the
 * API as the players would. `recordMatch` writes finished rows straight into the tables, for tests
 * that only read them, while `playMatch` sends made-up figures through the real settlement, for
 * tests of what a match brings.
 */
import { randomUUID } from 'node:crypto';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import type { Server } from '../frame/server';
import { type FoughtSeat, settleMatch } from '../matches/settlement';
import { findRole } from '../roles/roles';
import type { TestPlayer } from './test-server';

/**
 * The accepting player also names the region of `one`, so both roles should be in the same region.
 */
export async function befriend(one: TestPlayer, other: TestPlayer): Promise<void> {
  await one.client.friendRequest(one.role.regionId, { roleId: other.role.roleId });
  await other.client.friendAction(one.role.regionId, 'accept', one.role.roleId);
}

/**
 * Stores a finished match of these players, with the data that the history and reports use. The first player
 * wins.
 */
export function recordMatch(
  server: Server,
  roleIds: readonly string[],
  { deserter = '', modeId = 'match_5v5' } = {},
): string {
  const matchId = randomUUID();
  const createdAt = server.clock.now();
  // Always ten seats, alternating between the teams: even ones are blue, so the second player is
  // an opponent of the first. Seats beyond the given roles have a hero but no role or name. The
  // figures fall with the seat: seat 3 has 9 kills, 3 deaths and a score of 8.4.
  const players = [...HERO_DATA_TABLE.keys()].slice(0, 10).map((heroId, seat) => ({
    heroId,
    playerId: `seat_${seat}`,
    roleId: roleIds[seat],
    team: seat % 2 ? 'red' : 'blue',
    kills: 12 - seat,
    deaths: seat,
    assists: 7,
    score: 11.4 - seat,
    heroDamage: 32_100 - 2345 * seat,
    playerName: findRole(server, roleIds[seat] ?? '')?.role.name ?? '',
    mvp: seat === 0 ? 'mvp' : null,
    absentSec: roleIds[seat] === deserter ? 600 : 0,
  }));
  const heading = {
    matchId,
    createdAt,
    modeId,
    mapMode: '5v5',
    durationSec: 905,
    winner: 'blue',
  };
  server.db.run(
    'INSERT INTO matches VALUES (?, ?, ?)',
    matchId,
    createdAt,
    JSON.stringify({ ...heading, players }),
  );
  // Only given roles get a row here, and each must exist. There can be at most ten, one for each
  // entry in `players`.
  roleIds.forEach((roleId, seat) => {
    server.db.run(
      "INSERT INTO match_seats VALUES (?, ?, ?, ?, ?, 'mid', ?, ?, 0, 0)",
      ...[matchId, roleId, findRole(server, roleId)!.accountId, createdAt, players[seat]!.heroId],
      ...[1 - (seat % 2), Number(seat === 0)],
    );
  });
  return matchId;
}

/** Stores a match that the player fought on the blue side, and returns the player's part of the result. */
export function playMatch(
  server: Server,
  { role }: TestPlayer,
  winner: 'blue' | 'red',
  {
    modeId = 'match_5v5',
    mapMode = '5v5',
    mate,
    absentSec = 0,
    onDevice,
  }: {
    modeId?: string;
    mapMode?: string;
    mate?: Partial<FoughtSeat>;
    absentSec?: number;
    onDevice?: true;
  } = {},
) {
  const figures = {
    kills: 4,
    deaths: 1,
    assists: 2,
    level: 9,
    cs: 0,
    gold: 0,
    heroDamage: 0,
    damageTaken: 2000,
    buildingDamage: 0,
    partyId: 'party',
    absentSec,
  };
  // Everyone has the same figures, so results differ only by team and by what `mate` overrides.
  // The opponent has no role.
  const seat = (team: string, roleId?: string) =>
    ({ ...figures, team, roleId, playerId: team, heroId: 'orik', lane: 'top' }) as FoughtSeat;
  const heading = {
    matchId: randomUUID(),
    modeId,
    mapMode,
    ruleset: 'match',
    durationSec: 600,
    reason: '',
    onDevice,
  };
  // The values of `mate` come last, so they can replace any default, even the team.
  const mates = mate ? [{ ...seat('blue'), ...mate }] : [];
  // The player must stay first, because the result is read from the first place.
  const seats = [seat('blue', role.roleId), ...mates, seat('red')];
  return settleMatch(server, { ...heading, winner, seats }).players[0]!;
}
