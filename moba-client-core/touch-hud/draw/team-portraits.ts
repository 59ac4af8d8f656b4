/*
 * Draws one portrait from the team lists, for an ally or an enemy depending on the kind of its
 * rectangle. The rectangle only carries an id, so health, level and respawn time are looked up in
 * the current snapshot. The origin is the centre of the portrait, and the parts are painted from
 * back to front, so their order decides what covers what.
 */
import type { HudFrame } from '#client/touch-hud/draw/hud-frame';
import type { HudPen } from '#client/touch-hud/draw/hud-pen';
import { drawCircularPortrait } from '#client/touch-hud/draw/round-pictures';
import type { HudControlRect } from '#client/touch-hud/layout/layout-records';
import { clamp01 } from '#core/kernel/geometry';
import { monogramOf } from '#shared/text/text-lengths';
import { hpShare, type InterpolatedUnit, isAllyUltimateReady } from '#shared/view/interpolated-unit';

const ALLY = { ground: '#14464E', ring: '#DFB658', health: '#22C55E' };
const ENEMY = { ground: '#5E1A20', ring: '#F57A70', health: '#FB7185' };
const INK = 'rgba(6, 12, 22, 0.88)';

/** A hero beside the minimap: portrait, health and, when dead, the seconds until the respawn. */
export function drawTeamPortrait(frame: HudFrame, rect: HudControlRect): void {
  const { pen, snapshot } = frame;
  const unit = snapshot.units.find(({ id }) => id === rect.entityId);
  // The layout may name a unit that the snapshot does not contain. Its place then stays empty.
  if (!unit) return;
  const isEnemy = rect.kind === 'enemyPortrait';
  const { ground, ring, health } = isEnemy ? ENEMY : ALLY;
  const isLocked = unit.id === snapshot.lockedTargetId;
  const side = pen.inDp(rect.w);
  const r = 0.48 * side;
  // A dark disc slightly larger than the portrait, which sets it off from the map.
  pen
    .at(rect.x + rect.w / 2, rect.y + rect.h / 2, rect.opacity)
    .circle(0, 0, r + 1.4)
    .fill(INK);
  const label = monogramOf(unit.name, 2) || '?';
  drawCircularPortrait(frame, { heroId: unit.heroId, r, label, ground, dimmed: !unit.alive });
  pen.circle(0, 0, r).stroke(isLocked ? '#F7E094' : ring, isLocked ? 2.4 : 1.5);

  if (unit.maxHp > 0) {
    const top = side / 2 + 1.5;
    pen
      .rect(-side / 2, top, side, 3.8)
      .fill(INK)
      .stroke('rgba(148, 163, 184, 0.5)', 0.6);
    // The bar lies half a dp inside its frame: with a side of 30, half health gives 29 * 0.5 =
    // 14.5. A living hero keeps at least 1 dp, a dead one just the empty frame.
    const filled = Math.max(1, (side - 1) * clamp01(hpShare(unit)));
    if (unit.alive) pen.rect(0.5 - side / 2, top + 0.5, filled, 2.8).fill(health);
  }
  // Allies have a lamp at the upper right for their ultimate, living enemies their level at the
  // lower right.
  if (!isEnemy) drawUltimateLamp(pen, unit, 0.72 * r);
  else if (unit.alive) {
    pen
      .circle(0.7 * r, 0.7 * r, 4.6)
      .fill(INK)
      .stroke('#FB7185', 0.8);
    pen.font(6, 6.5).text(String(unit.level), 0.7 * r, 0.7 * r, '#FEF3C7');
  }
  // Rounded up, so the last fraction of a second still shows 1.
  if (!unit.alive && unit.respawnSec > 0)
    pen.font(8, 9.5).outlinedText(String(Math.ceil(unit.respawnSec)), 0, 0, '#FDA4AF');
  if (isLocked) pen.circle(0, 0, r + 3).stroke('#FFE066', 1.6);
}

function drawUltimateLamp(pen: HudPen, ally: InterpolatedUnit, offset: number): void {
  const isLit = isAllyUltimateReady(ally);
  // The glow goes first because the lamp itself is painted over its centre.
  if (isLit) pen.circle(offset, -offset, 4.5).fill('rgba(34, 197, 94, 0.35)');
  pen
    .circle(offset, -offset, 3.1)
    .fill(isLit ? '#22C55E' : INK)
    .stroke(isLit ? '#DCFCE7' : '#64748B', 0.8);
}
