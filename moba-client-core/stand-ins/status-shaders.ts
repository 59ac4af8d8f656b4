/*
 * Holds the drawing numbers and GLSL sources for the light and shell marks. A mark's number
 * arrives in the w of its shape, and the shaders compare it with half values to pick a branch. The
 * order of the light numbers matters: up to 3 faces the camera, 4 stands upright, and from 5 on it
 * lies on the ground. The sources use names they do not declare, such as passMark, band and uTime,
 * so whatever compiles them must supply these.
 */
import { MARK_FRAGMENT_END } from '#client/render/mark-layer';

/** The drawings of the light shader: four face the camera, a beam stands upright, the rest lies on the ground. */
export const LIGHT = {
  mote: 0,
  star: 1,
  sleep: 2,
  heart: 3,
  beam: 4,
  circle: 5,
  thorns: 6,
  swirl: 7,
} as const;
/**
 * The shell's fragment shader treats anything above 0.5 as ice.
 */
export const SHELL = { smooth: 0, ice: 1 } as const;

/** A beam has its height in `a`; what lies has the ground's slope in `a` and `b`, and its progress in `c`. */
export const LIGHT_VERTEX = /* glsl */ `
void main() {
  passMark(position.xy);
  vec2 way = position.xy * markPlace.w;
  vec3 place = markPlace.xyz;
  if (markShape.w > 4.5) {
    place += vec3(way.x, dot(way, markShape.xy), way.y);
  } else if (markShape.w > 3.5) {
    place += normalize(vec3(viewMatrix[0][0], 0.0, viewMatrix[2][0])) * way.x;
    place.y += (position.y * 0.5 + 0.5) * markShape.x;
  }
  vec4 seen = viewMatrix * vec4(place, 1.0);
  if (markShape.w < 3.5) seen.xy += way;
  gl_Position = projectNearer(seen, markShape.w > 4.5 ? 0.01 : 0.0);
}`;

/**
 * Light sets the colour and cover sets the alpha, so a drawing can shine and still darken its
 * surroundings, like the star's rim. The angle is 0 at the top and jumps at the bottom; the
 * patterns repeat a whole number of times per turn (5 rays, 24 runes, 8 spikes, 3 swirl arms), so
 * no seam shows there. The circle is drawn from that jump: a progress of 0.25 lights the quarter
 * from angle pi down to pi / 2.
 */
