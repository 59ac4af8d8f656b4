/*
 * Checks the inspector from the recording of hits to the texts that are shown. Some tests run a
 * simulated match with a real collector or stream, so that model, host and rules are tested
 * together; others pass small handmade payloads to the merging and naming functions. The texts are
 * checked in Chinese and in English, and the last test looks through a whole fight for words left
 * untranslated. The language is shared by the tests, so it is set back after each of them.
 */
import { afterEach, expect, test } from 'vitest';
import { hitSummary } from '#app/battle/inspector/hits/hit-summary';
import { mergePayload, NO_DATA, sidesOf } from '#app/battle/inspector/inspector-data';
import { DAMAGE_OUTCOME_LABELS } from '#app/battle/inspector/inspector-labels';
import { createInspectorModel } from '#app/battle/inspector/inspector-model';
import { buildBandPath } from '#app/battle/inspector/timeline/monotone-path';
import { inspectedName, withReadableNames } from '#app/battle/inspector/unit-names';
import {
  clockText,
  explained,
  formatContributionValue,
  parseTimeFilterText,
  shieldDisplayName,
} from '#app/battle/inspector/value-texts';
import { CombatDebugStream } from '#battle/host/combat-debug-stream';
import { addShield } from '#core/combat/heals-and-shields';
import { CombatDebugCollector } from '#core/combat/inspector/combat-debug-collector';
import { aggregateDamageTraces } from '#core/combat/inspector/trace-aggregates';
import type { CombatDebugPayload, DamageOutcome, DamageTrace } from '#core/model/damage-trace';
import type { UnitStatExplanation } from '#core/model/unit-stats';
import { scenario } from '#core/testing/scenario';
import type { CombatDebugSubscription } from '#shared/transport/battle-transport';
import { setLocale } from '#ui/language/i18n';

// Some tests switch to English, while others expect Chinese names without setting a language.
afterEach(() => setLocale('zh-CN'));

// Connects the model directly to a stream in the same thread, so the stream can reply while a
// subscription is still being made.
test('an open inspector sums up damage; a closed or removed one records nothing', () => {
  const match = scenario();
  const hero = match.hero('blue');
  // Without regeneration, the health that the foe has lost equals the damage it has taken, which
  // the total below relies on.
  const foe = match.hero('red', { x: 3100, base: { hp: 9000, hpRegen5: 0 } });
  const sent: CombatDebugSubscription[] = [];
  // The stream is built before the model that listens to it. Its callback therefore looks up this
  // variable at each call, and connecting the model puts the real listener here.
  let tell = (_: CombatDebugPayload) => {};
  const stream = new CombatDebugStream(match.world, hero.id, (payload) => tell(payload));
  const model = createInspectorModel({
    onCombatDebug(listener) {
      tell = listener;
      return () => {};
    },
    setCombatDebugSubscription(subscription) {
      sent.push(subscription);
      stream.subscribe(subscription);
    },
  });
  const drop = model.connect();
  // Sets the player's hero along with opening, so that the first request of the open inspector
  // already names a unit. The attacker defaults to this hero, and the foe becomes the target once
  // the host has sent the units.
  model.set({ isOpen: true, localHeroId: hero.id });
  match.order(hero, { type: 'AttackUnit', targetId: foe.id });
  match.run(5);
  // Closing and opening again must ask for a second full sync, as the model asks for one at each
  // change from closed to open.
  model.set({ isOpen: false });
  model.set({ isOpen: true });

  const { data, attackerId, targetId } = model.store.getState();
  expect([attackerId, targetId]).toEqual([hero.id, foe.id]);
  const taken = aggregateDamageTraces(data.traces).byTarget.find(({ id }) => id === foe.id);
  // The total is taken after the second sync, so hits that were lost or counted twice on reopening
  // would show up here.
  expect(taken?.totalFinalHp).toBeCloseTo(9000 - foe.hp);
  drop();
  // One full sync for each of the two openings; the closed state sent on connecting and the
  // changes in between ask for none.
  expect(sent.filter(({ requestFullSync }) => requestFullSync)).toHaveLength(2);
  expect(sent.at(-1)).toEqual({ enabled: false });
});

