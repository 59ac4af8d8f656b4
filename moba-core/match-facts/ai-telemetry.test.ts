/*
 * Checks which telemetry calls are dropped while recording is off, how counts, intents and maxima
 * add up once it is on, and how a full log is cut. Each test gets a new instance with hero 7
 * registered before recording is enabled, so the tests also rely on registration working while
 * disabled.
 */
import { beforeEach, expect, it } from 'vitest';
import { AiTelemetry } from '#core/match-facts/ai-telemetry';

let telemetry: AiTelemetry;
beforeEach(() => {
  telemetry = new AiTelemetry();
  telemetry.registerHero(7, 'bot_7', 'blue', 'hard', 'mid');
});

it('stores nothing but the heroes while it is off', () => {
  telemetry.incHero(7, 'smitesUsed');
  telemetry.recordIntent(7, 'RETREAT');
  telemetry.incEnv('dragonRoars');
  telemetry.maxEnv('turretMaxRampHit', 3);
  telemetry.log(1, 'boss', 'roar');
  expect(telemetry.getHeroMetrics(7)).toMatchObject({ tier: 'hard', smitesUsed: 0, intentTicks: new Map() });
  expect(telemetry.env).toMatchObject({ dragonRoars: 0, turretMaxRampHit: 0 });
  expect(telemetry.getLogs()).toEqual([]);
});

it('counts acts, intents and the highest ramp', () => {
  telemetry.setEnabled(true);
  telemetry.incHero(7, 'smitesUsed', 2);
  // Hero 8 was never registered, so this count is dropped and creates no entry.
  telemetry.incHero(8, 'smitesUsed');
  telemetry.recordIntent(7, 'RETREAT');
  telemetry.recordIntent(7, 'RETREAT');
  for (const hits of [3, 2]) telemetry.maxEnv('turretMaxRampHit', hits);
  telemetry.registerHero(7, 'other', 'red', 'novice', 'top');
  expect(telemetry.getAllHeroMetrics()).toHaveLength(1);
  expect(telemetry.getHeroMetrics(7)).toMatchObject({ playerId: 'bot_7', smitesUsed: 2 });
  expect(telemetry.getHeroMetrics(7)?.intentTicks.get('RETREAT')).toBe(2);
  expect(telemetry.env.turretMaxRampHit).toBe(3);

  telemetry.reset();
  expect([telemetry.enabled, telemetry.env.turretMaxRampHit, telemetry.getAllHeroMetrics()]).toEqual([
    true,
    0,
    [],
  ]);
});

it('drops the oldest entries of a full log', () => {
  telemetry.setEnabled(true);
  // The loop logs 4001 entries. The last call finds 4000, removes the first 1000 and appends
  // itself, leaving 3001; the oldest survivor is i = 1000, whose time 1000.3456 is rounded to
  // 1000.35.
  for (let i = 0; i <= 4000; i++) telemetry.log(i + 0.3456, 'boss', 'roar', { team: 'red' });
  expect(telemetry.getLogs()).toHaveLength(3001);
  expect(telemetry.getLogs()[0]).toEqual({
    timeSec: 1000.35,
    category: 'boss',
    team: 'red',
    message: 'roar',
  });
});
