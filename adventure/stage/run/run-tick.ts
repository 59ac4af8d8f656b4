import { TIME_SLACK } from '#adventure/common/run-arithmetic';
import { FIRST_STAGE_ID } from '#adventure/stage/catalog/stage-lessons';
import { stepAlly } from '#adventure/stage/run/allies';
import { stepDrill, swayDrillTarget } from '#adventure/stage/run/drill';
import { stepEnemy, stepLunges } from '#adventure/stage/run/enemy-behaviour';
import type { StageInput } from '#adventure/stage/run/input-trace';
import { stepProjectiles } from '#adventure/stage/run/run-projectiles';
import { stepTelegraphs } from '#adventure/stage/run/run-telegraphs';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { spawnDueWaves } from '#adventure/stage/run/wave-spawning';

/** Executes one tick. The order of the steps must not change, because replays depend on it. */
export function stepRun(run: StageRun, input: StageInput, dt: number): void {
  const { combat, player } = run;
  run.tickCount++;
  run.timeSec += dt;
  run.hero.step(input, dt);
  if (run.stage.id === FIRST_STAGE_ID) stepLunges(run, dt);
  for (let index = 0; index < run.allies.length; index++) stepAlly(run, index, dt);
  spawnDueWaves(run);
  for (const enemy of run.enemies) {
    if (!enemy.alive) continue;
    if (run.nativeDrill) swayDrillTarget(run, enemy);
    else stepEnemy(run, enemy, dt);
  }
  stepTelegraphs(run, dt);
  stepProjectiles(run, dt);
  if (combat && combat.hero.hp !== player.hp) combat.syncPlayer(player);
  if (run.nativeDrill && stepDrill(run)) spawnDueWaves(run);
  finishIfDecided(run);
}

/**
 * If the player dies together with the last enemy, the run is lost; killing it in the last tick of the time
 * limit is a win.
 */
function finishIfDecided(run: StageRun): void {
  const { stage, player, cauldron } = run;
  const isTimeUp = run.timeSec + (run.trainingTicket ? TIME_SLACK : 0) >= stage.timeLimitSec;
  if (player.hp <= 0 || (cauldron && cauldron.hp <= 0)) run.finish(false);
  else if (run.spawnedWaves >= stage.waves.length && run.isArenaClear) run.finish(true);
  else if (isTimeUp) run.finish(stage.objective === 'survive');
}
