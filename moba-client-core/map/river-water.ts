/*
 * Creates the river's mesh with its shader and hands back the clock that drives it. The geometry
 * itself stays flat: the fragment shader derives waves, foam, banks and glints from the world
 * position and the time. Fog and stir uniforms come from the scenery site, so the water follows
 * the same state as the rest of the scene. The caller has to advance the time, as nothing here
 * does.
 */
import { Mesh, PlaneGeometry, ShaderMaterial } from 'three';
import { LIGHT_LAYER_GLSL } from '#client/map/fog/fog-shading';
import { WATER_STIR_GLSL, waterStirUniforms } from '#client/map/materials/water-stir';
import type { ScenerySite } from '#client/map/scenery/scenery-site';
import { SCENE_MAP_EXTENT_M } from '#client/platform/scene-coordinates';
import { RIVER_SURFACE_M } from '#client/platform/terrain-height';

export interface RiverWater {
  mesh: Mesh<PlaneGeometry, ShaderMaterial>;
  /** False on maps without a river. */
  flows: boolean;
  /**
   * The same object that the material holds, so writing its value moves the waves. Replacing the
   * object would cut that link.
   */
  uTime: { value: number };
}

/**
 * The river that crosses the square maps diagonally between the two jungles. It is one flat surface whose
 * shader draws waves, foam and reflections, and the rings around wading units. Hidden on maps without a
 * river.
 */
export function buildRiverWater({
  fog,
  stir,
  riftMap: layout,
}: Pick<ScenerySite, 'fog' | 'stir' | 'riftMap'>): RiverWater {
  const uTime = { value: 0 };
  // Ratio of this map's width in metres to the reference extent. The shader divides world x and z
  // by it, so the fixed places of ford and pits fit a map of another size.
  const scale = layout.width / 100 / SCENE_MAP_EXTENT_M;
  // The fog uniforms are passed as objects and not as values, so later changes to them reach the
  // water without any copying. Where the fog sample is 0.45 or less the colour is fully darkened,
  // and it clears smoothly up to 1.
  const material = new ShaderMaterial({
    uniforms: {
      uTime,
      uFogPrev: fog.uFogPrev,
      uFogCurr: fog.uFogCurr,
      uFogAlpha: fog.uFogAlpha,
      uFogEnabled: fog.uFogEnabled,
      uMapMeters: { value: layout.width / 100 },
      uMapScale: { value: scale },
      ...waterStirUniforms(stir),
    },
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    transparent: true,
    depthWrite: false,
  });
  // Half the width is 7.25, a little more than the 6.6 at which the shader's bank lies. Opacity
  // falls to 0 at the bank, so the straight border of the plane hardly shows. The transparent
  // material writes no depth and so does not hide what is drawn after it.
  const mesh = new Mesh(new PlaneGeometry(180, 14.5, 48, 8), material);
  mesh.name = 'WangchuanRiverWater';
  // Turns the geometry and not the mesh, so that the mesh's own rotation is left for the diagonal
  // alone.
  mesh.geometry.rotateX(-Math.PI / 2);
  mesh.scale.set(scale, 1, scale);
  // The map spans x from 0 to its width and z from 0 down to minus its height, in metres; dividing
  // by 200 gives the centre.
  mesh.position.set(layout.width / 200, RIVER_SURFACE_M, -layout.height / 200);
  // Lays the long side along the line where x - z is constant. The shader measures its distance
  // from the middle of the channel against the same line, so angle, position and the constant in
  // the shader must change together.
  mesh.rotation.y = -Math.PI / 4;
  mesh.renderOrder = 2;
  // A spine needs two points to have a direction. With fewer the mesh is still built but
  // invisible, so callers need no null check.
  const flows = layout.riverSpine.length >= 2;
  mesh.visible = flows;
  return { mesh, flows, uTime };
}

/**
 * Passes on the world position after the mesh's scale and rotation, because the fragment shader
 * looks up fog, banks and stirred water by place and not by texture coordinate.
 */
const VERTEX = /* glsl */ `
varying vec3 vWorldPoint;
void main() {
  vec4 world = modelMatrix * vec4(position, 1.0);
  vWorldPoint = world.xyz;
  gl_Position = projectionMatrix * viewMatrix * world;
}`;

