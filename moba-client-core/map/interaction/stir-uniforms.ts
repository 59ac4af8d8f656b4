import { Vector4 } from 'three';

/** Maximum number of units, pressed places in bushes, and rings on the water that shaders consider. */
export const STIR_LIMITS = { units: 16, bushTrails: 24, waterRipples: 16 };

/**
 * The effect of units on plants and water, as shaders read it. There is one record for each map, and every
 * material uses these same objects, so writing them once per frame updates all of them. Positions are in
 * scene metres.
 */
export interface StirUniforms {
  /** Smoothed position of a unit, and its radius. Shaders: `uUnitPos`, `uWaterUnitPos`. */
  unitPositionsUniform: { value: Vector4[] };
  /** Direction x and z, speed (1 is running) and presence (0 to 1). Shaders: `uUnitVel`, `uWaterUnitVel`. */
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

/** The values of a slot without a unit or stamp: far away and without effect. */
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
