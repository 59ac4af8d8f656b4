import { boldFont, CC_INDICATOR_MASK, drawHeroCcIndicators } from '#client/overlay/cc-indicators';
import type { DamageTrails } from '#client/overlay/damage-trails';
import type { Context2D } from '#client/overlay/glyphs';
import type { OverlayLocale } from '#client/overlay/overlay-words';
import { drawUnitMarks } from '#client/overlay/status-chips';
import type { PlayTeam } from '#core/model/basics';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

/** How the viewer wants bars, and what he has to know to read them. */
export interface BarStyle {
  readonly viewerTeam: PlayTeam;
  readonly localHeroId: number;
  /** Damage of the viewer's next attack: what it kills is marked. */
  readonly localHeroAd: number;
  /** The viewer's hits finish enemies below a fifth of their health. */
  readonly localHasElder: boolean;
  readonly localXpRatio: number;
  readonly hpBarMode: 'segmented' | 'plain';
  readonly colorblind: boolean;
  readonly showsNames: boolean;
  readonly locale: OverlayLocale;
  readonly trails: DamageTrails;
  readonly shieldFlashSec: ReadonlyMap<number, number>;
  readonly nowMs: number;
  nameOf(unit: InterpolatedUnit): string;
}

export interface BarPlace {
  unit: InterpolatedUnit;
  /** Screen pixels of the point over the unit's head. */
  sx: number;
  sy: number;
  scale: number;
}

interface BarSize {
  width: number;
  height: number;
}

const HERO: BarSize = { width: 98, height: 11 };
const EPIC: BarSize = { width: 128, height: 10 };
const LARGE: BarSize = { width: 66, height: 6 };
const STRUCTURE: BarSize = { width: 96, height: 8 };
const SOLDIER: BarSize = { width: 44, height: 5 };

interface BarColors {
  own: string;
  ally: string;
  enemy: string;
  neutral: string;
}

const COLORS: BarColors = { own: '#5FD24A', ally: '#35AEEA', enemy: '#EA4335', neutral: '#E2A336' };
/** Apart in lightness too. */
const CLEAR_COLORS: BarColors = { own: '#F5E663', ally: '#3F8CFF', enemy: '#FF8A00', neutral: '#D9D9D9' };
const LAST_HIT = '#FFD23F';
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
const ELDER_MARK = 0.2;
const TICK = 100;
const LONG_TICK = 1000;
/** Ticks closer than this are a blur. */
const TIGHTEST_TICKS = 3;

/** Draws all that hangs over one unit's head. Runs for every bar of every frame; allocates next to nothing. */
export function drawUnitBar(ctx: Context2D, place: BarPlace, style: BarStyle): void {
  const { unit, scale } = place;
  if (unit.kind === 'hero') {
    drawHeroBar(ctx, place, style);
    return;
  }
  const { width, height } = sizeOf(unit);
  const bar = BAR;
  bar.width = Math.round(width * scale);
  bar.height = Math.max(3, Math.round(height * scale));
  bar.x = Math.round(place.sx - bar.width / 2);
  bar.y = Math.round(place.sy - bar.height);
  drawHealth(ctx, unit, bar, style);
  if (unit.kind === 'turret' && unit.turretInvulnerable) drawLock(ctx, bar);
  if (unit.kind === 'turret' && unit.turretPlates) drawPlates(ctx, bar, unit.turretPlates);
  if (unit.isEpic) drawName(ctx, style.nameOf(unit), bar, scale);
}

interface Bar extends BarSize {
  x: number;
  y: number;
}

const BAR: Bar = { x: 0, y: 0, width: 0, height: 0 };

function sizeOf({ kind, isEpic, isLarge }: InterpolatedUnit): BarSize {
  switch (kind) {
    case 'turret':
    case 'inhibitor':
    case 'nexus':
      return STRUCTURE;
    case 'monster':
      return isEpic ? EPIC : isLarge ? LARGE : SOLDIER;
    default:
      return SOLDIER;
  }
}

// ---------------------------------------------------------------- heroes

function drawHeroBar(ctx: Context2D, { unit, sx, sy, scale }: BarPlace, style: BarStyle): void {
  const bar = BAR;
  const plate = Math.round(19 * scale);
  bar.width = Math.round(HERO.width * scale);
  bar.height = Math.max(5, Math.round(HERO.height * scale));
  const resourceHeight =
    unit.maxMp > 0 && unit.resourceType !== 'none' ? Math.max(2, Math.round(3.5 * scale)) : 0;
  // Level plate and bar are centred together.
  bar.x = Math.round(sx - (bar.width - plate) / 2);
  bar.y = Math.round(sy - bar.height - resourceHeight - 2);
  const full = bar.height + (resourceHeight > 0 ? resourceHeight + 1 : 0);

  ctx.fillStyle = FRAME;
  ctx.fillRect(bar.x - plate - 2, bar.y - 2, bar.width + plate + 4, full + 4);
  if (unit.id === style.localHeroId) {
    ctx.strokeStyle = '#E9C66A';
    ctx.lineWidth = 1;
    ctx.strokeRect(bar.x - plate - 2.5, bar.y - 2.5, bar.width + plate + 5, full + 5);
  }
  drawHealth(ctx, unit, bar, style);
  if (resourceHeight > 0) {
    ctx.fillStyle = RESOURCE_COLORS[unit.resourceType];
    const filled = Math.round(bar.width * Math.min(1, unit.mp / unit.maxMp));
    ctx.fillRect(bar.x, bar.y + bar.height + 1, filled, resourceHeight);
  }
  drawLevel(ctx, unit, { x: bar.x - plate - 1, y: bar.y, width: plate, height: full }, style);

  let above = bar.y - 4;
  if ((unit.ccFlags & CC_INDICATOR_MASK) !== 0) {
    drawHeroCcIndicators(ctx, unit, { x: bar.x, y: bar.y - 2, width: bar.width, scale }, style.locale);
    above -= ((unit.ccDurationSec ?? 0) > 0.05 ? 21 : 8) + 18 * scale;
  } else if (style.showsNames) {
    drawName(ctx, style.nameOf(unit), bar, scale);
    above -= 13 * scale;
  }
  if (unit.marks && unit.marks.length > 0) {
    drawUnitMarks(ctx, unit.marks, {
      centreX: sx,
      bottomY: above,
      scale,
      nowMs: style.nowMs,
      locale: style.locale,
    });
  }
}

