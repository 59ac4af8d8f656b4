/*
 * Holds the light and colour values of the known maps and applies the part that concerns the whole
 * scene. `worldMapLighting` turns a table row into named values; the ground material takes its
 * tints from there, while `lightScene` takes the three hemisphere values and combines them with
 * fog and sun from the map's own description. It writes into the renderer's existing fog and
 * lights, so the next map overwrites what this one set.
 */
import { Color } from 'three';
import type { WorldMapMeta } from '#adventure/world-scene/map/map-meta';
import type { SceneRenderer } from '#client/render/scene-renderer';

export interface TerrainTints {
  grassTint: number;
  roadTint: number;
  jadeTint: number;
  demonTint: number;
  cliffTint: number;
}

export interface WorldMapLighting extends TerrainTints {
  hemiSky: number;
  hemiGround: number;
  hemiIntensity: number;
}

/**
 * The order must match the destructuring in `worldMapLighting`. Since the entries are plain
 * numbers, two swapped ones still compile and merely show as wrong colours.
 */
type Row = readonly [
  hemiSky: number,
  hemiGround: number,
  hemiIntensity: number,
  grassTint: number,
  roadTint: number,
  jadeTint: number,
  demonTint: number,
  cliffTint: number,
];

const TAOYUAN: Row = [0xcfe6f7, 0x5c6a48, 1.2, 0xf2ffe0, 0xf4ead8, 0xbfd8c8, 0x9a8478, 0xb4b0a0];

const ROWS: ReadonlyMap<string, Row> = new Map([
  ['world_taoyuan', TAOYUAN],
  ['world_yujing', [0xd8e8ff, 0x6a6654, 1.25, 0xe0f0d8, 0xffffff, 0xd4e4dc, 0xa89088, 0xc0c0bc]],
  ['world_yunhai', [0xd4e8ff, 0x8898b0, 1.35, 0xc4ecf0, 0xe8f0ff, 0xc8dcf0, 0x9890a8, 0xccd8ec]],
  ['world_yaoyu', [0xb4acd8, 0x8c4428, 2, 0xe894ff, 0xb8b0b8, 0x80b098, 0x9890a4, 0x847484]],
  ['stage_arena_jade', [0xbfe0f0, 0x4c5c44, 1.15, 0xdcf4d0, 0xb8b8a8, 0x7fa596, 0x5c6c68, 0x98a094]],
  ['stage_arena_flame', [0xd0c0c8, 0x60281c, 1.4, 0x906050, 0xa8a4b0, 0x9c8c7c, 0x80848c, 0x584848]],
  ['stage_arena_celestial', [0xb8c8ff, 0x6870a0, 1.25, 0xb0d8f0, 0xc0b490, 0x8c9cc4, 0x4c5488, 0x8890b8]],
]);

/** Unknown maps use the lighting of the first region. */
export function worldMapLighting(mapId: string): WorldMapLighting {
  const [hemiSky, hemiGround, hemiIntensity, grassTint, roadTint, jadeTint, demonTint, cliffTint] =
    ROWS.get(mapId) ?? TAOYUAN;
  return { hemiSky, hemiGround, hemiIntensity, grassTint, roadTint, jadeTint, demonTint, cliffTint };
}

/** Sets a map's fog, sunlight and sky light, which stay until another map is shown. */
export function lightScene(
  { scene, fog, sunLight, hemiLight }: SceneRenderer,
  mapId: string,
  meta: WorldMapMeta,
): void {
  const { hemiSky, hemiGround, hemiIntensity } = worldMapLighting(mapId);
  // Background and fog share one colour, so distant things dissolve into the backdrop without an
  // edge.
  scene.background = new Color(meta.fogColor);
  fog.color.set(meta.fogColor);
  fog.density = meta.fogDensity;
  sunLight.color.set(meta.sunColor);
  sunLight.intensity = meta.sunIntensity;
  hemiLight.color.set(hemiSky);
  hemiLight.groundColor.set(hemiGround);
  hemiLight.intensity = hemiIntensity;
}
