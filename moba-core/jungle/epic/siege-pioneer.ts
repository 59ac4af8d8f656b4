/*
 * Turns a hero's pioneer eye into a summoned unit and drives that unit down a lane. Spawning arms
 * it and stores a SiegePioneerState in its summonData, by which the tick step finds it again among
 * all units. Within a tick, a running charge goes before a new one, and both go before choosing a
 * target and walking. Targets are handed over through autoAttack.targetId, while charges deal
 * their damage directly. Headbutt damage and the rear eye's times live in customState, which the
 * tick step and the rear-hit check share.
 */
import { applyDamage } from '#core/combat/damage/apply-damage';
import { hurtThroughRearEye, isRearEyeHit, isStruckFromBehind } from '#core/jungle/epic/rear-eye';
import { moveUnitStep, turnTo } from '#core/jungle/monster/monster-motion';
import { edgeDistance } from '#core/jungle/monster/monster-tick';
import { cos, sin } from '#core/kernel/deterministic-math';
import { clamp, dist, distSq } from '#core/kernel/geometry';
import type { SpatialHashGrid } from '#core/kernel/spatial-hash-grid';
import { createLaneProjection, projectOntoLane } from '#core/lanes/lane-geometry';
import type { LaneId, PlayTeam, Vec2 } from '#core/model/basics';
import { CC_FLAGS, canMove, isTargetable } from '#core/model/crowd-control';
import type { MapLayout } from '#core/model/map-layout';
import type { SiegePioneerSummonContext, TeamVisibilityTest, TelemetrySink } from '#core/model/systems';
import type { Unit } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import type { DamageCtx } from '#core/model/world-contexts';
import type { NavGrid } from '#core/navigation/nav-grid';

// The siege pioneer that a hero summons with a pioneer eye: it walks down a lane and charges at turrets.

const SIEGE_PIONEER_TEMPLATE = 'siege_pioneer';

/** The pioneer's current state, stored in its `summonData`. */
export interface SiegePioneerState {
  lane: LaneId;
  /** The lane waypoint it walks to, counted from its own base; after the last one comes the enemy nexus. */
  waypointIndex: number;
  /**
   * Seconds left, counted down to 0 by each step, whereas chargeWindupUntil and detourAt hold
   * match times.
   */
  chargeCooldown: number;
  /**
   * Null outside a charge. Holding the id makes each step look the turret up again and notice when
   * it is gone.
   */
  chargingTurretId: number | null;
  /** Time at which the charge hits. */
  chargeWindupUntil: number;
  /** Next point of the path around an obstacle, and when that path was searched. */
  detour?: Vec2 | undefined;
  detourAt?: number;
}

/**
 * Serves both as the spawn's duration and for summonData.expireAt, so the two agree.
 */
const LIFE_SEC = 120;
const SPAWN_AHEAD = 140;
const MAP_MARGIN = 300;
const VISION_RADIUS = 900;
const BODY = { radius: 95, terrainRadius: 45, mass: 6 };
/** Stats up to hero level 6, and the increase per further level. */
const LEVEL_SIX = { hp: 3180, ad: 110, headbutt: 2000 };
/**
 * Up to 12 steps count, so at level 18 the pioneer has 3180 + 200 * 12 = 5580 health, 230 attack
 * damage and a headbutt of 2900.
 */
const PER_LEVEL = { hp: 200, ad: 10, headbutt: 75 };
const FIXED_STATS = { as: 0.5, armor: 60, mr: 50, ms: 350, range: 175 };

/**
 * The reach is measured from centre to centre. The health share is taken from current health, not
 * from the maximum.
 */
const CHARGE = { reach: 520, windupSec: 1, cooldownSec: 8, contactSlack: 15, ownHealthShare: 0.6 };
/**
 * Untouched, the eye is open for 4.5 of every 16.5 seconds. The cap of 900 takes effect above 6000
 * maximum health, more than the 5580 a pioneer spawns with at level 18.
 */
