/*
 * Drives a BattleRun as a native app would, with actions, delivered messages and frames, and
 * checks the parsed frames. In the online tests, dial sets up the run and refuse speaks for the
 * server. The offline tests start a local match, and practise first walks the hero to his
 * opponent. Time is faked throughout, so a test must advance the clock itself and then ask for a
 * frame to see the result.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OfflineCoreTransport } from '#battle/host/offline-core-transport';
import { BattleRun } from '#native/battle-run';
import type { HostFrame } from '#native/host-frame';
import { HostPlatformShim } from '#native/platform-shim';
import { readStartConfig } from '#native/start-config';
import { encodeServerMessage, type Sent } from '#server/battles/wire';

// The fake timers must be there before a run is created, because its constructor already starts to
// connect.
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/** An online battle. The test plays the part of its server. */
function dial() {
  const platform = new HostPlatformShim();
  const config = { matchId: 'm', wsUrl: 'ws://here', token: 'old' };
  const run = new BattleRun(readStartConfig(JSON.stringify(config)), platform);
  const frame = (): HostFrame => JSON.parse(run.frame(0.02));
  const hear = async (message: Sent) => {
    // The platform takes text, so the bytes travel as latin1, one character for each byte.
    platform.deliver('message', Buffer.from(encodeServerMessage(message)).toString('latin1'));
    // Advancing by nothing still lets promises and timers that are due finish before the test goes
    // on.
    await vi.advanceTimersByTimeAsync(0);
  };
  /** The server refuses the current connection with this code and closes it. */
  const refuse = async (code: string) => {
    await vi.advanceTimersByTimeAsync(0);
    platform.deliver('open', '');
    // The error has to arrive before the close, because its code decides the status in takeNotice.
    await hear({ t: 'error', code, message: code });
    platform.deliver('close', '');
    // BattleRun.frame is what runs the platform's due timers. So after six seconds one frame is
    // needed to let a reconnection begin, and the last advance lets it settle.
    await vi.advanceTimersByTimeAsync(6000);
    run.frame(0.02);
    await vi.advanceTimersByTimeAsync(0);
  };
  return { run, frame, refuse };
}

// The first code is among the kicks and the second among the refusals, so they differ in status,
// but both leave the connection closed. The third is in neither set: the status stays empty and a
// second socket is opened.
test.each([
  ['other_device_login', { status: 'kicked', connection: 'closed', socketEpoch: 1 }],
  ['tribunal_sanction', { status: 'failed', connection: 'closed', socketEpoch: 1 }],
  ['server_busy', { status: '', connection: 'reconnecting', socketEpoch: 2 }],
])('a server that says %s leaves %j', async (code, expected) => {
  const { frame, refuse } = dial();
  await refuse(code);
  expect(frame()).toMatchObject(expected);
});

test('a refused token may be renewed, time and again; the same one again fails the battle', async () => {
  const { run, frame, refuse } = dial();
  for (const token of ['new', 'newer']) {
    await refuse('auth_failed');
    // The epoch is taken out to compare it with the one after the renewal.
    const { socketEpoch, ...waiting } = frame();
    expect(waiting).toMatchObject({ status: '', needTokenRefresh: true });
    // A different token clears the flag and resolves the promise that refreshToken waits for, so
    // the next socket can be dialled.
    run.updateAccess(token);
    await vi.advanceTimersByTimeAsync(0);
    expect(frame()).toMatchObject({ needTokenRefresh: false, socketEpoch: socketEpoch + 1 });
  }
  await refuse('auth_failed');
  // The loop ended with 'newer', so this is no new token and needTokenRefresh stays set. The next
  // auth_failed finds it set and fails the battle.
  run.updateAccess('newer');
  await refuse('auth_failed');
  expect(frame()).toMatchObject({ status: 'failed', needTokenRefresh: true });
});

test('a server that never answers fails the battle, and its socket is closed', async () => {
  const { frame } = dial();
  expect(frame()).toMatchObject({ socketEpoch: 1, closeSocketEpoch: 0, connection: 'connecting' });
  // No message is delivered in this time. Afterwards closeSocketEpoch equals the number of the
  // socket that was opened, 1.
  await vi.advanceTimersByTimeAsync(10_001);
  expect(frame()).toMatchObject({ status: 'failed', closeSocketEpoch: 1, connection: 'closed' });
});

test('refused pings leave no marker, also on a slow line, and both sides are valued alike', async () => {
  // Kept from before the spy replaces it, because the held batches are passed to it below.
  const { sendCmdBatch } = OfflineCoreTransport.prototype;
  // Nothing reaches the match for now, so all markers are on display before the first refusal can
  // come back.
  const line = vi.spyOn(OfflineCoreTransport.prototype, 'sendCmdBatch').mockImplementation(() => {});
  const config = { modeId: 'classic_1v1', hero: 'lyra', seed: 3 };
  const run = new BattleRun(readStartConfig(JSON.stringify(config)), new HostPlatformShim());
  await vi.advanceTimersByTimeAsync(0);
  const frame = (): HostFrame => JSON.parse(run.frame(0.1));
  const [own, enemy] = frame().scoreboard!;
  expect(own!.gold).toBe(enemy!.gold);
  for (let x = 1000; x <= 8000; x += 1000) run.action('ping', x, 900, 2);
  // Each batch goes to the transport on which it was sent, which the spy recorded as the context
  // of the call.
  for (const [index, [bytes]] of line.mock.calls.entries())
    sendCmdBatch.call(line.mock.contexts[index]!, bytes);
  line.mockRestore();
  // Eight pings were sent, and the last two, at 7000 and 8000, are refused. Their markers are
  // found by order number and dropped.
  expect(new Set(frame().pings.map(({ x }) => x))).toEqual(new Set([1000, 2000, 3000, 4000, 5000, 6000]));
});

