/*
 * Drives areas and ring walls through a test bench that advances the game tick by tick, at 30
 * ticks per second. Hooks write what they are told into logs, and the tests compare those logs
 * with the expected order and tick. The area tests cover timing, entering and leaving, the shapes,
 * and the ways an area ends, with or without its final hook. The ring wall test checks whom the
 * wall displaces, whom it blocks, and that paths are invalidated when it appears and when it goes.
 */
import { describe, expect, it } from 'vitest';
import type { AreaSpec, CastState } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import { makeUnit } from '#core/testing/fixtures';
import { primitiveBench } from '#core/testing/primitive-bench';

/**
 * The body radius matters here, as most edge cases below depend on whether a body reaches over a
 * border that its centre has not crossed.
 */
const foeAt = (x: number, y = 3000, radius = 35) =>
  makeUnit({ x, y, team: 'red', base: { collisionRadius: radius } });
const SPEC: AreaSpec = {
  ownerId: 0,
  team: 'blue',
  key: 'zone',
  shape: 'circle',
  x: 3000,
  y: 3000,
  radius: 200,
  durationSec: 1,
  tickIntervalSec: 0.5,
};

describe('area', () => {
  it('has an effect at regular intervals from its start, or once if it ends before the first', () => {
    const { ctx, prims, step } = primitiveBench([]);
    const log: string[] = [];
    const note = (name: string) => () => log.push(`${name} ${ctx.tick}`);
    const hooks = { onTick: note('beat'), onExpire: note('end') };
    prims.spawnArea(ctx, { ...SPEC, delaySec: 0.6, durationSec: 0.2, ...hooks });
    step(30);
    // The delay of 0.6 s is 18 ticks and the duration of 0.2 s another 6. The interval of 15 ticks
    // is longer than that, yet the area still has its one effect, at its start.
    expect(log).toEqual(['beat 18', 'end 24']);
    log.length = 0;
    prims.spawnArea(ctx, { ...SPEC, durationSec: 0, ...hooks });
    step();
    // Spawned at tick 30 with no duration, the area acts and ends within the next tick, in this
    // order.
    expect(log).toEqual(['beat 31', 'end 31']);
  });

  it('has an effect at most once per tick, however short its interval', () => {
    const { ctx, prims, step } = primitiveBench([]);
    let beats = 0;
    prims.spawnArea(ctx, { ...SPEC, tickIntervalSec: 0.01, onTick: () => beats++ });
    step(10);
    // Ten ticks last a third of a second, which would hold some 33 intervals of 0.01 s.
    expect(beats).toBe(10);
  });

  it('reports who enters and leaves, including dead units and those inside at its end', () => {
    // With a radius of 200 and bodies of 35, the area reaches 235 from its centre. The walker
    // starts 300 away and is outside; the other two are 50 away.
    const [walker, mortal, stayer] = [foeAt(2700), foeAt(3050), foeAt(2950)];
    const { ctx, prims, step } = primitiveBench([walker, mortal, stayer]);
    const log: [string, Unit?][] = [];
    prims.spawnArea(ctx, {
      ...SPEC,
      onEnter: (unit) => log.push(['in', unit]),
      onExit: (unit) => log.push(['out', unit]),
      onExpire: () => log.push(['end']),
    });
    step();
    expect(log).toHaveLength(2);
    log.length = 0;
    walker.x = 3000;
    mortal.alive = false;
    step();
    expect(log).toEqual([
      ['in', walker],
      ['out', mortal],
    ]);
    walker.x = 2000;
    step(30);
    // The walker leaves in the first of these ticks. The stayer never moves, so it is reported as
    // leaving only when the area runs out, and that comes before the end hook.
    expect(log.slice(2)).toEqual([['out', walker], ['out', stayer], ['end']]);
  });

  // Most rows lie just on one side of a limit. A body of 65 at 240 reaches to 305 and touches a
  // ring that begins at 300, while at 230 it reaches only 295. For the cone, the angle is judged
  // by the centre: 0.541 is just over the half angle of 0.524, so the unit is out although its
  // body overlaps the edge. Beside the rectangle, 130 is 30 past the side and within the body
  // radius of 35, but 140 is not.
  it.each<[string, Partial<AreaSpec>, Unit, boolean]>([
    ['ring', { shape: 'ring', radius: 500, innerRadius: 300 }, foeAt(3240, 3000, 65), true],
    ['ring, too near', { shape: 'ring', radius: 500, innerRadius: 300 }, foeAt(3230, 3000, 65), false],
    ['cone, body in range', { shape: 'cone', radius: 600, coneAngleRad: Math.PI / 3 }, foeAt(3620), true],
    [
      'cone, centre off the angle',
      { shape: 'cone', radius: 600, coneAngleRad: Math.PI / 3 },
      foeAt(3000 + 300 * Math.cos(0.541), 3000 + 300 * Math.sin(0.541)),
      false,
    ],
    ['rect', { shape: 'rect', length: 400, halfWidth: 100 }, foeAt(3380, 3130), true],
    ['rect, beyond the corner', { shape: 'rect', length: 400, halfWidth: 100 }, foeAt(3380, 3140), false],
  ])('%s', (_name, spec, unit, isInside) => {
    const { ctx, prims, step } = primitiveBench([unit]);
    let found: readonly Unit[] = [];
    prims.spawnArea(ctx, { ...SPEC, ...spec, onTick: (units) => (found = [...units]) });
    step();
    expect(found).toEqual(isInside ? [unit] : []);
  });

  it('follows its owner, and ends with it even before it started', () => {
    const owner = makeUnit({ x: 1000, y: 1000 });
    const { ctx, prims, step } = primitiveBench([owner]);
    let ends = 0;
    const spec = { ...SPEC, ownerId: owner.id, followOwner: true, onExpire: () => ends++ };
    const area = prims.spawnArea(ctx, { ...spec, delaySec: 5 });
    owner.x = 1500;
    step();
    // The delay of 5 s has hardly begun, but the area already moves with its owner.
    expect(area.x).toBe(1500);
    owner.alive = false;
    step();
    expect([ends, prims.areas.length]).toEqual([1, 0]);
  });

  it('disappears without an effect when its cast ends or a hook removes it', () => {
    const owner = makeUnit();
    const { ctx, prims, step } = primitiveBench([owner]);
    let ends = 0;
    const spec = { ...SPEC, ownerId: owner.id, onExpire: () => ends++ };
    owner.castState = {} as CastState;
    // Ties the area to this cast: it stays while the owner still has the cast state and vanishes
    // without its end hook once that is cleared.
    prims.spawnArea(ctx, spec).windup = owner.castState;
    step();
    expect(prims.areas).toHaveLength(1);
    owner.castState = null;
    step();
    expect(prims.areas).toEqual([]);
    // With no duration, the effect and the end fall into the same tick, so this shows that
    // clearing the flag in the first hook suppresses the second.
    prims.spawnArea(ctx, { ...spec, durationSec: 0, onTick: (_units, area) => (area.alive = false) });
    step();
    expect([ends, prims.areas.length]).toEqual([0, 0]);
  });
});

