/*
 * Works out what a turret's shot does, from the heat at firing to the damage and slow on impact.
 * Firing computes the damage, which also updates the heat in the turret's data, then freezes the
 * result in a record that the homing missile carries to its hit callback. Heroes take the turret's
 * attack damage times a heat factor, while minions of a listed type lose a fixed share of their
 * maximum health. Heat lasts until its window has passed without another shot at a hero. The
 * minion damage and mitigation helpers only calculate and change no state.
 */
import { formatNum } from '#core/catalogs/number-format';
import { applyCc } from '#core/combat/crowd-control-effects';
import { applyDamage } from '#core/combat/damage/apply-damage';
import { computeEffectiveResistance, resistanceMultiplier } from '#core/combat/damage/resistance';
import type { SkillPrimitives } from '#core/combat/skill-primitives';
import { hasLiveBuff } from '#core/combat/unit-loadout';
import { TURRET_TIER_STATS, turretHeatMultiplier } from '#core/lanes/structures/turret-stats';
import type { MinionType } from '#core/model/minions';
import type { TelemetrySink } from '#core/model/systems';
import type { TurretData, Unit } from '#core/model/unit';
import type { DamageCtx, PrimCtx } from '#core/model/world-contexts';

/** Turrets deal more damage with every consecutive shot at a hero ("heat"). Also what their shots do. */

export const HEAT_WINDOW_SEC = 3;
/**
 * Caps the stored heat level only; consecutiveHeroHits goes on counting, and the damage factor has
 * its own cap in turretHeatMultiplier.
 */
const MAX_HEAT = 3;
/** When the turret changes to another hero, at most this much heat is kept. */
const MOST_CARRIED_HEAT = 2;

const SHOT = { radius: 28, maxDist: 3000 };
/**
 * The level already includes the shot being fired, so from cold the second shot at a hero is the
 * first to slow.
 */
const SLOW_FROM_HEAT = 2;
const HEAT_SLOW = { magnitude: 0.12, duration: 0.55, key: 'turret_thunder_pressure' };

/**
 * Damage of a shot to each minion type as a share of its maximum health, normally and with the baron's
 * buff.
 */
const MINION_SHARES: ReadonlyMap<MinionType, { share: number; empowered: number }> = new Map([
  ['melee', { share: 0.45, empowered: 0.25 }],
  ['vanguard', { share: 0.3, empowered: 0.3 }],
  ['ranged', { share: 0.7, empowered: 0.65 }],
  ['mage', { share: 0.7, empowered: 0.65 }],
  ['healer', { share: 0.65, empowered: 0.65 }],
  ['cannon', { share: 0.14, empowered: 0.7 }],
  ['warlord', { share: 0.14, empowered: 0.7 }],
  ['super', { share: 0.05, empowered: 0.7 }],
  ['super_ranged', { share: 0.08, empowered: 0.7 }],
]);

/** Raw damage of the shot being fired. Also increases the heat, so call it once per shot. */
export function computeTurretShotDamage(
  turret: Unit,
  target: Unit,
  timeSec: number,
  telemetry?: TelemetrySink,
): number {
  const data = turret.turretData;
  const { ad } = turret.stats;
  if (!data) return ad;
  // Must come before heatUp, which would otherwise carry expired heat over to the next hero.
  coolDown(data, timeSec);
  if (target.kind === 'hero') return ad * heatUp(data, target, timeSec, telemetry);

  // A shot at a minion ends the run on a hero but leaves heatLevel and heatDecayAt alone. A hero
  // shot within the window therefore still starts from the carried heat.
  data.consecutiveHeroId = null;
  data.consecutiveHeroHits = 0;
  const minion = target.minionData;
  if (!minion) return ad;
  const isEmpowered = minion.baronEmpowered || hasLiveBuff(target, 'baron_minion_aura', timeSec);
  return shareOfMinion(target, minion.minionType, isEmpowered) ?? ad;
}

/** Resets the heat after it has expired. */
export function coolDown(data: TurretData, timeSec: number): void {
  if (data.heatDecayAt === undefined || timeSec < data.heatDecayAt) return;
  data.heatLevel = 0;
  data.consecutiveHeroId = null;
  data.consecutiveHeroHits = 0;
}

function heatUp(data: TurretData, hero: Unit, timeSec: number, telemetry: TelemetrySink | undefined): number {
  const isSame = data.consecutiveHeroId === hero.id;
  // From cold, three shots at one hero use steps 0, 1 and 2 and leave the heat at 3. If the turret
  // then changes to another hero, the step is min(2, 3) = 2, so the new hero takes the factor for
  // step 2 at once and the hit count continues at 3.
  const step = isSame ? data.consecutiveHeroHits : Math.min(MOST_CARRIED_HEAT, data.heatLevel ?? 0);
  data.consecutiveHeroId = hero.id;
  data.consecutiveHeroHits = step + 1;
  data.heatLevel = Math.min(MAX_HEAT, step + 1);
  data.heatDecayAt = timeSec + HEAT_WINDOW_SEC;
  telemetry?.maxEnv('turretMaxRampHit', step + 1);
  return turretHeatMultiplier(step);
}

