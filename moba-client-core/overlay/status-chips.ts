import { boldFont } from '#client/overlay/cc-indicators';
import { type Context2D, drawDropGlyph, drawFlameGlyph, drawSnowflakeGlyph } from '#client/overlay/glyphs';
import type { OverlayLocale } from '#client/overlay/overlay-words';
import type { HudBuffEntry } from '#shared/view/hud-buffs';

const MOST_CHIPS = 3;
const GAP = 4;
const URGENT: ReadonlySet<string> = new Set(['s_ignite_dot', 'elder_burn']);
const FLAMES: ReadonlySet<number> = new Set([26, 54, 55]);
const DROPS: ReadonlySet<number> = new Set([40, 41, 76]);
const SNOWFLAKE = 98;

export interface ChipRow {
  centreX: number;
  bottomY: number;
  scale: number;
  /** Milliseconds; urgent chips pulse by it. */
  nowMs: number;
  locale: OverlayLocale;
}

/** The marks that a hero bears, in one row over its bar. */
export function drawUnitMarks(ctx: Context2D, marks: readonly HudBuffEntry[], row: ChipRow): void {
  const { centreX, bottomY, scale, nowMs, locale } = row;
  const height = Math.max(15, Math.round(17 * scale));
  const fontPx = Math.max(9, Math.round(10 * scale));
  const pulse = 0.72 + 0.28 * Math.sin(0.011 * nowMs);
  const count = Math.min(MOST_CHIPS, marks.length);
  let total = (count - 1) * GAP;
  for (let k = 0; k < count; k += 1) total += chipWidth(labelOf(marks[k]!, locale), fontPx);
  let left = centreX - total / 2;
  const middle = bottomY - height / 2;
  for (let k = 0; k < count; k += 1) {
    const mark = marks[k]!;
    const label = labelOf(mark, locale);
    const width = chipWidth(label, fontPx);
    const isUrgent = URGENT.has(mark.key);
    ctx.fillStyle = isUrgent ? 'rgba(24, 14, 34, 0.92)' : 'rgba(10, 14, 24, 0.88)';
    ctx.fillRect(left, bottomY - height, width, height);
    ctx.globalAlpha = isUrgent ? pulse : 0.92;
    ctx.strokeStyle = mark.color;
    ctx.lineWidth = isUrgent ? 1.8 : 1.2;
    ctx.strokeRect(left, bottomY - height, width, height);
    ctx.globalAlpha = 1;
    drawMarkGlyph(ctx, mark, left + 7.5, middle);
    ctx.font = boldFont(fontPx);
    ctx.textAlign = 'left';
    ctx.textBaseline = 'middle';
    ctx.fillStyle = '#F8FAFC';
    ctx.fillText(label, left + 14, middle);
    left += width + GAP;
  }
}

function labelOf(
  { shortZh, nameZh, nameEn, stacks, remainingSec }: HudBuffEntry,
  locale: OverlayLocale,
): string {
  // The last word of an English name is its noun.
  const name = locale === 'zh' ? (shortZh ?? nameZh.slice(0, 2)) : nameEn.slice(nameEn.lastIndexOf(' ') + 1);
  if (stacks > 1) return `${name}×${stacks}`;
  return remainingSec > 0.05 ? `${name} ${remainingSec.toFixed(1)}s` : name;
}

function chipWidth(label: string, fontPx: number): number {
  return Math.max(38, Math.round(label.length * fontPx * 0.78 + 18));
}

function drawMarkGlyph(
  ctx: Context2D,
  { category, iconId, color }: HudBuffEntry,
  x: number,
  y: number,
): void {
  if (category === 'burn' || FLAMES.has(iconId)) drawFlameGlyph(ctx, x, y, 3.8, color, '#FDE047');
  else if (category === 'poison' || DROPS.has(iconId)) drawDropGlyph(ctx, x, y, 3.6, color);
  else if (category === 'frost' || iconId === SNOWFLAKE) drawSnowflakeGlyph(ctx, x, y, 3.8, color);
  else {
    ctx.beginPath();
    ctx.moveTo(x, y - 3.2);
    ctx.lineTo(x + 3.2, y);
    ctx.lineTo(x, y + 3.2);
    ctx.lineTo(x - 3.2, y);
    ctx.closePath();
    ctx.fillStyle = color;
    ctx.fill();
  }
}
