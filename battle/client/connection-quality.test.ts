/*
 * Checks the measured round trip, jitter and loss of a connection, and the grade derived from
 * them. Most cases feed made-up answers straight into the class; the loss count and the local
 * match run through a staged client, whose clock has to be moved by hand for pings to become due.
 */
import { describe, expect, it } from 'vitest';
import { ConnectionQuality } from '#battle/client/connection-quality';
import { StagedClient } from '#battle/client/testing/staged-client';

/** Each answer belongs to a ping of another second. */
function measured(samples: readonly number[]): ConnectionQuality {
  const connection = new ConnectionQuality();
  // With the clock already synchronized, the first sample is smoothed too: 0.2 * 100 = 20 instead
  // of 100.
  connection.syncClock(0, 0);
  samples.forEach((rttMs, i) => {
    connection.notePong(1000 * i, 1000 * i + rttMs / 2, 1000 * i + rttMs);
  });
  return connection;
}

describe('the round trip', () => {
  it('approaches the measured value', () => {
    expect(measured([100]).rttMs).toBeCloseTo(20);
    expect(measured(new Array(40).fill(100)).rttMs).toBeCloseTo(100, 0);
  });

  it('is believed on a line that has become slow for good', () => {
    // The first slow answers are skipped as a stall or weigh only 8% as outliers. Once four are
    // kept beside the four quick ones, the median itself is 1500 and they count in full.
    expect(measured([40, 41, 40, 41, ...new Array(20).fill(1500)]).rttMs).toBeGreaterThan(1000);
  });

  it('hardly reacts to a single outlier', () => {
    const before = measured([40, 42, 41, 39]).rttMs;
    expect(measured([40, 42, 41, 39, 200]).rttMs).toBeCloseTo(before + 0.08 * (200 - before));
  });
});

it.each([
  ['even', 'one stall, however many answers it holds up', [2300, 1300, 300, 40, 41]],
  ['uneven', 'answers that are late again and again', [300, 40, 41, 300, 40, 41]],
])('a line is %s after %s', (kind, _, samples) => {
  const { jitterMs } = measured([40, 41, 40, 41, 40, 41, 40, 41, ...samples]);
  expect(jitterMs > 30 ? 'uneven' : 'even').toBe(kind);
});

it('counts unanswered pings as lost, and forgets old ones gradually', () => {
  const staged = new StagedClient({ mode: 'online' });
  const { client, transport } = staged;
  const answer = transport.sendPing.bind(transport);
  let pings = 0;
  transport.sendPing = (sentMs) => {
    // Answers during the call.
    if (++pings <= 5) answer(sentMs);
  };
  for (let i = 0; i < 8; i++) {
    staged.nowMs += 1000;
    client.update(0.01);
  }
  expect(pings).toBe(8);
  // The eighth ping closes the window before it is sent: 8 - 5 - 1 = 2 lost of 8.
  expect(client.getNetworkQuality().packetLossPct).toBe(25);
});

describe('the grade', () => {
  it.each([
    [{ rttMs: 40 }, 'good'],
    [{ rttMs: 140, jitterMs: 10 }, 'fair'],
    [{ rttMs: 40, jitterMs: 45 }, 'poor'],
    [{ rttMs: 40, packetLossPct: 3 }, 'poor'],
    [{ rttMs: 120, netDegraded: true }, 'poor'],
    [{ rttMs: 260 }, 'critical'],
    [{ rttMs: 40, state: 'reconnecting' }, 'critical'],
  ] as const)('of %o is %s', (values, level) => {
    // Sets the measurements directly, several of them exactly on a level's limit.
    const connection = Object.assign(new ConnectionQuality(), values);
    const degraded = level === 'poor' || level === 'critical';
    expect(connection.report(100, 2)).toMatchObject({ level, degraded, reconnectAttempt: 2 });
  });

  it('of a match on this machine is always good', () => {
    const { client } = new StagedClient();
    client.handlePong(0, 0);
    expect(client.getNetworkQuality()).toMatchObject({ level: 'good', rttMs: 0, degraded: false });
  });
});
