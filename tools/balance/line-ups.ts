import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { Mulberry32Random, type SeededRandom } from '#core/kernel/random-streams';
import type { PlayTeam } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';

export const SEATS: readonly SeatRole[] = ['top', 'jungle', 'mid', 'bot', 'support'];

/** The heroes of both teams, in the order of the seats. */
export type LineUp = Record<PlayTeam, readonly string[]>;

/** Of this many random line-ups, the one whose heroes have played least is used. */
const CANDIDATES = 6;
/** A hero is drawn for its first role this many times as often as for its second. */
const FIRST_ROLE_LOTS = 2;

/**
 * Line-ups in which all heroes play one of their roles, and no hero appears twice. Each is followed by the
 * same one with the sides swapped, so that differences between the sides do not depend on the line-ups.
 * Heroes play about equally often, except in a role that only two heroes have: these are in every match.
 */
export function mixLineUps(count: number, seed: number): LineUp[] {
  const random = new Mulberry32Random(seed);
  const played = new Map<string, number>();
  const wear = (heroIds: string[]) => heroIds.reduce((sum, heroId) => sum + (played.get(heroId) ?? 0), 0);
  const lineUps: LineUp[] = [];
  while (lineUps.length < count) {
    const candidates = Array.from({ length: CANDIDATES }, () => drawHeroes(random));
    const heroIds = candidates.reduce((best, next) => (wear(next) < wear(best) ? next : best));
    for (const heroId of heroIds) played.set(heroId, (played.get(heroId) ?? 0) + 1);
    const [one, other] = [heroIds.slice(0, SEATS.length), heroIds.slice(SEATS.length)];
    lineUps.push({ blue: one, red: other }, { blue: other, red: one });
  }
  return lineUps.slice(0, count);
}

/**
 * Fills one team after the other. If a hero is drawn twice, all are drawn again, so that no seat chooses
 * first.
 */
function drawHeroes(random: SeededRandom): string[] {
  for (;;) {
    const heroIds = [...LOTS_OF_SEATS, ...LOTS_OF_SEATS].map((lots) => lots[random.int(0, lots.length)]!);
    if (new Set(heroIds).size === heroIds.length) return heroIds;
  }
}

const LOTS_OF_SEATS = SEATS.map((seat) =>
  DEFAULT_HERO_ROSTER_IDS.flatMap((heroId) => {
    const { primaryRole, secondaryRole } = getBotHeroProfile(heroId);
    return Array<string>(primaryRole === seat ? FIRST_ROLE_LOTS : Number(secondaryRole === seat)).fill(
      heroId,
    );
  }),
);
