import {
  type Material,
  type Mesh,
  MeshStandardMaterial,
  NoBlending,
  type Object3D,
  Vector4,
  type WebGLProgramParametersWithUniforms,
} from 'three';
import { patchShader } from '#client/render/shader-patch';

/**
 * The material of all sculpted figures. Colour, roughness, metalness and glow are stored per vertex, so a
 * whole figure is one draw call and all figures share one shader program. Figures of the same shape are even
 * drawn together: see `FigureBatches`.
 */
export class FigureMaterial extends MeshStandardMaterial {
  /**
   * x: phase of the walk, y: length of the stride (0 stands still), z: time for the movement of wings and
   * cloth, w: how far the weapon arm is raised, in radians.
   */
  readonly gait = { value: new Vector4() };

  constructor() {
    super({ vertexColors: true, roughness: 1, metalness: 1, envMapIntensity: 0.26 });
    shareFadingProgram(this);
  }

  override onBeforeCompile(shader: WebGLProgramParametersWithUniforms): void {
    patchShader(shader, {
      uniforms: { uGait: this.gait },
      vertex: [
        { anchor: '#include <common>', code: VERTEX_PARS },
        { anchor: '#include <beginnormal_vertex>', code: 'objectNormal = swing(objectNormal, 0.0);' },
        {
          anchor: '#include <begin_vertex>',
          code: 'vSurface = surface; transformed = swing(transformed, 1.0); vFlash = FLASH; vColor.rgb *= TINT;',
        },
      ],
      fragment: [
        { anchor: '#include <common>', code: 'varying vec3 vSurface; varying vec3 vFlash;' },
        { anchor: '#include <roughnessmap_fragment>', code: 'roughnessFactor *= vSurface.x;' },
        { anchor: '#include <metalnessmap_fragment>', code: 'metalnessFactor *= vSurface.y;' },
        { anchor: '#include <emissivemap_fragment>', code: FRAGMENT_GLOW },
      ],
    });
  }

  override customProgramCacheKey(): string {
    return 'sculpted_figure_v2';
  }
}

/**
 * The library creates separate shader programs for solid and transparent materials, unless the solid one
 * disables blending explicitly. Call this before a material is first drawn; to fade it later, set
 * `transparent` and `blending`.
 */
export function shareFadingProgram(material: Material): void {
  if (!material.transparent) material.blending = NoBlending;
  // Otherwise front and back faces would need separate programs while the figure fades.
  material.forceSinglePass = true;
}

export interface FigureGait {
  phase: number;
  /** 0 stands still. */
  stride: number;
  /** Time in seconds that wings, capes and hair move by. Defaults to the phase. */
  time?: number;
  /** Radians by which the weapon arm is raised; negative values draw it back. */
  raise?: number;
}

/** The materials that hold a figure's pose. Look them up once for each model. */
export function findFigureMaterials(root: Object3D): FigureMaterial[] {
  const found: FigureMaterial[] = [];
  root.traverse((object) => {
    const { material } = object as Partial<Mesh>;
    if (material instanceof FigureMaterial) found.push(material);
  });
  return found;
}

/** Sets the pose of a figure. May be called for every figure and frame: it allocates nothing. */
export function poseFigure(materials: readonly FigureMaterial[], gait: FigureGait): void {
  const { phase, stride, time = phase, raise = 0 } = gait;
  for (let k = 0; k < materials.length; k += 1) materials[k]!.gait.value.set(phase, stride, time, raise);
}

/** `surface`: roughness, metalness, glow; `limb`: two coordinates of the joint, signed share, kind. */
export const FIGURE_ATTRIBUTES = [
  ['position', 3],
  ['normal', 3],
  ['color', 3],
  ['surface', 3],
  ['limb', 4],
] as const;

/** The ways in which parts of a figure move. The shader identifies them by their index. */
export const LIMB_KINDS = ['stride', 'wing', 'strike', 'cloth'] as const;

const VERTEX_PARS = /* glsl */ `
attribute vec3 surface;
attribute vec4 limb;
varying vec3 vSurface;
varying vec3 vFlash;
#ifdef USE_INSTANCING
attribute vec4 figureGait;
attribute vec3 figureFlash;
attribute vec3 figureTint;
#define GAIT figureGait
#define FLASH figureFlash
#define TINT figureTint
#else
uniform vec4 uGait;
#define GAIT uGait
#define FLASH vec3(0.0)
#define TINT vec3(1.0)
#endif

float swingAngle() {
  float step = GAIT.y * sin(GAIT.x);
  if (limb.w < 0.5) return limb.z * step;
  if (limb.w < 1.5) return limb.z * 0.35 * sin(GAIT.z);
  if (limb.w < 2.5) return -limb.z * (GAIT.w + 0.22 * step);
  // Cloth hangs down, moves slightly, and trails behind a running figure.
  return limb.z * (0.55 * GAIT.y + 0.06 * sin(1.7 * GAIT.z + 2.0 * position.y) + 0.05 * step);
}

// Wings rotate about z at (x, y) = limb.xy, everything else about x at (y, z) = limb.xy.
vec3 swing(vec3 p, float isPoint) {
  if (limb.z == 0.0) return p;
  bool isWing = abs(limb.w - 1.0) < 0.5;
  float angle = swingAngle();
  float s = sin(angle);
  float c = cos(angle);
  vec2 pivot = limb.xy * isPoint;
  vec2 q = (isWing ? p.xy : p.yz) - pivot;
  q = vec2(c * q.x - s * q.y, s * q.x + c * q.y) + pivot;
  return isWing ? vec3(q, p.z) : vec3(p.x, q);
}`;

// A rim of skylight makes figures stand out from the ground when seen from above.
const FRAGMENT_GLOW = /* glsl */ `
totalEmissiveRadiance += vColor.rgb * vSurface.z + vFlash;
float rim = 1.0 - saturate(dot(normal, normalize(vViewPosition)));
totalEmissiveRadiance += (0.45 * diffuseColor.rgb + vec3(0.035, 0.045, 0.055)) * rim * rim * rim;`;
