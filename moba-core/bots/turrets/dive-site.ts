import type { BotWorld } from '#core/bots/agent/bot-world';
import type { TacticalMap } from '#core/bots/awareness/team/tactical-map';
import { healthRatio } from '#core/bots/awareness/unit-ratios';
import type { BotDifficultyProfile } from '#core/bots/difficulty/difficulty-profile';
import { dist } from '#core/kernel/geometry';
import { turretAttackRange, turretReach } from '#core/lanes/structures/turret-reach';
import { estimateTurretThreat, type TurretThreatEstimate } from '#core/lanes/structures/turret-threat';
import type { Unit } from '#core/model/unit';
import type { World } from '#core/model/world-api';

/** A fight in or near the range of an enemy turret, from one bot's point of view. */
export interface DiveSite {
  readonly world: BotWorld;
  readonly hero: Unit;
  readonly target: Unit;
  readonly allies: readonly Unit[];
  readonly profile: BotDifficultyProfile;
  readonly tactical: TacticalMap;
  readonly turret: Unit;
  readonly threat: TurretThreatEstimate;
  /** Distance to the turret's centre. */
  readonly heroDistance: number;
  readonly heroReach: number;
  /** Whether minions or a pioneer distract the turret. */
  readonly hasCover: boolean;
  /** Whether it is shooting at the hero. */
  readonly isShotAt: boolean;
  /** Whether it would soon shoot at the hero. */
  readonly isExposed: boolean;
  /** Share of the turret's damage left after the hero's armor. */
  readonly armorFactor: number;
}

/** Turrets found dangerous to the hero in the last check. */
export const threateningTurrets: Unit[] = [];

const INSIDE_MARGIN = 30;
const FIT_FOR_THIN_COVER = 0.65;

/** Undefined if no enemy turret is involved. */
export function surveyDiveSite(
  world: BotWorld,
  hero: Unit,
  target: Unit,
  allies: readonly Unit[],
  profile: BotDifficultyProfile,
  tactical: TacticalMap,
): DiveSite | undefined {
  const turret = chooseTurret(world, hero, target);
  if (!turret) return undefined;
  const threat = estimateTurretThreat(turret, world.units, hero.team, world.timeSec, world.getUnit);
  const { alliedMinionsInRange, alliedMinionTankShots } = threat;
  const hasPioneer = alliedMinionsInRange === 0 && hasPioneerCover(world, hero, turret);
  const hasCover = alliedMinionsInRange > 0 || hasPioneer;
  const isThin = alliedMinionsInRange === 1 && alliedMinionTankShots <= 1 && hero.stats.rangeType === 'melee';
  const heroDistance = dist(hero.x, hero.y, turret.x, turret.y);
  const heroReach = turretReach(turret, hero.radius);
  const isInside = heroDistance <= heroReach + INSIDE_MARGIN;
  return {
    world,
    hero,
    target,
    allies,
    profile,
    tactical,
    turret,
    threat,
    heroDistance,
    heroReach,
    hasCover,
    isShotAt: turret.turretData?.currentTargetId === hero.id,
    isExposed: isInside && (!hasCover || (isThin && healthRatio(hero) < FIT_FOR_THIN_COVER)),
    armorFactor: turretDamageFactor(turret, hero),
  };
}

const THREAT_MARGIN = 140;
const HERO_MARGIN = 45;
/** A target this far outside the turret's range is not protected by it. */
export const TARGET_MARGIN = 55;

/**
 * The turret attacking the hero, otherwise the nearest one with either hero in range. Also lists the
 * dangerous ones.
 */
function chooseTurret({ allStructures }: World, hero: Unit, target: Unit): Unit | undefined {
  threateningTurrets.length = 0;
  let chosen: Unit | undefined;
  let chosenDistance = Number.POSITIVE_INFINITY;
  let isChosenShooting = false;
  for (let i = 0; i < allStructures.length; i++) {
    const turret = allStructures[i]!;
    if (!turret.alive || !turret.turretData || turret.team === hero.team) continue;
    const distance = dist(hero.x, hero.y, turret.x, turret.y);
    const beyond = distance - turretReach(turret, hero.radius);
    const isShooting = turret.turretData.currentTargetId === hero.id;
    if (isShooting || beyond <= THREAT_MARGIN) threateningTurrets.push(turret);
    const targetReach = turretReach(turret, target.radius) + TARGET_MARGIN;
    const isInvolved =
      isShooting || beyond <= HERO_MARGIN || dist(target.x, target.y, turret.x, turret.y) <= targetReach;
    if (!isInvolved || (isChosenShooting && !isShooting)) continue;
    if (isShooting === isChosenShooting && distance >= chosenDistance) continue;
    chosen = turret;
    chosenDistance = distance;
    isChosenShooting = isShooting;
  }
  return chosen;
}

const PIONEER_MARGIN = 45;

function hasPioneerCover({ spatialHash, ai }: BotWorld, { team }: Unit, turret: Unit): boolean {
  const around = ai.spatialScratch;
  const count = spatialHash.queryRadius(
    turret.x,
    turret.y,
    turretAttackRange(turret) + PIONEER_MARGIN,
    around,
  );
  for (let i = 0; i < count; i++) {
    const { alive, team: side, summonData } = around[i]!;
    if (alive && side === team && summonData?.siegePioneer) return true;
  }
  return false;
}

export function turretDamageFactor({ stats }: Unit, hero: Unit): number {
  return 100 / (100 + Math.max(0, hero.stats.armor * (1 - stats.armorPenPct)));
}
