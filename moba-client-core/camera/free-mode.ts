import type { BattleCamera } from '#client/camera/battle-camera';
import { easeToward } from '#client/platform/easing';
import { wrapAngle } from '#client/platform/scene-coordinates';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const TURN_RAD_PER_SEC = Math.PI / 3;

/** One frame of the spectator's flight: keys win over a followed unit. */
export function stepFreeMode(view: BattleCamera, dt: number, units: readonly InterpolatedUnit[]): void {
  const keys = view.freeKeys;
  const turn = Number(keys.q) - Number(keys.e);
  if (turn !== 0) view.yawRad = wrapAngle(view.yawRad + turn * TURN_RAD_PER_SEC * dt);
  if (view.minimapPeekActive) {
    view.followEntity(null);
    view.focusCoreX = view.minimapPeekCoreX;
    view.focusCoreY = view.minimapPeekCoreY;
    return;
  }
  const forward = Number(keys.w) - Number(keys.s);
  const right = Number(keys.d) - Number(keys.a);
  if (forward !== 0 || right !== 0) {
    view.followEntity(null);
    const pace = (keys.shift ? 2.5 : 1) * (keys.ctrl ? 0.4 : 1);
    const step = (((1500 * view.distanceM) / 20) * pace * dt) / Math.hypot(forward, right);
    const cos = Math.cos(view.yawRad) * step;
    const sin = Math.sin(view.yawRad) * step;
    view.moveFocus(
      view.focusCoreX + right * cos - forward * sin,
      view.focusCoreY + right * sin + forward * cos,
    );
  } else if (view.followEntityId !== null) {
    followUnit(view, view.followEntityId, dt, units);
  }
}

/** Drags the ground under the pointer; `dx` and `dy` are pixels. */
export function panFree(view: BattleCamera, dx: number, dy: number, speed: number): void {
  view.followEntity(null);
  const scale = Math.max(0.4, view.distanceM / 20) * speed;
  const cos = Math.cos(view.yawRad) * scale;
  const sin = Math.sin(view.yawRad) * scale;
  view.moveFocus(view.focusCoreX - dx * cos + dy * sin, view.focusCoreY - dx * sin - dy * cos);
}

function followUnit(view: BattleCamera, id: number, dt: number, units: readonly InterpolatedUnit[]): void {
  let unit: InterpolatedUnit | null = null;
  for (const candidate of units) if (candidate.id === id) unit = candidate;
  if (!unit) return;
  const { fogViewMode } = view;
  const isHidden = fogViewMode !== 'all' && unit.team !== fogViewMode && !unit.visible;
  if (!isHidden && unit.alive) {
    view.lastFollow ??= { x: 0, y: 0 };
    view.lastFollow.x = unit.x;
    view.lastFollow.y = unit.y;
  } else if (!isHidden) {
    return;
  }
  if (!view.lastFollow) return;
  const rate = isHidden ? 8 : 12;
  view.focusCoreX = easeToward(view.focusCoreX, view.lastFollow.x, rate, dt);
  view.focusCoreY = easeToward(view.focusCoreY, view.lastFollow.y, rate, dt);
}
