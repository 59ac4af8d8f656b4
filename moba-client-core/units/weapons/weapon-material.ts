import {
  type BufferGeometry,
  Color,
  Float32BufferAttribute,
  type IUniform,
  type Matrix4,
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
  /** `moves` are those of `WeaponParts`. */
  constructor(
    envMap: Texture | null,
    opacity: number,
    private readonly moves: IUniform<Matrix4[]>,
  ) {
    super({ vertexColors: true, metalness: 1, roughness: 1, opacity, transparent: opacity < 1 });
    if (envMap) this.setValues({ envMap, envMapIntensity: 0.95 });
  }

  override onBeforeCompile(shader: PatchableShader): void {
    const inputs = `attribute vec2 gloss; attribute vec3 glow; attribute float part;
      uniform mat4 uMoves[${this.moves.value.length}];`;
    patchShader(shader, {
      uniforms: { uMoves: this.moves },
      vertex: [
        { anchor: '#include <common>', code: inputs + VARYINGS },
        {
          anchor: '#include <beginnormal_vertex>',
          code: 'mat4 move = uMoves[int(part)]; objectNormal = mat3(move) * objectNormal;',
        },
        {
          anchor: '#include <begin_vertex>',
          code: 'transformed = (move * vec4(transformed, 1.0)).xyz; vGloss = gloss; vGlow = glow;',
        },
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

/** Gives all vertices of a solid the same finish, and the number of the part to which they belong. */
export function applyFinish(
  solid: BufferGeometry,
  [color, metalness, roughness, glow = 0, glowStrength = 0]: Finish,
  part: number,
): void {
  const fill = (name: string, value: readonly number[]) => {
    const values = Array.from({ length: solid.getAttribute('position').count }, () => value).flat();
    solid.setAttribute(name, new Float32BufferAttribute(values, value.length));
  };
  fill('color', new Color(color).toArray());
  fill('gloss', [metalness, roughness]);
  fill('glow', new Color(glow).multiplyScalar(glowStrength).toArray());
  fill('part', [part]);
}
