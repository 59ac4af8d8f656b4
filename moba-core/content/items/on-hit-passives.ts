/*
 * Turns one landed attack of a hero into the extra effects of its items. `applyItemOnHitPassives`
 * collects the attack in a `Hit` and hands it to a fixed series of steps, each of which checks its
 * own passive and whether the target still qualifies. The first steps add damage to the target,
 * the later ones reach beyond it with speed, splash, lightning and bolts. Bolts re-enter the same
 * function with a flag that leaves out the later steps and the spellblade, which limits the
 * recursion to one level. Cooldowns, charges and stacks are kept on the attacker between attacks.
 */
import { formatNum } from '#core/catalogs/number-format';
import { applyCc } from '#core/combat/crowd-control-effects';
import { applyDamage } from '#core/combat/damage/apply-damage';
import { applyHeal } from '#core/combat/heals-and-shields';
import { grantGold } from '#core/combat/rewards';
import { findBuffByKey, hasLiveBuff } from '#core/combat/unit-loadout';
import { applyBuff } from '#core/content/buffs/apply-buff';
import {
  findNearestAlly,
  findNearestEnemies,
  isBodyWithin,
  isStrikable,
} from '#core/content/items/nearby-units';
import {
  advanceSupportQuest,
  findSupportItem,
  getSupportCharges,
  spendSupportCharge,
} from '#core/content/items/support-quest';
import { countItemPassive, resolveActiveUniquePassives } from '#core/content/items/unique-passives';
import { dealProc } from '#core/content/proc-damage';
import type { DamageRequest } from '#core/model/damage';
import type { Unit } from '#core/model/unit';
import { isStructureLike } from '#core/model/unit-kinds';
import type { RangeType, StatModifiers } from '#core/model/unit-stats';
import type { DamageCtx } from '#core/model/world-contexts';

export interface BoltOptions {
  /** The hit is a secondary bolt: it deals on-hit damage but causes no further bolts or splash. */
  isHurricaneBolt?: boolean;
}

/** One landed attack, as the steps below see it. */
interface Hit {
  attacker: Unit;
  target: Unit;
  rangeType: RangeType;
  ctx: DamageCtx;
  /**
   * Resolved once before the first effect and used for the whole hit.
   */
  passives: ReadonlySet<string>;
}

/**
 * Applies a hero's item effects to an attack that has landed. The order matters: each effect checks the
 * target again, because an earlier one may have killed it.
 */
export function applyItemOnHitPassives(
  attacker: Unit,
  target: Unit,
  rangeType: RangeType,
  ctx: DamageCtx,
  bolt?: BoltOptions,
): void {
  if (attacker.kind !== 'hero') return;
  const isBolt = bolt?.isHurricaneBolt === true;
  // Each bolt resolves the passives again, because it enters through this function with a `Hit` of
  // its own.
  const hit: Hit = { attacker, target, rangeType, ctx, passives: resolveActiveUniquePassives(attacker) };
  addBowDamage(hit);
  addDamageToMinion(hit);
  chaseOnHit(hit);
  cutCurrentHealth(hit);
  huntMonster(hit);
  // The spellblade belongs to the attack itself, so a bolt must neither use it up nor repeat it.
  if (!isBolt) strikeWithSpellblade(hit);
  addMagicDamage(hit);
  // Bolts end here. Without this return they would splash, charge the lightning and split again.
  if (isBolt) return;
  gainSpeedOnHit(hit);
  cleaveAroundTarget(hit);
  gatherThunder(hit);
  splitIntoBolts(hit);
  executeForAlly(hit);
}

/**
 * Used again before each effect, since the target can die between two of them.
 */
function canTakeOnHitDamage(target: Unit): boolean {
  return target.alive && !isStructureLike(target);
}

