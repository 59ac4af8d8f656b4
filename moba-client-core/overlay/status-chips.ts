/*
 * Draws a centred row of small chips above a hero, each with a glyph, a short label and a border
 * in the mark's colour. The first pass makes the labels and adds up their widths, because the
 * row's left end depends on the total; the second pass draws from the same labels. The returned
 * top edge lets the caller stack something on the row, and is `bottomY` itself if there are no
 * marks.
 */
import type { BarDrawEntry } from '#client/overlay/bar-layout';
import {
  type Context2D,
  drawDropGlyph,
  drawFlameGlyph,
  drawSnowflakeGlyph,
  traceDiamond,
} from '#client/overlay/glyphs';
import { boldFont, type OverlayFrame } from '#client/overlay/overlay-frame';
import type { OverlayLocale } from '#client/overlay/overlay-viewer';
import type { HudBuffEntry } from '#shared/view/hud-buffs';

const MOST_CHIPS = 3;
const GAP = 4;
const URGENT: ReadonlySet<string> = new Set(['s_ignite_dot', 'elder_burn']);
/** Marks that are shown as a drop although they belong to other categories. */
const DROPS: ReadonlySet<string> = new Set(['tuntian_p_lifesteal', 'xuanzhu_p_sigil']);
/** Width of a letter as a share of the font size. */
const LETTER_WIDTH = { zh: 0.78, en: 0.56 };

/**
 * Scratch space that is overwritten from the start for each unit with marks. Entries from `count`
 * on may be left over from another unit.
 */
const LABELS: string[] = [];

/** Draws the marks on a hero in one row that ends at `bottomY`. Returns the y of its top edge. */
export function drawUnitMarks(
  frame: OverlayFrame,
  { unit, sx, scale }: BarDrawEntry,
  bottomY: number,
): number {
  const { marks } = unit;
  if (!marks?.length) return bottomY;
  const { ctx } = frame;
  const { locale } = frame.viewer;
  const height = Math.max(15, Math.round(17 * scale));
  const fontPx = Math.max(9, Math.round(10 * scale));
  const letterPx = fontPx * LETTER_WIDTH[locale];
  // Swings between 0.44 and 1 about every 0.57 s. Only the border of urgent chips uses it.
  const pulse = 0.72 + 0.28 * Math.sin(0.011 * frame.nowMs);
  const count = Math.min(MOST_CHIPS, marks.length);
  let total = (count - 1) * GAP;
  for (let k = 0; k < count; k += 1) {
    LABELS[k] = labelOf(marks[k]!, locale);
    total += chipWidth(LABELS[k]!, letterPx);
  }
  let left = sx - total / 2;
  const middle = bottomY - height / 2;
  for (let k = 0; k < count; k += 1) {
    const mark = marks[k]!;
    const label = LABELS[k]!;
    const width = chipWidth(label, letterPx);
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
    // The chip's width is only estimated from the label's length, so the last argument makes the
    // canvas squeeze a text that turns out wider.
    ctx.fillText(label, left + 14, middle, width - 16);
    left += width + GAP;
  }
  return bottomY - height;
}

function labelOf(
  { shortZh, nameZh, nameEn, stacks, remainingSec }: HudBuffEntry,
  locale: OverlayLocale,
): string {
  const name = locale === 'zh' ? (shortZh ?? nameZh.slice(0, 2)) : nameEn.split(' ', 1)[0]!;
  if (stacks > 1) return `${name}×${stacks}`;
  // Without the lower limit, a remaining 0.04 s would be shown as 0.0s.
  return remainingSec > 0.05 ? `${name} ${remainingSec.toFixed(1)}s` : name;
}

function chipWidth(label: string, letterPx: number): number {
  // For example, 11 characters of 5.6 pixels need 61.6 + 18, rounded to 80. Two characters of 7.8
  // would need 34 and get the minimum of 38.
  return Math.max(38, Math.round(label.length * letterPx + 18));
}

function drawMarkGlyph(ctx: Context2D, { category, key, color }: HudBuffEntry, x: number, y: number): void {
  if (category === 'burn') drawFlameGlyph(ctx, x, y, 3.8, color, '#FDE047');
  else if (category === 'poison' || DROPS.has(key)) drawDropGlyph(ctx, x, y, 3.6, color);
  else if (category === 'frost') drawSnowflakeGlyph(ctx, x, y, 3.8, color);
  else {
    traceDiamond(ctx, x, y, 3.2);
    ctx.fillStyle = color;
    ctx.fill();
  }
}
