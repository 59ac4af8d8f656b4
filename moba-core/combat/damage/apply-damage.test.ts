/*
 * Runs whole hits through `applyDamage` and checks everything a caller can observe: the returned
 * result, the health of both units, the queued events and the order of the callbacks. Each test
 * starts with a fresh blue source and red target of 1000 health, prepares them with the small
 * helpers, and strikes through `hit`. Events and callback entries pile up within a test, so later
 * assertions see the earlier hits too. Where resistance or modifiers matter, the test picks
 * physical or magical damage, because the default of true damage bypasses both.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { applyCc } from '#core/combat/crowd-control-effects';
import { applyDamage } from '#core/combat/damage/apply-damage';
import { addShield } from '#core/combat/heals-and-shields';
import { createRuneState } from '#core/content/runes/rune-state';
import type { CcType } from '#core/model/crowd-control';
import type { DamageRequest } from '#core/model/damage';
import type { InventorySlots } from '#core/model/items';
import type { MatchEvent } from '#core/model/match-events';
import type { Unit } from '#core/model/unit';
import type { UnitStats } from '#core/model/unit-stats';
import type { DamageCtx } from '#core/model/world-contexts';
import { eventsOf, makeDamageCtx, passTime } from '#core/testing/damage-context';
import { makeUnit } from '#core/testing/fixtures';

let source: Unit;
let target: Unit;
let ctx: DamageCtx;
/**
 * Log of the context's callbacks in the order they ran; several tests depend on that order, not
 * just on the entries.
 */
let hooked: string[];

beforeEach(() => {
  source = makeUnit({ team: 'blue', name: 'source' });
  target = makeUnit({ team: 'red', name: 'target' });
  hooked = [];
  ctx = makeDamageCtx([source, target], {
    // Logs the amount requested, not the health lost, so a fully absorbed or capped hit would
    // still show its original number.
    onPostDamageHooks: (request) => hooked.push(`hooks ${request.amount}`),
    onHeroHarmHero: () => hooked.push('harm'),
    onUnitDeath: (victim) => hooked.push(`death ${victim.name}`),
  });
});

/**
 * `more` is spread last, so a test can replace the source, the target or the damage type as well
 * as add flags.
 */
function hit(amount: number, more: Partial<DamageRequest> = {}) {
  return applyDamage(ctx, { source, target, amount, damageType: 'true', ...more });
}

/**
 * Replaces the whole inventory, so all items a unit needs must be passed in one call.
 */
function give(unit: Unit, ...itemIds: string[]): void {
  const items: InventorySlots = itemIds.map((itemId) => ({
    itemId,
    stacks: 1,
    cooldownRemaining: 0,
    purchasedAt: 0,
  }));
  unit.inventory = items;
}

function setStats(unit: Unit, stats: Partial<UnitStats>): void {
  Object.assign(unit.stats, stats);
}

/**
 * Also installs a new rune state, so that nothing armed earlier carries over. Called without ids,
 * it leaves a page that has only its keystone.
 */
function giveMinorRunes(unit: Unit, ...ids: string[]): void {
  unit.runePage = {
    primaryTree: 'pojun',
    keystone: 'r_k_tempo',
    primaryMinors: ids,
    secondaryTree: 'panshi',
    secondaryMinors: [],
    shards: [],
  };
  unit.runeState = createRuneState();
}

function cc(unit: Unit, type: CcType): void {
  applyCc(unit, { type, sourceId: unit.id }, ctx.timeSec);
}

/**
 * Peeking leaves the queue intact, so this returns all damage events since the test began or since
 * the last `clear`, and can be called repeatedly.
 */
function damageEvents() {
  return eventsOf(ctx.events.peek(), 'Damage');
}