/** Uses positions on the classic map. Other maps are scaled to it. */
const FRAGMENT = /* glsl */ `
uniform float uTime;
uniform sampler2D uFogPrev;
uniform sampler2D uFogCurr;
uniform float uFogAlpha;
uniform float uFogEnabled;
uniform float uMapMeters;
uniform float uMapScale;
varying vec3 vWorldPoint;
${LIGHT_LAYER_GLSL}
${WATER_STIR_GLSL}

float waveHeight(vec2 p, float t) {
  vec2 flow = vec2(0.7071);
  vec2 across = vec2(-0.7071, 0.7071);
  vec2 a = 0.78 * p + 0.56 * t * flow;
  vec2 b = 1.95 * p - 0.36 * t * across + 0.82 * t * flow;
  float w1 = sin(1.6 * a.x + cos(1.25 * a.y - 0.85 * t));
  float w2 = cos(1.85 * a.y - sin(1.35 * a.x + 0.72 * t));
  float w3 = sin(2.25 * b.x + 1.75 * b.y - 1.55 * t);
  float w4 = cos(2.45 * b.y - 1.45 * b.x + 1.32 * t);
  return 0.32 * (w1 + w2) + 0.18 * (w3 + w4);
}

void main() {
  vec3 P = vWorldPoint / vec3(uMapScale, 1.0, uMapScale);
  vec3 V = normalize(cameraPosition - vWorldPoint);
  float t = uTime;

  vec2 p = 0.62 * P.xz;
  float e = 0.085;
  float hC = waveHeight(p, t);
  float hX = waveHeight(p + vec2(e, 0.0), t);
  float hZ = waveHeight(p + vec2(0.0, e), t);
  vec3 N = normalize(vec3(-0.32 * (hX - hC) / e, 1.0, -0.32 * (hZ - hC) / e));
  float fresnel = pow(1.0 - max(dot(V, N), 0.0), 2.6);

  // 0 in the middle of the channel, 1 at its banks.
  float fromMiddle = abs(P.x - P.z - 148.7) * 0.70710678;
  float warp = 0.75 * hC + 0.65 * sin(0.30 * P.x + 0.30 * P.z);
  float edge = clamp((fromMiddle + warp) / 6.6, 0.0, 1.0);
  // No foam at the crossing of the middle lane and at the altars of the pits.
  float fordClear = smoothstep(2.8, 10.5, distance(P.xz, vec2(74.35, -74.35)));
  float toPit = min(distance(P.xz, vec2(98.2, -42.8)), distance(P.xz, vec2(50.8, -105.4)));
  float pitClear = smoothstep(3.8, 6.2, toPit);
  float shore = (1.0 - smoothstep(0.24, 1.0, edge)) * pitClear;

  float band = smoothstep(0.68, 0.94, edge) * (1.0 - smoothstep(0.82, 1.0, edge)) * fordClear * pitClear;
  float foam = clamp(band * (0.45 + 0.55 * smoothstep(0.18, 0.82, 0.5 * hC + 0.5)), 0.0, 1.0);

  vec3 color = mix(vec3(0.05, 0.28, 0.38), vec3(0.14, 0.48, 0.56), smoothstep(0.10, 0.90, edge));
  color += vec3(0.04, 0.11, 0.14) * (0.5 * hC + 0.5);
  color = mix(color, vec3(0.74, 0.87, 0.95), clamp(0.52 * fresnel, 0.0, 0.56));
  vec3 H = normalize(normalize(vec3(-0.48, 0.74, 0.47)) + V);
  float glint = max(dot(N, H), 0.0);
  vec3 sunlight = vec3(0.92, 0.97, 1.0) * 0.22 * pow(glint, 28.0) + vec3(1.0, 0.97, 0.90) * 0.68 * pow(glint, 96.0);
  // A wave mirrors the sun in one large patch, which would look like a white thing on the water. Ripples
  // break it up into lines of light.
  float gleam = min(5.0 * sunlight.r, 1.0);
  float ripple = abs(2.0 * fract(3.0 * hC) - 1.0);
  color = mix(color + (1.0 - gleam) * sunlight, vec3(0.84, 0.91, 0.92), gleam * ripple * ripple);
  float stirred = stirWater(vWorldPoint.xz);
  color = mix(color, vec3(0.86, 0.95, 0.97), min(0.8, 0.42 * foam + 0.6 * stirred));

  if (uFogEnabled > 0.5) {
    vec2 uv = clamp(vec2(vWorldPoint.x, -vWorldPoint.z) / uMapMeters, 0.0, 1.0) * 149.0 / 256.0;
    float seen = mix(texture2D(uFogPrev, uv).r, texture2D(uFogCurr, uv).r, uFogAlpha);
    color = mix(color * 0.38 + vec3(0.05, 0.09, 0.13) * 0.2, color, smoothstep(0.45, 1.0, seen));
  }
  float body = clamp(mix(0.24, 0.62, fordClear) + 0.14 * fresnel + 0.14 * foam, 0.0, 0.76);
  gl_FragColor = lightLayer(color, shore * min(body + 0.5 * stirred, 0.86));
}`;