const EYE = { openSec: 4.5, everySec: 16.5, shutAfterHitSec: 12, damageShare: 0.15, mostDamage: 900 };
/**
 * The radius is for the spatial query; both reaches are compared with the distance from the
 * pioneer's centre to the target's edge.
 */
const SIGHT = { radius: 750, reach: 650, heroReach: 450 };
const OFF_LANE = 760;
const WAYPOINT_REACHED = 260;
const DETOUR_EVERY_SEC = 0.4;

/**
 * A narrower view of the unit's customState. The fields are optional because the eye times are
 * missing until the first blink, so readers supply fallbacks.
 */
export interface SiegeScratch {
  siegeHeadbuttDmg?: number;
  siegeEyeOpenUntil?: number;
  siegeEyeCooldownUntil?: number;
}

// ---------------------------------------------------------------- summoning

/** The buff may still be listed after the eye has expired. */
export function holdsPioneerEye({ customState: eye }: Unit, now: number): boolean {
  // The expiry time itself still counts as valid, and an eye without an expiry time stays valid.
  return eye.hasPioneerEye === true && now <= (eye.pioneerEyeExpireAt ?? Number.POSITIVE_INFINITY);
}

/**
 * Uses the hero's pioneer eye to summon a pioneer. Returns null without a valid eye, and for dead or
 * neutral heroes.
 */
export function spawnSiegePioneer(
  host: Omit<SiegePioneerSummonContext, 'navGrid'> & { navGrid?: NavGrid },
  hero: Unit,
  lane: LaneId,
  now: number,
  telemetry?: TelemetrySink,
): Unit | null {
  const eye = hero.customState;
  // A refusal here leaves the eye untouched, so a dead hero does not lose it by trying.
  if (!hero.alive || hero.team === 'neutral' || !eye.hasPioneerEye) return null;
  const isExpired = now > (eye.pioneerEyeExpireAt ?? Number.POSITIVE_INFINITY);
  // Cleared before the result of the expiry test is used: an expired eye is removed as well, and a
  // valid one cannot summon twice.
  eye.hasPioneerEye = false;
  eye.pioneerEyeExpireAt = undefined;
  if (isExpired) return null;

  const place = placeAhead(hero, host.map, host.navGrid);
  // Levels outside 6 to 18 are pulled to the nearer end, so steps runs from 0 to 12. A level 10
  // hero gives 4 steps and 3180 + 800 = 3980 health.
  const steps = clamp(hero.level, 6, 18) - 6;
  const pioneer = host.spawnSummon({
    owner: hero,
    kind: 'summon',
    templateId: SIEGE_PIONEER_TEMPLATE,
    x: place.x,
    y: place.y,
    hp: Math.round(LEVEL_SIX.hp + PER_LEVEL.hp * steps),
    durationSec: LIFE_SEC,
    visionRadius: VISION_RADIUS,
    radius: BODY.radius,
    selectable: true,
    jumpTarget: false,
  });
  pioneer.name = '裂隙先锋(攻城)';
  arm(pioneer, steps);
  // The first waypoint is chosen from the final spawn place, not from the hero's position. A lane
  // missing from the map counts as empty and gives index 0.
  const state: SiegePioneerState = {
    lane,
    waypointIndex: firstWaypoint(host.map.lanes[lane] ?? [], hero.team, place),
    chargeCooldown: 0,
    chargingTurretId: null,
    chargeWindupUntil: 0,
  };
  // stepSiegePioneers recognises the unit by templateId and siegePioneer together; without either
  // it would neither walk nor charge.
  pioneer.summonData = {
    templateId: SIEGE_PIONEER_TEMPLATE,
    expireAt: now + LIFE_SEC,
    siegePioneer: state,
  };

  telemetry?.incEnv('pioneerSiegeSpawns');
  telemetry?.incHero(hero.id, 'pioneersSummoned');
  if (telemetry?.enabled) {
    telemetry.log(now, 'boss', `Hero#${hero.id} summoned Siege Pioneer in ${lane} lane`, {
      team: hero.team,
      unitId: pioneer.id,
      data: { summonerId: hero.id, lane },
    });
  }
  return pioneer;
}

