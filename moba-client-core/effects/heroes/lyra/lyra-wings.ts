/*
 * Builds a mirrored pair of wings with glowing tips and two cords, and returns a closure that
 * poses them all. The meshes are created once, and each call only changes their transforms and
 * visibility. Positions are kept relative to the cast's group, so the world positions of the
 * hero's sockets are converted by subtracting the group's position. That holds only while the
 * group is neither rotated nor scaled.
 */
import { Group, MathUtils, Vector3 } from 'three';
import { WING_TIP } from '#client/effects/heroes/lyra/lyra-forms';
import type { LyraCasts } from '#client/effects/heroes/lyra/lyra-sparks';
import { type Cast, type CastOptions, span } from '#client/effects/heroes/tracked-casts';

const { sin, min, PI } = Math;
const UP = new Vector3(0, 1, 0);
const SCRATCH = new Vector3();

/** Where the wings are attached, relative to her feet. */
export const BACK_SOCKET = { name: 'socket_back', x: 0, y: 1.31, z: -0.13 };

/**
 * Two wings on her back, and a cord from each hand to the ground. Returns a function that poses them: during
 * a windup they unfold with its progress, otherwise they move slowly with time.
 */
export function wings(vfx: LyraCasts, cast: Cast, { yaw = 0, hero }: CastOptions, isWindup: boolean) {
  const pair = new Group();
  pair.name = 'lyra_wings';
  pair.rotation.y = yaw;
  cast.group.add(pair);
  const back = hero?.getObjectByName(BACK_SOCKET.name);
  // Without a hero, or without the named sockets, the pose function uses fixed offsets instead.
  const sides = [-1, 1].map((side) => ({
    side,
    wing: vfx.mesh(cast, 'wing', 'wing', 26, pair),
    tip: vfx.mesh(cast, 'quad', 'flare', 28, pair),
    cord: vfx.mesh(cast, 'silk', 'silk', 26),
    hand: hero?.getObjectByName(side > 0 ? 'socket_hand_l' : 'socket_hand_r'),
    base: new Vector3(1.44 * side, 0.084, 0.97).applyAxisAngle(UP, yaw),
  }));

  return (t: number): void => {
    // During a windup `t` is the progress: at 0.52 the wings are half open and `spread` is 0.55.
    // Otherwise `t` is in seconds, and the spread swells to 1.065 at 0.27 and settles at 1 from
    // 0.54 on.
    const open = isWindup ? MathUtils.smoothstep(t, 0.04, 1) : 1;
    const spread = isWindup ? 0.1 + 0.9 * open : 1 + 0.065 * sin(PI * min(1, t / 0.54));
    if (back) {
      back.getWorldPosition(pair.position).sub(cast.group.position);
      back.getWorldQuaternion(pair.quaternion);
    } else pair.position.copy(BACK_SOCKET).applyAxisAngle(UP, yaw);
    pair.position.y += 0.064;
    pair.visible = open > 0.012 && hero?.visible !== false;
    for (const { side, wing, tip, cord, hand, base } of sides) {
      const sweep = 0.85 * (1 - open) + 0.08 + 0.073 * sin(3.5 * t);
      const lift = 0.055 * sin(3 * t) - 0.35 * (1 - open);
      // The sign of `side` mirrors one wing through a negative scale.
      wing.scale.set(side * spread, 0.19 + 0.81 * open, 1);
      wing.rotation.set(-0.09, side * sweep, side * lift);
      // Scale comes before rotation, as in the wing's own transform, so the flare stays on the
      // wing tip.
      tip.position.copy(WING_TIP).multiply(wing.scale).applyQuaternion(wing.quaternion);
      tip.scale.setScalar(0.128 * open);
      // Both sides share `SCRATCH`, so `span` has to use the hand position before the next side
      // overwrites it.
      if (hand) hand.getWorldPosition(SCRATCH).sub(cast.group.position);
      else
        SCRATCH.set(0.68 * side, -0.31, 0.16)
          .applyQuaternion(pair.quaternion)
          .add(pair.position);
      span(cord, SCRATCH, base, (0.58 + 0.1 * sin(3 * t)) * open);
      cord.scale.x *= side;
      // This can only hide the cord. It reappears only if `span` has set `visible` to true again.
      cord.visible &&= pair.visible && open > 0.28;
    }
  };
}
