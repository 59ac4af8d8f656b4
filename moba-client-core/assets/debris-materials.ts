import { MeshStandardMaterial, type Texture } from 'three';

/** White, for fragments that bring their colours with them. They are too small on the screen to show a texture. */
export function createStructureDebrisMaterials(envMap: Texture | null) {
  const lit = (roughness: number, metalness: number, mirrored: number) =>
    new MeshStandardMaterial({ roughness, metalness, envMap, envMapIntensity: envMap ? mirrored : 0 });
  const crystal = lit(0.18, 0.12, 1.15);
  crystal.emissive.setScalar(0.3);
  crystal.customProgramCacheKey = () => 'structure_debris_crystal_emissive_v1';
  crystal.onBeforeCompile = (shader) => {
    const stage = '#include <emissivemap_fragment>';
    shader.fragmentShader = shader.fragmentShader.replace(
      stage,
      `${stage}\ntotalEmissiveRadiance *= diffuseColor.rgb;`,
    );
  };
  return { stone: lit(0.92, 0.06, 0.55), tile: lit(0.78, 0.34, 0.95), crystal };
}
