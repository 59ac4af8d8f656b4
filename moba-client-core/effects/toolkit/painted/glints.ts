/*
 * Paints glowing sprites, mostly stars whose thin points cross in the middle. The star functions
 * pass their colours to `drawGlintStar`, which lays ever narrower and brighter crosses over a
 * glow; one of them puts a wider glow beneath. The upright flash is made of two discs on a
 * squeezed canvas instead.
 */
import {
  between,
  disc,
  halo,
  MIDDLE,
  type Pen,
  paint,
  radial,
  turned,
} from '#client/effects/toolkit/painted/brush';

interface Glint {
  arm: string;
  innerArm: string;
  /** Adds four diagonal points to the star. */
  innerDiagonal?: string;
  haloMid: string;
  /**
   * Should be the colour of `haloMid` with an alpha of 0, so that the glow ends without a change
   * of hue.
   */
  haloFade: string;
}

export function drawCleanseStar(pen: Pen): void {
  drawGlintStar(pen, {
    arm: '#0284C7',
    innerArm: '#38BDF8',
    innerDiagonal: '#FEF9C3',
    haloMid: 'rgba(56, 189, 248, 0.30)',
    haloFade: 'rgba(56, 189, 248, 0)',
  });
}

export function drawFlashGlint(pen: Pen): void {
  drawGlintStar(pen, {
    arm: '#F59E0B',
    innerArm: '#FFE040',
    haloMid: 'rgba(255, 160, 0, 0.38)',
    haloFade: 'rgba(255, 160, 0, 0)',
  });
}

export function drawAngelMote(pen: Pen): void {
  const haloFade = 'rgba(255, 170, 20, 0)';
  halo(pen, between(6, 108), {
    0: '#FFFFFF',
    0.26: 'rgba(255, 244, 184, 0.96)',
    0.54: 'rgba(255, 170, 20, 0.62)',
    1: haloFade,
  });
  drawGlintStar(pen, { arm: '#EA580C', innerArm: '#FACC15', haloMid: 'rgba(255, 170, 20, 0.36)', haloFade });
}

export function drawVerticalFlash(pen: Pen): void {
  const squeeze = 0.34;
  // Squeezes x around the middle: 0.34 * 128 + 84.48 is 128 again, and the radius 116 becomes
  // about 39 across. This replaces the pen's transformation and stays set afterwards.
  pen.setTransform(squeeze, 0, 0, 1, MIDDLE * (1 - squeeze), 0);
  const glow = {
    0: '#FFFFFF',
    0.28: 'rgba(255, 224, 64, 0.94)',
    0.62: 'rgba(255, 158, 0, 0.42)',
    1: 'rgba(255, 158, 0, 0)',
  };
  const core = { 0: '#FFFFFF', 0.55: 'rgba(255, 251, 235, 0.90)', 1: 'rgba(253, 224, 71, 0)' };
  paint(pen, disc(116), { fill: radial(pen, between(4, 114), glow) });
  paint(pen, disc(88), { fill: radial(pen, between(2, 88), core) });
}

function drawGlintStar(pen: Pen, { arm, innerArm, innerDiagonal, haloMid, haloFade }: Glint): void {
  // A spike has two points, so two of them at right angles make four.
  const cross = (turn: number, length: number, width: number, fill: string) => {
    for (const angle of [turn, turn - Math.PI / 2])
      turned(pen, angle, () => paint(pen, spike(length, width), { fill }));
  };
  halo(pen, between(4, 104), { 0: '#FFFFFF', 0.24: innerArm, 0.56: haloMid, 1: haloFade });
  // The order matters: each cross is shorter and narrower than the last one in its direction,
  // which leaves a coloured edge.
  cross(0, 118, 15, arm);
  if (innerDiagonal) cross(Math.PI / 4, 84, 10, arm);
  cross(0, 112, 9.5, innerArm);
  if (innerDiagonal) cross(Math.PI / 4, 76, 6.5, innerDiagonal);
  cross(0, 96, 5.5, '#FFFFFF');
  const heart = { 0: '#FFFFFF', 0.55: 'rgba(255, 255, 255, 0.88)', 1: 'rgba(255, 255, 255, 0)' };
  paint(pen, disc(30), { fill: radial(pen, between(2, 30), heart) });
}

/**
 * `width` is half the thickness at the origin. Control points at 0.35 of it pull the sides inward,
 * so the points become needle-thin.
 */
function spike(length: number, width: number): string {
  const waist = 0.35 * width;
  return `M0 ${-length} Q${waist} ${-waist} ${width} 0 Q${waist} ${waist} 0 ${length}
    Q${-waist} ${waist} ${-width} 0 Q${-waist} ${-waist} 0 ${-length}Z`;
}
