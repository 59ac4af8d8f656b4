/*
 * Tests the reports against fixed expectations and returns a verdict for each, with the figures
 * behind it. Claims about figures go through judgeEach, which allows no exception, or judgeMost,
 * which needs more than half within the range. The remaining claims compare counts or times
 * directly. A claim judged by either of these two helpers fails if there is nothing to measure, so
 * missing data cannot pass as success.
 */
import { TICKS_PER_SECOND } from '#core/model/basics';
import type { SeatRole } from '#core/model/systems';
import { clock, mean, sum } from '../terminal/report-text';
import type { HeroReport, MatchReport } from './watched-match';

/** One thing that matches of good bots show, and whether these did. */
export interface Verdict {
  claim: string;
  isMet: boolean;
  found: string;
}

interface Range {
  least: number;
  most?: number;
}

/**
 * From 1080 to 2400 seconds, both ends included.
 */
const LENGTH_SEC = { least: 18 * 60, most: 40 * 60 };
const MOST_WINS = 0.75;
const LANER_CREEPS = { least: 55, most: 95 };
const JUNGLER_CREEPS = { least: 35 };
const SOME = { least: 1 };
const ITEMS = { least: 2 };
const BOT_TICK_MS = 0.45;

/** The ranges are those of five against five at the hard tier. A claim about heroes holds only if it does for each. */
export function judgeMatches(reports: readonly MatchReport[]): Verdict[] {
  const heroes = reports.flatMap((report) => report.heroes);
  // Drops heroes without the figure but keeps zeros, so a support without wards still counts
  // against its claim.
  const ofRoles = (roles: readonly SeatRole[], figure: (hero: HeroReport) => number | undefined) =>
    heroes.filter(({ role }) => roles.includes(role)).flatMap((hero) => figure(hero) ?? []);
  const killed = (...types: string[]) =>
    reports.map(({ objectives }) => objectives.filter(({ type }) => types.includes(type)).length);
  const turrets = reports.flatMap((report) => report.turrets);
  const outOfOrder = turrets.filter(({ isOutOfOrder }) => isOutOfOrder).length;
  const idle = reports.flatMap((report) => report.idle);
  return [
    judgeEnds(reports),
    judgeLengths(reports),
    judgeSides(reports),
    ...(['top', 'mid', 'bot'] as const).map((role) =>
      judgeEach(
        `${role} laners have ${LANER_CREEPS.least} to ${LANER_CREEPS.most} creeps at 10:00`,
        ofRoles([role], ({ csAt10 }) => csAt10),
        LANER_CREEPS,
      ),
    ),
    judgeEach(
      `junglers have ${JUNGLER_CREEPS.least} creeps or more at 10:00`,
      ofRoles(['jungle'], ({ csAt10 }) => csAt10),
      JUNGLER_CREEPS,
    ),
    judgeEach(
      `every hero owns ${ITEMS.least} finished items by 20:00`,
      heroes.flatMap(({ itemsAt20 }) => itemsAt20 ?? []),
      ITEMS,
    ),
    judgeMost('dragons fall in most matches', killed('dragon', 'elder_dragon'), SOME),
    judgeMost('barons fall in most matches', killed('baron'), SOME),
    {
      claim: 'turrets fall from outside in',
      isMet: turrets.length > 0 && outOfOrder === 0,
      found: `${outOfOrder} of ${turrets.length} out of order`,
    },
    judgeEach(
      'supports ward',
      ofRoles(['support'], ({ wards }) => wards),
      SOME,
    ),
    judgeDeeds(heroes, 'kills'),
    judgeDeeds(heroes, 'deaths'),
    {
      claim: 'nobody idles for 30 s',
      isMet: idle.length === 0,
      found: `${idle.length} times, the longest ${Math.max(0, ...idle.map(({ seconds }) => seconds))} s`,
    },
    judgeSpeed(reports),
  ];
}

function judgeEnds(reports: readonly MatchReport[]): Verdict {
  // A match stopped by the time limit has no win reason and therefore counts against the claim.
  const ended = reports.filter(({ winReason }) => winReason === 'nexus_destroyed').length;
  return {
    claim: 'every match ends by a nexus',
    isMet: ended === reports.length,
    found: `${ended} of ${reports.length}`,
  };
}

