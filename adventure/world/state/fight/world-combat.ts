/*
 * Runs the hero's fight in the sandbox and turns its events into changes of the world.
 * advanceCombat gives the orders once, then runs as many fixed ticks as the elapsed time allows.
 * In each tick the hero's position and state are copied first, then the events are handled, and
 * the mobs are taken back last. A cast and a later auto attack are linked through
 * lastSkillCastTime, which decides whether the attack earns the fast weave bonus.
 */
import { facingTo, groundDistance } from '#adventure/common/ground-geometry';
import { TIME_SLACK } from '#adventure/common/run-arithmetic';
import { enterCombat, findLivingMob } from '#adventure/world/state/bodies';
import { giveOrders, preparedSandbox, reportCommand } from '#adventure/world/state/fight/hero-orders';
import { copyCombatState, pushCooldowns } from '#adventure/world/state/fight/live-sandbox';
import { damageMob } from '#adventure/world/state/fight/mob-damage';
import { applyCombatPosition, takeBackMobs } from '#adventure/world/state/fight/sandbox-mirror';
import { addStylePoints, recordComboToken } from '#adventure/world/state/fight/style';
import { advanceBounty } from '#adventure/world/state/progress/daily-bounties';
import { unlockTitle } from '#adventure/world/state/progress/rewards';
import {
  NEVER_SEC,
  type Stick,
  WORLD_STEP_SEC,
  type WorldMob,
  type WorldStepInput,
} from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { hypot } from '#core/kernel/deterministic-math';
import { SKILL_KEYS, type SkillKey } from '#core/model/basics';
import type { CastEvent, DamageEvent, MatchEvent, MissileSpawnEvent } from '#core/model/match-events';
import { coreToMeters } from '#core/sessions/arena-scene';
import type { CombatSandbox } from '#core/sessions/combat-sandbox';

const DOJO_COOLDOWN_SEC = 1.4;
const FAST_WEAVE = { windowSec: 0.95, score: 75, style: 68, countForTitle: 5 };

/** Gives the orders of this step to the sandbox, runs its ticks and applies the results to the world. */
export function advanceCombat(state: WorldState, input: WorldStepInput, dt: number, stick: Stick): void {
  const sandbox = preparedSandbox(state);
  giveOrders(state, sandbox, input, stick);
  state.combatAccum += dt;
  // Time that does not fill a tick stays for the next call: two and a half ticks' worth runs two
  // and keeps the half. The slack lets a sum that rounding left slightly short still count as a
  // full tick.
  while (state.combatAccum + TIME_SLACK >= WORLD_STEP_SEC) {
    state.combatAccum -= WORLD_STEP_SEC;
    const { events, attackTelemetry } = sandbox.stepTick();
    applyCombatPosition(state, sandbox);
    // Both copies come before the events, whose handlers read and change the player.
    copyCombatState(state, sandbox);
    if (attackTelemetry.windupStarted) noteWindup(state, mobOfUnit(state, sandbox, attackTelemetry.targetId));
    for (const event of events) acceptCombatEvent(state, sandbox, event);
    // Every press gives only one attack. If the hero has already started walking, it continues to walk.
    const { phase, targetId } = sandbox.hero.autoAttack;
    const hasStruck = attackTelemetry.committed || phase === 'backswing';
    // Not sent while the attack input is set, so a held attack can go on.
    if (hasStruck && !input.attack && targetId !== null) sandbox.dispatchCommand({ type: 'Stop' });
    // Runs after the events, so mobs killed in this tick are already marked dead and are skipped.
    takeBackMobs(state, sandbox);
  }
}

function noteWindup(state: WorldState, target: WorldMob | undefined): void {
  enterCombat(state);
  // The hero enters combat even if the target is no living mob, but then keeps its facing and
  // nothing is reported.
  if (!target) return;
  state.player.facing = facingTo(state.player, target);
  reportCommand(state, {}, target);
}

function acceptCombatEvent(state: WorldState, sandbox: CombatSandbox, event: MatchEvent): void {
  const heroId = sandbox.hero.id;
  switch (event.type) {
    case 'Cast':
      if (event.casterId === heroId) acceptCast(state, sandbox, event);
      break;
    case 'Heal':
      if (event.targetId === heroId && !event.isMana)
        state.pushEventAbove(state.player, 1.5, { kind: 'heal', value: event.amount, color: '#6AD0B4' });
      break;
    case 'MissileSpawn':
      if (event.ownerId === heroId) mirrorMissile(state, sandbox, event);
      break;
    case 'MissileHit':
      // A piercing missile flies on after a hit, so its projectile stays. The id must be built as
      // in mirrorMissile, or the projectile would not be found.
      if (event.reason !== 'pierced')
        state.projectiles = state.projectiles.filter(({ id }) => id !== `core_${event.missileId}`);
      break;
    case 'Damage':
      // Hits on anything but a living mob, such as the hero, arrive without a mob and are ignored
      // by acceptMobHit.
      acceptMobHit(state, mobOfUnit(state, sandbox, event.targetId), event);
      break;
    default:
  }
}

