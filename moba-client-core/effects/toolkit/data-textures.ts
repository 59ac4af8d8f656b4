import { ClampToEdgeWrapping, type DataTexture, RepeatWrapping } from 'three';
import { createAwaitedTexture } from '#client/effects/toolkit/awaited-textures';

/** Each texture contains four independent patterns, so that a shader gets four inputs with one read. */
export interface SharedVfxTextures {
  /** Clouds, veins, brush strokes, and the pattern by which shapes dissolve. */
  readonly noiseTex: DataTexture;
  /** Patterns for a disc: cracks, rings of runes, a radial gradient, burn marks. */
  readonly runeCrackTex: DataTexture;
  /** Edges of cells, a band of diamonds, noise, and filled cells. */
  readonly hexGridTex: DataTexture;
}

let shared: SharedVfxTextures | undefined;

/** Created when they are first needed, and never released. */
export function getSharedVfxTextures(): SharedVfxTextures {
  shared ??= {
    noiseTex: createField('noiseTex', RepeatWrapping),
    runeCrackTex: createField('runeCrackTex', ClampToEdgeWrapping),
    hexGridTex: createField('hexGridTex', RepeatWrapping),
  };
  return shared;
}

function createField(name: keyof SharedVfxTextures, wrapping: DataTexture['wrapS']): DataTexture {
  const texture = createAwaitedTexture(name);
  texture.wrapS = texture.wrapT = wrapping;
  return texture;
}
