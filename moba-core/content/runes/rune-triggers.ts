/*
 * Reacts to combat events by updating the rune state of the hero involved: hits landed, damage
 * dealt, takedowns, kills, dashes and nearby deaths. Each entry point looks up that state through
 * runesOf and does nothing without one, then branches on the keystone or the minor runes. The
 * effects share the cooldowns, stacks and timers of the state, keyed by rune id, while
 * tickRuneState lowers the cooldowns and clears expired stacks. Extra damage goes out through
 * dealProc, and changes that stats depend on set dirtyStats.
 */
import { formatNum } from '#core/catalogs/number-format';
import { applyCc } from '#core/combat/crowd-control-effects';
import { applyHeal } from '#core/combat/heals-and-shields';
import { levelScaledValue } from '#core/combat/stat-growth';
import { addBuffEntry, hasMinorRune } from '#core/combat/unit-loadout';
import { dealProc } from '#core/content/proc-damage';
import { GRASP_CHARGE_KEY, GRASP_FULL_CHARGE_SEC } from '#core/content/runes/rune-state';
import type { DamageRequest } from '#core/model/damage';
import type { RuneState } from '#core/model/runes';
import type { Unit } from '#core/model/unit';
import type { RangeType } from '#core/model/unit-stats';
import type { DamageCtx } from '#core/model/world-contexts';

// The events that trigger runes. All damage here is marked as a reaction, so no rune triggers another one.

const TEMPO_STACKS = 6;
const TEMPO_SEC = 6;

/** An attack of a hero has landed on a hero. */
export function applyRuneOnHitProcs(
  attacker: Unit,
  target: Unit,
  rangeType: RangeType,
  ctx: DamageCtx,
): void {
  const state = runesOf(attacker);
  if (!state || target.kind !== 'hero') return;
  const now = ctx.timeSec;
  switch (attacker.runePage?.keystone) {
    case 'r_k_tempo':
      state.stacks.set('r_k_tempo', Math.min(TEMPO_STACKS, stacksOf(state, 'r_k_tempo') + 1));
      // An absolute end time that each hit pushes back. Once it passes, tickRuneState drops all
      // stacks together, not one by one.
      state.timers.set('r_k_tempo', now + TEMPO_SEC);
      attacker.dirtyStats = true;
      break;
    case 'r_k_grasp':
      // Two conditions must hold: the cooldown has run out, and chargeGrasp has gathered the full
      // four seconds during combat.
      if (isReady(state, 'r_k_grasp') && (state.timers.get(GRASP_CHARGE_KEY) ?? 0) >= GRASP_FULL_CHARGE_SEC) {
        graspLife(attacker, target, rangeType, state, ctx);
      }
      break;
    case 'r_k_glacial':
      if (isReady(state, 'r_k_glacial')) chill(attacker, target, rangeType, state, now);
      break;
  }
}

const GRASP_HP_PER_PROC = 5;
/**
 * At 5 health for each trigger, the cap is reached after 40 triggers.
 */
const GRASP_HP_CAP = 200;

function graspLife(
  attacker: Unit,
  target: Unit,
  rangeType: RangeType,
  state: RuneState,
  ctx: DamageCtx,
): void {
  // Cooldown and charge are spent before the damage goes out, so a second hit in the same tick
  // finds the rune not ready.
  state.cooldowns.set('r_k_grasp', 4);
  state.timers.set(GRASP_CHARGE_KEY, 0);
  const { maxHp } = attacker.stats;
  // With 1000 maximum health a melee hit deals 40 and a ranged one 30; the heal below is 20 for
  // both.
  const percent = rangeType === 'melee' ? 4 : 3;
  const amount = (maxHp * percent) / 100;
  dealProc(ctx, {
    source: attacker,
    target,
    amount,
    damageType: 'magical',
    sourceKey: 'r_k_grasp',
    rawFormula:
      ctx.onDamageTrace && `不灭守 = ${percent}% × 最大生命 ${formatNum(maxHp, 0)} = ${formatNum(amount)}`,
  });
  applyHeal(attacker, attacker, 0.02 * maxHp, ctx.timeSec);
  // Only the permanent bonus stops at the cap; damage and healing have already happened and go on
  // for later triggers.
  if (state.permanentBonusHp >= GRASP_HP_CAP) return;
  state.permanentBonusHp = Math.min(GRASP_HP_CAP, state.permanentBonusHp + GRASP_HP_PER_PROC);
  attacker.dirtyStats = true;
}

