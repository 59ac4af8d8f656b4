import type { CSSProperties } from 'react';
import type { SafeAreaInsets } from '#client/viewport/safe-area';
import {
  type HudControlPlacement,
  type HudLayoutProfile,
  isOnRightSide,
} from '#shared/hud/hud-layout-profile';

export interface OverlayRoom {
  width: number;
  height: number;
  insets: SafeAreaInsets;
  profile: HudLayoutProfile;
  /** Position of the scoreboard in the touch HUD. */
  scoreboard: { x: number; w: number };
}

export interface OverlayLayout {
  isLeftHanded: boolean;
  /** Undefined if the player has hidden it. */
  strip: CSSProperties | undefined;
  /** Folds toward the left. */
  isStripMirrored: boolean;
  settingsButton: CSSProperties;
  chatLines: CSSProperties;
}

const EDGE_GAP = 4;

/** Positions the controls of the page between those drawn by the touch HUD. */
export function layOutOverlay({ width, height, insets, profile, scoreboard }: OverlayRoom): OverlayLayout {
  const { round, max, min } = Math;
  const longSide = max(width, height);
  const scale = min(min(width, height) / 390, longSide / 640);
  const isLeftHanded = isLeftHandedLayout(profile);
  const [side, otherSide] = isLeftHanded ? (['left', 'right'] as const) : (['right', 'left'] as const);
  const top = round(insets.top + max(3, 3 * scale));
  const { top_tools: tools, settings_btn: settings } = profile.controls ?? {};

  const gap = max(6, 6 * scale);
  // Beside the scoreboard, toward the middle.
  const isStripMirrored = tools ? isLeftHanded : scoreboard.x + scoreboard.w / 2 < longSide / 2;
  const stripOffset = isStripMirrored
    ? scoreboard.x + scoreboard.w + gap
    : max(8, round(longSide - scoreboard.x + gap));
  const place = (placement: HudControlPlacement) => placed(placement, [longSide, min(width, height)], insets);
  const stripPlace = tools ? place(tools) : { top, [isStripMirrored ? 'left' : 'right']: stripOffset };
  const buttonSize = max(30, round(30 * scale));
  const buttonPlace = settings ? place(settings) : { top, [side]: insets[side] + max(7, 7 * scale) };
  return {
    isLeftHanded,
    isStripMirrored,
    strip: tools?.visible === false ? undefined : { ...stripPlace, height: max(28, round(28 * scale)) },
    settingsButton: { ...buttonPlace, width: buttonSize, height: buttonSize },
    chatLines: { bottom: round(insets.bottom + 132 * scale), [otherSide]: insets[otherSide] + gap },
  };
}

export function isLeftHandedLayout({ preset, widgets }: HudLayoutProfile): boolean {
  return preset === 'left_handed' || isOnRightSide(widgets.minimap);
}

/** Centred at the chosen place, or as close to it as the whole control fits on the screen. */
function placed(
  { xPct, yPct, opacity, scale }: HudControlPlacement,
  [width, height]: [number, number],
  insets: SafeAreaInsets,
): CSSProperties {
  // A shift's percentages refer to the control's own size, which only the page knows.
  const half = 50 * scale;
  const shift = (at: number, from: number, to: number) =>
    `clamp(${from + EDGE_GAP - at}px + ${half - 50}%, -50%, ${to - EDGE_GAP - at}px - ${half + 50}%)`;
  const across = shift((xPct / 100) * width, insets.left, width - insets.right);
  const down = shift((yPct / 100) * height, insets.top, height - insets.bottom);
  return {
    left: `${xPct}%`,
    top: `${yPct}%`,
    opacity,
    transform: `translate(${across}, ${down}) scale(${scale})`,
  };
}
