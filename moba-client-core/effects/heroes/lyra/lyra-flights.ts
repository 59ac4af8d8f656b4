/*
 * Every effect here is a cast from `vfx.begin`: it gets its meshes, and a `step` callback that
 * poses them from the time since its start. A missile either moves itself from start to end or, if
 * it has a key, leaves its position to whoever tracks that key. Where `step(0, 0)` is called at
 * once, the cast has its proper pose before its first update.
 */
import { Group, type Vector3 } from 'three';
import { type LyraCasts, sparks } from '#client/effects/heroes/lyra/lyra-sparks';
import { aim, type Cast, raised, span } from '#client/effects/heroes/tracked-casts';
import { LYRA } from '#core/heroes/data/heroes/lyra';
import { clamp01 } from '#core/kernel/geometry';

/**
 * Lyra's missiles, and the threads that they leave. Points are in the scene, and above the ground unless
 * noted otherwise.
 */

export const LYRA_CHEST_M = 1.04;

/**
 * The cast on `form` widens its type, because `typeof LANCE` also describes the shuttle. `speed`
 * is in hundredths of a scene unit per second, as the 100 in `flight` shows.
 */
const LANCE = {
  kind: 'AA',
  name: 'lyra_orb',
  form: 'lance' as 'lance' | 'shuttle',
  speed: LYRA.projectileSpeed!,
  scale: 0.72,
  jewel: { x: 0.063, y: 0.071, z: 0.435 },
  flare: { scale: 0.32, z: 0.48 },
  trail: { width: 0.59, longestM: 2.6, sparks: 49 },
  iris: { life: 0.17, scale: 0.16, sparks: 5 },
};
const SHUTTLE: typeof LANCE = {
  kind: 'Q',
  name: 'lyra_shuttle',
  form: 'shuttle',
  speed: LYRA.skills.Q.speed,
  scale: 0.91,
  jewel: { x: 0.078, y: 0.071, z: 0.316 },
  flare: { scale: 0.24, z: 0 },
  trail: { width: 0.87, longestM: 8, sparks: 65 },
  iris: { life: 0.27, scale: 0.4, sparks: 12 },
};
/**
 * `crit` and `thread` change only what they list. A `thread` keeps the shuttle's form and
 * therefore its wings, but begins under a kind of its own.
 */
const SHOTS = {
  lance: LANCE,
  crit: { ...LANCE, scale: 0.89 },
  shuttle: SHUTTLE,
  thread: { ...SHUTTLE, kind: 'thread', scale: 0.38, trail: { width: 0.56, longestM: 8, sparks: 36 } },
};

export type LyraShot = keyof typeof SHOTS;

export interface FlightPlan {
  from: Vector3;
  to: Vector3;
  /** If set, the missile with this key determines the position. */
  key?: string;
  launchFlash: boolean;
}

/**
 * At a speed of 1500, a distance of 6 takes 600 / 1500 = 0.4 s, and very short flights still last
 * 0.12 s. A flight with a key has an infinite life, so it does not run out by itself. `from` is
 * cloned because `step` reads it throughout the flight, whereas `to` stays the caller's vector.
 */
