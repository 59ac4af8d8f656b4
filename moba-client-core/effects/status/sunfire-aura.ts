/*
 * Draws a burning aura from two pieces: a flat rune circle for the glow and one mesh that holds
 * all flames. The flames' places, sizes and phases are computed once and stored as vertex
 * attributes. After that, only the clock changes, and the shaders derive flicker, sway and
 * breathing from it. The caller can scale the group, which moves the flames apart without
 * enlarging them.
 */
import { type BufferGeometry, Float32BufferAttribute } from 'three';
import {
  createFloor,
  createPartRig,
  createPiece,
  type PartRig,
  several,
} from '#client/effects/status/part-rig';
import { createRuneCircleMaterial } from '#client/effects/status/rune-circle';
import { createEffectMaterial, STATUS_LIGHTS } from '#client/effects/toolkit/effect-material';
import { around, createSurface, stripIndices } from '#client/effects/toolkit/strip-geometries';

const FLAMES = 12;
/**
 * Rows of two vertices per flame, so a flame has 10 vertices and 4 segments. More rows make its
 * bend smoother.
 */
const ROWS = 5;

/** A glow on the ground, and a ring of small flames that grow and shrink. */
export function createSunfireAuraRig(sizeM = 0.96): PartRig {
  const embers = createRuneCircleMaterial('sunfire', 0xf97316, 0xfef3c7, 0.44);
  embers.uniforms.uDeep.value.setHex(0x9a3412);
  const fire = createEffectMaterial({
    name: 'SunfireFlames',
    uniforms: { uTime: 0 },
    drawing: SUNFIRE_FLAME,
  });
  const flames = createPiece(createFlameRingGeometry(sizeM), fire, { order: 30 });
  // The stored positions all lie around the origin, and only the vertex shader moves them to the
  // ring. Culling would judge by those positions and could drop flames that are in view.
  flames.frustumCulled = false;
  const floor = createFloor(embers, { sideM: 2.28 * sizeM, y: 0.042, order: 14 });
  return createPartRig('vuz_sunfire_aura_group', [floor, flames], (t) => {
    // The two materials have separate clocks, which must stay equal for glow and flames to move
    // together.
    embers.uniforms.uTime.value = fire.uniforms.uTime.value = t;
  });
}

/** All flames are the same strip. The vertex shader places each at its position. */
function createFlameRingGeometry(sizeM: number): BufferGeometry {
  const flames = several(FLAMES, (k, angle) => {
    // Remainders give an uneven but repeatable ring, without random numbers. The shift lies
    // between -0.12 and about 0.1 radians, and the distance below between 0.6 and 0.96 of the
    // size: for flame 1, 7 % 5 is 2, which gives 0.78.
    const jitter = 0.24 * (((19 * k + 5) % 11) / 11 - 0.5);
    return {
      anchor: around(angle + jitter, sizeM * (0.6 + 0.09 * ((7 * k) % 5)), 0.025),
      meta: [0.14 + 0.022 * ((3 * k) % 4), 0.21 + 0.036 * ((5 * k) % 4), 1.618 * angle],
    };
  });
  // Goes up the strip in pairs, left then right. Corner 5 has `u` 1 and `v` 2 / 4, so it is the
  // right one at half height.
  const corners = several(2 * ROWS, (k) => ({ u: k % 2, v: Math.floor(k / 2) / (ROWS - 1) }));
  // The corners of one flame stay together, because the indices below add 10 for each flame.
  const vertices = flames.flatMap((flame) => corners.map((corner) => ({ ...flame, ...corner })));
  return createSurface(
    vertices.flatMap(({ u, v }) => [u - 0.5, v, 0]),
    vertices.flatMap(({ u, v }) => [u, v]),
    flames.flatMap((_, k) => stripIndices(ROWS - 1, corners.length * k)),
  )
    .setAttribute(
      'aAnchor',
      new Float32BufferAttribute(
        vertices.flatMap(({ anchor }) => anchor),
        3,
      ),
    )
    .setAttribute(
      'aMeta',
      new Float32BufferAttribute(
        vertices.flatMap(({ meta }) => meta),
        3,
      ),
    );
}

/**
 * `aMeta` holds a flame's width, height and phase. Its size is in metres and independent of the aura's scale.
 */
const SUNFIRE_VERTEX = /* glsl */ `
attribute vec3 aAnchor;
attribute vec3 aMeta;
varying float vBreath;
varying float vPhase;
void main() {
  vUv = uv;
  vPhase = aMeta.z;
  vBreath = (0.77 + 0.23 * sin(2.1 * uTime)) * (0.71 + 0.29 * sin(2.6 * uTime + vPhase));
  vec3 up = normalize(mix(viewMatrix[1].xyz, vec3(0.0, 1.0, 0.0), 0.25));
  vec4 seen = modelViewMatrix * vec4(aAnchor, 1.0);
  seen.xyz += up * position.y * aMeta.y * mix(0.64, 1.14, vBreath);
  seen.x += position.x * aMeta.x * mix(0.84, 1.1, vBreath) + 0.032 * position.y * position.y * sin(4.8 * uTime + vPhase);
  gl_Position = projectionMatrix * seen;
}`;

/**
 * The noise is multiplied by the height, so the foot of a flame stays in place while its tip
 * wavers. `width` falls from 1.02 at the foot to 0.02 at the top and gives the pointed shape.
 * `vBreath` stays between about 0.23 and 1, so its root is always defined and no flame goes out
 * completely.
 */
const SUNFIRE_FLAME = STATUS_LIGHTS.add(
  /* glsl */ `
varying float vBreath;
varying float vPhase;
void main() {
  float coarse = texture2D(uNoiseTex, vec2(0.3 * vUv.x + vPhase, 0.4 * vUv.y - 1.55 * uTime)).r;
  float fine = texture2D(uNoiseTex, vec2(0.5 * vUv.x - vPhase, 0.6 * vUv.y - 2.35 * uTime)).a;
  float off = abs(2.0 * vUv.x - 1.0 + (coarse + fine - 1.0) * 0.7 * vUv.y);
  float width = 1.02 - vUv.y * vUv.y;
  float mask = fall(0.6 * width, width, off) * rise(0.0, 0.2, vUv.y) * fall(0.7, 1.0, vUv.y) * erode(0.3 + fine, 0.6 * vUv.y);
  float alpha = min(0.7, mask * mix(0.24, 0.76, sqrt(vBreath)));
  if (alpha < 0.014) discard;
  float hot = 0.86 * bell(off, 0.28) * bell(vUv.y - 0.25, 0.18);
  vec3 color = mix(picked(0.86, 0.24, 0.04), picked(0.99, 0.58, 0.1), mask * mask * (1.0 - vUv.y));
  paint(mix(color, 1.1 * picked(1.0, 0.94, 0.74), hot), alpha, min(0.8, alpha * mix(0.84, 0.44, hot)));
}`,
  SUNFIRE_VERTEX,
);
