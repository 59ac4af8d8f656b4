/*
 * Makes the material for a kind of debris, first with plain textures and later with painted ones.
 * The closure holds the current texture set, which assign puts into the material, so that meshes
 * keep the same material object when its surface is exchanged. A shader patch multiplies the
 * emissive light by the surface colour.
 */
import {
  DataTexture,
  LinearFilter,
  LinearMipmapLinearFilter,
  MeshStandardMaterial,
  NoColorSpace,
  RepeatWrapping,
  SRGBColorSpace,
  type Texture,
  Vector2,
} from 'three';
import { type DebrisStuff, type PaintedSurface, paintPlain } from '#client/assets/procedural-textures';
import { patchShader } from '#client/render/shader-patch';

interface DebrisLook {
  normalScale: number;
  roughness: number;
  metalness: number;
  /**
   * Strength of the environment's reflection. It has no effect without an environment map.
   */
  mirrored: number;
}

const LOOKS: Readonly<Record<DebrisStuff, DebrisLook>> = {
  stone: { normalScale: 1.15, roughness: 0.92, metalness: 0.06, mirrored: 0.55 },
  tile: { normalScale: 1.1, roughness: 0.78, metalness: 0.34, mirrored: 0.95 },
  crystal: { normalScale: 0.95, roughness: 0.18, metalness: 0.12, mirrored: 1.15 },
};

export interface DebrisMaterial {
  material: MeshStandardMaterial;
  /** Adds the detailed textures. Until then the material is plain. */
  applySurface(surface: PaintedSurface): void;
  /**
   * Frees the current textures and the material. The environment map stays with the caller.
   */
  dispose(): void;
}

/** White, for fragments that have their own colours. */
export function createDebrisMaterial(stuff: DebrisStuff, envMap: Texture | null): DebrisMaterial {
  const { normalScale, roughness, metalness, mirrored } = LOOKS[stuff];
  const envMapIntensity = envMap ? mirrored : 0;
  const material = new MeshStandardMaterial({ roughness, metalness, envMap, envMapIntensity });
  material.normalScale = new Vector2(normalScale, normalScale);
  // The patch multiplies this by the surface colour: (0.2, 0.6, 1) glows as (0.06, 0.18, 0.3).
  // Stone and tile keep a black emissive, which stays black.
  if (stuff === 'crystal') material.emissive.setScalar(0.3);
  glowInOwnHue(material);
  let textures = createTextureSet(paintPlain(stuff !== 'crystal'));
  assign();

  function assign(): void {
    material.map = textures.albedo;
    material.normalMap = textures.normal;
    material.roughnessMap = textures.roughness ?? null;
  }

  return {
    material,
    applySurface(surface) {
      // The old set is freed before the variable is overwritten, since nothing else here refers to
      // it afterwards.
      textures.dispose();
      textures = createTextureSet(surface);
      assign();
    },
    dispose() {
      textures.dispose();
      material.dispose();
    },
  };
}

/** All debris gets this, so that it shares one shader program, although only crystals glow. */
function glowInOwnHue(material: MeshStandardMaterial): void {
  // With one constant key, the patch must stay the same for every kind of debris.
  material.customProgramCacheKey = () => 'structure_debris_v2';
  material.onBeforeCompile = (shader) =>
    patchShader(shader, {
      fragment: [
        {
          anchor: '#include <emissivemap_fragment>',
          code: 'totalEmissiveRadiance *= diffuseColor.rgb;',
        },
      ],
    });
}

function createTextureSet({ size, ...painted }: PaintedSurface) {
  const albedo = toTexture(painted.albedo, size, true);
  const normal = toTexture(painted.normal, size, false);
  const roughness = painted.roughness && toTexture(painted.roughness, size, false);
  return {
    albedo,
    normal,
    ...(roughness && { roughness }),
    dispose() {
      for (const texture of [albedo, normal, roughness]) texture?.dispose();
    },
  };
}

function toTexture(texels: Uint8Array<ArrayBuffer>, size: number, isColor: boolean): DataTexture {
  // The default format is RGBA, so texels needs size × size × 4 bytes.
  const texture = new DataTexture(texels, size, size);
  // Normals and roughness are plain numbers, which sRGB decoding would distort.
  texture.colorSpace = isColor ? SRGBColorSpace : NoColorSpace;
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  // A DataTexture starts with nearest filtering and no mipmaps, so both have to be set.
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.generateMipmaps = true;
  // Without this, three.js does not upload the texels.
  texture.needsUpdate = true;
  return texture;
}
