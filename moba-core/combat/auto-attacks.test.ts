/*
 * Checks the timing, interruption, damage and target choice of automatic attacks on bare units,
 * without a world. A duel pairs an attacker with a target already assigned; its step function
 * advances the attacker by fixed ticks, and mocked callbacks record commits without dealing
 * damage, so the target survives even long runs. Changes that a test makes to the units between
 * steps take effect on the following tick. Damage records and target picks are checked by direct
 * calls instead.
 */
import { describe, expect, test, vi } from 'vitest';
import {
  computeAttackTiming,
  createAttackInstance,
  pickAutoAttackTarget,
  stepAutoAttack,
} from '#core/combat/auto-attacks';
import { applyCc } from '#core/combat/crowd-control-effects';
import type { AutoAttackCallbacks } from '#core/model/auto-attacks';
import type { CastState } from '#core/model/skills';
import type { Unit } from '#core/model/unit';
import { makeUnit } from '#core/testing/fixtures';

const DT = 1 / 30;
const seesAll = () => true;

/** An attacker with one attack per second and a windup of 0.2 s, and a target beside it. */
function duel() {
  const attacker = makeUnit({ team: 'blue' });
  const target = makeUnit({ team: 'red', x: 150 });
  const units = [attacker, target];
  attacker.autoAttack.targetId = target.id;
  const callbacks = {
    // Searches the live array on each call, so a test can add a fighter with push or make the
    // target vanish with pop.
    getUnit: (id: number) => units.find((unit) => unit.id === id),
    isTargetVisible: vi.fn(seesAll),
    onBushAttackCommit: vi.fn(),
    onBlindMiss: vi.fn(),
    onMeleeCommit: vi.fn(),
    onRangedCommit: vi.fn(),
  } satisfies AutoAttackCallbacks;
  const step = (ticks = 1) => {
    for (let i = 0; i < ticks; i++) stepAutoAttack(attacker, DT, callbacks);
  };
  return { attacker, target, units, callbacks, step };
}

describe('timing', () => {
  // In the fourth row the base period is 2 s, so the windup would be 0.5 * 2 = 1 s, but it is cut
  // to the period of 0.4 s. In the last row the speed is raised to the minimum, which gives a
  // period of 5 s and a windup of 0.2 * (1 + 4 * 1) = 1 s.
  test.each([
    // Columns: attack speed, base attack speed, windup share, modifier, period, windup.
    [1, 1, 0.2, 1, 1, 0.2],
    [2, 1, 0.2, 1, 0.5, 0.1],
    [2, 1, 0.2, 0, 0.5, 0.2],
    [2.5, 0.5, 0.5, 0, 0.4, 0.4],
    [0.1, 1, 0.2, 1, 5, 1],
  ])('%d attacks/s over base %d', (speed, base, share, mod, periodSec, windupSec) => {
    const timing = computeAttackTiming(speed, base, share, mod);
    expect(timing.periodSec).toBeCloseTo(periodSec, 9);
    expect(timing.windupSec).toBeCloseTo(windupSec, 9);
  });

  // At 0.73 attacks per second a period is about 41.1 ticks. Time left over from the cooldown and
  // the windup must carry into the next phase, or the rounding up to whole ticks would add up over
  // these 100 seconds and lower the rate.
  test.each([1, 0.73, 2.5])('a unit lands %d attacks per second, whatever the length of a tick', (speed) => {
    const { attacker, callbacks, step } = duel();
    attacker.stats.as = speed;
    step(30 * 100);
    expect(callbacks.onMeleeCommit.mock.calls.length).toBeGreaterThanOrEqual(Math.floor(speed * 100) - 2);
    expect(callbacks.onMeleeCommit.mock.calls.length).toBeLessThanOrEqual(Math.ceil(speed * 100) + 1);
  });

  test('a lower attack speed extends the waiting time, but not a windup in progress', () => {
    const { attacker, step } = duel();
    step();
    attacker.stats.as = 0.5;
    step();
    expect(attacker.autoAttack.phaseRemaining).toBeCloseTo(0.2 - DT, 9);

    // The previous step left 0.5 as the speed last applied. Going to 0.25 doubles the wait, so 0.6
    // becomes 1.2 before this tick is subtracted, and the period becomes 1 / 0.25 = 4.
    Object.assign(attacker.autoAttack, { phase: 'backswing', phaseRemaining: 0.6, cooldownRemaining: 0.6 });
    attacker.stats.as = 0.25;
    step();
    expect(attacker.autoAttack.phaseRemaining).toBeCloseTo(1.2 - DT, 9);
    expect(attacker.autoAttack.totalAttackPeriod).toBe(4);
  });
});

