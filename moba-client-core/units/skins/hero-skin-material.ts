/*
 * Adjusts the look of a hero's materials in place, through a brightness lift, a skin tint and the
 * team's cloth colour. Textured materials get a shader extension whose uniforms are kept in
 * `userData`, so that lift and tint write to the same objects. Plain materials are changed through
 * their own colour, metalness and roughness. The first tint stores a snapshot of these values, and
 * each later tint starts from it, so lasting changes to them belong before the first tint.
 */
import { Color, type IUniform, MathUtils, type Mesh, MeshStandardMaterial, type Object3D } from 'three';
import { type FigureSide, SIDE_CLOTH } from '#client/assets/fallback/figure-palette';
import { isUnderWeaponNode } from '#client/effects/toolkit/weapon-nodes';
import { patchShader } from '#client/render/shader-patch';
import { litMaterialsOf } from '#client/units/models/model-copies';
import {
  getSkinTintPreset,
  HERO_MATERIAL_LIFT_SCALES,
  type SkinTintPreset,
} from '#client/units/skins/skin-tint-presets';

/**
 * The material's `userData` and the compiled shader hold these same objects. Change `value` and
 * never replace an entry, or the shader stops following.
 */
export interface HeroSkinShaderUniforms extends Record<string, IUniform> {
  uSkinTint: IUniform<Color>;
  uSkinStrength: IUniform<number>;
  uHeroDarkLift: IUniform<number>;
  uHeroAmbientLift: IUniform<number>;
  uHeroAlbedoScale: IUniform<number>;
}

/** How much a hero's dark and shaded surfaces are brightened. */
export interface HeroMaterialLiftOptions {
  heroId?: string;
  darkLift?: number;
  ambientLift?: number;
  /**
   * An upper limit: materials that are less metallic keep their value.
   */
  maxMetalness?: number;
  envMapIntensity?: number;
}

/** Name of the material of a hero's sash and ribbons, which take the team's colour in battle. */
export const SIDE_CLOTH_MATERIAL = 'side_cloth';

/** Brightens dark textures so that they stay readable. May be called repeatedly. */
export function applyHeroMaterialLift(root: Object3D, options: HeroMaterialLiftOptions = {}): void {
  const { heroId = '', darkLift = 0.78, ambientLift = 0.11, maxMetalness, envMapIntensity } = options;
  // `HERO_pk_jianxian` becomes `pk_jianxian`, the form in which the scales are stored. A hero
  // without an entry gets factor 1 throughout.
  const heroKey = heroId
    .trim()
    .toLowerCase()
    .replace(/^hero_/, '');
  const scales = HERO_MATERIAL_LIFT_SCALES.get(heroKey);
  for (const material of litMaterialsOf(root)) {
    if (maxMetalness !== undefined) material.metalness = Math.min(material.metalness, maxMetalness);
    if (envMapIntensity !== undefined) material.envMapIntensity = envMapIntensity * (scales?.envScale ?? 1);
    // Plain materials stop here, so they never get the shader extension from the lift.
    if (!material.map) continue;
    // Trims and sashes are long and narrow, so their textures would blur lengthwise.
    material.map.anisotropy = 8;
    const uniforms = ensureHeroSkinShader(material);
    uniforms.uHeroDarkLift.value = darkLift * (scales?.darkLiftScale ?? 1);
    uniforms.uHeroAmbientLift.value = ambientLift * (scales?.ambientLiftScale ?? 1);
    uniforms.uHeroAlbedoScale.value = scales?.albedoScale ?? 1;
  }
}

/**
 * Recolours everything except the weapons. Null restores the model's own colours. Tints replace each other
 * and don't add up.
 */
export function applySkinTint(root: Object3D, skinId: string | null | undefined): SkinTintPreset {
  const preset = getSkinTintPreset(skinId);
  root.traverse((node) => {
    const { material } = node as Partial<Mesh>;
    if (!material || isUnderWeaponNode(node, root)) return;
    // A mesh may carry one material or an array. Materials of other types are skipped, since
    // `tint` needs metalness and roughness.
    for (const one of [material].flat()) if (one instanceof MeshStandardMaterial) tint(one, preset);
  });
  return preset;
}

/** Must be called before the first tint, which stores the current colours as the originals. */
export function applySideColor(root: Object3D, side: FigureSide): void {
  for (const material of litMaterialsOf(root)) {
    if (material.name === SIDE_CLOTH_MATERIAL) material.color.set(SIDE_CLOTH[side]);
  }
}

/** Extends the material's shader once. After that, brightness and tint only change uniforms. */
export function ensureHeroSkinShader(material: MeshStandardMaterial): HeroSkinShaderUniforms {
  const known: HeroSkinShaderUniforms | undefined = material.userData.__skinShaderUniforms;
  if (known) return known;
  // These values are neutral: until a lift or tint writes to them, the added code leaves the
  // colours as they are.
  const uniforms: HeroSkinShaderUniforms = {
    uSkinTint: { value: new Color(0xffffff) },
    uSkinStrength: { value: 0 },
    uHeroDarkLift: { value: 0 },
    uHeroAmbientLift: { value: 0 },
    uHeroAlbedoScale: { value: 1 },
  };
  material.userData.__skinShaderUniforms = uniforms;
  // Assigning the hook replaces the one before it, so that one is kept and run first.
  const earlierHook = material.onBeforeCompile;
  material.onBeforeCompile = (shader, renderer) => {
    earlierHook.call(material, shader, renderer);
    patchShader(shader, {
      uniforms,
      fragment: [
        { anchor: '#include <common>', code: DECLARATIONS },
        { anchor: '#include <map_fragment>', code: 'diffuseColor.rgb = dressHero(diffuseColor.rgb);' },
        { anchor: '#include <emissivemap_fragment>', code: AMBIENT_LIFT },
      ],
    });
  };
  // Three.js may share a compiled program between materials with equal keys. The inserted code
  // must therefore be the same for all of them, and differences belong in uniforms.
  material.customProgramCacheKey = () => 'moba_hero_pbr_v3';
  // A material that has already been drawn would otherwise keep its old program.
  material.needsUpdate = true;
  return uniforms;
}

