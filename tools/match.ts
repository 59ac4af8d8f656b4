/*
 * Turns the command line into a request, plays the match as fast as it can and prints the result
 * as JSON or as a summary. The options are checked before the world exists, so a wrong one costs
 * no match. The world then steps tick by tick until a team wins or the time is up, while timings,
 * state hashes and event counts are gathered beside it. The work starts as soon as the module is
 * loaded.
 */
import { writeFileSync } from 'node:fs';
import { parseArgs } from 'node:util';
import { sharedHeroRegistry } from '#core/heroes/hero-roster';
import { MODE_IDS } from '#core/map/mode-rules';
import { type PlayTeam, TICKS_PER_SECOND } from '#core/model/basics';
import { MatchWorld } from '#core/world/match-world';
import { hashWorldState } from '#core/world/state-hash';
import { usedHeapMb } from './bench/used-heap';
import { MatchRecording } from './matches/match-recording';
import { BOT_TIERS, seatBots } from './matches/match-seats';
import { fail, known, orFail, wholeNumber } from './terminal/cli-options';

/*
 * Plays a whole match of bots without a screen:
 *
 *   npm run -s match -- --mode classic_5v5 --seed 7 --blue hard --red hard --minutes 40 --json
 *
 * --blue-heroes and --red-heroes accept hero ids, separated by commas. --hash-every sets the number of ticks
 * between two state hashes. --replay names a file for a replay of the match. The same options always give the
 * same match.
 */

const HEAP_SAMPLE_SEC = 300;

interface MatchRequest {
  modeId: string;
  seed: number;
  minutes: number;
  hashEvery: number;
  tiers: Record<PlayTeam, string>;
  heroIds: Record<PlayTeam, string[]>;
  /** File for the replay; empty for none. */
  replay: string;
}

/**
 * These lines run during loading, so constants that the functions below read must be declared
 * above them; function declarations are available anyway.
 */
const { json, ...request } = readRequest();
const result = playMatch(request);
if (json) process.stdout.write(`${JSON.stringify(result)}\n`);
else printSummary(result);

function playMatch({ modeId, seed, minutes, hashEvery, tiers, heroIds, replay }: MatchRequest) {
  const world = new MatchWorld({ modeId, seed });
  const players = seatBots(world, { tiers, heroIds });
  const recording = replay ? new MatchRecording(world, players) : undefined;
  // At 30 ticks a second, 40 minutes give 72,000 ticks.
  const lastTick = Math.round(minutes * 60 * TICKS_PER_SECOND);
  const tickMs: number[] = [];
  const hashes: { tick: number; hash: string }[] = [];
  const events: Record<string, number> = {};
  let heapAfter5Min: number | null = null;

  const startedAt = performance.now();
  while (!world.winner && world.tick < lastTick) {
    const tickStartedAt = performance.now();
    world.stepTick();
    // Only the step itself counts here; `wallSec` also includes hashing and recording.
    tickMs.push(performance.now() - tickStartedAt);
    // With a recording, the tick's events come from `capture`, otherwise from the world directly.
    // Just one of the two runs, so the events are fetched once per tick.
    for (const { type } of recording?.capture() ?? world.drainEvents())
      events[type] = (events[type] ?? 0) + 1;
    // A match that ends between two multiples gets no hash for its last tick: with 900, a win at
    // tick 2000 leaves hashes at 900 and 1800.
    if (world.tick % hashEvery === 0) hashes.push({ tick: world.tick, hash: hashWorldState(world) });
    // This is tick 9000; a match that ends earlier reports null.
    if (world.tick === HEAP_SAMPLE_SEC * TICKS_PER_SECOND) heapAfter5Min = usedHeapMb();
  }
  const wallSec = (performance.now() - startedAt) / 1000;
  recording?.write(replay);

  return {
    modeId,
    seed,
    ticks: world.tick,
    winner: world.winner,
    winReason: world.winReason,
    wallSec: rounded(wallSec),
    realTimeFactor: rounded(world.timeSec / wallSec),
    tickMs: summarise(tickMs),
    heapMb: { after5min: heapAfter5Min, end: usedHeapMb() },
    hashes,
    heroes: players.map(({ hero, seat }) => ({
      heroId: hero.heroId,
      team: hero.team,
      seat: seat.role,
      level: hero.level,
      kills: hero.kills,
      deaths: hero.deaths,
      assists: hero.assists,
      cs: hero.cs,
      goldEarned: Math.round(hero.totalGoldEarned),
      itemIds: [...hero.inventory, hero.trinket].flatMap((item) => (item ? [item.itemId] : [])),
    })),
    events,
  };
}

