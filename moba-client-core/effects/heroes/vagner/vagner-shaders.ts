/*
 * Holds the GLSL for the pieces of Vagner's effects and turns it into a material factory. A piece
 * pairs vertex code with fragment code, and both build on the shared HEADER and on helpers from
 * the cast material module. The pictures move through the cast's `time` uniform, which most pieces
 * read as seconds; `warning` reads it as progress from 0 to 1. Several timings here match those in
 * the cast builders, so change them together.
 */
import { type CastShader, castMaterials, VERTEX_MODES } from '#client/effects/heroes/cast-material';

/** Radii of the rims on a quad from -1 to 1. */
export const VAGNER_DISK_RIM = 0.903;
/**
 * Cast builders divide a radius by this, and the heat shader draws its rim at the same value, so
 * the two can't drift apart. It must stay below 0.98, where that shader discards. Both rims are
 * pasted into GLSL as text and need a decimal point: a plain 1 would be an integer there, which
 * GLSL ES doesn't convert to a float.
 */
export const VAGNER_HEAT_RIM = 0.942;

/**
 * Taken from the keys of the table, so a new entry there is a valid piece at once. This works
 * because the table uses `satisfies`; a Record annotation would widen the keys to any string.
 */
export type VagnerPiece = keyof typeof VAGNER_SHADER_PIECES;

/**
 * Colours and functions shared by the pieces. The period of `field` lets noise close around a
 * circle: the orb uses 12 cells for a full turn with period 12, so the neighbour of cell 11 is
 * cell 0 and no seam shows. The bolt and the arc pass 64, as their noise runs along a strip and
 * has no ends to join. `fire` maps heat to colour, from cinnabar below 0.1 through blaze and gold
 * to pearl at 1.15, so a heat of 0.8 is pure gold.
 */
const HEADER = /* glsl */ `
const vec3 FROST = vec3(0.71, 0.99, 0.97);
const vec3 PEARL = vec3(1.0, 0.995, 0.96);
const vec3 IRIS = vec3(0.59, 0.5, 0.9);
const vec3 INDIGO = vec3(0.21, 0.19, 0.44);
const vec3 CINNABAR = vec3(0.8, 0.19, 0.105);
const vec3 BLAZE = vec3(1.0, 0.4, 0.105);
const vec3 GOLD = vec3(1.0, 0.82, 0.32);
const float RIM = ${VAGNER_DISK_RIM};
// Noise that repeats after this many cells along x.
float field(vec2 p, float period) {
  vec2 cell = floor(p);
  vec2 s = smoothstep(0.0, 1.0, fract(p));
  vec2 x = mod(cell.x + vec2(0.0, 1.0), period);
  float below = mix(hash(vec2(x.x, cell.y)), hash(vec2(x.y, cell.y)), s.x);
  return mix(below, mix(hash(vec2(x.x, cell.y + 1.0)), hash(vec2(x.y, cell.y + 1.0)), s.x), s.y);
}
vec3 fire(float heat) {
  return mix(mix(mix(CINNABAR, BLAZE, rise(0.1, 0.4, heat)), GOLD, rise(0.45, 0.75, heat)), PEARL, rise(0.85, 1.15, heat));
}`;

/**
 * Vertex code shared by several pieces. `bolt` and `flame` write their own instead, and must
 * assign `seen`, the position in view space.
 */
const { plain, ground, billboard } = VERTEX_MODES;

/**
 * `heat`, `warning` and `vortex` change colour with `enemy`; the other pieces look the same for
 * both sides. The ripple factor 69.115 in `flame` is 11 full turns, so the wave meets itself at
 * the seam of the cylinder, and its strength grows with `uv.y` to keep the foot still. The bolt's
 * head starts at 0.19 of the way and arrives after 0.145 s. The tail of `smash` leaves the far end
 * at 0.06 + 1.2 * 0.22, about 0.32 s, which is when the fire ring hides that mesh.
 */
