import { RIVER_SURFACE_M, terrainElevationAtCore } from '#client/platform/terrain-height';

/*
 * The two stretches of the river in which fish swim. Positions are in metres: "along" the river from the
 * centre of the map, and "across" it from the map's diagonal.
 */

export type RiverChannel = 'nw' | 'se';

export interface RiverChannelBounds {
  minAcross: number;
  maxAcross: number;
}

type ProfileRow = readonly [along: number, minAcross: number, maxAcross: number];

export const RIVER_CHANNEL_PROFILE_NW: readonly ProfileRow[] = [
  [-61, -1.8, 2],
  [-55, -2.4, 1.8],
  [-49, -5.7, -0.6],
  [-43, -10.5, -3.7],
  [-37, -9.5, -3.3],
  [-31, -8.9, -1.6],
  [-25, -10, 5.8],
  [-19, -6.9, 3.8],
];

export const RIVER_CHANNEL_PROFILE_SE: readonly ProfileRow[] = [
  [17, -3.2, 5.8],
  [23, -4.5, 9.8],
  [29, -1.4, 9.8],
  [35, 2.9, 8.1],
  [41, 3.3, 10.2],
  [47, 1.1, 6.9],
  [53, -3.9, 0.8],
  [59, -2.8, 1.6],
  [65, -3.2, 2.1],
];

/** Ranges along the channel: for choosing a destination, for fleeing, and the absolute limits. */
export const ALONG_RANGES = {
  nw: { waypoint: [-60, -18], flight: [-60.5, -17.5], bounds: [-60.8, -17.2] },
  se: { waypoint: [18, 62], flight: [17.5, 62.5], bounds: [17.2, 63] },
} as const;

/** Fish avoid water that is shallower than this. */
const LEAST_DEPTH_M = 0.06;

const DIAGONAL = Math.SQRT1_2;

export type ChannelProfile = readonly ProfileRow[];

const PROFILES: Readonly<Record<RiverChannel, ChannelProfile>> = {
  nw: RIVER_CHANNEL_PROFILE_NW,
  se: RIVER_CHANNEL_PROFILE_SE,
};

/**
 * The two edges of the water at a position, from the channel's own profile or the given one. Fills `out` and
 * returns it.
 */
export function riverChannelBounds(
  channel: RiverChannel,
  along: number,
  out: RiverChannelBounds = { minAcross: 0, maxAcross: 0 },
  rows: ChannelProfile = PROFILES[channel] ?? PROFILES.se,
): RiverChannelBounds {
  const last = rows.length - 1;
  if (along <= rows[0]![0]) return fill(out, rows[0]!, rows[0]!, 0);
  if (along >= rows[last]![0]) return fill(out, rows[last]!, rows[last]!, 0);
  for (let k = 1; k <= last; k += 1) {
    const from = rows[k - 1]!;
    const to = rows[k]!;
    if (along >= from[0] && along <= to[0])
      return fill(out, from, to, (along - from[0]) / Math.max(0.001, to[0] - from[0]));
  }
  out.minAcross = -2;
  out.maxAcross = 2;
  return out;
}

/**
 * Measures a channel in the current terrain. At each metre along it, the profile is narrowed to the widest
 * continuous stretch of water.
 */
export function measureChannel(channel: RiverChannel, mapSideM: number): ChannelProfile {
  const profile = PROFILES[channel];
  const rows: ProfileRow[] = [];
  for (let along = profile[0]![0]; along <= profile.at(-1)![0]; along += 1) {
    const { minAcross, maxAcross } = riverChannelBounds(channel, along);
    let widest: ProfileRow = [along, minAcross, maxAcross];
    let width = 0;
    let from: number | null = null;
    for (let across = minAcross; across <= maxAcross; across += 0.25) {
      const x = riverToSceneX(along, across, mapSideM);
      const z = riverToSceneZ(along, across, mapSideM);
      if (terrainElevationAtCore(x * 100, -z * 100) > RIVER_SURFACE_M - LEAST_DEPTH_M) {
        from = null;
        continue;
      }
      from ??= across;
      if (across - from <= width) continue;
      width = across - from;
      widest = [along, from, across];
    }
    rows.push(widest);
  }
  return rows;
}

/** Height of the water, or of the ground where it is above the water. */
export function waterLineAt(x: number, y: number): number {
  return Math.max(terrainElevationAtCore(x, y), RIVER_SURFACE_M);
}

function fill(out: RiverChannelBounds, from: ProfileRow, to: ProfileRow, share: number): RiverChannelBounds {
  out.minAcross = from[1] + (to[1] - from[1]) * share;
  out.maxAcross = from[2] + (to[2] - from[2]) * share;
  return out;
}

export function alongRiver(x: number, z: number): number {
  return (x + z) * DIAGONAL;
}

export function acrossRiver(x: number, z: number, mapSideM: number): number {
  return (x - z - mapSideM) * DIAGONAL;
}

export function riverToSceneX(along: number, across: number, mapSideM: number): number {
  return 0.5 * (mapSideM + (across + along) * Math.SQRT2);
}

export function riverToSceneZ(along: number, across: number, mapSideM: number): number {
  return -0.5 * (mapSideM + (across - along) * Math.SQRT2);
}
