/** How much stronger the bots of the doom mode are. */
export interface DoomScaling {
  /** Factor on maximum health, attack damage and ability power. */
  statMult: number;
  /** Increase of that factor per minute, as a share of it. */
  growthPerMin: number;
  /** Added to the cooldown reduction of their heroes. */
  cdrBonus: number;
  goldXpMult: number;
}

const SCALING: ReadonlyMap<number, DoomScaling> = new Map([
  [3, { statMult: 1.45, growthPerMin: 0.025, cdrBonus: 0.3, goldXpMult: 1.55 }],
  [9, { statMult: 1.7, growthPerMin: 0.025, cdrBonus: 0.4, goldXpMult: 1.8 }],
]);
const FIRST_LEVEL: DoomScaling = { statMult: 1.25, growthPerMin: 0.025, cdrBonus: 0.2, goldXpMult: 1.35 };

/** Levels 1, 3 and 9 exist; any other number gives level 1. The returned record is shared. */
export function getDoomScaling(level = 1): Readonly<DoomScaling> {
  return SCALING.get(level) ?? FIRST_LEVEL;
}
