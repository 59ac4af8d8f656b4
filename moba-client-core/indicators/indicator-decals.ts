/*
 * Turns sizes in map units into decals: it converts them to metres, picks how finely the mesh is
 * cut, pairs the geometry with a material, and sets draw order and lift. A new decal isn't fitted
 * to the ground until its `lay` is called. The corridor rig joins a body and an optional head, and
 * divides the requested length between them whenever it is laid.
 */
import { Group } from 'three';
import { unhidden } from '#client/effects/system/shared-shapes';
import { GroundDecal } from '#client/indicators/ground-decal';
import {
  buildArrowHeadGeometry,
  buildConeSectorGeometry,
  buildCorridorGeometry,
  buildPolarDiscGeometry,
} from '#client/indicators/indicator-geometry';
import {
  createAoeCircleMaterial,
  createArrowHeadMaterial,
  createConeSectorMaterial,
  createLineCorridorMaterial,
  createRangeRingMaterial,
  type IndicatorLook,
  RIM_MARGIN,
} from '#client/indicators/indicator-materials';
import type { IndicatorPalette } from '#client/indicators/indicator-palettes';
import { clamp, TURN } from '#core/kernel/geometry';

/*
 * The pieces that an aim is drawn with. Sizes are map units; larger pieces get finer meshes, up to a limit.
 */

const ORDER = { ring: 25, body: 26, arrowHead: 27 };

export function createRangeRing(radius: number, palette: IndicatorPalette, opacity: number): GroundDecal {
  // For radius 600 the mesh reaches 6.21 m, so the rim at 0.965 of it lands at 5.99 m, practically
  // the requested radius.
  const radiusM = (RIM_MARGIN * radius) / 100;
  // The hole can start at 0.78 because the ring shader discards everything inside 0.8.
  const geometry = buildPolarDiscGeometry(radiusM, 0.78, cuts(TURN * radiusM, 0.55, 48, 96), 2);
  return new GroundDecal(geometry, createRangeRingMaterial(palette, opacity), ORDER.ring);
}

/** Drawn over everything: in a bush, where most wards are placed, grass would hide it. */
export function createAreaDisc(radius: number, look: IndicatorLook): GroundDecal {
  const radiusM = (RIM_MARGIN * radius) / 100;
  const geometry = buildPolarDiscGeometry(
    radiusM,
    0,
    cuts(TURN * radiusM, 0.5, 28, 56),
    cuts(radiusM, 0.48, 3, 12),
  );
  return lifted(new GroundDecal(geometry, unhidden(createAoeCircleMaterial(look, false)), ORDER.body), 0.01);
}

export function createTargetHighlight(radius: number, look: IndicatorLook): GroundDecal {
  const radiusM = (RIM_MARGIN * radius) / 100;
  const geometry = buildPolarDiscGeometry(radiusM, 0, 28, cuts(radiusM, 0.5, 3, Infinity));
  const material = createAoeCircleMaterial(
    { ...look, fillAlpha: 0.85 * look.fillAlpha, edgeAlpha: 0.98 },
    true,
  );
  return lifted(new GroundDecal(geometry, material, ORDER.body), 0.015);
}

/** Marks the starting point of a skill that is aimed with two points. */
export function createPivotDisc(look: IndicatorLook): GroundDecal {
  const material = unhidden(createAoeCircleMaterial({ ...look, fillAlpha: 0.3, edgeAlpha: 0.92 }, true));
  // The rim line falls at 0.965 * 0.725 = 0.7 m, whatever the skill's own size is.
  return lifted(new GroundDecal(buildPolarDiscGeometry(0.725, 0, 24, 3), material, ORDER.body), 0.012);
}

export function createConeSector(radius: number, fullAngleRad: number, look: IndicatorLook): GroundDecal {
  // No rim margin here: the cone shader draws its arc on the outer edge of the mesh, so the mesh
  // must end at the true radius.
  const radiusM = radius / 100;
  const segments = cuts(radiusM * fullAngleRad, 0.45, 24, 48);
  const geometry = buildConeSectorGeometry(radiusM, fullAngleRad, segments, cuts(radiusM, 0.48, 4, 12));
  return lifted(
    new GroundDecal(geometry, createConeSectorMaterial(look, radiusM, fullAngleRad), ORDER.body),
    0.01,
  );
}

interface CorridorPlan {
  /** The length that it is first laid with. */
  length: number;
  width: number;
  withArrowHead?: boolean;
  extraLiftM?: number;
}

/** A corridor that can be laid at any length, with or without an arrowhead. */
export class LineRectRig extends Group {
  private readonly body: GroundDecal;
  private readonly bodyLengthM: { value: number };
  private readonly head: GroundDecal | undefined;

  constructor({ length, width, withArrowHead = true, extraLiftM = 0.01 }: CorridorPlan, look: IndicatorLook) {
    super();
    const lengthM = length / 100;
    const widthM = width / 100;
    const material = createLineCorridorMaterial(look, lengthM, widthM);
    // The cuts stay as chosen here while `lay` stretches the mesh. A length of 6 m gives 11 of
    // them, 25 m is held at 32, and anything longer gets 48.
    const geometry = buildCorridorGeometry(
      widthM,
      lengthM > 25 ? 48 : cuts(lengthM, 0.55, 8, 32),
      cuts(widthM, 0.55, 2, 6),
    );
    // Kept by reference so that `lay` can tell the shader the real length. Otherwise the stripes
    // and the start line, which are measured in metres, would stretch with the mesh.
    this.bodyLengthM = material.uniforms.uLengthM;
    this.body = lifted(new GroundDecal(geometry, material, ORDER.body), extraLiftM);
    this.add(this.body);
    if (!withArrowHead) return;
    this.head = new GroundDecal(
      buildArrowHeadGeometry(widthM),
      createArrowHeadMaterial(look),
      ORDER.arrowHead,
    );
    this.add(lifted(this.head, extraLiftM + 0.008));
  }

  lay(x: number, y: number, angle: number, length: number): void {
    // Length 500 gives a head of 0.92 m (1.2 m before the limit) and a body of 4.08 m. At length
    // 30 both lower limits apply, and the drawing reaches 0.2 + 0.48 = 0.68 m.
    const headM = this.head ? clamp((0.24 * length) / 100, 0.48, 0.92) : 0;
    const bodyM = Math.max(0.2, length / 100 - headM);
    this.bodyLengthM.value = bodyM;
    this.body.lay(x, y, angle, bodyM);
    // The head starts where the body ends; the factor 100 turns metres back into the map units
    // that `lay` expects.
    this.head?.lay(x + 100 * bodyM * Math.cos(angle), y + 100 * bodyM * Math.sin(angle), angle, headM);
  }
}

/**
 * Rounds up, so that no cut is longer than the step unless the upper limit applies: 1.6 m in steps
 * of 0.55 m is 2.9, hence 3.
 */
function cuts(lengthM: number, stepM: number, least: number, most: number): number {
  return clamp(Math.ceil(lengthM / stepM), least, most);
}

/**
 * The decal reads its lift when it is laid, so a change shows from the next `lay` on.
 */
function lifted(decal: GroundDecal, extraLiftM: number): GroundDecal {
  decal.extraLiftM = extraLiftM;
  return decal;
}