/**
 * The map margin is applied before the walkable ground is looked up. A hero at x = 100 facing left
 * would give 100 - 140 = -40, which becomes 300.
 */
function placeAhead(hero: Unit, map: MapLayout, navGrid: NavGrid | undefined): Vec2 {
  const x = clamp(hero.x + cos(hero.facing) * SPAWN_AHEAD, MAP_MARGIN, map.width - MAP_MARGIN);
  const y = clamp(hero.y + sin(hero.facing) * SPAWN_AHEAD, MAP_MARGIN, map.height - MAP_MARGIN);
  return navGrid ? navGrid.clampToWalkable(x, y, hero.team, true) : { x, y };
}

/** Sets both base and current stats, so that it can fight in its first tick. */
function arm(pioneer: Unit, steps: number): void {
  const { baseStats, stats, customState } = pioneer;
  const ad = Math.round(LEVEL_SIX.ad + PER_LEVEL.ad * steps);
  const { as, armor, mr } = FIXED_STATS;
  Object.assign(baseStats, FIXED_STATS, { ad, terrainRadius: BODY.terrainRadius, rangeType: 'melee' });
  Object.assign(stats, FIXED_STATS, { ad, baseAd: ad, baseAs: as, baseArmor: armor, baseMr: mr });
  pioneer.terrainRadius = BODY.terrainRadius;
  pioneer.mass = BODY.mass;
  pioneer.dirtyStats = true;
  // The same object under another type, so the write below lands in the pioneer's customState. The
  // value is fixed here and does not follow later level-ups of the hero.
  const scratch: SiegeScratch = customState;
  scratch.siegeHeadbuttDmg = Math.round(LEVEL_SIX.headbutt + PER_LEVEL.headbutt * steps);
}

/** The waypoint after the nearest one, so that it never walks backwards. */
function firstWaypoint(lane: readonly Vec2[], team: PlayTeam, { x, y }: Vec2): number {
  let nearest = 0;
  for (let i = 1; i < lane.length; i++) {
    const point = waypointAt(lane, team, i)!;
    const best = waypointAt(lane, team, nearest)!;
    // The strict comparison keeps the earlier waypoint when two are equally near.
    if (distSq(x, y, point.x, point.y) < distSq(x, y, best.x, best.y)) nearest = i;
  }
  // With waypoints at 0, 1000 and 2000 and the pioneer at 900, index 1 is nearest and 2 is
  // returned. Near the end the last index is the limit, and an empty lane gives 0 instead of -1.
  return Math.max(0, Math.min(nearest + 1, lane.length - 1));
}

/**
 * Lanes are stored from blue's end, so red counts backwards: in a lane of 5 points, red's index 0
 * is point 4. An index past the end gives undefined for both teams, which marchDownLane relies on.
 */
function waypointAt(lane: readonly Vec2[], team: PlayTeam, index: number): Vec2 | undefined {
  return lane[team === 'red' ? lane.length - 1 - index : index];
}

// ---------------------------------------------------------------- every tick

interface SiegeTick {
  now: number;
  dt: number;
  units: readonly Unit[];
  map: MapLayout;
  navGrid: NavGrid | undefined;
  damageCtx: DamageCtx;
  telemetry: TelemetrySink | undefined;
  spatialHash: SpatialHashGrid | undefined;
  isVisible: TeamVisibilityTest | undefined;
}

/** Shared record, refilled for every pioneer. */
const TICK = {} as SiegeTick;

