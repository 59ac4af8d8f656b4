import { SCENE_MAP_EXTENT_M } from '#client/platform/scene-coordinates';

/** The middle of the battlefield, which the whole realm lies round; scene metres. */
export const SKY_REALM_CENTER = { x: SCENE_MAP_EXTENT_M / 2, z: -SCENE_MAP_EXTENT_M / 2 } as const;
