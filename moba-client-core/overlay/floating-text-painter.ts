/*
 * Turns the active text slots into pixels. For each slot the world position is projected to an
 * anchor, then age alone decides the shift, the opacity and the pop in size, and the text is drawn
 * around the shifted anchor with its icon, shadow, outline and fill. Nothing here ages or frees a
 * slot; only the measured width is written back. The shift passes through one shared object, so it
 * must be used before the next slot is moved.
 */
import { type FloatingTextKind, TEXT_KINDS } from '#client/overlay/floating-text-kinds';
import { type FloatingTextSlot, type FloatingTexts, MERGE_PULSE_SEC } from '#client/overlay/floating-texts';
import {
  type Context2D,
  drawCoinGlyph,
  drawCritImpactVfx,
  drawCrossGlyph,
  drawDiamondGlyph,
  drawDropGlyph,
  drawExecuteSlashGlyph,
  drawFlameGlyph,
  drawShieldGlyph,
  drawStarburstGlyph,
} from '#client/overlay/glyphs';
import type { OverlayFrame } from '#client/overlay/overlay-frame';
import { phoneScale } from '#client/overlay/overlay-viewer';
import type { ScreenPoint } from '#client/overlay/screen-projection';

/**
 * Applies to spectators only; players see texts at any distance.
 */
const FARTHEST_M = 110;
/** Width of a digit as a share of the font size. */
const LETTER_WIDTH = 0.58;
const FAMILY = '"Segoe UI", "PingFang SC", sans-serif';
const SELF_TAKEN = '#FF4262';

/** Draws all texts at their current positions, the important ones over the others. */
export function drawFloatingTexts(frame: OverlayFrame, texts: FloatingTexts): void {
  const { ctx } = frame;
  // One factor for the frame scales both the letters and their movement.
  const scale = screenFactor(frame);
  ctx.save();
  ctx.textBaseline = 'middle';
  ctx.lineJoin = 'round';
  // The first pass draws ordinary texts, the second those marked `isOnTop`, whatever their order
  // in the slots.
  for (let pass = 0; pass < 2; pass += 1) {
    for (let k = 0; k < texts.slots.length; k += 1) {
      const slot = texts.slots[k]!;
      // `=== true` turns a missing flag into false, so that it can be compared with the pass.
      if (!slot.active || (TEXT_KINDS[slot.kind].isOnTop === true) !== (pass === 1)) continue;
      const anchor = anchorOf(frame, slot);
      if (anchor) drawSlot(ctx, slot, anchor, scale);
    }
  }
  ctx.restore();
}

function screenFactor({ view, viewer }: OverlayFrame): number {
  if (!viewer.isMobile) return 1;
  return viewer.spectateMode ? 0.82 : 0.78 * phoneScale(view);
}

function anchorOf({ view, viewer }: OverlayFrame, slot: FloatingTextSlot): Readonly<ScreenPoint> | null {
  // The anchor is fixed in the world, so a text stays at its place while the camera moves.
  const at = view.projectToScreen(slot.coreX, slot.coreY, slot.groundY + slot.heightM);
  return at && viewer.spectateMode && at.distanceM > FARTHEST_M ? null : at;
}

function drawSlot(
  ctx: Context2D,
  slot: FloatingTextSlot,
  anchor: Readonly<ScreenPoint>,
  scale: number,
): void {
  // Fills `SHIFT`, which the next two lines read.
  moveText(slot, scale);
  const x = Math.round(anchor.x + SHIFT.x);
  const y = Math.round(anchor.y + SHIFT.y);
  const pop = popScaleOf(slot);
  // Set anew for each slot, so it needs no reset in between; the outer `restore` ends it.
  ctx.globalAlpha = opacityOf(slot);
  // Moving the origin first makes the pop grow around the text's centre and not around the corner
  // of the screen.
  ctx.translate(x, y);
  ctx.scale(pop, pop);
  drawText(ctx, slot, fontSizeOf(slot, scale));
  // Undone by hand in reverse order instead of with save and restore. This divides by `pop`, which
  // must not be 0; the curves start at 0.48 or more.
  ctx.scale(1 / pop, 1 / pop);
  ctx.translate(-x, -y);
}

// ---------------------------------------------------------------- motion

/** Offset from the text's anchor in pixels; written by `moveText`. */
const SHIFT = { x: 0, y: 0 };

