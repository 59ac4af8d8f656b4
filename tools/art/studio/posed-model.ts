import { AnimationMixer, type Texture } from 'three';
import { AssetManager } from '#client/assets/asset-manager';
import { choosePlatformAdapter } from '#client/platform/platform-adapter';
import { applyHeroMaterialLift, applySkinTint } from '#client/units/skins/hero-skin-material';
import { attachHeroWeapons } from '#client/units/weapons/weapon-attachment';

export interface ModelPose {
  /** An asset id. */
  model: string;
  /** Heroes have clips; other figures stand as they were sculpted. */
  clip?: string;
  /** Share of the clip that has played. */
  share?: number;
  skin?: string;
}

const STEP_SEC = 1 / 60;
const assets = new AssetManager({ platform: choosePlatformAdapter() });

/** A figure at one moment of a clip, with its weapons and cloth where that moment finds them. */
export async function poseModel({ model, clip, share = 0, skin }: ModelPose, envMap: Texture | null) {
  // Some beasts' names don't tell that they are beasts.
  const kind = assets.inferKindFromAssetId(model);
  const spec = kind === 'prop' ? { kind: 'monster' } : undefined;
  const { root, animations } = await assets.instantiateModel(model, spec);
  const played = animations.find(({ name }) => name === clip);
  if (!played) return { root };
  const heroId = model.replace(/^hero_/, '');
  const weapons = attachHeroWeapons(root, heroId, envMap);
  applyHeroMaterialLift(root, { heroId, darkLift: 0.65, ambientLift: 0.08, maxMetalness: 0.58 });
  applySkinTint(root, skin);
  const mixer = new AnimationMixer(root);
  mixer.clipAction(played).play();
  // Loops get a round to bring the cloth into motion.
  const seconds = played.duration * (share + (/^(run|walk|dash)$/.test(played.name) ? 1 : 0));
  for (let sec = 0; sec <= seconds; sec += STEP_SEC) {
    mixer.setTime(sec);
    weapons?.update?.(sec > 0 ? STEP_SEC : 0, sec, clip);
  }
  return { root, weapons };
}