/**
 * Slows the victim, which also deals less damage to the attacker meanwhile (a rule of the damage pipeline).
 */
function chill(attacker: Unit, target: Unit, rangeType: RangeType, state: RuneState, now: number): void {
  state.cooldowns.set('r_k_glacial', 8);
  const magnitude = rangeType === 'melee' ? 0.4 : 0.3;
  applyCc(
    target,
    { type: 'slow', duration: 2, magnitude, sourceId: attacker.id, key: 'r_k_glacial_slow' },
    now,
  );
  // The key holds the attacker's id, so several attackers can each mark the same victim. The entry
  // lasts two seconds, as long as the slow.
  addBuffEntry(target, {
    id: Math.floor(now * 1000) + 880000 + target.id,
    key: `glacial_debuff_${attacker.id}`,
    sourceId: attacker.id,
    appliedAt: now,
    expireAt: now + 2,
    stacks: 1,
    maxStacks: 1,
  });
}

const CONQUEROR_STACKS = 10;
const CONQUEROR_SEC = 5;

/** A hero has damaged another hero directly, not through a reaction such as an item or rune effect. */
export function applyRuneDamageDealtProcs(request: DamageRequest, ctx: DamageCtx): void {
  const { source, target } = request;
  // Reaction damage gets no state and ends at the next line. Without this test, the damage dealt
  // by a rune could trigger further runes.
  const state = source && !request.isProc ? runesOf(source) : undefined;
  if (!source || !state || target.kind !== 'hero') return;
  switch (source.runePage?.keystone) {
    case 'r_k_conq': {
      // Five ability hits fill the ten stacks, where other hits need ten.
      const gain = request.isAbility ? 2 : 1;
      state.stacks.set('r_k_conq', Math.min(CONQUEROR_STACKS, stacksOf(state, 'r_k_conq') + gain));
      state.timers.set('r_k_conq', ctx.timeSec + CONQUEROR_SEC);
      source.dirtyStats = true;
      break;
    }
    case 'r_k_shock':
      // Hits during the cooldown are not counted at all, so they cannot prepare the next strike.
      if (isReady(state, 'r_k_shock')) countShockHit(request, source, state, ctx);
      break;
    case 'r_k_soul':
      // The limit is strict: a target with exactly 500 of 1000 health does not trigger it.
      if (isReady(state, 'r_k_soul') && target.alive && target.hp < 0.5 * target.stats.maxHp) {
        seizeSoul(source, target, state, ctx);
      }
      break;
    case 'r_k_aery':
      if (isReady(state, 'r_k_aery') && target.alive) sendCrane(source, target, state, ctx);
      break;
    case 'r_k_comet':
      // Readiness is not tested here, because callComet also needs the hits that land during the
      // cooldown.
      if (request.isAbility && target.alive) callComet(source, request, state, ctx);
      break;
  }
  // Minor runes are handled after the keystone and whichever keystone the page has.
  applyMinorDamageProcs(source, request, state, ctx);
}

const SHOCK_WINDOW_SEC = 3;
const SHOCK_HITS = 3;