function moveText(slot: FloatingTextSlot, scale: number): void {
  const { age, life, motion, vx, vy, gravity } = slot;
  let x = slot.offsetX;
  // Counts upward, so it is negated at the end, because screen y grows downward.
  let rise = slot.offsetY;
  if (motion === 'float') {
    const left = 1 - age / life;
    // Fast at first, then slower: at half its life a text has covered 75% of the way, 46.5 of 62
    // pixels.
    const eased = 1 - left * left;
    x += vx * eased;
    rise += eased * (slot.kind === 'vamp' ? 42 : slot.kind === 'gold' ? 54 : 62);
  } else if (motion === 'crit_hover') {
    const left = 1 - Math.min(1, age / 0.14);
    // Runs from 0 to 1 during the last 0.34 seconds.
    const exit = Math.max(0, (age - (life - 0.34)) / 0.34);
    // The sideways drift stops after 0.35 seconds, and the text then only rises.
    x += vx * Math.min(age, 0.35);
    // A quick rise of 42 pixels, a slow one of 18 per second, and a push of up to 28 at the end.
    // With a life of 1.18 seconds these add up to about 89 pixels.
    rise += 42 * (1 - left * left) + 18 * Math.max(0, age - 0.14) + 28 * exit * Math.sqrt(exit);
    // A short shake of up to 2.8 pixels that fades out by 0.11 seconds.
    if (age < 0.11) x += 2.8 * Math.sin(115 * age) * (1 - age / 0.11);
  } else {
    x += vx * age;
    // A throw under gravity, for arcs and deflected texts alike. With `vy` 120 and `gravity` 240
    // it peaks after 0.5 seconds at 30 pixels.
    rise += vy * age - 0.5 * gravity * age * age;
  }
  SHIFT.x = x * scale;
  SHIFT.y = -rise * scale;
}

function opacityOf({ age, life, motion }: FloatingTextSlot): number {
  const isHovering = motion === 'crit_hover';
  const fadeIn = age / (isHovering ? 0.05 : 0.08);
  const fadeOut = (life - age) / (isHovering ? 0.3 : 0.24);
  // The smaller of the two ramps counts, so a short life cannot show full opacity too early.
  // Beyond its life a text has opacity 0, not a negative one.
  return Math.min(1, Math.max(0, Math.min(fadeIn, fadeOut)));
}

/** Texts appear larger than they are and shrink to their normal size. */
function popScaleOf({ age, kind, mergePulse }: FloatingTextSlot): number {
  const { family, isStatus } = TEXT_KINDS[kind];
  // A full merge pulse enlarges the text by 20%, on top of the pop, and wears off as `mergePulse`
  // runs down.
  const merged = 1 + (0.2 * mergePulse) / MERGE_PULSE_SEC;
  if (family === 'emphatic') return merged * popOf(age, EMPHATIC_POP);
  return merged * popOf(age, isStatus ? STATUS_POP : PLAIN_POP);
}

/**
 * A scale that goes from `from` up to `peak` and then settles at `rest`.
 */
interface Pop {
  from: number;
  peak: number;
  rest: number;
  peakSec: number;
  /**
   * Counted from the start of the text, not from the peak.
   */
  restSec: number;
}

const EMPHATIC_POP: Pop = { from: 0.48, peak: 1.54, rest: 1.08, peakSec: 0.07, restSec: 0.16 };
const STATUS_POP: Pop = { from: 0.65, peak: 1.22, rest: 1, peakSec: 0.08, restSec: 0.17 };
const PLAIN_POP: Pop = { from: 0.62, peak: 1.22, rest: 1, peakSec: 0.08, restSec: 0.17 };

function popOf(age: number, { from, peak, rest, peakSec, restSec }: Pop): number {
  if (age < peakSec) return from + ((peak - from) * age) / peakSec;
  // With `PLAIN_POP`, an age of 0.125 is halfway between peak and rest and gives 1.11.
  if (age < restSec) return peak + ((rest - peak) * (age - peakSec)) / (restSec - peakSec);
  return rest;
}

