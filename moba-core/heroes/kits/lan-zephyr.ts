/*
 * Adds two effects to the hero's data record: a shield when a hero damages him, and a tornado on
 * the Q cast that completes a count. Both read their numbers from the record, and the module keeps
 * no state of its own; the shield's pause and the cast count go through the shared buff helpers
 * under string keys. A cast passes through the count first and reaches the missile code only when
 * the goal is met.
 */
import { LAN_ZEPHYR } from '#core/heroes/data/heroes/lan-zephyr';
import { followedBy, type HeroKit } from '#core/heroes/kits/hero-kit';
import { countTowards, startRecharge } from '#core/heroes/kits/kit-buffs';
import { applyKitCc, giveShield, valueAtRank } from '#core/heroes/kits/kit-effects';
import { isValidSkillTarget } from '#core/heroes/kits/kit-targets';
import { cos, sin } from '#core/kernel/deterministic-math';
import type { SkillCommitContext } from '#core/model/hero-definition';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

const { passive, skills } = LAN_ZEPHYR;

/** A swordsman without mana. A wind shield blocks damage for him, and every third cast is empowered. */
export const LAN_ZEPHYR_KIT: HeroKit = {
  roles: ['战士', '刺客'],
  passive: { onTakeDamage: raiseWindGuard },
  // His wall of wind shields only himself, so players are told of no range.
  skills: { Q: followedBy(gatherStorm), W: () => ({ castRange: 0 }) },
};

function raiseWindGuard(world: World, lan: Unit, source: Unit): void {
  const { shield, shieldPerLevel, duration, rechargeSec } = passive.numbers;
  if (!lan.alive || source.kind !== 'hero') return;
  // Asked last, after the checks for life and for a hero as source, because a successful call
  // starts the pause: damage from anything but a hero must not use it up.
  if (!startRecharge(world, lan, 'lan_flow_cd', rechargeSec)) return;
  // Level 1 gives the plain shield, and level 11 adds ten times shieldPerLevel.
  const amount = shield + shieldPerLevel * (lan.level - 1);
  giveShield(world, lan, { key: passive.id, amount, duration });
}

/** Counts casts, whether or not they hit. */
function gatherStorm(ctx: SkillCommitContext): void {
  const { stormCasts, stormSec } = skills.Q.numbers;
  const count = { key: 'lan_storm_stack', goal: stormCasts, duration: stormSec };
  if (countTowards(ctx.world, ctx.caster, count)) launchTornado(ctx);
}

function launchTornado({ world, caster, rank, angle }: SkillCommitContext): void {
  const { numbers } = skills.Q;
  // Worked out once at launch, so all units the piercing missile meets are dealt the same amount,
  // even if his attack damage changes during the flight.
  const amount = valueAtRank(numbers.tornadoDamages, rank) + numbers.tornadoAdRatio * caster.stats.ad;
  world.primitives.spawnMissile(world.getPrimCtx(), {
    ownerId: caster.id,
    team: caster.team,
    key: 'lan_q_tornado',
    kind: 'line',
    x: caster.x,
    y: caster.y,
    dirX: cos(angle),
    dirY: sin(angle),
    speed: numbers.tornadoSpeed,
    maxDist: numbers.tornadoRange,
    radius: numbers.tornadoRadius,
    pierce: true,
    blockable: true,
    targetFilter: 'enemy',
    onHit: (unit) => {
      if (!isValidSkillTarget(caster, unit)) return;
      world.dealDamage({
        source: caster,
        target: unit,
        amount,
        damageType: 'physical',
        isAbility: true,
        isAoE: true,
        sourceKey: `${skills.Q.id}_tornado`,
      });
      // The damage may have killed the unit, and a dead one is not to be knocked up.
      if (!unit.alive) return;
      applyKitCc(world, caster, unit, {
        type: 'airborne',
        duration: numbers.tornadoKnockupSec,
        key: 'lan_q_ku',
      });
    },
  });
}
