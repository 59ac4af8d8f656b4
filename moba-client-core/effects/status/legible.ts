import { Sprite } from 'three';
import { STRIP_LIGHTS } from '#client/effects/toolkit/effect-material';
import { getSpriteTexture, type VfxSpriteKey } from '#client/effects/toolkit/sprite-textures';
import { createSilkRibbonMaterial, SILK_RIBBON } from '#client/effects/toolkit/strip-materials';
import { EmblemMaterial } from '#client/render/emblem-layers';

/**
 * A unit's ribbons are very thin when seen from the battle's camera, so they grow with the distance, by this
 * many metres for each metre.
 */
const LEAST_HALF_WIDTH = 0.0065;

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

/** A painted emblem that faces the camera, with its size in metres. */
export function createRigSprite(
  key: VfxSpriteKey,
  width: number,
  height: number,
  opacity: number,
  renderOrder: number,
): Sprite {
  const sprite = new Sprite(new EmblemMaterial(getSpriteTexture(key), true));
  sprite.material.opacity = opacity;
  sprite.scale.set(width, height, 1);
  sprite.renderOrder = renderOrder;
  return sprite;
}
