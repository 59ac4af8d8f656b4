/*
 * Keeps the effects of Vagner in step with the match and can also play single casts. `spawn`
 * creates an effect from given points, while `syncOrb`, `syncZone` and `syncLiveWindup` take the
 * current state and update an effect that is already tracked under its key instead of creating
 * another. The disc of the swap and the vortex after it are linked by the caster's id: `syncZone`
 * ends the disc and notes the key of the vortex, and `syncLiveWindup` starts no disc while that
 * vortex is tracked. The preview sends its own clock through the same disc and the same `spawn`.
 */
import type { Object3D, Vector3 } from 'three';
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
import {
  createFireRing,
  createIgnition,
  createOrb,
  createSwap,
} from '#client/effects/heroes/vagner/vagner-casts';
import { buildVagnerForm, type VagnerForm } from '#client/effects/heroes/vagner/vagner-forms';
import {
  createVagnerPieceMaterial,
  VAGNER_DISK_RIM,
  type VagnerPiece,
} from '#client/effects/heroes/vagner/vagner-shaders';
import { groundPoint } from '#client/effects/system/effect-stage';
import { coreFacingToSceneYaw } from '#client/platform/scene-coordinates';
import { VAGNER } from '#core/heroes/data/heroes/vagner';
import { isWithin } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import type { ClientProjectile, ZoneRecord } from '#shared/view/battle-objects';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { zoneVfxWireId } from '#shared/wire/template-ids';

const FAMILY: CastFamily<VagnerForm, VagnerPiece> = {
  name: 'vagner',
  sparkCapacity: 512,
  densities: { low: 0.35, medium: 0.65 },
  shortestSec: 0.05,
  fadeSec: 0.16,
  discLiftM: 0.084,
  discOrder: 16,
  unculled: ['bolt'],
  createForm: buildVagnerForm,
  createMaterial: createVagnerPieceMaterial,
};

const FIRE_RING = zoneVfxWireId('vagner_e_zone');
/**
 * `syncZone` takes every zone that is not a fire ring for a swap, so it must be given zones of
 * these two kinds only.
 */
export const VAGNER_ZONES: readonly number[] = [FIRE_RING, zoneVfxWireId('vagner_r_origin')];
export const VAGNER_HAND_M = 1.17;

/**
 * Its distances are in core units, and a hundred of them make one metre of the scene. Hence the
 * divisions by 100 below.
 */
const SWAP = VAGNER.skills.R;
const SWAP_CAST_ID = 4;
/**
 * Gives the disc of the preview the key `windup-1`, apart from the discs of units with other ids.
 */
const PREVIEW_ID = -1;
const ORB_HEIGHT_M = 1.22;
/** While he is closer than this to the vortex, the frames have not shown his swap yet. */
const STILL_THERE = 50;

/** The remaining cast time in the frames is rounded to tenths of a second. */
const CAST_ROUNDING = 0.1 / SWAP.castTime;

/**
 * The effects of Vagner: lightning for his attacks, fire for his first and third skill, a vortex and two
 * portals for his swap.
 */
export class VagnerVfx extends TrackedCasts<VagnerForm, VagnerPiece> {
  /** The key of each caster's last vortex. */
  private readonly swapKeys = new Map<number, string>();
  /**
   * `elapsed` is in seconds. The vectors are the caller's own and are read until the swap is
   * launched, so they must not be changed before.
   */
  private swapPreview: { elapsed: number; origin: Vector3; yaw: number; enemy: Vector3 } | undefined;

  constructor(parent: Object3D, quality: HeroEffectQuality = 'high') {
    super(parent, quality, FAMILY);
  }

  /** The second skill has no effect of its own; its shield and haste are shown by the status effects. */
  spawn(kind: CastKind, from: Vector3, to: Vector3, given: CastOptions = {}): void {
    // A given yaw wins. Otherwise he looks from `from` to `to`, where 0 points along +z: a target
    // 3 m away along +x gives π/2.
    const options = { ...given, yaw: given.yaw ?? Math.atan2(to.x - from.x, to.z - from.z) };
    if (kind === 'AA') createOrb(this, from, to, options);
    else if (kind === 'Q') this.ignite(options.muzzle ?? raised(from, VAGNER_HAND_M), to);
    else if (kind === 'E') createFireRing(this, from, options);
    else if (kind === 'R') createSwap(this, from, to, options);
  }

  ignite(muzzle: Vector3, target: Vector3): void {
    createIgnition(this, muzzle, target);
  }

  /** Windup and swap, for views outside a match. */
  previewSwap(origin: Vector3, yaw: number, enemyPos: Vector3): void {
    this.swapPreview = { elapsed: 0, origin, yaw, enemy: enemyPos };
    // Shows the disc at once and not only after the next `update`.
    this.stepPreview(0);
  }

  syncOrb(projectile: ClientProjectile, shown: ShownUnits, target?: Vec2): void {
    const { id, x, y, ownerId, traveled } = projectile;
    const key = `AA${id}`;
    const wayLeft = wayLeftOf(projectile, target);
    const orb = this.tracked.get(key);
    if (orb) {
      // An orb that is already tracked is only moved, so its muzzle is looked up just once, when
      // it is created.
      groundPoint(x, y, ORB_HEIGHT_M, orb.group.position);
      keepFlying(orb, traveled, wayLeft);
      return;
    }
    const at = groundPoint(x, y, ORB_HEIGHT_M);
    const muzzle = isFresh(projectile, wayLeft) ? shown.getUnitMuzzleWorldPosition(ownerId) : null;
    // Start and end are the same point because the later calls move the orb along with its
    // projectile.
    const cast = createOrb(this, at, at, { muzzle, key });
    if (muzzle) cast.launch = launchFrom(muzzle, at, traveled);
  }

