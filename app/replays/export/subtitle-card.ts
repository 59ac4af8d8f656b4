/*
 * Draws one spoken line as a card and animates a small level meter beside the speaker's name. The
 * constructor does the costly work once: it wraps the text, derives the box from the wrapped
 * lines, then paints ground, emblem, heading and text into an OverlayGraphic. copyTo runs for each
 * frame, copies that finished card and draws the meter bars directly onto the frame. The meter's
 * place comes from the end of the heading, so it is known only after the heading is painted.
 */
import { CASTER_EMOTION_LABELS, CASTER_PERSONAS, type CasterPersona } from '#app/caster/desk/personas';
import type { HighlightExportCue } from '#app/replays/export/export-cues';
import { type Brush, FACES, OverlayGraphic } from '#app/replays/export/overlay-graphic';
import type { FilmSize } from '#app/replays/export/recording-format';
import { translate } from '#shared/text/translate';
import { say } from '#ui/language/i18n';

const GROUND = ['rgba(28, 94, 98, 0.94)', 'rgba(18, 62, 72, 0.96)'];
const METER_BARS = 5;
/**
 * Scales the moving part of the meter. At 720p a climax bar reaches 16 pixels, a calm one 16 *
 * (0.28 + 0.72 * 0.6), rounded to 11.
 */
const LOUDNESS = { climax: 1, hype: 0.85, tension: 0.6, calm: 0.6, poetic: 0.6 };
/**
 * Matches parts that must not be separated by a line break: words of letters or digits, and characters with
 * the punctuation after them.
 */
