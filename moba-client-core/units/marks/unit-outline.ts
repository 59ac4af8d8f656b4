import {
  BackSide,
  Bone,
  type BufferGeometry,
  Color,
  DetachedBindMode,
  Matrix4,
  type Mesh,
  type Object3D,
  Skeleton,
  SkinnedMesh,
  type WebGLProgramParametersWithUniforms,
} from 'three';
import { fillAttribute } from '#client/render/constant-attribute';
import { FigureMaterial } from '#client/render/figure-material';
import { patchShader } from '#client/render/shader-patch';
import type { UnitVisualRecord } from '#client/units/unit-visual-record';

/**
 * The outline is a copy of the figure, a few pixels larger, of which only the back faces are drawn. It
 * follows the figure's pose.
 */
export class OutlineMaterial extends FigureMaterial {
  readonly outlineColor = { value: new Color() };
  readonly still = new Skeleton([new Bone()]);

  constructor() {
    super();
    this.side = BackSide;
    // Transparent figures are not collected into batches.
    this.transparent = true;
  }

  override dispose(): void {
    this.still.dispose();
    super.dispose();
  }

  override onBeforeCompile(shader: WebGLProgramParametersWithUniforms): void {
    super.onBeforeCompile(shader);
    patchShader(shader, {
      uniforms: { uOutline: this.outlineColor },
      vertex: [{ anchor: '#include <project_vertex>', code: WIDEN }],
      fragment: [
        { anchor: '#include <common>', code: 'uniform vec3 uOutline;' },
        {
          anchor: '#include <opaque_fragment>',
          code: 'gl_FragColor = vec4(uOutline, opacity);',
          place: 'after',
        },
      ],
    });
  }

  override customProgramCacheKey(): string {
    return `${super.customProgramCacheKey()}_outline`;
  }
}

/**
 * Makes the outline equally wide on the screen at every distance. The library has already inverted the
 * normals, because only back faces are drawn. Cloth has two sides in the same place, so its outline is moved
 * behind the figure.
 */
const WIDEN = /* glsl */ `
vec2 aside = normalize((projectionMatrix * vec4(-transformedNormal, 0.0)).xy + vec2(1e-5));
gl_Position.xy += aside * 0.004 * gl_Position.w;
gl_Position.z += 0.0015 * gl_Position.w;
`;

/** Outlines one unit at a time: the target, or the unit under the pointer. */
export class UnitOutline {
  private readonly shells: Mesh[] = [];
  private readonly material = new OutlineMaterial();
  private record: UnitVisualRecord | null = null;
  private model: Object3D | null = null;

  /** Allocates only when the unit or its model changes. */
  follow(record: UnitVisualRecord | null, color: number): void {
    if (record !== this.record || (record && record.modelRoot !== this.model)) this.attach(record);
    if (!record) return;
    const gait = record.figure[0]?.gait.value;
    this.material.outlineColor.value.set(color);
    if (gait) this.material.gait.value.copy(gait);
    this.material.opacity = record.visionAlpha;
  }

  dispose(): void {
    this.attach(null);
    this.material.dispose();
  }

  private attach(record: UnitVisualRecord | null): void {
    for (const shell of this.shells) shell.removeFromParent();
    this.shells.length = 0;
    this.record = record;
    this.model = record?.modelRoot ?? null;
    const worn: Mesh[] = [];
    this.model?.traverse((object) => {
      const mesh = object as Mesh;
      if (mesh instanceof SkinnedMesh || mesh.material instanceof FigureMaterial) worn.push(mesh);
    });
    for (const mesh of worn) {
      const shell = createShell(mesh, this.material);
      mesh.add(shell);
      this.shells.push(shell);
    }
  }
}

/** What the shader program of all outlines reads, for figures without limbs or bones of their own. */
const MOTIONLESS = Object.entries({ limb: [0, 0, 0, 0], skinIndex: [0, 0, 0, 0], skinWeight: [1, 0, 0, 0] });

/** Meshes without bones get one that never moves, so that all outlines share a shader program. */
export function createShell(
  mesh: Mesh,
  material: OutlineMaterial,
): SkinnedMesh<BufferGeometry, OutlineMaterial> {
  for (const [name, value] of MOTIONLESS) fillAttribute(mesh.geometry, name, value);
  const shell = new SkinnedMesh<BufferGeometry, OutlineMaterial>(mesh.geometry, material);
  shell.frustumCulled = false;
  if (mesh instanceof SkinnedMesh) {
    shell.bind(mesh.skeleton, mesh.bindMatrix);
    shell.boundingSphere = mesh.boundingSphere;
  } else {
    shell.bindMode = DetachedBindMode;
    shell.bind(material.still, new Matrix4());
    // Without a bounding sphere, the library would compute one from every skinned vertex.
    if (!mesh.geometry.boundingSphere) mesh.geometry.computeBoundingSphere();
    shell.boundingSphere = mesh.geometry.boundingSphere;
  }
  return shell;
}
