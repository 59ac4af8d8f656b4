/*
 * Advances the world by one step of dt seconds, with all lasting state kept in the WorldState
 * passed in. The joystick is checked once by readStick, and its result then serves the roll,
 * gathering, flight and combat. Timers run before the player acts; movement comes before combat
 * and hazards, and pickups, the activity and local mobs come last. A roll spans several steps:
 * startRoll stores dashVelocity and dashTimer on the state, and rollOrFly uses them up. A dead
 * player takes a shorter path, in which only the clock, the chosen target and the respawn are
 * handled.
 */
import { advanced, facingVector } from '#adventure/common/ground-geometry';
import { countDown } from '#adventure/common/run-arithmetic';
import { worldRegions } from '#adventure/world/catalog/regions';
import { stepActivity } from '#adventure/world/state/activities/activity-runner';
import { stepPickups } from '#adventure/world/state/activities/pickups';
import { placePlayer, refillPlayer, setPlayerDown, stopGathering } from '#adventure/world/state/bodies';
import { stepProjectiles, stepTelegraphs } from '#adventure/world/state/fight/hazards';
import { resetCombat } from '#adventure/world/state/fight/live-sandbox';
import { stepLocalMobs } from '#adventure/world/state/fight/local-mobs';
import {
  addStylePoints,
  checkPerfectDodgeWindow,
  decayStyle,
  triggerPerfectDodge,
} from '#adventure/world/state/fight/style';
import { advanceCombat } from '#adventure/world/state/fight/world-combat';
import { followGatherInput, regrowNodes, stepGathering } from '#adventure/world/state/progress/gathering';
import {
  STICK_AT_REST,
  STICK_DEAD_ZONE,
  type Stick,
  type WorldStepInput,
} from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { atan2, hypot } from '#core/kernel/deterministic-math';
import { lerp } from '#core/kernel/geometry';
import type { ScenePoint } from '#core/sessions/arena-scene';

const DAY_SEC = 360;
/** Longer joystick vectors are invalid. */
const LONGEST_STICK = 1.05;
const ROLL = {
  cooldownSec: 3.8,
  dojoCooldownSec: 1.2,
  invulnSec: 0.4,
  perfectInvulnSec: 0.52,
  speed: 28,
  durationSec: 0.22,
  leastStick: 0.1,
};
const FLIGHT = { speed: 22.5, altitude: 5.4, climbRate: 7 };

/** The only function that advances the world's time. While the player is dead, nothing else moves. */
export function stepWorld(state: WorldState, input: WorldStepInput, dt: number): void {
  const { player } = state;
  state.simTimeSec += dt;
  // A share of the day that wraps at 1: 90 seconds add 0.25, so 0.9 becomes 0.15.
  state.timeOfDay = (state.timeOfDay + dt / DAY_SEC) % 1;
  if (input.targetId !== undefined) player.activeTargetId = input.targetId;
  if (!player.alive) {
    awaitRespawn(state, dt);
    return;
  }
  if (input.toggleFlight) toggleFlight(state);
  // Timers run before the dodge is tested, so a cooldown that ends in this step already allows a
  // roll, and the invulnerability a roll grants loses no time until the next step.
  stepTimers(state, dt);
  decayStyle(state, dt);

  const stick = readStick(state, input);
  if (input.dodge && !player.flying && player.dodgeCooldown <= 0 && player.stunTimer <= 0)
    startRoll(state, stick);
  followGatherInput(state, input, stick.length);
  if (player.stunTimer <= 0 && player.stasisTimer <= 0) rollOrFly(state, stick, dt);
  // Closes a share of the remaining gap in each step, about 0.12 of it at 60 steps a second. The
  // cap of 1 keeps a long step from overshooting the target altitude.
  player.flightAlt = lerp(
    player.flightAlt,
    player.flying ? FLIGHT.altitude : 0,
    Math.min(1, FLIGHT.climbRate * dt),
  );
  player.y = player.groundY + player.flightAlt;
  stepGathering(state, dt);

  advanceCombat(state, input, dt, stick);
  regrowNodes(state, dt);
  stepProjectiles(state, dt);
  stepTelegraphs(state, dt);
  // The player was alive at the top of the step, so they can only have fallen in the calls above.
  if (!player.alive) return;
  stepPickups(state, dt);
  stepActivity(state, dt);
  stepLocalMobs(state, dt, state.onlineAuthoritative);
}

