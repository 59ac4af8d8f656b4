/*
 * Applies item effects that follow from damage, once from the side of the dealer and once from
 * that of the hero who was hit. Bonus damage goes out through dealProc, and requests marked as
 * procs skip most of the effects here, which keeps bonus damage from setting off more of itself.
 * Since bonus damage can kill, life is checked again between steps. Pauses between triggers are
 * kept on the dealing hero.
 */
import { formatNum } from '#core/catalogs/number-format';
import { applyCc } from '#core/combat/crowd-control-effects';
import { applyHeal } from '#core/combat/heals-and-shields';
import { grantGold } from '#core/combat/rewards';
import { hasLiveBuff } from '#core/combat/unit-loadout';
import { applyBuff } from '#core/content/buffs/apply-buff';
import { findNearestAlly, findNearestEnemies } from '#core/content/items/nearby-units';
import {
  advanceSupportQuest,
  findSupportItem,
  getSupportCharges,
  SUPPORT_QUEST_END_GOLD,
  spendSupportCharge,
} from '#core/content/items/support-quest';
import { resolveActiveUniquePassives } from '#core/content/items/unique-passives';
import { dealProc } from '#core/content/proc-damage';
import type { DamageRequest } from '#core/model/damage';
import type { Unit } from '#core/model/unit';
import { isStructure, isStructureLike } from '#core/model/unit-kinds';
import type { StatModifiers } from '#core/model/unit-stats';
import type { DamageCtx } from '#core/model/world-contexts';

/**
 * Item effects after a hero has dealt damage. Runs before the target's death is processed: a killed target
 * is already marked as dead.
 */
export function applyItemDamageDealtPassives(request: DamageRequest, ctx: DamageCtx): void {
  const { source, target } = request;
  // A hit that has already killed its target triggers none of these effects.
  if (source?.kind !== 'hero' || !target.alive) return;
  const passives = resolveActiveUniquePassives(source);
  if (!request.isProc) {
    if (request.isAbility && target.kind === 'monster' && passives.has('p_jg')) {
      // A tenth of the requested amount, but at least 8: a hit of 50 heals 8, a hit of 200 heals
      // 20.
      applyHeal(source, source, Math.max(8, 0.1 * request.amount), ctx.timeSec);
    }
    payTribute(source, target, ctx);
    // The tribute deals damage of its own and may have killed the target. The same goes for the
    // elixir below.
    if (!target.alive) return;
    strikeWithSorcery(source, request, ctx);
    if (!target.alive) return;
    if (request.isAbility && !isStructureLike(target)) applyAbilityPassives(source, target, passives, ctx);
  }
  // Stands outside the proc check, so bonus damage from items also reduces healing and shreds
  // armour.
  if (target.kind === 'hero' && target.alive) woundHero(source, request, passives, ctx);
}

/** Item effects after a hero has taken damage. */
export function applyItemDamageTakenPassives(request: DamageRequest, ctx: DamageCtx): void {
  const { source, target } = request;
  if (!source?.alive || target.kind !== 'hero') return;
  const passives = resolveActiveUniquePassives(target);
  const now = ctx.timeSec;
  if (passives.has('p_doran_shield') && source.kind === 'hero' && source.team !== target.team) {
    applyBuff(target, {
      key: 'i_doran_shield_regen',
      sourceId: target.id,
      now,
      duration: 8,
      hot: { interval: 1, nextTickAt: now + 1, healPerTick: 5 },
    });
  }
  // From here on only basic attacks count, while the regeneration above answers any damage from an
  // enemy hero.
  if (!request.isAutoAttack) return;
  if (passives.has('p_thorn')) reflectDamage(target, source, ctx);
  // The reflected damage just before may have killed the attacker.
  if (passives.has('p_cold_steel') && source.alive) {
    applyCc(
      source,
      { type: 'cripple', duration: 1.5, magnitude: 0.15, sourceId: target.id, key: 'i_cold_steel_cripple' },
      now,
    );
  }
}

