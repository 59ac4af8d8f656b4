/*
 * Advances mobs by one time step. A living mob first has its timers counted down, then a hunter
 * fights, walks home or idles, depending on its distances to the player and to its home; a dead
 * one waits for its revival. Melee blows hurt the player at once, whereas shots and special
 * attacks are only queued in the state's projectiles and telegraphs, with their damage already
 * fixed.
 */
import {
  advanced,
  directionTo,
  facingTo,
  facingVector,
  groundDistance,
} from '#adventure/common/ground-geometry';
import { countDown } from '#adventure/common/run-arithmetic';
import { clampMobPoint, homeOf, placeMob } from '#adventure/world/state/bodies';
import { stepTrainingDummy, stepTreasureSprite } from '#adventure/world/state/fight/harmless-mobs';
import { ACTIVITY_MOB, MOB_RANKS, mobRank } from '#adventure/world/state/fight/mob-ranks';
import { damagePlayer } from '#adventure/world/state/fight/player-damage';
import type { WorldMob } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { hypot } from '#core/kernel/deterministic-math';

export const SLOWED_CHASE = 0.55;
const RANGED_FROM = 6;
/**
 * At this speed a shot covers at most 17 * 1.2 = 20.4 before its time runs out.
 */
const SHOT = { speed: 17, radius: 0.7, lifeSec: 1.2, height: 1.3 };
/**
 * The share of maximum health is regained per second, so a mob walking for ten seconds is fully
 * healed.
 */
const RETURN = { speed: 5.5, healShare: 0.1, homeRadius: 1.2 };
const SPECIAL = { range: 16, warningSec: 1.35, ccDuration: 0.9, coneRadius: 11.5, coneAngle: 0.48 * Math.PI };
/**
 * Normal mobs have no entry, and castSpecial's rank type keeps them out.
 */
const SPECIALS = {
  elite: { cooldown: 8.5, radius: 4.8, adMult: 1.65, cc: 'stun', color: '#fb7185', labelZh: '妖力震荡' },
  boss: { cooldown: 6.2, radius: 6.8, adMult: 2.15, cc: 'knockup', color: '#e879f9', labelZh: '裂空重击' },
} as const;

/** With a world server, only mobs of the player's own activity are moved here. */
export function stepLocalMobs(state: WorldState, dt: number, activityOnly: boolean): void {
  for (const mob of state.mobs)
    if (!activityOnly || mob.activityTag || mob.isDuelist) stepMob(state, mob, dt);
}

/** The mob reacts to this state's player; a host with many players chooses which state to pass. */
export function stepMob(state: WorldState, mob: WorldMob, dt: number): void {
  // Dead mobs of an activity are skipped, so they never revive here.
  if (mob.alive) act(state, mob, dt);
  else if (!mob.activityTag) awaitRevival(state, mob, dt);
}

function awaitRevival(state: WorldState, mob: WorldMob, dt: number): void {
  mob.respawnTimer = countDown(mob.respawnTimer, dt);
  if (mob.respawnTimer > 0) return;
  // Attack and special cooldowns are not reset, unlike the timers of stun, knockup and slow.
  mob.alive = true;
  mob.hp = mob.maxHp;
  mob.aggroState = 'idle';
  mob.stunTimer = mob.knockupTimer = mob.slowTimer = 0;
  placeMob(state, mob, homeOf(mob));
}

/** The mob stays where it is and neither strikes nor heals. */
export function holdMob(mob: WorldMob, dt: number): void {
  stepMobTimers(mob, dt);
  mob.aggroState = 'idle';
}

function stepMobTimers(mob: WorldMob, dt: number): void {
  mob.attackCooldown = countDown(mob.attackCooldown, dt);
  mob.specialCooldown = countDown(mob.specialCooldown, dt);
  mob.stunTimer = countDown(mob.stunTimer, dt);
  mob.slowTimer = countDown(mob.slowTimer, dt);
  mob.knockupTimer = countDown(mob.knockupTimer, dt);
}

function act(state: WorldState, mob: WorldMob, dt: number): void {
  stepMobTimers(mob, dt);
  // Timers are counted down before this check, so a stun that runs out in this step no longer
  // holds the mob. Duelists get nothing but their timers from here.
  if (mob.stunTimer > 0 || mob.knockupTimer > 0 || mob.isDuelist) return;
  if (mob.isTrainingDummy) stepTrainingDummy(state, mob, dt);
  else if (mob.isTreasureSprite) stepTreasureSprite(state, mob, dt);
  else stepHunter(state, mob, dt);
}

