import { drawsInSoftware } from '#app/shell/picture-quality';

/*
 * Drawing tools for the graphics on top of a video. Each graphic is drawn once and then copied into every
 * frame.
 */

export type Brush = CanvasRenderingContext2D;

export const FACES = {
  serif: '"Noto Serif SC", "Microsoft YaHei", serif',
  plainSerif: '"Noto Serif SC", serif',
  subtitle: '"Noto Serif SC", "PingFang SC", "Microsoft YaHei", serif',
  name: '"Noto Serif SC", "Microsoft YaHei", sans-serif',
  tag: '"Microsoft YaHei", sans-serif',
  system: 'system-ui, sans-serif',
};

/** Space around each graphic for its border. */
const MARGIN = 4;

export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** A graphic with its position in the frame. Coordinates for drawing start at the corner of its box. */
export class OverlayGraphic {
  readonly brush: Brush;

  constructor(readonly box: Box) {
    const canvas = document.createElement('canvas');
    canvas.width = Math.ceil(box.width) + 2 * MARGIN;
    canvas.height = Math.ceil(box.height) + 2 * MARGIN;
    this.brush = canvas.getContext('2d', { willReadFrequently: drawsInSoftware() })!;
    this.brush.translate(MARGIN, MARGIN);
    this.brush.textBaseline = 'middle';
  }

  /** Clears the graphic and draws a rounded background with a colour gradient. */
  paintGround(ground: {
    colours: string[];
    downwards?: boolean;
    radius: number;
    border: string;
    scale: number;
  }): void {
    const { brush, box } = this;
    const [toX, toY] = ground.downwards ? [0, box.height] : [box.width, 0];
    brush.clearRect(-MARGIN, -MARGIN, brush.canvas.width, brush.canvas.height);
    brush.fillStyle = withColours(brush.createLinearGradient(0, 0, toX, toY), ground.colours);
    brush.strokeStyle = ground.border;
    brush.lineWidth = 2 * ground.scale;
    brush.beginPath();
    brush.roundRect(0, 0, box.width, box.height, ground.radius);
    brush.fill();
    brush.stroke();
  }

  write(text: string, [x, y]: [number, number], { font, colour, align = 'center', room }: TextStyle): void {
    Object.assign(this.brush, { font, fillStyle: colour, textAlign: align });
    this.brush.fillText(text, x, y, room);
  }

  copyTo(frame: Brush): void {
    frame.drawImage(this.brush.canvas, this.box.x - MARGIN, this.box.y - MARGIN);
  }
}

interface TextStyle {
  font: string;
  colour: string;
  align?: CanvasTextAlign;
  /** Maximum width. Longer texts are compressed. */
  room?: number;
}

export function withColours(gradient: CanvasGradient, colours: readonly string[]): CanvasGradient {
  for (const [index, colour] of colours.entries())
    gradient.addColorStop(index / (colours.length - 1), colour);
  return gradient;
}
