import { placeAt } from '#adventure/common/ground-geometry';
import type { ComboSegment } from '#adventure/stage/catalog/combo-lessons';
import type { StageEnemy } from '#adventure/stage/run/run-records';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { sin } from '#core/kernel/deterministic-math';

/* A hero's own trial: passive targets that cannot die until the required combo has been used on them. */

/** How far the targets move to each side in metres, and how many ticks one radian of their motion takes. */
const SWAYS = {
  stationary: { reach: 0, ticks: 1 },
  moving: { reach: 1.6, ticks: 30 },
  reversing: { reach: 2.4, ticks: 16 },
};
const WOUNDED_SHARE = 0.15;

/** Puts the wave that has just spawned within the hero's reach. */
export function setUpDrillSegment(run: StageRun): void {
  const { player, enemies } = run;
  const { targetTrajectory, goalZh, setupHeroHpRatio } = currentSegment(run);
  const side = run.spawnedWaves === 3 ? 1 : -1;
  const { x, z } = run.clampToArena({ x: player.x + side * 1.5, z: player.z - 2.2 }, 1);
  run.drillAnchor = { x, z, tick: run.tickCount };
  const target = enemies.at(-1)!;
  placeAt(target, run.drillAnchor);
  if (targetTrajectory === 'multi_target') {
    target.hp = Math.ceil(target.maxHp * WOUNDED_SHARE);
    target.z = player.z - 4.1;
    placeAt(enemies.at(-2)!, { x: x - 3.5, z });
  }
  run.activeHintZh = goalZh;
  if (setupHeroHpRatio === undefined) return;
  run.hero.setHealth(Math.min(player.hp, Math.ceil(player.maxHp * setupHeroHpRatio)));
}

export function swayDrillTarget(run: StageRun, target: StageEnemy): void {
  const { targetTrajectory } = currentSegment(run);
  if (targetTrajectory === 'multi_target') return;
  const { reach, ticks } = SWAYS[targetTrajectory];
  const { x, z, tick } = run.drillAnchor;
  placeAt(target, run.clampToArena({ x: x + reach * sin((run.tickCount - tick) / ticks), z }, target.radius));
}

/** Returns whether the segment was passed; the arena is then empty. */
export function stepDrill(run: StageRun): boolean {
  const { passed, feedbackZh } = run.getTrialSegmentResult(run.spawnedWaves - 1)!;
  if (!passed) {
    const hasTried = run.trialCasts.at(-1)?.wave === run.spawnedWaves;
    if (!hasTried || isAnythingInFlight(run)) return false;
    run.activeHintZh = feedbackZh;
    // It would not be ready for another attempt before the time is over.
    const ultimate = run.combat?.hero.skills?.R;
    if (ultimate && !run.executionPos) ultimate.cooldownRemaining = 0;
    return false;
  }
  for (const enemy of run.enemies) {
    enemy.alive = false;
    enemy.hp = 0;
  }
  run.player.kills++;
  run.projectiles.length = 0;
  run.telegraphs.length = 0;
  return true;
}

function isAnythingInFlight({ projectiles, telegraphs, combat }: StageRun): boolean {
  if (projectiles.length > 0 || telegraphs.length > 0) return true;
  return Boolean(combat?.hero.activeDash || combat?.world.primitives.missiles.length);
}

function currentSegment(run: StageRun): ComboSegment {
  return run.comboLesson!.segments[run.spawnedWaves - 1]!;
}
