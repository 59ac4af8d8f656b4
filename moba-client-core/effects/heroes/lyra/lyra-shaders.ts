/*
 * Holds the GLSL for Lyra's materials as snippets, which `castMaterials` combines with a shared
 * header. The header supplies the palette, the star shapes and `paintDisc`, and each entry of the
 * bank adds a vertex part and a fragment part. The three ground discs run `ON_DISC` first and end
 * in `paintDisc`, so they share their rim and their layering. The other entries color meshes,
 * ribbons or quads directly, and rely on the uv layout of the forms they are drawn on.
 */
import { type CastShader, castMaterials, VERTEX_MODES } from '#client/effects/heroes/cast-material';

/** Radius of a disc's rim on a quad from -1 to 1. */
export const LYRA_DISK_RIM = 0.945;

/**
 * `satisfies` checks the bank but keeps its literal keys. Annotating it as a `Record<string,
 * CastShader>` would widen this type to any string.
 */
export type LyraShaderKind = keyof typeof LYRA_SHADER_BANK;

/**
 * `star` sums the square roots of both coordinates, which gives four thin points: they reach
 * `size` along the axes but only a quarter of it in x and y on the diagonals. `dust` lights the
 * cells whose hash is at least 0.75 and keeps each center between 0.3 and 0.7, so a star of 0.26
 * fits its cell. In `paintDisc` later layers cover earlier ones, from the dusky base to the
 * glints, and `enemy` changes only the foil from gold to coral.
 */
const LYRA_FRAGMENT_HEADER = /* glsl */ `
const vec3 MOON = vec3(1.0, 0.984, 0.882);
const vec3 GOLD = vec3(1.0, 0.824, 0.422);
const vec3 SKY = vec3(0.527, 0.862, 1.0);
const vec3 ICE = vec3(0.812, 0.953, 1.0);
const vec3 LILAC = vec3(0.69, 0.635, 0.981);
const vec3 BLUE = vec3(0.253, 0.397, 0.836);
const vec3 DUSK = vec3(0.157, 0.167, 0.397);
const vec3 CORAL = vec3(1.0, 0.407, 0.223);
float star(vec2 p, float size) {
  vec2 q = sqrt(abs(p) / size);
  return unit(fall(0.85, 1.1, q.x + q.y) + 0.45 * bell(length(p), 0.5 * size));
}
// Eight stars at this radius, one in each sector.
float stars(float r, float angle, float radius, float size) {
  return star(polar(r, fold(angle, 8.0)) - vec2(radius, 0.0), size);
}
float dust(vec2 p) {
  vec2 cell = floor(p);
  vec2 place = 0.3 + 0.4 * vec2(hash(cell + 7.0), hash(cell + 19.0));
  float twinkle = 0.55 + 0.45 * sin(3.8 * time + TURN * hash(cell + 41.0));
  return step(0.75, hash(cell)) * twinkle * star(fract(p) - place, 0.26);
}
void paintDisc(float r, float base, float filigree, float weave, float glints, float bloom) {
  vec3 foil = mix(GOLD, CORAL, enemy);
  vec4 picture = vec4(0.0);
  float inside = fall(0.99, 1.0, r);
  lay(picture, mix(DUSK, LILAC, 0.35 * r * r), inside * base * (1.0 + 0.1 * sin(18.0 * r - 4.0 * time)));
  lay(picture, mix(SKY, LILAC, r), inside * (bloom + 0.3 * bell(r - 1.0, 0.06)));
  lay(picture, ICE, inside * weave);
  lay(picture, foil, inside * filigree + band(r - 0.995, 0.006));
  lay(picture, MOON, glints);
  paint(picture);
}`;

const { plain, ground, billboard } = VERTEX_MODES;

/**
 * Rescales `r` so that 1 is the rim. The cut at 1.04 lies at 1.04 * 0.945 = 0.983 of the quad,
 * just inside its edge, so glow past the rim is not clipped square. `wedge` is the point folded
 * into one of eight sectors, which repeats a drawing around the disc. The radius is pasted in as
 * text and needs a decimal point: a plain 1 would be an integer, which GLSL ES does not divide a
 * float by.
 */
const ON_DISC = /* glsl */ `
  r /= ${LYRA_DISK_RIM};
  if (r > 1.04) discard;
  vec2 wedge = polar(r, fold(angle, 8.0));`;

