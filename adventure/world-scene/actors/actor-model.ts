/*
 * Loads the model of an actor and makes it ready for the scene. fetchActorModel chooses between a
 * skin's own model and the default one, and ActorModel then changes the loaded instance in place.
 * The steps of its constructor build on each other: measuring, attaching weapons, scaling,
 * grounding, and only then creating the motion and recording the glow. The owner drives `motion`
 * and `weapons` itself and calls `dispose` at the end.
 */
import { Box3, Color, type MeshStandardMaterial, type Object3D, type Texture } from 'three';
import { type ActorMotion, ClipMotion } from '#adventure/world-scene/actors/actor-clips';
import { beastLooks } from '#adventure/world-scene/actors/beast-looks';
import { SculptedMotion } from '#adventure/world-scene/actors/sculpted-motion';
import type { ModelLod } from '#client/assets/asset-catalog';
import type { AssetManager, ModelInstance } from '#client/assets/asset-manager';
import { disposeModel, litMaterialsOf } from '#client/units/models/model-copies';
import { prepareSkinnedMeshes } from '#client/units/models/model-surfaces';
import { applyHeroMaterialLift, applySkinTint } from '#client/units/skins/hero-skin-material';
import { attachHeroWeapons, type HeroWeaponAttachment } from '#client/units/weapons/weapon-attachment';

export interface ActorAppearance {
  assetId: string;
  heroId?: string;
  skinId?: string;
  scale: number;
}

export interface ModelSurroundings {
  envMap: Texture | null;
  castShadow: boolean;
}

const HERO_PREFIX = 'hero_';
const HERO_LIFT = { darkLift: 0.8, ambientLift: 0.11, maxMetalness: 0.45, envMapIntensity: 1.15 };
/**
 * Bosses are enlarged by the adventures, while some models are giants already. Models taller than this are
 * scaled half-way towards it.
 */
const CREATURE_HEIGHT_M = 1.9;
const FARTHEST_FEET_M = 5;
const WHITE = new Color(0xffffff);

export function normalizeWorldAssetId(assetId: string): string {
  // The keys of beastLooks are lower case, so an id that skipped this step could miss its look.
  return assetId.trim().toLowerCase();
}

export function heroIdOfAsset(assetId: string): string | undefined {
  return assetId.startsWith(HERO_PREFIX) ? assetId.slice(HERO_PREFIX.length) : undefined;
}

/** Loads the skin's own model if there is one, otherwise the default one. */
export async function fetchActorModel(
  assets: AssetManager,
  { assetId, heroId, skinId }: ActorAppearance,
  lod: ModelLod,
): Promise<ModelInstance> {
  if (heroIdOfAsset(assetId) && skinId && !skinId.endsWith('_classic')) {
    await assets.loadManifest();
    // Skin ids come with or without the prefix; both forms lead to the same asset id.
    const skinAssetId = heroIdOfAsset(skinId) ? skinId : HERO_PREFIX + skinId;
    if (assets.hasModelFile(skinAssetId))
      return assets.instantiateModel(skinAssetId, { kind: 'hero', heroId }, lod);
  }
  const kind = assets.inferKindFromAssetId(assetId);
  return assets.instantiateModel(
    assetId,
    { kind: kind === 'hero' || kind === 'minion' ? kind : 'monster', heroId, look: beastLooks.get(assetId) },
    lod,
  );
}

/** A model prepared for an actor: with the right size, weapons and lighting, and its feet on the ground. */
export class ActorModel {
  readonly root: Object3D;
  readonly heightM: number;
  readonly motion: ActorMotion;
  readonly weapons: HeroWeaponAttachment | null = null;
  private readonly glows: { material: MeshStandardMaterial; emissive: Color; intensity: number }[];

  constructor(
    instance: ModelInstance,
    appearance: ActorAppearance,
    { envMap, castShadow }: ModelSurroundings,
  ) {
    const { root, animations, isFallback } = instance;
    const { assetId, heroId, skinId } = appearance;
    const isHero = heroIdOfAsset(assetId) !== undefined;
    this.root = root;
    root.traverse((object) => {
      object.castShadow = castShadow;
      object.receiveShadow = true;
    });
    for (const material of envMap ? litMaterialsOf(root) : []) {
      // Heroes get a fixed intensity, while other models are only capped: 1 becomes 0.72, but 0.3
      // stays 0.3.
      material.envMap = envMap;
      material.envMapIntensity = isHero
        ? HERO_LIFT.envMapIntensity
        : Math.min(0.72, material.envMapIntensity);
    }
    // Measured before weapons and scaling, so a long weapon does not add to the height, and the
    // limits must be multiplied by `scale` below.
    const { min, max } = new Box3().setFromObject(root);
    // Weapons are attached first, so that they are scaled together with the hero.
    if (isHero && heroId && !isFallback) {
      prepareSkinnedMeshes(root);
      this.weapons = attachHeroWeapons(root, heroId, envMap);
      applyHeroMaterialLift(root, { ...HERO_LIFT, heroId });
      // The tint is for skins shown on the default model. If the skin's own model was loaded, the
      // asset ids differ.
      if (skinId && instance.assetId === assetId) applySkinTint(root, skinId);
    }
    // Only generated creatures are shrunk. With a top at 7.6 m, the factor is sqrt(1.9 / 7.6) =
    // 0.5, which gives 3.8 m before the actor's own scale; one of 1.5 m keeps its size.
    const scale =
      appearance.scale * (isFallback && !isHero ? Math.min(1, Math.sqrt(CREATURE_HEIGHT_M / max.y)) : 1);
    root.scale.multiplyScalar(scale);
    this.heightM = (max.y - min.y) * scale;
    // Feet at -0.2 m with a scale of 1.5 raise the model by 0.3 m. Offsets of 5 m or more are left
    // alone. This has to precede the motion, as SculptedMotion takes the current height as its
    // rest position.
    if (Math.abs(min.y * scale) < FARTHEST_FEET_M) root.position.y -= min.y * scale;
    this.motion =
      animations.length > 0 || !isFallback
        ? new ClipMotion(root, animations)
        : new SculptedMotion(root, assetId);
    // Recorded after the material changes above, so that a flash ends with the lifted and tinted
    // look. The colour is cloned because setFlashing overwrites the material's own.
    this.glows = litMaterialsOf(root).map((material) => ({
      material,
      emissive: material.emissive.clone(),
      intensity: material.emissiveIntensity,
    }));
  }

  setFlashing(isFlashing: boolean): void {
    for (const { material, emissive, intensity } of this.glows) {
      material.emissive.copy(isFlashing ? WHITE : emissive);
      material.emissiveIntensity = isFlashing ? 0.55 : intensity;
    }
  }

  dispose(): void {
    this.weapons?.dispose();
    this.motion.dispose();
    disposeModel(this.root.removeFromParent(), 'copied');
  }
}