// ---------------------------------------------------------------- options

function readRequest(): MatchRequest & { json: boolean } {
  const options = readOptions();
  // `hashEvery` is at least 1, because a remainder by 0 is NaN and no hash would ever be taken.
  return {
    modeId: known('mode', options.mode, MODE_IDS),
    seed: wholeNumber('seed', options.seed),
    minutes: wholeNumber('minutes', options.minutes),
    hashEvery: Math.max(1, wholeNumber('hash-every', options['hash-every'])),
    tiers: { blue: known('tier', options.blue, BOT_TIERS), red: known('tier', options.red, BOT_TIERS) },
    heroIds: { blue: heroList(options['blue-heroes']), red: heroList(options['red-heroes']) },
    replay: writable(options.replay),
    json: options.json,
  };
}

function readOptions() {
  // `parseArgs` throws on an unknown option or a missing value, so it runs inside `orFail`.
  // Numbers arrive as text and are converted in `readRequest`.
  return orFail(
    () =>
      parseArgs({
        options: {
          mode: { type: 'string', default: 'classic_5v5' },
          seed: { type: 'string', default: '1' },
          blue: { type: 'string', default: 'normal' },
          red: { type: 'string', default: 'normal' },
          minutes: { type: 'string', default: '40' },
          'blue-heroes': { type: 'string', default: '' },
          'red-heroes': { type: 'string', default: '' },
          'hash-every': { type: 'string', default: '900' },
          replay: { type: 'string', default: '' },
          json: { type: 'boolean', default: false },
        },
      }).values,
  );
}

function heroList(text: string): string[] {
  // Splitting an empty text gives one empty id, which the filter removes. Gaps vanish as well:
  // `a,,b` gives two ids, and `b` takes the second seat.
  const ids = text.split(',').filter((id) => id !== '');
  for (const id of ids) if (!sharedHeroRegistry.has(id)) fail(`unknown hero "${id}"`);
  return ids;
}

/** Checked before the match, because finding out only afterwards would waste it. */
function writable(path: string): string {
  // Writing nothing shows that the path can be written, but it also empties a file that is already
  // there.
  if (path) orFail(() => writeFileSync(path, ''));
  return path;
}

// ---------------------------------------------------------------- figures

function summarise(values: readonly number[]) {
  const sorted = [...values].sort((a, b) => a - b);
  // Takes the value at a share of the sorted list without interpolating: of 1800 values, the
  // median is at index 899 and p99 at 1781. Without any ticks the result is 0.
  const at = (share: number) => rounded(sorted[Math.floor(share * (sorted.length - 1))] ?? 0);
  const sum = sorted.reduce((total, value) => total + value, 0);
  return { mean: rounded(sum / Math.max(1, sorted.length)), median: at(0.5), p99: at(0.99), max: at(1) };
}

function rounded(value: number): number {
  return Math.round(value * 1000) / 1000;
}

function printSummary(match: ReturnType<typeof playMatch>): void {
  const { modeId, seed, ticks, winner, winReason, wallSec, realTimeFactor, tickMs } = match;
  // For example, 1950 ticks are 65 seconds, shown as 1:05.
  const minutes = Math.floor(ticks / TICKS_PER_SECOND / 60);
  const seconds = Math.floor(ticks / TICKS_PER_SECOND) % 60;
  const outcome = winner ? `${winner} wins (${winReason})` : 'no winner';
  console.log(`${modeId}, seed ${seed}: ${outcome} after ${minutes}:${String(seconds).padStart(2, '0')}`);
  console.log(`${wallSec} s, ${realTimeFactor} times real time; tick ms: ${JSON.stringify(tickMs)}`);
  console.table(match.heroes.map(({ itemIds, ...hero }) => ({ ...hero, items: itemIds.join(' ') })));
  console.log(match.events);
}
