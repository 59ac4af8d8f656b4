import type { GameClient } from '#client/game-client/game-client';
import type { Box } from '#client/touch-hud/layout/layout-records';
import { isStructure } from '#core/model/unit-kinds';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const HEAD_M = 2.2;
/** Half of a body's width, in layout pixels. */
const BODY_HALF_WIDTH = 14;

/** Whether this part of the screen, in layout pixels, covers an enemy that the player may want to attack. */
export function coversEnemy({ camera, latestUnits, session, width, height }: GameClient, box: Box): boolean {
  const team = session.getViewerTeam();
  const isUnder = ({ x, y }: InterpolatedUnit): boolean => {
    const feet = camera.projectCoreToNormalized(x, y);
    const head = camera.projectCoreToNormalized(x, y, HEAD_M);
    if (!feet || !head) return false;
    const isBeside = Math.abs(feet.x * width - box.x - box.w / 2) > box.w / 2 + BODY_HALF_WIDTH;
    return !isBeside && feet.y * height > box.y && head.y * height < box.y + box.h;
  };
  return latestUnits.some(
    (unit) => unit.alive && unit.visible && unit.team !== team && !isStructure(unit) && isUnder(unit),
  );
}
