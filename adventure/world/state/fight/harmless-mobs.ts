/*
 * Moves the two kinds of mobs that do not fight, training dummies and the treasure sprite. A dummy
 * is tied to its home point, while the sprite picks a flight step, may replace it with a turn home
 * or a blink, and then passes a check for being stuck. That check compares the step with the last
 * position kept on the world state.
 */
import { facingTo, groundDistance, pointAround } from '#adventure/common/ground-geometry';
import { countDown } from '#adventure/common/run-arithmetic';
import { clampMobPoint, homeOf, placeMob } from '#adventure/world/state/bodies';
import type { WorldMob } from '#adventure/world/state/world-records';
import type { WorldState } from '#adventure/world/state/world-state';
import { atan2, cos, sin } from '#core/kernel/deterministic-math';
import { lerp } from '#core/kernel/geometry';
import type { ScenePoint } from '#core/sessions/arena-scene';

const DUMMY = { walksFrom: 0.5, turnRate: 1.35, orbitX: 5.2, orbitZ: 3.8, restRadius: 0.3, slideRate: 1.4 };
const SPRITE = { weave: 0.85, weaveRate: 2.8, slowed: 0.5, range: 26, homewardTurn: 0.65 };
const BLINK = { firstSec: 4.5, cooldownSec: 7.5, within: 10.5, distance: 11.5, turn: 1.1 };
const STUCK = { leastMove: 0.08, patienceSec: 1.2, freedAt: 8, turn: 0.45 };

/** Moving dummies circle around their position; the others return to it after being pushed. */
export function stepTrainingDummy(state: WorldState, dummy: WorldMob, dt: number): void {
  const home = homeOf(dummy);
  if (dummy.moveSpeed > DUMMY.walksFrom) {
    // The place on the ellipse follows from the simulation time alone, so a push is undone in the
    // next step and moveSpeed merely selects this branch. A lap takes about 4.7 seconds.
    const angle = state.simTimeSec * DUMMY.turnRate;
    goTo(
      state,
      dummy,
      clampMobPoint(state, dummy, {
        x: home.x + cos(angle) * DUMMY.orbitX,
        z: home.z + sin(angle) * DUMMY.orbitZ,
      }),
    );
  } else if (groundDistance(dummy, home) > DUMMY.restRadius) {
    // At a step of 0.05 seconds this closes 7% of the remaining gap; the limit of 1 prevents
    // overshooting on long steps.
    const share = Math.min(1, DUMMY.slideRate * dt);
    placeMob(state, dummy, { x: lerp(dummy.x, home.x, share), z: lerp(dummy.z, home.z, share) });
  }
}

/** The sprite flees in curves near its starting point and blinks away if the player comes close. */
export function stepTreasureSprite(state: WorldState, sprite: WorldMob, dt: number): void {
  const { player } = state;
  const home = homeOf(sprite);
  const stride = sprite.moveSpeed * (sprite.slowTimer > 0 ? SPRITE.slowed : 1) * dt;
  // Straight away from the player, swinging up to 0.85 radians to either side.
  const flight = bearing(player, sprite) + SPRITE.weave * sin(SPRITE.weaveRate * state.simTimeSec);
  let point = pointAround(sprite, flight, stride);
  // Tested on the planned point, so the sprite turns before leaving its range. The extra angle
  // bends its way home into a curve.
  if (groundDistance(point, home) > SPRITE.range)
    point = pointAround(sprite, bearing(sprite, home) + SPRITE.homewardTurn, stride);
  sprite.blinkCooldown = countDown(sprite.blinkCooldown ?? BLINK.firstSec, dt);
  // A ready blink waits at 0 until the player is close. It replaces the step chosen above, even
  // one towards home.
  if (sprite.blinkCooldown === 0 && groundDistance(sprite, player) < BLINK.within) {
    sprite.blinkCooldown = BLINK.cooldownSec;
    point = pointAround(sprite, flight + (state.rand() < 0.5 ? BLINK.turn : -BLINK.turn), BLINK.distance);
    state.pushEventAbove(sprite, 1.5, { kind: 'dodge', label: '盗宝妖闪现!', color: '#fde047' });
  }
  // The old position is still needed inside the call and is overwritten only afterwards.
  state.goblinLastPos = freedIfStuck(state, clampMobPoint(state, sprite, point), home, dt);
  goTo(state, sprite, state.goblinLastPos);
}

function freedIfStuck(state: WorldState, point: ScenePoint, home: ScenePoint, dt: number): ScenePoint {
  const { goblinLastPos, activity } = state;
  const isStuck = goblinLastPos && groundDistance(point, goblinLastPos) < STUCK.leastMove;
  state.goblinStuckSec = isStuck ? state.goblinStuckSec + dt : 0;
  if (state.goblinStuckSec < STUCK.patienceSec) return point;
  state.goblinStuckSec = 0;
  if (activity) activity.goblinUnstuckCount++;
  // The direction from the stuck point to home is continued beyond home, so the sprite reappears
  // on the far side, 8 away and slightly off the line.
  return pointAround(home, bearing(point, home) + STUCK.turn, STUCK.freedAt);
}

function goTo(state: WorldState, mob: WorldMob, point: ScenePoint): void {
  // The facing has to be taken before the move, while the mob is still at its old place.
  mob.facing = facingTo(mob, point);
  placeMob(state, mob, point);
}

/** The angle from +x towards +z. */
function bearing(from: ScenePoint, to: ScenePoint): number {
  return atan2(to.z - from.z, to.x - from.x);
}
