/*
 * Tests the recording of combat details: that listening does not alter a fight, that the trace of
 * a hit shows its calculation step by step, and that the collector stores, trims and sends traces.
 * The first part runs the same seeded fight twice, with and without hooks, and compares the
 * outcome. The trace tests receive traces straight from the damage context through
 * `onDamageTrace`, while the collector tests feed minimal traces through the hooks it registered.
 * The last test checks the labels of damage sources against a table.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { applyCc, stepCcExpiry } from '#core/combat/crowd-control-effects';
import { applyDamage } from '#core/combat/damage/apply-damage';
import { addShield } from '#core/combat/heals-and-shields';
import { CombatDebugCollector } from '#core/combat/inspector/combat-debug-collector';
import { classifyDamageSource, type DamageSourceFacts } from '#core/combat/inspector/source-label';
import { createRuneState } from '#core/content/runes/rune-state';
import { createPrdCritState } from '#core/kernel/critical-roll';
import { Mulberry32Random } from '#core/kernel/random-streams';
import type { DamageType, UnitKind } from '#core/model/basics';
import { hasCc } from '#core/model/crowd-control';
import type { CombatDebugHooks, DamageTrace } from '#core/model/damage-trace';
import type { Unit } from '#core/model/unit';
import type { DamageCtx } from '#core/model/world-contexts';
import { makeDamageCtx, passTime } from '#core/testing/damage-context';
import { makeUnit } from '#core/testing/fixtures';

/** Heroes of all kinds with items, runes and bonuses on both sides; always the same ones. */
function fighters(): Unit[] {
  // One counter serves the whole group, so record ids do not clash between units. A new one is
  // made per call, which lets both fights number their records alike.
  const ids = { nextRecordId: 1 };
  const kinds: UnitKind[] = ['hero', 'hero', 'hero', 'hero', 'minion', 'monster', 'turret', 'ward', 'summon'];
  return kinds.map((kind, index) => {
    const unit = makeUnit({ kind, team: index % 2 === 0 ? 'blue' : 'red', name: `${kind} ${index}` });
    // Ids run from 1 to 9 in both fights, whatever `makeUnit` gives; otherwise the events and
    // units of the two could not be compared.
    Object.assign(unit, { id: index + 1, ids, prdCrit: createPrdCritState(5, index + 1), hp: 900 });
    Object.assign(unit.stats, {
      crit: 0.3,
      ls: 0.1,
      sv: 0.1,
      omnivamp: 0.05,
      armor: 60,
      mr: 40,
      armorPenPct: 0.2,
    });
    Object.assign(unit.stats, { damageReductionPct: 0.05, damageAmpPct: 0.1, flatAaBlock: 12 });
    if (kind !== 'hero') return unit;
    const itemIds = ['i_lifeline', 'i_bt', 'i_collector', 'i_ga', 'i_jg', 'i_maw'];
    unit.inventory = itemIds.map((itemId) => ({ itemId, stacks: 1, cooldownRemaining: 0, purchasedAt: 0 }));
    unit.runePage = { primaryMinors: ['r_m_coup', 'r_m_bone'], secondaryMinors: ['r_m_revive'] } as never;
    unit.runeState = createRuneState();
    return unit;
  });
}

/** A series of random hits; always the same one. */
function brawl(hooks: Partial<DamageCtx>) {
  const units = fighters();
  const ctx = makeDamageCtx(units, {
    firstBloodTaken: false,
    hasElderDragonBuff: (unit) => unit.id === 1,
    ...hooks,
  });
  // The fixed seed gives both fights the same numbers, which match up only while both make their
  // draws in the same order.
  const random = new Mulberry32Random(77);
  // A draw lies from 0 up to but not including 1, so the index stays in range: with nine units,
  // 0.5 gives floor(4.5) = 4, the minion.
  const pick = <T>(list: readonly T[]): T => list[Math.floor(random.next() * list.length)]!;
  const flags = ['isAutoAttack', 'isAbility', 'isAoE', 'isDoT', 'isProc', 'isSummonerSpell'] as const;
  const results = [];
  for (let i = 0; i < 3000; i++) {
    passTime(ctx, 1 / 30);
    const source = random.next() < 0.05 ? null : pick(units);
    // Source and target are drawn independently, so a unit may also hit itself or its own team.
    const target = pick(units);
    if (random.next() < 0.2) addShield(source, target, 'universal', 60, 3, ctx.timeSec, null, ctx);
    if (random.next() < 0.02) applyCc(target, { type: 'invulnerable', duration: 0.5 }, ctx.timeSec);
    results.push(
      applyDamage(ctx, {
        source,
        target,
        amount: Math.floor(random.next() * 200),
        damageType: pick<DamageType>(['physical', 'magical', 'true']),
        sourceKey: pick(['x_q', 'i_sun', 'elder_burn_1', undefined]),
        [pick(flags)]: true,
      }),
    );
    for (const unit of units) {
      stepCcExpiry(unit, ctx.timeSec, ctx.getUnit);
      // Most heroes are revived, with their life-saving item on cooldown, so that executions occur too.
      if (!unit.alive) Object.assign(unit, { alive: true, hp: 900, lifelineCooldown: 0 });
      else if (unit.hp === 1 && !hasCc(unit, 'stasis')) unit.hp = 900;
    }
  }
  return { results, events: ctx.events.drain(), units };
}