export function fontSizeOf(slot: FloatingTextSlot, scale: number): number {
  const { kind, targetTier, isSelfTaken, value } = slot;
  const { size, isStatus, family } = TEXT_KINDS[kind];
  let px = size * scale;
  // Status words and gold keep their size whatever the target; other texts shrink over minions and
  // structures.
  if (!isStatus && kind !== 'gold')
    px *= targetTier === 'minion' ? 0.82 : targetTier === 'structure' ? 0.92 : 1;
  if (isSelfTaken && !isStatus) px *= 0.84;
  const growsWithValue = family === 'plain' || kind === 'crit' || kind === 'magic_crit';
  // Grows with the logarithm: 500 gives about 1.08, and the cap of 1.24 is reached near 1800. A
  // crit of 1000 on a hero at scale 1 grows from 28 to 33 pixels.
  if (growsWithValue && value > 250) px *= Math.min(1.24, 1 + 0.28 * Math.log10(value / 250));
  // Whole pixels keep the number of cached fonts small and the keys in `fontOf` unique.
  return Math.max(11, Math.round(px));
}

// ---------------------------------------------------------------- looks

const fonts = new Map<number, string>();

/** Font strings are cached, since there are few sizes and styles. */
function fontOf(kind: FloatingTextKind, size: number): string {
  const { family, isStatus } = TEXT_KINDS[kind];
  const isUpright = isStatus || kind === 'heal' || kind === 'vamp' || kind === 'mana';
  const isHeavy = family === 'emphatic' || kind === 'true' || kind === 'unstoppable' || kind === 'cc';
  // The size is a whole number, so the two lowest bits are free for the style: 21 pixels, italic
  // and not heavy, gives 86.
  const key = size * 4 + (isUpright ? 0 : 2) + (isHeavy ? 1 : 0);
  let font = fonts.get(key);
  if (!font) {
    font = `${isUpright ? '' : 'italic '}${isHeavy ? 900 : 800} ${size}px ${FAMILY}`;
    fonts.set(key, font);
  }
  return font;
}

/**
 * The kinds with an outline of their own keep it even when the player is the one hit.
 */
function outlineColorOf({ kind, isSelfTaken, isTrueBurn }: FloatingTextSlot): string {
  if (kind === 'execute') return '#320408';
  if (kind === 'crit') return '#2B0903';
  if (kind === 'magic_crit') return '#1E0633';
  if (kind === 'unstoppable') return '#2B1802';
  if (kind === 'burn' && isTrueBurn) return '#9A2E07';
  return isSelfTaken ? '#24040C' : 'rgba(10, 12, 18, 0.94)';
}

function getTextColor({ kind, isSelfTaken, isTrueBurn, shieldType }: FloatingTextSlot): string {
  const { family, color } = TEXT_KINDS[kind];
  // Comes before the burn check, so a true burn on the player is red and not white.
  if (isSelfTaken && (family === 'plain' || family === 'dot')) return SELF_TAKEN;
  if (kind === 'burn' && isTrueBurn) return '#FFFFFF';
  if (kind !== 'shield' && kind !== 'shield_absorb') return color;
  return shieldType === 'magic' ? '#D8B4FE' : shieldType === 'physical' ? '#FDBA74' : color;
}

/** Colours from the top of the letters to the bottom. */
const GRADIENTS: Partial<Record<FloatingTextKind, readonly (readonly [at: number, color: string])[]>> = {
  crit: [
    [0, '#FFF6B0'],
    [0.45, '#FF9E2C'],
    [1, '#FF3E1A'],
  ],
  magic_crit: [
    [0, '#FBE6FF'],
    [0.5, '#D977FF'],
    [1, '#9333EA'],
  ],
  execute: [
    [0, '#FFF8BA'],
    [0.45, '#FF7B1C'],
    [1, '#E11D2E'],
  ],
};

const IMPACTS: Partial<Record<FloatingTextKind, readonly [ring: string, spoke: string]>> = {
  crit: ['#FFE46B', '#FF7A29'],
  magic_crit: ['#F0ABFC', '#C084FC'],
  execute: ['#FF4D2E', '#FEF08A'],
};
const IMPACT_SEC = 0.22;

