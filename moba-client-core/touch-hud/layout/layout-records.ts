import type { HudScreen } from '#client/touch-hud/layout/hud-screen';
import type { TouchHudCapabilities } from '#client/touch-hud/touch-hud-options';
import type { Vec2 } from '#core/model/basics';
import type { HudDisplayConfig } from '#shared/hud/hud-display-config';
import type { HudLayoutProfile } from '#shared/hud/hud-layout-profile';
import type { SafeInsets } from '#shared/hud/hud-scene-config';
import type { RecommendedPurchase } from '#shared/view/hud-snapshot';

/** Everything that decides where the controls stand. */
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

/** The controls that stand still during a match, in layout pixels. */
export interface TouchLayout {
  screen: HudScreen;
  /** In drawing order. */
  circles: HudControlCircle[];
  rects: HudControlRect[];
  /** These two keep their last place while they are hidden: others stand beside them. */
  minimapRect: Box;
  scoreboardRect: Box;
  joystickDefaultCenter: Vec2;
  /** The player moved the joystick away from both of its homes. */
  joystickCustomPos: boolean;
  actionPadAnchor: ActionPadAnchor;
  cancelZone: { cx: number; cy: number; r: number };
  utilRowAnchorY: number;
  /** The two places of the bag ward's button, unless it is hidden or the player gave it one. */
  bagWard?: { circle: HudControlCircle; aloneX: number; besidePotionX: number };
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
  /** A cast slot; of a signal, its ping type. */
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
  /** Where it can be touched, when that is not where it is drawn. */
  hit?: Box;
  opacity: number;
  entityId?: number;
  item?: RecommendedPurchase;
}

/** The attack button's centre, and what the whole pad shares. */
export interface ActionPadAnchor extends Vec2 {
  scale: number;
  /** The way from the pad to the middle of the screen. */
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

/** Its edges count. */
export function boxHolds(box: Box, { x, y }: Vec2): boolean {
  return x >= box.x && x <= box.x + box.w && y >= box.y && y <= box.y + box.h;
}

/** How large each control is to the touch. */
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
