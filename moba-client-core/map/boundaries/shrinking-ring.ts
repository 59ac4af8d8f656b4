import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  Group,
  Mesh,
  ShaderMaterial,
  type ShaderMaterialParameters,
} from 'three';
import { EDGE_FRAGMENT, RING_VERTEX, WALL_FRAGMENT } from '#client/map/boundaries/ring-shaders';
import type { RoyaleRing } from '#client/map/scenery/scenery-ports';
import { coreToScene } from '#client/platform/scene-coordinates';
import { terrainElevationAtCore, terrainRevision } from '#client/platform/terrain-height';
import { disposeObjectResources } from '#client/render/object-resources';
import { clamp, lerp } from '#core/kernel/geometry';
import type { RoyaleZone } from '#core/model/map-layout';

const COLUMNS = 192;
/** Metres outward and upward, and the share of the height, of each row of a strip. */
type Row = readonly [outM: number, upM: number, share: number];
const WALL_ROWS: readonly Row[] = [
  [0, -0.5, 0],
  [0, 17.5, 1],
];
const EDGE_ROWS: readonly Row[] = [-3.4, -1, 0, 1, 3.4].map((outM) => [outM, 0.16, 0]);

const LEAST_RADIUS_M = 0.1;
const LONGEST_STEP_SEC = 0.25;
/** While the ring moves, a part of its columns takes the height of its new ground in each frame. */
const COLUMNS_PER_FRAME = 16;
/** After a greater leap all take it at once. */
const LEAP_M = 1.5;

/** The poison wall of the shrinking ring, and its line on the ground. Made when a match first has a ring. */
export function createShrinkingRing(): RoyaleRing {
  const group = new Group();
  group.name = 'RoyaleZoneGroup';
  group.visible = false;
  let visual: ReturnType<typeof buildVisual> | null = null;

  return {
    group,
    setZone(zone, dtSec) {
      group.visible = !!zone && zone.currentRadius > 0;
      if (!zone || !group.visible) return;
      visual ??= buildVisual(group);
      visual.follow(zone, dtSec);
    },
    dispose: () => disposeObjectResources(group),
  };
}

function buildVisual(group: Group) {
  const uniforms = { uTime: { value: 0 }, uShrinking: { value: 0 }, uRadiusM: { value: 110 } };
  const wall = new Strip('RoyalePoisonWall', WALL_ROWS, { uniforms, fragmentShader: WALL_FRAGMENT });
  const edge = new Strip('RoyaleGroundRing', EDGE_ROWS, {
    uniforms,
    fragmentShader: EDGE_FRAGMENT,
    blending: AdditiveBlending,
  });
  wall.mesh.renderOrder = 26;
  edge.mesh.renderOrder = 25;
  group.add(wall.mesh, edge.mesh);
  const fitted = { x: Number.NaN, y: Number.NaN, radiusM: Number.NaN, revision: -1 };
  let nextColumn = 0;
  let staleColumns = 0;

  /** Allocates nothing. */
  function follow(zone: RoyaleZone, dtSec: number): void {
    const { centerX, centerY, currentRadius, shrinking } = zone;
    const radiusM = Math.max(LEAST_RADIUS_M, currentRadius / 100);
    const { x, z } = coreToScene(centerX, centerY);
    group.position.set(x, 0, z);
    const stepSec = Number.isFinite(dtSec) ? clamp(dtSec, 0, LONGEST_STEP_SEC) : 0;
    const blend = stepSec > 0 ? Math.min(1, 6 * stepSec) : 1;
    uniforms.uShrinking.value = lerp(uniforms.uShrinking.value, shrinking ? 1 : 0, blend);
    uniforms.uTime.value += stepSec * (shrinking ? 1.85 : 1);
    uniforms.uRadiusM.value = radiusM;
    fitToTerrain(zone, radiusM);
  }

  function fitToTerrain({ centerX, centerY }: RoyaleZone, radiusM: number): void {
    const isSamePlace = centerX === fitted.x && centerY === fitted.y && terrainRevision() === fitted.revision;
    if (!isSamePlace || Math.abs(radiusM - fitted.radiusM) > LEAP_M) {
      Object.assign(fitted, { x: centerX, y: centerY, radiusM, revision: terrainRevision() });
      staleColumns = 0;
      for (const strip of [wall, edge]) strip.fit(centerX, centerY, radiusM, 0, COLUMNS);
      return;
    }
    if (radiusM !== fitted.radiusM) staleColumns = COLUMNS;
    fitted.radiusM = radiusM;
    if (staleColumns <= 0) return;
    wall.fit(centerX, centerY, radiusM, nextColumn, COLUMNS_PER_FRAME);
    edge.fit(centerX, centerY, radiusM, nextColumn, COLUMNS_PER_FRAME);
    nextColumn = (nextColumn + COLUMNS_PER_FRAME) % COLUMNS;
    staleColumns -= COLUMNS_PER_FRAME;
  }

  return { follow };
}

/** A closed band round the ring whose columns stand on the terrain. */
class Strip {
  readonly mesh: Mesh<BufferGeometry, ShaderMaterial>;
  private readonly ground: BufferAttribute;

  constructor(
    name: string,
    private readonly rows: readonly Row[],
    look: ShaderMaterialParameters,
  ) {
    const corners = (COLUMNS + 1) * rows.length;
    const columns = new Float32Array(corners * 3);
    const places = new Float32Array(corners * 3);
    const faces: number[] = [];
    for (let corner = 0; corner < corners; corner += 1) {
      const column = Math.floor(corner / rows.length);
      const angle = (column / COLUMNS) * Math.PI * 2;
      columns.set([Math.cos(angle), Math.sin(angle), column / COLUMNS], corner * 3);
      places.set(rows[corner % rows.length]!, corner * 3);
      if (column === COLUMNS || corner % rows.length === rows.length - 1) continue;
      const next = corner + rows.length;
      faces.push(corner, next, corner + 1, corner + 1, next, next + 1);
    }
    const geometry = new BufferGeometry();
    this.ground = new BufferAttribute(new Float32Array(corners), 1);
    geometry.setIndex(faces);
    // The library takes the number of corners from here; the shader has its own places.
    geometry.setAttribute('position', new BufferAttribute(places, 3));
    geometry.setAttribute('place', geometry.getAttribute('position'));
    geometry.setAttribute('column', new BufferAttribute(columns, 3));
    geometry.setAttribute('ground', this.ground);
    const material = new ShaderMaterial({
      vertexShader: RING_VERTEX,
      side: DoubleSide,
      transparent: true,
      depthWrite: false,
      fog: false,
      ...look,
    });
    this.mesh = new Mesh(geometry, material);
    this.mesh.name = name;
    this.mesh.frustumCulled = false;
    this.mesh.raycast = () => {};
  }

  /** Gives `count` columns the height of the ground under them. */
  fit(centerX: number, centerY: number, radiusM: number, first: number, count: number): void {
    const { ground, rows } = this;
    for (let column = first; column < first + count; column += 1) {
      const angle = (column / COLUMNS) * Math.PI * 2;
      for (let row = 0; row < rows.length; row += 1) {
        const reach = 100 * Math.max(0, radiusM + rows[row]![0]);
        // The scene's z runs against the map's y.
        const height = terrainElevationAtCore(
          centerX + reach * Math.cos(angle),
          centerY - reach * Math.sin(angle),
        );
        ground.setX(column * rows.length + row, height);
        if (column === 0) ground.setX(COLUMNS * rows.length + row, height);
      }
    }
    ground.needsUpdate = true;
  }
}