/**
 * `warning` treats `time` as progress: its closing ring is complete at 1, when the front stands at
 * 0.974. The web and the tapestry use it as a running clock for their loops. The web's rungs are
 * 0.18 apart and clamped to 1 to 5; without sag, r = 0.5 gives 2.78, so rung 3, which is 0.04
 * away. `thread` fades out at `uv.x` = 0, its tail. `silk` tells its cords apart at a u of 1.5, so
 * the second must keep its offset of 2 in the geometry.
 */
const LYRA_SHADER_BANK = {
  warning: {
    vertex: ground,
    fragment: /* glsl */ `${ON_DISC}
  float front = 0.974 * time;
  float charged = step(r, front);
  float dashes = band(r - 0.946, 0.004) * step(-0.3, sin(32.0 * angle));
  float ticks = band(r * fold(angle, 64.0), 0.002) * band(r - 0.9, 0.016);
  float closing = band(r - 0.968, 0.007) * step(abs(angle), 0.5 * TURN * time);
  float glow = (0.16 * charged + 0.6 * bell(r - front, 0.03)) * rise(0.0, 0.05, time);
  float spokes = 0.4 * band(wedge.y, 0.002) * charged;
  paintDisc(r, mix(0.19, 0.4, time), dashes + 0.8 * ticks + closing, spokes, stars(r, angle, 0.946, 0.06), glow);`,
  },
  web: {
    vertex: ground,
    fragment: /* glsl */ `${ON_DISC}
  float sag = (0.1 + 0.015 * sin(3.0 * time)) * sin(4.0 * fold(angle, 8.0));
  float rung = r / (1.0 - sag) / 0.18;
  float ring = clamp(floor(rung + 0.5), 1.0, 5.0);
  float off = 0.18 * (rung - ring);
  float knots = star(wedge - vec2(0.18 * ring, 0.0), 0.045);
  float heart = fall(0.15, 0.165, wedge.x + 4.0 * wedge.y);
  float glow = 0.3 * bell(off, 0.025) + 0.2 * bell(wedge.y, 0.025) + 0.4 * bell(r - fract(1.05 * time), 0.05);
  paintDisc(r, 0.42, band(wedge.y, 0.004), band(off, 0.003), knots + heart + stars(r, angle, 0.97, 0.075), glow);`,
  },
  tapestry: {
    vertex: ground,
    fragment: /* glsl */ `${ON_DISC}
  float arch = 0.71 + 0.12 * abs(cos(8.0 * angle));
  float border = band(r - 0.955, 0.003) + band(r - 0.925, 0.0015) + band(r - arch, 0.002);
  border += fall(0.006, 0.011, length(polar(r, fold(angle, 64.0)) - vec2(0.875, 0.0)));
  border += 0.7 * (band(abs(r - 0.8045) - 0.0085, 0.001) + band(abs(r - 0.455) - 0.016, 0.001) + band(r - 0.166, 0.002));
  float rosette = angle + 0.26 * time;
  float petals = band(r - 0.19 - 0.25 * abs(cos(4.0 * rosette)), 0.002);
  float loom = angle - 0.118 * time;
  vec2 cloth = polar(r, loom);
  vec2 threads = abs(fract((cloth + 0.03 * sin(7.0 * cloth.yx)) / 0.125) - 0.5) * 0.125;
  float weave = 0.4 * (band(threads.x, 0.0005) + band(threads.y, 0.0005)) * fall(0.62, 0.684, r);
  float orbit = band(r - 0.613, 0.002) * (0.4 + crest(8.0 * angle - 5.0 * time, 6.0));
  float nodes = stars(r, angle, 0.84, 0.06) + stars(r, rosette, 0.44, 0.045) + stars(r, loom, 0.684, 0.035);
  float glints = nodes + star(polar(r, angle), 0.17) + 0.8 * dust(13.0 * at + 0.2 * time) * fall(0.6, 0.95, r);
  float sweep = 0.7 * bell(r - 2.0 * time, 0.07) * fall(0.4, 0.55, time);
  paintDisc(r, 0.46, border + petals, weave + orbit, glints, 0.4 * bell(r, 0.25) + sweep);`,
  },
  wing: {
    vertex: plain,
    fragment: /* glsl */ `
  float spine = at.y - 0.2 * sin(3.1416 * vUv.x);
  float gilding = rise(0.74, 0.9, abs(at.y)) + band(spine, 0.035) + 0.5 * band(spine + 0.45, 0.012);
  float sheen = bell(vUv.x - fract(time / 1.25), 0.1);
  float sparkle = star(vec2(6.0 * (vUv.x - 0.72), spine), 0.5) + dust(vUv * vec2(16.0, 3.0));
  vec3 color = mix(mix(mix(BLUE, LILAC, vUv.y), ICE, 0.6 * sheen), GOLD, unit(gilding));
  paint(mix(color, MOON, unit(sparkle)), unit(0.74 + 0.3 * gilding + sparkle) * rise(0.0, 0.1, vUv.x));`,
  },
  thread: {
    vertex: 'seen = ribbonAt(vec3(0.0, 0.0, uv.x), position.y * size.y);',
    fragment: /* glsl */ `
  float belly = sin(3.1416 * vUv.x);
  float off = at.y - 0.18 * belly;
  float woven = abs(off) - 0.36 * belly * abs(sin(13.0 * vUv.x - 6.0 * time));
  float pulse = bell(vUv.x - fract(1.9 * time), 0.08);
  lay(picture, mix(BLUE, SKY, vUv.x), 0.6 * bell(off, 0.4) * fall(0.8, 1.0, abs(at.y)));
  lay(picture, GOLD, 0.9 * band(woven, 0.018) + pulse * bell(off, 0.2));
  lay(picture, ICE, band(off, 0.022));
  paint(picture * rise(0.0, 0.14, vUv.x) * mix(0.7, 1.0, vUv.x));`,
  },
  metal: {
    vertex: plain,
    fragment: /* glsl */ `
  vec3 normal = normalize(vNormal);
  vec3 color = mix(vec3(0.76, 0.459, 0.143), GOLD, abs(dot(normal, normalize(vec3(-0.4, 0.7, 0.6)))));
  float rim = pow(1.0 - unit(abs(dot(normal, normalize(vView)))), 3.0);
  paint(mix(color, MOON, unit(0.7 * rim + 0.4 * crest(14.0 * vPlace.z - 9.0 * time, 6.0))), 1.0);`,
  },
  crystal: {
    vertex: plain,
    fragment: /* glsl */ `
  vec3 color = mix(BLUE, SKY, abs(dot(normalize(vNormal), normalize(vView))));
  paint(mix(color, ICE, crest(5.0 * vPlace.z - 16.0 * time, 5.0)), 0.99);`,
  },
  flare: {
    vertex: billboard,
    fragment: /* glsl */ `
  float swayed = angle + 0.12 * sin(4.0 * time);
  float width = 0.01 + 0.07 * unit(1.0 - r);
  float rays = bell(r * fold(swayed, 4.0), width) + 0.45 * bell(r * fold(swayed + 0.7854, 4.0), width) * fall(0.3, 0.7, r);
  float heart = star(polar(r, swayed), 0.62);
  paint(mix(GOLD, MOON, heart * fall(0.1, 0.5, r)), (rays + heart) * fall(0.69, 1.0, r));`,
  },
  iris: {
    vertex: plain,
    fragment: /* glsl */ `
  float glints = star(polar(r, fold(angle + 2.8 * time, 6.0)) - vec2(0.72, 0.0), 0.2);
  paint(mix(SKY, MOON, glints), band(r - 0.72, 0.025) + 0.45 * band(r - 0.59, 0.012) + glints);`,
  },
  silk: {
    vertex: /* glsl */ `
  float lane = step(1.5, uv.x);
  float twist = 6.2832 * position.z + 3.1416 * lane + 0.35 * sin(4.0 * time + 5.0 * position.z);
  vec2 bulge = sin(3.1416 * position.z) * mix(vec2(1.0, 0.5), vec2(0.6, 0.8), lane);
  seen = ribbonAt(vec3(bulge * vec2(cos(twist), sin(twist)), position.z), 0.16 * size.x * (uv.y - 0.5));`,
    fragment: /* glsl */ `
  float lane = step(1.5, vUv.x);
  float bead = star(vec2(8.0 * (fract(5.0 * vUv.x - 0.9 * time) - 0.5), at.y), 0.9);
  float strands = band(at.y, 0.2) + 0.5 * band(at.y - 0.6, 0.05) + 0.35 * bell(at.y, 0.6);
  paint(mix(mix(GOLD, ICE, 0.6 * lane), MOON, bead), unit(strands + bead) * (1.0 - 0.22 * lane));`,
  },
} satisfies Record<string, CastShader>;

/**
 * The header is shared by all kinds, so a change to `paintDisc` or to the order of its arguments
 * affects the warning, the web and the tapestry together.
 */
export const createLyraMaterial = castMaterials('lyra', LYRA_FRAGMENT_HEADER, LYRA_SHADER_BANK);