/** Damage of one shot to the minion. */
export function computeTurretDamageToMinion(turret: Unit, minion: Unit): number {
  const data = minion.minionData;
  const share = data && shareOfMinion(minion, data.minionType, data.baronEmpowered);
  // The share is undefined without minion data or for a type that has no row; only then do attack
  // damage and armor count.
  return share ?? Math.max(0, turret.stats.ad * turretMitigationFactor(turret, minion));
}

function shareOfMinion(minion: Unit, type: MinionType, isEmpowered: boolean): number | undefined {
  const row = MINION_SHARES.get(type);
  // The empowered value is a factor on the normal share, not a share of its own. A melee minion
  // with 400 maximum health takes 400 × 0.45 = 180, or 180 × 0.25 = 45 when empowered.
  return row && minion.stats.maxHp * row.share * (isEmpowered ? row.empowered : 1);
}

/** The share of a turret's raw damage that reaches the target. */
export function turretMitigationFactor(turret: Unit, target: Unit): number {
  const own = target.stats;
  const { armorPenPct, armorPenFlat, outgoingDamageMult } = turret.stats;
  const armor = computeEffectiveResistance(
    own.armor,
    own.armorShredFlat,
    own.armorShredPct,
    armorPenPct,
    armorPenFlat,
  );
  // A negative amplification is ignored rather than lowering the damage.
  const amplified = own.damageAmpPct > 0 ? 1 + own.damageAmpPct : 1;
  return resistanceMultiplier(armor) * (1 - own.damageReductionPct) * outgoingDamageMult * amplified;
}

/** Fires at the target. The damage is fixed now and dealt even if the turret is destroyed meanwhile. */
export function fireTurretShot(
  turret: Unit,
  data: TurretData,
  target: Unit,
  primitives: SkillPrimitives,
  primCtx: PrimCtx,
  damageCtx: DamageCtx,
  telemetry: TelemetrySink | undefined,
): void {
  const now = damageCtx.timeSec;
  // Has to run before the record below is built, because it raises the heat level stored there. It
  // reads turret.turretData, so data must be that same object.
  const damage = computeTurretShotDamage(turret, target, now, telemetry);
  const shot: TurretShot = {
    turret,
    damage,
    ad: turret.stats.ad,
    heat: data.heatLevel ?? 0,
    isAtMinion: target.kind === 'minion',
  };
  data.lastAttackTime = now;
  primitives.spawnMissile(primCtx, {
    ownerId: turret.id,
    team: turret.team,
    key: 'turret_shot',
    kind: 'homing',
    x: turret.x,
    y: turret.y,
    targetId: target.id,
    speed: TURRET_TIER_STATS[data.tier].projSpeed,
    maxDist: SHOT.maxDist,
    radius: SHOT.radius,
    blockable: false,
    isTurretShot: true,
    onHit: (unit) => landTurretShot(shot, unit, damageCtx),
  });
}

/**
 * Values fixed at firing, since the turret's attack damage and heat can change while the missile
 * flies. Only the turret itself is a live reference.
 */
interface TurretShot {
  turret: Unit;
  damage: number;
  ad: number;
  heat: number;
  isAtMinion: boolean;
}

function landTurretShot(shot: TurretShot, target: Unit, damageCtx: DamageCtx): void {
  const { turret, damage, heat, isAtMinion } = shot;
  // Damage to a minion is already a final share of its health, so it is dealt as true damage that
  // ignores reductions; armor would otherwise shrink the share.
  applyDamage(damageCtx, {
    source: turret,
    target,
    amount: damage,
    damageType: isAtMinion ? 'true' : 'physical',
    ignoresReduction: isAtMinion,
    canCrit: false,
    sourceKey: 'turret_shot',
    rawFormula: damageCtx.onDamageTrace ? describeShot(shot) : undefined,
  });
  // Checked after the damage, so a hero killed by this shot is not slowed.
  if (target.kind !== 'hero' || !target.alive || heat < SLOW_FROM_HEAT) return;
  const { id: sourceId, team: sourceTeam } = turret;
  applyCc(target, { type: 'slow', ...HEAT_SLOW, sourceId, sourceTeam }, damageCtx.timeSec);
}

function describeShot({ damage, ad, heat, isAtMinion }: TurretShot): string {
  const total = formatNum(damage, 1);
  if (isAtMinion) return `防御塔对小兵固定比例真伤 = ${total}`;
  // The number in brackets is the heat level, not the factor that the attack damage was multiplied
  // by.
  return `防御塔AD ${formatNum(ad, 1)} × 连击升温(${heat}层) = ${total}`;
}