function awaitRespawn(state: WorldState, dt: number): void {
  const { player } = state;
  player.respawnTimer = countDown(player.respawnTimer, dt);
  // On the step in which the timer runs out the player is revived, but stepWorld still returns
  // early; the rest of the world moves again from the next step.
  if (player.respawnTimer > 0) return;
  resetCombat(state);
  player.alive = true;
  setPlayerDown(state, worldRegions[player.region].spawnPoint);
  refillPlayer(player);
}

function toggleFlight(state: WorldState): void {
  const { player } = state;
  if (state.flightLockSec > 0) {
    addStylePoints(state, 0, '战斗中不可御剑，脱战 3 秒后可起飞', '#fbbf24');
    return;
  }
  player.flying = !player.flying;
  if (player.flying) stopGathering(player);
}

function stepTimers(state: WorldState, dt: number): void {
  const { player, banner } = state;
  const { itemCooldowns } = player;
  for (const id in itemCooldowns) itemCooldowns[id] = countDown(itemCooldowns[id]!, dt);
  player.dodgeCooldown = countDown(player.dodgeCooldown, dt);
  player.invulnTimer = countDown(player.invulnTimer, dt);
  // The guard makes the reset happen once, as the buff runs out. Without it, a shield held while
  // no speed buff is running would be wiped in every step.
  if (player.speedBuffTimer > 0) {
    player.speedBuffTimer = countDown(player.speedBuffTimer, dt);
    if (player.speedBuffTimer === 0) player.speedBuffPct = player.shield = 0;
  }
  if (banner) {
    banner.ttl -= dt;
    if (banner.ttl <= 0) state.banner = null;
  }
}

function readStick(state: WorldState, { moveX: x, moveZ: z }: WorldStepInput): Stick {
  const length = hypot(x, z);
  // A NaN length fails this test too, so it is counted as a clamp and ends as a stick at rest. A
  // finite (3, 4) has length 5 and becomes (0.6, 0.8).
  if (length <= LONGEST_STICK) return { x, z, length };
  state.antiCheatClamps++;
  return Number.isFinite(length) ? { x: x / length, z: z / length, length: 1 } : STICK_AT_REST;
}

/** The length of the roll depends on how far the joystick is tilted. */
function startRoll(state: WorldState, stick: Stick): void {
  const { player } = state;
  const isPerfect = checkPerfectDodgeWindow(state);
  // Lengths up to 1.05 pass readStick unchanged, so they are cut to 1 here, while shorter ones
  // keep their tilt: 0.5 rolls at 14 instead of 28.
  const direction =
    stick.length > ROLL.leastStick
      ? scaled(stick, 1 / Math.max(1, stick.length))
      : facingVector(player.facing);
  player.dodgeCooldown = state.activity?.dojoInfiniteCd ? ROLL.dojoCooldownSec : ROLL.cooldownSec;
  player.invulnTimer = isPerfect ? ROLL.perfectInvulnSec : ROLL.invulnSec;
  player.facing = atan2(direction.x, direction.z);
  stopGathering(player);
  state.dashVelocity = scaled(direction, ROLL.speed);
  state.dashTimer = ROLL.durationSec;
  state.pushEventAbove(player, 0.8, {
    kind: 'dodge',
    dodgeInput: true,
    heroId: player.heroId,
    color: '#7dd3fc',
  });
  if (isPerfect) triggerPerfectDodge(state);
}

/** Walking is simulated by the sandbox. */
function rollOrFly(state: WorldState, stick: Stick, dt: number): void {
  const { player } = state;
  if (state.dashTimer > 0) {
    state.dashTimer = countDown(state.dashTimer, dt);
    placePlayer(player, advanced(player, state.dashVelocity, dt));
  } else if (player.flying && stick.length > STICK_DEAD_ZONE) {
    player.facing = atan2(stick.x, stick.z);
    // The stick is not normalised, so half a tilt flies at half speed.
    placePlayer(player, advanced(player, stick, FLIGHT.speed * player.flightSpeedMult * dt));
  } else placePlayer(player, player);
}

function scaled({ x, z }: ScenePoint, factor: number): ScenePoint {
  return { x: x * factor, z: z * factor };
}
