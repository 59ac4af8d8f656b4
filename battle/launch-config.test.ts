/*
 * Checks how loosely typed launch settings become a complete start configuration: bad values fall
 * back or are clamped rather than throwing. Most cases go through the resolve helper, which fixes
 * the clock so that seeds taken from the time are repeatable.
 */
import { describe, expect, it } from 'vitest';
import {
  type LaunchSeat,
  type LocalCoreConfig,
  localCoreConfigOf,
  resolveLocalCoreConfig,
  resolveSimulatedRttMs,
  resolveSkinId,
  seatsForTeam,
} from '#battle/launch-config';

const resolve = (config: object) => resolveLocalCoreConfig(config as LocalCoreConfig, 1_800_000_000_123);

describe('local match configuration', () => {
  it.each([
    ['soon', 0],
    [Number.NaN, 0],
    [75, 60],
    [-5, 0],
    [30, 30],
  ])('clamps a broadcast delay of %s to %s', (asked, delay) => {
    expect(resolve({ broadcastDelaySec: asked }).broadcastDelaySec).toBe(delay);
  });

  it('spectates only for the value true, and lets a player see nothing but the own view', () => {
    // The string 'true' fails the strict comparison, so this is a player, and the asked view 'all'
    // gives way to the team's own.
    expect(resolve({ spectate: 'true', initialFogView: 'all', localTeam: 'red' })).toMatchObject({
      spectate: false,
      initialFogView: 'red',
    });
    expect(resolve({ spectate: true })).toMatchObject({ spectate: true, initialFogView: 'all' });
  });

  it('uses the same seed for all training matches, and the time for other modes', () => {
    expect(resolve({ modeId: 'training' }).seed).toBe(20261213);
    // The lower 31 bits of the fixed clock, here 408703099. BigInt masks the whole number without
    // first cutting it to 32 bits.
    expect(resolve({}).seed).toBe(Number(1_800_000_000_123n & 0x7fffffffn));
    // Zero counts as a given seed, because only null or undefined falls through to the clock.
    expect(resolve({ seed: 0 }).seed).toBe(0);
  });

  it('keeps only skins of the hero', () => {
    expect(resolveSkinId('lyra', ' lyra_jade ')).toBe('lyra_jade');
    // The prefix includes the underscore: 'lyrana_jade' begins with 'lyra' but not with 'lyra_'.
    expect(resolveSkinId('lyra', 'lyrana_jade')).toBe('lyra_classic');
    expect(resolveSkinId('lyra', undefined)).toBe('lyra_classic');
  });

  it('ignores a line-up that does not fill the team', () => {
    const seats = Array.from({ length: 4 }, () => ({}) as LaunchSeat);
    expect(seatsForTeam(seats, 5)).toBeNull();
    // More seats than needed are accepted, and the same array comes back uncut.
    expect(seatsForTeam(seats, 3)).toBe(seats);
  });

  it.each([
    [1000, 600],
    [0.4, 0],
    [undefined, 0],
  ])('simulates a round trip of %s as %s ms', (asked, rtt) => {
    expect(resolveSimulatedRttMs({ simulatedRttMs: asked })).toBe(rtt);
  });

  it('allows a delay and a coach only for exhibitions', () => {
    const launch = { kind: 'local', modeId: 'aram', spells: ['s_flash', 's_heal'] } as const;
    const played = localCoreConfigOf({ ...launch, spells: [...launch.spells] });
    expect(played).toMatchObject({ broadcastDelaySec: 0, enableMacroCoach: false, waitForLoadReady: true });
    expect(played.localSpells).toEqual(launch.spells);
    // Empty seat lists are enough for a showcase here, since only their presence is tested, not
    // their length.
    const showcase = localCoreConfigOf({
      kind: 'local',
      modeId: 'classic_5v5',
      spectate: true,
      blueSeats: [],
      redSeats: [],
    });
    expect(showcase).toMatchObject({ spectate: true, broadcastDelaySec: 30, enableMacroCoach: true });
  });
});
