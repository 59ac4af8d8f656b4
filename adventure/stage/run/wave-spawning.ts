/*
 * Starts a stage's waves in their listed order and puts their enemies into the arena. The run
 * holds all the state: its count of started waves picks the next one, and its random generator
 * draws the places. In the first lesson the places are scripted instead, and the second wave
 * begins the exam.
 */
import type { StageEnemySpec } from '#adventure/stage/catalog/stage-records';
import { setUpDrillSegment } from '#adventure/stage/run/drill';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { atan2, cos, sin } from '#core/kernel/deterministic-math';
import type { ScenePoint } from '#core/sessions/arena-scene';

export function spawnDueWaves(run: StageRun): void {
  for (const wave of run.stage.waves.slice(run.spawnedWaves)) {
    const isClear = run.isArenaClear;
    // In these two modes a wave waits for an empty arena, however late it is.
    if ((run.nativeDrill || run.pacedCampaign) && !isClear) return;
    // The first wave keeps its delay although the arena is still empty; later ones come early once
    // it is clear.
    const isCalledEarly = run.spawnedWaves > 0 && isClear;
    if (run.timeSec < wave.delaySec && !isCalledEarly) return;
    for (const spec of wave.enemies)
      for (let copy = 0; copy < spec.count; copy++) spawnEnemy(run, spec, copy);
    // Raised only after the spawning, because scriptedPlace takes 0 for the first wave.
    run.spawnedWaves++;
    if (run.nativeDrill) setUpDrillSegment(run);
    if (run.isFirstLesson && run.spawnedWaves === 2) beginExam(run);
  }
}

/** Every enemy uses three random numbers, even if its position is fixed, so that replays stay identical. */
function spawnEnemy(run: StageRun, spec: StageEnemySpec, copy: number): void {
  const { kind, name, nameEn, modelId, modelScale, color, hp, ad, speed, range, radius } = spec;
  const angle = 2 * Math.PI * run.rng();
  // From 13 up to 23, but at least 4.5 inside the edge: a draw of 0.5 gives 18, or 15.5 in an
  // arena of radius 20.
  const distance = Math.min(run.stage.arenaRadius - 4.5, 13 + 10 * run.rng());
  const drawn = { x: cos(angle) * distance, z: sin(angle) * distance - 3 };
  const { x, z } = run.clampToArena(run.isFirstLesson ? scriptedPlace(run, spec, copy) : drawn, radius);
  const isBoss = spec.isBoss === true;
  run.enemies.push({
    id: run.nextId('se_'),
    kind,
    name,
    nameEn,
    modelId,
    modelScale,
    color,
    x,
    z,
    facing: atan2(-x, -z),
    hp,
    maxHp: hp,
    ad,
    speed,
    range,
    radius,
    attackCooldown: 0.4 + 0.4 * run.rng(),
    specialCooldown: isBoss ? 4.2 : 7.5,
    stunTimer: 0,
    slowTimer: 0,
    knockupTimer: 0,
    vulnerableTimer: 0,
    isBoss,
    alive: true,
  });
}

/**
 * Places the enemies in a row in front of the player: the first wave from the left, the second from the
 * right.
 */
function scriptedPlace(
  { player, spawnedWaves }: StageRun,
  { kind }: StageEnemySpec,
  copy: number,
): ScenePoint {
  const side = spawnedWaves === 0 ? -1 : 1;
  const offset = kind === 'archer' ? 14 : player.attackRange + 3 + 4 * copy;
  // 0.8 and 0.6 form a unit vector, so the offset is the true distance: 10 means 8 aside and 6
  // ahead.
  return { x: player.x + side * offset * 0.8, z: player.z - offset * 0.6 };
}

function beginExam(run: StageRun): void {
  run.c1s1LungeCooldown = 1.2;
  run.c1s1LungeSide = -1;
  run.activeHintZh = null;
}