const TRIBUTE_PAUSE_SEC = 1;
const TRIBUTE_DAMAGE = 15;
const TRIBUTE_GOLD = { melee: 22, ranged: 20 };

/** The support item gives gold for hitting enemy heroes and turrets near an ally. */
function payTribute(source: Unit, target: Unit, ctx: DamageCtx): void {
  if ((target.kind !== 'hero' && target.kind !== 'turret') || target.team === source.team) return;
  // The fallback lies far in the past, so a hero's first hit is never held back.
  if (ctx.timeSec < (source.customState._supTributeIcd ?? -999)) return;
  const item = findSupportItem(source);
  // All conditions are settled before the charge is spent, so a hit with no ally nearby costs
  // nothing.
  if (!item || getSupportCharges(source) <= 0 || !findNearestAlly(ctx.units, source)) return;
  spendSupportCharge(source);
  source.customState._supTributeIcd = ctx.timeSec + TRIBUTE_PAUSE_SEC;
  // Never pays beyond the end of the quest: with 10 gold to go, a melee hero gets 10 instead of
  // 22.
  const gold = Math.min(TRIBUTE_GOLD[source.stats.rangeType], SUPPORT_QUEST_END_GOLD - (item.questGold ?? 0));
  if (gold > 0) {
    grantGold(source, gold, 'support_tribute', ctx.events, ctx.tick, ctx.timeSec, ctx.goldMult);
    // The quest advances by the amount before the gold multiplier, which is passed to the payout
    // only.
    advanceSupportQuest(source, item, gold);
  }
  // Turrets yield gold but take no bonus damage.
  if (target.kind === 'hero') {
    dealProc(ctx, {
      source,
      target,
      amount: TRIBUTE_DAMAGE,
      damageType: 'magical',
      sourceKey: 'i_sup_tribute',
    });
  }
}

const SORCERY_DAMAGE = 25;
const SORCERY_PAUSE_SEC = 5;

/** The elixir adds damage to every hit on structures, and to hits on each hero with a cooldown. */
function strikeWithSorcery(source: Unit, request: DamageRequest, ctx: DamageCtx): void {
  const { target } = request;
  const now = ctx.timeSec;
  if (target.kind !== 'hero' && !isSorceryStructureHit(request)) return;
  if (!hasLiveBuff(source, 'elixir_sorc', now)) return;
  if (target.kind === 'hero') {
    // Keeps one ready time per hero struck. After hitting one hero at 10 s, that hero is exempt
    // until 15 s, while another can be struck at once.
    source.customState._elSorcIcd ??= new Map();
    const readyAt = source.customState._elSorcIcd;
    if (now < (readyAt.get(target.id) ?? -999)) return;
    readyAt.set(target.id, now + SORCERY_PAUSE_SEC);
  }
  dealProc(ctx, {
    source,
    target,
    amount: SORCERY_DAMAGE,
    damageType: 'true',
    sourceKey: 'c_el_sorc',
  });
}

/**
 * Basic attacks on a structure always qualify, other damage only if it is expressly allowed to
 * hurt structures.
 */
function isSorceryStructureHit({ target, isAutoAttack, canDamageStructures }: DamageRequest): boolean {
  return isStructure(target) && (isAutoAttack === true || canDamageStructures === true);
}

function applyAbilityPassives(
  source: Unit,
  target: Unit,
  passives: ReadonlySet<string>,
  ctx: DamageCtx,
): void {
  const now = ctx.timeSec;
  if (passives.has('p_frostwand')) {
    applyCc(
      target,
      { type: 'slow', duration: 1, magnitude: 0.3, sourceId: source.id, key: 'i_frostwand_slow' },
      now,
    );
  }
  if (passives.has('p_torment')) {
    const share = 0.02 * target.stats.maxHp;
    // Each tick takes 2% of maximum health, at least 4, and at most 40 from monsters. A hero with
    // 3000 health loses 60 per tick, a monster with 5000 loses 40 instead of 100, and both figures
    // are before mitigation.
    const damagePerTick = Math.max(4, target.kind === 'monster' ? Math.min(40, share) : share);
    applyBuff(target, {
      key: 'i_torment_burn',
      sourceId: source.id,
      now,
      duration: 3,
      dot: { interval: 1, nextTickAt: now + 1, damagePerTick, damageType: 'magical', remainingTicks: 3 },
    });
  }
  if (passives.has('p_luden') && source.ludenCooldown <= 0) echoSpell(source, target, ctx);
}