export const LIGHT_FRAGMENT = /* glsl */ `
void main() {
  float kind = vShape.w;
  vec2 p = vAt;
  float r = length(p);
  float angle = atan(p.x, p.y);
  float light = 0.0;
  // Over bright stone light alone would not show: each drawing also covers some of what is behind it.
  float cover = 0.0;
  if (kind < 0.5) {
    light = pow(max(0.0, 1.0 - r), 2.0) * 2.2;
    cover = 0.9 * light;
  } else if (kind < 1.5) {
    // Five rays and a dark rim.
    float edge = 0.36 + 0.5 * pow(abs(fract(angle * 0.79577472 + 0.5) * 2.0 - 1.0), 1.6);
    light = 1.6 * (1.0 - smoothstep(edge - 0.1, edge, r));
    cover = 1.0 - smoothstep(edge, edge + 0.12, r);
  } else if (kind < 2.5) {
    // A "z".
    cover = max(band(abs(p.y), 0.62, 0.25) * step(abs(p.x), 0.62), band(p.x, p.y, 0.3) * step(abs(p.y), 0.66));
    light = 1.4 * cover;
  } else if (kind < 3.5) {
    vec2 q = vec2(abs(p.x), p.y + 0.15) * 1.25;
    float disc = dot(q, q) - 0.5;
    cover = step(disc * disc * disc, 1.4 * q.x * q.x * q.y * q.y * q.y);
    light = 1.3 * cover;
  } else if (kind < 4.5) {
    float rays = 0.65 + 0.35 * sin(9.0 * p.x + 2.0 * uTime) * sin(15.0 * p.x - 3.0 * uTime);
    // Brightest where the eye looks along its wall.
    float wall = (0.3 + p.x * p.x) * (1.0 - smoothstep(0.82, 1.0, abs(p.x)));
    light = 1.15 * wall * rays * pow(max(0.0, 0.5 - 0.5 * p.y), 1.2);
    cover = 0.7 * light;
  } else if (kind < 5.5) {
    // A ring of runes that draws itself shut.
    float drawn = step(0.5 - angle / 6.2831853, vShape.z);
    float runes = step(0.45, fract(angle * 3.8197186 - 0.4 * uTime)) * band(r, 0.72, 0.07);
    light = (0.25 + drawn) * band(r, 0.92, 0.045) + runes + 0.5 * band(r, 0.55, 0.03);
    light = min(1.0, light + 0.28 * max(0.0, 1.0 - r) * (0.7 + 0.3 * sin(5.0 * uTime)));
    cover = 0.6 * light;
  } else if (kind < 6.5) {
    float spikes = abs(fract(angle * 1.2732395) * 2.0 - 1.0);
    light = min(1.0, step(r, 0.62 + 0.36 * spikes * spikes) * smoothstep(0.35, 0.6, r) + band(r, 0.5, 0.06));
    cover = 0.75 * light;
  } else {
    float swirl = 0.5 + 0.5 * sin(3.0 * angle + 9.0 * r - 3.0 * uTime);
    light = 0.55 * swirl * smoothstep(0.1, 0.6, r) * (1.0 - smoothstep(0.75, 1.0, r));
    cover = 0.8 * light;
  }
  gl_FragColor = vec4(vColor.rgb * light * vColor.a, min(1.0, cover) * min(1.0, vColor.a));
  ${MARK_FRAGMENT_END}
}`;

/**
 * The unit sphere is narrowed to 0.82 sideways, but its unsqueezed position still serves as the
 * normal. vFacing is near 1 where the surface looks at the camera and falls to about 0 at the
 * outline.
 */
export const SHELL_VERTEX = /* glsl */ `
varying float vFacing;
varying vec3 vOut;
void main() {
  passMark(uv);
  vOut = position;
  vec3 shape = vec3(0.82, 1.0, 0.82);
  vec4 atView = viewMatrix * vec4(markPlace.xyz + position * shape * markPlace.w, 1.0);
  vFacing = dot(normalize(mat3(viewMatrix) * position), normalize(-atView.xyz));
  gl_Position = projectionMatrix * atView;
}`;

/**
 * The cubed rim keeps the middle faint: a smooth shell's light is 0.06 where it faces the camera
 * and 1.01 at the edge, before the shimmer. Facets are cut from the position on the sphere, so
 * they stay fixed to the shell. Strength counts up to 1.4.
 */
export const SHELL_FRAGMENT = /* glsl */ `
varying float vFacing;
varying vec3 vOut;
void main() {
  float rim = 1.0 - clamp(vFacing, 0.0, 1.0);
  float light = 0.06 + 0.95 * rim * rim * rim;
  float cover = 0.08;
  if (vShape.w > 0.5) {
    // Ice: facets instead of a smooth skin.
    vec3 facet = abs(fract(vOut * 2.7 + 0.3 * vOut.zxy) - 0.5);
    light = 0.1 + 0.35 * rim + 0.4 * smoothstep(0.42, 0.5, max(facet.x, max(facet.y, facet.z)));
    cover = 0.3;
  } else {
    // A shimmer runs up the shell.
    light += 0.16 * smoothstep(0.85, 1.0, sin(7.0 * vOut.y - 4.0 * uTime));
  }
  gl_FragColor = vec4(vColor.rgb * light, cover * (0.4 + rim)) * min(1.4, vColor.a);
  ${MARK_FRAGMENT_END}
}`;
