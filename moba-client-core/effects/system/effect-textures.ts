/*
 * Hands out one set of sign textures, built together on the first call and returned again on later
 * calls, so effects that show the same sign share one texture object.
 */
import { type DataTexture, SRGBColorSpace } from 'three';
import { createAwaitedTexture } from '#client/effects/toolkit/awaited-textures';
import type { SignName } from '#client/effects/toolkit/sign-pictures';

let textures: Record<SignName, DataTexture> | undefined;

/** The textures are created when they are first needed. */
export function getEffectTextures(): Record<SignName, DataTexture> {
  textures ??= {
    turretCrosshairTex: createSign('turretCrosshairTex'),
    runeCircleTex: createSign('runeCircleTex'),
    scannerRadarTex: createSign('scannerRadarTex'),
    scannerSweepTex: createSign('scannerSweepTex'),
    scannerBeamTex: createSign('scannerBeamTex'),
    healCrossTex: createSign('healCrossTex'),
  };
  return textures;
}

function createSign(name: SignName): DataTexture {
  const texture = createAwaitedTexture(name);
  // The pictures hold display colours, so three.js has to convert them to linear values when it
  // samples them.
  texture.colorSpace = SRGBColorSpace;
  return texture;
}
