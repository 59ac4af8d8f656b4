import { clamp } from '#core/kernel/geometry';
import type { PlayTeam } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

type Tally = Partial<Pick<InterpolatedUnit, 'kills' | 'deaths' | 'assists' | 'cs' | 'level'>>;

/** From 3 to 16 with one decimal, for a hero whom no server has rated. Gold is left out: only one's own is known. */
export function estimateMatchRating(
  { kills = 0, deaths = 0, assists = 0, cs = 0, level = 1 }: Tally,
  won: boolean,
): number {
  const deeds = 0.45 * kills + 0.3 * assists - 0.35 * deaths + Math.min(2, cs / 90) + 0.06 * level;
  return Math.round(10 * clamp(5.5 + deeds + (won ? 1 : 0), 3, 16)) / 10;
}

/** The best rated of the winners, and of all others. Of equals, the first. */
export function findBestPlayers(heroes: readonly InterpolatedUnit[], winner: PlayTeam | null) {
  const bestOf = (won: boolean) =>
    heroes
      .filter(({ team }) => (team === winner) === won)
      .sort((one, other) => estimateMatchRating(other, won) - estimateMatchRating(one, won))
      .at(0);
  return { mvp: bestOf(true), svp: bestOf(false) };
}
