import { type DataArrayTexture, DoubleSide, MeshStandardMaterial } from 'three';
import { giveSurface } from '#client/render/material-extension';

/**
 * For cliffs, walls and terraces. Each face shows one of two ground layers, depending on how level it is,
 * projected along the axis that it faces. So there are no seams, and no texture coordinates are needed.
 */
export function createStoneMaterial(layers: DataArrayTexture, tileScaleMeters: number): MeshStandardMaterial {
  const material = new MeshStandardMaterial({ vertexColors: true, roughness: 0.9, metalness: 0.02 });
  // Roofs and parapets have no underside, so with front faces only, sunlight would pass through them.
  material.shadowSide = DoubleSide;
  giveSurface(material, {
    key: 'stone_v2',
    uniforms: { uLayers: { value: layers }, uTileScale: { value: 1 / tileScaleMeters } },
    vertex: [
      {
        anchor: '#include <common>',
        code: 'attribute vec2 layers; varying vec3 vStoneNormal; flat varying vec2 vLayers;',
      },
      {
        anchor: '#include <beginnormal_vertex>',
        code: 'vStoneNormal = mat3(modelMatrix) * objectNormal; vLayers = layers;',
      },
    ],
    fragment: [
      { anchor: '#include <map_pars_fragment>', code: STONE_PARS },
      { anchor: '#include <color_fragment>', code: 'diffuseColor.rgb *= stoneColor();' },
      // Extra light from the sky and the ground keeps shaded sides readable.
      {
        anchor: '#include <emissivemap_fragment>',
        code: 'totalEmissiveRadiance += diffuseColor.rgb * vec3(0.16, 0.2, 0.22);',
      },
    ],
  });
  return material;
}

const STONE_PARS = /* glsl */ `
uniform mediump sampler2DArray uLayers;
uniform float uTileScale;
varying vec3 vStoneNormal;
flat varying vec2 vLayers;

vec3 stoneColor() {
  vec3 n = normalize(vStoneNormal);
  vec3 p = vWorldPoint * uTileScale;
  vec2 sideUv = abs(n.x) > abs(n.z) ? p.zy : p.xy;
  vec2 topUv = p.xz * vec2(1.0, -1.0);
  vec4 side = texture(uLayers, vec3(sideUv, vLayers.x));
  vec4 top = texture(uLayers, vec3(topUv, vLayers.y));
  // Grass grows over the edge where the rock's relief is low.
  float level = smoothstep(0.74, 0.9, n.y + 0.3 * (top.a - side.a));
  // Grass keeps its own green, whatever the stone below it is tinted with.
  vec3 cover = vLayers.y < 0.5 ? top.rgb / max(vColor.rgb, vec3(0.1)) : top.rgb;
  return mix(side.rgb, cover, level);
}`;
