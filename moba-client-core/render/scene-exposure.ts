/** Exposure for the tone mapping, both on the canvas and at the end of post-processing. */
export const SCENE_EXPOSURE = 0.95;
