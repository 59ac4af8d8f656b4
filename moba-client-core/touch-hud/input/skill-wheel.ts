import { pickNearestUnit } from '#client/targeting/cast-targets';
import { bendAim } from '#client/touch-hud/input/aim-assist';
import { aimIndicator, touchDownIndicator } from '#client/touch-hud/input/aim-indicators';
import { beginsTeleport, castControlOf } from '#client/touch-hud/input/cast-control';
import type { Gesture, Press } from '#client/touch-hud/input/gesture';
import { screenVecToWorldDir } from '#client/touch-hud/input/joystick';
import { placeOnMinimap } from '#client/touch-hud/input/minimap-point';
import type { AvatarLockOrb } from '#client/touch-hud/layout/avatar-lock-orbs';
import type { HudScreen } from '#client/touch-hud/layout/hud-screen';
import type { TouchHud } from '#client/touch-hud/touch-hud';
import { heroPositionOf, localHeroOf } from '#client/touch-hud/touch-hud-snapshot';
import { clamp01 } from '#core/kernel/geometry';
import type { Vec2 } from '#core/model/basics';
import { clampAimSensitivity } from '#shared/hud/hud-display-config';
import { fleesFrom } from '#shared/input/tap-aim';
import type { IndicatorSpec } from '#shared/view/aim-indicator';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** The skill, spell or ward that is being aimed. The aim is the thumb's movement since the press. */
export interface ActiveWheelState {
  pointerId: number;
  slot: number;
  /** The centre of the pressed button. */
  originX: number;
  originY: number;
  downX: number;
  downY: number;
  currX: number;
  currY: number;
  /** Whether the thumb has moved away from where it was pressed. */
  aiming: boolean;
  /** Whether releasing now would cancel the cast. */
  inCancelZone: boolean;
  dirWorldX: number;
  dirWorldY: number;
  /** Share of the skill's range, 0 to 1. */
  ratio: number;
  snappedTargetId: number | null;
}

const AIM_THRESHOLD_DP = 11;
const FULL_REACH_DP = 72;
const SCREEN_MARGIN_DP = 10;
const LEAST_REACH_DP = AIM_THRESHOLD_DP + 10;
const CANCEL = { leastRadiusDp: 32, radii: 1.45, fromButtonDp: 180 };
const ORB_HOVER_RADII = 1.65;
/** From this many times the full reach on, the thumb means a portrait. Nearer ones only lie in its way. */
const PORTRAIT_REACHES = 1.3;

/** Only one skill can be aimed at a time, so a second button replaces the first. */
export function openSkillWheel(
  hud: TouchHud,
  { slot, cx, cy }: { slot: number; cx: number; cy: number },
  { pointerId, x, y }: Press,
): Gesture {
  if (hud.activeWheel) hud.handlePointerCancel(hud.activeWheel.pointerId);
  const wheel: ActiveWheelState = {
    pointerId,
    slot,
    originX: cx,
    originY: cy,
    downX: x,
    downY: y,
    currX: x,
    currY: y,
    aiming: false,
    inCancelZone: false,
    dirWorldX: 0,
    dirWorldY: 0,
    ratio: 0,
    snappedTargetId: null,
  };
  hud.activeWheel = wheel;
  show(hud, wheel, touchDownIndicator(hud, slot));
  return {
    move: (toX, toY) => updateWheelPointer(hud, wheel, { x: toX, y: toY }),
    end(release) {
      if (release) updateWheelPointer(hud, wheel, release);
      hud.activeWheel = null;
      hud.aimHoveredAvatarId = null;
      if (release && !wheel.inCancelZone) cast(hud, wheel);
      else hud.callbacks.onSkillAimCancel?.(slot);
    },
  };
}

function updateWheelPointer(hud: TouchHud, wheel: ActiveWheelState, thumb: Vec2): void {
  const { screen, cancelZone } = hud.layout;
  const { dp } = screen;
  wheel.currX = thumb.x;
  wheel.currY = thumb.y;
  const drag = { x: thumb.x - wheel.downX, y: thumb.y - wheel.downY };
  const beyondThreshold = Math.hypot(drag.x, drag.y) - dp(AIM_THRESHOLD_DP);
  wheel.aiming ||= beyondThreshold >= 0;
  if (!wheel.aiming) return;

  const fullReach = dp(FULL_REACH_DP * (1.45 - 0.09 * clampAimSensitivity(hud.displayConfig.aimSensitivity)));
  const reach = Math.min(fullReach, clampWheelReachToScreen(screen, wheel, drag));
  const direction = screenVecToWorldDir(drag.x, drag.y, hud.cameraYawRad);
  wheel.dirWorldX = direction.x;
  wheel.dirWorldY = direction.y;
  wheel.ratio = clamp01(beyondThreshold / Math.max(1, reach - dp(AIM_THRESHOLD_DP)));

  const control = castControlOf(hud, wheel.slot);
  const cancelRadius = Math.max(dp(CANCEL.leastRadiusDp), CANCEL.radii * cancelZone.r);
  const isOnCancel = Math.hypot(thumb.x - cancelZone.cx, thumb.y - cancelZone.cy) <= cancelRadius;
  const isFarOff = Math.hypot(thumb.x - wheel.originX, thumb.y - wheel.originY) >= dp(CANCEL.fromButtonDp);
  const hovered = isOnCancel ? undefined : hoveredUnit(hud, wheel, fullReach);
  wheel.inCancelZone = isOnCancel || (isFarOff && !hovered);
  hud.aimHoveredAvatarId = hovered?.kind === 'hero' ? hovered.id : null;

  const aim = { wheel, control, hovered };
  bendAim(hud, aim);
  show(hud, wheel, aimIndicator(hud, aim));
}