const UNBREAKABLE = /(?:[\w'%.:]+|.)[，。！？；：、…”）,!?\s]*/gu;

/** Shows a caster's line at the bottom of a video, with the name and mood of the speaker. */
export class ExportSubtitleCard {
  private readonly graphic: OverlayGraphic;
  private readonly persona: CasterPersona;
  /**
   * Measured in the frame, not in the card, because the bars are drawn onto the frame.
   */
  private readonly meter: { x: number; baseY: number };

  constructor(
    private readonly cue: HighlightExportCue,
    private readonly size: FilmSize,
    ruler: Brush,
  ) {
    const { px, scale } = size;
    const font = `800 ${px(23, 26)}px ${FACES.subtitle}`;
    const [lineHeight, headHeight, radius] = [px(31, 36), px(26, 30), px(23, 26)];
    const [insetX, insetY] = [px(18), px(12)];
    const widest = size.width - px(210, 72);
    const widthOf = (text: string) => ruler.measureText(text).width;
    // Widths depend on the font, so it must be set before the first measurement. The ruler keeps
    // this font afterwards.
    ruler.font = font;
    // The px(130) leaves space for what the width below adds to the longest line. At 720p in
    // portrait that is 24 + 2 * 26 + 3 * 18 = 130, so a full line just fits. Larger insets or
    // radii need a larger reserve.
    const lines = wrapTextLines(cue.text, widest - px(130), widthOf);
    const width = Math.min(
      widest,
      Math.max(px(320), Math.max(...lines.map(widthOf)) + px(24)) + 2 * radius + 3 * insetX,
    );
    // The card is at least as high as the emblem, even with a single line of text.
    const height = Math.max(2 * radius, headHeight + lines.length * lineHeight) + 2 * insetY;
    const box = {
      x: Math.round((size.width - width) / 2),
      y: size.height - height - px(44, 92),
      width,
      height,
    };
    const [left, headY] = [2 * insetX + 2 * radius, insetY + 0.45 * headHeight];

    // The paint methods below read persona and graphic from this object, so both must be assigned
    // before they are called.
    this.persona = CASTER_PERSONAS[cue.speakerId];
    this.graphic = new OverlayGraphic(box);
    const border = cue.emotion === 'climax' ? '#faf0c5' : '#dfb658';
    // This clears the whole canvas and therefore has to come before everything else on the card.
    this.graphic.paintGround({ colours: GROUND, downwards: true, radius: px(10), border, scale });
    this.paintEmblem(insetX + radius, height / 2, radius);
    this.meter = { x: box.x + this.paintHead(left, headY) + px(12), baseY: box.y + headY + px(8) };
    const { brush } = this.graphic;
    // Set after the heading, whose writing leaves its own font and alignment on the brush.
    // strokeText below uses whatever is set.
    Object.assign(brush, {
      font,
      textAlign: 'left',
      lineJoin: 'round',
      lineWidth: 4 * scale,
      strokeStyle: 'rgba(0, 0, 0, 0.94)',
    });
    for (const [index, line] of lines.entries()) {
      const y = insetY + headHeight + lineHeight * (index + 0.52);
      // The outline goes first so that the fill covers its inner half and the letters keep their
      // full weight.
      brush.strokeText(line, left, y);
      this.graphic.write(line, [left, y], { font, colour: '#fff9eb', align: 'left' });
    }
  }

  copyTo(frame: Brush, timeSec: number): void {
    const { px } = this.size;
    const barWidth = px(3.5);
    this.graphic.copyTo(frame);
    frame.fillStyle = this.persona.accentColor;
    for (let bar = 0; bar < METER_BARS; bar++) {
      // Each bar has its own speed and phase, so they do not move in step. The height depends on
      // the time alone, so the same time gives the same picture.
      const swing = Math.abs(Math.sin(timeSec * (9.5 + 2.1 * bar) + 1.3 * bar));
      const height = px(16 * (0.28 + 0.72 * swing * LOUDNESS[this.cue.emotion]));
      // Bars grow upwards from baseY, with gaps as wide as a bar. At 720p five bars of 4 pixels
      // span 36.
      frame.fillRect(this.meter.x + 2 * bar * barWidth, this.meter.baseY - height, barWidth, height);
    }
  }

  private paintEmblem(x: number, y: number, radius: number): void {
    const { graphic, persona, size } = this;
    const { brush } = graphic;
    Object.assign(brush, {
      fillStyle: persona.bgTint,
      strokeStyle: persona.accentColor,
      lineWidth: 2.2 * size.scale,
    });
    brush.beginPath();
    brush.arc(x, y, radius, 0, 2 * Math.PI);
    brush.fill();
    brush.stroke();
    graphic.write(say(persona.emblem, translate(persona.nameZh)[0]!), [x, y + 1], {
      font: `900 ${size.px(19, 22)}px ${FACES.plainSerif}`,
      colour: '#fffbeb',
    });
  }

  /** Returns the position at which the heading ends. */
  private paintHead(left: number, y: number): number {
    const { graphic, persona, cue } = this;
    const { brush } = graphic;
    const { px } = this.size;
    const role = persona.gender === 'female' ? '女解说' : persona.id === 'xuanxiao' ? '男主解说' : '男分析';
    const name = `${translate(persona.nameZh)} · ${translate(role)}`;
    graphic.write(name, [left, y], {
      font: `900 ${px(14.5, 16)}px ${FACES.name}`,
      colour: persona.accentColor,
      align: 'left',
    });
    // Measures with the font that write has just set, so nothing may change the font in between.
    const tagX = left + brush.measureText(name).width + px(12);
    brush.fillStyle = cue.emotion === 'climax' ? 'rgba(225, 29, 72, 0.85)' : 'rgba(217, 119, 6, 0.45)';
    brush.beginPath();
    brush.roundRect(tagX, y - px(20) / 2, px(74), px(20), px(4));
    brush.fill();
    graphic.write(translate(CASTER_EMOTION_LABELS[cue.emotion]), [tagX + px(74) / 2, y + 0.5], {
      font: `800 ${px(11.5)}px ${FACES.tag}`,
      colour: '#fef3c7',
    });
    return tagX + px(74);
  }
}

/**
 * Fills each line with pieces until the next one would exceed the room. With characters 1 wide and
 * a room of 2, 你好，世界 becomes 你, 好， and 世界: the comma stays with its character even though that
 * leaves the first line short. A piece wider than the room is split into characters. Empty text
 * gives one empty line.
 */
export function wrapTextLines(text: string, room: number, widthOf: (text: string) => number): string[] {
  const pieces = (text.match(UNBREAKABLE) ?? []).flatMap((piece) =>
    widthOf(piece) > room ? [...piece] : piece,
  );
  const lines = [''];
  for (const piece of pieces) {
    if (widthOf(lines.at(-1) + piece) > room) lines.push(piece);
    else lines[lines.length - 1] += piece;
  }
  return lines;
}
