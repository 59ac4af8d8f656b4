/*
 * Offers picture quality and frame cap as named cards and finds the card that fits the settings in
 * force. A preset's patch holds the values that choosing it writes; the custom one has an empty
 * patch, so it changes nothing. The lookup goes by the settings' values, and the remembered id
 * counts only when it is the custom one.
 */
import type { ClientSettings } from '#app/settings/client-settings';

export interface GraphicsPreset {
  id: string;
  name: readonly [zh: string, en: string];
  subZh: string;
  /** What choosing it writes. */
  patch: Partial<Pick<ClientSettings, 'quality' | 'fpsCap'>>;
  recommended?: boolean;
  /** How its card shows the sample picture. */
  filter: readonly [brightness: number, contrast: number, saturation: number];
  fxTierZh: string;
}

const CUSTOM: GraphicsPreset = {
  id: 'custom',
  name: ['自定义', 'Custom'],
  subZh: '自由微调',
  patch: {},
  filter: [1.06, 1.1, 1.14],
  fxTierZh: '自定特效',
};

export const GRAPHICS_PRESETS: readonly GraphicsPreset[] = [
  {
    id: 'eco',
    name: ['节能', 'Eco'],
    subZh: '低耗续航',
    patch: { quality: 'low', fpsCap: 30 },
    filter: [0.86, 0.92, 0.82],
    fxTierZh: '精简光效',
  },
  {
    id: 'smooth',
    name: ['流畅', 'Smooth'],
    subZh: '稳定60帧',
    patch: { quality: 'low', fpsCap: 60 },
    filter: [0.93, 0.96, 0.92],
    fxTierZh: '流畅粒子',
  },
  {
    id: 'standard',
    name: ['标准', 'Standard'],
    subZh: '均衡清晰',
    patch: { quality: 'medium', fpsCap: 60 },
    filter: [0.98, 1.02, 1],
    fxTierZh: '标准水墨',
  },
  {
    id: 'hd',
    name: ['高清', 'HD'],
    subZh: '高精阴影',
    patch: { quality: 'high', fpsCap: 60 },
    filter: [1.04, 1.08, 1.1],
    fxTierZh: '高清动态',
  },
  {
    id: 'ultra',
    name: ['极致', 'Ultra'],
    subZh: '光追级画质',
    patch: { quality: 'ultra', fpsCap: 120 },
    recommended: true,
    filter: [1.1, 1.14, 1.22],
    fxTierZh: '极致辉光',
  },
  CUSTOM,
];

/** The one that the settings bear out: a new device, or the battle's own switch of quality, has chosen none. */
export function currentGraphicsPreset(chosenId: string, { quality, fpsCap }: ClientSettings): GraphicsPreset {
  // Comes first, because custom values that happen to equal a preset's would otherwise show that
  // preset.
  if (chosenId === CUSTOM.id) return CUSTOM;
  // Both values must match: low with 30 gives eco, low with 60 gives smooth, while high with 120
  // matches none and falls back to custom.
  return GRAPHICS_PRESETS.find(({ patch }) => patch.quality === quality && patch.fpsCap === fpsCap) ?? CUSTOM;
}
