/*
 * Runs the match command in a child process and compares what it prints with matches played in the
 * test's own process. State hashes at fixed ticks are the main measure: if they are equal, two
 * ways of playing a seed agree. Other tests seat bots in a world directly, without the command.
 */
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { autostartLaunch } from '#app/boot/autostart';
import { LocalCoreHost } from '#battle/host/local-core-host';
import { localCoreConfigOf } from '#battle/launch-config';
import { MatchWorld } from '#core/world/match-world';
import { hashWorldState } from '#core/world/state-hash';
import { ReplayTransport } from '#shared/replay/replay-transport';
import { decodeSnapshotFrame } from '#shared/wire/snapshot-codec';
import { createSnapshotDecodeState } from '#shared/wire/snapshot-state';
import { EntityKind } from '#shared/wire/wire-enums';
import { seatBots } from './matches/match-seats';

/**
 * `spawnSync` does not throw when the command exits with an error, so callers can check the
 * status. The script path is relative: the tests must run from the directory that holds `tools`.
 */
function runMatch(...options: string[]) {
  const { status, stdout, stderr } = spawnSync(
    process.execPath,
    ['--import', 'tsx', 'tools/match.ts', ...options],
    { encoding: 'utf8' },
  );
  return { status, stdout, stderr };
}

test('prints one object for a match, which is the same for the same seed', () => {
  const options = ['--json', '--seed', '7', '--minutes', '1', '--red', 'hard', '--blue-heroes', 'vagner'];
  const first = JSON.parse(runMatch(...options).stdout);
  const figure = expect.any(Number);
  // One minute has 1800 ticks, 30 a second. It ends long before the heap sample at five minutes,
  // hence the null; timings vary, so only their type is checked.
  expect(first).toEqual({
    modeId: 'classic_5v5',
    seed: 7,
    ticks: 1800,
    winner: null,
    winReason: null,
    wallSec: figure,
    realTimeFactor: figure,
    tickMs: { mean: figure, median: figure, p99: figure, max: figure },
    heapMb: { after5min: null, end: figure },
    hashes: expect.any(Array),
    heroes: expect.any(Array),
    events: expect.objectContaining({ Cast: figure }),
  });
  expect(first.hashes.map(({ tick }: { tick: number }) => tick)).toEqual([900, 1800]);
  expect(first.heroes).toHaveLength(10);
  expect(first.heroes[0]).toMatchObject({ heroId: 'vagner', team: 'blue', seat: 'top' });
  // Only the hashes are compared, since timings and heap size differ between runs.
  expect(JSON.parse(runMatch(...options).stdout).hashes).toEqual(first.hashes);
});

test('plays the match that the page shows for the same seed', () => {
  const tiers = ['--blue', 'hard', '--red', 'hard'];
  const { hashes } = JSON.parse(runMatch('--json', '--seed', '7', '--minutes', '2', ...tiers).stdout);
  const match = localCoreConfigOf(
    autostartLaunch(new URLSearchParams('autostart=spectate&seed=7&tier=hard')),
  );
  const host = new LocalCoreHost(match, { onWelcome() {}, onFrame() {}, onCmdAck() {}, onOver() {} });
  expect(hashes).toHaveLength(4);
  for (const { tick, hash } of hashes) {
    // A sixtieth of a second is half a tick, so the steps are small enough to stop at the exact
    // tick of each hash.
    while (host.world.tick < tick) host.stepRealTime(1 / 60);
    expect(hashWorldState(host.world)).toBe(hash);
  }
});

test('every bot, the first one too, plays with the rune page of its hero', () => {
  const world = new MatchWorld({ modeId: 'classic_5v5', seed: 7 });
  for (const { hero } of seatBots(world, { tiers: { blue: 'hard', red: 'hard' } }))
    expect(hero.runePage).toBe(hero.heroDef!.defaultRunePage);
});

test.each([
  ['classic_1v1', ['mid', 'mid']],
  ['classic_3v3', ['top', 'jungle', 'bot', 'top', 'jungle', 'bot']],
])('bots of %s only take lanes that the map has', (modeId, roles) => {
  // `seatBots` asks for a role by seat index, such as top for the only seat of a 1v1 team; the
  // role expected here is the one that the attached seat ends up with.
  const players = seatBots(new MatchWorld({ modeId, seed: 7 }), { tiers: { blue: 'hard', red: 'hard' } });
  expect(players.map(({ seat }) => seat.role)).toEqual(roles);
});

function placesOf(units: readonly { id: number; alive: boolean; x: number; y: number }[]): number[][] {
  return units.filter(({ alive }) => alive).map(({ id, x, y }) => [id, Math.round(x), Math.round(y)]);
}

test('records a replay that shows the same units', async () => {
  const path = join(mkdtempSync(join(tmpdir(), 'match-')), 'match.replay');
  const { hashes } = JSON.parse(runMatch('--json', '--seed', '5', '--minutes', '1', '--replay', path).stdout);
  const world = new MatchWorld({ seed: 5 });
  seatBots(world, { tiers: { blue: 'normal', red: 'normal' } });

  const replay = new ReplayTransport(readFileSync(path));
  const shown = createSnapshotDecodeState();
  replay.onFrame((snapshot) => void decodeSnapshotFrame(snapshot, shown));
  await replay.connect();
  replay.seek(replay.getDurationMs());
  // The last frame may come a few ticks before the end, so the world stops at that frame's tick
  // for the comparison and only then goes on to 1800.
  while (world.tick < shown.lastTick) world.stepTick();
  expect(shown.lastTick).toBeGreaterThan(1790);
  const units = [...shown.entities.values()].filter(({ kind }) => kind < EntityKind.Zone);
  expect(placesOf(units)).toEqual(placesOf(world.units));
  while (world.tick < 1800) world.stepTick();
  // This world was played without a recording, so equal hashes show that recording does not alter
  // the match.
  expect(hashWorldState(world)).toBe(hashes.at(-1).hash);
});

// `toString` is a name that plain objects inherit, so a lookup that ignores this would accept it
// as a hero.
test.each([
  ['--mode', 'no_mode'],
  ['--blue', 'godlike'],
  ['--red-heroes', 'toString'],
])('refuses %s %s with one clear line', (...options) => {
  const { status, stdout, stderr } = runMatch(...options);
  expect(status).toBe(2);
  expect(stdout).toBe('');
  expect(stderr.trim().split('\n')).toHaveLength(1);
  expect(stderr).toContain(options[1]);
});
