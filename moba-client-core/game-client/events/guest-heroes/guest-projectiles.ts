/** Slots of the skills that fire a projectile, by hero id. */
export const GUEST_PROJECTILE_SLOTS: readonly (readonly [heroId: string, slots: readonly number[]])[] = [
  ['sushuang', [1, 2, 3]],
  ['lingfeng', [3]],
  ['sujiuli', [0, 1, 2]],
  ['yunyao', [0, 1, 2, 3]],
  ['shenqiu', [0, 2, 3]],
  ['chiling', [1, 2, 3]],
  ['hongxiao', [0]],
  ['xuangang', [0]],
  ['xihuang', [2]],
  ['feilian', [0]],
  ['qingluan', [1]],
  ['xuanzhu', [0]],
];

/** The first cast of this hero's ultimate targets the hero itself. Only the second one fires a missile. */
export const TWO_STAGE_CAST = { heroId: 'lingfeng', selfReach: 120 };
