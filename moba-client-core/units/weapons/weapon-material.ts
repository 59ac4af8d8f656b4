import {
  type BufferGeometry,
  Color,
  Float32BufferAttribute,
  MeshStandardMaterial,
  type Texture,
} from 'three';
import { type PatchableShader, patchShader } from '#client/render/shader-patch';

/** Colour, metalness, roughness, and optionally the colour and strength of a glow, and the opacity. */
export type Finish = readonly [
  color: number,
  metalness: number,
  roughness: number,
  glow?: number,
  glowStrength?: number,
  opacity?: number,
];

/**
 * The finishes are stored per vertex, so that parts of steel, gold and wood are one mesh. The material's own
 * colour tints all parts, its glow is added to theirs, and its metalness is the most that any of them has.
 */
export class WeaponMaterial extends MeshStandardMaterial {
  constructor(envMap: Texture | null, opacity: number) {
    super({ vertexColors: true, metalness: 1, roughness: 1, opacity, transparent: opacity < 1 });
    if (envMap) this.setValues({ envMap, envMapIntensity: 0.95 });
  }

  override onBeforeCompile(shader: PatchableShader): void {
    patchShader(shader, {
      vertex: [
        { anchor: '#include <common>', code: `attribute vec2 gloss; attribute vec3 glow; ${VARYINGS}` },
        { anchor: '#include <begin_vertex>', code: 'vGloss = gloss; vGlow = glow;' },
      ],
      fragment: [
        { anchor: '#include <common>', code: VARYINGS },
        {
          anchor: '#include <metalnessmap_fragment>',
          code: 'metalnessFactor = min(metalnessFactor, vGloss.x);',
        },
        { anchor: '#include <roughnessmap_fragment>', code: 'roughnessFactor *= vGloss.y;' },
        { anchor: '#include <emissivemap_fragment>', code: 'totalEmissiveRadiance += vGlow;' },
      ],
    });
  }

  override customProgramCacheKey(): string {
    return 'weapon';
  }
}

const VARYINGS = 'varying vec2 vGloss; varying vec3 vGlow;';

/** Gives all vertices of a solid the same finish. */
export function applyFinish(
  solid: BufferGeometry,
  [color, metalness, roughness, glow = 0, glowStrength = 0]: Finish,
): void {
  const fill = (name: string, value: readonly number[]) => {
    const values = Array.from({ length: solid.getAttribute('position').count }, () => value).flat();
    solid.setAttribute(name, new Float32BufferAttribute(values, value.length));
  };
  fill('color', new Color(color).toArray());
  fill('gloss', [metalness, roughness]);
  fill('glow', new Color(glow).multiplyScalar(glowStrength).toArray());
}