export function stepSiegePioneers(
  now: number,
  dt: number,
  units: readonly Unit[],
  map: MapLayout,
  navGrid: NavGrid | undefined,
  damageCtx: DamageCtx,
  telemetry?: TelemetrySink,
  spatialHash?: SpatialHashGrid,
  isVisible: TeamVisibilityTest | undefined = damageCtx.isUnitVisibleToTeam,
): void {
  // The record must be filled completely before the loop, as it still holds the values of the
  // previous call.
  TICK.now = now;
  TICK.dt = dt;
  TICK.units = units;
  TICK.map = map;
  TICK.navGrid = navGrid;
  TICK.damageCtx = damageCtx;
  TICK.telemetry = telemetry;
  TICK.spatialHash = spatialHash;
  TICK.isVisible = isVisible;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (!unit.alive || unit.kind !== 'summon' || unit.team === 'neutral') continue;
    const summon = unit.summonData;
    if (summon?.templateId !== SIEGE_PIONEER_TEMPLATE || !summon.siegePioneer) continue;
    stepPioneer(unit, unit.team, summon.siegePioneer as SiegePioneerState, TICK);
  }
}

function stepPioneer(pioneer: Unit, team: PlayTeam, state: SiegePioneerState, tick: SiegeTick): void {
  state.chargeCooldown = Math.max(0, state.chargeCooldown - tick.dt);
  blinkRearEye(pioneer, tick.now);
  // Checked before isFree, so being unable to move does not delay a charge. When the turret is
  // gone, the same step goes on to look for something else to do.
  if (state.chargingTurretId !== null && stepCharge(pioneer, state, state.chargingTurretId, tick)) return;
  const isFree = canMove(pioneer) && !pioneer.activeDash && !pioneer.activeDisplace;
  if (isFree && state.chargeCooldown <= 0 && startCharge(pioneer, state, tick)) return;

  let target = findTarget(pioneer, team, tick);
  const lane = tick.map.lanes[state.lane] ?? [];
  let isOffLane = false;
  if (lane.length >= 2) {
    projectOntoLane(pioneer.x, pioneer.y, lane, team, PROJECTION);
    // Structures, minions and summons may hold it away from the lane, but a hero cannot lure it:
    // at 800 units from the lane, a hero target is dropped and it walks back.
    isOffLane = PROJECTION.lateralDist > OFF_LANE && (!target || target.kind === 'hero');
    if (isOffLane) target = null;
  }
  // Set before the check for free movement, so a pioneer that is held in place still has a target
  // to attack.
  pioneer.autoAttack.targetId = target?.id ?? null;
  if (!isFree || pioneer.autoAttack.phase === 'windup') return;

  const stride = pioneer.stats.ms * tick.dt;
  if (isOffLane) {
    // Replaces the old index, so that after its return it goes on from where it rejoins the lane.
    state.waypointIndex = PROJECTION.nextWaypointIndex;
    walkTowards(pioneer, state, PROJECTION.projX, PROJECTION.projY, stride, tick);
  } else if (target) {
    const gap = edgeDistance(pioneer, target) - pioneer.stats.range;
    // The 2 extra units bring it just inside its range instead of onto the limit: with a gap of 10
    // and a stride of 35 it walks 12.
    if (gap > 0) walkTowards(pioneer, state, target.x, target.y, Math.min(gap + 2, stride), tick);
  } else if (lane.length > 0) {
    marchDownLane(pioneer, team, state, lane, stride, tick);
  }
}

/**
 * One result object reused for every pioneer; its values are valid until the next projection, so
 * they must not be kept across steps.
 */
const PROJECTION = createLaneProjection();

function marchDownLane(
  pioneer: Unit,
  team: PlayTeam,
  state: SiegePioneerState,
  lane: readonly Vec2[],
  stride: number,
  tick: SiegeTick,
): void {
  const waypoint = waypointAt(lane, team, state.waypointIndex);
  if (waypoint && dist(pioneer.x, pioneer.y, waypoint.x, waypoint.y) <= WAYPOINT_REACHED) {
    // Advancing uses up this tick without a move. Past the last waypoint the lookup gives
    // undefined, so the index stops growing and the enemy nexus becomes the goal.
    state.waypointIndex++;
    return;
  }
  const goal = waypoint ?? tick.map.nexus[team === 'blue' ? 'red' : 'blue'];
  walkTowards(pioneer, state, goal.x, goal.y, stride, tick);
}

