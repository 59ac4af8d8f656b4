/*
 * Checks the filter, the aggregates, the timeline and the written reports on small hand-made hits.
 * Each test starts from one default trace or neutral filter and overrides just the fields it is
 * about. Derived fields are not recomputed after an override, so a trace may hold numbers that do
 * not add up, and expected values have to be read from the fields as given. No game simulation
 * runs here.
 */
import { describe, expect, it } from 'vitest';
import { buildDamageTimeline, type DamageTimelineOptions } from '#core/combat/inspector/damage-timeline';
import { aggregateDamageTraces } from '#core/combat/inspector/trace-aggregates';
import { type DamageTraceFilter, filterDamageTraces } from '#core/combat/inspector/trace-filter';
import { buildDamageVerificationReport, describeDamageTrace } from '#core/combat/inspector/trace-report';
import type { DamageTrace } from '#core/model/damage-trace';

/**
 * Shared by the whole run: ids rise in the order in which traces are built, which the test of
 * equal amounts relies on. Tests should not expect a certain id unless they set it.
 */
let nextId = 1;

/** A hit of 100 raw damage, half of it mitigated. */
function trace(set: Partial<DamageTrace> = {}): DamageTrace {
  return {
    id: nextId++,
    tick: 360,
    timeSec: 12,
    sourceId: 1,
    sourceName: 'Ada',
    sourceKind: 'hero',
    sourceTeam: 'blue',
    sourceLevel: 3,
    targetId: 2,
    targetName: 'Bo',
    targetKind: 'hero',
    targetTeam: 'red',
    targetLevel: 4,
    targetHpBefore: 600,
    targetMaxHp: 1000,
    targetHpAfter: 550,
    targetShieldBefore: 0,
    targetShieldAfter: 0,
    damageType: 'physical',
    sourceKindTag: 'ability',
    sourceKey: 'ada_q',
    sourceLabel: 'Q',
    flags: {} as never,
    outcome: 'normal',
    rawAmount: 100,
    isCrit: false,
    critChance: 0,
    critMult: 1.75,
    critDamageTakenMult: 1,
    postCritDamage: 100,
    resistance: null,
    postResistDamage: 50,
    modifiers: [],
    postMitigationDamage: 50,
    shieldAbsorbed: 0,
    shieldDetails: [],
    finalHpDamage: 50,
    clampedByTrainingImmortal: false,
    killed: false,
    isExecute: false,
    triggeredRevive: false,
    vampHeals: [],
    ...set,
  };
}

/**
 * A hit stopped by a spell shield: 200 raw damage, with nothing after crit, after mitigation or on
 * the health.
 */
const blocked: Partial<DamageTrace> = {
  outcome: 'blocked_spell_shield',
  rawAmount: 200,
  postCritDamage: 0,
  postMitigationDamage: 0,
  finalHpDamage: 0,
};

/**
 * Lets every trace through, so a test row shows the effect of its own fields alone. The local hero
 * is unit 1, the default source of a trace.
 */
const START_FILTER: DamageTraceFilter = {
  perspective: 'all',
  localHeroId: 1,
  sourceId: 'all',
  targetId: 'all',
  sourceKind: 'all',
  targetKind: 'all',
  sourceTeam: 'all',
  targetTeam: 'all',
  damageType: 'all',
  sourceKindTag: 'all',
  onlyCrit: false,
  onlyShielded: false,
  onlyKilled: false,
  onlyBlockedOrMissed: false,
  searchText: '',
  sortBy: 'time',
  sortDir: 'desc',
};

