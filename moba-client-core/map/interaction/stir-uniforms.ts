import { Vector4 } from 'three';

/** Units that shaders follow, pressed places in bushes, and rings on the water. */
export const STIR_LIMITS = { units: 16, bushTrails: 24, waterRipples: 16 };

/**
 * What units do to plants and water, as shaders read it. One record for each map: every material binds these very
 * objects, so that one write per frame reaches them all. Places are scene metres.
 */
export interface StirUniforms {
  /** Smoothed place of a unit, and its radius. Shaders: `uUnitPos`, `uWaterUnitPos`. */
  unitPositionsUniform: { value: Vector4[] };
  /** Direction x and z, speed (1 is a run) and presence. Shaders: `uUnitVel`, `uWaterUnitVel`. */
  unitVelocitiesUniform: { value: Vector4[] };
  /** x, z, radius and how far the blades bend. Shaders: `uBushTrailPos`. */
  bushTrailPosUniform: { value: Vector4[] };
  /** Direction x and z, how flat the blades lie, and how they spring back. Shaders: `uBushTrailDir`. */
  bushTrailDirUniform: { value: Vector4[] };
  /** x, z, age as a share of its life, and the radius it grows to. Shaders: `uWaterRipplePos`. */
  waterRipplePosUniform: { value: Vector4[] };
  /** Direction x and z, strength and speed. Shaders: `uWaterRippleMeta`. */
  waterRippleMetaUniform: { value: Vector4[] };
}

/** What a slot without a unit or a stamp holds: far away and without effect. */
export const EMPTY_STIR: Readonly<Record<keyof StirUniforms, readonly [number, number, number, number]>> = {
  unitPositionsUniform: [9999, 0, 9999, 0],
  unitVelocitiesUniform: [0, 0, 0, 0],
  bushTrailPosUniform: [9999, 9999, 0, 0],
  bushTrailDirUniform: [1, 0, 0, 0],
  waterRipplePosUniform: [9999, 9999, 1, 1],
  waterRippleMetaUniform: [1, 0, 0, 0],
};

export function createStirUniforms(): StirUniforms {
  const { units, bushTrails, waterRipples } = STIR_LIMITS;
  const empty = (name: keyof StirUniforms, count: number) => ({
    value: Array.from({ length: count }, () => new Vector4(...EMPTY_STIR[name])),
  });
  return {
    unitPositionsUniform: empty('unitPositionsUniform', units),
    unitVelocitiesUniform: empty('unitVelocitiesUniform', units),
    bushTrailPosUniform: empty('bushTrailPosUniform', bushTrails),
    bushTrailDirUniform: empty('bushTrailDirUniform', bushTrails),
    waterRipplePosUniform: empty('waterRipplePosUniform', waterRipples),
    waterRippleMetaUniform: empty('waterRippleMetaUniform', waterRipples),
  };
}
