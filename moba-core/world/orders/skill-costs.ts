/*
 * Charges a unit for using a skill and lets time give the skill back. consumeSkillCostAndCd writes
 * the price into the skill slot, and tickUnitCooldowns later works on the same slot: it counts
 * cooldowns down, ends recast windows that have run out and refills charges. Whether the skill may
 * be used at all has to be settled before the cost is taken, because nothing here refuses a cast.
 */
import { readyNextAttack } from '#core/combat/auto-attacks';
import { valueAtRank } from '#core/combat/casts';
import { applyItemCastPassives } from '#core/content/items/cast-passives';
import { tickItemCooldownsAndCharges } from '#core/content/items/item-upkeep';
import { clearShopUndo } from '#core/content/items/shop-undo';
import { tickRuneState } from '#core/content/runes/rune-state';
import { tickSummonerSpellCooldowns } from '#core/content/spells/spell-cooldowns';
import { SKILL_KEYS } from '#core/model/basics';
import type { SkillDefinition } from '#core/model/hero-definition';
import type { SkillSlotState, Unit } from '#core/model/unit';
import type { ShopCtx } from '#core/model/world-contexts';
import type { MatchWorld } from '#core/world/match-world';

/** Minimum time for which bots assume that an ultimate they saw is on cooldown. */
const MIN_OBSERVED_ULT_SEC = 15;
const DEFAULT_CHARGE_SEC = 15;
/**
 * Without this floor, a cooldown reduction of 1 would make the recharge time zero and grant a
 * charge on every tick.
 */
const MIN_CHARGE_SEC = 0.5;

/** Takes the cost of a skill, starts its cooldown and informs passives, bots and listeners. */
export function consumeSkillCostAndCd(world: MatchWorld, unit: Unit, skill: SkillSlotState): void {
  const { def } = skill;
  // After using a skill, purchases can no longer be undone.
  clearShopUndo(unit);
  // A skill of rank 0 is priced like rank 1, so the value tables are never read below their first
  // rank.
  const rank = Math.max(1, skill.rank);
  const cost = world.mode.zeroSkillCost ? 0 : valueAtRank(def.cost, rank);
  if (unit.resourceType !== 'none' && cost > 0) unit.mp = Math.max(0, unit.mp - cost);

  const base = valueAtRank(def.cooldown, rank);
  // A base of 10 s with a reduction of 0.2 gives 8 s.
  const cooldown = def.ignoreCdr ? base : base * (1 - unit.stats.cdr);
  // A skill with charges pays with one of them and leaves cooldownRemaining alone; tickCharge
  // brings the charge back. The computed cooldown is still passed on to the bots.
  if (skill.maxCharges > 0) skill.charges = Math.max(0, skill.charges - 1);
  else skill.cooldownRemaining = cooldown;

  if (def.resetsAA) readyNextAttack(unit);
  applyItemCastPassives(unit, world.timeSec);
  reportCast(world, unit, def, cooldown);
  // The hero's own passive runs last, so it finds mana, charges and cooldown already settled and
  // its changes to them are not overwritten here.
  unit.heroDef?.passive?.onCast?.(world, unit, def.slot);
}

function reportCast(world: MatchWorld, unit: Unit, def: SkillDefinition, cooldown: number): void {
  if (def.slot === 'R') {
    world.jungle.onHeroCastUltimate(unit, world.timeSec);
    // An ultimate with a cooldown of 6 s is reported as 15 s, one with 80 s as 80 s.
    world.ai.onObservedHeroCast(world, unit, 'ult', Math.max(MIN_OBSERVED_ULT_SEC, cooldown));
  } else if (isKeyControlSkill(def, cooldown)) {
    world.ai.onObservedHeroCast(world, unit, 'cc', cooldown);
  }
}

/**
 * Judges by slot, targeting, id and cooldown, not by the skill's effects. The cooldown is the
 * reduced one: 14 s with a reduction of 0.2 is 11.2 s and misses the limit of 12.
 */
