/*
 * Paints the graphics that stay the same throughout a video, so that they can be drawn once and
 * then copied onto its frames. One function covers the whole picture with shading, corner brackets
 * and a caption, and the other makes a banner that is placed by the scoreboard's box. Sizes go
 * through the film's `px` and `scale`.
 */
import { type Box, FACES, OverlayGraphic, withColours } from '#app/replays/export/overlay-graphic';
import type { FilmSize } from '#app/replays/export/recording-format';
import { say } from '#ui/language/i18n';

const SHADE = (alpha: number) => `rgba(18, 64, 74, ${alpha})`;

/**
 * The static part of the graphics: dark edges at the top and bottom, brackets in the corners and the name of
 * the broadcast.
 */
export function buildExportFrameArt({ width, height, scale, px }: FilmSize): OverlayGraphic {
  const art = new OverlayGraphic({ x: 0, y: 0, width, height });
  const { brush } = art;
  // Both shades fade inwards from their edge. The lower one has a negative height, which
  // `fillRect` draws upwards: at a height of 720, it reaches from 720 up to 518.4.
  for (const [edge, end, alpha] of [
    [0, 0.21 * height, 0.7],
    [height, 0.72 * height, 0.78],
  ] as const) {
    brush.fillStyle = withColours(brush.createLinearGradient(0, edge, 0, end), [SHADE(alpha), SHADE(0)]);
    brush.fillRect(0, edge, width, end - edge);
  }
  const [inset, arm] = [px(14), px(28)];
  for (const x of [inset, width - inset]) {
    for (const y of [inset, height - inset]) {
      // The arms point towards the middle: the sign depends on which of the two insets the corner
      // uses. All four brackets form one path, stroked once below.
      brush.moveTo(x + (x === inset ? arm : -arm), y);
      brush.lineTo(x, y);
      brush.lineTo(x, y + (y === inset ? arm : -arm));
    }
  }
  brush.strokeStyle = 'rgba(247, 220, 132, 0.55)';
  brush.lineWidth = 1.5 * scale;
  brush.stroke();
  brush.textBaseline = 'bottom';
  art.write(
    say('穹沙冲突 · 总决赛三人解说席', 'Vantor Rift · The grand final desk'),
    [width - px(24), height - px(18)],
    {
      font: `700 ${px(14, 16)}px ${FACES.serif}`,
      colour: 'rgba(244, 210, 122, 0.78)',
      align: 'right',
    },
  );
  return art;
}

export function buildTitleBanner(title: string, size: FilmSize, scoreboard: Box): OverlayGraphic {
  const { px, scale } = size;
  const [width, height] = [px(400, 460), px(42, 52)];
  const y = scoreboard.y + scoreboard.height + px(16, 28);
  const banner = new OverlayGraphic({ x: Math.round((size.width - width) / 2), y, width, height });
  const colours = ['rgba(30, 114, 112, 0.94)', 'rgba(196, 146, 46, 0.95)', 'rgba(156, 46, 42, 0.94)'];
  banner.paintGround({ colours, radius: px(8), border: '#faf0c5', scale });
  banner.write(`✦ ${title} ✦`, [width / 2, height / 2], {
    font: `900 ${px(21, 25)}px ${FACES.serif}`,
    colour: '#fffbeb',
    room: width - px(16),
  });
  return banner;
}
