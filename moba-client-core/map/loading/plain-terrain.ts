/*
 * Turns a map layout into one ground mesh and one extruded block per usable wall, both with fog in
 * their shaders. The walls share a single stone material, so a change to it shows on each of them.
 */
import { ExtrudeGeometry, Mesh, MeshStandardMaterial, Shape, Vector2 } from 'three';
import type { FogUniforms } from '#client/map/fog/fog-of-war';
import { injectWorldFogShader } from '#client/map/materials/world-fog';
import { buildGroundGeometry } from '#client/map/procedural/ground-relief';
import { wallHeight } from '#client/map/procedural/rock-walls';
import type { Terrain } from '#client/map/terrain-slot';
import type { MapLayout } from '#core/model/map-layout';

const TURF = { color: 0x2b6e58, roughness: 0.92, metalness: 0.04 };
const STONE = {
  color: 0x767c84,
  roughness: 0.84,
  metalness: 0.04,
  emissive: 0x161e2a,
  emissiveIntensity: 0.48,
};
const BEVEL = { bevelSize: 0.25, bevelThickness: 0.25, bevelSegments: 2 };

/**
 * Simple ground and walls that are generated quickly, so that the match can start while the full map is still
 * loading.
 */
export function buildPlainTerrain(layout: MapLayout, fog: FogUniforms): Terrain {
  const turf = new MeshStandardMaterial(TURF);
  const stone = new MeshStandardMaterial(STONE);
  injectWorldFogShader(turf, fog);
  injectWorldFogShader(stone, fog, true);
  const ground = new Mesh(buildGroundGeometry(layout), turf);
  ground.name = 'ProceduralRiftTerrain';
  ground.receiveShadow = true;
  const walls = layout.walls
    .filter(({ polygon }) => polygon.length >= 3)
    .map((wall) => {
      // Layout units are centimetres. The later turn about x maps (x, y, z) to (x, z, -y), so
      // layout point (5000, 2000) ends at x 50, z -20, and the extrusion depth becomes height.
      const outline = new Shape(wall.polygon.map(({ x, y }) => new Vector2(x / 100, y / 100)));
      // The bevel extends both ends by 0.25, so a depth of 3 reaches from -0.25 to 3.25.
      const body = new ExtrudeGeometry(outline, { ...BEVEL, depth: wallHeight(wall) });
      const mesh = new Mesh(body.rotateX(-Math.PI / 2), stone);
      mesh.castShadow = true;
      mesh.receiveShadow = true;
      return mesh;
    });
  return { objects: [ground, ...walls], ground: [ground] };
}