function addBowDamage({ attacker, target, ctx }: Hit): void {
  if (!canTakeOnHitDamage(target)) return;
  // Counts the copies because this passive stacks, unlike those looked up in `passives`. Two bows
  // deal 30 in one event.
  const bows = countItemPassive(attacker, 'p_recurve');
  if (bows === 0) return;
  dealProc(ctx, {
    source: attacker,
    target,
    amount: 15 * bows,
    damageType: 'magical',
    sourceKey: 'i_recurve',
    rawFormula: ctx.onDamageTrace && `反曲弓附伤 15 × ${bows} = ${15 * bows}`,
  });
}

function addDamageToMinion({ attacker, target, ctx, passives }: Hit): void {
  if (!passives.has('p_doran_shield') || !target.alive || target.kind !== 'minion') return;
  dealProc(ctx, {
    source: attacker,
    target,
    amount: 5,
    damageType: 'physical',
    sourceKey: 'i_dshield',
    rawFormula: ctx.onDamageTrace && '对小兵额外普攻伤害 +5',
  });
}

/**
 * Also used to recognise a speed bonus granted at this very moment, so a kill bonus must last
 * equally long for that check to work.
 */
const CHASE_SEC = 2;
const CHASE_MELEE: StatModifiers = { ms: 20 };
const CHASE_RANGED: StatModifiers = { ms: 30 };

/**
 * Gives speed even if the target is dead, unless a kill has just granted the larger bonus. That
 * bonus is recognised by its end, exactly `CHASE_SEC` from now. A hit would otherwise replace 60
 * speed with 20 or 30.
 */
function chaseOnHit({ attacker, target, rangeType, ctx, passives }: Hit): void {
  if (!passives.has('p_phage')) return;
  const now = ctx.timeSec;
  // A kill has just given more speed than a hit does. Not every unit counts as one.
  if (!target.alive && findBuffByKey(attacker, 'i_phage_ms')?.expireAt === now + CHASE_SEC) return;
  const modifiers = rangeType === 'ranged' ? CHASE_RANGED : CHASE_MELEE;
  applyBuff(attacker, { key: 'i_phage_ms', sourceId: attacker.id, now, duration: CHASE_SEC, modifiers });
  // The slow needs a melee hit and a living target that is not a structure.
  if (rangeType !== 'melee' || !canTakeOnHitDamage(target)) return;
  applyCc(
    target,
    { type: 'slow', duration: 1.5, magnitude: 0.4, sourceId: attacker.id, key: 'i_phage_slow' },
    now,
  );
}

/** Maximum damage of percentage-health effects to minions and monsters. */
const HEALTH_CUT_CAP = 60;

/**
 * Works on the health left after the bow damage, which was dealt earlier in the same hit.
 */
function cutCurrentHealth({ attacker, target, rangeType, ctx, passives }: Hit): void {
  if (!passives.has('p_botrk') || !canTakeOnHitDamage(target)) return;
  const percent = rangeType === 'melee' ? 8 : 5;
  const isCapped = target.kind === 'minion' || target.kind === 'monster';
  // The minimum of 15 applies first, then the cap. In melee, a minion with 1000 health takes 60
  // instead of 80, and one with 100 takes 15 instead of 8. A hero with 1000 takes the full 80.
  const full = Math.max(15, (target.hp * percent) / 100);
  const amount = isCapped ? Math.min(HEALTH_CUT_CAP, full) : full;
  const capText = isCapped ? ` (非英雄上限${HEALTH_CUT_CAP})` : '';
  dealProc(ctx, {
    source: attacker,
    target,
    amount,
    damageType: 'physical',
    sourceKey: 'i_botrk',
    appliesLifeSteal: true,
    rawFormula:
      ctx.onDamageTrace &&
      `破军刃 ${percent}%×目标当前生命(${formatNum(target.hp)}) = ${formatNum(amount)}${capText}`,
  });
}

