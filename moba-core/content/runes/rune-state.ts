import { applyHeal } from '#core/combat/heals-and-shields';
import { hasMinorRune } from '#core/combat/unit-loadout';
import { createInventoryItem } from '#core/content/items/item-charges';
import { clearShopUndo } from '#core/content/items/shop-undo';
import { fixRecordLayout } from '#core/kernel/record-shape';
import { OUT_OF_COMBAT_SEC } from '#core/model/balance-rules';
import type { CustomState } from '#core/model/custom-state';
import type { RuneState } from '#core/model/runes';
import type { Unit } from '#core/model/unit';

const BOOTS_UNLOCK_SEC = 720;

export function createRuneState(): RuneState {
  return fixRecordLayout<RuneState>({
    cooldowns: new Map(),
    stacks: new Map(),
    timers: new Map(),
    uniqueVictims: new Set(),
    shockHits: new Map(),
    bonePlatingActiveUntil: 0,
    bonePlatingSourceId: 0,
    bonePlatingCharges: 0,
    nearbyDeaths: 0,
    bootsDelivered: false,
    bootsUnlockAt: BOOTS_UNLOCK_SEC,
    biscuitsDelivered: 0,
    impactUntil: 0,
    flinchUntil: 0,
    permanentBonusHp: 0,
    permanentBonusMp: 0,
  });
}

/** What a hero's runes have gathered for good, for the same hero in another world. */
export function lastingRuneState(state: RuneState): RuneState {
  const { stacks, timers, uniqueVictims, nearbyDeaths, bootsDelivered, biscuitsDelivered } = state;
  const { permanentBonusHp, permanentBonusMp } = state;
  return Object.assign(createRuneState(), {
    stacks: new Map([...stacks].filter(([runeId]) => !timers.has(runeId))),
    uniqueVictims,
    nearbyDeaths,
    bootsDelivered,
    biscuitsDelivered,
    permanentBonusHp,
    permanentBonusMp,
  });
}

/** Updates the timers of a hero's runes. Runs for every hero and tick, even while dead. */
export function tickRuneState(hero: Unit, dt: number, now: number, isWholeSecond: boolean): void {
  const { runeState: state, runePage: page } = hero;
  if (hero.kind !== 'hero' || !state || !page) return;
  elapsed = dt;
  state.cooldowns.forEach(lowerCooldown);
  if (page.keystone === 'r_k_grasp') chargeGrasp(hero, state, dt, now);
  dropExpiredStacks(hero, state, 'r_k_tempo', now);
  dropExpiredStacks(hero, state, 'r_k_conq', now);
  if (state.impactUntil > 0 && now >= state.impactUntil) {
    state.impactUntil = 0;
    hero.dirtyStats = true;
  }
  if (state.flinchUntil > 0 && now >= state.flinchUntil) {
    state.flinchUntil = 0;
    hero.dirtyStats = true;
  }
  if (isWholeSecond) stepRuneSecond(hero, state, now);
}

/**
 * Length of the current tick, kept outside so that the callback can be shared instead of created for each
 * hero and tick.
 */
let elapsed = 0;

function lowerCooldown(left: number, runeId: string, cooldowns: Map<string, number>): void {
  if (left > 0) cooldowns.set(runeId, Math.max(0, left - elapsed));
}

export const GRASP_CHARGE_KEY = 'r_k_grasp_charge';
export const GRASP_FULL_CHARGE_SEC = 4;

/** Charges during combat and keeps the charge through a short pause. */
function chargeGrasp(hero: Unit, state: RuneState, dt: number, now: number): void {
  const sinceCombat = now - hero.lastCombatAt;
  const charge = state.timers.get(GRASP_CHARGE_KEY) ?? 0;
  if (hero.alive && hero.lastCombatAt > 0 && sinceCombat <= 2) {
    if (charge < GRASP_FULL_CHARGE_SEC) {
      state.timers.set(GRASP_CHARGE_KEY, Math.min(GRASP_FULL_CHARGE_SEC, charge + dt));
    }
  } else if (sinceCombat > 2.5 && charge > 0) {
    state.timers.set(GRASP_CHARGE_KEY, 0);
  }
}

function dropExpiredStacks(hero: Unit, state: RuneState, runeId: string, now: number): void {
  if (!state.stacks.get(runeId) || now < (state.timers.get(runeId) ?? 0)) return;
  state.stacks.set(runeId, 0);
  hero.dirtyStats = true;
}

const STORM_STEP_SEC = 600;

function stepRuneSecond(hero: Unit, state: RuneState, now: number): void {
  const { maxHp, maxMp } = hero.stats;
  if (hasMinorRune(hero, 'r_m_focus')) noteFlag(hero, '_focusHighHp', maxHp === 0 || hero.hp / maxHp >= 0.7);
  if (hasMinorRune(hero, 'r_m_storm')) noteFlag(hero, '_stormStep', Math.floor(now / STORM_STEP_SEC));
  noteFlag(hero, '_ooc5s', now - hero.lastCombatAt >= OUT_OF_COMBAT_SEC);
  if (hero.alive && hero.resourceType === 'mana' && hasFullFlow(hero, state)) {
    hero.mp = Math.max(hero.mp, Math.min(maxMp, hero.mp + 0.002 * maxMp));
  }
  if (hasMinorRune(hero, 'r_m_boots')) deliverBoots(hero, state, now);
  if (hasMinorRune(hero, 'r_m_biscuit')) deliverBiscuit(hero, state, now);
}

function hasFullFlow(hero: Unit, state: RuneState): boolean {
  return hasMinorRune(hero, 'r_m_flow') && (state.stacks.get('r_m_flow') ?? 0) >= 25;
}

/** Stats depend on this condition, so a change marks them dirty. */
function noteFlag<Key extends keyof CustomState>(hero: Unit, key: Key, value: CustomState[Key]): void {
  if (hero.customState[key] === value) return;
  hero.customState[key] = value;
  hero.dirtyStats = true;
}

/** Delivered as soon as the hero has a free slot and no other boots. */
function deliverBoots(hero: Unit, state: RuneState, now: number): void {
  if (state.bootsDelivered || now < state.bootsUnlockAt) return;
  const { inventory } = hero;
  if (inventory.some((held) => held?.itemId.startsWith('i_boot'))) return;
  const slot = inventory.indexOf(null);
  if (slot < 0) return;
  inventory[slot] = createInventoryItem('i_boots', now);
  state.bootsDelivered = true;
  hero.dirtyStats = true;
  // Undoing an older trade would remove the boots permanently.
  clearShopUndo(hero);
}

const BISCUIT_TIMES_SEC = [120, 240, 300];

/** The permanent bonus is given in any case; only a living hero is healed. */
function deliverBiscuit(hero: Unit, state: RuneState, now: number): void {
  const dueAt = BISCUIT_TIMES_SEC[state.biscuitsDelivered];
  if (dueAt === undefined || now < dueAt) return;
  state.biscuitsDelivered++;
  const usesMana = hero.resourceType === 'mana';
  if (usesMana) state.permanentBonusMp += 40;
  else state.permanentBonusHp += 15;
  hero.dirtyStats = true;
  if (!hero.alive) return;
  const { maxHp, maxMp } = hero.stats;
  applyHeal(hero, hero, Math.max(20, 0.1 * (maxHp - hero.hp)), now);
  if (usesMana) hero.mp += 0.15 * Math.max(0, maxMp - hero.mp);
}
