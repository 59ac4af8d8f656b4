/** The colours of fire and of hot water were chosen by eye, and are mixed as a screen shows them. */
export const SCREEN_COLOR = /* glsl */ `
vec3 onScreen(vec3 color) { return pow(max(color, 0.0), vec3(2.2)); }`;
