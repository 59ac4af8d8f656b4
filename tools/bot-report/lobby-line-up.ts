import { fillBotLineup, orderRoster, ROSTER } from '#app/battle/launch/bot-lineup';
import { spawnLineUp } from '#battle/host/spawn-line-up';
import { type PlayedSeat, resolveLocalCoreConfig } from '#battle/launch-config';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { Mulberry32Random, shuffled } from '#core/kernel/random-streams';
import type { PlayTeam } from '#core/model/basics';
import type { MatchWorld } from '#core/world/match-world';
import { laneOn } from '#shared/lanes/lane-defaults';
import { type Player, playersOf } from '../matches/match-seats';

/**
 * Fills a new world with the line-up that the lobby creates for a player with any hero in its usual lane. A
 * bot also controls the player's hero.
 */
export function seatLobbyLineUp(world: MatchWorld, tiers: Record<PlayTeam, string>): Player[] {
  const { modeId } = world;
  const { seed } = world.rng;
  const random = new Mulberry32Random(seed);
  const roster = shuffled(ROSTER, random);
  const localHeroId = shuffled(ROSTER, random)[0]!;
  const lane = laneOn(world.mode.mapVariant, getBotHeroProfile(localHeroId).primaryRole);
  const choiceFor = (roster: readonly string[]) => ({ modeId, heroId: localHeroId, lane, bans: [], roster });
  const lineUp = fillBotLineup(choiceFor(orderRoster(roster, choiceFor, random)));
  const { allyHeroes, allyLanes, enemyHeroes, enemyLanes } = lineUp;
  const seats = (team: PlayTeam, heroIds: string[], lanes: string[]) =>
    heroIds.map((heroId, seat) => ({ heroId, lane: lanes[seat], rankRealm: tiers[team] }) as PlayedSeat);
  const config = {
    modeId,
    seed,
    aiTier: tiers.blue,
    spectate: true,
    localHeroId,
    // Used by larger teams, for which the lobby only prepares some of the seats.
    ...lineUp,
    blueSeats: seats('blue', [localHeroId, ...allyHeroes], [lane, ...allyLanes]),
    redSeats: seats('red', enemyHeroes, enemyLanes),
  };
  spawnLineUp(world, resolveLocalCoreConfig(config, 0));
  return playersOf(world);
}
