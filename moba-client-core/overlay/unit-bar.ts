import { type BarDrawEntry, isCompact } from '#client/overlay/bar-layout';
import { CC_INDICATOR_MASK, drawHeroCcIndicators } from '#client/overlay/cc-indicators';
import type { DamageTrails } from '#client/overlay/damage-trails';
import type { Context2D } from '#client/overlay/glyphs';
import { type Box, boldFont, type OverlayFrame } from '#client/overlay/overlay-frame';
import type { OverlayViewer } from '#client/overlay/overlay-viewer';
import { drawUnitMarks } from '#client/overlay/status-chips';
import { diesToHit } from '#client/targeting/last-hit';
import { isStructure } from '#core/model/unit-kinds';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** Recent damage and shield hits that bars still show. */
export interface RecentHits {
  readonly trails: DamageTrails;
  readonly shieldFlashSec: ReadonlyMap<number, number>;
}

export const SHIELD_FLASH_SEC = 0.18;

interface BarSize {
  width: number;
  height: number;
}

const HERO = { width: 98, height: 11, levelWidth: 19, resourceHeight: 3.5 };
const EPIC: BarSize = { width: 128, height: 10 };
const LARGE: BarSize = { width: 66, height: 6 };
const STRUCTURE: BarSize = { width: 96, height: 8 };
const MINION: BarSize = { width: 44, height: 5 };

interface BarColors {
  own: string;
  ally: string;
  enemy: string;
  neutral: string;
  /** For an enemy minion that the player's next hit kills. */
  lastHit: string;
}

const COLORS: BarColors = {
  own: '#5FD24A',
  ally: '#35AEEA',
  enemy: '#EA4335',
  neutral: '#E2A336',
  lastHit: '#FFD23F',
};
/** These colours also differ in lightness, for colour-blind players. */
const COLORBLIND_COLORS: BarColors = {
  own: '#F5E663',
  ally: '#3F8CFF',
  enemy: '#FF8A00',
  neutral: '#D9D9D9',
  lastHit: '#FFF6B0',
};
const OWN_RIM = '#E9C66A';
const FRAME = 'rgba(8, 11, 17, 0.92)';
const EMPTY = 'rgba(30, 36, 46, 0.92)';
const TRAIL = '#FFE9C9';
const SHIELD_COLORS = {
  none: '#E8F1FF',
  universal: '#E8F1FF',
  physical: '#FFC07A',
  magic: '#CFA6FF',
} as const;
const RESOURCE_COLORS = { mana: '#5A63F2', energy: '#F2D34B', none: '' } as const;
/** The elder dragon's buff kills enemies below this share of their health. */
const ELDER_MARK = 0.2;
const TICK = 100;
const LONG_TICK = 1000;
/** Ticks closer together than this would look like a blur. */
const TIGHTEST_TICKS = 3;

// Reused for every bar: the health bar that is being drawn, and the hero's whole plate.
const BAR: Box = { x: 0, y: 0, width: 0, height: 0 };
const PLATE: Box = { x: 0, y: 0, width: 0, height: 0 };

/**
 * Draws everything above one unit's head. Called for every bar in every frame; allocates only texts that
 * changed.
 */
export function drawUnitBar(frame: OverlayFrame, entry: BarDrawEntry, hits: RecentHits): void {
  const { unit, scale } = entry;
  if (unit.kind === 'hero') {
    drawHeroBar(frame, entry, hits);
    return;
  }
  const { ctx } = frame;
  const { width, height } = sizeOf(unit);
  BAR.width = Math.round(width * scale);
  BAR.height = Math.max(3, Math.round(height * scale));
  BAR.x = Math.round(entry.sx - BAR.width / 2);
  BAR.y = Math.round(entry.sy - BAR.height);
  ctx.fillStyle = FRAME;
  ctx.fillRect(BAR.x - 1, BAR.y - 1, BAR.width + 2, BAR.height + 2);
  drawHealth(frame, unit, hits);
  if (unit.turretInvulnerable) drawLock(ctx, BAR);
  if (unit.turretPlates) drawPlates(ctx, BAR, unit.turretPlates);
  if (unit.isEpic) drawName(frame, entry, BAR.y);
}

function sizeOf(unit: InterpolatedUnit): BarSize {
  if (isStructure(unit)) return STRUCTURE;
  return unit.isEpic ? EPIC : unit.isLarge ? LARGE : MINION;
}

// ---------------------------------------------------------------- heroes

