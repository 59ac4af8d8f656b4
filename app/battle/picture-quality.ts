import type { QualityName } from '#client/render/quality-presets';

const SOFTWARE_RENDERERS = /swiftshader|llvmpipe|softpipe|software|basic render/i;

/** The best quality that this device can be expected to draw smoothly. */
export function affordableQuality(wanted: QualityName, isSoftware: boolean): QualityName {
  if (isSoftware) return 'low';
  const isTouch = window.matchMedia('(pointer: coarse)').matches;
  return isTouch && wanted !== 'low' ? 'medium' : wanted;
}

/** Without a graphics card the processor paints every pixel. */
export function drawsInSoftware(): boolean {
  isSoftwareKnown ??= askGraphicsDriver();
  return isSoftwareKnown;
}

let isSoftwareKnown: boolean | undefined;

function askGraphicsDriver(): boolean {
  const context = document.createElement('canvas').getContext('webgl2');
  if (!context) return true;
  const info = context.getExtension('WEBGL_debug_renderer_info');
  const name = String(context.getParameter(info ? info.UNMASKED_RENDERER_WEBGL : context.RENDERER));
  // Browsers allow few contexts at once.
  context.getExtension('WEBGL_lose_context')?.loseContext();
  return SOFTWARE_RENDERERS.test(name);
}
