import type { BattleCamera } from '#client/camera/battle-camera';
import { EASE_RATE, SCOPE } from '#client/camera/camera-presets';
import { easeToward } from '#client/platform/easing';
import type { Vec2 } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** If the followed unit is further away than this, the focus jumps instead of moving. */
const SNAP_DISTANCE = 1500;
/** If the hero is suddenly this far ahead, for example after a dash, the focus catches up smoothly. */
const UNSETTLE_DISTANCE = 120;
const SETTLE_DISTANCE = 2.5;
/** A pan ends when less than this is left of it. */
const LEAST_PAN = 0.5;
/** The pointer moves the view when it is within this share of the view from an edge. */
const EDGE = 0.035;

/** The current goal of the focus. Every step overwrites it. */
const GOAL: Vec2 = { x: 0, y: 0 };

/** Reacts when the player's hero is first seen, dies or respawns. */
export function noteHeroTransitions(view: BattleCamera, hero: InterpolatedUnit): void {
  const wasAlive = view.localHeroAlive;
  view.localHeroAlive = hero.alive;
  if (!view.hasInitialHeroSnap) snapTo(view, hero, view.isEffectivelyLocked());
  if (wasAlive === hero.alive) return;
  view.stopMinimapPeek();
  view.stopMobilePan();
  if (!hero.alive) {
    view.lockedFollowSettled = false;
    view.skillZoomActive = false;
    view.aimOffsetTarget.x = 0;
    view.aimOffsetTarget.y = 0;
  } else if (view.locked) {
    snapTo(view, hero, true);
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
    view.moveFocus(ally.x, ally.y);
    return;
  }
  if (view.tempCenterHeld) view.minimapPeekTimer = 0;
  if (!view.tempCenterHeld && stepPeek(view, dt)) view.moveFocus(view.minimapPeek.x, view.minimapPeek.y);
  else if (hero && view.skillZoomActive) easeScopedFocus(view, hero, SCOPE.lead.pc, dt);
  else if (hero && (view.isEffectivelyLocked() || view.tempCenterHeld)) follow(view, hero, dt);
  else if (view.edgePanEnabled) panAtEdges(view, dt);
}

export function stepMobileMode(view: BattleCamera, dt: number, hero: InterpolatedUnit | null): void {
  const { aimOffset, aimOffsetTarget: aim, mobilePanOffset: pan, minimapPeek } = view;
  if (hero && view.skillZoomActive) {
    easeScopedFocus(view, hero, SCOPE.lead.mobile, dt);
    return;
  }
  if (!view.isEffectivelyLocked()) {
    aim.x = aim.y = aimOffset.x = aimOffset.y = pan.x = pan.y = 0;
    if (view.minimapPeekActive) view.moveFocus(minimapPeek.x, minimapPeek.y);
    return;
  }
  const aimRate = aim.x !== 0 || aim.y !== 0 ? EASE_RATE.aim : EASE_RATE.aimBack;
  aimOffset.x = easeToward(aimOffset.x, aim.x, aimRate, dt);
  aimOffset.y = easeToward(aimOffset.y, aim.y, aimRate, dt);
  if (stepPeek(view, dt)) {
    view.easeFocus(minimapPeek, view.minimapPeekActive ? EASE_RATE.draggedPeek : EASE_RATE.tappedPeek, dt);
    return;
  }
  if (!view.mobilePanActive) {
    pan.x = springBack(pan.x, dt);
    pan.y = springBack(pan.y, dt);
  }
  if (hero) follow(view, goalAt(view, hero.x + aimOffset.x + pan.x, hero.y + aimOffset.y + pan.y), dt);
}

/** Returns whether a point of the minimap is shown: while it is dragged, or for a while after a tap. */
function stepPeek(view: BattleCamera, dt: number): boolean {
  if (!view.minimapPeekActive) {
    if (view.minimapPeekTimer <= 0) return false;
    view.minimapPeekTimer = Math.max(0, view.minimapPeekTimer - dt);
  }
  view.lockedFollowSettled = false;
  return true;
}

function springBack(offset: number, dt: number): number {
  const rest = easeToward(offset, 0, EASE_RATE.panBack, dt);
  return Math.abs(rest) < LEAST_PAN ? 0 : rest;
}

/** Moves the focus to a goal. Once it has arrived, or while a finger holds it, it stays exactly there. */
function follow(view: BattleCamera, goal: Vec2, dt: number): void {
  if (!view.mobilePanActive) {
    const distance = distanceFromFocus(view, goal);
    if (distance > SNAP_DISTANCE && view.isEffectivelyLocked()) snapTo(view, goal, true);
    else if (distance > UNSETTLE_DISTANCE || !view.lockedFollowSettled) {
      view.easeFocus(goal, EASE_RATE.hero, dt);
      view.lockedFollowSettled = distanceFromFocus(view, goal) <= SETTLE_DISTANCE;
      if (!view.lockedFollowSettled) return;
    }
  }
  view.moveFocus(goal.x, goal.y);
}

function snapTo(view: BattleCamera, { x, y }: Vec2, isSettled: boolean): void {
  view.snapFocus(x, y);
  view.lockedFollowSettled = isSettled;
}

/** The hero is above the middle of the screen, so that more of the line of fire is visible. */
function easeScopedFocus(view: BattleCamera, hero: Vec2, lead: number, dt: number): void {
  const goal = goalAt(view, hero.x + lead * Math.sin(view.yawRad), hero.y - lead * Math.cos(view.yawRad));
  view.easeFocus(goal, EASE_RATE.scopeFocus, dt);
}

function panAtEdges(view: BattleCamera, dt: number): void {
  const right = edgeAt(view.pointerNormX);
  const down = edgeAt(view.pointerNormY);
  if (right === 0 && down === 0) return;
  const step = (view.edgePanSpeedCore * dt) / Math.hypot(right, down);
  view.panFocus(right * step, -down * step);
}

function edgeAt(share: number): number {
  return share < EDGE ? -1 : share > 1 - EDGE ? 1 : 0;
}

function goalAt(view: BattleCamera, x: number, y: number): Vec2 {
  GOAL.x = view.clampFocusCoord(x);
  GOAL.y = view.clampFocusCoord(y);
  return GOAL;
}

function distanceFromFocus(view: BattleCamera, { x, y }: Vec2): number {
  return Math.hypot(x - view.focusCoreX, y - view.focusCoreY);
}

/** Allied heroes are counted from 0 in the order of the unit list, without the player's own. */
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
