/*
 * Steps a simple hero through one tick and applies blessings to it. Health, cooldowns and ranks
 * live on run.player, while the roll's velocity and timer live on the run itself. Each tick
 * handles timers, spells and levelling first, then stops if the hero is stunned, and otherwise
 * rolls, moves, casts and attacks in that order. Attacking and moving share the orb-walk lesson: a
 * swing begins it, and either leaving the spot or the next swing ends it.
 */
import { advanced, directionTo, facingTo, facingVector, placeAt } from '#adventure/ground-geometry';
import type { StageBlessing } from '#adventure/stage/catalog/affixes-and-blessings';
import { FIRST_STAGE_ID } from '#adventure/stage/catalog/stage-lessons';
import { isSteering, type StageInput } from '#adventure/stage/run/input-trace';
import { executePlayerSkill } from '#adventure/stage/run/legacy-skills';
import { castSpell, spellHaste, tickSpells } from '#adventure/stage/run/legacy-spells';
import { countDown, fixed2 } from '#adventure/stage/run/run-arithmetic';
import { damageEnemy } from '#adventure/stage/run/run-damage';
import {
  beginOrbWalk,
  endOrbWalk,
  failure,
  hasLeftAttackPos,
  isExamWave,
  SUCCESS,
} from '#adventure/stage/run/run-lesson';
import { launchProjectile } from '#adventure/stage/run/run-projectiles';
import { LEGACY_HERO_RADIUS, type StageRunPlayer } from '#adventure/stage/run/run-records';
import type { StageRun } from '#adventure/stage/run/stage-run';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { atan2 } from '#core/kernel/deterministic-math';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import type { ScenePoint } from '#core/sessions/arena-scene';

/* The simple hero of a loadout without a combat build: no items, no resource, but a roll. */

const ROLL = { cooldown: 3.8, cdrShare: 0.35, invulnerableSec: 0.4, speed: 28, seconds: 0.22 };
/**
 * A target may stand this far beyond the attack range and still be chosen.
 */
const ATTACK_LEEWAY = 1.4;
const SHOT = { speed: 24, radius: 0.75, ttl: 0.85 };
const BLESSING_CAPS = { lifesteal: 0.45, cdr: 0.6 };

const ORB_WALK = { criteria: 'AA commit + voluntary reposition before next swing' };
/**
 * Passed on when a new swing starts, before the next orb walk begins.
 */
const STOOD_STILL = failure('no_post_attack_move', '出手后原地站桩，建议普攻后立即侧移拉扯');

export function stepLegacyHero(run: StageRun, input: StageInput, dt: number): void {
  const { player } = run;
  player.attackCooldown = countDown(player.attackCooldown, dt);
  player.dodgeCooldown = countDown(player.dodgeCooldown, dt);
  player.invulnTimer = countDown(player.invulnTimer, dt);
  player.stunTimer = countDown(player.stunTimer, dt);
  for (const slot of SKILL_KEYS) player.cooldowns[slot] = countDown(player.cooldowns[slot], dt);
  tickSpells(run, dt);
  // Levelling and spells come before the stun check, so both work while the hero is stunned.
  if (input.levelUpSkill) learn(run, input.levelUpSkill);
  if (input.castSpellSlot !== undefined) castSpell(run, input.castSpellSlot, input);
  if (player.stunTimer > 0) return;

  // Taking the direction from the origin discards how far the stick is tilted.
  const stick = isSteering(input)
    ? directionTo({ x: 0, z: 0 }, { x: input.moveX ?? 0, z: input.moveZ ?? 0 })
    : null;
  // Rolling before moving lets the dash cover its first stretch in the same tick. Without
  // steering, the hero rolls the way it faces.
  if (input.dodge && player.dodgeCooldown === 0) roll(run, stick ?? facingVector(player.facing));
  move(run, stick, dt);
  if (input.castSkill) executePlayerSkill(run, input.castSkill, input);
  // Comes after the move, so the target is chosen from the new position.
  if (input.attack && player.attackCooldown === 0) attack(run, input.targetId);
}

