import {
  BufferAttribute,
  BufferGeometry,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  Vector4,
  type WebGLProgramParametersWithUniforms,
} from 'three';
import { patchShader } from '#client/render/shader-patch';

/**
 * The one material of all sculpted figures. Colour, roughness, metalness and glow come with each
 * vertex, so that a whole figure is one draw and every figure shares one shader program.
 */
export class FigureMaterial extends MeshStandardMaterial {
  /** x: phase of the walk, y: width of the stride (0 stands still), z: beat of wings and fins. */
  readonly gait = { value: new Vector4() };

  constructor() {
    super({ vertexColors: true, roughness: 1, metalness: 1 });
  }

  override onBeforeCompile(shader: WebGLProgramParametersWithUniforms): void {
    patchShader(shader, {
      uniforms: { uGait: this.gait },
      vertex: [
        { anchor: '#include <common>', code: VERTEX_PARS },
        { anchor: '#include <beginnormal_vertex>', code: 'objectNormal = swing(objectNormal, 0.0);' },
        {
          anchor: '#include <begin_vertex>',
          code: 'vSurface = surface; transformed = swing(transformed, 1.0);',
        },
      ],
      fragment: [
        { anchor: '#include <common>', code: 'varying vec3 vSurface;' },
        { anchor: '#include <roughnessmap_fragment>', code: 'roughnessFactor *= vSurface.x;' },
        { anchor: '#include <metalnessmap_fragment>', code: 'metalnessFactor *= vSurface.y;' },
        { anchor: '#include <emissivemap_fragment>', code: FRAGMENT_GLOW },
      ],
    });
  }

  override customProgramCacheKey(): string {
    return 'sculpted_figure_v1';
  }
}

/** Sets the walking pose of a figure; materials that are no figure's are left alone. */
export function setFigureGait(root: Object3D, phase: number, stride: number, beat = phase): void {
  root.traverse((object) => {
    const { material } = object as Partial<Mesh>;
    if (material instanceof FigureMaterial) material.gait.value.set(phase, stride, beat, 0);
  });
}

/** Hidden stand-ins that keep the figures' shader program alive while no figure is on the map. */
export function createFigureKeepers(): Mesh[] {
  const geometry = new BufferGeometry();
  for (const [name, size] of FIGURE_ATTRIBUTES) {
    geometry.setAttribute(name, new BufferAttribute(new Float32Array(3 * size), size));
  }
  const solid = new Mesh(geometry, new FigureMaterial());
  solid.receiveShadow = true;
  const fading = new Mesh(geometry, new FigureMaterial());
  fading.material.transparent = true;
  return [solid, fading];
}

/** `surface`: roughness, metalness, glow; `limb`: two pivots, signed share of the swing, axis. */
export const FIGURE_ATTRIBUTES = [
  ['position', 3],
  ['normal', 3],
  ['color', 3],
  ['surface', 3],
  ['limb', 4],
] as const;

const VERTEX_PARS = /* glsl */ `
attribute vec3 surface;
attribute vec4 limb;
uniform vec4 uGait;
varying vec3 vSurface;

// Axis 0 swings legs and arms about x through (y, z) = limb.xy, axis 1 beats wings about z through
// (x, y) = limb.xy.
vec3 swing(vec3 p, float isPoint) {
  if (limb.z == 0.0) return p;
  bool isWing = limb.w > 0.5;
  float angle = limb.z * (isWing ? 0.35 * sin(uGait.z) : uGait.y * sin(uGait.x));
  float s = sin(angle);
  float c = cos(angle);
  vec2 pivot = limb.xy * isPoint;
  vec2 q = (isWing ? p.xy : p.yz) - pivot;
  q = vec2(c * q.x - s * q.y, s * q.x + c * q.y) + pivot;
  return isWing ? vec3(q, p.z) : vec3(p.x, q);
}`;

// A faint rim keeps figures apart from the ground when seen from above.
const FRAGMENT_GLOW = /* glsl */ `
totalEmissiveRadiance += vColor.rgb * vSurface.z;
float rim = 1.0 - saturate(dot(normal, normalize(vViewPosition)));
totalEmissiveRadiance += (0.25 * diffuseColor.rgb + 0.03) * rim * rim * rim;`;