/** Walks straight towards the point, or around an obstacle. */
function walkTowards(
  pioneer: Unit,
  state: SiegePioneerState,
  x: number,
  y: number,
  stride: number,
  tick: SiegeTick,
): void {
  const { navGrid, now } = tick;
  const { detour, detourAt = Number.NEGATIVE_INFINITY } = state;
  // Reaching the corner triggers a new search at once; otherwise the pioneer could wait there for
  // up to 0.4 seconds.
  const isAtCorner = detour !== undefined && dist(pioneer.x, pioneer.y, detour.x, detour.y) < 1;
  if (navGrid && (isAtCorner || now - detourAt >= DETOUR_EVERY_SEC)) {
    // Sliding along a wall also counts as moving, so only a line-of-sight check shows whether the direct
    // way is free.
    const isFree = navGrid.gridLineOfSight(pioneer.x, pioneer.y, x, y, pioneer.team, true);
    // Just the first point of the path is kept, since the rest is searched again later. An empty
    // path leaves undefined, which means walking straight.
    state.detour = isFree ? undefined : navGrid.findPath(pioneer.x, pioneer.y, x, y, pioneer.team, true)[0];
    state.detourAt = now;
  }
  walkStraight(pioneer, state.detour?.x ?? x, state.detour?.y ?? y, stride, tick);
}

function walkStraight(pioneer: Unit, x: number, y: number, stride: number, tick: SiegeTick): void {
  const dx = x - pioneer.x;
  const dy = y - pioneer.y;
  const distance = Math.sqrt(dx * dx + dy * dy);
  // Standing on the point already would make the direction below a division by zero.
  if (distance <= 0) return;
  const step = Math.min(stride, distance);
  const { dt, navGrid } = tick;
  moveUnitStep(pioneer, dx / distance, dy / distance, step, dt, pioneer.team, navGrid, false);
}

// ---------------------------------------------------------------- targets

const found: Unit[] = [];

/** Prefers structures, then minions and summoned units; attacks heroes only when they come close. */
function findTarget(
  pioneer: Unit,
  team: PlayTeam,
  { units, spatialHash, isVisible }: SiegeTick,
): Unit | null {
  // The array is shared between queries, so the loop goes by the returned count and not by the
  // array's length. Without a grid the count is undefined and all units are examined.
  const count = spatialHash?.queryRadius(pioneer.x, pioneer.y, SIGHT.radius, found);
  const candidates = count === undefined ? units : found;
  let structure: Unit | null = null;
  // Starting at the limit lets one comparison check both reach and nearness; a target at exactly
  // 650 is out.
  let structureDistance: number = SIGHT.reach;
  let creature: Unit | null = null;
  let creatureDistance: number = SIGHT.reach;
  let hero: Unit | null = null;
  let heroDistance: number = SIGHT.heroReach;
  for (let i = 0; i < (count ?? units.length); i++) {
    const unit = candidates[i]!;
    if (!isOpenToAttack(unit, team)) continue;
    // Subtracting the radius makes large targets count as nearer: 700 units away with a radius of
    // 100 gives 600, which is within reach.
    const distance = dist(pioneer.x, pioneer.y, unit.x, unit.y) - unit.radius;
    if (isStructure(unit)) {
      if (distance >= structureDistance) continue;
      structure = unit;
      structureDistance = distance;
    } else if (unit.kind === 'minion' || unit.kind === 'summon') {
      if (distance >= creatureDistance || !sees(team, unit, isVisible)) continue;
      creature = unit;
      creatureDistance = distance;
    } else if (unit.kind === 'hero') {
      if (distance >= heroDistance || !sees(team, unit, isVisible)) continue;
      hero = unit;
      heroDistance = distance;
    }
  }
  // The kind outweighs the distance: a turret at 600 is chosen over a minion at 50.
  return structure ?? creature ?? hero;
}

