/** The player's arrangement of the HUD on one kind of device. Positions are percent of the screen. */
export interface HudLayoutProfile {
  device: HudDevice;
  /** Where the profile came from; "custom" once it was edited or imported. */
  preset: HudLayoutPreset;
  /** Grid step of the editor in percent. */
  gridSnapPct: number;
  widgets: Record<HudWidgetId, HudWidgetLayout>;
  /** Placements of single controls; absent rather than empty. */
  controls?: Partial<Record<HudControlId, HudControlPlacement>>;
}

export type HudDevice = 'pc' | 'mobile';
export type HudLayoutPreset = 'classic' | 'compact' | 'left_handed' | 'streamer' | 'custom';

export type HudWidgetId =
  'scoreboard' | 'minimap' | 'skillbar' | 'itembar' | 'teamframes' | 'joystick' | 'actionpad';

export interface HudWidgetLayout {
  id: HudWidgetId;
  labelZh: string;
  labelEn: string;
  /** Horizontal centre. */
  xPct: number;
  /** Top edge. */
  yPct: number;
  /** Reference size; never edited. */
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

export type HudControlId =
  | 'attack'
  | 'lasthit'
  | 'tower'
  | 'skill_0'
  | 'skill_1'
  | 'skill_2'
  | 'skill_3'
  | 'spell_5'
  | 'spell_4'
  | 'ward'
  | 'recall'
  | 'potion'
  | 'bag_ward'
  | 'item_6'
  | 'item_7'
  | 'cancel_zone'
  | 'ping_attack'
  | 'ping_retreat'
  | 'ping_rally'
  | 'quick_chat'
  | 'team_frames'
  | 'voice_rail'
  | 'top_tools'
  | 'settings_btn'
  | 'target_banner'
  | 'pc_target'
  | 'pc_kda'
  | 'pc_killfeed'
  | 'pc_chat';
