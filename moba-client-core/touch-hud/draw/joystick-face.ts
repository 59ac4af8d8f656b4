/*
 * Draws the joystick as two cached stamps, a base and a knob, with a live marker for the steering
 * direction between them. Two looks, held and idle, are built once when the module loads, and each
 * frame picks one by whether the stick is active. Sizes are in dp and follow the scale of the
 * layout profile, while positions come from the HUD in layout pixels.
 */
import type { HudFrame } from '#client/touch-hud/draw/hud-frame';
import type { HudPen, StampPainter } from '#client/touch-hud/draw/hud-pen';
import { JOYSTICK_TRAVEL_DP } from '#client/touch-hud/input/joystick';
import { TURN } from '#core/kernel/geometry';

const BASE_DP = 52;
const KNOB_DP = 21.5;
/** Space for the rim on a stamp, in dp. */
const MARGIN = 3;
const STEERING = 0.05;
const CYAN = '#5DF2F5';

const HELD = lookOf({
  alpha: 0.98,
  ground: 0.52,
  rim: CYAN,
  ring: 'rgba(93, 242, 245, 0.3)',
  chevrons: '#FFF6D6',
  knobRim: CYAN,
  star: '#FFF9DE',
});
const IDLE = lookOf({
  alpha: 0.84,
  ground: 0.44,
  rim: 'rgba(240, 207, 116, 0.90)',
  ring: 'rgba(240, 207, 116, 0.26)',
  chevrons: 'rgba(240, 207, 116, 0.72)',
  knobRim: '#DFB658',
  star: 'rgba(240, 207, 116, 0.85)',
});

/** At the end of the thumb's travel the knob lies on the rim. */
export function drawJoystick({ pen, hud }: HudFrame): void {
  const { active, originX, originY, knobX, knobY, magnitude } = hud.joystick;
  const { scale, opacity } = hud.layoutProfile.widgets.joystick;
  const look = active ? HELD : IDLE;
  const base = BASE_DP * scale;
  const knob = KNOB_DP * scale;
  const angle = Math.atan2(knobY - originY, knobX - originX);
  const pull = pen.inDp(Math.hypot(knobX - originX, knobY - originY));
  // Maps the thumb's travel to the radius of the base: at scale 1, half the travel gives 0.5 * 52
  // = 26 dp, and a pull beyond the full travel stays at 52.
  const offset = Math.min(1, pull / (JOYSTICK_TRAVEL_DP * scale)) * base;

  pen.at(originX, originY, look.alpha * opacity).stamp(0, 0, base + MARGIN, look.base);
  if (magnitude > STEERING) {
    pen.arc(base, angle - 0.58, angle + 0.58).stroke('rgba(93, 242, 245, 0.34)', 5.5);
    pen.arc(base, angle - 0.54, angle + 0.54).stroke(CYAN, 2.4);
    pen
      .pointer(angle, base + 1.2, base + 7.5, 0.14)
      .fill('rgba(247, 214, 114, 0.8)')
      .stroke('#FFF8DC', 1);
  } else if (active) pen.circle(0, 0, knob + 5).stroke('rgba(93, 242, 245, 0.5)', 1.4);
  pen.stamp(Math.cos(angle) * offset, Math.sin(angle) * offset, knob + MARGIN, look.knob);
}

interface Colors {
  alpha: number;
  ground: number;
  rim: string;
  ring: string;
  chevrons: string;
  knobRim: string;
  star: string;
}

/**
 * The pen caches stamps under the painter function itself, so these closures must be made once per
 * look. New ones in every frame would cut and keep new stamps each time.
 */
function lookOf(colors: Colors): { alpha: number; base: StampPainter; knob: StampPainter } {
  return {
    alpha: colors.alpha,
    base: (pen, reach) => paintBase(pen, reach - MARGIN, colors),
    knob: (pen, reach) => paintKnob(pen, reach - MARGIN, colors),
  };
}

function paintBase(pen: HudPen, r: number, { ground, rim, ring, chevrons }: Colors): void {
  // The dark stroke reaches 3.8 / 2 = 1.9 dp beyond the radius, which has to fit into MARGIN or
  // the stamp would cut it off.
  pen.circle(0, 0, r).fill(`rgba(8, 34, 42, ${ground})`).stroke('rgba(4, 10, 20, 0.6)', 3.8).stroke(rim, 2);
  pen.circle(0, 0, 0.72 * r).stroke(ring, 0.95);
  const arms = 0.86 * r - 1.8;
  for (let angle = 0; angle < TURN; angle += TURN / 4) {
    pen
      .path()
      .toPolar(angle - 0.085, arms)
      .toPolar(angle, 0.86 * r + 2.8)
      .toPolar(angle + 0.085, arms);
    pen.stroke(chevrons, 1.3);
  }
}

function paintKnob(pen: HudPen, r: number, { knobRim, ring, star }: Colors): void {
  const teal = pen.radial(0.1 * r, r, [
    [0, '#3A9C9A'],
    [0.6, '#17555C'],
    [1, '#0A2630'],
  ]);
  pen.circle(0, 0, r).fill(teal).stroke(knobRim, 1.65);
  pen
    .circle(0, 0, r - 3)
    .stroke(ring, 0.9)
    .path();
  // Even points lie at 6.2 dp and odd ones at 0.28 * 6.2 = 1.736 dp, which makes a star with four
  // tips. Its size doesn't follow the knob's radius.
  for (let point = 0; point < 8; point++) pen.toPolar((point * TURN) / 8, point % 2 ? 0.28 * 6.2 : 6.2);
  pen.fill(star);
}
