import {
  type BufferGeometry,
  DoubleSide,
  DynamicDrawUsage,
  InstancedBufferGeometry,
  InstancedInterleavedBuffer,
  InterleavedBufferAttribute,
  Mesh,
  ShaderMaterial,
  type Texture,
} from 'three';
import { premultipliedBlendOptions } from '#client/render/premultiplied-blend';
import { ShaderFamily } from '#client/render/shader-family';

/** One mark. Callers fill the layer's shared `mark` record and then call `add`. */
export interface Mark {
  /** Scene metres. */
  x: number;
  y: number;
  z: number;
  size: number;
  /** Further values for the layer's shader, such as a rotation, a slope or a progress. */
  a: number;
  b: number;
  c: number;
  /** Selects one of the shader's drawings. */
  kind: number;
  color: number;
  alpha: number;
}

const STRIDE = 12;

export interface MarkLayerOptions {
  name: string;
  geometry: BufferGeometry;
  drawing: MarkDrawing;
  renderOrder: number;
  polygonOffset?: number;
  /** `uPicture` of the drawing. */
  picture?: Texture;
}

/**
 * Draws many small transparent quads in a single call. The layer is emptied and refilled every frame, in
 * drawing order. Colours are premultiplied, so that one layer can hold both shadows (with alpha) and light
 * (without).
 */
export class MarkLayer {
  readonly mesh: Mesh<InstancedBufferGeometry, ShaderMaterial>;
  readonly mark: Mark = { x: 0, y: 0, z: 0, size: 1, a: 0, b: 0, c: 0, kind: 0, color: 0, alpha: 1 };
  count = 0;
  private buffer: InstancedInterleavedBuffer;

  constructor(options: MarkLayerOptions) {
    const geometry = new InstancedBufferGeometry();
    geometry.setIndex(options.geometry.index);
    for (const name of ['position', 'normal', 'uv']) {
      const attribute = options.geometry.getAttribute(name);
      if (attribute) geometry.setAttribute(name, attribute);
    }
    const material = new ShaderMaterial({
      uniforms: {
        uTime: { value: 0 },
        uDrawing: { value: options.drawing },
        // Without a value, the sampler might read the texture that is being drawn to, which is an error.
        uPicture: { value: options.picture ?? null },
      },
      ...MARKS.getShaders(),
      ...premultipliedBlendOptions(),
      side: DoubleSide,
      polygonOffset: options.polygonOffset !== undefined,
      polygonOffsetFactor: options.polygonOffset ?? 0,
      polygonOffsetUnits: options.polygonOffset ?? 0,
    });
    this.mesh = new Mesh(geometry, material);
    this.mesh.name = options.name;
    this.mesh.visible = false;
    this.mesh.frustumCulled = false;
    this.mesh.matrixAutoUpdate = false;
    this.mesh.renderOrder = options.renderOrder;
    this.buffer = this.createBuffer(128);
  }

  begin(elapsedSec: number): void {
    this.count = 0;
    this.mesh.material.uniforms.uTime!.value = elapsedSec;
  }

  /** Adds a copy of `mark`. Allocates only when the layer holds more marks than ever before. */
  add(): void {
    const { mark } = this;
    if ((this.count + 1) * STRIDE > this.buffer.array.length) this.grow();
    const values = this.buffer.array;
    const at = this.count * STRIDE;
    values[at] = mark.x;
    values[at + 1] = mark.y;
    values[at + 2] = mark.z;
    values[at + 3] = mark.size;
    values[at + 4] = mark.a;
    values[at + 5] = mark.b;
    values[at + 6] = mark.c;
    values[at + 7] = mark.kind;
    values[at + 8] = ((mark.color >> 16) & 255) / 255;
    values[at + 9] = ((mark.color >> 8) & 255) / 255;
    values[at + 10] = (mark.color & 255) / 255;
    values[at + 11] = mark.alpha;
    this.count += 1;
  }

  end(): void {
    const { mesh, buffer, count } = this;
    mesh.geometry.instanceCount = count;
    mesh.visible = count > 0;
    if (count === 0) return;
    buffer.clearUpdateRanges();
    buffer.addUpdateRange(0, count * STRIDE);
    buffer.needsUpdate = true;
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
    this.mesh.material.dispose();
  }

  private grow(): void {
    const former = this.buffer;
    // Disposing the geometry releases its buffers; the renderer creates them again in the next frame.
    this.mesh.geometry.dispose();
    this.buffer = this.createBuffer((former.array.length / STRIDE) * 2);
    this.buffer.array.set(former.array);
  }

  private createBuffer(capacity: number): InstancedInterleavedBuffer {
    const buffer = new InstancedInterleavedBuffer(new Float32Array(capacity * STRIDE), STRIDE, 1);
    buffer.setUsage(DynamicDrawUsage);
    const { geometry } = this.mesh;
    geometry.setAttribute('markPlace', new InterleavedBufferAttribute(buffer, 4, 0));
    geometry.setAttribute('markShape', new InterleavedBufferAttribute(buffer, 4, 4));
    geometry.setAttribute('markColor', new InterleavedBufferAttribute(buffer, 4, 8));
    return buffer;
  }
}

const VERTEX_PARS = /* glsl */ `
attribute vec4 markPlace;
attribute vec4 markShape;
attribute vec4 markColor;
uniform float uTime;
varying vec2 vAt;
varying vec4 vShape;
varying vec4 vColor;

// Colours are display colours.
vec3 linearOf(vec3 c) {
  return mix(pow((c + 0.055) / 1.055, vec3(2.4)), c / 12.92, vec3(lessThanEqual(c, vec3(0.04045))));
}

// Moved toward the camera: it stays at the same place on the screen, but slopes and steps do not hide it.
vec4 projectNearer(vec4 seen, float share) {
  return projectionMatrix * vec4(seen.xyz * (1.0 - share), 1.0);
}

// Passes the mark on to the fragment shader, with the corner's position within its drawing.
void passMark(vec2 at) {
  vAt = at;
  vShape = markShape;
  vColor = vec4(linearOf(markColor.rgb), markColor.a);
}
`;

const FRAGMENT_PARS = /* glsl */ `
#include <common>
uniform float uTime;
uniform sampler2D uPicture;
varying vec2 vAt;
varying vec4 vShape;
varying vec4 vColor;

// A soft line of the given half width where r meets at.
float band(float r, float at, float width) {
  return 1.0 - smoothstep(0.0, width, abs(r - at));
}

// One of these must be called last: adds the colour as light, over a background that it covers in part.
void paintIn(vec3 color, float light, float cover) {
  gl_FragColor = vec4(color, 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  gl_FragColor = vec4(gl_FragColor.rgb * light, cover);
}
void paint(float light, float cover) { paintIn(vColor.rgb, light, cover); }
`;

const MARKS = new ShaderFamily({ vertex: VERTEX_PARS, fragment: FRAGMENT_PARS });

/** Identifies how a layer's marks are drawn. All layers share one shader program. */
export type MarkDrawing = number;

/**
 * Both shader stages can use the declarations above. Call it when a module loads, before any layer is
 * created.
 */
export function addMarkDrawing(vertex: string, fragment: string): MarkDrawing {
  return MARKS.add({ vertex, fragment });
}
