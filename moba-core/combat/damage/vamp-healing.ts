/*
 * Turns damage that has been dealt into health for the unit that dealt it. Four rate functions
 * read the request, the source's stats, its item and its buffs, and give 0 where their kind of
 * healing does not apply. Life steal is restored first, and its excess may become a shield; the
 * second heal then works on the health left by the first. Both heals go through `applyHeal` with
 * one shared options object, and the amounts it returns are written into the optional records.
 */
import { applyHeal, getOverhealShieldCap } from '#core/combat/heals-and-shields';
import { hasLiveBuff, holdsItem } from '#core/combat/unit-loadout';
import type { DamageRequest, HealOptions } from '#core/model/damage';
import type { VampHeal } from '#core/model/damage-trace';
import type { Unit } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import type { DamageCtx } from '#core/model/world-contexts';

/** Share of the normal healing that area damage, damage over time and pet damage give. */
const SPREAD_COEFF = 0.33;
export const MINION_OMNIVAMP_COEFF = 0.5;
const ELIXIR_OF_WRATH_RATE = 0.15;
export const JUNGLE_ITEM_LIFE_STEAL = 0.06;

/**
 * Heals the attacker by the damage after mitigation, even where shields absorbed it. Life steal is one
 * heal, all other kinds together a second one. `heals` receives a description of each kind.
 */
export function healAttacker(
  ctx: DamageCtx,
  request: DamageRequest,
  damage: number,
  heals: VampHeal[] | null,
): void {
  const { source, target } = request;
  // Written as `!(damage > 0)` so that NaN ends here as well as zero and negative damage.
  if (source === null || !source.alive || !(damage > 0) || isStructure(target)) return;

  const lifeSteal = lifeStealRate(request, source);
  if (lifeSteal > 0) {
    const restored = healByVamp(ctx, source, damage * lifeSteal, getOverhealShieldCap(source));
    heals?.push(vampHeal('lifesteal', source, damage, lifeSteal, 1, restored));
  }

  const isSpread = request.isAoE === true || request.isDoT === true;
  const spellVamp = spellVampRate(request, source);
  const spellCoeff = isSpread ? SPREAD_COEFF : 1;
  const omnivamp = omnivampRate(request, source);
  // The coefficients do not multiply: area damage to a minion takes 0.33, not 0.33 × 0.5.
  const omniCoeff =
    isSpread || request.isPet ? SPREAD_COEFF : target.kind === 'minion' ? MINION_OMNIVAMP_COEFF : 1;
  const elixir = elixirRate(ctx, request, source);
  const pool = damage * spellVamp * spellCoeff + damage * omnivamp * omniCoeff + damage * elixir;
  if (!(pool > 0)) return;
  const restored = healByVamp(ctx, source, pool, 0);
  if (heals === null) return;
  // The pool is healed in one go, so what was really restored is split in proportion. With 100
  // damage, 10% spell vamp and 5% omnivamp at full coefficients the pool is 15; if 7.5 is
  // restored, `share` is 0.5 and the records get 5 and 2.5.
  const share = restored / pool;
  const pooled = [
    vampHeal('spellvamp', source, damage, spellVamp, spellCoeff, share * damage * spellVamp * spellCoeff),
    vampHeal('omnivamp', source, damage, omnivamp, omniCoeff, share * damage * omnivamp * omniCoeff),
    vampHeal('elixir_wrath', source, damage, elixir, 1, share * damage * elixir),
  ];
  heals.push(...pooled.filter((heal) => heal.rate > 0));
}

function lifeStealRate(request: DamageRequest, source: Unit): number {
  const applies =
    (request.isAutoAttack || request.appliesLifeSteal) &&
    request.damageType === 'physical' &&
    !request.isAoE &&
    !request.isPet;
  if (!applies) return 0;
  const isJungling = request.target.kind === 'monster' && holdsItem(source, 'i_jg');
  return source.stats.ls + (isJungling ? JUNGLE_ITEM_LIFE_STEAL : 0);
}

function spellVampRate(request: DamageRequest, source: Unit): number {
  // An explicit `appliesSpellVamp: false` wins over `isAbility`, which counts only when the field
  // is left out.
  const applies = (request.appliesSpellVamp ?? request.isAbility === true) && !request.isPet;
  return applies ? Math.max(0, source.stats.sv) : 0;
}

function omnivampRate(request: DamageRequest, source: Unit): number {
  const { kind } = request.target;
  const applies =
    !request.isProc &&
    !request.isSummonerSpell &&
    (kind === 'hero' || kind === 'monster' || kind === 'minion');
  return applies ? Math.max(0, source.stats.omnivamp) : 0;
}

function elixirRate(ctx: DamageCtx, request: DamageRequest, source: Unit): number {
  const applies = request.damageType === 'physical' && request.target.kind === 'hero';
  return applies && hasLiveBuff(source, 'elixir_wrath', ctx.timeSec) ? ELIXIR_OF_WRATH_RATE : 0;
}

function healByVamp(ctx: DamageCtx, source: Unit, amount: number, overhealShieldCap: number): number {
  // These fields must be set anew for each heal: a shield cap left from life steal would let the
  // pooled heal grow a shield too.
  VAMP_OPTIONS.allowOverhealShieldCap = overhealShieldCap;
  VAMP_OPTIONS.events = ctx.events;
  VAMP_OPTIONS.tick = ctx.tick;
  return applyHeal(source, source, amount, ctx.timeSec, VAMP_OPTIONS);
}

/** Shared options, refilled for every heal; `applyHeal` does not keep them. */
const VAMP_OPTIONS: HealOptions = { isVamp: true };

function vampHeal(
  kind: VampHeal['kind'],
  source: Unit,
  damage: number,
  rate: number,
  coeff: number,
  actualRestored: number,
): VampHeal {
  // `rawHeal` is the amount before heal bonuses and grievous wounds, so the reduction is recorded
  // beside it.
  const { grievousWounds } = source.stats;
  return { kind, rate, coeff, rawHeal: damage * rate * coeff, actualRestored, grievousWounds };
}
