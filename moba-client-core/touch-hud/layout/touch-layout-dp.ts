/**
 * Positions and sizes of the fighting buttons on the reference phone, in dp. Offsets are measured from the
 * centre of the attack button: x toward the middle of the screen, y down.
 */
export const TOUCH_LAYOUT_DP = {
  refHeightDp: 390,
  /** On narrower screens everything is scaled down. */
  refMinWidthDp: 640,
  baseAtkFromRightDp: 96,
  baseAtkFromBottomDp: 112,
  atkMinYDp: 148,
  atkMaxFromBottomDp: 44,
  atkRadiusDp: 38,
  subRadiusDp: 18,
  lasthitOffsetDp: [60, 34],
  /** Unlike the others, its x points toward the edge of the screen. */
  towerOffsetDp: [38, -54],
  /** The skills lie on an ellipse with these radii. */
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
  /** Beyond what a thumb needs to aim a skill, and clear of the portraits. */
  cancelOffsetXDp: 172,
  cancelOffsetYDp: -206,
  cancelRadiusDp: 22,
  avatarLockSlotsDp: [
    [194, -52],
    [186, -88],
    [172, -123],
    [152, -156],
    [128, -186],
  ],
} as const;

/** Smaller touch areas would be hard to hit with a thumb. */
export const MIN_TOUCH_HIT_RADIUS_DP = 22;
