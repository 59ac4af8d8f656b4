import { Sprite, SpriteMaterial } from 'three';
import { getSpriteTexture, type VfxSpriteKey } from '#client/effects/toolkit/sprite-textures';

/**
 * A painted icon that faces the camera, with its size in metres. The owner releases its material, but never
 * its texture or geometry.
 */
export function createSpriteBillboard(
  key: VfxSpriteKey,
  width: number,
  height = width,
  opacity = 1,
  renderOrder = 40,
  depthTest = true,
): Sprite {
  const map = getSpriteTexture(key);
  const sprite = new Sprite(
    new SpriteMaterial({ map, transparent: true, opacity, depthWrite: false, depthTest, fog: false }),
  );
  sprite.scale.set(width, height, 1);
  sprite.renderOrder = renderOrder;
  return sprite;
}
