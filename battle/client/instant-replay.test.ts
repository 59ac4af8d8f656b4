/*
 * Exercises entering and leaving an instant replay on a staged client that has already recorded a
 * match. Each test starts from a fresh recording and feeds frames, renders them or switches
 * between replay and match. It then checks the picture shown and the requests that reached the
 * match's transport. Since the hero's x equals the tick, and 30 ticks make a second, a position
 * tells which moment is on screen.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { StagedClient, type StagedFrame } from '#battle/client/testing/staged-client';
import type { BattleTransport } from '#shared/transport/battle-transport';
import { WireEventType } from '#shared/wire/wire-enums';

/** Ten seconds of a match in which the hero walks along x, one unit per tick. */
describe('an instant replay', () => {
  let staged: StagedClient;
  let bytes: Uint8Array;
  let asked: unknown[];

  const walk = (tick: number) => staged.frame({ tick, units: [{ id: 1, x: tick }] });
  // Rendering also moves the client's time on, by about a sixtieth of a second, so even a check
  // advances playback slightly.
  const shownX = () => staged.show()[0]?.x;

  beforeEach(() => {
    staged = new StagedClient();
    asked = [];
    const controls: Partial<BattleTransport> = {
      setPaused: (paused) => asked.push(['paused', paused]),
      setPlaybackRate: (rate) => asked.push(['rate', rate]),
      setFogViewMode: (view) => asked.push(['view', view]),
      setSpectateMode: (mode) => asked.push(['mode', mode]),
    };
    Object.assign(staged.transport, controls);
    for (let tick = 1; tick <= 300; tick++) {
      walk(tick);
      staged.show(1 / 30);
    }
    bytes = staged.client.exportRecordedReplay()!;
  });

  it('plays the past while the match continues in the background, and then returns to the present', () => {
    const { client } = staged;
    expect(client.enterInstantReplay(bytes, 5000, 1, { captureEndMs: 8000, matchId: 'm1' })).toBe(true);
    expect(client.isInInstantReplay()).toBe(true);
    expect(shownX()).toBeGreaterThan(145);
    for (let i = 0; i < 60; i++) {
      if (i % 2 === 0) walk(301 + i / 2);
      staged.show();
    }
    // Sixty renders play one second: from 5000 ms, about x = 150, to 6000 ms, about x = 180.
    // Meanwhile the match has received ticks 301 to 330.
    expect(shownX()).toBeGreaterThan(170);
    expect(shownX()).toBeLessThan(185);
    expect(Math.abs(client.getInstantReplayPlayheadMs() - 6000)).toBeLessThan(100);

    expect(client.exitInstantReplay()).toMatchObject({ wasPaused: false, prevPlaybackRate: 1 });
    expect(client.getLastServerTick()).toBe(330);
    expect(shownX()).toBe(330);
    expect(asked).toEqual([
      ['paused', true],
      ['rate', 1],
      ['paused', false],
    ]);
  });

  it('that follows another one still restores the original view', () => {
    const { client } = staged;
    client.enterInstantReplay(bytes, 5000, 1, { prevFogViewMode: 'red', wasPaused: true });
    client.enterInstantReplay(bytes, 2000, 1, { wasPaused: false });
    // The second replay starts at 2000 ms, about x = 60. Its `wasPaused: false` must not replace
    // the state saved by the first.
    expect(shownX()).toBeLessThan(80);
    expect(client.exitInstantReplay()).toMatchObject({ wasPaused: true, prevFogViewMode: 'red' });
    expect(shownX()).toBe(300);
    expect(asked.slice(-2)).toEqual([
      ['paused', true],
      ['view', 'red'],
    ]);
    // The saved state is used up by the first exit, so another one reports the default.
    expect(client.exitInstantReplay()).toMatchObject({ wasPaused: false });
  });

  it('does not change what is known of enemies in the fog', () => {
    const { client } = staged;
    const enemy = () => client.getAllMatchHeroes(staged.show(1 / 30)).find(({ id }) => id === 2);
    const fall = { killerId: 1, victimId: 2, multiKill: 1, streak: 1, flags: 0, x: 0, y: 0 };
    for (let tick = 301; tick < 1520; tick++) {
      const units: StagedFrame['units'] = [{ id: 1 }];
      // The enemy is visible up to its death at tick 330, then hidden until it reappears at level
      // 10 for ticks 1500 to 1509.
      if (tick <= 330) units.push({ id: 2, level: 4, alive: tick < 330 });
      if (tick >= 1500 && tick < 1510) units.push({ id: 2, level: 10, x: 5000 });
      staged.frame({ tick, units, events: tick === 330 ? [{ type: WireEventType.Kill, ...fall }] : [] });
      enemy();
    }
    expect(enemy()).toMatchObject({ level: 10, alive: true, x: 5000 });

    // A new export is needed because `bytes` ends at tick 300. Playback starts near tick 306, and
    // 45 renders of a thirtieth of a second carry it past the death at 11 seconds.
    expect(client.enterInstantReplay(client.exportRecordedReplay()!, 10_200, 1)).toBe(true);
    for (let i = 0; i < 45; i++) enemy();
    expect(enemy()).toMatchObject({ level: 4, alive: false });
    client.exitInstantReplay();
    expect(enemy()).toMatchObject({ level: 10, alive: true, x: 5000 });
  });

  it('can be left for the live edge', () => {
    staged.client.enterInstantReplay(bytes, 5000, 1, { wasPaused: true });
    staged.client.exitInstantReplay({ resumeMode: 'live' });
    // Going live overrides the saved pause.
    expect(asked.slice(-2)).toEqual([
      ['mode', 'live'],
      ['paused', false],
    ]);
  });

  it.each([
    ['of another match', 5000, { captureEndMs: 6000, matchId: 'm2' }],
    ['that ends too early', 5000, { captureEndMs: 12000 }],
  ])('is refused for a recording %s', (_, startMs, options) => {
    expect(staged.client.enterInstantReplay(bytes, startMs, 1, options)).toBe(false);
    // A refusal has to come before any request, or the match would stay paused with no replay to
    // leave.
    expect(asked).toEqual([]);
    expect(shownX()).toBeGreaterThan(297);
  });

  it('is refused for bytes that are no replay', () => {
    expect(staged.client.enterInstantReplay(bytes.slice(0, 900), 0)).toBe(false);
    expect(staged.client.isInInstantReplay()).toBe(false);
    expect(shownX()).toBeGreaterThan(297);
  });
});
