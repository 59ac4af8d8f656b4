import type { StageInput } from '#adventure/stage/run/input-trace';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { ANYWHERE, buyAdvised, chooseLevelUp, choosePress, isCasting } from './scripted-player';

/** Buys what the shop recommends, and then only presses attack and skills. */
export function standAndPress(run: StageRun): StageInput {
  const upkeep = { buyItemId: buyAdvised(run), levelUpSkill: chooseLevelUp(run) };
  const target = run.findNearestEnemy(ANYWHERE);
  if (!target || isCasting(run)) return upkeep;
  return { ...upkeep, attack: true, targetId: target.id, ...choosePress(run, target) };
}
