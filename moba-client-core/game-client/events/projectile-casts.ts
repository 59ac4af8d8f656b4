const PROJECTILE_SLOTS: ReadonlyMap<string, readonly number[]> = new Map([
  ['lyra', [0]],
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
]);

/** The first cast of this hero's ultimate is on the hero itself; only the second, aimed away, flies. */
const TWO_STAGE_CAST = { heroId: 'lingfeng', selfReach: 120 };

/** Whether the skill fires a projectile. `reach` is the way from the caster to where it was aimed. */
export function isProjectileCastSlot(heroId: string | undefined, slot: number, reach: number): boolean {
  if (heroId === TWO_STAGE_CAST.heroId && reach <= TWO_STAGE_CAST.selfReach) return false;
  return PROJECTILE_SLOTS.get(heroId ?? '')?.includes(slot) ?? false;
}
