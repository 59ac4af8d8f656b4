import type { BattleCamera } from '#client/camera/battle-camera';
import { easeToward } from '#client/platform/easing';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** The focus jumps instead of flying when what it follows is farther away than this. */
const SNAP_DISTANCE = 1500;
/** A hero that got this far ahead, by a dash or a portal, is caught up with softly. */
const UNSETTLE_DISTANCE = 120;
const SETTLE_DISTANCE = 2.5;

/** The first sight, the death and the return of the local hero. */
export function noteHeroTransitions(view: BattleCamera, hero: InterpolatedUnit): void {
  const wasAlive = view.localHeroAlive;
  view.localHeroAlive = hero.alive;
  if (!view.hasInitialHeroSnap) snapTo(view, hero.x, hero.y, view.isEffectivelyLocked());
  if (wasAlive === hero.alive) return;
  view.stopMinimapPeek();
  view.stopMobilePan();
  if (!hero.alive) {
    view.lockedFollowSettled = false;
    view.skillZoomActive = false;
    view.aimOffsetTarget.x = 0;
    view.aimOffsetTarget.y = 0;
  } else if (view.locked) {
    snapTo(view, hero.x, hero.y, true);
  }
}

export function stepPcMode(
  view: BattleCamera,
  dt: number,
  hero: InterpolatedUnit | null,
  units: readonly InterpolatedUnit[],
): void {
  const ally = view.allyPeekSlot === null ? null : findAlly(view, view.allyPeekSlot, hero, units);
  if (ally) {
    view.lockedFollowSettled = false;
    view.focusCoreX = ally.x;
    view.focusCoreY = ally.y;
    return;
  }
  if (view.tempCenterHeld) {
    view.minimapPeekTimer = 0;
  } else if (view.minimapPeekActive || view.minimapPeekTimer > 0) {
    if (!view.minimapPeekActive) view.minimapPeekTimer = Math.max(0, view.minimapPeekTimer - dt);
    view.lockedFollowSettled = false;
    view.focusCoreX = view.minimapPeekCoreX;
    view.focusCoreY = view.minimapPeekCoreY;
    return;
  }
  if (view.skillZoomActive && hero) {
    easeScopedFocus(view, hero, 140, dt);
  } else if (hero && (view.isEffectivelyLocked() || view.tempCenterHeld)) {
    follow(view, hero.x, hero.y, dt);
  } else if (view.edgePanEnabled) {
    panAtEdges(view, dt);
  }
}

export function stepMobileMode(view: BattleCamera, dt: number, hero: InterpolatedUnit | null): void {
  const { aimOffset, aimOffsetTarget: aim, mobilePanOffset: pan } = view;
  if (view.skillZoomActive && hero) {
    easeScopedFocus(view, hero, 120, dt);
    return;
  }
  if (!view.isEffectivelyLocked()) {
    aim.x = aim.y = aimOffset.x = aimOffset.y = pan.x = pan.y = 0;
    if (!view.minimapPeekActive) return;
    view.focusCoreX = view.minimapPeekCoreX;
    view.focusCoreY = view.minimapPeekCoreY;
    return;
  }
  const aimRate = aim.x !== 0 || aim.y !== 0 ? 18 : 8;
  aimOffset.x = easeToward(aimOffset.x, aim.x, aimRate, dt);
  aimOffset.y = easeToward(aimOffset.y, aim.y, aimRate, dt);
  if (view.minimapPeekActive || view.minimapPeekTimer > 0) {
    if (!view.minimapPeekActive) view.minimapPeekTimer = Math.max(0, view.minimapPeekTimer - dt);
    view.lockedFollowSettled = false;
    easeFocus(view, view.minimapPeekCoreX, view.minimapPeekCoreY, view.minimapPeekActive ? 16 : 14, dt);
    return;
  }
  if (!view.mobilePanActive && (Math.abs(pan.x) > 0.5 || Math.abs(pan.y) > 0.5)) {
    const rest = Math.exp(-10 * dt);
    pan.x = Math.abs(pan.x * rest) < 0.5 ? 0 : pan.x * rest;
    pan.y = Math.abs(pan.y * rest) < 0.5 ? 0 : pan.y * rest;
  }
  if (!hero) return;
  const x = view.clampFocusCoord(hero.x + aimOffset.x + pan.x);
  const y = view.clampFocusCoord(hero.y + aimOffset.y + pan.y);
  follow(view, x, y, dt);
}

/** Keeps the focus on a goal: glued once it has settled there or while a finger holds it, else on its way. */
function follow(view: BattleCamera, x: number, y: number, dt: number): void {
  const isHeld = view.mobilePanActive;
  const distance = Math.hypot(x - view.focusCoreX, y - view.focusCoreY);
  const maySnap = view.isEffectivelyLocked() && !isHeld;
  if (!view.hasInitialHeroSnap || (maySnap && distance > SNAP_DISTANCE)) {
    snapTo(view, x, y, true);
    return;
  }
  if (!isHeld && distance > UNSETTLE_DISTANCE) view.lockedFollowSettled = false;
  if (!view.lockedFollowSettled && !isHeld) {
    easeFocus(view, x, y, 16, dt);
    if (Math.hypot(x - view.focusCoreX, y - view.focusCoreY) > SETTLE_DISTANCE) return;
    view.lockedFollowSettled = true;
  }
  view.focusCoreX = x;
  view.focusCoreY = y;
}

function snapTo(view: BattleCamera, x: number, y: number, settled: boolean): void {
  view.moveFocus(x, y);
  view.focusY = terrainElevationAtCore(view.focusCoreX, view.focusCoreY);
  view.hasInitialHeroSnap = true;
  view.lockedFollowSettled = settled;
}

/** The hero sits above the middle of the screen, so that more of the line of fire is seen. */
function easeScopedFocus(view: BattleCamera, hero: InterpolatedUnit, lead: number, dt: number): void {
  const x = view.clampFocusCoord(hero.x + lead * Math.sin(view.yawRad));
  const y = view.clampFocusCoord(hero.y - lead * Math.cos(view.yawRad));
  easeFocus(view, x, y, 11, dt);
}

function easeFocus(view: BattleCamera, x: number, y: number, rate: number, dt: number): void {
  view.focusCoreX = easeToward(view.focusCoreX, x, rate, dt);
  view.focusCoreY = easeToward(view.focusCoreY, y, rate, dt);
}

function panAtEdges(view: BattleCamera, dt: number): void {
  const { pointerNormX, pointerNormY } = view;
  const right = pointerNormX < 0.035 ? -1 : pointerNormX > 0.965 ? 1 : 0;
  const up = pointerNormY < 0.035 ? 1 : pointerNormY > 0.965 ? -1 : 0;
  if (right === 0 && up === 0) return;
  const step = (view.edgePanSpeedCore * dt) / Math.hypot(right, up);
  const cos = Math.cos(view.yawRad) * step;
  const sin = Math.sin(view.yawRad) * step;
  view.moveFocus(view.focusCoreX + right * cos - up * sin, view.focusCoreY + right * sin + up * cos);
}

/** The ally heroes count from 0 in the order of the unit list, the local hero left out. */
function findAlly(
  view: BattleCamera,
  slot: number,
  hero: InterpolatedUnit | null,
  units: readonly InterpolatedUnit[],
): InterpolatedUnit | null {
  let count = 0;
  for (const unit of units) {
    if (unit.kind !== 'hero' || unit.team !== view.viewerTeam || unit.id === hero?.id) continue;
    if (count === slot) return unit;
    count += 1;
  }
  return null;
}
