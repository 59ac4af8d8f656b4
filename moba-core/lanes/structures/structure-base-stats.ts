/*
 * Builds the base stats of inhibitors and nexuses, which share one unarmed template and differ in
 * health, armor and size.
 */
import { LANE_CONFIG } from '#core/lanes/lane-config';
import { IMMOBILE } from '#core/lanes/structures/turret-stats';
import type { UnitBaseStats } from '#core/model/unit-stats';
import { STRUCTURE_VISION_RADIUS } from '#core/vision/vision-config';

const INHIBITOR_RADIUS = 160;
const NEXUS_RADIUS = 240;

export function buildInhibitorBaseStats(): UnitBaseStats {
  const { hp, armor } = LANE_CONFIG.inhibitor;
  return unarmed(hp, armor, INHIBITOR_RADIUS);
}

export function buildNexusBaseStats(): UnitBaseStats {
  const { hp, armor } = LANE_CONFIG.nexus;
  // The nexus takes this value in every mode, since the function is not told which one is played.
  return unarmed(hp['5v5'], armor, NEXUS_RADIUS);
}

/** A structure without attacks. */
function unarmed(hp: number, armor: number, radius: number): UnitBaseStats {
  // The spread comes first so that the fields below override it. Magic resistance equals armor.
  return {
    ...IMMOBILE,
    hp,
    ad: 0,
    as: 0,
    armor,
    mr: armor,
    range: 0,
    projectileSpeed: 0,
    attackWindupPct: 0,
    collisionRadius: radius,
    terrainRadius: radius,
    visionRadius: STRUCTURE_VISION_RADIUS,
  };
}
