import { detectWebPlatform } from '#client/platform/web-platform-adapter';
import type { RenderQualityPreset } from '#client/render/quality-presets';

const KEY_PREFIX = 'vantor_rift_render_scale_';

/** The render scale that this device last sustained at a quality preset, if known. */
export function sustainedScaleOf({ name, maxDynamicScale }: RenderQualityPreset): number | undefined {
  const held = Number(detectWebPlatform().storage.get(KEY_PREFIX + name));
  return held > 0 && held <= maxDynamicScale ? held : undefined;
}

export function storeSustainedScale({ name }: RenderQualityPreset, scale: number): void {
  detectWebPlatform().storage.set(KEY_PREFIX + name, String(scale));
}
