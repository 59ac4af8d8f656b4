import type { PC_HUD_CONTROL_IDS } from '#shared/hud/hud-controls';
import { sanitizeHudControlPlacement } from '#shared/hud/hud-layout-cleaning';
import type { HudControlPlacement, HudLayoutProfile } from '#shared/hud/hud-layout-profile';

export type PcHudControlId = (typeof PC_HUD_CONTROL_IDS)[number];

/** Includes the original size, which cannot be edited. */
export interface PcHudControl extends HudControlPlacement {
  wPct: number;
  hPct: number;
}

/** Joystick and action pad only exist on touch screens. */
export const PC_HUD_WIDGET_IDS = ['scoreboard', 'minimap', 'skillbar', 'itembar', 'teamframes'] as const;

const DEFAULTS: Record<PcHudControlId, PcHudControl> = {
  pc_target: { xPct: 14, yPct: 7, wPct: 22, hPct: 9, scale: 1, opacity: 0.95, visible: true },
  pc_kda: { xPct: 86, yPct: 5, wPct: 22, hPct: 7, scale: 1, opacity: 0.95, visible: true },
  pc_killfeed: { xPct: 89, yPct: 19, wPct: 18, hPct: 14, scale: 1, opacity: 0.94, visible: true },
  pc_chat: { xPct: 13, yPct: 77, wPct: 22, hPct: 18, scale: 1, opacity: 0.92, visible: true },
};

/** The four individual controls of the desktop HUD, with the player's positions. */
export function resolvePcHudControls({ controls }: HudLayoutProfile): Record<PcHudControlId, PcHudControl> {
  const resolved = { ...DEFAULTS };
  for (const id of Object.keys(DEFAULTS) as PcHudControlId[]) {
    const placement = controls?.[id];
    if (placement) resolved[id] = { ...DEFAULTS[id], ...sanitizeHudControlPlacement(placement, id) };
  }
  return resolved;
}