function drawText(ctx: Context2D, slot: FloatingTextSlot, size: number): void {
  const { kind, label, age } = slot;
  const { family, hasIcon } = TEXT_KINDS[kind];
  const color = getTextColor(slot);
  const impact = IMPACTS[kind];
  // Drawn before the letters so that it lies under them, and only for the first 0.22 seconds.
  if (impact && age < IMPACT_SEC) {
    drawCritImpactVfx(ctx, 0, 0, Math.max(14, 0.72 * size), age / IMPACT_SEC, impact[0], impact[1]);
  }
  ctx.font = fontOf(kind, size);
  // The font must be set first, since measuring uses the current one.
  const width = textWidth(ctx, slot, size);
  let left = 0;
  ctx.textAlign = hasIcon ? 'left' : 'center';
  if (hasIcon) {
    const radius = Math.max(5.5, 0.36 * size);
    const gap = Math.max(3.5, Math.round(0.2 * size));
    // Icon, gap and label are centred as one block. At size 20 with a label 40 wide, the block
    // starts at -29.2, the icon's centre is at -22 and the label begins at -11.
    const start = -(2 * radius + gap + width) / 2;
    drawFloatingIcon(ctx, slot, start + radius, 0, radius, color);
    left = Math.round(start + 2 * radius + gap);
  }
  const shadow = Math.max(1.2, Math.round(0.07 * size));
  ctx.fillStyle = 'rgba(6, 10, 18, 0.72)';
  ctx.fillText(label, left + shadow, shadow);
  ctx.strokeStyle = outlineColorOf(slot);
  ctx.lineWidth = Math.max(2.4, size * (family === 'emphatic' ? 0.16 : 0.135));
  // Must come before the fill: the inner half of the stroke would otherwise cover the letters.
  ctx.strokeText(label, left, 0);
  ctx.fillStyle = fillOf(ctx, kind, size) ?? color;
  ctx.fillText(label, left, 0);
}

function fillOf(ctx: Context2D, kind: FloatingTextKind, size: number): CanvasGradient | undefined {
  const stops = GRADIENTS[kind];
  if (!stops) return undefined;
  // Canvas contexts of the native shells have no gradients.
  const gradient = ctx.createLinearGradient?.(0, -0.55 * size, 0, 0.55 * size);
  // The caller then falls back to the plain colour of the kind.
  if (!gradient) return undefined;
  for (const [at, color] of stops) gradient.addColorStop(at, color);
  return gradient;
}

function textWidth(ctx: Context2D, slot: FloatingTextSlot, size: number): number {
  // A width of 0 means not measured yet. Whoever changes the label of a slot must set it back to
  // 0, or the old width is used while the size stays the same.
  if (slot.cachedTextW === 0 || slot.cachedTextFontPx !== size) {
    // Without `measureText` the width is estimated: four characters at size 20 give 46.4.
    slot.cachedTextW = ctx.measureText?.(slot.label).width ?? slot.label.length * LETTER_WIDTH * size;
    slot.cachedTextFontPx = size;
  }
  return slot.cachedTextW;
}

/**
 * `r` is half the room reserved for the icon. The factors even out how large the different shapes
 * look, and `color` matters only to some kinds, such as shields, whose colour depends on their
 * type.
 */
function drawFloatingIcon(
  ctx: Context2D,
  { kind, isTrueBurn }: FloatingTextSlot,
  x: number,
  y: number,
  r: number,
  color: string,
): void {
  switch (kind) {
    case 'crit':
      drawStarburstGlyph(ctx, x, y, 1.18 * r, '#FFD84A', '#FFFFFF');
      break;
    case 'magic_crit':
      drawStarburstGlyph(ctx, x, y, 1.18 * r, '#E879F9', '#FFFFFF');
      break;
    case 'execute':
      drawExecuteSlashGlyph(ctx, x, y, 1.12 * r);
      break;
    case 'true':
      drawDiamondGlyph(ctx, x, y, 0.9 * r, '#FFFFFF');
      break;
    case 'burn':
      drawFlameGlyph(
        ctx,
        x,
        y,
        0.95 * r,
        isTrueBurn ? '#FF5722' : '#F97316',
        isTrueBurn ? '#FFFFFF' : '#FDE047',
      );
      break;
    case 'poison':
      drawDropGlyph(ctx, x, y, 0.88 * r, '#8CE826');
      break;
    case 'shield_absorb':
    case 'shield':
      drawShieldGlyph(ctx, x, y, 0.9 * r, color);
      break;
    case 'spell_block':
      drawShieldGlyph(ctx, x, y, 0.95 * r, '#C084FC');
      break;
    case 'invulnerable':
      drawShieldGlyph(ctx, x, y, 0.95 * r, '#FEF08A');
      break;
    case 'unstoppable':
      drawShieldGlyph(ctx, x, y, r, '#FFE054');
      break;
    case 'heal':
    case 'vamp':
      drawCrossGlyph(ctx, x, y, 0.78 * r, color);
      break;
    case 'mana':
      drawDropGlyph(ctx, x, y, 0.85 * r, '#38C6FF');
      break;
    case 'gold':
      drawCoinGlyph(ctx, x, y, 0.9 * r);
      break;
  }
}
