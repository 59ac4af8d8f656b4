/*
 * Turns bones by a wave that depends on the time and the clip, not on the time step. Each update
 * first takes back the last offset through the rest poses, then adds a new one and records the
 * result; without this order, offsets would pile up on bones that no clip writes.
 */
import { type Bone, Euler, type Object3D, Quaternion } from 'three';
import { type CapePhysicsRig, clothClipOf } from '#client/units/cloth/cloth-rig';
import { RestPoses } from '#client/units/cloth/rest-poses';

export const SWAYING_BONE = /^(plume|scarf)_/i;

const PLUME = { frequency: 2.8, amplitude: 0.055 };
const SCARF = { frequency: 3.4, amplitude: 0.068 };

const ANGLES = new Euler();
const OFFSET = new Quaternion();

/**
 * Sends a wave along each chain of plume and scarf bones. Their world matrices are updated when the model is
 * drawn.
 */
export function createPlumeSwayRig(_modelRoot: Object3D, bones: readonly Bone[]): CapePhysicsRig {
  const driven = bones.filter(({ name }) => SWAYING_BONE.test(name));
  const rest = new RestPoses(driven, 0.999998);
  // The number at the end of a name is the bone's place in its chain; a name without one counts as
  // 1.
  const links = driven.map((bone) => ({
    bone,
    ...(bone.name.startsWith('Plume_') ? PLUME : SCARF),
    isRight: /_R_/i.test(bone.name),
    place: Math.max(1, Number(/_(\d+)$/.exec(bone.name)?.[1] ?? 1)),
  }));
  let isDisposed = false;
  return {
    capeVertexCount: 0,
    capeBoneCount: bones.length,
    update(_dtSec, timeSec, clipName) {
      if (isDisposed) return;
      const clip = clothClipOf(clipName);
      const isRunning = clip === 'run' || clip === 'run_combat';
      const isFast = isRunning || clip === 'dash';
      const strength = isFast ? 1.55 : strengthOf(clip);
      rest.recall();
      for (const { bone, frequency, amplitude, isRight, place } of links) {
        // Each further bone lags by 0.72, so the wave runs along the chain. Plume_R_2 at 1 s in a
        // run gets 4.62 - 1.44 + 0.65 = 3.83.
        const phase = timeSec * frequency * (isFast ? 1.65 : 1) - 0.72 * place + (isRight ? 0.65 : 0);
        const reach = amplitude * place * strength;
        const aside = reach * Math.cos(1.47 * phase + 0.8) * (isRight ? 1 : -1);
        ANGLES.set(reach * Math.sin(phase) - (isRunning ? 0.05 * place : 0), 0.45 * aside, 0.65 * aside);
        bone.quaternion.multiply(OFFSET.setFromEuler(ANGLES));
      }
      rest.record();
    },
    dispose() {
      // A second call must not overwrite rotations written since the first.
      if (!isDisposed) rest.restore();
      isDisposed = true;
    },
  };
}

function strengthOf(clip: string): number {
  if (clip === 'death') return 0.08;
  return clip.startsWith('cast') || clip.startsWith('attack') ? 1.35 : 0.85;
}
