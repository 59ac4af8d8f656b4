/*
 * Gives a hero its steady gains from the camp buffs and from the dragons and soul of its team.
 * stepHeroUpkeep tests each source and calls one helper for it. The amounts are per call and are
 * not scaled by elapsed time, so calling it more often heals more. Four helpers compare a
 * timestamp on the hero with OUT_OF_COMBAT_SEC, but each uses a different notion of combat, so the
 * checks are not interchangeable.
 */
import { addShield, applyHeal, restoreMana } from '#core/combat/heals-and-shields';
import { hasLiveBuff } from '#core/combat/unit-loadout';
import type { JungleManager } from '#core/jungle/jungle-manager';
import { OUT_OF_COMBAT_SEC } from '#core/model/balance-rules';
import type { PlayTeam } from '#core/model/basics';
import type { Unit } from '#core/model/unit';
import type { DamageCtx } from '#core/model/world-contexts';

const BLUE = { manaShare: 0.01, energy: 5 };
/** Share of maximum health that the red buff restores every 5 s. */
const RED_HEALTH_PER_5S = { early: 0.01, fromLevel6: 0.03, fromLevel11: 0.07 };
/**
 * With 2000 maximum health the shield is 240, and a remainder of 237.6 or more still counts as
 * full.
 */
const MOUNTAIN = { key: 'soul_mountain', share: 0.12, fullFrom: 0.99 };
const OCEAN = { mostStacks: 4, health: 0.005, soulHealth: 0.02, mana: 0.003, underFire: 0.5 };

/** Effects of jungle buffs, dragons and souls on a living hero, applied once a second. */
export function stepHeroUpkeep(
  jungle: JungleManager,
  hero: Unit,
  team: PlayTeam,
  now: number,
  damageCtx: DamageCtx,
): void {
  if (hasLiveBuff(hero, 'buff_blue', now)) refillResource(hero);
  if (hasLiveBuff(hero, 'buff_red', now)) healOutOfCombat(hero, now);
  const counts = jungle.teamDragonCounts[team];
  const soul = jungle.teamDragonSoul[team];
  if (counts.cloud > 0) noteOutOfCombat(hero, now);
  if (soul === 'mountain') regrowShield(hero, now, damageCtx);
  if (counts.ocean > 0 || soul === 'ocean') drinkOcean(hero, counts.ocean, soul === 'ocean', now);
}

function refillResource(hero: Unit): void {
  const { maxMp } = hero.stats;
  restoreMana(hero, BLUE.manaShare * maxMp);
  // The flat energy comes on top of the share above, and the cap keeps it from passing the
  // maximum.
  if (hero.resourceType === 'energy' && hero.mp < maxMp) hero.mp = Math.min(maxMp, hero.mp + BLUE.energy);
}

/** Only combat with heroes pauses the healing, not fighting monsters and minions. */
function healOutOfCombat(hero: Unit, now: number): void {
  const { maxHp } = hero.stats;
  const lastFightAt = Math.max(hero.lastHeroDamageTakenAt, hero.lastHeroDamageDealtAt);
  if (hero.hp >= maxHp || now - lastFightAt < OUT_OF_COMBAT_SEC) return;
  const { early, fromLevel6, fromLevel11 } = RED_HEALTH_PER_5S;
  // At level 11 with 2000 maximum health this gives 2000 * 0.07 / 5 = 28 per call.
  const share = hero.level >= 11 ? fromLevel11 : hero.level >= 6 ? fromLevel6 : early;
  applyHeal(hero, hero, (maxHp * share) / 5, now);
}

/** Cloud dragons give extra stats out of combat, so a change marks the stats dirty. */
function noteOutOfCombat(hero: Unit, now: number): void {
  const state = hero.customState;
  const isOut = now - hero.lastCombatAt >= OUT_OF_COMBAT_SEC;
  // A value that was not stored yet equals neither true nor false, so the first call marks the
  // stats dirty too.
  if (state._cloudOoc === isOut) return;
  state._cloudOoc = isOut;
  hero.dirtyStats = true;
}

function regrowShield(hero: Unit, now: number, damageCtx: DamageCtx): void {
  // Damage from any source delays the shield, unlike the red buff, which looks at hero combat.
  if (now - hero.lastDamagedAt < OUT_OF_COMBAT_SEC) return;
  const { key, share, fullFrom } = MOUNTAIN;
  const amount = share * hero.stats.maxHp;
  for (let i = 0; i < hero.shields.length; i++) {
    const shield = hero.shields[i]!;
    if (shield.key === key && shield.amount >= fullFrom * amount) return;
  }
  addShield(hero, hero, 'universal', amount, Number.POSITIVE_INFINITY, now, key, damageCtx);
}

/**
 * Restores a share of what is missing, so the effect fades near full. Four stacks and the soul
 * give 4 * 0.005 + 0.02 = 0.04, which is 20 of 500 missing health, or 10 soon after damage from a
 * hero. The soul adds nothing to the mana.
 */
function drinkOcean(hero: Unit, dragons: number, hasSoul: boolean, now: number): void {
  const stacks = Math.min(OCEAN.mostStacks, dragons);
  const strength = now - hero.lastHeroDamageTakenAt < OUT_OF_COMBAT_SEC ? OCEAN.underFire : 1;
  const { maxHp, maxMp } = hero.stats;
  const share = OCEAN.health * stacks + (hasSoul ? OCEAN.soulHealth : 0);
  applyHeal(hero, hero, (maxHp - hero.hp) * share * strength, now);
  restoreMana(hero, (maxMp - hero.mp) * OCEAN.mana * stacks * strength);
}
