import { AnimationMixer, type Texture } from 'three';
import { beastLooks } from '#adventure/world-scene/actors/beast-looks';
import type { ModelLod } from '#client/assets/asset-catalog';
import { AssetManager } from '#client/assets/asset-manager';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';
import { applyHeroMaterialLift, applySkinTint } from '#client/units/skins/hero-skin-material';
import { attachHeroWeapons } from '#client/units/weapons/weapon-attachment';

export interface ModelPose {
  /** An asset id. */
  model: string;
  /** Only heroes have clips; other figures keep the pose in which they were modelled. */
  clip?: string;
  /** Position in the clip, from 0 to 1. */
  share?: number;
  skin?: string;
  lod?: ModelLod;
}

const STEP_SEC = 1 / 60;
const assets = new AssetManager({ platform: choosePlatformAdapter() });

/** Shows a figure at one moment of a clip, with its weapons and with its cloth as it moves by then. */
export async function poseModel({ model, clip, share = 0, skin, lod }: ModelPose, envMap: Texture | null) {
  // For some animals, the name does not say what they are.
  const kind = assets.inferKindFromAssetId(model);
  const spec = kind === 'prop' ? { kind: 'monster', look: beastLooks.get(model) } : undefined;
  const { root, animations } = await assets.instantiateModel(model, spec, lod);
  const played = animations.find(({ name }) => name === clip);
  if (!played) return { root };
  const heroId = model.replace(/^hero_/, '');
  const weapons = attachHeroWeapons(root, heroId, envMap);
  applyHeroMaterialLift(root, { heroId, darkLift: 0.65, ambientLift: 0.08, maxMetalness: 0.58 });
  applySkinTint(root, skin);
  const mixer = new AnimationMixer(root);
  mixer.clipAction(played).play();
  // Looped clips play one more round first, so that the cloth is in motion.
  const seconds = played.duration * (share + (/^(run|walk|dash)$/.test(played.name) ? 1 : 0));
  for (let sec = 0; sec <= seconds; sec += STEP_SEC) {
    mixer.setTime(sec);
    weapons?.update?.(sec > 0 ? STEP_SEC : 0, sec, clip);
  }
  return { root, weapons };
}