describe('filter', () => {
  // The expected lists below name positions in this array. In order: a minion's hit, a hit on the
  // local hero that triggered a revive, a blocked hit, and a killing crit with a lifeline.
  const hits = [
    trace({ timeSec: 10, sourceKind: 'minion', sourceId: 7, rawFormula: '100% AD' }),
    trace({ timeSec: 11, targetId: 1, sourceId: 2, triggeredRevive: true, killed: false }),
    trace({ timeSec: 12, ...blocked }),
    trace({ timeSec: 20, lifelineTriggered: 'L', killed: true, isCrit: true }),
  ];
  // The window of 8 s is counted back from the last hit at 20 s and includes its edge, so the hit
  // at 12 s stays. In the last row the blocked hit comes first with 0, and the three hits of 50
  // follow by id.
  it.each<[string, Partial<DamageTraceFilter>, number[]]>([
    ['everything, newest first', {}, [3, 2, 1, 0]],
    ['what the local hero took', { perspective: 'me_taken' }, [1]],
    ['heroes among themselves', { perspective: 'hero_vs_hero', sortDir: 'asc' }, [1, 2, 3]],
    ['one source kind', { sourceKind: 'minion' }, [0]],
    ['lifelines count as shields', { onlyShielded: true }, [3]],
    ['revives count as kills', { onlyKilled: true }, [3, 1]],
    ['blocked hits', { onlyBlockedOrMissed: true }, [2]],
    ['a recent window before the last hit', { recentWindowSec: 8 }, [3, 2]],
    ['a time range with both ends in it', { timeFromSec: 11, timeToSec: 12 }, [2, 1]],
    ['text in any field, however written', { searchText: '  100% ad ' }, [0]],
    ['equal amounts by id', { sortBy: 'finalHpDamage', sortDir: 'asc' }, [2, 0, 1, 3]],
  ])('%s', (_name, set, expected) => {
    const { items, summary } = filterDamageTraces(hits, { ...START_FILTER, ...set });
    // indexOf compares by identity, so this also requires the filter to return the very same trace
    // objects, not copies.
    expect(items.map((item) => hits.indexOf(item))).toEqual(expected);
    expect(summary.count).toBe(expected.length);
  });

  it('measures damage per second over the window that was asked for', () => {
    const summaryOf = (set: Partial<DamageTraceFilter>) =>
      filterDamageTraces(hits, { ...START_FILTER, ...set }).summary;
    // Three hits of 50 and a blocked one make 150 over the 10 s between first and last hit. The
    // revive is not in killCount, although the onlyKilled filter lets it through.
    expect(summaryOf({})).toMatchObject({
      totalPostMit: 150,
      spanSec: 10,
      dps: 15,
      killCount: 1,
      critCount: 1,
    });
    // A requested window counts as the span even if no hit matches.
    expect(summaryOf({ recentWindowSec: 30, searchText: 'nothing' })).toMatchObject({
      count: 0,
      spanSec: 30,
      dps: 0,
    });
    // A lone hit has no span, and its damage per second is expected to equal its damage.
    expect(summaryOf({ onlyCrit: true })).toMatchObject({ spanSec: 0, dps: 50 });
  });
});

describe('aggregates', () => {
  it('are sorted by what matters and count a blocked hit as wholly mitigated', () => {
    // Source 1 deals 130 + 50 after mitigation and source 5 nothing, so 1 leads. Among targets,
    // unit 8 comes first although it lost no health, since they are ranked by damage before
    // mitigation.
    const { bySource, byTarget, bySkill, byPair } = aggregateDamageTraces([
      trace({ sourceId: 5, targetId: 8, ...blocked }),
      trace({ postMitigationDamage: 130 }),
      trace({ damageType: 'true', killed: true }),
    ]);
    expect(bySource.map((row) => row.id)).toEqual([1, 5]);
    expect(byTarget.map((row) => row.id)).toEqual([8, 2]);
    expect(bySource[1]).toMatchObject({ totalMitigated: 200, mitigationPct: 1 });
    // The hit amplified from 100 to 130 adds 0 to totalMitigated, not -30, so the 50 of the other
    // hit remains.
    expect(byTarget[1]).toMatchObject({ kills: 1, totalMitigated: 50, byType: { physical: 130, true: 50 } });
    expect(bySkill.map((row) => row.key)).toEqual(['Q|physical', 'Q|true']);
    // The share does set the gain against the loss: (200 - 180) / 200 = 0.1.
    expect(byPair[0]).toMatchObject({ key: '1->2', totalPostMit: 180, mitigationPct: 0.1 });
  });

  it('keep the latest 48 buckets of a long fight', () => {
    // A span of 500 s gives steps of 10 s and would need 51 buckets. The strip begins at 30 s, so
    // the hit at 0 is dropped and one hit is counted.
    const { timelineBuckets, bucketStepSec } = aggregateDamageTraces([
      trace({ timeSec: 0 }),
      trace({ timeSec: 500 }),
    ]);
    expect([timelineBuckets.length, bucketStepSec]).toEqual([48, 10]);
    expect(timelineBuckets.reduce((hits, bucket) => hits + bucket.hits, 0)).toBe(1);
    expect(timelineBuckets[47]).toMatchObject({ startSec: 500, endSec: 510, physical: 50 });
  });
});

