import { FrameEncoder } from '#battle/host/frame-encoder';
import { seatDifficulty, spawnPoint } from '#battle/host/spawn-line-up';
import { resolveSkinId } from '#battle/launch-config';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';
import type { MatchPlayerInfo } from '#shared/transport/battle-transport';
import type { Allowance } from '../frame/allowance';
import type { LineUp, LineUpSeat } from '../lobby/neighbours';
import { allowChat } from './chat';
import type { Line } from './line';

export interface Seat extends LineUpSeat {
  hero: Unit;
}

/**
 * The seat of a human player. It outlives connections, so that event numbers continue after a reconnect.
 */
export interface PlayerSeat extends Seat {
  frames: FrameEncoder;
  line?: Line;
  /** Called before each tick. */
  castDue?: () => void;
  /** Number of the current welcome; orders given under an earlier one are ignored. */
  epoch: number;
  isLoaded: boolean;
  /** Whether a bot controlled the hero when the last frame was sent. */
  wasTakenOver: boolean;
  /** Match time. */
  leftAtSec: number;
  /** Match time of the last message. */
  heardAtSec: number;
  surrenderVote?: { atSec: number; agrees: boolean };
  chat: Allowance;
}

export function spawnSeats(world: MatchWorld, { seats, aiTier }: LineUp): Seat[] {
  const places = { blue: 0, red: 0 };
  return seats.map((seat) => {
    const { playerId, team, heroId, spells, lane, runePage } = seat;
    const hero = world.spawnHero({
      playerId,
      team,
      heroId,
      spells,
      runePage,
      ...spawnPoint(world, team, places[team]++),
    });
    hero.name = seat.name;
    const facesPeople = seats.some((other) => !other.isBot && other.team !== team);
    const rules = { aiTier, doomLevel: undefined };
    if (seat.isBot)
      world.ai.attachBot(hero, seatDifficulty(rules, world, { lane, seat: undefined }, facesPeople));
    else world.ai.trackHumanPlayer(hero, lane, 0);
    return { ...seat, hero };
  });
}

/** Until the player has loaded the match, the seat is treated as disconnected. */
export function awaitPlayer(world: MatchWorld, seat: Seat): PlayerSeat {
  world.ai.markPlayerDisconnected(seat.playerId, 0);
  return {
    ...seat,
    frames: new FrameEncoder(world, { heroId: seat.hero.id, team: seat.team, spectates: false }),
    epoch: 0,
    isLoaded: false,
    wasTakenOver: false,
    leftAtSec: 0,
    heardAtSec: 0,
    chat: allowChat(),
  };
}

export function introduce({
  hero,
  playerId,
  name,
  heroId,
  skinId,
  team,
  isBot,
  spells,
}: Seat): MatchPlayerInfo {
  return {
    entityId: hero.id,
    playerId,
    name,
    heroId,
    skinId: resolveSkinId(heroId, skinId),
    team,
    isBot,
    spells,
  };
}