function isOpenToAttack(unit: Unit, team: PlayTeam): boolean {
  return isTargetable(unit) && unit.team !== team && unit.team !== 'neutral';
}

function sees(team: PlayTeam, unit: Unit, isVisible: TeamVisibilityTest | undefined): boolean {
  if (isVisible) return isVisible(team, unit);
  // Without a visibility test, a stealthed unit stays hidden unless it also carries the true_sight
  // flag.
  return (unit.ccMask & CC_FLAGS.stealth) === 0 || (unit.ccMask & CC_FLAGS.true_sight) !== 0;
}

// ---------------------------------------------------------------- ramming turrets

function startCharge(pioneer: Unit, state: SiegePioneerState, { now, units }: SiegeTick): boolean {
  let turret: Unit | null = null;
  // Squared to compare without roots: 520 * 520 = 270400. A turret at exactly this distance still
  // counts.
  let nearestSq = CHARGE.reach * CHARGE.reach;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (unit.kind !== 'turret' || !unit.alive || !unit.selectable) continue;
    if (unit.team === pioneer.team || unit.team === 'neutral') continue;
    const distanceSq = distSq(pioneer.x, pioneer.y, unit.x, unit.y);
    if (distanceSq > nearestSq) continue;
    turret = unit;
    nearestSq = distanceSq;
  }
  if (!turret) return false;
  // The cooldown is not touched here but when the blow lands, so a charge cancelled by the loss of
  // its turret costs none.
  state.chargingTurretId = turret.id;
  state.chargeWindupUntil = now + CHARGE.windupSec;
  pioneer.autoAttack.targetId = null;
  turnTo(pioneer, turret);
  return true;
}

/** Returns false when the turret is gone, which cancels the charge. Crowd control does not stop it. */
function stepCharge(pioneer: Unit, state: SiegePioneerState, turretId: number, tick: SiegeTick): boolean {
  const turret = tick.damageCtx.getUnit(turretId);
  if (!turret?.alive || !turret.selectable) {
    state.chargingTurretId = null;
    state.chargeWindupUntil = 0;
    return false;
  }
  turnTo(pioneer, turret);
  if (tick.now < state.chargeWindupUntil) {
    pioneer.autoAttack.targetId = null;
    pioneer.vx = 0;
    pioneer.vy = 0;
    return true;
  }
  state.chargingTurretId = null;
  state.chargeCooldown = CHARGE.cooldownSec;
  // The gap is closed before the blow so that the two touch. The blow itself checks no distance
  // and also lands when terrain stops the pioneer short.
  closeGap(pioneer, turret, tick);
  headbutt(pioneer, turret, tick);
  return true;
}

function closeGap(pioneer: Unit, turret: Unit, { dt, navGrid }: SiegeTick): void {
  const distance = dist(pioneer.x, pioneer.y, turret.x, turret.y);
  // At a distance of 500 from a turret of radius 100, the gap is 500 - 100 - 95 - 15 = 290. A
  // positive gap also implies a distance above zero, so the divisions below hold.
  const gap = distance - turret.radius - pioneer.radius - CHARGE.contactSlack;
  if (gap <= 0) return;
  const dirX = (turret.x - pioneer.x) / distance;
  const dirY = (turret.y - pioneer.y) / distance;
  const x = pioneer.x + dirX * gap;
  const y = pioneer.y + dirY * gap;
  // A walkable end point is reached within this tick; otherwise the move goes through the normal
  // step with its terrain handling.
  if (navGrid && !navGrid.isWalkable(x, y, pioneer.team, true)) {
    moveUnitStep(pioneer, dirX, dirY, gap, dt, pioneer.team, navGrid, false);
    return;
  }
  pioneer.x = x;
  pioneer.y = y;
}