describe('timeline', () => {
  const options: DamageTimelineOptions = {
    mode: 'received',
    selectedUnitIds: [],
    heroesOnly: false,
    stackBy: 'source',
  };

  it('is empty when nothing matches', () => {
    // Unit 99 takes part in no trace. The result must still be complete, with zeros and empty
    // lists.
    const timeline = buildDamageTimeline([trace()], { ...options, selectedUnitIds: [99] });
    expect(timeline).toMatchObject({
      matchedCount: 0,
      binSec: 0.25,
      peakBurst1s: null,
      series: [],
      points: [],
    });
    expect(timeline.windowSummary).toMatchObject({ hits: 0, durationSec: 0, dps: 0 });
  });

  it('names seven of nine sources and puts the rest together', () => {
    // Source i + 1 deals 100 - i, so the ranking is known. Eight sources all keep their own
    // series; with nine, the two weakest, 93 and 92, are merged, and the chart again has eight.
    const of = (count: number) =>
      buildDamageTimeline(
        Array.from({ length: count }, (_, i) => trace({ sourceId: i + 1, postMitigationDamage: 100 - i })),
        options,
      ).series;
    expect(of(8).map((one) => one.key)).toContain('src_8');
    const series = of(9);
    expect(series.map((one) => one.colorIdx)).toEqual([0, 1, 2, 3, 4, 5, 6, 7]);
    expect(series[7]).toMatchObject({ key: '__other__', totalInFull: 93 + 92, hitsInWindow: 2 });
  });

  it('finds the hardest second, and of equal ones the first', () => {
    // The pairs at 1 and 1.5 s and at 9 and 9.5 s each make 100 within a second, while the hit at
    // 4 s stands alone with 50.
    const hits = [1, 1.5, 4, 9, 9.5].map((timeSec) => trace({ timeSec }));
    expect(buildDamageTimeline(hits, options).peakBurst1s).toEqual({ startSec: 1, endSec: 2, damage: 100 });
  });

  it('sums up a time range even if its ends are given in the wrong order', () => {
    // The range becomes 10 to 30 s and holds the hits at 10 and 20 s. The series count raw damage,
    // 200 of 400, while the window summary stays with damage after mitigation: 100 over 20 s is 5
    // per second. Running totals cover the whole fight, not just the range.
    const hits = [5, 10, 20, 40].map((timeSec) => trace({ timeSec }));
    const timeline = buildDamageTimeline(hits, {
      ...options,
      metric: 'raw',
      rangeStartSec: 30,
      rangeEndSec: 10,
    });
    expect(timeline).toMatchObject({
      binSec: 1,
      minSec: 5,
      maxSec: 41,
      windowStartSec: 10,
      windowEndSec: 30,
    });
    expect(timeline.series).toMatchObject([{ totalInFull: 400, totalInWindow: 200, shareInWindow: 1 }]);
    expect(timeline.windowSummary).toMatchObject({ hits: 2, totalPostMit: 100, durationSec: 20, dps: 5 });
    expect(timeline.points.at(-1)).toMatchObject({ cumulativeTotal: 400, cumulativeValues: { src_1: 400 } });
  });

  it('widens bins until the chart has room for them', () => {
    // Over 100 s the automatic width is 2 s. A requested width is not taken literally either: 0.1
    // s is widened to 0.8 s.
    const hits = [trace({ timeSec: 0 }), trace({ timeSec: 100 })];
    expect(buildDamageTimeline(hits, options).binSec).toBe(2);
    expect(buildDamageTimeline(hits, { ...options, binSec: 0.1 }).binSec).toBeCloseTo(0.8, 12);
  });
});

