/*
 * Drives skill casts through windup, commit and recovery on a small bench, and checks separately
 * when a skill may be cast at all. The bench gives one hero one skill; a test begins a cast, sets
 * the clock to an absolute time and steps the casts once, then reads the recorded commits, the
 * payments and the hero's cast state. Targets are changed between the beginning and the step,
 * because a cast must judge its target again when it commits.
 */
import { describe, expect, it } from 'vitest';
import { checkSkillReady } from '#core/combat/casts';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { SkillCommitContext, SkillDefinition } from '#core/model/hero-definition';
import type { CastTarget } from '#core/model/skills';
import type { SkillSlotState, Unit } from '#core/model/unit';
import { makeUnit } from '#core/testing/fixtures';
import { primitiveBench } from '#core/testing/primitive-bench';

/** A hero with a single skill. Records the context and the cost of each commit. */
function casterBench(def: Partial<SkillDefinition>, others: Unit[] = []) {
  const commits: SkillCommitContext[] = [];
  const skill: SkillSlotState = {
    def: {
      id: 'skill',
      slot: 'Q',
      name: 'skill',
      targetType: 'ground',
      castRange: 600,
      castTime: 0,
      cooldown: [5],
      cost: [50, 60],
      // Stands before the spread, so a test that passes its own onCommit replaces the recording.
      onCommit: (ctx) => void commits.push(ctx),
      ...def,
    },
    rank: 1,
    cooldownRemaining: 0,
    charges: 0,
    maxCharges: 0,
    chargeTimer: 0,
  };
  const hero = makeUnit({ x: 1000, y: 1000 });
  const bench = primitiveBench([hero, ...others]);
  let paid = 0;
  return {
    ...bench,
    hero,
    skill,
    commits,
    // A function, because the plain number would be copied as 0 when the bench is built.
    timesPaid: () => paid,
    begin: (target: CastTarget = {}) => bench.prims.beginCast(hero, 0, skill, target, bench.ctx.timeSec),
    // Jumps straight to the given time and steps once, with no ticks in between. Calls within a
    // test should go forward in time.
    castsAt(timeSec: number): void {
      bench.ctx.timeSec = timeSec;
      bench.prims.stepCasts(bench.ctx, () => paid++);
    },
  };
}

