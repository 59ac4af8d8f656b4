/*
 * Shows an emote as a speech bubble over a hero for three seconds. `show` starts it at age zero,
 * `age` has to be called with the passed time to move it on and finally remove it, and `draw` only
 * reads the age, from which size and opacity follow. The bubble's height on the screen comes from
 * `plateTops`, which the hero bars write, so the order of drawing matters.
 */
import type { OverlayFrame } from '#client/overlay/overlay-frame';
import { boldFont } from '#client/overlay/overlay-frame';
import { isOnPhone, phoneScale } from '#client/overlay/overlay-viewer';
import { terrainElevationAtCore } from '#client/platform/terrain-height';
import { clamp } from '#core/kernel/geometry';
import { BATTLE_EMOTES, type BattleEmote } from '#shared/chat/battle-emotes';
import { translate } from '#shared/text/translate';
import type { InterpolatedUnit } from '#shared/view/interpolated-unit';

const SHOWN_SEC = 3;
const POP_SEC = 0.14;
const FADE_SEC = 0.35;
const HEAD_M = 2.9;
/** In pixels, for a desktop. */
const PLATE = { height: 30, pad: 10, cut: 7, gap: 7, tip: 6, emoji: 19, text: 14 };
const GROUND = 'rgba(7, 18, 26, 0.9)';
const INK = '#FFF6D6';
/** The page adds this font, for devices without emoji. */
const EMOJI_FONT = `${PLATE.emoji}px Marks, sans-serif`;

/** Otherwise the browser would load it for the first sticker, and show an empty box until then. */
export async function readyStickerFont(): Promise<void> {
  await document.fonts.load(EMOJI_FONT, BATTLE_EMOTES.map(({ glyph }) => glyph).join(''));
}

interface Sticker {
  emote: BattleEmote;
  ageSec: number;
}

/** The stickers above the heads of heroes, one for each. */
export class Stickers {
  private readonly shown = new Map<number, Sticker>();

  show(unitId: number, emoteId: number): void {
    const emote = BATTLE_EMOTES.find(({ id }) => id === emoteId);
    // An unknown emote changes nothing. Another emote for the same unit replaces the current one
    // and starts over.
    if (emote) this.shown.set(unitId, { emote, ageSec: 0 });
  }

  age(dtSec: number): void {
    // This also runs for stickers of dead or hidden units, so one can expire without having been
    // drawn.
    for (const [unitId, sticker] of this.shown) {
      sticker.ageSec += dtSec;
      if (sticker.ageSec >= SHOWN_SEC) this.shown.delete(unitId);
    }
  }

  /** Call it after the bars are drawn, because the stickers stand on them. */
  draw(frame: OverlayFrame, units: readonly InterpolatedUnit[]): void {
    if (this.shown.size === 0) return;
    for (const unit of units) {
      const sticker = this.shown.get(unit.id);
      if (sticker && unit.alive && unit.visible) drawSticker(frame, unit, sticker);
    }
  }

  clear(): void {
    this.shown.clear();
  }
}

function drawSticker(
  { ctx, view, viewer, plateTops }: OverlayFrame,
  { id, x, y }: InterpolatedUnit,
  { emote, ageSec }: Sticker,
): void {
  const at = view.projectToScreen(x, y, terrainElevationAtCore(x, y) + HEAD_M);
  if (!at) return;
  // Grows from 0.6 to full size: at 0.07 s, half of `POP_SEC`, it is 0.8.
  const pop = 0.6 + 0.4 * clamp(ageSec / POP_SEC, 0, 1);
  const scale = pop * (isOnPhone(viewer) ? 0.8 * phoneScale(view) : 1);
  const { height, pad, cut, gap, tip, emoji, text } = PLATE;
  const words = translate(emote.shout);
  ctx.save();
  // Opaque until 2.65 s, then fades to zero at 3 s.
  ctx.globalAlpha = clamp((SHOWN_SEC - ageSec) / FADE_SEC, 0, 1);
  // Puts the origin at the tip of the bubble's pointer, so that the scaling below leaves the tip
  // in place. A unit without an entry in `plateTops` falls back to its projected height.
  ctx.translate(Math.round(at.x), Math.round(plateTops.get(id) ?? at.y) - 3);
  ctx.scale(scale, scale);
  ctx.textAlign = 'left';
  ctx.textBaseline = 'middle';
  ctx.font = boldFont(text);
  // The font must be set before this, as the measured width depends on it. The emoji is not
  // measured, but gets a fixed 19 pixels.
  const width = 2 * pad + emoji + gap + ctx.measureText(words).width;
  const left = -width / 2;
  const bottom = -tip;
  const top = bottom - height;

  ctx.beginPath();
  ctx.moveTo(left + cut, top);
  ctx.lineTo(-left - cut, top);
  ctx.lineTo(-left, top + cut);
  ctx.lineTo(-left, bottom - cut);
  ctx.lineTo(-left - cut, bottom);
  ctx.lineTo(tip, bottom);
  ctx.lineTo(0, 0);
  ctx.lineTo(-tip, bottom);
  ctx.lineTo(left + cut, bottom);
  ctx.lineTo(left, bottom - cut);
  ctx.lineTo(left, top + cut);
  ctx.closePath();
  ctx.fillStyle = GROUND;
  ctx.fill();
  ctx.strokeStyle = emote.accent;
  ctx.lineWidth = 1.5;
  ctx.stroke();

  const middle = (top + bottom) / 2 + 1;
  ctx.fillStyle = INK;
  ctx.fillText(words, left + pad + emoji + gap, middle);
  ctx.font = EMOJI_FONT;
  ctx.fillText(emote.glyph, left + pad, middle);
  ctx.restore();
}