const VAGNER_SHADER_PIECES = {
  orb: {
    vertex: billboard,
    fragment: /* glsl */ `
  float spun = angle + 2.0 * time;
  float crackle = field(vec2(12.0 * spun / TURN, 14.0 * time), 12.0) - 0.5;
  float ring = r - 0.52 - 0.045 * sin(5.0 * spun) - 0.12 * crackle;
  lay(picture, IRIS, 0.35 * fall(0.4, 1.0, r));
  lay(picture, mix(IRIS, INDIGO, rise(0.1, 0.5, r)), fall(0.42, 0.65, r));
  lay(picture, IRIS, 0.7 * bell(ring, 0.12));
  lay(picture, FROST, band(ring, 0.022) + 0.7 * band(r - 0.38 + 0.2 * crackle * sin(3.0 * spun), 0.008));
  lay(picture, PEARL, bell(r, 0.17) + bell(at.x * at.y, 0.008) * fall(0.1, 0.75, r));
  paint(picture);`,
  },
  arc: {
    vertex: plain,
    fragment: /* glsl */ `
  float wander = 0.25 * sin(17.0 * vUv.x - 31.0 * time) + 0.7 * (field(vec2(13.0 * vUv.x, 22.0 * time), 64.0) - 0.5);
  float wick = band(at.y - wander, 0.1);
  paint(mix(IRIS, FROST, wick), (wick + 0.75 * bell(at.y - wander, 0.55)) * fall(0.75, 1.0, vUv.x) * fall(0.8, 1.0, abs(at.y)));`,
  },
  bolt: {
    vertex: 'seen = ribbonAt(vec3(0.0, 0.0, uv.x), 0.56 * position.y);',
    fragment: /* glsl */ `
  float behind = mix(0.19, 1.0, unit(time / 0.145)) - vUv.x;
  float flicker = field(vec2(14.0 * vUv.x - 38.0 * time, 3.0 * at.y), 64.0);
  float width = sqrt(unit(behind / 0.09)) * unit(1.0 - behind / 1.5) * mix(1.0, 0.25 + 0.6 * flicker, rise(0.08, 0.3, behind));
  float body = unit(1.0 - abs(at.y + 0.5 * behind * (flicker - 0.5)) / max(0.001, 0.9 * width));
  paint(fire(body * (1.2 - 0.7 * behind)), rise(0.0, 0.22, body) * rise(0.0, 0.02, behind) * rise(0.0, 0.06, vUv.x));`,
  },
  smash: {
    vertex: plain,
    fragment: /* glsl */ `
  float teeth = vUv.y - 0.65 * abs(2.0 * fract(7.0 * vUv.x - vUv.y) - 1.0) * (1.0 - 0.5 * vUv.x);
  float shown = fall(0.0, 0.15, vUv.x - 0.2 - 11.0 * time) * rise(-0.2, 0.0, vUv.x - (time - 0.06) / 0.22);
  paint(fire(0.8 * vUv.y * vUv.y), rise(0.0, 0.14, teeth) * fall(0.92, 1.0, vUv.y) * rise(0.0, 0.1, vUv.x) * shown);`,
  },
  flame: {
    vertex: /* glsl */ `
  float ripple = 1.0 + 0.049 * uv.y * sin(69.115 * uv.x + 4.0 * time);
  seen = modelViewMatrix * vec4(position * vec3(ripple, 1.0, ripple), 1.0);`,
    fragment: /* glsl */ `
  float around = 32.0 * vUv.x + 0.45 * vUv.y * sin(5.0 * vUv.y - 4.0 * time + 5.0 * TURN * vUv.x);
  float climb = field(vec2(around, 2.2 * vUv.y - 3.1 * time), 32.0);
  float tongue = 1.0 - abs(2.0 * fract(around) - 1.0);
  float heat = 0.16 + 0.42 * tongue + 0.55 * climb - 0.95 * vUv.y;
  float brushed = mix(heat, floor(5.0 * heat + 0.5) / 5.0, 0.7);
  paint(fire(0.95 * brushed), 0.92 * rise(0.0, 0.07, heat) * rise(0.0, 0.08, vUv.y) * fall(0.7, 1.0, vUv.y));`,
  },
  heat: {
    vertex: ground,
    fragment: /* glsl */ `
  if (r < 0.66 || r > 0.98) discard;
  float embers = field(vec2(48.0 * angle / TURN, 14.0 * r - 2.4 * time), 48.0);
  float hot = bell(r - 0.815 - 0.05 * (embers - 0.5), 0.06);
  lay(picture, CINNABAR, 0.42 * band(r - 0.8185, 0.1235));
  lay(picture, fire(0.85 * hot * (0.4 + 0.6 * embers)), 0.9 * hot);
  lay(picture, mix(FROST, BLAZE, enemy), band(r - ${VAGNER_HEAT_RIM}, 0.007) + 0.8 * band(r - 0.695, 0.004));
  paint(picture);`,
  },
  warning: {
    vertex: ground,
    fragment: /* glsl */ `
  if (r > 0.95) discard;
  vec3 ink = mix(INDIGO, 0.45 * CINNABAR, enemy);
  vec3 tint = mix(IRIS, CINNABAR, enemy);
  vec3 light = mix(FROST, GOLD, enemy);
  float share = fract(angle / TURN);
  vec2 gem = abs(vec2(r - 0.856, 0.856 * TURN * (fract(share - time + 0.5) - 0.5)));
  vec2 quarter = polar(r, fold(angle, 4.0));
  float chevron = quarter.x - mix(0.62, 0.2, time) - 0.8 * quarter.y;
  float arms = fall(0.075, 0.09, quarter.y);
  lay(picture, tint, mix(0.11, 0.2, time) * fall(RIM - 0.005, RIM, r));
  lay(picture, ink, 0.6 * (band(r - RIM, 0.015) + band(r - 0.856, 0.014) + band(chevron, 0.024) * arms));
  lay(picture, tint, band(r - RIM, 0.008) + 0.6 * bell(r - mix(0.817, 0.065, time), 0.025));
  lay(picture, light, band(r - RIM, 0.002) + band(r - 0.856, 0.008) * step(share, time) + band(chevron, 0.011) * arms);
  lay(picture, PEARL, fall(0.03, 0.04, gem.x + gem.y));
  paint(picture);`,
  },
  vortex: {
    vertex: ground,
    fragment: /* glsl */ `
  if (r > 0.98) discard;
  vec3 rim = mix(IRIS, BLAZE, enemy);
  float plume = crest(5.0 * (angle + 3.0 * time) + 15.0 * r, 2.5) * fall(0.55, 0.8, r);
  vec2 glyph = polar(r, fold(angle + 0.3 * time, 8.0)) - vec2(0.818, 0.0);
  float rune = band(abs(glyph.x) + glyph.y - 0.045, 0.004) + band(glyph.y, 0.003) * step(abs(glyph.x), 0.06);
  float dashes = band(r - 0.818, 0.004) * step(0.075, glyph.y) * step(0.0, sin(48.0 * (angle + 0.3 * time)));
  float tickEnd = fold(angle, 8.0) < 0.03 ? 0.975 : 0.94;
  float ticks = band(r * fold(angle, 64.0), 0.003) * step(0.917, r) * step(r, tickEnd);
  lay(picture, INDIGO, (0.2 + 0.35 * fall(0.1, 0.8, r)) * fall(RIM - 0.005, RIM, r));
  lay(picture, mix(IRIS, FROST, plume * plume * (1.0 - r)), 0.8 * plume);
  lay(picture, FROST, rune + 0.8 * dashes);
  lay(picture, rim, band(r - RIM, 0.007) + ticks);
  lay(picture, PEARL, bell(r, 0.1));
  paint(picture);`,
  },
  rift: {
    vertex: plain,
    fragment: /* glsl */ `
  float bands = crest(3.0 * TURN * vUv.x + 13.0 * vUv.y - 11.0 * time, 4.0);
  float lanes = crest(9.0 * TURN * vUv.x + 3.0 * time, 7.0);
  float foot = bell(vUv.y, 0.12);
  vec3 color = mix(mix(IRIS, GOLD, 0.6 * bands), PEARL, unit(lanes * bands + 0.7 * foot));
  paint(color, (0.22 + 0.45 * bands + 0.4 * lanes + 0.5 * foot) * fall(0.3, 1.0, vUv.y));`,
  },
  portal: {
    vertex: ground,
    fragment: /* glsl */ `
  float swirl = crest(3.0 * (angle - 4.0 * time) + 14.0 * r, 2.0);
  float sheen = crest(2.0 * (angle - 4.0 * time), 3.0);
  lay(picture, mix(0.55 * INDIGO, IRIS, rise(0.1, 0.75, r) * (0.45 + 0.55 * swirl)), 0.94 * fall(0.68, 0.9, r));
  lay(picture, mix(GOLD, PEARL, sheen), bell(r - 0.69, 0.03) * (0.45 + 0.55 * sheen));
  paint(picture);`,
  },
  pull: {
    vertex: plain,
    fragment: /* glsl */ `
  float mark = bell(fract(vUv.x - 3.1 * time) - 0.5, 0.1);
  float ends = rise(0.0, 0.23, vUv.x) * fall(0.76, 1.0, vUv.x);
  paint(mix(BLAZE, PEARL, unit(0.6 * bell(at.y, 0.2) + mark)), bell(at.y, 0.6) * (0.85 + mark) * ends);`,
  },
} satisfies Record<string, CastShader>;

/**
 * Must stay below the header and the table, which are constants read while the module loads.
 * TrackedCasts asks for a material once per piece and cast and passes the cast itself as the
 * uniforms, so meshes of the same piece in one cast share their time, fade and side.
 */
export const createVagnerPieceMaterial = castMaterials('vagner', HEADER, VAGNER_SHADER_PIECES);
