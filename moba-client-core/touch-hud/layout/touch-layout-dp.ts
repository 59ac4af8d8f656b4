/**
 * The action pad in dp, as it stands on the reference phone. Offsets are from the attack button's centre: x toward the
 * middle of the screen, y down.
 */
export const TOUCH_LAYOUT_DP = {
  refHeightDp: 390,
  /** A narrower screen shrinks everything. */
  refMinWidthDp: 640,
  baseAtkFromRightDp: 96,
  baseAtkFromBottomDp: 112,
  atkMinYDp: 148,
  atkMaxFromBottomDp: 44,
  atkRadiusDp: 38,
  subRadiusDp: 18,
  lasthitOffsetDp: [60, 34],
  /** This one's x points toward the edge. */
  towerOffsetDp: [38, -54],
  /** The ellipse of the skills. */
  arcRxDp: 132,
  arcRyDp: 110,
  anglesRightDeg: [196, 160, 124, 88],
  anglesLeftDeg: [-16, 20, 56, 92],
  skillRadiusDp: 25.5,
  ultRadiusDp: 27,
  levelupRadiusDp: 12.5,
  utilRadiusDp: 17,
  utilOffsetYDp: 44,
  utilMaxFromBottomDp: 44,
  utilOffsetsDp: { spell_5: 186, spell_4: 222, ward: 258, recall: 294, potion: 330, bag_ward: 366 },
  activeItemRadiusDp: 17,
  activeItemOffsetXDp: 204,
  activeItemStepXDp: 44,
  activeItemOffsetYFromUtilDp: -52,
  cancelOffsetXDp: 86,
  cancelOffsetYDp: -164,
  cancelRadiusDp: 22,
  avatarLockSlotsDp: [
    [194, -52],
    [186, -88],
    [172, -123],
    [152, -156],
    [128, -186],
  ],
} as const;

/** No thumb is asked to hit anything smaller. */
export const MIN_TOUCH_HIT_RADIUS_DP = 22;