describe('hits that end early', () => {
  const ability: Partial<DamageRequest> = { isAbility: true };
  // The last column is the event expected besides the zero amounts; null means that the hit must
  // leave no event at all.
  const stopped: [string, () => void, Partial<DamageRequest>, Partial<MatchEvent> | null][] = [
    ['a blinded attack', () => cc(source, 'blind'), { isAutoAttack: true }, { isMiss: true }],
    ['stasis', () => cc(target, 'stasis'), { isDoT: true }, null],
    ['untargetable', () => cc(target, 'untargetable'), ability, null],
    ['invulnerable', () => cc(target, 'invulnerable'), ability, { isInvulnerableBlocked: true }],
    ['a spell shield', () => cc(target, 'spell_shield'), ability, { isBlockedBySpellShield: true }],
  ];
  it.each(stopped)('%s takes no health', (_name, prepare, request, event) => {
    prepare();
    expect(hit(100, request)).toMatchObject({ finalHpDamage: 0, postMitigationDamage: 0 });
    expect(target.hp).toBe(1000);
    // For a stopped hit `rawAmount` is the requested 100, since mitigation never ran.
    expect(damageEvents()).toMatchObject(event ? [{ amount: 0, rawAmount: 100, ...event }] : []);
    // Only a hit that went through the health step reports `preHp`. Its absence tells a stopped
    // hit from one that landed for 0.
    expect(damageEvents().every((one) => !('preHp' in one))).toBe(true);
  });

  // Counterparts to the table above: the same states on the units, but a flag or another kind of
  // hit that lets the full 100 through.
  const landing: [string, () => void, Partial<DamageRequest>][] = [
    [
      'attacks fired before the blind',
      () => cc(source, 'blind'),
      { isAutoAttack: true, skipBlindCheck: true },
    ],
    ['lasting damage on the untargetable', () => cc(target, 'untargetable'), { isDoT: true }],
    ['the fountain laser', () => cc(target, 'invulnerable'), { isFountainLaser: true }],
    ['attacks on a spell shield', () => cc(target, 'spell_shield'), { isAutoAttack: true }],
    [
      'buff ticks on a spell shield',
      () => cc(target, 'spell_shield'),
      { isAbility: true, isDoT: true, blockableBySpellShield: false },
    ],
  ];
  it.each(landing)('%s get through', (_name, prepare, request) => {
    prepare();
    expect(hit(100, request).finalHpDamage).toBe(100);
  });

  // The negative hit returns before any event or callback. The hit of 0 runs through all steps,
  // combat timers included, which is why `lastCombatAt` becomes the context's time of 100.
  it('does nothing for a negative amount, but a hit of 0 is a hit', () => {
    hit(-1);
    expect(ctx.events.peek()).toEqual([]);
    let connected = 0;
    hit(0, { onHitSuccess: () => connected++ });
    expect(connected).toBe(1);
    expect(damageEvents()).toMatchObject([{ amount: 0, preHp: 1000 }]);
    expect(hooked).toEqual(['hooks 0', 'harm']);
    expect(target.lastCombatAt).toBe(100);
  });

  // Ten hits 1/30 s apart span 0.3 s. The first is reported, and the next report comes once 0.25 s
  // have passed, so two events stand against ten calls of each callback.
  it('reports hits on invulnerable units four times a second, but all of them count as hits', () => {
    cc(target, 'invulnerable');
    let connected = 0;
    for (let i = 0; i < 10; i++) {
      hit(10, { onHitSuccess: () => connected++ });
      passTime(ctx, 1 / 30);
    }
    expect(connected).toBe(10);
    expect(hooked.filter((one) => one === 'harm')).toHaveLength(10);
    expect(damageEvents()).toHaveLength(2);
  });

  // The ward has 3 health. The hero's attack removes 1 whatever its amount, the ability and the
  // proc remove nothing, and the turret takes the remaining 2 at once. Only the two hits that
  // counted emit events, and neither runs the damage hooks.
  it('counts attacks on wards, not their damage', () => {
    const ward = makeUnit({ kind: 'ward', team: 'red', name: 'ward', base: { hp: 3 } });
    const turret = makeUnit({ kind: 'turret', team: 'blue' });
    expect(hit(500, { target: ward, isAutoAttack: true })).toMatchObject({ finalHpDamage: 1, killed: false });
    expect(hit(500, { target: ward, isAbility: true }).finalHpDamage).toBe(0);
    expect(hit(500, { target: ward, isAutoAttack: true, isProc: true }).finalHpDamage).toBe(0);
    expect(hit(1, { target: ward, source: turret })).toMatchObject({ finalHpDamage: 2, killed: true });
    expect(damageEvents()).toHaveLength(2);
    expect(hooked).toEqual(['death ward']);
  });

  // The ability is stopped without an event. The attack lands for a plain 100 although the
  // override asks for a critical strike, and 50 % life steal returns nothing from a structure.
  it('protects structures from abilities and from critical strikes', () => {
    const turret = makeUnit({ kind: 'turret', team: 'red' });
    setStats(source, { ls: 0.5 });
    source.hp = 500;
    expect(hit(100, { target: turret, isAbility: true }).finalHpDamage).toBe(0);
    expect(ctx.events.peek()).toEqual([]);
    const attack = {
      target: turret,
      isAutoAttack: true,
      isCritOverride: true,
      damageType: 'physical',
    } as const;
    expect(hit(100, attack)).toMatchObject({ finalHpDamage: 100, isCrit: false });
    expect(source.hp).toBe(500);
  });
});