/** Three separate hits within three seconds trigger the lightning. */
function countShockHit(request: DamageRequest, source: Unit, state: RuneState, ctx: DamageCtx): void {
  const { target } = request;
  const now = ctx.timeSec;
  const key = shockSourceKey(request, now);
  const open = state.shockHits.get(target.id);
  // The window is counted from the first hit and later hits do not extend it. Opened at second 10,
  // it still takes a hit at 13.0, while one at 13.1 starts a new count.
  if (!open || now > open.expireAt) {
    state.shockHits.set(target.id, {
      count: 1,
      expireAt: now + SHOCK_WINDOW_SEC,
      sources: new Set([key]),
    });
    return;
  }
  // A set ignores repeats, so hitting again with the same key leaves the count unchanged.
  open.sources.add(key);
  open.count = open.sources.size;
  if (open.count < SHOCK_HITS) return;
  // Clearing the entry makes the next strike start again from zero hits on this victim.
  state.shockHits.delete(target.id);
  state.cooldowns.set('r_k_shock', levelScaledValue(25, 20, source.level));
  const base = levelScaledValue(30, 180, source.level);
  const amount = base + 0.4 * source.stats.bonusAd + 0.25 * source.stats.ap;
  dealProc(ctx, {
    source,
    target,
    amount,
    damageType: source.stats.adaptiveType,
    sourceKey: 'r_k_shock',
    rawFormula:
      ctx.onDamageTrace && `雷殛 = 基础 ${formatNum(base)} + 40%×额外AD + 25%×AP = ${formatNum(amount)}`,
  });
}

/**
 * Hits count as separate when their keys differ. An explicit key wins, then all damage over time
 * without one shares "dot". Attacks are grouped by twentieths of a second: 12.31 and 12.34 both
 * give 246, 12.36 gives 247. Other hits without a key differ only by damage type.
 */
function shockSourceKey(request: DamageRequest, now: number): string {
  if (request.sourceKey) return request.sourceKey;
  if (request.isDoT) return 'dot';
  // All hits of one attack count as one.
  return request.isAutoAttack ? `aa_${Math.floor(now * 20)}` : `ab_${request.damageType}`;
}

function seizeSoul(source: Unit, target: Unit, state: RuneState, ctx: DamageCtx): void {
  state.cooldowns.set('r_k_soul', 45);
  // Souls are read, not spent, so they raise each later trigger too: 12 souls add 60 damage.
  const souls = stacksOf(state, 'r_k_soul');
  const base = levelScaledValue(20, 105, source.level);
  const amount = base + 5 * souls;
  dealProc(ctx, {
    source,
    target,
    amount,
    damageType: source.stats.adaptiveType,
    sourceKey: 'r_k_soul',
    rawFormula:
      ctx.onDamageTrace && `摄魂 = 基础 ${formatNum(base)} + 5×${formatNum(souls)}魂 = ${formatNum(amount)}`,
  });
}

function sendCrane(source: Unit, target: Unit, state: RuneState, ctx: DamageCtx): void {
  state.cooldowns.set('r_k_aery', 5);
  const base = levelScaledValue(10, 78, source.level);
  // With 100 bonus AD and 200 AP, this adds 15 + 20 = 35 to the base.
  const amount = base + 0.15 * source.stats.bonusAd + 0.1 * source.stats.ap;
  dealProc(ctx, {
    source,
    target,
    amount,
    damageType: source.stats.adaptiveType,
    sourceKey: 'r_k_aery',
    rawFormula:
      ctx.onDamageTrace && `灵鹤 = 基础 ${formatNum(base)} + 15%×额外AD + 10%×AP = ${formatNum(amount)}`,
  });
}

/** Ability hits trigger the meteor, or shorten its cooldown while it is not ready. */
function callComet(source: Unit, request: DamageRequest, state: RuneState, ctx: DamageCtx): void {
  const cooldown = state.cooldowns.get('r_k_comet') ?? 0;
  if (cooldown > 0) {
    // An area hit takes off half a second, another ability hit a full one. The hit that brings the
    // cooldown to zero does not call the meteor itself; the next one does.
    state.cooldowns.set('r_k_comet', Math.max(0, cooldown - (request.isAoE ? 0.5 : 1)));
    return;
  }
  state.cooldowns.set('r_k_comet', levelScaledValue(20, 8, source.level));
  const base = levelScaledValue(30, 100, source.level);
  const amount = base + 0.2 * source.stats.bonusAd + 0.15 * source.stats.ap;
  dealProc(ctx, {
    source,
    target: request.target,
    amount,
    damageType: source.stats.adaptiveType,
    sourceKey: 'r_k_comet',
    isAoE: true,
    rawFormula:
      ctx.onDamageTrace && `流星 = 基础 ${formatNum(base)} + 20%×额外AD + 15%×AP = ${formatNum(amount)}`,
  });
}