/** In practice, within range of the dummy. */
async function practise() {
  const config = { modeId: 'training', hero: 'lyra' };
  const run = new BattleRun(readStartConfig(JSON.stringify(config)), new HostPlatformShim());
  await vi.advanceTimersByTimeAsync(0);
  // Plays 20 frames for each second, so 1.5 seconds are 30 frames of 50 ms, and returns the last
  // one. The clock moves before each frame, so that its timers are already due. The time must be
  // long enough for at least one frame.
  const play = (seconds: number): HostFrame => {
    let frame = '';
    for (let left = Math.round(20 * seconds); left > 0; left--) {
      vi.advanceTimersByTime(50);
      frame = run.frame(0.05);
    }
    return JSON.parse(frame);
  };
  play(1);
  // The attacks in the tests below aim at this same point.
  run.action('move', 7400, 7400, 0);
  play(30);
  return { run, play };
}

test.each([
  ['repeats itself', 'stick', true],
  ['is let go', 'stop', false],
  ['is held still', undefined, true],
])('a joystick that %s after an attack waits for the blow', async (_, kind, walksOn) => {
  const { run, play } = await practise();
  run.action('stick', -1, -1, 0);
  run.action('attack', 7400, 7400, 0);
  // Without a kind the stick simply stays where it was before the attack.
  if (kind) run.action(kind, -1, -1, 0);
  const heroes = (seconds: number) => play(seconds).units.filter(([, unitKind]) => unitKind === 'hero');
  // Relies on the order of the units in the frame: the player's hero comes first, the dummy
  // second.
  const [hero, dummy] = heroes(1);
  // In a unit row, index 3 is x, 5 the health and 6 the maximum health.
  expect(dummy![5]).toBeLessThan(dummy![6]);
  // The hero had walked towards 7400, so less than 7350 means that the stick has carried him away
  // again.
  expect(hero![3] < 7350).toBe(walksOn);
  // Whoever stands still goes on striking.
  expect(heroes(1.5)[1]![5] < dummy![5]).toBe(!walksOn);
});

test.each([
  ['back to the enemy lets the hero strike', -1, true],
  ['away from him lets the hero flee', 1, false],
])('a joystick that turns %s after an attack', async (_, side, strikes) => {
  const { run, play } = await practise();
  run.action('stick', side, side, 0);
  run.action('attack', 7400, 7400, 0);
  // For side -1 the stick goes from (-1, -1) over (-1, 1) and (0, 1) to (1, 1), so it ends
  // opposite to where it began. Side 1 is the mirror image.
  for (const step of [1, 0, -1]) run.action('stick', side * step, -side, 0);
  const dummy = play(1).units.filter(([, unitKind]) => unitKind === 'hero')[1]!;
  expect(dummy[5] < dummy[6]).toBe(strikes);
});

test('an attack tapped just before a steered hero can strike again is his next blow, unless he recalls', async () => {
  const { run, play } = await practise();
  // Taps an attack and at once gives a further input, by default steering, then reads the hero and
  // the dummy's health after the given time.
  const strike = (seconds: number, next = 'stick') => {
    run.action('attack', 7400, 7400, 0);
    run.action(next, 1, 0, 0);
    const { hero, units } = play(seconds);
    return { hero, health: units.filter(([, unitKind]) => unitKind === 'hero')[1]![5] };
  };
  run.action('stick', 1, 0, 0);
  // This is attacks per second, so 1 / as is the time from one attack to the next.
  const { as } = play(0.1).hero!;
  // Stops 0.1 seconds short of that time, so the next attack is tapped while the hero cannot
  // strike yet.
  const { health } = strike(1 / as - 0.1);
  const second = strike(1 / as);
  expect(second.health).toBeLessThan(health);
  expect(strike(0.5, 'recall').hero!.recall).toBeGreaterThan(0);
});

test('a joystick that is let go right after a tap on recall does not prevent it', async () => {
  const { run, play } = await practise();
  run.action('stick', -1, -1, 0);
  run.action('recall', 0, 0, 0);
  run.action('stick', -1, -1, 0);
  play(0.3);
  run.action('stop', 0, 0, 0);
  expect(play(1).hero!.recall).toBeGreaterThan(0);
});

test.each([
  ['right after a flash finds its target there', [4, 5], true],
  ['without a target during a skill does not wait for a later flash', [2, 5, 4], false],
])('a spell tapped %s', async (_, slots, strikes) => {
  const { run, play } = await practise();
  // Slot 2 needs a rank, or orderCast would give no order for it in the second case.
  run.action('learn', 0, 0, 2);
  run.action('move', 6800, 6800, 0);
  play(5);
  for (const slot of slots) {
    run.action('cast', 7715, 7715, slot);
    play(0.1);
  }
  // Slot 5 holds the spell under test, and a running cooldown shows that it was cast.
  expect(play(2).hero!.cd[5]! > 0).toBe(strikes);
});