export function flight(vfx: LyraCasts, shot: LyraShot, plan: FlightPlan): Cast {
  const { kind, name, form, speed, scale, jewel, flare, trail, iris } = SHOTS[shot];
  const { to, key } = plan;
  const from = plan.from.clone();
  const cast = vfx.begin(kind, key ? Infinity : Math.max(0.12, (100 * from.distanceTo(to)) / speed), { key });
  const { group } = cast;
  const body = new Group();
  body.name = name;
  body.scale.setScalar(scale);
  // `add` returns the group, so this places the group and leaves the body at its origin.
  group.add(body).position.copy(from);
  aim(group, from, to);
  vfx.mesh(cast, form, 'metal', 29, body);
  const gem = vfx.mesh(cast, 'jewel', 'crystal', 30, body);
  gem.scale.copy(jewel);
  vfx.mesh(cast, 'quad', 'flare', 32, body).translateZ(flare.z).scale.setScalar(flare.scale);
  const thread = vfx.mesh(cast, 'thread', 'thread', 26);
  if (form === 'shuttle') spreadWings(vfx, cast, body);
  // Has to come after the group is placed and aimed, since the iris copies its position and
  // rotation.
  if (plan.launchFlash) openIris(vfx, group, iris);
  cast.isFlight = true;
  cast.step = (time, dt) => {
    if (!key) group.position.lerpVectors(from, to, clamp01(time / cast.life));
    // `aim` also returns the distance flown, which limits the trail: a lance that has flown 10
    // still trails only 2.6.
    const length = Math.min(trail.longestM, aim(group, from, group.position));
    body.rotation.z = 0.48 + 0.49 * Math.sin(9.3 * time);
    gem.rotation.z = 13 * time;
    thread.visible = length > 0.008;
    thread.position.z = -length;
    // The thread reaches from `-length` to the missile at z = 0. A length of 0 is replaced by 1,
    // because a zero scale would make the matrix singular.
    thread.scale.set(1, trail.width, length || 1);
    sparks(vfx, cast, dt * trail.sparks, 'trail');
  };
  cast.step(0, 0);
  return cast;
}

/**
 * Swells to about 1.15 times `size` after 0.09 s, then shrinks to roughly 0.54 at the end.
 */
export function flash(vfx: LyraCasts, point: Vector3, size: number): void {
  const cast = vfx.begin('impact', 0.37);
  const { scale } = vfx.mesh(cast, 'quad', 'flare', 34);
  cast.group.position.copy(point);
  cast.step = (time) => void scale.setScalar(size * (1 + 0.23 * Math.sin(15 * time) - 0.84 * time));
  cast.step(0, 0);
  sparks(vfx, cast, 16, 'nova');
}

/**
 * The ends stay fixed, so the thread is spanned once and only its fade changes.
 */
export function afterimage(vfx: LyraCasts, from: Vector3, to: Vector3): void {
  const cast = vfx.begin('link', 0.36);
  span(vfx.mesh(cast, 'thread', 'thread', 26), from, to, 0.72);
  cast.step = (time) => {
    cast.fade.value = 1 - time / cast.life;
  };
}

/** A thread to a unit on the ground. To Lyra herself it would be too short to see. */
export function ribbon(vfx: LyraCasts, from: Vector3, to: Vector3): void {
  // The limit is a squared distance: targets nearer than about 0.92 to the raised point get no
  // thread.
  const target = raised(to, LYRA_CHEST_M);
  if (from.distanceToSquared(target) < 0.84) return;
  const cast = vfx.begin('ribbon', 0.49);
  const thread = vfx.mesh(cast, 'thread', 'thread', 27);
  const start = from.clone();
  span(thread, start, target, 1.43);
  cast.step = (time) => span(thread, start, target, 1.21 + 0.77 * Math.sin(6.3 * time));
}

/**
 * The wings are swept back in the direction of flight. A skill flies like a bird, a basic attack like a
 * needle.
 */
function spreadWings(vfx: LyraCasts, cast: Cast, body: Group): void {
  // The negative x scale mirrors the wing for the other side. The rotation turns the wing's y axis
  // toward -z, which is backward in flight.
  for (const side of [-1, 1]) {
    const wing = vfx.mesh(cast, 'wing', 'wing', 28, body);
    wing.rotation.x = -Math.PI / 2;
    wing.scale.set(0.55 * side, 0.55, 0.55);
  }
}

/**
 * A cast of its own, so the iris stays at the launch point while the missile leaves. A shuttle's
 * grows from 0.4 to about 0.93.
 */
function openIris(vfx: LyraCasts, shot: Group, iris: typeof LANCE.iris): void {
  const cast = vfx.begin('launch', iris.life);
  const { scale } = vfx.mesh(cast, 'quad', 'iris', 28);
  cast.group.position.copy(shot.position);
  cast.group.quaternion.copy(shot.quaternion);
  cast.step = (time) => void scale.setScalar(iris.scale + 1.95 * time);
  cast.step(0, 0);
  sparks(vfx, cast, iris.sparks, 'nova');
}
