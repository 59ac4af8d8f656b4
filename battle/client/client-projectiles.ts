/*
 * Animates missiles between the reports of their start and end. A spawn event creates or redirects
 * a projectile, which is then moved once per displayed frame until it has waited long enough at
 * its target, its target is dead, its range is spent, or it is removed from outside. Owners and
 * targets are looked up anew on each step, so a missile homes in on the position being displayed.
 * Each projectile has a timer under the same id, and the two are added and removed together.
 */
import { kindFromSnapshot } from '#battle/client/entity-view';
import type { MatchRoster } from '#battle/client/match-roster';
import { OFFLINE_INTERP_DELAY_MS } from '#battle/client/render-clock';
import type { UnitSampler } from '#battle/client/unit-sampler';
import { dist } from '#core/kernel/geometry';
import type { PlayTeam, Team, UnitKind } from '#core/model/basics';
import type { BattleTransport } from '#shared/transport/battle-transport';
import type { ClientProjectile } from '#shared/view/battle-objects';
import type { WireMissileSpawnEvent } from '#shared/wire/event-record';
import type { SnapshotDecodeState } from '#shared/wire/snapshot-state';
import { teamFromCode } from '#shared/wire/wire-teams';

/**
 * Values of the low byte of `vfxId`. Other values count as skills or unknown effects.
 */
const TURRET_SHOT = 1;
const MINION_SHOT = 2;
const BASIC_ATTACK = 3;
/**
 * Keeps a missile reported with speed 0 moving, as one without a target only disappears by
 * covering its range.
 */
const MIN_SPEED = 200;
const DEFAULT_RANGE = 1200;
const REAIMED_RANGE = 3000;
/** Basic attacks start at their owner's displayed position, unless that is farther away than this. */
const OWNER_NEARBY = 260;
/**
 * Basic attacks start this far ahead of the launch point, but at most 40% of the way to the
 * target: 40 at a distance of 100, the full 55 from 137.5 on.
 */
const MUZZLE_DISTANCE = 55;
/**
 * Up to this distance the direction to the target means nothing, so the reported angle is kept.
 */
const NO_DISTANCE = 0.1;
/** Events processed later than this are fast-forwarded. */
const LATE_SEC = 0.002;
const HIT_DISTANCE = 18;
/** A missile that has arrived is shown for this long while waiting for the report of its hit. */
const ARRIVAL_HOLD_SEC = 0.09;
/**
 * Flown beyond the range before removal: a range of 1200 ends at 1340.
 */
const OVERSHOOT = 140;

interface ProjectileTimer {
  /**
   * Counts down to 0; the missile stands still until then.
   */
  launchDelaySec: number;
  /**
   * Counts up while the missile sits on its target.
   */
  arrivalHoldSec: number;
}

/** What the projectiles read of the battle client. */
export interface ProjectileScene {
  readonly sampler: UnitSampler;
  readonly decodeState: SnapshotDecodeState;
  readonly roster: MatchRoster;
  readonly viewerTeam: PlayTeam;
  readonly transport: Pick<BattleTransport, 'mode'>;
}

/** The server only reports the start and end of a missile; the client animates the flight in between. */
export class ClientProjectiles {
  private readonly live = new Map<number, ClientProjectile>();
  private readonly timers = new Map<number, ProjectileTimer>();
  private readonly scene: ProjectileScene;

  constructor(scene: ProjectileScene) {
    this.scene = scene;
  }

  /**
   * The array is new, but the projectiles in it are the live ones and change with the next step.
   */
  list(): ClientProjectile[] {
    return [...this.live.values()];
  }

  get(missileId: number): ClientProjectile | undefined {
    return this.live.get(missileId);
  }

  clear(): void {
    this.live.clear();
    this.timers.clear();
  }

  remove(missileId: number): void {
    this.live.delete(missileId);
    this.timers.delete(missileId);
  }

  advanceAll(dtSec: number): void {
    // A step may remove the projectile being visited, which iterating a `Map` allows.
    for (const projectile of this.live.values()) this.advance(projectile, dtSec);
  }

