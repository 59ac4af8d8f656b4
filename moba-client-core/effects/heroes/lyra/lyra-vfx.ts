/*
 * Draws a hero's basic attacks and skills as tracked casts, reached by two paths. One plays a
 * whole effect from a given start and end, with follow-ups chained to the end of each flight. The
 * other follows missiles and zones by id: the first sync creates a cast under a string key, later
 * syncs move or prolong it, and an impact or the finished area retires it. Both paths share the
 * same flights and areas, so the keys must be built the same way wherever a cast is created, found
 * or retired.
 */
import { MathUtils, type Object3D, type Vector3 } from 'three';
import {
  afterimage,
  flash,
  flight,
  LYRA_CHEST_M,
  type LyraShot,
  ribbon,
} from '#client/effects/heroes/lyra/lyra-flights';
import { createLyraForm, type LyraForm } from '#client/effects/heroes/lyra/lyra-forms';
import {
  createLyraMaterial,
  LYRA_DISK_RIM,
  type LyraShaderKind,
} from '#client/effects/heroes/lyra/lyra-shaders';
import { sparks } from '#client/effects/heroes/lyra/lyra-sparks';
import { wings } from '#client/effects/heroes/lyra/lyra-wings';
import { ahead, type HeroEffectQuality } from '#client/effects/heroes/timed-effects';
import {
  type Cast,
  type CastFamily,
  type CastKind,
  type CastOptions,
  isFresh,
  keepFlying,
  launchFrom,
  raised,
  type ShownUnits,
  TrackedCasts,
  wayLeftOf,
} from '#client/effects/heroes/tracked-casts';
import { groundPoint } from '#client/effects/system/effect-stage';
import { coreFacingToSceneYaw } from '#client/platform/scene-coordinates';
import { LYRA } from '#core/heroes/data/heroes/lyra';
import type { Vec2 } from '#core/model/basics';
import type { ClientProjectile, ZoneRecord } from '#shared/view/battle-objects';
import { zoneVfxWireId } from '#shared/wire/template-ids';

const FAMILY: CastFamily<LyraForm, LyraShaderKind> = {
  name: 'lyra',
  sparkCapacity: 640,
  densities: { low: 0.33, medium: 0.64 },
  shortestSec: 0.04,
  fadeSec: 0.18,
  discLiftM: 0.064,
  discOrder: 19,
  unculled: ['thread', 'silk'],
  createForm: createLyraForm,
  createMaterial: createLyraMaterial,
};

type AreaKind = 'E' | 'R';

const { skills } = LYRA;
/**
 * The `life` applies only when the caller gives no duration. The `burst` is requested once at the
 * start, and `sparksPerSec` is multiplied by the frame time in each step.
 */
const AREAS = {
  E: { shader: 'web', life: skills.E.rootDuration, burst: 36, sparksPerSec: 34 },
  R: { shader: 'tapestry', life: 3, burst: 70, sparksPerSec: 57 },
} as const;

/**
 * Maps the sub type of a zone to its skill and tells a warning from the finished area. A sub type
 * that is not in the map is drawn by `syncZone` as a finished R area.
 */
export const LYRA_ZONES: ReadonlyMap<number, { kind: AreaKind; isWindup: boolean }> = new Map([
  [zoneVfxWireId('lyra_e_web'), { kind: 'E', isWindup: false }],
  [zoneVfxWireId('lyra_r_tapestry'), { kind: 'R', isWindup: false }],
  [zoneVfxWireId('lyra_e_warning'), { kind: 'E', isWindup: true }],
  [zoneVfxWireId('lyra_r_warning'), { kind: 'R', isWindup: true }],
]);

export const LYRA_SKILL_MISSILE = 'hero_skill:lyra';
/** The thread to her web ends on the ground, not at a unit's chest. */
export const WEB_THREAD_DROP_M = 0.94;
const SHUTTLE_STYLE = 2;
const THREAD_STYLE = 3;
const HAND_M = 1.36;

/** The effects of Lyra: shuttles, threads, a web and a tapestry made of starlight. */
export class LyraVfx extends TrackedCasts<LyraForm, LyraShaderKind> {
  /** Where each missile in flight was first drawn. */
  private readonly starts = new WeakMap<Cast, Vector3>();

  constructor(parent: Object3D, quality: HeroEffectQuality = 'high') {
    super(parent, quality, FAMILY);
  }

