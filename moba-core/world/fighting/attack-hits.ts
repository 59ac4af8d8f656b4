/*
 * Carries a basic attack from its commitment to its last side effect. The callbacks resolve a
 * melee attack at once and turn a ranged one into a homing missile that resolves on contact; both
 * end in `resolveAutoAttackHit`. There the damage comes first, and on-hit effects, the mage
 * minion's spell and the splash follow unless the attack missed. `performBasicAttack` enters at
 * the same point without windup or missile, while `triggerOnHitProcs` runs item and rune effects
 * without any attack damage.
 */
import { formatNum } from '#core/catalogs/number-format';
import { createAttackInstance } from '#core/combat/auto-attacks';
import { applyDamage } from '#core/combat/damage/apply-damage';
import { applyItemOnHitPassives } from '#core/content/items/on-hit-passives';
import { applyRuneOnHitProcs } from '#core/content/runes/rune-triggers';
import { distSq } from '#core/kernel/geometry';
import { mageSpellDamage } from '#core/lanes/minion-damage-estimate';
import type { AttackInstance, AutoAttackCallbacks } from '#core/model/auto-attacks';
import type { Unit } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import type { RangeType } from '#core/model/unit-stats';
import type { DamageCtx } from '#core/model/world-contexts';
import { revealBushAttacker } from '#core/vision/temporary-sight';
import { buildDamageCtx, buildPrimCtx } from '#core/world/combat-contexts';
import { alertMinionsOfAttack } from '#core/world/fighting/hero-harm';
import type { MatchWorld } from '#core/world/match-world';

const ATTACK_MISSILE = { speed: 1600, maxDist: 3000, radius: 15 };
const MAGE_SPELL_ANIM_SEC = 0.45;

/** Created once per world and shared by all units. */
export function getAutoAttackCallbacks(world: MatchWorld): AutoAttackCallbacks {
  // The closures read `world` when they are called, so the stored object never holds an outdated
  // time.
  world.cachedAutoAttackCb ??= {
    getUnit: world.getUnit,
    isTargetVisible: world.isKnownTarget,
    onBushAttackCommit: (attacker) => revealBushAttacker(attacker, world.timeSec),
    onAttackWindupStart: (attacker, target) => alertMinionsOfAttack(world, attacker, target),
    // The windup has already alerted the minions once. This second alert is needed because a miss
    // deals no damage through which they could hear of the attack.
    onBlindMiss: (attacker, target) => {
      alertMinionsOfAttack(world, attacker, target);
      // For a blinded attacker, the damage rules turn this into a miss.
      applyDamage(buildDamageCtx(world), {
        source: attacker,
        target,
        amount: attacker.stats.ad,
        damageType: 'physical',
        isAutoAttack: true,
      });
    },
    onMeleeCommit: (attacker, target, attack) =>
      resolveAutoAttackHit(world, attacker, target, attack, buildDamageCtx(world)),
    onRangedCommit: (attacker, target, attack) => {
      alertMinionsOfAttack(world, attacker, target);
      launchAttackMissile(world, attacker, target, attack);
    },
  };
  return world.cachedAutoAttackCb;
}

function launchAttackMissile(world: MatchWorld, attacker: Unit, target: Unit, attack: AttackInstance): void {
  // Units without a positive projectile speed fall back to 1600.
  const speed = attacker.stats.projectileSpeed;
  // Base damage and crit are carried in `attack`, fixed before launch, so changes to the
  // attacker's stats during the flight don't alter them.
  world.primitives.spawnMissile(buildPrimCtx(world), {
    ownerId: attacker.id,
    team: attacker.team,
    key: 'aa_proj',
    kind: 'homing',
    x: attacker.x,
    y: attacker.y,
    targetId: target.id,
    speed: speed > 0 ? speed : ATTACK_MISSILE.speed,
    maxDist: ATTACK_MISSILE.maxDist,
    radius: ATTACK_MISSILE.radius,
    blockable: !attack.nonBlockable,
    attackInstance: attack,
    // Blindness was checked when the missile was launched.
    onHit: (unit) => resolveAutoAttackHit(world, attacker, unit, attack, buildDamageCtx(world), true),
  });
}