function isKeyControlSkill(def: SkillDefinition, cooldown: number): boolean {
  if (def.slot === 'Q' && def.targetType === 'direction') return true;
  if (def.id.endsWith('_q') && cooldown >= 12) return true;
  return def.slot === 'E' && def.targetType === 'ground' && cooldown >= 10;
}

/** Updates all cooldowns of a unit, even while it is dead. Allocates nothing. */
export function tickUnitCooldowns(
  world: MatchWorld,
  unit: Unit,
  dt: number,
  shopCtx: ShopCtx,
  isWholeSecond: boolean,
): void {
  if (unit.skills) {
    for (let i = 0; i < SKILL_KEYS.length; i++) tickSkill(world, unit, unit.skills[SKILL_KEYS[i]!], dt);
  }
  if (unit.kind !== 'hero') return;
  tickItemCooldownsAndCharges(unit, dt, shopCtx, isWholeSecond);
  tickSummonerSpellCooldowns(unit, dt, world.mode.smiteCdMult);
  tickRuneState(unit, dt, world.timeSec, isWholeSecond);
}

function tickSkill(world: MatchWorld, unit: Unit, skill: SkillSlotState, dt: number): void {
  if (skill.cooldownRemaining > 0) skill.cooldownRemaining = Math.max(0, skill.cooldownRemaining - dt);
  // The window is open only before its expiry time; a tick that falls exactly on that time closes
  // it.
  if (skill.recastKey && skill.recastExpireAt !== undefined && world.timeSec >= skill.recastExpireAt) {
    const baseSkill = unit.heroDef?.skills[skill.def.slot];
    if (baseSkill) closeRecastWindow(skill, baseSkill, world.timeSec);
  }
  // An unlearned skill gathers no charges, and a full one does not run its timer.
  if (skill.maxCharges > 0 && skill.charges < skill.maxCharges && skill.rank > 0) tickCharge(unit, skill, dt);
  if (skill.altCooldowns) {
    for (const [id, remaining] of skill.altCooldowns) {
      // Setting a key that already exists adds no entry to the map, so changing values during the
      // loop is harmless.
      if (remaining > 0) skill.altCooldowns.set(id, Math.max(0, remaining - dt));
    }
  }
}

/** Restores the base skill with the remaining cooldown started by the first cast. */
export function closeRecastWindow(skill: SkillSlotState, baseSkill: SkillDefinition, now: number): void {
  // If the first cast set the end to 112 s and the window closes at 104 s, 8 s remain. An end
  // already in the past gives a negative number, which the maximum below turns into 0.
  const fallback = skill.recastFallbackCdEndAt === undefined ? 0 : skill.recastFallbackCdEndAt - now;
  skill.def = baseSkill;
  skill.recastKey = undefined;
  skill.recastExpireAt = undefined;
  skill.recastFallbackCdEndAt = undefined;
  skill.cooldownRemaining = Math.max(skill.cooldownRemaining, fallback, 0);
}

/** The recharge time is recalculated every tick, so that changed cooldown reduction applies immediately. */
function tickCharge(unit: Unit, skill: SkillSlotState, dt: number): void {
  const { cooldown, ignoreCdr } = skill.def;
  const base = cooldown.length > 0 ? valueAtRank(cooldown, skill.rank) : DEFAULT_CHARGE_SEC;
  const chargeSec = ignoreCdr ? base : Math.max(MIN_CHARGE_SEC, base * (1 - unit.stats.cdr));
  skill.chargeTimer += dt;
  if (skill.chargeTimer < chargeSec) return;
  skill.charges++;
  // The surplus counts towards the next charge: a timer of 10.25 s against 10 s leaves 0.25 s. At
  // full charges it is dropped, so nothing is saved up.
  skill.chargeTimer = skill.charges < skill.maxCharges ? skill.chargeTimer - chargeSec : 0;
}