it('changes no event and no state while it listens', () => {
  const traces: DamageTrace[] = [];
  const watched = brawl({
    onDamageTrace: (trace) => traces.push(trace),
    resolveUnitBreakdownKey: (unit) => String(unit.id),
  });
  const alone = brawl({});
  expect(watched.events).toEqual(alone.events);
  expect(watched.results).toEqual(alone.results);
  expect(watched.units).toEqual(alone.units);
  // The hits must have covered the rules that this test is about.
  const outcomes = new Set(traces.map((trace) => trace.outcome));
  // Sorted, because a set keeps the order in which outcomes first occurred. The list is exact: an
  // outcome that is missing or new fails the test.
  expect([...outcomes].sort()).toEqual([
    'blocked_invulnerable',
    'blocked_stasis',
    'blocked_structure_ability',
    'normal',
    'ward_rule',
  ]);
  for (const met of ['lifelineTriggered', 'isExecute', 'triggeredRevive', 'killed', 'isCrit'] as const) {
    expect(
      traces.some((trace) => trace[met]),
      met,
    ).toBe(true);
  }
});

describe('traces', () => {
  let traces: DamageTrace[];
  let source: Unit;
  let target: Unit;
  let ctx: DamageCtx;

  beforeEach(() => {
    traces = [];
    source = makeUnit({ name: 'source' });
    target = makeUnit({ name: 'target', team: 'red' });
    ctx = makeDamageCtx([source, target], { onDamageTrace: (trace) => traces.push(trace) });
  });

  it('explain every step of a hit', () => {
    Object.assign(source.stats, { critMult: 2, ls: 0.1, armorPenFlat: 10, outgoingDamageMult: 1.5 });
    Object.assign(target.stats, { armor: 110, damageReductionPct: 0.2 });
    Object.assign(target, { hp: 350, inventory: [{ itemId: 'i_lifeline' }] });
    // Leaves room for the life steal; at full health `actualRestored` would fall short of the raw
    // 12.
    source.hp = 500;
    addShield(null, target, 'physical', 20, 5, ctx.timeSec);
    applyDamage(ctx, {
      source,
      target,
      amount: 100,
      damageType: 'physical',
      isAutoAttack: true,
      isCritOverride: true,
    });
    // The crit turns 100 into 200. Armor 110 less 10 penetration leaves 100, which halves the
    // damage to 100; then × 0.8 and × 1.5 give 120. The physical shield takes 20, the lifeline
    // shield 50, and the last 50 bring health from 350 to 300. Life steal is 10% of the 120,
    // shielded part included.
    expect(traces).toMatchObject([
      {
        outcome: 'normal',
        sourceKindTag: 'auto_attack',
        sourceLabel: '普通攻击',
        postCritDamage: 200,
        resistance: { rawResist: 110, effectiveResist: 100, multiplier: 0.5 },
        postResistDamage: 100,
        modifiers: [
          {
            id: 'damage_reduction_pct',
            label: '目标百分比减伤 (-20%)',
            formula: '100 × (1 - 20%) = 80',
            factor: 0.8,
          },
          { id: 'outgoing_damage_mult', label: '释放者输出倍率 (×1.5)', formula: '80 × 1.5 = 120' },
        ],
        postMitigationDamage: 120,
        shieldDetails: [
          { absorbed: 20, broken: true },
          { absorbed: 50, fromLifeline: true },
        ],
        shieldAbsorbed: 70,
        lifelineTriggered: '救主灵刃·血手护盾',
        targetHpBefore: 350,
        targetHpAfter: 300,
        targetShieldBefore: 20,
        targetShieldAfter: 50,
        vampHeals: [{ kind: 'lifesteal', rate: 0.1, rawHeal: 12, actualRestored: 12 }],
      },
    ]);
    // `toMatchObject` ignores extra fields, so the absence of the key needs its own check.
    expect('executeReason' in traces[0]!).toBe(false);
  });

  it('name the fountain, and have no resistance for true damage', () => {
    applyDamage(ctx, { source: null, target, amount: 50, damageType: 'true', isFountainLaser: true });
    expect(traces).toMatchObject([
      { sourceId: 0, sourceName: '泉水禁制', sourceKind: 'environment', resistance: null, modifiers: [] },
    ]);
  });

  it('have rising ids in the order of delivery, nested hits included', () => {
    const nested = () => applyDamage(ctx, { source, target, amount: 1, damageType: 'true', isProc: true });
    applyDamage(ctx, { source, target, amount: 50, damageType: 'true', onHitSuccess: nested });
    // The inner hit is delivered while the outer one is still being worked on. Ids must therefore
    // be given on delivery, not at the start of a hit.
    expect(traces.map((trace) => trace.rawAmount)).toEqual([1, 50]);
    expect(traces[1]!.id).toBeGreaterThan(traces[0]!.id);
  });
});

