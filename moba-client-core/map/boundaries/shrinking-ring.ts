/*
 * Shows the poison wall and its ground line around the current zone. setZone is meant to run each
 * frame: it hides the group without an open zone, builds the two bands on first need, and then
 * lets follow move, colour and fit them. Both bands share one set of uniforms, so they stay in
 * step. Fitting to the terrain is spread over frames while the radius changes gradually.
 */
import { AdditiveBlending, Group } from 'three';
import { EDGE_FRAGMENT, WALL_FRAGMENT } from '#client/map/boundaries/ring-shaders';
import { coreToScene } from '#client/platform/scene-coordinates';
import { terrainRevision } from '#client/platform/terrain-height';
import { type BandRow, GroundBand } from '#client/render/ground-band';
import { disposeObjectResources } from '#client/render/object-resources';
import { clamp, lerp } from '#core/kernel/geometry';
import type { RoyaleZone } from '#core/model/map-layout';

/** So many that the wall follows the ground even while the ring is large. */
const COLUMNS = 192;
/**
 * The foot is sunk by 0.5 m and the last value runs from 0 at the foot to 1 at the top, which the
 * shader uses for its fades.
 */
const WALL_ROWS: readonly BandRow[] = [
  [0, -0.5, 0],
  [0, 17.5, 1],
];
const EDGE_ROWS: readonly BandRow[] = [-3.4, -1, 0, 1, 3.4].map((outM) => [outM, 0.16, 0]);

const LEAST_RADIUS_M = 0.1;
const LONGEST_STEP_SEC = 0.25;
/** While the ring moves, only this many columns per frame are fitted to the ground. */
const COLUMNS_PER_FRAME = 16;
/** After a longer jump, all columns are fitted at once. */
const LEAP_M = 1.5;

/**
 * The wall of poison around the shrinking ring, and its line on the ground. Created when a match first has a
 * ring.
 */
export function createShrinkingRing() {
  const group = new Group();
  group.name = 'RoyaleZoneGroup';
  group.visible = false;
  let visual: ReturnType<typeof buildVisual> | null = null;

  return {
    group,
    setZone(zone: RoyaleZone | null, dtSec: number): void {
      group.visible = !!zone && zone.currentRadius > 0;
      if (!zone || !group.visible) return;
      visual ??= buildVisual(group);
      visual.follow(zone, dtSec);
    },
    dispose: (): void => disposeObjectResources(group),
  };
}

function buildVisual(group: Group) {
  const uniforms = { uTime: { value: 0 }, uShrinking: { value: 0 }, uRadiusM: { value: 110 } };
  const wall = new GroundBand({
    name: 'RoyalePoisonWall',
    columns: COLUMNS,
    rows: WALL_ROWS,
    uniforms,
    fragmentShader: WALL_FRAGMENT,
  });
  const edge = new GroundBand({
    name: 'RoyaleGroundRing',
    columns: COLUMNS,
    rows: EDGE_ROWS,
    uniforms,
    fragmentShader: EDGE_FRAGMENT,
    look: { blending: AdditiveBlending },
  });
  wall.mesh.renderOrder = 26;
  edge.mesh.renderOrder = 25;
  group.add(wall.mesh, edge.mesh);
  // NaN equals nothing, not even itself, so the first call always fits every column.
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
    // Eases towards the target: a frame of 1/60 s covers a tenth of the way. A step of zero, also
    // used for a non-finite dtSec, jumps there at once.
    const blend = stepSec > 0 ? Math.min(1, 6 * stepSec) : 1;
    uniforms.uShrinking.value = lerp(uniforms.uShrinking.value, shrinking ? 1 : 0, blend);
    uniforms.uTime.value += stepSec * (shrinking ? 1.85 : 1);
    uniforms.uRadiusM.value = radiusM;
    fitToTerrain(zone, radiusM);
  }

  function fitToTerrain({ centerX, centerY }: RoyaleZone, radiusM: number): void {
    const isSamePlace = centerX === fitted.x && centerY === fitted.y && terrainRevision() === fitted.revision;
    // fitted.radiusM follows every frame, so this measures the jump since the last call, not the
    // sum of many small steps.
    if (!isSamePlace || Math.abs(radiusM - fitted.radiusM) > LEAP_M) {
      Object.assign(fitted, { x: centerX, y: centerY, radiusM, revision: terrainRevision() });
      staleColumns = 0;
      wall.fit(centerX, centerY, radiusM);
      edge.fit(centerX, centerY, radiusM);
      return;
    }
    // Each change of radius asks for a full lap again, so fitting goes on for 12 frames, counting
    // the one with the last change.
    if (radiusM !== fitted.radiusM) staleColumns = COLUMNS;
    fitted.radiusM = radiusM;
    if (staleColumns <= 0) return;
    wall.fit(centerX, centerY, radiusM, nextColumn, COLUMNS_PER_FRAME);
    edge.fit(centerX, centerY, radiusM, nextColumn, COLUMNS_PER_FRAME);
    // Carries on from the last window instead of restarting, so all columns get their turn while
    // the ring keeps moving. COLUMNS has to stay a multiple of COLUMNS_PER_FRAME, or a window
    // would run past the last column.
    nextColumn = (nextColumn + COLUMNS_PER_FRAME) % COLUMNS;
    staleColumns -= COLUMNS_PER_FRAME;
  }

  return { follow };
}
