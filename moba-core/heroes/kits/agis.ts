/*
 * Adds what the hero's data record cannot express: a shield at low health, a second shield for an
 * ally after W, and an allied target for R. The amounts still come from the record.
 */
import { AGIS } from '#core/heroes/data/heroes/agis';
import { aimedAtAlly, followedBy, type HeroKit } from '#core/heroes/kits/hero-kit';
import { startRecharge } from '#core/heroes/kits/kit-buffs';
import { creditAllySupport, giveShield, healthShareOf, valueAtRank } from '#core/heroes/kits/kit-effects';
import { findAllyNear } from '#core/heroes/kits/kit-targets';
import type { SkillCommitContext } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const { passive, skills } = AGIS;

/** A support that pulls enemies in and protects allies. */
export const AGIS_KIT: HeroKit = {
  roles: ['辅助', '坦克'],
  passive: { onTakeDamage: dischargeCapacitor },
  skills: {
    W: followedBy(shieldWeakestAlly),
    // The radius of the skill also serves as its cast range and as the range of its indicator.
    R: () => aimedAtAlly(skills.R.radius),
  },
};

/** The passive: at low health the hero gets a shield. */
function dischargeCapacitor(world: World, agis: Unit): void {
  const { healthShare, shield, maxHpRatio, duration, rechargeSec } = passive.numbers;
  if (!agis.alive || healthShareOf(agis) > healthShare) return;
  // Comes after the health check, so that hits at high health do not start the recharge.
  if (!startRecharge(world, agis, 'agis_cap_cd', rechargeSec)) return;
  giveShield(world, agis, { key: passive.id, amount: shield + maxHpRatio * agis.stats.maxHp, duration });
}

function shieldWeakestAlly({ world, caster, rank }: SkillCommitContext): void {
  const { allyRange, allyShields, allyMaxHpRatio, allyApRatio, allyShieldSec } = skills.W.numbers;
  // Allies are compared by their share of health, not by points: 400 of 2000 is weaker than 300 of
  // 600.
  const ally = findAllyNear(world, caster, { range: allyRange, rate: healthShareOf });
  if (!ally) return;
  const { maxHp, ap } = caster.stats;
  // The caster's stats count, not the ally's: at rank 1, with 650 health and no ability power,
  // this is 90 + 65 = 155.
  const amount = valueAtRank(allyShields, rank) + allyMaxHpRatio * maxHp + allyApRatio * ap;
  giveShield(world, caster, { key: 'agis_w_ally', amount, duration: allyShieldSec }, ally);
  creditAllySupport(caster, ally, world.timeSec);
}