/** The jungle item restores the attacker's health whether or not the monster survives. */
function huntMonster({ attacker, target, ctx, passives }: Hit): void {
  if (!passives.has('p_jg') || !target.alive || target.kind !== 'monster') return;
  const { ad, bonusAd, ap } = attacker.stats;
  const isEpic = target.monsterData?.isEpic === true;
  // At level 10 with 50 bonus attack damage and no ability power, this is 28 + 35 + 4 = 67. An
  // epic monster takes 16 + 25 = 41, whatever the other stats are.
  const amount = isEpic ? 16 + 2.5 * attacker.level : 28 + 3.5 * attacker.level + 0.08 * bonusAd + 0.1 * ap;
  dealProc(ctx, {
    source: attacker,
    target,
    amount,
    damageType: 'magical',
    sourceKey: 'i_jg',
    rawFormula: ctx.onDamageTrace && `打野装对野怪附伤 = ${formatNum(amount)}`,
  });
  // Based on the amount before the monster's defences, so these don't reduce the healing. With 100
  // attack damage and the 67 from above, it is 0.26 × 167 = 43.4.
  const heal = isEpic ? Math.max(12, 0.14 * (ad + amount)) : Math.max(22, 0.26 * (ad + amount));
  applyHeal(attacker, attacker, heal, ctx.timeSec);
}

const SPELLBLADE_COOLDOWN_SEC = 1.5;

/** Does not trigger on wards, but does on structures. */
function strikeWithSpellblade({ attacker, target, ctx, passives }: Hit): void {
  // The strike needs an open window, up to and including `spellbladeReadyUntil`, and a finished
  // cooldown.
  if (attacker.spellbladeCooldown > 0 || ctx.timeSec > attacker.spellbladeReadyUntil) return;
  if (!target.alive || target.kind === 'ward') return;
  const { baseAd, ap } = attacker.stats;
  // Stays falsy when no trace is wanted, which also keeps the branches below from building their
  // texts.
  const adText = ctx.onDamageTrace && `基础AD(${formatNum(baseAd)})`;
  // The amount of 0 is filled in by one of the branches. A hero without such a passive leaves
  // before the window is used up.
  const request: DamageRequest = { source: attacker, target, amount: 0, damageType: 'physical' };
  // The order decides which version strikes when the hero holds several. They never add up.
  if (passives.has('p_spellblade_trinity')) {
    request.sourceKey = 'i_trinity';
    request.amount = 2 * baseAd;
    request.rawFormula = adText && `咒刃·三清 200%×${adText} = ${formatNum(request.amount)}`;
  } else if (passives.has('p_lich')) {
    request.sourceKey = 'i_lich';
    request.damageType = 'magical';
    request.amount = 0.75 * baseAd + 0.4 * ap;
    request.rawFormula =
      adText && `咒刃·巫妖 75%×${adText} + 40%×AP(${formatNum(ap)}) = ${formatNum(request.amount)}`;
  } else if (passives.has('p_spellblade_sheen')) {
    request.sourceKey = 'i_sheen';
    request.amount = baseAd;
    request.rawFormula = adText && `咒刃 100%×${adText} = ${formatNum(baseAd)}`;
  } else return;
  // The window is closed and the cooldown started before the damage is dealt, so whatever that
  // damage sets off finds the spellblade already spent.
  attacker.spellbladeReadyUntil = 0;
  attacker.spellbladeCooldown = SPELLBLADE_COOLDOWN_SEC;
  dealProc(ctx, request);
}

/**
 * Up to three separate hits, each with its own check, because the one before may have killed the
 * target.
 */
