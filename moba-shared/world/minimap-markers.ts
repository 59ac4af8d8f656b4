export type MinimapMarkerKind = keyof typeof MINIMAP_MARKER_PRIORITY;

/** An object that may be shown on a minimap. By default, it is alive and available. */
export interface MinimapMarker {
  id: string;
  kind: MinimapMarkerKind;
  x: number;
  z: number;
  label?: string;
  /** Only for areas. */
  radiusM?: number;
  regionId?: string;
  channelId?: string | number;
  stealthed?: boolean;
  revealed?: boolean;
  expired?: boolean;
  alive?: boolean;
  available?: boolean;
}

/** The viewer, and the type of minimap ("stage_arena", "compact_radar"). */
export interface MinimapFilterContext extends Pick<MinimapMarker, 'regionId' | 'channelId'> {
  layer?: string;
}

/** Markers with higher values are drawn on top. */
export const MINIMAP_MARKER_PRIORITY = {
  self: 100,
  danger: 90,
  guard: 85,
  ally: 82,
  quest: 78,
  boss: 70,
  elite: 60,
  spawn_gate: 55,
  safe_zone: 52,
  mob: 40,
  portal: 35,
  npc: 30,
  gather: 20,
  pillar: 15,
} as const;

export const MINIMAP_MARKER_SHAPES = {
  self: 'arrow',
  danger: 'danger_sector',
  guard: 'shield',
  ally: 'ally_dot',
  quest: 'exclamation',
  boss: 'boss_crown',
  elite: 'elite_star',
  spawn_gate: 'spawn_chevron',
  safe_zone: 'safe_ring',
  mob: 'enemy_dot',
  portal: 'gate',
  npc: 'diamond',
  gather: 'leaf',
  pillar: 'pillar_box',
} as const satisfies Record<MinimapMarkerKind, string>;

const MINIMAP_STAGE_HIDDEN_KINDS: ReadonlySet<MinimapMarkerKind> = new Set(['portal', 'npc', 'gather']);

/** The markers that the viewer may see, in the same order. */
export function filterMinimapMarkers<Marker extends MinimapMarker>(
  markers: readonly Marker[],
  { layer, regionId, channelId }: MinimapFilterContext,
): Marker[] {
  return markers.filter((marker) => {
    if (layer === 'stage_arena' && MINIMAP_STAGE_HIDDEN_KINDS.has(marker.kind)) return false;
    if (differ(regionId, marker.regionId) || differ(channelId, marker.channelId)) return false;
    if (marker.stealthed && !marker.revealed) return false;
    return !marker.expired && marker.alive !== false && marker.available !== false;
  });
}

function differ(one: string | number | undefined, other: string | number | undefined): boolean {
  return one !== undefined && other !== undefined && one !== other;
}
