/*
 * Turns match reports into aligned text on the terminal, either as a summary or match by match.
 * Row builders pick and average the figures, while row and pair fix the layout that the tables
 * share. Both views end their own part with the idle periods, which the summary cuts to the
 * longest few. The summary then adds the findings about all matches.
 */
import { type PlayTeam, TICKS_PER_SECOND } from '#core/model/basics';
import { SEAT_ROLES, type SeatRole } from '#core/model/systems';
import { clock, mean, percent, print, sum } from '../terminal/report-text';
import { summarizeMatches } from './findings';
import type { HeroReport, MatchReport, TurretFall } from './watched-match';

const SHOWN_IDLE = 4;
const HEROES_IN_A_LINE = 4;

/**
 * Prints tables of matches, roles and heroes, followed by the findings. Pairs of values belong to blue and
 * red.
 */
export function printSummary(reports: readonly MatchReport[]): void {
  const heroes = reports.flatMap((report) => report.heroes);
  // The headings have to stay in the order of the cells in matchRow, just as those of the second
  // table follow roleRow.
  print(row('seed', 'winner', 'length', 'kills', 'dragons', 'barons', 'turrets', 'out of order', 'idle'));
  for (const report of reports) print(matchRow(report));
  print('');
  print(row('role', 'cs at 10', 'least', 'items at 20', 'least', 'wards', 'kills', 'deaths', 'level'));
  for (const role of SEAT_ROLES) {
    const players = heroes.filter((hero) => hero.role === role);
    // A mode may leave a role unfilled, and the mean and minimum of no players would be
    // meaningless.
    if (players.length > 0) print(roleRow(role, players));
  }
  print('\nkills/deaths a match:');
  // The Set keeps each hero once, in order of first appearance. Showings on both teams and in all
  // matches count towards the same mean: 3 and 6 kills in two showings give 4.5.
  const pace = [...new Set(heroes.map(({ heroId }) => heroId))].map((heroId) => {
    const played = heroes.filter((hero) => hero.heroId === heroId);
    const [kills, deaths] = [played.map((hero) => hero.kills), played.map((hero) => hero.deaths)];
    return `${heroId} ${mean(kills).toFixed(1)}/${mean(deaths).toFixed(1)}`;
  });
  for (let i = 0; i < pace.length; i += HEROES_IN_A_LINE) {
    print(`  ${pace.slice(i, i + HEROES_IN_A_LINE).join(', ')}`);
  }
  printIdle(reports, SHOWN_IDLE);
  print('');
  for (const [subject, found] of summarizeMatches(reports)) print(`${subject}: ${found}`);
}

/** Prints each match with its heroes, turrets, epic monsters and idle periods. */
export function printDetail(reports: readonly MatchReport[]): void {
  for (const { seed, heroes, turrets, objectives, winReason } of reports) {
    print(`\nseed ${seed}: ${winReason ?? 'unfinished'}`);
    for (const hero of heroes) print(heroRow(hero));
    print(`  turrets: ${turrets.map(turretText).join(', ')}`);
    print(
      `  epic: ${objectives.map(({ type, team, atSec }) => `${type} ${team} ${clock(atSec)}`).join(', ')}`,
    );
  }
  // With no limit, slice keeps every period.
  printIdle(reports, Number.POSITIVE_INFINITY);
}

function matchRow({ seed, winner, lengthSec, heroes, objectives, turrets, idle }: MatchReport): string {
  // Here the team is the one that made the kill, so it is compared with the side directly.
  const killed = (...types: string[]) =>
    pair((side) => objectives.filter(({ team, type }) => team === side && types.includes(type)).length);
  return row(
    seed,
    winner ?? '-',
    clock(lengthSec),
    pair((side) => sum(heroes.filter(({ team }) => team === side).map(({ kills }) => kills))),
    killed('dragon', 'elder_dragon'),
    killed('baron'),
    pair((side) => turrets.filter(({ team }) => team !== side).length),
    turrets.filter(({ isOutOfOrder }) => isOutOfOrder).length,
    idle.length,
  );
}

function roleRow(role: SeatRole, players: readonly HeroReport[]): string {
  // Heroes whose match ended before the time of the measurement are dropped, so the mean and the
  // minimum cover only those that reached it. If none did, the cells show a dash.
  const creeps = players.flatMap(({ csAt10 }) => csAt10 ?? []);
  const items = players.flatMap(({ itemsAt20 }) => itemsAt20 ?? []);
  const average = (key: 'wards' | 'kills' | 'deaths' | 'level') =>
    mean(players.map((player) => player[key])).toFixed(1);
  return row(
    role,
    creeps.length > 0 ? mean(creeps).toFixed(0) : '-',
    creeps.length > 0 ? Math.min(...creeps) : '-',
    items.length > 0 ? mean(items).toFixed(1) : '-',
    items.length > 0 ? Math.min(...items) : '-',
    average('wards'),
    average('kills'),
    average('deaths'),
    average('level'),
  );
}

function printIdle(reports: readonly MatchReport[], most: number): void {
  // Copies the seed into each period, since after flattening and sorting by length nothing else
  // would tell which match it came from.
  const stretches = reports
    .flatMap(({ seed, idle }) => idle.map((stretch) => ({ seed, ...stretch })))
    .sort((a, b) => b.seconds - a.seconds);
  print(`\nidle for 30 s or more: ${stretches.length}`);
  for (const { seed, heroId, team, role, fromTick, seconds, x, y, intent, order } of stretches.slice(
    0,
    most,
  )) {
    const place = `(${Math.round(x)}, ${Math.round(y)})`;
    const time = `tick ${fromTick}, ${clock(fromTick / TICKS_PER_SECOND)}`;
    print(
      `  seed ${seed}, ${time}: ${team} ${role} ${heroId} ${seconds} s at ${place}, ${intent}, ${order ?? '-'}`,
    );
  }
}

function heroRow(hero: HeroReport): string {
  const { team, role, heroId, level, kills, deaths, assists, cs, csAt10, wards, gold, items, intents } = hero;
  const score = `${kills}/${deaths}/${assists}`;
  // The intents arrive sorted by frequency, so the first four are the most frequent.
  const about = intents.slice(0, 4).map(([intent, share]) => `${intent} ${percent(share)}`);
  return `  ${team} ${role} ${heroId}: level ${level}, ${score}, cs ${csAt10 ?? '-'} then ${cs}, wards ${wards}, gold ${Math.round(gold)}, ${items.join(' ')}; ${about.join(', ')}`;
}

function turretText({ team, lane, tier, atSec, isOutOfOrder }: TurretFall): string {
  return `${team} ${lane} ${tier} ${clock(atSec)}${isOutOfOrder ? ' (out of order)' : ''}`;
}

/**
 * The first cell is aligned left in 9 characters and the others right in 13, so a row of nine
 * cells is 113 wide. Longer text is not cut and pushes the rest of its row to the right.
 */
function row(first: string | number, ...cells: (string | number)[]): string {
  return String(first).padEnd(9) + cells.map((cell) => String(cell).padStart(13)).join('');
}

/**
 * Blue always comes first. For turrets, matchRow passes a count of those the other side lost: if
 * blue lost 2 and red 7, the cell reads 7:2.
 */
function pair(count: (team: PlayTeam) => number): string {
  return `${count('blue')}:${count('red')}`;
}