describe('mitigation', () => {
  // Traced through: 100 x 2 = 200, armour of 50 leaves 133.33, then x 0.9 = 120, x 0.6 = 72, x 1.1
  // = 79.2 and x 1.25 = 99.
  it('runs crit, resistance, reductions and amplifiers in this order', () => {
    setStats(source, { critMult: 2, armorPenPct: 0.5, armorPenFlat: 10, outgoingDamageMult: 1.1 });
    setStats(target, { armor: 140, armorShredFlat: 20, damageReductionPct: 0.1, flatAaBlock: 1000 });
    setStats(target, { damageAmpPct: 0.2 });
    applyCc(target, { type: 'root', damageAmp: 0.05, damageAmpSourceId: source.id }, ctx.timeSec);
    // This amplifier belongs to source 999, so it must not help the attacker. The expected 1.25 is
    // 1 + 0.2 + 0.05, the amplifiers being added together before they multiply.
    applyCc(target, { type: 'slow', damageAmp: 0.5, damageAmpSourceId: 999 }, ctx.timeSec);
    // Armour is (140 - 20) x 0.5 - 10 = 50; flat damage reduction is limited to 40 %.
    const expected = ((100 * 2 * 100) / 150) * 0.9 * 0.6 * 1.1 * 1.25;
    const attack = { isAutoAttack: true, isCritOverride: true, damageType: 'physical' } as const;
    expect(hit(100, attack).postMitigationDamage).toBeCloseTo(expected, 9);
    // `ignoresReduction` drops the 0.9 and the 0.6 and also the attacker's own 1.1; critical
    // strike, armour and target amplifiers stay.
    const unreduced = ((100 * 2 * 100) / 150) * 1.25;
    expect(hit(100, { ...attack, ignoresReduction: true }).postMitigationDamage).toBeCloseTo(unreduced, 9);
    // A default hit is true damage and not an attack, so none of the stats set above touch it.
    expect(hit(100).postMitigationDamage).toBe(100);
  });

  // The data objects hold only the fields these cases need, hence the casts.
  it('knows dragons, minions at structures, turret protections and the jungle item', () => {
    const monster = (monsterType: string) =>
      makeUnit({ kind: 'monster', team: 'neutral', set: { monsterData: { monsterType } as never } });
    const minion = (minionType: string, baronEmpowered = false) =>
      makeUnit({ kind: 'minion', set: { minionData: { minionType, baronEmpowered } as never } });
    const turret = (backdoorActive: boolean, fortified: boolean) =>
      makeUnit({ kind: 'turret', team: 'red', set: { turretData: { backdoorActive, fortified } as never } });
    // The totals differ per team, so a lookup for the wrong side would give a different factor.
    ctx.getTeamDragonTotal = (team) => (team === 'blue' ? 5 : 1);
    give(source, 'i_jg');
    // The ordinary dragon combines two factors, 0.72 x 1.12 = 0.8064, while the elder dragon shows
    // 1.12 alone. The last row shows that a minion's factors against turrets do not apply to
    // heroes.
    const cases: [Unit, Unit, number][] = [
      [source, monster('dragon'), 0.72 * 1.12],
      [source, monster('elder_dragon'), 1.12],
      [monster('dragon'), target, 1.15],
      [source, turret(true, true), 0.1],
      [minion('melee'), turret(true, false), 0.72],
      [minion('cannon'), turret(false, false), 1.5],
      [minion('cannon', true), turret(false, false), 2],
      [minion('melee'), target, 1],
    ];
    for (const [from, to, factor] of cases) {
      const result = hit(100, { source: from, target: to, damageType: 'magical' });
      expect(result.postMitigationDamage, `${from.kind} on ${to.kind}`).toBeCloseTo(100 * factor, 9);
    }
  });

  // The calls must run in this order: the first arms the rune at full damage, the second is
  // reduced to 70, and the other hero is not reduced. Two more reduced hits use up the three, and
  // the next deals 100 again.
  it('arms bone plating with the first hit and softens three more of the same hero', () => {
    giveMinorRunes(target, 'r_m_bone');
    const other = makeUnit({ team: 'blue' });
    const physical = (from: Unit) => hit(100, { source: from, damageType: 'physical' }).postMitigationDamage;
    expect([physical(source), physical(source), physical(other)]).toEqual([100, 70, 100]);
    expect([physical(source), physical(source), physical(source)]).toEqual([70, 70, 100]);
  });

  it('weakens a hero slowed by the glacial rune, but only against the bearer of the rune', () => {
    const buff = (key: string) => ({
      id: 1,
      key,
      sourceId: 1,
      appliedAt: 0,
      expireAt: 200,
      stacks: 1,
      maxStacks: 1,
    });
    // This key merely starts with the right one. It would match a prefix test, so the unchanged
    // 100 proves that the whole key is compared.
    source.buffs.push(buff(`glacial_debuff_${target.id}1`));
    expect(hit(100, { damageType: 'magical' }).postMitigationDamage).toBe(100);
    source.buffs.push(buff(`glacial_debuff_${target.id}`));
    expect(hit(100, { damageType: 'magical' }).postMitigationDamage).toBe(90);
  });
});

