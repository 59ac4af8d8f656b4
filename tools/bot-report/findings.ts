/*
 * Condenses all reports into pairs of a subject and a text with what was found, without judging
 * them. The reports are flattened into lists of heroes, turrets and idle periods; small closures
 * then pick figures from these or count objectives per match. Two formatters finish the work:
 * share counts how many entries meet a condition, and spread gives the range and the mean.
 */
import { TICKS_PER_SECOND } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import { clock, mean, sum } from '../terminal/report-text';
import type { HeroReport, MatchReport } from './watched-match';

/** Observations about all matches together. None of the figures is a target. */
export function summarizeMatches(reports: readonly MatchReport[]): [subject: string, found: string][] {
  const heroes = reports.flatMap((report) => report.heroes);
  // A hero without the figure, such as one whose match ended before 10:00, is left out rather than
  // counted as 0.
  const ofRole = (role: SeatRole, figure: (hero: HeroReport) => number | undefined) =>
    spread(heroes.filter((hero) => hero.role === role).flatMap((hero) => figure(hero) ?? []));
  // Counts per match, so a match without such a kill enters the spread as 0.
  const killed = (...types: string[]) =>
    spread(reports.map(({ objectives }) => objectives.filter(({ type }) => types.includes(type)).length));
  const turrets = reports.flatMap((report) => report.turrets);
  const idle = reports.flatMap((report) => report.idle.map(({ seconds }) => seconds));
  // Weights each match by its length, unlike a mean of the averages per match.
  const ticks = sum(reports.map(({ lengthSec }) => lengthSec)) * TICKS_PER_SECOND;
  const perTick = (part: 'botMs' | 'totalMs') =>
    (sum(reports.map((report) => report[part])) / ticks).toFixed(3);
  return [
    ['ended by a nexus', share(reports, ({ winReason }) => winReason === 'nexus_destroyed')],
    ['won by blue', share(reports, ({ winner }) => winner === 'blue')],
    [
      'length',
      spread(
        reports.map(({ lengthSec }) => lengthSec),
        clock,
      ),
    ],
    ...(['top', 'mid', 'bot', 'jungle'] as const).map((role): [string, string] => [
      `creeps at 10:00, ${role}`,
      ofRole(role, ({ csAt10 }) => csAt10),
    ]),
    ['finished items at 20:00', spread(heroes.flatMap(({ itemsAt20 }) => itemsAt20 ?? []))],
    ["a support's wards", ofRole('support', ({ wards }) => wards)],
    ['dragons', killed('dragon', 'elder_dragon')],
    ['barons', killed('baron')],
    ['turrets fallen out of order', share(turrets, ({ isOutOfOrder }) => isOutOfOrder)],
    ['idle for 30 s or more', `${idle.length} times, the longest ${Math.max(0, ...idle)} s`],
    ["the bots' part of a tick", `${perTick('botMs')} of ${perTick('totalMs')} ms by the clock on the wall`],
  ];
}

function share<T>(all: readonly T[], counts: (one: T) => boolean): string {
  return `${all.filter(counts).length} of ${all.length}`;
}

function spread(figures: readonly number[], write = (figure: number) => `${+figure.toFixed(1)}`): string {
  // Without this, Math.min and Math.max of nothing would give Infinity and -Infinity.
  if (figures.length === 0) return 'nothing to measure';
  return `${write(Math.min(...figures))} to ${write(Math.max(...figures))}, mean ${write(mean(figures))}`;
}
