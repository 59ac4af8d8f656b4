import { setImmediate as nextTurn } from 'node:timers/promises';
import { inflateRawSync } from 'node:zlib';
import type { LocalCoreHost } from '#battle/host/local-core-host';
import { replayMatch } from '#battle/host/replay-match';
import { absentSecOf } from '#core/bots/people/human-takeover';
import { enemyTeam } from '#core/model/basics';
import { DEVICE_MATCH_LIMITS, type DeviceMatch } from '#shared/account-api/device-matches';
import type { HeroScore, MatchPlayerInfo } from '#shared/transport/battle-transport';
import type { FoughtMatch, FoughtSeat } from '../matches/settlement';

/** The result of a match and of each seat. Only the player's is no bot. */
export type ReplayedMatch = Pick<FoughtMatch, 'winner' | 'reason' | 'durationSec' | 'seats'>;

/** Other checks can run after each second of match time, so that short ones do not wait for long ones. */
const TICKS_PER_TURN = 30;

/** Replays the match. Returns nothing if the result differs from the reported one. */
export async function checkDeviceMatch(match: DeviceMatch): Promise<ReplayedMatch | undefined> {
  const packed = Buffer.from(match.orders, 'base64');
  const orders = inflateRawSync(packed, { maxOutputLength: DEVICE_MATCH_LIMITS.logBytes });
  const replay = replayMatch({ ...match, orders });
  let step = replay.next();
  for (; !step.done; step = replay.next()) if (step.value % TICKS_PER_TURN === 0) await nextTurn();
  const host = step.value;
  const { played, winner, reason, durationSec, scores } = host.describeEnd();
  if (played?.ticks !== match.ticks || played.stateHash !== match.stateHash) return undefined;
  const { localTeam } = host.config;
  return {
    // Matches without a winner were aborted by the player.
    winner: winner ?? enemyTeam(localTeam),
    reason: winner ? reason : 'surrender',
    durationSec,
    seats: host.players.map((player) => seatOf(host, player, scores!)),
  };
}

function seatOf(
  { world, heroRoleMap }: LocalCoreHost,
  { entityId, playerId, name, team, heroId, isBot }: MatchPlayerInfo,
  scores: readonly HeroScore[],
): FoughtSeat {
  const { unitId: _, ...score } = scores.find(({ unitId }) => unitId === entityId)!;
  const absentSec = absentSecOf(world.ai, playerId, world.timeSec);
  const lane = heroRoleMap.get(entityId)!;
  return { ...score, playerId, playerName: name, team, lane, heroId, isBot, absentSec };
}