/**
 * hasFullFlow in the rune state tests for the same 25, so both numbers must change together.
 */
const FLOW_STACKS = 25;

function applyMinorDamageProcs(source: Unit, request: DamageRequest, state: RuneState, ctx: DamageCtx): void {
  const { target } = request;
  const now = ctx.timeSec;
  const { level, stats } = source;
  // Unlike the impact below, this heal does not ask whether the target is still alive.
  if (isReady(state, 'r_m_taste') && hasMinorRune(source, 'r_m_taste')) {
    state.cooldowns.set('r_m_taste', 20);
    applyHeal(source, source, levelScaledValue(18, 52, level) + 0.1 * stats.bonusAd + 0.05 * stats.ap, now);
  }
  // A hit does not close the window. What limits it to one strike is the four-second cooldown,
  // which outlasts the window of 1.5 seconds.
  const strikesImpact = now < state.impactUntil && isReady(state, 'r_m_impact') && target.alive;
  if (strikesImpact && hasMinorRune(source, 'r_m_impact')) {
    state.cooldowns.set('r_m_impact', 4);
    const amount = levelScaledValue(20, 80, level);
    dealProc(ctx, {
      source,
      target,
      amount,
      damageType: 'true',
      sourceKey: 'r_m_impact',
      rawFormula: ctx.onDamageTrace && `蚀骨真伤 (Lv.${level}) = ${formatNum(amount)}`,
    });
  }
  const flow = stacksOf(state, 'r_m_flow');
  // Testing the limit first keeps a full stack from marking the stats dirty on each further
  // ability hit.
  if (request.isAbility && flow < FLOW_STACKS && hasMinorRune(source, 'r_m_flow')) {
    state.stacks.set('r_m_flow', flow + 1);
    source.dirtyStats = true;
  }
}

const LEGEND_STACKS = 250;
const EYE_STACKS = 10;
const BOUNTY_VICTIMS = 5;
const BOOTS_EARLIEST_SEC = 360;
const BOOTS_ADVANCE_SEC = 45;

/** The hero has killed an enemy hero or assisted. */
export function applyRuneTakedownEffects(hero: Unit, victim: Unit, isKiller: boolean, now: number): void {
  const state = runesOf(hero);
  if (!state) return;
  const { maxHp, maxMp } = hero.stats;
  // Souls have no cap, as addStacks gets no limit here.
  if (hero.runePage?.keystone === 'r_k_soul') addStacks(state, 'r_k_soul', isKiller ? 5 : 3);
  if (hasMinorRune(hero, 'r_m_calm')) {
    // The inner limit stops the gain at the maximum, the outer one protects mana already above it.
    // With a maximum of 1000, 900 becomes 1000 and 1100 stays 1100.
    if (hero.resourceType === 'mana') hero.mp = Math.max(hero.mp, Math.min(maxMp, hero.mp + 0.15 * maxMp));
    else applyHeal(hero, hero, 0.1 * maxHp, now);
  }
  if (hasMinorRune(hero, 'r_m_legend')) addLegend(hero, state, isKiller ? 25 : 12);
  if (hasMinorRune(hero, 'r_m_triumph')) {
    // Heals by missing health: at 400 of 1000 it asks for 72, at full health for nothing.
    applyHeal(hero, hero, 0.12 * Math.max(0, maxHp - hero.hp), now);
    gainGold(hero, 20);
  }
  if (hasMinorRune(hero, 'r_m_eye')) {
    addStacks(state, 'r_m_eye', isKiller ? 2 : 1, EYE_STACKS);
    hero.dirtyStats = true;
  }
  if (hasMinorRune(hero, 'r_m_bounty')) claimBounty(hero, victim, state);
  if (!state.bootsDelivered && hasMinorRune(hero, 'r_m_boots')) {
    // Each takedown brings the boots 45 seconds nearer. Starting from 720, eight takedowns reach
    // the earliest time of 360.
    state.bootsUnlockAt = Math.max(BOOTS_EARLIEST_SEC, state.bootsUnlockAt - BOOTS_ADVANCE_SEC);
  }
}