describe('texts', () => {
  // Given as finished numbers; the texts are checked against these fields, not against a
  // resistance formula.
  const resistance = {
    resistType: 'armor',
    rawResist: 100,
    flatShred: 0,
    afterFlatShred: 100,
    pctShred: 0,
    afterPctShred: 100,
    pctPen: 0,
    afterPctPen: 100,
    flatPen: 0,
    effectiveResist: 100,
    multiplier: 0.5,
    mitigationPct: 0.5,
  } as const;

  it('tell a hit in one sentence', () => {
    const step = (label: string) => ({ label, formula: 'f' }) as never;
    // The crit factor shown is 2 * 0.8 = 1.6, but the amount stays 100 because postCritDamage
    // keeps its default. Only three of the four modifiers are named, and their joint effect is 40
    // - 50 = -10. The health loss of 50 is likewise the default.
    const hit = trace({
      resistance,
      isCrit: true,
      critMult: 2,
      critDamageTakenMult: 0.8,
      modifiers: ['A (1)', 'B', 'C', 'D'].map(step),
      postMitigationDamage: 40,
      shieldAbsorbed: 10,
      lifelineTriggered: 'L',
      killed: true,
      vampHeals: [{ actualRestored: 2.5 } as never],
    });
    expect(describeDamageTrace(hit)).toBe(
      'Ada 用【Q】打出 100 原始物理伤害 → 触发暴击（×1.6）放大至 100 → Bo 100 护甲抵消了 50%（-50）→ 剩 50 → ' +
        '经 A、B、C等修正（-10）→ 折后 40 → 护盾吸收 10（含L），实际扣血 50。（吸血回复 +2.5；击杀目标）',
    );
  });

  it('tell how a negative resistance raised the damage', () => {
    // A negative mitigation share has to be worded as a gain: -0.25 becomes +25%, and 100 grows to
    // 125.
    const weak = {
      ...resistance,
      flatShred: 150,
      effectiveResist: -50,
      multiplier: 1.25,
      mitigationPct: -0.25,
    };
    expect(describeDamageTrace(trace({ resistance: weak, postResistDamage: 125 }))).toContain(
      'Bo 面板 100 护甲经削减/穿透后剩 -50 有效护甲触发负抗增伤 +25%（+25）→ 增至 125',
    );
  });

  it('report a miss up to its raw damage, and then the stats that are known', () => {
    // The summary rounds 87.25 to 87.3, while the raw damage line keeps both decimals. With null
    // for the target's stats, only the attacker's section follows.
    const miss = trace({ id: 9, outcome: 'miss_blind', rawAmount: 87.25, rawFormula: 'AD' });
    const attacker = { name: 'Ada', level: 3, lines: [{ key: 'ad', labelZh: '攻击', formula: '80 + 7.25' }] };
    expect(buildDamageVerificationReport(miss, attacker as never, null).split('\n')).toEqual([
      '=== 伤害验算报告 #9 (T360 @ 12.0s) ===',
      '释放者: Ada Lv.3 → 受击者: Bo Lv.4',
      '来源: Q [物理伤害]',
      '白话总结: Ada 的【Q】因处于致盲状态而未命中 Bo，原始伤害 87.3 失效（最终伤害 0）。',
      '',
      '① 原始伤害: 87.25 | AD',
      '',
      '[释放者关键属性算式: Ada Lv.3]',
      '  攻击: 80 + 7.25',
    ]);
  });

  it('report a landed hit step by step', () => {
    const lines = buildDamageVerificationReport(trace({ resistance, postMitigationDamage: 50 })).split('\n');
    // Skips the four heading lines, the blank line and the raw damage step, and so begins with
    // step ②. No stats are passed, hence no section after step ⑥.
    expect(lines.slice(6)).toEqual([
      '② 暴击判定: 未暴击 → 100',
      '③ 4步抗性(护甲): R0=100 -> 固削(0)=100 -> %削(0%)=100 -> %穿(0%)=100 -> 固穿(0)=100 | 倍率=0.5 → 50',
      '④ 减伤/增伤修正: 无 → 折后 50',
      '⑤ 护盾吸收: 0',
      '⑥ 最终扣血: -50 HP (600 -> 550 / 1000)',
    ]);
  });
});