/**
 * How far the thumb can still move in this direction. A button near the edge reaches its full range before
 * the screen ends.
 */
function clampWheelReachToScreen(screen: HudScreen, { downX, downY }: ActiveWheelState, drag: Vec2): number {
  const margin = screen.dp(SCREEN_MARGIN_DP);
  const length = Math.hypot(drag.x, drag.y);
  const room = (step: number, back: number, ahead: number) =>
    Math.abs(step) <= 0.0001 * length
      ? Infinity
      : (((step > 0 ? ahead : back) - margin) * length) / Math.abs(step);
  const across = room(drag.x, downX - screen.left, screen.right - downX);
  const down = room(drag.y, downY - screen.top, screen.bottom - downY);
  return Math.max(screen.dp(LEAST_REACH_DP), Math.min(across, down));
}

/**
 * The enemy whose portrait the thumb is on, or the destination of a teleport on the minimap. Flash, wards and skills
 * for allies ignore portraits, since nobody would aim them at an enemy on purpose. So do dashes that lead away from him.
 */
function hoveredUnit(
  hud: TouchHud,
  wheel: ActiveWheelState,
  fullReach: number,
): InterpolatedUnit | undefined {
  const { slot, downX, downY, currX: x, currY: y, dirWorldX, dirWorldY } = wheel;
  const place = beginsTeleport(hud, slot) && placeOnMinimap(hud, { x, y });
  if (place) return findDestination(hud, place);
  if (Math.hypot(x - downX, y - downY) < PORTRAIT_REACHES * fullReach) return undefined;
  const control = castControlOf(hud, slot);
  if (control.kind === 'ward' || (control.kind === 'spell' && control.spell.id === 's_flash'))
    return undefined;
  if (control.kind === 'skill' && control.skill.targetType === 'allyUnit') return undefined;
  const distance = ({ cx, cy }: AvatarLockOrb) => Math.hypot(x - cx, y - cy);
  const [nearest] = hud
    .getAvatarLockOrbs()
    .filter((orb) => distance(orb) <= ORB_HOVER_RADII * orb.visualR)
    .sort((a, b) => distance(a) - distance(b));
  const enemy = nearest && hud.lastHudState?.units.find(({ id }) => id === nearest.entityId);
  const hero = localHeroOf(hud.lastHudState);
  const isDash = control.kind === 'skill' && control.skill.isMobility;
  const isFlight =
    isDash && hero && enemy && fleesFrom({ hero, stick: { x: dirWorldX, y: dirWorldY } }, enemy);
  return isFlight ? undefined : enemy;
}

function findDestination({ lastHudState }: TouchHud, place: Vec2): InterpolatedUnit | undefined {
  const hero = localHeroOf(lastHudState);
  return (hero && pickNearestUnit(hero, lastHudState!.units, { filter: 'allyTp', place })) ?? undefined;
}

function show(hud: TouchHud, wheel: ActiveWheelState, indicator: IndicatorSpec | undefined): void {
  if (!indicator) return;
  const { slot, dirWorldX, dirWorldY, ratio, inCancelZone } = wheel;
  wheel.snappedTargetId = indicator.targetEntityId ?? null;
  hud.callbacks.onSkillAimUpdate?.(slot, indicator, dirWorldX, dirWorldY, ratio, inCancelZone);
}

/**
 * A thumb that is released where it was pressed has only tapped. Wards are then placed at the hero's feet,
 * and everything else picks its own target.
 */
function cast(hud: TouchHud, wheel: ActiveWheelState): void {
  const { callbacks } = hud;
  const { slot, dirWorldX, dirWorldY, ratio } = wheel;
  const isTap =
    Math.hypot(wheel.currX - wheel.downX, wheel.currY - wheel.downY) < hud.layout.screen.dp(AIM_THRESHOLD_DP);
  const control = castControlOf(hud, slot);
  if (control.kind === 'ward') {
    const { x, y } = heroPositionOf(hud.lastHudState);
    const distance = control.ward.range * ratio;
    if (isTap) callbacks.onSkillAimCancel?.(slot);
    callbacks.onPlaceWard?.(x + dirWorldX * distance, y + dirWorldY * distance, slot);
  } else if (isTap) callbacks.onSkillTap?.(slot);
  else callbacks.onSkillAimCast?.(slot, dirWorldX, dirWorldY, ratio, wheel.snappedTargetId);
}