/** The level at the left, health above the resource at the right, and crowd-control effects on top. */
function drawHeroBar(frame: OverlayFrame, entry: BarDrawEntry, hits: RecentHits): void {
  const { ctx, viewer } = frame;
  const { unit, scale } = entry;
  const hasResource = unit.maxMp > 0 && unit.resourceType !== 'none';
  const resourceHeight = hasResource ? Math.max(2, Math.round(HERO.resourceHeight * scale)) : 0;
  const levelWidth = Math.max(LEAST_LEVEL_WIDTH, Math.round(HERO.levelWidth * scale));
  BAR.width = Math.round(HERO.width * scale);
  BAR.height = Math.max(5, Math.round(HERO.height * scale));
  PLATE.width = levelWidth + BAR.width + 4;
  PLATE.height = BAR.height + (hasResource ? resourceHeight + 1 : 0) + 4;
  PLATE.x = Math.round(entry.sx - PLATE.width / 2);
  PLATE.y = Math.round(entry.sy - PLATE.height);
  BAR.x = PLATE.x + 2 + levelWidth;
  BAR.y = PLATE.y + 2;

  ctx.fillStyle = FRAME;
  ctx.fillRect(PLATE.x, PLATE.y, PLATE.width, PLATE.height);
  if (unit.id === viewer.localHeroId) {
    ctx.strokeStyle = OWN_RIM;
    ctx.lineWidth = 1;
    ctx.strokeRect(PLATE.x - 0.5, PLATE.y - 0.5, PLATE.width + 1, PLATE.height + 1);
  }
  drawHealth(frame, unit, hits);
  if (hasResource) {
    ctx.fillStyle = RESOURCE_COLORS[unit.resourceType];
    const filled = Math.round(BAR.width * Math.min(1, unit.mp / unit.maxMp));
    ctx.fillRect(BAR.x, BAR.y + BAR.height + 1, filled, resourceHeight);
  }
  drawLevel(frame, unit, levelWidth - 1);

  let top = PLATE.y;
  if ((unit.ccFlags & CC_INDICATOR_MASK) !== 0) top = drawHeroCcIndicators(frame, entry, PLATE);
  // Small screens have no room for names.
  else if (!isCompact(frame.view, viewer)) top = drawName(frame, entry, top);
  frame.plateTops.set(unit.id, drawUnitMarks(frame, entry, top - 3));
}

/** Wide enough for two digits in the smallest font. */
const LEAST_LEVEL_WIDTH = 12;
const LEVELS = Array.from({ length: 31 }, (_, level) => String(level));

/** The player's own experience fills the box behind the number. */
function drawLevel({ ctx, viewer }: OverlayFrame, { id, level }: InterpolatedUnit, width: number): void {
  const x = PLATE.x + 2;
  const { y } = BAR;
  const height = PLATE.height - 4;
  ctx.fillStyle = '#1B2431';
  ctx.fillRect(x, y, width, height);
  if (id === viewer.localHeroId && viewer.localXpRatio > 0) {
    const filled = Math.round(height * Math.min(1, viewer.localXpRatio));
    ctx.fillStyle = '#6B4FB3';
    ctx.fillRect(x, y + height - filled, width, filled);
  }
  ctx.font = boldFont(Math.round(0.75 * width));
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  ctx.fillStyle = '#F4E7C5';
  ctx.fillText(LEVELS[level] ?? '', x + width / 2, y + height / 2 + 0.5);
}

/** Returns the y of its top edge. */
function drawName({ ctx, viewer }: OverlayFrame, { unit, sx, scale }: BarDrawEntry, bottomY: number): number {
  const name = viewer.nameOf(unit);
  const fontPx = Math.max(9, Math.round(11.5 * scale));
  const x = Math.round(sx);
  ctx.font = boldFont(fontPx);
  ctx.textAlign = 'center';
  ctx.textBaseline = 'bottom';
  ctx.lineWidth = 2.6;
  ctx.strokeStyle = 'rgba(8, 11, 17, 0.85)';
  ctx.strokeText(name, x, bottomY - 2);
  ctx.fillStyle = '#F1F5F9';
  ctx.fillText(name, x, bottomY - 2);
  return bottomY - 2 - fontPx;
}

// ---------------------------------------------------------------- health

