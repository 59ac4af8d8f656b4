/** The figures inside ground marks: centred in a field, a line along a lane, rays in a fan. */
export const MARK_FIGURES = [
  'sun',
  'frost',
  'thunder',
  'flame',
  'ink',
  'wind',
  'bone',
  'lotus',
  'runes',
  'chain',
  'plates',
  'rift',
  'mirror',
  'staff',
] as const;

/**
 * The order of the names matters, because `dressMark` sends a name's index to the shader as
 * `uFigure`. `figureAt` picks the function by thresholds halfway between indices: 'thunder' is 2,
 * fails `< 1.5` and passes `< 2.5`. `strokeAt` compares with fixed indices too: lanes are jagged
 * for 2 and 11 ('thunder', 'rift') and wavy for 4 and 5 ('ink', 'wind'). Inserting or moving a
 * name therefore means changing both functions. A name appended after 'staff' would get 14 and be
 * drawn as 'staff' until `figureAt` has a branch for it. Fans draw the same rays whatever the
 * figure.
 */
export type MarkFigure = (typeof MARK_FIGURES)[number];

/**
 * Each figure returns how far a point lies inside it, in radii. The colours are darker than the hero's light,
 * which would be hard to see on pale stone and water.
 */
export const MARK_GLSL = /* glsl */ `
uniform vec3 uSide;
uniform vec3 uAccent;
uniform float uKind;
uniform float uWide;
uniform float uLong;
uniform float uFigure;
uniform float uSpent;
float zigzag(float x) { return abs(2.0 * fract(x) - 1.0); }
// Distance of a point to the nearest of several spokes.
float offSpoke(float r, float angle, float spokes) { return r * zigzag(angle * spokes / TURN + 0.5) * 0.5 * TURN / spokes; }

float sun(float r, float angle) { return max(min(0.2 * (0.95 - r) - offSpoke(r, angle, 12.0), r - 0.52), 0.035 - abs(r - 0.42)); }
float frost(float r, float angle) {
  float off = offSpoke(r, angle, 6.0);
  float twigs = min(0.03 - 0.13 * zigzag((r - off) / 0.26), 0.2 * (1.1 - r) + 0.04 - off);
  return max(0.06 * (1.0 - r) - off, twigs);
}
float thunder(float r, float angle) { return 0.075 * (1.05 - r) - offSpoke(r, angle + 0.4 * zigzag(3.3 * r), 5.0); }
float flame(float r, float angle) { return 0.3 * min(0.98 - r - 0.5 * sqrt(zigzag(9.0 * (angle + 0.25 * sin(7.0 * r)) / TURN)), r - 0.3); }
float ink(float r, float angle) {
  float stroke = fract(angle / TURN + 0.1 * uTime);
  return 0.17 * sqrt(stroke) * fall(0.9, 1.0, stroke) - abs(r - 0.7) - 0.05 * (1.0 - stroke) * zigzag(19.0 * r);
}
float wind(float r, float angle) { return 0.5 * r * (1.0 - r) - offSpoke(r, angle + 3.2 * r - 3.0 * uTime, 4.0); }
float bone(float r, float angle) { return min(0.2 * (r - 0.3), 0.6 * (0.95 - r)) - offSpoke(r, angle + 0.7 * r * r, 7.0); }
float lotus(float r, float angle) {
  float outer = 0.17 * sin(3.1416 * unit((r - 0.3) / 0.62)) - offSpoke(r, angle, 8.0);
  float inner = 0.1 * sin(3.1416 * unit((r - 0.1) / 0.4)) - offSpoke(r, angle + 0.3927, 8.0);
  return max(outer, inner);
}
float runes(float r, float angle) {
  vec2 at = r * vec2(cos(angle), sin(angle));
  vec2 slant = 0.7071 * vec2(at.x + at.y, at.y - at.x);
  float squares = min(abs(max(abs(at.x), abs(at.y)) - 0.6), abs(max(abs(slant.x), abs(slant.y)) - 0.6));
  return max(0.03 - squares, min(0.1 * zigzag(24.0 * angle / TURN) - 0.04, 0.05 - abs(r - 0.3)));
}
float chain(float r, float angle) {
  float links = abs(length(vec2(offSpoke(0.72, angle, 12.0) / 1.5, r - 0.72)) - 0.085);
  float bars = offSpoke(r, angle, 4.0) + (r > 0.55 ? 1.0 : 0.0);
  return 0.034 - min(links, bars);
}
float plates(float r, float angle) {
  float across = r * cos(0.5236 - 0.5236 * 2.0 * zigzag(6.0 * angle / TURN + 0.5) * 0.5);
  float seam = offSpoke(r, angle + 0.5236, 6.0);
  return max(min(0.12 - abs(across - 0.74), seam - 0.03), 0.03 - abs(across - 0.4));
}
float rift(float r, float angle) { return 0.14 * (1.1 - r) - offSpoke(r, angle + 0.55 * zigzag(2.6 * r) + 0.3 * zigzag(7.0 * r), 5.0); }
// Broken glass: cracks that run outward, and one around the centre.
float mirror(float r, float angle) {
  float ringed = abs(r - 0.5 - 0.1 * zigzag(4.5 * angle / TURN));
  return min(0.026 - min(offSpoke(r, angle + 0.35 * zigzag(1.7 * r), 9.0), ringed), 0.95 - r);
}
float staff(float r, float angle) { return 0.1 * r - 0.8 * abs(r - 0.2 - 0.75 * fract(2.0 * angle / TURN + 0.9 * uTime)); }

float figureAt(float r, float angle) {
  if (uFigure < 0.5) return sun(r, angle);
  if (uFigure < 1.5) return frost(r, angle);
  if (uFigure < 2.5) return thunder(r, angle);
  if (uFigure < 3.5) return flame(r, angle);
  if (uFigure < 4.5) return ink(r, angle);
  if (uFigure < 5.5) return wind(r, angle);
  if (uFigure < 6.5) return bone(r, angle);
  if (uFigure < 7.5) return lotus(r, angle);
  if (uFigure < 8.5) return runes(r, angle);
  if (uFigure < 9.5) return chain(r, angle);
  if (uFigure < 10.5) return plates(r, angle);
  if (uFigure < 11.5) return rift(r, angle);
  return uFigure < 12.5 ? mirror(r, angle) : staff(r, angle);
}
// Along a lane: arrows that move forward over a jagged, wavy or straight line. a is the position across, -1 to 1.
float strokeAt(float a, float metres) {
  bool isJagged = abs(uFigure - 2.0) < 0.5 || abs(uFigure - 11.0) < 0.5;
  bool isWaved = abs(uFigure - 4.0) < 0.5 || abs(uFigure - 5.0) < 0.5;
  float bend = isJagged ? 0.7 * zigzag(0.8 * metres) - 0.35 : isWaved ? 0.4 * sin(2.6 * metres - 6.0 * uTime) : 0.0;
  float spine = (uFigure > 10.5 && uFigure < 11.5 ? 0.34 : 0.14) - abs(a - bend);
  float arrows = min(0.3 - zigzag((metres + 0.55 * uWide * abs(a)) / 1.7 - 1.3 * uTime), 0.72 - abs(a));
  return max(spine, arrows);
}
void main() {
  vec2 at = vUv;
  float r = length(at);
  float angle = atan(at.x, at.y);
  // How far a point is inside the outline, in metres, and the progress of the cast at which it is filled.
  float depth = uWide - r;
  float along = r / uWide;
  float figure = 0.0;
  if (uKind > 1.5) {
    depth = min(uLong - r, r * sin(min(uWide - abs(angle), 1.57)));
    along = r / uLong;
    float off = offSpoke(r, angle * 3.1416 / uWide, 4.0) * uWide / 3.1416;
    float dashes = 0.6 * (0.62 - zigzag(0.55 * r - 1.3 * uTime));
    figure = min(0.03 + 0.012 * r - off, min(dashes, uLong - 0.4 - r));
  } else if (uKind > 0.5) {
    depth = min(uWide - abs(at.x), min(at.y, uLong - at.y - 0.6 * abs(at.x)));
    along = at.y / uLong;
    figure = 0.2 * strokeAt(at.x / uWide, at.y);
  } else figure = figureAt(along, angle);
  float pixel = fwidth(depth) + 0.002;
  float inside = rise(-pixel, pixel, depth);
  // Thick enough to be visible on small screens.
  float broad = max(0.07 + 0.045 * min(3.0, max(uKind > 0.5 ? 1.4 : 0.0, uKind > 0.5 ? 0.0 : uWide)), 2.4 * pixel);
  float rim = inside * fall(broad - pixel, broad + pixel, depth);
  float outline = rise(-0.09 - pixel, -0.02, depth) * (1.0 - inside);
  float halo = inside * exp(-max(0.0, depth - broad) / (0.16 + 0.8 * broad));
  float filled = inside * fall(uProgress - 0.008, uProgress + 0.001, along);
  float front = inside * bell(along - uProgress, 0.03) * fall(0.97, 1.0, uProgress);
  float drawn = inside * rise(-0.004, 0.012, figure) * rise(broad, broad + 0.06, depth);

  float flare = uSpent > 0.0 ? pow(1.0 - uSpent, 5.0) : 0.0;
  vec3 body = mix(uPrimary * uPrimary, uAccent * uAccent, 0.8 * rise(0.022, 0.05, figure));
  vec3 color = mix(uDeep, uSide * uSide, 0.45 + 0.4 * halo);
  float alpha = inside * (0.1 + 0.24 * filled + 0.4 * halo * halo) + 0.4 * front;
  color = mix(color, body, drawn * (0.55 + 0.45 * filled));
  alpha = max(alpha, drawn * mix(0.42, 0.85, filled));
  color = mix(color, uPrimary, 0.55 * flare * inside);
  alpha = max(alpha, 0.6 * flare * inside);
  color = mix(color, mix(uSide * uSide, vec3(1.0), 0.35 * bell(depth - 0.5 * broad, 0.16 * broad)), max(rim, 0.8 * front));
  alpha = max(alpha, 0.96 * rim);
  color = mix(color, 0.12 * uSide, outline);
  alpha = max(alpha, 0.5 * outline);
  // It burns away from the start of the hit, so that units there are soon visible again.
  float left = uSpent > 0.0 ? rise(1.25 * uSpent - 0.25, 1.25 * uSpent, along + 0.12) * fall(0.75, 1.0, uSpent) : 1.0;
  alpha *= left * uOpacity;
  if (alpha < 0.012) discard;
  paint(color, alpha, alpha);
}`;
