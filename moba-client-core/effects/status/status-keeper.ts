import { Group } from 'three';
import type { Part } from '#client/effects/status/part-rig';
import { StatusVfxRig, type StatusVfxRigOptions } from '#client/effects/status/status-rig';
import { createDefaultStatusVfxState, type StatusVfxState } from '#client/effects/status/status-state';
import { createTrueSightVisionRig } from '#client/effects/status/true-sight-eye';
import { compileLater } from '#client/render/shader-prewarm';

/**
 * Together these states use all shaders of the status effects. Ice hides the vines, so each has its own
 * state.
 */
const SAMPLES: readonly Partial<StatusVfxState>[] = [
  {
    shieldType: 'universal',
    isRooted: true,
    isBurning: true,
    isPoisoned: true,
    isExhausted: true,
    hasSunfire: true,
    hasRedBuff: true,
    hasteMoving: true,
    dragonSoul: 'mountain',
    channelMode: 'recall',
  },
  { isFrozen: true, isStasis: true },
];

/**
 * A hidden unit that has had every status. Added to the scene, it causes all shaders to be compiled during
 * loading and keeps them while units come and go. `options` are those of the view's other effects.
 */
export function createStatusKeeper(options: StatusVfxRigOptions = {}): Part {
  const group = new Group();
  group.name = 'StatusKeeper';
  group.visible = false;
  compileLater(group);
  const rig = new StatusVfxRig(group, options);
  for (const sample of SAMPLES) rig.sync({ ...createDefaultStatusVfxState(), ...sample }, 0, 0);
  const eye = createTrueSightVisionRig();
  group.add(eye.group);
  return {
    group,
    dispose() {
      group.removeFromParent();
      rig.dispose();
      eye.dispose();
    },
  };
}