function acceptCast(state: WorldState, sandbox: CombatSandbox, event: CastEvent): void {
  // The slot comes either as an index into SKILL_KEYS or as the key itself. An index outside the
  // list gives undefined, and the cast is ignored.
  const slot = typeof event.slot === 'number' ? SKILL_KEYS[event.slot] : event.slot;
  if (!slot) return;
  const { player, simTimeSec: time } = state;
  const skill = state.heroProfile.skills[slot];
  const target = mobOfUnit(state, sandbox, event.targetId);
  const { x, y } = event;
  // The point of the cast wins over the target's position. With neither, the aim is the player's
  // own position, and the distance check below leaves the facing unchanged.
  const aim = x !== undefined && y !== undefined ? sandbox.coreToScene(x, y) : (target ?? player);
  hastenCooldown(state, slot);
  if (groundDistance(player, aim) > 0.01) player.facing = facingTo(player, aim);
  enterCombat(state);
  state.lastSkillCast = { slot, time, skill, aimX: aim.x, aimZ: aim.z };
  state.lastSkillCastTime = time;
  recordComboToken(state, slot);
  state.pushEventAbove(player, 1.2, {
    kind: 'skill_cast',
    slot,
    heroId: player.heroId,
    targetX: aim.x,
    targetZ: aim.z,
    targetId: target?.id,
    radius: skill.radiusM,
    color: skill.color,
    label: skill.nameZh,
  });
}

function hastenCooldown(state: WorldState, slot: SkillKey): void {
  const { activity } = state;
  const { cooldowns } = state.player;
  if (!activity) return;
  // With unlimited dojo casts, a cooldown is cut to at most 1.4 seconds. Otherwise haste divides
  // it: 6 seconds with a bonus of 50 percent become 4.
  cooldowns[slot] = activity.dojoInfiniteCd
    ? Math.min(cooldowns[slot], DOJO_COOLDOWN_SEC)
    : cooldowns[slot] / (1 + activity.hasteBonusPct / 100);
  pushCooldowns(state);
}

/** For display only; hits are calculated by the sandbox. */
function mirrorMissile(state: WorldState, sandbox: CombatSandbox, missile: MissileSpawnEvent): void {
  const { player } = state;
  // The sandbox's y axis runs against the world's z axis, hence the minus sign of vz. The lifetime
  // is distance by speed, both in sandbox units: 900 at a speed of 1800 lasts 0.5 seconds. The
  // divisor is at least 1, so a missile at rest does not divide by zero.
  state.projectiles.push({
    id: `core_${missile.missileId}`,
    fromPlayer: true,
    heroId: player.heroId,
    ...sandbox.coreToScene(missile.x, missile.y),
    y: player.y + 1,
    vx: coreToMeters(missile.vx),
    vz: -coreToMeters(missile.vy),
    ttl: missile.maxDist / Math.max(1, hypot(missile.vx, missile.vy)),
    radius: coreToMeters(missile.radius),
    damage: 0,
    cc: 'none',
    ccDuration: 0,
    pierce: false,
    hitIds: [],
    color: state.heroProfile.accentColor,
  });
}

function acceptMobHit(state: WorldState, mob: WorldMob | undefined, hit: DamageEvent): void {
  if (!mob || hit.amount <= 0) return;
  state.player.lastCombatAtSec = state.simTimeSec;
  if (hit.isAutoAttack) {
    recordComboToken(state, 'A');
    // A skill cast at second 10 pairs with an auto attack that lands at 10.8, but not with one at
    // 11.
    if (state.simTimeSec - state.lastSkillCastTime <= FAST_WEAVE.windowSec) creditFastWeave(state);
  }
  // Without a known health before the hit, the amount is not capped here. The cap matters for
  // dummies, as damageMob does not limit their loss.
  damageMob(state, mob, Math.min(hit.preHp ?? Infinity, hit.amount), hit.isCrit);
}

function creditFastWeave(state: WorldState): void {
  const { activity } = state;
  // Forgets the cast, so that a second auto attack cannot earn the bonus for it again.
  state.lastSkillCastTime = NEVER_SEC;
  state.style.fastQaCount++;
  state.totalFastQa++;
  if (activity) {
    activity.fastQaCount++;
    activity.score += FAST_WEAVE.score;
  }
  addStylePoints(state, FAST_WEAVE.style, '光速QA', '#DFB658');
  advanceBounty(state, 'bounty_fast_qa', 1);
  if (state.totalFastQa >= FAST_WEAVE.countForTitle) unlockTitle(state, 'title_fast_qa');
}

function mobOfUnit(
  state: WorldState,
  sandbox: CombatSandbox,
  unitId: number | null | undefined,
): WorldMob | undefined {
  return unitId ? findLivingMob(state, sandbox.enemyId(unitId)) : undefined;
}
