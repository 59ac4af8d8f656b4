/**
 * Who is drawn over whom among the scenery's transparent layers, which write no depth: the higher, the later. Between
 * them lie the ground (1), the river (2), the marks under units (14) and the effects of battle (27 to 45).
 */
export const DRAW_ORDER = {
  cloudSea: -3,
  halo: 1,
  /** Solid, but behind everything: painted last, it costs only the pixels that nothing else covers. */
  skyDome: 2,
  waterfall: 2,
  fallMist: 3,
  clouds: 4,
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