describe('collector', () => {
  let hooks: CombatDebugHooks | null;
  let explained: number;
  let units: Unit[];
  let collector: CombatDebugCollector;

  beforeEach(() => {
    hooks = null;
    explained = 0;
    units = [makeUnit({ team: 'red' }), makeUnit(), makeUnit({ kind: 'ward' }), makeUnit({ kind: 'minion' })];
    const world = {
      tick: 30,
      timeSec: 1,
      getUnits: () => units,
      getUnit: (id: number) => units.find((unit) => unit.id === id),
      explainUnitStats: (unit: Unit) => {
        explained++;
        return { unitId: unit.id };
      },
      setCombatDebugHooks: (given: CombatDebugHooks | null) => {
        hooks = given;
      },
    };
    collector = new CombatDebugCollector(world as never, 50);
    // Without this `hooks` stays null, and `feed` would silently do nothing because of its `?.`.
    collector.attach();
  });

  // Delivers traces with the ids `from` to `to`, both included, carrying no more than an id and a
  // snapshot key.
  const feed = (from: number, to: number, key?: string) => {
    for (let id = from; id <= to; id++)
      hooks?.onDamageTrace({ id, attackerBreakdownKey: key } as DamageTrace);
  };

  it('explains a unit once for each state of its stats', () => {
    const [hero] = units as [Unit];
    hero.statRevision = 7;
    // The key joins the unit's id and `statRevision`; the second request finds it known, so the
    // stats are explained once.
    expect([hooks?.resolveUnitBreakdownKey(hero), hooks?.resolveUnitBreakdownKey(hero)]).toEqual([
      `${hero.id}:7`,
      `${hero.id}:7`,
    ]);
    expect(explained).toBe(1);
    collector.setPaused(true);
    expect(hooks?.resolveUnitBreakdownKey(hero)).toBeUndefined();
    feed(1, 1);
    // A paused collector drops what it is given: trace 1 does not count as new.
    expect(collector.hasNewTracesSince(0)).toBe(false);
    collector.detach();
    expect(hooks).toBeNull();
  });

  it('removes old entries together with the snapshots that only they used', () => {
    const key = hooks?.resolveUnitBreakdownKey(units[0]!);
    feed(1, 1, key);
    feed(2, 200);
    expect(collector.getTraces()).toHaveLength(200);
    expect(collector.getSnapshot(key!)).toBeDefined();
    // The 201st entry cuts the list back to the newest 100, which are 102 to 201. Trace 1 was the
    // one user of the snapshot, so both go together.
    feed(201, 201);
    expect(collector.getTraces().map((trace) => trace.id)).toEqual(
      Array.from({ length: 100 }, (_, i) => 102 + i),
    );
    expect(collector.getSnapshot(key!)).toBeUndefined();
  });

  it('sends each receiver only what it has not seen', () => {
    const [red, blue, ward, minion] = units as [Unit, Unit, Unit, Unit];
    const key = hooks?.resolveUnitBreakdownKey(red) as string;
    feed(1, 3, key);
    // The set and the map are the receiver's memory. Spreading the request below copies the
    // references, so what one call notes in them is known to the next.
    const request = {
      localHeroId: blue.id,
      inspectUnitIds: [ward.id],
      sentSnapshotKeys: new Set<string>(),
      sentLiveSignatures: new Map<number, string>(),
    };
    const first = collector.buildPayload(request);
    expect(first.latestTraceId).toBe(3);
    expect(first.payload.traces).toHaveLength(3);
    expect(Object.keys(first.payload.statSnapshots)).toEqual([key]);
    // Integer keys of an object come out in ascending order, so this checks which units are
    // included, not the order they were added in.
    expect(Object.keys(first.payload.liveBreakdowns).map(Number)).toEqual([red.id, blue.id, ward.id]);
    expect(first.payload.units.map((row) => row.id)).toEqual([blue.id, red.id, minion.id]);

    blue.hp -= 100;
    feed(4, 4, key);
    const next = collector.buildPayload({ ...request, sinceTraceId: 3 });
    expect(next.payload.traces.map((trace) => trace.id)).toEqual([4]);
    // Trace 4 uses the same key, but that snapshot was already sent in the first payload.
    expect(next.payload.statSnapshots).toEqual({});
    expect(Object.keys(next.payload.liveBreakdowns).map(Number)).toEqual([blue.id]);

    // `fullSync` overrides both the starting id and the memory: nothing is newer than trace 4, yet
    // the four traces, the snapshot and three breakdowns are sent.
    const full = collector.buildPayload({ ...request, sinceTraceId: 4, fullSync: true });
    expect(full.payload).toMatchObject({ fullSync: true, statSnapshots: { [key]: {} } });
    expect(full.payload.traces).toHaveLength(4);
    expect(Object.keys(full.payload.liveBreakdowns)).toHaveLength(3);
  });
});