/** A match that was cut short counts as too long. */
function judgeLengths(reports: readonly MatchReport[]): Verdict {
  const lengths = reports.map(({ lengthSec }) => lengthSec);
  // The winner is needed as well as the length: a match cut off after 30 minutes would otherwise
  // lie within the range.
  const within = reports.filter(({ winner, lengthSec }) => winner && isIn(lengthSec, LENGTH_SEC)).length;
  return {
    claim: `most last ${clock(LENGTH_SEC.least)} to ${clock(LENGTH_SEC.most)}`,
    isMet: 2 * within > reports.length,
    found: `${within} of ${reports.length}; ${clock(Math.min(...lengths))} to ${clock(Math.max(...lengths))}, mean ${clock(mean(lengths))}`,
  };
}

function judgeSides(reports: readonly MatchReport[]): Verdict {
  const blue = reports.filter(({ winner }) => winner === 'blue').length;
  const red = reports.filter(({ winner }) => winner === 'red').length;
  // Exactly three of four is still allowed: of 8 matches a side may win 6, but not 7. Matches
  // without a winner count for neither side, yet raise the total.
  return {
    claim: 'neither side wins more than three of four',
    isMet: Math.max(blue, red) <= MOST_WINS * reports.length,
    found: `blue ${blue}, red ${red}`,
  };
}

/** Over all its matches: in a single one a support may well get no kill, and a winner never die. */
function judgeDeeds(heroes: readonly HeroReport[], deed: 'kills' | 'deaths'): Verdict {
  // Adds up by hero across matches and teams. A hero with 0, 2 and 1 kills has a total of 3 and
  // meets the claim, while its first match still appears among the single showings with none.
  const totals = new Map<string, number>();
  for (const hero of heroes) totals.set(hero.heroId, (totals.get(hero.heroId) ?? 0) + hero[deed]);
  const claim = `every hero of the roster ${deed === 'kills' ? 'kills' : 'dies'}`;
  const verdict = judgeEach(claim, [...totals.values()], SOME);
  const without = heroes.filter((hero) => hero[deed] === 0).length;
  // Replaces only the text; whether the claim is met still depends on the totals.
  return { ...verdict, found: `${verdict.found}; none in ${without} of ${heroes.length} single showings` };
}

/** By the clock on the wall: a busy machine makes it worse. */
function judgeSpeed(reports: readonly MatchReport[]): Verdict {
  // The reports hold milliseconds for whole matches, so they are divided by the ticks of all
  // matches together. Long matches thus weigh more than short ones.
  const ticks = sum(reports.map(({ lengthSec }) => lengthSec)) * TICKS_PER_SECOND;
  const botMs = sum(reports.map((report) => report.botMs)) / ticks;
  const tickMs = sum(reports.map((report) => report.totalMs)) / ticks;
  return {
    claim: `the bots take under ${BOT_TICK_MS} ms of a tick`,
    isMet: botMs < BOT_TICK_MS,
    found: `${botMs.toFixed(3)} of ${tickMs.toFixed(3)} ms`,
  };
}

function judgeEach(claim: string, figures: readonly number[], range: Range): Verdict {
  const outside = figures.filter((figure) => !isIn(figure, range)).length;
  // One figure outside is enough to fail: creeps of 60, 70 and 54 miss the claim for laners
  // because of the 54.
  return { claim, isMet: figures.length > 0 && outside === 0, found: spread(figures, outside) };
}

function judgeMost(claim: string, figures: readonly number[], range: Range): Verdict {
  const outside = figures.filter((figure) => !isIn(figure, range)).length;
  // A tie fails: with 2 of 4 matches outside, 4 is not below 4, whereas 2 of 5 outside passes. An
  // empty list fails too, as 0 is not below 0.
  return { claim, isMet: 2 * outside < figures.length, found: spread(figures, outside) };
}

function isIn(figure: number, { least, most = Number.POSITIVE_INFINITY }: Range): boolean {
  // Both limits belong to the range, and without an upper one any figure from the least upwards
  // fits.
  return figure >= least && figure <= most;
}

function spread(figures: readonly number[], outside: number): string {
  if (figures.length === 0) return 'nothing to measure';
  const span = `${Math.min(...figures)} to ${Math.max(...figures)}, mean ${mean(figures).toFixed(1)}`;
  // The number outside comes from the caller, because this function does not know the range.
  return `${span}; ${outside} of ${figures.length} outside`;
}
