import { type BotMatch, botMatchConfig } from '#battle/bot-match';
import { spawnLineUp } from '#battle/host/spawn-line-up';
import { resolveLocalCoreConfig } from '#battle/launch-config';
import type { BotSeat } from '#core/bots/agent/bot-seat';
import { BotTierIds } from '#core/bots/difficulty/tier-profiles';
import type { Unit } from '#core/model/unit';
import type { MatchWorld } from '#core/world/match-world';

export const BOT_TIERS: readonly string[] = BotTierIds;

export type Lineup = Pick<BotMatch, 'tiers' | 'heroIds'>;

export interface Player {
  hero: Unit;
  seat: BotSeat;
}

/**
 * Fills a new world with bots in the same way as the page's host, so that both play the same match. The blue
 * team comes first.
 */
export function seatBots(world: MatchWorld, { tiers, heroIds }: Lineup): Player[] {
  const config = botMatchConfig({ modeId: world.modeId, seed: world.rng.seed, tiers, heroIds });
  spawnLineUp(world, resolveLocalCoreConfig(config, 0));
  return playersOf(world);
}

export function playersOf(world: MatchWorld): Player[] {
  return world.ai.seatList.map((seat) => ({ hero: world.getUnit(seat.unitId)!, seat }));
}
