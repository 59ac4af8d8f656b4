/*
 * Moves the companions and lets them fight, one ally and one time step per call. `stepAlly` runs
 * the timers down, then takes a goal either from the escape search or from `act`, and walks at
 * most one stride towards it. When `act` heals or attacks it gives no goal, so the ally stands
 * still for that step. Position, facing and cooldowns are written straight to the ally's record,
 * while damage and healing go through the run's shared functions.
 */
import { advanced, directionTo, facingTo, groundDistance, placeAt } from '#adventure/common/ground-geometry';
import { countDown } from '#adventure/common/run-arithmetic';
import { damageEnemy, healBody, healPlayer } from '#adventure/stage/run/run-damage';
import type { StageAlly, StageEnemy } from '#adventure/stage/run/run-records';
import { allyDanger } from '#adventure/stage/run/run-telegraphs';
import type { StageRun } from '#adventure/stage/run/stage-run';
import type { StageSkill } from '#adventure/stage/run/stage-skills';
import { cos, sin } from '#core/kernel/deterministic-math';
import type { ScenePoint } from '#core/sessions/arena-scene';

/** A companion. Each has only one skill. */
interface Companion {
  ally: StageAlly;
  skill: StageSkill;
}

const BODY_RADIUS = 0.8;
const SPEED = 7.8;
/**
 * Seconds between two basic attacks.
 */
const ATTACK_PACE = 0.75;
/**
 * In metres from the player or cauldron: allies without a target stay within `near`, attack enemies within
 * `guarded`, and return if they are farther away than `far`.
 */
const ANCHOR = { near: 4, guarded: 9, far: 14 };
const HUNTING_RANGE = 26;
const ESCAPE = { directions: 12, distance: 3 };
/**
 * Shares of maximum health: an ally with 100 heals itself at 74, but not at 75.
 */
const HEALS_BELOW = { own: 0.75, player: 0.8 };
/** Metres from the target's edge. */
const DASH_GAP = { wanted: 0.85, most: 1.5 };

/** Safety first, then healing, then the fight. The first ally guards the cauldron, or else the player. */
export function stepAlly(run: StageRun, index: number, dt: number): void {
  // Allies and their skills are matched by index, so both lists must keep the same order.
  const ally = run.allies[index]!;
  const skill = run.allySkills[index]!;
  if (!ally.alive) return;
  ally.attackCooldown = countDown(ally.attackCooldown, dt);
  ally.skillCooldown = countDown(ally.skillCooldown, dt);
  ally.stunTimer = countDown(ally.stunTimer, dt);
  // Comes after the countdowns, so cooldowns go on running during a stun.
  if (ally.stunTimer > 0) return;

  // A danger of 0 or more means that the place is threatened; a negative one means that it isn't.
  const goal = allyDanger(run, ally) >= 0 ? findEscape(run, ally) : act(run, { ally, skill }, index === 0);
  if (!goal) return;
  // Capped by the distance left, so the ally doesn't overshoot: at a `dt` of 0.05 a full stride is
  // 0.39 m, but a goal 0.2 m away gets 0.2.
  const stride = Math.min(SPEED * dt, groundDistance(ally, goal));
  const place = run.clampToArena(advanced(ally, directionTo(ally, goal), stride), BODY_RADIUS);
  // An ally out of danger waits rather than walk into it. One already in danger may cross more of
  // it to get out.
  if (allyDanger(run, place) >= 0 && allyDanger(run, ally) < 0) return;
  ally.facing = facingTo(ally, goal);
  placeAt(ally, place);
}

/**
 * Compares 12 points, 30 degrees apart and 3 m away, and takes the least dangerous, even if none
 * is free of danger. Points are clamped first, so each is judged where the ally would really end
 * up. On a tie the earlier direction wins.
 */
function findEscape(run: StageRun, ally: StageAlly): ScenePoint {
  const places = Array.from({ length: ESCAPE.directions }, (_, step) => {
    const angle = (step * 2 * Math.PI) / ESCAPE.directions;
    return run.clampToArena(advanced(ally, { x: cos(angle), z: sin(angle) }, ESCAPE.distance), BODY_RADIUS);
  });
  return places.reduce((best, place) => (allyDanger(run, place) < allyDanger(run, best) ? place : best));
}

