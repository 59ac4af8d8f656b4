/*
 * Drives missiles and barriers on a small bench and checks the events, the missile list and the
 * hooks after exact numbers of ticks. Most tests share one standard shot and change a few of its
 * fields, so the distances chosen depend on its speed and range. Reading events with take between
 * steps keeps the expectations of one phase apart from the next.
 */
import { describe, expect, it } from 'vitest';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { MissileSpec } from '#core/model/skills';
import type { SummonData, Unit } from '#core/model/unit';
import { makeUnit } from '#core/testing/fixtures';
import { primitiveBench } from '#core/testing/primitive-bench';

const at = (x: number, y = 3000, rest: Parameters<typeof makeUnit>[0] = {}) => makeUnit({ x, y, ...rest });
const foeAt = (x: number, y = 3000) => at(x, y, { team: 'red' });
/**
 * At 1500 units per second and 30 ticks per second the shot moves 50 units a tick, so its range of
 * 800 lasts 16 ticks. The tick counts in the tests below follow from this. Fields in `rest` win
 * over the defaults.
 */
const shot = (owner: Unit, rest: Partial<MissileSpec> = {}): MissileSpec => ({
  ownerId: owner.id,
  team: owner.team,
  key: 'shot',
  kind: 'line',
  x: owner.x,
  y: owner.y,
  dirX: 1,
  speed: 1500,
  maxDist: 800,
  radius: 20,
  ...rest,
});

describe('straight missile', () => {
  it('ends at its range, after a last look for hits', () => {
    const owner = at(1000);
    const { ctx, prims, step, take } = primitiveBench([owner]);
    const missile = prims.spawnMissile(ctx, shot(owner));
    expect(take('MissileSpawn')).toMatchObject([{ missileId: missile.id, x: 1000, vx: 1500, maxDist: 800 }]);
    // 15 ticks make 750 units, so the missile is still listed; the 16th reaches 1800 and ends it.
    step(15);
    expect(prims.missiles).toEqual([missile]);
    step();
    expect(take('MissileHit')).toMatchObject([{ reason: 'expired', targetId: 0, x: expect.closeTo(1800) }]);
    expect(prims.missiles).toEqual([]);
  });

  it('stops at the nearest of several, the lower id among equals', () => {
    const owner = at(1000);
    // All three are within reach of the first tick. The two at 1040 are equally near, and the
    // bench gets them in another order than they were made in, so list order cannot explain the
    // result.
    const [far, upper, lower] = [foeAt(1048), foeAt(1040, 3010), foeAt(1040, 2990)];
    const { ctx, prims, step, take } = primitiveBench([owner, lower, far, upper]);
    const hit: Unit[] = [];
    prims.spawnMissile(ctx, shot(owner, { onHit: (unit) => hit.push(unit) }));
    step(3);
    expect(hit).toEqual([upper]);
    // The reported point lies on the missile's path at y 3000, not at the centre of the unit at
    // 3010.
    expect(take('MissileHit')).toMatchObject([{ reason: 'hit', targetId: upper.id, x: 1040, y: 3000 }]);
  });

  it('hits each unit once while piercing, and stops if a hook removes it', () => {
    const owner = at(1000);
    const foes = [foeAt(1010), foeAt(1020), foeAt(1400)];
    const { ctx, prims, step, take } = primitiveBench([owner, ...foes]);
    // The missile overlaps the first two foes together and may touch them in more than one tick,
    // yet each may be reported just once. Its range ends at tick 16, within the 20 played.
    prims.spawnMissile(ctx, shot(owner, { pierce: true }));
    step(20);
    const reasons = take('MissileHit').map((event) => event.reason);
    expect(reasons).toEqual(['pierced', 'pierced', 'pierced', 'expired']);

    const hit: Unit[] = [];
    const onHit: MissileSpec['onHit'] = (unit, missile) => {
      hit.push(unit);
      // Both near foes are in reach and the range of 40 is shorter than one tick's 50 units.
      // Clearing `alive` must therefore prevent the second hit as well as an 'expired' event.
      missile.alive = false;
    };
    prims.spawnMissile(ctx, shot(owner, { pierce: true, maxDist: 40, onHit }));
    step(2);
    expect(hit).toHaveLength(1);
    expect(take('MissileHit')).toHaveLength(1);
    expect(prims.missiles).toEqual([]);
  });

  it('lets a hook launch others, which start with the next tick', () => {
    const owner = at(1000);
    const { ctx, prims, step } = primitiveBench([owner, foeAt(1060)]);
    const onHit = () => void prims.spawnMissile(ctx, shot(owner, { x: 1040, dirX: -1 }));
    prims.spawnMissile(ctx, shot(owner, { onHit }));
    const other = prims.spawnMissile(ctx, shot(owner, { dirX: 0, dirY: 1 }));
    step();
    // The first missile has hit and is gone. The other one has flown its 50 units, while the one
    // launched by the hook is listed but has not moved yet.
    expect(prims.missiles.map((missile) => missile.traveled)).toEqual([50, 0]);
    expect(prims.missiles[0]).toBe(other);
  });
});

