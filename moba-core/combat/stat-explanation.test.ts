/*
 * Checks the texts that explain a unit's computed stats, first through the formula formatters
 * alone and then through whole explanations. The explanation cases build a unit with makeUnit,
 * give it buffs or crowd control where needed, and call computeUnitStats with true as third
 * argument, which makes the result carry lines and live effects beside the stats. Expected texts
 * are compared character by character, so a change of wording, rounding or spacing in a formatter
 * has to be matched here.
 */
import { describe, expect, test } from 'vitest';
import { computeUnitStats } from '#core/combat/stat-computation';
import { formatCompoundPctFormula, formatStatFormula } from '#core/combat/stat-formulas';
import type { Unit } from '#core/model/unit';
import type { ExplainedStat, StatContribution, StatModifiers } from '#core/model/unit-stats';
import type { UnitStatContext } from '#core/model/world-contexts';
import { makeUnit } from '#core/testing/fixtures';

/**
 * Expiry is judged against timeSec 10: an end at 5 or 9 has passed, while one at 12 leaves 2
 * seconds.
 */
const CONTEXT: UnitStatContext = {
  timeSec: 10,
  urfMode: false,
  aramMeleeMrBonus: 0,
  inRiver: false,
  inOwnFountain2000: false,
};

/**
 * Makes one mult_comp contribution per number, so shares(0.35, 0.2) combines to 1 - 0.65 × 0.8 =
 * 0.48.
 */
const shares = (...values: number[]): StatContribution[] =>
  values.map((value) => ({ stat: 'tenacity', category: 'item', source: '', op: 'mult_comp', value }));

/**
 * Appends a separate buff on each call, with the same id and key, and never raises stacks. Without
 * expireAt the buff does not end.
 */
function addBuff(unit: Unit, modifiers: StatModifiers, expireAt = Infinity): void {
  const entry = { id: 1, key: 'test', sourceId: 1, appliedAt: 0, stacks: 1, maxStacks: 1 };
  unit.buffs.push({ ...entry, modifiers, expireAt });
}

function lineOf(unit: Unit, key: ExplainedStat, context: Partial<UnitStatContext> = {}) {
  const line = computeUnitStats(unit, { ...CONTEXT, ...context }, true).lines.find(
    (each) => each.key === key,
  );
  // Throwing names the missing stat and narrows the type, so callers can read the line without a
  // check of their own.
  if (!line) throw new Error(`no line for ${key}`);
  return line;
}

describe('formulas', () => {
  test.each([
    [{ bonus: 40, percent: 0.1, final: 114.4 }, '(基础AD 64 + 额外 40) × (1 + 10%) = 114.4'],
    [{ bonus: 0, percent: 0, final: 64 }, '基础AD 64 = 64'],
    [{ bonus: -4, percent: 0, final: 60 }, '基础AD 64 - 额外 4 = 60'],
    [{ bonus: 0, percent: -0.5, doom: 2, final: 64 }, '基础AD 64 × (1 - 50%) × 末日倍率 2 = 64'],
  ])('%o', (formula, text) => {
    expect(formatStatFormula({ label: '基础AD', base: 64, ...formula })).toBe(text);
  });

  test.each<[number[], number, number | undefined, string]>([
    [[], 0, undefined, '0%'],
    [[0.35], 0.35, undefined, '35%'],
    [[0.35, 0.2], 0.48, undefined, '1 - (1 - 35%) × (1 - 20%) = 48%'],
    [[0.9], 0.85, 0.85, 'min(85%, 90%) = 85%'],
    [[0.3, 0.25, 0.35], 0.65875, 0.85, '1 - (1 - 30%) × (1 - 25%) × (1 - 35%) = 65.9%'],
  ])('shares %o', (values, final, cap, text) => {
    expect(formatCompoundPctFormula(shares(...values), final, cap)).toBe(text);
  });
});

describe('an explanation', () => {
  test('has a line for each of 37 stats, with its final value', () => {
    const unit = makeUnit({ base: { armor: 50 } });
    const { lines, stats } = computeUnitStats(unit, CONTEXT, true);
    expect(lines).toHaveLength(37);
    for (const line of lines) expect(line.finalValue).toBe(stats[line.key]);
    expect(lines.find((line) => line.key === 'tenacity')).toMatchObject({ formula: '0%', contributions: [] });
    expect(lines.find((line) => line.key === 'armor')?.note).toBe('减免 33.3% 物理伤害');
  });

  test('shows caps and what lies beyond them', () => {
    const unit = makeUnit();
    addBuff(unit, { crit: 1.3, cdr: 0.5, ms: 150, range: 700 });
    expect(lineOf(unit, 'crit').formula).toBe('clamp(130%, 0%, 100%) = 100%');
    expect(lineOf(unit, 'cdr')).toMatchObject({ formula: 'min(40%, 50%) = 40%', note: '当前上限 40%' });
    // The formula stops at the raw speed of 500; the note carries it on to the final 480, as 500 ×
    // 0.5 = 250 and 250 + 230 = 480.
    expect(lineOf(unit, 'ms')).toMatchObject({
      formula: '(350 + 150) = 500',
      note: '软上限(>490): 500 × 0.5 + 230 = 480',
    });
    expect(lineOf(unit, 'range').formula).toBe('min(800, 150 + 700) = 800');
    expect(lineOf(unit, 'cdr', { urfMode: true })).toMatchObject({ formula: '80%', note: '当前上限 80%' });
    expect(lineOf(unit, 'cdr', { urfMode: true }).contributions.at(-1)).toMatchObject({
      op: 'cap',
      value: 0.8,
    });
  });

  test('names where adaptive force comes from', () => {
    const unit = makeUnit();
    addBuff(unit, { cdr: 0.1 });
    const row = lineOf(unit, 'ad', { urfMode: true }).contributions.find(
      ({ category }) => category === 'adaptive',
    );
    expect(row?.detail).toBe('12 × 0.6 = +7.2（无限火力·溢出冷却转化+12）');
  });

  test('leaves out expired effects and can be transmitted as text', () => {
    const unit = makeUnit();
    addBuff(unit, { ad: 1 }, 5);
    addBuff(unit, { ad: 1 });
    const state = { sourceId: 1, appliedAt: 0, magnitude: 0 };
    unit.ccs = [
      { ...state, id: 1, type: 'stun', expiresAt: 9 },
      { ...state, id: 2, type: 'spell_shield', expiresAt: Infinity },
      { ...state, id: 3, type: 'slow', expiresAt: 12 },
    ];
    const explanation = computeUnitStats(unit, CONTEXT, true);
    expect(explanation.buffs.map((buff) => buff.remainingSec)).toEqual([null]);
    expect(explanation.ccs.map((cc) => cc.remainingSec)).toEqual([null, 2]);
    // JSON turns Infinity into null, so an endless duration left in the explanation would fail
    // here. Fields that are undefined vanish in JSON, which toEqual tolerates.
    expect(JSON.parse(JSON.stringify(explanation))).toEqual(explanation);
  });
});