function addMagicDamage({ attacker, target, ctx, passives }: Hit): void {
  const { level } = attacker;
  if (passives.has('p_wits') && canTakeOnHitDamage(target)) {
    // Grows evenly from 15 at level 1 to 80 at level 18. At level 10 it is 15 + 585 / 17, about
    // 49.4.
    const amount = 15 + (65 * Math.max(0, level - 1)) / 17;
    dealProc(ctx, {
      source: attacker,
      target,
      amount,
      damageType: 'magical',
      sourceKey: 'i_wits',
      rawFormula:
        ctx.onDamageTrace && `破法灵刃 Lv.${level} 附伤 15 + 65×(${level}-1)/17 = ${formatNum(amount)}`,
    });
  }
  if (passives.has('p_stinger_fang') && canTakeOnHitDamage(target)) {
    const { ap } = attacker.stats;
    const amount = 15 + 0.15 * ap;
    dealProc(ctx, {
      source: attacker,
      target,
      amount,
      damageType: 'magical',
      sourceKey: 'i_stinger_fang',
      rawFormula: ctx.onDamageTrace && `灵蜂刃附伤 15 + 15%×AP(${formatNum(ap)}) = ${formatNum(amount)}`,
    });
  }
  // This damage comes from a buff on the attacker, so it needs no item of its own and ends with
  // the buff.
  if (canTakeOnHitDamage(target) && hasLiveBuff(attacker, 'i_censer_buff', ctx.timeSec)) {
    dealProc(ctx, {
      source: attacker,
      target,
      amount: 20,
      damageType: 'magical',
      sourceKey: 'i_censer_buff',
      rawFormula: ctx.onDamageTrace && '灵香炉庇佑附伤 = 20',
    });
  }
}

const GALE_PER_STACK: StatModifiers = { as: 0.04, msPct: 0.015 };

/**
 * Looks at neither the target nor its health, so a killing hit adds a stack too.
 */
function gainSpeedOnHit({ attacker, ctx, passives }: Hit): void {
  if (!passives.has('p_gale_fan')) return;
  applyBuff(attacker, {
    key: 'i_gale_fan_ms',
    sourceId: attacker.id,
    now: ctx.timeSec,
    duration: 3,
    addStacks: 1,
    maxStacks: 4,
    modifiers: GALE_PER_STACK,
    ghosted: true,
  });
}

const CLEAVE_RADIUS = 350;

/** Hits units around the target's position, even if the attack killed the target. */
function cleaveAroundTarget({ attacker, target, rangeType, ctx, passives }: Hit): void {
  // With both passives there is still one splash, which then carries the key `i_hydra` and heals.
  const heals = passives.has('p_cleave_hydra');
  if ((!heals && !passives.has('p_cleave')) || isStructureLike(target)) return;
  const { ad, ls } = attacker.stats;
  const percent = rangeType === 'melee' ? 40 : 20;
  // In melee, 200 attack damage splashes for 80, at range for 40. The target itself is left out.
  const amount = (ad * percent) / 100;
  const rawFormula = ctx.onDamageTrace && `顺劈溅射 ${percent}%×AD(${formatNum(ad)}) = ${formatNum(amount)}`;
  const sourceKey = heals ? 'i_hydra' : 'i_tiamat';
  for (const unit of ctx.units) {
    if (unit === target || !isStrikable(attacker, unit) || !isBodyWithin(unit, target, CLEAVE_RADIUS))
      continue;
    const { postMitigationDamage } = dealProc(ctx, {
      source: attacker,
      target: unit,
      amount,
      damageType: 'physical',
      sourceKey,
      rawFormula,
      isAoE: true,
    });
    // Heals from the damage that got through the defences. If 50 of the 80 remain and life steal
    // is 0.1, the attacker regains 5.
    if (heals && ls > 0 && postMitigationDamage > 0) {
      applyHeal(attacker, attacker, postMitigationDamage * ls, ctx.timeSec, { isVamp: true });
    }
  }
}

const FULL_CHARGE = 100;
const CHARGE_PER_HIT = 12;

/**
 * Every hit on something other than a structure adds charge, even if it killed the target.
 * Standing still, the ninth hit releases the lightning, as 9 × 12 exceeds 100.
 */
