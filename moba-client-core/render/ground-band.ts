import {
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  type IUniform,
  Mesh,
  ShaderMaterial,
  type ShaderMaterialParameters,
} from 'three';
import { terrainElevationAtCore } from '#client/platform/terrain-height';

/**
 * One ring of vertices: metres outward and upward from the circle, and its position across the band from 0 to
 * 1.
 */
export type BandRow = readonly [outM: number, upM: number, share: number];

export interface GroundBandOptions {
  name: string;
  columns: number;
  rows: readonly BandRow[];
  /** Bands that move together may share their uniforms. */
  uniforms: { uRadiusM: IUniform<number> } & Record<string, IUniform>;
  /**
   * It can read `vStrip` (position around and across the band, 0 to 1), `vOutM` (metres from the circle) and
   * `vNear` (1 where the band is between the camera and the circle's centre, -1 on the far side).
   */
  fragmentShader: string;
  look?: ShaderMaterialParameters;
}

/**
 * A closed band of light around a circle that follows the terrain: a line on the ground or a curtain above
 * it. It is placed at the circle's centre, at height 0. The radius may change every frame.
 */
export class GroundBand {
  readonly mesh: Mesh<BufferGeometry, ShaderMaterial>;
  readonly columns: number;
  private readonly rows: readonly BandRow[];
  private readonly ground: BufferAttribute;

  constructor({ name, columns, rows, uniforms, fragmentShader, look }: GroundBandOptions) {
    this.columns = columns;
    this.rows = rows;
    const corners = (columns + 1) * rows.length;
    const ways = new Float32Array(corners * 3);
    const places = new Float32Array(corners * 3);
    const faces: number[] = [];
    for (let corner = 0; corner < corners; corner += 1) {
      const column = Math.floor(corner / rows.length);
      const angle = (column / columns) * Math.PI * 2;
      ways.set([Math.cos(angle), Math.sin(angle), column / columns], corner * 3);
      places.set(rows[corner % rows.length]!, corner * 3);
      if (column === columns || corner % rows.length === rows.length - 1) continue;
      const next = corner + rows.length;
      faces.push(corner, next, corner + 1, corner + 1, next, next + 1);
    }
    const geometry = new BufferGeometry();
    this.ground = new BufferAttribute(new Float32Array(corners), 1);
    geometry.setIndex(faces);
    geometry.setAttribute('position', new BufferAttribute(places, 3));
    geometry.setAttribute('way', new BufferAttribute(ways, 3));
    geometry.setAttribute('ground', this.ground);
    const material = new ShaderMaterial({
      uniforms,
      vertexShader: VERTEX,
      fragmentShader,
      side: DoubleSide,
      transparent: true,
      depthWrite: false,
      ...look,
    });
    this.mesh = new Mesh(geometry, material);
    this.mesh.name = name;
    this.mesh.frustumCulled = false;
    this.mesh.raycast = () => {};
  }

  /** Sets some or all columns to the height of the ground below them. The centre is in map units. */
  fit(centerX: number, centerY: number, radiusM: number, first = 0, count = this.columns): void {
    const { ground, rows, columns } = this;
    for (let column = first; column < first + count; column += 1) {
      const angle = (column / columns) * Math.PI * 2;
      for (let row = 0; row < rows.length; row += 1) {
        const reach = 100 * Math.max(0, radiusM + rows[row]![0]);
        // The scene's z axis points against the map's y axis.
        const height = terrainElevationAtCore(
          centerX + reach * Math.cos(angle),
          centerY - reach * Math.sin(angle),
        );
        ground.setX(column * rows.length + row, height);
        if (column === 0) ground.setX(columns * rows.length + row, height);
      }
    }
    ground.needsUpdate = true;
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
    this.mesh.material.dispose();
  }
}

const VERTEX = /* glsl */ `
attribute vec3 way;
attribute float ground;
uniform float uRadiusM;
varying vec2 vStrip;
varying float vOutM;
varying float vNear;
void main() {
  vStrip = vec2(way.z, position.z);
  vOutM = max(position.x, -uRadiusM);
  vec2 place = way.xy * (uRadiusM + vOutM);
  vec4 world = modelMatrix * vec4(place.x, ground + position.y, place.y, 1.0);
  vNear = dot(way.xy, normalize(cameraPosition.xz - world.xz));
  vec4 seen = viewMatrix * world;
  // Moved slightly toward the camera, so that steps and slopes do not hide it.
  gl_Position = projectionMatrix * vec4(seen.xyz * 0.985, 1.0);
}`;