function stepHunter(state: WorldState, mob: WorldMob, dt: number): void {
  const { player } = state;
  const { aggroRadius, leashRadius } = mob.activityTag ? ACTIVITY_MOB : MOB_RANKS[mobRank(mob)];
  const distance = groundDistance(mob, player);
  const fromHome = hypot(mob.x - mob.homeX, mob.z - mob.homeZ);
  // The leash measures how far the mob itself has strayed, not the player. A flying player is
  // ignored, which sends a straying mob home.
  if (!player.flying && distance < aggroRadius && fromHome < leashRadius) engage(state, mob, distance, dt);
  else if (fromHome > RETURN.homeRadius) walkHome(state, mob, dt);
  else mob.aggroState = 'idle';
}

function engage(state: WorldState, mob: WorldMob, distance: number, dt: number): void {
  const { player } = state;
  const rank = mobRank(mob);
  mob.facing = facingTo(mob, player);
  // A ready special comes before chasing and striking, even when the player is within normal
  // reach.
  if (rank !== 'normal' && mob.specialCooldown <= 0 && distance < SPECIAL.range)
    castSpecial(state, mob, rank);
  else if (distance > mob.attackRange + mob.radius) {
    // At speed 4 and a step of 0.1 s, a mob moves 0.4, or 0.22 while slowed.
    const stride = mob.moveSpeed * (mob.slowTimer > 0 ? SLOWED_CHASE : 1) * dt;
    mob.aggroState = 'chase';
    placeMob(state, mob, clampMobPoint(state, mob, advanced(mob, directionTo(mob, player), stride)));
  } else if (mob.attackCooldown <= 0) {
    mob.aggroState = 'attack';
    mob.attackCooldown = MOB_RANKS[rank].attackCooldown;
    if (mob.attackRange >= RANGED_FROM) shoot(state, mob);
    else damagePlayer(state, { amount: mob.ad, sourceId: mob.id });
  }
}

/** Marks a circle at the player's position. Bosses may use a cone instead. */
function castSpecial(state: WorldState, mob: WorldMob, rank: keyof typeof SPECIALS): void {
  const { player } = state;
  const { cooldown, radius, adMult, ...looks } = SPECIALS[rank];
  const direction = facingVector(mob.facing);
  // Only bosses draw a random number. The cone starts at the boss and follows the facing that
  // engage has just set; the circle stays where the player stood, so he can walk out of it.
  const area =
    rank === 'boss' && state.rand() < 0.5
      ? {
          shape: 'cone' as const,
          x: mob.x,
          y: mob.y,
          z: mob.z,
          radius: SPECIAL.coneRadius,
          angleRad: SPECIAL.coneAngle,
        }
      : {
          shape: 'circle' as const,
          x: player.x,
          y: player.groundY,
          z: player.z,
          radius,
          angleRad: 2 * Math.PI,
        };
  // The cooldown starts with the warning, not with the blow: an elite has 8.5 - 1.35 = 7.15 s left
  // when the warning ends.
  mob.specialCooldown = cooldown;
  mob.aggroState = 'cast';
  state.telegraphs.push({
    id: state.nextId('bt'),
    sourceId: mob.id,
    fromPlayer: false,
    ...area,
    ...looks,
    dirX: direction.x,
    dirZ: direction.z,
    length: 0,
    elapsed: 0,
    duration: SPECIAL.warningSec,
    damage: Math.round(mob.ad * adMult),
    ccDuration: SPECIAL.ccDuration,
  });
}

function shoot(state: WorldState, mob: WorldMob): void {
  // Aims at where the player is now, without leading a moving target.
  const direction = directionTo(mob, state.player);
  state.projectiles.push({
    id: state.nextId('mp'),
    fromPlayer: false,
    sourceId: mob.id,
    x: mob.x,
    y: mob.y + SHOT.height,
    z: mob.z,
    vx: direction.x * SHOT.speed,
    vz: direction.z * SHOT.speed,
    radius: SHOT.radius,
    damage: mob.ad,
    cc: 'none',
    ccDuration: 0,
    pierce: false,
    hitIds: [],
    ttl: SHOT.lifeSec,
    color: mob.color,
  });
}

/** Ignores obstacles, so that no mob gets stuck. */
function walkHome(state: WorldState, mob: WorldMob, dt: number): void {
  const home = homeOf(mob);
  mob.aggroState = 'return';
  mob.facing = facingTo(mob, home);
  mob.hp = Math.min(mob.maxHp, mob.hp + mob.maxHp * RETURN.healShare * dt);
  // A slow has no effect here. A step of 0.1 s covers 0.55, less than the home radius of 1.2, so
  // the mob comes to rest instead of swinging back and forth across its home.
  placeMob(state, mob, advanced(mob, directionTo(mob, home), RETURN.speed * dt));
}