/** Processes an attack that lands: its damage, then all effects triggered by it. */
export function resolveAutoAttackHit(
  world: MatchWorld,
  attacker: Unit,
  target: Unit,
  attack: AttackInstance,
  damageCtx: DamageCtx,
  skipBlindCheck = false,
): void {
  // The target may have died while the missile was in flight; then nothing happens, not even a
  // splash. The attacker is deliberately not checked, so a missile outlives its shooter.
  if (!target.alive) return;
  const result = applyDamage(damageCtx, {
    source: attacker,
    target,
    amount: attack.baseDamage,
    damageType: attack.damageType,
    isAutoAttack: true,
    isCritOverride: attack.isCrit,
    skipBlindCheck,
    appliesLifeSteal: attack.appliesLifeSteal,
    rawFormula: world.isCombatDebugActive() ? describeAttack(attacker, target, attack) : undefined,
  });
  // A miss ends here, without on-hit effects, mage spell or splash.
  if (result.missed) return;

  // From here on the target may already be dead from the damage above. Each effect has to cope
  // with that itself: the mage spell stops, the splash goes on.
  applyItemOnHitPassives(attacker, target, attack.attackerRangeType, damageCtx);
  applyRuneOnHitProcs(attacker, target, attack.attackerRangeType, damageCtx);
  attacker.heroDef?.passive?.onHit?.(world, attacker, target, attack);
  if (attacker.minionData?.minionType === 'mage') castMageSpell(world, attacker, target, damageCtx);
  if (attack.splashRadius && (attack.splashMagicDamage ?? 0) > 0) {
    splash(world, attacker, target, attack, damageCtx);
  }
}

/** A basic attack that lands immediately, without windup, projectile or cooldown. */
export function performBasicAttack(
  world: MatchWorld,
  attacker: Unit,
  target: Unit,
  forcedCrit?: boolean,
): void {
  if (!attacker.alive || !target.alive) return;
  const attack = createAttackInstance(attacker, target);
  // Without `forcedCrit` the result of `createAttackInstance` stands; `false` rules a crit out.
  // Structures don't crit even when `true` is passed.
  if (forcedCrit !== undefined) attack.isCrit = forcedCrit && !isStructure(target);
  resolveAutoAttackHit(world, attacker, target, attack, buildDamageCtx(world));
}

/** Applies on-hit effects of items and runes for a hit that was not a basic attack. */
export function triggerOnHitProcs(
  world: MatchWorld,
  attacker: Unit,
  target: Unit,
  attackerRangeType: RangeType,
): void {
  // The caller's own damage may have killed the target before this call.
  if (!target.alive) return;
  applyItemOnHitPassives(attacker, target, attackerRangeType, buildDamageCtx(world));
  applyRuneOnHitProcs(attacker, target, attackerRangeType, buildDamageCtx(world));
}

/**
 * Text for the combat debug view only. The total is the attack's real base damage, not a sum made
 * here: base AD 60 and AP 100 print the parts 60 and 60, followed by whatever `baseDamage` holds.
 */
function describeAttack(attacker: Unit, target: Unit, attack: AttackInstance): string {
  const total = formatNum(attack.baseDamage, 1);
  if (attack.damageType !== 'magical' || !isStructure(target)) return `普攻基础伤害 = 攻击力 AD ${total}`;
  const { baseAd, ap } = attacker.stats;
  return `对建筑法强转化 = 基础AD ${formatNum(baseAd, 1)} + 60%×AP ${formatNum(0.6 * ap, 1)} = ${total}`;
}

/** Mage minions add spell damage to each attack, except against structures, wards and flags. */
function castMageSpell(world: MatchWorld, minion: Unit, target: Unit, damageCtx: DamageCtx): void {
  const data = minion.minionData;
  // The attack that triggers the spell may have killed the target; then neither animation nor
  // damage follows.
  if (!data || !target.alive || isStructure(target) || isMarker(target)) return;
  data.castAnimUntil = world.timeSec + MAGE_SPELL_ANIM_SEC;
  // `isProc` marks this as a reaction to the attack, so that it doesn't start further reactions of
  // its own.
  applyDamage(damageCtx, {
    source: minion,
    target,
    amount: mageSpellDamage(data),
    damageType: 'magical',
    isAbility: true,
    isProc: true,
    canCrit: false,
    sourceKey: 'minion_mage_spell',
  });
}

/** Damages units around the target, even if the attack itself killed it. */
function splash(
  world: MatchWorld,
  attacker: Unit,
  target: Unit,
  attack: AttackInstance,
  damageCtx: DamageCtx,
): void {
  const { x, y } = target;
  const { units } = world;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    // The main target is left out because the attack has already hit it. Neutral units are hit,
    // since only the attacker's own team is spared.
    if (!unit.alive || unit === target || unit.team === attacker.team) continue;
    if (isStructure(unit) || isMarker(unit)) continue;
    // Measured to the edge of the unit: with a splash radius of 200 and a unit radius of 30, a
    // centre up to 230 away is hit. Comparing squares (52900) avoids a root.
    const reach = attack.splashRadius! + unit.radius;
    if (distSq(x, y, unit.x, unit.y) > reach * reach) continue;
    applyDamage(damageCtx, {
      source: attacker,
      target: unit,
      amount: attack.splashMagicDamage!,
      damageType: 'magical',
      isAoE: true,
      isProc: true,
      canCrit: false,
    });
  }
}

function isMarker(unit: Unit): boolean {
  return unit.kind === 'ward' || unit.kind === 'flag';
}
