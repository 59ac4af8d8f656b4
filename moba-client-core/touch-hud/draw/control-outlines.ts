/*
 * Traces the joystick, buttons, panels, orbs and messages of a HUD with plain canvas calls,
 * needing neither pictures nor a HudPen. Each shape is added to the current path and handed to one
 * shared helper, which fills, strokes and labels it and leaves an empty path for the next shape.
 */
import { isCircleLive } from '#client/touch-hud/input/hit-tests';
import { centerOf } from '#client/touch-hud/layout/layout-records';
import type { TouchHud } from '#client/touch-hud/touch-hud';

/** Every control as a plain labelled shape: enough to play by. */
export function drawControlOutlines(context: CanvasRenderingContext2D, hud: TouchHud): void {
  const { screen, circles, rects, cancelZone } = hud.layout;
  const { joystick } = hud;
  const nowMs = hud.now();
  const paint = (x: number, y: number, label = '') => {
    context.fillStyle = 'rgba(8, 16, 28, 0.5)';
    context.fill();
    context.stroke();
    context.beginPath();
    context.fillStyle = '#FFF6D6';
    context.fillText(label, x, y);
  };
  const disc = (x: number, y: number, radius: number, label?: string) => {
    context.arc(x, y, radius, 0, 2 * Math.PI);
    paint(x, y, label);
  };
  context.font = `bold ${screen.dp(11)}px sans-serif`;
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.strokeStyle = '#DFB658';
  // The helper clears the path only after painting, so anything left on the context's path would
  // be painted with the first rectangle.
  context.beginPath();
  for (const rect of [...rects, ...hud.buildDynamicRects()]) {
    const { x, y } = centerOf(rect);
    context.rect(rect.x, rect.y, rect.w, rect.h);
    paint(x, y, rect.item?.name);
  }
  disc(joystick.originX, joystick.originY, screen.dp(52));
  disc(joystick.knobX, joystick.knobY, screen.dp(21.5));
  for (const one of circles) if (isCircleLive(hud, one, nowMs)) disc(one.cx, one.cy, one.visualR, one.label);
  for (const orb of hud.getAvatarLockOrbs()) disc(orb.cx, orb.cy, orb.visualR, orb.name.slice(0, 2));
  if (hud.activeWheel?.aiming) disc(cancelZone.cx, cancelZone.cy, cancelZone.r, '取消');
  // The path is empty by now, so this paints only the message, or an empty text without a toast.
  paint(screen.width / 2, screen.top + screen.dp(88), hud.getActiveToast(nowMs)?.message);
}
