import type { Context2D } from '#client/overlay/glyphs';
import type { OverlayLocale } from '#client/overlay/overlay-words';
import type { OverlayCanvas } from '#client/overlay/screen-projection';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import type { PlayTeam } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';
import { WireCcFlags } from '#shared/wire/wire-enums';

/** A long-range skill that is being aimed: at a hero, or at an area to scout. */
export interface TacticalSniperAimState {
  active: boolean;
  remainSec: number;
  durationSec: number;
  rangeCore: number;
  snappedUnitId: number | null;
  mode: 'point' | 'unit';
  /** Name of the skill. */
  title?: string;
}

export interface SnipeViewer {
  viewerTeam: PlayTeam;
  localHeroId: number | null;
  locale: OverlayLocale;
}

const RED = '#FF6B5B';
const CYAN = '#38E8FF';
const MARK_HEIGHT_M = 1.05;
const REACH_SLACK = 50;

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

export function drawTacticalSniperOverlay(
  canvas: OverlayCanvas,
  units: readonly InterpolatedUnit[],
  state: TacticalSniperAimState,
  viewer: SnipeViewer,
): void {
  const { ctx, view } = canvas;
  const isLocked = state.mode === 'unit' && state.snappedUnitId !== null;
  drawCorners(ctx, view, isLocked);
  const candidates = state.mode === 'unit' ? markCandidates(canvas, units, state, viewer) : 0;
  drawBanner(canvas, state, { isLocked, hasCandidates: candidates > 0, locale: viewer.locale });
}

function drawCorners(
  ctx: Context2D,
  { width, height }: { width: number; height: number },
  isLocked: boolean,
): void {
  const shorter = Math.min(width, height);
  const inset = Math.min(28, Math.max(14, Math.round(0.028 * shorter)));
  const arm = Math.min(40, Math.max(22, Math.round(0.042 * shorter)));
  ctx.beginPath();
  for (const right of [false, true]) {
    for (const bottom of [false, true]) {
      const x = right ? width - inset : inset;
      const y = bottom ? height - inset : inset;
      ctx.moveTo(right ? x - arm : x + arm, y);
      ctx.lineTo(x, y);
      ctx.lineTo(x, bottom ? y - arm : y + arm);
    }
  }
  ctx.lineWidth = 2.2;
  ctx.strokeStyle = isLocked ? 'rgba(255, 110, 92, 0.85)' : 'rgba(56, 232, 255, 0.72)';
  ctx.stroke();
}

/** Frames every hero that can be hit, and answers how many there are. */
function markCandidates(
  { ctx, view }: OverlayCanvas,
  units: readonly InterpolatedUnit[],
  { rangeCore, snappedUnitId }: TacticalSniperAimState,
  { viewerTeam, localHeroId }: SnipeViewer,
): number {
  const shooter = units.find(({ id }) => id === localHeroId);
  if (!shooter?.alive) return 0;
  let count = 0;
  for (const { id, kind, team, alive, visible, ccFlags, x, y, radius } of units) {
    if (kind !== 'hero' || !alive || !visible || team === viewerTeam) continue;
    if (ccFlags & (WireCcFlags.UNTARGETABLE | WireCcFlags.STASIS)) continue;
    if (Math.hypot(x - shooter.x, y - shooter.y) > rangeCore + radius + REACH_SLACK) continue;
    count += 1;
    const at = view.projectToScreen(x / 100, terrainElevationAtCore(x, y) + MARK_HEIGHT_M, -y / 100);
    if (at) drawReticle(ctx, at, id === snappedUnitId);
  }
  return count;
}

function drawReticle(ctx: Context2D, { x, y }: { x: number; y: number }, isSnapped: boolean): void {
  const half = isSnapped ? 22 : 16;
  ctx.beginPath();
  ctx.moveTo(x, y - half);
  ctx.lineTo(x + half, y);
  ctx.lineTo(x, y + half);
  ctx.lineTo(x - half, y);
  ctx.closePath();
  ctx.strokeStyle = isSnapped ? '#FF5252' : CYAN;
  ctx.lineWidth = isSnapped ? 2.4 : 1.7;
  ctx.stroke();
  if (!isSnapped) return;
  ctx.beginPath();
  ctx.arc(x, y, half + 6, 0, Math.PI * 2);
  ctx.strokeStyle = '#FACC15';
  ctx.lineWidth = 1.6;
  ctx.stroke();
}

function drawBanner(
  { ctx, view }: OverlayCanvas,
  { mode, title, remainSec, durationSec }: TacticalSniperAimState,
  { isLocked, hasCandidates, locale }: { isLocked: boolean; hasCandidates: boolean; locale: OverlayLocale },
): void {
  const words = WORDS[locale];
  const remaining = Math.max(0, remainSec);
  const width = Math.min(view.width - 32, 356);
  const left = (view.width - width) / 2;
  const top = Math.max(66, Math.round(0.095 * view.height));
  const color = isLocked ? RED : CYAN;
  ctx.fillStyle = 'rgba(9, 18, 28, 0.86)';
  ctx.fillRect(left, top, width, 44);
  ctx.lineWidth = 1.6;
  ctx.strokeStyle = color;
  ctx.strokeRect(left, top, width, 44);

  let advice: string = hasCandidates ? words.choose : words.none;
  if (isLocked) advice = words.locked;
  else if (mode === 'point') advice = words.point;
  const hint = mode === 'point' ? words.pointHint : isLocked ? words.lockedHint : words.chooseHint;
  ctx.textAlign = 'center';
  ctx.textBaseline = 'top';
  ctx.font = 'bold 13px sans-serif';
  ctx.fillStyle = isLocked ? '#FFE066' : '#E6FAFF';
  ctx.fillText(`${title ?? words.titles[mode]}${advice}${remaining.toFixed(1)}s`, view.width / 2, top + 6);
  ctx.font = '11px sans-serif';
  ctx.fillStyle = 'rgba(203, 232, 245, 0.85)';
  ctx.fillText(hint, view.width / 2, top + 23);

  const share = Math.min(1, remaining / Math.max(0.1, durationSec));
  ctx.fillStyle = 'rgba(255, 255, 255, 0.16)';
  ctx.fillRect(left + 8, top + 39, width - 16, 3);
  ctx.fillStyle = isLocked ? RED : remaining <= 1.2 ? '#FACC15' : CYAN;
  ctx.fillRect(left + 8, top + 39, (width - 16) * share, 3);
}
