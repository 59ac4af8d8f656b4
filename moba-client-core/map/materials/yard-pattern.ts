/*
 * Describes paved floors as a few positions for the shader and as GLSL that derives slabs, bands
 * and golden lines from distances to them. The floor functions pass one `Floor` along and change
 * it in turn, so their order matters. Slabs come first because they overwrite tone and joints,
 * while bands erase the joints beneath them. In a base, the paths then replace the floor they
 * cross, and the kerb is drawn last, over everything.
 */
import { Vector2, Vector3, Vector4 } from 'three';
import { mapScale } from '#client/map/procedural/terrain-fields';
import type { MapLayout } from '#core/model/map-layout';

/**
 * Room for three lanes with four stretches each. It is also the length of the shader's array and
 * of its loop, so all of them change together.
 */
const CAUSEWAYS = 12;

/** Positions and sizes of the paved floors in bases and pits, in map metres. */
export function yardUniforms(layout: MapLayout) {
  const { lanes, nexus, pits, width, height } = layout;
  // Map units become metres, 100 to 1, and y keeps its sign. Points given to `baseFloor` must
  // therefore be map metres too, not scene x and z, which runs the other way.
  const heart = new Vector2(nexus.blue.x / 100, nexus.blue.y / 100);
  // A lane with fewer than two points gets no path.
  const roads = [lanes.top, lanes.mid, lanes.bot].filter((lane) => lane.length > 1);
  // The nexus is put before the first four points of a lane, which makes up to four stretches.
  // Lanes must start at the blue base, or the first stretch would cut across the map.
  const ways = roads.flatMap((lane) => {
    const line = [nexus.blue, ...lane.slice(0, CAUSEWAYS / 3)];
    return line.slice(1).map((to, k) => {
      // Slicing off the first point shifts the index by one, so `line[k]` is the point before
      // `to`. From (1500, 1500) to (2000, 1800), the entry is (15, 15, 20, 18): start in xy, end
      // in zw.
      const from = line[k]!;
      return new Vector4(from.x / 100, from.y / 100, to.x / 100, to.y / 100);
    });
  });
  // Unused entries repeat the first path, which does not change the shortest distance.
  const nowhere = new Vector4(-999, -999, -999, -999);
  // Without any roads, all entries become the far-off point. Such a stretch has no length, which
  // the shader's lower limit of 0.001 keeps from dividing by zero, and it is too distant for a
  // path to appear.
  while (ways.length < CAUSEWAYS) ways.push(ways[0] ?? nowhere);
  const altars = pits.map(({ center, radius }) => {
    return new Vector3(center.x / 100, center.y / 100, radius / 100);
  });
  // The shader's array has two entries, so absent pits are filled in far off the map.
  while (altars.length < 2) altars.push(new Vector3(-999, -999, 1));
  // The scale lets one pattern fit maps of different sizes: `baseFloor` divides distances by it
  // before comparing them. At a scale of 0.5, the kerb at 28.8 lies 14.4 m from the nexus. The
  // values are computed once, so another layout needs another call.
  return {
    uHeart: { value: heart },
    uFarCorner: { value: new Vector2(width / 100, height / 100) },
    uCauseways: { value: ways },
    uAltars: { value: altars },
    uYardScale: { value: mapScale(layout) },
  };
}

/**
 * Paved floors with a regular pattern. It is computed from distances instead of a texture, so that its lines
 * stay sharp. The red base is the blue one rotated by half a turn.
 */