it('labels the sources of damage', () => {
  const skill = (id: string) => ({ def: { id, name: id.toUpperCase() }, rank: 3 });
  const skills = { Q: skill('x_q'), W: skill('x_w'), E: skill('x_e'), R: skill('x_r') };
  const definitions = Object.fromEntries(Object.entries(skills).map(([slot, { def }]) => [slot, def]));
  const hero = makeUnit({ name: 'hero' });
  Object.assign(hero, { skills, heroDef: { skills: definitions, passive: { name: 'P' } } });
  const turret = makeUnit({ kind: 'turret' });
  // Its label says Lv.1 while the skill has rank 3, which shows which of the two a result came
  // from.
  const activeCast = { skillId: 'x_q', label: '[Q] cast Lv.1' };
  // Facts, then the expected tag, key and label. Some cases pin an order of precedence: the
  // fountain beats the auto attack, and a label that is given beats one built from the key. A key
  // that starts with a skill's id is matched to that skill, and the rest is appended: `x_e_burn_7`
  // ends in `burn_7`.
  const cases: [Partial<DamageSourceFacts>, string, string | undefined, string][] = [
    [{ isFountainLaser: true, isAutoAttack: true }, 'fountain', 'fountain_laser', '泉水禁制激光'],
    [{ source: makeUnit({ kind: 'minion' }), isAutoAttack: true }, 'auto_attack', 'auto_attack', '小兵普攻'],
    [{ source: turret }, 'turret', 'turret_shot', '防御塔攻击'],
    [{ sourceKey: 'k', sourceLabel: 'mine', isDoT: true }, 'dot', 'k', 'mine'],
    [{ sourceKey: 'i_sun' }, 'item_proc', 'i_sun', '装备·日炎灼烧'],
    [{ sourceKey: 'red_burn_12' }, 'dot', 'red_burn_12', '红Buff灼烧'],
    [{ sourceKey: 'r_k_comet' }, 'rune_proc', 'r_k_comet', '符文·流星'],
    [{ sourceKey: 'i_no_such' }, 'item_proc', 'i_no_such', '装备(i_no_such)'],
    [{ sourceKey: 's_flash' }, 'summoner', 's_flash', '仙术·瞬身'],
    [{ isAbility: true, activeCast }, 'ability', 'x_q', '[Q] cast Lv.1'],
    [{ sourceKey: 'x_q' }, 'ability', 'x_q', '[Q] X_Q Lv.3'],
    [{ sourceKey: 'x_e_burn_7', isDoT: true }, 'dot', 'x_e_burn_7', '[E] X_E Lv.3 · burn_7'],
    [{ sourceKey: 'x_p' }, 'ability', 'x_p', '被动·P'],
    [{ sourceKey: 'odd', isProc: true }, 'item_proc', 'odd', 'odd'],
    [{}, 'other', undefined, 'hero 攻击'],
    [{ source: null }, 'other', undefined, '环境伤害'],
  ];
  for (const [facts, tag, key, label] of cases) {
    const expected = key === undefined ? { tag, label } : { tag, key, label };
    // The hero is the source unless a case gives another or null, since the facts are spread after
    // it.
    expect(classifyDamageSource({ source: hero, ...facts })).toEqual(expected);
  }
});
