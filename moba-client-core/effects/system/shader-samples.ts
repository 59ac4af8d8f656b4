/*
 * Builds lists of scene objects, one from each listed kind of effect, for a caller that wants
 * their shaders ready before the effects appear. A kind makes its sample through its own `create`,
 * so the sample carries the same sort of material as the effect in play. Objects without such a
 * kind are built by hand with plain values. Nothing here adds the objects to a scene or disposes
 * of them, so the caller owns that.
 */
import { Mesh, type Object3D } from 'three';
import { BOW } from '#client/effects/heroes/style/forms';
import { GROUND_MARK } from '#client/effects/heroes/style/ground-mark';
import { SHOT } from '#client/effects/heroes/style/shots';
import { SOLID } from '#client/effects/heroes/style/solids';
import { createShieldDomeMaterial } from '#client/effects/status/shield-dome';
import {
  AREA_RING,
  HEALTH_RELIC,
  OWN_CURTAIN,
  SCANNER,
  STRIKE_MARK,
} from '#client/effects/system/area-shapes';
import { createLeash } from '#client/effects/system/camp-leashes';
import { MARKER_KINDS } from '#client/effects/system/command-feedback';
import { ENERGY_BEAM } from '#client/effects/system/energy-beam';
import { HEAL_CROSS } from '#client/effects/system/heal-crosses';
import { HIT_FLASH } from '#client/effects/system/hit-impact';
import { MISSILE_KINDS } from '#client/effects/system/live-missiles';
import { DOME, PILLAR, WAVE_KINDS } from '#client/effects/system/pooled-shapes';
import { SHAPES } from '#client/effects/system/shared-shapes';
import { SLASH_RIBBON } from '#client/effects/system/slash-ribbon';
import { LOCK_LINE } from '#client/effects/system/turret-lock-lines';
import { createRangeRing } from '#client/effects/system/turret-ranges';
import { createLightningBoltGeometry } from '#client/effects/toolkit/lightning-geometry';
import { createLightningStrikeMaterial } from '#client/effects/toolkit/strip-materials';

/**
 * One of each object that the effect system draws, so that their shaders are compiled in advance and kept.
 */
export function createShaderSamples(): Object3D[] {
  // The spread lists bring in their own new members, but a kind that stands alone has to be added
  // here by hand. Otherwise its shader may first be compiled when the effect appears in play.
  const kinds = [
    ...WAVE_KINDS,
    ...MARKER_KINDS,
    ...MISSILE_KINDS,
    GROUND_MARK,
    SOLID,
    SHOT,
    BOW,
    SLASH_RIBBON,
    ENERGY_BEAM,
    HIT_FLASH,
    HEAL_CROSS,
    LOCK_LINE,
    AREA_RING,
    STRIKE_MARK,
    SCANNER,
    HEALTH_RELIC,
    OWN_CURTAIN,
  ];
  const range = createRangeRing({ id: 0, x: 0, y: 0, radiusM: 8, state: 'danger', alpha: 0.5 });
  // The monster stands 300 units from its home, so the two ends of the sample do not coincide.
  const leash = createLeash(undefined, {
    id: '',
    homeX: 0,
    homeY: 0,
    leashRadiusM: 6,
    state: 'resetting',
    monsterX: 300,
    monsterY: 0,
  });
  return [...kinds.map((kind) => kind.create().root), range.mesh, leash.root];
}

/** One of each object that heroes' skills need outside a match. That takes only a few shaders. */
export function createSkillSamples(): Object3D[] {
  const kinds = [GROUND_MARK, SOLID, BOW, SLASH_RIBBON, ENERGY_BEAM, HIT_FLASH, DOME, PILLAR];
  const bolt = new Mesh(createLightningBoltGeometry(4), createLightningStrikeMaterial());
  // The geometry is the one in `SHAPES`, not a copy, so anything that changes it also changes the
  // effects that draw it.
  const shield = new Mesh(SHAPES.projHaloGeo, createShieldDomeMaterial('damage', 0xffffff));
  return [...kinds.map((kind) => kind.create().root), bolt, shield];
}