  /** `from` and `to` are on the ground. */
  spawn(kind: CastKind, from: Vector3, to: Vector3, options: CastOptions = {}): void {
    const muzzle = options.muzzle?.clone() ?? raised(from, HAND_M);
    const target = raised(to, LYRA_CHEST_M);
    if (kind === 'AA') {
      const shot = flight(this, options.isCrit ? 'crit' : 'lance', {
        from: muzzle,
        to: target,
        launchFlash: true,
      });
      // A critical hit changes both the shot and the size of this closing flash.
      shot.complete = () => flash(this, target, options.isCrit ? 0.91 : 0.72);
    } else if (kind === 'Q') {
      // At most two further enemies get a thread. The threads start together from the first target
      // once the shuttle completes, and do not run from one enemy to the next.
      const next = (options.enemies ?? []).slice(0, 2).map((enemy) => raised(enemy, LYRA_CHEST_M));
      this.weave('shuttle', muzzle, target, next);
    } else if (kind === 'W') this.ribbon(muzzle, to);
    else if (kind === 'R') this.area('R', from, options);
    else {
      this.ribbon(muzzle, raised(to, -WEB_THREAD_DROP_M));
      this.area('E', to, options);
    }
  }

  ribbon(from: Vector3, to: Vector3): void {
    ribbon(this, from, to);
  }

  syncProjectile(missile: ClientProjectile, shown: ShownUnits, target?: Vec2): void {
    const { id, x, y, traveled, vfxKey, style } = missile;
    // `impact` builds the same key from the missile id, which is how it finds this cast again.
    const key = `flight${id}`;
    const wayLeft = wayLeftOf(missile, target);
    // From the second sync on, only the existing group is moved, by writing into its position.
    // Start, end and kind of shot stay as they were when the missile was first seen.
    const known = this.tracked.get(key);
    if (known) {
      groundPoint(x, y, LYRA_CHEST_M, known.group.position);
      keepFlying(known, traveled, wayLeft);
      return;
    }
    const at = groundPoint(x, y, LYRA_CHEST_M);
    const yaw = coreFacingToSceneYaw(missile.angle);
    // Any other vfx key is a basic attack. Among skill missiles only the thread style is singled
    // out, so each remaining style is drawn as a shuttle.
    const shot = vfxKey !== LYRA_SKILL_MISSILE ? 'lance' : style === THREAD_STYLE ? 'thread' : 'shuttle';
    const isNew = isFresh(missile, wayLeft);
    // Only a fresh missile may start at the hand. One that is first seen in mid-flight starts
    // where it is now, with no launch flash.
    const muzzle = isNew && shot !== 'thread' ? shown.getUnitMuzzleWorldPosition(missile.ownerId) : null;
    // A thread that jumps on starts at the enemy that it has just hit.
    const from = muzzle?.clone() ?? ahead(at, yaw, isNew && shot === 'thread' ? -traveled / 100 : 0);
    // Distances arrive in hundredths of a metre. Without a target, a missile with 450 left to
    // travel ends 4.5 metres ahead along its yaw.
    const to = target ? groundPoint(target.x, target.y, LYRA_CHEST_M) : ahead(at, yaw, wayLeft / 100);
    const cast = flight(this, shot, { from, to, key, launchFlash: !!muzzle });
    // The weak map lets the entry go together with its cast, so nothing has to delete it.
    this.starts.set(cast, from);
    if (muzzle) cast.launch = launchFrom(muzzle, at, traveled);
    else cast.group.position.copy(at);
  }

  /** `hitKind` is the style of the missile, or 0 for a basic attack. */
  impact(coreX: number, coreY: number, hitKind = 0, missileId?: number): void {
    const point = groundPoint(coreX, coreY, LYRA_CHEST_M);
    const cast = this.tracked.get(`flight${missileId}`);
    // Basic attacks pass a smaller number and leave no afterimage. The start is present because
    // `syncProjectile` stores one for each cast that it creates under this kind of key.
    if (cast && hitKind >= SHUTTLE_STYLE) afterimage(this, this.starts.get(cast)!, point);
    this.retire(cast);
    // The flash is shown even when no missile is tracked under the id.
    flash(this, point, hitKind === SHUTTLE_STYLE ? 1.02 : 0.73);
  }