describe('what ends an attack', () => {
  test('a target may walk away during the windup, but not blink', () => {
    const { attacker, target, callbacks, step } = duel();
    step();
    // Reach during a melee windup is the attack range of 150, both radii (70) and a slack of 190,
    // so 410 between centres. 409 is still inside and 411 breaks the windup. The target id stays,
    // so the unit could attack again once the target is back in normal range.
    target.x = 150 + 70 + 189;
    step();
    expect(attacker.autoAttack.phase).toBe('windup');
    target.x = 150 + 70 + 191;
    step(10);
    expect(callbacks.onMeleeCommit).not.toHaveBeenCalled();
    expect(attacker.autoAttack).toMatchObject({ phase: 'idle', targetId: target.id });
  });

  // Unlike a target that is merely too far away, one that fails the validity check or cannot be
  // found is also cleared from the attacker.
  test.each<[string, (fight: ReturnType<typeof duel>) => void]>([
    ['invisible', ({ callbacks }) => callbacks.isTargetVisible.mockReturnValue(false)],
    ['dead', ({ target }) => Object.assign(target, { alive: false })],
    ['untargetable', ({ target }) => void applyCc(target, { type: 'untargetable' }, 0)],
    ['gone', ({ units }) => void units.pop()],
  ])('an %s target is dropped', (_state, change) => {
    const fight = duel();
    fight.step();
    change(fight);
    fight.step();
    expect(fight.attacker.autoAttack).toMatchObject({ phase: 'idle', targetId: null });
  });

  // A windup that is broken off has not set a cooldown yet. The attack on the taunter therefore
  // starts in the same tick, and the sequence number goes from 1 to 2.
  test('a taunt turns the attack on the taunter', () => {
    const { attacker, units, step } = duel();
    const taunter = makeUnit({ team: 'red', y: 100 });
    units.push(taunter);
    step();
    applyCc(attacker, { type: 'taunt', duration: 1, sourceId: taunter.id }, 0);
    step();
    expect(attacker.autoAttack).toMatchObject({ phase: 'windup', targetId: taunter.id, attackSeq: 2 });
  });

  test('a cast breaks off an attack unless its skill lets attacks pass', () => {
    const { attacker, callbacks, step } = duel();
    const cast = (interruptsAA?: boolean) => ({ def: { interruptsAA } }) as CastState;
    step();
    attacker.castState = cast(false);
    // Two seconds are enough for a second attack, but just one commit is expected: the running
    // windup finishes, and the open cast then keeps a new one from starting.
    step(60);
    expect(callbacks.onMeleeCommit).toHaveBeenCalledTimes(1);
    attacker.castState = null;
    step();
    // With interruptsAA left undefined, the decision falls to the cast time. That is missing here
    // too, so the skill does not count as an instant self-cast and breaks the windup.
    attacker.castState = cast();
    step();
    expect(attacker.autoAttack.phase).toBe('idle');
  });

  test('a blind attacker swings and misses', () => {
    const { attacker, callbacks, step } = duel();
    applyCc(attacker, { type: 'blind', duration: 9 }, 0);
    step(10);
    expect(callbacks.onBlindMiss).toHaveBeenCalledTimes(1);
    expect(callbacks.onMeleeCommit).not.toHaveBeenCalled();
    expect(attacker.autoAttack.phase).toBe('backswing');
  });
});

test('structures take no crits and the better of attack damage and spells', () => {
  const hero = makeUnit();
  // Against a structure, 0.6 * 100 = 60 from spells beats 50 bonus attack damage, so the hit deals
  // 60 + 60 = 120. At 60 bonus attack damage the two are equal, and a tie goes to the physical hit
  // with the full 110.
  Object.assign(hero.stats, { crit: 1, ap: 100, baseAd: 60, ad: 110, bonusAd: 50 });
  const turret = makeUnit({ kind: 'turret', team: 'red' });
  const { missStreak } = hero.prdCrit;
  expect(createAttackInstance(hero, turret)).toMatchObject({
    isCrit: false,
    baseDamage: 120,
    damageType: 'magical',
  });
  // Not even a certain crit may roll against a structure, since a roll could change the streak
  // that later attacks on units depend on.
  expect(hero.prdCrit.missStreak).toBe(missStreak);
  hero.stats.bonusAd = 60;
  expect(createAttackInstance(hero, turret)).toMatchObject({ baseDamage: 110, damageType: 'physical' });
  expect(createAttackInstance(hero, makeUnit({ team: 'red' }))).toMatchObject({
    isCrit: true,
    baseDamage: 110,
  });
});

describe('whom a unit attacks without an order', () => {
  const attacker = makeUnit({ base: { range: 500 } });
  // Positions are distances between the edges of the units.
  const at = (distance: number, options: Parameters<typeof makeUnit>[0] = {}) =>
    makeUnit({ team: 'red', x: distance + 70, ...options });
  const pick = (units: Unit[], cursorX?: number, heroesOnly?: boolean) =>
    pickAutoAttackTarget(
      attacker,
      units,
      seesAll,
      cursorX === undefined ? null : { x: cursorX, y: 0 },
      heroesOnly,
    );

  // The score is the edge distance plus twice the priority: 100 + 2 = 102 for the hero, 95 + 6 =
  // 101 for the near minion and 104 + 6 = 110 for the far one. A minion therefore has to be more
  // than 4 closer to win.
  test('the nearest, with a little preference for heroes', () => {
    const hero = at(100);
    const farMinion = at(104, { kind: 'minion' });
    const nearMinion = at(95, { kind: 'minion' });
    expect(pick([farMinion, hero])).toBe(hero);
    expect(pick([hero, nearMinion])).toBe(nearMinion);
    expect(pick([hero, nearMinion], undefined, true)).toBe(hero);
  });

  test('the unit at the cursor comes first; if two are equal, the lower id', () => {
    const near = at(50);
    const first = at(400);
    const second = at(400);
    // The nearest unit stands 350 from the cursor, beyond the reach of 300 even with its radius
    // taken off. The two others tie, and the one with the higher id is listed first to show that
    // order does not matter. With the cursor at 900 nobody is close to it, and the pick falls back
    // to the nearest unit.
    expect(pick([near, second, first], 470)).toBe(first);
    expect(pick([near], 900)).toBe(near);
  });

  test('never a peaceful monster, an ally or something out of range', () => {
    const monster = at(50, { kind: 'monster', team: 'neutral' });
    monster.monsterData = { aggroTargetId: null } as Unit['monsterData'];
    expect(pick([monster, at(10, { team: 'blue' }), at(501)])).toBeNull();
    // Any id that is not null makes the monster a legal pick; no unit with this id has to exist.
    monster.monsterData = { aggroTargetId: 5 } as Unit['monsterData'];
    expect(pick([monster])).toBe(monster);
  });
});