export const YARD_PATTERN_GLSL = /* glsl */ `
uniform vec2 uHeart;
uniform vec2 uFarCorner;
uniform vec4 uCauseways[${CAUSEWAYS}];
uniform vec3 uAltars[2];
uniform float uYardScale;

struct Floor {
  float tone;   // of the current slab, -1 to 1
  float joint;  // between slabs
  float inlay;  // stone in the team's colour
  float gilt;   // golden lines
};

float hash21(vec2 p) {
  p = fract(p * vec2(0.1031, 0.1137) + 0.07);
  p += dot(p, p.yx + 33.33);
  return fract((p.x + p.y) * p.x * 7.31);
}

// A line of the given half width at distance 0; 'px' is the size of a pixel in metres.
float ink(float distance, float halfWidth, float px) {
  return 1.0 - smoothstep(halfWidth - 0.5 * px, halfWidth + px, abs(distance));
}

void laySlabs(inout Floor f, vec2 uv, vec2 size, float px) {
  vec2 cell = floor(uv / size);
  vec2 inside = (uv / size - cell) * size;
  vec2 toEdge = min(inside, size - inside);
  f.tone = 2.0 * hash21(cell) - 1.0;
  f.joint = ink(min(toEdge.x, toEdge.y), 0.035, px);
}

// Slabs in rings around a centre, all of about the same length.
void layRings(inout Floor f, vec2 p, float ringWidth, float slabLength, float px) {
  float r = length(p);
  float ring = floor(r / ringWidth);
  float count = max(6.0, floor(6.2832 * (ring + 0.5) * ringWidth / slabLength));
  float turn = (atan(p.y, p.x) / 6.2832 + 0.5) * count + 0.5 * mod(ring, 2.0);
  float slab = floor(turn);
  float across = min(turn - slab, slab + 1.0 - turn) * 6.2832 * r / count;
  float along = min(r - ring * ringWidth, (ring + 1.0) * ringWidth - r);
  f.tone = 2.0 * hash21(vec2(mod(slab, count), ring + 7.0)) - 1.0;
  f.joint = ink(min(across, along), 0.035, px);
}

float toCauseway(vec2 p) {
  float nearest = 999.0;
  for (int k = 0; k < ${CAUSEWAYS}; k += 1) {
    vec4 way = uCauseways[k];
    vec2 along = way.zw - way.xy;
    float t = clamp(dot(p - way.xy, along) / max(dot(along, along), 0.001), 0.0, 1.0);
    nearest = min(nearest, distance(p, way.xy + along * t));
  }
  return nearest;
}

// A band of coloured stone between two golden lines.
void layBand(inout Floor f, float distance, float halfWidth, float px) {
  float band = ink(distance, halfWidth, px);
  f.inlay = max(f.inlay, band);
  f.joint *= 1.0 - band;
  f.gilt = max(f.gilt, ink(abs(distance) - halfWidth, 0.045, px));
}

// Where the yard ends and the roads begin.
const float KERB = 28.8;

Floor baseFloor(vec2 p, float px) {
  Floor f = Floor(0.0, 0.0, 0.0, 0.0);
  vec2 q = (p - uHeart) / uYardScale;
  float r = length(q);
  vec2 diagonal = vec2(q.x + q.y, q.y - q.x) * 0.70711;
  if (r < 13.0) layRings(f, q, 1.6, 2.1, px);
  else laySlabs(f, diagonal + 0.95, vec2(1.9), px);
  float joint = f.joint;
  layBand(f, r - 13.0, 0.34, px);
  layBand(f, r - 24.0, 0.22, px);
  // Lotus petals around the centre, without those that a path would cross.
  float petals = 20.0;
  float petal = atan(q.y, q.x) / 6.2832 * petals;
  float turn = fract(petal) * 2.0 - 1.0;
  float open = (r - 8.4) / 3.2;
  float axis = (floor(petal) + 0.5) * 6.2832 / petals;
  if (open > 0.0 && open < 1.0 && toCauseway(uHeart + 9.2 * uYardScale * vec2(cos(axis), sin(axis))) > 3.6 * uYardScale) {
    float edge = (abs(turn) - cos(open * 1.5708)) * 3.1416 * r / petals;
    f.inlay = max(f.inlay, 0.55 * (1.0 - smoothstep(-px, px, edge)));
    f.gilt = max(f.gilt, ink(edge, 0.05, px));
  }
  float toWay = toCauseway(p) / uYardScale;
  if (toWay < 2.6 && r > 6.0 && r < KERB - 0.24) {
    f = Floor(0.35 * f.tone + 0.7, joint, 0.0, 0.0);
    layBand(f, toWay - 2.25, 0.2, px);
  }
  layBand(f, r - KERB, 0.26, px);
  return f;
}

// The altar of an epic monster: worn rings around a recessed emblem.
Floor altarFloor(vec2 q, float radius, float px) {
  Floor f = Floor(0.0, 0.0, 0.0, 0.0);
  layRings(f, q, 1.25, 1.7, px);
  float r = length(q);
  layBand(f, r - 0.72 * radius, 0.16, px);
  layBand(f, r - 0.34 * radius, 0.12, px);
  float ray = abs(fract((atan(q.y, q.x) / 6.2832) * 8.0) - 0.5) * 6.2832 * r / 8.0;
  float star = ray - 0.5 * (0.7 * radius - r) * 0.3;
  if (r > 0.36 * radius && r < 0.7 * radius) f.gilt = max(f.gilt, 0.8 * ink(star, 0.05, px));
  return f;
}
`;
