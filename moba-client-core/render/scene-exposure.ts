/** Exposure of the filmic tone curve, on the canvas and at the end of the post chain alike. */
export const SCENE_EXPOSURE = 0.95;
