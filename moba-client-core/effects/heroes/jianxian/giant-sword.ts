/*
 * Assembles a sword from one hand-built blade and stock three.js cones, octahedra and a cylinder,
 * stacked along the y axis from the tip to a pommel near 6. The parts share three materials that
 * use one shader with the palette colours in different roles. These are returned beside the group
 * so that a caller can fade the whole sword.
 */
import {
  type BufferGeometry,
  Color,
  ConeGeometry,
  CylinderGeometry,
  Group,
  Mesh,
  OctahedronGeometry,
} from 'three';
import { JianxianPalette } from '#client/effects/heroes/jianxian/jianxian-palette';
import { put } from '#client/effects/heroes/timed-effects';
import { createEffectMaterial, STRIP_LIGHTS } from '#client/effects/toolkit/effect-material';
import { createSurface } from '#client/effects/toolkit/strip-geometries';

const { coreHex, brightGoldHex, goldHex, crimsonHex, scarletHex, deepHex } = JianxianPalette;

/** The sword points down, with its tip at the origin. */
export function createJianxianGiantSword() {
  const steel = createJianxianBladeMaterial(brightGoldHex, crimsonHex, coreHex);
  const hilt = createJianxianBladeMaterial(crimsonHex, goldHex, brightGoldHex);
  const gem = createJianxianBladeMaterial(scarletHex, brightGoldHex, coreHex, 0.98);
  const group = new Group();
  put(group, new Mesh(createJianxianBladeGeometry(), steel), { order: 34 });
  // Each guard piece is made twice, with side flipping both its offset in x and its roll, so that
  // the halves mirror each other.
  for (const side of [-1, 1]) {
    const wing = new Mesh(new ConeGeometry(0.24, 1.38, 4), hilt);
    const hook = new Mesh(new ConeGeometry(0.14, 0.58, 4), steel);
    put(group, wing, { order: 34, y: 4.74, turn: [0, Math.PI / 4, -1.24 * side] }).position.x = 0.66 * side;
    put(group, hook, { order: 34, y: 4.42, turn: [0, 0, 2.55 * side] }).position.x = 0.42 * side;
  }
  put(group, new Mesh(new OctahedronGeometry(0.3), gem), { order: 35, y: 4.66 }).scale.set(0.95, 1.25, 0.72);
  put(group, new Mesh(new CylinderGeometry(0.11, 0.14, 1.05, 8), hilt), { order: 33, y: 5.3 });
  put(group, new Mesh(new OctahedronGeometry(0.24), steel), { order: 34, y: 5.94 }).scale.set(0.9, 1.3, 0.9);
  return { group, mats: [steel, hilt, gem] };
}

/** Diamond-shaped cross-sections: height, half width, half thickness, and texture coordinate v. */
const STATIONS = [
  [0.95, 0.4, 0.14, 0.2],
  [2.65, 0.34, 0.13, 0.58],
  [4.45, 0.42, 0.15, 0.96],
  [4.68, 0.24, 0.11, 1],
] as const;

function createJianxianBladeGeometry(): BufferGeometry {
  // Vertex 0 is the tip; then each station adds right, front, left and back, so a corner has index
  // 1 + 4 * station + side. The index loop below depends on this order.
  const positions = [0, 0, 0, ...STATIONS.flatMap(([y, w, t]) => [w, y, 0, 0, y, t, -w, y, 0, 0, y, -t])];
  // The first coordinate is 0.5 on the front and back ridges and 0 or 1 on the cutting edges, from
  // which the shader gets its distance from the ridge.
  const uvs = [0.5, 0, ...STATIONS.flatMap(([, , , v]) => [1, v, 0.5, v, 0, v, 0.5, v])];
  const indices: number[] = [];
  for (let side = 0; side < 4; side += 1) {
    const a = 1 + side;
    // For side 3, a is 4 and b wraps to 1. Each side gets one triangle at the tip and two for each
    // of the three gaps between stations, 28 in all.
    const b = 1 + ((side + 1) % 4);
    indices.push(0, b, a);
    for (const up of [0, 4, 8]) indices.push(a + up, a + up + 4, b + up, b + up, a + up + 4, b + up + 4);
  }
  const blade = createSurface(positions, uvs, indices);
  blade.computeVertexNormals();
  return blade;
}

function createJianxianBladeMaterial(primaryHex: number, edgeHex: number, hotHex: number, opacity = 0.96) {
  return createEffectMaterial({
    name: 'JianxianBlade',
    uniforms: {
      uPrimary: new Color(primaryHex),
      uEdge: new Color(edgeHex),
      uCore: new Color(hotHex),
      uDeep: new Color(deepHex),
      uTime: 0,
      uOpacity: opacity,
    },
    drawing: BLADE,
  });
}

/**
 * The value off is 0 on the ridge and 1 at the cutting edge, and the edge colour takes over
 * between 0.5 and 0.62. The rune phase grows with both v and time, so the pattern runs down
 * towards the tip, with 18 repeats between v = 0 and 1.
 */
const BLADE = STRIP_LIGHTS.add(/* glsl */ `
uniform vec3 uEdge;
void main() {
  float alpha = min(0.96, uOpacity);
  if (alpha < 0.015) discard;
  float off = abs(2.0 * vUv.x - 1.0);
  float flecks = texture2D(uNoiseTex, vec2(vUv.x, 2.0 * vUv.y - 0.8 * uTime)).r;
  vec3 color = mix(uPrimary * mix(0.62, 1.0, facing()), uEdge * (0.75 + 0.5 * flecks), rise(0.5, 0.62, off));
  color = mix(color, 1.1 * uDeep, 0.45 * pow(1.0 - facing(), 2.1));
  float runes = crest(18.0 * TURN * vUv.y + 7.5 * uTime, 2.0);
  float hot = min(0.84, bell(off, 0.16) * rise(0.05, 0.12, vUv.y) * (0.4 + 0.6 * runes) + fall(0.0, 0.16, vUv.y));
  paint(mix(color, 1.08 * uCore, hot), alpha, min(0.96, alpha * mix(0.95, 0.72, hot)));
}`);
