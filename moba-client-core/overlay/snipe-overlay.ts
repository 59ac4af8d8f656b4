/*
 * Draws the aiming view of a long-range skill: brackets in the corners of the screen, marks on the
 * heroes that can be hit, and a banner with instructions and a countdown. In 'unit' mode the marks
 * come first, because their number decides what the banner says; 'point' mode has no marks.
 * Nothing is kept between frames, so everything follows from the frame, the units and the aiming
 * state passed in.
 */
import { type Context2D, traceDiamond } from '#client/overlay/glyphs';
import type { OverlayFrame } from '#client/overlay/overlay-frame';
import type { ScreenPoint } from '#client/overlay/screen-projection';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { clamp } from '#core/kernel/geometry';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { WireCcFlags } from '#shared/wire/wire-enums';

/** A long-range skill that is being aimed: at a hero, or at an area to scout. */
export interface TacticalSniperAimState {
  active: boolean;
  remainSec: number;
  durationSec: number;
  rangeCore: number;
  /**
   * Null while no hero is selected; it only matters in 'unit' mode.
   */
  snappedUnitId: number | null;
  mode: 'point' | 'unit';
  /** Name of the skill. */
  title?: string;
}

const RED = '#FF6B5B';
const CYAN = '#38E8FF';
const MARK_HEIGHT_M = 1.05;
/**
 * Extra reach in map units, so that heroes just beyond the range are still marked.
 */
const REACH_SLACK = 50;
const LAST_MOMENTS_SEC = 1.2;

/**
 * The keys `point`, `locked`, `choose` and `none` are the stages of `drawBanner`, which looks them
 * up by name, while `titles` goes by mode. The phrases end in spaces because the countdown is
 * appended directly.
 */
const WORDS = {
  zh: {
    titles: { point: '寒鹰巡天', unit: '千里锁魂狙' },
    point: ' · 点击目标区域侦查视野  ',
    locked: ' · 目标已锁定  ',
    choose: ' · 点击视野内敌方英雄  ',
    none: ' · 范围内暂无视野目标  ',
    pointHint: '左键 / 再按 E 放出寒鹰探雾 · 右键 / ESC 取消',
    lockedHint: '左键 / 再按 R 立即狙击 · 右键 / ESC 取消',
    chooseHint: '仅可选中视野内敌方英雄 · 右键 / ESC 取消',
  },
  en: {
    titles: { point: 'Frost Hawk', unit: 'Soul-Piercing Shot' },
    point: ' · click the area to scout  ',
    locked: ' · target locked  ',
    choose: ' · click an enemy hero in sight  ',
    none: ' · no target in sight  ',
    pointHint: 'Left click / E again: send the hawk · right click / ESC: cancel',
    lockedHint: 'Left click / R again: fire · right click / ESC: cancel',
    chooseHint: 'Enemy heroes in sight only · right click / ESC: cancel',
  },
} as const;

/**
 * Does not read `state.active`; whether to draw at all is up to the caller.
 */
export function drawTacticalSniperOverlay(
  frame: OverlayFrame,
  units: readonly InterpolatedUnit[],
  state: TacticalSniperAimState,
): void {
  // Compared with null, so the lock rests on the state alone and not on whether that hero is among
  // the marked ones.
  const isLocked = state.mode === 'unit' && state.snappedUnitId !== null;
  drawCorners(frame, isLocked);
  if (state.mode === 'point') drawBanner(frame, state, 'point');
  else {
    const candidates = markCandidates(frame, units, state);
    drawBanner(frame, state, isLocked ? 'locked' : candidates > 0 ? 'choose' : 'none');
  }
}

function drawCorners({ ctx, view: { width, height } }: OverlayFrame, isLocked: boolean): void {
  const shorter = Math.min(width, height);
  // Both sizes follow the shorter side within limits. For 720 pixels the inset is 20 and the arm
  // 30.
  const inset = clamp(Math.round(0.028 * shorter), 14, 28);
  const arm = clamp(Math.round(0.042 * shorter), 22, 40);
  ctx.beginPath();
  for (const right of [false, true]) {
    for (const bottom of [false, true]) {
      const x = right ? width - inset : inset;
      const y = bottom ? height - inset : inset;
      // Each corner is one stroke from the end of one arm through the corner to the end of the
      // other. All four share a path and are stroked together.
      ctx.moveTo(right ? x - arm : x + arm, y);
      ctx.lineTo(x, y);
      ctx.lineTo(x, bottom ? y - arm : y + arm);
    }
  }
  ctx.lineWidth = 2.2;
  ctx.strokeStyle = isLocked ? 'rgba(255, 110, 92, 0.85)' : 'rgba(56, 232, 255, 0.72)';
  ctx.stroke();
}

