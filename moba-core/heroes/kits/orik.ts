/*
 * Adds a lasting resistance bonus at spawn, a mark that bursts after enough hits on an enemy hero,
 * and a shield for an ally when W is cast. The mark builds up on the target under one key, while
 * the shield is worked out afresh at each cast from rank and bonus health.
 */
import { ORIK } from '#core/heroes/data/heroes/orik';
import { followedBy, type HeroKit } from '#core/heroes/kits/hero-kit';
import { countTowards, giveBuff } from '#core/heroes/kits/kit-buffs';
import {
  applyKitCc,
  creditAllySupport,
  dealBonusDamage,
  giveShield,
  valueAtRank,
} from '#core/heroes/kits/kit-effects';
import { findAllyNear, isValidEnemyHeroTarget } from '#core/heroes/kits/kit-targets';
import { dist } from '#core/kernel/geometry';
import type { SkillCommitContext } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const { passive, skills } = ORIK;

/** A tank that leaps to allies and marks the enemies he hits. */
export const ORIK_KIT: HeroKit = {
  roles: ['坦克', '辅助'],
  passive: { onSpawn: warmArmor, onHit: brand },
  skills: { W: followedBy(shieldNearestAlly) },
};

function warmArmor(world: World, orik: Unit): void {
  const { resistBonus } = passive.numbers;
  // Given at spawn and not renewed here, so it must neither run out nor be lost on death: hence
  // the infinite duration and persistThroughDeath.
  giveBuff(world, orik, {
    key: 'orik_hearth_res',
    duration: Number.POSITIVE_INFINITY,
    persistThroughDeath: true,
    modifiers: { armorPct: resistBonus, mrPct: resistBonus },
  });
}

/** The mark belongs to the target, so several heroes of this kind share its stacks. */
function brand(world: World, orik: Unit, target: Unit): void {
  if (!isValidEnemyHeroTarget(orik, target)) return;
  const { brandHits, brandSec, brandDamage, brandMaxHpRatio, brandStunSec } = passive.numbers;
  const count = { key: 'orik_brand', goal: brandHits, duration: brandSec };
  // With a goal of 3, the first two hits end here and the third goes on to the damage and the
  // stun.
  if (!countTowards(world, orik, count, target)) return;
  // Scales with his own maximum health, not with the target's.
  const amount = brandDamage + brandMaxHpRatio * orik.stats.maxHp;
  dealBonusDamage(world, orik, target, { key: passive.id, amount, damageType: 'magical' });
  applyKitCc(world, orik, target, { type: 'stun', duration: brandStunSec, key: 'orik_brand_stun' });
}

/** Chosen by the distance from where the leap starts, not from where it ends. */
function shieldNearestAlly({ world, caster, rank }: SkillCommitContext): void {
  const { allyRange, allyShields, allyBonusHpRatio, allyShieldSec } = skills.W.numbers;
  const rate = (ally: Unit) => dist(caster.x, caster.y, ally.x, ally.y);
  const ally = findAllyNear(world, caster, { range: allyRange, rate });
  // With no ally in range there is neither a shield nor support credit.
  if (!ally) return;
  // Health above the base value: a maximum of 3000 and a base of 2200 give 800. The lower limit of
  // 0 keeps a maximum below the base from shrinking the shield.
  const bonusHp = Math.max(0, caster.stats.maxHp - caster.stats.baseHp);
  const amount = valueAtRank(allyShields, rank) + allyBonusHpRatio * bonusHp;
  giveShield(world, caster, { key: 'orik_w_ally', amount, duration: allyShieldSec }, ally);
  creditAllySupport(caster, ally, world.timeSec);
}