  syncZone(area: ZoneRecord, enemy: boolean, hero?: Object3D, remainSec = area.remainSec): void {
    const { kind = 'R', isWindup } = LYRA_ZONES.get(area.subType) ?? {};
    const key = kind + area.id;
    // A finished area that is already shown only has its time extended. Warnings skip this,
    // because they need their progress recalculated on each sync.
    if (!isWindup && this.prolong(key, remainSec)) return;
    const centre = groundPoint(area.x, area.y);
    const options = { enemy, radiusM: area.radius / 100, yaw: coreFacingToSceneYaw(area.facing), hero };
    if (isWindup) {
      // With 0.2 of 0.8 seconds remaining the progress is 0.75. A `maxSec` of 0 falls back to the
      // cast time of the skill. The cap below 1 keeps `syncWindup` from removing the warning
      // before the area itself arrives.
      const progress = Math.min(0.999, 1 - remainSec / (area.maxSec || skills[kind].castTime));
      this.syncWindup(kind, area.ownerId, centre, progress, options);
      return;
    }
    // The warning has to go first, or it would remain visible under the new area.
    this.cancelWindup(kind, area.ownerId);
    this.area(kind, centre, { ...options, durationSec: remainSec }, key);
  }

  /**
   * Creates the warning on the first call and afterwards only moves and charges it. A progress of
   * 1 or more ends it, which matters for callers other than `syncZone`.
   */
  syncWindup(
    kind: AreaKind,
    ownerId: number,
    centre: Vector3,
    progress: number,
    options: CastOptions & { radiusM: number },
  ): void {
    if (progress >= 1) {
      this.cancelWindup(kind, ownerId);
      return;
    }
    // The key uses the owner, not the zone id, so that the finished area can remove the warning
    // although it is a different zone. An owner therefore has one warning per kind at a time.
    const key = `warning_${kind}${ownerId}`;
    let cast = this.tracked.get(key);
    if (!cast) {
      cast = this.begin(`warning_${kind}`, 1, { key });
      cast.warning = this.disk(cast, 'warning', 1);
      if (kind === 'R') cast.step = wings(this, cast, options, true);
    }
    cast.group.position.copy(centre);
    this.charge(cast, progress, options.radiusM / LYRA_DISK_RIM, !!options.enemy);
  }

  cancelWindup(kind: AreaKind, ownerId: number): void {
    this.retire(this.tracked.get(`warning_${kind}${ownerId}`));
  }

  /** A missile that leaves a thread behind and jumps on to the next targets. */
  private weave(shot: LyraShot, from: Vector3, to: Vector3, next: readonly Vector3[] = []): void {
    const isShuttle = shot === 'shuttle';
    flight(this, shot, { from, to, launchFlash: isShuttle }).complete = () => {
      flash(this, to, isShuttle ? 0.97 : 0.68);
      afterimage(this, from, to);
      for (const enemy of next) this.weave('thread', to, enemy);
    };
  }

  /**
   * Without a key from `syncZone` the area is not tied to a zone id. Radius and duration in the
   * options take precedence over the values of the skill.
   */
  private area(kind: AreaKind, centre: Vector3, options: CastOptions, key?: string): void {
    const { shader, life, burst, sparksPerSec } = AREAS[kind];
    const { radius, rootDuration } = skills[kind];
    const { radiusM = radius / 100, durationSec = life, enemy } = options;
    const cast = this.begin(kind, durationSec, { key, enemy });
    cast.group.position.copy(centre);
    this.disk(cast, shader, radiusM / LYRA_DISK_RIM);
    const poseWings = kind === 'R' ? wings(this, cast, options, false) : undefined;
    // Between `rootDuration` and 0.26 seconds later the factor for R falls from 1 to 0.63. It
    // multiplies the current fade, so the fade must be set anew before each step, or the darkening
    // would compound.
    cast.step = (time, dt) => {
      poseWings?.(time);
      // The tapestry remains after its root effect has ended, but becomes darker.
      if (kind === 'R')
        cast.fade.value *= 1 - 0.37 * MathUtils.smoothstep(time, rootDuration, rootDuration + 0.26);
      // At 60 frames per second the tapestry asks for 0.95 sparks a frame, so the amount is
      // usually a fraction.
      sparks(this, cast, dt * sparksPerSec, 'dust', 0.97 * radiusM);
    };
    // Poses the wings before the first frame is drawn. A time step of 0 requests no sparks.
    cast.step(0, 0);
    sparks(this, cast, burst, 'dust', 0.92 * radiusM);
  }
}