describe('health and death', () => {
  // The shield takes 50 of the 140 and breaks, and 90 health is lost. The collector then finishes
  // the target at 40 health, which brings the first `Gold`. Those 40 are not part of
  // `finalHpDamage`.
  it('emits in the order that readers rely on', () => {
    giveMinorRunes(target);
    setStats(source, { omnivamp: 1 });
    source.hp = 100;
    // Enough experience for the kill to cause a level-up, so that the death's own `LevelUp`
    // appears before `Kill`.
    source.xp = 200;
    give(source, 'i_collector');
    addShield(null, target, 'universal', 50, 5, ctx.timeSec, null, ctx);
    target.hp = 130;
    // Drops whatever adding the shield emitted, so that the list starts with the hit.
    ctx.events.clear();
    // Emits a marker with level 0 to show where the hooks run: after `Damage` and before anything
    // the death emits. It replaces the logging hook, so `hooked` has no entry for it.
    ctx.onPostDamageHooks = () =>
      ctx.events.emit({ type: 'LevelUp', tick: 3000, timeSec: 100, unitId: 0, level: 0 });
    expect(hit(140)).toMatchObject({ killed: true, shieldAbsorbed: 50, finalHpDamage: 90 });
    const types = ctx.events.peek().map((event) => event.type);
    expect(types).toEqual(['ShieldBreak', 'Gold', 'Heal', 'Damage', 'LevelUp', 'Gold', 'LevelUp', 'Kill']);
    expect(hooked).toEqual(['death target', 'harm']);
  });

  // The first hit leaves 40 of 100 health and the item executes, yet the event says 60. The second
  // is capped at the 1000 health present, and the revival to 1 health does not disturb `preHp`.
  it('reports the health before the hit, even after an execution or a revival', () => {
    give(source, 'i_collector');
    target.hp = 100;
    hit(60);
    expect(damageEvents()).toMatchObject([{ amount: 60, preHp: 100, isExecute: true }]);
    const saved = makeUnit({ team: 'red' });
    give(saved, 'i_ga');
    expect(hit(5000, { target: saved })).toMatchObject({ killed: false, triggeredRevive: true });
    expect(saved.hp).toBe(1);
    expect(damageEvents()[1]).toMatchObject({ amount: 1000, preHp: 1000 });
  });

  // From 210 health a hit of 10 leaves exactly 200 and does not execute, while 11 leaves 199 and
  // does. Each hit needs a new victim, since health lost earlier would shift the limit.
  it('executes for the elder dragon, by its burn too, but not by other procs', () => {
    ctx.hasElderDragonBuff = (unit) => unit === source;
    const victim = () => makeUnit({ team: 'red', set: { hp: 210 } });
    const burn = { isProc: true, isDoT: true, sourceKey: `elder_burn_${source.id}` };
    expect(hit(10, { target: victim() }).killed).toBe(false);
    expect(hit(11, { target: victim() }).killed).toBe(true);
    expect(hit(11, { target: victim(), ...burn }).killed).toBe(true);
    expect(hit(11, { target: victim(), isProc: true }).killed).toBe(false);
  });

  it('kills a target only once if the hit itself causes its death', () => {
    // The inner hit carries no callback of its own, so the nesting stops there. It makes the kill,
    // and the outer hit then finds the target dead and returns with `killed` false.
    const onHitSuccess = () => hit(5000, { isProc: true });
    expect(hit(5000, { onHitSuccess }).killed).toBe(false);
    expect(hooked.filter((one) => one.startsWith('death'))).toEqual(['death target']);
    expect(source.kills).toBe(1);
  });

  it('never revives the victim of the fountain laser, and never kills a training dummy', () => {
    give(target, 'i_ga');
    expect(hit(5000, { source: null, isFountainLaser: true }).killed).toBe(true);
    const dummy = makeUnit({ team: 'red', set: { customState: { isTrainingDummy: true } } });
    // Everyone now has the executing buff, so the dummy's survival shows that executions are
    // skipped for it as well.
    ctx.hasElderDragonBuff = () => true;
    expect(hit(5000, { target: dummy })).toMatchObject({ killed: false, finalHpDamage: 1000 });
    expect(dummy.hp).toBe(1);
  });

  it('activates a lifeline item when health would fall below 30 %, once a minute', () => {
    give(target, 'i_maw', 'i_lifeline');
    setStats(target, { baseHp: 600 });
    target.hp = 500;
    // The shield is max(100, 0.6 x 400) = 240. It absorbs the 150 that would bring health below 300.
    expect(hit(350)).toMatchObject({ shieldAbsorbed: 150, finalHpDamage: 200 });
    expect(target.hp).toBe(300);
    // The cooldown sits on the unit, not on the item, so the second lifeline item stays silent
    // during the next hit. That hit uses up the 90 left of the first shield.
    expect(target.lifelineCooldown).toBe(60);
    expect(hit(100)).toMatchObject({ shieldAbsorbed: 90, finalHpDamage: 10 });
    expect(target.shields).toEqual([]);
  });

  // The physical hit takes health from 310 to 260, below the limit of 300, without a shield. The
  // magical one then starts below the limit, so all of its 50 is absorbed.
  it('does not call a magic lifeline for physical damage', () => {
    give(target, 'i_maw');
    target.hp = 310;
    expect(hit(50, { damageType: 'physical' }).shieldAbsorbed).toBe(0);
    expect(hit(50, { damageType: 'magical' }).shieldAbsorbed).toBe(50);
  });

  // The last hit has a key that names no fire; an explicit `dotKind` takes precedence over the
  // key.
  it('tells burning from poison and from other lasting damage', () => {
    for (const sourceKey of ['red_burn_7', 'royale_poison', 'bleed']) hit(1, { isDoT: true, sourceKey });
    hit(1, { isDoT: true, sourceKey: 'bleed', dotKind: 'burn' });
    expect(damageEvents().map((event) => event.dotKind)).toEqual(['burn', 'poison', undefined, 'burn']);
  });

  // The lasting damage already ends the channel but leaves the target asleep; the direct hit wakes
  // it. The single entry in `reasons` shows that an interrupted channel is not interrupted again.
  it('breaks channels and sleep, and ends what lasts out of combat only', () => {
    const reasons: string[] = [];
    const channel = { kind: 'recall', startTime: 0, endTime: 9, interruptibleByDamage: true } as const;
    cc(target, 'sleep');
    target.channelState = { ...channel, onInterrupt: (reason) => reasons.push(reason) };
    for (const { buffs, undoStack } of [source, target]) {
      buffs.push({ key: 'homeguard_ms' } as never);
      undoStack.push({} as never);
    }
    hit(1, { isDoT: true });
    expect(target.ccs).toHaveLength(1);
    hit(1);
    expect(target.ccs).toEqual([]);
    expect(reasons).toEqual(['damage']);
    for (const hero of [source, target]) expect(hero).toMatchObject({ buffs: [], undoStack: [] });
  });
});

