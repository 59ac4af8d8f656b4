/*
 * Picks the cloth rig by hero id, finds swaying bones by name, and joins both results behind one
 * interface. Callers get null when neither rig exists, the single rig itself when only one does,
 * and otherwise a wrapper that passes each call on to both.
 */
import type { Object3D } from 'three';
import { bonesOf } from '#client/units/animation/foot-grounding';
import { createCapeRig } from '#client/units/cloth/cape-rig';
import type { CapePhysicsRig } from '#client/units/cloth/cloth-rig';
import { createPlumeSwayRig, SWAYING_BONE } from '#client/units/cloth/plume-rig';
import { createKasayaSleeveRig } from '#client/units/cloth/sleeve-rig';

/**
 * One rig for everything on a hero that swings: a cape or the monk's sleeve, and plumes, hair and ribbons.
 */
export function createCapePhysicsRig(modelRoot: Object3D, heroId: string): CapePhysicsRig | null {
  // Outer spaces and letter case in the id do not matter, so " TangSeng" selects the sleeve too.
  const isMonk = heroId.trim().toLowerCase() === 'tangseng';
  const cloth = isMonk ? createKasayaSleeveRig(modelRoot) : createCapeRig(modelRoot);
  const swaying = bonesOf(modelRoot).filter(({ name }) => SWAYING_BONE.test(name));
  const plumes = swaying.length > 0 ? createPlumeSwayRig(modelRoot, swaying) : null;
  if (!cloth || !plumes) return cloth ?? plumes;
  return {
    capeVertexCount: cloth.capeVertexCount,
    capeBoneCount: cloth.capeBoneCount + plumes.capeBoneCount,
    update(dtSec, timeSec, clipName) {
      plumes.update(dtSec, timeSec, clipName);
      cloth.update(dtSec, timeSec, clipName);
    },
    dispose() {
      plumes.dispose();
      cloth.dispose();
    },
  };
}
