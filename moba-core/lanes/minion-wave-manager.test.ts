/*
 * Checks when waves start, what they contain and how the limit on living minions holds them back.
 * Most tests use a wave manager without a world: its callbacks record each spawn request with its
 * time and wave number, and time advances tick by tick. The last test runs a real match instead,
 * because there the spawned minions themselves must count towards the limit.
 */
import { describe, expect, test } from 'vitest';
import { createDefaultLaneConfig, createDoctrineTeamState } from '#core/lanes/commander/doctrine-model';
import { MinionWaveManager } from '#core/lanes/minion-wave-manager';
import { buildMapLayout } from '#core/map/map-layouts';
import { getModeRules } from '#core/map/mode-rules';
import { type LaneId, TICK_DT, TICKS_PER_SECOND } from '#core/model/basics';
import type { DoctrineSpecialType } from '#core/model/doctrine';
import type { MinionSpawnRequest } from '#core/model/minions';
import type { Unit } from '#core/model/unit';
import type { MinionCallbacks } from '#core/model/world-contexts';
import { livingMinions } from '#core/testing/lane-scenario';
import { scenario } from '#core/testing/scenario';

/** The schedule of a mode's waves: which minions would spawn when, without creating them. */
function waveSchedule(modeId: string, callbacks: Partial<MinionCallbacks> = {}) {
  const mode = getModeRules(modeId);
  const waves = new MinionWaveManager(buildMapLayout(mode.mapVariant), mode);
  const called: (MinionSpawnRequest & { at: number; wave: number })[] = [];
  const units: Unit[] = [];
  let tick = 0;
  let now = 0;
  const all = {
    // Records the request and creates nothing, so `units` stays empty unless a test fills it and
    // the limit on living minions isn't reached by accident.
    spawnMinionUnit: (request: MinionSpawnRequest) => {
      called.push({ ...request, at: now, wave: waves.waveNumber });
      return undefined;
    },
    getDownEnemyInhibitors: () => new Set<LaneId>(),
    hasBaronBuff: () => false,
    isTargetVisible: () => true,
    getUnit: () => undefined,
    ...callbacks,
  } as unknown as MinionCallbacks;
  const runUntil = (endSec: number) => {
    // Time is derived from the tick count, so rounding errors don't add up over long runs. Tick
    // and time outlive the call: a second `runUntil` goes on where the first stopped.
    for (; now < endSec; now = ++tick / TICKS_PER_SECOND) waves.step(now, TICK_DT, units, all);
  };
  return { waves, called, units, runUntil };
}

/**
 * Gives every lane of both teams the same special unit, in all waves.
 */
const withSpecial = (specialUnit: DoctrineSpecialType): Partial<MinionCallbacks> => ({
  consumeLaneDoctrine: () => ({
    laneConfig: { ...createDefaultLaneConfig(), specialUnit },
    units: createDoctrineTeamState('blue').units,
  }),
});

const typesOf = (requests: { minionType: string }[]) =>
  requests.map(({ minionType }) => minionType).join(' ');

describe('when waves come', () => {
  const modes = [
    ['classic_5v5', 65, 30, 'bot mid top'],
    ['urf', 60, 30, 'bot mid top'],
    ['classic_10v10', 65, 25, 'bot mid top'],
    ['classic_3v3', 45, 30, 'bot top'],
    ['classic_1v1', 65, 30, 'mid'],
    ['aram', 45, 25, 'mid'],
  ] as const;
  test.each(modes)('%s: from %i s on every %i s, on %s', (modeId, firstSec, intervalSec, lanes) => {
    const { called, waves, runUntil } = waveSchedule(modeId);
    // Stops midway between the second and third wave. For classic_5v5 that is 110 s: waves came at
    // 65 and 95, and the next at 125 is 15 s away.
    runUntil(firstSec + 1.5 * intervalSec);
    const starts = [1, 2].map((wave) => called.find((request) => request.wave === wave)!.at);
    // One decimal of precision leaves room for a wave that starts on the first tick at or after
    // its due time.
    expect(starts[0]).toBeCloseTo(firstSec, 1);
    expect(starts[1]).toBeCloseTo(firstSec + intervalSec, 1);
    expect([...new Set(called.map(({ lane }) => lane))].sort().join(' ')).toBe(lanes);
    expect(waves.getNextWaveInSec(firstSec + 1.5 * intervalSec)).toBeCloseTo(0.5 * intervalSec);
  });

  test('a match without waves announces none', () => {
    const { called, waves, runUntil } = waveSchedule('royale');
    runUntil(90);
    // Zero here means that no wave is coming, not that one is due.
    expect([called.length, waves.getNextWaveInSec(90)]).toEqual([0, 0]);
  });

  test('a cannon comes with every third, from 900 s every second and from 1500 s every wave', () => {
    const { called, runUntil } = waveSchedule('classic_1v1');
    // Wave n starts at 65 + 30 * (n - 1) seconds. Wave 30 comes at 935 s, the first even one after
    // 900, and wave 49 at 1505 s. Wave 52 at 1595 s still sends its cannon before the end.
    runUntil(1600);
    const cannons = called.filter(({ minionType, team }) => minionType === 'cannon' && team === 'blue');
    expect(cannons.map(({ wave }) => wave)).toEqual([
      ...[3, 6, 9, 12, 15, 18, 21, 24, 27],
      ...[30, 32, 34, 36, 38, 40, 42, 44, 46, 48],
      ...[49, 50, 51, 52],
    ]);
    expect(cannons[1]).toMatchObject({ scaleCount: 1, goldReward: 63 });
  });
});