  syncZone(
    zone: ZoneRecord,
    units: readonly InterpolatedUnit[],
    enemy: boolean,
    remainSec = zone.remainSec,
  ): void {
    const key = `${zone.subType === FIRE_RING ? 'E' : 'R'}${zone.id}`;
    // A known zone only gets its new remaining time. Place, yaw, landing point and the caught
    // enemies therefore stay as they were when the zone was first seen.
    if (this.prolong(key, remainSec)) return;
    const centre = groundPoint(zone.x, zone.y);
    const yaw = coreFacingToSceneYaw(zone.facing);
    const options = { key, durationSec: remainSec, enemy, radiusM: zone.radius / 100, yaw };
    if (zone.subType === FIRE_RING) {
      createFireRing(this, centre, options);
      return;
    }
    const { x, y } = zone.blinkLanding ?? landingOf(zone, units);
    // The vortex takes the place of the disc. Without the key noted below, `syncLiveWindup` could
    // start a new disc while the frames still show the cast.
    this.cancelRWindup(zone.ownerId);
    this.swapKeys.set(zone.ownerId, key);
    createSwap(this, centre, groundPoint(x, y), { ...options, enemies: pulledBy(zone, units) });
  }

  syncLiveWindup(
    { id, x, y, visible, alive, castSkillId, castRemainSec }: InterpolatedUnit,
    enemy: boolean,
  ): void {
    if (!visible || !alive || castSkillId !== SWAP_CAST_ID) this.cancelRWindup(id);
    else if (!this.tracked.has(this.swapKeys.get(id) ?? '')) {
      // With a quarter of the cast time left this is 0.75. It stops short of 1 because
      // `syncRWindup` removes the disc at 1, and the disc has to last until the vortex comes.
      const progress = Math.min(0.999, 1 - castRemainSec / SWAP.castTime);
      const windup = this.tracked.get(`windup${id}`);
      // He has finished the cast and may already be elsewhere. The disc stays full at its place until the
      // vortex replaces it.
      if (windup && progress < windup.time.value - CAST_ROUNDING) windup.seen = true;
      else this.syncRWindup(id, groundPoint(x, y), progress, SWAP.radius / 100, enemy);
    }
  }

  syncRWindup(id: number, pos: Vector3, progress: number, radiusM: number, enemy = false): void {
    if (progress >= 1) {
      this.cancelRWindup(id);
      return;
    }
    const cast = this.tracked.get(`windup${id}`) ?? this.beginWindup(`windup${id}`);
    // The position is copied, so the caller may reuse `pos`.
    cast.group.position.copy(pos);
    // The scale is chosen so that the part of the disc at `VAGNER_DISK_RIM` lies exactly at
    // `radiusM`.
    this.charge(cast, progress, radiusM / VAGNER_DISK_RIM, enemy);
  }

  cancelRWindup(id: number): void {
    this.retire(this.tracked.get(`windup${id}`));
  }

  override update(dtSec: number): void {
    // The preview moves first, so that the base class already works with the new charge in this
    // frame.
    if (dtSec > 0) this.stepPreview(dtSec);
    super.update(dtSec);
  }

  override clear(): void {
    // Otherwise the next `update` would bring the disc back.
    this.swapPreview = undefined;
    super.clear();
  }

  private beginWindup(key: string): Cast {
    // With a duration of 1, the time of this cast is the share of the windup, as `syncRWindup`
    // receives it.
    const cast = this.begin('windup', 1, { key });
    cast.warning = this.disk(cast, 'warning', 1);
    return cast;
  }

  private stepPreview(dtSec: number): void {
    if (!this.swapPreview) return;
    const { origin, yaw, enemy } = this.swapPreview;
    this.swapPreview.elapsed += dtSec;
    // The small addition makes up for rounding in the sum. Ten steps of 0.1 s add up to
    // 0.9999999999999999, which would end a cast of 1 s one frame late.
    const progress = (this.swapPreview.elapsed + 1e-6) / SWAP.castTime;
    this.syncRWindup(PREVIEW_ID, origin, progress, SWAP.radius / 100);
    if (progress < 1) return;
    this.swapPreview = undefined;
    // The preview is already cleared here, so the callback uses the values that were read from it
    // above.
    this.queueLaunch(0, () => this.spawn('R', origin, fullLeap(origin, yaw), { yaw, enemies: [enemy] }));
  }
}

/** He always leaps this far, even if the aimed point is closer. */
export function fullLeap(origin: Vector3, yaw: number): Vector3 {
  return ahead(origin, yaw, SWAP.range / 100);
}

/** A wall may have shortened his leap, so his visible position counts more than the aimed point. */
function landingOf(zone: ZoneRecord, units: readonly InterpolatedUnit[]): Vec2 {
  const caster = units.find(({ id }) => id === zone.ownerId);
  // Within 50 units of the vortex he counts as not yet moved, and the full leap along the facing
  // of the zone is assumed instead.
  if (caster?.visible && !isWithin(caster, zone, STILL_THERE)) return caster;
  return { x: zone.x + SWAP.range * Math.cos(zone.facing), y: zone.y + SWAP.range * Math.sin(zone.facing) };
}

/** Heroes come first. */
function pulledBy(zone: ZoneRecord, units: readonly InterpolatedUnit[]): Vector3[] {
  const caught = units.filter(
    (unit) => unit.visible && unit.alive && unit.team !== zone.team && isWithin(unit, zone, zone.radius),
  );
  const heroes = caught.filter(({ kind }) => kind === 'hero');
  // Units of any other kind get no effect, even if they stand inside the radius.
  const others = caught.filter(({ kind }) => kind === 'minion' || kind === 'monster');
  return [...heroes, ...others].map(({ x, y }) => groundPoint(x, y));
}
