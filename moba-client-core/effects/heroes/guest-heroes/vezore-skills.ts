/*
 * Draws four skills of one hero from shared pieces. Each function in the list takes a cast, builds
 * a group placed and turned by the cast's position and yaw, and hands it to `vfx.addEffect` with a
 * life in seconds and a callback that moves and ages it each frame. Streaks, ground sigils,
 * flashes and bursts are left to helpers that take the same cast. In the callbacks, `p` is the
 * elapsed share of the life, used for positions and fading, while `dt` drives spins at a steady
 * speed.
 */
import { Group } from 'three';
import { sweep } from '#client/effects/heroes/guest-heroes/common-skills';
import { BLOOD_HEX, burst, type PaletteCast } from '#client/effects/heroes/guest-heroes/palette-bursts';
import {
  blade,
  spawnGroundSigil,
  spawnImpactFlash,
  spawnStreak,
  spiral,
  swell,
} from '#client/effects/heroes/guest-heroes/palette-pieces';
import { age, ahead, groupAt, put } from '#client/effects/heroes/timed-effects';
import { TURN } from '#core/kernel/geometry';

/** The four skills of an assassin, which replace the common ones. */

const FULL_SWEEP = { arcs: [1.88, 1.65], scrolls: [3.4, 3.8], life: 0.54, pace: 1.8, start: 0, turn: -TURN };

export const VEZORE_SKILLS = [
  throwStar,
  leaveShadow,
  (cast: PaletteCast) => sweep(cast, FULL_SWEEP),
  markForDeath,
];

function throwStar(cast: PaletteCast): void {
  const { vfx, palette, pos, yaw } = cast;
  const star = new Group();
  const root = groupAt(ahead(pos, yaw, 0.55, 1.08), yaw).add(star);
  const point = blade(cast, [0.14, 0.58, 0.52, 24, 0.02], [palette.secondaryHex, 0.98, 4.2]);
  // Clones of a three.js mesh share its material, so `point` is never added to the scene itself:
  // ageing it below fades all three blades at once.
  for (let k = 0; k < 3; k += 1) put(star, point.clone(), { order: 33, turn: [0, (TURN * k) / 3, 0] });
  vfx.addEffect(root, 0.48, (p, dt) => {
    // The root is already turned by the yaw, so moving along local z is flying forward: 3.2 at
    // half the life, 6.4 at its end.
    star.position.z = 6.4 * p;
    star.rotation.y += 26 * dt;
    age(point, 0.85 * p);
  });
  spawnStreak(cast, {
    colors: [palette.primaryHex, palette.secondaryHex],
    opacity: 0.76,
    size: [0.46, 5.2],
    at: [3.1, 0.08],
    life: 0.48,
    narrowsBy: 0.25,
    fadePower: 1.4,
    // Reaches full length at p = 1 / 4.2, about 0.11 s into the 0.48 s life, and then stays there.
    lengthAt: (p) => Math.min(1, 4.2 * p),
  });
  burst(cast, 'star');
}

function leaveShadow(cast: PaletteCast): void {
  const { vfx, palette, pos } = cast;
  spawnGroundSigil(cast, pos, [1.55, 0.72, 0, 0.82]);
  spawnStreak(cast, {
    colors: [palette.deepHex, palette.secondaryHex],
    opacity: 0.84,
    size: [0.95, 3.6],
    at: [-1.4, 0.09],
    order: 26,
    life: 0.42,
    narrowsBy: 0.35,
    fadePower: 1,
    lengthAt: (p) => 0.55 + 0.75 * p,
  });
  const root = groupAt(pos);
  const ribbon = put(
    root,
    spiral(cast, [0.95, 0.42, 1.95, 0.85, 0.16, 36, 0], [palette.secondaryHex, 0.88]),
    { order: 32, y: 0.06 },
  );
  vfx.addEffect(root, 0.56, (p, dt) => {
    ribbon.rotation.y += 7.5 * dt;
    // Grows from 0.75 to 1.2 of its size over the life.
    ribbon.scale.setScalar(0.75 + 0.45 * p);
    age(ribbon, p);
  });
  burst(cast, 'shadow');
}

function markForDeath(cast: PaletteCast): void {
  const { vfx, pos, yaw } = cast;
  spawnGroundSigil(cast, pos, [2.65, 1.35, 0.45, 0.9]);
  const root = groupAt(ahead(pos, yaw, 0, 1.12), yaw);
  const cut = blade(cast, [0.95, 2.45, 1.15, 44, 0.16], [BLOOD_HEX, 0.96, 4.5]);
  // Two opposite rolls of 0.62 radians, about 36 degrees each, cross the blades. Both clones fade
  // through the material of `cut`.
  for (const roll of [-0.62, 0.62]) put(root, cut.clone(), { order: 34, turn: [0, 0, roll] });
  vfx.addEffect(root, 0.98, (p, dt) => {
    root.scale.setScalar(swell(p, 0.22, 1.35, 0.9, 0.42));
    root.rotation.y += 5.2 * dt;
    age(cut, 0.92 * p);
  });
  spawnImpactFlash(cast, root.position, { sizeM: 2.15, durationSec: 0.3 });
  // The second, larger flash comes 0.06 s before the crossed blades end at 0.98 s.
  vfx.schedule(0.92, () =>
    spawnImpactFlash(cast, ahead(pos, yaw, 0, 1.15), { sizeM: 2.85, durationSec: 0.36 }),
  );
  burst(cast, 'mark');
}
