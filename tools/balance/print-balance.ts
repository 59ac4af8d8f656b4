/*
 * Turns match scores into text tables and picks out the heroes whose teams lead too rarely or too
 * often. Each match is first split into one result per hero, which holds its margins and a
 * reference to the match. The results are then grouped by name, and each column reduces a group to
 * one cell. Figures with a standard error go through perMatch, which uses the match reference to
 * tell samples apart.
 */
import { DEFAULT_HERO_ROSTER_IDS } from '#core/heroes/hero-roster';
import { getBotHeroProfile } from '#core/heroes/profiles/bot-hero-profiles';
import { enemyTeam, type PlayTeam } from '#core/model/basics';
import { print, sum } from '../terminal/report-text';
import { type Estimate, fitWorths, meanOf } from './estimates';
import { SEATS } from './line-ups';
import type { HeroScore, MatchScore } from './scored-match';

/** A hero is fair if its team leads in gold in between these shares of its matches. */
const FAIR_SHARE = { least: 0.42, most: 0.58 };

/** One hero in one match. */
interface HeroResult {
  /**
   * The object itself identifies the match when matches are counted or samples formed, so all
   * results of a match must share it.
   */
  match: MatchScore;
  atTen: HeroScore;
  atEnd: HeroScore;
  /** Lead in gold after ten minutes: of the team, and over the hero in the opposite seat. */
  teamMargin: number;
  seatMargin: number;
}

type Group = readonly [name: string, results: HeroResult[]];
type Column = readonly [title: string, cell: (results: HeroResult[]) => string];

/** Prints the tables; returns the heroes that are not fair. */
export function printBalance(matches: readonly MatchScore[]): string[] {
  const results = matches.flatMap(resultsOf);
  const heroes = groupBy(results, DEFAULT_HERO_ROSTER_IDS, ({ heroId }) => heroId);
  const sides = groupBy(results, ['blue', 'red'], ({ team }) => team);
  // Several heroes can have the same class; the set leaves one row for each class.
  const classes = groupBy(results, [...new Set(DEFAULT_HERO_ROSTER_IDS.map(classOf))], ({ heroId }) =>
    classOf(heroId),
  );
  const seats = SEATS.flatMap((role) =>
    DEFAULT_HERO_ROSTER_IDS.map((heroId) => heroInSeat({ role, heroId })),
  );
  // Only blue heroes are grouped here, as the empty name of a red one matches no seat. With both
  // sides, each lead would cancel out against the rival's, and every row would show 50 %.
  const blueSeats = groupBy(results, SEATS, ({ team, role }) => (team === 'blue' ? role : ''));
  const withWorth = [...AT_TEN, worthColumn(matches)];

  print(`${matches.length} matches at 10:00; ± is one standard error`);
  printTable('hero', heroes, withWorth);
  printTable('side', sides, AT_TEN);
  printTable('class', classes, AT_TEN);
  printTable('seat', groupBy(results, seats, heroInSeat), withWorth);
  printTable('blue seat', blueSeats, AT_TEN);
  // If no match has a winner, this table would show 50 % wins for everyone, so it is left out.
  if (matches.some(({ winner }) => winner)) printTable('whole matches', heroes, AT_END);

  // Heroes without results have no group and are therefore never listed. The mean alone decides,
  // whatever its standard error.
  const unfair = heroes.filter(([, played]) => !isFair(teamLeads(played).value)).map(([heroId]) => heroId);
  const { least, most } = FAIR_SHARE;
  print(`\nteam leads outside ${percent(least)} to ${percent(most)} %: ${unfair.join(', ') || 'nobody'}`);
  return unfair;
}

/**
 * Relies on both lists of a score having the same heroes in the same order, and on both teams
 * filling the same roles, each once. With 4200 gold against 3900 in a seat, one hero gets a seat
 * margin of 300 and its rival -300.
 */
function resultsOf(match: MatchScore): HeroResult[] {
  return match.atTen.map((atTen, index) => {
    const { team, role, gold } = atTen;
    const rival = match.atTen.find((hero) => hero.team !== team && hero.role === role)!;
    const teamMargin = goldOf(match, team) - goldOf(match, enemyTeam(team));
    return { match, atTen, atEnd: match.atEnd[index]!, teamMargin, seatMargin: gold - rival.gold };
  });
}

function teamOf({ atTen }: MatchScore, side: PlayTeam): HeroScore[] {
  return atTen.filter(({ team }) => team === side);
}

function goldOf(match: MatchScore, side: PlayTeam): number {
  return sum(teamOf(match, side).map(({ gold }) => gold));
}

function heroInSeat({ role, heroId }: Pick<HeroScore, 'role' | 'heroId'>): string {
  return `${role} ${heroId}`;
}

function classOf(heroId: string): string {
  return getBotHeroProfile(heroId).archetype;
}

/**
 * Rows keep the order of the names. Names without results are dropped, since a mean over no
 * samples would be NaN.
 */
function groupBy(
  results: HeroResult[],
  names: readonly string[],
  nameOf: (hero: HeroScore) => string,
): Group[] {
  return names
    .map((name): Group => [name, results.filter(({ atTen }) => nameOf(atTen) === name)])
    .filter(([, members]) => members.length > 0);
}

function isFair(share: number): boolean {
  return share >= FAIR_SHARE.least && share <= FAIR_SHARE.most;
}

