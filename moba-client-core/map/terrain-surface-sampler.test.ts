/*
 * Checks which faces count as ground and which height wins, using flat or tilted plates centred on
 * scene point (50, -50), which is (5000, 5000) in map units.
 */
import { Mesh, PlaneGeometry } from 'three';
import { describe, expect, it } from 'vitest';
import { TerrainSurfaceSampler } from '#client/map/terrain-surface-sampler';

/** A square plate with sides of 20 m around (50, -50), tilted around the x axis. */
function plate(height: number, tilt = 0): Mesh {
  const mesh = new Mesh(new PlaneGeometry(20, 20).rotateX(-Math.PI / 2));
  mesh.position.set(50, height, -50);
  mesh.rotation.x = tilt;
  return mesh;
}

describe('terrain surface sampler', () => {
  it('takes the highest ground near the level of the map', () => {
    // The plate at 3.2 lies above the limit of 3 for ground, so 1 is the highest left.
    const sampler = new TerrainSurfaceSampler([plate(0.5), plate(1), plate(3.2)]);
    expect(sampler.sampleElevationAtCore(5000, 5000)).toBeCloseTo(1);
    expect(sampler.sampleElevationAtThree(-6, -50)).toBeNull();
    expect(sampler.sampleElevationAtThree(80, -50)).toBeNull();
  });

  it('walks on slopes but on no walls, and on mirrored ground', () => {
    const small = (mesh: Mesh) => {
      // Shrunk to 2 m, the tilted plates stay within the accepted heights; at 20 m, a tilt of 45
      // degrees would reach about 7 m.
      mesh.scale.setScalar(0.1);
      return new TerrainSurfaceSampler([mesh]).sampleElevationAtThree(50, -50);
    };
    expect(small(plate(0, Math.PI / 4))).toBeCloseTo(0);
    expect(small(plate(0, Math.PI / 3))).toBeNull();
    const mirrored = plate(0.25);
    mirrored.scale.x = -1;
    expect(new TerrainSurfaceSampler([mirrored]).sampleElevationAtThree(50, -50)).toBeCloseTo(0.25);
  });
});