describe('homing missile', () => {
  it('hits its target wherever it is, and expires if that is impossible', () => {
    const owner = at(1000);
    const tower = at(1300, 3000, { kind: 'turret' });
    const { ctx, prims, step, take } = primitiveBench([owner, tower]);
    // A homing missile needs a target and no direction. The maxDist of 0 does not stop it: it
    // covers the 300 units to the tower in 6 ticks.
    const spec = shot(owner, { kind: 'homing', targetId: tower.id, dirX: undefined, maxDist: 0 });
    prims.spawnMissile(ctx, spec);
    step(6);
    expect(take('MissileHit')).toMatchObject([{ reason: 'hit', targetId: tower.id, x: 1300 }]);
    prims.spawnMissile(ctx, spec);
    tower.ccMask = CC_FLAGS.untargetable;
    step();
    // The missile ends where it started, in the first tick after the target became untargetable,
    // and the event still names that target.
    expect(take('MissileHit')).toMatchObject([{ reason: 'expired', targetId: tower.id, x: 1000 }]);
  });

  it('leaves its place in the list to the last missile when its range ends in flight', () => {
    const [owner, foe] = [at(1000), foeAt(3000)];
    const { ctx, prims, step } = primitiveBench([owner, foe]);
    const homing = { kind: 'homing', targetId: foe.id } as const;
    const [short, second, third] = [40, 900, 900].map((maxDist) =>
      prims.spawnMissile(ctx, shot(owner, { ...homing, maxDist })),
    );
    step();
    expect(short?.alive).toBe(false);
    // A range of 40 ends within the first tick, and the last missile moves into the free place.
    // Both others must show 50 units: the moved one is neither skipped nor advanced twice in that
    // tick.
    expect(prims.missiles).toEqual([third, second]);
    expect(prims.missiles.map((missile) => missile.traveled)).toEqual([50, 50]);
  });
});

it('a boomerang hits on both ways and ends with its owner', () => {
  const [owner, foe] = [at(1000), foeAt(1200)];
  const { ctx, prims, step, take } = primitiveBench([owner, foe]);
  // It flies 400 units out and 400 back, 16 ticks in all, and may hit the same foe once on each
  // way.
  prims.spawnMissile(ctx, shot(owner, { kind: 'boomerang', pierce: true, maxDist: 400 }));
  step(20);
  expect(take('MissileHit')).toMatchObject([
    { reason: 'pierced', targetId: foe.id },
    { reason: 'pierced', targetId: foe.id },
    { reason: 'expired', targetId: 0, x: 1000 },
  ]);
  prims.spawnMissile(ctx, shot(owner, { kind: 'boomerang', maxDist: 100, dirX: -1 }));
  // Two ticks bring it to its turning point at 900. When the owner dies it ends right there,
  // without the way back.
  step(2);
  owner.alive = false;
  step();
  const events = take('MissileHit');
  expect(events).toMatchObject([{ reason: 'expired', x: 900 }]);
});

