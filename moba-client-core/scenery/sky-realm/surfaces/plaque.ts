/*
 * Paints translated text on a framed canvas and offers the canvas as a texture. The factory opens
 * the canvas, and the texture keeps it together with the plaque's data so that it can paint again.
 * `followLanguage` repaints and requests an upload only when the language state differs from the
 * one painted last.
 */
import { CanvasTexture, SRGBColorSpace } from 'three';
import { type Brush, fillGradient, openCanvas } from '#client/scenery/sky-realm/surfaces/painting';
import { lengthInCharacters } from '#shared/text/text-lengths';
import { isTranslated, translate } from '#shared/text/translate';

interface Plaque {
  /** Written one after the other. */
  texts: readonly string[];
  width: number;
  height: number;
  isVertical: boolean;
  edgeColour: string;
  borderColour: string;
  textColour: string;
}

/** Null where no canvas is available. */
export function createPlaqueTextTexture(plaque: Plaque): PlaqueTexture | null {
  const brush = openCanvas(plaque.width, plaque.height);
  return brush && new PlaqueTexture(brush, plaque);
}

/** A framed plaque with brush lettering. */
class PlaqueTexture extends CanvasTexture {
  /**
   * Null equals neither language state, so the call in the constructor paints the first picture.
   */
  private isInEnglish: boolean | null = null;

  constructor(
    private readonly brush: Brush,
    private readonly plaque: Plaque,
  ) {
    super(brush.canvas);
    this.colorSpace = SRGBColorSpace;
    this.anisotropy = 2;
    this.followLanguage();
  }

  /** Players can change the language during a match. Call it before each drawing. */
  followLanguage(): void {
    if (this.isInEnglish === isTranslated()) return;
    this.isInEnglish = isTranslated();
    // Painting leaves a shadow set. Without save and restore, the next repaint would draw its
    // background and frame with that shadow.
    this.brush.save();
    paintPlaque(this.brush, this.plaque);
    this.brush.restore();
    this.needsUpdate = true;
  }
}

function paintPlaque(brush: Brush, plaque: Plaque): void {
  const { width, height, edgeColour, borderColour, textColour } = plaque;
  const ground = { x: 0, y: 0, width, height };
  fillGradient(brush, ground, { 0: edgeColour, 0.5: '#f8ecc6', 1: edgeColour });
  // On a plaque of 256 by 64, 0.07 * 64 rounds to 4, so the minimum of 6 applies: the frame lines
  // lie at 6 and 10.5, with widths of 3 and 1.5.
  const inset = Math.max(6, Math.round(0.07 * Math.min(width, height)));
  brush.strokeStyle = borderColour;
  for (const { at, line } of [
    { at: inset, line: Math.max(3, Math.round(0.48 * inset)) },
    { at: 1.75 * inset, line: Math.max(1.5, Math.round(0.22 * inset)) },
  ]) {
    brush.lineWidth = line;
    brush.strokeRect(at, at, width - 2 * at, height - 2 * at);
  }
  brush.fillStyle = textColour;
  brush.textAlign = 'center';
  brush.textBaseline = 'middle';
  brush.shadowColor = 'rgba(255, 214, 112, 0.78)';
  brush.shadowBlur = 10;
  for (const { text, x, y, size } of layText(plaque, inset)) {
    brush.font = `700 ${size}px KaiTi, STKaiti, "Songti SC", SimSun, serif`;
    brush.fillText(text, x, y);
  }
}

function layText({ texts, width, height, isVertical }: Plaque, inset: number) {
  const text = texts.map(translate).join(isVertical ? '' : ' ');
  const characters = [...text];
  // At least 1, because empty text would otherwise lead to a division by zero.
  const count = Math.max(1, isVertical ? characters.length : lengthInCharacters(text));
  if (!isVertical) {
    const size = Math.floor(Math.min(0.5 * height, (0.92 * (width - 4 * inset)) / count));
    return [{ text, x: width / 2, y: 0.52 * height, size }];
  }
  // For 64 by 256 with an inset of 6 and four characters, a cell is 57.7 high and the size is 37,
  // limited by the width.
  const cell = (height - 4.2 * inset) / count;
  const size = Math.floor(Math.min(0.58 * width, 0.86 * cell));
  return characters.map((text, k) => ({ text, x: width / 2, y: 2.1 * inset + cell * (k + 0.5), size }));
}
