import type { QualityName } from '#client/render/quality-presets';
import { isSoftwareDriver } from '#client/render/software-driver';

/** The best quality that this device can be expected to draw smoothly. */
export function affordableQuality(wanted: QualityName, isSoftware: boolean): QualityName {
  if (isSoftware) return 'low';
  const isTouch = window.matchMedia('(pointer: coarse)').matches;
  return isTouch && wanted !== 'low' ? 'medium' : wanted;
}

/** Asked of a context of its own: the answer decides how the battle's context is made. */
export function drawsInSoftware(): boolean {
  const context = document.createElement('canvas').getContext('webgl2');
  if (!context) return true;
  const isSoftware = isSoftwareDriver(context);
  // Browsers allow few contexts at once.
  context.getExtension('WEBGL_lose_context')?.loseContext();
  return isSoftware;
}
