/*
 * Moves projectiles in straight lines and turns contact into damage and lesson results.
 * launchProjectile adds entries to the run's list; stepProjectiles advances each one, tests it
 * against the opposing side and removes it once it is used up or its time is over. The hitIds of a
 * player's projectile link the two outcomes: a hit settles the aiming chance as a success, and
 * removal without any hit settles it as a miss.
 */
import { stageArenaPillars } from '#adventure/common/arena-geometry';
import { groundDistance } from '#adventure/common/ground-geometry';
import type { PveProjectile } from '#adventure/common/pve-records';
import { damageEnemy, damagePlayer } from '#adventure/stage/run/run-damage';
import { failure, SUCCESS, settleChance } from '#adventure/stage/run/run-lesson';
import type { StageRun } from '#adventure/stage/run/stage-run';
import type { ScenePoint } from '#core/sessions/arena-scene';

type Shot = Pick<PveProjectile, 'fromPlayer' | 'damage' | 'radius' | 'color' | 'ttl'> &
  Partial<PveProjectile> & { direction: ScenePoint; speed: number };

const PLAYER_HIT_RADIUS = 0.9;
const MISSED = failure('projectile_missed', '技能弹道偏离目标，建议预判目标位移落点后再释放');

/**
 * The direction is multiplied by the speed as it is, so it must have length 1 for the speed to be
 * in metres per second.
 */
export function launchProjectile(
  run: StageRun,
  { x, z }: ScenePoint,
  { direction, speed, ...shot }: Shot,
): void {
  // The caller's fields come last and so replace these defaults.
  run.projectiles.push({
    id: run.nextId('sp_'),
    x,
    z,
    vx: direction.x * speed,
    vz: direction.z * speed,
    cc: 'none',
    ccDuration: 0,
    pierce: false,
    hitIds: [],
    ...shot,
  });
}

/** Iterates backwards, because entries are removed. */
export function stepProjectiles(run: StageRun, dt: number): void {
  const { projectiles } = run;
  for (let index = projectiles.length - 1; index >= 0; index--) {
    const shot = projectiles[index]!;
    shot.x += shot.vx * dt;
    shot.z += shot.vz * dt;
    shot.ttl -= dt;
    // Time is checked first: a projectile that expires in this tick no longer hits anything.
    const isSpent = shot.ttl <= 0 || (shot.fromPlayer ? strikeEnemies(run, shot) : strikePlayer(run, shot));
    if (!isSpent) continue;
    // Enemies' projectiles get here too, as strikePlayer leaves hitIds empty. settleChance ignores
    // those without an opportunity id.
    if (shot.hitIds.length === 0) settleChance(run, shot.skillOpportunityId, MISSED);
    projectiles.splice(index, 1);
  }
}

/** Returns whether the projectile is used up. The player's projectiles pass through pillars. */
function strikeEnemies(run: StageRun, shot: PveProjectile): boolean {
  for (const enemy of run.enemies) {
    // A piercing projectile can overlap the same enemy for several ticks; hitIds limits it to one
    // hit per enemy.
    if (!enemy.alive || shot.hitIds.includes(enemy.id)) continue;
    if (groundDistance(shot, enemy) > enemy.radius + shot.radius) continue;
    shot.hitIds.push(enemy.id);
    run.trackTrialHit(shot.trialCastIndex, enemy);
    damageEnemy(run, enemy, shot);
    settleChance(run, shot.skillOpportunityId, SUCCESS);
    // Without piercing, the first enemy in list order takes the hit, even if another one is
    // nearer.
    if (!shot.pierce) return true;
  }
  return false;
}

/** Returns whether the projectile is used up. Pillars block enemies' projectiles. */
function strikePlayer(run: StageRun, shot: PveProjectile): boolean {
  // Pillars come before the player, so one shields a player whom the projectile touches in the
  // same tick. Only half the projectile's radius counts here: with radius 0.4 and a pillar of 1,
  // it stops within 1.2 metres.
  if (stageArenaPillars.some((pillar) => groundDistance(shot, pillar) <= pillar.r + shot.radius / 2))
    return true;
  if (groundDistance(shot, run.player) > PLAYER_HIT_RADIUS + shot.radius) return false;
  damagePlayer(run, shot);
  return true;
}