function gatherThunder({ attacker, target, ctx, passives }: Hit): void {
  if (!passives.has('p_energize_shiv') || isStructureLike(target)) return;
  // Charge above 100 is lost: 95 + 12 counts as 100 and leaves nothing for the next round.
  attacker.energizeStacks = Math.min(FULL_CHARGE, attacker.energizeStacks + CHARGE_PER_HIT);
  if (attacker.energizeStacks < FULL_CHARGE) return;
  // Emptied before any damage is dealt, so effects of that damage find no full charge.
  attacker.energizeStacks = 0;
  const amount = 90 + 5 * attacker.level;
  const rawFormula = ctx.onDamageTrace && `紫雷充能 90 + 5×Lv.${attacker.level} = ${formatNum(amount)}`;
  // All neighbours are chosen before the first damage, so a death on the way doesn't shift the
  // lightning to others.
  const others = findNearestEnemies(ctx.units, attacker, target, { radius: 450, count: 4 });
  for (const unit of [target, ...others]) {
    dealProc(ctx, {
      source: attacker,
      target: unit,
      amount,
      damageType: 'magical',
      sourceKey: 'i_shiv',
      rawFormula,
      isAoE: true,
    });
  }
}

/** Bolts of a ranged attack carry on-hit damage, but cause no further bolts. */
function splitIntoBolts({ attacker, target, rangeType, ctx, passives }: Hit): void {
  if (!passives.has('p_hurricane') || rangeType !== 'ranged') return;
  if (target.kind === 'ward' || target.kind === 'flag') return;
  // The search is centred on the original target and returns a finished list. Bolts can therefore
  // kill units without disturbing the loop.
  for (const unit of findNearestEnemies(ctx.units, attacker, target, { radius: 375, count: 2 })) {
    applyDamage(ctx, {
      source: attacker,
      target: unit,
      amount: 0.55 * attacker.stats.ad,
      damageType: 'physical',
      sourceKey: 'i_hurricane',
      isAutoAttack: true,
      isProc: true,
      appliesLifeSteal: true,
      canCrit: true,
    });
    // A neighbour killed by the bolt itself gets no on-hit effects. The flag stops the next level
    // from splitting again.
    if (unit.alive) applyItemOnHitPassives(attacker, unit, rangeType, ctx, { isHurricaneBolt: true });
  }
}

/** The support item kills a weak minion outright and shares its gold with the nearest ally. */
function executeForAlly({ attacker, target, rangeType, ctx }: Hit): void {
  // Runs as the last step, so the earlier effects of the same hit can bring the minion below the
  // threshold.
  if (!target.alive || target.kind !== 'minion' || target.team === attacker.team) return;
  // Health must lie strictly below the threshold. With a maximum of 1000, that is under 500 in
  // melee and under 300 at range.
  if (target.hp >= target.stats.maxHp * (rangeType === 'melee' ? 0.5 : 0.3)) return;
  const item = findSupportItem(attacker);
  if (!item || getSupportCharges(attacker) <= 0) return;
  const ally = findNearestAlly(ctx.units, attacker);
  // Everything that can prevent the execution is checked before the charge is spent, so a support
  // without an ally in reach loses nothing.
  if (!ally) return;
  spendSupportCharge(attacker);
  const { killed } = dealProc(ctx, {
    source: attacker,
    target,
    amount: target.hp + 999,
    damageType: 'true',
    sourceKey: 'i_sup_execute',
    ignoresShield: true,
    ignoresReduction: true,
  });
  // The charge stays spent if the minion survived, but nobody is paid.
  if (!killed) return;
  const gold = target.minionData?.goldReward ?? 20;
  grantGold(ally, gold, 'minion_lasthit', ctx.events, ctx.tick, ctx.timeSec, ctx.goldMult);
  // The quest advances by the plain reward, while `goldMult` is handed to the ally's payment
  // alone. A finished item has no quest left to advance.
  if (item.itemId === 'i_sup1') advanceSupportQuest(attacker, item, gold);
}
