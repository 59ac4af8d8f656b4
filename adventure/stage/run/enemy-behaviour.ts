/*
 * Moves each enemy through one tick and, separately, lets the first stage's enemies announce
 * lunges in turn. An enemy first counts down its timers, then picks the cauldron or the player as
 * its goal, and then does at most one thing: announce a special, walk closer or attack. Specials
 * and lunges both pass through warnOf, which turns a template into a telegraph and deals no damage
 * itself. Plain attacks hurt the goal directly or launch an arrow. Cooldowns are compared with
 * exactly 0, so countDown must stop there.
 */
import { advanced, directionTo, facingTo, groundDistance, placeAt } from '#adventure/common/ground-geometry';
import { countDown } from '#adventure/common/run-arithmetic';
import { chooseSpecial, EXAM_LUNGE, LUNGE, type WarnedAttack } from '#adventure/stage/run/enemy-attacks';
import { damagePlayer } from '#adventure/stage/run/run-damage';
import { isExamWave } from '#adventure/stage/run/run-lesson';
import { launchProjectile } from '#adventure/stage/run/run-projectiles';
import type { StageCauldron, StageEnemy } from '#adventure/stage/run/run-records';
import { registerEnemyTelegraph } from '#adventure/stage/run/run-telegraphs';
import type { StageRun } from '#adventure/stage/run/stage-run';
import type { ScenePoint } from '#core/sessions/arena-scene';

/** Time between two attacks and between two special attacks, in seconds. */
const BOSS_PACE = { attack: 1.05, special: 5.2 };
const COMMON_PACE = { attack: 1.25, special: 8 };
const LUNGE_PACE = 3.2;

const SPECIAL_REACH = 18;
/**
 * An enemy with exactly this range already shoots; anything shorter hits without a projectile.
 */
const SHOOTS_FROM_RANGE = 5.5;
const ARROW = { speed: 16, radius: 0.7, ttl: 1.6 };
const SLOWED_PACE = 0.55;
const PLAYER_REACH_RADIUS = 0.8;
/** Enemies attack the cauldron even if the player is closer to them by up to this distance. */
const CAULDRON_PULL = 4;

export function stepEnemy(run: StageRun, enemy: StageEnemy, dt: number): void {
  enemy.attackCooldown = countDown(enemy.attackCooldown, dt);
  enemy.specialCooldown = countDown(enemy.specialCooldown, dt);
  enemy.stunTimer = countDown(enemy.stunTimer, dt);
  enemy.slowTimer = countDown(enemy.slowTimer, dt);
  enemy.knockupTimer = countDown(enemy.knockupTimer, dt);
  enemy.vulnerableTimer = countDown(enemy.vulnerableTimer, dt);
  // Cooldowns above keep recovering during a stun or knockup, but the enemy neither turns, walks
  // nor attacks.
  if (enemy.stunTimer > 0 || enemy.knockupTimer > 0) return;

  const cauldron = cauldronThatDraws(run, enemy);
  const goal = cauldron ?? run.player;
  // Measured between centres, so the goal's radius is added to the range below: with range 2, an
  // enemy stops walking 2.8 from the player.
  const distance = groundDistance(enemy, goal);
  const pace = enemy.isBoss ? BOSS_PACE : COMMON_PACE;
  enemy.facing = facingTo(enemy, goal);

  const hasSpecials = enemy.isBoss || enemy.kind === 'elite';
  if (hasSpecials && enemy.specialCooldown === 0 && distance < SPECIAL_REACH) {
    enemy.specialCooldown = pace.special;
    // A random number is drawn only when a special is due. An extra draw would shift the later
    // ones and change a replay.
    warnOf(run, chooseSpecial(enemy.isBoss, run.rng()), { enemy, goal });
  } else if (distance > enemy.range + (cauldron?.radius ?? PLAYER_REACH_RADIUS)) {
    const speed = enemy.slowTimer > 0 ? enemy.speed * SLOWED_PACE : enemy.speed;
    placeAt(enemy, run.clampToArena(advanced(enemy, directionTo(enemy, goal), speed * dt), enemy.radius));
  } else if (enemy.attackCooldown === 0) {
    enemy.attackCooldown = pace.attack;
    // The cauldron loses the plain attack damage at once, even to enemies that would shoot at the
    // player.
    if (cauldron) cauldron.hp = Math.max(0, cauldron.hp - enemy.ad);
    else attackPlayer(run, enemy);
  }
}

function cauldronThatDraws({ cauldron, player }: StageRun, enemy: StageEnemy): StageCauldron | undefined {
  if (!cauldron || cauldron.hp <= 0 || enemy.isBoss) return undefined;
  // With the player 5 away, a cauldron at 8.9 draws the enemy, but one at 9 does not.
  return groundDistance(enemy, cauldron) < groundDistance(enemy, player) + CAULDRON_PULL
    ? cauldron
    : undefined;
}

function attackPlayer(run: StageRun, enemy: StageEnemy): void {
  const { id: sourceId, ad: damage, color } = enemy;
  if (enemy.range < SHOOTS_FROM_RANGE) damagePlayer(run, { damage, sourceId });
  else {
    const direction = directionTo(enemy, run.player);
    launchProjectile(run, enemy, { ...ARROW, direction, fromPlayer: false, sourceId, damage, color });
  }
}

/**
 * In the first stage, wolves take turns in announcing their attacks, so that new players can learn to
 * dodge.
 */
export function stepLunges(run: StageRun, dt: number): void {
  const isExam = isExamWave(run);
  if (isExam) run.activeHintZh = null;
  // May fall below zero while no candidate exists; the next one then lunges at once.
  run.c1s1LungeCooldown -= dt;
  if (run.c1s1LungeCooldown > 0) return;
  const candidates = run.enemies.filter(
    ({ alive, kind }) => alive && (kind === 'imp' || (isExam && (kind === 'guardian' || kind === 'elite'))),
  );
  // The side flips after each lunge, so with a training ticket the last and the first candidate
  // alternate. Otherwise the first one always lunges.
  const enemy = candidates.at(run.trainingTicket && run.c1s1LungeSide === 1 ? -1 : 0);
  if (!enemy) return;
  warnOf(run, isExam ? EXAM_LUNGE : LUNGE, { enemy, goal: run.player });
  run.c1s1LungeSide = -run.c1s1LungeSide;
  run.c1s1LungeCooldown = LUNGE_PACE;
}

function warnOf(
  run: StageRun,
  { damageMult, ...attack }: WarnedAttack,
  { enemy, goal }: { enemy: StageEnemy; goal: ScenePoint },
): void {
  // A circle lands on the player even if the enemy's goal is the cauldron.
  const { x, z } = attack.shape === 'circle' ? run.player : enemy;
  const direction = directionTo(enemy, goal);
  registerEnemyTelegraph(run, {
    ...attack,
    id: run.nextId('st_'),
    sourceId: enemy.id,
    fromPlayer: false,
    x,
    z,
    dirX: direction.x,
    dirZ: direction.z,
    elapsed: 0,
    damage: Math.round(enemy.ad * damageMult),
  });
}
