import type { ClientSettings } from '#app/settings/client-settings';
import type { TextPair } from '#shared/text/text-pair';

export interface GraphicsPreset {
  id: string;
  name: TextPair;
  sub: TextPair;
  /** The settings that the preset changes. */
  patch: Partial<Pick<ClientSettings, 'quality' | 'fpsCap'>>;
  recommended?: boolean;
  /** Filter for the sample picture on the preset's card. */
  filter: readonly [brightness: number, contrast: number, saturation: number];
  fxTier: TextPair;
}

const CUSTOM: GraphicsPreset = {
  id: 'custom',
  name: ['自定义', 'Custom'],
  sub: ['自由微调', 'Your own mix'],
  patch: {},
  filter: [1.06, 1.1, 1.14],
  fxTier: ['自定特效', 'Effects: custom'],
};

export const GRAPHICS_PRESETS: readonly GraphicsPreset[] = [
  {
    id: 'eco',
    name: ['节能', 'Eco'],
    sub: ['低耗续航', 'Saves power'],
    patch: { quality: 'low', fpsCap: 30 },
    filter: [0.86, 0.92, 0.82],
    fxTier: ['精简光效', 'Effects: few'],
  },
  {
    id: 'smooth',
    name: ['流畅', 'Smooth'],
    sub: ['稳定60帧', 'Steady 60 FPS'],
    patch: { quality: 'low', fpsCap: 60 },
    filter: [0.93, 0.96, 0.92],
    fxTier: ['流畅粒子', 'Effects: light'],
  },
  {
    id: 'standard',
    name: ['标准', 'Standard'],
    sub: ['均衡清晰', 'Balanced'],
    patch: { quality: 'medium', fpsCap: 60 },
    filter: [0.98, 1.02, 1],
    fxTier: ['标准水墨', 'Effects: standard'],
  },
  {
    id: 'hd',
    name: ['高清', 'HD'],
    sub: ['高精阴影', 'Sharp shadows'],
    patch: { quality: 'high', fpsCap: 60 },
    filter: [1.04, 1.08, 1.1],
    fxTier: ['高清动态', 'Effects: rich'],
  },
  {
    id: 'ultra',
    name: ['极致', 'Ultra'],
    sub: ['光追级画质', 'Best picture'],
    patch: { quality: 'ultra', fpsCap: 120 },
    recommended: true,
    filter: [1.1, 1.14, 1.22],
    fxTier: ['极致辉光', 'Effects: all'],
  },
  CUSTOM,
];

/**
 * Finds the preset that matches the current settings. The settings may have been changed elsewhere, so the
 * preset chosen last only counts if it was "custom".
 */
export function currentGraphicsPreset(chosenId: string, { quality, fpsCap }: ClientSettings): GraphicsPreset {
  if (chosenId === CUSTOM.id) return CUSTOM;
  return GRAPHICS_PRESETS.find(({ patch }) => patch.quality === quality && patch.fpsCap === fpsCap) ?? CUSTOM;
}
