import type { Brush, Paint, Stuff } from '../modelling/atlas';
import { mix, rect } from '../modelling/fabrics';

/** A face, measured in millimetres from the centre of the head, with y downwards. */
export interface Face {
  skin: string;
  iris: string;
  brows: string;
  /** How far the eyes open: 8 is narrow, 15 wide. */
  open: number;
  /** How much higher the outer corners of the eyes are. */
  slant: number;
  /** How much lower the inner ends of the brows are: above 5 looks stern, below 0 gentle. */
  frown: number;
  browWidth: number;
  /** How far the corners of the mouth are raised. */
  smile: number;
  /** Lipstick, which also adds lashes and eye shadow. */
  rouge?: string;
  lids?: string;
  /** 0 is a pointed chin, 1 a square jaw. */
  jaw: number;
  /** SVG drawn below the features: scars, paint, wrinkles. */
  marks?: string;
}

export const FACE_VIEW = { halfWidth: 100, halfHeight: 128 };

/** Bright light bleaches skin, so it is painted in a warmer tone. */
export function complexion({ skin }: Face): Stuff {
  return { color: mix(skin, '#d9825a', 0.16), roughness: 0.85, metalness: 0, ambience: 0.68 };
}

export function facePaint(face: Face): Paint {
  const { halfWidth: x, halfHeight: y } = FACE_VIEW;
  const draw = ({ ink, shade }: Brush) => {
    const half = cheek(face) + enlarged(eye(face) + brow(face));
    const features = `${DEFINITIONS}${face.marks ?? ''}${half}<g transform="scale(-1 1)">${half}</g>${gleams()}${nose(face)}<g transform="translate(0 -2)">${mouth(face)}</g>`;
    return rect(-x, -y, 2 * x, 2 * y, ink(complexion(face))) + shade(features);
  };
  return { size: 512, view: `${-x} ${-y} ${2 * x} ${2 * y}`, draw };
}

const DEFINITIONS = [1.2, 4, 9]
  .map(
    (blur, k) =>
      `<filter id="soft${k}" x="-2" y="-2" width="5" height="5"><feGaussianBlur stdDeviation="${blur}"/></filter>`,
  )
  .join('');
const LINE = '#1e1016';
const PUPIL = { x: 38, y: 6.5 };

const shadowOf = ({ skin }: Face) => mix(skin, '#7a2f2c', 0.5);

/** Eyes are larger than in reality, so that players can see where a hero looks. */
const EYE_SIZE = 1.17;
const EYE_DROP = 3;

function enlarged(svg: string): string {
  return `<g transform="translate(${PUPIL.x + 1} ${EYE_DROP}) scale(${EYE_SIZE}) translate(${-PUPIL.x} 0)">${svg}</g>`;
}

function cheek(face: Face): string {
  const blush = `<ellipse cx="50" cy="40" rx="19" ry="10" fill="#f0605c" opacity="${face.rouge ? 0.42 : 0.2}" filter="url(#soft2)"/>`;
  const socket = `<ellipse cx="37" cy="-2" rx="25" ry="12" fill="${face.lids ?? shadowOf(face)}" opacity="${face.lids ? 0.6 : 0.42}" filter="url(#soft1)"/>`;
  const hollow = `<path d="M88 30Q70 60 46 104L90 110z" fill="${shadowOf(face)}" opacity="${0.12 + 0.25 * face.jaw}" filter="url(#soft2)"/>`;
  const hairline = `<ellipse cx="20" cy="-78" rx="80" ry="22" fill="${shadowOf(face)}" opacity=".5" filter="url(#soft2)"/>`;
  return blush + socket + hollow + hairline;
}