// ---------------------------------------------------------------- columns

const AT_TEN: readonly Column[] = [
  ['matches', (results) => String(new Set(results.map(({ match }) => match)).size)],
  ['team leads %', (results) => shareText(teamLeads(results))],
  ['team gold', (results) => marginText(perMatch(results, ({ teamMargin }) => teamMargin))],
  ['seat leads %', (results) => shareText(perMatch(results, ({ seatMargin }) => leadOf(seatMargin)))],
  ['seat gold', (results) => marginText(perMatch(results, ({ seatMargin }) => seatMargin))],
  ['gold', (results) => average(results, 'atTen', 'gold').toFixed(0)],
  ['creeps', (results) => average(results, 'atTen', 'creeps').toFixed(0)],
  ['k/d/a', (results) => scoreText(results, 'atTen')],
];

const AT_END: readonly Column[] = [
  ['matches', (results) => String(new Set(results.map(({ match }) => match)).size)],
  ['wins %', (results) => shareText(perMatch(results, winOf))],
  ['gold', (results) => average(results, 'atEnd', 'gold').toFixed(0)],
  ['creeps', (results) => average(results, 'atEnd', 'creeps').toFixed(0)],
  ['k/d/a', (results) => scoreText(results, 'atEnd')],
];

/**
 * The gold that a hero earns its team compared with others in the same position: the number used for
 * balancing.
 */
function worthColumn(matches: readonly MatchScore[]): Column {
  // Fitted once, then used by every row. The names contain the seat, so a hero has a separate
  // worth for each role it played. Its row in the hero table averages them by frequency: 30
  // matches worth +200 and 10 worth -200 give +100.
  const worths = fitWorths(
    matches.map((match) => ({
      ones: teamOf(match, 'blue').map(heroInSeat),
      others: teamOf(match, 'red').map(heroInSeat),
      margin: goldOf(match, 'blue') - goldOf(match, 'red'),
    })),
  );
  return [
    'worth',
    (results) => signed(meanOf(results.map(({ atTen }) => worths.get(heroInSeat(atTen))!)).value),
  ];
}

function teamLeads(results: HeroResult[]): Estimate {
  return perMatch(results, ({ teamMargin }) => leadOf(teamMargin));
}

/** A tie counts as half a lead. */
function leadOf(margin: number): number {
  // The signs -1, 0 and 1 become 0, 0.5 and 1.
  return (Math.sign(margin) + 1) / 2;
}

/**
 * A match without a winner counts as half a win, like a tie in gold.
 */
function winOf({ match: { winner }, atEnd: { team } }: HeroResult): number {
  return winner ? Number(winner === team) : leadOf(0);
}

/** Results of heroes in the same match depend on each other, so together they count as one sample. */
function perMatch(results: HeroResult[], measure: (result: HeroResult) => number): Estimate {
  // The five heroes of a team share one team margin; counted singly, they would make the standard
  // error look too small. If two heroes of a class meet on opposite sides, their leads of 1 and 0
  // become one sample of 0.5.
  const samples = new Map<MatchScore, number[]>();
  for (const result of results)
    samples.set(result.match, [...(samples.get(result.match) ?? []), measure(result)]);
  return meanOf([...samples.values()].map((values) => meanOf(values).value));
}

type Moment = 'atTen' | 'atEnd';

/**
 * Every result weighs the same here, unlike in perMatch, where a match with two members of the
 * group counts no more than a match with one.
 */
function average(
  results: HeroResult[],
  moment: Moment,
  count: 'gold' | 'creeps' | (typeof SCORE)[number],
): number {
  return meanOf(results.map((result) => result[moment][count])).value;
}

const SCORE = ['kills', 'deaths', 'assists'] as const;

function scoreText(results: HeroResult[], moment: Moment): string {
  return SCORE.map((count) => average(results, moment, count).toFixed(1)).join('/');
}

// ---------------------------------------------------------------- text

function printTable(title: string, groups: readonly Group[], columns: readonly Column[]): void {
  const rows = [
    [title, ...columns.map(([name]) => name)],
    ...groups.map(([name, results]) => [name, ...columns.map(([, cell]) => cell(results))]),
  ];
  // The widest cell of a column sets its width, title included, so all cells must be finished text
  // before the first row is printed.
  const widths = rows[0]!.map((_, i) => Math.max(...rows.map((row) => row[i]!.length)));
  print('');
  for (const row of rows) {
    print(row.map((cell, i) => (i === 0 ? cell.padEnd(widths[i]!) : cell.padStart(widths[i]!))).join('  '));
  }
}

function shareText({ value, error }: Estimate): string {
  return `${percent(value, 1)} ± ${percent(error, 1)}`;
}

function marginText({ value, error }: Estimate): string {
  // The padding keeps the ± signs of a column aligned for errors up to 999.
  return `${signed(value)} ± ${error.toFixed(0).padStart(3)}`;
}

function percent(share: number, digits = 0): string {
  // Takes a share, not a percentage: 0.5234 with one digit becomes 52.3.
  return (100 * share).toFixed(digits);
}

function signed(value: number): string {
  // toFixed brings its own minus, so only the plus is added: 85.2 becomes +85, and 0 becomes +0.
  return `${value < 0 ? '' : '+'}${value.toFixed(0)}`;
}