/** Costs the pioneer most of its health but never kills it. */
function headbutt(pioneer: Unit, turret: Unit, { now, damageCtx, telemetry }: SiegeTick): void {
  const scratch: SiegeScratch = pioneer.customState;
  const amount = scratch.siegeHeadbuttDmg ?? LEVEL_SIX.headbutt;
  const blow = { damageType: 'true', ignoresReduction: true, isProc: true, canCrit: false } as const;
  applyDamage(damageCtx, { ...blow, source: pioneer, target: turret, amount, canDamageStructures: true });
  if (pioneer.alive && pioneer.hp > 1) {
    // At 3180 health the toll is 1908 and leaves 1272; the next one takes 763.2. Below 2.5 health
    // the first term is smaller and leaves exactly 1.
    const toll = Math.min(pioneer.hp - 1, CHARGE.ownHealthShare * pioneer.hp);
    // Has no source, so the loss is credited to nobody, and it passes shields, which would
    // otherwise absorb the toll.
    applyDamage(damageCtx, { ...blow, source: null, target: pioneer, amount: toll, ignoresShield: true });
  }
  telemetry?.incEnv('pioneerSiegeHits');
  if (!telemetry?.enabled) return;
  telemetry.log(now, 'boss', `Siege Pioneer headbutt -> ${turret.name} (${amount} true dmg)`, {
    team: pioneer.team,
    unitId: pioneer.id,
  });
}

// ---------------------------------------------------------------- rear eye

function blinkRearEye(pioneer: Unit, now: number): void {
  const scratch: SiegeScratch = pioneer.customState;
  // A missing time counts as 0, so the eye opens on the pioneer's first step. Opened at 100, it
  // shuts at 104.5 and opens again at 116.5.
  if (now < (scratch.siegeEyeCooldownUntil ?? 0)) return;
  scratch.siegeEyeOpenUntil = now + EYE.openSec;
  scratch.siegeEyeCooldownUntil = now + EYE.everySec;
}

/**
 * A hero who hits the pioneer from behind while its weak spot is exposed deals heavy bonus damage. Returns
 * whether that happened.
 */
export function applySiegePioneerRearEyeProc(
  pioneer: Unit,
  hero: Unit,
  now: number,
  damageCtx: DamageCtx,
  telemetry?: TelemetrySink,
): boolean {
  if (isRearEyeHit() || !pioneer.alive || pioneer.kind !== 'summon') return false;
  if (pioneer.summonData?.templateId !== SIEGE_PIONEER_TEMPLATE) return false;
  if (hero.kind !== 'hero' || hero.team === pioneer.team) return false;
  const scratch: SiegeScratch = pioneer.customState;
  // The fallback makes an eye that has never opened count as shut.
  if (now >= (scratch.siegeEyeOpenUntil ?? -999) || !isStruckFromBehind(pioneer, hero)) return false;
  // Shut before the damage is dealt, so anything that damage sets off finds it closed and one
  // opening gives one bonus. A hit at 102 also moves the next opening from 116.5 to 114.
  scratch.siegeEyeOpenUntil = 0;
  scratch.siegeEyeCooldownUntil = now + EYE.shutAfterHitSec;
  const amount = Math.min(EYE.mostDamage, EYE.damageShare * pioneer.stats.maxHp);
  telemetry?.incEnv('pioneerEyeProcs');
  if (telemetry?.enabled) {
    const damage = Math.round(amount);
    const message = `Summoned Siege Pioneer rear eye procced by hero#${hero.id} for ${damage} true dmg`;
    telemetry.log(now, 'boss', message, {
      team: hero.team,
      unitId: pioneer.id,
      data: { heroId: hero.id, damage },
    });
  }
  hurtThroughRearEye(pioneer, hero, amount, damageCtx);
  return true;
}
