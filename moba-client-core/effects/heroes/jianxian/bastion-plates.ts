/*
 * Builds six shield meshes on a circle, which share one hand-made geometry and one shader
 * material. The material is returned with the group, so a caller fades all the shields through a
 * single uniform. The shader finds edges and spine from the texture coordinates, so the corners in
 * the geometry and the constants in the shader must be changed together.
 */
import { type BufferGeometry, Color, Group, Mesh } from 'three';
import { JianxianPalette } from '#client/effects/heroes/jianxian/jianxian-palette';
import { put } from '#client/effects/heroes/timed-effects';
import { createEffectMaterial, STRIP_LIGHTS } from '#client/effects/toolkit/effect-material';
import { createSurface } from '#client/effects/toolkit/strip-geometries';
import { TURN } from '#core/kernel/geometry';

const PLATES = 6;

/** A ring of gilded shields that face outward. */
export function createBastionPlateRing(radius = 1.24) {
  const plate = createBastionPlateGeometry();
  const plateMat = createBastionPlateMaterial();
  const group = new Group();
  for (let k = 0; k < PLATES; k += 1) {
    // Sine for x and cosine for z make the position agree with a turn of yaw about the y axis: the
    // plate at k = 1 stands at 60 degrees, with x about 1.07 and z 0.62.
    const yaw = (TURN * k) / PLATES;
    const y = k % 2 ? 1.02 : 1.16;
    const mesh = put(group, new Mesh(plate, plateMat), {
      order: 32,
      y,
      z: radius * Math.cos(yaw),
      turn: [-0.1, yaw, 0],
    });
    mesh.position.x = radius * Math.sin(yaw);
  }
  return { group, plateMat };
}

function createBastionPlateGeometry(width = 0.56, height = 1.06, thickness = 0.055): BufferGeometry {
  const [w, h, t] = [width / 2, height / 2, thickness];
  // Position and texture coordinates of the six corners, and of the centres of front and back.
  const vertices = [
    [0, h, t / 2, 0.5, 1],
    [w, 0.58 * h, 0, 1, 0.78],
    [0.76 * w, -0.48 * h, 0, 0.88, 0.25],
    [0, -h, t / 2, 0.5, 0],
    [-0.76 * w, -0.48 * h, 0, 0.12, 0.25],
    [-w, 0.58 * h, 0, 0, 0.78],
    [0, 0.04, 1.4 * t, 0.5, 0.52],
    [0, 0.04, -0.8 * t, 0.5, 0.52],
  ];
  // Each k gives a triangle round the front centre 6 and one round the back centre 7, the latter
  // in reverse order so that it faces the other way. The remainder closes the fan from corner 5 to
  // corner 0.
  const fans = [0, 1, 2, 3, 4, 5].flatMap((k) => [6, k, (k + 1) % 6, 7, (k + 1) % 6, k]);
  return createSurface(
    vertices.flatMap((vertex) => vertex.slice(0, 3)),
    vertices.flatMap((vertex) => vertex.slice(3)),
    fans,
  );
}

function createBastionPlateMaterial(opacity = 0.88) {
  const { goldHex, crimsonHex, coreHex, deepHex } = JianxianPalette;
  return createEffectMaterial({
    name: 'BastionPlate',
    uniforms: {
      uGold: new Color(goldHex),
      uCrimson: new Color(crimsonHex),
      uCore: new Color(coreHex),
      uDeep: new Color(deepHex),
      uTime: 0,
      uOpacity: opacity,
    },
    drawing: PLATE,
  });
}

/**
 * Folding x about the middle lets one formula serve both halves. The upper side corner, at texture
 * coordinates (1, 0.78), becomes (1, 0.56), where the first and third edge terms both come to
 * about 1. The centre of the moving highlight climbs from v = -0.2 to 1.2 every 1.8 seconds, so it
 * enters and leaves beyond the shield's ends.
 */
const PLATE = STRIP_LIGHTS.add(/* glsl */ `
uniform vec3 uGold;
uniform vec3 uCrimson;
void main() {
  vec2 at = vec2(abs(2.0 * vUv.x - 1.0), 2.0 * vUv.y - 1.0);
  // 1 on each of the shield's three edges.
  float edge = max(max(at.y + 0.44 * at.x, 0.658 * at.x - at.y), (at.x - 0.226 * at.y) / 0.873);
  float hex = texture2D(uHexTex, vec2(0.3 * vUv.x, 0.55 * vUv.y - 0.06 * uTime)).r;
  float border = rise(0.66, 0.78, edge);
  float spine = bell(at.x, 0.1);
  float runes = hex * fall(0.25, 0.7, edge);
  float alpha = min(0.92, (0.36 + 0.58 * border + 0.36 * runes + 0.3 * spine) * uOpacity);
  if (alpha < 0.015) discard;
  float hot = min(0.78, 0.35 * spine + 0.25 * runes + 0.6 * bell(vUv.y + 0.2 - 1.4 * fract(uTime / 1.8), 0.09));
  vec3 color = mix(mix(uDeep, uCrimson, 0.7 + 0.3 * hex), uGold, unit(border + spine + 0.6 * runes));
  paint(mix(color, 1.05 * uCore, hot), alpha, min(0.92, alpha * mix(0.92, 0.68, hot)));
}`);