describe('ring wall', () => {
  const RING = {
    cx: 3000,
    cy: 3000,
    innerR: 400,
    thickness: 60,
    ownerId: 1,
    team: 'blue',
    key: 'ring',
  } as const;

  it('takes in whom it catches and leaves the others where they stand', () => {
    const units = [
      foeAt(3420),
      foeAt(3505),
      foeAt(3300),
      makeUnit({ x: 3420, y: 3000 }),
      makeUnit({ x: 3420, y: 3000, kind: 'turret', team: 'red' }),
    ];
    const { ctx, prims, step } = primitiveBench(units);
    const replanned: unknown[] = [];
    ctx.onInvalidatePaths = (...args) => replanned.push(args);
    prims.spawnTerrainRingWall(ctx, { ...RING, blockedTeam: 'red', durationSec: 1 });
    // The wall covers distances 400 to 460 from the centre. The foe at 420 is put inside, at 400 -
    // 56 = 344, and the one at 505 outside, at 460 + 56 = 516. The foe at 300 is clear of the
    // wall, and neither the blue unit nor the turret is moved although both stand in it.
    expect(units.map((unit) => unit.x)).toEqual([3344, 3516, 3300, 3420, 3420]);
    expect(ctx.navGrid.isWalkable(3430, 3000, 'red')).toBe(false);
    expect(ctx.navGrid.isWalkable(3430, 3000, 'blue')).toBe(true);
    step(30);
    expect(ctx.navGrid.isWalkable(3430, 3000, 'red')).toBe(true);
    // One call comes from the spawn and one from the expiry after 30 ticks. The radius of 560 is
    // the outer edge of 460 plus a margin of 100.
    expect(replanned).toEqual([
      ['red', 3000, 3000, 560],
      ['red', 3000, 3000, 560],
    ]);
    // The wall has already run out, so there is nothing left to remove.
    expect(prims.removeTerrainWall(ctx, 1)).toBe(false);
  });
});
