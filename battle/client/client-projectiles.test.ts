/*
 * Checks how missiles look, fly and end, as seen through a whole staged client rather than the
 * projectile class alone. Launching sets up one frame with owner and target, then delivers a spawn
 * event; flying steps the client's clock and hands back the first projectile still shown. Expected
 * positions follow from simple numbers: at speed 1000, a twentieth of a second moves a missile 50
 * units.
 */
import { describe, expect, it } from 'vitest';
import { StagedClient } from '#battle/client/testing/staged-client';
import type { WireMissileSpawnEvent } from '#shared/wire/event-record';
import { EntityKind, MissileHitReason, WireEventType, WireTeam } from '#shared/wire/wire-enums';

const OWNER = { id: 1, x: 1000, y: 1000 };
const TARGET = { id: 2, x: 2000, y: 1000, team: WireTeam.Red };

/**
 * The default `vfxId` packs template 11, style 5 and radius 6 * 8 = 48. Overriding it with a bare
 * template such as 3 leaves the radius bits at zero, so the default size applies.
 */
function spawn(missile: Partial<WireMissileSpawnEvent> = {}): WireMissileSpawnEvent {
  return {
    type: WireEventType.MissileSpawn,
    missileId: 9,
    ownerId: 1,
    vfxId: 11 | (5 << 8) | (6 << 11),
    x: 1000,
    y: 1000,
    angle: 0,
    speed: 1000,
    maxRange: 600,
    ...missile,
  };
}

function hit(reason: number) {
  return { type: WireEventType.MissileHit, missileId: 9, targetId: 2, reason, x: 0, y: 0 };
}

/** A client that knows the owner and the target, and has received the missile. */
function launch(missile: Partial<WireMissileSpawnEvent> = {}, owner: object = OWNER) {
  const staged = new StagedClient({ mode: 'online' });
  staged.frame({ tick: 1, units: [owner, TARGET] });
  staged.client.handleDecodedEvent({ eventSeq: 1, tick: 1, event: spawn(missile) });
  const fly = (sec: number) => {
    // Steps of at most 0.05 s imitate display frames; the 0.001 limit keeps a rounding remainder
    // from adding an extra one.
    for (let left = sec; left > 0.001; left -= 0.05) staged.client.update(Math.min(0.05, left));
    return staged.client.getProjectiles()[0];
  };
  return { staged, fly, projectile: () => staged.client.getProjectiles()[0]! };
}

describe('the look of a missile', () => {
  // Turret and minion sizes are fixed. The attack has no radius bits and falls back to 36, while
  // the last two rows show the 48 that was sent.
  it.each([
    ['a turret', { kind: EntityKind.Turret }, { vfxId: 1 }, 'turret', 65],
    ['a minion', { kind: EntityKind.Minion }, { vfxId: 2 }, 'minion', 26],
    ["a hero's attack", {}, { vfxId: 3 }, 'hero_aa:agis', 36],
    ["a hero's skill", {}, {}, 'hero_skill:agis', 48],
    ['nobody known', {}, { ownerId: 77 }, 'vfx_11', 48],
  ])('of %s', (_, owner, missile, vfxKey, radius) => {
    const { projectile } = launch(missile, { ...OWNER, ...owner });
    // Only the row with an unknown owner sets `ownerId`; its missile gets the team opposing the
    // viewer.
    expect(projectile()).toMatchObject({ vfxKey, radius, team: 'ownerId' in missile ? 'red' : 'blue' });
  });
});

describe('a missile', () => {
  it('flies straight until its range is spent', () => {
    const { fly } = launch();
    expect(fly(0.5)).toMatchObject({ y: 1000, traveled: 500 });
    expect(fly(0.2)?.x).toBeCloseTo(1700);
    // Removal comes at 600 + 140 = 740 units: 700 is still shown, 750 is not.
    expect(fly(0.1)).toBeUndefined();
  });

  it('follows its target and waits there for the hit', () => {
    // The reported angle of 2 must lose against the direction to the target.
    const { fly, staged } = launch({ targetId: 2, angle: 2, maxRange: 3000 });
    expect(fly(0.5)).toMatchObject({ x: 1500, y: 1000 });
    staged.frame({ tick: 2, units: [OWNER, { ...TARGET, x: 1500, y: 1300 }] });
    expect(fly(0.3)).toMatchObject({ x: 1500, y: 1300 });
    expect(fly(0.1)).toBeUndefined();
  });

  it.each([
    [
      'its target dies',
      (staged: StagedClient) => staged.frame({ tick: 2, units: [OWNER, { ...TARGET, alive: false }] }),
      0,
    ],
    ['it hits', (staged: StagedClient) => deliver(staged, MissileHitReason.Hit), 0],
    ['it pierces somebody', (staged: StagedClient) => deliver(staged, MissileHitReason.Pierced), 1],
  ])('once %s, %#', (_, happen, left) => {
    const { staged, fly } = launch({ targetId: 2 });
    happen(staged);
    fly(0.05);
    expect(staged.client.getProjectiles()).toHaveLength(left);
  });

  it('is as slow as the match is shown, and stops during a pause', () => {
    const { staged, fly } = launch();
    staged.client.setSpectatePlaybackRate(0.5);
    expect(fly(0.2)?.traveled).toBeCloseTo(100);
    Object.assign(staged.transport, { isPaused: () => true });
    expect(fly(5)?.traveled).toBeCloseTo(100);
  });

  it('changes its direction when it is reported again, and catches up when it is reported late', () => {
    const { staged, projectile } = launch({ vfxId: 3 });
    // Same missile id, so the look of the first report stays. A range of 0 becomes 3000, and being
    // 0.1 s late is worth 100 units.
    const event = spawn({ angle: Math.PI / 2, vfxId: 2, maxRange: 0 });
    staged.client.handleDecodedEvent({ eventSeq: 2, tick: 1, event }, 0.1);
    expect(projectile()).toMatchObject({ vfxKey: 'hero_aa:agis', maxRange: 3000, traveled: 100 });
    expect(projectile().y).toBeCloseTo(1100);
  });
});

function deliver(staged: StagedClient, reason: number): void {
  staged.client.handleDecodedEvent({ eventSeq: 2, tick: 1, event: hit(reason) });
}
