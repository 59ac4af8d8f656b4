import type { AttackButtonMode } from '#client/touch-hud/targeting/attack-targets';
import type { IndicatorSpec } from '#shared/view/aim-indicator';
import type { RecommendedPurchase } from '#shared/view/hud-snapshot';

/**
 * What the player wants, told from inside the pointer event that showed it. Slots are cast slots, places map units,
 * directions unit vectors on the map.
 */
export interface TouchHudCallbacks extends MobileUiHandlers {
  onMoveAnalog?(dirX: number, dirY: number): void;
  onMoveStop?(): void;
  /** Also when one of several held attack buttons is let go: with the newest that is still held. */
  onAttackPress?(mode: AttackButtonMode): void;
  onAttackRelease?(): void;
  /** The receiver chooses the target. */
  onSkillTap?(slot: number): void;
  /** `ratio` is the share of the skill's reach; it and the direction are 0 while the button is only pressed. */
  onSkillAimUpdate?(
    slot: number,
    indicator: IndicatorSpec,
    dirX: number,
    dirY: number,
    ratio: number,
    inCancelZone: boolean,
  ): void;
  onSkillAimCast?(
    slot: number,
    dirX: number,
    dirY: number,
    ratio: number,
    snappedTargetId: number | null,
  ): void;
  onSkillAimCancel?(slot: number): void;
  onLevelUp?(slot: number): void;
  onRecall?(): void;
  onUseItem?(slot: number): void;
  onPlaceWard?(x: number, y: number, slot: number): void;
  onBuyRecommended?(item: RecommendedPurchase): void;
  onLockTarget?(entityId: number | null, options?: { triggerAttackIfInRange: boolean }): void;
  /** In shares of the screen's width and height. */
  onTapWorld?(nx: number, ny: number): void;
  onPeekAlly?(entityId: number): void;
  onMinimapMove?(x: number, y: number, dragging: boolean): void;
  onMinimapEnd?(): void;
  /** With a place when the signal was dropped on the minimap. */
  onQuickPing?(pingType: number, x?: number, y?: number): void;
  /** Pixels since the finger's last move. */
  onCameraPan?(dx: number, dy: number): void;
  onCameraPanEnd?(): void;
}

/** The wishes that the screen around a battle answers. */
export interface MobileUiHandlers {
  onToggleScoreboard?(): void;
  onToggleQuickChat?(): void;
  /** Without it the HUD opens its own drawer. */
  onOpenShop?(): void;
  onToggleVoiceSpeaker?(muted: boolean): void;
  onToggleVoiceMic?(muted: boolean): void;
  /** No name: the whole team. */
  onQuickPraise?(name?: string): void;
}