  /** Starts a missile, or redirects an existing one with the same id. */
  spawn(event: WireMissileSpawnEvent, lateSec: number): void {
    const owner = this.find(event.ownerId, OWNER);
    // An id of 0 means no target. A turret's shot then takes the unit that the turret is shooting;
    // the final `undefined` replaces a leftover 0 or false.
    const targetId = event.targetId || (owner?.kind === 'turret' && owner.relatedId) || undefined;
    const from = this.launchPoint(event, owner);
    let { angle } = event;
    const target = targetId ? this.find(targetId, TARGET) : undefined;
    // A dead or unknown target counts as distance 0, which leaves the reported angle in place.
    const distance = target?.alive ? dist(from.x, from.y, target.x, target.y) : 0;
    if (target && distance > NO_DISTANCE) angle = Math.atan2(target.y - from.y, target.x - from.x);
    if (isBasicAttackShot(event)) {
      const ahead = distance > NO_DISTANCE ? Math.min(MUZZLE_DISTANCE, 0.4 * distance) : MUZZLE_DISTANCE;
      from.x += Math.cos(angle) * ahead;
      from.y += Math.sin(angle) * ahead;
    }

    const known = this.live.get(event.missileId);
    // A redirected missile keeps its look, team and style, as these are set on creation only. What
    // follows overwrites the flight data in both cases.
    const projectile = known ?? this.create(event, owner);
    projectile.x = from.x;
    projectile.y = from.y;
    projectile.angle = angle;
    projectile.targetId = targetId;
    projectile.ownerSubType = owner?.subType ?? projectile.ownerSubType;
    projectile.ownerX = owner?.x ?? from.x;
    projectile.ownerY = owner?.y ?? from.y;
    projectile.speed = Math.max(MIN_SPEED, event.speed);
    projectile.maxRange = event.maxRange || (known ? REAIMED_RANGE : DEFAULT_RANGE);
    projectile.traveled = 0;
    const launchDelaySec = known ? 0 : this.launchDelaySec();
    this.timers.set(event.missileId, { launchDelaySec, arrivalHoldSec: 0 });
    // Needs the timer set above, because a launch delay also uses up the late time. The missile
    // may already be gone afterwards.
    if (lateSec > LATE_SEC) this.advance(projectile, lateSec);
  }

  /** In a local match before its first sample, the owner is still displayed slightly in the past. */
  private launchDelaySec(): number {
    const { sampler, transport } = this.scene;
    return !sampler.hasSampled && transport.mode === 'offline_core' ? OFFLINE_INTERP_DELAY_MS / 1000 : 0;
  }

  private create(event: WireMissileSpawnEvent, owner: SceneUnit | undefined): ClientProjectile {
    // The zeros are placeholders that `spawn` fills in right after this returns.
    const projectile: ClientProjectile = {
      id: event.missileId,
      ownerId: event.ownerId,
      ownerSubType: 0,
      targetId: undefined,
      team: owner?.team ?? (this.scene.viewerTeam === 'blue' ? 'red' : 'blue'),
      ...lookOf(event, owner),
      style: (event.vfxId >> 8) & 7,
      ownerX: 0,
      ownerY: 0,
      x: 0,
      y: 0,
      angle: 0,
      speed: 0,
      maxRange: 0,
      traveled: 0,
    };
    this.live.set(event.missileId, projectile);
    return projectile;
  }

  /**
   * Returns a fresh point, never the shared owner object, since `spawn` shifts it towards the
   * target.
   */
  private launchPoint(event: WireMissileSpawnEvent, owner: SceneUnit | undefined): { x: number; y: number } {
    const startsAtOwner =
      isBasicAttackShot(event) && owner && dist(owner.x, owner.y, event.x, event.y) <= OWNER_NEARBY;
    return startsAtOwner ? { x: owner.x, y: owner.y } : { x: event.x, y: event.y };
  }