describe('barrier', () => {
  // Only an enemy barrier stops a missile, and only a blockable one. The barrier stands at x 1220,
  // which the shot crosses in its 5th tick; 16 ticks let an unblocked shot reach its full range.
  it.each([
    ['blue', true, 'expired'],
    ['red', true, 'blocked'],
    ['red', false, 'expired'],
  ] as const)('of %s, missile blockable %s: %s', (team, blockable, reason) => {
    const owner = at(1000);
    const { ctx, prims, step, take } = primitiveBench([owner]);
    prims.spawnBarrier(99, team, 1220, 2900, 1220, 3100, 5, 0);
    prims.spawnMissile(ctx, shot(owner, { blockable }));
    step(16);
    expect(take('MissileHit')).toMatchObject([{ reason }]);
  });

  it('stands until its time is up', () => {
    const { prims, step } = primitiveBench([]);
    prims.spawnBarrier(1, 'red', 0, 0, 1, 1, 0.1, 0);
    // 0.1 s are 3 ticks, so the barrier is still there after 2 and gone after the third.
    step(2);
    expect(prims.barriers).toHaveLength(1);
    step();
    expect(prims.barriers).toEqual([]);
  });
});

describe('what a team learns', () => {
  it('a missile that becomes visible is reported once, with its remaining range', () => {
    const owner = at(1000, 3000, { team: 'red' });
    const { ctx, prims, step, take } = primitiveBench([owner]);
    ctx.isPointVisibleToTeam = (team, x) => team === 'red' || x >= 1700;
    const missile = prims.spawnMissile(ctx, shot(owner));
    // The missile flies on to 1750, past the place where it became visible, so a repeated report
    // would show up as a second event.
    step(15);
    expect(take('ProjectileAppear')).toMatchObject([
      { viewerTeam: 'blue', missileId: missile.id, x: expect.closeTo(1700), maxDist: 150 },
    ]);
  });

  it('the victim of a turret sees the shot from the start', () => {
    const [tower, victim] = [at(1000, 3000, { team: 'red', kind: 'turret' }), at(1700)];
    const { ctx, prims } = primitiveBench([tower, victim]);
    // With no point visible to either team, only the turret rule can reveal the shot. The same
    // missile without isTurretShot stays hidden.
    ctx.isPointVisibleToTeam = () => false;
    const spec = shot(tower, { kind: 'homing', targetId: victim.id });
    expect(prims.spawnMissile(ctx, { ...spec, isTurretShot: true }).revealedToBlue).toBe(true);
    expect(prims.spawnMissile(ctx, spec).revealedToBlue).toBe(false);
  });
});

it('filters tell who can be hit', () => {
  const { prims } = primitiveBench([]);
  const hero = at(0);
  const orb = at(0, 0, { kind: 'summon', team: 'neutral' });
  orb.summonData = { templateId: 'spirit_fruit_orb' } as SummonData;
  const monster = at(0, 0, { kind: 'monster', team: 'neutral' });
  const ward = at(0, 0, { kind: 'ward', team: 'red' });
  const tower = at(0, 0, { kind: 'turret', team: 'red' });
  const hits = (unit: Unit, filter: 'enemy' | 'enemyHero' | 'ally' | 'all', structures = false) =>
    prims.matchesFilter('blue', hero.id, unit, filter, structures);
  // The owner passes as its own ally but is left out of 'all'.
  expect([hits(hero, 'ally'), hits(hero, 'all'), hits(hero, 'enemy')]).toEqual([true, false, false]);
  expect([hits(monster, 'enemy'), hits(monster, 'enemyHero'), hits(monster, 'all')]).toEqual([
    true,
    false,
    true,
  ]);
  // The orb is refused by its template even under 'all', and a ward even when structures are
  // allowed. A turret needs that permission, as the last check shows.
  expect([hits(orb, 'all'), hits(ward, 'all', true), hits(tower, 'enemy')]).toEqual([false, false, false]);
  expect(hits(tower, 'enemy', true)).toBe(true);
});
