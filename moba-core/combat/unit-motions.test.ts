/*
 * Drives dashes, displacements and blinks against small bench worlds with fixed tick lengths. A
 * test places units, starts a motion through the bench, lets ticks pass and then checks position,
 * hooks and leftover state. Units move along the x axis at y = 3000, which makes expected
 * positions plain sums: 1500 units per second gives 50 per tick. The bench must be built from the
 * units before a motion starts, since its steps advance just the units it was given.
 */
import { describe, expect, it } from 'vitest';
import { applyCc } from '#core/combat/crowd-control-effects';
import { hasCc } from '#core/model/crowd-control';
import type { CastState, DashSpec } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import { makeUnit } from '#core/testing/fixtures';
import { box, wall } from '#core/testing/open-map';
import { primitiveBench } from '#core/testing/primitive-bench';

const at = (x: number, y = 3000, rest: Parameters<typeof makeUnit>[0] = {}) => makeUnit({ x, y, ...rest });
const dashTo = (x: number, rest: Partial<DashSpec> = {}): DashSpec => ({
  targetX: x,
  targetY: 3000,
  speed: 1500,
  ...rest,
});

/** A wall across the path, from x to x + thickness. */
const wallAt = (x: number, thickness: number, thin = false) =>
  wall(box(x, 2000, x + thickness, 4000), { thin, thickness });

describe('dash', () => {
  // With the default stop distance the path is 190 units long, covered as 50 + 50 + 50 + 40, so
  // the fourth tick lands at 1190 and arrives in that same tick.
  it('covers 50 units per tick and stops 10 short', () => {
    const hero = at(1000);
    const { prims, step } = primitiveBench([hero]);
    const landed: number[] = [];
    prims.startDash(hero, dashTo(1200, { onArrive: (point) => landed.push(point.x) }));
    step();
    expect(hero).toMatchObject({ x: 1050, vx: 1500, facing: 0 });
    step(3);
    expect(landed).toEqual([expect.closeTo(1190)]);
    expect(hero.activeDash).toBeNull();
  });

  // The neutral monster counts as an enemy although it stands 60 units off the line. Ticks cover
  // neighbouring segments, so a unit can be found twice and is reported once thanks to the dash's
  // hit set.
  it('reports each enemy crossed once, and no ally', () => {
    const hero = at(1000);
    const enemies = [at(1100, 3000, { team: 'red' }), at(1300, 3060, { team: 'neutral', kind: 'monster' })];
    const { prims, step } = primitiveBench([hero, at(1200), ...enemies]);
    const hit: Unit[] = [];
    prims.startDash(hero, dashTo(1500, { onPathHit: (unit) => hit.push(unit) }));
    step(12);
    expect(hit).toEqual(enemies);
  });

  it('that a hook ends or replaces does not arrive as well', () => {
    const [hero, thorny] = [at(1000), at(1100, 3000, { team: 'red' })];
    const { ctx, prims, step } = primitiveBench([hero, thorny]);
    const log: string[] = [];
    prims.startDash(
      hero,
      dashTo(1060, {
        stopDist: 0,
        // The stun ends the dash from inside the hook during the first tick, at 1050. Without the
        // check after the hook, the dash would go on to 1060 and log an arrival too.
        onPathHit: () => applyCc(hero, { type: 'stun', duration: 1 }, ctx.timeSec),
        onInterrupted: () => log.push('interrupted'),
        onArrive: () => log.push('arrived'),
      }),
    );
    step(3);
    expect(log).toEqual(['interrupted']);

    const next = dashTo(2000);
    hero.x = 1000;
    // With the default stop distance this dash would arrive after exactly one tick of 50 units,
    // the same tick in which the hook replaces it. Arriving anyway would clear the new dash.
    prims.startDash(hero, dashTo(1060, { onPathHit: () => prims.startDash(hero, next) }));
    step();
    expect(hero.activeDash?.targetX).toBe(2000);
  });

  // The position is checked against bounds, because the exact stop depends on the clearance the
  // hero keeps from the wall.
  it('ends at a wall, through both hooks', () => {
    const hero = at(1800);
    const { prims, step } = primitiveBench([hero], [wallAt(2000, 300)]);
    const log: string[] = [];
    prims.startDash(
      hero,
      dashTo(2600, { onWallCollide: () => log.push('wall'), onArrive: () => log.push('arrived') }),
    );
    step(10);
    expect(log).toEqual(['wall', 'arrived']);
    expect(hero.x).toBeGreaterThan(1880);
    expect(hero.x).toBeLessThan(2000);
  });

  // Just a thin wall lets a "thin" dash through, while "all" also passes the thick one. Twenty
  // ticks are enough for the 690 units, so a dash that fails to pass was stopped, not cut off by
  // time.
  it.each([
    ['thin', true, 60, true],
    ['none', true, 60, false],
    ['thin', false, 60, false],
    ['all', false, 300, true],
  ] as const)(
    'that ignores "%s" meets a wall (thin: %s) %i thick: passes %s',
    (mode, thin, thickness, passes) => {
      const hero = at(1800);
      const { prims, step } = primitiveBench([hero], [wallAt(2000, thickness, thin)]);
      prims.startDash(hero, dashTo(2500, { ignoresTerrain: mode }));
      step(20);
      expect(hero.x > 2000 + thickness).toBe(passes);
      expect(hero.activeDash).toBeNull();
    },
  );

  it('follows its target unit, and gives up when that leaves the field', () => {
    const [hero, prey] = [at(1000), at(1500, 3000, { team: 'red' })];
    const { prims, step } = primitiveBench([hero, prey]);
    let lostAt = 0;
    prims.startDash(
      hero,
      dashTo(1500, { targetUnitId: prey.id, onInterrupted: (point) => (lostAt = point.x) }),
    );
    // A move of 100 stays below the jump limit, so the dash simply aims anew. The next move puts
    // the prey one unit beyond the chase limit of 2500.
    prey.x = 1600;
    step(2);
    expect(hero.activeDash).toMatchObject({ targetX: 1600 });
    prey.x = hero.x + 2501;
    step();
    expect(lostAt).toBeCloseTo(1100);
    expect(hero.activeDash).toBeNull();
  });
});

