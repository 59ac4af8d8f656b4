import { LANE_CONFIG } from '#core/lanes/lane-config';
import { ECONOMY_CONFIG } from '#core/model/economy-config';
import type { TurretTier } from '#core/model/map-layout';
import type { UnitBaseStats } from '#core/model/unit-stats';
import { NO_GROWTH_OR_MANA } from '#core/model/unit-stats';
import { STRUCTURE_VISION_RADIUS } from '#core/vision/vision-config';

export interface TurretTierStats {
  hp: number;
  ad: number;
  attackInterval: number;
  armor: number;
  mr: number;
  /** Speed of the shots. */
  projSpeed: number;
  /** Share of the target's armor that the shots ignore. */
  armorPenPct: number;
  /** 0 means no regeneration. */
  regenPerSec: number;
  /** Paid to every hero of the team that destroys it. */
  teamGold: number;
  /**
   * For the last hit, shared with nearby heroes. Turrets of the second tier use amounts per lane instead.
   */
  killerGold: number;
}

const { tiers, range, attackCooldown, heroRamp, armorDecay, plateArmor } = LANE_CONFIG.turrets;
const { nexusTowers } = LANE_CONFIG;
const { teamGold, destroyerBonus } = ECONOMY_CONFIG.turret;
const TURRET_RADIUS = 145;
const SHOT_SPEED = 1200;
const SHOT_PENETRATION = 0.3;

export const TURRET_TIER_STATS: Readonly<Record<TurretTier, TurretTierStats>> = {
  T1: laneTier(1),
  T2: laneTier(2),
  T3: laneTier(3),
  nexus: {
    ...laneTier(3),
    hp: nexusTowers.hp,
    ad: nexusTowers.ad,
    armor: nexusTowers.armor,
    mr: nexusTowers.armor,
    regenPerSec: nexusTowers.regenPerSec,
    killerGold: destroyerBonus[4],
  },
};

function laneTier(tier: 1 | 2 | 3): TurretTierStats {
  const { hp, ad, armorEarly } = tiers[tier];
  return {
    hp,
    ad,
    attackInterval: attackCooldown,
    armor: armorEarly,
    mr: armorEarly,
    projSpeed: SHOT_SPEED,
    armorPenPct: SHOT_PENETRATION,
    regenPerSec: 0,
    teamGold,
    killerGold: destroyerBonus[tier],
  };
}

export function buildTurretBaseStats(tier: TurretTier, hpMult = 1): UnitBaseStats {
  const { hp, ad, attackInterval, armor, mr, projSpeed, armorPenPct } = TURRET_TIER_STATS[tier];
  return {
    ...IMMOBILE,
    hp: Math.round(hp * hpMult),
    ad,
    as: 1 / attackInterval,
    armor,
    mr,
    range,
    rangeType: 'ranged',
    projectileSpeed: projSpeed,
    attackWindupPct: 0.1,
    armorPenPct,
    collisionRadius: TURRET_RADIUS,
    terrainRadius: TURRET_RADIUS,
    visionRadius: STRUCTURE_VISION_RADIUS,
  };
}

/** Stats that structures do not have. */
export const IMMOBILE = { ...NO_GROWTH_OR_MANA, ms: 0 };

/** Damage factor against heroes after `step` consecutive shots. */
export function turretHeatMultiplier(step: number): number {
  return 1 + Math.min(heroRamp.maxBonus, heroRamp.perHit * step);
}

export interface TurretDefenses {
  armor: number;
  mr: number;
  ad: number;
  fortified: boolean;
}

/** Extra resistances during the laning phase, and how long they take to fade afterwards. */
const LANING_RESISTANCE = plateArmor;
const LANING_FADE_SEC = 540;

/**
 * Writes a turret's stats at a given match time to `out`. Its damage grows every minute. Its early armor,
 * which minions alone can hardly overcome, fades when fortification ends; inner turrets become tougher late
 * in the match.
 */
export function computeTurretDefenses(
  base: { baseArmor: number; baseMr: number; baseAd: number; tier: TurretTier },
  timeSec: number,
  fortifySec: number,
  out: TurretDefenses,
): void {
  const { adPerMin, adMax, hardening } = GROWTH[base.tier];
  const lateShare = Math.min(1, Math.max(0, (timeSec - armorDecay.startSec) / armorDecay.durationSec));
  const faded = Math.min(1, Math.max(0, (timeSec - fortifySec) / LANING_FADE_SEC));
  const bonus = hardening * lateShare + (fortifySec > 0 ? LANING_RESISTANCE * (1 - faded) : 0);
  out.armor = base.baseArmor + bonus;
  out.mr = base.baseMr + bonus;
  out.ad = Math.max(base.baseAd, Math.min(adMax, base.baseAd + (adPerMin * timeSec) / 60));
  out.fortified = timeSec < fortifySec;
}

interface TurretGrowth {
  adPerMin: number;
  adMax: number;
  hardening: number;
}

const GROWTH: Readonly<Record<TurretTier, TurretGrowth>> = {
  T1: laneGrowth(1),
  T2: laneGrowth(2),
  T3: laneGrowth(3),
  nexus: { adPerMin: nexusTowers.adPerMin, adMax: nexusTowers.adMax, hardening: 0 },
};

function laneGrowth(tier: 1 | 2 | 3): TurretGrowth {
  const { adPerMin, adMax, armorEarly, armorLate } = tiers[tier];
  return { adPerMin, adMax, hardening: armorLate - armorEarly };
}