/** Heals or attacks if possible, otherwise returns where the ally should walk. */
function act(run: StageRun, companion: Companion, isGuard: boolean): ScenePoint | undefined {
  const { ally, skill } = companion;
  const isReady = ally.skillCooldown === 0;
  const isHealer = skill.kind === 'buff_heal';
  if (isReady && isHealer && isHealNeeded(run, companion)) {
    castHeal(run, companion);
    return undefined;
  }

  // For the guard, an enemy close to the anchor goes before one that is closer to the ally itself.
  const anchor = (isGuard && run.cauldron) || run.player;
  const fromAnchor = groundDistance(ally, anchor);
  const intruder = isGuard ? run.findNearestEnemyFrom(anchor.x, anchor.z, ANCHOR.guarded) : null;
  const target = intruder ?? run.findNearestEnemyFrom(ally.x, ally.z, HUNTING_RANGE);
  // With no intruder, an ally 15 m from its anchor turns back even if it has a target. Without a
  // target it stays put at 3 m and walks back from 5 m.
  if (!target || (fromAnchor > ANCHOR.far && !intruder)) return fromAnchor > ANCHOR.near ? anchor : undefined;

  ally.facing = facingTo(ally, target);
  const distance = groundDistance(ally, target);
  // Ranges count from the target's edge: a skill of 6 m reaches a target of radius 1 at 7 m
  // between centres.
  if (isReady && !isHealer && distance <= skill.rangeM + target.radius) castStrike(run, companion, target);
  else if (distance > ally.attackRange + target.radius) return target;
  else if (ally.attackCooldown === 0) {
    ally.attackCooldown = ATTACK_PACE;
    damageEnemy(run, target, { damage: ally.ad, ally });
  }
  return undefined;
}

function isHealNeeded({ player }: StageRun, { ally, skill }: Companion): boolean {
  if (ally.hp < ally.maxHp * HEALS_BELOW.own) return true;
  // The player's wounds count only within the skill's radius, where the heal would reach.
  return groundDistance(ally, player) <= skill.radiusM && player.hp < player.maxHp * HEALS_BELOW.player;
}

function castHeal(run: StageRun, { ally, skill }: Companion): void {
  const { x, z, heroId } = ally;
  const { color, radiusM, healPct } = skill;
  ally.skillCooldown = skill.cooldownSec;
  run.pushEvent({ kind: 'skill_cast', x, z, heroId, slot: 'Q', color, radius: radiusM });
  if (groundDistance(ally, run.player) <= radiusM) healPlayer(run, run.player.maxHp * healPct, color);
  // The healer is in this list too, at distance 0, and so heals itself here.
  for (const friend of run.allies) {
    if (!friend.alive || groundDistance(ally, friend) > radiusM) continue;
    healBody(run, friend, { amount: friend.maxHp * healPct, color });
  }
}

/** Attacks. Dashes are not used while they would end in danger. */
function castStrike(run: StageRun, { ally, skill }: Companion, target: StageEnemy): void {
  // Read before the dash moves the ally, so the event starts where the dash began.
  const { x, z, heroId } = ally;
  const { color, cc, ccDuration } = skill;
  if (skill.kind === 'dash') {
    // A spot on the ally's side of the target: for a radius of 1, it is 1.85 m from the centre.
    const before = advanced(target, directionTo(target, ally), target.radius + DASH_GAP.wanted);
    const landing = run.clampToArena(before, BODY_RADIUS);
    // Clamping can push the landing away from the target. Leaving before the cooldown is set keeps
    // the skill ready for a later step.
    if (allyDanger(run, landing) >= 0 || groundDistance(landing, target) > target.radius + DASH_GAP.most)
      return;
    placeAt(ally, landing);
  }
  ally.skillCooldown = skill.cooldownSec;
  run.pushEvent({ kind: 'skill_cast', x, z, targetX: target.x, targetZ: target.z, heroId, slot: 'Q', color });
  damageEnemy(run, target, { damage: ally.ad * skill.damageMult, cc, ccDuration, ally });
}
