/*
 * Places wards, limits how many an owner may have, and keeps wards and traps up to date during a
 * vision update. Placement only works out a position; registration records ward ids in the vision
 * system and hands back those that the caller must remove. Disabling searches the detector and
 * scanner lists of the vision system, so these must be current before it runs.
 */
import { distSq, isWithin } from '#core/kernel/geometry';
import { getFountainRadius } from '#core/map/fountain';
import type { PlayTeam, Vec2 } from '#core/model/basics';
import { CC_FLAGS } from '#core/model/crowd-control';
import type { UnitLookup } from '#core/model/systems';
import type { Unit, WardData, WardKind } from '#core/model/unit';
import { isStructure } from '#core/model/unit-kinds';
import type { NavGrid } from '#core/navigation/nav-grid';
import { hasWallFreeSight } from '#core/vision/line-of-sight';
import { CONTROL_WARD_RADIUS, VISION_CONFIG, WARD_TERRAIN_RADIUS } from '#core/vision/vision-config';
import type { VisionSystem, VisionUpdate } from '#core/vision/vision-system';

const REACH_SLACK = 50;
const WARD_BODY = 20;
const BLINK_SEARCH = 250;
const EXTRA_WARD_ITEM = 'i_sup2';
const CONTROL_REGEN_DELAY_SEC = 5;
const STEALTH_CC_ID_BASE = 900000;

// ---------------------------------------------------------------- placement and caps

/**
 * Where a ward is placed: outside the enemy's fountain, away from structures, on walkable ground. Null if
 * out of range.
 */
export function resolveWardPlacement(
  vision: VisionSystem,
  owner: Unit,
  aim: Vec2,
  place: { range: number; navGrid: NavGrid; units: readonly Unit[] },
): Vec2 | null {
  const { range, navGrid, units } = place;
  const reach = range + REACH_SLACK;
  // Written as a negation so that a NaN coordinate is refused too, since a comparison with NaN is
  // false.
  if (!(distSq(owner.x, owner.y, aim.x, aim.y) <= reach * reach)) return null;
  const blink = navGrid.resolveBlinkPoint(
    owner.x,
    owner.y,
    aim.x,
    aim.y,
    range,
    WARD_BODY,
    'neutral',
    BLINK_SEARCH,
  );
  const point = { x: blink.x, y: blink.y };
  const fountain = vision.map.fountain[owner.team === 'blue' ? 'red' : 'blue'];
  const fountainRadius = getFountainRadius(vision.map);
  // A point is moved a little farther out than the limit that triggers the push: with a radius of
  // 1000, one at 1004 ends at 1015.
  pushOut(point, fountain, fountainRadius + 10, fountainRadius + 15);
  for (const unit of units) {
    if (!unit.alive || !isStructure(unit)) continue;
    const clearance = unit.radius + WARD_TERRAIN_RADIUS;
    pushOut(point, unit, clearance, clearance);
  }
  const settled = settleOnGround(navGrid, point);
  // Settling on walkable ground can shift the point back into the fountain's circle, so it is
  // tested again.
  if (!isWithin(settled, fountain, fountainRadius)) return settled;
  // Behind the fountain is only the map's edge, from which the ward would be moved back into it.
  const before = { x: owner.x, y: owner.y };
  // An infinite limit makes the push happen from any distance, which puts the point on the ring
  // around the fountain, on the owner's side. Working on a copy keeps the owner from being moved.
  pushOut(before, fountain, Number.POSITIVE_INFINITY, fountainRadius + 15);
  return settleOnGround(navGrid, before);
}

function settleOnGround(navGrid: NavGrid, point: Vec2): Vec2 {
  if (navGrid.isWalkable(point.x, point.y, 'neutral', true)) return point;
  return navGrid.clampToWalkable(point.x, point.y, 'neutral', true);
}

/** Moves a point closer than `within` away to distance `to`. */
function pushOut(point: Vec2, center: Readonly<Vec2>, within: number, to: number): void {
  const dx = point.x - center.x;
  const dy = point.y - center.y;
  const distance = Math.sqrt(dx * dx + dy * dy);
  if (distance >= within) return;
  // At the centre there is no direction to push in and the division would fail, so the point goes
  // along the x axis instead.
  const degenerate = distance <= 0.0001;
  point.x = center.x + (degenerate ? to : (dx / distance) * to);
  point.y = center.y + (degenerate ? 0 : (dy / distance) * to);
}

/**
 * Registers a new ward. Returns the ids of older ones that must be removed because the owner has too many.
 */
export function registerWardAndEnforceCap(
  vision: VisionSystem,
  owner: Unit,
  wardId: number,
  kind: WardKind,
): number[] {
  if (kind === 'farsight') return [];
  if (kind === 'control') {
    const previous = vision.playerControlWard.get(owner.id);
    vision.playerControlWard.set(owner.id, wardId);
    return previous === undefined ? [] : [previous];
  }
  const wards = vision.playerStealthWards.get(owner.id) ?? [];
  vision.playerStealthWards.set(owner.id, wards);
  const holdsExtra = owner.inventory.some((item) => item?.itemId === EXTRA_WARD_ITEM);
  const cap = VISION_CONFIG.wards.stealth.maxPerPlayer + (holdsExtra ? 1 : 0);
  // Makes room for the new ward, oldest first. With a cap of 3 and 3 wards, one goes; if the cap
  // has just dropped from 4 to 3 with 4 wards, two go.
  const replaced = wards.splice(0, Math.max(0, wards.length - cap + 1));
  wards.push(wardId);
  return replaced;
}