export function blessLegacyHero(player: StageRunPlayer, blessing: StageBlessing): void {
  const { bonusAdPct, bonusMaxHpPct, bonusSpeedPct, lifestealPct, cdrPct, healNowPct } = blessing;
  if (bonusAdPct) player.ad = Math.round(player.ad * (1 + bonusAdPct));
  // Current health grows by the same amount as the maximum: 400 of 1000 with a 20% bonus becomes
  // 600 of 1200. The instant heal further down then counts from the raised maximum.
  if (bonusMaxHpPct) {
    const gain = Math.round(player.maxHp * bonusMaxHpPct);
    player.maxHp += gain;
    player.hp = Math.min(player.maxHp, player.hp + gain);
  }
  if (bonusSpeedPct) player.speed = fixed2(player.speed * (1 + bonusSpeedPct));
  if (lifestealPct) player.lifesteal = Math.min(BLESSING_CAPS.lifesteal, player.lifesteal + lifestealPct);
  if (cdrPct) player.cdr = Math.min(BLESSING_CAPS.cdr, player.cdr + cdrPct);
  if (healNowPct) player.hp = Math.min(player.maxHp, Math.round(player.hp + player.maxHp * healNowPct));
}

function learn(run: StageRun, slot: SkillKey): void {
  const { player } = run;
  // Without a free point, or if the level does not allow another rank, the request is silently
  // ignored.
  if (
    player.skillPoints < 1 ||
    !canRankUpSkill(player.level, SKILL_KEYS.indexOf(slot), player.skillRanks[slot])
  )
    return;
  player.skillRanks[slot]++;
  player.skillPoints--;
  run.updateSkillCooldown(slot);
}

function roll(run: StageRun, direction: ScenePoint): void {
  const { player } = run;
  // Only 35% of the cooldown reduction counts: at the cap of 0.6 the roll takes 3.8 × 0.79, about
  // 3 seconds.
  player.dodgeCooldown = ROLL.cooldown * (1 - player.cdr * ROLL.cdrShare);
  // Outlasts the dash of 0.22 seconds, so the hero stays invulnerable briefly after landing.
  player.invulnTimer = ROLL.invulnerableSec;
  player.facing = atan2(direction.x, direction.z);
  run.dashVelX = direction.x * ROLL.speed;
  run.dashVelZ = direction.z * ROLL.speed;
  run.dashTimer = ROLL.seconds;
  run.pushEvent({ kind: 'dodge', x: player.x, z: player.z, color: '#7dd3fc', heroId: player.heroId });
}

function move(run: StageRun, stick: ScenePoint | null, dt: number): void {
  const { player } = run;
  if (run.dashTimer > 0) {
    // The timer drops before the step, yet the step uses the full dt, so the last tick of a dash
    // is never shortened. Steering has no effect until the dash is over.
    run.dashTimer = countDown(run.dashTimer, dt);
    placeAt(player, advanced(player, { x: run.dashVelX, z: run.dashVelZ }, dt));
  } else if (stick) {
    placeAt(player, advanced(player, stick, player.speed * (1 + spellHaste(run)) * dt));
    player.facing = atan2(stick.x, stick.z);
  }
  placeAt(player, run.clampToArena(player, LEGACY_HERO_RADIUS));
  // Waits for the end of a roll, so a reposition by rolling counts once the hero has landed.
  if (run.dashTimer === 0 && hasLeftAttackPos(run)) endOrbWalk(run, SUCCESS, ORB_WALK);
}

function attack(run: StageRun, targetId: string | undefined): void {
  const { player } = run;
  const target = run.selectEnemy(player.attackRange + ATTACK_LEEWAY, targetId);
  // Leaves the cooldown untouched, so a held attack button strikes as soon as a target comes
  // within range.
  if (!target) return;
  endOrbWalk(run, STOOD_STILL, { ...ORB_WALK, targetId: target.id });
  beginOrbWalk(run);
  if (run.stage.id === FIRST_STAGE_ID && !isExamWave(run))
    run.activeHintZh = '等出手，再移动（侧移离开冲扑预警线）';
  // Rounded to milliseconds: 0.67 attacks per second give 1.493 seconds.
  player.attackCooldown = Number((1 / run.playerAs).toFixed(3));
  player.facing = facingTo(player, target);

  const { x, z, heroId, ad: damage } = player;
  const { color } = run.skills.Q;
  // Taken before the shot because the projectile carries the index with it; a melee hit is
  // reported right away.
  const trialCastIndex = run.trackTrialCast('A');
  if (player.isRanged) {
    const direction = directionTo(player, target);
    launchProjectile(run, player, {
      ...SHOT,
      direction,
      fromPlayer: true,
      heroId,
      damage,
      color,
      trialCastIndex,
    });
  } else {
    run.trackTrialHit(trialCastIndex, target);
    damageEnemy(run, target, { damage });
  }
  run.pushEvent({ kind: 'skill_cast', x, z, targetX: target.x, targetZ: target.z, heroId, color });
}
