import type { Sprite, WebGLProgramParametersWithUniforms } from 'three';
import { STRIP_LIGHTS } from '#client/effects/toolkit/effect-material';
import { createSpriteBillboard } from '#client/effects/toolkit/sprite-billboard';
import { createSilkRibbonMaterial, SILK_RIBBON } from '#client/effects/toolkit/strip-materials';

/**
 * A unit's ribbons and emblems are very thin when seen from the battle's camera, so they grow with the
 * distance, by this many metres for each metre.
 */
const LEAST_HALF_WIDTH = 0.0065;
const EMBLEM_GROWTH = 0.011;
/** Emblems are drawn this much closer to the camera, so that the unit's model does not hide them. */
const CLEARANCE_M = 0.6;

/** A material for ribbons that always face the camera and never become too thin to see. */
export function createRigSilk(...colors: Parameters<typeof createSilkRibbonMaterial>) {
  const silk = createSilkRibbonMaterial(...colors);
  silk.name = 'RigSilk';
  silk.uniforms.uDrawing!.value = RIG_SILK.index;
  return silk;
}

const RIG_SILK = STRIP_LIGHTS.add(
  SILK_RIBBON,
  /* glsl */ `
attribute vec3 aAcross;
void main() {
  vUv = uv;
  float edge = 2.0 * uv.y - 1.0;
  vec4 seen = modelViewMatrix * vec4(position - edge * aAcross, 1.0);
  vec3 along = mat3(modelViewMatrix) * cross(normal, aAcross);
  float least = ${LEAST_HALF_WIDTH} * length(seen.xyz) * (0.3 + 0.7 * sin(3.1415927 * uv.x));
  seen.xyz += edge * max(least, length(mat3(modelViewMatrix) * aAcross)) * normalize(cross(along, seen.xyz));
  gl_Position = projectionMatrix * seen;
}`,
);

export function createRigSprite(...look: Parameters<typeof createSpriteBillboard>): Sprite {
  const sprite = createSpriteBillboard(...look);
  sprite.material.name = 'RigSprite';
  sprite.material.onBeforeCompile = growWithDistance;
  return sprite;
}

/** Shapes that shrink to nothing are not enlarged. */
function growWithDistance(shader: WebGLProgramParametersWithUniforms): void {
  shader.vertexShader = shader.vertexShader.replace(
    'vec2 alignedPosition',
    /* glsl */ `float away = length(mvPosition.xyz);
    float nearer = max(0.5, 1.0 - ${CLEARANCE_M} / away);
    scale = nearer * (scale + ${EMBLEM_GROWTH} * away * min(vec2(1.0), scale / 0.2));
    mvPosition.xyz *= nearer;
    $&`,
  );
}