describe('cast', () => {
  it('winds up, commits, recovers and frees its caster', () => {
    const { hero, begin, castsAt, commits } = casterBench({
      castTime: 0.2,
      recovery: 0.3,
      moveCancelableAfter: 0.1,
    });
    begin({ targetPos: { x: 1000, y: 1300 } });
    // The caster turns as soon as the cast begins, before any step.
    expect(hero.facing).toBeCloseTo(Math.PI / 2);
    castsAt(0.19);
    expect(commits).toHaveLength(0);
    castsAt(0.2);
    expect(commits).toHaveLength(1);
    expect(hero.castState).toMatchObject({ phase: 'recovery', cancelable: true, slot: 0 });
    // Both delays count from the commit at 0.2, not from the beginning of the cast: moving may
    // cancel from 0.2 + 0.1 = 0.3, and recovery ends at 0.2 + 0.3 = 0.5.
    expect(hero.castState?.moveCancelableAt).toBeCloseTo(0.3);
    castsAt(0.49);
    expect(hero.castState).not.toBeNull();
    castsAt(0.5);
    expect(hero.castState).toBeNull();
  });

  it('keeps the cast that its own effect began', () => {
    const bench = casterBench({ recovery: 1 });
    // Copied before the first skill gets its new onCommit. The follow-up thus keeps the plain
    // recording hook and does not begin yet another cast.
    const next = { ...bench.skill, def: { ...bench.skill.def, id: 'next', castTime: 1 } };
    bench.skill.def = {
      ...bench.skill.def,
      onCommit: ({ caster }) => void bench.prims.beginCast(caster, 0, next, {}, 0),
    };
    // The first skill has a recovery of its own. Entering it after the commit hook has run must
    // not overwrite the cast which that hook has just put on the hero.
    bench.begin();
    bench.castsAt(0);
    expect(bench.hero.castState).toMatchObject({ skillId: 'next', phase: 'windup' });
  });

  it('shortens a distant target point to its range, or is dropped without a trace', () => {
    // The point lies 1000 away with a range of 600, so clamping moves it along the same line to y
    // = 1600.
    const far = { targetPos: { x: 1000, y: 2000 } };
    const clamping = casterBench({});
    clamping.begin(far);
    clamping.castsAt(0);
    expect(clamping.commits[0]?.targetPos).toEqual({ x: 1000, y: 1600 });
    expect(clamping.take('Cast')).toMatchObject([{ slot: 'Q', skillId: 'skill', x: 1000, y: 1600 }]);

    // The recovery of 1 s makes the last check meaningful: a cast that had committed would still
    // hold the hero at this moment.
    const strict = casterBench({ groundPointPolicy: 'cancel', recovery: 1 });
    strict.begin(far);
    strict.castsAt(0);
    expect([strict.commits.length, strict.timesPaid(), strict.take('Cast').length]).toEqual([0, 0, 0]);
    expect(strict.hero.castState).toBeNull();
  });

  // The target starts 650 from the caster, and the change comes after the cast has begun, so the
  // outcome shows what is checked at commit. By then 720 between the centres is still accepted and
  // 721 is not, although the cast range is 600.
  it.each<[string, Partial<Unit>, boolean]>([
    ['as far away as it could walk', { x: 1720 }, true],
    ['one step farther', { x: 1721 }, false],
    ['dead', { alive: false }, false],
    ['untargetable', { ccMask: CC_FLAGS.untargetable }, false],
  ])('at a unit that is by then %s', (_name, change, commits) => {
    const target = makeUnit({ x: 1650, y: 1000, team: 'red' });
    const bench = casterBench({ targetType: 'enemyUnit', castTime: 0.1 }, [target]);
    bench.begin({ targetId: target.id });
    Object.assign(target, change);
    bench.castsAt(0.1);
    expect(bench.commits).toHaveLength(commits ? 1 : 0);
  });

  it('loses a target that is no longer visible, unless a neutral unit casts', () => {
    const target = makeUnit({ x: 1200, y: 1000, team: 'red' });
    const bench = casterBench({ targetType: 'enemyUnit' }, [target]);
    // The target stands 200 away, well within range, so visibility alone decides both halves of
    // this test.
    bench.ctx.isUnitVisibleToViewer = () => false;
    bench.begin({ targetId: target.id });
    bench.castsAt(0);
    expect(bench.commits).toHaveLength(0);
    const monster = makeUnit({ x: 1000, y: 1000, team: 'neutral', kind: 'monster' });
    const cast = bench.prims.beginCast(monster, 0, bench.skill, { targetId: target.id }, 0);
    // Commits directly instead of stepping, and the return value tells that the cast went through
    // although the target is still reported as invisible.
    expect(bench.prims.commitCastNow(bench.ctx, monster, cast, () => {})).toBe(true);
  });

  it('tells the world of a hero who aims at an enemy hero', () => {
    const target = makeUnit({ x: 1200, y: 1000, team: 'red' });
    const bench = casterBench({ targetType: 'enemyUnit' }, [target]);
    const told: Unit[][] = [];
    bench.ctx.onTargetedHostileCast = (...pair) => told.push(pair);
    bench.begin({ targetId: target.id });
    bench.castsAt(0);
    expect(told).toEqual([[bench.hero, target]]);
  });
});

describe('readiness', () => {
  // A remaining cooldown of 0.05 is tolerated and 0.06 is not. A slot with charges needs at least
  // one, even when its cooldown is 0. An unlearned skill is reported as such before its cooldown.
  // Rank 5 exceeds the two listed costs, so the last one, 60, applies. A unit without a resource
  // needs no mana.
  it.each<[string, Partial<SkillSlotState>, Partial<Unit>]>([
    ['OK', { cooldownRemaining: 0.05 }, {}],
    ['OK', { maxCharges: 2, charges: 1 }, {}],
    ['OK', { rank: 5 }, { mp: 60 }],
    ['OK', {}, { mp: 0, resourceType: 'none' }],
    ['E_NOT_LEARNED', { rank: 0, cooldownRemaining: 9 }, {}],
    ['E_COOLDOWN', { cooldownRemaining: 0.06 }, {}],
    ['E_COOLDOWN', { maxCharges: 2 }, {}],
    ['E_NO_RESOURCE', { rank: 5 }, { mp: 59 }],
    ['E_STATE', {}, { ccMask: CC_FLAGS.silence }],
  ])('%s with slot %j and unit %j', (code, slot, state) => {
    // Each row gets a fresh bench because the unit changes are written into the hero itself, while
    // the slot changes go into a copy.
    const { hero, skill } = casterBench({});
    expect(checkSkillReady(Object.assign(hero, state), skill.def, { ...skill, ...slot })).toBe(code);
  });
});