  /** Runs for every missile of every display frame; allocates nothing. */
  private advance(projectile: ClientProjectile, dtSec: number): void {
    const timer = this.timers.get(projectile.id);
    let leftSec = dtSec;
    if (timer && timer.launchDelaySec > 0) {
      // Time beyond the delay is flown at once: with 0.02 s to wait and a frame of 0.05 s, the
      // missile flies for 0.03 s.
      leftSec = Math.max(0, dtSec - timer.launchDelaySec);
      timer.launchDelaySec = Math.max(0, timer.launchDelaySec - dtSec);
      if (leftSec <= 0) return;
    }
    const owner = this.find(projectile.ownerId, OWNER);
    // Once the owner can't be found, its last known position stays.
    if (owner) {
      projectile.ownerX = owner.x;
      projectile.ownerY = owner.y;
    }

    let step = projectile.speed * leftSec;
    // If the target can't be found, the missile flies on in its last direction.
    const target = projectile.targetId ? this.find(projectile.targetId, TARGET) : undefined;
    if (target) {
      if (!target.alive) {
        this.remove(projectile.id);
        return;
      }
      const distance = dist(projectile.x, projectile.y, target.x, target.y);
      // Comparing with the step as well keeps a fast missile from jumping past its target: at
      // speed 1000 and 0.05 s, it arrives from 50 units away.
      if (distance <= Math.max(HIT_DISTANCE, step)) {
        projectile.x = target.x;
        projectile.y = target.y;
        projectile.traveled += distance;
        // With frames of 0.05 s, the second one after arrival brings the hold to 0.1 s and removes
        // the missile.
        if (timer) timer.arrivalHoldSec += leftSec;
        if (!timer || timer.arrivalHoldSec >= ARRIVAL_HOLD_SEC) this.remove(projectile.id);
        return;
      }
      projectile.angle = Math.atan2(target.y - projectile.y, target.x - projectile.x);
      step = Math.min(step, distance);
    }
    projectile.x += Math.cos(projectile.angle) * step;
    projectile.y += Math.sin(projectile.angle) * step;
    projectile.traveled += step;
    if (projectile.traveled >= projectile.maxRange + OVERSHOOT) this.remove(projectile.id);
  }

  /** Copies the displayed unit or, if there is none, the one in the last frame. */
  private find(id: number, into: SceneUnit): SceneUnit | undefined {
    const shown = this.scene.sampler.get(id);
    if (shown) {
      into.kind = shown.kind;
      into.team = shown.team;
      into.heroId = shown.heroId;
      into.subType = shown.subType;
      into.relatedId = shown.ownerId;
      into.alive = shown.alive;
      into.x = shown.x;
      into.y = shown.y;
      return into;
    }
    const entity = this.scene.decodeState.entities.get(id);
    if (!entity) return undefined;
    into.kind = kindFromSnapshot(entity);
    into.team = teamFromCode(entity.team);
    into.heroId = this.scene.roster.get(id)?.heroId;
    into.subType = entity.subType;
    into.relatedId = entity.ownerId;
    into.alive = entity.alive;
    into.x = entity.x;
    into.y = entity.y;
    return into;
  }
}

interface SceneUnit {
  kind: UnitKind;
  team: Team;
  heroId: string | undefined;
  subType: number;
  /** Of a turret: the unit that it shoots. */
  relatedId: number;
  alive: boolean;
  x: number;
  y: number;
}

// Reused by every look-up.
const OWNER = blankSceneUnit();
/**
 * Separate from `OWNER`, because `spawn` still reads the owner after looking up the target.
 */
const TARGET = blankSceneUnit();

function blankSceneUnit(): SceneUnit {
  return {
    kind: 'hero',
    team: 'neutral',
    heroId: undefined,
    subType: 0,
    relatedId: 0,
    alive: false,
    x: 0,
    y: 0,
  };
}

function templateOf({ vfxId }: WireMissileSpawnEvent): number {
  return vfxId & 255;
}

/** Sent as an eighth of the radius; 0 means the default size of the missile's type. */
function lookOf(
  event: WireMissileSpawnEvent,
  owner: SceneUnit | undefined,
): Pick<ClientProjectile, 'vfxKey' | 'radius'> {
  const template = templateOf(event);
  // Five bits above the style, so at most 31 * 8 = 248.
  const radius = ((event.vfxId >> 11) & 31) * 8;
  // The owner's kind counts as much as the template, and both checks come before the hero cases.
  // The sent radius is ignored here.
  if (template === TURRET_SHOT || owner?.kind === 'turret') return { vfxKey: 'turret', radius: 65 };
  if (template === MINION_SHOT || owner?.kind === 'minion') return { vfxKey: 'minion', radius: 26 };
  if (template === BASIC_ATTACK) {
    return { vfxKey: `hero_aa:${owner?.heroId ?? 'sushuang'}`, radius: radius || 36 };
  }
  if (owner?.heroId) return { vfxKey: `hero_skill:${owner.heroId}`, radius: radius || 54 };
  return { vfxKey: `vfx_${template}`, radius: radius || 42 };
}

export function isBasicAttackShot(event: WireMissileSpawnEvent): boolean {
  return templateOf(event) === BASIC_ATTACK;
}