/**
 * Plain numbers and not `Color` objects, which `tint` changes in place.
 */
interface BaseSkinSnapshot {
  colorHex: number;
  emissiveHex: number;
  emissiveIntensity: number;
  metalness: number;
  roughness: number;
}

function tint(material: MeshStandardMaterial, preset: SkinTintPreset): void {
  const { tintHex, tintStrength, metalnessDelta, roughnessDelta } = preset;
  // Must come first, or the new tint would build on the previous one.
  returnToBase(material);
  if (material.map) {
    const uniforms = ensureHeroSkinShader(material);
    uniforms.uSkinTint.value.set(tintHex);
    uniforms.uSkinStrength.value = tintStrength;
  } else {
    // Strength 0.42 moves the colour 0.55 * 0.42 = 23% of the way to the tint. Strength 0 leaves
    // it unchanged.
    material.color.lerp(new Color(tintHex), 0.55 * tintStrength);
  }
  // A missing or zero delta also skips the clamp, so the classic preset restores even values
  // outside the range. With a map, the value is only a factor on the texture and is left alone.
  if (metalnessDelta && !material.metalnessMap) {
    material.metalness = MathUtils.clamp(material.metalness + metalnessDelta, 0.05, 0.78);
  }
  if (roughnessDelta && !material.roughnessMap) {
    material.roughness = MathUtils.clamp(material.roughness + roughnessDelta, 0.22, 0.92);
  }
}

function returnToBase(material: MeshStandardMaterial): void {
  const { color, emissive, emissiveIntensity, metalness, roughness, userData } = material;
  // Taken once. Whatever changes these five values afterwards is undone by the next tint.
  userData.__baseSkinSnap ??= {
    colorHex: color.getHex(),
    emissiveHex: emissive.getHex(),
    emissiveIntensity,
    metalness,
    roughness,
  } satisfies BaseSkinSnapshot;
  const { colorHex, emissiveHex, ...values }: BaseSkinSnapshot = userData.__baseSkinSnap;
  material.setValues({ color: colorHex, emissive: emissiveHex, ...values });
}

/**
 * `dressHero` scales the colour, then lifts dark tones, then tints, so the tint sees the lifted
 * colour. The lift is full for luma 0.018 to 0.045 and ends at 0.22: with 0.78, a luma of 0.03 is
 * multiplied by 1.78. `tintHero` leaves skin tones 6% of the strength and pulls the result back
 * towards the luma it had before.
 */
const DECLARATIONS = /* glsl */ `
uniform vec3 uSkinTint;
uniform float uSkinStrength;
uniform float uHeroDarkLift;
uniform float uHeroAmbientLift;
uniform float uHeroAlbedoScale;

float heroLuma(vec3 c) { return dot(c, vec3(0.2126, 0.7152, 0.0722)); }

// Faces and hands keep their colour, black stays black, and nothing gets much lighter or darker.
vec3 tintHero(vec3 c) {
  float most = max(c.r, max(c.g, c.b));
  float saturation = most > 0.001 ? (most - min(c.r, min(c.g, c.b))) / most : 0.0;
  float luma = heroLuma(c);
  float flesh = smoothstep(0.018, 0.095, c.r - c.g) * smoothstep(0.005, 0.052, c.g - c.b)
    * smoothstep(0.08, 0.22, c.r) * (1.0 - smoothstep(0.62, 0.80, saturation));
  float k = uSkinStrength * (1.0 - 0.94 * flesh) * smoothstep(0.012, 0.075, luma);
  if (k <= 0.001) return c;
  vec3 tinted = c * mix(vec3(1.0), 1.18 * uSkinTint, k);
  return mix(c, tinted * clamp(luma / max(0.0001, heroLuma(tinted)), 0.74, 1.24), k);
}

vec3 dressHero(vec3 c) {
  if (abs(uHeroAlbedoScale - 1.0) > 0.001) c *= uHeroAlbedoScale;
  if (uHeroDarkLift > 0.001) {
    float luma = heroLuma(c);
    c *= 1.0 + uHeroDarkLift * smoothstep(0.003, 0.018, luma) * (1.0 - smoothstep(0.045, 0.22, luma));
  }
  return uSkinStrength > 0.001 ? tintHero(c) : c;
}`;

/**
 * Added as emitted light, so it also shows where no lamp reaches. It is strongest for luma 0.02 to
 * 0.18 and ends at 0.52, which spares bright cloth. It needs `heroLuma` from `DECLARATIONS`.
 */
const AMBIENT_LIFT = /* glsl */ `
if (uHeroAmbientLift > 0.001) {
  float luma = heroLuma(diffuseColor.rgb);
  float shaded = smoothstep(0.003, 0.020, luma) * (1.0 - smoothstep(0.18, 0.52, luma));
  totalEmissiveRadiance += diffuseColor.rgb * uHeroAmbientLift * shaded;
}`;
