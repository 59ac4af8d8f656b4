/*
 * Goes through the circles of the layout once per frame and hands each live one to the drawing
 * function for its kind. The pen is moved to the circle's centre first, so those functions draw
 * around 0, 0 with the circle's opacity already set. Cast buttons also receive the dials, which
 * carry cooldown state from frame to frame.
 */
import { drawAttackButton } from '#client/touch-hud/draw/buttons/attack-buttons';
import { GLOW_RADII, paintGoldGlow, paintLevelUp } from '#client/touch-hud/draw/buttons/button-art';
import { drawCastButton } from '#client/touch-hud/draw/buttons/cast-buttons';
import type { CooldownDials } from '#client/touch-hud/draw/buttons/cooldown-dials';
import { drawDraggedSignal, drawSignalButton } from '#client/touch-hud/draw/buttons/signal-buttons';
import { type HudFrame, pulse } from '#client/touch-hud/draw/hud-frame';
import { isCircleLive } from '#client/touch-hud/input/hit-tests';

/** Draws all round buttons that are available at the moment. */
export function drawCombatCircles(frame: HudFrame, dials: CooldownDials): void {
  const { pen, hud, nowMs } = frame;
  for (const circle of hud.layout.circles) {
    if (!isCircleLive(hud, circle, nowMs)) continue;
    pen.at(circle.cx, circle.cy, circle.opacity);
    switch (circle.kind) {
      case 'attack':
        drawAttackButton(frame, circle, 'normal');
        break;
      case 'lasthit':
      case 'tower':
        drawAttackButton(frame, circle, circle.kind);
        break;
      case 'levelup':
        drawLevelUp(frame, pen.inDp(circle.visualR));
        break;
      case 'ping':
      case 'quickChat':
      case 'signalCollapse':
      case 'praise':
        drawSignalButton(frame, circle);
        break;
      // Skills, spells, items and the recall end up here, as would any new kind without a case.
      default:
        drawCastButton(frame, circle, dials);
    }
  }
  // Comes after the loop so that the dragged ping lies over the buttons.
  drawDraggedSignal(frame);
}

/**
 * The save and restore limit the fade to the glow; the button itself keeps the circle's opacity.
 */
function drawLevelUp({ pen, nowMs }: HudFrame, r: number): void {
  pen
    .save()
    .fade(0.35 + 0.65 * pulse(nowMs, 1100))
    .stamp(0, 0, GLOW_RADII * r, paintGoldGlow)
    .restore();
  pen.stamp(0, 0, r, paintLevelUp);
}