test('the store keeps the newest traces with their snapshots, and stays the same record when nothing is new', () => {
  // Ids run from 0 to 1699. Only the first 100 hits refer to the old snapshot, and these are among
  // the 200 that must go to get down to 1500. The oldest hit left is therefore 200, and only the
  // new snapshot is still needed.
  const traces = Array.from(
    { length: 1700 },
    (_, id) => ({ id, attackerBreakdownKey: id < 100 ? 'old' : 'new' }) as DamageTrace,
  );
  // A payload without news. Each case below overrides just the fields it is about.
  const quiet = {
    tick: 0,
    timeSec: 9,
    localHeroId: 1,
    traces: [],
    statSnapshots: {},
    liveBreakdowns: {},
    units: [],
  };
  const unit = {} as UnitStatExplanation;
  const data = mergePayload(NO_DATA, { ...quiet, traces, statSnapshots: { old: unit, new: unit } });
  expect([data.traces.length, data.traces[0]!.id, Object.keys(data.statSnapshots)]).toEqual([
    1500,
    200,
    ['new'],
  ]);
  // Compares identity, not content: time that moves on by 0.05 s alone must not produce a new
  // record.
  expect(mergePayload(data, { ...quiet, timeSec: 9.05 })).toBe(data);
  // A full sync replaces the stored hits instead of adding to them, so an empty one empties the
  // list.
  expect(mergePayload(data, { ...quiet, fullSync: true }).traces).toEqual([]);
});

// Both hits fall at the same match time, so time alone cannot tell which shield each of them met.
test('the second of two hits in one tick no longer meets the shield that the first has used up', () => {
  const match = scenario();
  const [hero, foe] = [match.hero('blue'), match.hero('red')];
  const collector = new CombatDebugCollector(match.world);
  collector.attach();
  addShield(null, foe, 'universal', 30, 5, match.world.timeSec);
  // The match does not run between the hits. The first one uses up all 30 points of the shield
  // with its 40 damage, which leaves 0 for the second.
  for (const amount of [40, 50])
    match.world.dealDamage({ source: hero, target: foe, amount, damageType: 'true' });
  const { payload } = collector.buildPayload({ localHeroId: hero.id });
  const shields = payload.traces.map((hit) => sidesOf(hit, payload).defender?.shields[0]?.amount);
  expect(shields).toEqual([30, 0]);
});

// Takes the structures from the real map of each mode, so a structure added there without a
// readable name makes this fail.
test.each(['classic_5v5', 'classic_3v3', 'aram'])('%s: no structure is called by its key', (modeId) => {
  const traces = scenario({ map: 'real', modeId, structures: true }).world.allStructures.map(({ name }) => ({
    sourceName: name,
    sourceLabel: '防御塔攻击',
    targetName: name,
  }));
  const named = withReadableNames({ ...NO_DATA, traces } as unknown as CombatDebugPayload).traces;
  // Lower-case Latin letters and underscores give away a key, as the readable names here are
  // Chinese.
  expect(named.filter(({ sourceName }) => /[a-z_]/.test(sourceName))).toEqual([]);
});

// The hits are listed by name first and then by side. The super minion has the same name on both
// sides, while the melee one differs between blue and red.
test('minions are named after their lane, type and side, and heroes keep their names', () => {
  const traces = (['super_ranged_top', 'melee_top'] as const).flatMap((sourceName) =>
    (['blue', 'red'] as const).map((sourceTeam) => ({
      sourceName,
      sourceTeam,
      sourceLabel: '小兵普攻',
      targetName: '李白',
    })),
  );
  const payload = { ...NO_DATA, traces } as unknown as CombatDebugPayload;
  expect(withReadableNames(payload).traces.map(({ sourceName }) => sourceName)).toEqual([
    ...['上路远程神兵', '上路远程神兵'],
    ...['上路玄铁盾仙', '上路玄铁盾妖'],
  ]);
  expect(withReadableNames(payload).traces[0]!.targetName).toBe('李白');
});

// The readable names stay Chinese in the data and are translated only when shown.
test('dragons, the siege pioneer and the surroundings have their names in both languages', async () => {
  const traces = ['元素灵龙(cloud)', '裂隙先锋(攻城)', '环境'].map((sourceName) => ({
    sourceName,
    sourceLabel: `${sourceName} 攻击`,
    targetName: '',
  }));
  const named = withReadableNames({ ...NO_DATA, traces } as unknown as CombatDebugPayload).traces;
  // A function, because the same renamed hits are read once in each language, without renaming
  // them again.
  const names = () => named.map(({ sourceName }) => inspectedName(sourceName));
  expect(names()).toEqual(['云灵龙', '攻城先锋', '环境']);
  expect(named[0]!.sourceLabel).toBe('云灵龙 攻击');
  await setLocale('en-US');
  expect(names()).toEqual(['Cloud Dragon', 'Siege Pioneer', 'Surroundings']);
});

