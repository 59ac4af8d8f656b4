import type { AttackButtonMode } from '#client/targeting/attack-targets';
import type { IndicatorSpec } from '#shared/view/aim-indicator';
import type { HudBuffEntry } from '#shared/view/hud-buffs';
import type { RecommendedPurchase } from '#shared/view/hud-snapshot';

/**
 * Commands from the player, called during the pointer event that caused them. Slots are cast slots, positions
 * are map units, directions are unit vectors on the map.
 */
export interface TouchHudCallbacks extends MobileUiHandlers {
  onMoveAnalog?(dirX: number, dirY: number): void;
  onMoveStop?(): void;
  /** Also called when one of several held attack buttons is released, with the newest that is still held. */
  onAttackPress?(mode: AttackButtonMode): void;
  onAttackRelease?(): void;
  /** The receiver chooses the target. */
  onSkillTap?(slot: number): void;
  /**
   * `ratio` is the share of the skill's range. It and the direction are 0 while the button is pressed without
   * aiming.
   */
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
  /** A tap that the joystick has taken. It may be meant for a figure there. */
  onTapStick?(): void;
  /**
   * Whether the last touch points at a figure. Then a finger right beside a skill is meant for that figure. Matches
   * leave this out, because in their fights it is meant for the skill.
   */
  isOnFigure?(): boolean;
  onPeekAlly?(entityId: number): void;
  onMinimapMove?(x: number, y: number, dragging: boolean): void;
  onMinimapEnd?(): void;
  /** The position is given if the ping was dropped on the minimap. */
  onQuickPing?(pingType: number, x?: number, y?: number): void;
  /** In pixels since the finger's last movement. */
  onCameraPan?(dx: number, dy: number): void;
  onCameraPanEnd?(): void;
  /** Two fingers on the view have moved apart (or, if negative, together) by this many pixels. */
  onCameraPinch?(spread: number): void;
}

/** Commands that the screen around the battle handles. */
export interface MobileUiHandlers {
  onToggleScoreboard?(): void;
  onToggleQuickChat?(): void;
  /** Without this handler, the HUD opens its own shop panel. */
  onOpenShop?(): void;
  onToggleVoiceSpeaker?(muted: boolean): void;
  onToggleVoiceMic?(muted: boolean): void;
  /** Without a name, the praise goes to the whole team. */
  onQuickPraise?(name?: string): void;
  /** The player wants to know what a buff in the row above the buttons does. */
  onExplainBuff?(buff: HudBuffEntry): void;
}