function drawLevel(
  ctx: Context2D,
  unit: InterpolatedUnit,
  { x, y, width, height }: Bar,
  style: BarStyle,
): void {
  ctx.fillStyle = '#1B2431';
  ctx.fillRect(x, y, width - 1, height);
  if (unit.id === style.localHeroId && style.localXpRatio > 0) {
    const filled = Math.round(height * Math.min(1, style.localXpRatio));
    ctx.fillStyle = '#6B4FB3';
    ctx.fillRect(x, y + height - filled, width - 1, filled);
  }
  ctx.font = boldFont(Math.max(8, Math.round(0.72 * width)));
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  ctx.fillStyle = '#F4E7C5';
  ctx.fillText(LEVELS[unit.level] ?? '', x + (width - 1) / 2, y + height / 2 + 0.5);
}

const LEVELS = Array.from({ length: 31 }, (_, level) => String(level));

function drawName(ctx: Context2D, name: string, bar: Bar, scale: number): void {
  ctx.font = boldFont(Math.max(9, Math.round(11.5 * scale)));
  ctx.textAlign = 'center';
  ctx.textBaseline = 'bottom';
  ctx.lineWidth = 2.6;
  ctx.strokeStyle = 'rgba(8, 11, 17, 0.85)';
  const x = bar.x + bar.width / 2;
  ctx.strokeText(name, x, bar.y - 3);
  ctx.fillStyle = '#F1F5F9';
  ctx.fillText(name, x, bar.y - 3);
}

// ---------------------------------------------------------------- health

function drawHealth(ctx: Context2D, unit: InterpolatedUnit, bar: Bar, style: BarStyle): void {
  const { x, y, width, height } = bar;
  const { id, kind, hp, maxHp, shield } = unit;
  const isHero = kind === 'hero';
  if (!isHero) {
    ctx.fillStyle = FRAME;
    ctx.fillRect(x - 1, y - 1, width + 2, height + 2);
  }
  ctx.fillStyle = EMPTY;
  ctx.fillRect(x, y, width, height);
  // A shield over full health makes the whole bar stand for more.
  const total = Math.max(maxHp, hp + shield);
  const filled = Math.max(hp > 0 ? 1 : 0, Math.round((width * hp) / total));
  const trail = style.trails.get(id);
  if (trail && trail.delayedHp > hp) {
    // Pales as it drains.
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
  ctx.fillStyle = barColor(unit, style);
  ctx.fillRect(x, y, filled, height);
  if (shield > 0) {
    ctx.fillStyle = SHIELD_COLORS[unit.shieldType];
    ctx.fillRect(x + filled, y, Math.max(2, Math.round((width * shield) / total)), height);
  }
  // Light from above, as on everything else.
  ctx.fillStyle = 'rgba(255, 255, 255, 0.24)';
  ctx.fillRect(x, y, filled, Math.max(1, Math.round(0.38 * height)));
  if (isHero && style.hpBarMode === 'segmented') drawTicks(ctx, bar, total);
  if (isHero && style.localHasElder && unit.team !== style.viewerTeam) {
    ctx.fillStyle = '#FFF3B0';
    ctx.fillRect(x + Math.round(width * ELDER_MARK), y - 1, 2, height + 2);
  }
  const flash = style.shieldFlashSec.get(id);
  if (flash !== undefined) {
    ctx.globalAlpha = Math.min(1, flash / 0.18);
    ctx.strokeStyle = '#FFFFFF';
    ctx.lineWidth = 2;
    ctx.strokeRect(x - 1, y - 1, width + 2, height + 2);
    ctx.globalAlpha = 1;
  }
}

function barColor({ id, kind, team, hp }: InterpolatedUnit, style: BarStyle): string {
  const colors = style.colorblind ? CLEAR_COLORS : COLORS;
  if (id === style.localHeroId) return colors.own;
  if (team === 'neutral') return colors.neutral;
  if (team === style.viewerTeam) return colors.ally;
  return kind === 'minion' && hp <= style.localHeroAd ? LAST_HIT : colors.enemy;
}

/** Short marks at every hundred, long ones at every thousand. */
function drawTicks(ctx: Context2D, { x, y, width, height }: Bar, total: number): void {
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

/** The tower cannot be harmed while another stands before it. */
function drawLock(ctx: Context2D, { x, y, width, height }: Bar): void {
  ctx.fillStyle = 'rgba(148, 163, 184, 0.55)';
  ctx.fillRect(x, y, width, height);
}

function drawPlates(ctx: Context2D, { x, y, width }: Bar, plates: number): void {
  const size = Math.max(3, Math.round(width / 20));
  ctx.fillStyle = '#F2C14E';
  for (let k = 0; k < plates; k += 1) ctx.fillRect(x + k * (size + 2), y - size - 3, size, size);
}