/** Pays once for each different enemy, and more each time. */
function claimBounty(hero: Unit, victim: Unit, state: RuneState): void {
  const { uniqueVictims } = state;
  if (uniqueVictims.has(victim.id) || uniqueVictims.size >= BOUNTY_VICTIMS) return;
  uniqueVictims.add(victim.id);
  // The victim is already in the set, so the first pays 25 and the fifth 65, together 225.
  gainGold(hero, 25 + 10 * (uniqueVictims.size - 1));
}

/** A hero has killed a minion or a monster. */
export function applyRuneKillEffects(hero: Unit, victim: Unit): void {
  const state = runesOf(hero);
  if (!state) return;
  // A victim without monster data, such as a minion, counts as neither epic nor large.
  const { isEpic = false, isLarge = false } = victim.monsterData ?? {};
  if (hero.runePage?.keystone === 'r_k_soul' && victim.kind === 'monster') {
    // Small monsters give 0, which addStacks ignores; minions give no souls at all.
    addStacks(state, 'r_k_soul', isEpic ? 3 : isLarge ? 1 : 0);
  }
  if (!hasMinorRune(hero, 'r_m_legend')) return;
  // Stacks may be fractions: 100 minions alone fill the 250.
  if (victim.kind === 'minion') addLegend(hero, state, 2.5);
  else if (isLarge) addLegend(hero, state, 12);
}

const IMPACT_WINDOW_SEC = 1.5;

/** Called after a dash, a blink or the end of stealth: the next damage within the window is increased. */
export function openImpactWindow(unit: Unit, now: number): void {
  const state = runesOf(unit);
  if (!state || !hasMinorRune(unit, 'r_m_impact')) return;
  // A new call restarts the window instead of adding to it. When it has passed, tickRuneState
  // resets the time to 0 and marks the stats dirty again.
  state.impactUntil = now + IMPACT_WINDOW_SEC;
  unit.dirtyStats = true;
}

/** Deaths that "r_m_grow" needs for one step. */
const DEATHS_PER_GROWTH = 8;

/** A unit has died near the living hero. */
export function countNearbyDeath(hero: Unit): void {
  const state = runesOf(hero);
  if (!state || !hasMinorRune(hero, 'r_m_grow')) return;
  state.nearbyDeaths++;
  // The stats are renewed only at deaths 8, 16 and so on; the deaths between are just counted.
  if (state.nearbyDeaths % DEATHS_PER_GROWTH === 0) hero.dirtyStats = true;
}

/** The rune state of a hero with a page; everyone else has no runes. */
function runesOf(unit: Unit): RuneState | undefined {
  // Both a page and a state are needed, and a null state becomes undefined, so callers can use one
  // simple test.
  return unit.kind === 'hero' && unit.runePage ? (unit.runeState ?? undefined) : undefined;
}

function isReady(state: RuneState, runeId: string): boolean {
  // A rune that has never triggered has no entry and counts as ready.
  return (state.cooldowns.get(runeId) ?? 0) <= 0;
}

function stacksOf(state: RuneState, runeId: string): number {
  return state.stacks.get(runeId) ?? 0;
}

function addStacks(state: RuneState, runeId: string, gain: number, cap = Number.POSITIVE_INFINITY): void {
  // Without a gain no entry is created, and an existing one stays as it is.
  if (gain > 0) state.stacks.set(runeId, Math.min(cap, stacksOf(state, runeId) + gain));
}

function addLegend(hero: Unit, state: RuneState, gain: number): void {
  addStacks(state, 'r_m_legend', gain, LEGEND_STACKS);
  hero.dirtyStats = true;
}

/** Gold from runes ignores the mode's multiplier and shows no message. */
function gainGold(hero: Unit, gold: number): void {
  hero.gold += gold;
  hero.totalGoldEarned += gold;
}
