import type { HudPen, StampPainter, Stops } from '#client/touch-hud/draw/hud-pen';
import { TURN } from '#core/kernel/geometry';
import { lengthInCharacters } from '#shared/text/text-lengths';
import { translate } from '#shared/text/translate';

/* The faces and rims of the round buttons. All of them are drawn once and then copied as stamps. */

/** How far the stamp of a rim reaches beyond its button, in dp. */
export const RIM_MARGIN = 5;
/** How far the stamp of a glow reaches, as a multiple of the button's radius. */
export const GLOW_RADII = 1.6;

const GILT: Stops = [
  [0, '#FFF3CD'],
  [0.38, '#EFCF85'],
  [0.62, '#A87B32'],
  [1, '#E9C477'],
];
const STEEL: Stops = [
  [0, '#A9B8BC'],
  [0.5, '#4A5C63'],
  [1, '#73868C'],
];
const SHADOW: Stops = [
  [0, 'rgba(2, 8, 14, 0.55)'],
  [1, 'rgba(2, 8, 14, 0)'],
];
const GLASS: Stops = [
  [0, 'rgba(255, 255, 255, 0.2)'],
  [0.45, 'rgba(255, 255, 255, 0)'],
  [1, 'rgba(0, 0, 0, 0.22)'],
];

/** The rim of a button that can be used, and of one that cannot. */
export const paintGiltRim: StampPainter = (pen, reach) => paintRim(pen, reach - RIM_MARGIN, GILT);
export const paintSteelRim: StampPainter = (pen, reach) => paintRim(pen, reach - RIM_MARGIN, STEEL);

function paintRim(pen: HudPen, r: number, metal: Stops): void {
  const width = 1 + r / 20;
  pen.circle(0, 0, r + RIM_MARGIN / 2).stroke(pen.radial(r, r + RIM_MARGIN, SHADOW), RIM_MARGIN);
  pen.circle(0, 0, r).fill(pen.linear(0, -r, 0, r, GLASS));
  pen.circle(0, 0, r - width / 2).stroke('rgba(4, 10, 16, 0.85)', width + 1.4);
  pen.stroke(pen.linear(-0.4 * r, -r, 0.4 * r, r, metal), width);
}

export const paintLacquer: StampPainter = (pen, r) => pen.fillOrb(r, '#2F6F74', '#12363F', '#06141C');

/** The face of the large attack button: a dark disc engraved like a compass. */
export const paintAttackDisc: StampPainter = (pen, r) => {
  paintLacquer(pen, r);
  pen.circle(0, 0, 0.8 * r).stroke('rgba(230, 195, 119, 0.45)', 0.7);
  for (let notch = 0; notch < 32; notch++) {
    const angle = (notch * TURN) / 32;
    if (notch % 8 === 0) pen.pointer(angle, 0.93 * r, 0.74 * r, 0.07).fill('#E6C377');
    else
      pen
        .path()
        .toPolar(angle, 0.84 * r)
        .toPolar(angle, 0.88 * r)
        .stroke('rgba(230, 195, 119, 0.4)', 0.6);
  }
};

/** For pings and switches, which must not distract from the fight. */
export const paintSmallButton: StampPainter = (pen, r) => {
  pen
    .circle(0, 0, r - 0.6)
    .fill('rgba(8, 22, 29, 0.7)')
    .stroke('rgba(230, 195, 119, 0.5)', 0.9);
};

export const paintLevelUp: StampPainter = (pen, reach) => {
  const r = reach - 1;
  const arm = 0.46 * r;
  pen.fillOrb(r, '#FFF3CD', '#E9BC55', '#96651F').stroke('#FFF6D6', 1);
  pen
    .from(-arm, 0)
    .to(arm, 0)
    .andFrom(0, -arm)
    .to(0, arm)
    .stroke('#3A2406', 0.22 * r);
};

/** Light of a colour ("red, green, blue") around a button. */
export function glowOf(color: string): StampPainter {
  return (pen, reach) => {
    const light: Stops = [
      [0, `rgba(${color}, 0.9)`],
      [0.35, `rgba(${color}, 0.34)`],
      [1, `rgba(${color}, 0)`],
    ];
    pen.circle(0, 0, reach).fill(pen.radial((0.94 * reach) / GLOW_RADII, reach, light));
  };
}

export const paintGoldGlow = glowOf('255, 204, 92');

/** Flames around an ultimate that is ready. */
export const paintFlames: StampPainter = (pen, reach) => {
  const r = reach / GLOW_RADII;
  const fire = pen.radial(r, reach, [
    [0, '#FFF8DC'],
    [0.45, 'rgba(255, 186, 56, 0.95)'],
    [1, 'rgba(255, 110, 30, 0)'],
  ]);
  for (let tongue = 0; tongue < 12; tongue++) {
    const tip = tongue % 2 ? 1.34 * r : reach;
    pen.turn(TURN / 12).from(0.95 * r, 0.24 * r);
    pen.context.quadraticCurveTo?.(1.26 * r, 0.16 * r, 0.96 * tip, -0.26 * r);
    pen.context.quadraticCurveTo?.(1.14 * r, -0.08 * r, 0.95 * r, -0.22 * r);
    pen.fill(fire);
  }
};

/** A word on a small plate at the bottom of a button. */
export function drawCaption(pen: HudPen, caption: string, y: number): void {
  const text = translate(caption);
  const length = lengthInCharacters(text);
  // Longer words are written smaller, so that they don't reach the next button.
  const size = 8 * Math.min(1, 3 / length);
  const half = (length * size) / 2 + 4;
  const paint = (stamp: HudPen) => {
    stamp.traceChamferRect(-half, -5, 2 * half, 10, 3.5).fill('rgba(6, 16, 22, 0.88)');
    stamp.stroke('rgba(230, 195, 119, 0.55)', 0.6).font(7, size).text(text, 0, 0.4, '#FBEEC2');
  };
  pen.stamp(0, y, half + 1, paint, text);
}