export function unregisterWard(vision: VisionSystem, ownerId: number, wardId: number, kind: WardKind): void {
  if (kind === 'control') {
    // A replaced ward may be unregistered after its successor was recorded. If 9 has replaced 7,
    // removing 7 must leave 9 in place.
    if (vision.playerControlWard.get(ownerId) === wardId) vision.playerControlWard.delete(ownerId);
  } else if (kind === 'stealth') {
    const wards = vision.playerStealthWards.get(ownerId);
    const index = wards?.indexOf(wardId) ?? -1;
    if (index >= 0) wards?.splice(index, 1);
  }
}

// ---------------------------------------------------------------- upkeep

/** Stealth wards turn invisible after a moment; damaged control wards regenerate. */
export function upkeepWard(ward: Unit, data: WardData, timeSec: number): void {
  if (!ward.alive) return;
  if (data.kind === 'stealth') {
    // Without the mask check, each later update would add another stealth effect; the mask is
    // therefore set along with the effect below.
    if (timeSec < data.fadeInvisAt || (ward.ccMask & CC_FLAGS.stealth) !== 0) return;
    ward.ccs.push({
      id: STEALTH_CC_ID_BASE + ward.id,
      type: 'stealth',
      sourceId: ward.id,
      appliedAt: timeSec,
      expiresAt: Number.POSITIVE_INFINITY,
      magnitude: 0,
      stealthKind: 'invisibility',
    });
    ward.ccMask |= CC_FLAGS.stealth;
  } else if (data.kind === 'control' && ward.hp < ward.stats.maxHp) {
    const quietSince = data.lastDamagedAt + CONTROL_REGEN_DELAY_SEC;
    const lastRegenAt = ward.customState._wardLastRegenAt ?? -999;
    // Waits for both five seconds without damage and one second since the last gain. Hit at 10
    // after a gain at 8, the ward regains health at 15, then at 16. The small addend absorbs
    // rounding errors in the time.
    if (timeSec + 0.000001 < Math.max(quietSince, lastRegenAt + 1)) return;
    ward.hp = Math.min(ward.stats.maxHp, Math.floor(ward.hp) + 1);
    ward.customState._wardLastRegenAt = timeSec;
  }
}

/** Control wards and sweeps disable enemy stealth wards and traps in their range. */
export function updateDisabledWards(vision: VisionSystem, moment: VisionUpdate): void {
  const { units, timeSec, tick, events, getUnit } = moment;
  for (let i = 0; i < units.length; i++) {
    const unit = units[i]!;
    if (!unit.alive) continue;
    const ward = unit.wardData;
    const isTrap = unit.summonData?.isTrap === true;
    if (!isTrap && ward?.kind !== 'stealth') continue;
    const enemy: PlayTeam = unit.team === 'blue' ? 'red' : 'blue';
    const watcherId = findWatcher(vision, unit, enemy, getUnit);
    const disabled = watcherId !== undefined;
    if (isTrap) {
      unit.customState.trapDisabled = disabled;
      unit.customState.trapDisabledByTeam = disabled ? enemy : null;
    }
    if (!ward) continue;
    // Comes before the check for a change, so that a different hero who takes over as watcher is
    // recorded while the ward stays disabled.
    if (disabled) ward.revealerIds.add(watcherId);
    ward.disabledByTeam = disabled ? enemy : null;
    if (ward.disabled === disabled) continue;
    ward.disabled = disabled;
    events.emit({ type: 'WardDisabled', tick, timeSec, wardId: unit.id, disabled });
  }
}

/** The hero who owns the control ward or sweep that detects a unit. */
function findWatcher(
  vision: VisionSystem,
  unit: Unit,
  team: PlayTeam,
  getUnit: UnitLookup,
): number | undefined {
  // The first match is returned, and control wards are tried before sweeps, so only one hero is
  // named even if several detect the unit.
  const { grids, scanners, detectors } = vision;
  for (let i = 0; i < detectors.length; i++) {
    const other = detectors[i]!;
    if (other.team !== team || !other.wardData) continue;
    if (hasWallFreeSight(grids, other, unit, CONTROL_WARD_RADIUS)) return other.wardData.ownerId;
  }
  for (let i = 0; i < scanners.length; i++) {
    const scanner = scanners[i]!;
    const owner = scanner.team === team ? getUnit(scanner.ownerId) : undefined;
    // A sweep is measured from where its owner stands now, so it moves with the hero and has no
    // effect while the hero is dead.
    if (owner?.alive && hasWallFreeSight(grids, owner, unit, scanner.radius)) return owner.id;
  }
  return undefined;
}
