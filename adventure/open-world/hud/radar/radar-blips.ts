import {
  filterMinimapMarkers,
  MINIMAP_MARKER_PRIORITY,
  MINIMAP_MARKER_SHAPES,
  type MinimapFilterContext,
  type MinimapMarker,
  type MinimapMarkerKind,
} from '#shared/world/minimap-markers';
import { type MinimapView, minimapPxPerMetre, worldToMinimapPx } from '#shared/world/minimap-projection';

/** A marker on the minimap, or a group of markers that are close together. */
export interface MinimapBlip {
  id: string;
  kind: MinimapMarkerKind;
  shape: (typeof MINIMAP_MARKER_SHAPES)[MinimapMarkerKind];
  priority: number;
  px: number;
  py: number;
  worldX: number;
  worldZ: number;
  label?: string;
  /** Number of markers in the group. */
  count: number;
  /** The marker is outside the minimap and therefore shown at its edge. */
  edgeClamped: boolean;
  /** Distance from the player. */
  distanceM: number;
  radiusPx?: number;
}

/** Width and height of the radar in drawing units. */
export const RADAR_PX = 164;

/** If the radar turns, what lies ahead of the camera is at its top. */
export function radarView(halfSizeM: number, northUp: boolean, cameraYaw: number): MinimapView {
  // The camera's yaw grows to the left, a minimap's to the right.
  return { halfSizeM, mapSizePx: RADAR_PX, northUp, cameraYawRad: -cameraYaw };
}

interface ProjectionOptions {
  /** Set if the minimap is round. */
  circularClip?: boolean;
  clusterRadiusPx?: number;
  filterCtx?: MinimapFilterContext;
}

/** Markers that are combined if they are close together. */
export const MINIMAP_CLUSTER_KINDS: ReadonlySet<MinimapMarkerKind> = new Set(['mob', 'npc', 'gather']);
/** These markers are shown at the edge if they are outside the minimap. */
const HELD_AT_RIM: ReadonlySet<MinimapMarkerKind> = new Set(['quest', 'boss', 'guard']);
const RIM_PX = 6;

/** The markers in the order of drawing, so that the most important one is on top. */
export function projectMinimapMarkers(
  markers: readonly MinimapMarker[],
  view: MinimapView,
  player: { x: number; z: number },
  { circularClip = true, clusterRadiusPx = 10, filterCtx }: ProjectionOptions = {},
): MinimapBlip[] {
  const middle = view.mapSizePx / 2;
  const reach = circularClip ? middle - (view.paddingPx ?? RIM_PX) : Infinity;
  const pxPerM = minimapPxPerMetre(view);
  const blips: MinimapBlip[] = [];
  for (const marker of filterCtx ? filterMinimapMarkers(markers, filterCtx) : markers) {
    const { id, kind, x, z, label, radiusM } = marker;
    let { px, py } = worldToMinimapPx(x, z, view);
    const fromMiddle = Math.hypot(px - middle, py - middle);
    const edgeClamped = fromMiddle > reach;
    if (edgeClamped) {
      if (!HELD_AT_RIM.has(kind)) continue;
      px = middle + ((px - middle) * reach) / fromMiddle;
      py = middle + ((py - middle) * reach) / fromMiddle;
    }
    const neighbour =
      MINIMAP_CLUSTER_KINDS.has(kind) &&
      blips.find((blip) => blip.kind === kind && Math.hypot(blip.px - px, blip.py - py) <= clusterRadiusPx);
    if (neighbour) {
      neighbour.count++;
      continue;
    }
    blips.push({
      id,
      kind,
      px,
      py,
      label,
      edgeClamped,
      shape: MINIMAP_MARKER_SHAPES[kind],
      priority: MINIMAP_MARKER_PRIORITY[kind],
      worldX: x,
      worldZ: z,
      count: 1,
      distanceM: Math.round(Math.hypot(x - player.x, z - player.z)),
      radiusPx: radiusM ? radiusM * pxPerM : undefined,
    });
  }
  return blips.sort((a, b) => a.priority - b.priority);
}