// The kind of contribution matters as well as the format of its line: a cap of 0.4 reads as a
// percentage even on a flat line, and only some kinds put a sign in front.
test.each([
  ['base', 0.6251, 'as', '0.625'],
  ['cap', 0.4, 'flat', '= 40%'],
  ['mult_comp', -0.25, 'pct', '-25%'],
  ['add', 0.5, 'mult', '+0.5×'],
] as const)('a contribution %s of %d to a line of %s reads %s', (op, value, format, text) => {
  expect(formatContributionValue({ op, value }, format)).toBe(text);
});

test('a time that is shown can be typed into a filter', () => {
  // Rounding happens before the split into minutes, so 119.96 reads 2:00.0 and never 1:60.0.
  expect([119.96, 5.25].map(clockText)).toEqual(['2:00.0', '0:05.3']);
  // Plain seconds are accepted too. Empty or malformed text gives null.
  expect(['2:00.0', '95', '', '1:x'].map(parseTimeFilterText)).toEqual([120, 95, null, null]);
});

// Uses one line as both edges, so the way back must run through the same control points in reverse
// order. At the middle point the slopes -1 and -5/3 average to -4/3, which puts its neighbouring
// control points at 73.3 and 46.7.
test('the lower edge of a band is exactly the upper edge of the band below it', () => {
  const line = [90, 60, 10].map((y, index) => ({ x: 30 * index, y }));
  expect(buildBandPath(line, line, 0, 100)).toBe(
    'M0.0 90.0 C10.0 80.0 20.0 73.3 30.0 60.0 C40.0 46.7 50.0 26.7 60.0 10.0 L60.0 10.0 C50.0 26.7 40.0 46.7 30.0 60.0 C20.0 73.3 10.0 80.0 0.0 90.0 Z',
  );
});

// Collects the texts of a fight between two heroes with a skill and many items, so that many
// different rules leave their explanations in the hits.
test('the rules explain a fight in English to whom reads English', async () => {
  await setLocale('en-US');
  const match = scenario({ seed: 11 });
  const collector = new CombatDebugCollector(match.world);
  collector.attach();
  const [hero, foe] = (['blue', 'red'] as const).map((team, index) => {
    const unit = match.hero(team, { x: 3000 + 40 * index, level: 9, heroId: 'kazim' });
    unit.skills!.R.rank = 1;
    const itemIds = ['i_trinity', 'i_bt', 'i_lifeline', 'i_botrk', 'i_bc', 'i_thorn'];
    unit.inventory = itemIds.map((itemId) => ({ itemId, stacks: 1, cooldownRemaining: 0, purchasedAt: 0 }));
    unit.dirtyStats = true;
    return unit;
  });
  match.order(hero!, { type: 'Cast', slot: 3, targetKind: 'none' });
  match.run(1);
  match.order(hero!, { type: 'AttackUnit', targetId: foe!.id });
  match.run(8);
  const texts = collector.getTraces().flatMap((trace) => {
    const sides = [trace.attackerBreakdownKey, trace.targetBreakdownKey];
    const lines = sides.flatMap((key) => collector.getSnapshot(key ?? '')?.lines ?? []);
    return [
      ...[trace.sourceLabel, trace.rawFormula ?? '', trace.lifelineTriggered ?? ''],
      ...trace.modifiers.flatMap(({ label, formula }) => [label, formula]),
      ...lines.flatMap(({ labelZh, formula, note = '', contributions }) => [
        ...[labelZh, formula, note],
        ...contributions.flatMap(({ source, detail = '' }) => [source, detail]),
      ]),
    ];
  });
  // Without this, a fight with too few hits would pass the search for untranslated texts with
  // little or nothing to search.
  expect(texts.length).toBeGreaterThan(500);
  const hit = collector.getTraces()[0]!;
  // One real hit is given each outcome in turn, since a single fight need not produce them all.
  const summaries = Object.keys(DAMAGE_OUTCOME_LABELS).map((outcome) =>
    hitSummary({ ...hit, outcome: outcome as DamageOutcome }),
  );
  expect(summaries.find((text) => text.includes("'s spell shield stopped"))).toBeDefined();
  const shields = ['kazim_r_shield', 'agis_w_ally', 'kazim_p', 'i_lifeline_shield', 'soul_mountain'].map(
    (key) => shieldDisplayName(key),
  );
  // These shields must have names of their own and may not fall back to the key of their buff.
  expect(shields.join()).not.toContain('Buff·');
  // A buff without a name goes by its key.
  const untold = new Set(
    [...texts.map(explained), ...summaries, ...shields].filter((text) =>
      /\p{Script=Han}|^(?!Buff·).*_/u.test(text),
    ),
  );
  // What remains contains a Chinese character, or an underscore as in a key. The buff prefix
  // excuses only the underscore. Comparing the list itself makes a failure print the texts
  // concerned.
  expect([...untold]).toEqual([]);
});