describe('what a wave holds', () => {
  test('its minions come one after the other, side by side in pairs', () => {
    const { called, runUntil } = waveSchedule('classic_1v1', withSpecial('cannon'));
    // Long enough for the last minion at 69.8 s, and well before the second wave at 95 s.
    runUntil(75);
    const wave = called.filter(({ team }) => team === 'blue');
    expect(typesOf(wave)).toBe('melee melee cannon ranged ranged mage mage');
    expect(wave.map(({ at }) => Math.round((at - 65) * 10) / 10)).toEqual([0, 0.8, 1.6, 2.4, 3.2, 4, 4.8]);
    // The signed distance from the diagonal y = x, along which the middle lane leaves the base.
    // Pairs stand 26 to either side; the cannon walks alone in the middle.
    const offLine = wave.map(({ x, y }) => Math.round((y - x) / Math.SQRT2));
    expect(offLine).toEqual([-26, 26, 0, -26, 26, -26, 26]);
  });

  test('a fallen inhibitor brings a super minion in place of the special one; all of them bring two', () => {
    // The callback hands out this same set, so lanes added later affect the next wave of the
    // running schedule.
    const lanes = new Set<LaneId>(['mid']);
    const { called, runUntil } = waveSchedule('classic_5v5', {
      ...withSpecial('healer'),
      getDownEnemyInhibitors: (team) => (team === 'blue' ? lanes : new Set()),
    });
    const bluesOf = (lane: LaneId, wave: number) =>
      typesOf(called.filter((one) => one.team === 'blue' && one.lane === lane && one.wave === wave));
    runUntil(90);
    // The super minion leads the wave and the healer is gone, while the untouched top lane keeps
    // its healer at the end.
    expect(bluesOf('mid', 1)).toBe('super melee melee ranged ranged mage mage');
    expect(bluesOf('top', 1)).toBe('melee melee ranged ranged mage mage healer');
    lanes.add('top');
    lanes.add('bot');
    runUntil(120);
    // With all three lanes down, each lane gets two super minions from the next wave on.
    expect(bluesOf('top', 2)).toBe('super super melee melee ranged ranged mage mage');
  });

  test('the special minion is a weaker one until its turn comes, or the match has lasted long', () => {
    // Runs a separate schedule for each special unit and returns a lookup by wave: health, attack
    // damage, gold and experience.
    const cannonsOf = (special: DoctrineSpecialType) => {
      const { called, runUntil } = waveSchedule('classic_1v1', withSpecial(special));
      runUntil(950);
      return (wave: number) => {
        const found = called.find((one) => one.wave === wave && one.minionType === special)!;
        return [found.baseStats.hp, found.baseStats.ad, found.goldReward, found.xpReward];
      };
    };
    const cannon = cannonsOf('cannon');
    // Wave 1 is not a cannon's turn: it has about 70% of the health and 80% of the attack damage
    // of the one in wave 3, and pays less.
    expect(cannon(1)).toEqual([638, 32.8, 24, 48]);
    expect(cannon(3)).toEqual([912, 41, 54, 84]);
    // Wave 29 starts at 905 s. It is odd, so still not the cannon's turn, but the cannon is no
    // longer weakened; only its reward remains reduced.
    expect(cannon(29)).toEqual([1410, 54.5, 33, 48]);
    expect(cannonsOf('healer')(1)).toEqual([380, 11, 24, 48]);
  });
});

describe('how many minions there are', () => {
  test('with 220 alive a wave is left out, and the next is due a whole interval later', () => {
    const { called, waves, units, runUntil } = waveSchedule('classic_5v5');
    const minion = { kind: 'minion', alive: true } as Unit;
    // The same object 220 times is enough, since the limit counts list entries. Having no minion
    // data, they are also left out when minions act.
    units.push(...Array.from({ length: 220 }, () => minion));
    runUntil(66);
    expect([called.length, waves.getWaveNumber()]).toEqual([0, 0]);
    // The due time is set anew from the moment of refusal, 65 + 30, and the wave number doesn't
    // advance.
    expect(waves.nextWaveAt).toBeCloseTo(95, 1);
    // 219 is below the limit, so the wave at 95 s may start and becomes number 1.
    units.pop();
    runUntil(96);
    expect(waves.getWaveNumber()).toBe(1);
  });

  test('after a long pause, missed waves come until enough minions march or wait', () => {
    const match = scenario({ map: 'real', spawners: true, modeId: 'training' });
    const waves = match.world.minions as MinionWaveManager;
    waves.paused = true;
    match.run(66);
    // Has the same effect as a pause of ten more minutes.
    waves.nextWaveAt -= 600;
    waves.paused = false;
    // Each tick can start one missed wave, and the remaining seconds let the queued minions spawn
    // one after the other.
    match.run(8);
    expect(livingMinions(match).length).toBeGreaterThan(200);
    // The limit is tested before a wave is added, so at most 219 can be present or queued by then.
    // A full wave adds up to 42, seven for each team in three lanes, which gives 261 at most.
    expect(livingMinions(match).length).toBeLessThan(220 + 42);
  });
});