/** Draws a frame around every hero that can be hit, and returns how many there are. */
function markCandidates(
  { ctx, view, viewer: { viewerTeam, localHeroId } }: OverlayFrame,
  units: readonly InterpolatedUnit[],
  { rangeCore, snappedUnitId }: TacticalSniperAimState,
): number {
  const shooter = units.find(({ id }) => id === localHeroId);
  // Without a living shooter there is no place to measure from, and the count of 0 leads to the
  // banner for no targets unless a hero is locked.
  if (!shooter?.alive) return 0;
  let count = 0;
  for (const { id, kind, team, alive, visible, ccFlags, x, y, radius } of units) {
    if (kind !== 'hero' || !alive || !visible || team === viewerTeam) continue;
    if (ccFlags & (WireCcFlags.UNTARGETABLE | WireCcFlags.STASIS)) continue;
    // Measured to the target's edge rather than its centre. A range of 1000 and a radius of 60
    // reach 1000 + 60 + 50 = 1110.
    if (Math.hypot(x - shooter.x, y - shooter.y) > rangeCore + radius + REACH_SLACK) continue;
    // Counted before projecting, so a hero in range but outside the screen still makes the banner
    // ask for a choice.
    count += 1;
    const at = view.projectToScreen(x, y, terrainElevationAtCore(x, y) + MARK_HEIGHT_M);
    // `at` is the shared point of the projection and must be used before the next hero is
    // projected.
    if (at) drawReticle(ctx, at, id === snappedUnitId);
  }
  return count;
}

function drawReticle(ctx: Context2D, { x, y }: ScreenPoint, isSnapped: boolean): void {
  const half = isSnapped ? 22 : 16;
  traceDiamond(ctx, x, y, half);
  ctx.strokeStyle = isSnapped ? '#FF5252' : CYAN;
  ctx.lineWidth = isSnapped ? 2.4 : 1.7;
  ctx.stroke();
  if (!isSnapped) return;
  ctx.beginPath();
  // Only the selected hero gets this ring, 28 pixels in radius around a diamond of 22.
  ctx.arc(x, y, half + 6, 0, Math.PI * 2);
  ctx.strokeStyle = '#FACC15';
  ctx.lineWidth = 1.6;
  ctx.stroke();
}

function drawBanner(
  { ctx, view, viewer }: OverlayFrame,
  { mode, title, remainSec, durationSec }: TacticalSniperAimState,
  stage: 'point' | 'locked' | 'choose' | 'none',
): void {
  const words = WORDS[viewer.locale];
  const isLocked = stage === 'locked';
  const remaining = Math.max(0, remainSec);
  // Leaves at least 16 pixels on either side: a view 375 wide gets a banner of 343.
  const width = Math.min(view.width - 32, 356);
  const left = (view.width - width) / 2;
  const top = Math.max(66, Math.round(0.095 * view.height));
  const color = isLocked ? RED : CYAN;
  ctx.fillStyle = 'rgba(9, 18, 28, 0.86)';
  ctx.fillRect(left, top, width, 44);
  ctx.lineWidth = 1.6;
  ctx.strokeStyle = color;
  ctx.strokeRect(left, top, width, 44);

  const hint = mode === 'point' ? words.pointHint : isLocked ? words.lockedHint : words.chooseHint;
  ctx.textAlign = 'center';
  ctx.textBaseline = 'top';
  ctx.font = 'bold 13px sans-serif';
  ctx.fillStyle = isLocked ? '#FFE066' : '#E6FAFF';
  // The last argument is a maximum width; the canvas squeezes longer titles to fit the box.
  ctx.fillText(
    `${title ?? words.titles[mode]}${words[stage]}${remaining.toFixed(1)}s`,
    view.width / 2,
    top + 6,
    width - 8,
  );
  ctx.font = '11px sans-serif';
  ctx.fillStyle = 'rgba(203, 232, 245, 0.85)';
  ctx.fillText(hint, view.width / 2, top + 23, width - 8);

  // The lower bound prevents division by zero, and the cap keeps the bar within its track when
  // more time remains than the stated duration. With 3 of 4 seconds left it is 0.75.
  const share = Math.min(1, remaining / Math.max(0.1, durationSec));
  ctx.fillStyle = 'rgba(255, 255, 255, 0.16)';
  ctx.fillRect(left + 8, top + 39, width - 16, 3);
  // A lock takes precedence, so the bar stays red in the last moments instead of turning yellow.
  ctx.fillStyle = isLocked ? RED : remaining <= LAST_MOMENTS_SEC ? '#FACC15' : CYAN;
  ctx.fillRect(left + 8, top + 39, (width - 16) * share, 3);
}
