/**
 * The drawing order of the scenery: higher values are drawn later. Transparent layers write no depth, so they
 * cover those before them. The same scale contains the ground (1), the river (2), the shadows (14) and rings
 * (31) of units, and the battle's effects (12 to 45).
 */
export const DRAW_ORDER = {
  cloudSea: -3,
  /** Opaque things that can hide a hero, and then the figures of those they hide. Units follow at 0. */
  tall: -2,
  hiddenHeroes: -1,
  halo: 1,
  /**
   * Opaque and behind everything else: the rock of the islands, most of it below the ground, and then the sky.
   * They are drawn after other opaque objects, so that only uncovered pixels are computed.
   */
  islandRock: 2,
  skyDome: 3,
  waterfall: 2,
  firelight: 2,
  springWater: 2,
  fishShadows: 2,
  fish: 3,
  fallMist: 3,
  clouds: 4,
  springMist: 4,
  smoke: 5,
  flames: 6,
  steam: 6,
  firehalos: 7,
  embers: 8,
  petals: 17,
  guideRibbon: 20,
  guideRing: 20,
  barrierSeal: 21,
  barrierVeil: 22,
  guidePillar: 22,
  guideMotes: 23,
  guideSparkles: 24,
  barrierMotes: 24,
  barrierSparkles: 25,
  introMist: 26,
  splashRipple: 26,
  splashCrown: 27,
  meteorTrail: 28,
  splashDroplets: 29,
  splashPillar: 30,
  meteorHead: 30,
  meteorSparks: 31,
  meteorFlare: 31,
} as const;