describe('vamp', () => {
  // Columns: title, source stats, request and health regained from a hit of 100. Area damage
  // counts for a third of spell vamp here: 100 x 0.3 x 0.33 = 9.9.
  const cases: [string, Partial<UnitStats>, Partial<DamageRequest>, number][] = [
    ['life steal of an attack', { ls: 0.2 }, { isAutoAttack: true, damageType: 'physical' }, 20],
    ['no life steal from magic', { ls: 0.2 }, { isAutoAttack: true, damageType: 'magical' }, 0],
    ['spell vamp of area damage', { sv: 0.3 }, { isAbility: true, isAoE: true }, 9.9],
    ['omnivamp', { omnivamp: 0.1 }, {}, 10],
    ['no omnivamp from procs', { omnivamp: 0.1 }, { isProc: true }, 0],
  ];
  it.each(cases)('%s', (_name, stats, request, healed) => {
    setStats(source, stats);
    source.hp = 500;
    // The shield takes the whole hit, so the healing must come from damage after mitigation and
    // not from health lost.
    addShield(null, target, 'universal', 1000, 5, ctx.timeSec);
    hit(100, request);
    expect(source.hp - 500).toBeCloseTo(healed, 9);
  });
});

it('does not pass reactions on to hooks, so that reactions never cause each other forever', () => {
  // The hook itself strikes again. Without the `isProc` flag this would recurse without end.
  ctx.onPostDamageHooks = () => hit(1, { isProc: true });
  hit(10);
  expect(damageEvents().map((event) => event.amount)).toEqual([10, 1]);
});