const ECHO_COOLDOWN_SEC = 10;

function echoSpell(source: Unit, target: Unit, ctx: DamageCtx): void {
  // Set before any damage goes out, so hits that follow from the echo already find it on cooldown.
  // A reduction of 0.2 gives 8 s.
  source.ludenCooldown = ECHO_COOLDOWN_SEC * (1 - source.stats.cdr);
  const { ap } = source.stats;
  const amount = 75 + 0.05 * ap;
  // The text is built only while damage is being traced, which spares the formatting otherwise.
  const rawFormula = ctx.onDamageTrace && `回声灵杖 75 + 5%×AP(${formatNum(ap)}) = ${formatNum(amount)}`;
  const others = findNearestEnemies(ctx.units, source, target, { radius: 450, count: 3 });
  // The original target and up to three enemies near it each take the full amount, with no
  // falloff.
  for (const unit of [target, ...others]) {
    dealProc(ctx, {
      source,
      target: unit,
      amount,
      damageType: 'magical',
      sourceKey: 'i_luden',
      rawFormula,
      isAoE: true,
    });
  }
}

const SHRED_PER_STACK: StatModifiers = { armorShredPct: 0.05 };
const FUROR: StatModifiers = { msPct: 0.12 };

/** Reduces the target's healing after damage of any kind, not only from abilities. */
function woundHero(
  source: Unit,
  { target, damageType }: DamageRequest,
  passives: ReadonlySet<string>,
  ctx: DamageCtx,
): void {
  const now = ctx.timeSec;
  if (damageType === 'physical' && passives.has('p_bc')) {
    applyBuff(target, {
      key: 'i_bc_shred',
      sourceId: source.id,
      now,
      duration: 6,
      addStacks: 1,
      maxStacks: 6,
      modifiers: SHRED_PER_STACK,
    });
  }
  // Each passive answers only to its own damage type, so true damage sets off neither.
  const stopsHealing =
    (damageType === 'physical' && passives.has('p_gw_phys')) ||
    (damageType === 'magical' && passives.has('p_gw_magic'));
  if (stopsHealing) applyWounds(source, target, now);
  if (passives.has('p_ench_furor')) {
    applyBuff(source, { key: 'i_ench_furor_ms', sourceId: source.id, now, duration: 2, modifiers: FUROR });
  }
}

/**
 * Returns a base of 20 plus a tenth of the bonus armour: 100 bonus armour gives 30. Any attacker
 * takes the damage, but only a hero who survives it also has its healing reduced.
 */
function reflectDamage(holder: Unit, attacker: Unit, ctx: DamageCtx): void {
  const { bonusArmor } = holder.stats;
  const amount = 20 + 0.1 * bonusArmor;
  dealProc(ctx, {
    source: holder,
    target: attacker,
    amount,
    damageType: 'magical',
    sourceKey: 'i_thorn',
    rawFormula:
      ctx.onDamageTrace && `反甲荆棘 20 + 10%×额外护甲(${formatNum(bonusArmor)}) = ${formatNum(amount)}`,
  });
  if (attacker.alive && attacker.kind === 'hero') applyWounds(holder, attacker, ctx.timeSec);
}

const WOUNDS_SHARE = 0.4;

/**
 * Shared by dealt hits and reflected damage, so both put the same buff key on the target.
 */
function applyWounds(source: Unit, target: Unit, now: number): void {
  applyBuff(target, {
    key: 'i_gw_debuff',
    sourceId: source.id,
    now,
    duration: 3,
    grievousWounds: WOUNDS_SHARE,
  });
}