function eye(face: Face): string {
  const { open, slant, iris, rouge } = face;
  const corner = 9 - slant;
  const top = 9 - 1.25 * open;
  const upper = `M18 12C23 ${top + 1} 46 ${top - 0.7 * slant} 60 ${corner}`;
  const white = `${upper}C53 ${12 + 0.55 * open} 30 ${13 + 0.55 * open} 18 12z`;
  const lash = rouge ? 6.2 : 4.6;
  const radius = 7.5 + 0.27 * open;
  return `<clipPath id="eye"><path d="${white}"/></clipPath>
    <linearGradient id="iris" x2="0" y2="1"><stop offset=".2" stop-color="${mix(iris, LINE, 0.7)}"/><stop offset=".6" stop-color="${iris}"/><stop offset="1" stop-color="${mix(iris, '#fff', 0.55)}"/></linearGradient>
    <path d="${white}" fill="#fbf6f2"/>
    <g clip-path="url(#eye)">
      <ellipse cx="${PUPIL.x}" cy="${PUPIL.y}" rx="${0.92 * radius}" ry="${radius}" fill="url(#iris)" stroke="${mix(iris, LINE, 0.75)}" stroke-width="1.3"/>
      <ellipse cx="${PUPIL.x}" cy="${PUPIL.y}" rx="${0.36 * radius}" ry="${0.44 * radius}" fill="${LINE}"/>
      <path d="${upper}" fill="none" stroke="#40284a" stroke-width="7" opacity=".32"/>
    </g>
    <path d="${upper}L${rouge ? 68 : 64} ${corner - (rouge ? 6 : 1.5)}L59 ${corner - lash}C46 ${top - 0.7 * slant - lash} 22 ${top - 0.6 * lash} 16.5 13z" fill="${LINE}"/>
    <path d="M60 ${corner}C55 ${11 + 0.45 * open} 44 ${12.5 + 0.45 * open} 33 ${12.3 + 0.41 * open}" fill="none" stroke="${mix(shadowOf(face), LINE, 0.6)}" stroke-width="1.2" stroke-linecap="round"/>
    <path d="M21 ${top + 3}Q36 ${top - 6} 56 ${top - 0.6 * slant}" fill="none" stroke="${shadowOf(face)}" stroke-width="1"/>`;
}

/** The highlight is on the same side of both eyes. */
function gleams(): string {
  return [-PUPIL.x, PUPIL.x]
    .map((x) => `<circle cx="${1.03 * x + 4.2}" cy="${PUPIL.y + EYE_DROP - 1}" r="2.6" fill="#fff"/>`)
    .join('');
}

function brow({ brows, frown, browWidth, open }: Face): string {
  const y = -8 - 0.95 * open;
  const [inner, outer] = [y + 0.6 * frown, y - 0.55 * frown];
  return `<path d="M13 ${inner + 1}L15 ${inner - browWidth}Q38 ${y - 3 - browWidth} 53 ${outer - 0.8 * browWidth - 1}L69 ${outer + 2}Q50 ${outer - 1.5} 36 ${y - 1}z" fill="${brows}"/>`;
}

function nose(face: Face): string {
  const shadow = shadowOf(face);
  return `<path d="M-9 2Q-5 26-9 48L-3 46Q-2 22-9 2M9 2Q5 26 9 48L4 46Q4 22 9 2" fill="${shadow}" opacity=".3" filter="url(#soft0)"/>
    <path d="M-9 52Q0 56 9 52Q0 62-9 52" fill="${shadow}" opacity=".8" filter="url(#soft0)"/>
    <path d="M-7 53l3.4 1.4M7 53l-3.4 1.4" stroke="${mix(shadow, LINE, 0.5)}" stroke-width="1.5" stroke-linecap="round"/>`;
}

function mouth(face: Face): string {
  const { rouge, smile, jaw } = face;
  const x = 14.5 + 6 * jaw;
  const y = 78 - smile;
  const lips = `M${-x} ${y}Q-7 74-3 73.4L0 74.6L3 73.4Q7 74 ${x} ${y - 0.3 * smile}Q8 86 0 86Q-8 86 ${-x} ${y}`;
  return `<path d="${lips}" fill="${rouge ?? mix(face.skin, '#b4484a', 0.5)}" opacity="${rouge ? 0.95 : 0.5}"/>
    <path d="M${-x} ${y}Q-6 79.4 0 79Q6 79.4 ${x + 0.4 * smile} ${y - 0.4 * smile}" fill="none" stroke="${mix(rouge ?? shadowOf(face), LINE, 0.62)}" stroke-width="1.6" stroke-linecap="round"/>
    <ellipse cx="2" cy="82" rx="4" ry="1" fill="#fff" opacity="${rouge ? 0.45 : 0.15}"/>
    <ellipse cy="91" rx="8" ry="2" fill="${shadowOf(face)}" opacity=".45" filter="url(#soft0)"/>`;
}
