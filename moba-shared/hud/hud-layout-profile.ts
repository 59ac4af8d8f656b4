import type { HudControlId, HudDevice } from '#shared/hud/hud-controls';

/** The player's HUD layout for one type of device. Positions are percentages of the screen. */
export interface HudLayoutProfile {
  device: HudDevice;
  /** The preset it is based on; "custom" after editing or importing. */
  preset: HudLayoutPreset;
  /** Grid size of the editor in percent. */
  gridSnapPct: number;
  widgets: Record<HudWidgetId, HudWidgetLayout>;
  /** Positions of individual controls; omitted if there are none. */
  controls?: Partial<Record<HudControlId, HudControlPlacement>>;
}

export const HUD_LAYOUT_PRESETS = ['classic', 'compact', 'left_handed', 'streamer', 'custom'] as const;
export type HudLayoutPreset = (typeof HUD_LAYOUT_PRESETS)[number];

const HUD_WIDGET_IDS = [
  'scoreboard',
  'minimap',
  'skillbar',
  'itembar',
  'teamframes',
  'joystick',
  'actionpad',
] as const;
export type HudWidgetId = (typeof HUD_WIDGET_IDS)[number];

export interface HudWidgetLayout {
  id: HudWidgetId;
  labelZh: string;
  labelEn: string;
  /** Horizontal centre. */
  xPct: number;
  /** Top edge. */
  yPct: number;
  /** Reference size; cannot be edited. */
  wPct: number;
  hPct: number;
  scale: number;
  opacity: number;
  visible: boolean;
}

export interface HudControlPlacement {
  xPct: number;
  yPct: number;
  scale: number;
  opacity: number;
  visible: boolean;
}

type WidgetRow = [
  labelZh: string,
  labelEn: string,
  xPct: number,
  yPct: number,
  wPct: number,
  hPct: number,
  opacity: number,
  visible: boolean,
];
type WidgetChanges = Partial<Record<HudWidgetId, Partial<HudWidgetLayout>>>;

const CLASSIC_PC: Record<HudWidgetId, WidgetRow> = {
  scoreboard: ['顶部战绩栏', 'Scoreboard', 50, 2, 24, 8, 0.96, true],
  minimap: ['小地图', 'Minimap', 90, 74, 12, 22, 0.96, true],
  skillbar: ['技能与状态栏', 'Skill & Status Bar', 45, 86, 32, 12, 0.96, true],
  itembar: ['经济与快捷出装', 'Gold & Quick-Buy', 72, 87, 14, 10, 0.95, true],
  teamframes: ['队友头像', 'Team Frames', 7, 18, 10, 30, 0.92, true],
  joystick: ['虚拟摇杆', 'Virtual Joystick', 14, 68, 18, 25, 0.9, false],
  actionpad: ['右侧技能轮盘', 'Right Action Pad', 84, 62, 24, 30, 0.94, false],
};

const ON_MOBILE: WidgetChanges = {
  scoreboard: { xPct: 76 },
  minimap: { xPct: 10, yPct: 2, wPct: 16, hPct: 31 },
  skillbar: { wPct: 44, visible: false },
  itembar: { xPct: 10, yPct: 36, wPct: 16 },
  teamframes: { visible: false },
  joystick: { visible: true },
  actionpad: { visible: true },
};

const COMPACT_SCALE = 0.85;
const STREAMER: WidgetChanges = {
  teamframes: { visible: false },
  scoreboard: { opacity: 0.82 },
  minimap: { scale: 1.15 },
};

const PRESET_CHANGES: Partial<Record<HudLayoutPreset, Record<HudDevice, WidgetChanges>>> = {
  left_handed: {
    pc: { minimap: { xPct: 8 } },
    mobile: {
      minimap: { xPct: 88 },
      itembar: { xPct: 88, yPct: 38 },
      scoreboard: { xPct: 24 },
      joystick: { xPct: 84 },
      actionpad: { xPct: 15 },
    },
  },
  streamer: { pc: STREAMER, mobile: STREAMER },
};

export function createHudLayoutProfile(
  device: HudDevice,
  preset: HudLayoutPreset = 'classic',
): HudLayoutProfile {
  const scale = preset === 'compact' ? COMPACT_SCALE : 1;
  const widgets = mapHudWidgets((id) => {
    const [labelZh, labelEn, xPct, yPct, wPct, hPct, opacity, visible] = CLASSIC_PC[id];
    const classic = { id, labelZh, labelEn, xPct, yPct, wPct, hPct, scale, opacity, visible };
    return { ...classic, ...(device === 'mobile' && ON_MOBILE[id]), ...PRESET_CHANGES[preset]?.[device][id] };
  });
  return { device, preset, gridSnapPct: 2, widgets };
}

/** Creates a profile's widgets in a fixed order, which the editor relies on. */
export function mapHudWidgets(make: (id: HudWidgetId) => HudWidgetLayout): HudLayoutProfile['widgets'] {
  return Object.fromEntries(HUD_WIDGET_IDS.map((id) => [id, make(id)])) as HudLayoutProfile['widgets'];
}

/** Whether a widget is on the right side of the screen, so that attached elements extend to the left. */
export function isOnRightSide({ xPct }: HudWidgetLayout): boolean {
  return xPct > 55;
}

/** An action pad on the left side is mirrored. */
export function isPadOnLeft({ xPct }: HudWidgetLayout): boolean {
  return xPct < 45;
}

/** Beside the minimap of the streamer's layout. */
const HIDDEN_PORTRAITS: HudControlPlacement = {
  xPct: 24.6,
  yPct: 5.6,
  scale: 1,
  opacity: 0.96,
  visible: false,
};

/**
 * That the streamer's layout hides the portraits follows from its name alone. Editing loses the name, so it first
 * writes down what it means.
 */
export function withPresetSpeltOut(profile: HudLayoutProfile): HudLayoutProfile {
  if (profile.device !== 'mobile' || profile.preset !== 'streamer') return profile;
  return { ...profile, controls: { team_frames: HIDDEN_PORTRAITS, ...profile.controls } };
}
