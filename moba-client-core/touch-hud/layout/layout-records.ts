import type { HudScreen } from '#client/touch-hud/layout/hud-screen';
import type { TouchHudCapabilities } from '#client/touch-hud/touch-hud-options';
import type { Vec2 } from '#core/model/basics';
import type { HudDisplayConfig } from '#shared/hud/hud-display-config';
import type { HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import type { SafeInsets } from '#shared/hud/hud-scene-config';
import type { RecommendedPurchase } from '#shared/view/hud-snapshot';

/** Everything that the layout depends on. */
export interface TouchLayoutInput {
  width: number;
  height: number;
  safeInsets: SafeInsets;
  practiceMenuLeft?: number;
  layoutProfile: HudLayoutProfile;
  displayConfig: HudDisplayConfig;
  sceneCapabilities: TouchHudCapabilities;
  localSpells: readonly [string, string];
  minimapExpanded: boolean;
  signalsCollapsed: boolean;
}

/** Controls that stay in place during a match, in layout pixels. */
export interface TouchLayout {
  screen: HudScreen;
  /** In drawing order. */
  circles: HudControlCircle[];
  rects: HudControlRect[];
  /** These two have a position even if they are hidden, because other controls are placed beside them. */
  minimapRect: Box;
  scoreboardRect: Box;
  joystickDefaultCenter: Vec2;
  /** Whether the player has moved the joystick away from both default positions. */
  joystickCustomPos: boolean;
  actionPadAnchor: ActionPadAnchor;
  cancelZone: { cx: number; cy: number; r: number };
  utilRowAnchorY: number;
  /**
   * The two positions of the ward button, with and without a potion in the bag. Absent if it is hidden or the
   * player has moved it.
   */
  bagWard?: { circle: HudControlCircle; alone: Vec2; withPotion: Vec2 };
}

export interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

export interface HudControlCircle {
  id: string;
  kind:
    | 'attack'
    | 'lasthit'
    | 'tower'
    | 'skill'
    | 'levelup'
    | 'spell'
    | 'ward'
    | 'recall'
    | 'potion'
    | 'bagWard'
    | 'item'
    | 'ping'
    | 'quickChat'
    | 'signalCollapse'
    | 'praise';
  /** The cast slot, or the ping type of a ping button. */
  slot?: number;
  cx: number;
  cy: number;
  visualR: number;
  hitR: number;
  label: string;
  opacity: number;
}

export interface HudControlRect extends Box {
  id: string;
  kind:
    | 'minimap'
    | 'voiceSpeaker'
    | 'voiceMic'
    | 'minimapExpand'
    | 'scoreboardBtn'
    | 'shopBtn'
    | 'allyPortrait'
    | 'enemyPortrait'
    | 'targetBanner'
    | 'targetBannerClose'
    | 'recItem';
  /** The touch area, if it differs from the drawn one. */
  hit?: Box;
  opacity: number;
  entityId?: number;
  item?: RecommendedPurchase;
}

/** The attack button's centre, and values that the whole group of buttons shares. */
export interface ActionPadAnchor extends Vec2 {
  scale: number;
  /** The horizontal direction from the buttons to the middle of the screen. */
  dirSign: 1 | -1;
  visible: boolean;
  opacity: number;
}

export interface HudHitTarget {
  id: string;
  kind: string;
  hitWidthDp: number;
  hitHeightDp: number;
  hitRadiusDp?: number;
}

export function centerOf({ x, y, w, h }: Box): Vec2 {
  return { x: x + w / 2, y: y + h / 2 };
}

export function squareAround({ x, y }: Vec2, side: number): Box {
  return { x: x - side / 2, y: y - side / 2, w: side, h: side };
}

/** Points on the edge count as inside. */
export function boxHolds(box: Box, { x, y }: Vec2): boolean {
  return x >= box.x && x <= box.x + box.w && y >= box.y && y <= box.y + box.h;
}

/** The size of each control's touch area. */
export function hitTargetsOf({ circles, rects, screen: { dpScale } }: TouchLayout): HudHitTarget[] {
  return [
    ...circles.map(({ id, kind, hitR }) => {
      const hitRadiusDp = hitR / dpScale;
      return { id, kind, hitRadiusDp, hitWidthDp: 2 * hitRadiusDp, hitHeightDp: 2 * hitRadiusDp };
    }),
    ...rects.map((rect) => {
      const { w, h } = rect.hit ?? rect;
      return { id: rect.id, kind: rect.kind, hitWidthDp: w / dpScale, hitHeightDp: h / dpScale };
    }),
  ];
}