describe('displacement', () => {
  // Without a duration the default speed of 1200 applies, and 400 / 1200 gives a third of a
  // second. With half a second the speed is derived instead: 400 / 0.5 = 800. No direction is
  // given, so both push along positive x.
  it.each([
    [{ distance: 400, durationSec: 0.5 }, 800, 0.5],
    [{ distance: 400 }, 1200, 1 / 3],
  ])('%j moves at %i and controls as long', (spec, speed, duration) => {
    const victim = at(1000);
    const { ctx, prims, step } = primitiveBench([victim]);
    expect(prims.applyDisplace(ctx, victim, { mode: 'knockback', ...spec })).toBe(true);
    expect(victim.activeDisplace?.speed).toBeCloseTo(speed);
    expect(victim.ccs[0]).toMatchObject({ type: 'knockback', expiresAt: expect.closeTo(duration) });
    step(20);
    expect(victim.x).toBeCloseTo(1400);
  });

  it('lifts without moving, and pulls of length zero end at once', () => {
    const victim = at(1000);
    const { ctx, prims, step } = primitiveBench([victim]);
    expect(prims.applyDisplace(ctx, victim, { mode: 'knockup', durationSec: 1 })).toBe(true);
    expect(hasCc(victim, 'airborne') && !victim.activeDisplace).toBe(true);
    let isDone = false;
    // A length of zero still creates a motion, which completes on the first step and calls its
    // hook.
    prims.applyDisplace(ctx, victim, { mode: 'pull', distance: 0, onComplete: () => (isDone = true) });
    step();
    expect(isDone).toBe(true);
  });

  it('does not move units that are immune to it', () => {
    const dasher = at(1000);
    const { ctx, prims } = primitiveBench([dasher]);
    prims.startDash(dasher, dashTo(2000, { unstoppable: true }));
    const stasis = at(1000);
    applyCc(stasis, { type: 'stasis', duration: 1 }, 0);
    // One unit per reason for immunity: an unstoppable dash, stasis, and two kinds of structure.
    const firm = [dasher, stasis, at(0, 0, { kind: 'turret' }), at(0, 0, { kind: 'ward' })];
    for (const unit of firm) {
      expect(prims.applyDisplace(ctx, unit, { mode: 'knockback', distance: 100 })).toBe(false);
    }
  });
});

describe('flash', () => {
  // Columns after the mode: whether Flash succeeds, the final x, whether the dash still runs, and
  // how often it arrived.
  it.each([
    ['forbid', false, 1000, true, 0],
    ['terminate', true, 1300, false, 1],
    ['continue', true, 1300, true, 0],
  ] as const)('during a dash that says "%s"', (dashFlash, ok, x, dashes, arrivals) => {
    const hero = at(1000);
    const { ctx, prims } = primitiveBench([hero]);
    let arrived = 0;
    prims.startDash(hero, dashTo(2000, { dashFlash, onArrive: () => arrived++ }));
    expect(prims.executeBlink(ctx, hero, 1300, 3000, 400, true)).toEqual({ ok, landedPos: { x, y: 3000 } });
    expect([hero.x, hero.activeDash !== null, arrived]).toEqual([x, dashes, arrivals]);
  });

  it.each([
    ['windup', true, true],
    ['windup', false, false],
    ['recovery', false, false],
  ] as const)('in a %s (bufferable: %s) keeps the cast: %s', (phase, flashBufferable, kept) => {
    const hero = at(1000);
    const { ctx, prims } = primitiveBench([hero]);
    // Just the two fields that decide whether Flash keeps the cast are filled in.
    hero.castState = { phase, flashBufferable } as CastState;
    prims.executeBlink(ctx, hero, 1300, 3000, 400, true);
    expect(hero.castState !== null).toBe(kept);
  });
});