/** Draws into `BAR`, which the caller has placed. */
function drawHealth({ ctx, viewer }: OverlayFrame, unit: InterpolatedUnit, hits: RecentHits): void {
  const { x, y, width, height } = BAR;
  const { id, kind, hp, maxHp, shield } = unit;
  const isHero = kind === 'hero';
  ctx.fillStyle = EMPTY;
  ctx.fillRect(x, y, width, height);
  // With a shield on full health, the full width of the bar stands for health and shield together.
  const total = Math.max(maxHp, hp + shield);
  const filled = Math.max(hp > 0 ? 1 : 0, Math.round((width * hp) / total));
  const trail = hits.trails.get(id);
  if (trail && trail.delayedHp > hp) {
    // The trail fades as it drains.
    ctx.globalAlpha = 0.5 + 0.5 * Math.min(1, (trail.delayedHp - hp) / Math.max(1, trail.peakGap));
    ctx.fillStyle = TRAIL;
    ctx.fillRect(
      x + filled,
      y,
      Math.round((width * Math.min(total, trail.delayedHp)) / total) - filled,
      height,
    );
    ctx.globalAlpha = 1;
  }
  const color = barColor(unit, viewer);
  ctx.fillStyle = color;
  ctx.fillRect(x, y, filled, height);
  if (isLastHit(unit, viewer)) drawRim(ctx, color, 1);
  if (shield > 0) {
    ctx.fillStyle = SHIELD_COLORS[unit.shieldType];
    ctx.fillRect(x + filled, y, Math.max(2, Math.round((width * shield) / total)), height);
  }
  // A highlight along the top edge.
  ctx.fillStyle = 'rgba(255, 255, 255, 0.24)';
  ctx.fillRect(x, y, filled, Math.max(1, Math.round(0.38 * height)));
  if (isHero && viewer.hpBarMode === 'segmented') drawTicks(ctx, BAR, total);
  if (isHero && viewer.localHasElder && unit.team !== viewer.viewerTeam) {
    ctx.fillStyle = '#FFF3B0';
    ctx.fillRect(x + Math.round((width * ELDER_MARK * maxHp) / total), y - 1, 2, height + 2);
  }
  const flash = hits.shieldFlashSec.get(id);
  if (flash !== undefined) {
    ctx.globalAlpha = Math.min(1, flash / SHIELD_FLASH_SEC);
    drawRim(ctx, '#FFFFFF', 2);
    ctx.globalAlpha = 1;
  }
}

function barColor(unit: InterpolatedUnit, viewer: OverlayViewer): string {
  const { id, team } = unit;
  const colors = viewer.colorblind ? COLORBLIND_COLORS : COLORS;
  if (id === viewer.localHeroId) return colors.own;
  if (team === 'neutral') return colors.neutral;
  if (team === viewer.viewerTeam) return colors.ally;
  return isLastHit(unit, viewer) ? colors.lastHit : colors.enemy;
}

/** So little of the health bar is left by then that its frame glows as well. */
function isLastHit(unit: InterpolatedUnit, viewer: OverlayViewer): boolean {
  const isEnemy = unit.kind === 'minion' && unit.team !== viewer.viewerTeam && viewer.localHeroId > 0;
  return isEnemy && diesToHit(unit, viewer.localHeroAd);
}

function drawRim(ctx: Context2D, color: string, lineWidth: number): void {
  const out = lineWidth / 2;
  ctx.strokeStyle = color;
  ctx.lineWidth = lineWidth;
  ctx.strokeRect(BAR.x - out, BAR.y - out, BAR.width + lineWidth, BAR.height + lineWidth);
}

/** Short marks at every hundred, long ones at every thousand. */
function drawTicks(ctx: Context2D, { x, y, width, height }: Box, total: number): void {
  const spacing = (width * TICK) / total;
  const isFine = spacing >= TIGHTEST_TICKS;
  const step = isFine ? TICK : LONG_TICK;
  ctx.beginPath();
  for (let hp = step; hp < total; hp += step) {
    const isLong = hp % LONG_TICK === 0;
    const at = Math.round(x + (width * hp) / total);
    ctx.rect(at, y, isLong && isFine ? 2 : 1, isLong ? height : Math.round(0.5 * height));
  }
  ctx.fillStyle = 'rgba(6, 9, 14, 0.62)';
  ctx.fill();
}

// ---------------------------------------------------------------- structures

/** Marks a tower that cannot be damaged while the tower in front of it stands. */
function drawLock(ctx: Context2D, { x, y, width, height }: Box): void {
  ctx.fillStyle = 'rgba(148, 163, 184, 0.55)';
  ctx.fillRect(x, y, width, height);
}

function drawPlates(ctx: Context2D, { x, y, width }: Box, plates: number): void {
  const size = Math.max(3, Math.round(width / 20));
  ctx.fillStyle = '#F2C14E';
  for (let k = 0; k < plates; k += 1) ctx.fillRect(x + k * (size + 2), y - size - 3, size, size);
}
