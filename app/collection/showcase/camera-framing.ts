/*
 * Works out where the camera stands and what it looks at, so that a hero of known size fits the
 * view. presetView takes its base distance from baseCameraDistance, scales it and places the
 * camera around a target on the vertical axis through the origin. The pedestal layout fits the
 * hero to a wanted share of the view height, while the other variants use the factors from
 * framingOf.
 */
import { MathUtils, Vector3 } from 'three';
import type { ShowcaseInstance } from '#app/collection/showcase/showcase-state';
import { framingOf, HERO_CAMERA_PRESETS } from '#app/collection/showcase/showcase-tables';

export const FIELD_OF_VIEW_DEG = 34;
const PEDESTAL_ELEVATION = 0.235;

type Layout = Pick<ShowcaseInstance['props'], 'variant' | 'pedestalFootYRatio' | 'pedestalHeroFrac'>;

interface Figure {
  modelHeight: number;
  size: Vector3;
}

export interface CameraView {
  position: Vector3;
  target: Vector3;
}

/** The distance from which the whole hero is visible. */
export function baseCameraDistance({ modelHeight, size }: Figure, layout: Layout): number {
  const breadth = Math.max(size.x, size.z);
  if (layout.variant === 'pedestal') {
    const share = layout.pedestalHeroFrac;
    const isLarge = share > 0.48;
    const height = size.y > 0.6 ? Math.min(size.y, 2.35) : modelHeight;
    const viewPerMetre = 2 * Math.tan(MathUtils.degToRad(FIELD_OF_VIEW_DEG / 2));
    // A height of 1.8 m and a share of 0.5 give 1.8 × cos(0.235) / (0.5 × 0.611) ≈ 5.73 m. The
    // cosine allows for the height that appears lost when the camera looks down.
    const distance = (height * Math.cos(PEDESTAL_ELEVATION)) / (share * viewPerMetre);
    return Math.max(isLarge ? 3.8 : 5.4, distance + Math.max(0, breadth - 2) * (isLarge ? 0.06 : 0.1));
  }
  const { leastDistance, heightsAway } = framingOf(layout.variant);
  const height = Math.max(modelHeight, Math.min(2.65, size.y));
  const wide = Math.max(0, breadth - 1.15) * 0.48;
  const tall = Math.max(0, size.y - modelHeight) * 0.72;
  return Math.max(leastDistance, height * heightsAway) + wide + tall;
}

export function presetView(id: string, figure: Figure, layout: Layout): CameraView {
  const preset = HERO_CAMERA_PRESETS.find((one) => one.id === id) ?? HERO_CAMERA_PRESETS[0]!;
  const { modelHeight } = figure;
  const base = baseCameraDistance(figure, layout);
  if (layout.variant !== 'pedestal') {
    const y = Math.max(0.72, modelHeight * (preset.targetYM + framingOf(layout.variant).lift));
    const position = new Vector3().setFromCylindricalCoords(
      base * preset.distMul,
      preset.azimRad,
      y + preset.elevY,
    );
    return { position, target: new Vector3(0, y, 0) };
  }
  // How far up the hero the middle of the view lies, as a part of his height. A foot ratio of 0.8
  // and a share of 0.6 give 0.3 / 0.6 = 0.5, so a hero 1.8 m tall is aimed at y = 0.9.
  const aboveFeet = MathUtils.clamp((layout.pedestalFootYRatio - 0.5) / layout.pedestalHeroFrac, 0.42, 0.68);
  const [distMul, elevation, y] =
    id === 'closeup'
      ? [0.52, 0.14, Math.max(1.12, modelHeight * 0.72)]
      : [preset.distMul, PEDESTAL_ELEVATION, Math.max(0.85, modelHeight * aboveFeet)];
  const azimuth = id === 'threeQuarter' ? -0.44 : preset.azimRad;
  const target = new Vector3(0, y, 0);
  const position = new Vector3()
    .setFromSphericalCoords(base * distMul, Math.PI / 2 - elevation, azimuth)
    .add(target);
  return { position, target };
}
